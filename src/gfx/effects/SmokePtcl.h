#pragma once
#include "gfx/effects/ParticleMesh.h"

namespace Common::Fx::SmokePtcl {

// Puffs of smoke, each in the colours of one row of a gradient.
class Root : public ComponentEx {
public:
    int colorTypeCnt = 10; // rows

    void shot(engine::Vector3 pos, engine::Vector3 v, float scale, int colorType, float lifespan);
    void setup(); // anew from the fields; all that there is goes

    void created() override { setup(); }
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> shader_;
    engine::Ref<engine::Texture> smokeTex_, gradTex_;
    engine::Ref<engine::Material> mat_;
    ParticleMesh particles_;
};

// Smokes wherever its object goes.
class Debugger : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Root> root_;
    float size_ = 0.4f, lifespan_ = 1.5f;
    int colorType_ = 0;
    float speed_ = 0.3f, charge_ = 0.2f, minPos_ = 0.2f;
    float tCnt_ = 0;
    engine::Vector3 lastPos_;
};

}
