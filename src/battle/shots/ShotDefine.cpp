/*
 * Sorts command ids into categories and works out the cause, attribute and lock control of a shot.
 * commandIdToCategory() is the base: the check of extensions and the choice of attribute go
 * through it, so a changed id range reaches them too. The functions keep no state of their own;
 * they read the arguments and the units these lead to.
 */
#include "battle/shots/ShotDefine.h"
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/ShotCauseType.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/enemies/UnitActionTypes.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitAttackParams.h"
#include "battle/units/UnitBase.h"

using Category = ShotCommandCategory;
using Command = ShotCommandType;

// --- command ids

Category ShotDefine::commandIdToCategory(int command) {
    // Tested from the highest range down, so each test needs only a lower bound; in another order
    // a low bound would catch the higher ids. Ids from StandExMax up to ShotEx belong to no
    // category.
    if (command >= int(Command::SpEx)) return Category::SpEx;
    if (command >= int(Command::LegEx)) return Category::LegEx;
    if (command >= int(Command::ArmEx)) return Category::ArmEx;
    if (command >= int(Command::ShotEx)) return Category::ShotEx;
    if (command >= int(Command::StandExMax)) return Category::Invalid;
    if (command >= int(Command::StandEx)) return Category::Shot;
    if (command >= int(Command::Special)) return Category::Sp;
    if (command == int(Command::Skill2)) return Category::Leg;
    if (command == int(Command::Skill1)) return Category::Arm;
    return Category::Shot;
}
bool ShotDefine::isSkillCommandId(int command) {
    const Category category = commandIdToCategory(command);
    return category != Category::Invalid && !isShotCategory(category);
}
bool ShotDefine::isSkillCommand(const std::string& command) {
    return command == "9" || command == "10" || command == "11" || command == "12";
}
Category ShotDefine::extendCommandToStandardCommand(Category category) {
    if (!isExtendCommandCategory(category)) return Category::Invalid;
    // Carries over the distance from the first of the group, so ShotEx gives Shot. The extended
    // categories have to stand in the same order as the standard ones.
    return Category(int(category) - int(Category::ShotEx) + int(Category::Shot));
}
bool ShotDefine::isInvalidExtendCategory(int prevCommand, int nextCommand) {
    const Category prev = commandIdToCategory(prevCommand), next = commandIdToCategory(nextCommand);
    // An Invalid prev has to be ruled out, since a next that isn't extended also maps to Invalid
    // and would match it. Shot to ShotEx is true, ShotEx back to Shot is false.
    return prev != Category::Invalid && (next == prev || extendCommandToStandardCommand(next) == prev);
}
WeaponPart ShotDefine::commandIdToWeaponPart(int command) {
    if (command == int(Command::Skill1)) return WeaponPart::Arm;
    return command == int(Command::Skill2) ? WeaponPart::Leg : WeaponPart::Long;
}
ShotCauseType ShotDefine::getShotCause(int command, bool isExShot, bool isAltShot) {
    // Order decides: a special command stays SpecialSkill even with isExShot set, and isAltShot
    // counts only for what is left.
    if (isSpCommand(command)) return ShotCauseType::SpecialSkill;
    if (isExShot || isSkillCommand(command)) return ShotCauseType::ActiveSkill;
    return isAltShot ? ShotCauseType::SpecialSkill : ShotCauseType::Normal;
}

std::string ShotDefine::shotNodeToCartridgeNode(const std::string& shotNode) {
    const size_t first = shotNode.find('_'), last = shotNode.rfind('_');
    // True for exactly two underscores: a_b_07 gives ctg_g00_07, while a_07 and a_b_c_07 give an
    // empty string.
    const bool hasThreePieces = first != last && shotNode.find('_', first + 1) == last;
    return hasThreePieces ? "ctg_g00_" + shotNode.substr(last + 1) : "";
}

int ShotDefine::getLongCommandIdAttribute(UnitBase* unit, int command, ExShotPart part, bool isAltShotSetup) {
    using BattleUI::SkillType;
    if (!unit) return 0;
    if (const EnemyBase* enemy = unit->EnemyBase()) {
        const EnemyParams* params = enemy->enemyParams(); // null once it has fallen
        return params ? BulletParams::convAttribute(params->attribute1st, params->attribute2nd) : 0;
    }
    if (FunnelCtrl* funnel = unit->FunnelCtrl()) {
        // A funnel answers with its owner's attribute, so both command and unit are replaced
        // before any skill is read.
        command = funnel->deriveCommandId();
        unit = funnel->OwnerUnit();
        if (!unit) return 0;
    }
    const UnitSkillCtrl* skills = unit->SkillCtrl();
    const ShotCtrl* shot = unit->ActionCtrl() ? unit->ActionCtrl()->getShotCtrl() : nullptr;
    const auto attributeOf = [&](SkillType slot) { return skills ? skills->getActiveSkillAttribute(slot) : 0; };
    const bool isAltShot = isAltShotSetup || (skills && shot && shot->IsExecSpAltShot());
    const Category category = commandIdToCategory(command);
    // Shots are settled before `part` is looked at; for the rest, `part` goes before the category.
    if (isShotCategory(category)) return isAltShot ? attributeOf(SkillType::Special) : unit->LongWepAttribute();

    if (part == ExShotPart::Arm) return attributeOf(SkillType::First);
    if (part == ExShotPart::Leg) return attributeOf(SkillType::Second);
    if (category == Category::Leg || category == Category::LegEx) return attributeOf(SkillType::Second);
    if (category == Category::Sp || category == Category::SpEx) return attributeOf(SkillType::Special);
    return attributeOf(SkillType::First);
}

UnitLockCtrl* ShotDefine::ShotParams::getLockCtrl(UnitBase* shotOwner, const ShotParams& shotParams) {
    switch (shotParams.lockOnOwnerType) {
    case UnitActionLockOnOwnerType::Receiver: return shotOwner->LockCtrl();
    // Without a sender, the owner of the shot stands in.
    case UnitActionLockOnOwnerType::Sender: return (shotParams.sender ? &*shotParams.sender : shotOwner)->LockCtrl();
    }
    throw std::invalid_argument("想定外の値, lockOnOwnerType: " + std::to_string(int(shotParams.lockOnOwnerType)));
}
