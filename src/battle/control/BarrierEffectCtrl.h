#pragma once
#include "core/FSMBase.h"
#include "engine/Math.h"
#include "engine/Ref.h"
#include <vector>

namespace Common {
class EffectBody;
}
namespace engine {
class Renderer;
}

namespace UnitCtrl {

// The bubble around a character that lights up when she is hit.
class BarrierEffectCtrl {
public:
    struct BarrierCtrlSignal {
        static constexpr int ON_BARRIER = 1, FADE_BARRIER = 2, OFF_BARRIER = 3, RESET_PARAM = 4;
    };
    static constexpr float DEFAULT_ALPHA_VALUE = 0.4f;

    ~BarrierEffectCtrl();
    struct Times {
        float stay = 0, display = 0;
    };
    void setup(Common::EffectBody* barrierEffect, Common::EffectBody* hitEffect, Times times, float minimumScale);
    void onBarrier(float scaleRatio); // 0: goes out
    void setScaleRatio(float ratio);  // 0: the minimum; 1: as it was made
    void update();
    void Dispose();

private:
    int initState(int signal);
    int mainState(int signal);
    int stayState(int signal);
    int fadeState(int signal);
    void stop();
    void light();
    void advance();
    void setCutoffRatio(float ratio);
    void setAlphaRatio(float ratio);

    struct ShaderProperty {
        engine::Ref<engine::Renderer> renderer;
        float defaultCutoff = 0;
        bool hasAlpha = false;
    };

    StateMachineBase::FSMBase state_;
    engine::Ref<Common::EffectBody> barrierEffect_, hitEffect_;
    Times times_;
    float counter_ = 0, hitEffCounter_ = 0;
    float defaultScale_ = 1, minimumScale_ = 0;
    std::vector<ShaderProperty> cutoffPropertys_;
};

}
