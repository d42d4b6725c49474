/*
 * Numbers the full-screen effects of a battle from 0.
 */
#pragma once

namespace BattleUI::Fx {

enum class FxType : int {
    AreaResult,
    StageStart,
    StartOperations1,
    StartOperations2,
    StartOperations3,
    NextStage,
    MissionComplete,
    FormidableEnemy,
    FormidableEnemyDefaeted,
    EmergencyAlert,
    TargetDestruction,
    Failed,
    Pause,
    ChangePlayer,
    DeadChange,
    SupporterDead,
    AllDead,
    TimeOver,
    GameOver,
    Retire,
    Retry,
    /* Stays last, so that it equals the number of effects, now 21. */
    COUNT
};

}
