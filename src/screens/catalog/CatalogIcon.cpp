/*
 * Shows a catalog picture with its loading frame, its figures and, for rare things, a gleam.
 * AutoHandler makes one Root below itself and hands loads and updates on to it. Loading a new id
 * starts the fade from nothing and hides the overlay, so the figures are built after the load.
 * From then on Root::update has to run regularly, since it alone fades the picture in and applies
 * isSelected and isValid.
 */
#include "screens/catalog/CatalogIcon.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/drawing/Material.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/NTweener.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIGradAdd.h"
#include "ui/UIImageEx.h"
#include "ui/lists/SelectionFrame.h"
#include "ui/text/NumericText.h"
#include "user/Chara.h"
#include <cmath>

namespace Common::CatalogIcon {

COMPONENT(Root)
COMPONENT(AutoHandler)
COMPONENT(HighRarityFx)

using base::Hash;
using TexClusterForImage::HandlerState;

static void show(const engine::Component* part, bool visible) {
    if (part) part->object()->setActive(visible);
}

// --- what lies over the picture

namespace OverlayView {

// Larger amounts are cut to this: 120000 shows as 99999.
constexpr int64_t MostShown = 99999;

void View::fields(engine::Fields& f) {
    f("plate", plate);
    f("numLbl", numLbl);
    f("lvPrefix", lvPrefix);
    f("maxLvCol", maxLvCol);
    f("quaLbl", quaLbl);
    f("upgLbl", upgLbl);
    f("mcSlots", mcSlots);
    f("mcSlotSp", mcSlotSp);
    f("favIcon", favIcon);
}

// Sets which parts a kind may have at all; showLevel and showArma then refine it by the data. They
// must run after this, or their choices would be undone.
void View::setVisible(Kind kind) {
    const bool isArma = kind == Kind::Weapon || kind == Kind::Equip;
    show(numLbl.get(), kind != Kind::None);
    if (plate) plate->setActive(kind != Kind::None);
    show(lvPrefix.get(), isArma || kind == Kind::Chara);
    show(quaLbl.get(), isArma);
    for (const auto& slot : mcSlots) show(slot.get(), kind == Kind::Weapon);
    if (favIcon) favIcon->setActive(isArma);
    // Only switched off here. For the other kinds showLevel decides, by whether there are any
    // upgrades.
    if (!isArma && kind != Kind::Chara) show(upgLbl.get(), false);
}

void View::showLevel(const UserData::LvData& data, Hash id) {
    numLbl->setValue(data.Lv(), true);
    const engine::Colour colour = data.Lv() == data.MaxLv() ? maxLvCol : engine::Colour::black();
    numLbl->setColour(colour);
    if (lvPrefix) lvPrefix->setColour(colour);
    // Comes after the number is set, as the plate's width is measured from it.
    fitPlate();
    if (!upgLbl) return;
    show(upgLbl.get(), data.UpgCnt() != 0);
    if (!data.UpgCnt()) return;
    upgLbl->setValue(data.UpgCnt());
    // Moves right by 13 for each step of rarity: x is 66 at rarity 3 and 79 at 4.
    upgLbl->rectTransform()->setAnchoredPosition({13.f * float(CatalogTableAccessor::rarityOf(id)) + 27, -15});
}

void View::showArma(const UserData::Arma& arma, bool isDefault) {
    if (favIcon) favIcon->setActive(!isDefault && arma.IsFav());
    showLevel(arma.LvData(), arma.Id());
    // Has to follow setVisible, which turned these parts on for weapons and equipment alike.
    show(numLbl.get(), !isDefault); // what everybody has stays as it is
    show(lvPrefix.get(), !isDefault);
    if (plate) plate->setActive(!isDefault);
    const int quality = arma.LvData().Quality();
    show(quaLbl.get(), quality > 0);
    if (quaLbl && quality > 0) quaLbl->setValue(quality, true);
    // Slots past MemocaSlotNum are hidden: with 2, only slots 0 and 1 show. The sprite is picked
    // by the comparison, entry 1 for an empty slot and entry 0 for a filled one.
    for (int i = 0; i < int(mcSlots.size()); i++) {
        const auto& slot = mcSlots[size_t(i)];
        show(slot.get(), i < arma.MemocaSlotNum());
        slot->setSprite(mcSlotSp[arma.getMemoca(i) == Hash()].get());
    }
}

void View::build(const UserData::Chara& chara) {
    setVisible(Kind::Chara);
    showLevel(chara.LvData(), chara.Id());
}
void View::build(const UserData::Wep& weapon) {
    setVisible(Kind::Weapon);
    showArma(weapon, Singleton<Weapon_BaseTableAccessor>::Instance()->getIsDefault(weapon.Id()));
}
void View::build(const UserData::Equip& equipment) {
    setVisible(Kind::Equip);
    showArma(equipment, Singleton<Equipment_BaseTableAccessor>::Instance()->getIsDefault(equipment.Id()));
}
// A negative amount means no figures at all, while 0 is shown as a number.
void View::build(int64_t amount) {
    setVisible(amount < 0 ? Kind::None : Kind::Item);
    if (amount < 0) return;
    numLbl->setColour(engine::Colour::black());
    numLbl->setValue(double(std::min(amount, MostShown)), true);
    fitPlate();
}

// As wide as what stands on it, so that the picture shows beside it. On a small tile it is smaller, and leaves the
// stars in the other corner alone.
void View::fitPlate() {
    if (!plate || !plate->get<engine::RectTransform>()) return;
    numLbl->fitRect();
    // The prefix counts only while it is shown, so its visibility must be settled before this
    // runs.
    const bool hasPrefix = lvPrefix && lvPrefix->object()->isActive();
    const float prefix = hasPrefix ? lvPrefix->rectTransform()->sizeDelta().x + 4 : 0;
    auto* rect = plate->get<engine::RectTransform>();
    const float width = prefix + numLbl->rectTransform()->sizeDelta().x + 14;
    rect->setSizeDelta({width, rect->sizeDelta().y});
    const auto* tile = rect->parent() ? rect->parent()->asRect() : nullptr;
    // The plate takes at most 0.77 of the tile's width. A prefix of 20 and a number of 40 make 20
    // + 4 + 40 + 14 = 78; on a tile of 80 the scale is 61.6 / 78, about 0.79, while on one of 120
    // it stays 1. Without a tile, or before it has a width, nothing is shrunk.
    const float scale = tile && tile->size().x > 0 ? std::min(1.f, 0.77f * tile->size().x / width) : 1;
    rect->setLocalScale({scale, scale, 1});
}

}

// --- the gleam

void HighRarityFx::fields(engine::Fields& f) {
    f("gradAdd_", gradAdd_);
    f("ofsAnim_", ofsAnim_);
    f("animTLen_", animTLen_);
}

void HighRarityFx::update(bool visible) {
    object()->setActive(visible);
    // A length of 0 or less would spoil the division below, so the gleam then keeps its offset.
    if (!visible || animTLen_ <= 0) return;
    // The curve is evaluated only when the clock has moved on. The phase comes from the clock and
    // not from the moment of loading, so icons with the same curve and length gleam together. With
    // a length of 3, a time of 7.5 leaves 1.5 and reads the curve at 0.5.
    if (const double now = engine::Time::unscaledTime(); now != lastFT_) {
        lastOfsVal_ = ofsAnim_.evaluate(float(std::fmod(now, double(animTLen_))) / animTLen_);
        lastFT_ = now;
    }
    if (auto* light = gradAdd_ ? gradAdd_->get<Fx::UIGradAdd>() : nullptr) light->gradOfs = lastOfsVal_;
}

// --- the icon

void Root::fields(engine::Fields& f) {
    f("img_", img_);
    f("mainCG_", mainCG_);
    f("ldFrame_", ldFrame_);
    f("selectionFrame_", selectionFrame_);
    f("invalidImgMat_", invalidImgMat_);
    f("validLDFCol_", validLDFCol_);
    f("invalidLDFCol_", invalidLDFCol_);
    f("loadedAnimTLen_", loadedAnimTLen_);
    f("loadedAnimDelayTLen_", loadedAnimDelayTLen_);
    f("loadedAlphaCurve_", loadedAlphaCurve_);
    f("overlayView_", overlayView_);
    f("overlayRootCG_", overlayRootCG_);
    f("highRarityFx_", highRarityFx_);
    f("isSelected", isSelected);
    f("isValid", isValid);
}

// Gives null when the prefab can't be loaded, which is why AutoHandler checks Body before each
// use. The texture manager is set before the first load asks for a picture.
Root* Root::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent) {
    const auto prefab = SceneResources::load<engine::Object>("CatalogIcon");
    if (!prefab) return nullptr;
    Root* icon = engine::instantiate(prefab->get<Root>(), parent);
    icon->img_->setup(texMngr);
    return icon;
}

