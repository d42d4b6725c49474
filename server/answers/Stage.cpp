#include "server/GameApi.h"

namespace server {

using base::Value;

namespace {

constexpr const char* noItems[] = {"accessories",      "achievements", "actresses", "costumes",    "equipments",
                                   "expiration_items", "items",        "memocas",   "offerboards", "units",
                                   "user_festas",      "weapons"};

// The pieces among `owned` that a character wears.
Value worn(const Value& owned, const char* number, std::initializer_list<Value> numbers) {
    std::vector<Value> pieces;
    for (const Value& piece : owned.asList())
        for (const Value& wanted : numbers)
            if (piece[number].asInt64() == wanted.asInt64()) pieces.push_back(piece);
    return pieces;
}

Value partyOf(Call& call, int64_t number) {
    std::vector<Value> members;
    const Value units = call.block("units"), parties = call.block("parties");
    for (const Value& party : parties["any"].asList()) {
        if (party["party_type"].asText() != "normal" || party["party_number"].asInt64() != number) continue;
        for (const Value& slot : party["slots"].asList())
            for (const Value& unit : units.asList()) {
                if (slot["unit_id"].asText() != unit["unit_id"].asText()) continue;
                members.push_back(
                    Value::map({{"slot", int64_t(members.size())},
                                {"unit", unit},
                                {"weapons", worn(call.block("weapons"), "weapon_number",
                                                 {unit["shooting_weapon_number"], unit["combat_weapon_number"]})},
                                {"equipments", worn(call.block("equipments"), "equipment_number",
                                                    {unit["arm_number"], unit["leg_number"]})}}));
            }
    }
    return members;
}

Value start(Call& call) {
    const Value& request = call.request;
    const Value game = Value(randomText(16));
    call.setBlock("game", game);
    return Value::map({{"status", 0},
                       {"detail", Value::map({{"drop_plan", Value::list({})},
                                              {"game_id", game},
                                              {"level", request["level"]},
                                              {"modified_sections", Value::list({})},
                                              {"party", partyOf(call, request["party_number"].asInt64())},
                                              {"party_number", request["party_number"]},
                                              {"quest_type", request["quest_type"]},
                                              {"section_id", request["section_id"]},
                                              {"support_type", 2}})}});
}

// Nothing is won yet: the player is the same before and after.
Value end(Call& call) {
    if (!Value::alike(call.block("game"), call.request["game_id"])) throw Refusal{Session};
    Value::Map player, inventory;
    for (const char* name : {"actresses", "capacities", "max_resource", "profile", "resource", "units"})
        player.set(name, call.block(name));
    for (const char* name : noItems) inventory.set(name, Value::list({}));
    const Value none = Value::list({});
    return Value::map(
        {{"detail",
          Value::map({{"after", player},
                      {"basic_rewards",
                       Value::map({{"actress_point", 0}, {"unit_exp", 0}, {"user_exp", 0}, {"user_multi_exp", 0}})},
                      {"before", player},
                      {"clear_rewards", none},
                      {"complete_rewards", none},
                      {"inventory", inventory},
                      {"modified_sections", none},
                      {"stage_missions", none},
                      {"treasures", none}})}});
}

const Endpoints endpoints{{"api/v2/singlequest/start_stage", start}, {"api/v2/singlequest/end_stage", end}};

}
}
