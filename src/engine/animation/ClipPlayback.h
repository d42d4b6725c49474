#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"

namespace engine {

// One clip on an animator, over what its states show. The animator's speed counts here too.
class ClipPlayback {
public:
    ClipPlayback() = default; // none
    ClipPlayback(Animator& animator, const AnimationClip& clip);
    ClipPlayback(ClipPlayback&&) noexcept;
    ClipPlayback& operator=(ClipPlayback&&) noexcept;
    ~ClipPlayback(); // ends it

    bool isValid() const; // there is one, and its animator lives
    void play();
    void pause();
    bool isPlaying() const;
    double time() const; // seconds
    void setTime(double seconds);
    bool isDone() const; // has reached its end, and is no loop
    void evaluate();     // shows the present time at once
    void destroy();

private:
    struct Shown;
    friend class Animator;
    std::shared_ptr<Shown> shown_;
    Ref<Animator> animator_;
};

}