void Root::load(Hash catId) {
    // Loading the id already shown keeps the picture and doesn't restart the fade. release clears
    // catId_, so the same id loads afresh after it.
    if (catId_ == catId && catId != Hash()) return;
    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(catId);
    // An id without a catalog line empties the icon instead of leaving the last picture there.
    if (!line) return release();
    catId_ = catId;
    rarity_ = line->rarity;
    img_->load(line->icon, line->icon);
    // The picture stays invisible behind the frame until update has counted the delay.
    mainCG_->setAlpha(0);
    show(ldFrame_.get(), true);
    loadedAnimTCnt_ = 0;
    selectionFrame_->setVisible(isSelected, true);
    overlayView_.hide();
}

void Root::release() {
    catId_ = {};
    rarity_ = 0;
    img_->forceRelease();
    mainCG_->setAlpha(0);
    show(ldFrame_.get(), false);
    selectionFrame_->setVisible(false, true);
    overlayView_.hide();
}

void Root::update(float dt) {
    const HandlerState state = img_->CurrentState();
    if (state == HandlerState::NoImage) return;
    float frameAlpha = 1;
    // The time is added only once the picture is complete, so slow loading doesn't eat into the
    // fade. With a delay of 0.1 and a length of 0.4, a count of 0.3 gives t = 0.5. As the count
    // must exceed the delay, a length of 0 makes t infinite and ends the fade at once.
    if (state == HandlerState::Complete && (loadedAnimTCnt_ += dt) > loadedAnimDelayTLen_) {
        const float t = (loadedAnimTCnt_ - loadedAnimDelayTLen_) / loadedAnimTLen_;
        if (t >= 1) show(ldFrame_.get(), false);
        // The frame fades out while the picture fades in; until the delay is over its alpha stays
        // 1.
        frameAlpha = t >= 1 ? 0 : PMath::NTweener::easeOutQuint(1.f, 0.f, t);
        mainCG_->setAlpha(t >= 1 ? 1 : loadedAlphaCurve_.evaluate(t));
    }
    selectionFrame_->setVisible(isSelected, false);
    // The gleam waits for the finished picture, and an invalid icon or a rarity below 4 has none.
    if (highRarityFx_) highRarityFx_->update(isValid && rarity_ >= 4 && state == HandlerState::Complete);
    img_->RawImage()->setMaterial(isValid ? nullptr : invalidImgMat_.get());
    engine::Colour frame = isValid ? validLDFCol_ : invalidLDFCol_;
    // The colour is picked anew at each update, so the fade's alpha has to be put in after that.
    frame.a = frameAlpha;
    ldFrame_->setColour(frame);
    overlayRootCG_->setAlpha(isValid ? 1 : 0.5f);
}

