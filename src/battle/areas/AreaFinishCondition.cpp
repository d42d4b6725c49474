#include "battle/areas/AreaFinishCondition.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "base/Text.h"
#include "battle/areas/AreaManager.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "tables/battle/EnemyparameterTableAccessor.h"

using Common::AppTime, base::Hash, engine::clamp01;

static float ratio(float part, float whole) { return whole == 0 ? 0 : clamp01(part / whole); }

// --- the rules

float AreaFinishCondition::OutputLimitTime::RawElapsedTime() const { return areaMng_->InActionElapsedTime(); }

void AreaFinishCondition::clear() {
    setEnemyAllDestroy(true, true);
    limitTime_ = OutputLimitTime(areaMng_);
    destroyTarget_ = {};
    randomBoss_ = {};
    isPlayerAllDead_ = isEnemyAllDead_ = isCustomizedRule_ = isClearArea_ = isGameOver_ = isStartTimer_ = false;
    syncGameOverStatus_ = GameOverState::None;
    conditionMsgCache_.clear();
    waveProgress_.clear();
    enemyProgress_.clear();
}

void AreaFinishCondition::setWaveData(std::set<Hash> waveSet, std::set<Hash> enemySet, int waveNum, int totalEnemyNum) {
    waveProgress_.setup(std::move(waveSet), waveNum);
    enemyProgress_.setup(std::move(enemySet), totalEnemyNum);
}

void AreaFinishCondition::setRandomBossIds(const std::set<Hash>& bossIds) {
    if (bossIds.empty()) return;
    randomBoss_.counts_ = {};
    for (Hash id : bossIds) randomBoss_.counts_.set(id, 0);
}

// Clearing is all that this one can do: whether it does is asked nowhere.
void AreaFinishCondition::setEnemyAllDestroy(bool, bool isValid) {
    isAllDestroyValid_ = isValid;
    isAllDestroyFinished_ = false;
}

void AreaFinishCondition::setLimitTime(bool isClear, float second) {
    limitTime_ = OutputLimitTime(areaMng_);
    limitTime_.clearOnCompleated_ = isClear;
    limitTime_.second_ = second;
}

void AreaFinishCondition::setDestroyTarget(bool isClear, const std::string& target, int num) {
    if (target == "random") return setRandomBoss(isClear, num);
    destroyTarget_ = {};
    destroyTarget_.clearOnCompleated_ = isClear;
    if (target != "none") destroyTarget_.target_ = target;
    destroyTarget_.num_ = num;
}

void AreaFinishCondition::setRandomBoss(bool isClear, int num) {
    randomBoss_.clearOnCompleated_ = isClear;
    randomBoss_.num_ = num;
}

void AreaFinishCondition::areaStart() {
    isStartTimer_ = true;
    isCustomizedRule_ = !areaMng_->getRegisterStrings("CUSTOMIZED_RULE").empty();
}

// --- how far it is

float AreaFinishCondition::DefeatProgressData::NormalizedRatio() const {
    return ratio(float(count_), float(totalNum_));
}

void AreaFinishCondition::DefeatProgressData::setup(std::set<Hash> idset, int total) {
    targetSet_ = std::move(idset);
    totalNum_ = total;
    count_ = 0;
}

bool AreaFinishCondition::DefeatProgressData::addCount(Hash hashId) {
    if (!hashId.value || !targetSet_.contains(hashId)) return false;
    count_ = std::min(totalNum_, count_ + 1);
    return true;
}

void AreaFinishCondition::countDestroyTarget(const std::string& enemyId, bool isNotCounting) {
    if (enemyId.empty()) return;
    if (destroyTarget_.IsValid() && (destroyTarget_.target_ == ENEMY_TARGET_ALL || destroyTarget_.target_ == enemyId))
        ++destroyTarget_.count_;
    const Hash id = base::hashName(enemyId);
    if (int* count = randomBoss_.IsValid() ? randomBoss_.counts_.find(id) : nullptr)
        randomBoss_.maxCount_ = std::max(randomBoss_.maxCount_, ++*count);
    if (!isNotCounting) enemyProgress_.addCount(id);
}

