#pragma once

// The side of a unit, or of a list of targets.
enum class UnitType : int { Player, Enemy, Gimmick, Other };
