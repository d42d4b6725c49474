/*
 * Loads one packaged cue sheet and plays its cues by key, through a component that the service
 * locator holds. The static calls pass on to that component and do nothing while there is none.
 * Its set-up is a coroutine: it loads a shared object and the sheet, adds the listener and makes a
 * source for each key of the table. Until that table is filled, play and stop find no key and
 * return. The volumes are read from the preferences into three fields and reach a source only when
 * it plays.
 */
#include "boot/ResourcesSound.h"
#include "engine/files/Bundle.h"
#include "engine/files/Preferences.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundSource.h"
#include "tables/PregameSoundTableAccessor.h"

namespace Title {

using SoundCore = ResourcesSound::ResourcesSoundCore;

COMPONENT(ResourcesSound::ResourcesSoundCore)

// --- the service

ResourcesSound::ResourcesSoundCore* ResourcesSound::instanceOrNull() {
    return ServiceLocator<SoundCore>::InstanceOrNull();
}

void ResourcesSound::setup() {
    // The core exists as soon as this returns, though it is still loading, so setVolume can be
    // called right after. A second call finds it and starts nothing.
    if (!instanceOrNull()) ServiceLocator<ResourcesSoundCore>::create()->setup();
}

bool ResourcesSound::IsValid() { return instanceOrNull() && instanceOrNull()->IsInit(); }

void ResourcesSound::setVolume(bool isMute) {
    if (SoundCore* core = instanceOrNull()) core->setVolume(isMute);
}

void ResourcesSound::play(const std::string& key) {
    if (SoundCore* core = instanceOrNull()) core->play(key);
}

void ResourcesSound::stop(const std::string& key) {
    if (SoundCore* core = instanceOrNull()) core->stop(key);
}

void ResourcesSound::clear() {
    if (ServiceLocator<SoundCore>::Valid()) ServiceLocator<SoundCore>::clear();
}

// --- set-up

void SoundCore::setup() {
    // Stops a repeat only once loading has ended. While it runs, ResourcesSound::setup keeps a
    // second one from starting, as it comes here only with a core it has just created.
    if (isInit_) return;
    setVolume(false);
    auto process = engine::Stream<engine::Unit>::fromRoutine(
        [this](engine::Observer<engine::Unit> observer, engine::CancelFlag) { return setupCore(observer); });
    initProcess_ = process.bindTo(this).subscribe([this](engine::Unit) {
        isInit_ = true;
        initProcess_ = nullptr;
    });
}

engine::Routine SoundCore::setupCore(engine::Observer<engine::Unit> observer) {
    auto request = engine::Resources::loadAsync("Sound/CriObject", typeid(engine::Object));
    co_await request;
    if (auto* shared = dynamic_cast<engine::Object*>(request->result().get())) engine::instantiate(shared, transform());
    co_await loadSound(CUE_SHEET_NAME, RESOURCES_SOUND_ACB_PATH);
    // The object may have been destroyed during the loads. Returning without a yield leaves
    // isInit_ false and adds no components to it.
    if (isDestroyed()) co_return;
    listener_ = object()->add<engine::SoundListener>();
    createSoundInfo();
    observer.yield({});
}

engine::Routine SoundCore::loadSound(std::string cueSheetName, std::string acbFilePath) {
    auto request = engine::Resources::loadAsync(acbFilePath, typeid(engine::TextAsset));
    co_await request;
    if (isDestroyed()) co_return;
    // Without a readable file no sheet is added, but the set-up goes on and still ends as ready.
    if (auto* file = dynamic_cast<engine::TextAsset*>(request->result().get()))
        engine::Sound::addSheet(cueSheetName, file->bytes());
}

void SoundCore::createSoundInfo() {
    PregameSoundTableAccessor table;
    for (const std::string& key : table.Keys()) {
        // The first row of a key stays; a second would add another source to the object.
        if (soundTable_.contains(key)) continue;
        soundTable_[key] = {table.getCueName(key), table.getVolume(key), createSource(),
                            static_cast<SoundType>(table.getType(key))};
    }
}

engine::SoundSource* SoundCore::createSource() {
    auto* source = object()->add<engine::SoundSource>();
    source->setEnabled(false); // its cues are played by hand
    source->cueSheet = CUE_SHEET_NAME;
    return source;
}

void SoundCore::release() {
    engine::Sound::removeSheet(CUE_SHEET_NAME);
    listener_ = nullptr;
    soundTable_.clear();
}

// --- playing

void SoundCore::setVolume(bool isMute) {
    // Missing preferences count as enabled at full volume. For "Se", OPTION_IsEnableSe at 1 and
    // OPTION_SeVolume at 0.5 give 0.5; any other value of the first gives 0.
    auto chosen = [isMute](const std::string& name) {
        if (isMute || engine::Preferences::getInt("OPTION_IsEnable" + name, 1) != 1) return 0.0f;
        return engine::Preferences::getFloat("OPTION_" + name + "Volume", 1);
    };
    seVolume_ = chosen("Se");
    bgmVolume_ = chosen("Bgm");
    voiceVolume_ = chosen("Voice");
}

SoundCore::SoundInfo* SoundCore::find(const std::string& key) {
    auto found = soundTable_.find(key);
    return found == soundTable_.end() ? nullptr : &found->second;
}

void SoundCore::play(const std::string& key) {
    SoundInfo* info = find(key);
    if (!info) return;
    float volume = 0;
    switch (info->type) {
    case SoundType::Bgm:
        volume = bgmVolume_;
        info->source->release = FADE_TIME;
        break;
    case SoundType::Se: volume = seVolume_; break;
    case SoundType::Voice: volume = voiceVolume_; break;
    }
    // The game's own categories already have the player's volumes.
    info->source->category = info->type == SoundType::Voice ? "boot_voice" : "boot";
    // The player's volume scales that of the row: 0.5 and 0.8 give 0.4. A later setVolume doesn't
    // reach this source until its next play.
    info->source->volume = volume * info->volume;
    info->source->loop = info->type == SoundType::Bgm;
    info->source->play(info->fileName);
}

void SoundCore::stop(const std::string& key) {
    if (SoundInfo* info = find(key)) info->source->stop();
}

}
