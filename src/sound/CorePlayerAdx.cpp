#include "sound/CorePlayerAdx.h"
#include "app/Configs.h"
#include "assets/AssetDataBase.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/files/Bundle.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundListener.h"
#include "sound/PlayerConfig.h"
#include "tables/scenario/MusicTableAccessor.h"
#include "tables/scenario/Sound_EffectTableAccessor.h"

COMPONENT(Sound::CorePlayerAdx)

namespace Sound {

using engine::Object;
using engine::Stream;
using engine::Unit;
using Status = engine::SoundSource::Status;

static bool sounds(const engine::SoundSource* source) {
    return source && (source->status() == Status::Preparing || source->status() == Status::Playing);
}

// --- set up

void CorePlayerAdx::setup(Callback callback, std::function<void()> destroy) {
    destroy_ = std::move(destroy);
    seReverseTable_.clear();
    const auto table = Singleton<Sound_EffectTableAccessor>::Instance();
    for (const base::Hash row : table->HashKeys())
        seReverseTable_[base::hashName(table->getKey(row))] = {
            .FileName = table->getFileName(row),
            .CueSheetName = table->getBundleName(row),
            .Volume = engine::clamp01(table->getVolume(row)),
            .IsLoop = table->getLoop(row),
            .IsLowLatency = table->getIsLowLatency(row),
        };
    start(setupCore(std::move(callback)));
}

engine::Routine CorePlayerAdx::setupCore(Callback callback) {
    bool isReady = false;
    try {
        const auto& config = PlayerConfigAdx::Parameters();
        const auto [acf, acb] = co_await engine::whenAll(config.loadAcfFile(), config.loadAcbFile());
        engine::Sound::registerConfiguration(acf->bytes());
        engine::Sound::addSheet(config.CueSheetName(), acb->bytes());
        atomSources_.clear();
        for (int i = 0; i < MostSounds; i++) {
            atomSources_.add(*object(), "se");
            if (i % 4 == 0) co_await engine::nextFrame();
        }
        if (!atomSourceBgm_) {
            atomSourceBgm_ = object()->add<engine::SoundSource>();
            atomSourceBgm_->category = "bgm";
            Object* listener = Object::create("listener", transform());
            listener->add<engine::SoundListener>();
            atomListenerTrans_ = listener->transform();
        }
        setListenerPos({}, {});
        isReady = true;
    } catch (...) {
        engine::reportCurrent("setting the sound up");
    }
    callback(isReady);
}

void CorePlayerAdx::destroyed() {
    asyncBgmLoading_ = nullptr;
    unloadBGM({});
    seReverseTable_.clear();
    if (const auto destroy = std::exchange(destroy_, nullptr)) destroy();
}

const engine::CueSheet* CorePlayerAdx::sheet() const {
    return atomSources_.empty() ? nullptr : engine::Sound::sheet(PlayerConfigAdx::Parameters().CueSheetName()).get();
}
int CorePlayerAdx::CueTotal() const { return sheet() ? int(sheet()->cues().size()) : 0; }
uint32_t CorePlayerAdx::index2CueId(int index) const {
    return index >= 0 && index < CueTotal() ? sheet()->cues()[size_t(index)].id : 0;
}
std::string CorePlayerAdx::index2CueName(int index) const {
    return index >= 0 && index < CueTotal() ? sheet()->cues()[size_t(index)].name : "";
}
std::string CorePlayerAdx::cueId2CueName(uint32_t id) const {
    const engine::Cue* cue = sheet() ? sheet()->find(id) : nullptr;
    return cue ? cue->name : "";
}
uint32_t CorePlayerAdx::getUintIdFromStrId(const std::string& id) const {
    const engine::Cue* cue = sheet() ? sheet()->find(std::string_view(id)) : nullptr;
    return cue ? cue->id : 0;
}

// --- sound effects

int CorePlayerAdx::play(SoundId seId, const std::optional<std::string>& comments, engine::Transform* place) {
    const auto found = seReverseTable_.find(seId);
    AtomSourceHolder* holder = nullptr;
    if (found != seReverseTable_.end() && !found->second.FileName.empty()) holder = atomSources_.alloc();
    if (!holder) {
        if (place) engine::destroy(place->object());
        return -1;
    }
    const SEParam& param = found->second;
    holder->IdHash = seId;
    holder->Comments = comments;
    if (!place && !param.IsLoop) holder->Frame = engine::Time::frame();
    engine::SoundSource& source = *holder->AtomSource;
    source.spatial = place;
    source.follows = place;
    source.cueSheet = param.CueSheetName;
    source.pitch = 0;
    source.volume = param.Volume;
    source.loop = param.IsLoop;
    source.lowLatency = param.IsLowLatency;
    source.play(param.FileName);
    return holder->Handle;
}

int CorePlayerAdx::playSE(SoundId seId, const std::optional<std::string>& comments) {
    for (const AtomSourceHolder* other : atomSources_.Active()) // twice at once is only louder
        if (other->IdHash == seId && other->Comments == comments && !other->isRequestEnd &&
            other->Frame == engine::Time::frame())
            return other->Handle;
    return play(seId, comments, nullptr);
}

int CorePlayerAdx::play3DSE(SoundId seId, const engine::Vector3& pos) {
    engine::Transform* place = Object::create("sound", transform())->transform();
    place->setLocalPosition(pos);
    return play(seId, {}, place);
}

int CorePlayerAdx::play3DSE(SoundId seId, engine::Transform* parent) {
    return play(seId, {}, Object::create("sound", parent)->transform());
}

int CorePlayerAdx::playSECue(uint32_t cueId) {
    AtomSourceHolder* holder = atomSources_.alloc();
    if (!holder) return -1;
    holder->AtomSource->play(cueId);
    return holder->Handle;
}

void CorePlayerAdx::stopSE(int handle) {
    AtomSourceHolder* holder = atomSources_.get(handle);
    if (!holder) return;
    holder->isRequestEnd = true;
    holder->AtomSource->stop();
}

void CorePlayerAdx::stopSEComments(const std::optional<std::string>& comments) {
    if (!comments) return;
    for (const AtomSourceHolder* holder : atomSources_.Active())
        if (holder->Comments == comments) stopSE(holder->Handle);
}

void CorePlayerAdx::stopAllSE() {
    for (const AtomSourceHolder* holder : atomSources_.Active()) stopSE(holder->Handle);
}

void CorePlayerAdx::setSeVolume(int handle, float volume) {
    const AtomSourceHolder* holder = atomSources_.get(handle);
    const auto found = holder ? seReverseTable_.find(holder->IdHash) : seReverseTable_.end();
    if (found != seReverseTable_.end()) holder->AtomSource->volume = found->second.Volume * engine::clamp01(volume);
}

bool CorePlayerAdx::IsLoopSE(int handle) const {
    const AtomSourceHolder* holder = atomSources_.get(handle);
    return holder && holder->AtomSource && holder->AtomSource->loop;
}

void CorePlayerAdx::setListenerPos(const engine::Vector3& pos, const engine::Quaternion& rot) {
    if (atomListenerTrans_) atomListenerTrans_->setPlace(pos, rot);
}

// --- volumes

void CorePlayerAdx::applyVolumes() {
    engine::Sound::setCategoryVolume("bgm", bgmVolume_ * bgmVolumeMultiplier_);
    engine::Sound::setCategoryVolume("se", seVolume_);
}
void CorePlayerAdx::setBGMVolume(float volume) {
    bgmVolume_ = volume;
    applyVolumes();
}
void CorePlayerAdx::setSeVolume(float volume) {
    seVolume_ = volume;
    applyVolumes();
}
void CorePlayerAdx::setBGMVolumeMultiplier(float volume) {
    bgmVolumeMultiplier_ = volume;
    applyVolumes();
}
void CorePlayerAdx::setBgmEnable(bool enable) {
    isBgmEnable_ = enable;
    engine::Sound::setCategoryMute("bgm", !enable);
}
void CorePlayerAdx::setSeEnable(bool enable) {
    isSeEnable_ = enable;
    engine::Sound::setCategoryMute("se", !enable);
}

void CorePlayerAdx::appPause(bool isPause) {
    if (isPause) unloadUnusedBGM();
    if (seReverseTable_.empty()) return;
    pauseStatus_ = isPause;
    resumeMuteDisposable_ = nullptr;
    if (!isPause) return restoreVolumes();
    engine::Sound::setCategoryVolume("bgm", 0);
    engine::Sound::setCategoryVolume("se", 0);
}
void CorePlayerAdx::appFocus(bool hasFocus) {
    if (!seReverseTable_.empty() && pauseStatus_ == false && hasFocus) restoreVolumes();
}
void CorePlayerAdx::restoreVolumes() {
    resumeMuteDisposable_ = engine::oneFrame().subscribe([this](Unit) { applyVolumes(); });
}

// --- music

struct CorePlayerAdx::Music {
    std::string file, cueSheet;
    float volume;
    std::string archive() const { return file + ".cpk"; }

