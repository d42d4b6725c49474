#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <optional>

namespace engine {
class Camera;
class Material;
class RectTransform;
class RenderTexture;
}

namespace Core::Fx {

class ScreenSizePanel;

// Lets the camera below it draw aside, in a size of its own, and shows the result over the whole screen. Renderers with
// one id share the picture that they draw into.
class OffScreenRenderer : public ComponentEx {
public:
    static inline std::optional<engine::Vector2> PresetSize;
    static inline std::optional<bool> IsUse16BitFBO; // only kept: there are no such colours
    static inline std::optional<int> PresetAntiAliasing;
    static engine::Vector2 Size(); // half of the screen unless it is preset

    // `place` gets what shows the picture, to put it into an interface.
    void setup(const std::function<void(engine::RectTransform* root)>& place = nullptr);
    void setEnable(bool isEnabled); // whether the picture shows
    int Id() const { return id_; }

    static engine::RenderTexture* getTargetTexture(int id); // null: nobody draws into it
    // Also of those that are there. `withCopyOld` keeps what they show until it is drawn anew.
    static void resize(engine::Vector2 size, int antiAliasing, bool isUse16BitFBO, bool withCopyOld);
    static void resize(engine::Vector2 size, bool withCopyOld);

    void started() override;
    void eachUpdate() override;
    void enabled() override { setEnable(true); }
    void disabled() override { setEnable(false); }
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    struct Asset;
    static void followScreen();
    ScreenSizePanel* createScreenPanel(engine::Material* material, engine::RectTransform* root);

    int id_ = 0;
    bool skipSameResolution_ = false; // a picture of the screen's size needs no detour
    std::shared_ptr<Asset> asset_;
    engine::Ref<engine::Camera> targetCamera_;
    engine::Ref<ScreenSizePanel> panel_;
};

}
