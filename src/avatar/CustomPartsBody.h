#pragma once
#include "engine/Component.h"

namespace engine {
class SkinnedMeshRenderer;
}

// On a custom part: its meshes that move with the body's bones.
class CustomPartsBody : public engine::Component {
public:
    std::vector<engine::Ref<engine::SkinnedMeshRenderer>> skinMeshes_;

    void fields(engine::Fields& f) override;
};
