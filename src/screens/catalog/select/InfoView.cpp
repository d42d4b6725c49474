/*
 * Fills one panel with a character, a weapon, a piece of equipment or another catalog entry, with
 * arrows that show how its numbers differ from those of a second one. Each reset overload first
 * calls the plain reset(), which hides the groups of parts, and then turns on the group of its own
 * kind. isCompared_ has to be set before the show methods run, because showArrow reads it. A reset
 * that shows something also stores onHolding_, which eachUpdate runs when the panel is held. setup
 * supplies the textures and the button callbacks beforehand.
 */
#include "screens/catalog/select/InfoView.h"
#include "app/Configs.h"
#include "base/Text.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/CatalogName.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/catalog/detail/FestaAdvChara.h"
#include "screens/catalog/detail/Recipes.h"
#include "screens/catalog/select/SelectHolder.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/marks/Attributes.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/FullscreenWindow.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::SelectCatWin {

COMPONENT(InfoView)

using base::Hash;

// --- fields

void InfoView::CharaStatus::fields(engine::Fields& f) {
    f("status", status);
    f("hp", hp);
    f("lAtk", lAtk);
    f("sAtk", sAtk);
    f("def", def);
    f("spd", spd);
    f("lAtr", lAtr);
    f("sAtr", sAtr);
    f("capCurrent_", capCurrent_);
    f("capLimit_", capLimit_);
    f("hpArrow_", hpArrow_);
    f("lAtkArrow_", lAtkArrow_);
    f("sAtkArrow_", sAtkArrow_);
    f("defArrow_", defArrow_);
    f("spdArrow_", spdArrow_);
    f("lAtrArrow_", lAtrArrow_);
    f("sAtrArrow_", sAtrArrow_);
    f("capArrow_", capArrow_);
    f("lAttrIcon_", lAttrIcon_);
    f("sAttrIcon_", sAttrIcon_);
    f("fesAdvCharaIcon_", fesAdvCharaIcon_);
    f("fesAdvLine_", fesAdvLine_);
    f("skillName", skillName);
    f("skillIcon", skillIcon);
}
void InfoView::ArmStatus::fields(engine::Fields& f) {
    f("status", status);
    f("armBase", armBase);
    f("cost", cost);
    f("lAtkBase", lAtkBase);
    f("sAtkBase", sAtkBase);
    f("atk", atk);
    f("atkArrow_", atkArrow_);
    f("atr", atr);
    f("atrArrow_", atrArrow_);
    f("attrIcon_", attrIcon_);
    f("strongWeapon_", strongWeapon_);
    f("strongAnd_", strongAnd_);
    f("strongAttr_", strongAttr_);
    f("type_", type_);
}
void InfoView::EquStatus::fields(engine::Fields& f) {
    f("status", status);
    f("equBase", equBase);
    f("cost", cost);
    f("typeObj_", typeObj_);
    f("type", type);
    f("hp", hp);
    f("def", def);
    f("spd", spd);
    f("hpArrow_", hpArrow_);
    f("defArrow_", defArrow_);
    f("spdArrow_", spdArrow_);
    f("skillName", skillName);
    f("skillIcon", skillIcon);
}
void InfoView::CatalogStatus::fields(engine::Fields& f) {
    f("status", status);
    f("desc", desc);
}
void InfoView::fields(engine::Fields& f) {
    f("name_", name_);
    f("iconBase_", iconBase_);
    f("icon_", icon_);
    f("insideChecker_", insideChecker_);
    f("lvupBtn_", lvupBtn_);
    f("lvupBtnIcon_", lvupBtnIcon_, 2);
    f("remodelBtn_", remodelBtn_);
    f("charaStatus_", charaStatus_);
    f("armStatus_", armStatus_);
    f("equStatus_", equStatus_);
    f("catStatus_", catStatus_);
    f("strongPoint_", strongPoint_);
    f("nothing_", nothing_);
    f("attrTextColor_", attrTextColor_);
    f("downColor_", downColor_);
    f("upColor_", upColor_);
}

// --- what all kinds do

