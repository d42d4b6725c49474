/*
 * Tells whether an actress or her leg gear belongs to one certain collaboration, by comparing ids
 * from the tables with two fixed hashes. For a unit that has both, hitBarrierEffectLoadRequest()
 * looks up the barrier effects and requests their templates.
 */
#include "battle/Collabo.h"
#include "base/Text.h"
#include "battle/bullets/EffectManager.h"
#include "core/Singleton.h"
#include "tables/battle/BattledefinesTableAccessor.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "user/Unit.h"

static constexpr base::Hash WITCH_ACTRESS_COLLABO_ID{base::hashName("collabo_003")};
static constexpr base::Hash WITCH_GEAR_COLLABO_ID{base::hashName("arma_series_010")};

bool Collabo::isWitch(base::Hash actressId) {
    return Singleton<ActressTableAccessor>::Instance()->getCollaborationId(actressId) == WITCH_ACTRESS_COLLABO_ID;
}
bool Collabo::isWitch(const std::string& charaBaseId) {
    const base::Hash actress = Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(charaBaseId);
    // A zero id means that no actress was found, and the answer is no without a look into her
    // table.
    return actress.value && isWitch(actress);
}
bool Collabo::isWitch(const UserData::Unit& unit) { return isWitch(unit.Character()->ActressId()); }

int Collabo::getLegListIndex(base::Hash equipmentId) {
    // The comparison becomes the index: 1 for legs of this series, 0 for others.
    return Singleton<Equipment_BaseTableAccessor>::Instance()->getArmaSeriesId(equipmentId) == WITCH_GEAR_COLLABO_ID;
}
int Collabo::getLegListIndex(const UserData::Unit* unit) {
    const auto legs = unit ? unit->Character()->LegEquip() : nullptr;
    return legs ? getLegListIndex(legs->Id()) : 0;
}

bool Collabo::isEnableMagicCircle(const UserData::Unit& unit) { return isWitch(unit) && getLegListIndex(&unit) == 1; }

// The row lists actresses, then as many effects as its value says.
std::optional<std::vector<std::string>> Collabo::getHitBarrierEffectIds(const std::string& key, base::Hash actressId) {
    if (!actressId.value || key.empty()) return {};
    const auto table = Singleton<BattledefinesTableAccessor>::Instance();
    const int effects = static_cast<int>(table->getValue(key));
    const std::vector<std::string> words = base::split(table->getStr(key), ",");
    // Actresses stand before end, effects from it on: "a,b,fx" with a value of 1 gives a and b,
    // then fx. The clamp keeps end inside the list; a value of 5 would make all three words
    // effects, and nobody would be listed.
    const auto end = words.end() - std::clamp(effects, 0, static_cast<int>(words.size()));
    const bool isListed =
        std::any_of(words.begin(), end, [=](const std::string& id) { return base::hashName(id) == actressId; });
    return isListed ? std::optional(std::vector<std::string>(end, words.end())) : std::nullopt;
}

std::optional<std::vector<std::string>> Collabo::hitBarrierEffectLoadRequest(const UserData::Unit& unit) {
    if (!isEnableMagicCircle(unit)) return {};
    const base::Hash actress = unit.Character()->ActressId();
    auto ids = getHitBarrierEffectIds("hitBarrierEffect_001", actress);
    // The second row counts only where the first doesn't list her. A listed actress without
    // effects gets an empty list, not nullopt, which ends the search too.
    if (!ids) ids = getHitBarrierEffectIds("hitBarrierEffect_002", actress);
    if (ids)
        for (const std::string& id : *ids) EffectManager::Instance()->requestCreateEffectTemplate(id, 1);
    return ids;
}
