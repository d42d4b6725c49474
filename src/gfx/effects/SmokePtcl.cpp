/*
 * Emits puffs of smoke through a ParticleMesh: shot adds one, and eachLateUpdate passes the
 * elapsed time on. Debugger calls shot on a Root while its object moves or time goes by, and gives
 * the puff a share of the object's velocity.
 */
#include "gfx/effects/SmokePtcl.h"
#include "core/time/TimerStatics.h"
#include "engine/Transform.h"

COMPONENT(Common::Fx::SmokePtcl::Root)
COMPONENT(Common::Fx::SmokePtcl::Debugger)

namespace Common::Fx::SmokePtcl {

void Root::fields(engine::Fields& f) {
    f("shader_", shader_);
    f("smokeTex_", smokeTex_);
    f("gradTex_", gradTex_);
    f("colorTypeCnt", colorTypeCnt);
}

void Root::setup() {
    mat_ = new engine::Material(shader_);
    mat_->setTexture("_SmokeTex", smokeTex_);
    mat_->setTexture("_GradTex", gradTex_);
    particles_.setup(transform(), mat_, {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}}, [](int slot) { return float(slot); });
}

void Root::shot(engine::Vector3 pos, engine::Vector3 v, float scale, int colorType, float lifespan) {
    // The half aims at the middle of a gradient row, away from its neighbours: type 3 of 10 gives
    // 0.35.
    particles_.shot({pos, v, (float(colorType) + 0.5f) / float(colorTypeCnt), lifespan},
                    [&](float) { return engine::Vector4{lifespan, scale, 0, 0}; });
}

void Root::eachLateUpdate() { particles_.update(Timer::Statics::fixedDeltaT(2, false)); }

void Debugger::fields(engine::Fields& f) {
    f("root_", root_);
    f("size_", size_);
    f("lifespan_", lifespan_);
    f("colorType_", colorType_);
    f("speed_", speed_);
    f("charge_", charge_);
    f("minPos_", minPos_);
}

void Debugger::started() { lastPos_ = transform()->position(); }

void Debugger::eachUpdate() {
    tCnt_ += Timer::Statics::fixedDeltaT(2, false);
    const engine::Vector3 here = transform()->position(), way = here - lastPos_;
    // Either limit is enough, so an object at rest still smokes once charge_ seconds are over.
    if (tCnt_ <= charge_ && way.length() <= minPos_) return;
    // A way of 0.5 in 0.1 s is a velocity of 5, of which a speed_ of 0.3 leaves 1.5.
    root_->shot(here, way / tCnt_ * speed_, size_, colorType_, lifespan_);
    tCnt_ = 0;
    lastPos_ = here;
}

}
