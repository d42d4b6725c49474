#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {

struct SoundVoice;
struct SoundClip;

// Plays the cues of a sheet. Everything works while it is disabled, and a change is heard at once.
class SoundSource final : public Component {
public:
    static constexpr bool Scripted = false;
    enum class Status { Stopped, Preparing, Playing, PlayEnd, Error };

    SoundSource();
    ~SoundSource() override;

    std::string cueSheet;
    std::string category = "se";
    float volume = 1;
    float pitch = 0;         // cents
    bool loop = false;       // besides what the cue says
    float release = 0;       // milliseconds in which it fades after a stop
    bool spatial = false;    // is heard from where it is
    bool lowLatency = false; // kept only
    Ref<Transform> follows;  // is heard from there instead

    bool play(const std::string& cue); // replaces what plays; false where there is no such cue
    bool play(uint32_t cueId);
    void stop(); // the status reads Stopped at once
    void pause(bool pause);
    Status status() const; // a paused one is playing
    int64_t time() const;  // milliseconds; counts on over loops

    void destroyed() override;
    void fields(Fields& f) override;

    static void frame(float unscaledDelta); // once a frame, by the frame loop

private:
    bool play(const SoundClip* clip, const std::string& cue);
    void apply();

    std::shared_ptr<SoundVoice> voice_;
    Status status_ = Status::Stopped;
};

}
