#pragma once
#include "base/Hash.h"
#include <vector>

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// The buffs of a hex.
class BuffData {
public:
    explicit BuffData(std::vector<base::Hash> buffIdLst) : hashes(std::move(buffIdLst)) {}

    const std::vector<base::Hash> hashes;
};

}
