#pragma once
#include "engine/Particles.h"
#include "engine/Renderer.h"

namespace engine {

// A streak behind a moving object. While its lifetime is the largest float it keeps its length.
class TrailRenderer : public Renderer {
public:
    TrailRenderer();
    enum class Facing { Camera = 0, Object = 1 };

    float lifetime = 5; // seconds
    float minDistance = 0.1f;
    float width = 1; // a factor of the curve
    Curve widthCurve = Curve::constant(1);
    Gradient colours;
    Facing facing = Facing::Camera;
    bool emitting = true;
    bool autodestruct = false; // with the last point, its object goes

    void clear(); // goes on from the present position
    int pointCount() const { return int(trail.points().size()); }
    TrailPoints trail;

    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;
    Bounds localBounds() const override;
    bool isShown() const override { return pointCount() > 1; }
    void draw(int part, const Material::Space& space, Material& material) override;

    static void stepAll(float delta); // once a frame, by the frame loop

private:
    bool moved_ = false;
};
ENUM_NAMES(TrailRenderer::Facing, {"Camera", 0}, {"Object", 1})

// The second kind of trail, which no template brings. It answers, but draws nothing.
class RibbonTrail : public Component {
public:
    static constexpr bool Scripted = false;
    void restart() {}
    float fadeTime() const { return 0; }
};

}
