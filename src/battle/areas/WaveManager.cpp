#include "battle/areas/WaveManager.h"
#include "app/RegularGarbageCollector.h"
#include "battle/Battle.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleScore.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/ProgressManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleAreaInfo.h"
#include "battle/areas/DropItemPlan.h"
#include "battle/areas/SPSkillSpawnManager.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/areas/WaveGroup.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFailed.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/skills/BuffDistributor.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/battle/Wave_DataTableAccessor.h"

using BattleUI::Fx::BattleFxCtrl;
using engine::nextFrame, engine::Routine;
using FxType = BattleFxCtrl::FxType;

COMPONENT(WaveManager)

WaveManager::WaveManager()
    : nowStatus_(std::make_shared<EnemyGroupFlagStatus>()),
      dropItemPlan_(std::make_unique<DropItemPlan>()),
      buffDistributor_(std::make_unique<::BuffDistributor>()),
      vmedium_(std::make_unique<VMediumCtrl>()) {}
WaveManager::~WaveManager() = default;

void WaveManager::fields(engine::Fields& f) { f("spSkillSpawnMan_", spSkillSpawnMan_); }

void WaveManager::created() { instance_g = this; }

void WaveManager::destroyed() {
    lead_ = {};
    clearDataFiles();
    buffDistributor_->onDestroy();
    waveTable_.reset();
    instance_g = nullptr;
}

template <class T>
static bool contains(const std::vector<T>& list, const std::type_identity_t<T>& value) {
    return std::find(list.begin(), list.end(), value) != list.end();
}

// --- one area after another

void WaveManager::clear() {
    ++areaSerial_;
    stopRoutines();
    lead_ = {};
    isLoaded_ = isReady_ = isStarted_ = isRunningWave_ = isRunning_ = isWarning_ = false;
    nowStatus_->clear();
    checkList_.clear();
    reported_.clear();
    scriptEnemyGroup_.clear();
    chosenBoss_ = fixedLegion_ = -1;
    rateChanges_ = lastRateChanges_ = 0;
}

void WaveManager::setup(const BattleAreaInfo* areaInfo) {
    areaInfo_ = areaInfo;
    isCleared_ = false;
    nowArea_ = areaInfo->areaNum;
    zakoLevel_ = areaInfo->zakoLevel;
    bossLevel_ = areaInfo->bossLevel;
    zakoRound_ = areaInfo->zakoRound;
    bossRound_ = areaInfo->bossRound;
    setupTable();
    createEnemyList();
    lead_ = lead();
}

void WaveManager::eachUpdate() {
    synchronize();
    if (isReady_ && !isRunning_ && Battle::Instance()->IsRetry()) return; // an area that still loads goes on
    checkWaveEnd();
    if (!Battle::Instance()->AreaMan()->IsEndArea()) lead_.step();
    if (std::exchange(requestStartBgm_, false)) BattleSoundPlayer::Instance()->playBGM(requestStartBgmId_);
    checkUpdate();
}

Routine WaveManager::lead() {
    co_await start(loadDataFiles());
    isLoaded_ = true;
    calcStartParams();

    addList_.clear();
    for (const Group& group : groups_) {
        if (!group.isStartGimmick) continue;
        calcAddGroup(&group);
        std::erase(waitingList_, &group);
    }
    if (!addList_.empty()) start(createGroups(true));
    while (isRunning_) co_await nextFrame();
    isReady_ = true;

    for (;;) {
        while (!isStarted_) co_await nextFrame();
        auto* units = UnitManager::Instance();
        if (units->isResidentSupport()) units->enableSupportUnit();
        isCleared_ = false;
        calcFirstWave();
        isRunningWave_ = true;
        if (!addList_.empty()) start(createGroups(false));
        do co_await nextFrame();
        while (!waveStep());
        Battle::Instance()->AreaMan()->FinishCondition().IsEnemyAllDead(true);
        isStarted_ = isRunningWave_ = false;
    }
}