AreaFinishCondition::RuleType AreaFinishCondition::ProgressInformation::RuleType() const {
    using Rule = AreaFinishCondition::RuleType;
    return all_.isCustomizedRule_          ? Rule::Customized
           : all_.destroyTarget_.IsValid() ? Rule::TargetDestroy
           : all_.randomBoss_.IsValid()    ? Rule::RandomBoss
           : all_.isAllDestroyValid_       ? Rule::AllDestroy
           : all_.limitTime_.IsValid()     ? Rule::Survive
                                           : Rule::None;
}

float AreaFinishCondition::ProgressInformation::NormalizeRatio() const {
    using Rule = AreaFinishCondition::RuleType;
    switch (RuleType()) {
    case Rule::TargetDestroy:
    case Rule::RandomBoss: return ratio(float(DestroyTargetCount()), float(DestroyTargetNum()));
    case Rule::AllDestroy: return all_.enemyProgress_.NormalizedRatio();
    case Rule::Survive: return 1 - ratio(all_.limitTime_.RemainingTime(), all_.limitTime_.Second());
    default: return 0;
    }
}

int AreaFinishCondition::ProgressInformation::DestroyTargetNum() const {
    using Rule = AreaFinishCondition::RuleType;
    const Rule rule = RuleType();
    return rule == Rule::RandomBoss      ? all_.randomBoss_.num_
           : rule == Rule::TargetDestroy ? all_.destroyTarget_.num_
                                         : 0;
}

int AreaFinishCondition::ProgressInformation::DestroyTargetCount() const {
    using Rule = AreaFinishCondition::RuleType;
    const Rule rule = RuleType();
    return rule == Rule::RandomBoss      ? all_.randomBoss_.maxCount_
           : rule == Rule::TargetDestroy ? all_.destroyTarget_.count_
                                         : 0;
}

// --- the verdict

bool AreaFinishCondition::update() {
    if (!isStartTimer_) return false;
    if (isAllDestroyValid_ && isEnemyAllDead_) isAllDestroyFinished_ = true;
    if (limitTime_.IsValid() && limitTime_.RemainingTime() <= 0) limitTime_.isFinished_ = true;
    if (destroyTarget_.IsValid() && destroyTarget_.count_ - destroyTarget_.continueCount_ >= destroyTarget_.num_)
        destroyTarget_.isFinished_ = true;
    if (randomBoss_.IsValid() && randomBoss_.maxCount_ >= randomBoss_.num_) randomBoss_.isFinished_ = true;
    const auto* room = Synchronizer2::Instance();
    return !room || !room->IsOnlineMode() || room->IsGameHost() ? judge() : setSyncGuestGameOverState();
}

// A guest's area is cleared by the host's word alone.
bool AreaFinishCondition::setSyncGuestGameOverState() {
    if (isClearArea_ || isGameOver_ || !IsSyncGameOver()) return false;
    return isGameOver_ = true;
}

bool AreaFinishCondition::judge() {
    const bool isTimeUp = limitTime_.IsValid() && limitTime_.isFinished_;
    const bool isTargetDown = destroyTarget_.IsValid() && destroyTarget_.isFinished_;
    const bool isBossDown = randomBoss_.IsValid() && randomBoss_.isFinished_;
    const bool isAllDown = isAllDestroyValid_ && isAllDestroyFinished_;
    if (AppTime::Instance()->IsPause() || isClearArea_ || isGameOver_) return false;
    if (!isTimeUp && !isTargetDown && !isPlayerAllDead_ && !isAllDown && !isBossDown && !IsSyncGameOver()) return false;

    isGameOver_ = IsSyncGameOver() || isPlayerAllDead_;
    isClearArea_ = isEnemyAllDead_;
    if (isTimeUp) (limitTime_.clearOnCompleated_ ? isClearArea_ : isGameOver_) = true;
    if (isTargetDown) (destroyTarget_.clearOnCompleated_ ? isClearArea_ : isGameOver_) = true;
    if (isBossDown) (randomBoss_.clearOnCompleated_ ? isClearArea_ : isGameOver_) = true;

    if (!IsSyncGameOver()) {
        if (isPlayerAllDead_) syncGameOverStatus_ = GameOverState::PlayerAllDead;
        if (isTimeUp && !limitTime_.clearOnCompleated_) syncGameOverStatus_ = GameOverState::TimeOver;
        if (isTargetDown && !destroyTarget_.clearOnCompleated_) syncGameOverStatus_ = GameOverState::DefenseFailed;
    }
    return true;
}

