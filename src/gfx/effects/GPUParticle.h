#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace engine {
class Renderer;
}

// Fields of particles whose motion the shader computes: a field builds one mesh, with every particle at rest somewhere
// in a cube around its object, and then only tells how far all of them have drifted.
namespace Common::GPUP {

class Base : public ComponentEx {
public:
    virtual void setup() { setupCore(); }
    void started() override;
    void fields(engine::Fields& f) override;

protected:
    virtual void setupCore() = 0;
    // `perParticle` vertices at the place of each particle.
    std::vector<engine::Vector3> restPoints(int count, int perParticle, float range) const;
    engine::Ref<engine::Mesh> show(const char* name, const std::vector<engine::Vector3>& vertices,
                                   const std::vector<engine::Vector2>& uvs);

    bool startPlay_ = false;
    engine::Ref<engine::Renderer> renderer_;
    bool isSetup_ = false;
};

// Squares that drift.
class DanceBase : public Base {
public:
    static constexpr int COUNT_MIN = 1, COUNT_MAX = 16000;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void setupCore() override;

private:
    int count_ = 1600;
    float size_ = 0.1f, range_ = 4;
    engine::Vector3 flutter_, direction_;
    engine::Vector3 move_;
};

class Dance : public DanceBase {
public:
    void fields(engine::Fields& f) override;

protected:
    void setupCore() override;

private:
    engine::Ref<engine::Texture> overrideTexture_;
    engine::Colour overrideColor_ = engine::Colour::white();
    float overrideAlphaNear_ = 0.2f, overrideAlphaFar_ = 0.2f;
};

// Its look comes from its material alone.
class DanceGradation : public DanceBase {};

// Streaks.
class Debris : public Base {
public:
    static constexpr int COUNT_MIN = 1, COUNT_MAX = 21000;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void setupCore() override;

private:
    int count_ = 1600;
    float range_ = 4, speed_ = -10;
    engine::Colour overrideColor_ = engine::Colour::white();
    float move_ = 0;
};

// Fields that belong together.
class GPUParticle : public ComponentEx {
public:
    void setup(bool activate);
    void activate(int bit); // field i shows when bit i is set
    void activate(bool active);
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<Base>> gpup_;
};

}
