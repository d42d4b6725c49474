#pragma once
#include "base/Value.h"
#include "engine/sound/SoundStream.h"
#include <functional>

namespace engine {

// What can be played, with the sound it plays. Copies share the sound.
struct SoundClip {
    base::Value ogg = {};                                      // Ogg Vorbis, or
    std::function<std::unique_ptr<SoundStream>()> source = {}; // what reads it from elsewhere
    int channels = 1, rate = 48000;
    int64_t length = 0;                 // frames
    bool loop = false;                  // by itself, between these frames
    int64_t loopStart = 0, loopEnd = 0; // an end of 0 is the sound's own
    float near = 0, far = 0;            // as a 3D sound: full up to near, silent from far on
    float volume = 1;
    // A sheet gives its short sounds a place to be kept in once they have been decoded. Copies share that, too.
    struct Decoded;
    std::shared_ptr<Decoded> decoded = {};

    double seconds() const { return double(length) / rate; }
    base::ByteView bytes() const { return ogg.isText() ? base::bytesOf(ogg.asText()) : ogg.asBytes(); }
    std::unique_ptr<SoundStream> open() const; // throws std::runtime_error, as does
    // Comments in the file tell the rest: LOOPSTART and LOOPEND in frames (LOOPSTART=0 loops all of it), NEAR and FAR.
    static SoundClip fromOgg(base::ByteView ogg);
};

struct Cue {
    uint32_t id = 0;
    std::string name;
    SoundClip clip;
};

// The cues of one file in stored order.
class CueSheet {
public:
    // Throws std::runtime_error for a damaged file. A sheet that was written with its sounds apart needs them too.
    static std::shared_ptr<const CueSheet> read(base::ByteView catalogue, base::ByteView waves = {});

    const std::vector<Cue>& cues() const { return cues_; }
    const Cue* find(std::string_view name) const;
    const Cue* find(uint32_t id) const;

    struct Files {
        base::Bytes catalogue, waves;
    };
    static Files write(const std::vector<Cue>& cues, bool wavesApart = false);

private:
    std::vector<Cue> cues_;
};

// Several files in one, by name: a piece of music with its catalogue and its sound.
class SoundArchive {
public:
    static SoundArchive read(base::ByteView archive); // throws std::runtime_error
    static base::Bytes write(const std::vector<std::pair<std::string, base::Bytes>>& files);
    std::vector<std::string> names() const;
    base::ByteView find(std::string_view name) const; // null data where there is none

private:
    base::Value files_;
};

}
