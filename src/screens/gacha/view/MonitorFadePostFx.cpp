/*
 * Draws the camera's picture through a noise material whose numbers are public members that
 * animation clips can move. On each call filter copies the present values into the material and
 * then paints source to destination with it, so a changed value shows in the next picture.
 */
#include "screens/gacha/view/MonitorFadePostFx.h"
#include "engine/drawing/Material.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView {

COMPONENT(MonitorFadePostFx)

void MonitorFadePostFx::fields(engine::Fields& f) {
    f("material", material);
    f("noiseX", noiseX);
    f("rgbNoise", rgbNoise);
    f("sinNoiseScale", sinNoiseScale);
    f("sinNoiseWidth", sinNoiseWidth);
    f("sinNoiseOffset", sinNoiseOffset);
    f("offset", offset);
    f("scanLineTail", scanLineTail);
    f("scanLineSpeed", scanLineSpeed);
}

void MonitorFadePostFx::filter(engine::RenderTexture& source, engine::RenderTexture* destination) {
    // Pairs a shader property with the member that feeds it. Being static, the ids are looked up
    // once and shared, while the values are read through this on each call. A new number needs a
    // member, an entry here and one in fields.
    static const struct Value {
        engine::Property id;
        float MonitorFadePostFx::* value;
    } values[] = {{"_NoiseX", &MonitorFadePostFx::noiseX},
                  {"_RGBNoise", &MonitorFadePostFx::rgbNoise},
                  {"_SinNoiseScale", &MonitorFadePostFx::sinNoiseScale},
                  {"_SinNoiseWidth", &MonitorFadePostFx::sinNoiseWidth},
                  {"_SinNoiseOffset", &MonitorFadePostFx::sinNoiseOffset},
                  {"_ScanLineSpeed", &MonitorFadePostFx::scanLineSpeed},
                  {"_ScanLineTail", &MonitorFadePostFx::scanLineTail}};
    static const engine::Property offsetId{"_Offset"};
    for (const Value& each : values) material->setNumber(each.id, this->*each.value);
    // The shader property takes four numbers, so the last two are filled with 0.
    material->setVector(offsetId, {offset.x, offset.y, 0, 0});
    engine::Paint::copy(&source, destination, *material);
}

}
