/*
 * Builds the meshes of the ground: cells, labels, status icons and the net of thin lines. The
 * components add shapes to a builder, which keeps all corners in common arrays and sorts the
 * triangles by material. `flash` hands everything to the mesh and empties the builder, so each
 * redraw has to add all shapes again. Labels and icons are mere points here, with their shift in
 * the second uv set. The net is built once for a width and then moved along under the camera.
 */
#include "screens/frontier/GroundMeshes.h"
#include "engine/drawing/Renderer.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

COMPONENT(CellMesh)
COMPONENT(LabelMesh)
COMPONENT(StIconMesh)
COMPONENT(NetMesh)

using engine::Vector2, engine::Vector3;
using Corner = RawMeshBuilder::Corner;

// --- the builder

RawMeshBuilder::Part& RawMeshBuilder::partOf(engine::Material* material) {
    // Shapes often come in runs of one material, so the last part is tried before the search. If
    // the search finds nothing, `last_` ends at `used_`, which is just the index of the part taken
    // next.
    if (last_ < used_ && parts_[last_].material.get() == material) return parts_[last_];
    for (last_ = 0; last_ < used_; last_++)
        if (parts_[last_].material.get() == material) return parts_[last_];
    // Parts left from earlier rounds are used again with the memory of their triangles; a new one
    // is made only when they run out.
    if (used_ == parts_.size()) parts_.emplace_back();
    parts_[used_].material = material;
    return parts_[used_++];
}

void RawMeshBuilder::add(engine::Material* material, Vector3 middle, float size, std::span<const Corner> corners,
                         std::span<const int> triangles, const Vector2* uv1) {
    // Triangles count from their own shape's first corner and are shifted by the corners already
    // there. For a second hexagon `first` is 6, and 0, 2, 1 becomes 6, 8, 7.
    const size_t first = places_.size();
    std::vector<int>& into = partOf(material).triangles;
    into.resize(into.size() + triangles.size());
    int* index = into.data() + into.size() - triangles.size();
    for (const int each : triangles) *index++ = int(first) + each;

    places_.resize(first + corners.size());
    uvs_.resize(first + corners.size());
    Vector3* place = places_.data() + first;
    Vector2* uv = uvs_.data() + first;
    for (const Corner& corner : corners) {
        *place++ = middle + corner.offset * size;
        *uv++ = corner.uv;
    }
    // Fills up to the number of places, so one builder must get a `uv1` with each shape or with
    // none. Otherwise earlier corners would take over this value, or later ones be left without.
    if (uv1) uvs1_.resize(places_.size(), *uv1);
}

void RawMeshBuilder::flash(engine::Mesh& mesh, engine::Renderer& renderer) {
    mesh.setPositions(places_);
    mesh.setUv(std::span<const Vector2>(uvs_));
    mesh.setUv(std::span<const Vector2>(uvs1_), 1);
    mesh.setPartCount(int(used_));
    std::vector<engine::Ref<engine::Material>> materials;
    for (size_t i = 0; i < used_; i++) {
        // Parts and materials are handed over in the same order, since the renderer pairs them by
        // index.
        mesh.setTriangles(parts_[i].triangles, int(i), false);
        parts_[i].triangles.clear();
        materials.push_back(std::exchange(parts_[i].material, nullptr));
    }
    if (used_ == 0) mesh.setTriangles({}, 0, false);
    mesh.updateBounds();
    renderer.setSharedMaterials(std::move(materials));
    places_.clear(), uvs_.clear(), uvs1_.clear();
    used_ = 0;
}

// --- the meshes

engine::Renderer* MeshBase::Renderer() const { return object()->get<engine::MeshRenderer>(); }

