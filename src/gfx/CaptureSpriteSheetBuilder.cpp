/*
 * Gives its camera a square picture to draw into and, after each render while isSava_ is on,
 * writes that picture out as a PNG.
 */
#include "gfx/CaptureSpriteSheetBuilder.h"
#include "engine/files/Files.h"
#include "gfx/ScreenShotSaver.h"
#include "gfx/Statics.h"

COMPONENT(Core::Fx::CaptureSpriteSheetBuilder)

namespace Core::Fx {

void CaptureSpriteSheetBuilder::fields(engine::Fields& f) {
    f("isSava_", isSava_);
    f("width_", width_);
    f("name_", name_);
}

void CaptureSpriteSheetBuilder::created() {
    renderTexture_ = new engine::RenderTexture(width_, width_, 16);
    get<engine::Camera>()->setTarget(renderTexture_);
}

void CaptureSpriteSheetBuilder::afterRender() {
    if (!isSava_) return;
    const auto picture = ::Fx::Statics::convertTexture2DFromRenderTexture(*renderTexture_, false);
    // With the default name the files are img0.png, img1.png and so on, from 0 again for each
    // component.
    engine::Files::write(::Fx::ScreenShotSaver::pathOf(name_ + std::to_string(count_++) + ".png"), picture->png());
}

}
