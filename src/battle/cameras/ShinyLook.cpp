/*
 * Sorts a figure's materials into those for the shiny body shader and those for the face,
 * remembering the shader each came with. show swaps the shaders just when the shine goes on or
 * off; a further colour while it is on goes through the property block alone.
 */
#include "battle/cameras/ShinyLook.h"
#include "assets/SceneResources.h"
#include "engine/drawing/Shader.h"
#include "gfx/BlendModeUtils.h"

constexpr std::string_view Phantom = "_Phantom";

ShinyLook::ShinyLook(const char* colourProperty, const Materials& materials, Renderers renderers)
    : renderers_(std::move(renderers)), colour_(colourProperty) {
    const auto body = SceneResources::findShader(SHADER_NAME), face = SceneResources::findShader(FaceShader);
    for (const auto& material : materials) {
        if (!material || Fx::BlendModeUtils::isLight(*material)) continue;
        std::string name = material->shader() ? material->shader()->name() : "";
        // Cut off before the other endings are looked at, so that a shader ending in _Face_Phantom
        // counts as _Face and gets the face shader.
        if (name.ends_with(Phantom)) name.resize(name.size() - Phantom.size()); // Mio's, who can turn to a ghost
        if (name.ends_with("_Eyebrows") || name.ends_with("_Cheek")) continue;  // eyes and mouth stay clear
        materials_.push_back({material, material->shader(), name.ends_with("_Face") ? face : body});
    }
}

void ShinyLook::show(std::optional<engine::Colour> colour) {
    if (!colour && !isShiny_) return;
    if (isShiny_ != colour.has_value())
        for (const Own& own : materials_)
            if (own.material && own.shiny) own.material->setShader(colour ? own.shiny : own.shader);
    isShiny_ = colour.has_value();
    if (colour)
        colour_.ColorValue(*colour);
    else
        colour_.clear();
    colour_.bind(renderers_);
}
