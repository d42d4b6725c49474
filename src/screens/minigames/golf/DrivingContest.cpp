#include "screens/minigames/golf/DrivingContest.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/Util.h"
#include "screens/minigames/golf/Course.h"
#include "screens/minigames/golf/Widgets.h"
#include "script/FunctionBinder.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/scenario/Actress_VoiceTableAccessor.h"
#include "tables/scenario/Actress_Voice_SituationTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include <algorithm>
#include <cmath>

COMPONENT(Scenario::MiniGame::TapAction::DrivingContest::Body)

namespace Scenario::MiniGame::TapAction::DrivingContest {

using base::Hash;
using Diagnostics::Error;
using engine::Routine;
using Signal = StateMachineBase::FSMBase::Signal;
using Sound::Player;

// What the animator calls its main states.
enum MainState { MAINSTATE_IDLE = 0, MAINSTATE_START = 10, MAINSTATE_PLAY = 20, MAINSTATE_RESULT = 30 };

Body::Body() = default;

void Body::fields(engine::Fields& f) {
    BodyBase::fields(f);
    f("powerBar_", powerBar_);
    f("spinBar_", spinBar_);
    f("currentScore_", currentScore_);
    f("scoreBoard_", scoreBoard_);
    f("performanceUI_", performanceUI_);
    f("poase_", poase_);
    f("anemoscope_", anemoscope_);
    f("asterisk_", asterisk_);
    f("anim_", anim_);
    f("stageTemplate_", stageTemplate_);
}

// --- the scores of all drives

void Body::ScoreBoard::fields(engine::Fields& f) {
    f("scoreList", scoreList);
    f("anim", anim);
}
void Body::ScoreBoard::setup(const std::string& unevaluable) {
    for (ScoreUI* score : scoreList) score->setup(unevaluable);
}
void Body::ScoreBoard::reset() {
    for (ScoreUI* score : scoreList) score->setValue(0, true);
    playShowEffect(0);
}
void Body::ScoreBoard::setScore(int drive, std::optional<double> score) {
    if (drive < int(scoreList.size())) scoreList[size_t(drive)]->setValue(score, true);
}
void Body::ScoreBoard::playShowEffect(int best) {
    if (anim) anim->setInteger("update", best);
    if (best) Player::playSE("golf_voice_04");
}

// --- set-up

void Body::setup(ScenarioPlayer* player) {
    BodyBase::setup(player);
    stage_ = dynamic_cast<Stage*>(makeStage(stageTemplate_));
    if (!stage_) return; // all of it plays there
    stage_->setup([this] { return IsPoase(); }, [this](engine::Vector3 where) { onLostBall(where); });
    go<&Body::stateIdle>();
    poase_->setup([this] {
        if (player_) player_->skip();
    });
    anemoscope_->setup();
    reset();
}

void Body::delete_() {
    delays_.clear();
    if (stage_) stage_->delete_();
    BodyBase::delete_();
}

void Body::setupMsg() {
    const auto text = [this](std::string_view key) { return getMsg(key); };
    if (currentScore_) currentScore_->setup(text("unevaluable"));
    scoreBoard_.setup(text("unevaluable"));
    performanceUI_->setMsg(text);
    poase_->setMsg(text);
}

bool Body::IsPoase() const { return poase_ && poase_->IsPoase(); }

void Body::reset() {
    if (!stage_) return;
    setEnableInput(false);
    powerBar_->setValue(0);
    spinBar_->setValue(0.5f);
    currentScore_->setTargetValue(0, 0);
    scoreBoard_.reset();
    asterisk_->setActive(false);
    go<&Body::stateIdle>();
    performanceUI_->setShotNumber(0);
    showScores();
}
void Body::showScores() {
    performanceUI_->setScore(scoreEvl_, playPrm_);
    poase_->refresh(scoreEvl_, playPrm_);
}

PlayPrm* Body::driveOf(int index) {
    if (index >= 0 && index < PLAY_COUNT) return &playPrm_[size_t(index)];
    Error::stop("golf: there is no drive " + std::to_string(index));
    return nullptr;
}

static bool isIn(int index, int count, const char* what) {
    if (index >= 0 && index < count) return true;
    Error::stop(std::string("golf: there is no ") + what + " " + std::to_string(index));
    return false;
}

void Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    const auto name = [this](const char* function) { return BinderPrefix() + function; };
    binder.bindSA(name("setEnableInput"), [this](const ScrArg& enabled) { setEnableInput(enabled.Bool()); });
    binder.bindSA(name("setup"), [this](const ScrArg& chara, const ScrArg& handle, const ScrArg& shotTime,
                                        const ScrArg& standby, const ScrArg& swing, const ScrArg& followthrough) {
        avatarSetting_ = {Util::convArgtoHash(chara), Util::convArgtoHash(handle), shotTime.F(),
                          standby.Str().value_or(""), swing.Str().value_or(""),    followthrough.Str().value_or("")};
    });
    binder.bindSA(name("reset"), [this] { reset(); });
    binder.bindSA(name("setScoreEvaluation"),
                  [this](const ScrArg& rank, const ScrArg& threshold) { scoreEvl_.setup(rank.I32(), threshold.F()); });
    binder.bindSA(name("setupFixedPrm"), [this](const ScrArg& azimuth) { effectPrm_.setupFixedPrm(azimuth.F()); });
    binder.bindSA(name("setupShotPrm"), [this](const ScrArg& index, const ScrArg& elevation, const ScrArg& speed,
                                               const ScrArg& drag, const ScrArg& wind, const ScrArg& measureTime,
                                               const ScrArg& lifeTime) {
        if (!effectPrm_.setupShotPrm(index.I32(),
                                     {elevation.F(), speed.F(), drag.F(), wind.F(), measureTime.F(), lifeTime.F()}))
            Error::stop("golf: there is no flight " + std::to_string(index.I32()));
    });
    binder.bindSA(name("setParam"), [this](const ScrArg& index, const ScrArg& base, const ScrArg& powerTime,
                                           const ScrArg& critical, const ScrArg& spotMin, const ScrArg& spotMax,
                                           const ScrArg& spin, const ScrArg& spinTime) {
        if (PlayPrm* drive = driveOf(index.I32()))
            drive->setup(base.F(), powerTime.F(), critical.F(), {spotMin.F(), spotMax.F()}, spin.F(), spinTime.F());
    });
    binder.bindSA(name("setVoiceId"), [this](const ScrArg& index, const ScrArg& voice) {
        if (PlayPrm* drive = driveOf(index.I32())) drive->ShotVoiceId = voice.Str().value_or("");
    });
    binder.bindSA(name("setPowerGauge"), [this](const ScrArg& grade, const ScrArg& from, const ScrArg& to) {
        if (isIn(grade.I32(), PlayPrm::GAUGE_RANGE_COUNT, "grade"))
            for (PlayPrm& drive : playPrm_) drive.GaugeRange[size_t(grade.I32())] = {from.F(), to.F()};
    });
    binder.bindSA(name("setSpinMarker"), [this](const ScrArg& index, const ScrArg& marker, const ScrArg& centre,
                                                const ScrArg& radius, const ScrArg& isVisible) {
        PlayPrm* drive = driveOf(index.I32());
        if (!drive || !isIn(marker.I32(), PlayPrm::SPIN_MARKER_COUNT, "marker")) return;
        drive->SpinMarker[size_t(marker.I32())] = {centre.F(), radius.F()};
        drive->VisibleSpinMarker[size_t(marker.I32())] = isVisible.Bool();
    });
    binder.bindSAE(name("play"), [this] { return play(); });
    binder.bindSA(name("result"), [this](const ScrArg& target) { return result(target.Str().value_or("")); });
    binder.bindSA(name("playMainEffect"), [this](const ScrArg& id) {
        const std::string state = base::toLower(id.Str().value_or(""));
        setMainState(state == "start"    ? MAINSTATE_START
                     : state == "play"   ? MAINSTATE_PLAY
                     : state == "result" ? MAINSTATE_RESULT
                                         : MAINSTATE_IDLE);
    });
    binder.bindSA(name("setCameraFov"), [this](const ScrArg& degrees) {
        if (stage_) stage_->Camera()->setFieldOfView(degrees.F());
    });
    binder.bindSA(name("setSpinTargetVisible"),
                  [this](const ScrArg& isVisible) { spinBar_->setTargetActive(isVisible.Bool()); });
}

