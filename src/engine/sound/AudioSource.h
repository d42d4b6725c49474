#pragma once
#include "engine/Component.h"
#include "engine/sound/AudioClip.h"

namespace engine {

struct SoundVoice;

// Plays one clip, without categories or cues.
class AudioSource final : public Component {
public:
    static constexpr bool Scripted = false;

    AudioSource();
    ~AudioSource() override;

    void setClip(AudioClip* clip); // what plays stops
    float volume = 1;
    float pitch = 1; // a factor
    bool mute = false, loop = false;
    int priority = 128; // 0 (keep) to 256; kept only, since no voice is ever dropped

    void play(float delay = 0); // counts as playing from the call on
    void stop();
    void pause(bool pause = true);
    bool isPlaying() const;
    double position() const; // seconds within the clip
    void setPosition(double seconds);

    void disabled() override;
    void destroyed() override;
    void fields(Fields& f) override;

    static void frame(); // once a frame, by the frame loop

private:
    void apply();

    Ref<AudioClip> clip_;
    std::shared_ptr<SoundVoice> voice_;
    bool waits_ = false; // for its clip to be loaded
    float delay_ = 0;
};

}
