#pragma once
#include "core/FSMBase.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include <optional>
#include <string>
#include <vector>

class UnitBase;
namespace Common {
class EffectBody;
}
namespace engine {
class Material;
}

namespace UnitCtrl {

// Shows where a character was hit: an effect that opens, then one that stays for a moment.
class CircleHitEffectCtrl {
public:
    struct CircleHitCtrlSignal {
        static constexpr int Complete = 1, Visible = 2, Invisible = 3, Abort = 4, EndAnimation = 5;
    };
    static constexpr float VISIBLE_TIME = 1, INVISIBLE_TIME = 0.3f;

    ~CircleHitEffectCtrl();
    void setup(std::vector<std::string> effects); // the opening one, and the one that stays
    void effectLoadedSetup(UnitBase* parentUnit);
    void playEffect(std::optional<engine::Vector3> hitPosition); // none: ends it
    void anomalyStopEffect();
    void update();
    void Dispose();

private:
    int initState(int signal);
    int waitState(int signal);
    int startState(int signal);
    int loopState(int signal);
    void setAlpha(float ratio);

    std::vector<std::string> effectIds_;
    StateMachineBase::FSMBase state_;
    engine::Ref<Common::EffectBody> inEffect_, loopEffect_;
    float timeCounter_ = 0;
    std::vector<engine::Ref<engine::Material>> materials_;
    std::vector<engine::Colour> defaultColors_;
};

}
