#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Camera;
class ParticleSystem;
class TrailRenderer;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// Balls of light that burst out of a place on the map and fly, one after the other, to one on the screen. A camera of
// its own draws them before the page.
class BallFx : public ComponentEx {
public:
    using Vector2 = engine::Vector2;
    using Vector3 = engine::Vector3;
    // `eye` sees the map, and `to` is asked in each frame.
    void show(int count, const engine::Camera& eye, Vector3 from, std::function<Vector2()> to);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Ball {
        engine::Ref<engine::TrailRenderer> body;
        Vector3 spread; // where the burst takes it
    };
    void end();

    engine::Ref<engine::Camera> cam_;
    engine::Ref<engine::TrailRenderer> ballTemplate_;
    engine::Ref<engine::ParticleSystem> captureFx_;     // where they arrive
    float openTLen_ = 0.3f;                             // of the burst
    float gravTLenMin_ = 0.8f, gravTLenMax_ = 1.1f;     // of the way, for the first and for the last one
    Vector2 openRMin_{0.8f, -0.5f}, openRMax_{1, 0.5f}; // how far the burst goes: aside, and up
    float dstSPosZ_ = 10;                               // how far before the camera they arrive
    std::vector<Ball> balls_;                           // kept for the next time
    size_t count_ = 0;                                  // that fly
    float animTCnt_ = 0;
    engine::Ref<const engine::Camera> eye_;
    Vector3 from_;
    std::function<Vector2()> to_;
};

}
