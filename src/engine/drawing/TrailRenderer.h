#pragma once
#include "engine/drawing/Particles.h"
#include "engine/drawing/Renderer.h"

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
    float nearest = 0; // m from the camera: what is so close doesn't show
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

// What trails are drawn with: a band along two or more points, whose looks count from the last one.
struct Band {
    const std::vector<Vector3>& points;
    float width;
    const Curve& widthCurve;
    const Gradient& colours;
    const Vector3* towards = nullptr; // where it faces; else it faces the camera
    float alpha = 1;
    float nearest = 0; // m from the camera: there it begins to show, and does wholly from twice as far
};
void drawBand(const Band& band, const Material::Space& space, Material& material);

}
