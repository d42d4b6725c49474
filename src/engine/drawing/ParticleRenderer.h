#pragma once
#include "engine/drawing/Renderer.h"

namespace engine {

class ParticleSystem;

// Draws the particles of the system beside it, each as a square that faces the camera.
class ParticleRenderer : public Renderer {
public:
    ParticleRenderer();
    Bounds localBounds() const override;
    bool isShown() const override;
    void draw(int part, const Material::Space& space, Material& material) override;
};

}
