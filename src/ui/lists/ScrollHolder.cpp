/*
 * Gives list rows their pictures and item icons, and the list a remembered line count, a slide-in
 * and callbacks. setupCore() stores the parameters that the rest reads, so it comes first. A row
 * loads its picture when it is bound to a record and releases it when it is freed. The line count
 * goes from SaveContainer into the list's scale at setup, is followed on each update and is
 * written to storage when the list is destroyed.
 */
#include "ui/lists/ScrollHolder.h"
#include "app/AppInfo.h"
#include "base/Hash.h"
#include "core/time/TimerStatics.h"
#include "gfx/effects/ButtonParticleManager.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/NTweener.h"
#include "screens/catalog/CatalogIcon.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <map>

namespace Common::PageLayout::BaseHolders {

using InputSystem::FingerInput;

// --- a row

void ElemCore::fields(engine::Fields& f) {
    ElementCore::fields(f);
    f("artImage_", artImage_);
    f("artImageRoot_", artImageRoot_);
}

std::string ElemCore::SpriteName() const { return elem() ? elem()->SpriteName() : ""; }
std::string ElemCore::SpriteABName() const { return elem() ? elem()->SpriteABName() : ""; }
engine::Vector3 ElemCore::ImageWorldPos() const {
    return (artImage_ ? artImage_->transform() : transform())->position();
}

void ElemCore::firstInitialize(SlidableDirectionType slidableDirection, TexManager* texClusterManager) {
    slidableDirection_ = slidableDirection;
    if (artImage_) artImage_->setup(texClusterManager);
    if (artImageRoot_) catalogIcon_ = CatalogIcon::Root::create(texClusterManager, artImageRoot_.get());
}

void ElemCore::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& info) {
    ElementCore::reset(parent, info);
    // Follows the list's flag, so a row bound while pictures are hidden loads none.
    setVisibleImage(static_cast<ScrollHolderCore&>(parent).VisibleImage());
}

void ElemCore::update(float dt) {
    ElementCore::update(dt);
    if (!elem() || !catalogIcon_) return;
    refreshSelected();
    catalogIcon_->update(dt);
}

void ElemCore::onFreed() {
    ElementCore::onFreed();
    if (artImage_) artImage_->forceRelease();
    if (catalogIcon_) catalogIcon_->release();
}

void ElemCore::refreshSelected() {
    // Callers check elem() and catalogIcon_ first; neither may be null here.
    catalogIcon_->isSelected = static_cast<ScrollHolderCore*>(Parent())->LinkSel2CatIcon() && elem()->isSelected;
}

void ElemCore::setVisibleImage(bool visible) {
    const ElemInfo* info = elem();
    if (!info) return;
    if (artImage_) setVisibleImageCore(*artImage_, SpriteName(), SpriteABName(), visible);
    if (!catalogIcon_) return;
    refreshSelected();
    // A record without an icon must release the one that the row showed for its previous record.
    if (!visible || info->CatId() == base::Hash()) return catalogIcon_->release();
    catalogIcon_->load(info->CatId());
    if (auto* chara = info->CharaData4IconOV()) catalogIcon_->buildOverlayView(*chara);
    if (auto* weapon = info->WepData4IconOV()) catalogIcon_->buildOverlayView(*weapon);
    if (auto* equipment = info->EquipData4IconOV()) catalogIcon_->buildOverlayView(*equipment);
    // An amount of 0 is still shown; only negative ones are left out.
    if (info->Amount4IconOV() >= 0) catalogIcon_->buildOverlayView(info->Amount4IconOV());
}

