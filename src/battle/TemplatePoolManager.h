#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "engine/Object.h"
#include "engine/Routine.h"
#include <deque>
#include <optional>
#include <unordered_map>

namespace Common {

// All copies of one object template.
class TemplateFamily : public engine::Component {
public:
    using Object = engine::Object;

    static engine::Ref<TemplateFamily> create();
    void init(engine::Ref<Object> source); // named like the template from now on, as are all copies
    bool IsReady() const { return sourceTemplate; }

    void setup(int count) {
        while (count-- > 0) addFreeTemplate();
    }
    Object* addFreeTemplate();     // parked; null without a template
    Object* getReleasedTemplate(); // the one that has been parked longest, else a new one in the open scene
    Object* addActiveTemplate();
    bool releaseTemplate(Object* copy); // false: none of this family
    void clear();
    void keepFree(); // as long as the next battle hasn't asked for them, those are spare

    void destroyed() override { clear(); }

private:
    struct Copy {
        engine::Ref<Object> object;
        bool isUsing;
    };
    engine::Ref<Object> sourceTemplate;
    std::vector<Copy> instancies;
    std::deque<size_t> releasedIndex;
    std::optional<int> spare;

    friend class TemplatePoolManager;
};

// Keeps copies of the enemies' models ready, so that none is made in the middle of a battle.
class TemplatePoolManager : public engine::Component {
public:
    using Object = engine::Object;
    struct PreloadTemplateInfo {
        std::string templateName; // the asset's, too
        int amount = 0;           // more parked copies
    };

    bool IsReady() const { return isReady_; } // all requests so far are done
    void requestPreloadTemplate(std::vector<PreloadTemplateInfo> list);
    void requestPreloadTemplate(const std::string& name, int count = 1);
    static std::string getAssetName(const std::string& templateId); // the bundle that it lies in

    Object* staticInstantiate(const std::string& name); // null for a name that nobody has requested
    Object* staticInstantiate(const std::string& name, engine::Vector3 position, engine::Quaternion rotation);
    bool releaseTemplate(Object* copy);
    bool isLoadedTemplate(const std::string& name) const;
    void unloadAllTemplate();
    // The same, but for what the next requests ask for: that needn't be loaded again. The rest goes when they are done.
    void unloadUnusedTemplate();

private:
    engine::Routine PreloadTemplate(std::vector<PreloadTemplateInfo> list);
    void giveUp(const std::string& name, const std::string& why);
    TemplateFamily* familyOf(const std::string& name) const;

    std::unordered_map<std::string, engine::Ref<TemplateFamily>> templateFamilies_;
    bool isReady_ = false;
    int loading_ = 0; // requests under way
};

}
