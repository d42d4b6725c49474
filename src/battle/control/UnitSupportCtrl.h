#pragma once
#include "battle/control/SupportInfo.h"
#include "core/FSMBase.h"
#include "engine/Math.h"
#include "engine/Ref.h"

class UnitBase;

// A supporter's comings and goings: she is called, fights for a while, leaves, and can be called again later.
class UnitSupportCtrl {
public:
    using State = SupportState;
    using SupportInfo = ::SupportInfo;
    struct SupportCtrlSignal {
        static constexpr int Abort = 1;
    };
    struct SetupInfo {
        float activeTime = 0; // below 0: she stays
        float coolTime = 0, coolAddRatio = 0;
        int execLimit = -1;
        engine::Vector3 pos; // beside the current player
    };
    void setup(UnitBase* parent, const SetupInfo& info);
    void setup(float activeTime, int execLimit);

    void start(); // she is called
    void startResidentSupport();
    void abort(bool isAreaChange);
    void forceAbort();
    void debugAbort() { time_ = setup_.activeTime; }
    void update() { fsmState_.update(); }

    const SupportInfo& getSupportInfo();
    bool isResident() const { return setup_.activeTime < 0; }
    bool IsActivePhase() const { return state_ == State::Active; }
    int ActivateCount() const { return activateCount_; }

private:
    int phaseReady(int signal);
    int phaseStart(int signal);
    int phaseActive(int signal);
    int phaseEnd(int signal);
    int phaseAbort(int signal);
    void transitPhaseReady();
    void enter();
    void hide();

    engine::Ref<UnitBase> parentUnit_;
    SetupInfo setup_;
    float time_ = 0, currentCoolTime_ = 0;
    bool request_ = false, resetAreaChange_ = false;
    int activateCount_ = 0, callsLeft_ = -1; // below 0: no limit
    StateMachineBase::FSMBase fsmState_;
    State state_ = State::Ready;
    SupportInfo info_;
};
