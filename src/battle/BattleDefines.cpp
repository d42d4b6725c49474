#include "battle/BattleDefines.h"
#include "battle/bullets/BulletBase.h"
#include "battle/skills/SkillValueRange.h"
#include "core/Singleton.h"
#include "tables/battle/BattledefinesTableAccessor.h"

static Singleton<BattledefinesTableAccessor>::Pointer table() {
    return Singleton<BattledefinesTableAccessor>::Instance();
}

float BattleDefines::getValue(const std::string& key) {
    const auto [value, isNew] = defineValues_.try_emplace(key, 0.f);
    if (isNew) value->second = table()->getValue(key);
    return value->second;
}

const std::string& BattleDefines::getString(const std::string& key) {
    const auto [text, isNew] = definesStrings_.try_emplace(key);
    if (isNew) text->second = table()->getStr(key);
    return text->second;
}

void BattleDefines::clear() {
    defineValues_.clear();
    definesStrings_.clear();
}

void BattleDefines::setup() {
    vanishBulletSPCount_ = static_cast<int>(getValue("vanishBulletSpawnSPCount"));
    vanishBulletSPUp_ = getValue("vanishBulletSpawnSPUp");
    drawResistIconWeak_ = getValue("drawResistIconWeak");
    drawResistIconStrong_ = getValue("drawResistIconStrong");
    shortAttackHitEffectCameraOffset_ = getValue("shortAttackHitEffectCameraOffset");
    questRemainingTimeAlert_ = getValue("questRemainingTimeAlert");

    const auto read = [](const char* key) { return table()->getValue(key); };
    lockTargetYAdjustApplyRangeType =
        LockTargetYAdjustApplyRangeType(static_cast<int>(read("lockTargetYAdjustApplyRangeType")));
    lockTargetYAdjustForwardRatio = read("lockTargetYAdjustForwardRatio");
    lockTargetYAdjustBackRatioS = read("lockTargetYAdjustBackRatioS");
    lockTargetYAdjustBackRatioE = read("lockTargetYAdjustBackRatioE");
    lockTargetYAdjustBackDistanceThreshold = read("lockTargetYAdjustBackDistanceThreshold");
    lockTargetYAdjustHorizontalToYRatio = read("lockTargetYAdjustHorizontalToYRatio");
    lockTargetYAdjustMovableHeightMargin = read("lockTargetYAdjustMovableHeightMargin");
    lockTargetGroundYAdjustRatio = read("lockTargetGroundYAdjustRatio");
    linkDamageRatio1 = read("linkDamageRatio1");
    linkDamageRatio2 = read("linkDamageRatio2");
    linkDamageRatioMin = read("linkDamageRatioMin");
    hitPushVectorAdjustAngleThreshold = read("hitPushVectorAdjustAngleThreshold");
    isSetSharedMaterials = static_cast<int>(read("isSetSharedMaterials"));
    linkDamageList_ = BulletBase::createLinkDamageList(linkDamageRatio1, linkDamageRatio2, linkDamageRatioMin);
    UnitCtrl::Skill::SkillValueRange::setupSheetData();
}
