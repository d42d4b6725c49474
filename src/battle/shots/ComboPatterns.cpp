/*
 * Turns the rows of the combo table into the command list that an attack steps through.
 * getComboPatterns() builds the row names from the combo's id and a running number, and read()
 * converts one row into a ComboPattern. The first row also tells how many rows to try.
 */
#include "battle/shots/ComboPatterns.h"
#include "tables/battle/CombopatternTableAccessor.h"

using Table = MsgPackTable::CombopatternTableAccessorBase;

static ComboPattern read(const Table& acc, const std::string& row) {
    ComboPattern pattern;
    pattern.commandId = int(acc.getCommandId(row));
    pattern.commandType = AttackCommandType(acc.getCommandType(row));
    pattern.commandMax = int(acc.getCommandMax(row));
    pattern.motionId = acc.getMotionId(row);
    pattern.varId = acc.getVarId(row);
    // Just 1 counts as a step here, while skipDashState below takes any number but 0.
    pattern.step = acc.getStep(row) == 1;
    pattern.stamina = acc.getStamina(row);
    for (float next : acc.getEnableInput(row).toArray()) pattern.enableInput.push_back(int(next));
    pattern.attackRange = acc.getAttackRange(row);
    pattern.notApproachRange = acc.getNotApproachRange(row);
    pattern.stopRange = acc.getStopRange(row);
    pattern.exitTimeRatio = acc.getExitTimeRatio(row);
    pattern.skipDashState = acc.getSkipDashState(row) != 0;
    pattern.startChaseAnimRatio = acc.getStartChaseAnimRatio(row);
    pattern.chaseDist = acc.getChaseDist(row);
    pattern.chaseSpeed = acc.getChaseSpeed(row);
    pattern.skillStart = acc.getSkillStart(row);
    pattern.skillEnd = acc.getSkillEnd(row);
    pattern.skillId = acc.getSkillId(row);
    pattern.attackCamera = acc.getAttackCamera(row).toArray();
    pattern.justAttack = acc.getJustAttack(row).toArray();
    pattern.justStep = acc.getJustStep(row).toArray();
    pattern.counterParams = acc.getCounterParams(row).toArray();
    pattern.triggerSetId = acc.getTriggerSetId(row);
    pattern.extendCommandId = acc.getExtendCommandId(row);
    return pattern;
}

// A missing row moves the later ones up.
ComboPatterns ComboPatternExtension::getComboPatterns(const Table& acc, const std::string& comboId) {
    ComboPatterns combo;
    // Row 0 is tried first, since its commandMax sets the limit for the rest. With a commandMax of
    // 4 the rows _0 to _3 are tried. If row 0 is missing the list is still empty, so the loop ends
    // and the combo has no commands.
    for (int i = 0; i == 0 || (!combo.patternList.empty() && i < combo.patternList.front().commandMax); ++i) {
        const std::string row = comboId + "_" + std::to_string(i);
        if (acc.containsKey(row)) combo.patternList.push_back(read(acc, row));
    }
    return combo;
}