const ScrArg* Body::result(std::string target) const {
    target = base::toLower(target);
    if (target == "yard") return ScrArg::ret(PlayPrm::getMaxScore(playPrm_));
    for (int i = 0; i < PLAY_COUNT; ++i)
        if (target == "yard" + std::to_string(i)) return ScrArg::ret(playPrm_[size_t(i)].Score);
    return ScrArg::ret(target == "rank" ? scoreEvl_.getRank(PlayPrm::getMaxEvaluation(playPrm_)) : 0);
}

// --- what is shown

void Body::resetUIParam() {
    const PlayPrm& it = drive();
    powerBar_->setValue(0);
    powerBar_->setCriticalArea(it.CriticalSpot.x, it.CriticalSpot.y, visPowerCritical_);
    for (int i = 0; i < PlayPrm::GAUGE_RANGE_COUNT; ++i)
        powerBar_->setGauge(i, it.GaugeRange[size_t(i)].x, it.GaugeRange[size_t(i)].y);
    spinBar_->setValue(0.5f);
    spinBar_->setTarget(it.SpinTarget);
    for (int i = 0; i < PlayPrm::SPIN_MARKER_COUNT; ++i)
        spinBar_->setMarker(i, it.SpinMarker[size_t(i)].x, it.SpinMarker[size_t(i)].y, it.VisibleSpinMarker[size_t(i)]);
    currentScore_->setTargetValue(0, 0);
    setAnemoscope();
    asterisk_->setActive(false);
}
void Body::setAnemoscope() { anemoscope_->setDirection(PlayPrm::getSpin2WindDirDeg(drive().SpinTarget)); }

