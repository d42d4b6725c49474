#include "sound/AnimationGameEvent.h"
#include "sound/Player.h"

COMPONENT(Anim::AnimationGameEvent)

namespace Anim {

bool AnimationGameEvent::regist(int handle, std::function<void()> callback, bool isOnce) {
    if (!callback || isRegisted(handle)) return false;
    callbacks_.emplace(handle, std::make_shared<CallbackInfo>(std::move(callback), isOnce));
    return true;
}

void AnimationGameEvent::event_callback(int handle) {
    auto found = callbacks_.find(handle);
    if (found == callbacks_.end()) return;
    auto info = found->second; // it may remove itself
    if (info->isOnce) callbacks_.erase(found);
    info->callback();
}

void AnimationGameEvent::event_playSe(const std::string& seId) { Sound::Player::playSE(seId); }

void AnimationGameEvent::fields(engine::Fields& f) {
    f.operation<&AnimationGameEvent::event_callback>("event_callback", this);
    f.operation<&AnimationGameEvent::event_playSe>("event_playSe", this);
}

}
