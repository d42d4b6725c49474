/*
 * Fills the panels that show an entry's details, with one class each for characters, weapons,
 * equipment and anything else. EDRInst::fit comes first and keeps or replaces the panel according
 * to the record that the entry holds. EDRInst::fill then passes the entry to the reset of that
 * panel's class. Figures come from the calculator that paramOf builds on first use and leaves in
 * the entry. Panels are reused for other entries of the same kind, so a reset has to overwrite or
 * hide what the entry before left behind.
 */
#include "screens/catalog/EDtlRoot.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Image.h"
#include "screens/catalog/CatalogName.h"
#include "screens/catalog/ElemInfo.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Gradeup_ItemTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/marks/Attributes.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"

namespace Common::CatalogHolder {

COMPONENT(EDtlRootChara)
COMPONENT(EDtlRootWep)
COMPONENT(EDtlRootEquip)
COMPONENT(EDtlRootSimple)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Parameter = Helper::CalcCharacterParameter;

// --- what all have

void EDtlRootBase::fields(engine::Fields& f) {
    f("nameLbl_", nameLbl_);
    f("iconRoot_", iconRoot_);
    f("prvLblRoot_", prvLblRoot_);
    f("prvLbl_", prvLbl_);
}

void EDtlRootBase::showName(Hash catId) {
    // An id without a row empties the label, or a reused panel would keep the name of its previous
    // entry.
    const auto* line = CatalogTableAccessor::lineOf(catId);
    nameLbl_->setText(line ? Configs::getMessageStr(line->getName()) : "");
}

// A template may do without this label; one that has prvLblRoot_ needs prvLbl_ as well. For id 0
// the label is hidden and no name is looked up.
void EDtlRootBase::setupPrvLbl(Hash actId) {
    if (!prvLblRoot_) return;
    prvLblRoot_->setActive(actId != Hash());
    if (actId == Hash()) return;
    prvLbl_->setText(Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(actId)));
}

engine::Colour EDtlRootBase::getAttrCol(int index) {
    static constexpr uint8_t attrCol_g[][3] = {{255, 255, 255}, {108, 121, 3}, {119, 39, 238}, {222, 89, 0},
                                               {0, 131, 134},   {72, 161, 0},  {107, 38, 0},   {63, 76, 101}};
    // Indices outside 0 to 7 give white, the same as index 0. Index 3 gives {222, 89, 0}, which is
    // about {0.87, 0.35, 0} once divided by 255.
    if (index < 0 || index >= int(std::size(attrCol_g))) return engine::Colour::white();
    const auto& rgb = attrCol_g[index];
    return {float(rgb[0]) / 255, float(rgb[1]) / 255, float(rgb[2]) / 255, 1};
}

// --- a character

void EDtlRootChara::fields(engine::Fields& f) {
    // Without this call the name, the icon's place and the owner's label would not reach `f`.
    EDtlRootBase::fields(f);
    f("nameLbl2_", nameLbl2_);
    f("costCur_", costCur_);
    f("costMax_", costMax_);
    f("hp_", hp_);
    f("lAtk_", lAtk_);
    f("sAtk_", sAtk_);
    f("def_", def_);
    f("spd_", spd_);
    f("lAtkIcon_", lAtkIcon_);
    f("sAtkIcon_", sAtkIcon_);
    f("lAtkSpNml_", lAtkSpNml_);
    f("lAtkSpAttr_", lAtkSpAttr_);
    f("sAtkSpNml_", sAtkSpNml_);
    f("sAtkSpAttr_", sAtkSpAttr_);
}

void EDtlRootChara::reset(TexClusterForImage::ManagerRoot* texMngr, Hash charId, Parameter& prm) {
    // The name's widget is set up once per panel, since reset runs again for each entry that the
    // panel shows.
    if (!nameLbl2_->IsInitialized()) nameLbl2_->setup(texMngr);
    nameLbl2_->setName(charId);
    costCur_->setValue(prm.Cost().total);
    costMax_->setValue(prm.Cost().capacity);
    hp_->setValue(prm.Hp().Total());
    lAtk_->setValue(prm.LAtk().Total());
    sAtk_->setValue(prm.SAtk().Total());
    def_->setValue(prm.Def().Total());
    spd_->setValue(prm.Spd().Total());
    // The attribute's value picks the sprite and its index the colour. The colour is set in both
    // cases, so none remains from the entry before.
    const auto mark = [](engine::Image& icon, const auto& info, engine::Sprite* plain, engine::Sprite* attributed) {
        icon.setSprite(info.value ? attributed : plain);
        icon.setColour(getAttrCol(info.index));
    };
    mark(*lAtkIcon_, prm.Attr().infoL, lAtkSpNml_.get(), lAtkSpAttr_.get());
    mark(*sAtkIcon_, prm.Attr().infoS, sAtkSpNml_.get(), sAtkSpAttr_.get());
    setupPrvLbl({});
}

