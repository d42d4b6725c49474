#include "screens/minigames/golf/Widgets.h"
#include "core/Diagnostics.h"
#include "core/time/TimerStatics.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Texture.h"
#include "engine/widgets/Canvas.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::PowerBar)
COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::SpinBar)
COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::Anemoscope)
COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::CountUp)
COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::ScoreUI)
COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::PerformanceUI)
COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::PoaseWin)

namespace Scenario::MiniGame::TapAction::DrivingContest {

using engine::RectTransform, engine::Vector2;

static void fire(engine::Animator* anim, const char* trigger) {
    if (anim) anim->setTrigger(trigger);
}

// --- power

void PowerBar::fields(engine::Fields& f) {
    f("bar_", bar_);
    f("area_", area_);
    f("criticalArea_", criticalArea_);
    f("criticalCG_", criticalCG_);
    f("areaList_", areaList_);
    f("anim_", anim_);
}

static void placeBetween(RectTransform& area, const RectTransform& whole, float from, float to) {
    const float height = whole.size().y;
    area.setAnchoredPosition({0, height * from});
    area.setSizeDelta({area.sizeDelta().x, height * (to - from)});
}

void PowerBar::setValue(float value) {
    value_ = value;
    bar_->setAnchoredPosition({0, area_->size().y * value});
}
void PowerBar::setCriticalArea(float from, float to, bool isVisible) {
    placeBetween(*criticalArea_, *area_, from, to);
    criticalCG_->setAlpha(isVisible ? 1 : 0);
}
void PowerBar::setGauge(int grade, float from, float to) {
    if (grade >= 0 && grade < int(areaList_.size())) placeBetween(*areaList_[size_t(grade)], *area_, from, to);
}
void PowerBar::playDecisionEffect() { fire(anim_, "Decision"); }

// --- spin

void SpinBar::fields(engine::Fields& f) {
    f("bar_", bar_);
    f("target_", target_);
    f("area_", area_);
    f("markerList_", markerList_);
    f("markerCGList_", markerCGList_);
    f("anim_", anim_);
}

void SpinBar::setValue(float value) {
    value_ = value;
    bar_->setAnchoredPosition({area_->size().x * value, 0});
}
void SpinBar::setTarget(float value) {
    if (target_) target_->setAnchoredPosition({area_->size().x * value, 0});
}
void SpinBar::setTargetActive(bool isActive) {
    if (target_) target_->object()->setActive(isActive);
}
void SpinBar::setMarker(int marker, float centre, float radius, bool isVisible) {
    if (marker < 0 || marker >= int(markerList_.size())) return;
    const float width = area_->size().x;
    RectTransform& rect = *markerList_[size_t(marker)];
    rect.setAnchoredPosition({width * centre, 0});
    rect.setSizeDelta({2 * width * radius, 2 * width * radius});
    if (marker < int(markerCGList_.size())) markerCGList_[size_t(marker)]->setAlpha(isVisible ? 1 : 0);
}
void SpinBar::playMarkerEffect() { fire(anim_, "In"); }
void SpinBar::playDecisionEffect() { fire(anim_, "Decision"); }

// --- wind

void Anemoscope::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("body_", body_);
    f("image_", image_);
}

void Anemoscope::setup() {
    release();
    const Vector2 size = image_->rectTransform()->size();
    texture_ = new engine::RenderTexture(int(size.x), int(size.y));
    texture_->setName("AnemoscopeTexture");
    image_->setTexture(texture_.get());
    camera_->setTarget(texture_.get());
}
void Anemoscope::release() {
    if (!texture_) return;
    if (image_) image_->setTexture(nullptr);
    if (camera_) camera_->setTarget(nullptr);
    std::exchange(texture_, nullptr)->release();
}
void Anemoscope::setDirection(float degrees) {
    if (body_) body_->setLocalRotation(engine::Quaternion::euler(0, degrees, 0));
}

// --- a number that counts up

void CountUp::fields(engine::Fields& f) { f("riseRateList_", riseRateList_); }
void CountUp::created() {
    if (!isInitialized_) prepare();
}

void CountUp::prepare() {
    isInitialized_ = true;
    text_ = get<::UI::NumericText::Root>();
    if (text_ && text_->Value()) targetValue_ = *text_->Value() + 0.5; // so that the first target counts as a new one
    currentValue_ = targetValue_.value_or(0);
}

void CountUp::setTargetValue(Score value, double duration) {
    if (!isInitialized_) prepare();
    if (value == targetValue_) return;
    targetValue_ = value;
    duration_ = duration;
    riseRateIdx_ = riseRateList_.empty() ? 0 : size_t(engine::Random::range(0, int(riseRateList_.size())));
    if (duration <= 0) return reset(true);
    if (!value) duration_ = 0;
    if (text_) text_->setValue(value ? Score(currentValue_) : std::nullopt);
}

void CountUp::reset(bool isImmediate) {
    duration_ = 0;
    currentValue_ = targetValue_.value_or(0);
    if (text_) text_->setValue(targetValue_, isImmediate);
}

Score CountUp::TargetValue() {
    if (!isInitialized_) prepare();
    return targetValue_;
}
Score CountUp::CurrentValue() { return TargetValue() ? Score(currentValue_) : std::nullopt; }
::UI::NumericText::Root* CountUp::NumericText() {
    if (!isInitialized_) prepare();
    return text_;
}
void CountUp::setColor(engine::Colour colour) {
    if (NumericText()) text_->setColour(colour);
}

void CountUp::enabled() {
    if (!playOnAwake) return;
    const Score target = TargetValue();
    setTargetValue(playOnAwake, duration_);
    setTargetValue(target, 0);
}

