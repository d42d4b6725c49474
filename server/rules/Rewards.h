#pragma once
#include "server/GameApi.h"

namespace server {
class Goods;
}

// What the end of a stage brings: experience, money, treasures. content/server/rewards.json tells it for each stage, in
// the words of the answer.
namespace server::Rewards {

// Who of the embers has which treasure: the "drop_plan" of the answers to starts and retries.
base::Value dropPlan(const std::string& stage);

enum class Kind { Single, Frontier, Multi };

// Gives all of it to the player and to the characters that have fought, and answers what the ends of stages have in
// common: the player before and after, and what came. Missions of a stage are rewarded once. Without characters the
// battle was lost, and brings nothing.
base::Value::Map give(const Call& call, const std::string& stage, const std::vector<std::string>& units, Kind kind);

// What an actress brings on the way of her points from one value to another, in battles or by the player's presents.
// Answers the ids of the rewards.
enum class Points { Battle, Love };
std::vector<base::Value> giveForPoints(Goods& goods, const std::string& actress, Points points, int64_t from,
                                       int64_t to);
// The titles among these, for whoever had the points before there was such a title.
void giveTitles(const Call& call, Goods& goods);

}
