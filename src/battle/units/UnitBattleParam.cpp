#include "battle/units/UnitBattleParam.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletParams.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/BulletAttackParams.h"
#include "battle/units/UnitBase.h"
#include "core/Attribute.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "tables/skills/Attack_AttributeTableAccessor.h"

// Two devices work out the same damage, which is rounded up at the end: each sum here has its order.

using Common::Attribute;
using Attack = BulletAttackParams;
using Resist = UnitBattleParam::Resist;
using WeaponTypeResist = UnitBattleParam::WeaponTypeResist;

UnitBattleParam::UnitBattleParam() : buffParams(std::make_shared<UnitCtrl::Skill::SkillBuffParams>()) {
    for (uint8_t attribute = 0; attribute <= Attribute::Theory; attribute++) attrResistList[attribute] = 0;
}
UnitBattleParam::~UnitBattleParam() = default;

Resist WeaponTypeResist::createWeaponTypeResist(bool isShort, uint8_t wepType, float resist) {
    if (wepType == 0 || resist == 0) return {};
    return WeaponTypeResist{isShort ? Category::Short : Category::Long, wepType, resist};
}

void UnitBattleParam::setup(const ::BattleParamEn& params, int level) {
    const float levels = float(std::max(level, 1) - 1);
    maxHitPoint = params.maxHitPoint + levels * params.risingHitPoint;
    maxChargeHitPoint = params.maxChargeHitPoint + levels * params.risingChargeHitPoint;
    attackParamsEn.atk = params.baseAttack + levels * params.risingAttack;
    attackParamsEn.attrAtk = params.attrAttack + levels * params.risingAttrAttack;
    baseDefence = params.baseDefence + levels * params.risingDefence;
    attrResistList = params.attrResistList;
    ShortWepResist = WeaponTypeResist::createWeaponTypeResist(true, params.shortWepResistType, params.shortWepResist);
    LongWepResist = WeaponTypeResist::createWeaponTypeResist(false, params.longWepResistType, params.longWepResist);
}

void UnitBattleParam::calcFixedParams() {
    if (!std::exchange(dirty, false)) return;
    fixedDefence = baseDefence + baseDefence * buffParams->defencePct + buffParams->defenceAdd;
    fixedMoveSpeed = baseMoveSpeed + baseMoveSpeed * buffParams->moveSpeedPct + buffParams->moveSpeedAdd;
}

// --- a hit on this unit

static float baseDamage(const Attack& attack, float fixedDefence) {
    const float defence = 0.4f * fixedDefence;
    return attack.atk >= defence ? attack.atk - defence + 1 : 1;
}

// Adds to `damage` what comes last: a share of `whole`, on both sides.
static float finish(float damage, float whole, const Attack& attack, const UnitCtrl::Skill::SkillBuffParams& buffs) {
    return damage + (whole * attack.finallyDamagePct + attack.finallyDamageAdd) +
           (whole * buffs.finallyReceiveDamagePct + buffs.finallyReceiveDamageAdd);
}

float UnitBattleParam::calcDamage(float preDamage, float resistRatio, float randomRatio, float damageRatio) {
    const float damage = (1 - resistRatio) * preDamage * damageRatio;
    return damage + damage * randomRatio;
}

float UnitBattleParam::calcSkillFinallyAttributeDamage(float damage, uint8_t attribute, std::span<const float> given,
                                                       std::span<const float> received) {
    if (damage <= 0) return 0;
    float part = 0;
    if (attribute < given.size()) part += damage * given[attribute];
    if (attribute < received.size()) part += damage * received[attribute];
    return std::max(-damage, part);
}

float UnitBattleParam::calcDamage(const Attack& attack, float bulletRatio, const AdditionalInfo& info) const {
    const float random = getRandomRatio();
    auto part = [&](float damage, uint8_t attribute) {
        const float resist = attrResistList.get(attribute) + buffParams->getAttackAttributeResist(attribute);
        return calcDamage(damage, resist, random, 1);
    };
    float total = part(attack.ratio * bulletRatio * baseDamage(attack, fixedDefence), attack.attr1st);
    for (const auto& [attribute, value] : attack.attr2nd) {
        const float damage = part(value * attack.ratio * bulletRatio, attribute);
        total += damage;
        total += calcSkillFinallyAttributeDamage(damage, attribute, attack.finallyAttributeDamagePct,
                                                 buffParams->finallyAttributeReceiveDamagePct);
    }
    const Resist& wepResist = Attribute::isShortAttribute(attack.attr1st) ? ShortWepResist : LongWepResist;
    total += calcWeaponTypeResistDamage(total, attack.weaponType, wepResist);
    total *= info.linkDamageRatio;
    return std::max(0.f, finish(total, total, attack, *buffParams));
}

