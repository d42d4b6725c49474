#pragma once
#include "core/ComponentEx.h"
#include "engine/Routine.h"
#include <deque>
#include <unordered_map>

// Loads assets by name, one in each frame, and keeps them. Nothing is loaded twice.
class SceneResourceCache : public ComponentEx {
public:
    enum class Status { Finished, Failed, Canceled };
    using Asset = engine::Ref<engine::Target>;
    using Callback = std::function<void(const std::string& name, const Asset& asset, Status status)>;

    // An asset that is there already is taken with `get`: then nobody is called.
    void request(const std::string& name, const std::type_info& type, Callback callback);
    void addCallback(Callback callback); // after all that was asked for before
    void cancel(const std::string& name);
    Asset get(const std::string& name) const;
    template <class T>
    engine::Ref<T> get(const std::string& name) const {
        return dynamic_cast<T*>(get(name).get());
    }
    void regist(const std::string& name, Asset resource); // throws for a name that is known
    int countRemains() const { return int(loadQueue_.size()); }
    void setup() { clear(); }
    void clear();

private:
    struct QueueElement {
        std::string Name; // empty: a marker
        const std::type_info* Type;
        std::vector<Callback> callbacks;
        bool IsCancelled = false;
        void cancel();
    };
    using Element = std::shared_ptr<QueueElement>;
    void goOn();
    engine::Routine process();

    std::unordered_map<std::string, Asset> resources_;
    std::deque<Element> loadQueue_;
    std::unordered_map<std::string, Element> requests_;
    engine::Run processing_; // ends when the object is switched off
};
