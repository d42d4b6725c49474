// Bodies for what is still to come in this room, so that others can call it.
#include "battle/shots/AttackBase.h"
#include "battle/shots/FunnelCtrl.h"
#include "core/Singleton.h"
#include "tables/CombopatternTableAccessor.h"

COMPONENT(FunnelCtrl)

engine::Routine FunnelCtrl::executeTrigger(ShotDefine::Trigger trigger) {
    trigger.callback(trigger.parent, *trigger.evt, trigger.bullet);
    co_return;
}

void AttackBase::setupCombo(const std::string& comboId) {
    const auto table = Singleton<CombopatternTableAccessor>::Instance();
    // Pointers handed out by getNextComboPattern end here, so none may be kept across a setup.
    patterns_.clear();
    // The first row, such as "x_0" for the id "x", tells the length of the whole combo.
    const int count = int(table->getCommandMax(comboId + "_0"));
    for (int i = 0; i < count; i++) {
        const std::string row = comboId + "_" + std::to_string(i);
        // Stops at the first gap instead of passing over it, so that a pattern's place in
        // patterns_ stays its row number, which enableInput refers to.
        if (!table->containsKey(row)) break;
        patterns_.push_back({.commandType = AttackCommandType(table->getCommandType(row)),
                             .step = table->getStep(row) == 1,
                             .chaseDist = table->getChaseDist(row),
                             .attackRange = table->getAttackRange(row),
                             .attackCamera = table->getAttackCamera(row).toArray(),
                             .enableInput = table->getEnableInput(row).toArray()});
    }
}

const ComboPattern* AttackBase::getNextComboPattern(AttackInputDir dir) const {
    if (patterns_.empty() || size_t(dir) >= patterns_.front().enableInput.size()) return nullptr;
    // 0 means that nothing follows: with enableInput {0, 2}, direction 0 gives null and direction
    // 1 gives patterns_[2], provided that three patterns were loaded.
    const auto next = size_t(patterns_.front().enableInput[size_t(dir)]);
    return next > 0 && next < patterns_.size() ? &patterns_[next] : nullptr;
}
