#pragma once
#include "server/GameApi.h"

// What the end of a stage brings: experience, money, treasures. content/server/rewards.json tells it for each stage, in
// the words of the answer.
namespace server::Rewards {

// Which stage a request to its start or its end means; empty where the tables don't know its section.
std::string stageOf(const base::Value& request);

enum class Kind { Single, Frontier, Multi };

// Gives all of it to the player and to the characters that have fought, and answers what the ends of stages have in
// common: the player before and after, and what came. Missions of a stage are rewarded once. Without characters the
// battle was lost, and brings nothing.
base::Value::Map give(const Call& call, const std::string& stage, const std::vector<std::string>& units, Kind kind);

}
