#include "ui/lists/PagingScrollHolder.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "gfx/effects/ButtonParticleManager.h"
#include "math/NTweener.h"
#include "sound/Player.h"
#include <cmath>

namespace Sub::UI::PagingScrollHolder {

using Image = TexClusterForImage::ImageWithTexCluster;

// --- a page

void ElementCore::fields(engine::Fields& f) { f("artImage_", artImage_); }

void ElementCore::reset(FastScrollHolder::HolderBase& parent, const Entry& info) {
    ElemBaseInnerTrick::reset(parent, info);
    setVisibleImage(static_cast<HolderCore&>(parent).VisibleImage());
}

void ElementCore::onFreed() {
    ElemBaseInnerTrick::onFreed();
    if (artImage_ && artImage_->IsInitiaized()) artImage_->forceRelease();
}

void ElementCore::firstInitialize(TexClusterForImage::ManagerRoot* manager) {
    if (artImage_) artImage_->setup(manager);
}

void ElementCore::setVisibleImage(bool visible) {
    const auto info = pageInfo();
    if (!info || !artImage_) return;
    const bool isEmpty = artImage_->CurrentState() == Image::State::NoImage;
    if (!visible) {
        if (!isEmpty) artImage_->forceRelease();
        return;
    }
    const std::string name = info->SpriteName(), bundle = info->SpriteABName();
    if (isEmpty && name.empty())
        artImage_->forceRelease();
    else if (isEmpty || Image::calcKey(name, bundle) != artImage_->TexKey())
        artImage_->load(name, bundle);
}

// --- the list

void HolderCore::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("scrollbar_", scrollbar_);
    f("pagingSEName_", pagingSEName_);
}

void HolderCore::setupPages(TexClusterForImage::ManagerRoot* manager, ElementCore* elementTemplate) {
    visibleImage_ = true;
    texClusterManager_ = manager;
    elementTemplate_ = elementTemplate;
}

void HolderCore::elementFirstInitializerBody(FastScrollHolder::ElemBaseInnerTrick& elem) {
    HolderBase::elementFirstInitializerBody(elem);
    static_cast<ElementCore&>(elem).firstInitialize(texClusterManager_);
}

void HolderCore::setVisibleImage(bool visible) {
    if (std::exchange(visibleImage_, visible) == visible) return;
    for (auto* each : AllActiveElemObj()) static_cast<ElementCore*>(each)->setVisibleImage(visible);
}

// --- the length of a page

void HolderCore::fit(FastScrollHolder::ElemBaseInnerTrick& elem) {
    engine::Vector2 size = elem.rectTransform()->sizeDelta();
    (isVertical() ? size.y : size.x) = elemWidthCache_;
    elem.rectTransform()->setSizeDelta(size);
}

FastScrollHolder::ElemBaseInnerTrick* HolderCore::allocElemObj(const Entry& info) {
    auto* elem = HolderBase::allocElemObj(info);
    if (elemWidthCache_ < HUGE_SIZE) fit(*elem);
    return elem;
}

bool HolderCore::measure() {
    const float width = rectTransform()->size().x - marginBottom_ - marginTop_;
    if (width == elemWidthCache_) return false;
    elemWidthCache_ = width;
    for (auto* each : AllActiveElemObj()) fit(*each);
    recalcRangeMovableRange(false);
    return true;
}

void HolderCore::started() {
    HolderBase::started();
    measure();
    HolderBase::resetViewPos(presetViewPos_);
}

void HolderCore::resetViewPos(float posRate) {
    if (std::isnan(posRate)) {
        Diagnostics::Error::warn("posRate is invalid");
        posRate = 0;
    }
    if (elemWidthCache_ >= HUGE_SIZE)
        presetViewPos_ = posRate;
    else
        HolderBase::resetViewPos(posRate);
}

// --- each frame

void HolderCore::eachUpdate() {
    if (measure()) refreshShowElem();
    const int before = CurrentPageIndex();
    updateSnapState();
    HolderBase::eachUpdate();
    if (isDestroyed()) return;
    const int now = CurrentPageIndex();
    if (now != before && elemDataAt(before) && elemDataAt(now)) onFocusChanged(*elemDataAt(before), *elemDataAt(now));
    if (!isDestroyed() && fadeInTime_ > 0) slideIn();
}

void HolderCore::onFocusChanged(InnerElemData&, InnerElemData&) {
    if (!pagingSEName_.empty()) Sound::Player::playSE(pagingSEName_);
}

// --- coming to rest

