#pragma once
#include "engine/Object.h"
#include <functional>
#include <memory>

class UnitBase;
namespace Common {
class EffectBody;
}

enum class ChargeState : int { None, Start, Charge, Complete, Keep, Release, Reset };

// The time for which a shot is charged. It fires nothing: who listens here and who reads its state does.
class UnitChargeCtrl : public engine::Component {
public:
    using ChargeState = ::ChargeState;

    UnitChargeCtrl();
    ~UnitChargeCtrl() override;
    void setup();
    void resetChargeEffectNode(bool isSpWeapon);

    void chargeStart();
    void chargeStart(float inputSec); // held for so long
    void requestChargeKeep();
    void requestChargeRelease();
    bool chargeRelease(); // false: it wasn't complete, and is reset
    void requestChargeReset() { nextChargeState_ = ChargeState::Reset; }
    void setChargeState(ChargeState state) { nextChargeState_ = state; }
    bool EnableCharge() const { return isEnableCharge_; }
    void EnableCharge(bool enable);

    void setChargeStartSec(float sec) { chargeStartSec_ = sec; }
    void setChargeCompleteSecMax(float sec);
    void setChargeJust(float keepTime, float rangeMin, float rangeMax); // of the keep time, 0 to 1
    void resetChargeJust();
    void setAttributeSe(uint8_t attribute2nd);

    ChargeState getChargeState() const { return chargeState_; }
    bool isHalfCharge() const;
    float getChargeRatio() const;
    float getChargeResetRatio() const;
    float getChargeCompleteSec() const { return chargeCompleteSecMax_; }
    float getChargeCompleteCourse() const { return chargeCompleteTime_; }
    bool isChargeJust() const;

    // Listeners, in the order in which they came. They may clear the lists while they are called.
    using Listener = std::function<void()>;
    using TriggerListener = std::function<void(bool trigger)>; // true in the first frame of the state
    void onChargeStart(Listener listener);
    void onChargeComplete(TriggerListener listener);
    void onChargeKeep(TriggerListener listener);
    void onChargeRelease(Listener listener);
    void onChargeReset(Listener listener);
    void clearEvents();

    void update();

    void loaded() override;
    void started() override;
    void eachUpdate() override;

    bool IsBuffParamDirty = false;

private:
    class ChargeEffectCtrl;
    void updateBuffParams();
    void updateCharge();
    void enterState(ChargeState state);

    template <class F>
    struct Listeners;
    struct Events;

    engine::Ref<UnitBase> parentUnit_;
    bool isEnableCharge_ = true;
    ChargeState chargeState_ = ChargeState::None, nextChargeState_ = ChargeState::None;
    std::unique_ptr<Events> events_;
    float chargeStartSec_ = 0.5f, chargeCompleteSecMax_ = 0.75f, baseChargeCompleteSecMax_ = 0.75f;
    float chargeCompleteSec_ = 0.25f, chargeCompleteTime_ = 0, chargeKeepSec_ = 0;
    float chargeKeepResetSec_ = 1, chargeKeepResetDefault_ = 1;
    float justBegin_ = 0, justEnd_ = 0;
    std::vector<std::unique_ptr<ChargeEffectCtrl>> effectCtrl_;
    int seHandleCharge_ = -1, seHandleChargeAttr_ = -1;
    std::string attrSeId_;
};
