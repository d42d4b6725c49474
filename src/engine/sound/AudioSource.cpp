/*
 * Turns Ogg data into clips, loaded as assets or streamed from an address, and plays them as
 * voices of the mixer. play() puts a source into a shared list and marks it as waiting; apply(),
 * called at once and then by frame(), takes a voice when the clip has loaded and copies the
 * source's settings to it. stop(), or frame() after the end, takes the source out again.
 */
#include "engine/sound/AudioSource.h"
#include "base/Log.h"
#include "engine/Object.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Http.h"
#include "engine/sound/SoundMixer.h"

namespace engine {

COMPONENT(AudioSource)

static const World::System audioSources{Phase::Layout, AudioSource::frame, 99}; // before the mixer

// The data is parsed in the first step; the returned function only makes the asset from the
// finished clip.
static const AssetKind audio{"audio", typeid(AudioClip), [](const AssetBytes& from) -> AssetKind::Finish {
                                 return [clip = SoundClip::fromOgg(from.bytes), name = from.name] {
                                     return new AudioClip(name, clip);
                                 };
                             }};

AudioClip::AudioClip(std::string name, SoundClip clip) : Asset(std::move(name)), clip_(std::move(clip)) {}
AudioClip::~AudioClip() = default;

Ref<AudioClip> AudioClip::stream(const std::string& address) {
    auto* clip = new AudioClip(address, {});
    clip->reader_ = std::make_unique<AddressReader>(address);
    return clip;
}

// Asking also finishes the load: the first call after the reader is done parses the bytes and
// drops the reader, so later calls return at once. A failure is logged and leaves clip_ as it was.
bool AudioClip::isLoading() {
    if (!reader_) return false;
    if (!reader_->isDone()) return true;
    try {
        if (!reader_->error().empty()) throw std::runtime_error(reader_->error());
        clip_ = SoundClip::fromOgg(reader_->bytes());
    } catch (const std::exception& error) {
        base::logError("The sound at " + name() + ": " + error.what());
    }
    reader_.reset();
    return false;
}

// Plain pointers that own nothing, so a source has to leave the list before it is gone.
static std::vector<AudioSource*> playing;

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() { std::erase(playing, this); }

void AudioSource::fields(Fields& f) {
    f("clip", clip_);
    f("volume", volume);
    f("pitch", pitch);
    f("mute", mute);
    f("loop", loop);
    f("priority", priority);
}

void AudioSource::setClip(AudioClip* clip) {
    if (clip == clip_) return;
    stop();
    clip_ = clip;
}

void AudioSource::play(float delay) {
    // Lets go of the old voice and keeps the source from being in the list twice.
    stop();
    if (!clip_) return;
    waits_ = true;
    delay_ = delay;
    playing.push_back(this);
    apply();
}

void AudioSource::apply() {
    // A clip without sound ends the wait too, but gives no voice, so the source no longer counts
    // as playing.
    if (waits_ && !(clip_ && clip_->isLoading())) {
        waits_ = false;
        if (const SoundClip* sound = clip_ ? clip_->sound() : nullptr) {
            voice_ = SoundMixer::Instance().play(*sound, "");
            voice_->delay = delay_;
        }
    }
    if (!voice_) return;
    // Copied again at each frame, so a changed setting is heard while the voice runs. A muted
    // voice runs on at volume 0 and keeps its place.
    voice_->volume = mute ? 0 : volume;
    voice_->pitch = pitch;
    voice_->loop = loop;
}

void AudioSource::stop() {
    std::erase(playing, this);
    if (voice_) voice_->stop(0.01); // so that it doesn't click
    voice_.reset();
    waits_ = false;
}

void AudioSource::pause(bool pause) {
    if (voice_) voice_->paused = pause;
}

bool AudioSource::isPlaying() const { return waits_ || (voice_ && !voice_->ended && !voice_->paused); }
double AudioSource::position() const { return voice_ ? voice_->place() : 0; }
void AudioSource::setPosition(double seconds) {
    if (voice_) voice_->seek(seconds);
}

void AudioSource::disabled() { stop(); }
void AudioSource::destroyed() { stop(); }

void AudioSource::frame() {
    // Goes through a copy, since the loop erases from the list itself.
    for (AudioSource* source : std::vector(playing)) {
        source->apply();
        // A paused voice doesn't count as playing, but its source must stay listed to be updated
        // once it goes on.
        if (!source->isPlaying() && !(source->voice_ && source->voice_->paused)) std::erase(playing, source);
    }
}

}
