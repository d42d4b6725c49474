#pragma once
#include "base/Hash.h"
#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

namespace UserData {

// The catalog ids that the player has looked at.
class NewMarkData {
public:
    void reset(const std::vector<std::optional<std::string>>& olders);
    bool isNew(base::Hash catalogId) const; // nothing is marked as new at the moment
    bool setOld(base::Hash catalogId);      // tells the server; false: it was old already

private:
    std::unordered_set<base::Hash> olderList_;
};

}
