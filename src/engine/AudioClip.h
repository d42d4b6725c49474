#pragma once
#include "engine/CueSheet.h"
#include "engine/Ref.h"
#include <memory>

namespace engine {

class AddressReader;

// A sound as an asset, or one that is being fetched.
class AudioClip : public Target {
public:
    AudioClip(std::string name, SoundClip clip);
    ~AudioClip() override;
    static Ref<AudioClip> stream(const std::string& address); // Ogg Vorbis

    const std::string& name() const { return name_; }
    bool isLoading();
    float length() { return isLoading() ? 0 : float(clip_.seconds()); } // seconds
    const SoundClip* sound() { return isLoading() || !clip_.length ? nullptr : &clip_; }

private:
    std::string name_;
    SoundClip clip_;
    std::unique_ptr<AddressReader> reader_;
};

}
