/*
 * Turns damage and recoveries into points, area by area, and adds them up with the bonuses at the
 * end. initialize or restart lays out the areas, and setTotalEnemyHitPoint has to give the current
 * one its rate before a hit is worth anything. Points are kept by unit within an area, in whole
 * tens, so that the last digit stays free for the continues. calcTotalScore sums the areas into
 * scoreInfo_; only after it can setMultiSyncDataResultAndLog hand on the sum and take in the other
 * players' results.
 */
#include "battle/BattleScoreV2.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleScore.h"
#include "battle/BattleScoreInfo.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillDetailType.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"
#include <cmath>

using UnitCtrl::Skill::PassiveSkill, UnitCtrl::Skill::SkillDetail, UnitCtrl::Skill::SkillDetailType;

// The last digit belongs to the continues.
static int downToTens(float points) { return static_cast<int>(std::floor(points)) / 10 * 10; }

// Reads the defines once, so they hold for restarts too. Battle::setup has filled its defines
// before setupMain makes this instance.
BattleScoreV2::BattleScoreV2() {
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    questTimeBonus_ = defines->battleScoreQuestTimeBonus;
    unitHPBonus_ = defines->battleScoreUnitHPBonus;
    // Kept within 0 to 1, since both 1 - penalty and the weight of the health in calcTotalScore
    // are built from it.
    unitHPBonusPenalty_ = std::clamp(defines->battleScoreHPBonusPenalty, 0.f, 1.f);
    BattleDefines* battle = Battle::Instance()->Defines();
    TotalPointBase_ = static_cast<int>(battle->getValue("score_TotalPoint"));
    attackOccupancyRate_ = battle->getValue("score_attackOccupancyRate");
    supportFactor_ = battle->getValue("score_supportFactor");
    constexpr float off = 99999; // until the process ends
    if (battle->getValue("score_RecommendedLvLimit") >= off) isDebugScore_g = false;
}
// Defined here, where BattleScoreInfo is complete: the header only declares it, and unique_ptr
// needs the full type to delete it.
BattleScoreV2::~BattleScoreV2() = default;

BattleScoreV2* BattleScoreV2::initialize(int areaNum, int currentAreaNumber) {
    // An instance that is still there is kept and only set up anew; the constructor does not run
    // again.
    if (!instance_g) instance_g = std::make_unique<BattleScoreV2>();
    instance_g->setup(areaNum, currentAreaNumber);
    return instance_g.get();
}

void BattleScoreV2::restart(int currentAreaNumber) {
    if (instance_g) instance_g->setup(instance_g->areaNum_, currentAreaNumber);
}

void BattleScoreV2::setup(int areaNum, int currentAreaNumber) {
    isOnline_ = Battle::Instance()->IsOnlineMode();
    areaNum_ = areaNum;
    // Area 0 means none yet. So setCurrentAreaNumber below neither takes the first area for the
    // current one nor carries points into it.
    currentAreaNum_ = continueCount_ = 0;
    additionalTime_ = 0;
    areaScoreData_.clear();
    if (!isOnline_) return;
    areaScoreData_.resize(static_cast<size_t>(areaNum));
    setCurrentAreaNumber(currentAreaNumber);
}

// --- the areas

BattleScoreV2::AreaScoreData* BattleScoreV2::currentArea() {
    // Without areas, as in an offline battle, callers get null. The test also keeps clamp's bounds
    // in order, which they would not be with areaNum_ at 0.
    if (areaScoreData_.empty()) return nullptr;
    return &areaScoreData_[static_cast<size_t>(std::clamp(currentAreaNum_, 1, areaNum_) - 1)];
}

base::Hash BattleScoreV2::CurrentUnitIdHash() {
    // Looked up until there is a current player, then remembered, so later calls no longer depend
    // on that unit being there.
    if (!currentUnitIdHash_.value && UnitManager::currentPlayer())
        currentUnitIdHash_ = UnitManager::currentPlayer()->objId.IdHash();
    return currentUnitIdHash_;
}

// An area in which one has been counts, even without points: its limit belongs to the time bonus.
static int sumOf(auto& scores, base::Hash id) {
    const auto& score = scores[id];
    return score.attackPoint + score.SupportPoint;
}

int BattleScoreV2::getRealTimeScore() {
    AreaScoreData* area = currentArea();
    // The running total: this area's points and continues on top of all that was brought along
    // from earlier areas.
    return area ? sumOf(area->UnitScores, CurrentUnitIdHash()) + area->ContinueCount + area->PreviousPoint : 0;
}

int BattleScoreV2::getAreaScore() {
    // Static, so it can be asked without a battle and then gives 0. Unlike getRealTimeScore it
    // leaves out PreviousPoint.
    if (!instance_g || instance_g->IsUseOfflineBattleScore()) return 0;
    AreaScoreData* area = instance_g->currentArea();
    return area ? sumOf(area->UnitScores, instance_g->CurrentUnitIdHash()) + area->ContinueCount : 0;
}

