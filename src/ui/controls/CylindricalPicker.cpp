/*
 * Turns a list of entries like a wheel, with a few reused objects showing those in view. The
 * position is a fractional index, which dragging, sliding and snapping each change in
 * eachUpdate(); refreshElementsPos() then projects it onto the screen. A release leads to a snap
 * or to a free slide that ends in one, and the snap ends in Idle on a whole index. The hooks may
 * reset the wheel or destroy it, so they are called after the state is settled. reset() has to
 * come before the current entry is asked for.
 */
#include "ui/controls/CylindricalPicker.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "math/NTweener.h"
#include "math/Statics.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace Sub::UI::CylindricalPicker {

COMPONENT(SimpleTextElement)
COMPONENT(SimpleText)

using PMath::NTweener;

void HolderBaseInnerTrick::fields(engine::Fields& f) {
    f("controlArea_", controlArea_);
    f("changeElementsAlpha_", changeElementsAlpha_);
}

void HolderBaseInnerTrick::created() { rectTransTransformer_.reset(rectTransform()); }
void HolderBaseInnerTrick::parentChanged() { rectTransTransformer_.reset(rectTransform()); }

// --- its entries

void HolderBaseInnerTrick::reset(std::vector<Entry> entries, const Entry& current) {
    // Checked before anything changes, so a failed call leaves the wheel as it was. An empty list
    // fails too.
    if (!std::ranges::count(entries, current))
        throw std::invalid_argument("currentSelection is not contained in elemInfos");
    elemInfos_ = std::move(entries);
    for (const auto& old : elemObjects_) engine::destroy(old->object());
    elemObjects_.clear();

    const engine::Rect rect = rectTransform()->rect();
    visibleScreenH_ = rect.height / 2;
    middle_ = rect.centre().y;
    radius_ = CYLINDER_RADIUS_RATE * visibleScreenH_;
    visibleCircLen_ = std::asin(visibleScreenH_ / radius_) * radius_;
    // Enough objects for the visible arc: a height of 200 gives a radius of 115 and an arc of
    // about 121 to each side, so entries of 40 need 7.
    for (int i = int(2 * visibleCircLen_ / ElemHeight() + 1); i > 0; i--) {
        auto* made = engine::instantiate(ElemTemplate(), rectTransform());
        made->transform()->setFirst();
        elemObjects_.emplace_back(made);
    }
    resetSelection(current);
}

void HolderBaseInnerTrick::resetSelection(const Entry& current) {
    // Compares pointers, not contents: an equal entry held by another object is not found.
    const auto found = std::ranges::find(elemInfos_, current);
    if (found == elemInfos_.end()) throw std::invalid_argument("currentSelection is not contained in elemInfos");
    curIndex_ = float(found - elemInfos_.begin());
    indexVel_ = 0;
    currentHoldingElemInfo_ = nullptr;
    state_ = State::Idle;
    refreshElementsPos();
}

void HolderBaseInnerTrick::holdingEnded(const Entry& entry) {
    if (entry != currentHoldingElemInfo_) throw Diagnostics::SystemError();
    currentHoldingElemInfo_ = nullptr;
}

float HolderBaseInnerTrick::clampElemInfoIndex(float index) const {
    const float count = float(elemInfos_.size());
    // Adds whole turns, so the entry stays the same: with 5 entries, -0.5 becomes 4.5. Large
    // indices are not brought down, which is why lookups take the remainder.
    return index < 0 ? index + count * (1 - std::trunc(index / count)) : index;
}

// --- how it looks

