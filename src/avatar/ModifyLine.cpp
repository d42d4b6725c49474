/*
 * Builds a flat square of side 1 with coloured corners once at the start, then passes its local
 * position to the material in each late update.
 */
#include "avatar/ModifyLine.h"
#include "engine/drawing/Renderer.h"

COMPONENT(Common::Avatar::ModifyLine)

namespace Common::Avatar {

void ModifyLine::fields(engine::Fields& f) { f("colors_", colors_); }

void ModifyLine::started() {
    static constexpr engine::Vector3 corners[] = {
        {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {-0.5f, 0, -0.5f}, {0.5f, 0, -0.5f}};
    static constexpr engine::Vector2 uv[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    auto* mesh = new engine::Mesh("modify");
    mesh->setPositions(corners);
    mesh->setUv(std::span<const engine::Vector2>(uv));
    // Runs parallel to `corners`, so colors_ needs four entries in that order.
    mesh->setColours(std::span<const engine::Colour>(colors_));
    mesh->setTriangles(std::vector<int>{0, 1, 2, 2, 1, 3});
    mesh->setBounds({{}, {0.5f, 0.5f, 0.5f}});
    if (auto* filter = get<engine::MeshFilter>()) filter->setSharedMesh(mesh);
    renderer_ = get<engine::Renderer>();
    // Called by hand once, so the material has its position before the first late update.
    eachLateUpdate();
}

void ModifyLine::eachLateUpdate() {
    const engine::Vector3 at = transform()->localPosition();
    if (engine::Material* material = renderer_ ? renderer_->material() : nullptr)
        material->setVector("_TargetPosition", {at.x, at.y, at.z, 0});
}

}
