#pragma once
#include "engine/drawing/Material.h"
#include <optional>
#include <span>

namespace UI {

// Covers and uncovers the screen along a mask, by the properties of a material. Its owner steps it; one transition may
// wait behind the one that runs.
class TransitionGadget {
public:
    enum class TransitionState { None, FadeIn, Wait, FadeOut }; // hidden, …, shown, …
    struct TransitionParameter {
        float Seconds = 0;
        engine::Ref<engine::Texture> MaskTexture = {};
        engine::Colour Color{1, 1, 1, 1};
        float Bias = 1, InvAlpha = 0, InvColor = 0;
    };

    TransitionState State = TransitionState::None;

    // Takes the material itself when it is a copy already, and answers the one that it drives.
    engine::Material* setup(engine::Material* targetMaterial, bool isCloned);
    engine::Material* setup(engine::Shader* shader);
    engine::Material* setup(engine::Material* targetMaterial, engine::Vector2 minUV, engine::Vector2 maxUV,
                            bool isCloned);
    engine::Material* setup(engine::Shader* shader, engine::Vector2 minUV, engine::Vector2 maxUV);
    static bool getMaxMinUV(std::span<const engine::Vector2> uv, engine::Vector2& minUV, engine::Vector2& maxUV);

    bool playFadeOut(const TransitionParameter& param); // false: refused
    bool playFadeIn(const TransitionParameter& param);
    void update(float deltaT);

    void resetMember();
    static void resetMaterial(engine::Material& material);

private:
    struct Task {
        bool isFadeIn;
        TransitionParameter param;
        float elapsed = -1; // not begun
    };
    bool play(bool isFadeIn, const TransitionParameter& param);
    void setWindow(engine::Vector2 minUV, engine::Vector2 maxUV);

    engine::Ref<engine::Material> material_;
    float progress_ = 1;
    std::optional<Task> task_, reserveTask_;
};

}
