/*
 * Opens the default sound device through SDL and lets it pull samples from the mixer. Without a
 * device it logs that, and isOpen() stays false.
 */
#include "engine/SoundOutput.h"
#include "base/Log.h"
#include "engine/SoundMixer.h"
#include <SDL.h>

namespace engine {

struct SoundOutput::Device {
    SDL_AudioDeviceID id = 0;

    static void fill(void* mixer, Uint8* to, int size) {
        // Two channels of 4-byte floats make 8 bytes a frame, so 8192 bytes ask for 1024 frames.
        static_cast<SoundMixer*>(mixer)->render(reinterpret_cast<float*>(to), size / int(2 * sizeof(float)));
    }
};

SoundOutput::SoundOutput() : device_(std::make_unique<Device>()) {
    SoundMixer& mixer = SoundMixer::Instance();
    SDL_AudioSpec wanted{};
    wanted.freq = SoundMixer::Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.callback = Device::fill;
    wanted.userdata = &mixer;
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device_->id = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (!device_->id) {
        base::log(std::string("No sound device: ") + SDL_GetError());
        return;
    }
    // SDL opens a device paused, so the mixer is told before the first callback.
    mixer.setOutput(true);
    SDL_PauseAudioDevice(device_->id, 0);
}

SoundOutput::~SoundOutput() {
    if (!device_->id) return;
    SDL_CloseAudioDevice(device_->id); // waits for the callback
    SoundMixer::Instance().setOutput(false);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

bool SoundOutput::isOpen() const { return device_->id != 0; }

}
