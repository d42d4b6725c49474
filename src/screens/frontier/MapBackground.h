#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Animator;
class Camera;
}

// What lies far below a map.
namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Background {

// The root of a background. It goes with the camera, and its layers stay behind as if they were farther or nearer.
class Body : public ComponentEx {
public:
    void update(engine::Vector3 camPos);
    void showOpening(std::function<void()> onEndOpening); // without an animator it is over at once
    void fields(engine::Fields& f) override;

private:
    struct Layer {
        engine::Ref<engine::Transform> transform;
        float trackRate = 0.5f; // 1: goes with the camera, 0: lies on the ground
        void fields(engine::Fields& f);
    };
    void _AnimEv_EndOpening();

    std::vector<Layer> layers_;
    engine::Ref<engine::Animator> anim_;
    std::function<void()> onEndOpening_;
};

class Handler : public ComponentEx {
public:
    engine::Stream<engine::Unit> build(base::Hash fmId); // of a map. One that doesn't arrive is reported
    void update(const engine::Transform& eye);
    engine::Stream<engine::Unit> showOpening(engine::Camera& camera); // in whose place the background's own one sees

private:
    engine::Ref<Body> body_;
};

}