void CountUp::eachUpdate() {
    const double dt = Timer::Statics::fixedDeltaT(2, false);
    if (!targetValue_ || duration_ <= 0) {
        timeCount_ = 0;
        return;
    }
    timeCount_ += dt;
    const double share = timeCount_ / duration_;
    const bool isOver = share > 1;
    const double rate = isOver                                ? 1
                        : riseRateIdx_ < riseRateList_.size() ? riseRateList_[riseRateIdx_].evaluate(float(share))
                                                              : share;
    if (isOver) duration_ = timeCount_ = 0;
    currentValue_ = *targetValue_ * rate;
    if (text_) text_->setValue(currentValue_);
}

// --- a score

void ScoreUI::fields(engine::Fields& f) {
    f("num_", num_);
    f("unevaluableText_", unevaluableText_);
    f("coutup_", coutup_);
    f("numRoot_", numRoot_);
    f("uevRoot_", uevRoot_);
}

void ScoreUI::setup(const std::string& unevaluable) {
    if (unevaluableText_) unevaluableText_->setText(unevaluable);
}
void ScoreUI::show(bool isNumber) {
    if (numRoot_) numRoot_->setActive(isNumber);
    if (uevRoot_) uevRoot_->setActive(!isNumber);
}
void ScoreUI::setTargetValue(Score value, double duration) {
    if (coutup_) coutup_->setTargetValue(value, duration);
    show(value.has_value());
}
void ScoreUI::setValue(Score value, bool isImmediate) {
    if (num_) num_->setValue(value, isImmediate);
    show(value.has_value());
}

void showScores(const Scores& scores, const ScoreEvaluation& ranks, const PlayPrm::Drives& drives) {
    for (size_t i = 0; i < scores.size() && i < drives.size(); ++i) {
        const PlayPrm& drive = drives[i];
        const bool isMiss = drive.Evaluation >= 0 && ranks.getRank(drive.Evaluation) == 0;
        scores[i]->setValue(isMiss ? Score() : drive.Evaluation < 0 ? 0.0 : double(drive.Score), true);
    }
}

// --- titles and results

void PerformanceUI::fields(engine::Fields& f) {
    f("startTitleText_", startTitleText_);
    f("tapToStartText_", tapToStartText_);
    f("resultTitleText_", resultTitleText_);
    f("resultQuotaText_", resultQuotaText_);
    f("maxDistanceText_", maxDistanceText_);
    f("shotNumber_", shotNumber_);
    f("resultMaxScore_", resultMaxScore_);
    f("resultScoreList_", resultScoreList_);
}

void PerformanceUI::setMsg(const GetMsg& getMsg) {
    const auto write = [&](::UI::UITextEx* text, const char* key) {
        if (text) text->setText(getMsg(key));
    };
    write(startTitleText_, "startTitle");
    write(tapToStartText_, "tapToStart");
    write(resultTitleText_, "resultTitle");
    write(resultQuotaText_, "resultQuota");
    write(maxDistanceText_, "maxDistance");
    for (ScoreUI* score : resultScoreList_) score->setup(getMsg("unevaluable"));
    if (resultMaxScore_) resultMaxScore_->setup(getMsg("unevaluable"));
}
void PerformanceUI::setShotNumber(int drive) {
    for (int i = 0; i < int(shotNumber_.size()); ++i) shotNumber_[size_t(i)]->setActive(i == drive);
}
void PerformanceUI::setScore(const ScoreEvaluation& ranks, const PlayPrm::Drives& drives) {
    showScores(resultScoreList_, ranks, drives);
    if (!resultMaxScore_) return;
    const float best = PlayPrm::getMaxEvaluation(drives);
    const bool isMiss = best >= 0 && ranks.getRank(best) == 0;
    resultMaxScore_->setValue(isMiss ? Score() : best < 0 ? 0.0 : double(PlayPrm::getMaxScore(drives)), true);
}

// --- the pause

void PoaseWin::fields(engine::Fields& f) {
    f("btnAnim_", btnAnim_);
    f("windowAnim_", windowAnim_);
    f("titleText_", titleText_);
    f("descText_", descText_);
    f("poaseBtn_", poaseBtn_);
    f("resumeBtn_", resumeBtn_);
    f("skipBtn_", skipBtn_);
    f("scoreList_", scoreList_);
}

void PoaseWin::setup(std::function<void()> onSkip) {
    poaseBtn_->onClick.add([this] { show(true); });
    resumeBtn_->onClick.add([this] { show(false); });
    skipBtn_->onClick.add([onSkip = std::move(onSkip)] {
        if (onSkip) onSkip();
    });
}
void PoaseWin::show(bool isShown) {
    isPoase_ = isShown;
    if (windowAnim_) windowAnim_->setFlag("Show", isShown);
}

void PoaseWin::setMsg(const GetMsg& getMsg) {
    if (titleText_) titleText_->setText(getMsg("poaseTitle"));
    if (descText_) descText_->setText(getMsg("startTitle"));
    resumeBtn_->setLabel(getMsg("poaseResume"));
    skipBtn_->setLabel(getMsg("poaseSkip"));
    for (ScoreUI* score : scoreList_) score->setup(getMsg("unevaluable"));
}
void PoaseWin::showBtn(bool isShown) {
    if (btnAnim_) btnAnim_->setFlag("Show", isShown);
}
void PoaseWin::refresh(const ScoreEvaluation& ranks, const PlayPrm::Drives& drives) {
    showScores(scoreList_, ranks, drives);
}

}
