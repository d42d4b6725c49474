/*
 * Loads a cue sheet's .acb file from its asset bundle, adds its bytes to the sound engine under
 * the sheet's name, and returns a Handler whose disposal removes the sheet again.
 */
#include "sound/SoundACBLoader.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Diagnostics.h"
#include "engine/files/Bundle.h"
#include "engine/sound/Sound.h"

namespace Common {

engine::Stream<std::shared_ptr<SoundACBLoader::Handler>> SoundACBLoader::load(const std::string& cueSheetName) {
    const std::string assetName = cueSheetName + ".acb";
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(
               Configs::AssetPathConverter()->convertAssetBundlePath(assetName), assetName)
        .map([cueSheetName](const engine::Ref<engine::TextAsset>& file) {
            engine::Sound::addSheet(cueSheetName, file->bytes());
            return std::make_shared<Handler>(cueSheetName);
        });
}

void SoundACBLoader::Handler::Dispose() {
    // An empty name marks the handler as disposed, so further calls, the destructor's included,
    // remove nothing twice.
    if (!name_.empty()) engine::Sound::removeSheet(std::exchange(name_, ""));
}

SoundACBLoader::Handler::~Handler() {
    // Has to come before Dispose(), which empties the name.
    if (!name_.empty()) Diagnostics::Error::warn("acbHandler is not disposed:" + name_);
    Dispose();
}

}