void InfoView::setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void()> onLvup,
                     std::function<void()> onRemodel) {
    // setup may run again on a panel that already has its textures, so parts that are initialized
    // are left alone.
    if (!name_->IsInitialized()) name_->setup(texMngr);
    if (!icon_->IsInitialized()) icon_->setup(texMngr);
    for (const auto& image : {charaStatus_.skillIcon, equStatus_.skillIcon})
        if (image && !image->IsInitiaized()) image->setup(texMngr);
    showLvupIcon(-1);
    // Taken before the moves below overwrite both callbacks. Once one of them is set, a later
    // setup only swaps the stored functions: the click handlers already added read them at each
    // click, and adding them again would run a callback twice.
    const bool isFirst = !onLvup_ && !onRemodel_;
    onLvup_ = std::move(onLvup);
    onRemodel_ = std::move(onRemodel);
    if (!isFirst) return;
    lvupBtn_->onClick.add([this] {
        // A copy is called, so the running function stays alive even if it leads to onLvup_ being
        // replaced.
        if (const auto told = onLvup_) told();
    });
    if (remodelBtn_)
        remodelBtn_->onClick.add([this] {
            if (const auto told = onRemodel_) told();
        });
}

// Puts the panel in its empty state, with nothing_ shown. The null checks let a panel leave out
// whole groups, while name_, iconBase_ and lvupBtn_ must exist.
void InfoView::reset() {
    name_->object()->setActive(false);
    iconBase_->setActive(false);
    for (const auto& part : {charaStatus_.status, armStatus_.status, armStatus_.armBase, equStatus_.status,
                             equStatus_.equBase, catStatus_.status, strongPoint_})
        if (part) part->setActive(false);
    if (nothing_) nothing_->setActive(true);
    if (catStatus_.desc) catStatus_.desc->setText("");
    lvupBtn_->object()->setActive(false);
    if (remodelBtn_) remodelBtn_->object()->setActive(false);
}

// Lights the icon at index and hides the others. Characters use 0 and armaments 1; -1 matches
// none, so both go dark.
void InfoView::showLvupIcon(int index) {
    for (size_t i = 0; i < lvupBtnIcon_.size(); i++) lvupBtnIcon_[i]->setActive(int(i) == index);
}

void InfoView::showIcon(Hash id) {
    name_->object()->setActive(true);
    name_->setName(id);
    // An empty id hides the icon and brings nothing_ back; the name object stays on either way.
    iconBase_->setActive(id != Hash());
    if (nothing_) nothing_->setActive(id == Hash());
}

// One picture serves both directions: a y scale of -1 mirrors it for a fall. 120 against 100 gives
// upColor_ and scale 1, 80 against 100 gives downColor_ and -1. Equal numbers hide it, and so does
// a false isCompared_, which is why callers may pass 0 for a missing before.
void InfoView::showArrow(const Arrow& arrow, int now, int before) {
    if (!arrow) return;
    arrow->object()->setActive(isCompared_ && now != before);
    arrow->setColour(now > before ? upColor_ : downColor_);
    arrow->transform()->setLocalScale({1, now > before ? 1.f : -1.f, 1});
}

// A missing value gives the icon index -1, the number no value and a dark grey colour. A 0 is
// still a value here, so the caller decides whether 0 counts as none.
void InfoView::showAttribute(AttrIcon::Handler& icon, ::UI::NumericText::Root& number, int index,
                             std::optional<int> value) {
    constexpr float normal = 58 / 255.f;
    icon.setIdx(value ? index : -1);
    number.setColour(value ? attrTextColor_->getColor(index) : engine::Colour{normal, normal, normal, 1});
    number.setValue(value ? std::optional<double>(*value) : std::nullopt);
}

// The table gives a message key and not the text itself, so an empty key is shown as empty text
// without a lookup.
void InfoView::showSkill(Hash skill, ::UI::UITextEx& name, TexClusterForImage::ImageWithTexCluster& icon) {
    const auto table = Singleton<SkillactiveTableAccessor>::Instance();
    const std::string key = table->getName(skill), image = table->getIcon(skill);
    name.setText(key.empty() ? "" : Configs::getMessageStr(key));
    icon.load(image, image);
}

// Detail windows go under the parent of the first root frame, beside that frame. With no frame, or
// one without a parent, the window root takes them.
static engine::RectTransform* windowParent() {
    if (const auto& frames = FullscreenWindow::RootFrame::AllRoots(); !frames.empty())
        if (engine::Transform* above = frames.front()->transform()->parent()) return above->object()->rect();
    return Pages::FramePageController::WindowRoot();
}

void InfoView::eachUpdate() {
    // A panel without a checker cannot be held and ends here, before the update of the line as
    // well.
    if (!insideChecker_) return;
    if (charaStatus_.fesAdvLine_) charaStatus_.fesAdvLine_->update();
    fingerInput_.update(insideChecker_->IsPointerInside());
    // LastDraggedParam is read only when IsLastDragged says there is one.
    if (!fingerInput_.IsLastDragged || !fingerInput_.LastDraggedParam.isCompHoldFirst) return;
    if (const auto told = onHolding_) told();
}

