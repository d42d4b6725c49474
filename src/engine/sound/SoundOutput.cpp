/*
 * Opens the default SDL sound device as a stereo float stream whose callback pulls its samples out
 * of the mixer. The mixer is told when a device starts and stops rendering, as it has to do its
 * mixing by itself in between. update() hands a pause on to the device, notices when it has
 * stopped, and then tries for another at growing intervals.
 */
#include "engine/sound/SoundOutput.h"
#include "base/Log.h"
#include "engine/Time.h"
#include "engine/sound/SoundMixer.h"
#include <SDL.h>
#include <algorithm>
#include <utility>

namespace engine {

struct SoundOutput::Device {
    SDL_AudioDeviceID id = 0;
    double nextTry = 0; // real time; 0: none is due
    double pause = 0;   // before it
    bool hasFocus = false;

    static void fill(void* mixer, Uint8* to, int size) {
        // SDL counts in bytes, the mixer in frames of two floats: 8192 bytes are 1024 frames.
        static_cast<SoundMixer*>(mixer)->render(reinterpret_cast<float*>(to), size / int(2 * sizeof(float)));
    }
};

SoundOutput::SoundOutput() : device_(std::make_unique<Device>()) { open(); }

SoundOutput::~SoundOutput() { close(); }

void SoundOutput::open() {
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
        // nextTry is 0 here only when the constructor calls, so failed retries aren't logged
        // again.
        if (device_->nextTry == 0) base::log(std::string("No sound device: ") + SDL_GetError());
        return close();
    }
    mixer.setOutput(true);
    SDL_PauseAudioDevice(device_->id, 0);
}

void SoundOutput::close() {
    if (device_->id) {
        // The mixer is told after this, when render() can no longer be running on the device's
        // thread.
        SDL_CloseAudioDevice(device_->id); // waits for the callback
        SoundMixer::Instance().setOutput(false);
    }
    device_->id = 0;
    if (SDL_WasInit(SDL_INIT_AUDIO)) SDL_QuitSubSystem(SDL_INIT_AUDIO); // or it never hears of a new sound server
}

bool SoundOutput::isOpen() const { return device_->id != 0; }

void SoundOutput::update(bool isPaused) {
    constexpr double ShortestPause = 3, LongestPause = 60; // each try halts the game for a moment
    if (isOpen()) {
        const SDL_AudioStatus status = SDL_GetAudioDeviceStatus(device_->id);
        if (status != SDL_AUDIO_STOPPED) {
            if (isPaused != (status == SDL_AUDIO_PAUSED)) SDL_PauseAudioDevice(device_->id, isPaused);
            return;
        }
        base::log("The sound device has gone.");
        close();
        device_->nextTry = Time::realtime();
        device_->pause = ShortestPause;
    }
    const bool hasFocus = SDL_GetKeyboardFocus() != nullptr;
    // True just in the frame in which the focus returns; such a try doesn't wait for nextTry.
    const bool isBack = !std::exchange(device_->hasFocus, hasFocus) && hasFocus; // with her headphones on, perhaps
    if (device_->nextTry == 0 || (Time::realtime() < device_->nextTry && !isBack)) return; // 0: there never was one
    open();
    device_->nextTry = isOpen() ? 0 : Time::realtime() + device_->pause;
    // After a loss the first try comes at once, the next ones after 3, 6, 12, 24, 48 and then
    // every 60 seconds.
    device_->pause = std::min(2 * device_->pause, LongestPause);
}

}
