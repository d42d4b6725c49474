/*
 * Looks up the skinned renderer on its own object at each call.
 */
#include "gfx/RelocatedSkinMeshObj.h"
#include "engine/Renderer.h"

namespace Core::Mesh {
COMPONENT(RelocatedSkinMeshObj)
engine::SkinnedMeshRenderer* RelocatedSkinMeshObj::Skin() const { return get<engine::SkinnedMeshRenderer>(); }
}
