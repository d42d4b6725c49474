/*
 * Plays sound effects by name for animation events and keeps the handles of the looped ones by
 * name, so that they can be stopped singly or together when the component is disabled or
 * destroyed.
 */
#include "sound/Sound4Anim.h"
#include "engine/Fields.h"
#include "sound/Player.h"

namespace Common {

COMPONENT(Sound4Anim)

void Sound4Anim::playSE(const std::string& name) { ::Sound::Player::playSE(name); }

void Sound4Anim::playLoopSE(const std::string& name) {
    // The new handle overwrites the old one, so a sound not stopped first could no longer be
    // stopped from here.
    stopLoopSE(name);
    loopSeHandle_[name] = ::Sound::Player::playSE(name);
}

void Sound4Anim::stopLoopSE(const std::string& name) {
    auto loop = loopSeHandle_.find(name);
    if (loop == loopSeHandle_.end()) return;
    ::Sound::Player::stopSE(loop->second);
    loopSeHandle_.erase(loop);
}

void Sound4Anim::stopAllLoopSe() {
    for (auto& [name, handle] : std::exchange(loopSeHandle_, {})) ::Sound::Player::stopSE(handle);
}

void Sound4Anim::disabled() {
    if (stopWhenDisabled_) stopAllLoopSe();
    // Played after the stop, and its handle isn't kept.
    if (!playWhenDisabled_.empty()) playSE(playWhenDisabled_);
}

void Sound4Anim::fields(engine::Fields& f) {
    f("stopWhenDisabled_", stopWhenDisabled_);
    f("playWhenDisabled_", playWhenDisabled_);
    f.operation<&Sound4Anim::playSE>("playSE", this);
    f.operation<&Sound4Anim::playLoopSE>("playLoopSE", this);
    f.operation<&Sound4Anim::stopLoopSE>("stopLoopSE", this);
}

}