void HolderBaseInnerTrick::refreshElementsPos() {
    const float h = ElemHeight(), step = h / radius_;
    // The first entry that lies in the visible arc with its whole height; last is its counterpart
    // below. With the arc 3.03 entries long to each side and 10 in the middle, these are 8 and 12.
    const float above = curIndex_ - visibleCircLen_ / h + 1.5f, first = clampElemInfoIndex(above);
    // Moves the wheel on by the same whole turns, so that begin is not negative and the distance
    // between the two is kept.
    curIndex_ += first - above;
    const int begin = int(first), last = int(visibleCircLen_ / h + curIndex_ - 0.5f);
    float angle = step / 2 + step * (curIndex_ - float(begin)), top = radius_ * std::sin(angle);
    for (size_t i = 0; i < elemObjects_.size(); i++) {
        ElemBaseInnerTrick& elem = *elemObjects_[i];
        const int index = begin + int(i);
        elem.object()->setActive(index <= last);
        if (index > last) continue;
        angle -= step;
        const float bottom = radius_ * std::sin(angle);
        // A list shorter than the view repeats itself here.
        elem.setup(elemInfos_[size_t(index) % elemInfos_.size()]);
        elem.transform()->setLocalPosition({0, middle_ + (top + bottom) / 2, 0});
        // The edges are projected from the wheel, so entries flatten towards the rim: at a radius
        // of 115 and a height of 40, the one two above the middle spans 57.3 to 87.9 and is scaled
        // to 0.76.
        elem.transform()->setLocalScale({1, (top - bottom) / h, 1});
        const float far = std::max(std::abs(top), std::abs(bottom)) / visibleScreenH_;
        if (changeElementsAlpha_) elem.refreshAlpha(1 - far * far * far);
        top = bottom;
    }
}

// --- how it turns

void HolderBaseInnerTrick::eachUpdate() {
    if (elemInfos_.empty()) return;
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    stateTimeCount_ += dt;
    fInput_.update(controlArea_ && controlArea_->IsPointerInside());
    const int before = focus();
    const Entry left = current(); // a hook may give it other entries
    if (state_ == State::Dragging) {
        if (fInput_.IsLastDragged) {
            const auto& drag = fInput_.LastDraggedParam;
            // Moving the finger up by one entry's height brings the next entry to the middle.
            const float way = (localY(drag.dstPos) - localY(drag.srcPos)) / ElemHeight();
            curIndex_ = clampElemInfoIndex(curIndex_ + way);
            indexVelSampler_.addSample(way / dt);
            refreshElementsPos();
        } else {
            release();
        }
    } else if (fInput_.IsLastDragged) {
        // A touch also catches a wheel that is sliding or snapping; the movement itself counts
        // from the next frame.
        transition(State::Dragging);
    } else if (state_ == State::FreeSliding) {
        slide(dt);
    } else if (state_ != State::Idle) {
        snap(dt);
    }
    if (!isDestroyed() && focus() != before) focusChanged(left, current());
}

void HolderBaseInnerTrick::release() {
    const auto& tap = fInput_.LastTappedParam;
    const Entry held = currentHoldingElemInfo_;
    const float y = localY(tap.beginPos);
    const int nearest = int(curIndex_ + 0.5f);
    if (tap.isShortTap && std::abs(y) > ElemHeight() / 2) {
        // One entry on, however far from the middle the tap was, while tapped() is told the entry
        // under the finger. It is called after the transition so that a reset made there is not
        // overwritten.
        snapTargetIndex_ = y > 0 ? nearest - 1 : nearest + 1;
        transition(State::QuickSnap);
        tapped(held);
    } else if (std::abs(indexVelSampler_.Average()) < FREE_SLIDING_STOP_VEL) {
        snapTargetIndex_ = nearest;
        transition(State::QuickSnap);
    } else {
        transition(State::FreeSliding);
    }
    if (!isDestroyed() && currentHoldingElemInfo_ == held) holdingEnded(held); // else it was reset meanwhile
}

