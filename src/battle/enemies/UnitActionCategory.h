#pragma once
#include <cstdint>

// The stages of an enemy that has no decision logic, each with an action of its own. Max: none.
enum class UnitActionCategory : int16_t { Spawn, Leave, Main, Path, Max };
