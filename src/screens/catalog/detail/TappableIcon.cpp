/*
 * Shows a catalog thing as an icon that opens its detail window when held, and a coloured skill
 * bonus in brackets. The public loads wrap their input in an ElemInfo and meet in the private
 * load, which hides the object or fills the icon and hands the hold action to LongTapDetail. setup
 * must come before load, because the action captures the texture manager stored at that moment.
 */
#include "screens/catalog/detail/TappableIcon.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Image.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/ScrollHolders.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"

namespace Common::DetailWin {

COMPONENT(LongTapDetail)
COMPONENT(TappableIcon)
COMPONENT(SpecAddValue)

using CatalogHolder::ElemInfo;

// --- held

void LongTapDetail::started() { insideChecker_ = get<::UI::UIGraphicPointerInsideChecker>(); }

void LongTapDetail::eachUpdate() {
    if (!insideChecker_) return;
    fingerInput_.update(insideChecker_->IsPointerInside());
    if (!fingerInput_.IsLastDragged || !fingerInput_.LastDraggedParam.isCompHoldFirst) return;
    // The copy keeps the running callable alive if it calls setup and so replaces onHolding_.
    if (const auto told = onHolding_) told();
}

// --- the icon

void TappableIcon::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("ltd_", ltd_);
}

void TappableIcon::setup(TexClusterForImage::ManagerRoot* texMngr) {
    texMngr_ = texMngr;
    if (!icon_->IsInitialized()) icon_->setup(texMngr);
}

void TappableIcon::load(std::shared_ptr<UserData::BaseWithLvData> data) {
    load(data ? std::make_shared<ElemInfo>(std::move(data)) : nullptr);
}
void TappableIcon::load(base::Hash catId, int64_t amount, int64_t uniId) {
    load(catId == base::Hash() ? nullptr : std::make_shared<ElemInfo>(catId, amount, uniId));
}

void TappableIcon::load(const std::shared_ptr<ElemInfo>& info) {
    object()->setActive(info != nullptr);
    if (!info) return icon_->release();
    if (info->wepData)
        icon_->load(*info->wepData);
    else if (info->equipData)
        icon_->load(*info->equipData);
    else
        icon_->load(info->id);
    // The action holds info and the manager by value, so it needs nothing from this icon later on.
    if (ltd_)
        ltd_->setup([texMngr = texMngr_, info] { CatalogHolder::ScrollHoldersRoot::showElemDetailWin(texMngr, info); });
}

// --- what is added

void SpecAddValue::fields(engine::Fields& f) {
    f("addValue_", addValue_);
    f("arrow_", arrow_);
    f("parenStart_", parenStart_);
    f("parenEnd_", parenEnd_);
}

// The sign goes into the arrow, not the number: -3 shows 3 with the arrow flipped by a y scale of
// -1, while 0 leaves it unflipped.
void SpecAddValue::reset(int skillUp, engine::Colour col) {
    addValue_->setValue(std::abs(skillUp));
    arrow_->transform()->setLocalScale({1, skillUp < 0 ? -1.f : 1.f, 1});
    for (engine::Graphic* part : std::initializer_list<engine::Graphic*>{addValue_, arrow_, parenStart_, parenEnd_})
        if (part) part->setColour(col);
}

}
