/*
 * Lays the weights that clips animate onto the face meshes of the avatar above this object.
 * Enabling collects the meshes, and each late update writes the weights anew.
 */
#include "avatar/SpFace.h"
#include "avatar/MirelAvatar.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Renderer.h"

COMPONENT(SpFace)

void SpFace::fields(engine::Fields& f) {
    for (size_t i = 0; i < Shapes.size(); ++i) f(Shapes[i], weights_[i]);
}

void SpFace::enabled() {
    // Enabling can happen repeatedly, and the meshes would otherwise be listed twice.
    faces_.clear();
    const auto* avatar = object()->getInParent<Common::Avatar::MirelAvatar>();
    if (!avatar) return;
    for (auto* mesh : avatar->object()->getAllInChildren<engine::SkinnedMeshRenderer>(true))
        if (mesh->name().starts_with("mesh_face_")) faces_.emplace_back(mesh);
}

void SpFace::show(float share) {
    for (const auto& face : faces_) {
        const engine::Mesh* mesh = face ? face->sharedMesh() : nullptr;
        if (!mesh) continue;
        // A face without one of the shapes gives a negative index and is passed over. A weight of
        // 80 is written as 80 at share 1 and as 0 at share 0.
        for (size_t i = 0; i < Shapes.size(); ++i)
            if (const int shape = mesh->blendShape(Shapes[i]); shape >= 0)
                face->setBlendShapeWeight(shape, weights_[i] * share);
    }
}
void SpFace::eachLateUpdate() { show(1); }
void SpFace::disabled() {
    if (isEnabled()) show(0); // else the game only stands still
}
