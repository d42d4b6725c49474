#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"

namespace engine {
class Material;
class Renderer;
class Texture2D;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Ground {

// Lets the ground appear, material after material. While one fades, its renderer shows a copy with another shader.
class MatFaderCtrl : public ComponentEx {
public:
    float animT = 999; // seconds since it began
    void rebuild(engine::Renderer* base, engine::Renderer* upper, engine::Renderer* labels, engine::Renderer* net);
    void update();
    void fields(engine::Fields& f) override;

private:
    struct ShaderPair {
        std::string main, inFade; // names
        void fields(engine::Fields& f);
    };
    struct AnimPrmCell {
        engine::Ref<engine::Texture2D> glitchTex;
        engine::Vector4 glitchTexST{1, 1, 0, 0};
        engine::Curve gPowAC, nPowAC, alphaAC; // over a fade, 0 to 1
        void fields(engine::Fields& f);
    };
    struct AnimPrm {
        engine::Curve posAC, alphaAC;
        void fields(engine::Fields& f);
    };
    struct Fading {
        engine::Ref<engine::Renderer> renderer;
        const AnimPrm* flat; // null: cells
        float delay, stagger, length;
        std::vector<engine::Ref<engine::Material>> main, copies, shown;
    };
    engine::Material* copyOf(Fading& set, size_t index);
    void update(Fading& set);

    std::vector<ShaderPair> shaderPairs_;
    AnimPrmCell animPrmCell_;
    AnimPrm animPrmLabel_, animPrmNet_;
    float delayTBaseCell_ = 0, delayTUpperCell_ = 0, delayTLabel_ = 0, delayTNet_ = 0;
    std::vector<Fading> sets_;
};

}