float UnitBattleParam::calcExpectedDamage(const Attack& attack, const AdditionalInfo& info) const {
    float total = baseDamage(attack, fixedDefence) * attack.ratio;
    for (const auto& [attribute, value] : attack.attr2nd) total += value * attack.ratio;
    total *= info.linkDamageRatio;
    return finish(total, total, attack, *buffParams);
}

void UnitBattleParam::DamageDetail::Add(int key, float value) {
    auto found = std::ranges::find(details, key, &std::pair<int, float>::first);
    found == details.end() ? void(details.emplace_back(key, value)) : void(found->second += value);
}
float UnitBattleParam::DamageDetail::Damage() const {
    float sum = 0;
    for (const auto& [key, value] : details) sum += value;
    return sum;
}

UnitBattleParam::DamageDetail UnitBattleParam::calcDamageDetail(const Attack& attack) const {
    constexpr int last = 9999;
    const float random = getRandomRatio();
    auto resist = [&](uint8_t attribute) {
        return attrResistList.get(attribute) + buffParams->getAttackAttributeResist(attribute);
    };
    DamageDetail result;
    const float first = calcDamage(baseDamage(attack, fixedDefence), resist(attack.attr1st), random, attack.ratio);
    result.Add(attack.attr1st, finish(first, first, attack, *buffParams));
    for (const auto& [attribute, value] : attack.attr2nd) {
        const float damage = calcDamage(value, resist(attribute), random, attack.ratio);
        result.Add(attribute,
                   damage + calcSkillFinallyAttributeDamage(damage, attribute, attack.finallyAttributeDamagePct,
                                                            buffParams->finallyAttributeReceiveDamagePct));
    }
    const Resist& wepResist = Attribute::isShortAttribute(attack.attr1st) ? ShortWepResist : LongWepResist;
    if (wepResist)
        result.Add(wepResist->WepType + 100 * int(wepResist->WepCategory),
                   calcWeaponTypeResistDamage(result.Damage(), attack.weaponType, wepResist));
    result.Add(last, finish(0, result.Damage(), attack, *buffParams));
    return result;
}

float UnitBattleParam::getRegistTotalValue(const Attack& attack) const {
    float total = attrResistList.get(attack.attr1st) + buffParams->getAttackAttributeResist(attack.attr1st);
    for (const auto& [attribute, value] : attack.attr2nd)
        if (value > 0) total += attrResistList.get(attribute);
    return total;
}

float UnitBattleParam::calcWeaponTypeResistDamage(float damage, uint8_t weaponType, const Resist& resist) const {
    return getWeaponTypeResistValue(damage, weaponType, resist);
}
float UnitBattleParam::getWeaponTypeResistValue(float attack, uint8_t weaponType, const Resist& resist) {
    const bool isResisted = attack != 0 && weaponType != 0 && resist && resist->WepType == weaponType;
    return isResisted ? -(attack * resist->Resist) : 0;
}

// --- how well an attack works

static float resisted(float value, const AttributeValues* resistList, uint8_t attribute) {
    return resistList ? UnitBattleParam::calcAvailabilityResistAttack(value, resistList->get(attribute)) : value;
}

static UnitBattleParam::Availability availabilityOf(float base, float attack, uint8_t weaponType,
                                                    const Resist& resist) {
    const float result = attack + UnitBattleParam::getWeaponTypeResistValue(attack, weaponType, resist);
    return {base == 0 ? 0 : (result - base) / base, base, result};
}

float UnitBattleParam::calcAttackAvailability(const Attack* attack, const AttributeValues* resistList,
                                              const Resist& shortResist, const Resist& longResist) {
    if (!attack) return 0;
    const float first = resisted(attack->atk, resistList, attack->attr1st);
    const Resist& resist = Attribute::isShortAttribute(attack->attr1st) ? shortResist : longResist;
    return availabilityOf(attack->atk + getSecondAttackValue(*attack, nullptr),
                          first + getSecondAttackValue(*attack, resistList), attack->weaponType, resist)
        .ratio;
}

float UnitBattleParam::getSecondAttackValue(const Attack& attack, const AttributeValues* resistList) {
    float sum = 0;
    for (int k = 0; k < getAttackAttributeNum() && !attack.attr2nd.empty(); k++) {
        const float value = attack.attr2nd.get(uint8_t(k));
        sum += value > 0 ? resisted(value, resistList, uint8_t(k)) : value;
    }
    return std::max(0.f, sum);
}

