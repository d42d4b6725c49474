/*
 * Reads a render target back into a new texture that takes over its wrap and filter, and destroys
 * the target last, if asked.
 */
#include "gfx/Statics.h"
#include "engine/Object.h"

engine::Ref<engine::Texture2D> Fx::Statics::convertTexture2DFromRenderTexture(engine::RenderTexture& src,
                                                                              bool isDestroy) {
    engine::Ref<engine::Texture2D> picture = new engine::Texture2D(src.readBack());
    picture->setWrap(src.wrap());
    picture->setFilter(src.filter());
    if (isDestroy) engine::destroy(&src);
    return picture;
}
