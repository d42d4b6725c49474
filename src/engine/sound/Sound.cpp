/*
 * Connects the components of the world to the mixer. Cue sheets lie in one map by name; a source
 * looks its cue up there, has the mixer play the clip and keeps the voice. Once a frame, after
 * movement, SoundSource::frame() writes the settings of the playing sources into their voices,
 * places the ear and then lets the mixer go on by the same time. Category volumes are kept here in
 * two maps, whose product the mixer gets.
 */
#include "engine/sound/Sound.h"
#include "base/Log.h"
#include "engine/Report.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundSource.h"
#include <cmath>
#include <sstream>

namespace engine {

COMPONENT(SoundSource)
COMPONENT(SoundListener)

// After the late updates, so that all who move have moved.
static World::System sounds{Phase::Layout, [] { SoundSource::frame(Time::unscaledDelta()); }, 100};

// --- What all share

namespace {

std::map<std::string, std::shared_ptr<const CueSheet>>& sheets() {
    static std::map<std::string, std::shared_ptr<const CueSheet>> all;
    return all;
}
std::string busSetting;
std::map<std::string, float> configured, volumes; // of categories: by the configuration, and what the game asks for

}

// The sheet is read before the map is touched, so a damaged one throws and leaves the old one of
// that name in place.
void Sound::addSheet(const std::string& name, base::ByteView catalogue) { sheets()[name] = CueSheet::read(catalogue); }

void Sound::addSheet(const std::string& name, const SoundBinding& archive, const std::string& catalogueFile,
                     const std::string& waveFile) {
    auto sheet = archive.sheet(catalogueFile, waveFile);
    if (!sheet) throw std::runtime_error("no open archive has \"" + catalogueFile + "\" for \"" + name + "\"");
    sheets()[name] = std::move(sheet);
}

void Sound::removeSheet(const std::string& name) { sheets().erase(name); }

std::shared_ptr<const CueSheet> Sound::sheet(const std::string& name) {
    const auto found = sheets().find(name);
    return found == sheets().end() ? nullptr : found->second;
}

// Both names must match the pair made in read(), even where the archive holds no such wave file.
std::shared_ptr<const CueSheet> SoundBinding::sheet(const std::string& catalogueFile,
                                                    const std::string& waveFile) const {
    const auto found = sheets_.find({catalogueFile, waveFile});
    return found == sheets_.end() ? nullptr : found->second;
}

SoundBinding::Content SoundBinding::read(const std::string& path) {
    Content content;
    try {
        const auto bytes = Files::read(path);
        if (!bytes) throw std::runtime_error("isn't there");
        const SoundArchive archive = SoundArchive::read(*bytes);
        for (const std::string& name : archive.names()) {
            if (!name.ends_with(".acb")) continue;
            // "bgm.acb" looks for its waves in "bgm.awb"; where the archive has none, find() gives
            // null data and the catalogue has to do alone.
            const std::string waves = name.substr(0, name.size() - 4) + ".awb";
            content.sheets[{name, waves}] = CueSheet::read(archive.find(name), archive.find(waves));
        }
    } catch (const std::exception& error) {
        // One damaged sheet discards those read before it: the content has either its sheets or an
        // error.
        content = {{}, "\"" + path + "\": " + error.what()};
    }
    return content;
}

std::shared_ptr<SoundBinding> Sound::bind(const std::string& path) {
    auto binding = std::make_shared<SoundBinding>();
    // Music has megabytes, and may begin in the midst of a fight.
    Stream<SoundBinding::Content>::onPool([path] {
        return SoundBinding::read(path);
    }).subscribe([binding](const SoundBinding::Content& content) {
        // The callback holds the binding, so it lives until the reading ends; one stopped
        // meanwhile stays empty and never becomes done.
        if (binding->stopped_) return;
        binding->sheets_ = content.sheets;
        binding->error_ = content.error;
        binding->done_ = true;
    });
    return binding;
}

static void applyVolume(const std::string& category) {
    // A missing factor counts as 1: configured 0.8 and wanted 0.5 give 0.4, and 0.5 once the
    // configuration has gone.
    const auto own = configured.find(category), wanted = volumes.find(category);
    SoundMixer::Instance().setVolume(category, (own == configured.end() ? 1 : own->second) *
                                                   (wanted == volumes.end() ? 1 : wanted->second));
}
void Sound::setCategoryVolume(const std::string& category, float volume) {
    volumes[category] = volume;
    applyVolume(category);
}
void Sound::setCategoryMute(const std::string& category, bool mute) { SoundMixer::Instance().setMute(category, mute); }

void Sound::registerConfiguration(base::ByteView bytes) {
    unregisterConfiguration();
    std::istringstream text(std::string(bytes.begin(), bytes.end()));
    for (std::string line; std::getline(text, line);) {
        std::istringstream words(line);
        std::string category;
        float volume;
        // Lines without a word and a number after it are passed over, like those with #; of two
        // for one category the later counts.
        if (!line.starts_with('#') && words >> category >> volume) configured[category] = volume;
    }
    for (const auto& [category, volume] : configured) applyVolume(category);
}
void Sound::unregisterConfiguration() {
    // The map is emptied before the loop runs, so applyVolume() finds no configured factor and
    // what the game asked for remains.
    for (const auto& [category, volume] : std::exchange(configured, {})) applyVolume(category);
}

void Sound::attachBusSetting(const std::string& name) { busSetting = name; }
void Sound::detachBusSetting() { busSetting.clear(); }
void Sound::setBusAnalyser(bool on) { SoundMixer::Instance().setAnalyser(on); }
std::vector<SoundMixer::Level> Sound::busLevels(int bus) { return SoundMixer::Instance().levels(bus); }

// --- The ear

static std::vector<SoundListener*> listeners;

void SoundListener::enabled() { listeners.push_back(this); }
void SoundListener::disabled() { std::erase(listeners, this); }

// --- Sources

static std::vector<SoundSource*> sources;

SoundSource::SoundSource() = default;
// frame() goes through raw pointers, so a source must leave the list before its memory goes.
SoundSource::~SoundSource() { std::erase(sources, this); }

void SoundSource::destroyed() { stop(); }

void SoundSource::fields(Fields& f) {
    f("cueSheet", cueSheet);
    f("category", category);
    f("volume", volume);
    f("pitch", pitch);
    f("loop", loop);
    f("release", release);
    f("spatial", spatial);
    f("lowLatency", lowLatency);
    f("follows", follows);
}

void SoundSource::apply() {
    voice_->volume = volume;
    // The pitch is in cents: 1200 doubles the speed, -1200 halves it.
    voice_->pitch = std::exp2(pitch / 1200);
    voice_->loop = loop;
    voice_->spatial = spatial;
    if (!follows && follows.instanceId()) return; // what it followed has gone: it ends where that was
    const Vector3 at = (follows ? follows.get() : transform())->position();
    std::copy_n(&at.x, 3, voice_->position);
}

std::set<std::string>& Sound::heard() {
    static std::set<std::string> names;
    return names;
}

bool SoundSource::play(const SoundClip* clip, const std::string& cue) {
    stop();
    if (!clip) {
        static std::set<std::string> told;
        const std::string text = "There is no cue \"" + cue + "\" in the cue sheet \"" + cueSheet + "\".";
        // A missing cue is logged once per sheet, however often it is asked for.
        if (told.insert(text).second) base::logWarning(text);
        status_ = Status::Error;
        return false;
    }
    // A clip that can't be opened still gives a voice, one that has ended with a problem: this
    // returns true, and status() then tells Error.
    voice_ = SoundMixer::Instance().play(*clip, category);
    Sound::heard().insert(cue);
    apply();
    status_ = Status::Playing;
    if (std::find(sources.begin(), sources.end(), this) == sources.end()) sources.push_back(this);
    return true;
}

bool SoundSource::play(const std::string& cue) {
    const auto sheet = Sound::sheet(cueSheet);
    const Cue* found = sheet ? sheet->find(std::string_view(cue)) : nullptr;
    return play(found ? &found->clip : nullptr, cue);
}

bool SoundSource::play(uint32_t id) {
    const auto sheet = Sound::sheet(cueSheet);
    const Cue* found = sheet ? sheet->find(id) : nullptr;
    return play(found ? &found->clip : nullptr, found ? found->name : std::to_string(id));
}

void SoundSource::stop() {
    // The mixer holds the voice too and fades it over release, given in milliseconds; from here on
    // the source no longer moves or changes it.
    if (voice_ && !voice_->ended) voice_->stop(release / 1000.0);
    voice_.reset();
    status_ = Status::Stopped;
}

void SoundSource::pause(bool pause) {
    if (voice_) voice_->paused = pause;
}

SoundSource::Status SoundSource::status() const {
    if (!voice_ || !voice_->ended) return status_;
    return voice_->problem.empty() ? Status::PlayEnd : Status::Error;
}

// The tiny addition keeps rounding from losing a millisecond: 29.9999999 becomes 30, not 29.
int64_t SoundSource::time() const { return voice_ ? int64_t(voice_->played * 1000 + 1e-6) : 0; }

void SoundSource::frame(float unscaledDelta) {
    if (!SoundMixer::isOpen()) return;
    // Leaving the list doesn't drop the voice, from which status() still tells how it ended. A
    // source that plays again enters anew.
    std::erase_if(sources, [](SoundSource* source) {
        if (!source->voice_ || source->isDestroyed()) return true;
        if (!source->voice_->ended)
            source->apply();
        else if (!source->voice_->problem.empty())
            base::logError("A cue of \"" + source->cueSheet + "\": " + source->voice_->problem);
        return source->voice_->ended;
    });
    // Without a listener the ear stays where it last was.
    if (!listeners.empty()) {
        const Transform& ear = *listeners.back()->transform();
        const Vector3 at = ear.position(), ahead = ear.forward(), up = ear.up();
        SoundMixer::Instance().setListener(&at.x, &ahead.x, &up.x);
    }
    // Comes last, so that this frame's mix has the positions and volumes set above.
    SoundMixer::Instance().frame(unscaledDelta);
}

}
