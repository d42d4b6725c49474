#pragma once
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include <unordered_map>

namespace Core::Mesh {

// The nodes that all parts of a character follow.
struct SharedSkeleton {
    using Weights = std::vector<engine::BoneWeight>;

    std::vector<engine::Ref<engine::Transform>> nodes; // parents before their children
    std::unordered_map<std::string, int> places;
    std::vector<engine::Matrix4> bindPoses;

    explicit SharedSkeleton(const engine::Object& root);
    void take(const RelocatedSkinMeshObj& part); // its bind poses; the last part's count

    // The weights that the part began with, with the skeleton's numbers.
    Weights renumbered(const RelocatedSkinMeshObj& part) const {
        return renumbered(part.OriginalBoneWight(), placesOf(part));
    }
    // The same in two steps, of which the second one may run on any thread.
    std::vector<int> placesOf(const RelocatedSkinMeshObj& part) const;
    static Weights renumbered(Weights weights, const std::vector<int>& places);
};

}
