/*
 * Renders the game's voices into stereo blocks through OpenAL. Two loopback devices act as buses:
 * categories ending in "voice" go to the second, the rest to the first, and render() joins them
 * through SoundBalance. Each frame() hands the voices their settings and enough decoded sound,
 * then moves their clocks; that clock, not OpenAL, decides when a voice has played to its end.
 * While an output is set, frame() leaves the rendering to it; otherwise it renders the time that
 * has passed itself.
 */
#include "engine/sound/SoundMixer.h"
#include "base/Log.h"
#include "engine/sound/SoundBalance.h"
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <atomic>
#include <cmath>
#include <cstdlib>
#include <future>
#include <mutex>

namespace engine {

namespace {

constexpr int Buses = 2;
constexpr double Ahead = 0.25; // seconds of sound that wait in a source, for frames that take long
constexpr int Chunk = 2048;    // frames
constexpr double Tail = 0.25;  // a device plays a little later than the clock says

LPALCLOOPBACKOPENDEVICESOFT openLoopback = nullptr;
LPALCRENDERSAMPLESSOFT renderSamples = nullptr;

// OpenAL calls work on the current context, so use() must come before whatever touches a bus's
// sources, buffers or listener.
struct Bus {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;

    void use() const {
        if (alcGetCurrentContext() != context) alcMakeContextCurrent(context);
    }
};
Bus buses[Buses];

// Never a real device: the mixer renders what the engine's time asks for, and hands it to whoever plays it. OpenAL
// would still ask each sound server whether it is there, and one of them keeps a lock that a killed client leaves
// taken.
struct Devices {
    Devices() {
        setenv("ALSOFT_DRIVERS", "null", 1);
        openLoopback =
            reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        renderSamples = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        for (Bus& bus : buses) bus.device = openLoopback(nullptr);
    }
    Devices(const Devices&) = delete;
    ~Devices() {
        // The context must not be current when it is destroyed, and a device closes only after its
        // contexts have gone, hence this order.
        alcMakeContextCurrent(nullptr);
        for (Bus& bus : buses) {
            if (bus.context) alcDestroyContext(bus.context);
            if (bus.device) alcCloseDevice(bus.device);
            bus = {};
        }
    }
    static void open() { static Devices devices; }

    // They have memory for all voices, whose first touch takes longer than anything else here. Any thread may ask, and
    // waits for one that is at it.
    static void makeContexts() {
        static std::once_flag once;
        std::call_once(once, [] {
            const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                                     ALC_STEREO_SOFT,
                                     ALC_FORMAT_TYPE_SOFT,
                                     ALC_FLOAT_SOFT,
                                     ALC_FREQUENCY,
                                     SoundMixer::Rate,
                                     ALC_MAX_AUXILIARY_SENDS,
                                     0, // no source has an effect, and each would hold memory for them
                                     0};
            // Without a device the context stays null, and whoever uses a bus checks for that: the
            // game then runs silently.
            for (Bus& bus : buses) bus.context = bus.device ? alcCreateContext(bus.device, format) : nullptr;
        });
    }
};

}

// --- One voice as the sound library plays it: a queue of short pieces, decoded as they are needed.

struct SoundVoice::Heard {
    const Bus& bus;
    std::unique_ptr<SoundStream> sound;
    ALuint source = 0;
    // buffers has all that were made for this voice; free are those of them not queued, so the
    // difference waits in the source.
    std::vector<ALuint> buffers, free;
    int64_t next = 0; // frame of the clip that is decoded next
    bool all = false; // nothing is left to decode

    Heard(const Bus& on, const SoundClip& clip) : bus(on), sound(clip.open()) {
        bus.use();
        // Clears an older error, so that the check below speaks of this source alone.
        alGetError();
        alGenSources(1, &source);
        if (alGetError() != AL_NO_ERROR) source = 0; // too many at once: this one stays unheard
    }
    ~Heard() {
        bus.use();
        if (source) {
            alSourceStop(source);
            // Taking the queue off comes first, since OpenAL refuses to delete buffers that a
            // source still holds.
            alSourcei(source, AL_BUFFER, 0);
            alDeleteSources(1, &source);
        }
        if (!buffers.empty()) alDeleteBuffers(ALsizei(buffers.size()), buffers.data());
    }

    void seek(int64_t frame) {
        bus.use();
        if (source) {
            alSourceStop(source);
            alSourcei(source, AL_BUFFER, 0);
        }
        // The emptied queue leaves each buffer free, also those not yet reported as processed.
        free = buffers;
        next = frame;
        all = false;
        sound->seek(frame);
    }

