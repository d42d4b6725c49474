/*
 * Fills the panels that show the figures of a weapon or a piece of equipment. Each panel is
 * prepared by setup and then given its content by reset, which reads the level data of the piece
 * in info and the base table for its type. WeaponSpec shows one of two attack figures and picks
 * the attribute to match, while EquipSpec shows the defensive figures and, for one category, a
 * weight class.
 */
#include "screens/catalog/detail/ArmaSpec.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/EvoParts.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "ui/marks/Attributes.h"
#include "ui/text/UITextEx.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"

namespace Common::DetailWin {

COMPONENT(WeaponSpec)
COMPONENT(EquipSpec)

using base::Hash;
using Parameter = Helper::CalcCharacterParameter;

// --- a weapon

void WeaponSpec::fields(engine::Fields& f) {
    f("evoType_", evoType_);
    f("icon_", icon_);
    f("cost_", cost_);
    f("lAtkObj_", lAtkObj_);
    f("lAtk_", lAtk_);
    f("sAtkObj_", sAtkObj_);
    f("sAtk_", sAtk_);
    f("atr_", atr_);
    f("attrIcon_", attrIcon_);
    f("attrTextColor_", attrTextColor_);
    f("type_", type_);
}

void WeaponSpec::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    // The guard lets setup run again on the same panel without preparing the icon twice.
    if (!icon_->IsInitialized()) icon_->setup(texMngr);
}

void WeaponSpec::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    // The data has to be a UserData::Wep, because the result of the cast is used without a test.
    const auto weapon = std::dynamic_pointer_cast<UserData::Wep>(info->data);
    const Hash id = weapon->Id();
    const bool isLong = CatalogTableAccessor::categoryOf(id) == Gear::Category::WeaponL;
    // The weapon goes into the last slot if it is long and the one before it if not. The attribute
    // has to be read from the same side below.
    Parameter prm(nullptr, nullptr, nullptr, isLong ? nullptr : weapon, isLong ? weapon : nullptr);
    const UserData::LvData& data = weapon->LvData();

    cost_->setText(std::to_string(data.Cost()));
    // Both are set each time, since a panel that is reset may have shown the other kind before.
    lAtkObj_->setActive(isLong);
    sAtkObj_->setActive(!isLong);
    (isLong ? lAtk_ : sAtk_)->setText(std::to_string(isLong ? data.LAtk() : data.SAtk()));
    const int type = Singleton<Weapon_BaseTableAccessor>::Instance()->getType(id);
    type_->setText(isLong ? Parameter::TypeName(Parameter::WepLType(type))
                          : Parameter::TypeName(Parameter::WepSType(type)));

    // The index comes from the calculated parameters, the value from the level data.
    const int index = isLong ? prm.WepLAttr().infoL.index : prm.WepSAttr().infoS.index;
    const UserData::AttrList values = isLong ? data.LAttr() : data.SAttr();
    // The cast covers negative indexes as well: -1 becomes 4294967295, lies beyond the list and
    // gives 0, just like an index that is too large.
    const int value = uint32_t(index) < values.size() ? values[uint32_t(index)] : 0;
    const bool hasAttribute = value >= 1;
    atr_->setText(hasAttribute ? std::to_string(value) : Configs::getMessageStr("DETAILWIN_MSG_PARAM_ATRZERO"));
    // Without an attribute, colour and icon both get -1 and the text is a message instead of a
    // number. An index of 2 with the value 0 therefore shows the same as no index at all.
    atr_->setColour(attrTextColor_->getColor(hasAttribute ? index : -1));
    attrIcon_->setIdx(hasAttribute ? index : -1);
    icon_->load(*weapon);
    evoType_->setText(evoTypeOf(id));
}

// --- a piece of equipment

void EquipSpec::fields(engine::Fields& f) {
    f("evoType_", evoType_);
    f("icon_", icon_);
    f("hp_", hp_);
    f("cost_", cost_);
    f("def_", def_);
    f("spd_", spd_);
    f("typeObj_", typeObj_);
    f("type_", type_);
}

void EquipSpec::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    if (!icon_->IsInitialized()) icon_->setup(texMngr);
}

// The figures further down come from the level data whatever the category, while the type and
// evoType_ are set only for equipment.
void EquipSpec::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    const Hash id = info->data->Id();
    const auto category = CatalogTableAccessor::categoryOf(id);
    if (Gear::isEquip(category)) {
        evoType_->setText(evoTypeOf(id));
        // The weight class is shown for EquipL alone, though its text is set for other equipment
        // too.
        typeObj_->setActive(category == Gear::Category::EquipL);
        // Weight classes count from 1.
        static constexpr const char* names[] = {"P_ARMATOP_MSG_ARMALIST_TYPE_LIGHT",
                                                "P_ARMATOP_MSG_ARMALIST_TYPE_BALANCE",
                                                "P_ARMATOP_MSG_ARMALIST_TYPE_HEAVY"};
        const int type = Singleton<Equipment_BaseTableAccessor>::Instance()->getType(id);
        // Type 1 takes names[0] and type 3 takes names[2]; 0 or 4 would fall outside the array and
        // gives an empty text.
        type_->setText(type >= 1 && type <= 3 ? Configs::getMessageStr(names[type - 1]) : "");
    } else {
        Diagnostics::Error::warn(Gear::isWeapon(category) ? "あうと" : "指定の種類が違うっぽい");
    }
    const UserData::LvData& data = info->data->LvData();
    hp_->setText(std::to_string(data.Hp()));
    cost_->setText(std::to_string(data.Cost()));
    def_->setText(std::to_string(data.Def()));
    spd_->setText(std::to_string(data.Spd()));
    icon_->load(info->data.get());
}

}
