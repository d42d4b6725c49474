#pragma once
#include "engine/Asset.h"
#include "engine/Bounds.h"
#include "engine/Math.h"
#include "engine/drawing/Gpu.h"
#include <span>

namespace engine {

struct BoneWeight {
    int bones[4] = {0, 0, 0, 0};
    float weights[4] = {0, 0, 0, 0};
    bool operator==(const BoneWeight&) const = default;
};

struct BlendShape {
    std::string name;
    std::vector<Vector3> positions, normals; // what is added at 100; normals may be missing
};

// Vertices and triangles. Each part is drawn with the material of its index. Front faces run clockwise on the screen.
// Any channel can be set alone, every frame, without allocation.
class Mesh final : public Asset {
public:
    Mesh() = default;
    explicit Mesh(std::string name) : Asset(std::move(name)) {}
    explicit Mesh(const Mesh& original);

    int vertexCount() const { return int(positions_.size()); }
    const std::vector<Vector3>& positions() const { return positions_; }
    const std::vector<Vector3>& normals() const { return normals_; }
    const std::vector<Vector4>& tangents() const { return tangents_; }
    const std::vector<Colour>& colours() const { return colours_; }
    const std::vector<Vector4>& uv(int set = 0) const { return uvs_[set]; }
    void setPositions(std::span<const Vector3> values);
    void setNormals(std::span<const Vector3> values);
    void setTangents(std::span<const Vector4> values);
    void setColours(std::span<const Colour> values);
    void setUv(std::span<const Vector2> values, int set = 0);
    void setUv(std::span<const Vector3> values, int set = 0);
    void setUv(std::span<const Vector4> values, int set = 0);

    int partCount() const { return int(parts_.size()); }
    void setPartCount(int count);
    const std::vector<int>& indices(int part = 0) const { return parts_.at(size_t(part)).indices; }
    std::vector<int> allTriangles() const;
    bool isOfLines(int part = 0) const { return parts_.at(size_t(part)).lines; }
    void setTriangles(std::span<const int> indices, int part = 0, bool updateBounds = true);
    void setLines(std::span<const int> indices);

    const Bounds& bounds() const { return bounds_; }
    void setBounds(const Bounds& bounds) { bounds_ = bounds; }
    void updateBounds();
    void updateNormals();
    void clear();
    void copyFrom(const Mesh& other);
    void dropReadable(); // the device's copy stays

    std::vector<BoneWeight> boneWeights;
    std::vector<Matrix4> bindPoses;
    std::vector<BlendShape> blendShapes;
    int blendShape(std::string_view name) const; // -1: none

    struct Piece {
        const Mesh* mesh;
        int part = 0; // -1: all
        Matrix4 matrix;
    };
    void combine(std::span<const Piece> pieces, bool intoOnePart = true, bool useMatrices = true);

    static Mesh* cube();
    static Mesh* sphere();
    static Mesh* quad();
    static Mesh* ball(); // a quad with a sphere's bounds, for shaders that turn it to the camera and draw one
    static Mesh* named(std::string_view shape); // one of these, as templates call them; else null

    void draw(int part) const; // with the present program
    // Another number after each change of what is drawn or of its shape.
    uint32_t version() const { return version_; }

private:
    struct Part {
        std::vector<int> indices;
        bool lines = false;
        int first = 0, count = 0; // on the device
    };
    void touch(gpu::Channel channel);
    void upload() const;

    std::vector<Vector3> positions_, normals_;
    std::vector<Vector4> tangents_;
    std::vector<Colour> colours_;
    std::vector<Vector4> uvs_[4];
    mutable std::vector<Part> parts_{1};
    Bounds bounds_;
    bool readable_ = true;
    uint32_t version_ = 1;
    mutable gpu::Buffers buffers_;
    mutable uint32_t changed_ = 0; // channels; the highest bit: indices
};

}
