/*
 * Stores callbacks under integer handles and puts an event on a clip entry that carries the handle
 * as its key. The static forms find or create the component on the object and pass the call on;
 * both kinds end in the private `add`. When the event fires, `onCallback` or `onOneShotCallback`
 * looks the key up in its own map and ignores one that is no longer there.
 */
#include "core/animation/AnimationCallback.h"
#include "engine/animation/ClipList.h"

COMPONENT(Anim::AnimationCallback)

namespace Anim {

int AnimationCallback::add(engine::Object& object, std::string_view clipName, float callbackTime, Callback callback) {
    return object.getOrAdd<AnimationCallback>()->add(clipName, callbackTime, std::move(callback));
}
int AnimationCallback::add(engine::Object& object, float callbackTime, Callback callback) {
    return add(object, "", callbackTime, std::move(callback));
}
int AnimationCallback::addOneShot(engine::Object& object, std::string_view clipName, float callbackTime,
                                  Callback callback) {
    return object.getOrAdd<AnimationCallback>()->addOneShot(clipName, callbackTime, std::move(callback));
}
int AnimationCallback::addOneShot(engine::Object& object, float callbackTime, Callback callback) {
    return addOneShot(object, "", callbackTime, std::move(callback));
}
void AnimationCallback::remove(engine::Object& object, int handle) {
    // Uses `get`, so that removing from an object without the component doesn't create one.
    if (auto* found = object.get<AnimationCallback>()) found->remove(handle);
}

int AnimationCallback::add(std::string_view clipName, float time, Callback callback) {
    return add(callbacks_, "onCallback", clipName, time, std::move(callback));
}
int AnimationCallback::addOneShot(std::string_view clipName, float time, Callback callback) {
    return add(oneShotCallback_, "onOneShotCallback", clipName, time, std::move(callback));
}

// The event belongs to this object's clip list, not to the clip, which others play too.
int AnimationCallback::add(Callbacks& to, const char* operation, std::string_view clipName, float time,
                           Callback callback) {
    // Real handles count up from 0, so -1 never matches one of the first entries.
    if (!callback) return -1;
    engine::Ref<engine::ClipList> list = get<engine::ClipList>();
    engine::ClipList::Entry* clip = clipName.empty() ? list->defaultClip() : list->find(clipName);
    if (!clip) throw engine::NullReference("no clip \"" + std::string(clipName) + "\" on " + name());
    // `operation` has to be one of the names given in `fields`, and the key has to equal the one
    // stored in the map below.
    clip->events.push_back({time < 0 ? clip->length() : time, operation, counter_});
    to.emplace(counter_, std::make_shared<Callback>(std::move(callback)));
    // One counter serves both maps: an `add` followed by an `addOneShot` yields 0 and 1.
    return counter_++;
}

// The event stays on the clip entry and finds nothing from then on. The handle of a one-shot has
// no effect here.
void AnimationCallback::remove(int handle) { callbacks_.erase(handle); }

void AnimationCallback::onCallback(int key) {
    auto found = callbacks_.find(key);
    if (found == callbacks_.end()) return;
    auto callback = found->second; // it may remove itself
    (*callback)();
}

void AnimationCallback::onOneShotCallback(int key) {
    // Taken out of the map before the call, so a second event during the callback can't run it
    // again; the extracted node keeps it alive until it returns.
    if (auto callback = oneShotCallback_.extract(key)) (*callback.mapped())();
}

void AnimationCallback::fields(engine::Fields& f) {
    f.operation<&AnimationCallback::onCallback>("onCallback", this);
    f.operation<&AnimationCallback::onOneShotCallback>("onOneShotCallback", this);
}

}
