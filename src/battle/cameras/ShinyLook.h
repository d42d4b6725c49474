#pragma once
#include "engine/drawing/Material.h"
#include "gfx/PropertyBlockBinder.h"
#include <optional>

// Puts a figure's materials on the shiny toon shader in a colour, and gives them their own shaders back.
class ShinyLook {
public:
    static constexpr const char* SHADER_NAME = "Mirel/Mirel_Toon_Line_01_Shiny_Battle";
    static constexpr const char* FaceShader = "Mirel/Mirel_Toon_Line_01_Face_Shiny_Battle";
    using Materials = std::vector<engine::Ref<engine::Material>>;
    using Renderers = Core::Mesh::PropertyBlockBinder::Renderers;

    ShinyLook(const char* colourProperty, const Materials& materials, Renderers renderers);
    void show(std::optional<engine::Colour> colour); // none: as it was
    int begin() { return show({}), ++turn_; }        // ends what runs, and names what begins
    bool isRunning(int turn) const { return turn == turn_; }

private:
    struct Own {
        engine::Ref<engine::Material> material;
        engine::Ref<engine::Shader> shader, shiny;
    };
    std::vector<Own> materials_;
    Renderers renderers_;
    Core::Mesh::PropertyBlockBinder colour_;
    bool isShiny_ = false;
    int turn_ = 0;
};
