/*
 * Keeps a grid of textured and coloured tiles in arrays and copies them to its mesh on demand.
 * setup comes first, as it sets the measures and makes the cells; put, setColor and fill then
 * change single cells, each with four vertices of its own. Changes only mark the arrays as dirty
 * and show once apply has run, which needs the mesh from created.
 */
#include "gfx/backgrounds/TiledMesh.h"
#include "engine/Object.h"
#include "engine/drawing/Renderer.h"

COMPONENT(Sub::Mesh::TiledMesh)

namespace Sub::Mesh {

using engine::Vector2;

void TiledMesh::created() {
    mesh_ = new engine::Mesh("tiles");
    object()->getOrAdd<engine::MeshFilter>()->setSharedMesh(mesh_);
    Renderer();
}

engine::MeshRenderer* TiledMesh::Renderer() const { return object()->getOrAdd<engine::MeshRenderer>(); }

void TiledMesh::setup(const Form& form) {
    form_ = form;
    const float pitch = float(form.texturePitch);
    // From here on, lengths are shares of the texture: a chip of 30 with a margin of 1 on both
    // sides takes 32 / 256 = 0.125 of a pitch of 256.
    chipSideLength_ = (form.chipUnitSize + 2 * form.chipWhiteSpace) / pitch;
    chipWhiteSpaceLength_ = form.chipWhiteSpace / pitch;
    baseOffset_ = chipWhiteSpaceLength_ + 1 / pitch;
    uvOffset_ = {baseOffset_, baseOffset_};
    resize();
}

// Starts over: chips that were put are lost, and each cell has the form's colour again. Cells lie
// row after row, so cell (x, y) begins at vertex 4 * (x + y * width), on which put and setColor
// rely.
void TiledMesh::resize() {
    const size_t cells = size_t(form_.width * form_.height);
    vertices_.clear();
    faces_.clear();
    uvs_.assign(cells * 4, {});
    colors_.assign(cells * 4, form_.color);
    const float side = form_.sideLength;
    for (int y = 0; y < form_.height; y++) {
        for (int x = 0; x < form_.width; x++) {
            const int first = int(vertices_.size());
            // Row 0 lies farthest along z: with a height of 3 it starts at 2 * side, the last row
            // at 0.
            const float left = float(x) * side, near = float(form_.height - 1 - y) * side;
            vertices_.insert(
                vertices_.end(),
                {{left, 0, near}, {left, 0, near + side}, {left + side, 0, near + side}, {left + side, 0, near}});
            for (int corner : {0, 1, 3, 3, 1, 2}) faces_.push_back(first + corner);
        }
    }
    isDirty_ = true;
}

void TiledMesh::put(int x, int y, int chipId) {
    if (!isInSide(x, y)) return;
    // With 8 chips in a row, chip 10 is in column 2 of row 1.
    const float u = float(chipId % form_.chipRowCount) * chipSideLength_;
    const float t = float(chipId / form_.chipRowCount) * chipSideLength_; // chips are counted from above
    const float inner = chipSideLength_ - 2 * chipWhiteSpaceLength_;
    const float left = u + uvOffset_.x, right = u + inner - uvOffset_.x;
    const float upper = vLimit_ - t - uvOffset_.y, lower = vLimit_ - t - inner + uvOffset_.y;
    // In the order of the cell's vertices in resize.
    const Vector2 corners[] = {{left, lower}, {left, upper}, {right, upper}, {right, lower}};
    std::ranges::copy(corners, uvs_.begin() + 4 * (x + y * form_.width));
    isDirty_ = true;
}

void TiledMesh::setColor(int x, int y, engine::Colour color) {
    if (!isInSide(x, y)) return;
    std::fill_n(colors_.begin() + 4 * (x + y * form_.width), 4, color);
    isDirty_ = true;
}

void TiledMesh::fill(int x, int y, int width, int height, int chipId, std::optional<engine::Colour> color) {
    // All or nothing: if either of the two opposite corners is outside, no cell changes.
    if (!isInSide(x, y) || !isInSide(x + width - 1, y + height - 1)) return;
    for (int row = y; row < y + height; row++) {
        for (int column = x; column < x + width; column++) {
            put(column, row, chipId);
            if (color) setColor(column, row, *color);
        }
    }
}

// Replaces the last offset instead of adding to it. Cells keep the coordinates they were put with,
// so this and setVLimit only act on later calls of put.
void TiledMesh::setUVOffset(float width, float height) {
    uvOffset_ = Vector2{baseOffset_, baseOffset_} + Vector2{width, height} / float(form_.texturePitch);
    isDirty_ = true;
}

void TiledMesh::setVLimit(float height) {
    // The height from which chip rows are counted down; 0 stands for the whole texture. With a
    // pitch of 1024, 512 gives 0.5.
    vLimit_ = height == 0 ? 1 : height / float(form_.texturePitch);
    isDirty_ = true;
}

// Sends all the arrays anew, however few cells have changed.
void TiledMesh::apply() {
    mesh_->clear();
    mesh_->setPositions(vertices_);
    mesh_->setUv(std::span<const Vector2>(uvs_));
    mesh_->setColours(std::span<const engine::Colour>(colors_));
    mesh_->setTriangles(faces_);
    isDirty_ = false;
}

}