// --- a weapon

void EDtlRootWep::fields(engine::Fields& f) {
    EDtlRootBase::fields(f);
    f("cost_", cost_);
    f("lAtkIcon_", lAtkIcon_);
    f("sAtkIcon_", sAtkIcon_);
    f("atkBase_", atkBase_);
    f("attrIcon_", attrIcon_);
    f("atkAttr_", atkAttr_);
}

void EDtlRootWep::reset(Hash wepId, Parameter& prm) {
    showName(wepId);
    // A weapon counts as long if it has a long attack of at least 1 and a short one below 1. So
    // 120 and 0 is long, while 120 and 80, or 0 and 0, is short. Exactly one of the two icons is
    // enabled.
    const bool isLong = prm.LAtk().basis >= 1 && prm.SAtk().basis < 1;
    lAtkIcon_->setEnabled(isLong);
    sAtkIcon_->setEnabled(!isLong);
    cost_->setValue(prm.Cost().total);
    atkBase_->setValue((isLong ? prm.LAtk() : prm.SAtk()).basis);

    const int index = isLong ? prm.Attr().infoL.index : prm.Attr().infoS.index;
    const auto& weapon = isLong ? prm.setting.wepL : prm.setting.wepS;
    // Stays 0 without a weapon or a matching attribute, which setAttrParameter shows as none.
    int value = 0;
    if (weapon) {
        const UserData::AttrList values = isLong ? weapon->LvData().LAttr() : weapon->LvData().SAttr();
        const int at = isLong ? prm.WepLAttr().infoL.index : prm.WepSAttr().infoS.index;
        // The cast turns a negative index into a huge number, -1 into 4294967295, so one
        // comparison rules out both ends.
        if (uint32_t(at) < values.size()) value = values[uint32_t(at)];
    }
    setAttrParameter(index, value);
    setupPrvLbl(Hash(Singleton<Weapon_BaseTableAccessor>::Instance()->getActressId(wepId)));
}

void EDtlRootWep::setAttrParameter(int index, int value) {
    // The value decides, whatever the index is. Value 30 at index 2 gives icon 2, the number 30
    // and the colour {119, 39, 238}; value 0 gives icon -1, no number and grey.
    const bool hasAttribute = value >= 1;
    attrIcon_->setIdx(hasAttribute ? index : -1);
    atkAttr_->setValue(hasAttribute ? std::optional<double>(value) : std::nullopt);
    constexpr engine::Colour dark{0.23f, 0.23f, 0.23f, 1}, none{0.5f, 0.5f, 0.5f, 1};
    atkAttr_->setColour(!hasAttribute ? none : index == 0 ? dark : getAttrCol(index)); // the first one is white
}

// --- a piece of equipment

void EDtlRootEquip::fields(engine::Fields& f) {
    EDtlRootBase::fields(f);
    f("hp_", hp_);
    f("cost_", cost_);
    f("def_", def_);
    f("spd_", spd_);
    f("skillLbl_", skillLbl_);
}

void EDtlRootEquip::reset(Hash id, Parameter& prm) {
    showName(id);
    // These are the piece's basis values, while a character's panel shows totals.
    hp_->setValue(prm.Hp().basis);
    cost_->setValue(prm.Cost().total);
    def_->setValue(prm.Def().basis);
    spd_->setValue(prm.Spd().basis);
    // The table names the skill as text, and the skill table is asked by hash, hence the
    // conversion.
    const Hash skill = StrId::cnv(Singleton<Equipment_BaseTableAccessor>::Instance()->getActiveSkill(id));
    skillLbl_->setText(Configs::getMessageStr(Singleton<SkillactiveTableAccessor>::Instance()->getName(skill)));
    setupPrvLbl(Hash(Singleton<Equipment_BaseTableAccessor>::Instance()->getActressId(id)));
}

