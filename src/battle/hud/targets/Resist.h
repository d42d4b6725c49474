#pragma once

namespace BattleUI {

enum class ResistType : int { Normal, Weakness, Tolerance };

// Whether a target is weak against something.
struct Resist {
    using Type = ResistType;
    static Type getType(float ratio); // of a share by which the damage differs
    static float calcRatio(float damage, float defDamage) { return (damage - defDamage) / defDamage; }
};

}
