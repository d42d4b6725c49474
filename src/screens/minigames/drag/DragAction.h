#pragma once
#include "engine/Stream.h"
#include "scenario/stage/NodeManager.h"
#include "screens/minigames/MiniGame.h"
#include "ui/input/FingerInput.h"

namespace UI {
class UIButtonEx;
class UIGraphicHiddenCollider;
class UIGraphicPointerInsideChecker;
class UITextEx;
}
namespace UI::NumericText {
class Root;
}
namespace engine {
class Animator;
class Camera;
class CanvasGroup;
class Renderer;
class Routine;
}

// Games that are played by dragging a finger.
namespace Scenario::MiniGame::DragAction {

class BodyBase : public Base {
public:
    virtual std::string BinderPrefix() const = 0; // of the names of its functions
    virtual void setEnableInput(bool enabled);
    void fields(engine::Fields& f) override;

protected:
    // In a 60th of a second: a quick display has frames without news of the finger.
    engine::Vector2 wayOf(const InputSystem::FingerInput::DraggedParam& drag);

    engine::Ref<::UI::UIButtonEx> btn_;
    engine::Ref<::UI::UIGraphicHiddenCollider> collider_;
    InputSystem::FingerInput fInput_{true};

private:
    engine::Vector2 way_, nextWay_;
    float wayTime_ = 0;
    int64_t wayFrame_ = 0;
};

// Pulls downwards fill a bucket.
namespace Milking {

// What one sees of it: who is milked, and how full the bucket is.
class Stage : public PageCommon::NodeManager {
public:
    void setup();
    void update(float pull, float velocity, float angle, float flow, float progress);
    void setCameraActive(bool isActive);
    void setTargetIdx(size_t index) { targetIdx_ = index; }
    void reset();
    void fields(engine::Fields& f) override;

private:
    struct Udder {
        engine::Ref<engine::Animator> udderAnim, milkAnim;
        engine::Ref<engine::Transform> posRoot, rotRoot, sclRoot; // stretched, swung, thickened
        float posDef = -0.462f, posRange = -1.5f, sclDef = 1, sclRange = 0.45f;
        engine::Ref<engine::Renderer> milkRenderer_;
        float milkEmpty_ = 0.45f, milkFull_ = 0; // offsets of its texture
        void reset();
        void fields(engine::Fields& f);
    };
    std::vector<Udder> udder_;
    engine::Ref<engine::Camera> udderCamera_;
    float state1Sep_ = 0, state2Sep_ = 0, state3Sep_ = 0, state4Sep_ = 0; // how strongly the milk flows
    size_t targetIdx_ = 0;
    int preState_ = 0;
};

class Body : public BodyBase {
public:
    void setup(ScenarioPlayer* player) override;
    std::string BindName() const override { return "MiniGame_DragAction_Milking"; }
    std::string BinderPrefix() const override { return "milking_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Pull {
        float strength = 0, aside = 0;
        bool isDragged = false;
    };
    float* parameter(const std::string& name);
    void open(bool isOpen);
    void reset();
    void setPaused(bool isPaused);
    engine::Routine play();
    engine::Routine result(std::string name);
    Pull pull();
    void countTime(float dt);
    void milk(const Pull& pull, float dt);
    void tellProgress(float progress);
    void setIntaractable(bool isOn);

    // as the script or the template tunes it
    float addCoef_ = 1, subCoef_ = 1, scoreCoef_ = 1, goalScore_ = 100, milkCoef_ = 1;
    float pullAngleLimit_ = 60;

    engine::Ref<::UI::UIGraphicPointerInsideChecker> dragPIC_;
    engine::Ref<engine::CanvasGroup> cg_, uiCg_;
    engine::Ref<engine::Object> stageTemplate_;
    engine::Ref<::UI::UIButtonEx> timeBtn_, pauseResumeBtn_, pauseSkipBtn_;
    engine::Ref<::UI::NumericText::Root> timerNum_, remainingNum_, resultQuota_, resultTime_;
    engine::Ref<engine::Animator> anim_, pauseAnim_;
    engine::Ref<::UI::UITextEx> resultName_;
    engine::Ref<Stage> stage_;

    float velocity_ = 0, preVelocity_ = 0, btmVelocity_ = 0; // btm: where the present rise began
    float score_ = 0, pullVel_ = 0, pullAngle_ = 0;
    float timeCounter_ = 0, playVoiceCountDown_ = 0;
    bool isInteract_ = false, isUpdate_ = true, isStandby_ = false;
    int told_ = 0; // fifths of the goal
};

}

// Strokes fill a heart.
namespace Nadenade {

class Gauge;

class Body : public BodyBase {
public:
    Body();
    ~Body() override;
    void setup(ScenarioPlayer* player) override;
    void setupMsg() override;
    std::string BindName() const override { return "MiniGame_DragAction_Nadenade"; }
    std::string BinderPrefix() const override { return "nadenade_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct NadenadeCollider {
        engine::Ref<::UI::UIGraphicHiddenCollider> col;
        engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker;
        void fields(engine::Fields& f);
    };
    struct FrameIOParam { // a thing of the scene that gives way
        std::string nodeName;
        engine::Vector2 offset;
        void fields(engine::Fields& f);
    };
    struct Decoration {
        engine::Ref<engine::RectTransform> target;
        engine::Vector2 from, to;
    };
    void showDebugArea();
    engine::Routine play();
    void stroke(const InputSystem::FingerInput::DraggedParam& drag, float dt);
    void rest(float dt);
    void playTouchSound(float dt);
    void moveDecorations(float dt);
    void animate(const std::string& state, float seconds) const;
    void setGuide(bool isShown);

    std::vector<NadenadeCollider> nadenadeCol_;
    std::vector<FrameIOParam> frameIOParam_;
    std::vector<engine::Ref<engine::Object>> onStage_; // what of it the stage's camera draws, among the figures
    engine::Ref<::UI::UITextEx> guideText_;
    engine::Ref<engine::Animator> guideAnim_;
    engine::Ref<engine::Object> hand_, col_;
    engine::Ref<Gauge> gauge_;
    float minValue_ = 0, seInterval_ = 0.5f;

    base::Hash handle_; // who is stroked, and what she does then
    std::string dragAnimId_, notDragAnimId_, endAnimId_;
    float dragDistance_ = 0, addValue_ = 0, subValue_ = 0, gaugeMax_ = 0, visibleTime_ = 0;

    std::vector<Decoration> decorations_;
    float aside_ = 0; // seconds that the decorations are on their way
    bool isAside_ = false;
    float gaugeValue_ = 0, seIntervalTime_ = 0;
    int seNadenadeId_ = 0;
    bool isPlay_ = false, isTouch_ = false, isDrag_ = false;
};

class Gauge : public ComponentEx {
public:
    void setup();
    void setValue(float share);
    void setVisible(bool isVisible);
    void setActive(bool isActive);
    void setParticle(bool isShown);
    void close(float delay);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> gaugeObj_, gaugeRectObj_, particleObj_;
    engine::Ref<engine::RectTransform> areaRect_, gaugeRect_;
    engine::Ref<engine::CanvasGroup> cg_, iconCg_;
    float fadeInDuration_ = 0.25f, timeCnt_ = 0;
    bool isVisible_ = false;
    engine::Serial closeDisp_;
};

}

}
