#pragma once
#include "core/ComponentEx.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace Core::Mesh {

// On a skinned renderer that can be moved to another skeleton. Stand-in: it only knows its renderer.
class RelocatedSkinMeshObj : public ComponentEx {
public:
    engine::SkinnedMeshRenderer* Skin() const;
};

}
