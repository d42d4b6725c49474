#pragma once
#include "base/Hash.h"
#include <algorithm>
#include <vector>

namespace UnitCtrl::Skill {

// The passive skills of a unit that conditions ask for, as long as they are on.
class OnSkillTriggerManager {
public:
    void settingSkillId(base::Hash id) {
        if (!isWatched(id)) skillIds_.push_back(id);
    }
    // Several skills can have one id: each goes by its own number.
    void onActive(base::Hash id, uint32_t uniqueNumber) {
        if (isWatched(id)) activeLsit_.push_back({id, uniqueNumber});
    }
    void offActive(uint32_t uniqueNumber) {
        const auto found = std::ranges::find(activeLsit_, uniqueNumber, &Active::uniqueNumber);
        if (found != activeLsit_.end()) activeLsit_.erase(found);
    }
    bool check(base::Hash id) const { return std::ranges::find(activeLsit_, id, &Active::id) != activeLsit_.end(); }
    void clearSetting() {
        skillIds_.clear();
        activeLsit_.clear();
    }

private:
    struct Active {
        base::Hash id;
        uint32_t uniqueNumber;
    };
    bool isWatched(base::Hash id) const { return std::ranges::find(skillIds_, id) != skillIds_.end(); }

    std::vector<base::Hash> skillIds_;
    std::vector<Active> activeLsit_;
};

}
