#pragma once
#include "base/Value.h"

// What a battle tells the server of itself: the life that each of the party has left, how long it took, and how often
// somebody was hit.
inline base::Value logsOf(const std::vector<int>& life, int seconds = 30, int hits = 0) {
    using base::Value;
    const auto each = [&](auto value) {
        std::vector<Value> list;
        for (size_t slot = 0; slot < life.size(); slot++)
            list.push_back(Value::map({{"slot", int64_t(slot)}, {"value", value(life[slot])}}));
        return list;
    };
    Value::Map logs;
    for (const char* name :
         {"stage_score", "taken_damage", "sp_skill_count", "active_skill_count", "hit_count", "defeat_count"})
        logs.set(name, each([](int) { return Value(0); }));
    logs.set("attack_count", each([](int) { return Value(7); }));
    for (const char* name : {"broke_part", "sp_skill_finish", "active_skill_finish"})
        logs.set(name, each([](int) { return Value(false); }));
    for (const char* name : {"taken_bad_condition", "use_active_skill_from_gear"})
        logs.set(name, each([](int) { return Value::list({}); }));
    logs.set("remained_hp", each([](int left) { return Value(left); }));
    logs.set("down_count", each([](int left) { return Value(left > 0 ? 0 : 1); }));
    auto taken = each([hits](int) { return Value(hits); });
    taken.push_back(Value::map({{"slot", 3}, {"value", 99}})); // a supporter, whose hits count for nothing
    logs.set("hit_number", taken);
    logs.set("area_clear_time", Value::list({seconds / 2, seconds - seconds / 2}));
    logs.set("defeat_enemy", Value::list({}));
    return logs;
}
