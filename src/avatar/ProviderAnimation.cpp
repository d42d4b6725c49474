// How a figure moves: her body, her gear and weapons with it, her special attack.
#include "avatar/AttachmentParts.h"
#include "avatar/BlendingParts.h"
#include "avatar/FaceAnimationManager.h"
#include "avatar/LiveCameraUIObject.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/SpAttackBody.h"
#include "avatar/SpPartsSyncAnimController.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/animation/AnimatorExtension.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/animation/StateEvents.h"
#include "tables/avatar/AvataroptionpartssyncanimationlistTableAccessor.h"
#include "tables/avatar/Mirel_State_ListTableAccessor.h"

namespace Common::Avatar {

using Provider = MirelAvatarProvider;
using Anim::AnimatorExtension;

// Plays named states on the body's animator and passes the matching requests on to gear, weapons
// and the special attack's model. The playAnimation family goes through begin, which notes name,
// hash and frame; playAnimationEnd and IsAnimationUpdated read those notes later. Callbacks for a
// motion's end share one subscription in handle_, fed by the animator's state events. A jump in
// pose also stops the springs of hair and cloth for a frame, and eachLateUpdate has to run for the
// resets that follow. The special attack needs setupSp before startSpSkill, and endSpSkill acts
// once per start.
static void call(const Provider::Action& action) {
    if (action) action();
}

// --- her body

// A script that asks for a motion that nobody knows goes on.
void Provider::reportUnknownState(base::Hash name, const Action& callBack) const {
    // The callback runs at once, so a script that waits for the motion's end is not left hanging.
    Diagnostics::Error::stop(base::format("unknown state {0}", name.value));
    call(callBack);
}
// Empty when the state table has no key for the hash; the callers below choose what that means.
static std::optional<std::string> stateOf(base::Hash name) {
    return Singleton<Mirel_State_ListTableAccessor>::Instance()->getKeyFromHash(name);
}
// The hash is only a way in: the table turns it into a name and the overload for names does the
// work.
void Provider::playAnimation(base::Hash name, Action callBack, float normalizedTime) {
    const auto state = stateOf(name);
    state ? playAnimation(*state, std::move(callBack), normalizedTime) : reportUnknownState(name, callBack);
}
void Provider::playAnimationCrossFade(base::Hash name, float transitionDuration, Action callBack,
                                      float normalizedTime) {
    const auto state = stateOf(name);
    state ? playAnimationCrossFade(*state, transitionDuration, std::move(callBack), normalizedTime)
          : reportUnknownState(name, callBack);
}
void Provider::playAnimationEnd(base::Hash name, Action callBack) {
    // Hash 0 and a hash that the table lacks both become an empty name, which the overload for
    // names takes as "whatever is playing now". Nothing is reported here, unlike in the two
    // methods above.
    playAnimationEnd(name.value ? stateOf(name).value_or("") : "", std::move(callBack));
}

// Call this once the animator has been told to play. The frame lets IsAnimationUpdated tell a
// motion begun just now from one that has had a frame to run; name and hash are what
// playAnimationEnd compares.
void Provider::begin(const std::string& name, float transitionDuration) {
    lastTransDuration_ = transitionDuration;
    playingAnimLastFrame_ = engine::Time::frame();
    playingAnimNameHash_ = base::hashName(name);
    playingAnimName_ = name;
}

void Provider::playAnimation(const std::string& name, Action callBack, float normalizedTime) {
    // While she is inactive nothing plays and the callback is not run, whereas a missing animator
    // runs it straight away.
    if (!object()->isActiveInHierarchy()) return;
    engine::Animator* animator = BodyAnimator();
    if (!animator) return call(callBack);
    if (!animator->hasState(name)) return reportUnknownState(base::hashName(name), callBack);
    if (currentSetting_.EnableAutoWink()) Avatar()->requestAutoWink(name);
    // An update by 0 moves no time on but lets the animator take in what is pending. The one after
    // play puts her into the new state within this call, so that current(0) and her pose agree
    // with what begin notes down.
    animator->update(0);
    AnimatorExtension::play(*animator, name, -1, normalizedTime);
    animator->update(0);
    begin(name, 0);
    // An empty callback leaves the earlier subscription in handle_ as it is.
    if (callBack) setAnimationEndCallback(std::move(callBack));
    // The pose has jumped, and springs that went on from the old one would whip hair and cloth
    // across.
    resetSplingManager();
}

void Provider::playAnimationCrossFade(const std::string& name, float transitionDuration, Action callBack,
                                      float normalizedTime) {
    if (!object()->isActiveInHierarchy()) return;
    engine::Animator* animator = BodyAnimator();
    if (!animator) return call(callBack);
    if (!animator->hasState(name)) return reportUnknownState(base::hashName(name), callBack);
    // A fade of no length is a jump like playAnimation's, so the springs need the same treatment;
    // a real fade moves her gradually and they can follow.
    if (transitionDuration <= 0) resetSplingManager();
    // If another motion was begun in this same frame, the animator may not have taken it in yet,
    // and the length read next would belong to the state before it.
    if (!IsAnimationUpdated()) animator->update(0);
    const float length = animator->current(0).length;
    // crossFade wants the duration as a share of the current state's length, not in seconds: 0.3 s
    // out of a state of 1.5 s gives 0.2. A length of 0 would divide by zero, so it becomes a fade
    // of 0.
    AnimatorExtension::crossFade(*animator, name, length > 0 ? transitionDuration / length : 0, -1, normalizedTime);
    begin(name, transitionDuration);
    // Handed over even when empty: it then takes the earlier callback's place in handle_, and
    // call() skips it when the end comes.
    setAnimationEndCallback(std::move(callBack));
    if (currentSetting_.EnableAutoWink()) Avatar()->requestAutoWink(name);
}

// Whoever skips a scene sees the motion's last picture.
void Provider::playAnimationEnd(const std::string& name, Action callBack) {
    if (!object()->isActiveInHierarchy()) return;
    engine::Animator* animator = BodyAnimator();
    if (!animator) return call(callBack);
    // There is nothing to skip if no motion was begun, or if she is no longer in motion and a
    // frame has passed since the start. In the starting frame IsInMotion is not relied on, as the
    // animator may not have caught up.
    if (!playingAnimName_ || (!Avatar()->IsInMotion() && IsAnimationUpdated())) return;
    // A caller may name another motion than the one noted, and that name then becomes the one to
    // compare with. The notes change even if the animator turns out to be elsewhere.
    if (!name.empty() && base::hashName(name) != playingAnimNameHash_) {
        playingAnimNameHash_ = base::hashName(name);
        playingAnimName_ = name;
    }
    const engine::StateInfo now = animator->current(0);
    // The jump is made only if the animator is really in the noted state; otherwise it stays where
    // it is and just the notes, springs and callback below are dealt with.
    if (now.name == playingAnimName_) {
        if (animator->clips(0).empty()) return;
        // Just short of 1, because a looping state at 1 would be back at its first picture. A
        // state that does not loop passes 1 with the next bit of time, which is what hasRunOut
        // waits for.
        AnimatorExtension::play(*animator, now.fullPath, -1, 0.99999);
    }
    // Counts as a fresh start: IsAnimationUpdated is false again until the next frame.
    playingAnimLastFrame_ = engine::Time::frame();
    resetSplingManager();
    if (callBack) setAnimationEndCallback(std::move(callBack));
}

// Two things count as the end, both on layer 0: entering a state called "end", or a state without
// a loop reaching normalized time 1. A looping motion therefore needs an "end" state after it to
// finish.
void Provider::setAnimationEndCallback(Action callback) {
    const engine::StateEvents* events = Avatar() ? Avatar()->StateMachineTrigger() : nullptr;
    if (!events) return;
    const auto isEnd = [](const engine::StateEvent& event) { return event.layer == 0 && event.state.is("end"); };
    const auto hasRunOut = [](const engine::StateEvent& event) {
        return event.layer == 0 && !event.state.loop && event.state.time >= 1;
    };
    // first() closes the stream after one event, so the callback runs at most once even if both
    // signs of the end turn up. handle_ holds a single subscription, and the next call overwrites
    // it.
    handle_ = events->entry.stream()
                  .where(isEnd)
                  .merge(events->update.stream().where(hasRunOut))
                  .first()
                  .subscribe([callback = std::move(callback)](const engine::StateEvent&) { call(callback); });
}

void Provider::updateAnimation() {
    if (engine::Animator* animator = BodyAnimator()) animator->update(0);
}
// With a motion begun in frame 120 this is false throughout frame 120 and true from 121 on. Before
// the first motion it is false too, through the test for at least 1.
bool Provider::IsAnimationUpdated() const {
    return playingAnimLastFrame_ >= 1 && engine::Time::frame() > playingAnimLastFrame_;
}
engine::StateInfo Provider::PlayingAnimName() const {
    return BodyAnimator() ? BodyAnimator()->current(0) : engine::StateInfo();
}
void Provider::setAnimationEnable(bool flag) {
    if (engine::Animator* animator = BodyAnimator()) animator->setEnabled(flag);
}
void Provider::setAnimSpeed(float speed) {
    engine::Animator* animator = BodyAnimator();
    if (!animator) return;
    // animSpeed_ keeps the value beside the animator's own; arm and leg gear get the same speed so
    // that they stay in step with the body.
    animSpeed_ = animator->speed = speed;
    for (const AttachmentList* list : {&armAttachList_, &legAttachList_})
        for (const auto& part : *list) part->setAnimSpeed(speed);
}

// --- hair and cloth, when her pose jumps

void Provider::resetSplingManager() {
    // Parts whose springs are already off are passed over, so a second call in the same frame does
    // not list them twice, and springs that someone else turned off are not turned on afterwards.
    for (const auto& part : blendParts())
        if (part->getSpringManagerActive()) {
            part->setSpringManagerActive(false);
            part->resetSplingManager();
            stoppedSprings_.push_back(part); // beside those that an earlier call has stopped in this frame
        }
    // One subscription is kept. If a second call replaces the first, nothing is lost, since the
    // list of stopped parts is a member and whichever subscription fires takes the whole of it.
    resetSplingManagerDisposable_ = engine::oneFrame().bindTo(*this).subscribe([this](const engine::Unit&) {
        const BlendList stopped = std::exchange(stoppedSprings_, {});
        if (!object()->isActiveInHierarchy()) return;
        for (const auto& part : stopped) part->setSpringManagerActive(true);
    });
    // Two more resets follow in the next two late updates, while the new pose settles.
    resetPhysCnt_ = 2;
}
// For when the springs must not stay off for a frame: off and on again within the call, then the
// reset, with one more in the next late update.
void Provider::resetSplingManagerImmediate() {
    for (const auto& part : blendParts())
        if (part->getSpringManagerActive()) {
            part->setSpringManagerActive(false);
            part->setSpringManagerActive(true);
            part->resetSplingManager();
        }
    resetPhysCnt_ = 1;
}
// Counts down what the two methods above have set: 2 gives resets in two late updates, 0 costs
// nothing.
void Provider::eachLateUpdate() {
    if (resetPhysCnt_ == 0) return;
    --resetPhysCnt_;
    for (const auto& part : blendParts()) part->resetSplingManager();
}

// --- skills of her gear

static constexpr const char *ArmOut = "armSkillOutTrigger", *LegOut = "legSkillOutTrigger", *SpOut = "spOutTrigger";

void Provider::eachOption(const Controllers<OptionPartsSyncAnimController>& list, auto&& action) {
    for (const auto& controller : list) action(*controller);
}
// The flag also opens setAttachBlendParameter, so from here on the arm gear follows her direction
// of movement.
void Provider::armSkillStart(bool crossFade, float transitionDuration) {
    armSkillFlag_ = true;
    // A trigger stays set until a transition uses it up. One left from an earlier armSkillLoopEnd
    // would end this skill's loop as soon as it began.
    if (engine::Animator* animator = BodyAnimator()) animator->resetTrigger(ArmOut);
    eachOption(armOpt_, [&](auto& part) { part.startSkill(crossFade, transitionDuration); });
}
void Provider::armSkillEnd(bool crossFade, float transitionDuration) {
    armSkillFlag_ = false;
    eachOption(armOpt_, [&](auto& part) { part.endSkill(crossFade, transitionDuration); });
}
// Only tells the body's animator to leave the loop. The gear is told by armSkillEnd, which also
// clears the flag.
void Provider::armSkillLoopEnd() {
    if (engine::Animator* animator = BodyAnimator()) animator->setTrigger(ArmOut);
}
void Provider::legSkillStart(bool crossFade, float transitionDuration) {
    legSkillFlag_ = true;
    eachOption(legOpt_, [&](auto& part) { part.startSkill(crossFade, transitionDuration); });
}
void Provider::legSkillEnd(bool crossFade, float transitionDuration) {
    legSkillFlag_ = false;
    eachOption(legOpt_, [&](auto& part) { part.endSkill(crossFade, transitionDuration); });
}
void Provider::legSkillLoopEnd() {
    if (engine::Animator* animator = BodyAnimator()) animator->setTrigger(LegOut);
}

// Valid forms run from 0 to STATE_MAX - 1.
static bool isForm(int state) { return state >= 0 && state < OptionPartsSyncAnimController::STATE_MAX; }
void Provider::playArmPartsChange(int state, Action callback, float normalizedTime) {
    // Form 2 plays "v52", and the legs' counterpart below "w52". A number out of range plays
    // nothing and does not run the callback.
    if (isForm(state)) playAnimation(base::format("v5{0}", state), std::move(callback), normalizedTime);
}
void Provider::playLegPartsChange(int state, Action callback, float normalizedTime) {
    if (isForm(state)) playAnimation(base::format("w5{0}", state), std::move(callback), normalizedTime);
}
void Provider::changeArmOptionParts(int state) {
    eachOption(armOpt_, [&](auto& part) { part.changeState(state); });
}
void Provider::changeLegOptionParts(int state) {
    eachOption(legOpt_, [&](auto& part) { part.changeState(state); });
}

// --- body, gear and weapons together

void Provider::playSyncAnimation(const std::string& state, int layer, float fixedTime, Action callBack) {
    engine::Animator* animator = BodyAnimator();
    if (animator && animator->hasState(state, layer))
        AnimatorExtension::playInFixedTime(*animator, state, layer, fixedTime);
    selectOptionPartsAnimation(state, 0, fixedTime);
    selectWeaopnPartsAnimation(state, 0, fixedTime);
    if (callBack) setAnimationEndCallback(std::move(callBack));
}
void Provider::playSyncCrossFadeAnimation(const std::string& state, float transitionDuration, Action callBack) {
    engine::Animator* animator = BodyAnimator();
    if (animator && animator->hasState(state))
        AnimatorExtension::crossFadeInFixedTime(*animator, state, transitionDuration);
    selectOptionPartsAnimation(state, transitionDuration, 0);
    selectWeaopnPartsAnimation(state, transitionDuration, 0);
    if (callBack) setAnimationEndCallback(std::move(callBack));
}
void Provider::selectOptionPartsAnimation(const std::string& state, float transitionDuration, float fixedTime) {
    for (const auto* list : {&armOpt_, &legOpt_})
        eachOption(*list, [&](auto& part) { part.request(state, transitionDuration, fixedTime); });
    // Verniers get a transition of 0 whatever the others get: they switch without a blend.
    eachOption(vernierOpt_, [&](auto& part) { part.request(state, 0, fixedTime); });
}
void Provider::selectWeaopnPartsAnimation(const std::string& state, float transitionDuration, float fixedTime) {
    for (const auto& part : spComboList_) part->request(state, transitionDuration, fixedTime);
    for (const auto& part : shortWep_) part->request(state, transitionDuration, fixedTime);
    for (const auto& part : longWep_) part->request(state, transitionDuration, fixedTime);
}

void Provider::setBlendTreeParameter(float directionX, float directionY) {
    // Parameters are written only once the animator is initialized. The gear below is served
    // either way.
    if (engine::Animator* animator = BodyAnimator(); animator && animator->isInitialized()) {
        animator->setFloat("DirectionX", directionX);
        animator->setFloat("DirectionY", directionY);
    }
    setAttachBlendParameter(directionX, directionY);
}
void Provider::setAttachBlendParameter(float directionX, float directionY) {
    if (armSkillFlag_)
        for (const auto& part : armAttachList_) part->setMoveBlendTreeParameter(directionX, directionY);
}
void Provider::setVernierAnim(const std::string& state) {
    const auto table = Singleton<AvataroptionpartssyncanimationlistTableAccessor>::Instance();
    // The table decides both whether a body state concerns the verniers and which state of theirs
    // goes with it.
    if (!table->getVernierAnimationFlag(state)) return;
    for (const auto& part : vernierList_) part->playAnim(table->getCallVernierState(state), 0, 0);
}
void Provider::playArmAttachAnim(const std::string& state) {
    for (const auto& part : armAttachList_) part->playAnim(state, 0, 0);
}
void Provider::setShortWeaponAnimSpeed(float speed) {
    for (const auto& part : shortWep_) part->setAnimSpeed(speed);
}
void Provider::setLongWeaponAnimSpeed(float speed) {
    for (const auto& part : longWep_) part->setAnimSpeed(speed);
}

// --- in the hangar

bool Provider::playAnim(const AttachmentList& parts, engine::NameId state, bool crossFade) {
    bool any = false;
    for (const auto& part : parts) {
        if (part->getAnimes().empty()) continue;
        any = true;
        crossFade ? part->playCrossFadeAnim(state, 0, 0) : part->playAnim(state, 0, 0);
    }
    return any;
}
bool Provider::hangerArmSkillStart(bool momentFlag, bool crossFade) {
    // The flag is set even if no part can play, just as in armSkillStart; momentFlag only picks
    // the state.
    armSkillFlag_ = true;
    return playAnim(armAttachList_, momentFlag ? "moveBlendTree" : "k02", crossFade);
}
bool Provider::hangerArmSkillEnd(bool momentFlag, bool crossFade) {
    armSkillFlag_ = false;
    return playAnim(armAttachList_, momentFlag ? "k01" : "k04", crossFade);
}
bool Provider::hangerLegSkillStart(bool momentFlag, bool crossFade) {
    legSkillFlag_ = true;
    return playAnim(legAttachList_, momentFlag ? "l03" : "l02", crossFade);
}
bool Provider::hangerLegSkillEnd(bool momentFlag, bool crossFade) {
    legSkillFlag_ = false;
    return playAnim(legAttachList_, momentFlag ? "l01" : "l04", crossFade);
}

// --- her special attack. Its motions come in threes: e01 to e03, e04 to e06 …, and h01 … for the model's

static std::string spState(char kind, int number) { return kind + base::format("{0:D2}", number); }

// The model's body is looked up once and kept, and the later Sp methods test it for null. A model
// without an SpAttackBody can still be shown by startSpSkill but gets no motions or callbacks.
void Provider::setupSp(const std::shared_ptr<AttachmentParts>& spAtkParts) {
    spAtkAttach_ = spAtkParts;
    spAtkBody_ = spAtkParts->Template()->get<SpAttackBody>();
    if (!spAtkBody_) return;
    spUIObjs_.clear();
    for (LiveCameraUIObject* picture : spAtkParts->Template()->getAllInChildren<LiveCameraUIObject>(true)) {
        picture->setup(picture->transform()->parent());
        spUIObjs_.emplace_back(picture);
    }
}

void Provider::hideSpObjects() {
    // Entries may have gone since the list was filled, hence the test.
    for (engine::Object* object : spObjExcludeSpComboList_)
        if (object) object->setActive(false);
}

void Provider::startSpSkill(int index, SpCallbacks callbacks) {
    currentSpIndex_ = index;
    isSpRunning_ = true;
    using EventType = SpAttackEvent::EventType;
    // The caller's handlers go in first, with isAdd false; her own are added behind them with
    // true. The handler's type picks the overload, so event and sound share a name.
    setSpAttackCallBack(std::move(callbacks.event), false);
    setSpAttackCallBack(std::move(callbacks.sound), false);
    setSpEffectCallBack(std::move(callbacks.effect), false);
    setSpAttackCallBack(
        [self = engine::Ref<Provider>(this)](EventType type) {
            if (type == EventType::ControlleOn && self) self->hideSpObjects();
        },
        true);
    if (engine::Animator* animator = BodyAnimator()) {
        animator->resetTrigger(SpOut);
        // Index 0 starts at "e01", index 1 at "e04", index 2 at "e07". A body without the state
        // keeps its motion while the model still plays.
        if (animator->hasState(spState('e', index * 3 + 1)))
            AnimatorExtension::play(*animator, spState('e', index * 3 + 1));
    }
    if (spAtkAttach_) spAtkAttach_->setActive(true);
    if (spAtkBody_) {
        // endSpSkill sets this trigger on the model; if no transition has used it up, it would
        // throw the new attack out of its first motion.
        spAtkBody_->resetAnimTrigger(SpOut);
        spAtkBody_->playAnim(spState('h', index * 3 + 1));
    }
    for (const auto& combo : spComboList_) combo->clearCache();
    setSpAttackCallBack(
        [self = engine::Ref<Provider>(this)](EventType type) {
            if (type == EventType::SpComboMeleeLegOptionSync && self && self->Avatar())
                self->Avatar()->applyAlterAnimation(AvatarAnimation::AlterType::SpComboMelee);
        },
        true);
}
// Pictures that have gone since setupSp are left out. The pointers are for use at once, not for
// keeping.
std::vector<LiveCameraUIObject*> Provider::SpPictures() const {
    std::vector<LiveCameraUIObject*> pictures;
    for (LiveCameraUIObject* picture : spUIObjs_)
        if (picture) pictures.push_back(picture);
    return pictures;
}

void Provider::endSpSkill() {
    // Clearing the flag in the same step makes a second call, or one without a start, do nothing.
    if (!std::exchange(isSpRunning_, false)) return;
    const int first = currentSpIndex_ * 3 + 1;
    // Index 1 gives first = 4, so the body plays "e04_e06", the way from the first motion of the
    // three to the last, and the model "h06".
    const std::string exit = spState('e', first) + "_" + spState('e', first + 2);
    if (engine::Animator* animator = BodyAnimator(); animator && animator->hasState(exit, 0))
        AnimatorExtension::playInFixedTime(*animator, exit, 0, 0);
    if (!spAtkBody_) return;
    spAtkBody_->setAnimTrigger(SpOut);
    // Index 7 is the exception: first is 22, but the model ends with "h23" instead of "h24".
    spAtkBody_->playAnim(spState('h', currentSpIndex_ == 7 ? 23 : first + 2));
}
void Provider::abortSpSkill() { hideSpObjects(); }
void Provider::setSpSkillAnimSpeed(float speed) {
    if (spAtkBody_) spAtkBody_->setAnimSpeed(speed);
}

// The model raises these events, so without one the handler is dropped. The same goes for the two
// setters below.
void Provider::setSpAttackCallBack(SpAttackEvent::SpAttackEventCallback::Handler callBack, bool isAdd) {
    if (spAtkBody_) spAtkBody_->setSpAttackEventCallBack(std::move(callBack), isAdd);
}
void Provider::setSpAttackCallBack(SpAttackEvent::SpAttackSoundEventCallback::Handler callBack, bool isAdd) {
    if (spAtkBody_) spAtkBody_->setSpAttackEventCallBack(std::move(callBack), isAdd);
}
void Provider::setSpEffectCallBack(SpAttackEvent::SpAttackEffectCallBack::Handler callBack, bool isAdd) {
    if (spAtkBody_) spAtkBody_->setSpEffectEventCallBack(std::move(callBack), isAdd);
}

}
