/*
 * Plays a clip through a `ClipPlayback` that `setup` builds. Without a valid one, `play` and
 * `stop` report an error, while `setPause` silently does nothing.
 */
#include "core/animation/AnimationClipPlayer.h"
#include "core/Diagnostics.h"

namespace Core::Anim {

void AnimationClipPlayer::setup(engine::Animator* animator, engine::AnimationClip* clip) {
    // Returns before anything is assigned, so an earlier setup stays in use.
    if (!animator || !clip) return Diagnostics::Error::stop("");
    animator_ = animator;
    clip_ = clip;
    lifeTime_ = clip->length();
    playback_ = engine::ClipPlayback(*animator, *clip);
}

void AnimationClipPlayer::play() {
    if (!playback_.isValid()) return Diagnostics::Error::stop("");
    playback_.setTime(0);
    playback_.play();
    playback_.evaluate();
}

void AnimationClipPlayer::stop() {
    if (!playback_.isValid()) return Diagnostics::Error::stop("");
    // Only pauses; going back to the start is left to `play`.
    playback_.pause();
}

void AnimationClipPlayer::setPause(bool flag) {
    if (!playback_.isValid()) return;
    if (flag)
        playback_.pause();
    else
        playback_.play();
}

}
