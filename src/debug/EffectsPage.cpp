#include "debug/EffectsPage.h"
#include "base/Format.h"
#include "core/animation/AnimationCallback.h"
#include "core/animation/AnimationOperator.h"
#include "debug/ExceptionWindow.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/animation/ClipList.h"
#include "engine/animation/ControllerLine.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"

COMPONENT(Debug::EffectsPage)

namespace Debug {

using namespace engine;

void EffectsPage::created() { // before the effect below looks for its animators
    auto states = controllerFromLine("3[fillAmount=0>1] > end", {.component = "Image", .length = 2});
    controller_ = new AnimatorController(std::make_shared<ControllerData>(std::move(states)));
    effect_->object()->add<Animator>()->setController(controller_);
    object()->add<Sub::ExceptionWindow>();
}

void EffectsPage::started() {
    play(1);
    walk();
}

void EffectsPage::play(float speed) {
    effect_->AnimationSpeed(speed);
    began_ = Time::time();
    steps_ = 0;
    effect_->play(3, [this, speed] {
        if (speed == 1)
            tell(base::format("the effect took {0:0.0} seconds", Time::time() - began_));
        else
            tell(base::format("the fast one was over in step {0}", steps_));
        if (speed == 1)
            play(10000);
        else
            effect_->AnimationSpeed(1);
    });
}

// The second model sets out half a pass later.
void EffectsPage::walk() {
    auto data = std::make_shared<ClipData>();
    data->name = "walk";
    data->length = 1;
    data->loop = true;
    clip_ = new AnimationClip(data);
    for (int i = 0; i < 2; ++i) {
        Object* model = Object::create("Model", transform());
        auto* clips = model->add<ClipList>();
        clips->playAutomatically = false;
        clips->add(*clip_);
        Anim::AnimationCallback::add(*model, 0.25f, [this, i] {
            ++passes_[i];
            if (passes_[0] + passes_[1] == 6)
                tell(base::format("the models passed {0} and {1} times", passes_[0], passes_[1]));
        });
        timer(i * 0.5).bindTo(*clips).subscribe([clips](int64_t) { clips->play(); });
    }
}

void EffectsPage::eachUpdate() {
    ++steps_;
    if (effect_->IsRunning()) effect_->update(Time::delta());
    if (thrown_ == 0 || Time::time() < thrown_ + 1) return;
    thrown_ = 0;
    tell("the game goes on");
}

void EffectsPage::immediateGui() {
    if (!Gui::button({500, 1180, 200, 80}, "Throw")) return;
    thrown_ = Time::time();
    throw std::runtime_error("thrown on purpose");
}

void EffectsPage::destroyed() {
    destroyNow(controller_);
    destroyNow(clip_);
}

void EffectsPage::tell(const std::string& line) { report_->setText(report_->text() + line + "\n"); }

void EffectsPage::fields(Fields& f) {
    f("report_", report_);
    f("effect_", effect_);
}

}