bool WaveManager::waveStep() {
    if (hasVMedium()) vmedium_->update();
    if (isRunning_) return false;

    auto* units = UnitManager::Instance();
    for (bool isRemoving = false; !isRemoving && !deleteList_.empty(); deleteList_.erase(deleteList_.begin())) {
        const Group* group = deleteList_.front();
        if (statusOf(*group) != GroupStatus::Active) continue;
        std::erase(runningList_, group);
        units->removeGroup(group->id); // one a frame
        setStatus(*group, GroupStatus::Dead);
        isRemoving = true;
    }
    for (const Group* group : runningList_)
        if (isDestroyed(*group)) setStatus(*group, GroupStatus::Dead);
    std::erase_if(runningList_, [this](const Group* group) { return statusOf(*group) == GroupStatus::Dead; });

    const bool isAllRule = Battle::Instance()->AreaMan()->FinishCondition().EnableEnemyAllDestroyCondition();
    if (isAllRule && checkList_.empty() && addList_.empty() && isNobodyLeft()) {
        for (const Group* group : std::exchange(runningList_, {})) setStatus(*group, GroupStatus::Dead);
        return true;
    }
    checkNextGroup();
    if (checkList_.empty()) calcNextGroupList();
    if (!addList_.empty()) start(createGroups(false));
    return false;
}

// --- who takes part

void WaveManager::setupTable() {
    const auto* stage = Battle::Instance()->NowStageDataLine();
    nowWaveFileName_ = stage->areas.at(size_t(nowArea_ - 1)).wave;
    waveTable_ = std::make_unique<Wave_DataTableAccessor>(nowWaveFileName_, false);
    areaRandom_ = engine::Random::value();
}

int WaveManager::levelOf(const std::string& enemyId) const {
    if (enemyId.empty()) return 0;
    const auto table = Singleton<EnemyparameterTableAccessor>::Instance();
    return EnemyParams::isBossType(EnemyParams::Type(int(table->getType(enemyId)))) ? bossLevel_ : zakoLevel_;
}

bool WaveManager::isWithinLevel(base::Hash hash, int level) const {
    const int most = waveTable_->getUpperLevel(hash);
    return waveTable_->getUnderLevel(hash) <= level && (most < 0 || level <= most);
}

std::span<const base::Hash> WaveManager::rows() const {
    const Hashes& all = waveTable_->HashKeys();
    return {all.data(), std::min(all.size(), size_t(EnemyGroupFlagStatus::GroupMax))};
}

void WaveManager::createEnemyList() {
    activeGroups_.clear();
    for (Groups* list : {&waitingList_, &checkList_, &addList_, &runningList_, &deleteList_}) list->clear();
    groups_.clear();
    slots_.assign(EnemyGroupFlagStatus::GroupMax, nullptr);
    randomBosses_.clear();
    addRateBossList_.clear();

    const auto rows = this->rows();
    if (const size_t all = waveTable_->HashKeys().size(); all > rows.size())
        Diagnostics::Error::stop(nowWaveFileName_ + " has " + std::to_string(all) +
                                 " rows: those after the 256th take no part");
    for (size_t i = 0; i < rows.size(); i++) {
        const std::string condition = waveTable_->getCondition(rows[i]);
        if (condition == "setStartMapFx") continue;
        const auto triggers = waveTable_->getTriggerGroup(rows[i]);
        if (condition == "setRandomBoss" && triggers.Count() > 0 && int(triggers[0]) >= 0)
            randomBosses_.push_back(rows[i]);
        const std::string enemy = waveTable_->getEnemy(rows[i]);
        if (!enemy.empty() && !isWithinLevel(rows[i], levelOf(enemy))) continue;
        slots_[i] = &groups_.emplace_back(readGroup(rows[i], int(i)));
        waitingList_.push_back(slots_[i]);
    }
}

// What the words of a row mean.
WaveManager::Group WaveManager::readGroup(base::Hash hash, int slot) const {
    struct Word {
        const char* condition;
        Group::Condition mayBeChecked, isMet;
    };
    using W = WaveManager;
    static constexpr Word words[] = {
        {"waitScriptSignal", &W::checkScriptSignal, &W::funcWaitScriptSignal},
        {"destroyAll", &W::checkTriggerGroup, &W::funcCheckDestroyAll},
        {"destroyGroup", &W::checkTriggerGroup, &W::funcCheckDestroyGroup},
        {"destroyLegion", &W::checkTriggerLegion, &W::funcCheckDestroyLegion},
        {"destrotLegionFix", &W::checkTriggerLegion, &W::funcCheckDestroyLegionFix},
        {"destroyLegionRandomBoss", &W::checkTriggerLegion, &W::funcCheckDestroyRandom},
    };
    Group group;
    group.hash = hash;
    group.id = waveTable_->getKeyFromHash(hash).value_or("");
    group.slot = slot;
    group.legionId = int(waveTable_->getLegionId(hash));
    for (float trigger : waveTable_->getTriggerGroup(hash)) {
        group.triggers.push_back(int(trigger));
        group.triggerGroups.push_back(base::hashName(std::to_string(int(trigger))));
    }

    const std::string condition = waveTable_->getCondition(hash);
    group.mayBeChecked = &W::checkTriggerGroup;
    for (const Word& word : words) {
        if (condition != word.condition) continue;
        group.mayBeChecked = word.mayBeChecked;
        group.condition = word.isMet;
    }
    group.isFirstWave = condition == "waitStartSignal";
    group.isStartGimmick = condition == "startCreate";
    group.isRandomBossChoice = condition == "setRandomBoss";

    const std::string decide = waveTable_->getDecideFunc(hash);
    group.isRandomBoss = decide == "randomBoss";
    if (group.isRandomBoss) group.decide = &W::calcRandomRate;
    if (decide == "enableAuraSky") group.decide = &W::enableAuraSky;

    const std::string defeat = waveTable_->getDefeatFunc(hash);
    group.defeat = defeat == "setVColonyRate"   ? &W::setVcolonyRate
                   : defeat == "addVColonyRate" ? &W::addVcolonyRate
                   : defeat == "disableAuraSky" ? &W::disableAuraSky
                                                : nullptr;
    group.isDefeatRate = !group.defeat && decide == "defeatAddRateBoss";
    return group;
}

