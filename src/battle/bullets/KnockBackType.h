#pragma once

// Whom a bullet pushes, and where to.
enum class KnockBackType : int { None, Direction, Center, Position, Self };
