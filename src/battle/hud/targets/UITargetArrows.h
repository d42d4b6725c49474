#pragma once
#include "battle/hud/targets/TargetArrowZone.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"

class TargetBase;
namespace UI {
class UIButtonEx;
}

namespace BattleUI {

// At the picture's edges, towards the nearest enemies out of sight: one locks them from there. They flash when somebody
// shoots from that side.
class UITargetArrows : public ComponentEx {
public:
    using Zone = TargetArrowZone;

    void updateTarget();
    bool onClick(Zone zone); // whether somebody was there
    void playDenger(engine::Vector3 position);
    bool isActive() const { return left_.target || right_.target; }

    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Arrow {
        void setDengerActive(bool isActive);
        void update();
        void fields(engine::Fields& f);
        engine::Ref<engine::Object> obj_, denger_;
        engine::Ref<UI::UIButtonEx> button;
        engine::Ref<TargetBase> target;
        float magnitude = 0, time_ = 1; // since the danger showed
    };
    Arrow& getArrow(Zone zone) { return zone == Zone::Left ? left_ : zone == Zone::Right ? right_ : back_; }

    Arrow left_, right_, back_;
    float backDot_ = -0.7f; // what is further behind than that cosine comes from the back
};

}
