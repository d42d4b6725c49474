#include "battle/control/MouseCtrl.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/units/UnitBase.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Time.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/EventSystem.h"
#include "ui/input/ImmediateInputAccumulator.h"

COMPONENT(MouseCtrl)

using BattleUI::BattleInput;
using engine::Input;
using engine::Vector2;
using engine::Vector3;

// Positions count in it, so that a finger's way is as long however the screen is held.
static float shortSide() { return float(std::max(1, std::min(engine::Screen::width(), engine::Screen::height()))); }

// --- read

bool MouseCtrl::isInputHid() const { return tapHid_ != State::None || isInputHidSwipe(); }

Vector3 MouseCtrl::getSwipeVector() const {
    const Vector3 way = isInputHidSwipe() ? hidCurrentPosition_ - hidStartPosition_ : currentPosition_ - startPosition_;
    return way * (swipeScale_ * adjustScale_);
}
Vector3 MouseCtrl::getSwipeVectorNonScale() const {
    if (isHidFlick_) return hidFlickDirection_;
    return isInputHidSwipe() ? hidCurrentPosition_ - hidStartPosition_ : currentPosition_ - startPosition_;
}

float MouseCtrl::getSwipeRatio(float min, float max) const {
    const float length = getSwipeVector().length();
    return length <= min ? 0 : length >= max ? 1 : (length - min) / (max - min);
}
float MouseCtrl::getSwipeRatioLowerCut(float min, float max, float lower, float higher) const {
    const float ratio = getSwipeRatio(min, max);
    return ratio <= 0 ? 0 : lower + (higher - lower) * ratio;
}

Vector3 MouseCtrl::getCurrentPositionFromCenterRatio() const {
    const Vector2 share = currentPosition_.xy() * shortSide() / engine::Screen::size();
    return {share.x - 0.5f, share.y - 0.5f};
}

// --- its life

void MouseCtrl::setParentUnit(UnitBase* unit) { parentUnit_ = unit; }

static bool isAutoPilotDisabled() { return Battle::Instance() && Battle::Instance()->IsDisableAutoPilot(); }

void MouseCtrl::EmulateMode(bool enable) { emulateMode_ = enable && parentUnit_ && !isAutoPilotDisabled(); }

void MouseCtrl::overwritePosition(const MouseCtrl& src) {
    startPosition_ = src.startPosition_;
    currentPosition_ = src.currentPosition_;
}

void MouseCtrl::reset() {
    downTime_ = 0;
    startPosition_ = {};
    reset_ = isCheck_ = false;
    tap_ = swipe_ = flick_ = State::None;
    flickLastVec_ = {};
}

MouseCtrl::MouseCtrl() = default;
MouseCtrl::~MouseCtrl() = default;
void MouseCtrl::enabled() {
    if (inputAccumulator_) inputAccumulator_->IsEnable(true);
}
void MouseCtrl::disabled() {
    if (inputAccumulator_) inputAccumulator_->IsEnable(false);
}
void MouseCtrl::destroyed() {
    lastFingerId_ = -1;
    inputAccumulator_.reset();
}

void MouseCtrl::started() {
    reset();
    if (Singleton<Config::OptionParameters>::Instance()->IsFastInputBattle)
        inputAccumulator_ = std::make_unique<InputSystem::ImmediateInputAccumulator>();
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (!defines) return;
    swipeScale_ = {defines->getValue("mouseSwipeScaleX"), defines->getValue("mouseSwipeScaleY"), 0};
    swipeTimeThreshold_ = defines->getValue("mouseSwipeTime");
    swipeRangeThreashold_ = defines->getValue("mouseSwipeRange");
    flickTimeThreshold_ = defines->getValue("mouseFlickTime");
    flickRangeThreshold_ = defines->getValue("mouseFlickRange");
}

