/*
 * Keeps a map of road squares and picks each one's chip from where the road ends around it. An
 * active square has a set bit for each of its eight directions without a road, and a clear one
 * towards each neighbour that has a road. add() and remove() keep this true for the square and its
 * neighbours, and show() turns the flags into a chip on the tiled mesh. created() has to find the
 * mesh and setup() has to size the map before squares can be set.
 */
#include "gfx/backgrounds/GroundGridMesh.h"
#include "assets/SceneResources.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "gfx/backgrounds/TiledMesh.h"
#include <array>
#include <stdexcept>

COMPONENT(Sub::Mesh::GroundGridMesh)

namespace Sub::Mesh {

namespace {

struct Neighbour {
    int x, y;
    uint16_t erase, add; // their side that faces the square, and the other way round
};
// Up points to smaller y and Right to larger x: the neighbour at x − 1 faces the square with its
// Right.
constexpr Neighbour Neighbours[] = {
    {0, 1, GroundGridMesh::Up, GroundGridMesh::Down},     {-1, 1, GroundGridMesh::UpRight, GroundGridMesh::DownLeft},
    {-1, 0, GroundGridMesh::Right, GroundGridMesh::Left}, {-1, -1, GroundGridMesh::DownRight, GroundGridMesh::UpLeft},
    {0, -1, GroundGridMesh::Down, GroundGridMesh::Up},    {1, -1, GroundGridMesh::DownLeft, GroundGridMesh::UpRight},
    {1, 0, GroundGridMesh::Left, GroundGridMesh::Right},  {1, 1, GroundGridMesh::UpLeft, GroundGridMesh::DownRight}};

// A corner only counts where the road goes on at both sides of it. The 16 patterns of sides come first, then those with
// corners, in the order in which the texture has them.
constexpr std::array<uint8_t, 256> patternTable_g = [] {
    constexpr int Sides[4][2] = {{GroundGridMesh::Up, GroundGridMesh::Right},
                                 {GroundGridMesh::Right, GroundGridMesh::Down},
                                 {GroundGridMesh::Down, GroundGridMesh::Left},
                                 {GroundGridMesh::Left, GroundGridMesh::Up}};
    constexpr uint8_t WithCorners[][2] = {{0x21, 31}, {0x41, 32}, {0x61, 33}, {0x42, 34}, {0x82, 35}, {0xC2, 36},
                                          {0x14, 37}, {0x84, 38}, {0x94, 39}, {0x18, 40}, {0x28, 41}, {0x38, 42},
                                          {0x43, 43}, {0x86, 44}, {0x1C, 45}, {0x29, 46}};
    std::array<uint8_t, 256> chips{};
    for (int flags = 0; flags < 256; flags++) {
        int seen = flags & 15;
        for (int corner = 0; corner < 4; corner++)
            if (!(flags & (Sides[corner][0] | Sides[corner][1]))) seen |= flags & (16 << corner);
        // Up with UpRight (0x11) loses the corner and gives chip 1; corners alone give 16 to 30.
        // Sides with corners get an interim number here, which the table below replaces: 0x21 ends
        // up as 31.
        chips[size_t(flags)] = uint8_t(seen < 16 ? seen : 15 + (seen >> 4));
        for (const auto& [pattern, chip] : WithCorners)
            if (seen == pattern) chips[size_t(flags)] = chip;
    }
    return chips;
}();

}

void GroundGridMesh::created() { tiledMesh_ = get<TiledMesh>(); }

void GroundGridMesh::setup(int width, int height, float cellSize) {
    width_ = width;
    height_ = height;
    roadMap_.assign(size_t(width * height), None);
    // The count of squares is halved and rounded down: a width of 5 and a cellSize of 2 give −4,
    // not −5.
    tiledMesh_->transform()->setLocalPosition({float(-(width / 2)) * cellSize, 0, float(-(height / 2)) * cellSize});
    tiledMesh_->setup({width, height, cellSize, CHIP_ROW_COUNT, TEXTURE_CHIP_SIZE, TEXTURE_PITCH_SIZE});
    tiledMesh_->setVLimit(TEXTURE_PITCH_SIZE);
    clear();
}

void GroundGridMesh::clear() {
    if (roadMap_.empty()) return;
    std::ranges::fill(roadMap_, uint16_t(None));
    tiledMesh_->fill(INVALID_CHIP_ID);
}

void GroundGridMesh::fill(int x, int y, int width, int height, bool isActive) {
    // Cut to the map: an x of −2 with a width of 5 leaves columns 0 to 2.
    for (int row = std::max(y, 0); row < std::min(y + height, height_); row++)
        for (int column = std::max(x, 0); column < std::min(x + width, width_); column++)
            isActive ? add(column, row) : remove(column, row);
}

void GroundGridMesh::show(int x, int y) { tiledMesh_->put(x, y, getChipId(flagAt(x, y))); }

void GroundGridMesh::add(int gridX, int gridY) {
    if (!isInside(gridX, gridY)) return;
    // Begins with ends all around, which is chip 15 for a lone square. A second one to its right
    // turns the first into chip 13 and becomes chip 7 itself.
    uint16_t flags = Active | All;
    for (const Neighbour& n : Neighbours) {
        const int x = gridX + n.x, y = gridY + n.y;
        if (!isInside(x, y) || !(flagAt(x, y) & Active)) continue;
        flagAt(x, y) &= uint16_t(~n.erase);
        show(x, y);
        flags &= uint16_t(~n.add);
    }
    flagAt(gridX, gridY) = flags;
    show(gridX, gridY);
}

void GroundGridMesh::remove(int gridX, int gridY) {
    if (!isInside(gridX, gridY)) return;
    for (const Neighbour& n : Neighbours) {
        const int x = gridX + n.x, y = gridY + n.y;
        if (!isInside(x, y) || !(flagAt(x, y) & Active)) continue;
        flagAt(x, y) |= n.erase;
        show(x, y);
    }
    // All lacks the Active bit, so this also takes the road away and show() puts INVALID_CHIP_ID.
    flagAt(gridX, gridY) = All;
    show(gridX, gridY);
}

int GroundGridMesh::getFlag(int gridX, int gridY) const {
    // Outside the map counts as ends all around and no road.
    return isInside(gridX, gridY) ? roadMap_[size_t(gridX + gridY * width_)] : All;
}

// The mask drops Active, which would lead past the 256 entries.
int GroundGridMesh::getChipId(int flag) { return flag & Active ? patternTable_g[flag & All] : INVALID_CHIP_ID; }

void GroundGridMesh::setTexture(engine::Texture* texture) {
    engine::Material* material = tiledMesh_ ? tiledMesh_->Renderer()->material() : nullptr;
    if (!material) return;
    material->setShader(SceneResources::findShader("HvcOffsetAlpha"));
    material->setMainTexture(texture);
}

void GroundGridMesh::setGridAlpha(float alpha) {
    if (!tiledMesh_) throw std::logic_error("a ground grid without its mesh");
    tiledMesh_->Renderer()->material()->setColour({1, 1, 1, alpha});
}

}
