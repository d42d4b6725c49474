#pragma once
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"
#include "ui/lists/ScrollHolder.h"

namespace Common::PageLayout::BaseHolders {

// The picture of a row that was pulled out of its list. It follows the finger, a little above it, until that lets go.
class DraggingFloatingElem : public ComponentEx {
public:
    static constexpr float FORCE_UP_POINTER_Y = 45;
    using Dragged = std::function<void(const InputSystem::FingerInput::DraggedParam&)>;
    using Released = std::function<void(const InputSystem::FingerInput::TappedParam&)>;

    void setup(TexManager* texClusterManager); // once
    void showCore(const ElemInfo& elemInfo, engine::Vector3 srcImageWPos, float srcImageLScale, Dragged draggedCallback,
                  Released releasedCallback);
    void forceHide();
    void update(); // once a frame, whoever calls it
    bool IsVisible() const { return isVisible_; }
    bool IsInitialized() const;

    void created() override;
    void started() override;
    void parentChanged() override;
    void eachUpdate() override { update(); }
    void fields(engine::Fields& f) override;

private:
    void follow(const InputSystem::FingerInput::DraggedParam& param);

    engine::Ref<TexClusterForImage::ImageWithTexCluster> artImage_;
    ::UI::RectTransTransformer rectTransTransfomer_{nullptr};
    InputSystem::FingerInput fingerInput_{false};
    float draggingTimeCount_ = 0;
    Dragged draggedCallback_;
    Released releasedCallback_;
    bool isVisible_ = false;
    int64_t lastUpdateFrameCount_ = -1;
};

}
