/*
 * Tells the sound player where its data is and what the tables say of each sound. The Adx class
 * turns fixed bundle names into paths and starts the load of one text asset from each. The Engine
 * class keeps nothing itself: each call goes to the table singletons again.
 */
#include "app/SoundConfigsParameters.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "base/Convert.h"
#include "core/Singleton.h"
#include "engine/files/Bundle.h"
#include "tables/scenario/MusicTableAccessor.h"
#include "tables/scenario/Sound_EffectTableAccessor.h"

namespace Config {

using IO::AsyncAssetLoader;

std::string SoundConfigsParametersAdx::AcfFilePath() {
    return Configs::AssetPathConverter()->convertAssetBundlePath("sound");
}
std::string SoundConfigsParametersAdx::AcbFilePath() {
    return Configs::AssetPathConverter()->convertAssetBundlePath("se.acb");
}

// The bundle and the asset in it go by different names here: the path comes from "sound", the
// asset is "mirel.acf". For the acb below both are "se.acb".
SoundConfigsParametersAdx::File SoundConfigsParametersAdx::loadAcfFile() const {
    return AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(AcfFilePath(), "mirel.acf");
}
SoundConfigsParametersAdx::File SoundConfigsParametersAdx::loadAcbFile() const {
    return AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(AcbFilePath(), "se.acb");
}

int SoundConfigsParametersEngine::NumSound() const { return Singleton<Sound_EffectTableAccessor>::Instance()->Count(); }
int SoundConfigsParametersEngine::NumMusic() const { return Singleton<MusicTableAccessor>::Instance()->Count(); }

// An id that the table doesn't have gives nullopt before any column is read, so a caller must
// check the result first.
std::optional<::Sound::SoundInfo> SoundConfigsParametersEngine::getSoundInfo(const std::string& id) const {
    const auto& table = *Singleton<Sound_EffectTableAccessor>::Instance();
    if (!table.containsKey(id)) return std::nullopt;
    // The cents are taken from the table as floats, but SoundInfo gets whole numbers; low, high
    // and step go through the same conversion.
    const auto cents = [](float value) { return base::toInteger<int>(value); };
    return ::Sound::SoundInfo{id,
                              table.getKey(id),
                              table.getFileName(id),
                              table.getVolume(id),
                              table.getDelaySec(id),
                              table.getLoop(id),
                              cents(table.getLowCent(id)),
                              cents(table.getHighCent(id)),
                              cents(table.getStepCent(id))};
}

std::optional<::Sound::MusicInfo> SoundConfigsParametersEngine::getMusicInfo(const std::string& id) const {
    const auto& table = *Singleton<MusicTableAccessor>::Instance();
    if (!table.containsKey(id)) return std::nullopt;
    return ::Sound::MusicInfo{id, table.getFileName(id), table.getVolume(id)};
}

}