// Loads only if there is no image yet or its key differs, so binding a row to a record with the
// same sprite doesn't load it again.
void ElemCore::setVisibleImageCore(TexClusterForImage::ImageWithTexCluster& target, const std::string& spriteName,
                                   const std::string& spriteABName, bool visible) {
    using Image = TexClusterForImage::ImageWithTexCluster;
    const bool hasImage = target.CurrentState() != Image::State::NoImage;
    if (!visible) {
        if (hasImage) target.forceRelease();
    } else if (!hasImage && spriteName.empty()) {
        target.forceRelease();
    } else if (!hasImage || target.TexKey() != Image::calcKey(spriteName, spriteABName)) {
        target.load(spriteName, spriteABName);
    }
}

// --- the player's line count

int* SaveContainer::cached() const {
    // Shared by all lists with the same record type and name. Map entries don't move, so the
    // pointer stays valid while others are added.
    static std::map<std::pair<std::type_index, std::string>, int> lcCache_g;
    return sn_.empty() ? nullptr : &lcCache_g[{infoType_, sn_}];
}

static std::string keyOf(const std::string& name) { return "CH_SH_LC_" + name; }

SaveContainer::SaveContainer(const std::type_info& infoType, const std::string& sn, int def, int min, int max)
    : infoType_(infoType), sn_(sn), lc_(def) {
    if (int* cache = cached()) *cache = lc_ = AppInfo::loadInteger(keyOf(sn_), def);
    // The range is widened to take in the default, which also keeps its ends in order for
    // std::clamp. With the defaults of SetupParam, min 999 and max 0 around 1, it shrinks to
    // exactly 1.
    lc_ = std::clamp(lc_, std::min(min, def), std::max(max, def));
}

void SaveContainer::update(int lineCnt) {
    // Runs on each update of the list, so it touches only memory; save() writes to storage.
    if (lineCnt == lc_) return;
    lc_ = lineCnt;
    if (int* cache = cached()) *cache = lineCnt;
}

void SaveContainer::save() const {
    if (const int* cache = cached()) AppInfo::saveInteger(keyOf(sn_), *cache);
}

// --- the list

void ScrollHolderCore::fields(engine::Fields& f) {
    HolderCore::fields(f);
    f("emptyMark_", emptyMark_);
}

::UI::UIGraphicPointerInsideChecker* ScrollHolderCore::PtrInChkr() const {
    return param_.ptrInChkr ? param_.ptrInChkr.get() : HolderCore::PtrInChkr();
}

void ScrollHolderCore::setupCore(const SetupParam<Entry>& param, const std::type_info& infoType) {
    visibleImage_ = true;
    param_ = param;
    setHolderChainNext(param.holderChainNext);
    // Adding 0.5 before the cut rounds the limits to the nearest whole count. SaveName() must be
    // final by now, as the container copies it.
    saveContainer_.emplace(infoType, SaveName(), param.defaultLineCount, int(param.minLineCount + 0.5f),
                           int(param.maxLineCount + 0.5f));
    // More rows in a line make each smaller: a default of 2 and a remembered 4 give 0.5.
    // DefaultLineCount() reads param_, which must be stored before.
    scale_ = DefaultLineCount() / float(saveContainer_->LineCnt());
    setHoldingMode(param.holdingMode);
}

void ScrollHolderCore::eachUpdate() {
    const engine::Ref<ScrollHolderCore> self(this); // a tap may close the page
    HolderCore::eachUpdate();
    if (!self) return;
    slideIn();
    // Rounded, as the count need not be whole: 2.6 is kept as 3.
    if (saveContainer_) saveContainer_->update(int(LineCount() + 0.5f));
    if (emptyMark_) emptyMark_->setActive(ElemNum() == 0);
}

void ScrollHolderCore::destroyed() {
    HolderCore::destroyed();
    if (saveContainer_) saveContainer_->save();
}

void ScrollHolderCore::setVisibleImage(bool visible) {
    if (std::exchange(visibleImage_, visible) == visible) return;
    // Entries without a row object are skipped; they get their picture in reset() once they have
    // one.
    for (InnerElemData* each = firstElemData(); each; each = each->NextElem())
        if (each->ElemObj()) static_cast<ElemCore*>(each->ElemObj())->setVisibleImage(visible);
}

