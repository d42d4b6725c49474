#pragma once
#include "engine/Curve.h"
#include "engine/Gradient.h"
#include "engine/drawing/Renderer.h"

namespace engine {

// A trail that is so many metres long, however fast its object flies. Where that stops it stays, until it is let go.
class RibbonTrail : public Renderer {
public:
    RibbonTrail();

    float length = 4; // metres
    int segments = 16;
    float width = 0.2f; // a factor of the curve
    Curve widthCurve = Curve::constant(1);
    Gradient colours;
    float nearest = 0; // m from the camera: what is so close doesn't show

    void restart(); // from where it is now
    void fade();    // as a whole, in this time
    float fadeTime() const { return fadeTime_; }
    int segmentCount() const { return std::max(0, int(points_.size()) - 1); }

    void enabled() override;
    void disabled() override;
    void fields(Fields& f) override;
    Bounds localBounds() const override;
    bool isShown() const override { return segmentCount() > 0 && alpha_ > 0; }
    void draw(int part, const Material::Space& space, Material& material) override;

    static void stepAll(float delta); // once a frame, by the frame loop

private:
    void step(float delta);

    std::vector<Vector3> points_; // the oldest first, the present one last
    float fadeTime_ = 0.3f, alpha_ = 1;
    bool fades_ = false;
};

}
