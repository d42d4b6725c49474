/*
 * Tells apart the moments of a stage, with -1 for none.
 */
#pragma once

enum class CutType : int {
    None = -1,
    StageStart,
    StageEnd,
    AreaStart,
    AreaEnd,
    AreaResult,
    BossWarning,
    BossDefeated,
    BossEscaped
};