const WaveManager::Group* WaveManager::find(base::Hash hash) const {
    for (const Group& group : groups_)
        if (group.hash == hash) return &group;
    return nullptr;
}

WaveManager::GroupStatus WaveManager::getGroupStatus(base::Hash groupHash) const {
    const Group* group = find(groupHash);
    return group ? statusOf(*group) : GroupStatus::Wait;
}
void WaveManager::setGroupStatus(base::Hash groupHash, GroupStatus status) {
    if (const Group* group = find(groupHash)) setStatus(*group, status);
}
std::string WaveManager::getEnemyCode(base::Hash groupHash) const { return waveTable_->getEnemy(groupHash); }

static std::string wordOf(const Wave_DataTableAccessor* table, base::Hash key, const auto& column) {
    return table && key.value ? (table->*column)(key) : "";
}
bool WaveManager::isRandomBossAreaQuest(const Wave_DataTableAccessor* table, base::Hash key) {
    return wordOf(table, key, &Wave_DataTableAccessor::getCondition) == "setRandomBoss";
}
bool WaveManager::isRandomBossEnter(const Wave_DataTableAccessor* table, base::Hash key) {
    return wordOf(table, key, &Wave_DataTableAccessor::getDecideFunc) == "randomBoss";
}

// --- from list to list

void WaveManager::calcFirstWave() {
    addList_.clear();
    for (const Group& group : groups_) // before anybody draws, who then takes them all off the list
        if (group.isRandomBossChoice) checkList_.push_back(&group); // and goes on waiting
    for (const Group& group : groups_) {
        if (!group.isFirstWave || (group.decide && !(this->*group.decide)(group))) continue;
        calcAddGroup(&group);
        std::erase(waitingList_, &group);
    }
}

void WaveManager::calcNextGroupList() {
    for (const Group* group : waitingList_)
        if ((this->*group->mayBeChecked)(*group)) checkList_.push_back(group);
    std::erase_if(waitingList_, [this](const Group* group) { return contains(checkList_, group); });
}

void WaveManager::checkNextGroup() {
    for (const Group* group : Groups(checkList_)) {
        if (!contains(checkList_, group)) continue; // it has left meanwhile
        if (!group->condition || !(this->*group->condition)(*group)) continue;
        if (group->decide && !(this->*group->decide)(*group)) continue;
        const Group* added = calcAddGroup(group);
        std::erase(checkList_, group);
        std::erase(checkList_, added);
    }
}

const WaveManager::Group* WaveManager::calcAddGroup(const Group* group) {
    const bool isChosen = group->isRandomBoss && chosenBoss_ >= 0 && chosenBoss_ < int(randomBosses_.size());
    if (isChosen) {
        setStatus(*group, GroupStatus::Dead); // the boss comes in its place
        group = find(randomBosses_[size_t(chosenBoss_)]);
        if (!group) return eraseRandomBossList(), nullptr; // beyond the area's level: no boss comes
        std::erase(waitingList_, group);
    }
    if (statusOf(*group) != GroupStatus::Wait) return group;
    addList_.push_back(group);
    if (isChosen) eraseRandomBossList();
    return group;
}

void WaveManager::eraseRandomBossList() {
    for (base::Hash boss : randomBosses_) {
        const auto found = std::find(checkList_.begin(), checkList_.end(), find(boss));
        if (found != checkList_.end()) checkList_.erase(found);
    }
}

// --- making groups