// --- a character

void InfoView::reset(const CharaPtr& data, const CharaPtr& compData) {
    reset();
    // A null data leaves the empty state that reset() has just made.
    if (!data) return;
    isCompared_ = compData != nullptr;
    const Parameter prm(data);
    // Without compData each before below is 0, and isCompared_ keeps the arrows hidden.
    const auto comp = compData ? std::make_unique<Parameter>(compData) : nullptr;
    showIcon(data->Id());
    icon_->load(*data);
    showLvupIcon(0);
    // At the highest level the button stays visible but cannot be pressed.
    lvupBtn_->setInteractable(data->LvData().Lv() < data->LvData().MaxLv());
    lvupBtn_->object()->setActive(true);

    CharaStatus& s = charaStatus_;
    s.status->setActive(true);
    // The same function is applied to both parameter sets, so a number and its arrow cannot come
    // from different stats.
    const auto show = [&](const Number& number, const Arrow& arrow, auto value) {
        number->setValue(value(prm));
        showArrow(arrow, value(prm), comp ? value(*comp) : 0);
    };
    show(s.hp, s.hpArrow_, [](const Parameter& p) { return p.Hp().Total(); });
    show(s.lAtk, s.lAtkArrow_, [](const Parameter& p) { return p.LAtk().Total(); });
    show(s.sAtk, s.sAtkArrow_, [](const Parameter& p) { return p.SAtk().Total(); });
    show(s.def, s.defArrow_, [](const Parameter& p) { return p.Def().Total(); });
    show(s.spd, s.spdArrow_, [](const Parameter& p) { return p.Spd().Total(); });
    show(s.capCurrent_, s.capArrow_, [](const Parameter& p) { return p.Cost().total; });
    s.capLimit_->setValue(prm.Cost().capacity);

    // An attribute value of 0 counts as none: it is passed on as nullopt and its arrow is hidden,
    // even if the other character has a value. A value of 30 against a missing one, which comes in
    // as 0, still gets an up arrow.
    const auto attribute = [&](AttrIcon::Handler& icon, const Number& number, const Arrow& arrow, const auto& info,
                               int before) {
        showAttribute(icon, *number, info.index, info.value ? std::optional(info.value) : std::nullopt);
        if (info.value)
            showArrow(arrow, info.value, before);
        else if (arrow)
            arrow->object()->setActive(false);
    };
    attribute(*s.lAttrIcon_, s.lAtr, s.lAtrArrow_, prm.Attr().infoL, comp ? comp->Attr().infoL.value : 0);
    attribute(*s.sAttrIcon_, s.sAtr, s.sAtrArrow_, prm.Attr().infoS, comp ? comp->Attr().infoS.value : 0);

    const auto status = UserStatus::Instance();
    const CharaPtr* owned = status->characterList.find(data->Id());
    // The user's own character with this id is asked for the skill first; data serves only when
    // the list has none.
    showSkill((owned ? **owned : *data).SpSklId(), *s.skillName, *s.skillIcon);
    if (s.fesAdvCharaIcon_) s.fesAdvCharaIcon_->refresh(data->Id());
    if (s.fesAdvLine_) s.fesAdvLine_->refresh(Holder::FestaAdvLine::getLineDatas(data->Id()));
    // The lambda holds its own pointer, so the character stays alive for as long as the function
    // is stored.
    onHolding_ = [data] { DetailWin::Chara::Body::create(windowParent(), data, nullptr, true); };
}

// --- a piece

// Long names shrink, and move a little to the left.
void InfoView::fitName() {
    const int length = int(base::toUtf16(name_->getName()).size());
    // The length is counted in UTF-16 units. Up to 10 the scale is 1, and beyond that it falls by
    // 0.0375 a unit: 11 gives t = 0.75 and 0.9625, 14 gives t = 0 and 0.85, 18 gives t = -1 and
    // 0.7.
    const float t = float(14 - length) * 0.25f, scale = length > 10 ? t + (1 - t) * 0.85f : 1;
    name_->setScale(scale);
    // The shift is a quarter of the gap between the scaled text and the name's own width: at scale
    // 0.85, a body of 200 in a name of 240 gives (170 - 240) * 0.25 = -17.5. Short names go back
    // to zero, since the panel may have shown a long one before.
    if (engine::RectTransform* body = name_->BodyRect())
        body->setAnchoredPosition(length > 10 ? engine::Vector2{(scale * body->size().x - name_->Size().x) * 0.25f, 0}
                                              : engine::Vector2());
}

