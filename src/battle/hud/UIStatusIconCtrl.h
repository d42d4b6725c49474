#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include <memory>

namespace BattleUI {

class AtlasSettings;
namespace Sprites {
class Root;
}

// A row of status icons, the most important first. Where there are more than places, it turns pages.
class UIStatusIconCtrl : public ComponentEx {
public:
    struct Status {
        explicit Status(base::Hash key); // reads its row

        base::Hash hash, iconHash;
        std::string id;
        bool isPositive = false;
        int priority = 0;
        int count = 0; // of those who want it shown
    };
    // Shows a status for as long as it lives.
    class Handle {
    public:
        Handle(UIStatusIconCtrl* ctrl, std::shared_ptr<Status> status);
        ~Handle() { stop(); }
        Handle(const Handle&) = delete;
        void stop();

    private:
        engine::Ref<UIStatusIconCtrl> ctrl_;
        std::shared_ptr<Status> status_;
    };

    std::shared_ptr<Handle> add(base::Hash key); // null: this row doesn't show it
    std::shared_ptr<Handle> add(const std::string& iconId) { return add(base::hashName(iconId)); }
    void clear();
    int Count() const { return int(statusList_.size()); }

    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void initialize();
    void addStatus(std::shared_ptr<Status> status);
    void removeInActiveStatus();
    void reposition(bool isReset);
    int pages() const;

    engine::Ref<AtlasSettings> atlasSetting_;
    engine::Ref<Sprites::Root> root_;
    bool isShowPositive_ = true, isShowNegative_ = true, isInitialize_ = false;
    std::vector<std::shared_ptr<Status>> statusList_;
    int lineIndex_ = 0;
    float time_ = 0;
};

}
