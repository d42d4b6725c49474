/*
 * Saves the local rotation when enabled and writes it back at every late update.
 */
#include "core/animation/AnimationLatch.h"
#include "engine/Transform.h"

COMPONENT(AnimationLatch)

void AnimationLatch::enabled() { latchRotation_ = transform()->localRotation(); }
void AnimationLatch::eachLateUpdate() { transform()->setLocalRotation(latchRotation_); }