UnitBattleParam::Availability UnitBattleParam::calcAttackAvailability(const UnitBase* unit, WeaponPart part,
                                                                      bool isSpecial, const AttributeValues& resistList,
                                                                      const Resist& wepResist) const {
    if (!unit) return {};
    uint8_t attr1st = Attribute::Nothing;
    const float first = getFirstAttackValue(*unit, part, isSpecial, attr1st);
    const ::WeaponAttackParams* weapon = getWeaponParams(part);
    return availabilityOf(first + getSecondAttackValue(*unit, part, isSpecial, attr1st, nullptr),
                          resisted(first, &resistList, attr1st) +
                              getSecondAttackValue(*unit, part, isSpecial, attr1st, &resistList),
                          weapon ? weapon->weaponType : 0, wepResist);
}

static uint8_t firstAttributeOf(const UnitBase& unit, WeaponPart part, bool isSpecial) {
    using Button = BattleUI::SkillType;
    auto ofSkill = [&](Button button) -> uint8_t {
        auto* skill = unit.SkillCtrl() ? unit.SkillCtrl()->getActiveSkill(button) : nullptr;
        return skill ? skill->Attribute1st() : uint8_t(Attribute::Nothing);
    };
    if (isSpecial) return ofSkill(Button::Special);
    switch (part) {
    case WeaponPart::Long: return uint8_t(BulletParams::convAttribute1st(unit.LongWepAttribute()));
    case WeaponPart::Short: return uint8_t(BulletParams::convAttribute1st(unit.ShortWepAttribute()));
    case WeaponPart::Arm: return ofSkill(Button::First);
    case WeaponPart::Leg: return ofSkill(Button::Second);
    }
    return Attribute::Nothing;
}

float UnitBattleParam::getFirstAttackValue(const UnitBase& unit, WeaponPart part, bool isSpecial,
                                           uint8_t& attr1st) const {
    attr1st = firstAttributeOf(unit, part, isSpecial);
    const bool isShort = Attribute::isShortAttribute(attr1st);
    if (isSpecial) return std::max(0.f, (isShort ? attackParams.shortAtk : attackParams.longAtk) * spDamageRatio);
    const ::WeaponAttackParams* weapon = getWeaponParams(part);
    if (!weapon) return 0;
    const auto& buffs = *unit.getBattleParam()->buffParams;
    const float base = isShort ? attackParams.shortAtk + weapon->shortAtk : attackParams.longAtk + weapon->longAtk;
    const float pct = isShort ? buffs.shortAttackPct : buffs.longAttackPct;
    const float add = isShort ? buffs.shortAttackAdd : buffs.longAttackAdd;
    return std::max(0.f, base + (base * pct + add) +
                             (base * buffs.getAttackAttributeAggressivityPct(attr1st) +
                              buffs.getAttackAttributeAggressivityAdd(attr1st)));
}

float UnitBattleParam::getSecondAttackValue(const UnitBase& unit, WeaponPart part, bool isSpecial, uint8_t attr1st,
                                            const AttributeValues* resistList) const {
    const bool isShort = Attribute::isShortAttribute(attr1st);
    const ::WeaponAttackParams* weapon = getWeaponParams(part);
    if (!isSpecial && !weapon) return 0;
    const AttributeValues& values = isSpecial ? (isShort ? attackParams.shortAttr : attackParams.longAttr)
                                              : (isShort ? weapon->shortAttr : weapon->longAttr);
    const auto& buffs = *unit.getBattleParam()->buffParams;
    float sum = 0;
    for (int k = 0; k < getAttackAttributeNum(); k++) {
        float value = values.get(uint8_t(k));
        value = value + value * buffs.getAttackAttributeAggressivityPct(k) + buffs.getAttackAttributeAggressivityAdd(k);
        sum += value > 0 ? resisted(value, resistList, uint8_t(k)) : value;
    }
    return std::max(0.f, sum);
}

// --- tables and constants

float UnitBattleParam::getRandomRatio() {
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (!defines) return 0;
    const float range = defines->getValue("randomDamageRatio");
    return engine::Random::range(-range, range);
}

AttributeValues UnitBattleParam::convertAttributeList(std::span<const int16_t> values) {
    AttributeValues result;
    for (size_t i = 0; i < values.size(); i++)
        if (values[i] > 0) result[uint8_t(i + Attribute::Normal)] = values[i];
    return result;
}

// Rows at 254 and 255 are no attributes that an attack can have.
static int attributes(bool isCount) {
    auto table = Singleton<Attack_AttributeTableAccessor>::Instance();
    int count = 0, highest = -1;
    for (const std::string& key : table->Keys()) {
        const int index = table->getArrayIndex(key);
        if (index >= 254) continue;
        ++count;
        highest = std::max(highest, index);
    }
    return isCount ? count : highest + 1;
}

std::vector<float> UnitBattleParam::createAttackAttributeResistList() {
    return std::vector<float>(size_t(attributes(false)));
}

int UnitBattleParam::getAttackAttributeNum() {
    static int attackAttributeNum_g = -1;
    if (attackAttributeNum_g == -1) attackAttributeNum_g = attributes(true);
    return attackAttributeNum_g;
}
