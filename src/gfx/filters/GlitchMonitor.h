#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/ImageFilter.h"

namespace engine {
class Animator;
}

// The screen as a disturbed monitor. Handlers live in the interface and bring the camera that draws it.
namespace Common::Fx::GlitchMonitor {

class PostFxCntrl : public engine::ImageFilter {
public:
    enum class Mode { Glitch = 0, CRT = 1 }; // displaced blocks; lines that jitter

    Mode mode = Mode::Glitch;
    float glitchPow = 0.1f;
    engine::Vector2 glitchScale{1, 1};
    float glitchColPow = 0.01f, dotNoisePow = 0.1f;
    float noiseX = 0, rgbNoise = 0;
    engine::Vector2 offset;
    float scanLineTail = 1.5f, scanLineSpeed = 10, rgbBlockRate = 1, rgbBlockOfs = 0;

    void setMode2Glitch() { mode = Mode::Glitch; } // for clips
    void setMode2CRT() { mode = Mode::CRT; }
    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> crtShader_, glitchShader_;
    engine::Ref<engine::Texture> glitchTex_;
    bool rot90CrtDir_ = false;
    engine::Ref<engine::Material> material_;
};
ENUM_NAMES(PostFxCntrl::Mode, {"Glitch", 0}, {"CRT", 1})

// Makes the body from its template, below itself.
template <class Body>
class HandlerOf : public ComponentEx {
public:
    int camDepth = 40;

    void fields(engine::Fields& f) override {
        f("bodyPrefab_", bodyPrefab_);
        f("camDepth", camDepth);
    }

protected:
    void make() {
        body_ = engine::instantiate(bodyPrefab_.get(), transform())->template get<Body>();
        body_->autoUpdate_ = false; // it is stepped from here
    }

    engine::Ref<engine::Object> bodyPrefab_;
    engine::Ref<Body> body_;
};

// Short bursts, such as for a hit.
namespace OneShot {

class Body : public ComponentEx {
public:
    int camDepth = 40;

    void shot(float pow); // 0 to 1; more begins more strongly, but lasts no longer
    void update(float dt);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    friend HandlerOf<Body>;
    static int randSign();
    void showCRT(float pow);
    void showGlitch(float pow);

    engine::Ref<engine::Camera> camera_;
    engine::Ref<PostFxCntrl> fxCtrl_;
    bool autoUpdate_ = true;
    int animFCnt_ = 0; // odd and even frames look different, also from burst to burst
    float animTCnt_ = 0, animTCntMax_ = 0, noisePow_ = 0;
};

class Handler : public HandlerOf<Body> {
public:
    void shot(float pow);
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override { HandlerOf::fields(f); }
};

}

// An overlay that comes and goes.
namespace FadeIO {

class Body : public ComponentEx {
public:
    bool visible = true;
    int camDepth = 40;

    void update();
    void animEventShowCoreCam(); // for clips
    void animEventHideCoreCam();
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    friend HandlerOf<Body>;
    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::Animator> mainAnim_, camAnim_;
    bool autoUpdate_ = true;
};

class Handler : public HandlerOf<Body> {
public:
    bool visible = true;

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;
};

}

}
