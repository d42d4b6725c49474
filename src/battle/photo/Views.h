#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/widgets/Graphic.h"

namespace engine {
class Bloom;
class CanvasGroup;
class NoiseAndGrain;
class Vignette;
}
namespace UI {
class UITextEx;
}

// What photo mode shows beside the picture. Its root steps all of it.
namespace BattleSnapMode {

// A short glare as photo mode opens.
class FxCam : public ComponentEx {
public:
    void beginFadeIn();
    void update(float dt, bool isFirst);
    void fields(engine::Fields& f) override;

private:
    struct FxBody {
        engine::Ref<engine::Vignette> vaca_;
        engine::Ref<engine::NoiseAndGrain> noise_;
        engine::Ref<engine::Bloom> bloom_;
        void fields(engine::Fields& f);
    } fxBody_;
    struct FxCurve { // over the share of the time
        engine::Curve vaca_, noise_, bloom_;
        void fields(engine::Fields& f);
    } fxCurve_;
    float animTLen_ = 2, animTCnt_ = 0;
};

// One line that tells what fingers do. It goes by itself, or when the screen is touched.
class HelpView : public ComponentEx {
public:
    void setup();
    void show(bool isImmediate) { change(true, isImmediate); }
    void hide(bool isImmediate) { change(false, isImmediate); }
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void change(bool isVisible, bool isImmediate);
    void apply();

    engine::Ref<engine::CanvasGroup> mainCG_;
    engine::Ref<engine::RectTransform> mainRT_;
    engine::Ref<::UI::UITextEx> descLbl_;
    engine::Curve alphaCurve_ = engine::Curve::linear(0, 0, 1, 1);
    float fadeInTLen_ = 2, fadeInPrm_ = -2, fadeOutTLen_ = 1, fadeOutPrm_ = 2;
    float hidePos_ = -100, forceVisTlen_ = 0.8f, visibleTLen_ = 3;
    bool visible_ = false;
    float visRate_ = 0, stateTimeCnt_ = 99999;
};

// A bar that runs from left to right, again and again.
class LoadingLine : public engine::Graphic {
public:
    void update(float dt);
    bool isHit(engine::Vector2, const engine::Camera*) const override { return false; }
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    engine::Curve p0Anim_, p1Anim_; // its ends as shares of the width
    float animTLen_ = 3, tCnt_ = 0;
    engine::Colour colBg_ = engine::Colour::black(), colBar_ = engine::Colour::white();
};

// Tells that the large picture is still being drawn, and dims the controls when nothing happens.
class LoadingMark : public ComponentEx {
public:
    bool Visible = true;
    void setVisible(bool isVisible) { Visible = isVisible; }
    void update(float dt, bool isControlling);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<LoadingLine> line_;
    engine::Ref<engine::CanvasGroup> faderCG_;
    float faderAlphaInHL_ = 0.2f, faderAlphaOutHL_ = 0.2f, faderAlphaMin_ = 0.3f;
    bool useLineMode = true;
};

}