void MouseCtrl::eachUpdate() {
    if (parentUnit_) EmulateMode(Singleton<Config::OptionParameters>::Instance()->IsAutoPilot);
    if (emulateMode_) {
        updateEmulate();
    } else {
        inputAccumulator_ ? updateFast() : updateNormal();
        if (parentUnit_ && BattleInput::isEnableInput_g) updateHidInputMode();
    }
    if (inputAccumulator_) inputAccumulator_->reset();
}

// --- gestures, wherever they come from

void MouseCtrl::press() {
    tap_ = flick_ = State::Start;
    isSwipe_ = false;
    startPosition_ = prevPosition_ = currentPosition_;
    isCheck_ = true;
}

void MouseCtrl::hold(float dt) {
    if (emulateMode_ ? !onButtonDown_ : startPosition_ == Vector3()) return;
    if (tap_ == State::Start) tap_ = State::Keep;
    flick_ = downTime_ <= flickTimeThreshold_ ? State::Keep : State::None;
    if (isSwipe_) {
        swipe_ = State::Keep;
    } else if (downTime_ > swipeTimeThreshold_ && getSwipeVector().length() >= swipeRangeThreashold_) {
        isSwipe_ = true;
        swipe_ = State::Start;
    }
    downTime_ += dt;
}

void MouseCtrl::release() {
    tap_ = State::End;
    if (downTime_ <= flickTimeThreshold_ &&
        engine::distance(startPosition_, currentPosition_) >= flickRangeThreshold_) {
        flick_ = State::End;
        isHidFlick_ = false;
    }
    if (isSwipe_) swipe_ = State::End;
    reset_ = true; // with the next update
}

// --- a finger or the mouse

// A finger at the very edge only holds the phone. Null: there is none.
static const engine::Touch* defaultTouch(const std::vector<engine::Touch>& touches) {
    constexpr float touchSafetyMargin_g = 4;
    const float width = float(engine::Screen::width()), height = float(engine::Screen::height());
    for (const engine::Touch& touch : touches) {
        const Vector2 p = touch.position;
        if (std::min(p.x, p.y) > touchSafetyMargin_g && p.x < width - touchSafetyMargin_g &&
            p.y < height - touchSafetyMargin_g)
            return &touch;
    }
    return touches.empty() ? nullptr : &touches.front();
}

void MouseCtrl::updateNormal() {
    followUI();
    prevPosition_ = currentPosition_;
    const std::vector<engine::Touch> touches = Input::touches();
    const engine::Touch* touch = defaultTouch(touches);
    currentPosition_ = (touch ? touch->position : Input::mousePosition()) / shortSide();
    if (Input::mouseButtonDown(0)) press();
    if (!isCheck_) return;
    Input::mouseButtonUp(0) ? release() : hold(engine::Time::delta());
}

// --- a quick finger, of which a slow frame would miss the half

void MouseCtrl::updateFast() {
    followUI();
    const auto& events = *inputAccumulator_;
    inputAccumulator_->IsEnable(true);
    const float length = shortSide();
    if (const auto first = lastFingerId_ < 0 ? events.getTouch() : std::nullopt) {
        lastFingerId_ = first->fingerId;
        currentPosition_ = first->pos / length;
    }
    if (lastFingerId_ < 0) return reset();

    const std::vector<engine::Touch> touches = Input::touches();
    Vector2 position = Input::mousePosition();
    if (const auto last = events.getTouchLast(lastFingerId_)) {
        position = last->pos;
    } else if (const engine::Touch* touch = defaultTouch(touches)) {
        position = touch->position;
        lastFingerId_ = touch->fingerId;
    }
    for (const engine::Touch& touch : touches)
        if (touch.fingerId == lastFingerId_) flickLastVec_ = touch.movement.normalized();
    prevPosition_ = currentPosition_;
    currentPosition_ = position / length;
    if (const auto down = events.getDown(lastFingerId_)) {
        currentPosition_ = down->pos / length;
        press();
    }
    if (!isCheck_) return;
    if (!events.getUp(lastFingerId_) && events.Count() > 0) return hold(engine::Time::delta());
    releaseFast(length);
}

