#pragma once
#include "engine/sound/CueSheet.h"

namespace engine {

// One sound that is being played. Its clock is the engine's, so it ends in the same frame with a sound device or
// without one. What is set here is heard from the next frame on.
struct SoundVoice {
    SoundClip clip;
    std::string category;
    float volume = 1;
    float pitch = 1; // factor
    bool loop = false;
    bool paused = false;
    bool spatial = false;
    float position[3] = {}; // in the world

    double delay = 0;   // seconds until it begins
    double played = 0;  // seconds since then, over all loops and without pauses
    double at = 0;      // seconds within the clip, likewise counted on
    bool ended = false; // over, or damaged:
    std::string problem;

    bool loops() const { return loop || clip.loop; }
    double place() const;      // within the clip
    void seek(double seconds); // within the clip
    void stop(double release); // fades out over that many seconds; the mixer keeps it until then

    struct Heard; // its part in the sound library
    std::unique_ptr<Heard> heard;
    bool stopped = false; // fades out
    double release = 0, releaseLeft = 0;
    SoundVoice();
    ~SoundVoice();
};

// Mixes all voices, in categories, on two buses: 1 carries "voice" and "…_voice" and can be measured, 0 all others.
class SoundMixer {
public:
    static SoundMixer& Instance();
    static bool isOpen();  // somebody has asked for it
    static void prepare(); // on another thread, for who will ask soon
    ~SoundMixer();

    std::shared_ptr<SoundVoice> play(SoundClip clip, std::string category);

    void setVolume(const std::string& category, float volume);
    void setMute(const std::string& category, bool mute);

    void setListener(const float position[3], const float forward[3], const float up[3]);

    // Levels of a bus, one entry for each channel; none while the analyser is off. 1 is full scale.
    struct Level {
        float rms = 0, peak = 0, peakHold = 0;
    };
    void setAnalyser(bool on);
    std::vector<Level> levels(int bus) const;

    // Once a frame, with unscaled time. Without an output it also mixes what belongs to that time.
    void frame(double seconds);

    // What a sound device asks for, on its own thread: stereo at 48,000 Hz.
    static constexpr int Rate = 48000;
    void render(float* stereo, int frames);
    void setOutput(bool runs); // a device renders from now on

private:
    SoundMixer();
    struct Device;
    std::unique_ptr<Device> device_;
};

}
