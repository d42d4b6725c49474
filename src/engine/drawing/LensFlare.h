#pragma once
#include "engine/drawing/Renderer.h"
#include <optional>

namespace engine {

// On a camera: stars dazzle it. While it is switched off they cost nothing.
class FlareLayer : public Component {
public:
    static constexpr bool Scripted = false;
};

// A star in the sky that dazzles: its glow, and the rings that it throws through the lens. What covers it puts it out.
class LensFlare : public Renderer {
public:
    LensFlare();

    Vector3 direction{0, 0.2f, 1}; // it is endlessly far away
    Colour colour = Colour::white();
    float strength = 1;

    void fields(Fields& f) override;
    Bounds localBounds() const override;
    bool isShown() const override; // to the camera that draws now
    void draw(int part, const Material::Space& space, Material& material) override;

private:
    std::optional<gpu::Sight> sight_; // since it was last out of the picture
    float seen_ = 0;
    int64_t lastFrame_ = -2;
};

}
