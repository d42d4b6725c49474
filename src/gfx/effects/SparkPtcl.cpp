/*
 * Emits falling sparks with tails through a ParticleMesh. shot hands over place, velocity,
 * gradient row and lifespan, along with a function that derives four more numbers from a rate, and
 * eachLateUpdate passes the elapsed time on. Debugger sprays sparks upwards from its moving
 * object, several at once if much time has gathered.
 */
#include "gfx/effects/SparkPtcl.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/Transform.h"

COMPONENT(Common::Fx::SparkPtcl::Root)
COMPONENT(Common::Fx::SparkPtcl::Debugger)

namespace Common::Fx::SparkPtcl {

using engine::Vector3;

void Root::fields(engine::Fields& f) {
    f("shader_", shader_);
    f("alphaTex_", alphaTex_);
    f("gradTex_", gradTex_);
    f("colorTypeCnt", colorTypeCnt);
}

void Root::setup() {
    mat_ = new engine::Material(shader_);
    mat_->setTexture("_AlphaTex", alphaTex_);
    mat_->setTexture("_GradTex", gradTex_);
    particles_.setup(transform(), mat_, {{{-0.5f, -0.5f}, {0.5f, -0.5f}, {0.5f, 0.5f}, {-0.5f, 0.5f}}},
                     [](int) { return engine::Random::range(0.5f, 1.f); });
}

void Root::shot(Vector3 pos, Vector3 v, const Spark& s) {
    particles_.shot({pos, v, (float(s.colorType) + 0.5f) / float(colorTypeCnt), s.lifespan}, [&](float rate) {
        // The lifespan goes in as its inverse, so it must not be 0: a rate of 0.5 and 1.5 seconds
        // give 1 / 0.75, about 1.33. The same rate shortens the tail, here from 0.2 to 0.1.
        return engine::Vector4{1 / (rate * s.lifespan), s.sparkWidth, rate * s.tailLenT, s.gravity * 0.5f};
    });
}

void Root::eachLateUpdate() { particles_.update(Timer::Statics::fixedDeltaT(2, false)); }

void Debugger::fields(engine::Fields& f) {
    f("root_", root_);
    f("sparkWidth_", spark_.sparkWidth);
    f("tailLenT_", spark_.tailLenT);
    f("g_", spark_.gravity);
    f("lifespan_", spark_.lifespan);
    f("colorType_", spark_.colorType);
    f("speed_", speed_);
    f("charge_", charge_);
    f("minPos_", minPos_);
}

void Debugger::started() { lastPos_ = transform()->position(); }

void Debugger::eachUpdate() {
    tCnt_ += Timer::Statics::fixedDeltaT(2, false);
    const Vector3 here = transform()->position(), way = here - lastPos_;
    if (tCnt_ <= charge_ && way.length() <= minPos_) return;
    // Worked out before the loop, which uses up tCnt_.
    const Vector3 own = way / tCnt_ * speed_;
    // About one spark for each charge_ seconds, and at least one: 0.5 s at a charge_ of 0.2 gives
    // two. The limit of 30 ends the loop even if charge_ is 0.
    for (int i = 0; i < 30; i++) {
        const float x = engine::Random::range(-0.5f, 0.5f);
        const float z = engine::Random::range(-0.5f, 0.5f);
        root_->shot(here, Vector3{x, 1, z} * 10 + own, spark_);
        tCnt_ -= charge_;
        if (tCnt_ < charge_) break;
    }
    tCnt_ = 0;
    lastPos_ = here;
}

}