    // Fills one piece. The sound begins anew at the loop's end as often as it fits in.
    size_t decode(const SoundVoice& voice, std::vector<int16_t>& to) {
        const SoundClip& clip = voice.clip;
        const int channels = sound->channels();
        const int64_t from = clip.loop ? clip.loopStart : 0;
        const int64_t end = clip.loop && clip.loopEnd ? clip.loopEnd : clip.length;
        to.resize(size_t(Chunk) * channels);
        size_t done = 0;
        while (done < Chunk) {
            const int64_t last = voice.loops() ? end : clip.length;
            // Zero once next stands at or past the end, as when looping is turned on behind the
            // loop's end; the code below then goes back to from.
            const size_t wanted = size_t(std::clamp<int64_t>(last - next, 0, int64_t(Chunk - done)));
            const size_t got = wanted ? sound->read(to.data() + done * channels, wanted) : 0;
            if (got < wanted) throw std::runtime_error("its sound is damaged");
            done += got;
            next += int64_t(got);
            // A loop of 1000 frames fills a piece of 2048 by 1000, 1000 and 48, and next stands 48
            // frames after its start.
            if (next < last) continue;
            // An empty loop would never fill the piece, so it ends like a sound without one.
            if (!voice.loops() || end <= from) {
                all = true;
                break;
            }
            sound->seek(next = from);
        }
        // Only a single channel has a place in space.
        if (channels == 2 && clip.far > 0)
            for (size_t i = 0; i < done; ++i) to[i] = int16_t((to[i * 2] + to[i * 2 + 1]) / 2);
        return done;
    }

    void feed(const SoundVoice& voice, double seconds) {
        static std::vector<int16_t> samples;
        const bool mono = sound->channels() == 1 || voice.clip.far > 0;
        ALint done = 0;
        alGetSourcei(source, AL_BUFFERS_PROCESSED, &done);
        while (done-- > 0) {
            ALuint buffer = 0;
            alSourceUnqueueBuffers(source, 1, &buffer);
            free.push_back(buffer);
        }
        // At 48000 frames a second, normal pitch and a frame of 0.016 seconds this is 12768 / 2048
        // = 6, plus 2: eight pieces. Twice the pitch uses them up twice as fast and needs 14.
        const size_t enough = size_t((Ahead + seconds) * sound->rate() * voice.pitch / Chunk) + 2;
        while (!all && buffers.size() - free.size() < enough) {
            const size_t frames = decode(voice, samples);
            if (!frames) break;
            if (free.empty()) {
                alGenBuffers(1, &free.emplace_back());
                buffers.push_back(free.back());
            }
            alBufferData(free.back(), mono ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                         ALsizei(frames * (mono ? 1 : 2) * sizeof(int16_t)), sound->rate());
            alSourceQueueBuffers(source, 1, &free.back());
            free.pop_back();
        }
    }

    void apply(const SoundVoice& voice, float gain, double seconds) {
        if (!source) return;
        bus.use();
        alSourcef(source, AL_GAIN, gain);
        alSourcef(source, AL_PITCH, std::clamp(voice.pitch, 0.01f, 100.f));
        const bool placed = voice.spatial && voice.clip.far > 0;
        // A sound without a place sits at the ear itself, so that moving the listener changes
        // nothing.
        alSourcei(source, AL_SOURCE_RELATIVE, !placed);
        // z is turned round here and in setListener(), since OpenAL looks along negative z.
        alSource3f(source, AL_POSITION, placed ? voice.position[0] : 0, placed ? voice.position[1] : 0,
                   placed ? -voice.position[2] : 0);
        alSourcef(source, AL_REFERENCE_DISTANCE, voice.clip.near);
        // The linear model divides by the span between the two, which must not be 0. With near 5
        // and far 25, a distance of 15 gives half the gain.
        alSourcef(source, AL_MAX_DISTANCE, std::max(voice.clip.far, voice.clip.near + 0.01f));
        alSourcef(source, AL_ROLLOFF_FACTOR, placed ? 1 : 0);

        ALint state = 0;
        alGetSourcei(source, AL_SOURCE_STATE, &state);
        const bool runs = !voice.paused && voice.delay <= 0;
        if (!runs) {
            if (state == AL_PLAYING) alSourcePause(source);
            return;
        }
        // Stopped means that the queue ran dry or seek() emptied it. With all decoded that is the
        // end, unless the voice loops by now.
        if (state == AL_STOPPED) {
            if (all && !voice.loops()) return;
            // After a frame that took too long it goes on where the clock is.
            seek(int64_t(voice.place() * sound->rate()));
        }
        feed(voice, seconds);
        if (state != AL_PLAYING && !voice.ended) alSourcePlay(source);
    }
};

// Defined here, where Heard is complete: the pointer to it couldn't be deleted elsewhere.
SoundVoice::SoundVoice() = default;
SoundVoice::~SoundVoice() = default;

