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
    void onActive(base::Hash id) {
        if (isWatched(id)) activeLsit_.push_back(id);
    }
    void offActive(base::Hash id) {
        if (const auto found = std::ranges::find(activeLsit_, id); found != activeLsit_.end()) activeLsit_.erase(found);
    }
    bool check(base::Hash id) const { return std::ranges::find(activeLsit_, id) != activeLsit_.end(); }
    void clearSetting() {
        skillIds_.clear();
        activeLsit_.clear();
    }

private:
    bool isWatched(base::Hash id) const { return std::ranges::find(skillIds_, id) != skillIds_.end(); }

    std::vector<base::Hash> skillIds_, activeLsit_;
};

}
