#pragma once
#include "base/Hash.h"
#include <optional>
#include <string>
#include <vector>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// The buffs of a hex.
class BuffData {
public:
    explicit BuffData(std::vector<base::Hash> buffIdLst) : hashes(std::move(buffIdLst)) {}

    const std::vector<base::Hash> hashes;

    struct Effect {
        base::Hash category;
        std::optional<int> skillType; // of those that change somebody's parameters
        int value = 0;
        base::Hash target;
        int reach = 0; // in steps; 0 for those that were added up
        std::string name() const;
    };
    std::vector<Effect> effects() const; // those that add up are one

    int enemyLevels() const; // by which enemies are stronger; below 0: weaker
    int reach() const;       // how many steps away they act at most
    enum class Group { Enemy, Player, Reward };
    int balance(Group group) const; // above 0: up
};

}
