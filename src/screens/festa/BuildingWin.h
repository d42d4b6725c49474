#pragma once
#include "core/ComponentEx.h"
#include "engine/RectTransform.h"
#include "engine/drawing/Texture.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonReward.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Animator;
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies::Street {

// A thing that the next level takes, and how much of it the player has.
class BuildingNeed : public ComponentEx {
public:
    void setup(base::Hash id, int64_t need, int64_t have);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UIButtonEx> button_; // tells more of it
    engine::Ref<::UI::NumericText::Root> needNum_, amount_;
    engine::Colour normal_, short_;
    base::Hash rscId_;
};

// Tells of a building, and lets the player make it larger.
class BuildingWin : public ComponentEx {
public:
    // A facility's "invest_status".
    enum Status { INVESTABLE = 0, SHORT_MATERIAL = 10, SHORT_PRODUCT = 20, ALREADY_MAX = 30, NOT_START = 40 };
    using Facility = WebApi::Decoder::CommonFestaFacilityType;
    struct Ways {
        std::function<void()> submit, close;
    };

    void setup(Ways ways);
    void show(const std::string& fesId, int slot, const Facility& facility);
    void hide();
    void created() override { baseH_ = rectTransform()->size().y; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showNeeds(base::Hash id);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<::UI::UITextEx> name_, desc_, startAt_;
    engine::Ref<engine::RectTransform> lvTransform_, needTransform_;
    engine::Ref<::UI::NumericText::Root> nowLv_, nextLv_;
    std::vector<engine::Ref<BuildingNeed>> need_;
    engine::Ref<::UI::UIButtonEx> detailBtn_, submitBtn_, closeBtn_;
    engine::Ref<InputSystem::SystemButtonListener> back_;
    Ways ways_;
    std::string fesId_;
    int slot_ = 0;
    std::optional<int64_t> status_;
    bool visible_ = false;
    float baseH_ = 0;
};

}
