/*
 * Chooses and plays the voice lines of the player's units in battle. Most event methods name a
 * situation and go through playVoiceCurrentUnit to playVoice, which weighs chance and priority;
 * lines given by name go to playVoiceDirect and skip both. A line for a unit that has just come in
 * waits in the delay fields until update plays it. The instance and the situation table come from
 * initialize, and setupActressVoice must then run for the units in the order of their ListIndex,
 * because that number picks the slot in units_.
 */
#include "battle/UnitVoiceManager.h"
#include "base/Format.h"
#include "battle/NavigatorManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "sound/MirelVoicePlayer.h"
#include "tables/scenario/Actress_VoiceTableAccessor.h"
#include "tables/scenario/Actress_Voice_SituationTableAccessor.h"

using Sound::MirelVoicePlayer;

void UnitVoiceManager::initialize() {
    if (!instance_g) instance_g = std::make_unique<UnitVoiceManager>();
    const auto table = Singleton<Actress_Voice_SituationTableAccessor>::Instance();
    // Rows are stored by situation, so if two share one, the later row replaces the earlier.
    for (base::Hash row : table->HashKeys())
        instance_g->situations_[SituationType(table->getSituationType(row))] = {
            table->getPriority(row), table->getPlayRatio(row), table->getVoiceIds(row).toArray()};
}

void UnitVoiceManager::setupActressVoice(base::Hash voiceId, std::function<void()> loadCompleatCallback) {
    // The slot is added before the early return, so that a unit without a voice, or with one
    // already entered, still takes its place and the later indexes stay right.
    units_.emplace_back();
    const auto player = MirelVoicePlayer::Instance();
    if (!voiceId.value || actresses_.contains(voiceId)) return loadCompleatCallback();
    const auto table = Singleton<Actress_VoiceTableAccessor>::Instance();
    actresses_[voiceId] = {table->getBattleAcbFile(voiceId), table->getVoiceIdentifier(voiceId)};
    player ? player->loadVoiceAsset(voiceId, MirelVoicePlayer::AssetType::Battle, loadCompleatCallback)
           : loadCompleatCallback();
}

// The character answers the navigator.
void UnitVoiceManager::preSetup() {
    using BattleNavigator::NavigatorManager, BattleNavigator::SituationType;
    auto* navigator = NavigatorManager::Instance();
    if (!navigator) return;
    // The callbacks look up instance_g when they run, not now, so they do nothing if it is empty
    // by then.
    navigator->setSituationPlayCompleatedCallback(SituationType::StartQuest, [] {
        if (instance_g) instance_g->stageStart();
    });
    navigator->setSituationPlayCompleatedCallback(SituationType::AreaClear, [] {
        if (instance_g) instance_g->areaClear();
    });
}

UnitVoiceManager::Unit* UnitVoiceManager::unitOf(int index) {
    return index >= 0 && index < static_cast<int>(units_.size()) ? &units_[static_cast<size_t>(index)] : nullptr;
}

static bool isPlaying(int handle) {
    const auto player = MirelVoicePlayer::Instance();
    return handle != -1 && player && player->isPlayVoice(handle);
}

// --- by situation