void MeshBase::flash() {
    if (!body_) {
        body_ = new engine::Mesh(object()->name());
        object()->getOrAdd<engine::MeshFilter>()->setSharedMesh(body_.get());
    }
    builder_.flash(*body_, *object()->getOrAdd<engine::MeshRenderer>());
    // All corners of such a shape lie in one point, so bounds taken from them would be too small
    // and the picture would vanish at the screen's edge. It must follow the builder's `flash`,
    // which sets the bounds anew.
    if (isPoints()) body_->setBounds({{}, {500, 500, 500}}); // they reach farther than their points
}

void VisInfo::Layer::fields(engine::Fields& f) {
    f("mat_", mat_);
    f("posY_", posY_);
    f("isDecal_", isDecal_);
    f("isAnim_", isAnim_);
    f("posYAnim_", posYAnim_);
}

void CellMesh::add(Vector3 middle, float radius, const VisInfo& look) {
    // A hexagon of radius 2 is 4 wide from corner to corner, a square of the same size only 2. The
    // uv is half the offset plus 0.5, so 0.5 and 0.866 give 0.75 and 0.933.
    static constexpr Corner hexagon[]{{{1, 0, 0}, {1, 0.5f}},
                                      {{0.5f, 0, 0.866025f}, {0.75f, 0.933013f}},
                                      {{-0.5f, 0, 0.866025f}, {0.25f, 0.933013f}},
                                      {{-1, 0, 0}, {0, 0.5f}},
                                      {{-0.5f, 0, -0.866025f}, {0.25f, 0.066987f}},
                                      {{0.5f, 0, -0.866025f}, {0.75f, 0.066987f}}},
        square[]{{{-0.5f, 0, 0.5f}, {0, 1}},
                 {{0.5f, 0, 0.5f}, {1, 1}},
                 {{-0.5f, 0, -0.5f}, {0, 0}},
                 {{0.5f, 0, -0.5f}, {1, 0}}};
    static constexpr int ofHexagon[]{0, 2, 1, 0, 3, 2, 0, 5, 3, 5, 4, 3}, ofSquare[]{0, 1, 2, 1, 3, 2};
    for (const VisInfo::Layer& layer : look.layers_) {
        // The mesh holds still, so an animated layer is built at the height its curve has at time
        // 0.
        const Vector3 at = middle + Vector3(0, layer.getPosY(0), 0);
        if (layer.isDecal_)
            builder_.add(layer.mat_.get(), at, radius, square, ofSquare);
        else
            builder_.add(layer.mat_.get(), at, radius, hexagon, ofHexagon);
    }
}

// Four corners at one point, told apart by where they lie in the picture.
static constexpr Corner point[]{{{}, {0, 1}}, {{}, {1, 1}}, {{}, {0, 0}}, {{}, {1, 0}}};
static constexpr int ofPoint[]{0, 1, 2, 2, 1, 3};

void LabelMesh::fields(engine::Fields& f) { f("offsetY_", offsetY_); }

void LabelMesh::add(Vector3 place, engine::Material* material) {
    // All four corners get the same shift. The size of 1 has no effect, as their offsets are zero.
    const Vector2 beside{0, offsetY_};
    builder_.add(material, place, 1, point, ofPoint, &beside);
}

void StIconMesh::fields(engine::Fields& f) {
    f("offsetY_", offsetY_);
    f("marginX_", marginX_);
    f("statusMatLst_", statusMatLst_);
}

void StIconMesh::add(Vector3 place, std::span<const Status> icons) {
    // Centres the row: with a margin of 20, three icons lie at -20, 0 and 20, two at -10 and 10.
    Vector2 beside{-0.5f * float(icons.size() - 1) * marginX_, offsetY_};
    for (const Status icon : icons) {
        // The materials must be listed in the order of `Status`; `at` throws if one is missing.
        builder_.add(statusMatLst_.at(size_t(icon)).get(), place, 1, point, ofPoint, &beside);
        beside.x += marginX_;
    }
}

// --- the net

void NetMesh::fields(engine::Fields& f) {
    f("triNumR_", triNumR_);
    f("lineW_", lineW_);
    f("matLine_", matLine_);
    f("matPlane_", matPlane_);
}

