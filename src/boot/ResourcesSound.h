#pragma once
#include "core/ComponentEx.h"
#include "core/ServiceLocator.h"
#include <unordered_map>

namespace engine {
class SoundListener;
class SoundSource;
}

namespace Title {

// The sounds of the scenes before the game: they are packaged with the client. Nothing is heard, and nothing fails,
// before the set-up is over or where a key has no row in the table of these sounds.
class ResourcesSound {
public:
    enum class SoundType { Bgm, Se, Voice };
    class ResourcesSoundCore;

    static void setup(); // runs on through scene changes; once until `clear`
    static bool IsValid();
    static void
    setVolume(bool isMute); // of what is played from now on; the player's options count again where it isn't

    // The row tells what kind of sound it is; the three names are there to be read.
    static void playSe(const std::string& key) { play(key); }
    static void playBgm(const std::string& key) { play(key); }
    static void playVoice(const std::string& key) { play(key); }
    static void stopSe(const std::string& key) { stop(key); }
    static void stopBgm(const std::string& key) { stop(key); }
    static void stopVoice(const std::string& key) { stop(key); }
    static bool isReadySe(const std::string&) { return IsValid(); }
    static bool isReadyBgm(const std::string&) { return IsValid(); }
    static bool isReadyVoice(const std::string&) { return IsValid(); }
    static void clear();
    static ResourcesSoundCore* instanceOrNull();

private:
    static void play(const std::string& key);
    static void stop(const std::string& key);
};

class ResourcesSound::ResourcesSoundCore : public ComponentEx {
public:
    static constexpr float FADE_TIME = 300; // milliseconds in which music ends
    static constexpr const char* RESOURCES_SOUND_ACB_PATH = "Sound/title.acb";
    static constexpr const char* CUE_SHEET_NAME = "resources";

    void setup();
    bool IsInit() const { return isInit_; }
    void setVolume(bool isMute);
    void play(const std::string& key);
    void stop(const std::string& key);
    void release();
    void destroyed() override { release(); }

private:
    struct SoundInfo {
        std::string fileName; // the cue
        float volume = 1;
        engine::Ref<engine::SoundSource> source;
        SoundType type = SoundType::Se;
    };
    engine::Routine setupCore(engine::Observer<engine::Unit> observer);
    engine::Routine loadSound(std::string cueSheetName, std::string acbFilePath);
    void createSoundInfo();
    engine::SoundSource* createSource();
    SoundInfo* find(const std::string& key);

    bool isInit_ = false;
    engine::Serial initProcess_;
    float seVolume_ = 1, bgmVolume_ = 1, voiceVolume_ = 1;
    engine::Ref<engine::SoundListener> listener_;
    std::unordered_map<std::string, SoundInfo> soundTable_;
};

}
