#pragma once
#include "gfx/backgrounds/MeshBuilderBase.h"

namespace Common::Fx::SpaceBox {

// A sphere of the six sides of a cube, seen from inside. Its second coordinates run around a tilted axis, without a
// seam inside of a side.
class MeshBuilderBG : public MeshBuilderBase {
public:
    void rebuild(int div, int faceNum, engine::Material* mat);
};

// Stars: each a square whose corners all lie in its direction. The normals hold its size and two speeds; the shader
// makes the rest.
class MeshBuilderPtcl : public MeshBuilderBase {
public:
    void rebuild(int amount, float r, float spd, engine::Material* mat);
};

// A starry sky around its object.
class Root : public BuiltBackground {
public:
    void rebuild() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> matBack_, matStars_;
    int bgDiv_ = 6, bgFaceNum_ = 6, amount_ = 100;
    float r_ = 0.1f, spd_ = 1;

    MeshBuilderBG meshBldrBG_;
    MeshBuilderPtcl meshBldrPtcl_;
    MeshBuilderExBounds meshBldrExBounds_;
};

}
