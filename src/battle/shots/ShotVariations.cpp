// Skills change which events a command has, replace the whole weapon, and reach farther.
#include "battle/control/UnitChargeCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotWeaponExtension.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"

using Category = ShotCommandCategory;

// --- variations

int ShotCtrl::getCommandVariation(int commandId) const {
    Category category = ShotDefine::commandIdToCategory(commandId);
    // While the other weapon is out, shots have no variation, whatever commandVariation_ holds for
    // the normal one.
    if (isExecSpAltShot_ && ShotDefine::isShotCategory(category)) return 0;
    // Extended commands follow the variation that was set for their standard command.
    if (ShotDefine::isExtendCommandCategory(category)) category = ShotDefine::extendCommandToStandardCommand(category);
    return getCommandVariation(category);
}
int ShotCtrl::getCommandVariation(Category category) const {
    const auto found = commandVariation_.find(category);
    return found == commandVariation_.end() ? 0 : found->second;
}
void ShotCtrl::setCommandVariation(UnitBase* parent, Category category, int variation) {
    commandVariation_[category] = variation;
    if (!ShotDefine::isShotCategory(category)) return;
    if (parent->ChargeCtrl()) parent->ChargeCtrl()->clearEvents();
    setupChargeEvents(parent, normalShotEvents_);
    if (parent->LockCtrl()) parent->LockCtrl()->resetPlayerTarget();
}

// --- another weapon for a while

void ShotCtrl::activateSpAltShot(UnitBase* parent, bool active) {
    // Repeating the current state does nothing, and without alternative events the unit keeps its
    // weapon. Switching off needs no events.
    if (active == isExecSpAltShot_ || (active && spAltShotEvents_.eventList.empty())) return;
    UnitChargeCtrl* charge = parent->ChargeCtrl();
    if (charge) charge->clearEvents();
    // From here on getCommandVariation answers 0 for shots and getStandardShotRange takes the
    // alternative ranges if there are any.
    isExecSpAltShot_ = active;
    setupChargeEvents(parent, active ? spAltShotEvents_ : normalShotEvents_);
    setupShotExtensionParam(parent, active);
    if (charge) charge->resetChargeEffectNode(active);
    if (parent->LockCtrl()) parent->LockCtrl()->resetPlayerTarget();
}

void ShotCtrl::loadShotWeaponExtension(const std::string& shotId, bool isAltShot) {
    // Slot 0 belongs to the normal weapon, slot 1 to the alternative one. An extension once found
    // stays, even if a later call brings another id; an id without a row leaves the slot empty.
    auto& extension = shotWeaponExtension_[isAltShot];
    if (!extension) extension = ShotWeaponExtension::loadExtenstionParams(shotId);
}
void ShotCtrl::setupShotExtensionParam(UnitBase* parent, bool isAltShot) {
    UnitChargeCtrl* charge = parent->ChargeCtrl();
    if (!charge) return;
    // An empty slot resets the values, so those of the weapon put away don't last.
    if (const auto& extension = shotWeaponExtension_[isAltShot])
        charge->setChargeJust(extension->chargeReset, extension->chargeJustRange.Begin, extension->chargeJustRange.End);
    else
        charge->resetChargeJust();
}

// --- how far

float ShotCtrl::calcShotRange(const UnitBase* parent, int commandId) const {
    const ShotEvents::List* events = getShotEvents(parent, commandId).find(commandId);
    return events ? ShotEvents::getJustRange(*events) : 0;
}
float ShotCtrl::calcFinishSpRange(const UnitBase* parent) const {
    // 0 also stands for "no such range": without the alternative weapon, or when the command is
    // -1.
    if (!isExecSpAltShot_ || !parent || !parent->SkillCtrl()) return 0;
    const int command = parent->SkillCtrl()->getSpAltShotFinishCommand(ShotCommandType::Special);
    return command == -1 ? 0 : calcShotRange(parent, command);
}

static bool isStandard(int command) { return command >= 0 && command <= int(ShotCommandType::Charge); }

float ShotCtrl::getStandardShotRange(int command, bool isAltShot) const {
    // Commands outside 0 to Charge borrow the first slot, but get no buff below.
    const size_t slot = isStandard(command) ? size_t(command) : 0;
    if ((isAltShot || isExecSpAltShot_) && altShotRanges_) return (*altShotRanges_)[slot];
    return standardShotRanges_[slot] + (isStandard(command) ? shotRangeBuffs_[slot] : 0);
}
void ShotCtrl::setShotRangeBuff(int command, float buffPct, float buffAdd) {
    // Stored as a distance that replaces the former buff: a standard range of 20 with 0.1 and 2
    // gives 20 * 0.1 + 2 = 4, so getStandardShotRange returns 24. Alternative ranges ignore it.
    if (isStandard(command))
        shotRangeBuffs_[size_t(command)] = standardShotRanges_[size_t(command)] * buffPct + buffAdd;
}