// Works out the parameters with piece as the only thing worn, so the rest of the outfit does not
// enter the figures. The casts give null for a null piece or one of the other type, and then no
// slot is filled.
static std::unique_ptr<Helper::CalcCharacterParameter> alone(const InfoView::CharaPtr& chara,
                                                             const InfoView::ArmaPtr& piece, Gear::Category slot) {
    const auto weapon = std::dynamic_pointer_cast<UserData::Wep>(piece);
    const auto equip = std::dynamic_pointer_cast<UserData::Equip>(piece);
    using Category = Gear::Category;
    return std::make_unique<Helper::CalcCharacterParameter>(
        chara, slot == Category::EquipA ? equip : nullptr, slot == Category::EquipL ? equip : nullptr,
        slot == Category::WeaponS ? weapon : nullptr, slot == Category::WeaponL ? weapon : nullptr);
}

void InfoView::reset(const ArmaPtr& data, const ArmaPtr& data2, const CharaPtr& chara) {
    reset();
    if (!data) return;
    isCompared_ = data2 != nullptr;
    const Hash id = data->Id();
    const Gear::Category slot = CatalogTableAccessor::categoryOf(id);
    showIcon(id);
    fitName();
    icon_->load(data.get());
    showLvupIcon(1);
    const bool isMost = data->LvData().Lv() >= data->LvData().MaxLv();
    lvupBtn_->setInteractable(!isMost);
    if (Gear::isWeapon(slot)) {
        if (strongPoint_) strongPoint_->setActive(true);
        // Both pieces are tried in the slot of data. Without data2 that slot is empty in the
        // second set, and its attack counts as 0. The two temporaries live until the call returns.
        showWeapon(id, *alone(chara, data, slot), data2 ? data2->Id() : Hash(), *alone(chara, data2, slot));
    } else {
        showEquip(id, data->LvData(), data2 ? &data2->LvData() : nullptr);
    }
    onHolding_ = [data] { DetailWin::Armament::Body::create(windowParent(), data, nullptr); };

    // Only a recipe that leads to a higher phase counts: from phase 1, one that yields phase 2 is
    // enough, and one that stays at 1 is not.
    const int phase = DetailWin::evoPhaseOf(id);
    const bool canRemodel = std::ranges::any_of(DetailWin::recipesOf(id), [phase](const DetailWin::Recipe& recipe) {
        return DetailWin::evoPhaseOf(recipe.remodelId) > phase;
    });
    // Remodelling takes the place of levelling: it is offered only at the highest level, and only
    // once the tutorial flag is set.
    const bool isRemodelShown = remodelBtn_ && canRemodel && isMost &&
                                UserStatus::Instance()->tutorialData.isFinishedFlag(base::hashName("labo_top_unlock"));
    if (remodelBtn_) remodelBtn_->object()->setActive(isRemodelShown);
    // Default pieces have the number 0 and get no level button.
    lvupBtn_->object()->setActive(data->UniqueId() != 0 && !isRemodelShown);
}

