#pragma once
#include "engine/animation/Animator.h"

namespace Anim {

// Animators stay disabled while nothing plays on them. These switch them on and start a state, named by text or by id;
// what is left out is up to the animator.
class AnimatorExtension {
    static constexpr double Unset = engine::Animator::Unset;

public:
    static void play(engine::Animator& animator, engine::NameId state, int layer = -1, double normalizedTime = Unset) {
        animator.setEnabled(true);
        animator.play(state, layer, normalizedTime);
    }
    static void playInFixedTime(engine::Animator& animator, engine::NameId state, int layer = -1,
                                double fixedTime = Unset) {
        animator.setEnabled(true);
        animator.playFixed(state, layer, fixedTime);
    }
    static void crossFade(engine::Animator& animator, engine::NameId state, float transitionDuration, int layer = -1,
                          double normalizedTime = Unset) {
        animator.setEnabled(true);
        animator.crossFade(state, transitionDuration, layer, normalizedTime);
    }
    static void crossFadeInFixedTime(engine::Animator& animator, engine::NameId state, float transitionDuration,
                                     int layer = -1, double fixedTime = Unset) {
        animator.setEnabled(true);
        animator.crossFadeFixed(state, transitionDuration, layer, fixedTime);
    }
    static void stop(engine::Animator& animator) { animator.stop(); } // its speed stays as it is
};

}
