#include "battle/BattleScore.h"
#include "battle/Battle.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleScoreInfo.h"
#include "battle/BattleScoreV2.h"
#include "battle/areas/AreaManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/BattleResultPacketClient.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include <cmath>

using BattleUI::BattleUICtrl;

// The last digit belongs to the continues.
static int tens(int points) { return points / 10 * 10; }
static int toInt(float points) { return static_cast<int>(std::nearbyint(points)); }

template <class... A>
static void handOn(void (BattleScoreV2::*what)(A...), std::type_identity_t<A>... values) {
    if (auto* score = BattleScoreV2::Instance()) (score->*what)(values...);
}

BattleScore::BattleScore() {
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    unitHPBonus_ = defines->battleScoreUnitHPBonus;
    questTimeBonus_ = defines->battleScoreQuestTimeBonus;
    unitHPBonusPenalty_ = std::clamp(defines->battleScoreHPBonusPenalty, 0.f, 1.f);
    attackHitFactor_ = defines->battleScoreAttackHitFactor;
    attackHitLevelRate_ = defines->battleScoreAttackHitLevelRate;
    magnificationMin_ = defines->battleScoreMagnificationMin;
    magnificationMax_ = defines->battleScoreMagnificationMax;
    reasonDefeat_ = defines->battleScoreReasonDefeat;
    reasonMelleHit_ = defines->battleScoreReasonMelleHit;
    const auto fast = [&](size_t i) {
        const auto& list = defines->battleScoreReasonFastBreak;
        return i < list.size() ? static_cast<float>(list[i]) : 0;
    };
    fastBreak_ = {fast(0), fast(1), fast(2), fast(3)};
    reasonErased_ = defines->battleScoreReasonErased;
    reasonChained_ = defines->battleScoreReasonChained;
    reasonEscape_ = defines->battleScoreReasonEscape;
    reasonHitDamage_ = defines->battleScoreReasonHitDamage;
    reasonZeroStamina_ = defines->battleScoreReasonZeroStamina;
    reasonHitBulletRatio_ = defines->battleScoreReasonHitBulletRatio;
}
BattleScore::~BattleScore() = default;

BattleScore* BattleScore::initialize(int areaNum, int currentAreaNumber, int timeBonusScore) {
    if (!instance_g) instance_g = std::make_unique<BattleScore>();
    instance_g->setup(areaNum, currentAreaNumber, timeBonusScore);
    return instance_g.get();
}

void BattleScore::terminate() {
    instance_g.reset();
    BattleScoreV2::terminate();
}

// Continues and deaths stay counted.
void BattleScore::restart(int currentAreaNumber) {
    BattleScoreV2::restart(currentAreaNumber);
    if (instance_g) instance_g->setup(instance_g->areaNum_, currentAreaNumber, instance_g->questTimeBonus_);
}

void BattleScore::setup(int areaNum, int currentAreaNumber, int timeBonusScore) {
    isOnline_ = Battle::isOnline();
    areaNum_ = areaNum;
    if (timeBonusScore >= 0) questTimeBonus_ = timeBonusScore;
    additionalTime_ = 0;
    scoreInfo_.reset();
    areaScores_.assign(static_cast<size_t>(areaNum), {});
    setCurrentAreaNumber(currentAreaNumber);
}

bool BattleScore::IsUseOnlineBattleScore() const { return isOnline_ && BattleScoreV2::isDebugScore_g; }

// --- whose points

BattleScore::AreaScoreData* BattleScore::currentArea() {
    const int index = currentAreaNumber_ - 1;
    return index >= 0 && index < static_cast<int>(areaScores_.size()) ? &areaScores_[static_cast<size_t>(index)]
                                                                      : nullptr;
}

bool BattleScore::isValidScoreUnit(const UnitBase* unit) const {
    return unit && !unit->EnemyBase() && (!isOnline_ || unit == UnitManager::currentPlayer());
}

