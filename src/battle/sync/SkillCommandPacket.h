#pragma once
#include "net/realtime/ObjId.h"
#include <tuple>

namespace Common::Network {

// A passive skill that reaches others than its owner.
struct SkillCommandPacket {
    ObjId uid;                                        // whose skill it is
    ObjId targetId0, targetId1, targetId2, targetId3; // of type Default where nobody is meant
    std::string param;                                // the skill's row
    float effTime = 0;
    uint8_t info = 0;   // UnitSkillCtrl::SkillInfoTypes
    uint8_t target = 0; // SkillDetail::TargetFlags

    static auto fields(auto& p) {
        return std::tie(p.uid, p.targetId0, p.targetId1, p.targetId2, p.targetId3, p.param, p.effTime, p.info,
                        p.target);
    }
};

// Hands the skill to all units here that it is meant for. They decide whether it is theirs.
void applySkillCommand(const SkillCommandPacket& command);

}
