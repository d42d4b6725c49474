/*
 * Passes calls for music and sound effects on to one core player, which setup() fetches from
 * Configs and keeps once it reports that it is ready. Questions go through ask(), which has a
 * neutral answer for the time without a core, and orders through tell(), which then drops them.
 * Callers therefore needn't check IsValid() before each call. Callbacks that arrive during a setup
 * wait in waiting_g and are called together at its end. The state is static and has no lock, so it
 * is shared by all callers.
 */
#include "sound/Player.h"
#include "app/Configs.h"
#include "engine/Math.h"
#include "engine/files/Preferences.h"
#include "sound/CorePlayerAdx.h"

namespace Sound {

using engine::Stream;
using engine::Unit;

// Set only when a setup succeeds, so a core that is still starting gets no calls through ask() or
// tell().
static engine::Ref<CorePlayer> coreInstance_g;
// Not being empty is also the sign that a setup is running, so even an empty callback has to be
// put in.
static std::vector<std::function<void()>> waiting_g; // for the setup that runs

bool Player::IsValid() { return bool(coreInstance_g); }
// Callbacks still waiting are dropped without being called.
void Player::clear() {
    coreInstance_g = nullptr;
    waiting_g.clear();
}

void Player::setup(std::function<void()> callback) {
    // A setup is running: join it rather than start a second core.
    if (!waiting_g.empty()) return waiting_g.push_back(std::move(callback));
    // Null has two meanings here: the core is there already, or Configs has none to give. In both
    // cases there is nothing to wait for, and the callback runs before setup() returns.
    const engine::Ref<CorePlayer> core = coreInstance_g ? nullptr : Configs::SoundCorePlayer();
    if (!core) {
        if (callback) callback();
        return;
    }
    // Must come before core->setup(): if that answers during the call, the callback has to be in
    // the list already.
    waiting_g.push_back(std::move(callback));
    core->setup(
        [core](bool isReady) {
            if (isReady && core) {
                // Speaks to the core directly, because setBGMVolume() of this class would find
                // coreInstance_g still null and do nothing. A volume that was never saved starts
                // at 1.
                core->setBGMVolume(engine::Preferences::getFloat(PP_BGM_VOLUME_KEY_NAME, 1));
                core->setSeVolume(engine::Preferences::getFloat(PP_SE_VOLUME_KEY_NAME, 1));
                coreInstance_g = core;
            }
            // The list is emptied before the calls, so a callback may call setup() again: after a
            // success it is answered at once, after a failure it starts a new attempt instead of
            // joining the finished one.
            for (const auto& told : std::exchange(waiting_g, {}))
                if (told) told();
        },
        clear);
}

Stream<Unit> Player::setupAsObservable() {
    return Stream<Unit>::create([](engine::Observer<Unit> observer) {
        // Yields after a failed setup too, so the value doesn't promise sound; IsValid() tells.
        // The subscription returned is empty, so ending it doesn't take the callback out of
        // waiting_g.
        setup([observer] { observer.yield({}); });
        return engine::Subscription();
    });
}

// What the core player answers, or the neutral value.
template <class T, class F>
static T ask(T neutral, F&& question) {
    // The type of `neutral` is the type of the result, and the core's answer is converted to it.
    // BGMVolume() therefore passes 0.f: with a plain 0, a volume of 0.5 would come back as 0.
    return coreInstance_g ? T(question(*coreInstance_g)) : std::move(neutral);
}
template <class F>
static void tell(F&& order) {
    // Nothing is kept for later: a setBGMVolume(0.3f) before setup has ended is lost, and setup
    // then applies the saved volume.
    if (coreInstance_g) order(*coreInstance_g);
}

bool Player::IsBgmEnable() {
    return ask(false, [](CorePlayer& core) { return core.IsBgmEnable(); });
}
bool Player::IsSeEnable() {
    return ask(false, [](CorePlayer& core) { return core.IsSeEnable(); });
}
float Player::BGMVolume() {
    return ask(0.f, [](CorePlayer& core) { return core.BGMVolume(); });
}
float Player::SeVolume() {
    return ask(0.f, [](CorePlayer& core) { return core.SeVolume(); });
}
void Player::setBgmEnable(bool enable) {
    tell([=](CorePlayer& core) { core.setBgmEnable(enable); });
}
void Player::setSeEnable(bool enable) {
    tell([=](CorePlayer& core) { core.setSeEnable(enable); });
}
void Player::setBGMVolume(float volume) {
    tell([=](CorePlayer& core) { core.setBGMVolume(volume); });
}
void Player::setSeVolume(float volume) {
    tell([=](CorePlayer& core) { core.setSeVolume(volume); });
}
void Player::saveVolume() {
    engine::Preferences::setFloat(PP_BGM_VOLUME_KEY_NAME, BGMVolume());
    engine::Preferences::setFloat(PP_SE_VOLUME_KEY_NAME, SeVolume());
    engine::Preferences::save();
}

// --- sound effects

int Player::playSE(SoundId seId) {
    return ask(0, [&](CorePlayer& core) { return core.playSE(seId); });
}
int Player::play3DSE(SoundId seId, const engine::Vector3& pos) {
    return ask(0, [&](CorePlayer& core) { return core.play3DSE(seId, pos); });
}
int Player::play3DSE(SoundId seId, engine::Transform* parent) {
    return ask(0, [&](CorePlayer& core) { return core.play3DSE(seId, parent); });
}
engine::Subscription Player::delayPlaySE(float delayTimeSpan, SoundId seId, std::function<void(int)> callback) {
    // The callback is moved only inside the lambda, so without a core it is neither passed on nor
    // called, and the caller gets an empty subscription.
    return ask(engine::Subscription(),
               [&](CorePlayer& core) { return core.delayPlaySE(delayTimeSpan, seId, std::move(callback)); });
}
void Player::stopSE(int handle) {
    tell([=](CorePlayer& core) { core.stopSE(handle); });
}
void Player::stopAllSE() {
    tell([](CorePlayer& core) { core.stopAllSE(); });
}
bool Player::isSEPlaying(int handle) {
    return ask(false, [=](CorePlayer& core) { return core.isSEPlaying(handle); });
}
bool Player::IsLoopSE(int handle) {
    // Only CorePlayerAdx is asked about loops; with another kind of core, or none, the cast gives
    // null and the answer is false.
    const auto* core = dynamic_cast<CorePlayerAdx*>(coreInstance_g.get());
    return core && core->IsLoopSE(handle);
}
void Player::setSeVolume(int handle, float volume) {
    tell([=](CorePlayer& core) { core.setSeVolume(handle, volume); });
}
uint32_t Player::getUintIdFromStrId(const std::string& id) {
    return ask(0u, [&](CorePlayer& core) { return core.getUintIdFromStrId(id); });
}

// --- music

void Player::playBGM(const std::string& musicId, Callback callback, bool redo) {
    tell([&](CorePlayer& core) { core.playBGM(musicId, std::move(callback), redo); });
}
void Player::changeBGMFade(const std::string& musicId, float stopFadeSec, float startFadeSec, Callback callback,
                           bool redo) {
    tell([&](CorePlayer& core) { core.changeBGMFade(musicId, stopFadeSec, startFadeSec, std::move(callback), redo); });
}
void Player::stopBGM(float sec) {
    // Zero and negative times leave the length to the core's stopBGM() without a time, while 0.5
    // is passed on as it is.
    tell([=](CorePlayer& core) { sec > 0 ? core.stopBGM(sec) : core.stopBGM(); });
}
void Player::pauseBGM(bool isPause) {
    tell([=](CorePlayer& core) { core.pauseBGM(isPause); });
}
bool Player::IsBgmPlaying() {
    return ask(false, [](CorePlayer& core) { return core.IsBGMPlaying(); });
}
bool Player::IsBgmFading() {
    return ask(false, [](CorePlayer& core) { return core.IsBGMFading(); });
}
std::string Player::BgmId() {
    return ask(std::string(), [](CorePlayer& core) { return core.BgmId(); });
}
std::string Player::getPlayingMusicId() {
    return ask(std::string(), [](CorePlayer& core) { return core.getPlayingMusicId(); });
}
float Player::getPlayingBGMTime() {
    return ask(0.f, [](CorePlayer& core) { return core.getPlayingBGMTime(); });
}
Stream<Unit> Player::loadBGM(const std::vector<std::string>& musicIds) {
    // Without a core the answer is engine::unit(), the stream that stands for work already done,
    // so whoever waits for the music can go on.
    return ask(engine::unit(), [&](CorePlayer& core) { return core.loadBGM(musicIds); });
}
void Player::unloadBGM(const std::optional<std::vector<std::string>>& musicIds) {
    // No list and an empty list are passed on as they are; only the former stands for all music.
    tell([&](CorePlayer& core) { core.unloadBGM(musicIds); });
}
void Player::setAutoBGMCache(bool isAuto) {
    tell([=](CorePlayer& core) { core.setAutoBGMCache(isAuto); });
}

void Player::setListenerPos(const engine::Vector3& pos, const engine::Quaternion& rot) {
    tell([&](CorePlayer& core) { core.setListenerPos(pos, rot); });
}
void Player::setEarshot(float distance, float minVolume) {
    tell([=](CorePlayer& core) { core.setEarshot(distance, minVolume); });
}

}
