/*
 * Moves a figure between idle, low-camera, costume, frame-in and frame-out states, playing the
 * animation stored for each. setHandle has to find her first, since update does nothing without an
 * avatar. update then steps the current state while isCtrl allows it, and most states watch the
 * camera height or her motion to decide when to leave. trans and reset switch states, whether
 * called from outside or by a state itself. ENTER and EXIT carry the one-off work, EXECUTE the
 * repeated checks.
 */
#include "screens/home/scene/HomeCtrl.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "scenario/stage/TheaterStage.h"
#include "screens/home/scene/HomePlayers.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"

namespace Scenario::AvatarAnimCtrl {

using Signal = StateMachineBase::FSMBase::Signal;

static constexpr float DefaultStart = -std::numeric_limits<float>::infinity();

// --- of any figure

void Base::setHandle(base::Hash avatarHandle) {
    avatarHandle_ = avatarHandle;
    // When no avatar is found, the handle stays but the pointers below become null, so update and
    // playAnim do nothing until a later setHandle finds her.
    avatar_ = player_ ? player_->getLinkedAvatarModels(avatarHandle) : nullptr;
    auto* figure = avatar_ ? avatar_->provider() : nullptr;
    avatarCenter_ = figure ? figure->getNodeObject("center") : nullptr;
    if (figure) figure->setLookAtMinY(true, lookAtLimitY_g);
}

void Base::update() {
    // While isCtrl says no, the current state is held, not left, and carries on once control
    // returns.
    if (avatarHandle_.value && avatar_ && isCtrl()) state_.update();
}

void Base::playAnim(const std::string& state, float transitionDuration) {
    auto* figure = avatar_ && avatar_->model() ? avatar_->provider() : nullptr;
    // A motion that no script has set has an empty state: entering it still changes the state
    // machine, but not what she shows.
    if (state.empty() || !figure) return;
    // In effect any positive duration blends: 0.25 crossfades, while 0 switches straight over.
    if (transitionDuration > std::numeric_limits<float>::denorm_min())
        figure->playAnimationCrossFade(state, transitionDuration, nullptr, DefaultStart);
    else
        figure->playAnimation(state, nullptr, DefaultStart);
}

void Base::setLookAtWeight(float ratio, float transDuration) {
    if (auto* figure = avatar_ ? avatar_->provider() : nullptr) figure->setLookAtWeight(ratio, transDuration);
}

// --- at home

HomeCtrl::HomeCtrl(ScenarioPlayerHome& player) : Base(player), homePlayer_(&player) { reset(); }

void HomeCtrl::setMotion(const std::string& motion, const std::string& state) {
    static constexpr std::pair<std::string_view, Motion> names[] = {{"idle", Motion::Idle},
                                                                    {"low_camera", Motion::LowCamera},
                                                                    {"change_costume", Motion::ChangeCostume},
                                                                    {"frame_in", Motion::FrameIn},
                                                                    {"frame_out", Motion::FrameOut}};
    // An unknown name matches nothing and is dropped; a repeated one replaces the earlier state.
    for (auto& [name, which] : names)
        if (name == motion) motionList_[size_t(which)] = state;
}

void HomeCtrl::trans(Motion motion) {
    using StateMachineBase::FSMBase;
    switch (motion) {
    case Motion::None: return;
    case Motion::Idle: return reset();
    case Motion::LowCamera: return state_.transition(FSMBase::state<&HomeCtrl::stateLowCamera>(this));
    case Motion::ChangeCostume: return state_.transition(FSMBase::state<&HomeCtrl::stateChangeCostume>(this));
    case Motion::FrameIn: return state_.transition(FSMBase::state<&HomeCtrl::stateFrameIn>(this));
    case Motion::FrameOut: return state_.transition(FSMBase::state<&HomeCtrl::stateFrameOut>(this));
    }
}

bool HomeCtrl::isInMotion() const { return avatar_ && avatar_->model() && avatar_->model()->IsInMotion(); }

bool HomeCtrl::isCtrl() const {
    const auto manager = Home::HomeStageManager::InstanceOrNull();
    if (!homePlayer_ || !homePlayer_->FocusAvatarCtrl()) return false;
    // While a scene plays, update skips the state machine, so its camera and motion checks don't
    // run.
    if (manager && manager->ScenarioPlayer() && manager->ScenarioPlayer()->IsPlaying()) return false;
    return IsValid;
}

bool HomeCtrl::isUnderCameraPos() const {
    const auto* stage = homePlayer_ ? homePlayer_->TheaterStage() : nullptr;
    const auto* camera = stage ? stage->cameraCtrl() : nullptr;
    if (!camera || !avatarCenter_ || homePlayer_->IsOtherCamMode) return false;
    // True when the camera is the lower one: with her center at 1.2, a camera at 0.9 counts and
    // one at 1.2 doesn't.
    return camera->transform()->position().y < avatarCenter_->transform()->position().y;
}

int HomeCtrl::stateIdle(int signal) {
    if (signal != Signal::EXECUTE || isInMotion()) return 0;
    // Entering idle plays nothing by itself. Standing starts once the body has reached "end", so
    // the motion before it can finish.
    if (isStill()) playAnim(stateOf(Motion::Idle), 0.5f);
    if (isUnderCameraPos() && isCtrl()) trans(Motion::LowCamera);
    return 0;
}

// What she did is over, and nobody has asked for anything else.
bool HomeCtrl::isStill() const {
    engine::Animator* body = avatar_ && avatar_->model() ? avatar_->model()->Anim() : nullptr;
    return body && body->current().is("end");
}

int HomeCtrl::stateLowCamera(int signal) {
    if (signal == Signal::ENTER) {
        playAnim(stateOf(Motion::LowCamera), 1.6f);
        setLookAtWeight(0, 5);
    } else if (signal == Signal::EXECUTE) {
        if (!isUnderCameraPos()) reset();
    } else if (signal == Signal::EXIT) {
        const auto* figure = avatar_ ? avatar_->provider() : nullptr;
        // Since idle plays nothing on entry, the blend back to standing has to start here, unless
        // it is already running.
        if (figure && !figure->IsAnimationPlaying(stateOf(Motion::Idle))) playAnim(stateOf(Motion::Idle), 1);
        setLookAtWeight(1, 3);
    }
    return 0;
}

int HomeCtrl::stateChangeCostume(int signal) {
    if (signal == Signal::ENTER) playAnim(stateOf(Motion::ChangeCostume), 1);
    if (signal == Signal::EXECUTE && !isUnderCameraPos()) reset();
    return 0;
}

int HomeCtrl::stateFrameIn(int signal) {
    if (signal == Signal::ENTER) {
        playAnim(stateOf(Motion::FrameIn), 0);
        // She jumps to where the motion begins: what swings must not follow.
        if (const auto builder = avatar_ ? avatar_->AvatarBuilder : nullptr; builder && builder->AvatarProvider()) {
            builder->setSpringManagerActive(false);
            engine::oneFrame().bindTo(builder->AvatarProvider()).subscribe([builder](engine::Unit) {
                builder->setSpringManagerActive(true);
            });
        }
    }
    if (signal == Signal::EXECUTE && !isInMotion()) reset();
    return 0;
}

int HomeCtrl::stateFrameOut(int signal) {
    // Nothing here ends the state: it lasts until trans or reset is called.
    if (signal == Signal::ENTER) playAnim(stateOf(Motion::FrameOut), 0.25f);
    return 0;
}

}