void Body::setUIAnimStatus(UIAnimStatus status) {
    if (!anim_) return;
    using enum UIAnimStatus;
    const auto isOne = [status](std::initializer_list<UIAnimStatus> of) {
        return std::ranges::find(of, status) != of.end();
    };
    anim_->setFlag("UI_Anemoscope", isOne({Power, Spin, LevelUp}));
    anim_->setFlag("UI_Power", isOne({Power, LevelUp}));
    anim_->setFlag("UI_Power_critical", status == LevelUp);
    anim_->setFlag("UI_Spin", status == Spin);
    anim_->setFlag("UI_Score", isOne({Power, Spin, Result, LevelUp}));
    anim_->setInteger("UI_CurrentScore", status == Shot ? 1 : status == Result ? 2 : 0);
}

void Body::setMainState(int state) { // shows in this frame
    if (!anim_) return;
    anim_->update(0);
    anim_->setInteger("MainState", state);
    anim_->update(0);
}

void Body::onLostBall(engine::Vector3 where) {
    const auto* canvas = asterisk_ ? engine::Canvas::of(*asterisk_->rect()) : nullptr;
    if (!canvas || !stage_) return;
    engine::RectTransform* mark = asterisk_->rect();
    auto* place = dynamic_cast<engine::RectTransform*>(mark->parent());
    engine::Vector2 at;
    if (!place ||
        !engine::screenToLocal(*place, engine::worldToScreen(where, stage_->Camera()), canvas->worldCamera(), at))
        return;
    const engine::Vector2 edge = (place->size() - mark->size()) / 2; // a miss ends beside the screen
    mark->setLocalPosition({std::clamp(at.x, -edge.x, edge.x), std::clamp(at.y, -edge.y, edge.y), 0});
    asterisk_->setActive(true);
    Player::playSE("golf_se_011");
}