void MouseCtrl::releaseFast(float length) {
    Vector2 end = startPosition_.xy() + flickLastVec_ * 0.001f; // where nobody has seen it leave
    if (const auto up = inputAccumulator_->getUpLast(lastFingerId_)) {
        end = up->pos / length;
        const auto touch = inputAccumulator_->getTouch(lastFingerId_);
        if (touch && touch->time - up->time > 0.00001f) hold(touch->time - up->time);
    } else if (downTime_ == 0) {
        hold(engine::Time::delta());
    }
    prevPosition_ = currentPosition_;
    currentPosition_ = end;
    release();
    lastFingerId_ = -1;
}

// Whoever lets go is over nothing any more. So the last answer holds until the tap has been told, which a quick
// finger's is a frame later.
void MouseCtrl::followUI() {
    if (reset_) {
        reset();
        isTouchUI_ = false;
    }
    multiTouch_.update();
    if (Input::mouseButton(0)) isTouchUI_ = checkTouchUI();
}

bool MouseCtrl::checkTouchUI() {
    const engine::EventSystem* events = engine::EventSystem::current();
    if (!events) return false;
    if (Input::touches().empty()) return events->isOverUi();
    return std::ranges::any_of(Input::touches(), [&](auto& touch) { return events->isOverUi(touch.fingerId); });
}

void MouseCtrl::MultiTouch::addEvent(int fingerIndex, TouchEvent listener) {
    if (fingerIndex >= 0 && fingerIndex < int(touchEvents_.size()))
        touchEvents_[size_t(fingerIndex)].push_back(std::move(listener));
}

void MouseCtrl::MultiTouch::update() {
    const engine::EventSystem* events = engine::EventSystem::current();
    const std::vector<engine::Touch> touches = Input::touches();
    for (size_t i = 0; events && i < std::min(touches.size(), touchEvents_.size()); i++) {
        if (touchEvents_[i].empty()) continue;
        engine::PointerEvent event;
        event.position = touches[i].position;
        std::vector<engine::Hit> hits;
        events->hitAll(event.position, hits);
        for (const TouchEvent& listener : std::vector(touchEvents_[i])) listener(event, hits, touches[i].phase);
    }
}

// --- the auto-pilot

void MouseCtrl::addQueue(EmulateQueueType type, float time, Vector2 vec1, Vector2 vec2) {
    emulateQueueList_.push_back({type, time, vec1, vec2});
}
void MouseCtrl::clearQueue() {
    emulateQueueList_.clear();
    if (emulateKeepDown_) addQueue(EmulateQueueType::Up, 0, emulatePosition_.xy());
}
void MouseCtrl::emulateTap(Vector2 pos, float time, bool clear) {
    if (clear) clearQueue();
    addQueue(EmulateQueueType::Down, 0, pos);
    addQueue(EmulateQueueType::Wait, time, pos, pos);
    addQueue(EmulateQueueType::Up, 0, pos);
}
void MouseCtrl::emulateSwipe(Vector2 src, Vector2 dest, float time, float leapTime, bool clear) {
    if (clear) clearQueue();
    addQueue(EmulateQueueType::Down, 0, src);
    addQueue(EmulateQueueType::Wait, leapTime, src, dest);
    addQueue(EmulateQueueType::Wait, time - leapTime, dest, dest);
    addQueue(EmulateQueueType::Up, 0, dest);
}
void MouseCtrl::setEmulateParam(bool down, bool up, Vector3 position) {
    emulateButtonDown_ = down;
    emulateButtonUp_ = up;
    emulatePosition_ = position;
}

void MouseCtrl::updateEmulate() {
    execEmulateQueue();
    if (reset_) {
        reset();
        onButtonDown_ = false;
    }
    prevPosition_ = currentPosition_;
    currentPosition_ = emulatePosition_;
    isTouchUI_ = false;
    if (emulateButtonDown_) {
        onButtonDown_ = true;
        press();
    }
    if (!isCheck_) return;
    emulateButtonUp_ ? release() : hold(engine::Time::delta());
}

