#pragma once

namespace UnitCtrl::Skill {

// What buffs add to single bullets.
struct SkillBuffBulletParams {
    float absorbGivenDamagePct = 0;
};

}
