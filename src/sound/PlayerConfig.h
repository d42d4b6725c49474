#pragma once
#include "engine/Stream.h"
#include <memory>
#include <optional>
#include <string>
#include <utility>

namespace engine {
class TextAsset;
}

// What the game tells its sound player, once for the process.
namespace Sound {

template <class Interface>
class PlayerConfig {
public:
    using IParameters = Interface;
    static void initialize(std::unique_ptr<IParameters> parameters) { // later calls change nothing
        if (!param_g) param_g = std::move(parameters);
    }
    static std::unique_ptr<IParameters> exchange(std::unique_ptr<IParameters> parameters) { // gives the former ones
        return std::exchange(param_g, std::move(parameters));
    }
    static bool IsInitialized() { return param_g != nullptr; }
    static const IParameters& Parameters() { return *param_g; }

private:
    static inline std::unique_ptr<IParameters> param_g;
};

// For the player of cue sheets.
struct IParametersAdx {
    using File = engine::Stream<engine::Ref<engine::TextAsset>>;
    virtual ~IParametersAdx() = default;
    virtual std::string CueSheetName() const = 0;
    virtual std::string AwbFileName() const = 0; // empty: the sheet holds its sounds itself
    virtual File loadAcfFile() const = 0;
    virtual File loadAcbFile() const = 0;
};
using PlayerConfigAdx = PlayerConfig<IParametersAdx>;

// For the player of single files. Entries are named by their rows.
struct SoundInfo {
    std::string Id, Key, FileName;
    float Volume = 1, DelaySec = 0;
    bool IsLoop = false;
    int LowCent = 0, HighCent = 0, StepCent = 1; // the pitches that it may have
};
struct MusicInfo {
    std::string Id, FileName;
    float Volume = 1;
};
struct IParametersEngine {
    virtual ~IParametersEngine() = default;
    virtual int NumSound() const = 0;
    virtual int NumMusic() const = 0;
    virtual std::optional<SoundInfo> getSoundInfo(const std::string& id) const = 0; // none: there is no such row
    virtual std::optional<MusicInfo> getMusicInfo(const std::string& id) const = 0;
};
using PlayerConfigEngine = PlayerConfig<IParametersEngine>;

}
