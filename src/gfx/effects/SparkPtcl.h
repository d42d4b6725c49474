#pragma once
#include "gfx/effects/ParticleMesh.h"

namespace Common::Fx::SparkPtcl {

// Sparks with tails, which fall.
class Root : public ComponentEx {
public:
    int colorTypeCnt = 10; // rows of the gradient

    struct Spark {
        float sparkWidth = 0.1f, tailLenT = 0.2f; // the tail is as long as the way of so many seconds
        int colorType = 0;
        float gravity = -1, lifespan = 1.5f; // more than 0
    };
    void shot(engine::Vector3 pos, engine::Vector3 v, const Spark& spark);
    void setup(); // anew from the fields; all that there is goes

    void created() override { setup(); }
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> shader_;
    engine::Ref<engine::Texture> alphaTex_, gradTex_;
    engine::Ref<engine::Material> mat_;
    ParticleMesh particles_;
};

// Sparks wherever its object goes.
class Debugger : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Root> root_;
    Root::Spark spark_;
    float speed_ = 0.3f, charge_ = 0.2f, minPos_ = 0.2f;
    float tCnt_ = 0;
    engine::Vector3 lastPos_;
};

}
