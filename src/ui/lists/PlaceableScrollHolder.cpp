/*
 * Runs a list element's animations as a small state machine. Holds, hops and blinks ask for a
 * state; transition() first undoes the pose of the state being left and then sets the opening pose
 * of the next, and update() carries it on by elapsed time. The holding mode decides whether a hold
 * shows as a scale or as a vertical shift of animRoot_. In Slide mode a long enough pull tells the
 * list first and the element second.
 */
#include "ui/lists/PlaceableScrollHolder.h"
#include "core/Diagnostics.h"
#include "math/NTweener.h"
#include "ui/lists/SelectionFrame.h"

namespace Sub::UI::PlaceableScrollHolder {

using engine::Vector2;
using PMath::NTweener;

static constexpr float BlinkScale = 1.11f, BlinkLength = 0.11f, EndHoldingLength = 0.3f;

// --- the list

void HolderCore::setHoldingMode(HoldingModeType mode) {
    if (mode == holdingMode_) return;
    // transition() asks the list for its mode, so with the new one already set a shifted element
    // would not be put back.
    for (auto* each : AllActiveElemObj())
        static_cast<ElementCore*>(each)->halt(); // the way back is that of the old mode
    holdingMode_ = mode;
}

void HolderCore::onPlacingBegin(ElementCore&, const Entry&) { haltControl(); }

void HolderCore::elementFirstInitializerBody(FastScrollHolder::ElemBaseInnerTrick& elem) {
    HolderBase::elementFirstInitializerBody(elem);
    // The list takes this slot itself, and a second action throws. The call is virtual, so a
    // derived list's onPlacingBegin() runs.
    static_cast<ElementCore&>(elem).setOnBeginPlacingCore(
        [this](ElementCore& placed, const Entry& info) { onPlacingBegin(placed, info); });
}

// --- an element

void ElementCore::fields(engine::Fields& f) {
    f("animRoot_", animRoot_, 0);
    f("selectingFrame_", selectingFrame_, 0);
    f("holdingScale_", holdingScale_);
}

void ElementCore::created() {
    if (!animRoot_) animRoot_ = rectTransform();
    // Read once; transition() returns to this height after a hop or a slide.
    animRootDefaultPos_ = animRoot_->localPosition().xy();
}

HoldingModeType ElementCore::HoldingMode() const { return static_cast<HolderCore*>(Parent())->HoldingMode(); }

void ElementCore::setOnBeginPlacingCore(OnPlacing action) {
    if (onBeginPlacingCore_) throw Diagnostics::SystemError();
    onBeginPlacingCore_ = std::move(action);
}

void ElementCore::reset(FastScrollHolder::HolderBase& parent, const Entry& info) {
    ElemBaseInnerTrick::reset(parent, info);
    if (selectingFrame_) selectingFrame_->setVisible(isSelected(), true);
    // Unlike halt() this also runs from Idle, so an element bound to another entry starts at scale
    // 1 and with no hold left over.
    transition(State::Idle);
}

void ElementCore::halt() {
    if (state_ != State::Idle) transition(State::Idle);
}

void ElementCore::startHopping() {
    if (!IsHolded()) transition(State::Hopping);
}

void ElementCore::startBlink() {
    // A hop starts at 0.3 * 0.17 = 0.051 s, so a blink is refused for its first 0.119 s but may
    // cut off the later, lower bounces.
    const bool takesOff = state_ == State::Hopping && stateTimeCount_ < HoppingStateStatics::FIRST_BOUNCE_TIME_LENGTH;
    if (!IsHolded() && !takesOff) transition(State::Blink);
}

void ElementCore::onHoldingBegin() {
    ElemBaseInnerTrick::onHoldingBegin();
    transition(State::Holding);
}

void ElementCore::onHoldingEnd() {
    ElemBaseInnerTrick::onHoldingEnd();
    transition(State::FadingEndHolding);
}

void ElementCore::onTapped(const FingerInput::TappedParam& param) {
    ElemBaseInnerTrick::onTapped(param);
    // Two thirds of the way back to full size: 0.9 becomes 0.967. The state stays as it is.
    if (HoldingMode() == HoldingModeType::Select) scale((animRoot_->localScale().x + 2) / 3);
}

bool ElementCore::HoppingStateStatics::calcPosY(float time, float& height) {
    float length = FIRST_BOUNCE_TIME_LENGTH, top = FIRST_BOUNCE_HEIGHT;
    for (int i = 0; i < BOUNCE_NUM; ++i) {
        if (time < length) {
            // Runs from -1 to 1 over a bounce, which gives a parabola with 0 at both ends and the
            // top halfway.
            const float fromTop = 2 * time / length - 1;
            height = top * (1 - fromTop * fromTop);
            return true;
        }
        time -= length;
        length *= BOUNCE_COR;
        // Time shrinks by 0.55 and height by its square, as under constant gravity: 0.17 s and 50,
        // then 0.0935 s and 15.1, then 0.051 s and 4.6.
        top *= BOUNCE_COR * BOUNCE_COR;
    }
    height = 0;
    return false;
}

void ElementCore::transition(State next) {
    const HoldingModeType mode = HoldingMode();
    // Read before the first switch resets them, since FadingEndHolding starts from the pose in
    // which the element was let go.
    const float y = animRoot_->localPosition().y, size = animRoot_->localScale().x;
    const State left = std::exchange(state_, next);
    stateTimeCount_ = 0;
    switch (left) {
    case State::Idle: break;
    case State::Hopping: place(animRootDefaultPos_.y); break;
    case State::Blink: scale(1); break;
    case State::Holding:
    case State::FadingEndHolding:
        if (mode == HoldingModeType::Slide) place(animRootDefaultPos_.y);
        if (mode == HoldingModeType::Select) scale(1);
        break;
    default: throw Diagnostics::SystemError();
    }

    switch (next) {
    case State::Idle: scale(1); break;
    case State::Hopping: {
        // Enters the first bounce at 30%: fromTop is -0.4, so the element leaps at once to 50 * (1
        // - 0.16) = 42.
        stateTimeCount_ = HoppingStateStatics::START_DASH_RATE * HoppingStateStatics::FIRST_BOUNCE_TIME_LENGTH;
        float height = 0;
        HoppingStateStatics::calcPosY(stateTimeCount_, height);
        place(height);
        break;
    }
    case State::Blink:
        scale(BlinkScale);
        // Holds a scale here, not a position; update() eases from it.
        posStateBegan_ = {BlinkScale, BlinkScale};
        break;
    case State::Holding:
        if (mode == HoldingModeType::Slide) {
            transform()->setLast();
            rectTransTransfomer_.reset(rectTransform());
            // The point where it was grabbed. slide() measures from here, so the element doesn't
            // jump to the finger.
            if (const auto finger = FingerInput::getPointerPosGlobal())
                posStateBegan_ = rectTransTransfomer_.screenToLocal(*finger);
            else
                Diagnostics::Error::stop("");
            fingerInput_.reset();
        }
        if (mode == HoldingModeType::Select) scale(holdingScale_);
        // Taken back at the end of transition(), so a way out of Holding must go through there.
        setDontFree(true);
        break;
    case State::FadingEndHolding:
        if (mode == HoldingModeType::Slide) {
            place(y);
            posStateBegan_ = {animRootDefaultPos_.x, y};
        }
        if (mode == HoldingModeType::Select) {
            scale(size);
            posStateBegan_ = {size, size};
        }
        break;
    default: throw Diagnostics::SystemError();
    }
    if (left == State::Holding && next != State::Holding) setDontFree(false); // its entry may have gone meanwhile
}

void ElementCore::slide() {
    if (HoldingMode() != HoldingModeType::Slide || !IsPlacable()) return;
    fingerInput_.update(true);
    if (!fingerInput_.IsLastDragged) return;
    float way = rectTransTransfomer_.screenToLocal(fingerInput_.LastDraggedParam.dstPos).y - posStateBegan_.y;
    // Up is positive. The clamps come before the distance check, so a pull in the barred direction
    // neither moves the element nor places it.
    if (SlidableDirection() == SlidableDirectionType::OnlyDown) way = std::min(way, 0.f);
    if (SlidableDirection() == SlidableDirectionType::OnlyUp) way = std::max(way, 0.f);
    place(way);
    // Strictly more than the height: with 100, a way of 100 only moves it and 101 places it.
    if (std::abs(way) <= static_cast<HolderCore*>(Parent())->ElemHeight()) return;
    // The callback may destroy this element; self is then null and no member may be touched.
    const engine::Ref<ElementCore> self = this;
    if (onBeginPlacingCore_) onBeginPlacingCore_(*this, Entry(elemInfo()));
    if (self) onPlacingBegin();
}

void ElementCore::update(float deltaT) {
    if (!elemInfo()) return;
    stateTimeCount_ += deltaT;
    const HoldingModeType mode = HoldingMode();
    switch (state_) {
    case State::Idle: break;
    case State::Hopping: {
        float height = 0;
        if (HoppingStateStatics::calcPosY(stateTimeCount_, height))
            place(height);
        else
            transition(State::Idle);
        break;
    }
    case State::Blink:
        // The easing lingers near 1.11 and drops to 1 at the end: halfway through it is still
        // about 1.107.
        if (stateTimeCount_ > BlinkLength)
            transition(State::Idle);
        else
            scale(NTweener::easeInQuint(posStateBegan_.x, 1, stateTimeCount_ / BlinkLength));
        break;
    case State::Holding: slide(); break;
    case State::FadingEndHolding: {
        const float rate = stateTimeCount_ / EndHoldingLength;
        // NoChange has nothing to ease and just waits out the 0.3 s.
        if (rate > 1)
            transition(State::Idle);
        else if (mode == HoldingModeType::Slide)
            place(NTweener::easeOutQuart(posStateBegan_.y, 0, rate));
        else if (mode == HoldingModeType::Select)
            scale(NTweener::easeOutQuart(posStateBegan_.x, 1, rate));
        break;
    }
    default: throw Diagnostics::SystemError();
    }
    // Asked anew each time, as a record can change its selection without telling the element.
    // Placing in slide() may have destroyed the element by now.
    if (!isDestroyed() && selectingFrame_) selectingFrame_->setVisible(isSelected());
}

}
