/*
 * Works out a character's fighting values from her level data, her gear, the memory cards in it
 * and the passive skills of both. A stat getter goes through param(), which on first use calls
 * calcPrm(): that adds up the basis, then asks calcSkillUp() what the skills of each source add to
 * it. Skills pass a timing and a condition check there, and valueOf() turns their details into
 * numbers. Elements take a path of their own through AttrParam, which picks a weapon's strongest
 * element and raises just that one. The results stay in mutable members, so even const getters
 * write to the object.
 */
#include "user/CalcCharacterParameter.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/skills/Attack_AttributeTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "tables/skills/SkilltriggerTableAccessor.h"
#include "user/Unit.h"
#include <cmath>
#include <map>

namespace Common::Helper {

using Calc = CalcCharacterParameter;
using UserData::BaseWithLvData;

static constexpr int InBattle = 1;     // SkillPassive's `checkTiming`
static constexpr int FirstElement = 4; // where Common::Attribute::Second begins

// A detail type holds the category in its hundreds and the kind of value in its last two digits:
// 1402 is category 14, Hp, and kind 2, Direct.
static int categoryOf(int type) { return type / 100; }

static int levelCostOf(const BaseWithLvData* data) { return data ? data->LvData().Cost() : 0; }

static bool actsInBattle(base::Hash skill) {
    return Singleton<SkillpassiveTableAccessor>::Instance()->getCheckTiming(skill) == InBattle;
}

// The skills of the memory cards in a piece.
static void eachMemocaSkill(const BaseWithLvData& data, auto&& each) {
    // Data that is not an Arma, such as the character herself, gives null here, and the loop then
    // ends before its first slot.
    const auto* piece = dynamic_cast<const UserData::Arma*>(&data);
    for (int slot = 0; piece && slot < piece->MemocaSlotNum(); ++slot) {
        const base::Hash card = piece->getMemoca(slot);
        // An empty slot has a zero hash, and a card without a passive skill is passed over two
        // lines further down.
        if (!card.value) continue;
        const base::Hash skill = StrId::cnv(Singleton<MemocaTableAccessor>::Instance()->getPassiveSkillId(card));
        if (skill.value) each(skill);
    }
}

// What the first detail that fits adds to `basis`.
static float valueOf(base::Hash skill, float basis, auto&& fits) {
    const auto details = Singleton<SkilldetailTableAccessor>::Instance();
    for (base::Hash detail : Singleton<SkillpassiveTableAccessor>::Instance()->getDetailList(skill)) {
        const int type = details->getType(detail);
        if (!fits(detail, type)) continue;
        const float value = details->getValue(detail);
        // A detail that fits but is neither Direct nor Ratio does not end the search. With a basis
        // of 500, a value of 10 adds 10 as Direct and 10 * 500 / 100 = 50 as Ratio.
        if (type % 100 == int(Calc::SkillValueType::Direct)) return value;
        if (type % 100 == int(Calc::SkillValueType::Ratio)) return value * basis / 100;
    }
    return 0;
}

Calc::CalcCharacterParameter(CharaPtr chara, EquipPtr equA, EquipPtr equL, WepPtr wepS, WepPtr wepL)
    : setting{std::move(chara), std::move(equA), std::move(equL), std::move(wepS), std::move(wepL)} {}
Calc::CalcCharacterParameter(const UserData::Unit& unit) : CalcCharacterParameter(unit.Character()) {}
// Takes the gear from the character, so data must not be null, although the constructor with five
// parts accepts a null character.
Calc::CalcCharacterParameter(const CharaPtr& data)
    : setting{data, data->ArmEquip(), data->LegEquip(), data->WepShort(), data->WepLong()} {}

// --- values that levels and skills raise

int Calc::Level() const { return setting.chara->LvData().Lv(); }

// `kept` must be the member that belongs to `category`, as nothing checks the pair. The reference
// points into this object and lives no longer than it does.
const Calc::Param& Calc::param(std::optional<Param>& kept, SkillCat category) const {
    if (!kept) kept = calcPrm(category);
    return *kept;
}

Calc::Param Calc::calcPrm(SkillCat category) const {
    const bool isAttack = category == SkillCat::LAtk || category == SkillCat::SAtk; // equipment never adds to it
    Param sum;
    for (const BaseWithLvData* data : {static_cast<const BaseWithLvData*>(setting.chara.get()),
                                       static_cast<const BaseWithLvData*>(setting.wepL.get()),
                                       static_cast<const BaseWithLvData*>(setting.wepS.get())})
        sum.basis += getPrmCore(data, category);
    // getPrmCore() takes null, so an empty slot adds 0.
    if (!isAttack) sum.basis += getPrmCore(setting.equA.get(), category) + getPrmCore(setting.equL.get(), category);
    // This needs a loop of its own after the basis is complete, because Ratio skills work on the
    // whole of it: with 300 from the character and 200 from a weapon, 10 percent is 50, not 30.
    // Skills on equipment count for attack too, though its plain values don't.
    for (const BaseWithLvData* data : {static_cast<const BaseWithLvData*>(setting.chara.get()),
                                       static_cast<const BaseWithLvData*>(setting.equA.get()),
                                       static_cast<const BaseWithLvData*>(setting.equL.get()),
                                       static_cast<const BaseWithLvData*>(setting.wepL.get()),
                                       static_cast<const BaseWithLvData*>(setting.wepS.get())})
        sum.skillUp += calcSkillUp(sum.basis, data, category, setting);
    return sum;
}

int16_t Calc::getPrmCore(const BaseWithLvData* data, SkillCat category) {
    if (!data) return 0;
    switch (category) {
    case SkillCat::Hp: return data->LvData().Hp();
    case SkillCat::LAtk: return data->LvData().LAtk();
    case SkillCat::SAtk: return data->LvData().SAtk();
    case SkillCat::Def: return data->LvData().Def();
    case SkillCat::Spd: return data->LvData().Spd();
    // Attr1st and Attr2nd are categories of skill details without a plain value behind them.
    default: return 0;
    }
}

// The place of the attribute that the detail's value string names. Places 0 to 3 are compared with
// Attr1stType, those from FirstElement on with a weapon's elements.
static int attributeOf(base::Hash detail) {
    return Singleton<Attack_AttributeTableAccessor>::Instance()->getArrayIndex(
        Singleton<SkilldetailTableAccessor>::Instance()->getValueStr(detail));
}

// "Attacks with bullets are stronger" counts for a weapon that shoots bullets.
static bool fitsWeapon(base::Hash detail, Calc::SkillCat category, const Calc::Setting& setting) {
    const int attribute = attributeOf(detail);
    const bool isFar = attribute == int(Calc::Attr1stType::Bullet) || attribute == int(Calc::Attr1stType::Energy);
    const bool isNear = attribute == int(Calc::Attr1stType::Strike) || attribute == int(Calc::Attr1stType::Slash);
    // Bullet and Energy can raise the long attack, Strike and Slash the short one. Other pairs,
    // and categories such as Hp, leave this null and so don't fit.
    const UserData::Wep* weapon = category == Calc::SkillCat::LAtk && isFar    ? setting.wepL.get()
                                  : category == Calc::SkillCat::SAtk && isNear ? setting.wepS.get()
                                                                               : nullptr;
    // The weapon in the slot must have the very same attribute: an Energy skill does nothing for a
    // long weapon that shoots bullets.
    return weapon && Singleton<Weapon_BaseTableAccessor>::Instance()->getAttribute1st(weapon->Id()) == attribute;
}

int Calc::calcSkillUp(int basis, const BaseWithLvData* data, SkillCat category, const Setting& setting) {
    if (!data) return 0;
    float sum = 0;
    auto add = [&](base::Hash skill) {
        // The condition is checked against the whole setting, so a skill on one piece can depend
        // on the weapon in another slot.
        if (!actsInBattle(skill) || !isConditionParam(skill, setting)) return;
        sum += valueOf(skill, float(basis), [&](base::Hash detail, int type) {
            // Attr1st details don't name the stat they raise, so the weapon decides. Others must
            // carry the category that was asked for.
            return categoryOf(type) == int(SkillCat::Attr1st) ? fitsWeapon(detail, category, setting)
                                                              : categoryOf(type) == int(category);
        });
    };
    for (base::Hash skill : data->LvData().PsvSkills()) add(skill);
    eachMemocaSkill(*data, add);
    // Rounds down once per source, not per skill. Two skills of 2.5 on one piece give 5, but on
    // two pieces they give 2 + 2 = 4.
    return base::toInteger<int>(std::floor(sum));
}

bool Calc::isConditionParam(base::Hash passiveSkillId, const Setting& setting) {
    const auto triggers = Singleton<SkillpassiveTableAccessor>::Instance()->getActivateTriggerList(passiveSkillId);
    if (triggers.Count() == 0) return true;
    const auto table = Singleton<SkilltriggerTableAccessor>::Instance();
    // The first trigger alone decides. A skill without triggers has passed above, and one with a
    // type not handled below doesn't count.
    const base::Hash trigger = triggers[0];
    switch (ConditionType(table->getType(trigger))) {
    case ConditionType::IsActress:
        return setting.chara && setting.chara->ActressId() == StrId::cnv(table->getValueStr(trigger));
    case ConditionType::IsGear: {
        const int gear = base::toInteger<int>(table->getValue(trigger));
        // The hundreds of the gear code choose the slot and the rest is the weapon type: 203 asks
        // for a long weapon of type 3, Twin.
        const bool isNear = gear >= int(ConditionGear::Sword) && gear <= int(ConditionGear::HandGun);
        const bool isFar = gear >= int(ConditionGear::Riful) && gear <= int(ConditionGear::Sniper);
        const UserData::Wep* weapon = isNear ? setting.wepS.get() : isFar ? setting.wepL.get() : nullptr;
        return weapon && Singleton<Weapon_BaseTableAccessor>::Instance()->getType(weapon->Id()) == gear % 100;
    }
    default: return false;
    }
}

// --- elements

Calc::AttrParam::AttrParam(const UserData::LvData* weapon, const Setting* setting) {
    // Without a weapon both infos keep index 0 and value 0, and attrArray_ stays empty.
    if (!weapon) return;
    // The order has to follow AttrType, whose values index this array.
    attrArray_ = {weapon->LAttr(), weapon->SAttr()};
    auto strongest = [&](const AttrList& values) {
        // Chosen by the weapon's bare values. Skills can raise the winner but can't make another
        // element win.
        const int index = calcIdx(values);
        return Info{index, calcVal(values, index, setting)};
    };
    infoL = strongest((*attrArray_)[int(AttrType::Long)]);
    infoS = strongest((*attrArray_)[int(AttrType::Short)]);
}

int Calc::AttrParam::calcIdx(const AttrList& values) {
    return int(std::ranges::max_element(values.all()) - values.all().begin()); // the first of equal ones; 0 for none
}

int Calc::AttrParam::calcVal(const AttrList& values, int index, const Setting* setting) {
    // calcIdx() gives 0 for an empty list too, and there is no entry 0 to read then.
    if (values.size() == 0) return 0;
    const int basis = values[uint32_t(index)];
    if (!setting) return basis;
    const auto attributes = Singleton<Attack_AttributeTableAccessor>::Instance();
    const auto details = Singleton<SkilldetailTableAccessor>::Instance();
    float sum = 0, part = 0;           // each list is summed up on its own
    auto add = [&](base::Hash skill) { // whatever its conditions say
        if (!actsInBattle(skill)) return;
        part += valueOf(skill, float(basis), [&](base::Hash detail, int type) {
            // The key check comes first, so that a string that names no attribute is not looked
            // up. With values {10, 30, 20} the index is 1, and details for attribute 1 + 4 = 5
            // count.
            return categoryOf(type) == int(SkillCat::Attr2nd) &&
                   attributes->containsKey(details->getValueStr(detail)) && attributeOf(detail) == index + FirstElement;
        });
    };
    for (const BaseWithLvData* data : {static_cast<const BaseWithLvData*>(setting->chara.get()),
                                       static_cast<const BaseWithLvData*>(setting->equA.get()),
                                       static_cast<const BaseWithLvData*>(setting->equL.get()),
                                       static_cast<const BaseWithLvData*>(setting->wepL.get()),
                                       static_cast<const BaseWithLvData*>(setting->wepS.get())}) {
        if (!data) continue;
        for (base::Hash skill : data->LvData().PsvSkills()) add(skill);
        // Adds this list's part to the sum and sets it back to 0 for the memory cards that follow.
        sum += std::exchange(part, 0.f);
        eachMemocaSkill(*data, add);
        sum += std::exchange(part, 0.f);
    }
    // Converted once for the total, unlike calcSkillUp(), so fractions from different pieces can
    // add up to a whole point.
    return base::toInteger<int>(sum) + basis;
}

// The whole setting goes along, as skills on other pieces raise this weapon's element too.
// AttrParam uses both pointers during construction and keeps neither.
static Calc::AttrParam attributesOf(const Calc::WepPtr& weapon, const Calc::Setting& setting) {
    return {weapon ? &weapon->LvData() : nullptr, &setting};
}

const Calc::AttrParam& Calc::WepLAttr() const {
    if (!wepLAttr_) wepLAttr_ = attributesOf(setting.wepL, setting);
    return *wepLAttr_;
}

const Calc::AttrParam& Calc::WepSAttr() const {
    if (!wepSAttr_) wepSAttr_ = attributesOf(setting.wepS, setting);
    return *wepSAttr_;
}

const Calc::AttrParam& Calc::Attr() const {
    using Info = AttrParam::Info;
    // The second one wins a tie: at 50 against 50 the result is the short weapon's element.
    // Starting from an empty Info leaves out negative values.
    auto stronger = [](const Info& a, const Info& b) { return Info().comp(std::optional(a)).comp(std::optional(b)); };
    // Long values compete with long ones and short with short. The result has no attrArray_, since
    // it belongs to no single weapon.
    if (!attr_)
        attr_ = AttrParam(stronger(WepLAttr().infoL, WepSAttr().infoL), stronger(WepLAttr().infoS, WepSAttr().infoS));
    return *attr_;
}

// --- the rest

Calc::Param Calc::WepLSP() const { return {setting.wepL ? setting.wepL->SkillPoint() : 0, 0}; }
// Skills don't change these points, so Total() equals the basis.
Calc::Param Calc::WepSSP() const { return {setting.wepS ? setting.wepS->SkillPoint() : 0, 0}; }

// The character's own Cost() is her capacity, which Chara fills from her cost limit and grade-up
// bonus. The cost of the four pieces is the total.
const Calc::CostParam& Calc::Cost() const {
    if (!cost_)
        cost_ = CostParam{levelCostOf(setting.equA.get()) + levelCostOf(setting.equL.get()) +
                              levelCostOf(setting.wepS.get()) + levelCostOf(setting.wepL.get()),
                          levelCostOf(setting.chara.get())};
    return *cost_;
}

std::string Calc::TypeName(WepSType type) {
    // The words are the tails of message ids, not text to show: Sword looks up
    // P_ARMATOP_MSG_ARMALIST_WEAPON_SWORD.
    static const std::map<WepSType, const char*> names{{WepSType::Dagger, "DAGGER"},
                                                       {WepSType::Hammer, "HAMMER"},
                                                       {WepSType::Spear, "SPEAR"},
                                                       {WepSType::Sword, "SWORD"},
                                                       {WepSType::HandGun, "HANDGUN"}};
    return Configs::getMessageStr(std::string("P_ARMATOP_MSG_ARMALIST_WEAPON_") + names.at(type));
}

std::string Calc::TypeName(WepLType type) {
    // A new weapon type needs an entry here, or at() throws.
    static const std::map<WepLType, const char*> names{{WepLType::Bazooka, "BAZOOKA"},
                                                       {WepLType::Riful, "RIFUL"},
                                                       {WepLType::Sniper, "SNIPER"},
                                                       {WepLType::Twin, "TWIN"}};
    return Configs::getMessageStr(std::string("P_ARMATOP_MSG_ARMALIST_WEAPON_") + names.at(type));
}

}
