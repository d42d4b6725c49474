#pragma once
#include "engine/Ref.h"
#include <map>
#include <string>
#include <vector>

namespace engine {
class Material;
class Mesh;
class Object;
class Renderer;
class Skeleton;
class SkinnedMeshRenderer;
class Transform;
template <class T>
class Stream;
}

namespace Core::Mesh {

class RelocatedSkinMeshObj;

// Puts the parts of a character onto one skeleton. Nodes are found by their names, so each name may stand there once:
// two of one name are an error, and so is a bone that the skeleton lacks.
class SkinMeshUtility {
public:
    using Skins = std::vector<engine::Ref<RelocatedSkinMeshObj>>;
    using Grafted = std::vector<std::pair<engine::Ref<engine::Transform>, engine::Ref<engine::Transform>>>;
    using BoneNames = std::map<std::string, std::string>;

    // From then on the renderers follow the skeleton, each with a mesh of its own. Gives the same list.
    static const Skins& mergeSkinnedMeshes(const Skins& meshes, engine::Object* skeleton);
    // The same over several frames. Ends without a value when the skeleton has gone.
    static engine::Stream<Skins> mergeSkinnedMeshesAsync(Skins meshes, engine::Ref<engine::Object> skeleton);
    // All of them as one renderer of its own, which draws once for each shader, with their textures in one atlas. Their
    // other values are lost. Every material needs a texture; those of one name count as one.
    static engine::Ref<engine::SkinnedMeshRenderer>
    mergeSkinnedMeshesCombine(const Skins& meshes, engine::Object* skeleton, int maxTextureSize);
    static void removeCombineSkinnedMesh(engine::SkinnedMeshRenderer* skin); // with all that it owns
    // Whether a renderer still has the weights that it began with.
    static bool validateSkinnedMeshe(const RelocatedSkinMeshObj* mesh);

    // Hangs nodes of a part that the skeleton lacks below the node that has their parent's name. Gives each with the
    // parent that it had.
    static Grafted mergeSkeleton(engine::Object* skeleton, engine::Object* part);

    // What these renderers show at this moment, as one mesh in the world, with all their materials. The caller's.
    static std::pair<engine::Ref<engine::Mesh>, std::vector<engine::Ref<engine::Material>>>
    createCombineBakeMesh(const std::vector<engine::Ref<engine::Renderer>>& renderers, bool isMergeSubMeshes);

    // What an animator needs to know of the nodes below an object, wherever that stands.
    static engine::Ref<engine::Skeleton> createAvatar(engine::Object* root, bool isHumanoid, const BoneNames& names);
    static engine::Ref<engine::Skeleton> createGenericAvatar(engine::Object* root);
    static engine::Ref<engine::Skeleton> createHumanoidAvatar(engine::Object* root, const BoneNames& names);
};

}
