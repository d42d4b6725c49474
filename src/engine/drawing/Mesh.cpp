#include "engine/drawing/Mesh.h"
#include "engine/files/Bundle.h"
#include <cmath>

namespace engine {

void Bounds::add(Vector3 p) { add(Bounds{p, {}}); }
void Bounds::add(const Bounds& other) {
    Vector3 a = min(), b = max(), c = other.min(), d = other.max();
    *this = between({std::min(a.x, c.x), std::min(a.y, c.y), std::min(a.z, c.z)},
                    {std::max(b.x, d.x), std::max(b.y, d.y), std::max(b.z, d.z)});
}
bool Bounds::isEndless() const {
    for (int i = 0; i < 3; ++i) {
        if (!(std::abs(extents[i]) <= 1e30f) || !std::isfinite(centre[i])) return true;
    }
    return false;
}
Bounds Bounds::transformed(const Matrix4& by) const {
    if (isEndless()) return *this;
    Vector3 grown;
    for (int row = 0; row < 3; ++row)
        grown[row] =
            std::abs(by(row, 0)) * extents.x + std::abs(by(row, 1)) * extents.y + std::abs(by(row, 2)) * extents.z;
    return {by.point(centre), grown};
}

Mesh::Mesh(const Mesh& original) : Asset(original.name()) { copyFrom(original); }

void Mesh::copyFrom(const Mesh& other) {
    if (&other == this) return;
    positions_ = other.positions_;
    normals_ = other.normals_;
    tangents_ = other.tangents_;
    colours_ = other.colours_;
    for (int i = 0; i < 4; ++i) uvs_[i] = other.uvs_[i];
    parts_ = other.parts_;
    bounds_ = other.bounds_;
    boneWeights = other.boneWeights;
    bindPoses = other.bindPoses;
    blendShapes = other.blendShapes;
    changed_ = ~0u;
    ++version_;
}

void Mesh::touch(gpu::Channel channel) {
    changed_ |= 1u << channel;
    ++version_;
}

// Who has written over the mesh's own values gives them back as they are.
static void assignVectors(std::vector<Vector3>& to, std::span<const Vector3> values) {
    if (values.data() != to.data() || values.size() != to.size()) to.assign(values.begin(), values.end());
}
void Mesh::setPositions(std::span<const Vector3> values) { assignVectors(positions_, values), touch(gpu::Position); }
void Mesh::setNormals(std::span<const Vector3> values) { assignVectors(normals_, values), touch(gpu::Normal); }
void Mesh::setTangents(std::span<const Vector4> values) {
    tangents_.assign(values.begin(), values.end()), touch(gpu::Tangent);
}
void Mesh::setColours(std::span<const Colour> values) {
    colours_.assign(values.begin(), values.end()), touch(gpu::Colour);
}

namespace {
template <class T>
void assignUv(std::vector<Vector4>& to, std::span<const T> values) {
    to.resize(values.size());
    for (size_t i = 0; i < values.size(); ++i) {
        to[i] = {0, 0, 0, 0};
        for (int k = 0; k < int(sizeof(T) / sizeof(float)); ++k) to[i][k] = values[i][k];
    }
}
}
void Mesh::setUv(std::span<const Vector2> v, int set) { assignUv(uvs_[set], v), touch(gpu::Channel(gpu::Uv0 + set)); }
void Mesh::setUv(std::span<const Vector3> v, int set) { assignUv(uvs_[set], v), touch(gpu::Channel(gpu::Uv0 + set)); }
void Mesh::setUv(std::span<const Vector4> v, int set) { assignUv(uvs_[set], v), touch(gpu::Channel(gpu::Uv0 + set)); }

void Mesh::setPartCount(int count) {
    parts_.resize(size_t(std::max(1, count)));
    changed_ |= 1u << 31;
    ++version_;
}

void Mesh::setTriangles(std::span<const int> indices, int part, bool boundsToo) {
    if (part >= partCount()) setPartCount(part + 1);
    for (int index : indices) {
        if (index < 0 || index >= vertexCount())
            throw std::out_of_range("mesh " + name() + " has no vertex " + std::to_string(index));
    }
    Part& p = parts_[size_t(part)];
    p.indices.assign(indices.begin(), indices.end());
    p.lines = false;
    changed_ |= 1u << 31;
    ++version_;
    if (boundsToo) updateBounds();
}

void Mesh::setLines(std::span<const int> indices) {
    setTriangles(indices);
    parts_[0].lines = true;
}

std::vector<int> Mesh::allTriangles() const {
    std::vector<int> all;
    for (const Part& part : parts_) {
        if (!part.lines) all.insert(all.end(), part.indices.begin(), part.indices.end());
    }
    return all;
}

void Mesh::updateBounds() {
    if (positions_.empty()) {
        bounds_ = {};
        return;
    }
    Vector3 min = positions_[0], max = min;
    for (Vector3 p : positions_) {
        min = {std::min(min.x, p.x), std::min(min.y, p.y), std::min(min.z, p.z)};
        max = {std::max(max.x, p.x), std::max(max.y, p.y), std::max(max.z, p.z)};
    }
    bounds_ = Bounds::between(min, max);
}

void Mesh::updateNormals() {
    normals_.assign(positions_.size(), {});
    for (const Part& part : parts_) {
        if (part.lines) continue;
        for (size_t i = 0; i + 2 < part.indices.size(); i += 3) {
            size_t a = size_t(part.indices[i]), b = size_t(part.indices[i + 1]), c = size_t(part.indices[i + 2]);
            Vector3 normal = cross(positions_[b] - positions_[a], positions_[c] - positions_[a]);
            normals_[a] += normal, normals_[b] += normal, normals_[c] += normal;
        }
    }
    for (Vector3& normal : normals_) normal = normal * (1 / std::max(normal.length(), 1e-20f));
    touch(gpu::Normal);
}

void Mesh::clear() {
    positions_.clear(), normals_.clear(), tangents_.clear(), colours_.clear();
    for (auto& uv : uvs_) uv.clear();
    parts_.assign(1, {});
    boneWeights.clear(), bindPoses.clear(), blendShapes.clear();
    bounds_ = {};
    changed_ = ~0u;
    ++version_;
}

void Mesh::dropReadable() {
    upload();
    readable_ = false;
}

int Mesh::blendShape(std::string_view name) const {
    for (size_t i = 0; i < blendShapes.size(); ++i) {
        if (blendShapes[i].name == name) return int(i);
    }
    return -1;
}

void Mesh::combine(std::span<const Piece> pieces, bool intoOnePart, bool useMatrices) {
    std::vector<Vector3> positions, normals;
    std::vector<Vector4> tangents, uvs[4];
    std::vector<Colour> colours;
    std::vector<std::vector<int>> parts;
    // A channel that only some of the pieces have is filled up for the others.
    auto append = [](auto& to, const auto& from, size_t before, size_t count, auto filler) {
        if (from.empty() && to.empty()) return;
        to.resize(before, filler);
        to.insert(to.end(), from.begin(), from.end());
        to.resize(before + count, filler);
    };
    for (const Piece& piece : pieces) {
        if (!piece.mesh) continue;
        const Mesh& from = *piece.mesh;
        size_t before = positions.size(), count = from.positions_.size();
        append(normals, from.normals_, before, count, Vector3{0, 0, -1});
        append(tangents, from.tangents_, before, count, Vector4{1, 0, 0, 1});
        append(colours, from.colours_, before, count, Colour::white());
        for (int i = 0; i < 4; ++i) append(uvs[i], from.uvs_[i], before, count, Vector4{});
        positions.insert(positions.end(), from.positions_.begin(), from.positions_.end());
        bool mirrored = false;
        if (useMatrices) {
            const Matrix4& m = piece.matrix;
            for (size_t i = before; i < positions.size(); ++i) positions[i] = m.point(positions[i]);
            for (size_t i = before; i < normals.size(); ++i) normals[i] = m.direction(normals[i]).normalized();
            Vector3 x = m.direction({1, 0, 0}), y = m.direction({0, 1, 0}), z = m.direction({0, 0, 1});
            mirrored = dot(cross(x, y), z) < 0;
        }
        if (parts.empty() || !intoOnePart) parts.emplace_back();
        for (int part = 0; part < from.partCount(); ++part) {
            if ((piece.part >= 0 && piece.part != part) || from.isOfLines(part)) continue;
            const std::vector<int>& indices = from.indices(part);
            for (size_t i = 0; i + 2 < indices.size(); i += 3) {
                int a = indices[i] + int(before), b = indices[i + 1] + int(before), c = indices[i + 2] + int(before);
                if (mirrored) std::swap(b, c);
                parts.back().insert(parts.back().end(), {a, b, c});
            }
        }
    }
    clear();
    setPositions(positions);
    setNormals(normals);
    setTangents(tangents);
    setColours(std::span<const Colour>(colours));
    for (int i = 0; i < 4; ++i) setUv(std::span<const Vector4>(uvs[i]), i);
    setPartCount(int(parts.size()));
    for (size_t i = 0; i < parts.size(); ++i) setTriangles(parts[i], int(i), i + 1 == parts.size());
}

void Mesh::upload() const {
    if (!changed_) return;
    auto send = [&](gpu::Channel channel, const auto& values) {
        if (!(changed_ >> channel & 1)) return;
        if (values.size() != positions_.size() || values.empty())
            buffers_.dropChannel(channel);
        else
            buffers_.setChannel(channel, reinterpret_cast<const float*>(values.data()),
                                int(sizeof(values[0]) / sizeof(float)), int(values.size()));
    };
    send(gpu::Position, positions_);
    send(gpu::Normal, normals_);
    send(gpu::Tangent, tangents_);
    send(gpu::Colour, colours_);
    for (int i = 0; i < 4; ++i) send(gpu::Channel(gpu::Uv0 + i), uvs_[i]);
    if (changed_ >> 31) {
        std::vector<uint32_t> all;
        for (Part& part : parts_) {
            part.first = int(all.size());
            part.count = int(part.indices.size());
            all.insert(all.end(), part.indices.begin(), part.indices.end());
        }
        buffers_.setIndices(all.data(), int(all.size()));
    }
    changed_ = 0;
}

void Mesh::draw(int part) const {
    if (part < 0 || part >= partCount() || positions_.empty()) return;
    upload();
    const Part& p = parts_[size_t(part)];
    buffers_.draw(p.lines, p.first, p.count);
}

// --- shapes that code asks for

Mesh* Mesh::named(std::string_view shape) {
    return shape == "cube"     ? cube()
           : shape == "sphere" ? sphere()
           : shape == "quad"   ? quad()
           : shape == "ball"   ? ball()
                               : nullptr;
}

Mesh* Mesh::quad() {
    static auto* mesh = new Ref<Mesh>;
    if (*mesh) return *mesh;
    *mesh = new Mesh("Quad");
    const Vector3 at[] = {{-0.5f, -0.5f}, {0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}};
    const Vector3 normals[] = {{0, 0, -1}, {0, 0, -1}, {0, 0, -1}, {0, 0, -1}};
    const Vector2 uv[] = {{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    (*mesh)->setPositions(at);
    (*mesh)->setNormals(normals);
    (*mesh)->setUv(std::span<const Vector2>(uv));
    (*mesh)->setTriangles(std::vector<int>{0, 2, 1, 2, 3, 1});
    return *mesh;
}

Mesh* Mesh::ball() {
    static auto* mesh = new Ref<Mesh>;
    if (*mesh) return *mesh;
    *mesh = new Mesh(*quad());
    (*mesh)->setName("Ball");
    (*mesh)->setBounds({{}, {0.5f, 0.5f, 0.5f}});
    return *mesh;
}

Mesh* Mesh::cube() {
    static auto* mesh = new Ref<Mesh>;
    if (*mesh) return *mesh;
    std::vector<Piece> sides;
    for (Quaternion turn : {Quaternion::euler(0, 0, 0), Quaternion::euler(0, 90, 0), Quaternion::euler(0, 180, 0),
                            Quaternion::euler(0, 270, 0), Quaternion::euler(90, 0, 0), Quaternion::euler(270, 0, 0)})
        sides.push_back({quad(), 0, Matrix4::placed(turn * Vector3(0, 0, -0.5f), turn, Vector3::one())});
    *mesh = new Mesh("Cube");
    (*mesh)->combine(sides);
    return *mesh;
}

Mesh* Mesh::sphere() {
    static auto* mesh = new Ref<Mesh>;
    if (*mesh) return *mesh;
    constexpr int AROUND = 24, UP = 16;
    std::vector<Vector3> at, normals;
    std::vector<Vector2> uv;
    std::vector<int> indices;
    for (int y = 0; y <= UP; ++y)
        for (int x = 0; x <= AROUND; ++x) {
            float u = float(x) / AROUND, v = float(y) / UP, height = (v - 0.5f) * 3.14159265f, turn = u * 6.2831853f;
            normals.push_back(
                {std::cos(height) * std::sin(turn), std::sin(height), -std::cos(height) * std::cos(turn)});
            at.push_back(normals.back() * 0.5f);
            uv.push_back({u, v});
            if (x == AROUND || y == UP) continue;
            int i = y * (AROUND + 1) + x, above = i + AROUND + 1;
            indices.insert(indices.end(), {i, above, i + 1, above, above + 1, i + 1});
        }
    *mesh = new Mesh("Sphere");
    (*mesh)->setPositions(at);
    (*mesh)->setNormals(normals);
    (*mesh)->setUv(std::span<const Vector2>(uv));
    (*mesh)->setTriangles(indices);
    return *mesh;
}

}
