/*
 * Hands a passive skill to the units here that its target flags and ids select: the owner itself,
 * and for a player's skill also the players of other groups.
 */
#include "battle/sync/SkillCommandPacket.h"
#include "battle/skills/SkillDetail.h"
#include "battle/skills/SkillInfoTypes.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"

namespace Common::Network {

using Target = UnitCtrl::Skill::SkillTargetFlags;

void applySkillCommand(const SkillCommandPacket& command) {
    UnitManager* units = UnitManager::Instance();
    if (!units || command.param.empty()) return;
    auto apply = [&](UnitBase* unit, uint8_t target) {
        if (!unit || !unit->SkillCtrl()) return;
        // Without SetTarget in info everyone is meant; with it a unit's id must be among the four
        // targets.
        bool isMeant = !(command.info & SkillInfoTypes::SetTarget);
        for (const ObjId* id : {&command.targetId0, &command.targetId1, &command.targetId2, &command.targetId3})
            isMeant |= unit->objId == *id;
        if (isMeant) unit->SkillCtrl()->receiveSyncSkill(command.param, command.info, target, command.effTime);
    };
    const bool isPlayer = command.uid.ManageType() == ObjId::ManagedType::Player;
    if (command.target & Target::Self)
        apply(isPlayer ? units->getPlayer(command.uid) : units->getEnemy(command.uid), Target::Self);
    if (!isPlayer) return;
    // A unit gets the skill once per flag, so with Reserve and Supporter both set it comes twice,
    // each time with the other target.
    for (const uint8_t target : {Target::Reserve, Target::Supporter})
        if (command.target & target)
            for (UnitBase* unit : units->getPlayerList())
                if (unit && unit->objId.GroupId() != command.uid.GroupId()) apply(unit, target);
}

}
