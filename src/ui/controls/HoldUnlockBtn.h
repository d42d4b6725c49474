#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "gfx/effects/ButtonParticleManager.h"

namespace engine {
class Animator;
}
namespace Fx {
class ParticleSystemEx;
}
namespace UI {
class UIButtonEx;
}
namespace Common::UI::Unit {
class Circle;
}

// Buttons that act only after they have been held for a while. One gauge in a scene's header shows how far the fullest
// of them is.
namespace Common::UI::HoldUnlockBtn {

enum class SubmitPtclMode { None, Normal, Custom };
ENUM_NAMES(SubmitPtclMode, {"None", 0}, {"Normal", 1}, {"Custom", 2})

struct SubmitLook {
    SubmitPtclMode submitPtclMode = SubmitPtclMode::Normal;
    int submitPtclType = 0;                                  // of ButtonParticleManager
    engine::Ref<Fx::ParticleSystemEx> submitPtclSystem = {}; // for Custom
    std::string submitSE = "button_confirm";                 // empty: silent
};

class HeaderRoot;

class Body : public ComponentEx {
public:
    static constexpr float MAX_HOLD_TIME_LENGTH = 1.5f;

    void setup(std::function<void()> onSubmit, const SubmitLook& look); // with a header root in the scene
    void update(float dt);                                              // by that
    std::optional<float> ChargingRate() const;                          // none: nobody holds it
    bool Interactable() const;
    void Interactable(bool on);

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void submit();

    engine::Ref<::UI::UIButtonEx> button_;
    SubmitLook look_;
    std::function<void()> onSubmit_;
    engine::Ref<HeaderRoot> registered_;
    bool isHolded_ = false;
    float hldTCnt_ = 0;
    engine::Vector2 lastPtrScPos_;
};

// Where a screen wants such a button.
class Handler : public ComponentEx {
public:
    void setup(std::function<void()> onSubmit);
    HoldUnlockBtn::Body* Body() const { return body_.get(); }

    void fields(engine::Fields& f) override;

private:
    engine::Ref<HoldUnlockBtn::Body> bodyPrefab_, body_;
    SubmitLook look_;
};

// The gauge, from the beginning of a hold until it has gone again.
class HeaderBody : public ComponentEx {
public:
    bool visible = true;
    float chargeRate = 0;

    void setup(std::function<void()> onDestroy) { onDestroy_ = std::move(onDestroy); }
    void update(float dt);
    void playCompAnim();

    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<Unit::Circle> gaugeCircle_;
    std::function<void()> onDestroy_;
};

class HeaderRoot : public ComponentEx {
public:
    static constexpr float DISCHARGE_SPD = 1.5f; // a second
    static HeaderRoot* Instance() { return instance_g.get(); }

    void add(Body* body);
    void remove(Body* body);
    HeaderBody* getBody(); // makes it where there is none
    void playCompAnim() { getBody()->playCompAnim(); }

    void created() override { instance_g = this; }
    void destroyed() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    static inline engine::Ref<HeaderRoot> instance_g;
    engine::Ref<HeaderBody> hBodyPrefab_, hBody_;
    std::vector<engine::Ref<Body>> bodies_;
    float chargeRate_ = 0;
};

}