void MouseCtrl::execEmulateQueue() {
    if (emulateQueueList_.empty()) {
        emulateWaitTime_ = 0;
        return resetEmulateParam();
    }
    const EmulateQueue now = emulateQueueList_.front();
    if (now.type == EmulateQueueType::Wait) {
        emulateWaitTime_ += Common::AppTime::DeltaTime();
        const float t = now.time > 0 ? emulateWaitTime_ / now.time : 1;
        setEmulateParam(false, false, lerp(now.vec1, now.vec2, t));
        if (t < 1) return;
    } else {
        emulateKeepDown_ = now.type == EmulateQueueType::Down;
        setEmulateParam(emulateKeepDown_, !emulateKeepDown_, now.vec1);
    }
    emulateWaitTime_ = 0;
    emulateQueueList_.pop_front();
}

// --- pads and keys. A stick that is pushed and let go at once is a flick; a key is at its end in its first frame

void MouseCtrl::updateHidInputMode() {
    const BattleInput* input = BattleInput::Instance();
    if (!input) return;
    const Vector3 stick(input->getAxisHorizontal(), input->getAxisVertical());
    const float dt = engine::Time::delta(), lengthSqr = stick.lengthSquared();
    const bool isIdle = lengthSqr <= 0.0025f, isShort = hidSwipeTime_ <= acceptFlickSec_;
    switch (swipeHid_) {
    case State::None:
        if (isIdle) {
            prevInputVectorSqr_ = 0;
            break;
        }
        swipeHid_ = State::Start;
        hidCurrentPosition_ = hidFlickDirection_ = stick;
        hidSwipeTime_ = 0;
        readyHidFlick_ = lengthSqr >= 1 && prevInputVectorSqr_ < 1; // but not the key that is left of a diagonal
        break;
    case State::Start:
        hidPrevPosition_ = std::exchange(hidCurrentPosition_, stick);
        if (readyHidFlick_ && isIdle) flickHid_ = State::Start;
        swipeHid_ = isIdle ? State::End : State::Keep;
        hidSwipeTime_ += dt;
        prevInputVectorSqr_ = lengthSqr;
        break;
    case State::Keep: {
        hidCurrentPosition_ = stick;
        const bool isComingBack = lengthSqr < prevInputVectorSqr_;
        if (readyHidFlick_ && isShort && (isIdle || isComingBack)) flickHid_ = State::Start;
        if (isIdle || (readyHidFlick_ && isShort && isComingBack)) {
            swipeHid_ = State::End;
        } else if (!readyHidFlick_ && !isComingBack) {
            readyHidFlick_ = true;
            hidFlickDirection_ = stick;
        }
        hidSwipeTime_ += dt;
        prevInputVectorSqr_ = lengthSqr;
        break;
    }
    case State::End:
        swipeHid_ = State::None;
        hidPrevPosition_ = hidCurrentPosition_ = hidStartPosition_ = {};
        break;
    }
    // The second key of a diagonal comes a frame after the first.
    const float longest = hidFlickDirection_.lengthSquared();
    if (swipeHid_ == State::Keep && readyHidFlick_ && longest >= 1 && lengthSqr > longest) hidFlickDirection_ = stick;

    if (flickHid_ == State::Start) isHidFlick_ = true;
    flickHid_ = flickHid_ == State::Start ? State::Keep : flickHid_ == State::Keep ? State::End : State::None;

    const bool isUp = input->getKeyUp(BattleInput::ButtonType::Tap);
    switch (tapHid_) {
    case State::None:
        if (input->getKeyDown(BattleInput::ButtonType::Tap)) tapHid_ = State::Start;
        break;
    case State::Start:
    case State::Keep: tapHid_ = isUp ? State::End : State::Keep; break;
    case State::End: tapHid_ = State::None; break;
    }
    hidDownTime_ = tapHid_ == State::Start || tapHid_ == State::Keep ? hidDownTime_ + dt : 0;
}
