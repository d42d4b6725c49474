/*
 * Draws meshes, skinned meshes and sprites, each by handing Material::eachPass() a function that
 * issues the geometry, and keeps a list of all living renderers. Materials are shared until
 * materials() is asked for, which puts copies in their place. A skinned mesh is posed on the
 * processor: prepare() or bounds() lead through poseNow() to pose(), which writes world places
 * into `posed_`, and draw() then shows that mesh with a model matrix that changes nothing.
 * prepare() therefore has to come before draw().
 */
#include "engine/drawing/Renderer.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include <cmath>
#include <cstring>

namespace engine {

COMPONENT(MeshFilter)
COMPONENT(MeshRenderer)
COMPONENT(SkinnedMeshRenderer)
COMPONENT(SpriteRenderer)

namespace {
std::vector<Renderer*>& renderers() {
    // Never freed, so renderers that are destroyed while the program ends still find the list.
    static auto* all = new std::vector<Renderer*>;
    return *all;
}
}

Renderer::Renderer() {
    place_ = renderers().size();
    renderers().push_back(this);
}
Renderer::~Renderer() {
    auto& all = renderers();
    // The last one moves into the gap, so leaving costs the same however long the list is: from A,
    // B, C without B comes A, C, and C gets place 1. The order isn't kept, and a loop over the
    // list mustn't destroy renderers.
    all[place_] = all.back();
    all[place_]->place_ = place_;
    all.pop_back();
}
const std::vector<Renderer*>& Renderer::all() { return renderers(); }

void Renderer::setSharedMaterials(std::vector<Ref<Material>> materials) { materials_ = std::move(materials); }
void Renderer::setSharedMaterial(Material* material) {
    // Only the first slot changes; further ones keep their materials.
    if (materials_.empty()) materials_.resize(1);
    materials_[0] = material;
}

constexpr std::string_view Copy = " (Instance)";

std::string Renderer::nameOfOriginal(const Material& material) {
    std::string name = material.name();
    // Copies of copies bear the ending several times, so it is taken away until none is found.
    for (size_t at; (at = name.find(Copy)) != std::string::npos;) name.erase(at, Copy.size());
    return name;
}

std::vector<Ref<Material>> Renderer::materials() {
    for (Ref<Material>& material : materials_) {
        // Empty slots count as own and stay empty. A material that stands in two slots is copied
        // twice, once for each.
        bool isOwn =
            !material || std::any_of(own_.begin(), own_.end(), [&](const auto& own) { return own == material; });
        if (isOwn) continue;
        Ref<Material> copy = new Material(*material);
        copy->setName(material->name() + std::string(Copy));
        own_.push_back(copy);
        material = copy;
    }
    // Copies that were replaced in the list are let go. If such a copy is set again later, it
    // counts as shared and is copied anew.
    std::erase_if(own_, [&](const Ref<Material>& own) {
        return std::find(materials_.begin(), materials_.end(), own) == materials_.end();
    });
    return materials_;
}
Material* Renderer::material() {
    // Asking for the first one gives every filled slot its own copy.
    auto own = materials();
    return own.empty() ? nullptr : own[0].get();
}

Matrix4 Renderer::modelMatrix() const { return transform()->toWorld(); }
Bounds Renderer::bounds() const { return localBounds().transformed(modelMatrix()); }
// One frame of grace, as this frame's cameras may not have drawn yet: seen in frame 41 still holds
// in 42, no longer in 43.
bool Renderer::isVisible() const { return seenFrame_ >= Time::frame() - 1; }

void Renderer::fields(Fields& f) {
    f("materials", materials_);
    f("sortingOrder", sortingOrder_);
}

// --- meshes

void MeshFilter::fields(Fields& f) { f("mesh", mesh_); }

Mesh* MeshRenderer::mesh() const {
    // Looked up anew at each call, so a changed filter counts at once. Without filter or mesh the
    // bounds are empty, there are no parts, and isShown() says no; draw() relies on that having
    // been asked.
    auto* filter = get<MeshFilter>();
    return filter ? filter->sharedMesh() : nullptr;
}
Bounds MeshRenderer::localBounds() const { return mesh() ? mesh()->bounds() : Bounds{}; }
int MeshRenderer::partCount() const { return mesh() ? mesh()->partCount() : 0; }
bool MeshRenderer::isShown() const { return mesh() != nullptr; }
void MeshRenderer::draw(int part, const Material::Space& space, Material& material) {
    material.eachPass(space, [&] { mesh()->draw(part); });
}

// --- skins

void SkinnedMeshRenderer::setSharedMesh(Mesh* mesh) {
    mesh_ = mesh;
    posed_ = nullptr;
}
float SkinnedMeshRenderer::blendShapeWeight(int index) const {
    return index >= 0 && size_t(index) < weights_.size() ? weights_[size_t(index)] : 0;
}
void SkinnedMeshRenderer::setBlendShapeWeight(int index, float weight) {
    if (index < 0 || !mesh_ || size_t(index) >= mesh_->blendShapes.size()) return;
    // Weights that were never set begin at 0, and those beyond the shapes of the present mesh are
    // cut off.
    weights_.resize(mesh_->blendShapes.size());
    weights_[size_t(index)] = weight;
}

namespace {

// What a mesh becomes: `positions` and `normals` are read, `placed` and `turned` written. They may be the same.
struct Shape {
    const Vector3 *positions, *normals;
    std::span<Vector3> placed, turned;
};

// Moves each vertex with its bones. The matrices are mixed before they are used, two columns at a time: that is the
// same as mixing the places that they lead to, and takes half the time.
#if !__has_feature(thread_sanitizer) // the choice is made before that has begun
[[gnu::target_clones("avx2", "default")]]
#endif
void skin(std::span<const BoneWeight> weights, const Matrix4* bones, size_t boneCount, const Shape& shape) {
    using Column [[gnu::vector_size(16)]] = float;
    using Columns [[gnu::vector_size(32), gnu::aligned(4), gnu::may_alias]] = float;
    // Each matrix is two of these: bone 3 begins at columns + 6. The first holds the x and y axes,
    // the second the z axis and the place.
    const auto* columns = reinterpret_cast<const Columns*>(bones);
    // Without a normal for each vertex only the places are moved.
    const bool isLit = shape.turned.size() == shape.placed.size();
    // Roots and quotients take long, and eight as long as one. Those of the next eight needn't wait for them.
    constexpr size_t Together = 8, Most = 64;
    using Lengths [[gnu::vector_size(Together * sizeof(float)), gnu::may_alias]] = float;
    // The roots are taken in eights, also past the last vertex: with 5 vertices lengths[5] to [7]
    // are read as well. They hold zeros or leftovers, and their results are never used.
    alignas(Lengths) float lengths[Most] = {}, shares[Most];
    // In blocks that fit the arrays above: 150 vertices go as 64, 64 and 22.
    for (size_t first = 0, all = shape.placed.size(); first < all; first += Most) {
        const size_t count = std::min(Most, all - first);
        Column ways[Most];
        for (size_t i = 0; i < count; ++i) {
            const BoneWeight& w = weights[first + i];
            Columns xy{}, zAt{};
            const int bonesUsed = w.weights[2] > 0 || w.weights[3] > 0 ? 4 : 2; // mostly the same as its neighbour's
            for (int k = 0; k < bonesUsed; ++k) {
                // A bone that isn't there adds nothing, and the other shares aren't raised to make
                // up for it.
                if (size_t(w.bones[k]) >= boneCount) continue;
                const Columns* bone = columns + size_t(w.bones[k]) * 2;
                const float share = std::max(w.weights[k], 0.f);
                xy += bone[0] * share;
                zAt += bone[1] * share;
            }
            const Column x = __builtin_shufflevector(xy, xy, 0, 1, 2, 3);
            const Column y = __builtin_shufflevector(xy, xy, 4, 5, 6, 7);
            const Column z = __builtin_shufflevector(zAt, zAt, 0, 1, 2, 3);
            const Vector3 from = shape.positions[first + i];
            const Column at = __builtin_shufflevector(zAt, zAt, 4, 5, 6, 7) + (x * from.x + y * from.y + z * from.z);
            Vector3& placed = shape.placed[first + i];
            placed.x = at[0], placed.y = at[1], placed.z = at[2];
            if (!isLit) continue;
            const Vector3 normal = shape.normals[first + i];
            // Only the axes turn a normal, the place doesn't. Mixed or scaled axes change its
            // length, which is mended below.
            const Column way = ways[i] = x * normal.x + y * normal.y + z * normal.z;
            lengths[i] = way[0] * way[0] + way[1] * way[1] + way[2] * way[2];
        }
        if (!isLit) continue;
        // A squared length of 4 gives the factor 0.5. Length 0 gives 0, so such a normal stays
        // zero instead of becoming NaN.
        for (size_t i = 0; i < count; i += Together) {
            const Lengths eight = *reinterpret_cast<const Lengths*>(lengths + i);
            *reinterpret_cast<Lengths*>(shares + i) = eight > 0 ? 1 / __builtin_elementwise_sqrt(eight) : Lengths{};
        }
        for (size_t i = 0; i < count; ++i) {
            const Column way = ways[i] * shares[i];
            Vector3& turned = shape.turned[first + i];
            turned.x = way[0], turned.y = way[1], turned.z = way[2];
        }
    }
}

}

// `into` is a copy of the mesh, or an earlier pose. It needs no bones of its own. Its bind poses tell what it was made
// from: where each bone led to, then the weights of the shapes, 16 in a matrix. As long as these are the same, so is
// the pose.
void SkinnedMeshRenderer::pose(Mesh& into, const Matrix4& fromWorld) const {
    const Mesh& mesh = *mesh_;
    // One buffer for all renderers, kept so that it needn't be allocated at each pose. Two poses
    // can't be made at the same time.
    static std::vector<Matrix4> matrices;
    // Bones count only if each vertex has weights. Otherwise the whole mesh follows the renderer's
    // transform through matrices[0].
    const bool hasBones = mesh.boneWeights.size() == mesh.positions().size() && !bones_.empty();
    const size_t boneCount = hasBones ? bones_.size() : 1;
    // Room for the weights is rounded up to whole matrices: 52 of them take (52 + 15) / 16 = 4.
    matrices.assign(boneCount + (weights_.size() + 15) / 16, Matrix4{});
    for (size_t i = 0; i < boneCount; ++i) {
        const Transform* bone = hasBones && bones_[i] ? bones_[i].get() : transform();
        matrices[i] = fromWorld * bone->toWorld();
        // Read from the right: the bind pose leads a vertex into the space of the bone, the bone
        // to the world, `fromWorld` to where it is wanted.
        if (hasBones && i < mesh.bindPoses.size()) matrices[i] = matrices[i] * mesh.bindPoses[i];
    }
    for (size_t i = 0; i < weights_.size(); ++i) matrices[boneCount + i / 16].m[i % 16] = weights_[i];
    // Compared by bytes: 0 and -0 differ, which costs no more than a needless pose.
    const auto isSame = [](const Matrix4& a, const Matrix4& b) { return std::memcmp(a.m, b.m, sizeof a.m) == 0; };
    // Leaves `into` untouched, version included; poseNow() tells by that whether the bounds have
    // to be found again.
    if (std::ranges::equal(matrices, into.bindPoses, isSame)) return;
    into.bindPoses = matrices;

    const auto inPlace = [](const std::vector<Vector3>& all) {
        return std::span(const_cast<Vector3*>(all.data()), all.size());
    };
    // Written straight into the arrays of `into`, so it must have as many vertices as the mesh.
    // Both callers see to that with copyFrom().
    const std::span<Vector3> placed = inPlace(into.positions()), turned = inPlace(into.normals());
    Shape shape{mesh.positions().data(), mesh.normals().data(), placed, turned};
    for (size_t number = 0; number < weights_.size() && number < mesh.blendShapes.size(); ++number) {
        const float weight = weights_[number] / 100;
        if (weight == 0) continue;
        // `into` may still hold an earlier pose, and offsets added to that would pile up. So the
        // first shape that counts starts from the mesh, and from then on reading and writing use
        // the same memory.
        if (shape.positions != placed.data()) { // the first one
            std::ranges::copy(mesh.positions(), placed.data());
            std::ranges::copy(mesh.normals(), turned.data());
            shape.positions = placed.data();
            shape.normals = turned.data();
        }
        const BlendShape& b = mesh.blendShapes[number];
        for (size_t i = 0; i < placed.size() && i < b.positions.size(); ++i) placed[i] += b.positions[i] * weight;
        for (size_t i = 0; i < turned.size() && i < b.normals.size(); ++i) turned[i] += b.normals[i] * weight;
    }
    if (hasBones) {
        skin(mesh.boneWeights, matrices.data(), boneCount, shape);
    } else {
        for (size_t i = 0; i < placed.size(); ++i) placed[i] = matrices[0].point(shape.positions[i]);
        for (size_t i = 0; i < turned.size(); ++i) turned[i] = matrices[0].direction(shape.normals[i]).normalized();
    }
    into.setPositions(placed);
    into.setNormals(turned);
}

void SkinnedMeshRenderer::bake(Mesh& into) const {
    if (!mesh_) return into.clear();
    into.copyFrom(*mesh_);
    // The copy brought the real bind poses along. pose() would take them for the mark of an
    // earlier pose.
    into.bindPoses.clear();
    pose(into, transform()->toLocal());
    // pose() has left its mark in the bind poses. What remains is a still mesh that nothing moves
    // a second time.
    into.boneWeights.clear(), into.bindPoses.clear(), into.blendShapes.clear();
    into.updateBounds();
}

void SkinnedMeshRenderer::prepare() {
    posedFrame_ = -1; // bones may have moved since the bounds were asked for
    poseNow();
}

void SkinnedMeshRenderer::poseNow() const {
    if (!mesh_ || posedFrame_ == Time::frame()) return;
    posedFrame_ = Time::frame();
    if (!posed_ || posedVersion_ != mesh_->version()) { // colours written to the shared mesh show here too
        if (!posed_) posed_ = new Mesh;
        posed_->copyFrom(*mesh_);
        // pose() reads these from the shared mesh. The empty bind poses also make sure that the
        // fresh copy is posed, as they equal no list of matrices.
        posed_->boneWeights = {}, posed_->bindPoses = {}, posed_->blendShapes = {};
        posedVersion_ = mesh_->version();
    }
    const uint32_t before = posed_->version();
    pose(*posed_, {});
    if (!ownBounds_ && posed_->version() != before) posed_->updateBounds();
}

Bounds SkinnedMeshRenderer::bounds() const {
    if (ownBounds_ || !mesh_) return Renderer::bounds();
    // No pose could make endless bounds narrower, so none is made for them.
    if (mesh_->bounds().isEndless()) return mesh_->bounds();
    poseNow();
    return posed_->bounds(); // the posed vertices stand in the world already
}

Matrix4 SkinnedMeshRenderer::modelMatrix() const { return rootBone_ ? rootBone_->toWorld() : transform()->toWorld(); }
Bounds SkinnedMeshRenderer::localBounds() const { return ownBounds_ || !mesh_ ? bounds_ : mesh_->bounds(); }
void SkinnedMeshRenderer::draw(int part, const Material::Space& space, Material& material) {
    static const Matrix4 one;
    Material::Space world = space;
    // The vertices stand in the world already; the renderer's own matrix would move them twice.
    world.model = &one;
    material.eachPass(world, [&] { posed_->draw(part); });
}
void SkinnedMeshRenderer::fields(Fields& f) {
    Renderer::fields(f);
    f("mesh", mesh_);
    f("bones", bones_);
    f("rootBone", rootBone_);
    f("blendShapeWeights", weights_);
}

// --- sprites

Bounds SpriteRenderer::localBounds() const {
    if (!sprite_) return {};
    Vector2 size = sprite_->size() / sprite_->pixelsPerUnit();
    // Centre and half size, with the pivot at the origin: 200 x 400 pixels at 100 per unit and a
    // pivot of (0.5, 0) give the centre (0, 2) and the half size (1, 2), so the sprite stands on
    // its origin.
    return {Vector3((Vector2{0.5f, 0.5f} - sprite_->pivot()) * size), Vector3(size * 0.5f)};
}
void SpriteRenderer::draw(int, const Material::Space& space, Material& material) {
    Bounds b = localBounds();
    Rect uv = sprite_->uv();
    uint32_t colour = Colour32(color_).packed();
    float x[2] = {b.min().x, b.max().x}, y[2] = {b.min().y, b.max().y};
    float u[2] = {uv.x, uv.x + uv.width}, v[2] = {uv.y, uv.y + uv.height};
    // Only the texture is turned over. The corners stay, so a pivot off the centre doesn't shift
    // the sprite.
    if (flipX) std::swap(u[0], u[1]);
    if (flipY) std::swap(v[0], v[1]);
    gpu::Vertex quad[6];
    // Indices into x, y, u and v: two triangles that share a diagonal.
    static constexpr int CORNERS[6][2] = {{0, 1}, {1, 1}, {1, 0}, {1, 0}, {0, 0}, {0, 1}};
    for (int i = 0; i < 6; ++i)
        quad[i] = {x[CORNERS[i][0]], y[CORNERS[i][1]], 0, colour, u[CORNERS[i][0]], v[CORNERS[i][1]]};
    Material::Space own = space;
    own.mainTexture = sprite_->texture();
    material.eachPass(own, [&] { gpu::drawVertices(quad, 6); });
}
void SpriteRenderer::fields(Fields& f) {
    Renderer::fields(f);
    f("sprite", sprite_);
    f("color", color_);
    f("flipX", flipX);
    f("flipY", flipY);
}

}
