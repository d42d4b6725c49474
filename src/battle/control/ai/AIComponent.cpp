/*
 * Owns a unit's auto-pilot and advances it while a battle is in action. setup must come first,
 * since the root it builds is what the update and the level reset work on; before that, and after
 * destroyed, both pass the component over.
 */
#include "battle/control/ai/AIComponent.h"
#include "battle/Battle.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/ai/AIRoot.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

COMPONENT(BattleAI::AIComponent)

namespace BattleAI {

AIComponent::AIComponent() = default;
AIComponent::~AIComponent() = default;

void AIComponent::setup(UnitBase* unit) {
    self_ = unit;
    aiRoot_ = std::make_unique<AIRoot>(*unit);
}
void AIComponent::destroyed() { aiRoot_.reset(); }

void AIComponent::forceResetLevel(int level) {
    for (AIComponent* each : engine::Object::findAll<AIComponent>())
        if (each->aiRoot_) each->aiRoot_->Param().Level = AILevelParameter::create(level);
}

void AIComponent::eachUpdate() {
    const Battle* battle = Battle::Instance();
    if (!isAIRunning_g_ || !aiRoot_ || !self_ || !battle || !battle->IsinBattle() || !battle->IsInAction()) return;
    const MouseCtrl* touch = self_->isCurrentPlayer() ? self_->getMouseCtrl() : nullptr;
    // Outside emulate mode the pilot is not advanced at all, so its waits and timers stand still
    // too.
    if (touch && touch->EmulateMode()) aiRoot_->update(Common::AppTime::DeltaTime());
}

}
