/*
 * Two sources of settings for the sound player, one for each of its interfaces. The Adx one loads
 * files out of asset bundles, the Engine one looks rows up in the game's tables; neither has
 * fields of its own.
 */
#pragma once
#include "sound/PlayerConfig.h"

namespace Config {

class SoundConfigsParametersAdx : public ::Sound::IParametersAdx {
public:
    // Bundles that stay open while the game runs.
    static std::string AcfFilePath();
    static std::string AcbFilePath();

    std::string CueSheetName() const override { return "se"; }
    std::string AwbFileName() const override { return ""; }
    File loadAcfFile() const override;
    File loadAcbFile() const override;
};

class SoundConfigsParametersEngine : public ::Sound::IParametersEngine {
public:
    int NumSound() const override;
    int NumMusic() const override;
    std::optional<::Sound::SoundInfo> getSoundInfo(const std::string& id) const override;
    std::optional<::Sound::MusicInfo> getMusicInfo(const std::string& id) const override;
};

}
