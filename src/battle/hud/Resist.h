/*
 * Three kinds of resistance; getType() answers Normal whatever number it gets.
 */
#pragma once

namespace BattleUI {

enum class ResistType : int { Normal, Weakness, Tolerance };

struct Resist {
    using Type = ResistType;
    static Type getType(float) { return Type::Normal; }
};

}