// --- anything else

void EDtlRootSimple::fields(engine::Fields& f) {
    EDtlRootBase::fields(f);
    f("descLbl_", descLbl_);
}

// Gives 0 for categories without an owner and for an upgrade item that its table lacks;
// setupPrvLbl then hides the label.
static Hash ownerOf(const CatalogTableAccessor::Line& line) {
    switch (line.category) {
    case Category::UpgItem: {
        const auto* item = Singleton<Gradeup_ItemTableAccessor>::Instance()->get(line.id);
        return item ? item->actressId : Hash();
    }
    case Category::Accessory: return Hash(Singleton<Accessory_BaseTableAccessor>::Instance()->getActressId(line.id));
    case Category::Costume: return Hash(Singleton<Costume_BaseTableAccessor>::Instance()->getActressId(line.id));
    default: return {};
    }
}

void EDtlRootSimple::reset(Hash id) {
    showName(id);
    const auto* line = CatalogTableAccessor::lineOf(id);
    const std::string brief = line ? Configs::getMessageStr(line->getShortDesc()) : "";
    // The long description stands in where the short one is empty. Without a row the text is empty
    // too, so nothing is left from the entry before.
    descLbl_->setText(line && brief.empty() ? Configs::getMessageStr(line->getDesc()) : brief);
    setupPrvLbl(line ? ownerOf(*line) : Hash());
}

// --- the one that fits

void EDRInst::Templates::fields(engine::Fields& f) {
    f("edrCharaTmpl_", chara);
    f("edrWepTmpl_", wep);
    f("edrEquipTmpl_", equip);
    f("edrSimpleTmpl_", simple);
}

// Without a character, the gear goes into the calculator's place for its category: EquipA second,
// other equipment third, a WeaponL fifth, other weapons fourth. An existing calculator is never
// replaced here, so whoever gives an entry another record must also clear `param`.
Parameter& paramOf(ElemInfo& info) {
    if (!info.param) {
        if (info.charaData) {
            info.param = std::make_shared<Parameter>(info.charaData);
        } else {
            const bool isLong = info.category == Category::WeaponL, isArm = info.category == Category::EquipA;
            info.param =
                std::make_shared<Parameter>(nullptr, isArm ? info.equipData : nullptr, isArm ? nullptr : info.equipData,
                                            isLong ? nullptr : info.wepData, isLong ? info.wepData : nullptr);
        }
    }
    return *info.param;
}

// Returns false both when the old panel still fits and when there is nothing to show, so Root()
// has to tell these apart. An empty `data` fails the cast, which makes the first call create a
// panel.
bool EDRInst::fit(const ElemInfo& info, const Templates& templates, engine::RectTransform* parent) {
    const auto is = [&]<class T>(const engine::Ref<T>& source) {
        if (dynamic_cast<T*>(data.get())) return false;
        clear();
        data = engine::instantiate(source.get(), parent);
        return true;
    };
    // Records are tested before the id, because an entry with a record has an id as well and would
    // otherwise get the simple panel.
    if (info.charaData) return is(templates.chara);
    if (info.wepData) return is(templates.wep);
    if (info.equipData) return is(templates.equip);
    if (info.id != Hash()) return is(templates.simple);
    clear();
    return false;
}

// Expects that fit has just run for the same entry; a weapon's panel would otherwise be filled
// from an entry without a weapon. The four classes exclude one another, so at most one cast
// succeeds, and without a panel nothing happens.
void EDRInst::fill(ElemInfo& info, TexClusterForImage::ManagerRoot* texMngr) {
    if (auto* chara = dynamic_cast<EDtlRootChara*>(data.get())) chara->reset(texMngr, info.id, paramOf(info));
    if (auto* weapon = dynamic_cast<EDtlRootWep*>(data.get())) weapon->reset(info.id, paramOf(info));
    if (auto* equip = dynamic_cast<EDtlRootEquip*>(data.get())) equip->reset(info.id, paramOf(info));
    if (auto* simple = dynamic_cast<EDtlRootSimple*>(data.get())) simple->reset(info.id);
}

void EDRInst::clear() {
    // Destroys the whole object and not just the component. The reference is emptied afterwards,
    // so that Root() gives null and the next fit makes a new panel.
    if (data) engine::destroy(data->object());
    data = nullptr;
}

}
