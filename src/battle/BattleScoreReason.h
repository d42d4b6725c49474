#pragma once

// Why the factor of the score has changed. The low byte are those that raise it.
enum class BattleScoreReason : int {
    None = 0,
    LongAttack = 1,
    ShortAttack = 2,
    FastBreak = 4,
    EnemyBullet = 8,
    EnemyChildren = 16,
    EnemyBoss = 32,
    HitBullet = 64,
    AllAddReason = 255,
    FailToKill = 256,
    ReceiveDamage = 512,
    DeadUnit = 1024,
    ZeroStamina = 2048,
    AllSubReason = 65280,
    All = 65535,
};
