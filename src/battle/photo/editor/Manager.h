#pragma once
#include "battle/photo/editor/Pages.h"
#include "engine/Curve.h"

namespace Common::HideUIButton {
class Body;
}

namespace BattleSnapMode::PostFx::UI {

// The panel below a photo, or in the corner of a wide one: ten pages, one at a time. It slides in and out.
class Manager : public ComponentEx {
public:
    void setup(std::function<void()> onCaptureBtn);
    void begin(BattleSnapMode::CamRTMngr* camRTMngr, BattleSnapMode::CameraCtrl* camCtrl);
    bool update(float dt); // whether the picture has to be drawn anew
    void end();
    bool Visible() const;

    void created() override { object()->setActive(false); }
    void fields(engine::Fields& f) override;

private:
    void turn(int by);
    void refreshLRBtn();
    void resetAll();
    bool isWide() const; // the picture, beside the panel
    void place(float dt);

    engine::Ref<engine::RectTransform> innerRT_, outerRT_, rtImg_, tPosInner_, bPosInner_;
    engine::Ref<::UI::UIButtonEx> leftBtn_, rightBtn_, resetBtn_, captureBtn_;
    engine::Ref<Common::HideUIButton::Body> openBtn0_; // the one of the two that is active counts
    engine::Ref<Common::UI::TwoStateBtn> openBtn1_;
    engine::Ref<UI::Brightness> brightness_;
    engine::Ref<UI::HSModify> hsModify_;
    engine::Ref<UI::Bloom> bloom_;
    engine::Ref<UI::HighPassFilter> highPassFilter_;
    engine::Ref<UI::Vignette> vignette_;
    engine::Ref<UI::MinCol> minCol_;
    engine::Ref<UI::MaxCol> maxCol_;
    engine::Ref<UI::FilmGrain> filmGrain_;
    engine::Ref<UI::Posture> posture_;
    engine::Ref<UI::Other> other_;
    engine::Curve fadeInCurve_ = engine::Curve::easeInOut(0, 0, 1, 1),
                  fadeOutCurve_ = engine::Curve::easeInOut(0, 1, 1, 0);
    float fadeInTLen_ = 0.5f, fadeOutTLen_ = 0.5f, fadePosLenOuter_ = 320;
    engine::Ref<engine::CanvasGroup> rootCgInner_;

    float animTCnt_ = 999999;
    std::vector<Base*> uiList_;
    int currentIdx_ = 0;
    bool isReset_ = false;
};

}
