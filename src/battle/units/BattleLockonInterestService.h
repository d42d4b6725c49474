#pragma once
#include "base/Hash.h"
#include "battle/units/BattleLockonInterest.h"
#include <memory>
#include <unordered_map>

// All interests of the table, by name.
class BattleLockonInterestService {
public:
    using Interest = std::shared_ptr<const BattleLockonInterest>;

    void loadAll();
    Interest find(base::Hash interestId) const;                          // null: there is none
    Interest getOrDefaultWithError(const std::string& interestId) const; // one without items where there is none
    static base::Hash createInterestItemKey(const std::string& interestId, int index);

private:
    std::unordered_map<uint32_t, Interest> dict_;
};