// Offline all of a party counts as its first player's.
BattleScore::ScoreData* BattleScore::scoreOf(const UnitBase* unit) {
    if (!isOnline_) unit = UnitManager::Instance() ? UnitManager::Instance()->getPlayer(0) : nullptr;
    AreaScoreData* area = currentArea();
    if (!unit || !area) return nullptr;
    const base::Hash id = unit->objId.IdHash();
    if (!area->acquired.contains(id)) area->acquired.set(id, {0, magnificationMin_});
    return area->acquired.find(id);
}

int BattleScore::pointsOf(const AreaScoreData& area) const {
    if (isOnline_) {
        const UnitBase* player = UnitManager::currentPlayer();
        const ScoreData* score = player ? area.acquired.find(player->objId.IdHash()) : nullptr;
        return score ? score->point : 0;
    }
    int points = 0;
    for (const auto& [id, score] : area.acquired) points += score.point;
    return points;
}

void BattleScore::refreshSmashScoreGui() {
    if (IsUseOnlineBattleScore()) return; // it shows its own
    const AreaScoreData* area = currentArea();
    auto* display = BattleUICtrl::Instance();
    if (display && area) display->Score()->setScore(pointsOf(*area) + area->previosAreaTotalPoint);
}

// --- the factor

void BattleScore::addMagnification(ScoreData& score, float add) {
    score.magnification = std::clamp(score.magnification + add, magnificationMin_, magnificationMax_);
}

static void showCombo(float magnification, float add, BattleScoreReason reason) {
    if (auto* display = BattleUICtrl::Instance()) display->Combo()->show(magnification, reason, add);
}

float BattleScore::valueOf(BattleScoreReason reason, float argValue) const {
    switch (reason) {
    case BattleScoreReason::LongAttack: return reasonDefeat_;
    case BattleScoreReason::ShortAttack: return reasonMelleHit_;
    case BattleScoreReason::FastBreak: return calcFastBreakValue(argValue);
    case BattleScoreReason::EnemyBullet: return reasonErased_;
    case BattleScoreReason::EnemyChildren: return reasonChained_;
    case BattleScoreReason::EnemyBoss: return magnificationMax_;
    case BattleScoreReason::HitBullet: return reasonHitBulletRatio_ * argValue;
    case BattleScoreReason::FailToKill: return reasonEscape_;
    case BattleScoreReason::ReceiveDamage: return reasonHitDamage_;
    case BattleScoreReason::ZeroStamina: return reasonZeroStamina_;
    default: return 0;
    }
}

// A step less for each full step of time.
float BattleScore::calcFastBreakValue(float seconds) const {
    const auto& [max, min, stepSecond, stepValue] = fastBreak_;
    if (seconds <= 0 || stepValue <= 0) return max;
    const float steps = max / stepValue;
    if (seconds >= steps * stepSecond) return min;
    return max - std::floor(seconds / stepSecond) * stepValue;
}

void BattleScore::addReason(UnitBase* unit, BattleScoreReason reason, float argValue) {
    if (IsUseOnlineBattleScore() || !unit || unit != UnitManager::currentPlayer()) return;
    ScoreData* score = scoreOf(unit);
    if (!score) return;
    const float add = valueOf(reason, argValue);
    addMagnification(*score, add);
    showCombo(score->magnification, add, reason);
}

void BattleScore::onHitPlayerBullet(UnitBase* unit, float damageRatio) {
    addReason(unit, BattleScoreReason::HitBullet, damageRatio);
}
void BattleScore::onReceiveDamage(UnitBase* unit) {
    if (!unit || !unit->SkillCtrl() || !unit->SkillCtrl()->IsExecSpSkill())
        addReason(unit, BattleScoreReason::ReceiveDamage);
}
void BattleScore::onFailToKillEnemy(UnitBase* unit) { addReason(unit, BattleScoreReason::FailToKill); }
void BattleScore::onDestroyParentEnemy(UnitBase* unit) { addReason(unit, BattleScoreReason::EnemyChildren); }
void BattleScore::onZeroStamina(UnitBase* unit) { addReason(unit, BattleScoreReason::ZeroStamina); }
void BattleScore::onEnemyBoss(UnitBase* unit) { addReason(unit, BattleScoreReason::EnemyBoss); }

