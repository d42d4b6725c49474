/*
 * Turns events of a battle into spoken lines. Reports are gathered in registSituationTypes_; the
 * current state decides when updateSituation() picks one of them by priority, after which
 * mayPlay() checks pause, chance and the line now running, and play() starts a single voice or a
 * chain of steps. update() must run each frame, since it moves the steps, the waiting time and the
 * states. The states follow battleStart(), battleEnd(), battleRestart() and retryReset(), and
 * common() tells when a line has ended.
 */
#include "battle/NavigatorManager.h"
#include "battle/Battle.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "sound/MirelVoicePlayer.h"
#include "tables/battle/BattlenavigatorcombinationTableAccessor.h"
#include "tables/battle/BattlenavigatorsituationTableAccessor.h"
#include "tables/battle/Battlenavigatorvoice001TableAccessor.h"

using Sound::MirelVoicePlayer;
using State = StateMachineBase::FSMBase;

namespace BattleNavigator {

// Needs a running battle with its area manager. The clock for the pauses, the time limit and the
// target to destroy are read through it.
static const AreaFinishCondition& rules() { return Battle::Instance()->AreaMan()->FinishCondition(); }

NavigatorManager::NavigatorManager() = default;
NavigatorManager::~NavigatorManager() = default;

void NavigatorManager::initialize(bool isTutorial, Callback loadCompleted) {
    // A second call keeps the instance and what it remembers, and runs only the setup again.
    if (!instance_g) instance_g = std::make_unique<NavigatorManager>();
    instance_g->setup(isTutorial, std::move(loadCompleted));
}

void NavigatorManager::release() { instance_g.reset(); }

void NavigatorManager::setup(bool isTutorial, Callback loadCompleted) {
    isTutorial_ = isTutorial;
    const auto table = Singleton<BattlenavigatorsituationTableAccessor>::Instance();
    for (base::Hash row : table->HashKeys()) {
        Situation situation{table->getFirstPriority(row),
                            table->getCategory(row),
                            table->getSecondPriority(row),
                            table->getPlayRatio(row),
                            table->getIgnoreTime(row),
                            table->getVoiceIds(row).toArray(),
                            table->getCombinations(row).toArray(),
                            {}};
        for (uint32_t type : table->getOverrideTypes(row)) situation.overrideTypes.insert(type);
        // Rows with nothing to say are left out, so find() gives null for them. play() relies on
        // this: it takes a remainder by the number of choices, which must not be 0.
        if (!situation.voiceIds.empty() || !situation.combinations.empty())
            situationData_[SituationType(table->getSituationType(row))] = std::move(situation);
    }
    state_.transition(isTutorial ? State::state<&NavigatorManager::stateTutorial>(this)
                                 : State::state<&NavigatorManager::stateBattleStart>(this));
    const auto voices = MirelVoicePlayer::Instance();
    // Without a voice player the callback comes at once, so whoever waits for the loading still
    // goes on.
    voices ? voices->loadVoiceAsset(NAVIGATOR_ACB_FILE_NAME, loadCompleted) : loadCompleted();
}

void NavigatorManager::update() {
    // Steps move before the states. A chain that a state begins in this frame therefore gets its
    // first step in the next update at the earliest.
    updateSteps(static_cast<float>(engine::Time::delta()));
    state_.update();
}

// Times of an area, whose clock begins anew with the next one.
void NavigatorManager::forgetTimes() {
    // 0 stands for never spoken. An old time would silence a situation for too long: spoken at 80
    // and asked at 5 on the new clock, -75 seconds would have passed, which is less than any
    // pause.
    for (auto& [type, situation] : situationData_) situation.lastPlayTime = 0;
}

void NavigatorManager::battleStart() {
    forgetTimes();
    state_.call(START_BATTLE);
}

void NavigatorManager::retryReset() {
    forgetTimes();
    // With continueTimeBuffer_ back at 0, the first continue of the new try is noticed again. The
    // flags below are lowered so that the warnings about hit points and time can be given once
    // more.
    delayTime_ = continueTimeBuffer_ = 0;
    isPlayHPVoices_ = {};
    isPlayQuestTimeVoices_ = {};
    registSituationTypes_.clear();
    state_.call(RETRY_BATTLE);
}

// --- what happens

void NavigatorManager::registerSituation(SituationType type) {
    if (isTutorial_) return;
    registSituationTypes_.push_back(type);
    // Only the first report starts the wait; later ones join it without making it longer. In
    // stateBattle, reports at 0, 0.2 and 0.4 seconds are judged together at about 0.5. The other
    // states don't wait for it.
    if (delayTime_ <= 0) delayTime_ = NAVIGATOR_VOICE_DELAY_TIME;
}

void NavigatorManager::startStageTiming(int areaNumber) {
    if (areaNumber == 1) registerSituation(SituationType::StartQuest);
}
void NavigatorManager::startAreaTiming(int areaNumber) {
    // Area 1 is left to startStageTiming(), or the start would be reported twice. Area 0 counts as
    // the start of the quest, area 2 and later ones as a new wave.
    if (areaNumber != 1) registerSituation(areaNumber < 1 ? SituationType::StartQuest : SituationType::StartQuestWave);
}

void NavigatorManager::enemyAppearanceTiming(int enemyType, const std::string&, const std::string&) {
    using Type = EnemyParams::Type;
    const Type type = Type(enemyType);
    if (type == Type::MBossBody) registerSituation(SituationType::MiddleBossAppearance);
    if (type == Type::LBossBody || type == Type::LBossTransform) registerSituation(SituationType::LargeBossAppearance);
}

void NavigatorManager::defeatedBossTiming(const std::string& enemyId) {
    const auto& target = rules().DestroyTargetInfo();
    // The defeat being reported is counted on top of Count(). With Num() 3 this is true from a
    // Count() of 2 on, provided that the fallen enemy is the target.
    const bool isTarget = target.IsValid() && target.Target() == enemyId && target.Num() <= target.Count() + 1;
    registerSituation(isTarget ? SituationType::DefeatedTarget : SituationType::DefeatedAll);
}

void NavigatorManager::defeatedBossParts(bool, const EnemyParams* params) {
    if (params && EnemyParams::isBossPartsType(params->type) && !params->targetNodes.empty())
        registerSituation(SituationType::DefeatedTargetParts);
}

void NavigatorManager::checkHitPoints() {
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    if (!player) return;
    // Each threshold reports once on the way down and is armed again when the ratio rises above
    // it. A fall from 60 to 20 percent in one frame reports both, and the priorities then choose.
    // The index is also the offset from HP50PercentLess, so the two values must stay neighbours.
    for (int i = 0; i < 2; i++) {
        bool& isTold = isPlayHPVoices_[static_cast<size_t>(i)];
        const bool isBelow = player->getHitPointRatio() <= (i == 0 ? 0.5f : 0.25f);
        if (isBelow && !isTold) registerSituation(SituationType(int(SituationType::HP50PercentLess) + i));
        isTold = isBelow;
    }
}

void NavigatorManager::checkQuestTime() {
    const auto& limit = rules().LimitTimeInfo();
    if (!limit.IsValid()) return;
    // A continue raises ContinueTime(), and the warnings may then come again as the time runs down
    // anew.
    if (limit.ContinueTime() > continueTimeBuffer_) {
        continueTimeBuffer_ = limit.ContinueTime();
        isPlayQuestTimeVoices_ = {};
    }
    // The order must match QuestTime001 to QuestTime007, since the index is added to the first of
    // them: 5 seconds has index 2 and reports QuestTime003.
    static constexpr float steps[] = {30, 10, 5, 4, 3, 2, 1};
    for (size_t i = 0; i < std::size(steps); i++) {
        // Each step is reached one second early, the one for 30 seconds at 31 and the one for 5 at
        // 6. The stored flag keeps it from being reported again in the following frames.
        const bool isBelow = limit.RemainingTime() <= steps[i] + 1;
        if (isBelow && !isPlayQuestTimeVoices_[i])
            registerSituation(SituationType(int(SituationType::QuestTime001) + int(i)));
        isPlayQuestTimeVoices_[i] = isBelow;
    }
}

// --- which line is spoken

NavigatorManager::Situation* NavigatorManager::find(SituationType type) {
    const auto found = situationData_.find(type);
    return found == situationData_.end() ? nullptr : &found->second;
}

bool NavigatorManager::isWithinIgnoringTime(const Situation& situation) const {
    // With a pause of 10 and a line spoken at 20, the situation is silent until the area's clock
    // shows 30. An ignoreTime of 0 or less means no pause.
    return situation.ignoreTime > 0 && situation.lastPlayTime != 0 &&
           situation.ignoreTime > rules().LimitTimeInfo().RawElapsedTime() - situation.lastPlayTime;
}

// The first priority chooses the category, the second one the line. Of equal ones the later counts.
void NavigatorManager::updateSituation() {
    // The list is emptied before the choice, so reports that lose are dropped and not saved for a
    // quieter moment.
    const std::vector<SituationType> types = std::exchange(registSituationTypes_, {});
    SituationType best = SituationType::None;
    Situation* chosen = nullptr;
    // Take A (first 5, category 1, second 1), B (5, 2, 0) and C (3, 2, 4), in this order. The
    // first pass ends at B, the later of the two highest. The second looks only into category 2
    // and moves on to C, whose second priority is 4. A negative first priority is never chosen.
    const auto choose = [&](int Situation::* priority, int from, const Situation* like) {
        int highest = from;
        for (SituationType type : types) {
            Situation* each = find(type);
            if (!each || isWithinIgnoringTime(*each) || each->*priority < highest) continue;
            if (like && each->category != like->category) continue;
            highest = each->*priority;
            best = type;
            chosen = each;
        }
    };
    choose(&Situation::firstPriority, 0, nullptr);
    if (!chosen) return;
    choose(&Situation::secondPriority, chosen->secondPriority, chosen);
    if (mayPlay(*chosen, best)) play(*chosen);
}

// By chance, and if nothing stands above it. It also ends what it may cut short.
bool NavigatorManager::mayPlay(Situation& situation, SituationType type) {
    if (isWithinIgnoringTime(situation) || situation.playRatio <= 0) return false;
    // A ratio of 1 or more skips the draw, and one of 0 or less has already been turned away.
    if (situation.playRatio < 1 && situation.playRatio < engine::Random::value()) return false;
    // It is the row of the running line that names the types allowed to cut it short, not the row
    // of the new one. Without such an entry the new line is given up, as nothing queues it.
    if (currentPlayingData_ && currentPlayingData_->overrideTypes.contains(static_cast<uint32_t>(type))) stop();
    return !isPlayingNaviVoice();
}

static std::string cueOf(base::Hash voiceId) {
    return Singleton<Battlenavigatorvoice001TableAccessor>::Instance()->getVoiceId(voiceId);
}

void NavigatorManager::play(Situation& situation) {
    const size_t voices = situation.voiceIds.size(), all = voices + situation.combinations.size();
    // One index runs over both lists, single voices first. With 2 voices and 3 combinations, 0 and
    // 1 are voices and 2 to 4 are combinations.
    const size_t chosen = static_cast<size_t>(engine::Random::range(0, 100)) % all;
    if (chosen >= voices) {
        playSteps(stepsOf(situation.combinations[chosen - voices]));
        return onPlayed(situation);
    }
    const auto player = MirelVoicePlayer::Instance();
    const std::string cue = cueOf(situation.voiceIds[chosen]);
    voiceHandle_ =
        player && !cue.empty() ? player->playVoice(NAVIGATOR_ACB_FILE_NAME, cue, NAVIGATOR_VOICE_PLAYER_ID) : -1;
    // A voice that didn't start leaves the pause and the current line untouched, so the situation
    // can be chosen again soon. A combination counts as played as soon as its steps are set.
    if (voiceHandle_ != -1) onPlayed(situation);
}

void NavigatorManager::onPlayed(Situation& situation) {
    currentPlayingData_ = &situation;
    situation.lastPlayTime = rules().LimitTimeInfo().RawElapsedTime();
}

void NavigatorManager::playSituationSpecialVoice(SituationType situation, const std::string& voiceId, float delay,
                                                 float afterDelay, const std::string& cueSheet) {
    Situation* data = find(situation);
    // This way skips the gathering and its wait, but not the pause, the chance and the line now
    // running. The situation also needs a row of its own in the table.
    if (!data || cueSheet.empty() || !mayPlay(*data, situation) || voiceId.empty()) return;
    std::vector<Step> steps{{delay, voiceId, cueSheet}};
    // The last step has no cue and merely lets time pass. Until it is through,
    // isPlayingNaviVoice() stays true, which holds back other lines and the callback for the end.
    if (afterDelay > 0) steps.push_back({afterDelay, "", ""});
    playSteps(std::move(steps));
    onPlayed(*data);
}

void NavigatorManager::setSituationPlayCompleatedCallback(SituationType situation, Callback callback) {
    // An empty callback or a situation without a row changes nothing; a callback set earlier
    // stays.
    if (Situation* data = callback ? find(situation) : nullptr) data->playCompletedCallback = std::move(callback);
}

// --- lines that are put together

std::vector<NavigatorManager::Step> NavigatorManager::stepsOf(base::Hash combination) const {
    const auto table = Singleton<BattlenavigatorcombinationTableAccessor>::Instance();
    std::vector<Step> steps;
    // False: the line ends here. A type that nobody knows leaves out its part alone.
    const auto add = [&](const auto& playType, const auto& delay, const auto& voiceIds) {
        enum { None, Random, Sequential };
        const int type = playType(combination);
        if (type == None) return false;
        if (type != Random && type != Sequential) return true;
        const std::vector<base::Hash> voices = voiceIds(combination).toArray();
        // A known type without voices ends the line as well, and the parts after it are not asked
        // for.
        if (voices.empty()) return false;
        const size_t chosen = static_cast<size_t>(engine::Random::range(0, 100)) % voices.size();
        steps.push_back({delay(combination), cueOf(voices[chosen]), NAVIGATOR_ACB_FILE_NAME});
        return true;
    };
    (void)(add(table->getPlayType01, table->getDelayTime01, table->getVoiceIds01) &&
           add(table->getPlayType02, table->getDelayTime02, table->getVoiceIds02) &&
           add(table->getPlayType03, table->getDelayTime03, table->getVoiceIds03) &&
           add(table->getPlayType04, table->getDelayTime04, table->getVoiceIds04));
    return steps;
}

void NavigatorManager::playSteps(std::vector<Step> steps) {
    steps_.assign(steps.begin(), steps.end());
    stepTime_ = steps.empty() ? 0 : steps.front().delay;
}

// A step begins its delay after the end of the one before.
void NavigatorManager::updateSteps(float deltaTime) {
    const auto player = MirelVoicePlayer::Instance();
    // While a voice sounds the delay stands still, so it counts from the voice's end and not from
    // its start.
    if (steps_.empty() || (voiceHandle_ != -1 && player && player->isPlayVoice(voiceHandle_))) return;
    if (stepTime_ > 0) {
        // The frame in which the delay runs out only counts down; the step itself starts in the
        // next update.
        stepTime_ -= deltaTime;
        return;
    }
    const Step step = steps_.front();
    steps_.pop_front();
    stepTime_ = steps_.empty() ? 0 : steps_.front().delay;
    voiceHandle_ =
        player && !step.cue.empty() ? player->playVoice(step.cueSheet, step.cue, NAVIGATOR_VOICE_PLAYER_ID) : -1;
}

// currentPlayingData_ is kept. If no new line takes its place, common() finds silence and still
// calls the callback of the line that was cut.
void NavigatorManager::stop() {
    if (const auto player = MirelVoicePlayer::Instance(); player && voiceHandle_ != -1) player->stopVoice(voiceHandle_);
    voiceHandle_ = -1;
    steps_.clear();
}

bool NavigatorManager::isPlayingNaviVoice() const {
    const auto player = MirelVoicePlayer::Instance();
    return !steps_.empty() || (voiceHandle_ != -1 && player && player->isPlayVoice(voiceHandle_));
}

// --- states

void NavigatorManager::common(int signal) {
    // Reports don't outlive the state they were made in, so the next one starts without leftovers.
    if (signal == State::Signal::EXIT) registSituationTypes_.clear();
    if (signal == RETRY_BATTLE) state_.transition(State::state<&NavigatorManager::stateBattleStart>(this));
    if (signal != State::Signal::EXECUTE || !currentPlayingData_ || isPlayingNaviVoice()) return;
    // The callback is copied and the pointer cleared before the call. So it comes once for each
    // played line, and a line that the callback itself starts isn't forgotten afterwards.
    if (const Callback callback = currentPlayingData_->playCompletedCallback) {
        currentPlayingData_ = nullptr;
        callback();
    }
}

// Before the waves everything is said at once, as after them.
int NavigatorManager::stateBattleStart(int signal) {
    if (signal == State::Signal::EXECUTE && !registSituationTypes_.empty()) updateSituation();
    if (signal == START_BATTLE) state_.transition(State::state<&NavigatorManager::stateBattle>(this));
    common(signal);
    return 0;
}

int NavigatorManager::stateBattle(int signal) {
    if (signal == State::Signal::EXECUTE) {
        // Both checks run before the wait is counted, so what they report starts the half second
        // in this same frame. The wait shrinks only while something has been reported.
        checkQuestTime();
        checkHitPoints();
        if (!registSituationTypes_.empty() && (delayTime_ -= static_cast<float>(engine::Time::delta())) <= 0) {
            delayTime_ = 0;
            updateSituation();
        }
    }
    if (signal == END_BATTLE) state_.transition(State::state<&NavigatorManager::stateBattleEnd>(this));
    common(signal);
    return 0;
}

int NavigatorManager::stateBattleEnd(int signal) {
    if (signal == State::Signal::EXECUTE && !registSituationTypes_.empty()) updateSituation();
    // Of the three battle states only this one listens to RESTART_BATTLE, just as START_BATTLE and
    // END_BATTLE each count in one state. RETRY_BATTLE works in all three, through common().
    if (signal == RESTART_BATTLE) state_.transition(State::state<&NavigatorManager::stateBattleStart>(this));
    common(signal);
    return 0;
}

}
