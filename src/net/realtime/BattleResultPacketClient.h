#pragma once

namespace Common::Network {

// What one player did in a battle.
struct BattleResultPacketClient {
    int totalScore = 0, attackCount = 0, hitCount = 0, defeatCount = 0;
};

}