void BattleScore::onDeadPlayerUnit(UnitBase* unit) {
    handOn(&BattleScoreV2::onDeadPlayerUnit, unit);
    if (IsUseOnlineBattleScore() || !unit || unit != UnitManager::currentPlayer()) return;
    ++deadCount_;
    if (ScoreData* score = scoreOf(unit)) {
        score->magnification = magnificationMin_;
        if (auto* display = BattleUICtrl::Instance()) display->Combo()->stop();
    }
}

// --- points

static float withOneDecimal(float value) { return std::floor(value * 10) / 10; }

void BattleScore::addPoint(UnitBase* perpetratorUnit, const std::string& enemyId, float aliveTime, bool isShortAttack) {
    ScoreData* score =
        !IsUseOnlineBattleScore() && isValidScoreUnit(perpetratorUnit) ? scoreOf(perpetratorUnit) : nullptr;
    if (!score) return;
    const auto table = Singleton<EnemyparameterTableAccessor>::Instance();
    int point = table->getSmashScore(enemyId);
    if (const std::string base = table->getBaseId(enemyId); point == 0 && !base.empty())
        point = table->getSmashScore(base);

    const auto reason = isShortAttack ? BattleScoreReason::ShortAttack : BattleScoreReason::LongAttack;
    const float add = valueOf(reason, 0), fast = calcFastBreakValue(aliveTime);
    addMagnification(*score, add + fast);
    score->point += tens(toInt(static_cast<float>(point) * withOneDecimal(score->magnification)));
    showCombo(score->magnification, add + fast, reason);
    refreshSmashScoreGui();
}

void BattleScore::addHitAttackPoint(UnitBase* bulletOwnerUnit, float damageRatio, float availabilityRatio) {
    ScoreData* score = !IsUseOnlineBattleScore() && damageRatio > 0 && isValidScoreUnit(bulletOwnerUnit)
                           ? scoreOf(bulletOwnerUnit)
                           : nullptr;
    if (!score) return;
    const float level = static_cast<float>(bulletOwnerUnit->getLevel() - 1);
    float base = std::max(0.f, std::max(0.f, availabilityRatio + 1) * (attackHitFactor_ * damageRatio) *
                                   (attackHitLevelRate_ * level + 1));
    if (base > 0) base = std::max(base, 10.f);
    score->point += tens(toInt(base * withOneDecimal(score->magnification)));
    refreshSmashScoreGui();
}

void BattleScore::onHit(const Hit& hit) {
    onHitPlayerBullet(hit.attacker, hit.damageRatio);
    addHitAttackPoint(hit.attacker, hit.damageRatio, hit.availability);
    handOn(&BattleScoreV2::addAttackPoint, hit.target, hit.attacker, hit.damage, hit.hitPoint);
}

bool BattleScore::addBulletDestroyPoint(UnitBase* bulletOwnerUnit) {
    const EnemyBase* enemy = bulletOwnerUnit ? bulletOwnerUnit->EnemyBase() : nullptr;
    if (!enemy || enemy->DestroyStateMode() != EnemyDestroyMode::Normal) return false;
    const UnitBase* perpetrator = enemy->PerpetratorRootUnit();
    if (!isValidScoreUnit(perpetrator)) return false;
    ScoreData* score = IsUseOnlineBattleScore() ? nullptr : scoreOf(perpetrator);
    if (score) {
        addMagnification(*score, reasonErased_);
        showCombo(score->magnification, reasonErased_, BattleScoreReason::EnemyBullet);
    }
    return true;
}

void BattleScore::onContinue(UnitBase* unit) {
    handOn(&BattleScoreV2::onContinue);
    if (IsUseOnlineBattleScore() || !unit) return;
    ++continueCount_;
    ScoreData* score = scoreOf(unit);
    if (!score || (score->point + currentArea()->previosAreaTotalPoint) % 10 == 9) return;
    score->point += CONTINUE_POINT;
    refreshSmashScoreGui();
}

// --- the areas

