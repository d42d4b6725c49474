#pragma once
#include "engine/sound/CueSheet.h"
#include "engine/sound/SoundMixer.h"
#include <map>
#include <set>

namespace engine {

// An archive that is being opened. One that is stopped before it is done frees itself.
class SoundBinding {
public:
    bool isDone() const { return done_; }
    const std::string& error() const { return error_; } // empty: none
    void stop() { stopped_ = true, sheets_.clear(); }
    // Null until it is done, and where there is no such one.
    std::shared_ptr<const CueSheet> sheet(const std::string& catalogueFile, const std::string& waveFile) const;

private:
    friend struct Sound;
    using Sheets = std::map<std::pair<std::string, std::string>, std::shared_ptr<const CueSheet>>;
    struct Content {
        Sheets sheets;
        std::string error;
    };
    static Content read(const std::string& path);

    std::string error_;
    Sheets sheets_; // by their two files
    bool done_ = false, stopped_ = false;
};

// What all sound sources share.
struct Sound {
    // Cue sheets, by name. One of a name that is taken replaces that; what still plays from it plays on. Adding throws
    // std::runtime_error for a damaged one.
    static void addSheet(const std::string& name, base::ByteView catalogue);
    static void addSheet(const std::string& name, const SoundBinding& archive, const std::string& catalogueFile,
                         const std::string& waveFile);
    static void removeSheet(const std::string& name);
    static std::shared_ptr<const CueSheet> sheet(const std::string& name); // null where there is none

    static std::shared_ptr<SoundBinding> bind(const std::string& path); // done in a later frame

    // The categories "bgm", "se" and "voice" always exist. A mute stops nothing.
    static void setCategoryVolume(const std::string& category, float volume);
    static void setCategoryMute(const std::string& category, bool mute);

    // The acoustic configuration: how loud each category is by itself, "bgm 0.8" on a line. It may come and go in any
    // order.
    static void registerConfiguration(base::ByteView bytes);
    static void unregisterConfiguration();

    static void attachBusSetting(const std::string& name);
    static void detachBusSetting();
    static void setBusAnalyser(bool on);
    static std::vector<SoundMixer::Level> busLevels(int bus); // by channel; none while the analyser is off

    // Names of all cues that have begun since somebody emptied it.
    static std::set<std::string>& heard();
};

}
