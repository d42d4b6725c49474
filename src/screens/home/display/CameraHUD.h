#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "ui/input/RectTransTransformer.h"

namespace engine {
class Animator;
class Camera;
class CanvasGroup;
class Image;
}
namespace Scenario {
class ScenarioPlayerHome;
}
namespace UI::NumericText {
class Root;
}

// What a camera shows of itself while the player turns and zooms it, as in a viewfinder.
namespace Pages::Frame::HomeTop::CameraHUD {

namespace AvatarTracker {
class Root;
}

// What the camera in use tells in each frame. Angles are in degrees; a range that ends before it begins is none.
struct View {
    struct Range {
        float value = 0, min = 0, max = -1, shakeOfs = 0;
    };
    bool vis = false; // the player turns or zooms
    engine::Camera* camera = nullptr;
    bool isDragged = false;
    engine::Vector2 dragSrcPos = {}, dragDstPos = {}; // on the screen
    float pinchScale = 1;
    bool isPinching = false;
    Range yaw = {}, pitch = {}, height = {}, fov = {};
    engine::Vector2 posXY = {}; // on the ground
};

// A strip of ticks that moves with a value, and a cursor that shows where it is in its range.
class Ruler : public ComponentEx {
public:
    enum class Direction { Vertical, Horizontal };
    float min = -100, max = 100, value = 0, shakeOfs = 0, bodyShiftRate = 1, shakeShiftRate = 1;

    void set(const View::Range& range);
    void update();
    void fields(engine::Fields& f) override;

private:
    Direction direction_ = Direction::Vertical;
    float loopWidth_ = 100; // from where the ticks repeat
    engine::Ref<engine::RectTransform> body_, cursor_;
    bool inverse_ = false;
};
ENUM_NAMES(Ruler::Direction, {"Vertical", 0}, {"Horizontal", 1})

class HandleBase : public ComponentEx {
public:
    virtual void setVis(bool vis);
    void fields(engine::Fields& f) override;

protected:
    bool updateCore(float dt); // false: it has been hidden for long

    engine::Ref<engine::CanvasGroup> rootCG_;
    float aFadeInHL_ = 0.1f, aFadeOutHL_ = 0.1f, aFadeOutTLen_ = 1;
    bool visible_ = false;
    float stateTCnt_ = 0;
};

// Would lead from where a drag began to the finger. Nobody shows it any more.
class DragHandle : public HandleBase {
public:
    engine::Vector2 srcPos, dstPos;
    void setVis(bool) override {}
    void update(float dt, float camDeltaTheta);
    void created() override;
    void parentChanged() override;
    void fields(engine::Fields& f) override;

private:
    engine::Curve posFadeCrv_ = engine::Curve::linear(0, 0, 1, 1), frmScCrv_ = engine::Curve::linear(0, 0, 700, 1),
                  iconFadeInCrv_ = engine::Curve::linear(0, 1, 0.3f, 0);
    float posFadeTLen_ = 0.5f, frmScMin_ = 0.7f, frmScMax_ = 1.3f, frmFadeInSc_ = 1.5f, iconFadeInOmg_ = -15,
          iconFadeInTLen_ = 0.3f, iconOmgRate_ = -1500;
    engine::Ref<engine::RectTransform> frame_, icon_;
    std::optional<::UI::RectTransTransformer> rtt_;
    float iconRot_ = 0;
};

// How far two fingers are apart, and whether the zoom has come to its end.
class PinchHandle : public HandleBase {
public:
    void setVis(bool vis) override;
    void update(float dt, float camFovRate, float pinchScale);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Image> limitMark_;
    float lmMkFadeInHL_ = 0.05f, lmMkFadeOutHL_ = 0.1f, pinchFadeInHL_ = 0.05f, pinchFadeOutHL_ = 0.1f;
    engine::Ref<engine::RectTransform> innerRoot_, outerRoot_;
    engine::Ref<engine::CanvasGroup> outerCG_;
    float pinchShiftRate_ = 1, outerHideRange_ = 30, lastShiftVal_ = 1, scaleFadeRate_ = 0;
};

class Root : public ComponentEx {
public:
    bool forceStop = true;  // its owner's: it stands still
    bool forceHide = false; // and so: it isn't shown
    bool IsCompletelyHidden = false;

    void setup(Scenario::ScenarioPlayerHome* scenarioPlayer);
    void update(float dt, const View& view);
    bool Visible() const { return visible_; }
    void fields(engine::Fields& f) override;

private:
    void refreshCamStateCache();
    void showNumbers(const View& view);

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<DragHandle> dragHandle_;
    engine::Ref<PinchHandle> pinchHandle_;
    engine::Ref<Ruler> yawRuler_, pitchRuler_, heightRuler_, fovRuler_;
    engine::Ref<::UI::NumericText::Root> lblX_, lblY_, lblZ_, lblYaw_, lblPitch_, lblZoom_;
    engine::Ref<AvatarTracker::Root> avtTrc_;
    engine::Ref<Scenario::ScenarioPlayerHome> scenarioPlayer_;
    engine::Ref<engine::Camera> camera_;
    engine::Quaternion lastCamRot_;
    bool visible_ = false;
};

}
