#pragma once
#include "base/Value.h"
#include "engine/Stream.h"
#include <cstdint>
#include <memory>
#include <vector>

class BattleResult;
class BattleStartSetting;

// What battles and mini games tell the server of their stage. The calls go in turn, and each stream gives its value
// once the answer lies in the setting, the result and the wave manager. It never does where the server can't be
// reached: then the game begins anew.
namespace StageCalls {

using Setting = std::shared_ptr<BattleStartSetting>;
using Result = std::shared_ptr<BattleResult>;

// True: the quest is over by now, and nothing else has come.
engine::Stream<bool> start(Setting setting, Result result);
engine::Stream<engine::Unit> retry(Setting setting, Result result, int retryType);

// Brings the party back for gems. False: they didn't suffice, and nothing was paid.
engine::Stream<bool> proceed(const BattleStartSetting& setting, Result result);

struct Outcome {
    bool isClear = false;
    int score = 0;
    base::Value defeats, logs; // as the battle's logs give them
};
engine::Stream<engine::Unit> end(Setting setting, Result result, Outcome outcome);

// With others: the host prepares, then everybody starts or ends.
engine::Stream<bool> prepareStartMulti(Result result, int64_t lobbyId, std::vector<int64_t> entryUsers);
engine::Stream<bool> startMulti(Setting setting, Result result); // false: the player doesn't belong to it
engine::Stream<engine::Unit> prepareEndMulti(Result result, Outcome outcome);
engine::Stream<engine::Unit> endMulti(Result result);

}
