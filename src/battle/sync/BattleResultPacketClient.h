#pragma once
#include <tuple>

namespace Common::Network {

// What one player did in a battle.
struct BattleResultPacketClient {
    int totalScore = 0, attackCount = 0, hitCount = 0, defeatCount = 0;

    static auto fields(auto& p) { return std::tie(p.totalScore, p.attackCount, p.hitCount, p.defeatCount); }
};

}
