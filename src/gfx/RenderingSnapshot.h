#pragma once
#include "engine/Component.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture.h"
#include <functional>
#include <optional>

namespace engine {
class Canvas;
}

// Draws a branch of the scene or of a canvas once, far away from everything else, and hands over the picture. The
// branch goes with that.
class RenderingSnapshot {
public:
    using Callback = std::function<void(engine::Ref<engine::RenderTexture>)>;
    struct Setting {
        int width, height;
        engine::RenderTextureFormat format = engine::RenderTextureFormat::Colour32;
        float fov = 0; // vertical, in degrees; 0: without perspective
        int depth = 0; // bits
        float scale = 1;
        std::vector<const engine::ClassInfo*> cameraImageFxComponents = {};
        std::optional<engine::Colour> backGroundColor = {};
    };

    static bool IsRendering();
    // One at a time; throws while another one runs.
    static void process(engine::Object* root, const Setting& setting, Callback callback);

    class RenderingSnapshotWorker : public engine::Component, public engine::CameraHooks {
    public:
        void setup(engine::Object* root, const Setting& setting, Callback callback);
        void afterRender() override;
        void eachUpdate() override;
        void destroyed() override;

    private:
        engine::Transform* canvasFor(engine::Object& root);
        void copyView(const engine::Canvas& from);
        void place();

        Callback callback_;
        engine::Ref<engine::Camera> camera_;
        engine::Ref<engine::RenderTexture> texture_;
        bool isRemove_ = false;
        int removeCountDown_ = 1; // updates after the first drawing
    };
};