// The clock runs on through loops, so it is folded back: with a loop from 2 to 10 seconds, 11
// becomes 2 + 9 mod 8 = 3. An empty loop stays at its end.
double SoundVoice::place() const {
    const double length = clip.seconds();
    if (!loops()) return std::min(at, length);
    const double from = clip.loop ? double(clip.loopStart) / clip.rate : 0;
    const double end = clip.loop && clip.loopEnd ? double(clip.loopEnd) / clip.rate : length;
    return at < end || end <= from ? std::min(at, end) : from + std::fmod(at - from, end - from);
}

void SoundVoice::seek(double seconds) {
    at = std::clamp(seconds, 0.0, clip.seconds());
    if (heard) heard->seek(int64_t(at * clip.rate));
}

void SoundVoice::stop(double seconds) {
    stopped = true;
    // frame() fades by releaseLeft / release and ends the voice when nothing is left; 0 seconds
    // end it in the next frame.
    release = releaseLeft = std::max(seconds, 0.0);
    if (delay > 0 || paused) releaseLeft = 0; // nothing is heard that could fade
}

// --- The mixer

struct SoundMixer::Device {
    struct Category {
        float volume = 1;
        bool mute = false;
        float factor() const { return mute ? 0 : volume; }
    };
    std::map<std::string, Category> categories{{"bgm", {}}, {"se", {}}, {"voice", {}}};
    std::vector<std::shared_ptr<SoundVoice>> voices;
    struct Ending {
        std::shared_ptr<SoundVoice> voice;
        double left;
    };
    // Voices that ended by themselves, kept until what is still queued has been played.
    std::vector<Ending> tails;
    double silence = 0; // seconds without a voice
    double owed = 0;    // frames that no whole one could be rendered for yet
    std::vector<float> unheard;

    std::atomic<bool> output = false, analyser = false;
    mutable std::mutex measured;
    std::vector<Level> levels;
    std::vector<float> second;
    SoundBalance balance;
    int held = 0; // frames since the peak was held last
};

static bool opened = false;
static std::mutex rendering; // when the desktop ends the process, a sound device still asks a mixer that has gone

bool SoundMixer::isOpen() { return opened; }

SoundMixer& SoundMixer::Instance() {
    static SoundMixer mixer;
    return mixer;
}

SoundMixer::SoundMixer() : device_(std::make_unique<Device>()) {
    opened = true;
    // The devices are made within this constructor or before it, so at exit they go after the
    // mixer, whose voices still need the contexts.
    Devices::open();
    Devices::makeContexts();
    for (const Bus& bus : buses) {
        if (!bus.context) {
            base::logError("The sound mixer can't be opened; the game goes on without sound.");
            continue;
        }
        bus.use();
        alDistanceModel(AL_LINEAR_DISTANCE_CLAMPED);
    }
}

SoundMixer::~SoundMixer() {
    // Waits for a render() under way; a later one finds opened false and leaves.
    const std::lock_guard lock(rendering);
    opened = false;
    device_->output = false;
    device_->voices.clear();
    device_->tails.clear();
}

void SoundMixer::prepare() {
    Devices::open(); // here, since it reads the environment
    // At exit this future goes before the devices do, and its destructor waits for the thread, so
    // that none closes while a context is being made.
    static const std::future<void> making = std::async(std::launch::async, Devices::makeContexts);
}

std::shared_ptr<SoundVoice> SoundMixer::play(SoundClip clip, std::string category) {
    auto voice = std::make_shared<SoundVoice>();
    voice->clip = std::move(clip);
    voice->category = std::move(category);
    // True is 1: "voice" and whatever ends so goes to the speech bus.
    const Bus& bus = buses[voice->category.ends_with("voice")];
    try {
        if (bus.context) voice->heard = std::make_unique<SoundVoice::Heard>(bus, voice->clip);
    } catch (const std::exception& error) {
        voice->problem = error.what();
        voice->ended = true;
        return voice;
    }
    // Without a context it has no sound but still enters, so its clock runs and it ends in time.
    device_->voices.push_back(voice);
    return voice;
}

void SoundMixer::setVolume(const std::string& category, float volume) {
    device_->categories[category].volume = std::isfinite(volume) ? std::max(volume, 0.f) : 0;
}

void SoundMixer::setMute(const std::string& category, bool mute) { device_->categories[category].mute = mute; }

void SoundMixer::setListener(const float position[3], const float forward[3], const float up[3]) {
    const float facing[] = {forward[0], forward[1], -forward[2], up[0], up[1], -up[2]};
    for (const Bus& bus : buses) {
        if (!bus.context) continue;
        bus.use();
        alListener3f(AL_POSITION, position[0], position[1], -position[2]);
        alListenerfv(AL_ORIENTATION, facing);
    }
}

