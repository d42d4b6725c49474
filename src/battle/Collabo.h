#pragma once
#include "base/Hash.h"
#include <optional>
#include <vector>

namespace UserData {
class Unit;
}

// What the characters of one collaboration have of their own.
struct Collabo {
    static bool isWitch(base::Hash actressId);
    static bool isWitch(const std::string& charaBaseId);
    static bool isWitch(const UserData::Unit& unit);
    static int getLegListIndex(base::Hash equipmentId);
    static int getLegListIndex(const UserData::Unit* unit);
    static bool isEnableMagicCircle(const UserData::Unit& unit);
    static std::optional<std::vector<std::string>> getHitBarrierEffectIds(const std::string& key, base::Hash actressId);
    // Also has them made.
    static std::optional<std::vector<std::string>> hitBarrierEffectLoadRequest(const UserData::Unit& unit);
};
