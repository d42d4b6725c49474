/*
 * Makes a striped texture from key colours and the parameters that move it over a model.
 */
#include "screens/frontier/KeyColorList.h"
#include "engine/drawing/Texture.h"
#include <cmath>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

DATA_ASSET(KeyColorList)

void KeyColorList::fields(engine::Fields& f) {
    f("colors_", colors_);
    f("gradAngle_", gradAngle_);
    f("gradScale_", gradScale_);
    f("gradSpeed_", gradSpeed_);
}

engine::Ref<engine::Texture2D> KeyColorList::generateGradTex(const std::vector<uint8_t>& keys) const {
    const int width = 2 * int(keys.size());
    const engine::Ref<engine::Texture2D> texture = new engine::Texture2D(width, 1, false);
    texture->setWrap(engine::TextureWrap::Repeat);
    // Keys 2 and 5 give the texels 2, 2, 5, 5; at() throws for a key without a colour.
    for (int x = 0; x < width; x++) texture->setTexel(x, 0, colors_.at(keys[size_t(x / 2)]));
    texture->upload();
    return texture;
}

engine::Vector4 KeyColorList::gradParam(int width, float scale) const {
    // Degrees become radians. Dividing by the width keeps the pace in texels equal: 7 / 4 = 1.75
    // repeats for two keys.
    const float angle = gradAngle_ * 0.017453292f, speed = gradSpeed_ / float(width);
    const engine::Vector2 way{std::sin(angle), std::cos(angle)};
    return engine::Vector4{way.x * gradScale_, way.y * gradScale_, way.x * speed, way.y * speed} * scale;
}

}