void BattleScore::setCurrentAreaNumber(int areaNumber) {
    handOn(&BattleScoreV2::setCurrentAreaNumber, areaNumber);
    UnitBase* player = UnitManager::currentPlayer();
    if (areaNumber > areaNum_ || !player) return;
    const ScoreData* before = scoreOf(player);
    const float magnification = before ? before->magnification : 1;
    const int carried = before ? before->point + currentArea()->previosAreaTotalPoint : 0;
    const bool isSame = areaNumber == currentAreaNumber_;
    currentAreaNumber_ = areaNumber;
    if (ScoreData* score = scoreOf(player)) {
        score->magnification = magnification;
        showCombo(magnification, 0, BattleScoreReason::None);
    }
    if (AreaScoreData* area = currentArea(); area && !isSame) area->previosAreaTotalPoint = carried;
    refreshSmashScoreGui();
}

void BattleScore::addDefeatMaxScore(int smashScore, int num) {
    AreaScoreData* area = IsUseOnlineBattleScore() ? nullptr : currentArea();
    if (area) area->maxPoint += num * tens(toInt(static_cast<float>(smashScore) * magnificationMax_));
}

void BattleScore::setAreaMaxTime(float totalSecond, bool isClearSecond) {
    handOn(&BattleScoreV2::setAreaMaxTime, totalSecond, isClearSecond);
    AreaScoreData* area = IsUseOnlineBattleScore() ? nullptr : currentArea();
    if (area) area->limit = isClearSecond ? -totalSecond : totalSecond;
}

void BattleScore::addAdditionalTime(float val) {
    handOn(&BattleScoreV2::addAdditionalTime, val);
    additionalTime_ += val;
}

void BattleScore::aggregateAreaScore() {
    if (AreaScoreData* area = currentArea()) area->elapsedTime = Battle::Instance()->AreaMan()->InActionElapsedTime();
}

std::optional<BattleScore::OutputAreaScoreData> BattleScore::getAreaTotalScore(int index, base::Hash idHash) {
    const AreaScoreData* area = index == -1 ? currentArea()
                                : index >= 0 && index < static_cast<int>(areaScores_.size())
                                    ? &areaScores_[size_t(index)]
                                    : nullptr;
    if (!area) return {};
    OutputAreaScoreData data;
    data.MaxPoint = area->maxPoint;
    data.MaxTime = area->limit;
    const ScoreData* own = isOnline_ && idHash.value ? area->acquired.find(idHash) : nullptr;
    data.TotalPoint = own ? own->point : isOnline_ && idHash.value ? 0 : pointsOf(*area);
    return data;
}

// --- the end

void BattleScore::calcTotalScore(bool isClear) {
    handOn(&BattleScoreV2::calcTotalScore, isClear);
    if (IsUseOnlineBattleScore()) return;
    if (!isClear) aggregateAreaScore();
    const float battleTime = Battle::Instance()->LogMan()->PlayerLog().getTotalAreaClearTime();
    float elapsed = battleTime, limits = 0;
    int most = questTimeBonus_ + unitHPBonus_, defeats = 0;
    for (const AreaScoreData& area : areaScores_) {
        most += area.maxPoint;
        defeats += pointsOf(area);
        limits += std::abs(area.limit);
        if (area.limit < 0) elapsed += area.limit; // it had to be lasted out
    }

    int timeBonus = 0, hpBonus = 0, hpBase = unitHPBonus_;
    if (isClear && continueCount_ == 0) {
        const float over = std::max(0.f, elapsed - additionalTime_), share = limits > 10 ? 1 - over / limits : 1;
        timeBonus = tens(std::max(0, toInt(static_cast<float>(questTimeBonus_) * share)));
        float maxHitPoint = 0, hitPoint = 0;
        if (const auto* units = UnitManager::Instance()) {
            for (const engine::Ref<UnitBase>& unit : units->getPlayerList()) {
                if (!unit || (isOnline_ && unit != UnitManager::currentPlayer())) continue;
                if (unit->MainCtrl() && unit->MainCtrl()->Supporter) continue;
                maxHitPoint += unit->getMaxHitPoint();
                hitPoint += unit->getHitPoint();
            }
        }
        float health = maxHitPoint > 0 ? hitPoint / maxHitPoint : 0;
        if (isOnline_) {
            hpBase = BattleScoreV2::calcOnlineModeHPBonus(deadCount_, unitHPBonus_, unitHPBonusPenalty_);
            health = health * unitHPBonusPenalty_ + (1 - unitHPBonusPenalty_);
        }
        if (maxHitPoint > 0)
            hpBonus = tens(std::max(0, toInt(static_cast<float>(hpBase) * std::clamp(health, 0.f, 1.f))));
    }
    const int total = defeats + timeBonus + hpBonus;

    scoreInfo_ = std::make_unique<BattleScoreInfo>();
    scoreInfo_->BattleTime = std::floor(battleTime);
    scoreInfo_->AdditionalTime = additionalTime_;
    scoreInfo_->MaxPoint = most;
    scoreInfo_->Point = std::max(0, total);
    scoreInfo_->DefeatPoint = std::max(0, defeats);
    scoreInfo_->TimeBonusPoint = timeBonus;
    scoreInfo_->MaxHPBonusPoint = std::max(0, hpBase);
    scoreInfo_->HPBonusPoint = hpBonus;
    base::OrderedMap<int, int> points;
    if (const auto* units = UnitManager::Instance())
        for (const engine::Ref<UnitBase>& unit : units->getPlayerList())
            if (unit) points.set(unit->objId.PlayerSlot(), 0);
    points.set(0, total);
    scoreInfo_->UnitsPoint = points;
    logUnitsScore(points);
}

