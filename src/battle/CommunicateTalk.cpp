/*
 * Starts short scenes during an area once their conditions are met. setup() opens the stage's
 * table, setupArea() puts the rows of one area into activeList_, and eachUpdate() moves those that
 * are due into talkQueue_. The state machine alternates between a pause in phaseWait and
 * phaseMain, where executeTalk() hands the front talk to the scenario player. That talk stays in
 * the queue until onFinish removes it.
 */
#include "battle/CommunicateTalk.h"
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/ScenarioPlayerBattle.h"
#include "battle/areas/WaveManager.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/UICutInCtrl.h"
#include "core/time/AppTime.h"
#include "tables/battle/Ctalk_ConditionTableAccessor.h"

using State = StateMachineBase::FSMBase;

COMPONENT(CommunicateTalk)

CommunicateTalk::CommunicateTalk() = default;
// Defined here because the header only declares the table's class, and unique_ptr needs the
// complete type to delete it.
CommunicateTalk::~CommunicateTalk() = default;

void CommunicateTalk::created() { state_.transition(State::state<&CommunicateTalk::phaseWait>(this)); }

void CommunicateTalk::setup(const std::string& conditionFile) {
    isSetup_ = !conditionFile.empty();
    commTable_ = isSetup_ ? std::make_unique<Ctalk_ConditionTableAccessor>(conditionFile, false) : nullptr;
}

// Talks of the last area that nobody has heard yet go on waiting.
void CommunicateTalk::setupArea(int area) {
    isReady_ = false;
    if (!isSetup_) return;
    activeList_.clear();
    for (const std::string& row : commTable_->Keys())
        if (static_cast<int>(commTable_->getArea(row)) == area)
            activeList_.push_back({row, commTable_->getScriptFile(row), commTable_->getScriptLabel(row)});
    isReady_ = true;
}

void CommunicateTalk::clearArea() {
    if (auto* player = Battle::Instance()->ScenarioBattle()) player->stop(false);
    isReady_ = false;
}

void CommunicateTalk::clearStage() {
    // Has to come before the queue is emptied: if stopping the scene ran onFinish while isExecute_
    // was still set, it would pop from an empty queue.
    clearArea();
    talkQueue_.clear();
    isExecute_ = isRunning_ = false;
}

void CommunicateTalk::eachUpdate() {
    const WaveManager* waves = isSetup_ && isReady_ ? WaveManager::Instance() : nullptr;
    // The pause in phaseWait stands still meanwhile, as state_ isn't updated either.
    if (!waves || !waves->IsReady() || waves->IsWarning()) return;
    // The predicate also does the queueing. It is asked exactly once for each talk, so none is
    // queued twice.
    std::erase_if(activeList_, [this](const Talk& talk) {
        const bool isDue = this->isDue(talk);
        if (isDue) talkQueue_.push_back(talk);
        return isDue;
    });
    state_.update();
}

bool CommunicateTalk::isDue(const Talk& talk) const {
    using Status = WaveManager::GroupStatus;
    // eachUpdate() has already made sure that there is an instance.
    const WaveManager& waves = *WaveManager::Instance();
    const std::string condition = commTable_->getCheck_func(talk.id), arg = commTable_->getArg1(talk.id);
    const auto is = [&](Status status) { return waves.getGroupStatus(base::hashName(arg)) == status; };
    if (condition == "startGame") return waves.IsStarted();
    if (condition == "destroyWave" || condition == "destroyGroup") return is(Status::Dead);
    if (condition == "activateWave") return is(Status::Active);
    // A talk with an unknown condition never comes due and stays in activeList_ until the next
    // setupArea() drops it.
    if (condition != "areaPlayTime") return false;
    const std::optional<float> seconds = base::tryParse<float>(arg);
    // Until the fight begins the clock may still stand where the last one has ended.
    return seconds && waves.IsStarted() && *seconds <= Common::AppTime::Instance()->AreaPlayTime();
}

int CommunicateTalk::phaseWait(int signal) {
    if (signal == State::Signal::ENTER) waitTimer_ = 2;
    // Time is taken off on EXECUTE only. A talk that comes due just after the pause began waits
    // for about two seconds.
    if (signal == State::Signal::EXECUTE && (waitTimer_ -= Common::AppTime::DeltaTime()) <= 0)
        state_.transition(State::state<&CommunicateTalk::phaseMain>(this));
    return 0;
}

int CommunicateTalk::phaseMain(int signal) {
    if (signal == State::Signal::EXECUTE && !executeTalk())
        state_.transition(State::state<&CommunicateTalk::phaseWait>(this));
    return 0;
}

// False: there is nothing to say.
bool CommunicateTalk::executeTalk() {
    if (isExecute_) return true;
    auto* player = Battle::Instance()->ScenarioBattle();
    if (player->IsPlaying()) return true; // what the area's script says is heard out
    // Stays true between two queued talks and turns false only when the queue is found empty here,
    // or in clearStage().
    isRunning_ = !talkQueue_.empty();
    if (!isRunning_) return false;
    // Set before the request, so that a scene that ended within request() could clear it. Set
    // afterwards, it would stay on and hold up the talks behind it.
    isExecute_ = true;
    Scenario::ScenarioPlayerBattle::Request talk;
    talk.scriptId = talkQueue_.front().file;
    talk.labelId = talkQueue_.front().label;
    talk.texManager = Battle::Instance()->TexClusterManager();
    if (auto* display = BattleUI::BattleUICtrl::Instance())
        talk.layouterParent = display->UICutInCtrl() ? display->UICutInCtrl()->object() : nullptr;
    talk.isComeback = true;
    talk.onFinish = engine::whileAlive(*this, [this] {
        // clearStage() has emptied the queue in the meantime, so there is nothing to pop.
        if (!isExecute_) return;
        talkQueue_.pop_front();
        isExecute_ = false;
    });
    player->request(std::move(talk));
    return true;
}
