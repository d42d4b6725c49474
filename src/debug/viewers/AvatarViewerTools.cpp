// The viewer's tools for special attacks, for the home, and for the mouth.
#include "avatar/MirelAvatarProvider.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/animation/AnimatorExtension.h"
#include "debug/viewers/AnimationRuleEditor.h"
#include "debug/viewers/AvatarBuilderViewer.h"
#include "debug/viewers/AvatarViewer.h"
#include "debug/viewers/ModelSetting.h"
#include "engine/Time.h"

namespace Sandbox::MirelViewer {

using engine::Gui, engine::Rect;
using Phase = AvatarViewer::SpPhase;

// --- special attacks: each has a motion that begins it, one that goes on, and one that ends it

static std::string spState(int index, int part) { return base::format("e{0:D2}", index * 3 + part); }

// Draws the skill panel and starts a skill; from there updateSpSkill() carries it through its
// phases. The button is handled before the fields are read, so a press uses the values of the pass
// before.
void AvatarViewer::showSpSkill(Provider& provider) {
    const Rect place{950, 530, 140, 80};
    Gui::box(place);
    if (Gui::button(Rect{952, 532, 136, 24}, "SPスキル")) {
        spSkill_.phase = Phase::Begins;
        spSkill_.timeCnt = 0;
        provider.startSpSkill(spSkill_.index, {});
    }
    Gui::label(Rect{948, 558, 66, 20}, "SP index");
    Gui::label(Rect{1014, 558, 84, 20}, "Loop Time");
    spSkill_.indexText = Gui::textField(Rect{952, 582, 66, 24}, spSkill_.indexText);
    spSkill_.loopTimeText = Gui::textField(Rect{1020, 582, 66, 24}, spSkill_.loopTimeText);
    // A text that is no number from 0 to 8 leaves the last good index in place. With three motions
    // to a skill, index 0 has e01 to e03 and index 8 has e25 to e27.
    if (const auto index = base::tryParse<int>(spSkill_.indexText); index && *index >= 0 && *index <= 8)
        spSkill_.index = *index;
    // An unreadable time counts as 0, which ends the loop in the same update that reaches it.
    spSkill_.loopTime = base::tryParse<float>(spSkill_.loopTimeText).value_or(0);
}

// Follows the skill by watching the animator. Begins waits until the opening motion is seen,
// Enters until it has gone, and only then does the time count. Without the wait in Begins, the
// frames before the opening motion starts would pass for its end.
void AvatarViewer::updateSpSkill() {
    Provider* provider = her();
    if (!provider || spSkill_.phase == Phase::Idle) return;
    const bool isEntering = provider->BodyAnimator()->current(0).is(spState(spSkill_.index, 1));
    if (spSkill_.phase == Phase::Begins && isEntering) spSkill_.phase = Phase::Enters;
    if (spSkill_.phase == Phase::Enters && !isEntering) spSkill_.phase = Phase::Loops;
    if (spSkill_.phase != Phase::Loops) return;
    // Counts from the update in which the opening motion is first seen gone. With a loop time of 1
    // and updates of 0.25 seconds, the fourth one ends the skill.
    spSkill_.timeCnt += engine::Time::delta();
    if (spSkill_.timeCnt < spSkill_.loopTime) return;
    provider->endSpSkill();
    // Goes straight to the closing motion: for index 2 that is 2 * 3 + 3, or e09.
    Anim::AnimatorExtension::play(*provider->BodyAnimator(), spState(spSkill_.index, 3), 0, 0);
    spSkill_.phase = Phase::Idle;
}

// --- at home

void AvatarViewer::showPersonality() {
    Gui::box(Rect{948, 530, 148, 50});
    Gui::label(Rect{948, 532, 148, 20}, "ホームアニメーション");
    personal_ = Gui::textField(Rect{952, 554, 66, 24}, personal_);
    if (Gui::button(Rect{1020, 554, 68, 24}, "リロード")) reloadAs(personal_);
}

// "7" is 007, "7_3" is 007_03. Anything else is forgotten.
void AvatarViewer::reloadAs(const std::string& personality) {
    // A reference into the shared settings, so assigning to it changes the id kept there and not a
    // copy.
    std::string& known = ModelSettingManager::Instance().Anim.personalId;
    const size_t line = personality.find('_');
    const auto number = base::tryParse<int>(personality.substr(0, line));
    // Without an underscore the second number counts as a valid 0, so the check below passes, and
    // it is left out of the id.
    const auto second = line == personality.npos ? std::optional(0) : base::tryParse<int>(personality.substr(line + 1));
    if (number && second) {
        known = base::format("{0:D3}", *number);
        if (line != personality.npos) known += base::format("_{0:D2}", *second);
        // Sets off the stream joined in setup(), so the figure is loaded again even though no list
        // has changed.
        homePersonalObs_.next({});
    }
    // Puts the tidied id into the text field, or the last good one if the input was refused. It
    // must come last: `personality` may refer to personal_ itself, as it does when called from
    // showPersonality().
    personal_ = known;
}

void AvatarViewer::showLookAt(Provider& provider) {
    if (!Gui::button(Rect{950, 590, 140, 20}, enableLookAt_ ? "LookAt : True" : "LookAt : False")) return;
    enableLookAt_ = !enableLookAt_;
    // She is given the viewer's camera to look at, and null when it is switched off. show() resets
    // the flag, so it has to be switched on again after a reload.
    provider.setLookAt(enableLookAt_, enableLookAt_ ? camera_->object() : nullptr);
    if (enableLookAt_) provider.setLookAtWeight(1, 0.5f);
}

void AvatarViewer::showPhysics() {
    if (!Gui::button(Rect{950, 620, 140, 20}, enablePhys_ ? "Physics : True" : "Physics : False")) return;
    enablePhys_ = !enablePhys_;
    // Goes through the builder and not the provider. show() sets the flag anew with each figure,
    // on for home modes and off for others.
    builder_->setSpringManagerActive(enablePhys_);
}

// --- her face, close by

void AvatarViewer::onGUIFacial() {
    Provider* provider = her();
    if (!provider) return;
    const auto row = [](int i) { return Rect{300, 10 + float(i) * 26, 190, 24}; };
    lipSyncMsg_ = Gui::textField(row(0), lipSyncMsg_);
    lipSyncTargetName_ = Gui::textField(row(1), lipSyncTargetName_);
    lipSyncTime_ = Gui::textField(row(2), lipSyncTime_);
    // The time is read only when the button is pressed; a text that is no number is passed as 0.
    if (Gui::button(row(3), "口パク開始"))
        provider->deteriorationLipSync(lipSyncMsg_, base::tryParse<float>(lipSyncTime_).value_or(0),
                                       lipSyncTargetName_);
}

}
