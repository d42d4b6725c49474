/*
 * Runs the root task update by update and starts it afresh whenever it ends or an interrupt comes.
 * An interrupt drops the queued touches and then holds the pilot for its delay.
 */
#include "battle/control/ai/AIRoot.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/ai/RootTask.h"

namespace BattleAI {

using InterruptType = AIParameter::InterruptType;

AIRoot::AIRoot(UnitBase& unit) : param_(unit), rootTask_(std::make_unique<RootTask>(*this)) {
    updater_.regist(rootTask_.get());
    if (unit.MainCtrl())
        interrupts_ = unit.MainCtrl()->onInterruptAsObservable().subscribe(
            [this](const UnitMainCtrl::AIInterrupt&) { interrupt(InterruptType::Flick, 0.3f); });
}
AIRoot::~AIRoot() = default;

void AIRoot::update(float deltaT) {
    if (isWaiting_) {
        waitTime_ -= deltaT;
        if (waitTime_ > 0) return;
        isWaiting_ = false;
        updater_.regist(rootTask_.get());
        // The root runs from the next update on, so even a delay of 0 costs one.
        return;
    }
    param_.Map.update();
    const bool isRunning = updater_.update(deltaT);
    // The tick itself may have called interrupt, which has already registered the root anew.
    if (!isRunning && !isWaiting_) decideAnew();
}

void AIRoot::decideAnew() {
    if (MouseCtrl* touch = param_.Unit.getActiveMouseCtrl()) touch->clearQueue();
    updater_.regist(rootTask_.get());
}

void AIRoot::interrupt(InterruptType type, float delay) {
    param_.Interrupt = type;
    waitTime_ = delay;
    decideAnew();
    isWaiting_ = true;
}

}
