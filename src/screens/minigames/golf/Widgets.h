#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "screens/minigames/golf/Drives.h"
#include <optional>

namespace UI {
class UIButtonEx;
class UIRawImageEx;
class UITextEx;
}
namespace UI::NumericText {
class Root;
}
namespace engine {
class Animator;
class Camera;
class CanvasGroup;
class RenderTexture;
}

// Gauges, wind vane and numbers of the drives.
namespace Scenario::MiniGame::TapAction::DrivingContest {

using Score = std::optional<double>; // none: the drive can't be evaluated
using GetMsg = std::function<std::string(std::string_view key)>;

// Fills from the bottom.
class PowerBar : public ComponentEx {
public:
    float Value() const { return value_; }
    void setValue(float value);
    void setCriticalArea(float from, float to, bool isVisible);
    void setGauge(int grade, float from, float to);
    void playDecisionEffect();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> bar_, area_, criticalArea_;
    engine::Ref<engine::CanvasGroup> criticalCG_;
    std::vector<engine::Ref<engine::RectTransform>> areaList_; // of each grade
    engine::Ref<engine::Animator> anim_;
    float value_ = 0;
};

// Swings from left to right.
class SpinBar : public ComponentEx {
public:
    float Value() const { return value_; }
    void setValue(float value);
    void setTarget(float value);
    void setTargetActive(bool isActive);
    void setMarker(int marker, float centre, float radius, bool isVisible);
    void playMarkerEffect();
    void playDecisionEffect();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> bar_, target_, area_;
    std::vector<engine::Ref<engine::RectTransform>> markerList_;
    std::vector<engine::Ref<engine::CanvasGroup>> markerCGList_;
    engine::Ref<engine::Animator> anim_;
    float value_ = 0;
};

// Shows a vane that a camera of its own films.
class Anemoscope : public ComponentEx {
public:
    void setup();
    void release();
    void setDirection(float degrees);
    void destroyed() override { release(); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::Transform> body_;
    engine::Ref<::UI::UIRawImageEx> image_;
    engine::Ref<engine::RenderTexture> texture_;
};

// Counts the number beside it up to a target.
class CountUp : public ComponentEx {
public:
    std::optional<double> playOnAwake; // from there, when it is switched on

    void setTargetValue(Score value, double duration);
    void reset(bool isImmediate);
    Score TargetValue();
    Score CurrentValue(); // none while there is no target
    ::UI::NumericText::Root* NumericText();
    void setColor(engine::Colour colour);

    void created() override;
    void enabled() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void prepare();

    std::vector<engine::Curve> riseRateList_;
    engine::Ref<::UI::NumericText::Root> text_;
    bool isInitialized_ = false;
    double duration_ = 0, timeCount_ = 0, currentValue_ = 0;
    Score targetValue_;
    size_t riseRateIdx_ = 0;
};

// A number, or words where there is none.
class ScoreUI : public ComponentEx {
public:
    void setup(const std::string& unevaluable);
    void setTargetValue(Score value, double duration);
    void setValue(Score value, bool isImmediate);
    CountUp* Coutup() const { return coutup_; }
    void fields(engine::Fields& f) override;

private:
    void show(bool isNumber);

    engine::Ref<::UI::NumericText::Root> num_;
    engine::Ref<::UI::UITextEx> unevaluableText_;
    engine::Ref<CountUp> coutup_;
    engine::Ref<engine::Object> numRoot_, uevRoot_;
};

using Scores = std::vector<engine::Ref<ScoreUI>>; // one for each drive
void showScores(const Scores& scores, const ScoreEvaluation& ranks, const PlayPrm::Drives& drives);

// Titles, and what the drives have brought.
class PerformanceUI : public ComponentEx {
public:
    void setMsg(const GetMsg& getMsg);
    void setShotNumber(int drive);
    void setScore(const ScoreEvaluation& ranks, const PlayPrm::Drives& drives);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> startTitleText_, tapToStartText_, resultTitleText_, resultQuotaText_, maxDistanceText_;
    std::vector<engine::Ref<engine::Object>> shotNumber_;
    engine::Ref<ScoreUI> resultMaxScore_;
    Scores resultScoreList_;
};

// The pause, with the scores so far and the way out.
class PoaseWin : public ComponentEx {
public:
    bool IsPoase() const { return isPoase_; }
    void setup(std::function<void()> onSkip);
    void setMsg(const GetMsg& getMsg);
    void showBtn(bool isShown);
    void refresh(const ScoreEvaluation& ranks, const PlayPrm::Drives& drives);
    void show(bool isShown);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> btnAnim_, windowAnim_;
    engine::Ref<::UI::UITextEx> titleText_, descText_;
    engine::Ref<::UI::UIButtonEx> poaseBtn_, resumeBtn_, skipBtn_;
    Scores scoreList_;
    bool isPoase_ = false;
};

}