void HolderBaseInnerTrick::slide(float dt) {
    curIndex_ = clampElemInfoIndex(curIndex_ + dt * indexVel_);
    indexVel_ *= std::pow(0.5f, dt / INDEX_V_HALF_LIFE);
    if (std::abs(indexVel_) >= FREE_SLIDING_STOP_VEL) return refreshElementsPos();
    // The sum of a speed that halves every 0.5 s, over 0.25 s: about 0.21. At 7.2 with a speed of
    // 3.4 the wheel would still cover 0.72, so it snaps to 8 and does not turn back to 7.
    static const float onward = // what a speed of 1 still covers during the snap
        (1 - std::pow(0.5f, SMOOTH_SNAP_TIME_LENGTH / INDEX_V_HALF_LIFE)) / (std::log(2.f) / INDEX_V_HALF_LIFE);
    snapTargetIndex_ = int(std::round(curIndex_ + indexVel_ * onward));
    transition(State::SmoothSnap);
}

void HolderBaseInnerTrick::snap(float dt) {
    const bool isQuick = state_ == State::QuickSnap;
    const float length = isQuick ? QUICK_SNAP_TIME_LENGTH : SMOOTH_SNAP_TIME_LENGTH;
    if (stateTimeCount_ > length) return transition(State::Idle);
    // The start runs on with the remaining speed while the easing takes over, so a slide passes
    // into the snap without a jolt. After a drag the speed is 0 and the start stands still.
    snapSrcIndex_ += dt * indexVel_;
    indexVel_ *= std::pow(0.5f, dt / INDEX_V_HALF_LIFE);
    const auto ease = isQuick ? NTweener::easeOutCubic : NTweener::easeInCubic;
    curIndex_ = clampElemInfoIndex(ease(snapSrcIndex_, float(snapTargetIndex_), stateTimeCount_ / length));
    refreshElementsPos();
}

void HolderBaseInnerTrick::transition(State next) {
    const float before = curIndex_;
    // Leaving a snap, finished or interrupted, puts the wheel exactly on its target; before keeps
    // the position that was last on the screen.
    if (state_ == State::QuickSnap || state_ == State::SmoothSnap)
        curIndex_ = clampElemInfoIndex(float(snapTargetIndex_));
    state_ = next;
    stateTimeCount_ = 0;
    switch (next) {
    case State::Idle: indexVel_ = 0; return refreshElementsPos();
    case State::Dragging: {
        const float sine = localY(fInput_.LastDraggedParam.srcPos) / radius_;
        Entry under;
        if (std::abs(sine) < 1) {
            // Turns the height of the finger back into an angle and that into entries: at a radius
            // of 115 and a height of 40, 72.6 above the middle is 1.96 entries, so with 10 in the
            // middle it is entry 8. Beyond the radius there is none.
            const float index = clampElemInfoIndex(before - std::asin(sine) * radius_ / ElemHeight());
            under = elemInfos_[size_t(index + 0.5f) % elemInfos_.size()];
        }
        // Speeds of the previous drag must not count towards this release.
        indexVelSampler_.fill(0);
        indexVel_ = 0;
        refreshElementsPos();
        return holdingBegan(under);
    }
    case State::FreeSliding: indexVel_ = indexVelSampler_.Average(); return;
    case State::QuickSnap:
    case State::SmoothSnap: snapSrcIndex_ = before; return;
    }
    Diagnostics::Error::stop("");
}

// --- texts

void SimpleTextElement::fields(engine::Fields& f) { f("text_", text_); }

float SimpleTextElement::height() const {
    const engine::RectTransform& rect = *text_->object()->rect();
    // Includes the text's own scale, as the wheel reckons with the height that is drawn.
    return std::ceil(rect.size().y * rect.localScale().y);
}

void SimpleTextElement::setup(const Entry& entry) {
    // Has to come first: Info() reads the entry stored here.
    ElementBase::setup(entry);
    text_->setText(Info()->Text);
}

void SimpleTextElement::refreshAlpha(float alpha) { text_->setColour(text_->colour().withAlpha(alpha)); }

void SimpleText::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("elemTemplate_", elemTemplate_);
}

void SimpleText::eachUpdate() {
    // The tick is requested in here, through the focus hook, before the player is updated.
    HolderBase::eachUpdate();
    tickSEPlayer_.update();
}

}