void BattleScoreV2::setCurrentAreaNumber(int areaNumber) {
    // The same number again must change nothing: with 120 points in area 1, PreviousPoint would
    // become 120 and the display would show 240.
    if (IsUseOfflineBattleScore() || areaNumber > areaNum_ || areaNumber == currentAreaNum_) return;
    // Taken before the number changes, as it belongs to the area being left. It includes that
    // area's own PreviousPoint: 120 from area 1 and 80 from area 2 start area 3 at 200.
    const int points = currentAreaNum_ > 0 ? getRealTimeScore() : 0;
    currentAreaNum_ = areaNumber;
    if (AreaScoreData* area = currentArea()) area->PreviousPoint = points;
}

// The area's share of all points, for each hit point that there is to take.
void BattleScoreV2::setTotalEnemyHitPoint(float total, int) {
    // currentArea alone would not do as a test: an online battle with isDebugScore_g off has its
    // areas all the same.
    AreaScoreData* area = IsUseOfflineBattleScore() ? nullptr : currentArea();
    if (!area || total <= 0) return;
    // The division is one of integers. With a base of 100000, 3 areas and a rate of 0.5, 33333 *
    // 0.5 is floored to 16666; enemies with 8333 hit points in all then give 2 points for each.
    const float points = std::floor(static_cast<float>(TotalPointBase_ / areaNum_) * attackOccupancyRate_);
    area->AttackPointRate = std::max(0.f, points / total);
}

void BattleScoreV2::setAreaMaxTime(float totalSecond, bool isClearSecond) {
    AreaScoreData* area = IsUseOfflineBattleScore() ? nullptr : currentArea();
    if (area) area->QuestTime = isClearSecond ? -totalSecond : totalSecond;
}

void BattleScoreV2::addAdditionalTime(float val) {
    if (!IsUseOfflineBattleScore()) additionalTime_ += val;
}

// --- points

bool BattleScoreV2::isValidScoreUnit(const UnitBase* unit) const {
    // Online, a hit by another player's unit is left to his own device; counting it here too would
    // credit it twice.
    return unit && !unit->EnemyBase() && (!isOnline_ || unit == UnitManager::currentPlayer());
}

void BattleScoreV2::refreshScoreGui() {
    if (auto* display = BattleUI::BattleUICtrl::Instance()) display->Score()->setScore(getRealTimeScore());
}

void BattleScoreV2::addAttackPoint(UnitBase* targetUnit, UnitBase* bulletOwnerUnit, float damage, float prevEnemyHp) {
    AreaScoreData* area = IsUseOfflineBattleScore() ? nullptr : currentArea();
    const EnemyBase* enemy = targetUnit ? targetUnit->EnemyBase() : nullptr;
    if (!area || !enemy || !targetUnit->EnableBulletDamage()) return;
    if (enemy->generateType == EnemyGenerateType::Summon || !isValidScoreUnit(bulletOwnerUnit)) return;
    // Damage beyond the remaining hit points is worth nothing: at a rate of 2, a hit of 500 on 123
    // gives 246, thus 240. Each hit is rounded by itself, so one of 4 hit points gives 0.
    area->UnitScores[bulletOwnerUnit->objId.IdHash()].attackPoint +=
        downToTens(std::min(damage, prevEnemyHp) * area->AttackPointRate);
    refreshScoreGui();
}

// What a recovery is worth to one unit: what it gives, and as much of it as she needs.
static float recoveryOf(const UnitBase& unit, const SkillDetail::ParamEffect& effect, float seconds) {
    const float share = SkillDetail::percentRatio(effect.value), max = unit.getMaxHitPoint(), now = unit.getHitPoint();
    float points = 0;
    switch (effect.type) {
    case SkillDetailType::WrapAddingMaxHPPct: points = share * max; break;
    case SkillDetailType::WrapAddingCurrentHPPct: points = share * now; break;
    case SkillDetailType::WrapAddingHPAdd: points = effect.value; break;
    case SkillDetailType::RecoveryTimeIntervalMaxHPPct: points = share * seconds * max; break;
    case SkillDetailType::RecoveryTimeIntervalCurrentHPPct: points = share * seconds * now; break;
    case SkillDetailType::RecoveryTimeIntervalHPAdd: points = effect.value * seconds; break;
    default: return 0;
    }
    // The whole recovery counts once, and the part that fills missing hit points once more. A
    // share of 0.2 of 1000 at 900 now gives 200 + 100 = 300.
    return points + std::min(points, max - now);
}