void BattleScore::logUnitsScore(const base::OrderedMap<int, int>& points) {
    const auto* units = UnitManager::Instance();
    if (!units) return;
    PlayerLog& log = Battle::Instance()->LogMan()->PlayerLog();
    for (const engine::Ref<UnitBase>& unit : units->getPlayerList()) {
        if (!unit) continue;
        const int* point = points.find(unit->objId.PlayerSlot());
        log.setScore(unit->objId.PlayerSlot(), unit->MainCtrl() && unit->MainCtrl()->Supporter, point ? *point : 0);
    }
}

// What the players of a room have told each other, by slot. One's own total is known without asking.
base::OrderedMap<int, int> BattleScore::takeMemberResults(int own) {
    constexpr int MostPoints = 99'999'999; // nobody gets there, and pages have room for it
    const UnitBase* player = UnitManager::currentPlayer();
    base::OrderedMap<int, int> points;
    PlayerLog& log = Battle::Instance()->LogMan()->PlayerLog();
    for (const engine::Ref<UnitBase>& unit : UnitManager::Instance()->getPlayerList()) {
        if (!unit) continue;
        const int slot = unit->objId.PlayerSlot();
        const auto* result = Synchronizer2::Instance()->getResult(slot + 1);
        points.set(slot, unit == player ? own : result ? std::clamp(result->totalScore, 0, MostPoints) : 0);
        if (!result) continue;
        // Never less than what was seen here: whose word is lost or late isn't idle.
        log.setAttackCount(slot, false, std::max(log.getAttackCount(slot, false), result->attackCount));
        log.setAttackHitCount(slot, false, std::max(log.getAttackHitCount(slot, false), result->hitCount));
        log.setDefeatCount(slot, false, std::max(log.getDefeatCount(slot, false), result->defeatCount));
    }
    return points;
}

void BattleScore::setMultiSyncDataResultAndLog(bool isClear) {
    handOn(&BattleScoreV2::setMultiSyncDataResultAndLog, isClear);
    if (!isOnline_ || IsUseOnlineBattleScore() || !scoreInfo_) return;
    scoreInfo_->UnitsPoint = takeMemberResults(scoreInfo_->Point);
    logUnitsScore(scoreInfo_->UnitsPoint);
}

const BattleScoreInfo* BattleScore::ScoreInfo() const {
    const auto* online = BattleScoreV2::Instance();
    return IsUseOnlineBattleScore() && online ? online->ScoreInfo() : scoreInfo_.get();
}
int BattleScore::TotalScore() const { return ScoreInfo() ? ScoreInfo()->Point : 0; }
