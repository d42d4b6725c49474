#pragma once
#include "base/Hash.h"
#include "core/FSMBase.h"
#include "engine/Object.h"
#include "engine/Stream.h"

namespace Scenario {
class ScenarioPlayer;
class ScenarioPlayerHome;
namespace Character {
class Avatar;
}
}

// What a figure of a scene does by herself.
namespace Scenario::AvatarAnimCtrl {

class Base {
public:
    static constexpr float lookAtLimitY_g = -4; // she doesn't look further down

    bool IsValid = true; // it may act
    explicit Base(ScenarioPlayer& parent) : player_(&parent) {}
    virtual ~Base() = default;
    Base(const Base&) = delete;

    void setValid(bool flag) { IsValid = flag; }
    void setHandle(base::Hash avatarHandle);
    void update();
    virtual void setMotion(const std::string& motion, const std::string& state) = 0; // the state that shows a motion
    virtual bool isCtrl() const { return IsValid; }
    virtual void reset() = 0; // back to standing

protected:
    void playAnim(const std::string& state, float transitionDuration);
    void setLookAtWeight(float ratio, float transDuration);

    StateMachineBase::FSMBase state_;
    engine::Ref<ScenarioPlayer> player_;
    base::Hash avatarHandle_;
    std::shared_ptr<Character::Avatar> avatar_;
    engine::Ref<engine::Object> avatarCenter_;
};

// At home she looks down at a low camera, and comes, goes and changes when the page says so.
class HomeCtrl : public Base {
public:
    enum class Motion { None, Idle, LowCamera, ChangeCostume, FrameIn, FrameOut };

    explicit HomeCtrl(ScenarioPlayerHome& player);
    void setMotion(const std::string& motion, const std::string& state) override; // "idle", "low_camera", …
    void trans(Motion motion);
    void stand() { playAnim(stateOf(Motion::Idle), 0); }
    bool isInMotion() const; // her face does something
    bool isCtrl() const override;
    void reset() override { state_.transition(StateMachineBase::FSMBase::state<&HomeCtrl::stateIdle>(this)); }

private:
    bool isUnderCameraPos() const;
    bool isStill() const;
    const std::string& stateOf(Motion motion) const { return motionList_[size_t(motion)]; }

    int stateIdle(int signal);
    int stateLowCamera(int signal);
    int stateChangeCostume(int signal);
    int stateFrameIn(int signal);
    int stateFrameOut(int signal);

    engine::Ref<ScenarioPlayerHome> homePlayer_;
    std::string motionList_[size_t(Motion::FrameOut) + 1];
};

}