// --- the golfer

void Body::move(const std::string& motion, float seconds) {
    if (player_ && avatarSetting_.handle.value && !motion.empty())
        player_->playAvatarAnim(avatarSetting_.handle, base::hashName(motion), seconds, 0);
}

int Body::playVoice(Hash who, const std::string& voice) {
    const auto characters = Singleton<Chara_BaseTableAccessor>::Instance();
    const auto actresses = Singleton<ActressTableAccessor>::Instance();
    if (!Singleton<Actress_VoiceTableAccessor>::Instance()->containsKeyHash(who)) {
        if (characters->containsKeyHash(who))
            who = characters->getExActressId(who);
        else if (actresses->containsKeyHash(who))
            who = actresses->getDefaultExId(who);
        else if (!Singleton<Actress_Voice_SituationTableAccessor>::Instance()->containsKeyHash(who))
            Error::warn("");
    }
    const auto voices = Sound::MirelVoicePlayer::Instance();
    return voices ? voices->playVoice(who, Sound::MirelVoicePlayer::AssetType::Scenario, voice, -1) : -1;
}

// --- the course of a play

Routine Body::play() {
    if (!stage_) co_return;
    isPlay_ = true;
    playIdx_ = 0;
    go<&Body::stateStart>();
    while (isPlay_) co_await engine::nextFrame();
    setEnableInput(false);
    if (anim_) anim_->setFlag("fade", false);
}

void Body::eachUpdate() {
    if (IsPoase() && isBackTapped()) poase_->show(false);
    if (!stage_ || IsPoase()) return;
    if (isPlay_ && isNextTapped()) isTapped_ = true;
    fsm_.update();
}
void Body::later(double seconds, std::function<void()> act) {
    delays_.add(engine::timer(seconds).subscribe([act = std::move(act)](int64_t) { act(); }));
}

int Body::stateIdle(int signal) {
    if (signal != Signal::ENTER) return 0;
    stage_->reset();
    visPowerCritical_ = false;
    resetUIParam();
    setEnableInput(false);
    setUIAnimStatus(UIAnimStatus::AllHide);
    return 0;
}

int Body::stateStart(int signal) {
    if (signal == Signal::ENTER) {
        resetUIParam();
        performanceUI_->setShotNumber(playIdx_);
        stage_->setBallVisible(true);
        poase_->refresh(scoreEvl_, playPrm_);
        poase_->showBtn(true);
        setEnableInput(true);
        stateTime_ = 0;
        stateNextWait_ = isTapped_ = false;
        if (avatarSetting_.cbaseId.value && !drive().ShotVoiceId.empty())
            playVoice(avatarSetting_.cbaseId, drive().ShotVoiceId);
        stateEffectWait_ = true;
        if (anim_) anim_->setInteger("MainState", MAINSTATE_PLAY);
        setUIAnimStatus(UIAnimStatus::Power);
        if (anim_) anim_->setFlag("fade", false);
        later(0.25, [this] { stateEffectWait_ = false; });
        move(avatarSetting_.animStandbyId, 0.4f);
    }
    if (signal == Signal::EXECUTE && !stateEffectWait_ && isTapped_) {
        if (anim_) anim_->setInteger("MainState", MAINSTATE_IDLE);
        isTapped_ = false;
        go<&Body::stateAction0>();
    }
    return 0;
}