void ScrollHolderCore::stopAllElemAnim() {
    for (auto* each : AllActiveElemObj()) static_cast<ElementCore*>(each)->halt();
}

// --- sliding in

static constexpr float FADE_IN_POS_LENGTH = 500, FADE_IN_TIME_LENGTH = 0.5f;

void ScrollHolderCore::beginFadeIn(std::optional<float> posRate) {
    stopAllElemAnim();
    // 0 is the top and 1 the bottom; without a value the list stays where it was scrolled.
    if (posRate)
        rangeMovable_->pos =
            PMath::NTweener::linear(rangeMovable_->Range().RangeTop(), rangeMovable_->Range().RangeBottom(), *posRate);
    additionalOffsetPos_ = FADE_IN_POS_LENGTH;
    // Zero starts slideIn(), and a negative time means that nothing slides. The refresh below puts
    // the rows at the offset at once, not only with the next update.
    slideInTime_ = 0;
    refreshShowElem();
}

void ScrollHolderCore::slideIn() {
    if (slideInTime_ < 0) return;
    slideInTime_ += Timer::Statics::fixedDeltaT(2, false);
    const float share = slideInTime_ / FADE_IN_TIME_LENGTH;
    // Fast at first, then settling: after half the time only 500 / 32, about 16, is left. From the
    // end on it is exactly 0.
    additionalOffsetPos_ = share < 1 ? PMath::NTweener::easeOutQuint(FADE_IN_POS_LENGTH, 0, share) : 0;
    if (share >= 1) slideInTime_ = -1;
    refreshShowElem();
}

// --- taps and holds

void ScrollHolderCore::onTapped(const FingerInput::TappedParam& param, InnerElemData* elem) {
    HolderCore::onTapped(param, elem);
    using Particles = Fx::ButtonParticleManager;
    if (elem && HoldingMode() == HoldingModeType::Select) Particles::tryPlay(Particles::Type::Default, param.lastPos);
    onTappedCore(elem);
}

void ScrollHolderCore::onTappedCore(InnerElemData* elem) {
    // A tap beside the rows comes with null. In the other modes a tap is not reported.
    if (!elem || HoldingMode() != HoldingModeType::Select) return;
    // Called through a copy, so the function lives on even if it closes the page and the list with
    // it.
    if (auto told = param_.onShortTapped) told(elem->Info());
}

bool ScrollHolderCore::forceTap(const void* info) {
    InnerElemData* found = findElemData(info);
    // Goes past onTapped(), so no particles play. The result says whether the record is in the
    // list, not whether anyone was told.
    if (found) onTappedCore(found);
    return found;
}

void ScrollHolderCore::onHoldingBegin(InnerElemData* elem) {
    // Copied before the base call, after which elem is no longer used.
    const Entry info = elem ? elem->Info() : nullptr;
    HolderCore::onHoldingBegin(elem);
    // The base may not have taken up the hold, or may have ended it already; then nobody is told.
    if (!info || !isHoldingNow_) return;
    if (auto told = param_.onHoldingBegin) told(info);
}

void ScrollHolderCore::onPlacingBegin(ElementCore& elem, const Entry& info) {
    HolderCore::onPlacingBegin(elem, info);
    // Passes on where the picture is and the row's scale, so that the receiver can go on from the
    // same place.
    if (auto told = param_.onPlacingBegin)
        told(info, static_cast<ElemCore&>(elem).ImageWorldPos(), elem.transform()->localScale().x);
}

void ScrollHolderCore::elementFirstInitializerBody(Sub::UI::FastScrollHolder::ElemBaseInnerTrick& elem) {
    HolderCore::elementFirstInitializerBody(elem);
    // Reads param_, so rows must not be made before setupCore(). The base call before it hooks up
    // the placing callback.
    static_cast<ElemCore&>(elem).firstInitialize(param_.slidableDirection, param_.texMngr);
}

}
