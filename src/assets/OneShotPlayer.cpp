/*
 * Keeps one hidden copy of a template and shows it while an animation plays. `setup` or
 * `setupAsync` makes the copy, `play` shows it and hides it at the end, and `update` must be
 * called to drive the animation. Before any setup it works on its own object, if that has an
 * `AnimationOperator`.
 */
#include "assets/OneShotPlayer.h"
#include "assets/SceneResources.h"
#include "engine/Transform.h"

COMPONENT(Anim::OneShotPlayer)

namespace Anim {

using engine::Object;
using engine::Ref;
using engine::Stream;
using engine::Unit;

void OneShotPlayer::created() {
    root_ = object();
    animationOperator_ = get<AnimationOperator>();
}

bool OneShotPlayer::setup(const std::string& name) {
    // An empty `name_` means there is no copy. The same name again keeps the copy and only hides
    // it.
    if (name_.empty() || name_ != name) make(SceneResources::load<Object>(name), name);
    show(false);
    return true;
}

Stream<Unit> OneShotPlayer::setupAsync(const std::string& name) {
    if (!name_.empty() && name_ == name) {
        show(false);
        return engine::unit();
    }
    // Nothing is loaded until somebody subscribes, and a missing template arrives as an error of
    // the stream.
    return Stream<Unit>::defer([this, name] {
               auto load = SceneResources::loadAsync<Object>(name);
               if (!load) return Stream<Unit>::error(engine::NullReference("nobody has the template \"" + name + "\""));
               return load->map([this, name](const Ref<Object>& original) {
                   make(original, name);
                   show(false);
                   return Unit();
               });
           })
        .bindTo(this);
}

void OneShotPlayer::make(const Ref<Object>& original, const std::string& name) {
    // The old copy has to go before `root_` is overwritten, or nobody could destroy it any more.
    clear();
    root_ = engine::instantiate(original, transform());
    animationOperator_ = root_->add<AnimationOperator>();
    name_ = name;
}

void OneShotPlayer::show(bool on) {
    if (root_) root_->setActive(on);
}

void OneShotPlayer::clear() {
    // `root_` may be the component's own object, which must survive.
    if (root_ && root_ != object()) engine::destroy(root_);
    root_ = nullptr;
    animationOperator_ = nullptr;
    name_.clear();
}

void OneShotPlayer::play(const std::string& name, Callback callback) {
    if (!animationOperator_) {
        if (callback) callback();
        return;
    }
    show(true);
    // Hidden before the callback, so that a callback which plays the next animation isn't hidden
    // right after.
    animationOperator_->playState(name, 0, [this, callback = std::move(callback)] {
        show(false);
        if (callback) callback();
    });
}

void OneShotPlayer::stop() {
    // Only hides; it doesn't call the callback itself.
    if (animationOperator_) show(false);
}

void OneShotPlayer::update(float dt) {
    if (animationOperator_) animationOperator_->update(dt);
}

void OneShotPlayer::setTrigger(const std::string& name) {
    if (animationOperator_ && !name.empty()) animationOperator_->setTrigger(name);
}

}