// The power. Time goes on behind a change of state, so that the next one begins with this frame's.
int Body::stateAction0(int signal) {
    if (signal == Signal::EXIT) setEnableInput(false);
    if (signal == Signal::ENTER) {
        stateTime_ = 0;
        stateEffectWait_ = stateNextWait_ = isTapped_ = false;
        setEnableInput(true);
        setUIAnimStatus(UIAnimStatus::Power);
    }
    if (signal != Signal::EXECUTE) return 0;
    if (stateNextWait_) {
        if (stateTime_ >= 0.5f) go<&Body::stateAction1>();
    } else if (isTapped_) {
        decidePower();
        stateNextWait_ = true;
        stateTime_ = 0;
        return 0;
    } else {
        const float rate = PMath::Statics::divSafe(stateTime_, drive().PowerGaugeSpeed);
        powerBar_->setValue(engine::clamp01(rate));
        if (rate >= 1) {
            stateTime_ = 0;
            return 0;
        }
    }
    stateTime_ += engine::Time::delta();
    return 0;
}

void Body::decidePower() {
    static constexpr const char* feedback[] = {"Perforeance_GaugeResult_good", "Perforeance_GaugeResult_nice",
                                               "Perforeance_GaugeResult_great", "Perforeance_GaugeResult_critical"};
    const float value = powerBar_->Value();
    powerBar_->playDecisionEffect();
    drive().setPowerValue(value);
    const int grade = drive().calcPowerGaugeRank(value);
    if (anim_ && grade >= 0) anim_->setTrigger(feedback[grade]);
    Player::playSE(grade == 3 ? "golf_se_004" : "golf_se_003");
}

static float pingPong(float t) {
    t -= 2 * std::floor(t / 2);
    return 1 - std::abs(t - 1);
}

// The spin.
int Body::stateAction1(int signal) {
    if (signal == Signal::EXIT) setEnableInput(false);
    if (signal == Signal::ENTER) {
        stateTime_ = 0;
        stateEffectWait_ = stateNextWait_ = isTapped_ = false;
        setEnableInput(true);
        setAnemoscope();
        setUIAnimStatus(UIAnimStatus::Spin);
        spinBar_->playMarkerEffect();
    }
    if (signal != Signal::EXECUTE) return 0;
    if (stateNextWait_) {
        if (stateTime_ >= 0.5f) go<&Body::stateShot>();
    } else if (isTapped_) {
        decideSpin();
        stateNextWait_ = true;
        stateTime_ = 0;
        return 0;
    } else {
        spinBar_->setValue(pingPong(PMath::Statics::divSafe(stateTime_, drive().SpinGaugeSpeed) + 0.5f));
    }
    stateTime_ += engine::Time::delta();
    return 0;
}

void Body::decideSpin() {
    static constexpr const char* feedback[] = {"Perforeance_GaugeResult_nice", "Perforeance_GaugeResult_great",
                                               "Perforeance_GaugeResult_critical"};
    poase_->showBtn(false);
    const float value = spinBar_->Value();
    const int grade = drive().calcSpinGaugeRank(value);
    if (anim_ && grade >= 0) anim_->setTrigger(feedback[grade]);
    Player::playSE("golf_se_003");
    spinBar_->playDecisionEffect();
    drive().SpinValue = value;
}

int Body::stateShot(int signal) {
    if (signal == Signal::ENTER) {
        stateTime_ = 0;
        stateEffectWait_ = stateNextWait_ = isTapped_ = false;
        drive().calcScore();
        setUIAnimStatus(UIAnimStatus::Shot);
        poase_->showBtn(false);
        move(avatarSetting_.animSwingId, 0.1f);
    }
    if (signal != Signal::EXECUTE) return 0;
    if (stateTime_ >= avatarSetting_.shotTime) {
        launch();
        go<&Body::stateActionEnd>();
    }
    stateTime_ += engine::Time::delta();
    return 0;
}

