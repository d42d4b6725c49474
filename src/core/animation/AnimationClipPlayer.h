#pragma once
#include "engine/animation/ClipPlayback.h"

namespace Core::Anim {

// Plays one clip on an animator. Used before it is set up, it reports that and does nothing.
class AnimationClipPlayer {
public:
    AnimationClipPlayer() = default;
    AnimationClipPlayer(engine::Animator* animator, engine::AnimationClip* clip) { setup(animator, clip); }

    void setup(engine::Animator* animator, engine::AnimationClip* clip);
    void play(); // from the beginning, whose pose shows at once
    void stop();
    void setPause(bool flag);
    void clear() { playback_.destroy(); }
    bool IsPlaying() const { return playback_.isValid() && !playback_.isDone(); }
    float LifeTime() const { return lifeTime_; } // seconds

private:
    engine::Ref<engine::Animator> animator_;
    engine::Ref<engine::AnimationClip> clip_;
    float lifeTime_ = 0;
    engine::ClipPlayback playback_;
};

}
