#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Camera.h"

namespace Core::Fx {

// For artists: keeps each picture that its camera draws, as a file with the next number.
class CaptureSpriteSheetBuilder : public ComponentEx, public engine::CameraHooks {
public:
    using Requires = engine::Needs<engine::Camera>;

    void created() override;
    void afterRender() override;
    bool keepsPicture() const override { return isSava_; }
    void fields(engine::Fields& f) override;

private:
    bool isSava_ = false;
    int width_ = 256; // and height
    std::string name_ = "img";
    engine::Ref<engine::RenderTexture> renderTexture_;
    int count_ = 0;
};

}