void Body::launch() {
    const int rank = scoreEvl_.getRank(drive().Evaluation);
    effectPrm_.setupPlayPrm(drive(), rank);
    const EffectPrm::Flight& flight = effectPrm_.flight;
    stage_->launch({{flight.ElevationAngle, -effectPrm_.AzimuthAngle, 0},
                    flight.InitialVelocity,
                    flight.Drag,
                    flight.WindPower,
                    PlayPrm::getSpin2WindDirRad(drive().SpinValue),
                    flight.LifeTime,
                    rank});
    stage_->setBallVisible(false);
    currentScore_->setTargetValue(effectPrm_.isFore ? EffectPrm::ForeScore() : drive().Score, flight.MeasureTime);
    Player::playSE(rank >= 2 ? "golf_se_006" : "golf_se_007");
    Player::playSE(rank <= 1 ? "golf_se_010" : rank == 2 ? "golf_se_009" : "golf_se_008");
}

int Body::stateActionEnd(int signal) {
    if (signal == Signal::ENTER) {
        stateTime_ = 0;
        stateEffectWait_ = true;
        stateNextWait_ = false;
        later(1, [this] {
            const int rank = scoreEvl_.getRank(drive().Evaluation);
            if (rank == 0 || rank >= 3) Player::playSE(rank == 0 ? "golf_voice_02" : "golf_voice_01");
            stateEffectWait_ = false;
        });
    }
    if (signal != Signal::EXECUTE || stateEffectWait_) return 0;
    const Score target = currentScore_->Coutup()->TargetValue(), current = currentScore_->Coutup()->CurrentValue();
    if (!target || !current || *target > *current) return 0;
    if (effectPrm_.isFore) currentScore_->setTargetValue({}, 0);
    stage_->reset();
    go<&Body::stateResult>();
    return 0;
}

int Body::stateResult(int signal) {
    if (signal == Signal::ENTER) {
        stateTime_ = 0;
        stateEffectWait_ = stateNextWait_ = false;
        showResult();
    }
    if (signal == Signal::EXIT && ++playIdx_ >= PLAY_COUNT) {
        playIdx_ = 0;
        isPlay_ = false;
    }
    if (signal != Signal::EXECUTE) return 0;
    if (!stateNextWait_ && stateTime_ >= 2) {
        stateNextWait_ = true;
        if (anim_) anim_->setFlag("fade", true);
        later(0.25, [this] { goOn(); });
    }
    stateTime_ += engine::Time::delta();
    return 0;
}

void Body::showResult() {
    setEnableInput(false);
    asterisk_->setActive(false);
    const float score = drive().Score;
    scoreBoard_.setScore(playIdx_, effectPrm_.isFore ? Score() : double(score));
    showScores();
    Player::playSE("golf_se_012");
    setUIAnimStatus(UIAnimStatus::Result);
    const bool isBeaten = std::ranges::any_of(playPrm_, [score](const PlayPrm& other) { return other.Score > score; });
    scoreBoard_.playShowEffect(!effectPrm_.isFore && !isBeaten && playIdx_ >= 1 ? playIdx_ + 1 : 0);
    move(avatarSetting_.animFollowthroughId, 0.1f);
}

void Body::goOn() {
    if (playIdx_ + 1 >= PLAY_COUNT) return go<&Body::stateIdle>();
    if (!drive().IsPowerHighRank || visPowerCritical_) return go<&Body::stateStart>();
    visPowerCritical_ = true;
    go<&Body::stateLevelUp>();
}

int Body::stateLevelUp(int signal) {
    if (signal == Signal::ENTER) {
        resetUIParam();
        stage_->setBallVisible(true);
        stateTime_ = 0;
        setEnableInput(false);
        if (anim_) anim_->setFlag("fade", false);
        setUIAnimStatus(UIAnimStatus::LevelUp);
        stateEffectWait_ = false;
    }
    if (signal != Signal::EXECUTE) return 0;
    if (!stateEffectWait_ && stateTime_ >= 2) go<&Body::stateStart>();
    stateTime_ += engine::Time::delta();
    return 0;
}

}
