#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/ImageFilter.h"

namespace engine {
class Renderer;
}

// A screen of 135 times 240 dots, whatever the device's own is like.
namespace Shooting::Display {

struct Size {
    int x = 135, y = 240;
    void fields(engine::Fields& f);
};
Size expanded(Size tv); // by as much as the device's screen is wider or higher

class RetroPixel;

class Manager : public ComponentEx {
public:
    void setup();
    void update();
    engine::Camera* MainCamera() const { return mainCamera_; }
    Size TvResoSrc() const { return tvResotion_; }
    Size TvResoExpanded() const { return expanded_; }
    engine::Rect WorldRect() const { return worldRect_; } // of the field
    engine::Vector2 screenToWorldPos(engine::Vector2 screen) const { return screen * screenToWorldScale_; }
    void fields(engine::Fields& f) override;

    // Of the running game; without one as if it filled a screen of its own proportions.
    static float texel(); // the size of a dot
    static engine::Vector3 poolScale();

private:
    static const Manager* running();

    engine::Ref<engine::Camera> mainCamera_;
    Size tvResotion_, expanded_;
    engine::Rect worldRect_;
    engine::Ref<RetroPixel> retroPixelFx_;
    float screenToWorldScale_ = 1;
};

// Makes dots of the camera's picture, with fewer colours and the lines of an old tube.
class RetroPixel : public engine::ImageFilter {
public:
    Size tvReso;
    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    void disabled() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> lutShader_, retroShader_;
    engine::Ref<engine::Texture> lutTex_; // without it the picture stays as it is
    engine::Colour lineCol_{1, 1, 1, 1};
    float alpha_ = 1; // of the colours
    bool useTVPass_ = false;
    float vignetCurve_ = 0.05f, vignetDark_ = 1.4f;
    engine::Ref<engine::Material> lutMat_, retroMat_;
};

}

namespace Shooting::Background {

// Scrolls by whole dots.
class Layer : public ComponentEx {
public:
    void setup();
    void update(float dt, const Display::Manager& display);
    void fields(engine::Fields& f) override;

private:
    float uvSpd_ = 0.1f, uvScale_ = 1;
    float posScrlSpd_ = 0;
    engine::Vector2 posScrlMin_, posScrlMax_; // where it moves, in fields
    engine::Ref<engine::Renderer> rend_;
    engine::Vector2 pos_;
};

class Root : public ComponentEx {
public:
    void setup();
    void update(float dt, const Display::Manager& display);
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<Layer>> layers_;
};

}
