/*
 * Plays music that is heard, in coroutines that fade, load and swap clips. A new one goes through
 * a common start that ends the one before, so two of these don't fight over the source. Fades
 * mostly just set a ratio, which the frame update multiplies into the volume; in a cross fade a
 * second source comes in and finally takes the place of the first. A timed stop runs beside this
 * and raises a flag that lasts beyond its end, and which the table-based starts clear before they
 * begin.
 */
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/files/Bundle.h"
#include "math/NTweener.h"
#include "sound/CorePlayerEngine.h"
#include <cmath>

namespace Sound {

using engine::AudioClip;
using engine::AudioSource;
using engine::Run;
using engine::Stream;

// --- where it lies

static constexpr const char* BGM_NAME_BASE = "bgmTemplate";

// Puts the name where the placeholder stands: "a/bgmTemplate" and "town.ogg" give "a/town.ogg". A
// pattern without the placeholder comes back unchanged, so the name is then not in it.
static std::string named(std::string pattern, const std::string& name) {
    const size_t at = pattern.find(BGM_NAME_BASE);
    return at == std::string::npos ? pattern : pattern.replace(at, std::string_view(BGM_NAME_BASE).size(), name);
}

// Ends with a slash, so callers append a relative path directly.
std::string CorePlayerEngine::getBasePath() {
    return Configs::AssetHostName() + "/client/" + Configs::Platform() + "/" + Configs::Language() + "/";
}

std::string CorePlayerEngine::getUrl(const std::string& fileName) {
    return getBasePath() + named(Configs::AssetPathConverter()->convertUrl(BGM_NAME_BASE), fileName + ".ogg");
}

std::string CorePlayerEngine::getBgmPath(const std::string& fileName) {
    return named(Configs::AssetPathConverter()->convertUrl(BGM_NAME_BASE), fileName + ".bundle");
}

// --- what all of it does

Run CorePlayerEngine::run(engine::Routine routine) {
    bgmRoutine_.stop();
    return bgmRoutine_ = start(std::move(routine));
}

void CorePlayerEngine::stopMusicRoutines() {
    bgmRoutine_.stop();
    asyncBgmLoading_ = nullptr;
    // Removes only the source that was coming in; `bgmSource_` plays on, so that a timed stop can
    // still fade it out.
    if (newAudioSource_) engine::destroy(std::exchange(newAudioSource_, nullptr)->object());
}

// Besides ending a timed stop, this lifts its flag and restores the full ratio. Otherwise
// `fadeOut` and `hear` would give way to it and the next music would stay silent.
void CorePlayerEngine::haltBgmStopCoroutine() {
    std::exchange(bgmStopCoroutine_, {}).stop();
    isBgmStop_ = false;
    bgmFadeRatio_ = 1;
}

engine::Routine CorePlayerEngine::fadeOut(float sec) {
    // With 0 seconds, or when nothing plays, the loop is skipped and the source stops at once, so
    // there is no division by 0. After 0.5 of 2 seconds the ratio is 0.75.
    for (float t = 0; bgmSource_->isPlaying() && t < sec && !isBgmStop_; t += engine::Time::delta()) {
        bgmFadeRatio_ = 1 - t / sec;
        co_await engine::nextFrame();
    }
    // A timed stop has taken over, so the source and the ratio are left to it.
    if (isBgmStop_) co_return;
    bgmSource_->stop();
    bgmFadeRatio_ = 1;
}

void CorePlayerEngine::hear(const Clip& clip, const Begin& begin) {
    // Called before the clip is checked, so the caller hears of it even when loading failed and
    // silence follows.
    if (begin.callback) begin.callback();
    if (!clip || isBgmStop_) return bgmSource_->stop();
    bgmSource_->setClip(clip);
    bgmSource_->loop = begin.isLoop;
    bgmSource_->play();
    bgmLengthTime_ = clip->length();
}

// --- one after the other

std::optional<MusicInfo> CorePlayerEngine::accept(const std::string& musicId, const Begin& begin) {
    // All checks come before the first change, so a refused request leaves the current music and a
    // running stop as they are. Music that already has this id isn't begun again.
    if (!IsBgmEnable() || musicId == bgmId_) return std::nullopt;
    auto info = PlayerConfigEngine::Parameters().getMusicInfo(musicId);
    if (!info || info->FileName.empty()) return std::nullopt;
    bgmBaseVolume_ = begin.volume < 0 ? info->Volume : begin.volume;
    haltBgmStopCoroutine();
    bgmId_ = musicId;
    return info;
}

// The old music fades first, so there is silence if the clip takes longer than the fade. `begin`
// is a copy because the routine outlives the call that passed it.
engine::Routine CorePlayerEngine::fadeThenLoad(Stream<Clip> load, Begin begin) {
    co_await fadeOut(begin.sec);
    hear(co_await load, begin);
}

// The old music plays at full volume until loading is over, so waiting for the clip leaves no gap.
// It fades out even if the clip turns out to be null.
engine::Routine CorePlayerEngine::loadThenFade(Stream<Clip> load, Begin begin) {
    const Clip clip = co_await load;
    co_await fadeOut(begin.sec);
    hear(clip, begin);
}

void CorePlayerEngine::bgmPlay(const std::string& musicId, const Begin& begin, bool isAsync) {
    const auto info = accept(musicId, begin);
    if (!info) return;
    run(fadeThenLoad(isAsync ? loadClip(info->FileName)
                             : Stream<Clip>::value(SceneResources::load<AudioClip>(info->FileName)),
                     begin));
}

// Doesn't compare with `bgmId_`, so the same clip begins anew. The clip's name becomes the id that
// later requests are compared with.
void CorePlayerEngine::bgmPlay(const Clip& clip, const Begin& begin) {
    if (!IsBgmEnable() || !clip) return;
    bgmBaseVolume_ = begin.volume;
    haltBgmStopCoroutine();
    bgmId_ = clip->name();
    run(fadeThenLoad(Stream<Clip>::value(clip), begin));
}

// Doesn't go through `loadClip`, so `bgmAssetCache_` is neither asked nor filled.
void CorePlayerEngine::bgmPlayStream(const std::string& musicId, const Begin& begin) {
    if (const auto info = accept(musicId, begin))
        run(loadThenFade(
            IO::AsyncAssetLoader::loadAssetBundleAssetAsync<AudioClip>(getBgmPath(info->FileName), info->FileName),
            begin));
}

// --- at once

engine::Routine CorePlayerEngine::fadeIn(Clip clip, std::function<void()> callback) {
    // What played before goes on until the new clip has finished loading.
    co_await engine::until([&] { return !clip->isLoading(); });
    if (callback) callback();
    bgmSource_->setClip(clip);
    bgmSource_->loop = true;
    bgmSource_->play();
    bgmLengthTime_ = clip->length();
    const double begin = engine::Time::realtime();
    for (double t = 0; t <= 1; t = engine::Time::realtime() - begin) {
        bgmFadeRatio_ = float(t);
        co_await engine::nextFrame();
    }
    // The last step may fall short of 1: with frames at 0.96 and 1.02 seconds the loop ends at
    // 0.96.
    bgmFadeRatio_ = 1;
}

Run CorePlayerEngine::bgmPlayStream1(const std::string& musicId, const Begin& begin) {
    const Clip clip = musicId.empty() ? nullptr : AudioClip::stream(getUrl(musicId));
    if (!clip) return {};
    // The id goes straight into the address without a look at the table, so there is no row to
    // give a volume, and a negative one means 1.
    bgmBaseVolume_ = begin.volume < 0 ? 1 : begin.volume;
    return run(fadeIn(clip, begin.callback));
}

Run CorePlayerEngine::bgmPlayResource(const std::string& fileName) {
    const Clip clip = engine::Resources::load<AudioClip>(fileName);
    return clip ? run(fadeIn(clip, nullptr)) : Run();
}

// Takes a path below `getBasePath`, whereas `bgmCrossFadeWWW` takes a whole address.
Run CorePlayerEngine::bgmPlayWWW(const std::string& in_url) {
    const Clip clip = AudioClip::stream(getBasePath() + in_url);
    return clip ? run(fadeIn(clip, nullptr)) : Run();
}

// --- into each other

engine::Routine CorePlayerEngine::crossFade(Stream<Clip> load, float sec, bool mayBeStopped) {
    const Clip clip = co_await load;
    // Without a clip the current music simply plays on.
    if (!clip) co_return;
    co_await engine::until([&] { return !clip->isLoading(); });
    bgmSource_->priority = 1;
    newAudioSource_ = addSource("bgm", 0);
    // Carried over, or music that is switched off would be heard through the new source.
    newAudioSource_->mute = bgmSource_->mute;
    newAudioSource_->loop = true;
    newAudioSource_->volume = 0;
    newAudioSource_->setClip(clip);
    newAudioSource_->play();
    const double begin = engine::Time::realtime();
    for (double t = 0; t <= double(sec); t = engine::Time::realtime() - begin) {
        // After 0.5 of 2 seconds the rate is 0.25: the new source has a quarter of `bgmVolume_`,
        // and the old one a ratio of 0.75. With 0 seconds it is 1 at once.
        const float rate = sec > 0 ? float(t) / sec : 1;
        // Set here because `eachUpdate` writes only the volume of `bgmSource_`.
        newAudioSource_->volume = bgmVolume_ * rate;
        if (mayBeStopped && isBgmStop_) co_return;
        bgmFadeRatio_ = 1 - rate;
        co_await engine::nextFrame();
    }
    // No wait may come between this and the next line, or the frame update would use a destroyed
    // source.
    engine::destroy(bgmSource_->object());
    bgmSource_ = std::exchange(newAudioSource_, nullptr);
    bgmSource_->volume = bgmVolume_;
    // From here on `eachUpdate` controls the new source; with the ratio left near 0 by the fade it
    // would go silent.
    bgmBaseVolume_ = bgmFadeRatio_ = 1;
    bgmLengthTime_ = clip->length();
}

Run CorePlayerEngine::bgmCrossFadePlayStream(const std::string& musicId, float sec) {
    if (!IsBgmEnable() || musicId.empty()) return {};
    bgmId_ = musicId;
    return run(
        crossFade(IO::AsyncAssetLoader::loadAssetBundleAssetAsync<AudioClip>(getBgmPath(musicId), musicId), sec, true));
}

Run CorePlayerEngine::bgmCrossFadePlayStream2(const std::string& musicId, float sec) {
    return musicId.empty() ? Run() : bgmCrossFadeWWW(getUrl(musicId), sec);
}

Run CorePlayerEngine::bgmCrossFadeResource(const std::string& fileName, float sec) {
    const Clip clip = engine::Resources::load<AudioClip>(fileName);
    return clip ? run(crossFade(Stream<Clip>::value(clip), sec, false)) : Run();
}

Run CorePlayerEngine::bgmCrossFadeWWW(const std::string& url, float sec) {
    const Clip clip = AudioClip::stream(url);
    return clip ? run(crossFade(Stream<Clip>::value(clip), sec, false)) : Run();
}

// --- into silence

Run CorePlayerEngine::bgmStopWWW(float sec) {
    // A second stop doesn't shorten or extend the first. The flag also stays up after the fade,
    // until `haltBgmStopCoroutine` lowers it.
    if (isBgmStop_) return {};
    stopMusicRoutines();
    isBgmStop_ = true;
    return bgmStopCoroutine_ = start(fadeToSilence(std::abs(sec)));
}

engine::Routine CorePlayerEngine::fadeToSilence(float sec) {
    const double begin = engine::Time::realtime();
    for (double t = 0; t < double(sec); t = engine::Time::realtime() - begin) {
        bgmFadeRatio_ = 1 - float(t) / sec;
        co_await engine::nextFrame();
    }
    bgmFadeRatio_ = 0;
    // Gives `eachUpdate` a frame to bring the volume to 0 before the source stops.
    co_await engine::nextFrame();
    bgmSource_->stop();
    bgmSource_->setClip(nullptr);
    // Lets the same music be asked for again.
    bgmId_.clear();
}

engine::Routine CorePlayerEngine::updateFade(float from, float to, float sec,
                                             std::function<void(float)> updateDelegate) {
    // Starts one frame in and ends with exactly `to`: from 0 to 1 in 1 second with frames of 0.4,
    // the delegate gets 0.4, 0.8 and 1. With 0 seconds it gets only `to`.
    for (float t = engine::Time::delta(); t < sec; t += engine::Time::delta()) {
        updateDelegate(PMath::NTweener::linear(from, to, t / sec));
        co_await engine::nextFrame();
    }
    updateDelegate(to);
}

}
