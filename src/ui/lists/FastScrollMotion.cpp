#include "core/time/TimerStatics.h"
#include "engine/machine/Input.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/lists/FastScrollHolder.h"
#include <cmath>

// How a list follows the fingers.
namespace Sub::UI::FastScrollHolder {

using engine::Ref;
using engine::Vector2;

::UI::UIGraphicPointerInsideChecker* HolderBase::PtrInChkr() const {
    return ptrInChkr_ ? ptrInChkr_.get() : get<::UI::UIGraphicPointerInsideChecker>();
}
bool HolderBase::IsPointerInside() const { return PtrInChkr() && PtrInChkr()->IsPointerInside(); }
bool HolderBase::IsControllable() const { return PtrInChkr() && PtrInChkr()->isActiveAndEnabled(); }

void HolderBase::setControllable(bool controllable) {
    for (HolderBase* each = getFirstChainHolder(); each; each = each->holderChainNext_)
        if (auto* checker = each->PtrInChkr()) checker->setEnabled(controllable);
}

void HolderBase::eachUpdate() {
    if (std::exchange(isFirstUpd_, false)) recalcRangeMovableRange(true);
    fitToSize();
    if (isDestroyed()) return;
    const float dt = Timer::Statics::unscaledFixedDeltaT(2, false);
    move(dt);
    if (isDestroyed()) return;
    const uint32_t version = changes_;
    for (size_t i = 0; i < shown_.size(); ++i) {
        const auto record = shown_[i];
        if (record->elemObj_) record->elemObj_->update(dt);
        if (isDestroyed() || changes_ != version) return;
    }
}

// The screen has been turned, or what stands around the list has given it more room.
void HolderBase::fitToSize() {
    if (rectTransform()->size() == size_) return;
    recalcRangeMovableRange(false);
    refreshShowElem();
}

void HolderBase::move(float dt) {
    fInput_.update(IsPointerInside());
    const bool isDragged = fInput_.IsLastDragged, isPinched = fInput_.IsLastPinched, isTapped = fInput_.IsLastTapped;
    if (isDragged) stopWheel();
    if (wheelTime_ > 0) followWheel(dt); // also while it turns, which counts as a pinch
    if (isDestroyed()) return;
    if (isDragged) {
        const auto param = fInput_.LastDraggedParam;
        updateDragged(dt, param, transformer_.screenToLocal(param.srcPos), transformer_.screenToLocal(param.dstPos));
        if (isDestroyed()) return;
    }
    if (isPinched) {
        if (!IsScalingEnabled()) return;
        const auto param = fInput_.LastPinchedParam;
        const Vector2 centre = rectTransform()->rect().centre();
        const Vector2 src = transformer_.screenToLocal(param.srcPos) - centre;
        const Vector2 dst = transformer_.screenToLocal(param.dstPos) - centre;
        updatePinched(dt, param, isVertical() ? src.y : src.x, isVertical() ? dst.y : dst.x);
        if (isDestroyed()) return;
    }
    if (isTapped) {
        const auto param = fInput_.LastTappedParam;
        updateTapped(dt, param);
        if (isDestroyed()) return;
    }
    if (isDragged || isPinched) return;

    const float lines = LineCount();
    const float wanted = std::max(std::min(MinLineCount(), DefaultLineCount()), float(columns()));
    if (lines - wanted <= 0.001f) {
        const float before = rangeMovable_->pos;
        rangeMovable_->update(dt, 0, true);
        if (rangeMovable_->pos != before) refreshShowElem();
        return;
    }
    // A pinch has left a part of a line.
    const int before = columns();
    const float target = DefaultLineCount() / wanted;
    const float shift = scalingProcess(target + (scale_ - target) * std::pow(0.5f, dt / 0.05f), 0, 0);
    rangeMovable_->update(dt, shift, true);
    recalcRangeMovableRange(columns() != before);
    refreshShowElem();
}

// --- holding and dragging

InnerElemData* HolderBase::elemDataAt(Vector2 local) const {
    const Vector2 place = (local - rectTransform()->rect().centre()) / scale_;
    const float along = isVertical() ? place.y : place.x, across = isVertical() ? place.x : place.y;
    return elemDataIn(rangeMovable_->pos - along - VisibleAreaWidth() / 2, across);
}

void HolderBase::onHoldingBegin(InnerElemData* elem) {
    holdingElemData_ = elem ? elem->shared_from_this() : nullptr;
    isHoldingNow_ = true;
}

void HolderBase::onHoldingEnd(InnerElemData*) {
    holdingElemData_ = nullptr;
    isHoldingNow_ = false;
}

void HolderBase::endHold() {
    const auto record = holdingElemData_;
    struct Release { // also when a hook throws, or the list would hold on for ever
        HolderBase& list;
        ~Release() {
            list.holdingElemData_ = nullptr;
            list.isHoldingNow_ = false;
        }
    };
    {
        Release release{*this};
        onHoldingEnd(record.get());
    }
    if (record && record->elemObj_) record->elemObj_->onHoldingEnd();
}

void HolderBase::haltControl() {
    fInput_.reset();
    fInput_.update(false);
    if (isHoldingNow_) endHold();
}

void HolderBase::updateDragged(float dt, const FingerInput::DraggedParam& param, Vector2 src, Vector2 dst) {
    if (isHoldingNow_ && param.isFirst) endHold(); // it was hidden when the last finger was lifted
    if (isDestroyed()) return;
    if (!isHoldingNow_) {
        pulledByBar_.reset();
        if (isMouseOnBar(dst)) pulledByBar_ = rangeMovable_->pos;
        InnerElemData* found = pulledByBar_ ? nullptr : elemDataAt(dst);
        const auto record = found ? found->shared_from_this() : nullptr;
        onHoldingBegin(record.get());
        if (!isHeld()) return;
        if (record && record->elemObj_) record->elemObj_->onHoldingBegin();
        if (!isHeld()) return;
    }
    const auto record = holdingElemData_;
    onHolding(param, record.get());
    if (!isHeld()) return;
    if (record && record->elemObj_) record->elemObj_->onHolding(param);
    if (!isHeld()) return;

    const float way = isVertical() ? dst.y - src.y : dst.x - src.x;
    const float shift = pulledByBar_ ? shiftByBar(way) : way / scale_;
    speedSampler_.addSample(pulledByBar_ ? 0 : shift / dt);
    rangeMovable_->update(dt, shift, false);
    refreshShowElem();
}

// --- a mouse pulls the bar, and so the list the other way

bool HolderBase::isMouseOnBar(Vector2 local) const {
    constexpr float Beside = 8; // it is thin
    const ScrollbarBase* bar = Scrollbar();
    const engine::Object* handle = bar ? bar->Handle() : nullptr;
    if (!handle || !handle->isActiveInHierarchy() || !engine::Input::touches().empty()) return false;
    const engine::Rect rail = bar->rectTransform()->rect();
    const Vector2 at = bar->transform()->pointToLocal(transform()->pointToWorld(local)).xy(), more{Beside, Beside};
    return engine::Rect::between(rail.min() - more, rail.max() + more).contains(at);
}

// The handle stays under the mouse, also after that has been beyond an end.
float HolderBase::shiftByBar(float way) {
    const ScrollbarBase* bar = Scrollbar();
    if (!bar) return 0;
    const Vector2 rail = bar->rectTransform()->size();
    const float room = (isVertical() ? rail.y : rail.x) * (1 - bar->HandleSize());
    const auto& range = rangeMovable_->Range();
    if (room > 0) *pulledByBar_ -= way * (range.RangeTop() - range.RangeBottom()) / room;
    return range.getNearestInsideValue(*pulledByBar_) - rangeMovable_->pos;
}

void HolderBase::updateTapped(float, const FingerInput::TappedParam& param) {
    rangeMovable_->Speed(param.isShortTap ? 0 : speedSampler_.Average());
    speedSampler_.fill(0);
    if (!isHoldingNow_) return;
    const auto record = holdingElemData_;
    if (param.isShortTap) {
        try {
            onTapped(param, record.get());
            if (!isHeld()) return;
            if (record && record->elemObj_) record->elemObj_->onTapped(param);
        } catch (...) {
            if (isHeld()) endHold();
            throw;
        }
    }
    if (isHeld()) endHold();
}

// --- the mouse's wheel zooms, as a pinch does, or else moves the list on by some rows

void HolderBase::scroll(engine::PointerEvent& event) {
    constexpr float WayOfNotch = 290, TimeOfNotch = 0.15f;
    if (IsScalingEnabled() || !IsControllable()) return;
    const float down = isVertical() ? WayOfNotch : -WayOfNotch; // a horizontal list runs to the left, eyes to the right
    const float more = -event.scroll.y * down, from = rangeMovable_->pos;
    const float to = from + (wheelWay_ * more > 0 ? wheelWay_ : 0) + more;
    wheelWay_ = rangeMovable_->Range().getNearestInsideValue(to) - from;
    wheelTime_ = TimeOfNotch;
}

// It stands soon, so that a click meets what it was aimed at.
void HolderBase::followWheel(float dt) {
    const float rest = std::max(0.0f, 1 - dt / wheelTime_), left = wheelWay_ * rest * rest;
    rangeMovable_->update(dt, wheelWay_ - left, false);
    wheelWay_ = left;
    wheelTime_ -= dt;
    refreshShowElem();
}

void HolderBase::stopWheel() { wheelWay_ = wheelTime_ = 0; }

// --- pinching

bool HolderBase::IsScalingEnabled() const {
    return DefaultLineCount() < MaxLineCount() || MinLineCount() < DefaultLineCount();
}

// What was under `srcX` stands under `dstX` afterwards, when the list is moved by the result.
float HolderBase::scalingProcess(float scale, float srcX, float dstX) {
    const float old = std::exchange(scale_, scale), half = VisibleAreaWidth() * scale_ / 2;
    speedSampler_.addSample(0);
    return (half + dstX) / scale - (half + srcX) / old;
}

void HolderBase::setScale(float scale) {
    scalingProcess(scale, 0, 0);
    recalcRangeMovableRange(true);
    refreshShowElem();
}

void HolderBase::updatePinched(float dt, const FingerInput::PinchedParam& param, float srcX, float dstX) {
    if (holdingElemData_) {
        endHold();
        if (isDestroyed()) return;
        onHoldingBegin(nullptr);
    }
    const int before = columns();
    float wanted = param.scale * scale_;
    const bool zoomsIn = wanted > MaxScale() && holderChainPrev_, zoomsOut = wanted <= MinScale() && holderChainNext_;
    if (!zoomsIn) wanted = std::min(wanted, MaxScale());
    if (!zoomsOut) wanted = std::max(wanted, MinScale());
    rangeMovable_->update(dt, scalingProcess(wanted, srcX, dstX), false);
    scale_ = std::min(std::max(scale_, MinScale()), MaxScale());
    recalcRangeMovableRange(columns() != before);
    if (zoomsIn || zoomsOut)
        handOver(zoomsOut ? *holderChainNext_ : *holderChainPrev_, zoomsIn);
    else
        refreshShowElem();
}

void HolderBase::handOver(HolderBase& next, bool zoomIn) {
    const float rate = ThisViewPos();
    object()->setActive(false);
    next.object()->setActive(true);
    const float low = next.MinScale() + (next.holderChainNext_ ? 0.0001f : 0);
    const float scale = zoomIn ? next.MinScale() * scale_ / MaxScale() : next.MaxScale() * scale_ / MinScale();
    next.scale_ = std::min(std::max(scale, low), next.MaxScale());
    next.recalcRangeMovableRange(false);
    next.speedSampler_.fill(0);
    next.resetViewPosCore(rate);
}

// --- the chain

void HolderBase::setHolderChainNext(HolderBase* next) {
    if (holderChainNext_) holderChainNext_->holderChainPrev_ = nullptr;
    holderChainNext_ = next;
    if (next) next->holderChainPrev_ = this;
}

HolderBase* HolderBase::getFirstChainHolder() const {
    auto* first = const_cast<HolderBase*>(this);
    while (first->holderChainPrev_) first = first->holderChainPrev_;
    return first;
}

HolderBase* HolderBase::getValidChainHolder() const {
    HolderBase* valid = getFirstChainHolder();
    while (valid->holderChainNext_ && int(valid->LineCount() + 0.5f) >= int(valid->MaxLineCount() + 0.5f))
        valid = valid->holderChainNext_;
    return valid;
}

HolderBase* HolderBase::setThisValidHolder() {
    const float rate = ViewPos();
    HolderBase* const first = getFirstChainHolder();
    bool isBefore = true;
    for (HolderBase* each = first; each; each = each->holderChainNext_) {
        if (each == this) {
            isBefore = false;
            continue;
        }
        each->scale_ = isBefore ? each->MinScale() - 0.0001f : each->MaxScale() + 0.0001f;
        each->object()->setActive(false);
    }
    object()->setActive(true);
    const float most = MaxLineCount() - 1; // one line less than where the next one takes over
    const float low = most > 0 ? DefaultLineCount() / most - 0.00001f : 0;
    scale_ = std::min(std::max(scale_, low), MaxScale());
    resetViewPosCore(rate);
    recalcRangeMovableRange(true);
    refreshShowElem();
    return first;
}

// --- the view

float HolderBase::ThisViewPos() const {
    const auto& range = rangeMovable_->Range();
    const float length = range.RangeTop() - range.RangeBottom();
    return length > 0.001f ? (rangeMovable_->pos - range.RangeBottom()) / length : 1;
}

void HolderBase::resetViewPosCore(float posRate) {
    const auto& range = rangeMovable_->Range();
    rangeMovable_->pos = range.RangeBottom() + (range.RangeTop() - range.RangeBottom()) * posRate;
    rangeMovable_->Speed(0);
    stopWheel();
    refreshShowElem();
}

}
