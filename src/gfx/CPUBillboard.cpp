/*
 * Rotates the object to look from its own place towards the camera's, sharing the camera's up
 * direction.
 */
#include "gfx/CPUBillboard.h"
#include "engine/Transform.h"

COMPONENT(Fx::CPUBillboard)

void Fx::CPUBillboard::willBeDrawn(engine::Camera& camera) {
    const engine::Transform& eye = *camera.transform();
    transform()->setRotation(engine::Quaternion::look(eye.position() - transform()->position(), eye.up()));
}