void AreaFinishCondition::clearContinue() {
    limitTime_.isFinished_ = destroyTarget_.isFinished_ = randomBoss_.isFinished_ = false;
    isPlayerAllDead_ = isEnemyAllDead_ = isClearArea_ = isGameOver_ = false;
    syncGameOverStatus_ = GameOverState::None;
    limitTime_.additionalTime_ = 0;
    if (limitTime_.IsValid() && !limitTime_.clearOnCompleated_)
        limitTime_.continueTime_ = areaMng_->InActionElapsedTime();
    if (destroyTarget_.IsValid() && !destroyTarget_.clearOnCompleated_)
        destroyTarget_.continueCount_ = destroyTarget_.count_;
}

void AreaFinishCondition::takeBackGameOver() {
    isGameOver_ = false;
    syncGameOverStatus_ = GameOverState::None;
}

// --- time

void AreaFinishCondition::setAdditionalTime(float time) {
    if (limitTime_.IsValid()) limitTime_.additionalTime_ += time;
}

void AreaFinishCondition::syncAdditionalTime(float time) {
    if (time != 0 && limitTime_.IsValid()) limitTime_.additionalTime_ = time;
}

float AreaFinishCondition::getAreaRemainingTime() const {
    if (!limitTime_.IsValid()) return std::max(0.f, areaMng_->InActionElapsedTime());
    return std::max(0.f, isStartTimer_ ? limitTime_.RemainingTime() : limitTime_.Second());
}

void AreaFinishCondition::checkCurrentPlayerDead() {
    const auto* units = UnitManager::Instance();
    const UnitBase* player = units ? units->getCurrentPlayer() : nullptr;
    if (!player) return;
    isCurrentPlayerDeadShowGUI_ = !player->isAlive && !isCurrentPlayerDead_;
    isCurrentPlayerDead_ = !player->isAlive;
}

// --- the rule in words

std::string AreaFinishCondition::getTimeText(int minute, int second) {
    if (minute + second == 0) return "";
    const auto text = [](const char* form, int minute, int second) {
        return base::format(Configs::getMessageStr("BATTLE_MSG_RULE_TIME_FORMAT_0" + std::string(form)), minute,
                            second);
    };
    if (second != 0) return text(minute == 0 ? "3" : "1", minute, second);
    return minute == 1 ? text("3", 1, 60) : text("2", minute, 0); // one minute is told in seconds
}

std::vector<std::string> AreaFinishCondition::makeClearConditionMessageText(const std::string& messageId) {
    if (messageId.empty()) {
        conditionMsgCache_ = Configs::getMessageStr("BATTLE_MSG_RULE_BASIC_00");
        return base::split(conditionMsgCache_, "\n");
    }
    const bool isLimited = limitTime_.IsValid();
    const int seconds = isLimited ? base::toInteger<int>(limitTime_.second_) : 0;
    const int minutes = AppTime::convSecToMinI(float(seconds));
    const int targets = destroyTarget_.IsValid() ? destroyTarget_.num_ : randomBoss_.IsValid() ? randomBoss_.num_ : 0;
    std::string target;
    auto* units = UnitManager::Instance();
    if (destroyTarget_.IsValid() && units &&
        Singleton<EnemyparameterTableAccessor>::Instance()->containsKey(destroyTarget_.target_))
        if (auto params = units->getEnemyParams(destroyTarget_.target_)) target = params->dispName;
    conditionMsgCache_ = base::format(Configs::getMessageStr(messageId), minutes, seconds, targets, target,
                                      isLimited ? getTimeText(minutes, seconds % 60) : std::string());
    return base::split(conditionMsgCache_, "\n");
}

std::vector<std::string> AreaFinishCondition::getClearConditionMessageText() {
    return conditionMsgCache_.empty() ? makeClearConditionMessageText("") : base::split(conditionMsgCache_, "\n");
}
