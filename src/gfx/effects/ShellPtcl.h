#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Material;
class Mesh;
class Texture2D;
}

namespace Common::Fx::ShellPtcl {

// The cartridges that weapons throw out: one mesh with a square for each of the last ones. A square only gets where and
// when its cartridge began; the shader makes the whole flight of it, so nothing runs from frame to frame.
class Root : public ComponentEx {
public:
    static constexpr int PARTICLE_CNT = 32;

    void shot(int kindID, engine::Vector3 pos, engine::Vector3 v, float omega);
    void setup(); // anew from the fields; all that fly are gone

    void created() override { setup(); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Texture2D> mainTex_;
    int uvDivX_ = 1, uvDivY_ = 3; // kinds in the texture, from its lower left on
    engine::Vector2 size_{3, 1};
    float sizeRate_ = 0.1f, g_ = -1;

    engine::Ref<engine::Mesh> mesh_;
    engine::Ref<engine::Material> mat_;
    std::vector<engine::Vector4> uvs_[3]; // cell and begin, place and angle, velocity and spin
    int curUseIdx_ = 0;
};

}
