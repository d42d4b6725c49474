#include "battle/cameras/ShinyLook.h"
#include "assets/SceneResources.h"

ShinyLook::ShinyLook(const char* colourProperty, const Materials& materials, Renderers renderers)
    : renderers_(std::move(renderers)), colour_(colourProperty), shader_(SceneResources::findShader(SHADER_NAME)) {
    for (const auto& material : materials)
        if (material) materials_.push_back({material, material->shader()});
}

void ShinyLook::show(std::optional<engine::Colour> colour) {
    if (!colour && !isShiny_) return;
    if (isShiny_ != colour.has_value())
        for (const Own& own : materials_)
            if (own.material && shader_) own.material->setShader(colour ? shader_ : own.shader);
    isShiny_ = colour.has_value();
    if (colour)
        colour_.ColorValue(*colour);
    else
        colour_.clear();
    colour_.bind(renderers_);
}
