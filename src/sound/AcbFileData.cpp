#include "sound/AcbFileData.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "engine/files/Bundle.h"
#include "engine/sound/Sound.h"

namespace Sound {

engine::Stream<engine::Unit> AcbFileData::load(const std::string& acbFile, std::weak_ptr<AcbFileData> self) {
    const std::string assetName = acbFile + ".acb";
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(
               Configs::AssetPathConverter()->convertAssetBundlePath(assetName), assetName)
        .where([self](const engine::Ref<engine::TextAsset>&) { return !self.expired(); }) // else it was let go
        .map([self](const engine::Ref<engine::TextAsset>& file) {
            const auto data = self.lock();
            engine::Sound::addSheet(data->cueSheet_, file->bytes());
            data->isLoaded_ = true;
        });
}

AcbFileData::~AcbFileData() {
    if (isLoaded_) engine::Sound::removeSheet(cueSheet_);
}

static std::vector<engine::Cue> cuesOf(const std::string& cueSheet) {
    const auto sheet = engine::Sound::sheet(cueSheet);
    return sheet ? sheet->cues() : std::vector<engine::Cue>();
}

int AcbFileData::VoiceTotal() const { return int(cuesOf(cueSheet_).size()); }

std::vector<uint32_t> AcbFileData::getCueIdToIndexList() const {
    std::vector<uint32_t> ids;
    for (const engine::Cue& cue : cuesOf(cueSheet_)) ids.push_back(cue.id);
    return ids;
}

std::string AcbFileData::cueId2Name(uint32_t id) const {
    const auto sheet = engine::Sound::sheet(cueSheet_);
    const engine::Cue* cue = sheet ? sheet->find(id) : nullptr;
    return cue ? cue->name : "";
}

}