void BattleScoreV2::addSupportPoint(UnitBase* ownerUnit, const PassiveSkill* pskill) {
    AreaScoreData* area = IsUseOfflineBattleScore() ? nullptr : currentArea();
    if (!area || !pskill || !isValidScoreUnit(ownerUnit) || pskill->isNotActivateMySelf() || !pskill->IsAllRange())
        return;
    const float seconds = std::nearbyint(pskill->ActiveTime());
    float points = 0;
    for (const auto& detail : pskill->DetailList()) {
        if (!SkillDetail::isSyncRangeTarget(detail->TargetFlag()) || detail->Effect().value <= 0) continue;
        for (const engine::Ref<UnitBase>& unit : UnitManager::Instance()->getPlayerList())
            if (unit && unit->isAlive && !(unit->MainCtrl() && unit->MainCtrl()->Supporter))
                points += recoveryOf(*unit, detail->Effect(), seconds);
    }
    // Rounded once, after all effects and units are summed, so that small recoveries of several
    // units still add up to something.
    area->UnitScores[ownerUnit->objId.IdHash()].SupportPoint += downToTens(points * supportFactor_);
    refreshScoreGui();
}

void BattleScoreV2::onContinue() {
    AreaScoreData* area = IsUseOfflineBattleScore() ? nullptr : currentArea();
    // A tenth continue would carry into the tens and pass for points.
    if (!area || continueCount_ == 9) return;
    ++continueCount_;
    ++area->ContinueCount;
    refreshScoreGui();
}

void BattleScoreV2::onDeadPlayerUnit(UnitBase* unit) {
    if (!IsUseOfflineBattleScore() && unit && unit == UnitManager::currentPlayer()) ++deadCount_;
}

// --- the end

int BattleScoreV2::calcOnlineModeHPBonus(int deadCount, int base, float penalty) {
    // Without a death the base stays as it is, however small. After one, a base below 11 gives 0,
    // not the floor of 10.
    if (deadCount <= 0) return base;
    if (base < 11) return 0;
    float value = static_cast<float>(base);
    // 1000 with a penalty of 0.1 and two deaths goes to 900, then 810. 100 with 0.5 and four goes
    // to 50, 25, 12.5 and ends at 10.
    for (int i = 0; i < deadCount; i++)
        if ((value *= 1 - penalty) <= 10) return 10;
    return static_cast<int>(std::nearbyint(value));
}

void BattleScoreV2::calcTotalScore(bool isClear) {
    if (IsUseOfflineBattleScore()) return;
    const float battleTime = Battle::Instance()->LogMan()->PlayerLog().getTotalAreaClearTime();
    float elapsed = battleTime, limits = 0;
    int attacks = 0, supports = 0;
    for (const AreaScoreData& area : areaScoreData_) {
        const UnitScoreData* own = area.UnitScores.find(CurrentUnitIdHash());
        if (!own) continue;
        attacks += own->attackPoint;
        supports += own->SupportPoint;
        limits += std::abs(area.QuestTime);
        // QuestTime is negative here, so this takes the required seconds off the time used, while
        // limits has grown by them.
        if (area.QuestTime < 0) elapsed += area.QuestTime; // it had to be lasted out
    }
    int timeBonus = 0, hpBonus = 0;
    if (isClear) {
        // Limits of 120 to clear and 60 to last out make 180. After 105 seconds elapsed is 45, so
        // without additional time the share is 1 - 45 / 180 = 0.75. Limits of 10 or less give the
        // full share, which also avoids dividing by zero.
        const float over = std::max(0.f, elapsed - additionalTime_), share = limits > 10 ? 1 - over / limits : 1;
        timeBonus = downToTens(share * static_cast<float>(questTimeBonus_));
        const float health = UnitManager::currentPlayer() ? UnitManager::currentPlayer()->getHitPointRatio() : 0;
        // Health weighs only as much as the penalty: with 0.1, half health gives 0.05 + 0.9 =
        // 0.95, and 810 becomes 769.5, thus 760.
        hpBonus = downToTens((health * unitHPBonusPenalty_ + (1 - unitHPBonusPenalty_)) *
                             static_cast<float>(calcOnlineModeHPBonus(deadCount_, unitHPBonus_, unitHPBonusPenalty_)));
    }
    scoreInfo_ = std::make_unique<BattleScoreInfo>();
    scoreInfo_->BattleTime = std::floor(battleTime);
    scoreInfo_->AdditionalTime = additionalTime_;
    scoreInfo_->MaxPoint = std::max(0, TotalPointBase_);
    // The other four are whole tens, so the last digit is the number of continues.
    scoreInfo_->Point = std::max(0, attacks + supports + timeBonus + hpBonus + continueCount_);
    scoreInfo_->DefeatPoint = std::max(0, attacks);
    scoreInfo_->SupportPoint = std::max(0, supports);
    scoreInfo_->TimeBonusPoint = std::max(0, timeBonus);
    scoreInfo_->HPBonusPoint = std::max(0, hpBonus);
}

void BattleScoreV2::setMultiSyncDataResultAndLog(bool) {
    if (IsUseOfflineBattleScore() || !scoreInfo_) return;
    scoreInfo_->UnitsPoint = BattleScore::takeMemberResults(scoreInfo_->Point);
    BattleScore::logUnitsScore(scoreInfo_->UnitsPoint);
}
