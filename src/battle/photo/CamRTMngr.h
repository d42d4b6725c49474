#pragma once
#include "battle/photo/effects/Manager.h"
#include "core/ComponentEx.h"
#include "engine/drawing/Camera.h"

namespace Core::Fx {
class OffScreenRenderer;
}
namespace UI {
class UIRawImageEx;
}

namespace BattleSnapMode {

// What the photo's camera draws into. While the view changes it draws quickly; once it has rested for some frames it
// draws one large picture with all effects, and then nothing until something changes.
class CamRTMngr : public ComponentEx, public engine::CameraHooks {
public:
    using Action = std::function<void()>;

    void begin(::UI::UIRawImageEx* targetImg);
    void end();
    void markDirty();
    void beginFastHRRendering(Action onComplete); // the large picture at once
    void setResolutionScale(float scale);

    PostFx::Manager* PostFx() const { return postFx_; }
    std::vector<PostFx::HipGlitch::Position>& PGPosList() const { return postFx_->pgPosList; }
    float ResolutionScale() const { return resolutionScale_; } // pixels of the large picture over those of the screen
    static float MaxResolutionScale();
    static float maxResolutionScaleOf(engine::Vector2 screen, int greatestTexture);
    engine::Vector2 HighResoRenderingSize() const;
    bool IsRenderingFinished() const;
    engine::RenderTexture* MainRT() const;
    int DrawnFrames() const { return drawnFrames_; }

    void eachLateUpdate() override;
    void afterRender() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    struct CamStateCache {
        explicit CamStateCache(const engine::Camera* camera = nullptr);
        bool match(const CamStateCache& other) const;
        engine::Vector3 pos;
        engine::Quaternion rot;
        float fov = 0;
    };
    int settleCount() const { return onCompHRRdr_ ? 1 : 11; }
    void followScreen();
    void setCameraBodyEnabled(bool enabled);
    void resize(engine::Vector2 size);
    void checkFast() const;

    engine::Ref<engine::Camera> camera_;
    engine::Ref<PostFx::Manager> postFx_;
    engine::Ref<::Core::Fx::OffScreenRenderer> ofRenderer_;
    engine::Ref<::UI::UIRawImageEx> targetImg_;
    engine::Vector2 ofrSizeCache_;
    std::optional<engine::TextureFilter> filterCache_;
    std::optional<engine::Vector2> presetSizeCache_;
    engine::Vector2 screen_; // that these sizes are for
    bool wasOffScreen_ = false;
    CamStateCache camStateCache_;
    float resolutionScale_ = 1;
    int stopFrameCnt_ = 0, drawnFrames_ = 0;
    Action onCompHRRdr_;
};

}
