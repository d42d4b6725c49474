#pragma once
#include "engine/Math.h"
#include "engine/files/DataAsset.h"
#include <optional>
#include <vector>

namespace engine {
class Material;
class RenderTexture;
class Shader;
class Texture;
}

// What a photo's picture goes through. The pages of the editor write the parameters; they stay from one opening of the
// photo mode to the next.
namespace BattleSnapMode::PostFx {

class Base : public engine::DataAsset {
public:
    virtual bool Available() const = 0; // whether it takes part this time
    virtual void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) = 0;
    virtual void release() = 0; // frees its materials; the parameters are as at first

protected:
    // The material of a shader, made when it is first needed; null where the device can't draw it.
    engine::Material* createMat(const engine::Ref<engine::Shader>& shader,
                                engine::Ref<engine::Material>& material) const;
    // The whole picture through the material, or as it is without one.
    static void draw(engine::RenderTexture& src, engine::RenderTexture& dst, engine::Material* material, int pass = -1);
};

// With one shader.
class SingleBase : public Base {
public:
    void release() override;
    void fields(engine::Fields& f) override;

protected:
    engine::Material* material() { return createMat(shader_, mat_); }

    engine::Ref<engine::Shader> shader_;
    engine::Ref<engine::Material> mat_;
};

class AntiAliasing : public SingleBase {
public:
    bool Available() const override { return true; }
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
};

class Brightness : public SingleBase {
public:
    float addBright = 0, contrast = 1, gamma = 1;
    bool Available() const override;
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void release() override;
};

class HighPassFilter : public SingleBase {
public:
    float intensity = 0, threshold = 0.15f;
    bool Available() const override { return intensity > 0.001f; }
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void release() override;
};

class Bloom : public SingleBase {
public:
    float threshold = 0.5f, intensity = 0, blurSize = 2;
    int blurIterations = 5;
    bool Available() const override { return intensity > 0.001f; }
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void release() override;
};

class Vignette : public Base {
public:
    float intensity = 0, chromaticAberration = 0, blur = 0, blurSpread = 0.75f;
    engine::Colour maskColor{0, 0, 0, 1};
    bool Available() const override;
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void release() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RenderTexture> blurred(engine::RenderTexture& src, engine::Material* colours);
    engine::Ref<engine::Shader> vignetteShader_, separableBlurShader_, chromAberrationShader_;
    engine::Ref<engine::Material> vignetteMat_, separableBlurMat_, chromAberrationMat_;
};

class MinMaxCol : public SingleBase {
public:
    engine::Colour minCol = engine::Colour::black(), maxCol = engine::Colour::white();
    bool Available() const override;
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void release() override;
};

class FilmGrain : public SingleBase {
public:
    float intensity = 0;
    bool Available() const override { return intensity > 0.001f; }
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void release() override;
    void fields(engine::Fields& f) override;

private:
    float scale_ = 10;
    engine::Ref<engine::Texture> noiseTex_;
};

// Covers what a picture must not show with blocks of one colour.
class HipGlitch : public SingleBase {
public:
    struct Position { // pixels of the screen
        engine::Vector2 top, btm;
    };
    int blockSize = 8;
    float minSizeRate = 0.01f; // of the screen's height
    std::optional<Position> pos0, pos1, pos2, pos3;

    bool Available() const override { return pos0.has_value(); }
    void proc(engine::RenderTexture& src, engine::RenderTexture& dst, float scale) override;
    void fields(engine::Fields& f) override;

    struct Blocks {
        engine::Vector2 scale;
        float countWidth = 0;
        engine::Vector4 inOut;
    };
    Blocks blocksOf(const Position& position, engine::Vector2 screen) const;

private:
    void cover(const Position& position, engine::RenderTexture& src, engine::RenderTexture& dst);
    engine::Ref<engine::Texture> glitchTex_;
};

}
