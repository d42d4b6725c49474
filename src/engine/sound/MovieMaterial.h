#pragma once
#include "engine/Component.h"
#include "engine/drawing/Material.h"
#include "engine/sound/MoviePlayer.h"

namespace engine {

// Draws a movie into a material, as its main texture.
class MovieMaterial final : public Component {
public:
    static constexpr bool Scripted = false;

    Ref<Material> material;
    bool playOnStart = false, loop = false;
    MoviePlayer& player() { return player_; }

    void started() override;
    void enabled() override;
    void disabled() override;
    void destroyed() override { player_.stop(); }
    void fields(Fields& f) override;

    static void frame(float unscaledDelta); // once a frame, by the frame loop

private:
    MoviePlayer player_;
    Ref<Texture2D> texture_;
};

}
