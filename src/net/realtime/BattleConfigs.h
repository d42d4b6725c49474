#pragma once

// Players meet only with the same versions of the battle and of what they send each other.
struct BattleConfigs {
    static constexpr int BATTLE_PROGRAM_VERSION = 21;
    static constexpr int MULTI_PACKET_VERSION = 27;
    static constexpr int onlineVersion_g = MULTI_PACKET_VERSION * 10000 + BATTLE_PROGRAM_VERSION;
};
