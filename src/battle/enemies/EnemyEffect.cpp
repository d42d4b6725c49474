/*
 * Builds an EnemyEffect from the table row with the given id, or returns null when the hash lookup
 * finds none.
 */
#include "battle/enemies/EnemyEffect.h"
#include "base/Convert.h"
#include "tables/battle/Enemy_Effect_ParameterTableAccessor.h"

std::shared_ptr<EnemyEffect> EnemyEffectExtension::convert(const Table& table, const std::string& id) {
    const base::Hash row = table.getHashFromKey(id);
    if (row == base::Hash()) return nullptr;
    auto effect = std::make_shared<EnemyEffect>();
    effect->effectId = table.getId(row);
    effect->modelIds = table.getModels(row).toArray();
    effect->soundIds = table.getSounds(row).toArray();
    // The model ids must be read first, because their count decides how the scales are grouped.
    effect->scales = convertScales(effect->modelIds, table.getScales(row).toArray());
    effect->delays = table.getDelays(row).toArray();
    effect->cache = base::toInteger<int>(table.getCache(row));
    return effect;
}

std::vector<engine::Vector3> EnemyEffectExtension::convertScales(const std::vector<std::string>& modelIds,
                                                                 const std::vector<float>& scales) {
    // Two models with six numbers give two vectors; with five they give five uniform ones. Numbers
    // past three per model are ignored.
    std::vector<engine::Vector3> result;
    if (const size_t all = modelIds.size() * 3; scales.size() >= all)
        for (size_t i = 0; i < all; i += 3) result.emplace_back(scales[i], scales[i + 1], scales[i + 2]);
    else
        for (float scale : scales) result.emplace_back(scale, scale, scale);
    return result;
}