// prm and comp each wear a single weapon, so it is read back from the slot that isLong names. comp
// may have that slot empty, which the helpers below count as 0.
void InfoView::showWeapon(Hash id, const Parameter& prm, Hash compId, const Parameter& comp) {
    const auto weapons = Singleton<Weapon_BaseTableAccessor>::Instance();
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const bool isLong = CatalogTableAccessor::categoryOf(id) == Gear::Category::WeaponL;
    const auto weaponOf = [isLong](const Parameter& p) { return isLong ? p.setting.wepL : p.setting.wepS; };
    const auto attackOf = [&](const Parameter& p) {
        const auto weapon = weaponOf(p);
        return !weapon ? 0 : isLong ? weapon->LvData().LAtk() : weapon->LvData().SAtk();
    };
    const auto indexOf = [&](const Parameter& p) {
        return isLong ? p.WepLAttr().infoL.index : p.WepSAttr().infoS.index;
    };
    const auto attributeOf = [&](const Parameter& p) -> int {
        const auto weapon = weaponOf(p);
        if (!weapon) return 0;
        const UserData::AttrList values = isLong ? weapon->LvData().LAttr() : weapon->LvData().SAttr();
        // The cast turns a negative index into a huge one, -1 into 4294967295, so one comparison
        // guards both ends of the list.
        return uint32_t(indexOf(p)) < values.size() ? values[uint32_t(indexOf(p))] : 0;
    };

    ArmStatus& s = armStatus_;
    s.status->setActive(true);
    s.armBase->setActive(true);
    s.cost->setValue(prm.Cost().total);
    s.lAtkBase->setActive(isLong);
    s.sAtkBase->setActive(!isLong);
    s.atk->setValue(attackOf(prm));
    showArrow(s.atkArrow_, attackOf(prm), attackOf(comp));

    // An empty id, or one without a line in the table, is treated like a weapon whose second
    // attribute is Nothing.
    const auto secondOf = [&](Hash weapon) {
        const auto* line = weapon == Hash() ? nullptr : weapons->get(weapon);
        return line ? line->attribute.snd : Attribute::Nothing;
    };
    const auto second = secondOf(id);
    const bool hasAttribute = second != Attribute::Nothing;
    showAttribute(*s.attrIcon_, *s.atr, indexOf(prm), hasAttribute ? std::optional(attributeOf(prm)) : std::nullopt);
    // The numbers are compared only when both weapons carry the same second attribute; otherwise
    // the arrow would weigh two different kinds against each other.
    if (hasAttribute && compId != Hash() && secondOf(compId) == second)
        showArrow(s.atrArrow_, attributeOf(prm), attributeOf(comp));
    else if (s.atrArrow_)
        s.atrArrow_->object()->setActive(false);

    const int type = weapons->getType(id);
    const Hash owner = prm.setting.chara ? prm.setting.chara->Id() : Hash();
    // 0 means that no type is preferred, or that there is no wearer. The test below leaves it out,
    // so a weapon of type 0 cannot match it by accident.
    const int goodType = owner == Hash() ? 0 : isLong ? charas->getGoodLWeapon(owner) : charas->getGoodSWeapon(owner);
    const bool isGoodWeapon = goodType != 0 && goodType == type;
    const bool isGoodAttribute = owner != Hash() && charas->getGoodAttr(owner) == weapons->getAttribute2nd(id);
    if (s.strongWeapon_) s.strongWeapon_->setActive(isGoodWeapon);
    if (s.strongAttr_) s.strongAttr_->setActive(isGoodAttribute);
    if (s.strongAnd_) s.strongAnd_->setActive(isGoodWeapon && isGoodAttribute);
    s.type_->setText(isLong ? Parameter::TypeName(Parameter::WepLType(type))
                            : Parameter::TypeName(Parameter::WepSType(type)));
}

// comp is null when there is nothing to compare with. The zeros passed then have no effect, as
// isCompared_ is false.
void InfoView::showEquip(Hash id, const UserData::LvData& data, const UserData::LvData* comp) {
    EquStatus& s = equStatus_;
    s.status->setActive(true);
    s.equBase->setActive(true);
    s.cost->setValue(data.Cost());
    const auto show = [&](const Number& number, const Arrow& arrow, int now, int before) {
        number->setValue(now);
        showArrow(arrow, now, before);
    };
    show(s.hp, s.hpArrow_, data.Hp(), comp ? comp->Hp() : 0);
    show(s.def, s.defArrow_, data.Def(), comp ? comp->Def() : 0);
    show(s.spd, s.spdArrow_, data.Spd(), comp ? comp->Spd() : 0);

    const auto table = Singleton<Equipment_BaseTableAccessor>::Instance();
    static constexpr const char* names[] = {"SYSTEM_MSG_SELWIN_PARAM_TYPE_LIGHT",
                                            "SYSTEM_MSG_SELWIN_PARAM_TYPE_BALANCE",
                                            "SYSTEM_MSG_SELWIN_PARAM_TYPE_HEAVY"};
    const int type = table->getType(id);
    // Types count from 1, so type 2 reads names[1], the BALANCE text. The range test keeps type -
    // 1 inside the three names.
    const bool hasType = CatalogTableAccessor::categoryOf(id) == Gear::Category::EquipL && type >= 1 && type <= 3;
    s.typeObj_->setActive(hasType);
    if (hasType) s.type->setText(Configs::getMessageStr(names[type - 1]));
    showSkill(StrId::cnv(table->getActiveSkill(id)), *s.skillName, *s.skillIcon);
}

// --- anything else

void InfoView::reset(Hash catId) {
    reset();
    // An empty id is not looked up; like an id without a line, it ends in the empty state.
    const auto* line = catId == Hash() ? nullptr : CatalogTableAccessor::lineOf(catId);
    if (!line) return;
    showIcon(catId);
    icon_->load(catId);
    // Neither icon is lit, and the level button stays hidden as reset() left it.
    showLvupIcon(-1);
    catStatus_.status->setActive(true);
    catStatus_.desc->setText(Configs::getMessageStr(line->getDesc()));
    onHolding_ = [catId] { DetailWin::Armament::Body::create(windowParent(), catId, {}, nullptr); };
}

}
