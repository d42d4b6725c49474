/*
 * Files each group under the area that is current when it arrives, and later flattens the log into
 * one list for the server, asking the groups for their state only then.
 */
#include "battle/DefeatLog.h"
#include "base/Value.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyBaseTypes.h"

using base::Value;

void DefeatLog::addWaveGroup(std::shared_ptr<const WaveGroup> group) {
    const int area = WaveManager::Instance() ? WaveManager::Instance()->NowArea() : 0;
    // Only the last entry is compared, so groups that come in areas 1, 1, 2, 1 make three entries
    // and keep their order of arrival.
    if (areas_.empty() || areas_.back().area != area) areas_.push_back({area, {}});
    areas_.back().list.push_back(std::move(group));
}

Value DefeatLog::toListForApi() const {
    std::vector<Value> list;
    for (const AreaLog& area : areas_) {
        for (const auto& group : area.list) {
            std::vector<Value> targets; // who was beaten
            for (int i = 0; i < group->Count(); i++)
                if (group->Item(i).mode == EnemyDestroyMode::Normal) targets.emplace_back(group->Item(i).index);
            list.push_back(Value::map({{"area", area.area},
                                       {"wave_id", group->groupId},
                                       {"targets", Value(std::move(targets))},
                                       {"is_wipeout", group->IsAllDestroy()}}));
        }
    }
    return Value(std::move(list));
}
