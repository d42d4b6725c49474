#pragma once
#include "engine/Math.h"
#include "engine/files/DataAsset.h"

namespace engine {
class Renderer;
class Texture2D;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// The colours of keys, and how they wander over what needs them.
class KeyColorList : public engine::DataAsset {
public:
    engine::Colour operator[](size_t key) const { return colors_.at(key); }
    engine::Ref<engine::Texture2D> generateGradTex(const std::vector<uint8_t>& keys) const; // two texels for each
    engine::Vector4 gradParam(int width, float scale) const; // of that texture: the way over the model, and the speed
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Colour> colors_;
    float gradAngle_ = 30, gradScale_ = 0.05f, gradSpeed_ = 7;
};

}
