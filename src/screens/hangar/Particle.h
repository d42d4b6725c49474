#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/drawing/Texture.h"

namespace engine {
class Material;
class Mesh;
}

namespace Pages::Frame::Hanger {

// Dust in the air. Each grain has its seeds in the mesh, and the shader moves it.
class Particle : public ComponentEx {
public:
    enum class Mode { Sphere, Rain };

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void build();
    void setParameters();

    std::string shader_;
    Mode mode_ = Mode::Sphere;
    engine::Ref<engine::Texture> tex_;
    int amountMin_ = 100, amountMax_ = 1000; // as the graphics setting fills the screen
    float r_ = 0.1f, spd_ = 1;
    engine::Vector4 range_{1, 1, 1, 0.5f};
    engine::Colour col_ = engine::Colour::white();
    engine::Ref<engine::Mesh> mesh_;
    engine::Ref<engine::Material> mat_;
};
ENUM_NAMES(Particle::Mode, {"Sphere", 0}, {"Rain", 1})

}
