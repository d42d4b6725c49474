#include "engine/TrailRenderer.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"

namespace engine {

COMPONENT(TrailRenderer)
COMPONENT(RibbonTrail)

static World::System trails{Phase::Layout, [] { TrailRenderer::stepAll(Time::delta()); }};

static std::vector<TrailRenderer*> running;

void TrailRenderer::fields(Fields& f) {
    f("lifetime", lifetime);
    f("minDistance", minDistance);
    f("width", width);
    f("widthCurve", widthCurve);
    f("colours", colours);
    f("facing", facing);
    f("emitting", emitting);
    f("autodestruct", autodestruct);
}

void TrailRenderer::clear() {
    trail.clear();
    moved_ = false;
}

void TrailRenderer::enabled() {
    running.push_back(this);
    clear();
}

void TrailRenderer::disabled() {
    std::erase(running, this);
    clear();
}

void TrailRenderer::stepAll(float delta) {
    for (TrailRenderer* each : running) {
        each->trail.step(delta, each->lifetime, each->transform()->position(), each->minDistance, each->emitting);
        each->moved_ |= each->trail.points().size() > 2;
        // Once it has left a streak and that is gone.
        if (each->autodestruct && each->moved_ && each->trail.points().size() <= 2) destroy(each->object());
    }
}

}