int HolderCore::pageAt(float position) const {
    const int nearest = int((position - rangeMovable_->Range().RangeBottom()) / elemWidthCache_ + 0.5f);
    return std::max(0, std::min(nearest, ElemNum() - 1));
}

int HolderCore::CurrentPageIndex() const { return ElemNum() > 0 ? pageAt(rangeMovable_->pos) : 0; }

void HolderCore::snapTo(int index) {
    snapTgtIndex_ = std::max(0, std::min(index, ElemNum() - 1));
    snapTimecount_ = 0;
    snapSrcPos_ = rangeMovable_->pos;
}

void HolderCore::snapNext(bool loop) {
    const int from = snapTgtIndex_ < 0 ? CurrentPageIndex() : snapTgtIndex_;
    snapTo(loop && from + 1 >= ElemNum() ? 0 : from + 1);
}

void HolderCore::snapPrev(bool loop) {
    const int from = snapTgtIndex_ < 0 ? CurrentPageIndex() : snapTgtIndex_;
    snapTo(loop && from <= 0 ? ElemNum() - 1 : from - 1);
}

void HolderCore::scroll(engine::PointerEvent& event) {
    if (!IsControllable()) return;
    notch_ = event.scroll.y + (notch_ * event.scroll.y > 0 ? notch_ : 0);
    if (std::abs(notch_) < 1) return;               // touchpads tell small parts
    notch_ < 0 ? snapPrev(false) : snapNext(false); // pages run from right to left
    notch_ = 0;
}

void HolderCore::updateSnapState() {
    if (elemWidthCache_ <= 0 || ElemNum() == 0) return;
    if (isHoldingNow_) snapTgtIndex_ = Released;
    if (snapTgtIndex_ == Idle || isHoldingNow_) return;
    const auto& range = rangeMovable_->Range();
    if (snapTgtIndex_ == Released) {
        if (!range.isInside(rangeMovable_->pos)) { // it springs back by itself
            snapTgtIndex_ = Idle;
            return;
        }
        const float speed = rangeMovable_->Speed();
        const bool isFlicked = std::abs(speed) >= SNAP_TRIGGER_SPEED;
        snapTo(pageAt(rangeMovable_->pos + (isFlicked ? speed * SNAP_SPEED_RATE : 0)));
    }
    snapTimecount_ += Timer::Statics::fixedDeltaT(2, false);
    const float rate = snapTimecount_ / SNAP_TIME_LENGTH;
    const float target = range.RangeBottom() + float(snapTgtIndex_) * elemWidthCache_;
    rangeMovable_->pos = rate < 1 ? PMath::NTweener::easeOutQuint(snapSrcPos_, target, rate) : target;
    rangeMovable_->Speed(0);
    if (rate >= 1) snapTgtIndex_ = Idle;
    refreshShowElem();
}

void HolderCore::recalcRangeMovableRange(bool forceKeepPosRate) {
    HolderBase::recalcRangeMovableRange(forceKeepPosRate);
    snapTgtIndex_ = Released;
}

void HolderCore::resetScrollbarWidth() {
    if (!scrollbar_) return;
    const float view = VisibleAreaWidth() - marginTop_ - marginBottom_, length = contentLength();
    scrollbar_->setHandleSize(length <= view ? 1 : view / length);
}

// --- fingers

void HolderCore::onHoldingBegin(InnerElemData* elem) {
    HolderBase::onHoldingBegin(elem);
    snapTgtIndex_ = Released;
    if (elem) tellHoldingBegin(Entry(elem->Info()));
}

void HolderCore::onTapped(const FingerInput::TappedParam& param, InnerElemData* elem) {
    HolderBase::onTapped(param, elem);
    if (!elem || !takesShortTaps()) return;
    Fx::ButtonParticleManager::tryPlay(Fx::ButtonParticleManager::Type::Default, param.lastPos);
    tellShortTapped(Entry(elem->Info()));
}

// --- sliding in

void HolderCore::beginFadeIn(float posLength, float timeLength) {
    rangeMovable_->pos = rangeMovable_->Range().RangeTop();
    fadeInLength_ = additionalOffsetPos_ = posLength;
    fadeInTime_ = std::max(timeLength, 0.001f); // with 0 it would never end
    fadeInElapsed_ = 0;
    refreshShowElem();
}

void HolderCore::slideIn() {
    fadeInElapsed_ += Timer::Statics::fixedDeltaT(2, false);
    const float rate = fadeInElapsed_ / fadeInTime_;
    additionalOffsetPos_ = rate < 1 ? PMath::NTweener::easeOutQuint(fadeInLength_, 0, rate) : 0;
    if (rate >= 1) fadeInTime_ = 0;
    refreshShowElem();
}

}