int UnitVoiceManager::playVoice(base::Hash actressId, SituationType situationType, int index) {
    const auto actress = actresses_.find(actressId);
    const auto situation = situations_.find(situationType);
    Unit* unit = unitOf(index);
    // -1 stands for "nothing was played" here and in the methods that pass this result on.
    if (!isEnableVoice_ || actress == actresses_.end() || situation == situations_.end() || !unit) return -1;
    const auto& [priority, ratio, patterns] = situation->second;
    // The ratio is a chance: 0 or less never plays and 1 or more always passes. At 0.3, a draw of
    // 0.5 stays silent and one of 0.2 goes on.
    if (ratio <= 0 || (ratio < 1 && ratio < engine::Random::value())) return -1;
    const auto player = MirelVoicePlayer::Instance();
    if (isPlaying(unit->voiceHandle)) {
        // Only a higher priority cuts the unit's own running line: against a running 3, another 3
        // is dropped and a 4 takes over. Lines of other units are not stopped.
        if (priority <= unit->priority) return -1;
        player->stopVoice(unit->voiceHandle);
    }
    // The draw is wrapped to the number of patterns: with 3 of them, 500 gives index 2. Without
    // patterns or a word for the actress, the name stays empty.
    std::string voice;
    if (!patterns.empty() && !actress->second.word.empty())
        voice = base::format(patterns[static_cast<size_t>(engine::Random::range(0, 1000)) % patterns.size()],
                             actress->second.word);
    unit->priority = priority;
    unit->voiceHandle = player ? player->playVoice(actress->second.cueSheet, voice, index) : -1;
    current_ = unit;
    // A line that gets this far replaces the one still waiting in the delay fields, while the
    // refusals above leave that one alone.
    resetDelayData();
    return unit->voiceHandle;
}

static base::Hash actressOf(const UnitBase* unit) {
    return unit && unit->MainCtrl() ? unit->MainCtrl()->ExActressId : base::Hash();
}

int UnitVoiceManager::playVoiceUnit(const UnitBase* unit, SituationType situationType) {
    return unit ? playVoice(actressOf(unit), situationType, unit->ListIndex) : -1;
}

void UnitVoiceManager::playVoiceCurrentUnit(SituationType type, const UnitBase* execUnit) {
    const auto* units = UnitManager::Instance();
    const UnitBase* player = units ? units->getCurrentPlayer() : nullptr;
    // No execUnit means the current player's unit. An event of any other unit is ignored, so only
    // the unit being played speaks.
    if (!execUnit || execUnit == player) playVoiceUnit(player, type);
}

void UnitVoiceManager::useActiveSkill(int buttonType, const UnitBase* unit) {
    if (buttonType == 1) playVoiceCurrentUnit(SituationType::ArmSkill, unit);
    if (buttonType == 2) playVoiceCurrentUnit(SituationType::LegSkill, unit);
}

void UnitVoiceManager::receiveSkillBuff(const UnitBase* unit, int infoType) {
    constexpr int withActiveSkill = 4;
    // infoType is a set of bits: 6 contains 4 and plays, 3 does not.
    if (infoType & withActiveSkill) playVoiceCurrentUnit(SituationType::OtherUseBuff, unit);
}

void UnitVoiceManager::unitChangeOut(bool isDead) {
    const bool isReplaced = isDead && !UnitManager::Instance()->isAllDeadPlayerUnit();
    playVoiceCurrentUnit(isReplaced ? SituationType::Dead : SituationType::UnitChangeOut);
}

void UnitVoiceManager::shortAttack(const UnitBase* unit, int atkType, int commandType, int commandId) {
    constexpr int special = 2;
    if (atkType == special || commandType < 1 || commandType > 5) return;
    // Commands 1 to 5 get here. An id of 2 gives the S line, an id of 3 the L line.
    playVoiceCurrentUnit(commandId < 3 ? SituationType::ShortAttackS : SituationType::ShortAttackL, unit);
}

void UnitVoiceManager::longAttack(const UnitBase* unit, int commandType) {
    if (!ShotDefine::isShotCategoryCommandId(commandType)) return;
    const bool isCharged = ShotCommandType(commandType) == ShotCommandType::Charge;
    playVoiceCurrentUnit(isCharged ? SituationType::LongAttackL : SituationType::LongAttackS, unit);
}

void UnitVoiceManager::receiveDamage(float damage, const UnitBase* unit) {
    if (!unit) return;
    const float share = damage / unit->getMaxHitPoint();
    // The larger threshold has to be tested first, since a share that reaches DAMAGE_L would pass
    // the test for DAMAGE_M too. Anything below both, even no damage, gives DamageS.
    playVoiceCurrentUnit(share >= DAMAGE_L   ? SituationType::DamageL
                         : share >= DAMAGE_M ? SituationType::DamageM
                                             : SituationType::DamageS,
                         unit);
}

