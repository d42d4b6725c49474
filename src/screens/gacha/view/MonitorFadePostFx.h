#pragma once
#include "engine/drawing/ImageFilter.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView {

// The noise in which the monitor's picture comes and goes. Clips of the stage move its values.
class MonitorFadePostFx : public engine::ImageFilter {
public:
    float noiseX = 0, rgbNoise = 0;
    float sinNoiseScale = 0, sinNoiseWidth = 0, sinNoiseOffset = 0;
    engine::Vector2 offset;
    float scanLineTail = 1.5f, scanLineSpeed = 10;

    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> material;
};

}
