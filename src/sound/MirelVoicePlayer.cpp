/*
 * Plays character voices: cue sheets are loaded by name, lines play from them on a fixed pool of
 * sources, and the loudness of one bus can be read back. Calls that give an owner and a use get
 * their names from the actress voice table and then join the calls that take names. setup() has to
 * run before lines are played, since it alone adds sources to the pool. A sheet is listed in
 * acbFileData_ from the start of its load until the load fails or the sheet is removed. The late
 * update reclaims sources and, while the analyser is on, refreshes the levels.
 */
#include "sound/MirelVoicePlayer.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/sound/Sound.h"
#include "sound/AcbFileData.h"
#include "tables/scenario/Actress_VoiceTableAccessor.h"

COMPONENT(Sound::MirelVoicePlayer)

namespace Sound {

using engine::Stream;
using engine::Unit;
using Status = engine::SoundSource::Status;

static engine::Ref<MirelVoicePlayer> instance_g;

engine::Ref<MirelVoicePlayer> MirelVoicePlayer::Instance() { return instance_g; }

void MirelVoicePlayer::created() {
    // The first player created is the one that Instance() gives; a later one doesn't take its
    // place while it is there.
    if (!instance_g) instance_g = this;
    engine::Sound::attachBusSetting(DSP_BUS_NAME);
}

void MirelVoicePlayer::setup() {
    // Clearing first lets setup() run again without piling up sources: the pool then gets 20, not
    // 40.
    atomSources_.clear();
    for (int i = 0; i < MostVoices; i++) atomSources_.add(*object(), VOICE_CATEGORY_NAME);
    setBusAnalyzer(false);
}

void MirelVoicePlayer::destroyed() {
    engine::Sound::detachBusSetting();
    setBusAnalyzer(false);
    removeVoiceAssetAll();
    // A second player that goes away leaves the reference to the first one alone.
    if (instance_g.get() == this || !instance_g) instance_g = nullptr;
}

void MirelVoicePlayer::setVolume(float volume) {
    // Values outside 0 to 1 are brought to the nearer end, so 1.5 sets 1. This is the volume of
    // the category that setup() gives to its sources, not of a single line.
    engine::Sound::setCategoryVolume(VOICE_CATEGORY_NAME, engine::clamp01(volume));
}
void MirelVoicePlayer::setEnable(bool isEnable) { engine::Sound::setCategoryMute(VOICE_CATEGORY_NAME, !isEnable); }

// --- cue sheets

struct VoiceFiles {
    std::string bundle, catalogue;
};

static VoiceFiles filesOf(base::Hash ownerId, MirelVoicePlayer::AssetType type) {
    using Type = MirelVoicePlayer::AssetType;
    const auto table = Singleton<Actress_VoiceTableAccessor>::Instance();
    switch (type) {
    case Type::Battle: return {table->getBattleAssetBundle(ownerId), table->getBattleAcbFile(ownerId)};
    case Type::Strengthen: return {table->getStrengthenAssetBundle(ownerId), table->getStrengthenAcbFile(ownerId)};
    case Type::Home: return {table->getHomeAssetBundle(ownerId), table->getHomeAcbFile(ownerId)};
    // Scenario has no case of its own and is answered here, from the table's getters without a
    // prefix.
    default: return {table->getAssetBundle(ownerId), table->getAcbFile(ownerId)};
    }
}

std::string MirelVoicePlayer::getCueSheet(base::Hash ownerId, AssetType type) const {
    return filesOf(ownerId, type).catalogue;
}

Stream<Unit> MirelVoicePlayer::loadVoiceAsset(const std::string& assetBundle, const std::string& acbFile,
                                              const std::string& cueSheet) {
    // Being listed is enough, loaded or not: a second call during a load ends at once, so its end
    // doesn't mean that the sheet is READY. Empty names end the same way, without an error.
    if (assetBundle.empty() || acbFile.empty() || cueSheet.empty() || searchACBCueSheet(cueSheet))
        return engine::unit();
    // Listed before the load starts, so that further calls find it and its status reads LOADING
    // meanwhile.
    const auto data = acbFileData_.emplace_back(std::make_shared<AcbFileData>(cueSheet));
    const std::weak_ptr<AcbFileData> weak = data;
    // The handler holds a weak pointer so as not to keep a removed sheet alive; if the sheet has
    // gone, lock() gives null, which matches no entry. Taking out a failed sheet lets a later call
    // try it again.
    return data->load(acbFile, weak).doOnError(engine::whileAlive(*this, [this, weak](std::exception_ptr) {
        std::erase(acbFileData_, weak.lock());
    }));
}

Stream<Unit> MirelVoicePlayer::loadVoiceAsset(base::Hash ownerId, AssetType type) {
    const VoiceFiles files = filesOf(ownerId, type);
    // The catalogue's name serves as file and as cue sheet, which is why getCueSheet() can return
    // it for lookups and playing.
    return loadVoiceAsset(files.bundle, files.catalogue, files.catalogue);
}

// Without these voices the game goes on all the same.
static void callAtEnd(const Stream<Unit>& load, const std::function<void()>& callback) {
    load.subscribe(
        [callback](Unit) {
            if (callback) callback();
        },
        [callback](std::exception_ptr error) {
            engine::report(error, "loading voices");
            if (callback) callback();
        });
}
void MirelVoicePlayer::loadVoiceAsset(base::Hash ownerId, AssetType type, std::function<void()> callback) {
    callAtEnd(loadVoiceAsset(ownerId, type), callback);
}
void MirelVoicePlayer::loadVoiceAsset(const std::string& acbFile, std::function<void()> callback) {
    callAtEnd(loadVoiceAsset(acbFile, acbFile, acbFile), callback);
}

const AcbFileData* MirelVoicePlayer::searchACBCueSheet(const std::string& cueSheet) const {
    for (const auto& data : acbFileData_)
        if (data->cueSheet() == cueSheet) return data.get();
    return nullptr;
}

MirelVoicePlayer::AssetStatus MirelVoicePlayer::getVoiceAssetStatus(const std::string& cueSheet) const {
    const AcbFileData* data = searchACBCueSheet(cueSheet);
    if (!data) return AssetStatus::NOT_EXIST;
    return data->IsLoaded() ? AssetStatus::READY : AssetStatus::LOADING;
}
MirelVoicePlayer::AssetStatus MirelVoicePlayer::getVoiceAssetStatus(base::Hash ownerId, AssetType type) const {
    return getVoiceAssetStatus(getCueSheet(ownerId, type));
}

std::vector<std::string> MirelVoicePlayer::getLoadedList() const {
    std::vector<std::string> names;
    for (const auto& data : acbFileData_) names.push_back(data->cueSheet());
    return names;
}

void MirelVoicePlayer::removeVoiceAssetCueSheet(const std::string& cueSheet) {
    // Comes before the erase, as a voice may still be using the sheet. Sources aren't matched to
    // sheets, so all of them stop, even where no entry has this name.
    stopVoiceAll();
    std::erase_if(acbFileData_, [&](const auto& data) { return data->cueSheet() == cueSheet; });
}
void MirelVoicePlayer::removeVoiceAsset(base::Hash ownerId, AssetType type) {
    if (const std::string cueSheet = getCueSheet(ownerId, type); !cueSheet.empty()) removeVoiceAssetCueSheet(cueSheet);
}
void MirelVoicePlayer::removeVoiceAssetAll() {
    stopVoiceAll();
    acbFileData_.clear();
}

// --- lines

AtomSourceHolder* MirelVoicePlayer::holderFor(int playerId) {
    for (AtomSourceHolder* holder : atomSources_.Active()) {
        // -1 matches no holder, so such lines each take a new one and may overlap. For player 7,
        // the second line finds the holder that the first one marked with 7, stops it and plays on
        // it, under the same Handle.
        if (playerId == -1 || holder->PlayerId != playerId) continue;
        holder->AtomSource->stop();
        return holder;
    }
    AtomSourceHolder* holder = atomSources_.alloc();
    if (holder) holder->PlayerId = playerId;
    return holder;
}

int MirelVoicePlayer::playVoice(const std::string& cuesheet, const std::string& voiceId, int playerId) {
    // An empty voice id is refused before holderFor() runs, so it doesn't cut off what the speaker
    // is saying.
    AtomSourceHolder* holder = voiceId.empty() || atomSources_.isFull() ? nullptr : holderFor(playerId);
    if (!holder) return -1;
    holder->AtomSource->cueSheet = cuesheet;
    holder->AtomSource->play(voiceId);
    return holder->Handle;
}

int MirelVoicePlayer::playVoice(base::Hash ownerId, AssetType type, const std::string& voiceId, int playerId) {
    const std::string cueSheet = getCueSheet(ownerId, type);
    return cueSheet.empty() ? -1 : playVoice(cueSheet, voiceId, playerId);
}

bool MirelVoicePlayer::isPlayVoice(int handle) const {
    const AtomSourceHolder* holder = atomSources_.get(handle);
    // A handle without a holder counts as stopped. Preparing counts as playing, so a line that has
    // only just begun isn't taken for finished.
    const Status status = holder ? holder->AtomSource->status() : Status::Stopped;
    return status == Status::Preparing || status == Status::Playing;
}

void MirelVoicePlayer::stopVoice(int handle) {
    if (AtomSourceHolder* holder = atomSources_.get(handle)) atomSources_.free(*holder);
}
void MirelVoicePlayer::stopVoiceAll() {
    // Walks a copy of the list, so that freeing holders can't upset the loop.
    for (AtomSourceHolder* holder : std::vector(atomSources_.Active())) atomSources_.free(*holder);
}

// --- levels

void MirelVoicePlayer::setBusAnalyzer(bool isOn) {
    // Only a change reaches the engine. Switching off leaves the three levels at their last
    // values.
    if (isOn == isActiveBusAnalyzer_) return;
    isActiveBusAnalyzer_ = isOn;
    engine::Sound::setBusAnalyser(isOn);
}

void MirelVoicePlayer::eachLateUpdate() {
    // Stands before the analyser check, so that sources are reclaimed whether or not levels are
    // measured.
    atomSources_.reclaim();
    if (!isActiveBusAnalyzer_) return;
    const auto levels = engine::Sound::busLevels(DSP_BUS_ID);
    // Without an answer the former levels stay; otherwise the first entry alone is used.
    if (levels.empty()) return;
    peakLevel_ = levels[0].peak;
    rmsLevel_ = levels[0].rms;
    peakHoldLevel_ = levels[0].peakHold;
}

}
