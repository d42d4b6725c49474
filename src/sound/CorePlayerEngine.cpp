/*
 * Plays sound effects on a fixed set of sources and answers requests for music. Setup turns the
 * configured rows into lists of sounds by key; a request then draws one, takes a free source and
 * returns a handle that holds until the source is given back. The frame update sets the clock that
 * all this timing uses, gives back sources whose time is over and writes the music volume. Music
 * asked for here is loaded and reported to the caller, but its clip is not put on the source.
 */
#include "sound/CorePlayerEngine.h"
#include "assets/SceneResources.h"
#include "base/DateTime.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/files/Bundle.h"
#include "engine/sound/SoundListener.h"
#include <algorithm>
#include <cmath>

COMPONENT(Sound::CorePlayerEngine)

namespace Sound {

using engine::AudioClip;
using engine::AudioSource;

// Has to run before the enable switches are read or set, since these live in the mute flags of the
// sources made here. The free list ends with 31, so the first sound gets source 31.
void CorePlayerEngine::created() {
    object()->add<engine::SoundListener>();
    bgmSource_ = addSource("bgm", 0);
    bgmSource_->loop = true;
    for (int i = 0; i < SE_SOURCE_COUNT; i++) {
        seStatus_[size_t(i)].source = addSource("se", 256);
        freeList_.push_back(i);
    }
    random_.Seed(uint32_t(base::DateTime::now().unixSeconds()));
}

AudioSource* CorePlayerEngine::addSource(const char* name, int priority) {
    auto* source = engine::Object::create(name, transform())->add<AudioSource>();
    source->priority = priority;
    return source;
}

void CorePlayerEngine::destroyed() {
    asyncBgmLoading_ = nullptr;
    // The function is taken out before it is called, so it runs at most once, even if it leads
    // back here.
    if (const auto destroy = std::exchange(destroy_, nullptr)) destroy();
}

// --- sound effects

// A row without a key is another sound of the row with a key before it.
void CorePlayerEngine::setup(Callback callback, std::function<void()> destroy) {
    destroy_ = std::move(destroy);
    seTable_.clear();
    // Rows that share a file share one load. A file that can't be loaded stays here as null, so it
    // isn't tried again for the next row.
    std::unordered_map<std::string, Clip> clips;
    std::vector<SeParam>* pack = nullptr;
    const auto& config = PlayerConfigEngine::Parameters();
    // Rows are numbered from 0 without gaps: the first number that is missing ends the table.
    for (int row = 0;; row++) {
        const auto info = config.getSoundInfo(std::to_string(row));
        if (!info) break;
        // The pointer stays good while more keys are added, because an `unordered_map` doesn't
        // move its elements when it grows.
        if (!info->Key.empty()) pack = &seTable_[base::hashName(info->Key)];
        if (!pack) continue;
        const auto [clip, isNew] = clips.try_emplace(info->FileName);
        if (isNew && !info->FileName.empty()) {
            clip->second = SceneResources::load<AudioClip>(info->FileName);
            if (!clip->second) clip->second = engine::Resources::load<AudioClip>(info->FileName);
        }
        // A row without a clip is kept too, so it can be drawn and then gives no sound.
        pack->push_back({clip->second, *info});
    }
    if (callback) callback(true);
}

// Null means an unknown key or a drawn row without a clip. The pointer leads into `seTable_`, so
// it must not be kept across `setup`.
const CorePlayerEngine::SeParam* CorePlayerEngine::getByRandom(base::Hash id) {
    const auto found = seTable_.find(id);
    if (found == seTable_.end() || found->second.empty()) return nullptr;
    const SeParam& param = found->second[size_t(random_.range(0, int(found->second.size()) - 1))];
    return param.clip ? &param : nullptr;
}

// Twice in a sixth of a second is enough of the same sound, and once in a frame while it still plays.
bool CorePlayerEngine::isFrequencyPlaying(base::Hash id) const {
    std::vector<double> starts; // the newest first
    for (size_t i = activeList_.size(); i-- > 0;)
        if (const SoundStatus& status = seStatus_[size_t(activeList_[i])]; status.id == id)
            starts.push_back(status.startTime);
    // With fewer than two active sounds of this id nothing is held back. At 10.0 s, starts at 9.95
    // and 9.90 refuse a third, as 9.90 is after 9.833; with 9.95 and 9.80 it may begin. Comparing
    // for equality works because `startTime` is a copy of `now_`, which changes only once in a
    // frame.
    return starts.size() >= 2 && (starts[0] == now_ || starts[1] >= now_ - 1.0 / 6);
}

int CorePlayerEngine::sePlay(base::Hash id, float volume, const std::optional<std::string>& comments) {
    const SeParam* param = getByRandom(id);
    if (!param) return -1;
    const SoundInfo& info = param->info;
    // At least 1, as it divides below. From -200 to 200 in steps of 100, the draw is given 0 and
    // 4, so the pitch is a multiple of 100 within those bounds.
    const int step = std::max(info.StepCent, 1);
    const int cents = info.LowCent + step * random_.range(0, (info.HighCent - info.LowCent) / step);
    if (isFrequencyPlaying(id) || freeList_.empty()) return -1;

    const int index = freeList_.back();
    freeList_.pop_back();
    activeList_.push_back(index);
    serialNumber_++;
    SoundStatus& status = seStatus_[size_t(index)];
    // The source index sits in the low 16 bits and the serial number above it, so an old handle
    // doesn't match the next sound on the same source. The first sound has serial 1 and index 31,
    // thus 65567. Only 16 bits of the serial fit, and from 32768 on handles are negative: compare
    // with -1, not with 0.
    status.handle = int(uint32_t(serialNumber_) << 16 | uint32_t(index));
    status.id = id;
    status.startTime = now_;
    status.endTime = now_ + double(param->clip->length()) + double(info.DelaySec);
    status.volume = volume;
    status.comments = comments;

    AudioSource& source = *status.source;
    // 1200 cents are an octave: 1200 gives a pitch of 2, and -1200 gives 0.5.
    source.pitch = std::exp2(float(cents) / 1200);
    source.setClip(param->clip);
    source.volume = info.Volume * volume * seVolume_;
    source.loop = info.IsLoop;
    source.play(info.DelaySec);
    return status.handle;
}

int CorePlayerEngine::playSE(SoundId seId, const std::optional<std::string>& comments) {
    return sePlay(seId, 1, comments);
}

int CorePlayerEngine::play3DSE(SoundId seId, const engine::Vector3& pos) {
    // Falls off with the cube of the distance: at half the earshot 1 - 0.125 = 0.875 is left, and
    // from the full earshot on the minimum. The earshot must be above 0.
    const float far = std::min(std::abs(pos.x - listenerPosition_.x) / earshot_, 1.f); // only sideways
    return sePlay(seId, std::max(1 - far * far * far, earshotMinVolume_), {});
}

// Reads the position once, so the sound doesn't follow the transform afterwards.
int CorePlayerEngine::play3DSE(SoundId seId, engine::Transform* parent) { return play3DSE(seId, parent->position()); }

const CorePlayerEngine::SoundStatus* CorePlayerEngine::find(int handle) const {
    const int index = handle & 0x3FFF;
    const bool isThere = handle != -1 && index < SE_SOURCE_COUNT && seStatus_[size_t(index)].handle == handle;
    return isThere ? &seStatus_[size_t(index)] : nullptr;
}

// Expects an active element of `seStatus_`: the index comes from its address, and a free one would
// enter the free list twice.
void CorePlayerEngine::stop(SoundStatus& status) {
    const int index = int(&status - seStatus_.data());
    status.source->stop();
    status.source->setClip(nullptr);
    // Resets all but the source. The handle becomes -1, so old handles find nothing, and the
    // comments become empty, so `stopSEComments` passes over free sources.
    status = {status.source};
    std::erase(activeList_, index);
    freeList_.push_back(index);
}

void CorePlayerEngine::stopSE(int handle) {
    if (SoundStatus* status = find(handle)) stop(*status);
}

void CorePlayerEngine::stopSEComments(const std::optional<std::string>& comments) {
    if (!comments) return;
    for (SoundStatus& status : seStatus_)
        if (status.comments == comments) stop(status);
}

void CorePlayerEngine::setSeVolume(int handle, float volume) {
    SoundStatus* status = find(handle);
    const SeParam* param = status ? getByRandom(status->id) : nullptr;
    if (!param) return;
    status->volume = volume;
    status->source->volume = param->info.Volume * volume * seVolume_;
}

void CorePlayerEngine::setSeEnable(bool enable) {
    // Muted sounds run on and keep their sources, so one can be heard from its middle when effects
    // are enabled again.
    for (SoundStatus& status : seStatus_) status.source->mute = !enable;
}

void CorePlayerEngine::stopAllSE() {
    // The sources aren't given back here, so if all 32 are taken, `sePlay` goes on returning -1
    // until the first end time is reached.
    for (SoundStatus& status : seStatus_) status.source->stop();
}

void CorePlayerEngine::eachUpdate() {
    now_ = engine::Time::realtime();
    // Goes through a copy because `stop` erases from `activeList_`.
    for (int index : std::vector(activeList_))
        if (seStatus_[size_t(index)].endTime <= now_) stop(seStatus_[size_t(index)]);
    // Written anew each frame, so setters and fades only store their factor, and a volume set
    // directly on this source lasts until the next update.
    bgmSource_->volume = bgmVolumeMultiplier_ * bgmFadeRatio_ * bgmBaseVolume_ * bgmVolume_;
}

// --- music

engine::Stream<CorePlayerEngine::Clip> CorePlayerEngine::loadClip(const std::string& name) {
    if (const Clip* cached = bgmAssetCache_.find(name)) return engine::Stream<Clip>::value(*cached);
    const auto load = SceneResources::loadAsync<AudioClip>(name);
    // A name that can't be loaded gives a null clip instead of an error, so whoever receives the
    // clip has to check it.
    if (!load) return engine::Stream<Clip>::value(nullptr);
    return load->map([this, name](const Clip& clip) {
        if (isAutoBgmCache_ && clip) bgmAssetCache_.set(name, clip);
        return clip;
    });
}

void CorePlayerEngine::playBGM(const std::string& musicId, Callback callback, bool) {
    const auto tell = [callback](bool success) {
        if (callback) callback(success);
    };
    const auto info = PlayerConfigEngine::Parameters().getMusicInfo(musicId);
    if (!IsBgmEnable() || musicId == bgmId_ || !info || info->FileName.empty()) return tell(false);
    // Set before loading, so asking for the same music again meanwhile is refused. A failure
    // clears it only if no other music has been asked for since.
    bgmId_ = musicId;
    const auto failed = [this, musicId, tell](const std::exception_ptr&) {
        if (bgmId_ == musicId) bgmId_.clear(); // so that it can be asked for again
        tell(false);
    };
    engine::track<Clip>(
        asyncBgmLoading_, loadClip(info->FileName).bindTo(*this),
        [=](const Clip& clip) { clip ? tell(true) : failed(nullptr); }, failed);
}

void CorePlayerEngine::stopBGM() {
    fadeBgmVolObserver_ = nullptr;
    stopChangeBGM();
    // Brings the fade ratio back to 1, so that the next music doesn't begin at the volume where a
    // fade broke off.
    haltBgmStopCoroutine();
    stopMusicRoutines();
    bgmSource_->stop();
    bgmId_.clear();
}

engine::Stream<engine::Unit> CorePlayerEngine::loadBGM(const std::vector<std::string>& musicIds) {
    std::vector<engine::Stream<Clip>> loads;
    for (const std::string& id : musicIds) {
        const auto info = PlayerConfigEngine::Parameters().getMusicInfo(id);
        if (!info || info->FileName.empty() || bgmAssetCache_.contains(info->FileName)) continue;
        loads.push_back(loadClip(info->FileName).map([this, name = info->FileName](const Clip& clip) {
            // Kept whatever `isAutoBgmCache_` says, since the caller asked for it explicitly.
            if (clip) bgmAssetCache_.set(name, clip);
            return clip;
        }));
    }
    if (loads.empty()) return engine::Stream<engine::Unit>::value({});
    return engine::whenAll(loads).asUnit().bindTo(*this);
}

void CorePlayerEngine::unloadBGM(const std::optional<std::vector<std::string>>& musicIds) {
    // No list empties the whole cache, while an empty list removes nothing. Entries go by file
    // name, hence the lookup of each id.
    if (!musicIds) return bgmAssetCache_.clear();
    for (const std::string& id : *musicIds)
        if (const auto info = PlayerConfigEngine::Parameters().getMusicInfo(id)) bgmAssetCache_.erase(info->FileName);
}

}
