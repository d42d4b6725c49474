/*
 * Runs a row of tabs in which a finger can slide from tab to tab and selects the one where it
 * lifts. Each frame Root turns the pointer into a held or a tapped index, then moves two cursors
 * and lets each Elem fade its pictures to match. selectedIndex and holdedIndex_ are the state they
 * share, with -1 for no held tab. All motion goes through fadeHL(), so it follows the time passed.
 */
#include "ui/controls/TabButton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "math/Statics.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Common::UI::TabButton {

COMPONENT(Elem)
COMPONENT(Root)

void Elem::fields(engine::Fields& f) {
    f("selectedImg_", selectedImg_);
    f("holdedImg_", holdedImg_);
    f("scalingRoot_", scalingRoot_);
    f("tappedImg_", tappedImg_);
}

void Root::fields(engine::Fields& f) {
    f("rootPIC_", rootPIC_);
    f("elemParent_", elemParent_);
    f("elements_", elements_);
    f("selCursorRect_", selCursorRect_);
    f("hldCursorImg_", hldCursorImg_);
    f("csrMargin_", csrMargin_);
}

// --- a tab

void Elem::setup(TabButton::Root* parent, int index) {
    parent_ = parent;
    index_ = index;
}

void Elem::setColA(::UI::UIImageEx* img, float a) { img->setAlpha(a); }

void Elem::update(float dt, bool isHolded, bool isSelected) {
    const float tapImgA = Root::fadeHL(TAP_IMG_FADE_HL, dt, tapImgA_, 0);
    const float scale = Root::fadeHL(SCALE_FADE_HL, dt, curScale_, 1);
    if (isSelected) {
        // selImgA_ is exactly 1 while a tab stays selected, so any other value marks the frame in
        // which it became so: the flash starts at 1 and fades from the next frame on.
        tapImgA_ = selImgA_ == 1 ? tapImgA : 1;
        selImgA_ = 1;
        hldImgA_ = 0;
        curScale_ = scale;
    } else {
        tapImgA_ = tapImgA;
        selImgA_ = isHolded ? 0 : Root::fadeHL(SEL_IMG_FADE_HL, dt, selImgA_, 0);
        hldImgA_ = isHolded ? 1 : Root::fadeHL(HLD_IMG_FADE_HL, dt, hldImgA_, 0);
        curScale_ = isHolded ? SCALE_RATE : scale;
    }
    setColA(selectedImg_.get(), selImgA_);
    setColA(holdedImg_.get(), hldImgA_);
    setColA(tappedImg_.get(), tapImgA_);
    scalingRoot_->setLocalScale(engine::Vector3::one() * curScale_);
}

// --- the row

float Root::fadeHL(float hl, float dt, float src, float dst) {
    // The rate is the share of the distance still left: 0.25 takes a value from 1 to 0.25 on its
    // way to 0.
    return dst + (src - dst) * PMath::Statics::calcRateByHalfLife(hl, dt);
}

void Root::created() {
    elemParentRTT_.reset(elemParent_.get());
    for (size_t i = 0; i < elements_.size(); ++i) elements_[i]->setup(this, int(i));
}

void Root::parentChanged() { elemParentRTT_.reset(elemParent_.get()); }

int Root::tabAt(engine::Vector2 screen) const {
    const engine::Rect row = elemParent_->rect();
    const float share = (elemParentRTT_.screenToLocal(screen).x - row.min().x) / row.width;
    // With four tabs, 0.6 of the width gives 2.4 and so tab 2, while the right edge gives 4 and is
    // cut to 3. Needs at least one tab, which eachUpdate() checks beforehand.
    return std::clamp(int(share * float(elements_.size())), 0, int(elements_.size()) - 1);
}

void Root::hold(int index) {
    // The selected tab can't be held, so sliding onto it drops the hold without a sound.
    if (index == selectedIndex) {
        holdedIndex_ = -1;
    } else if (index != holdedIndex_) {
        Sound::Player::playSE(SE_NAME_HOLD);
        holdedIndex_ = index;
    }
}

void Root::tap(int index) {
    if (index == selectedIndex) return;
    Sound::Player::playSE(SE_NAME_TAP);
    // Changed before the listener is told, so that it finds the new index in place.
    const int before = std::exchange(selectedIndex, index);
    holdedIndex_ = -1;
    if (auto told = onChanged) told(before, index);
}

void Root::eachUpdate() {
    const engine::Ref<Root> self(this); // who hears of a tap may close the page
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    const bool isInside = rootPIC_->IsPointerInside();
    fingerInput_.update(isInside);
    if (elements_.empty()) return;
    if (fingerInput_.IsLastDragged && isInside)
        hold(tabAt(fingerInput_.LastDraggedParam.dstPos));
    else if (fingerInput_.IsLastTapped && rootPIC_->IsPointerInsideLast())
        tap(tabAt(fingerInput_.LastTappedParam.lastPos));
    else
        holdedIndex_ = -1;
    // The listener may have destroyed this row, after which no member may be touched.
    if (!self) return;

    stepHoldCursor(dt);
    step(selCursor_, selCursorRect_.get(), SEL_CSR_POS_FADE_HL, dt, selectedIndex);
    for (int i = 0; i < int(elements_.size()); ++i)
        elements_[size_t(i)]->update(dt, i == holdedIndex_, i == selectedIndex);
}

void Root::stepHoldCursor(float dt) {
    std::optional<int> target;
    if (holdedIndex_ >= 0) {
        hldAlpha_ = 1;
        target = holdedIndex_;
        // A new hold starts the cursor right at its tab; only from one held tab to another does it
        // glide.
        if (lastHldIndex_ < 0) hldCursor_.index = float(holdedIndex_);
    }
    hldAlpha_ = fadeHL(HLD_CSR_A_FADE_HL, dt, hldAlpha_, holdedIndex_ >= 0 ? 1 : 0);
    // Without a held tab the target is empty, and the cursor fades out where it was heading.
    step(hldCursor_, hldCursorImg_->rectTransform(), HLD_CSR_POS_FADE_HL, dt, target);
    hldCursorImg_->setColour({1, 1, 1, hldAlpha_});
    // Kept for the next frame, to tell a new hold from one that moves on.
    lastHldIndex_ = holdedIndex_;
}

void Root::step(Cursor& cursor, engine::RectTransform* rect, float hl, float dt, std::optional<int> target) {
    cursor.tgtIndex = target.value_or(cursor.tgtIndex);
    cursor.index = fadeHL(hl, dt, cursor.index, float(cursor.tgtIndex));
    const float count = float(elements_.size());
    // Tab 1 of four spans 0.25 to 0.5 of the width. The margin trims just the outer ends: at 0.02,
    // tab 0 begins at 0.02 and tab 3 ends at 0.98.
    rect->setAnchorMin({std::max(csrMargin_, cursor.index / count), rect->anchorMin().y});
    rect->setAnchorMax({std::min((cursor.index + 1) / count, 1 - csrMargin_), rect->anchorMax().y});
}

}
