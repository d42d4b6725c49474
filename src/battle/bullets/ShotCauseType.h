#pragma once

// What a bullet was fired by.
enum class ShotCauseType : int { None, Normal, ActiveSkill, SpecialSkill };
