// Numbered animations, and such as play once.
#include "assets/OneShotPlayer.h"
#include "engine/Time.h"
#include "engine/widgets/Gui.h"

namespace Sandbox::AnimationTest {

using engine::Gui, engine::Rect;

// Buttons start the animations, and eachUpdate hands time to whichever players are set. The
// operator is found in started and not listed in fields, so only its model has to be assigned.
class AnimationTest : public ComponentEx {
public:
    void created() override { aaaa_->setActive(false); }
    void started() override {
        // Without a model animOp_ stays null, which the update and the first three buttons allow
        // for.
        if (animationModel_) animOp_ = animationModel_->getOrAdd<Anim::AnimationOperator>();
    }
    void eachUpdate() override {
        // Read once, so that all players advance by the same step.
        const float time = engine::Time::delta();
        if (animOp_) animOp_->update(time);
        if (oneShotAnimatorPlayer_) oneShotAnimatorPlayer_->update(time);
        if (particleModel_) particleModel_->update(time);
    }
    void immediateGui() override {
        const auto button = [](float y, const char* name) { return Gui::button(Rect{64, y, 128, 64}, name); };
        const auto nothing = [] {};
        // The button comes before the null check, so it is drawn even without an operator. Labels
        // count from 1 and animations from 0.
        if (button(64, "Animation 1") && animOp_) animOp_->play(0, nothing);
        if (button(128, "Animation 2") && animOp_) animOp_->play(1, nothing);
        if (button(192, "Animation 3") && animOp_) animOp_->play(2, nothing);
        if (button(256, "Animation 4")) {
            oneShotAnimatorPlayer_->play(nullptr);
            // Hidden since created; once shown, nothing here hides it again.
            aaaa_->setActive(true);
        }
        if (button(320, "Animation 5")) particleModel_->play(nullptr);
    }
    void fields(engine::Fields& f) override {
        f("animationModel_", animationModel_);
        f("aaaa_", aaaa_);
        f("particleModel_", particleModel_);
        f("oneShotAnimatorPlayer_", oneShotAnimatorPlayer_);
    }

private:
    engine::Ref<engine::Object> animationModel_, aaaa_;
    engine::Ref<Anim::OneShotPlayer> particleModel_, oneShotAnimatorPlayer_;
    engine::Ref<Anim::AnimationOperator> animOp_;
};

}

COMPONENT(Sandbox::AnimationTest::AnimationTest)
