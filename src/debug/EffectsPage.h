#pragma once
#include "engine/Component.h"

namespace engine {
class AnimatorController;
class AnimationClip;
class Text;
}
namespace Anim {
class AnimationOperator;
}

namespace Debug {

// Plays an effect at its own speed and at once, walks two models with one clip, and has a button that throws. Its
// report says what came of it.
class EffectsPage : public engine::Component {
public:
    void created() override;
    void started() override;
    void eachUpdate() override;
    void immediateGui() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void play(float speed);
    void walk();
    void tell(const std::string& line);

    engine::Ref<engine::Text> report_;
    engine::Ref<Anim::AnimationOperator> effect_;
    engine::Ref<engine::AnimatorController> controller_;
    engine::Ref<engine::AnimationClip> clip_;
    double began_ = 0, thrown_ = 0;
    int steps_ = 0, passes_[2] = {};
};

}
