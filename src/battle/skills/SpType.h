#pragma once

// What a special attack is made of: buffs alone, a melee attack, shots, a series of melee attacks, or shots of its own
// in place of hers for a while.
enum class SpType : int { Buff, Short, Long, Combo, AltShot, None };