Routine WaveManager::createGroups(bool isGimmick) {
    while (isRunning_) co_await nextFrame();
    isRunning_ = true;
    std::erase_if(addList_, [this](const Group* group) { return statusOf(*group) != GroupStatus::Wait; });
    const Groups groups = addList_;
    std::vector<engine::Stream<engine::Unit>> pieces, units;
    for (const Group* group : groups) {
        const std::string music = isGimmick ? "" : waveTable_->getBgmName(group->hash);
        if (music.empty() || music == "none") continue;
        pieces.push_back(RxEx::makeFromCB([music](std::function<void()> begun) {
            BattleSoundPlayer::Instance()->playBGM(music, [music, begun](bool) {
                if (auto* display = BattleUI::BattleUICtrl::Instance()) display->setDispBGMInfo(music, 3);
                begun();
            });
        }));
    }
    co_await engine::whenAll(pieces);

    for (const Group* group : groups) {
        units.push_back(RxEx::makeFromCB([this, group](std::function<void()> made) {
            setStatus(*group, GroupStatus::WakeUp);
            createEnemeyGroup(*group, std::move(made));
        }));
    }
    co_await engine::whenAll(units);
    addList_.clear();
    if (isGimmick)
        co_await RegularGarbageCollector::unloadResources().run();
    else
        calcNextGroupList();
    isRunning_ = false;
}

void WaveManager::createEnemeyGroup(const Group& group, std::function<void()> callback) {
    const std::string warning = waveTable_->getWarning(group.hash);
    const bool isBoss = !warning.empty() && warning != "none";
    int level = isBoss ? bossLevel_ : zakoLevel_;
    if (level >= 2 && Battle::Instance()->IsEasyMode()) level = (level + 1) / 2;

    const auto members = std::make_shared<WaveGroup>(group.id, group.hash);
    activeGroups_.push_back(members);
    if (group.isRandomBossChoice)
        Battle::Instance()->AreaMan()->FinishCondition().addEnemies(group.members - fewestChosen_);
    Battle::Instance()->LogMan()->DefeatLog().addWaveGroup(members);
    UnitManager::Instance()->generateGroup(
        members, level, isBoss ? bossRound_ : zakoRound_,
        engine::whileAlive(*this, [this, area = areaSerial_, &group, callback](std::shared_ptr<WaveGroup>) {
            if (area != areaSerial_) return; // the area is over
            setStatus(group, GroupStatus::Active);
            runningList_.push_back(&group);
            callback();
        }));
}

// --- the end

void WaveManager::checkWaveEnd() {
    Battle* battle = Battle::Instance();
    AreaManager* area = battle->AreaMan();
    if (battle->IsDemo() || area->CutMan()->IsWaitTargetDestruction()) return;
    AreaFinishCondition& rules = area->FinishCondition();
    if (!rules.update()) return;
    if (rules.IsClearArea()) {
        isCleared_ = true;
    } else if (rules.IsGameOver()) {
        if (!battle->IsOnlineMode() && !area->IsInAction()) return rules.takeBackGameOver();
        UnitManager::Instance()->requestGameOver();
        showFailed();
    }
}

void WaveManager::showFailed() {
    Battle* battle = Battle::Instance();
    auto* effects = BattleFxCtrl::Instance();
    battle->ProgressMan()->stopWarning();
    const bool isTimeOver = battle->AreaMan()->FinishCondition().IsTimeOver();
    if (battle->IsOnlineMode()) {
        effects->leaveWith(isTimeOver ? FxType::TimeOver : FxType::GameOver,
                           [] { Battle::Instance()->end(BattleOutcome::Retired); });
        return;
    }
    battle->AreaMan()->IsInAction(false);
    UnitManager::enemyPause_g = true;
    const auto failed = std::make_shared<BattleUI::Fx::BattleFailed::Param>();
    failed->type = isTimeOver ? FxType::TimeOver : FxType::AllDead;
    failed->isEnableContinue = !battle->IsHighDifficultyMode();
    failed->onContinueWindowClose =
        engine::whileAlive(*this, [this](bool isContinue) { onContinueWindowClose(isContinue); });
    effects->startFx(FxType::Failed, {.param = failed});
}

void WaveManager::onContinueWindowClose(bool isContinue) {
    if (!isContinue) return;
    AreaManager* area = Battle::Instance()->AreaMan();
    auto* units = UnitManager::Instance();
    area->IsInAction(true);
    UnitManager::enemyPause_g = false;
    units->onSingleModeContinue();
    if (auto* score = BattleScore::Instance()) score->onContinue(units->getCurrentPlayer());
    area->FinishCondition().clearContinue();
    area->FinishCondition().IsEnemyAllDead(checkAllDead());
}
