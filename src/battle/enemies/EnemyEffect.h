#pragma once
#include "engine/Math.h"
#include <memory>
#include <string>
#include <vector>

namespace MsgPackTable {
class Enemy_Effect_ParameterTableAccessorBase;
}

// What an enemy shows and lets hear at once, by one name: a row of the table `enemy_effect_parameter`.
class EnemyEffect {
public:
    std::string effectId;
    std::vector<std::string> modelIds, soundIds;
    std::vector<engine::Vector3> scales; // by model
    std::vector<float> delays;           // by model, in seconds
    int cache = 0;                       // copies of each model that are kept ready

    engine::Vector3 getScaleSafe(int index) const {
        return index >= 0 && index < int(scales.size()) ? scales[size_t(index)] : engine::Vector3::one();
    }
};

struct EnemyEffectExtension {
    using Table = MsgPackTable::Enemy_Effect_ParameterTableAccessorBase;

    static std::shared_ptr<EnemyEffect> convert(const Table& table, const std::string& id); // null without a row
    // Three numbers for each model, or with fewer than that one number each for all directions.
    static std::vector<engine::Vector3> convertScales(const std::vector<std::string>& modelIds,
                                                      const std::vector<float>& scales);
};
