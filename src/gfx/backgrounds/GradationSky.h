#pragma once
#include "gfx/backgrounds/SphereSection.h"

namespace Common::Fx::GradationSky {

class MeshBuilderBG : public SphereSection {
public:
    void rebuild(int divThetaCnt, int divPhiCnt, engine::Material* mat);
};

// Lays one strip of its texture over the whole sky, from below (0) to above (1).
class Root : public BuiltBackground {
public:
    void rebuild() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> mat_;
    int divThetaCnt_ = 12, divPhiCnt_ = 4;
    MeshBuilderBG meshBldrBG_;
    SpaceBox::MeshBuilderExBounds meshBldrExBounds_;
};

}
