#pragma once
#include "base/Bytes.h"
#include "engine/drawing/Mesh.h"

namespace engine {

// A mesh as bundles hold it: the packer writes it from a model, and the asset kind "mesh" reads it.
struct MeshData {
    std::vector<Vector3> positions, normals;
    std::vector<Vector2> uv;
    std::vector<std::vector<int>> parts;
    std::vector<BoneWeight> boneWeights;
    std::vector<Matrix4> bindPoses;
    std::vector<BlendShape> blendShapes;

    // Nothing when it can be drawn, else what is wrong with it.
    std::string problem() const;
};

base::Bytes write(const MeshData& mesh);
MeshData readMesh(base::ByteView bytes); // throws std::runtime_error

}