    static Music of(const std::string& id) {
        const auto table = Singleton<MusicTableAccessor>::Instance();
        return {table->getFileName(id), table->getCueSheetName(id), table->getVolume(id)};
    }
};

std::string CorePlayerAdx::getCueSheetName(const std::string& musicId) { return Music::of(musicId).cueSheet; }

bool CorePlayerAdx::IsBGMPlaying() const { return !BgmId().empty() && sounds(atomSourceBgm_.get()); }

float CorePlayerAdx::getPlayingBGMTime() const { return atomSourceBgm_ ? float(atomSourceBgm_->time() / 1000) : 0; }

void CorePlayerAdx::pauseBGM(bool isPause) {
    if (atomSourceBgm_) atomSourceBgm_->pause(isPause);
}

void CorePlayerAdx::playBGM(const std::string& musicId, Callback callback, bool redo) {
    if (musicId.empty()) return;
    pauseBGM(false);
    const Music music = Music::of(musicId);
    if (music.file.empty() || (!redo && (musicId == musicId_ || music.file == bgmFileName_))) {
        if (callback) callback(false);
        return;
    }
    if (sounds(atomSourceBgm_.get())) stopBGM();
    stopAsyncLoading();
    musicId_ = musicId;
    bgmFileName_ = music.file;

    // Who asked for it is told once, also when the load is dropped.
    const auto report = [callback = std::make_shared<Callback>(std::move(callback))](bool success) {
        if (const Callback told = std::exchange(*callback, nullptr)) told(success);
    };
    const auto forget = [this, music] {
        if (bgmFileName_ != music.file) return;
        musicId_.clear();
        bgmFileName_.clear();
    };
    engine::track<Unit>(
        asyncBgmLoading_,
        bindBGM(music.archive(), music.cueSheet)
            .map([this, music](const Binder& binder) { startMusic(binder, music); })
            .finally([report] { report(false); })
            .bindTo(object()),
        [report](Unit) { report(true); },
        [report, forget](std::exception_ptr error) {
            forget();
            Diagnostics::Error::warn(engine::textOf(error));
            report(false);
        });
}

void CorePlayerAdx::startMusic(const Binder& binder, const Music& music) {
    removeMusicSheet();
    engine::Sound::addSheet(music.cueSheet, *binder, music.file + ".acb", music.file + ".awb");
    atomSourceBgm_->volume = music.volume;
    applyVolumes();
    atomSourceBgm_->cueSheet = music.cueSheet;
    if (atomSourceBgm_->play(music.cueSheet)) return;
    removeMusicSheet();
    throw std::runtime_error("The archive of \"" + music.file + "\" has no music.");
}

void CorePlayerAdx::removeMusicSheet() {
    if (!atomSourceBgm_->cueSheet.empty()) engine::Sound::removeSheet(std::exchange(atomSourceBgm_->cueSheet, ""));
}

void CorePlayerAdx::stopBGM() {
    fadeBgmVolObserver_ = nullptr;
    stopChangeBGM();
    setBGMVolumeMultiplier(1);
    musicId_.clear();
    bgmFileName_.clear();
    stopAsyncLoading();
    if (!atomSourceBgm_) return;
    pauseBGM(false);
    atomSourceBgm_->stop();
    removeMusicSheet();
}

// --- its archives

static Stream<std::shared_ptr<engine::SoundBinding>> bind(const std::string& path) {
    using Binder = std::shared_ptr<engine::SoundBinding>;
    const Binder binder = engine::Sound::bind(path);
    return engine::untilTrue([binder] { return binder->isDone(); }).map([binder](Unit) {
        if (!binder->error().empty()) throw std::runtime_error(binder->error());
        return binder;
    });
}

Stream<CorePlayerAdx::Binder> CorePlayerAdx::bindBGM(std::string name, std::string cueName) {
    return Stream<Binder>::defer([this, name, cueName] {
        if (const Binder* cached = bgmAssetCache_.find(cueName)) return Stream<Binder>::value(*cached);
        const auto* paths = Configs::AssetPathConverter();
        const auto lists = Singleton<IO::AssetDataBase>::Instance();
        const auto param = lists->getParam(paths->convertPath(name, "", false));
        if (lists->IsValid() && !param) // the loader would ask for it for ever
            return Stream<Binder>::error(std::runtime_error("there is no file " + name));
        return IO::AsyncAssetLoader::installAssetAsync(paths->convertPath(name, "", true), nullptr, false, param)
            .flatMap(bind)
            .map([this, cueName](const Binder& binder) {
                if (!bgmAssetCache_.find(cueName)) bgmAssetCache_.set(cueName, binder); // of two loads the first stays
                return *bgmAssetCache_.find(cueName);
            });
    });
}

Stream<Unit> CorePlayerAdx::loadBGM(const std::vector<std::string>& musicIds) {
    std::vector<Stream<Binder>> loads;
    for (const std::string& id : musicIds)
        if (const Music music = Music::of(id); !music.file.empty())
            loads.push_back(bindBGM(music.archive(), music.cueSheet));
    return engine::whenAll(loads).asUnit().bindTo(object());
}

void CorePlayerAdx::releaseBGM(const std::string& cueName) {
    if (atomSourceBgm_ && atomSourceBgm_->cueSheet == cueName) stopBGM();
    bgmAssetCache_.erase(cueName);
}

void CorePlayerAdx::unloadBGM(const std::optional<std::vector<std::string>>& musicIds) {
    std::vector<std::string> sheets;
    if (musicIds)
        for (const std::string& id : *musicIds) sheets.push_back(getCueSheetName(id));
    else
        for (const auto& [cueName, binder] : bgmAssetCache_) sheets.push_back(cueName);
    for (const std::string& cueName : sheets)
        if (!cueName.empty() && bgmAssetCache_.find(cueName)) releaseBGM(cueName);
}

void CorePlayerAdx::unloadUnusedBGM() {
    if (bgmAssetCache_.size() <= 1) return;
    std::vector<std::string> unused;
    for (const auto& [cueName, binder] : bgmAssetCache_)
        if (!atomSourceBgm_ || atomSourceBgm_->cueSheet != cueName) unused.push_back(cueName);
    for (const std::string& cueName : unused) bgmAssetCache_.erase(cueName);
}

}
