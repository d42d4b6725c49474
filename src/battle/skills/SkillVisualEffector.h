#pragma once

namespace UnitCtrl::Skill {

// The effects that running skills show on a unit.
class SkillVisualEffector {
public:
    bool IsEnableUpdate = true;
};

}
