#include "sound/CorePlayer.h"
#include "core/RxEx.h"
#include "engine/Time.h"
#include "sound/Player.h"

namespace Sound {

engine::Subscription CorePlayer::delayPlaySE(float delayTimeSpan, SoundId seId, std::function<void(int)> callback) {
    return engine::timer(delayTimeSpan)
        .bindTo(object())
        .subscribe([this, seId, callback = std::move(callback)](int64_t) {
            const int handle = playSE(seId);
            if (callback) callback(handle);
        });
}

void CorePlayer::stopBGM(float sec) {
    fadeBgmVolObserver_ = nullptr;
    stopChangeBGM();
    fadeBgmVolObserver_ = UpdateAsObservable().subscribe([this, sec, t = 0.f](engine::Unit) mutable {
        t += engine::Time::delta();
        if (t <= sec) return setBGMVolumeMultiplier(1 - t / sec);
        stopBGM();
        fadeBgmVolObserver_ = nullptr;
        setBGMVolumeMultiplier(1);
    });
}

// --- from one piece to the next

void CorePlayer::changeBGMFade(const std::string& musicId, float stopFadeSec, float startFadeSec, Callback callback,
                               bool redo) {
    if (Player::getPlayingMusicId() == musicId) {
        if (callback) callback(false);
        return;
    }
    stopChangeBGMForce();
    changeBgmCallback_ = std::move(callback);
    isRunningStop_ = true;
    const int change = ++changes_;
    const engine::Run run = start(startChangeBGM(musicId, stopFadeSec, startFadeSec, redo));
    if (change == changes_) changeBgm_ = run;
}

void CorePlayer::reportChange(bool success) {
    if (const Callback callback = std::exchange(changeBgmCallback_, nullptr)) callback(success);
}

engine::Routine CorePlayer::startChangeBGM(std::string musicId, float stopFadeSec, float startFadeSec, bool redo) {
    const int change = changes_;
    if (IsBGMPlaying()) {
        for (float t = 0; t < stopFadeSec;) {
            t += engine::Time::delta();
            setBGMVolumeMultiplier(1 - t / stopFadeSec);
            co_await engine::nextFrame();
        }
        if (!isRunningStop_) { // somebody has asked for silence meanwhile
            changeBgm_ = {};
            if (!IsBGMFading()) setBGMVolumeMultiplier(1); // for what is played next
            reportChange(false);
            co_return;
        }
        stopBGM();
        setBGMVolumeMultiplier(0);
    }

    isRunningStop_ = true; // what plays on is stopped without ending this change
    const auto playing = RxEx::makeFromCB<bool>([=, this](Callback played) { playBGM(musicId, played, redo); }).run();
    isRunningStop_ = false;
    reportChange((co_await playing).value_or(false));
    if (change != changes_) co_return;

    for (float t = 0; t < startFadeSec;) {
        t += engine::Time::delta();
        setBGMVolumeMultiplier(t / startFadeSec);
        co_await engine::nextFrame();
    }
    setBGMVolumeMultiplier(1);
    changeBgm_ = {};
}

void CorePlayer::stopChangeBGMForce() {
    if (!changeBgm_.isRunning()) return;
    std::exchange(changeBgm_, {}).stop();
    changes_++;
    isRunningStop_ = false;
    reportChange(false);
}

void CorePlayer::stopChangeBGM() {
    if (isRunningStop_)
        isRunningStop_ = false;
    else
        stopChangeBGMForce();
}

}