void UnitVoiceManager::HPLessPercent(const UnitBase* unit) {
    Unit* data = unit && unit->isAlive ? unitOf(unit->ListIndex) : nullptr;
    if (!data) return;
    const bool isLow = unit->getHitPointRatio() <= HP_PERCENT;
    if (isLow && !data->isHPLessPlayed) playVoiceCurrentUnit(SituationType::HPLess, unit);
    // The flag makes the line play on the way down only, not on each call while the hit points
    // stay low. It is set even if the line was refused, so the next chance comes after the ratio
    // has been seen above HP_PERCENT again.
    data->isHPLessPlayed = isLow;
}

void UnitVoiceManager::stepMove(const UnitBase* unit, int direction) {
    if (direction == 0 || direction == 1) playVoiceCurrentUnit(SituationType::StepMove, unit);
}

// --- a moment later

void UnitVoiceManager::unitChangeIn() {
    delayTime_ = DELAY_VOICE_TIME;
    // The unit is fixed now, not when the line plays, so the change of player must be done before
    // this call.
    delayUnit_ = UnitManager::Instance()->getCurrentPlayer();
    delaySituType_ = SituationType::UnitChangeIn;
}

// The time is left as it is: without a situation it just runs out in update and nothing is played.
void UnitVoiceManager::resetDelayData() {
    delayUnit_ = nullptr;
    delaySituType_ = SituationType::None;
}

// She speaks as soon as the other one is silent.
void UnitVoiceManager::update(float deltatime) {
    // True only if the last speaker had a real handle and it has finished. If nobody has spoken or
    // the last line failed, the full delay passes.
    const bool isOtherSilent = current_ && current_->voiceHandle != -1 && !isPlaying(current_->voiceHandle);
    const bool isWaiting = delaySituType_ != SituationType::None;
    // The line plays on the first call that finds the time used up. With 0.02 left and steps of
    // 0.016, two calls bring it to 0.004 and -0.012, and the third one speaks.
    if (delayTime_ > 0 && !(isWaiting && isOtherSilent)) {
        delayTime_ -= deltatime;
        return;
    }
    delayTime_ = 0;
    if (isWaiting) playVoiceUnit(delayUnit_, delaySituType_);
    // Needed even after playVoiceUnit, because a refused line leaves the fields set and would be
    // tried again at each update.
    resetDelayData();
}

// --- by name

void UnitVoiceManager::playVoiceSPSkillEvent(const UnitBase* unit, const std::string& voiceIdPattern) {
    Unit* data = unit && unit->MainCtrl() ? unitOf(unit->ListIndex) : nullptr;
    if (!data) return;
    // This line takes precedence over whatever the unit is saying, so the running one is stopped
    // without a look at its priority.
    if (data->voiceHandle > 0) {
        if (const auto player = MirelVoicePlayer::Instance()) player->stopVoice(data->voiceHandle);
        data->voiceHandle = -1;
    }
    const auto actress = actresses_.find(actressOf(unit));
    playVoiceDirectUnit(unit, base::format(voiceIdPattern, actress == actresses_.end() ? "" : actress->second.word));
}

int UnitVoiceManager::playVoiceDirectUnit(const UnitBase* unit, const std::string& voiceId) {
    // Drops the waiting line first, so it goes even if there is no unit or the direct line can't
    // be played.
    resetDelayData();
    return unit ? playVoiceDirect(voiceId, actressOf(unit), unit->ListIndex) : -1;
}

int UnitVoiceManager::playVoiceDirect(const std::string& voiceId, base::Hash actressId, int index) {
    const auto actress = actresses_.find(actressId);
    const auto player = MirelVoicePlayer::Instance();
    if (!isEnableVoice_ || voiceId.empty() || actress == actresses_.end() || !unitOf(index) || !player) return -1;
    // The handle goes to the caller only and isn't kept in the unit's slot. So playVoice and
    // update don't notice this line, and a later situation won't stop it. The index is merely
    // checked, and the player gets -1 in its place.
    return player->playVoice(actress->second.cueSheet, voiceId, -1);
}