// --- where it stands

void AutoHandler::setup(TexClusterForImage::ManagerRoot* texManager) {
    // A second call only warns and keeps the first icon. If create gave null, setup may be called
    // again.
    if (Body) return Diagnostics::Error::warn("");
    Body = Root::create(texManager, rectTransform());
}

void AutoHandler::load(Hash catId) {
    if (Body) Body->load(catId);
}
// The load comes first because it hides the overlay of the last id; the other way round the new
// figures would vanish. The overloads below keep the same order.
void AutoHandler::load(Hash catId, int64_t amount) {
    load(catId);
    if (Body) Body->buildOverlayView(amount);
}
void AutoHandler::load(const UserData::Chara& chara) {
    load(chara.Id());
    if (Body) Body->buildOverlayView(chara);
}
void AutoHandler::load(const UserData::Wep& weapon) {
    load(weapon.Id());
    if (Body) Body->buildOverlayView(weapon);
}
void AutoHandler::load(const UserData::Equip& equipment) {
    load(equipment.Id());
    if (Body) Body->buildOverlayView(equipment);
}
// Picks the overload by the object's real type. Null fails all three casts and ends in stop, as
// any other type does.
void AutoHandler::load(const UserData::BaseWithLvData* data) {
    if (auto* chara = dynamic_cast<const UserData::Chara*>(data)) return load(*chara);
    if (auto* weapon = dynamic_cast<const UserData::Wep*>(data)) return load(*weapon);
    if (auto* equipment = dynamic_cast<const UserData::Equip*>(data)) return load(*equipment);
    Diagnostics::Error::stop("");
}
void AutoHandler::release() {
    if (Body) Body->release();
}
// Whoever holds the handler must keep calling this; otherwise a loaded picture stays at alpha 0.
void AutoHandler::eachUpdate() {
    if (Body) Body->update(Timer::Statics::unscaledFixedDeltaT(2, false));
}

}