void SoundMixer::frame(double seconds) {
    Device& d = *device_;
    const auto play = [&](SoundVoice& voice, double passed) {
        if (!voice.heard) return;
        const auto category = d.categories.find(voice.category);
        // A category that isn't in the map counts as 1, such as the empty one of a movie's sound.
        float gain =
            voice.volume * voice.clip.volume * (category == d.categories.end() ? 1 : category->second.factor());
        if (voice.stopped) gain *= voice.release > 0 ? float(voice.releaseLeft / voice.release) : 0;
        try {
            voice.heard->apply(voice, std::max(gain, 0.f), passed);
        } catch (const std::exception& error) {
            voice.problem = error.what();
            voice.ended = true;
            voice.heard.reset();
        }
    };

    // A callback may play or stop others only between frames, so the list stands still here.
    for (const auto& voice : d.voices) {
        double passed = voice->paused ? 0 : seconds;
        // The delay uses the frame up first: of 0.016 seconds with 0.01 to wait, 0.006 count as
        // played. It doesn't run down while paused.
        const double waited = std::min(passed, voice->delay);
        voice->delay -= waited;
        passed -= waited;
        // Before the clock moves, since a voice that ran dry seeks to where this frame begins.
        play(*voice, seconds);
        voice->played += passed;
        // played counts real seconds, at those of the clip: with a pitch of 2 it grows twice as
        // fast.
        voice->at += passed * voice->pitch;
        if (!voice->loops() && voice->at >= voice->clip.seconds() - 1e-6) voice->ended = true;
        // The release runs down by the whole frame even while paused, so a stopped voice can't
        // hang.
        if (voice->stopped && (voice->releaseLeft -= seconds) <= 1e-6) voice->ended = true;
    }
    // Counted down before new ones enter, which thus get their full time.
    for (auto& tail : d.tails) tail.left -= seconds;
    std::erase_if(d.tails, [](const Device::Ending& tail) { return tail.left <= 0; });
    for (const auto& voice : d.voices)
        if (voice->ended && voice->heard && !voice->stopped) d.tails.push_back({voice, Tail});
    std::erase_if(d.voices, [](const auto& voice) {
        // A stopped one has faded already and frees its source at once, even if somebody still
        // holds the voice.
        if (voice->ended && voice->stopped) voice->heard.reset();
        return voice->ended;
    });

    if (d.output) return;
    // Once the last sound has faded there is nothing to mix.
    d.silence = d.voices.empty() && d.tails.empty() ? d.silence + seconds : 0;
    if (d.silence > Tail) {
        const std::lock_guard lock(d.measured);
        std::fill(d.levels.begin(), d.levels.end(), Level());
        return;
    }
    // The rest below one frame is kept: 800.4 renders 800 and leaves 0.4, so nothing drifts. A
    // frame of five seconds renders one second at most.
    d.owed += std::clamp(seconds, 0.0, 1.0) * Rate;
    const int frames = int(d.owed);
    d.owed -= frames;
    d.unheard.resize(size_t(frames) * 2);
    render(d.unheard.data(), frames);
}

void SoundMixer::render(float* stereo, int frames) {
    if (frames <= 0) return;
    std::fill(stereo, stereo + size_t(frames) * 2, 0.f);
    const std::lock_guard lastsSoLong(rendering);
    if (!opened) return;
    Device& d = *device_;
    if (buses[0].context) renderSamples(buses[0].device, stereo, frames);
    d.second.assign(size_t(frames) * 2, 0.f);
    if (buses[1].context) renderSamples(buses[1].device, d.second.data(), frames);
    // second is left as it was, so the levels below are those of speech before the balance.
    d.balance.mix({stereo, d.second.size()}, d.second);
    if (!d.analyser) return;

    const std::lock_guard lock(d.measured);
    d.levels.resize(2);
    d.held += frames;
    for (int channel = 0; channel < 2; ++channel) {
        Level& level = d.levels[channel];
        double square = 0;
        level.peak = 0;
        for (size_t i = channel; i < d.second.size(); i += 2) {
            square += double(d.second[i]) * d.second[i];
            level.peak = std::max(level.peak, std::abs(d.second[i]));
        }
        level.rms = float(std::sqrt(square / frames));
        // A peak is held until one as loud comes or more than a second's worth of frames has gone
        // by. Both channels share held, so it is reset after the loop.
        if (level.peak >= level.peakHold || d.held > Rate) level.peakHold = level.peak;
    }
    if (d.held > Rate) d.held = 0;
}

void SoundMixer::setOutput(bool runs) { device_->output = runs; }

void SoundMixer::setAnalyser(bool on) {
    device_->analyser = on;
    const std::lock_guard lock(device_->measured);
    device_->levels.clear();
}

std::vector<SoundMixer::Level> SoundMixer::levels(int bus) const {
    // Only the speech bus is measured.
    if (bus != 1 || !device_->analyser) return {};
    const std::lock_guard lock(device_->measured);
    return device_->levels;
}

}
