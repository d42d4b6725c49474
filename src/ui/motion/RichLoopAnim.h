#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"

namespace engine {
class CanvasGroup;
}
namespace UI {
class UIImageEx;
}

namespace Common::UI {

// Moves, turns, scales and colours along curves, in a loop or once.
class RichLoopAnim : public ComponentEx {
public:
    enum class PlayMode { FixedTimeLoop, LocalTimeLoop, Once }; // the first keeps all such animations in step

    template <class T>
    struct Anim {
        bool enabled = false;
        engine::Curve curve = engine::Curve::linear(0, 0, 1, 1);
        T from, to;
        void fields(engine::Fields& f);
    };
    struct Info {
        engine::Ref<engine::Transform> trans;
        engine::Ref<::UI::UIImageEx> uiImage;
        engine::Ref<engine::CanvasGroup> cg;
        float speed = 0.5f; // the seconds of a round
        Anim<engine::Vector3> posAnim{.from = {}, .to = engine::Vector3::one()}, scaleAnim = posAnim, rotAnim = posAnim;
        Anim<engine::Vector2> sizeAnim{.from = {}, .to = {1, 1}};
        Anim<engine::Colour> colorAnim{.from = {1, 1, 1, 1}, .to = {1, 1, 1, 1}};
        Anim<float> alphaAnim{.from = 0, .to = 1};
        void fields(engine::Fields& f);
        void update(double time, bool loop);
    };

    PlayMode playMode = PlayMode::FixedTimeLoop;
    void play(); // from the beginning
    void stop(); // where it is

    void enabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void step();

    std::vector<Info> targets_;
    bool playOnEnable_ = true, isPlaying_ = false;
    double localTime_ = 0;
};
ENUM_NAMES(RichLoopAnim::PlayMode, {"FixedTimeLoop", 0}, {"LocalTimeLoop", 1}, {"Once", 2})

}
