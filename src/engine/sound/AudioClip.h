#pragma once
#include "engine/Asset.h"
#include "engine/sound/CueSheet.h"
#include <memory>

namespace engine {

class AddressReader;

// A sound as an asset, or one that is being fetched.
class AudioClip : public Asset {
public:
    AudioClip(std::string name, SoundClip clip);
    ~AudioClip() override;
    static Ref<AudioClip> stream(const std::string& address); // Ogg Vorbis

    bool isLoading();
    float length() { return isLoading() ? 0 : float(clip_.seconds()); } // seconds
    const SoundClip* sound() { return isLoading() || !clip_.length ? nullptr : &clip_; }

private:
    SoundClip clip_;
    std::unique_ptr<AddressReader> reader_;
};

}
