#pragma once
#include "core/FSMBase.h"
#include "engine/Stream.h"
#include "engine/animation/Animator.h"
#include "screens/minigames/golf/Drives.h"
#include "screens/minigames/tap/TapAction.h"

// Three drives from a tee: one tap for the power, one for the spin, and the ball flies for them.
namespace Scenario::MiniGame::TapAction::DrivingContest {

class Anemoscope;
class PerformanceUI;
class PoaseWin;
class PowerBar;
class ScoreUI;
class SpinBar;
class Stage;

class Body : public BodyBase {
public:
    Body();
    void setup(ScenarioPlayer* player) override;
    void delete_() override;
    void setupMsg() override;
    std::string BindName() const override { return "MiniGame_TapAction_DrivingContest"; }
    std::string BinderPrefix() const override { return "golf_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    bool IsPoase() const;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    enum class UIAnimStatus { AllHide, Power, Spin, Shot, Result, LevelUp };
    struct AvatarSetting {
        base::Hash cbaseId, handle;
        float shotTime = 0; // from the begin of her swing to the ball
        std::string animStandbyId, animSwingId, animFollowthroughId;
    };
    // One score for each drive.
    struct ScoreBoard {
        std::vector<engine::Ref<ScoreUI>> scoreList;
        engine::Ref<engine::Animator> anim;
        void setup(const std::string& unevaluable);
        void reset();
        void setScore(int drive, std::optional<double> score);
        void playShowEffect(int best); // the drive from 1 on; 0: none
        void fields(engine::Fields& f);
    };

    using State = int (Body::*)(int);
    template <State state>
    void go() {
        fsm_.transition(StateMachineBase::FSMBase::state<state>(this));
    }
    int stateIdle(int signal);
    int stateStart(int signal);
    int stateAction0(int signal);
    int stateAction1(int signal);
    int stateShot(int signal);
    int stateActionEnd(int signal);
    int stateResult(int signal);
    int stateLevelUp(int signal);

    PlayPrm& drive() { return playPrm_[size_t(playIdx_)]; }
    PlayPrm* driveOf(int index);
    void reset();
    engine::Routine play();
    void resetUIParam();
    void setAnemoscope();
    void setUIAnimStatus(UIAnimStatus status);
    void setMainState(int state);
    void showScores();
    void move(const std::string& motion, float seconds); // her
    int playVoice(base::Hash who, const std::string& voice);
    void decidePower();
    void decideSpin();
    void launch();
    void showResult();
    void goOn();
    void onLostBall(engine::Vector3 where);
    const ScrArg* result(std::string target) const;
    void later(double seconds, std::function<void()> act);

    engine::Ref<PowerBar> powerBar_;
    engine::Ref<SpinBar> spinBar_;
    engine::Ref<ScoreUI> currentScore_;
    ScoreBoard scoreBoard_;
    engine::Ref<PerformanceUI> performanceUI_;
    engine::Ref<PoaseWin> poase_;
    engine::Ref<Anemoscope> anemoscope_;
    engine::Ref<engine::Object> asterisk_; // where the ball was lost
    engine::Ref<engine::Animator> anim_;
    engine::Ref<engine::Object> stageTemplate_;

    StateMachineBase::FSMBase fsm_;
    engine::Ref<Stage> stage_;
    AvatarSetting avatarSetting_;
    PlayPrm::Drives playPrm_;
    EffectPrm effectPrm_;
    ScoreEvaluation scoreEvl_;
    int playIdx_ = 0;
    bool visPowerCritical_ = false; // after a strong drive
    bool isPlay_ = false, stateEffectWait_ = false, stateNextWait_ = false;
    float stateTime_ = 0;
    engine::Composite delays_; // they run on through a pause
};

}