// Each point is a small hexagon. A triangle has a band along each edge, on its inner side: from its corners to those of
// the hexagons that point into it.
void NetMesh::rebuild(float width) {
    const int across = 2 * triNumR_ + 1;
    const float size = width * lineW_, high = size * 0.866025f;
    // The order matters, for the inner corners below are picked by it: 0 is the middle, 1 the far
    // tip, 2 and 3 the far left and right, 4 and 5 the near ones, 6 the near tip.
    const Vector3 around[]{{},
                           {0, 0, high},
                           {-0.75f * size, 0, 0.5f * high},
                           {0.75f * size, 0, 0.5f * high},
                           {-0.75f * size, 0, -0.5f * high},
                           {0.75f * size, 0, -0.5f * high},
                           {0, 0, -high}};
    constexpr int each = int(std::size(around));
    std::vector<Corner> corners;
    for (int row = 0; row < across; row++)
        for (int i = 0; i < across; i++) {
            // Odd rows lie half a width further left, which makes the triangles equilateral. Row 0
            // is the farthest.
            const float x = float(i - triNumR_) - (row % 2 ? 0.75f : 0.25f), z = float(triNumR_ - row) * 0.866025f;
            for (const Vector3 offset : around) corners.push_back({Vector3(x, 0, z) * width + offset, {}});
        }

    std::vector<int> lines, planes;
    for (int row = 0; row < across - 1; row++)
        for (int i = 0; i < 4 * triNumR_; i++) {
            // Gives the middle of a point's hexagon; adding 1 to 6 leads to its rim. With 21
            // points across, point 2 of row 1 starts at 7 * 23 = 161.
            const auto corner = [&](int x, int z) { return each * (x + z * across); };
            const int k = i / 2, odd = row % 2;
            // Upward and downward triangles take turns, and the next row begins with the other
            // kind because of its shift.
            const bool isUpward = i % 2 == odd;
            const int a = isUpward ? corner(k + odd, row) : corner(k, row),
                      b = isUpward ? corner(k + 1, row + 1) : corner(k + 1, row),
                      c = isUpward ? corner(k, row + 1) : corner(k + 1 - odd, row + 1);
            const int innerA = a + (isUpward ? 6 : 5), innerB = b + (isUpward ? 2 : 4), innerC = c + (isUpward ? 3 : 1);
            // Only downward triangles get a plane, so filled and open ones alternate.
            if (!isUpward) planes.insert(planes.end(), {a, b, c});
            lines.insert(lines.end(), {a, b, innerA, innerA, b, innerB, b, c, innerB, innerB, c, innerC, c, a, innerC,
                                       innerC, a, innerA});
        }
    builder_.add(matLine_.get(), {}, 1, corners, lines);
    // The planes share the corners of the lines and bring none of their own. `add` will shift them
    // by the corners already there, so that is taken off first: with 3087 corners, 7 becomes -3080
    // and then 7 again.
    for (int& corner : planes) corner -= int(corners.size()); // of what lies there already
    builder_.add(matPlane_.get(), {}, 1, {}, planes);
    flash();
}

// In steps that lay it onto itself.
void NetMesh::follow(const engine::Transform& eye, float width) {
    const Vector3 from = eye.position(), forward = eye.forward();
    // Where the line of sight meets the ground at height 0: from 10 up with a slope of -0.5 it is
    // 20 away. Looking level or upward gives no positive distance, and the net stays where it is.
    const float distance = -from.y / forward.y, rows = width * 1.732051f;
    if (!(distance > 0)) return;
    const Vector3 seen = from + forward * distance;
    // The pattern repeats after one width sideways but only after two rows in depth, hence the
    // root of 3. At width 2, a seen x of 7 gives 6, so the lines seem to stand still while the net
    // moves.
    transform()->setLocalPosition({width * std::trunc(seen.x / width), 0, rows * (std::trunc(seen.z / rows) - 0.75f)});
}

}
