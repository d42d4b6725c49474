#pragma once
#include "battle/enemies/LockTargetYAdjustType.h"
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

// The numbers of the table "battleDefines". Each is read once a battle; one that the table lacks is 0.
class BattleDefines {
public:
    void setup(); // reads those that are members
    void clear();
    float getValue(const std::string& key);
    const std::string& getString(const std::string& key);

    int VanishBulletSPCount() const { return vanishBulletSPCount_; }
    float VanishBulletSPUp() const { return vanishBulletSPUp_; }
    float DrawResistIconWeak() const { return drawResistIconWeak_; }
    float DrawResistIconStrong() const { return drawResistIconStrong_; }
    float ShortAttackHitEffectCameraOffset() const { return shortAttackHitEffectCameraOffset_; }
    float QuestRemainingTimeAlert() const { return questRemainingTimeAlert_; }
    const std::vector<float>& LinkDamageList() const { return linkDamageList_; }

    LockTargetYAdjustApplyRangeType lockTargetYAdjustApplyRangeType{};
    float lockTargetYAdjustForwardRatio = 1.5f;
    float lockTargetYAdjustBackRatioS = 0.5f, lockTargetYAdjustBackRatioE = -1;
    float lockTargetYAdjustBackDistanceThreshold = 20;
    float lockTargetYAdjustHorizontalToYRatio = 0.05f;
    float lockTargetYAdjustMovableHeightMargin = 3;
    float lockTargetGroundYAdjustRatio = 0.1f;
    float linkDamageRatio1 = 0, linkDamageRatio2 = 0, linkDamageRatioMin = 0;
    float hitPushVectorAdjustAngleThreshold = 123;
    int isSetSharedMaterials = 0; // 1: enemies share copies of materials

private:
    std::unordered_map<std::string, float> defineValues_;
    std::unordered_map<std::string, std::string> definesStrings_;
    int vanishBulletSPCount_ = 0;
    float vanishBulletSPUp_ = 0, drawResistIconWeak_ = 0, drawResistIconStrong_ = 0;
    float shortAttackHitEffectCameraOffset_ = 0, questRemainingTimeAlert_ = 0;
    std::vector<float> linkDamageList_;
};
