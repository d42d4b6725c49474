/*
 * Draws a debug grid as a mesh of separate lines, centred on the object's origin. started() makes
 * the mesh and draws it once; afterwards eachUpdate() compares the public look with the one last
 * shown and rebuilds only when they differ. Callers therefore just change the look, and the mesh
 * follows at the next update.
 */
#include "debug/viewers/DebugGrid.h"
#include "engine/Object.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"
#include <algorithm>
#include <numeric>

namespace Scenario::DebugView {

COMPONENT(Grid)

using engine::Vector3;

void Grid::fields(engine::Fields& f) {
    f("gridSize_", look.gridSize_);
    f("size_", look.size_);
    f("color_", look.color_);
    f("face_", look.face_);
    f("back_", look.back_);
}

void Grid::started() {
    mesh_ = new engine::Mesh("grid");
    get<engine::MeshFilter>()->setSharedMesh(mesh_);
    showGrid(*mesh_);
}

void Grid::eachUpdate() {
    if (look == shown_ || !mesh_) return;
    // Keeps the spacing above zero and at least one cell, so the grid cannot shrink to nothing.
    look.gridSize_ = std::max(look.gridSize_, 0.000001f);
    look.size_ = std::max(look.size_, 1);
    showGrid(*mesh_);
}

void Grid::showGrid(engine::Mesh& mesh) {
    // Noted first, so that eachUpdate() sees no difference until the look changes again.
    shown_ = look;
    auto material = engine::Material::named(look.back_ ? "Engine/Sprite" : "Engine/Sprite/InFront");
    material->setQueue(material->queue() + 100);
    get<engine::MeshRenderer>()->setMaterial(material);

    // With a spacing of 1 and a size of 10, half is 5 and the lines run from -5 to 5. That makes
    // 11 in each direction, hence the <= in the loops.
    const float half = look.gridSize_ * float(look.size_) / 2;
    const auto at = [&](int line) { return -half + look.gridSize_ * float(line); };
    std::vector<Vector3> points;
    const auto line = [&points](Vector3 from, Vector3 to) { points.insert(points.end(), {from, to}); };
    for (int b = 0; b <= look.size_; b++) {
        if (look.face_ != Face::XYZ) {
            line({at(b), -half, 0}, {at(b), half, 0});
            line({-half, at(b), 0}, {half, at(b), 0});
            continue;
        }
        // Fills space with lines along the three axes. Size 10 gives 11 * 11 * 3 = 363 lines, so
        // the cost grows with the square of the size.
        for (int a = 0; a <= look.size_; a++) {
            line({at(a), -half, at(b)}, {at(a), half, at(b)});
            line({-half, at(a), at(b)}, {half, at(a), at(b)});
            line({at(a), at(b), -half}, {at(a), at(b), half});
        }
    }
    const Vector3 normal = look.face_ == Face::ZX   ? Vector3(0, 1, 0)
                           : look.face_ == Face::YZ ? Vector3(1, 0, 0)
                                                    : Vector3(0, 0, 1);
    // Flat grids are built in the XY plane and turned to face along their normal. For XY and XYZ
    // that is the z axis, which leaves the points where they are.
    for (Vector3& point : points) point = engine::Quaternion::look(normal) * point;
    std::vector<int> indices(points.size());
    // Each line brought two points of its own, so the indices simply count up and are read in
    // pairs.
    std::iota(indices.begin(), indices.end(), 0);
    mesh.clear();
    mesh.setPositions(points);
    mesh.setColours(std::vector<engine::Colour>(points.size(), look.color_));
    mesh.setLines(indices);
}

}
