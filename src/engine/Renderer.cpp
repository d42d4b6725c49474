#include "engine/Renderer.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include <cmath>

namespace engine {

COMPONENT(MeshFilter)
COMPONENT(MeshRenderer)
COMPONENT(SkinnedMeshRenderer)
COMPONENT(SpriteRenderer)

namespace {
std::vector<Renderer*>& renderers() {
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
    all[place_] = all.back();
    all[place_]->place_ = place_;
    all.pop_back();
}
const std::vector<Renderer*>& Renderer::all() { return renderers(); }

void Renderer::setSharedMaterials(std::vector<Ref<Material>> materials) { materials_ = std::move(materials); }
void Renderer::setSharedMaterial(Material* material) {
    if (materials_.empty()) materials_.resize(1);
    materials_[0] = material;
}

std::vector<Ref<Material>> Renderer::materials() {
    for (Ref<Material>& material : materials_) {
        bool isOwn =
            !material || std::any_of(own_.begin(), own_.end(), [&](const auto& own) { return own == material; });
        if (isOwn) continue;
        Ref<Material> copy = new Material(*material);
        copy->setName(material->name() + " (Instance)");
        own_.push_back(copy);
        material = copy;
    }
    std::erase_if(own_, [&](const Ref<Material>& own) {
        return std::find(materials_.begin(), materials_.end(), own) == materials_.end();
    });
    return materials_;
}
Material* Renderer::material() {
    auto own = materials();
    return own.empty() ? nullptr : own[0].get();
}

Matrix4 Renderer::modelMatrix() const { return transform()->toWorld(); }
Bounds Renderer::bounds() const { return localBounds().transformed(modelMatrix()); }
bool Renderer::isVisible() const { return seenFrame_ >= Time::frame() - 1; }

void Renderer::fields(Fields& f) {
    f("materials", materials_);
    f("sortingOrder", sortingOrder_);
}

// --- meshes

Mesh* MeshFilter::mesh() {
    if (mesh_ && !own_) {
        mesh_ = new Mesh(*mesh_);
        own_ = true;
    }
    return mesh_;
}
void MeshFilter::fields(Fields& f) { f("mesh", mesh_); }

Mesh* MeshRenderer::mesh() const {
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
    weights_.resize(mesh_->blendShapes.size());
    weights_[size_t(index)] = weight;
}

// Moves each vertex with its bones. The matrices are mixed before they are used, a column at a time: that is the same
// as mixing the places that they lead to, and takes half the time.
static void skin(std::span<const BoneWeight> weights, const std::vector<Matrix4>& bones,
                 std::vector<Vector3>& positions, std::vector<Vector3>& normals) {
    using Column [[gnu::vector_size(16), gnu::aligned(4), gnu::may_alias]] = float;
    const auto* columns = reinterpret_cast<const Column*>(bones.data());
    const bool isLit = normals.size() == positions.size();
    for (size_t i = 0; i < positions.size(); ++i) {
        const BoneWeight& w = weights[i];
        Column x{}, y{}, z{}, at{};
        for (int k = 0; k < 4; ++k) {
            const float share = w.weights[k];
            if (share <= 0 || size_t(w.bones[k]) >= bones.size()) continue;
            const Column* bone = columns + size_t(w.bones[k]) * 4;
            x += bone[0] * share;
            y += bone[1] * share;
            z += bone[2] * share;
            at += bone[3] * share;
        }
        Vector3& place = positions[i];
        at += x * place.x + y * place.y + z * place.z;
        place = {at[0], at[1], at[2]};
        if (!isLit) continue;
        Vector3& normal = normals[i];
        const Column way = x * normal.x + y * normal.y + z * normal.z;
        const float length = way[0] * way[0] + way[1] * way[1] + way[2] * way[2];
        const float share = length > 0 ? 1 / std::sqrt(length) : 0;
        normal = {way[0] * share, way[1] * share, way[2] * share};
    }
}

void SkinnedMeshRenderer::pose(Mesh& into, const Matrix4& fromWorld) const {
    const Mesh& mesh = *mesh_;
    static std::vector<Vector3> positions, normals;
    positions = mesh.positions();
    normals = mesh.normals();
    for (size_t shape = 0; shape < weights_.size() && shape < mesh.blendShapes.size(); ++shape) {
        float weight = weights_[shape] / 100;
        if (weight == 0) continue;
        const BlendShape& b = mesh.blendShapes[shape];
        for (size_t i = 0; i < positions.size() && i < b.positions.size(); ++i) positions[i] += b.positions[i] * weight;
        for (size_t i = 0; i < normals.size() && i < b.normals.size(); ++i) normals[i] += b.normals[i] * weight;
    }
    if (mesh.boneWeights.size() == positions.size() && !bones_.empty()) {
        static std::vector<Matrix4> matrices;
        matrices.resize(bones_.size());
        for (size_t i = 0; i < bones_.size(); ++i) {
            Matrix4 bone = bones_[i] ? bones_[i]->toWorld() : transform()->toWorld();
            matrices[i] = fromWorld * bone * (i < mesh.bindPoses.size() ? mesh.bindPoses[i] : Matrix4{});
        }
        skin(mesh.boneWeights, matrices, positions, normals);
    } else {
        Matrix4 own = fromWorld * transform()->toWorld();
        for (Vector3& at : positions) at = own.point(at);
        for (Vector3& normal : normals) normal = own.direction(normal).normalized();
    }
    into.setPositions(positions);
    into.setNormals(normals);
}

void SkinnedMeshRenderer::bake(Mesh& into) const {
    if (!mesh_) return into.clear();
    into.copyFrom(*mesh_);
    into.boneWeights.clear(), into.bindPoses.clear(), into.blendShapes.clear();
    pose(into, transform()->toLocal());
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
        posedVersion_ = mesh_->version();
    }
    pose(*posed_, {});
    if (!ownBounds_) posed_->updateBounds();
}

Bounds SkinnedMeshRenderer::bounds() const {
    if (ownBounds_ || !mesh_) return Renderer::bounds();
    if (mesh_->bounds().isEndless()) return mesh_->bounds();
    poseNow();
    return posed_->bounds(); // the posed vertices stand in the world already
}

Matrix4 SkinnedMeshRenderer::modelMatrix() const { return rootBone_ ? rootBone_->toWorld() : transform()->toWorld(); }
Bounds SkinnedMeshRenderer::localBounds() const { return ownBounds_ || !mesh_ ? bounds_ : mesh_->bounds(); }
void SkinnedMeshRenderer::draw(int part, const Material::Space& space, Material& material) {
    static const Matrix4 one;
    Material::Space world = space;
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
    return {Vector3((Vector2{0.5f, 0.5f} - sprite_->pivot()) * size), Vector3(size * 0.5f)};
}
void SpriteRenderer::draw(int, const Material::Space& space, Material& material) {
    Bounds b = localBounds();
    Rect uv = sprite_->uv();
    uint32_t colour = Colour32(color_).packed();
    float x[2] = {b.min().x, b.max().x}, y[2] = {b.min().y, b.max().y};
    float u[2] = {uv.x, uv.x + uv.width}, v[2] = {uv.y, uv.y + uv.height};
    if (flipX) std::swap(u[0], u[1]);
    if (flipY) std::swap(v[0], v[1]);
    gpu::Vertex quad[6];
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
