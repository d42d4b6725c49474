/*
 * Checks which materials change their shader while a character glows, and that they get their own
 * back afterwards. Four materials and a null entry go into one ShinyLook; the shader names are
 * listed before, during and after the glow and compared as text.
 */
#include "battle/cameras/ShinyLook.h"
#include "engine/World.h"
#include "gfx/BlendModeUtils.h"
#include <gtest/gtest.h>

using namespace engine;

// Who glows wears the shiny shader, but for what is light itself, her eyes and her mouth; also when she is fading then.
TEST(ShinyLook, LightAndEyesKeepTheirShaders) {
    World world;
    const auto named = [](const char* shader) { return Material::named(shader); };
    const Ref<Material> coat = named("Mirel/Mirel_Toon_Line_01_Battle"),
                        ghost = named("Mirel/Mirel_Toon_Line_01_Face_Phantom"),
                        eyes = named("Mirel/Mirel_Toon_Line_01_Eyebrows_Phantom"), blade = named("Engine/Sprite");
    Fx::BlendModeUtils::setBlendMode(*coat, Fx::BlendModeUtils::Mode::Transparent);
    // The null entry must be skipped, as a renderer may have an empty material slot.
    ShinyLook look("_RimColor", {coat, ghost, eyes, blade, nullptr}, {});
    const auto shaders = [&] {
        std::string all;
        for (const auto& material : {coat, ghost, eyes, blade}) all += material->shader()->name() + "\n";
        return all;
    };
    // Taken after the blend mode was set, so the coat has to return to the shader it has while
    // transparent.
    const std::string before = shaders();
    look.show(Colour::white());
    EXPECT_EQ(shaders(), std::string(ShinyLook::SHADER_NAME) + "\n" + ShinyLook::FaceShader + "\n" +
                             "Mirel/Mirel_Toon_Line_01_Eyebrows_Phantom\nEngine/Sprite\n");
    // A default Colour ends the glow.
    look.show({});
    EXPECT_EQ(shaders(), before);
}
