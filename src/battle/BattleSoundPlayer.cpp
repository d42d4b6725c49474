/*
 * Plays a battle's music and lets skills replace it for a while. Calls to playBGM act directly,
 * while changes and returns wait in commandList_. stateIdle takes one command at a time, and the
 * state it enters stays until completion() runs and goes back to idle. isChanged_ says that a
 * skill's music is on, and lastMusicId_ keeps what to return to.
 */
#include "battle/BattleSoundPlayer.h"
#include "app/RegularGarbageCollector.h"
#include "sound/Player.h"

using Sound::Player;
using State = StateMachineBase::FSMBase;

COMPONENT(BattleSoundPlayer)

void BattleSoundPlayer::created() {
    instance_g = this;
    state_.transition(State::state<&BattleSoundPlayer::stateIdle>(this));
}

void BattleSoundPlayer::setup(bool isFade) {
    isEnableChangeFadeMusic_ = isFade;
    isChanged_ = isStoped_ = false;
    lastMusicId_.clear();
}

void BattleSoundPlayer::eachUpdate() { state_.update(); }

static void change(const std::string& musicId, bool isFade, const Player::Callback& callback, bool redo) {
    if (!Player::IsValid()) { // a battle without sound doesn't wait for it
        if (callback) callback(false);
        return;
    }
    isFade ? Player::changeBGMFade(musicId, 1, 1, callback, redo) : Player::playBGM(musicId, callback, redo);
}

void BattleSoundPlayer::playBGM(const std::string& musicId, bool isFade, Callback callback) {
    const std::string current = Player::getPlayingMusicId();
    // Starts only music that isn't playing yet, and only while no skill has changed it. With A
    // playing, a call for B notes A in lastMusicId_ and starts B.
    if (current != musicId && !isChanged_) {
        lastMusicId_ = current;
        return change(musicId, isFade, callback, false);
    }
    if (current != musicId) lastMusicId_ = musicId; // it comes when the skill's own is over
    if (callback) callback(false);
}

void BattleSoundPlayer::stopBGM(float sec) {
    Player::stopBGM(sec);
    // With the change forgotten, playBGM starts its music directly again, and a return command
    // that comes next does nothing.
    isChanged_ = false;
}

// The list comes by value, since a reference could dangle once the coroutine is suspended and the
// caller goes on.
engine::Routine BattleSoundPlayer::loadBGM(std::vector<std::string> bgmList) {
    co_await Player::loadBGM(bgmList).run();
    co_await RegularGarbageCollector::unloadResources().run();
}

// --- changes, one after another

void BattleSoundPlayer::changePlayBGM(const std::string& musicId, Callback callback) {
    commandList_.push_back({false, musicId, std::move(callback), -1});
}
void BattleSoundPlayer::changePlayBGMFixTime(const std::string& musicId, Callback callback, float sec) {
    commandList_.push_back({false, musicId, std::move(callback), sec});
}
void BattleSoundPlayer::changeStopBgm(float stopSec) { commandList_.push_back({true, "", nullptr, stopSec}); }

int BattleSoundPlayer::stateIdle(int signal) {
    if (signal != State::Signal::EXECUTE || commandList_.empty()) return 0;
    nowCommand_ = std::move(commandList_.front());
    commandList_.pop_front();
    state_.transition(nowCommand_.isStop ? State::state<&BattleSoundPlayer::stateReturn>(this)
                                         : State::state<&BattleSoundPlayer::stateChange>(this));
    return 0;
}

int BattleSoundPlayer::stateChange(int signal) {
    // Only entering does the work. Later updates change nothing, so the queue rests until
    // completion() runs.
    if (signal != State::Signal::ENTER) return 0;
    // Only the first of several changes notes what played: from A to B and on to C, the return
    // still goes to A.
    if (!isChanged_) lastMusicId_ = Player::getPlayingMusicId();
    isChanged_ = true;
    change(nowCommand_.musicId, isEnableChangeFadeMusic_, completion(), true);
    return 0;
}

int BattleSoundPlayer::stateReturn(int signal) {
    if (signal == State::Signal::ENTER) changeStopBGMMain(completion(), nowCommand_.sec);
    return 0;
}

BattleSoundPlayer::Callback BattleSoundPlayer::completion() {
    return [self = engine::Ref<BattleSoundPlayer>(this)](bool success) {
        if (!self) return;
        if (auto callback = std::move(self->nowCommand_.callback)) callback(success);
        self->state_.transition(State::state<&BattleSoundPlayer::stateIdle>(self.get()));
    };
}

void BattleSoundPlayer::changeStopBGMMain(Callback callback, float stopSec) {
    // There is nothing to return from, or the return is under way. The callback must run even so,
    // or stateReturn would never go back to idle.
    if (!isChanged_ || isStoped_) return callback(false);
    isStoped_ = true;
    // After a failure isChanged_ stays set unless the wanted music plays already, so a later
    // return can try again.
    const auto stopped = engine::whileAlive(*this, [this, callback](bool success) {
        // Nothing changes where the attack's own is the area's, too.
        if (success || Player::getPlayingMusicId() == lastMusicId_) isChanged_ = false;
        isStoped_ = false;
        // Other music may have been wanted on the way back. A copy, since this notes what played before.
        if (success) playBGM(std::string(lastMusicId_), isEnableChangeFadeMusic_, nullptr);
        callback(success);
    });
    Player::changeBGMFade(lastMusicId_, stopSec, 1, stopped, false);
}
