#pragma once
#include "gfx/backgrounds/SphereSection.h"

namespace Common::Fx::CloudSky {

// Squares strewn over a box, the same ones for the same seed. Their second coordinates hold a number from 0 to 1 for
// each.
class MeshBuilderColony : public SpaceBox::MeshBuilderBase {
public:
    explicit MeshBuilderColony(uint32_t rndSeed) : rndSeed_(rndSeed) {}
    struct Form {
        int particleCnt = 30, uvDivX = 1, uvDivY = 2;
        engine::Vector2 size{1, 1};       // half of a square's edges
        engine::Vector3 range{10, 10, 1}; // half of the box that holds their centres
        engine::Colour color = engine::Colour::white();
    };
    void rebuild(const Form& form, engine::Material* mat);

private:
    uint32_t rndSeed_;
};

class Colony : public BuiltBackground {
public:
    void rebuild() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> srcMat_, mat_;
    MeshBuilderColony::Form form_;
    int renderQueue_ = 1500;
    std::optional<MeshBuilderColony> meshBldrColony_;
    SpaceBox::MeshBuilderExBounds meshBldrExBounds_;
};

class MeshBuilderSphericalBG : public SphereSection {
public:
    enum class UVType { ProjectY = 0, PolarCoord = 1 }; // from above, or around and up
    struct Form {
        int divThetaCnt = 12, divPhiCnt = 4;
        float minPhi = -1.5708f, maxPhi = 0;
        UVType uvType = UVType::ProjectY;
        float uvSwing = 0; // ProjectY: 0 straight from above, 1 rings equally far from each other
    };
    void rebuild(const Form& form, engine::Material* mat);
};
ENUM_NAMES(MeshBuilderSphericalBG::UVType, {"ProjectY", 0}, {"PolarCoord", 1})

class SphericalBG : public BuiltBackground {
public:
    void rebuild() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> mat_;
    MeshBuilderSphericalBG::Form form_;
    MeshBuilderSphericalBG meshBldrBG_;
    SpaceBox::MeshBuilderExBounds meshBldrExBounds_;
};

}
