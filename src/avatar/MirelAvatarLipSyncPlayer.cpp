/*
 * Moves two mouth shapes of a face mesh while a line lasts, and turns the music down for voiced
 * lines. The play overloads build a Mode; run ends the line before and puts music and mouth back
 * at the end; speak steps through Shapes until the Mode is over. speak and lerpWeight only set the
 * current type and weight, and update writes them to the skin, so it has to be called in each
 * frame. Without setup there is no skin to write to.
 */
#include "avatar/MirelAvatarLipSyncPlayer.h"
#include "app/OptionParameters.h"
#include "base/Text.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"
#include "math/NTween.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"

namespace Common::Avatar {

using Lips = MirelAvatarLipSyncPlayer;
using engine::Time;

// No two neighbours are equal, the last and the first included.
static constexpr int Shapes[] = {2, 1, 2, 1, 0, 1, 2, 1, 2, 1, 0, 2, 1, 2, 1, 2, 0, 1, 2, 1, 2, 1, 0, 2, 1, 2,
                                 1, 2, 0, 1, 2, 1, 2, 1, 0, 2, 1, 2, 1, 2, 0, 1, 2, 1, 2, 0, 2, 1, 2, 1, 2, 0,
                                 2, 1, 2, 1, 2, 0, 1, 2, 1, 2, 1, 0, 2, 1, 2, 1, 2, 0, 1, 2, 1, 2, 0, 2, 1, 2,
                                 1, 0, 1, 2, 1, 2, 1, 0, 2, 1, 2, 1, 2, 0, 1, 2, 1, 2, 1, 0, 2, 1, 2, 1, 0, 1,
                                 2, 1, 2, 0, 2, 1, 2, 1, 0, 1, 2, 1, 2, 1, 2, 0, 2, 1, 2, 1, 2, 1};
static_assert(std::size(Shapes) == 126);
// Indexed by shape: closed is held longer than either open one. From open to open takes a blend
// and a hold, about 0.1 seconds; to closed takes 0.12 without a blend.
static constexpr float HoldSeconds[] = {0.12f, 0.05f, 0.05f}, BlendSeconds = 0.05f;
static constexpr float Audible = 0.01f; // the level above which a voice is heard

// Negating as unsigned also works for the lowest int, where plain negation would overflow; -3
// gives 3.
static uint32_t distance(int index) { return index < 0 ? 0u - uint32_t(index) : uint32_t(index); }
int Lips::getLipPaturnIdx(int index) { return Shapes[distance(index) % std::size(Shapes)]; }
// A closed shape is passed over, and as no neighbours are equal, the one after it is open: entry 4
// is 0, so hash 4 starts at 5.
int Lips::getStartLipPaturnIdx(int hash) {
    const uint32_t start = distance(hash) % uint32_t(std::size(Shapes));
    return int(Shapes[start] ? start : (start + 1) % uint32_t(std::size(Shapes)));
}

// Wraps on overflow and may come out negative, which distance() takes care of. "AB" gives 65 * 31
// + 66 = 2081 and starts at 65.
int Lips::textHash(std::string_view text) {
    uint32_t hash = 0;
    for (char16_t unit : base::toUtf16(text)) hash = hash * 31 + unit;
    return int(hash);
}

// --- the face

void Lips::setup(engine::SkinnedMeshRenderer* skin) {
    skin_ = skin;
    operateShapeIndices_.clear();
    ignoreShapeIndices_.clear();
    const engine::Mesh* mesh = skin ? skin->sharedMesh() : nullptr;
    if (!mesh) return;
    // The order counts: setShapeWeight takes entry 0 for type 1 and entry 1 for type 2, and does
    // nothing unless both names were found.
    for (const char* name : {"mouth_paku1", "mouth_paku2"})
        if (const int shape = mesh->blendShape(name); shape >= 0) operateShapeIndices_.push_back(shape);
    for (int i = 0; i < int(mesh->blendShapes.size()); ++i)
        if (mesh->blendShapes[size_t(i)].name.starts_with("mouth_") &&
            std::find(operateShapeIndices_.begin(), operateShapeIndices_.end(), i) == operateShapeIndices_.end())
            ignoreShapeIndices_.push_back(i);
}

void Lips::clear() {
    operateShapeIndices_.clear();
    ignoreShapeIndices_.clear();
    currentLipBlendShapeType_ = 0;
    currentLipBlendShapeWeight_ = 0;
    skin_ = nullptr;
    // Ending a line runs resetOperateShape, so the lists and skin_ go first and leave it nothing
    // to write to.
    disposable_ = nullptr;
    isPlaying_ = false;
}

void Lips::write(int shape, float weight) {
    if (skin_) skin_->setBlendShapeWeight(shape, weight);
}
void Lips::setShapeWeight(float weight) {
    if (currentLipBlendShapeType_ < 1 || operateShapeIndices_.size() < 2) return;
    const bool isFirst = currentLipBlendShapeType_ == 1;
    write(operateShapeIndices_[0], isFirst ? weight : 100 - weight);
    write(operateShapeIndices_[1], isFirst ? 100 - weight : weight);
    for (int shape : ignoreShapeIndices_) write(shape, 0); // or a smile would show beside them
}
void Lips::update() {
    if (isPlaying_ && currentLipBlendShapeWeight_ >= 0) setShapeWeight(currentLipBlendShapeWeight_);
}
void Lips::resetOperateShape() {
    isPlaying_ = false;
    currentLipBlendShapeType_ = 0;
    currentLipBlendShapeWeight_ = -1;
    for (int shape : operateShapeIndices_) write(shape, 0);
}

// --- a line

void Lips::stop() { disposable_ = nullptr; }

Lips::Done Lips::run(std::function<Mode()> begin, int hash) {
    // The line before ends at the call, but begin runs inside the lambda, so the clock starts and
    // the music sinks once somebody subscribes.
    disposable_ = nullptr;
    return Done::create([this, begin = std::move(begin), hash](const engine::Observer<engine::Unit>& observer) {
        const auto routine = Done::fromRoutine([this, mode = begin(), hash](auto spoken, engine::CancelFlag cancel) {
            return speak(std::move(spoken), std::move(cancel), this, mode, hash);
        });
        disposable_ = routine
                          .finally([this] {
                              restoreMusic();
                              resetOperateShape();
                          })
                          .subscribe(observer);
        return disposable_.content();
    });
}

Lips::Done Lips::play(int hash) {
    if (!Sound::MirelVoicePlayer::Instance()) {
        stop();
        resetOperateShape();
        return engine::unit();
    }
    return run(
        [this] {
            Sound::MirelVoicePlayer::Instance()->setBusAnalyzer(true);
            lowerMusic();
            return Mode{.isOver =
                            [] {
                                // The voice must already be playing when the line begins: speak
                                // asks this before its first step and would end at once.
                                const auto voice = Sound::MirelVoicePlayer::Instance();
                                return !voice || !voice->IsPlaying();
                            },
                        .isVoice = true};
        },
        hash);
}

Lips::Done Lips::play(int hash, float duration) {
    return run(
        [duration] { return Mode{.isOver = [=, start = Time::time()] { return Time::time() - start > duration; }}; },
        hash);
}

Lips::Done Lips::play(const std::string& msg, float speed) {
    const std::u16string text = base::toUtf16(msg);
    if (text.empty()) {
        stop();
        resetOperateShape();
        return engine::unit();
    }
    return run(
        [text, speed] {
            const double start = Time::time();
            return Mode{.isOver = [=, length = double(text.size()) * speed] { return Time::time() - start > length; },
                        .isSilent =
                            [=] {
                                // Time is counted in UTF-16 units: at a speed of 0.5, ten units
                                // last 5 seconds, and after 1.6 seconds it is at unit 3. The index
                                // is held below the size because the end itself can be reached
                                // before isOver answers true.
                                const double at = speed > 0 ? (Time::time() - start) / speed : 0;
                                const char16_t now = text[std::min(size_t(at), text.size() - 1)];
                                return std::u16string_view(u"、。…―!！?？\\@\n").find(now) != std::u16string_view::npos;
                            }};
        },
        textHash(msg));
}

// The player ends it before it goes itself.
engine::Routine Lips::speak(engine::Observer<engine::Unit> observer, engine::CancelFlag cancel, Lips* player, Mode mode,
                            int hash) {
    player->isPlaying_ = true;
    const int start = getStartLipPaturnIdx(hash);
    int at = start;
    while (!cancel && !mode.isOver()) {
        if (mode.isSilent && mode.isSilent()) {
            player->currentLipBlendShapeWeight_ = -1;
            at = start;
            co_await engine::nextFrame();
            continue;
        }
        const int now = getLipPaturnIdx(at), next = getLipPaturnIdx(++at);
        // Set before the blend, because setShapeWeight reads 0 to 100 as the way from the other
        // open shape to this one: going from 2 to 1, type 1 at weight 0 still shows shape 2 in
        // full.
        player->currentLipBlendShapeType_ = next;
        if (now && next) co_await player->lerpWeight(BlendSeconds, 0, 100, mode.isVoice, cancel);
        if (cancel) co_return;
        if (mode.isVoice)
            co_await player->lerpWeight(HoldSeconds[next], 100, 100, true, cancel);
        else
            co_await engine::seconds(HoldSeconds[next]);
    }
    if (!cancel) observer.yield({});
}

Lips::Done Lips::lerpWeight(float duration, float from, float to, bool isCheckPeakLv, engine::CancelFlag cancel) {
    return Done::defer([this, duration, from, to, isCheckPeakLv, cancel] {
        return engine::everyLateUpdate().first([=, this, start = Time::time()](const engine::Unit&) {
            if (cancel) return true; // the player may be gone
            const float elapsed = float(Time::time() - start);
            if (elapsed > duration) return true;
            const auto voice = Sound::MirelVoicePlayer::Instance();
            const bool isHeard = !isCheckPeakLv || (voice && voice->RMSLevel() > Audible);
            currentLipBlendShapeWeight_ = isHeard ? engine::lerp(from, to, elapsed / duration) : -1;
            return false;
        });
    });
}

// --- music makes room for the voice

// One fade for all who speak: where another one answers at once, it goes on from what is heard. It ends as soon as the
// player turns the music herself.
static void fadeMusic(float to, float seconds) {
    static engine::Serial fade;
    const float from = Sound::Player::BGMVolume();
    fade = PMath::NTween::tweenAsObservable(seconds, from, to, PMath::NTweener::linear)
               .takeWhile([last = from](float next) mutable {
                   // Expects to hear the value of the step before and keeps its own for the next.
                   // The exact comparison relies on BGMVolume() giving back just what was set.
                   return Sound::Player::BGMVolume() == std::exchange(last, next);
               })
               .subscribe(Sound::Player::setBGMVolume);
}

void Lips::lowerMusic() {
    constexpr float Share = 0.5f, Seconds = 0.125f; // of the voice's volume
    const auto options = Singleton<Config::OptionParameters>::Instance();
    const float music = options->BgmVolume, voice = options->VoiceVolume;
    isMusicLow_ = voice >= music && options->IsEnableVoice;
    // Music at 0.6 and voice at 0.8 fade to 0.4; music at 0.3 stays at 0.3, as the goal is never
    // above its own volume.
    if (isMusicLow_) fadeMusic(std::min(music, voice * Share), Seconds);
}
void Lips::restoreMusic() {
    // run calls this after lines that lowered nothing too; the flag keeps those from starting a
    // fade. The option is read afresh, so a change made during the line counts.
    if (std::exchange(isMusicLow_, false)) fadeMusic(Singleton<Config::OptionParameters>::Instance()->BgmVolume, 0.5f);
}

}
