#pragma once
#include "engine/drawing/ImageFilter.h"
#include "ui/UIImageEx.h"
#include <deque>

namespace Common::Fx {

class Body;

// On the camera whose picture can be frozen. It works only in frames that somebody wants.
class Capturer : public engine::ImageFilter {
public:
    static Capturer* Instance();
    void capture(Body* body);
    void setCameraOn(bool on); // off, as long as its frozen picture hides what it would draw

    void created() override;
    void destroyed() override;
    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> blurShader_, bodyShader_;
    std::deque<engine::Ref<Body>> bodies_;
    engine::Ref<engine::Material> bodyMat_, blurMat_;
};

// Shows what the camera saw when this was switched on, and blurs it more and more, ever more weakly.
class Body : public ::UI::UIRawImageEx {
public:
    static constexpr int MAX_BLUR_CNT = 90; // frames

    void onCaptured(engine::Texture& src, const engine::Material& bodyMat, engine::Material* blurMat);
    engine::Texture* mainTexture() const override { return tex_[texIdx_]; }

    void enabled() override;
    void disabled() override;
    void eachUpdate() override;

private:
    engine::Ref<engine::RenderTexture> tex_[2];
    int texIdx_ = 0; // what it shows
    engine::Vector2 screen_;
    engine::Ref<engine::Material> blurMat_, bodyMat_;
    int frameCnt_ = 0;
};

}
