#pragma once
#include "engine/Ref.h"
#include <string>
#include <unordered_map>
#include <vector>

namespace Core::Mesh {
class RelocatedSkinMeshTemplate;
}
namespace engine {
class Material;
class Object;
class Renderer;
}

namespace Common::Avatar {

// What a character's parts need beyond their meshes: the shaders of where she is shown, and all materials at once.
class RelocatedSkinMeshTemplateExtension {
public:
    using Template = Core::Mesh::RelocatedSkinMeshTemplate;

    static std::vector<engine::Ref<engine::Material>> getMaterialList(const Template& m);
    static std::vector<engine::Ref<engine::Renderer>> getRendererList(const Template& m);
    static std::unordered_map<int, std::string> getMaterialShaderInfo(const Template& m);
    static void setShader(const Template& m, const std::string& mode, bool overrideShaderFlag);
    static void setShader(const std::string& mode, engine::Material& material, bool overrideShaderFlag);
    static void setRootBone(const Template& m, engine::Object* parentBone);
};

}
