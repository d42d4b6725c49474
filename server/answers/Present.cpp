// What a character gets from the player, and how glad she is.
#include "server/Tables.h"
#include "server/rules/Episodes.h"
#include "server/rules/Goods.h"
#include "server/rules/Rewards.h"
#include "server/rules/Tutorial.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

struct Liking {
    int reaction; // 0 to 2, the gladder the higher
    // Names the column of the present's row that holds the points for one piece.
    const char* effect;
};
// Looks for the present's category in the two lists of the character's taste. Likes are asked
// first, so a category that stands in both lists counts as liked. Without a taste row, or without
// the lists in it, the answer is the middle one: reaction 1 and the column "effect".
Liking likingOf(const Value& chara, const Value& present) {
    const Value* taste = Tables::row("chara_preference", Tables::text(chara, "preferenceId"));
    const auto has = [&](const char* list) {
        const Value* kinds = taste ? taste->find(list) : nullptr;
        return kinds && std::ranges::any_of(kinds->asList(), [&](const Value& kind) {
                   return kind.asInt64() == Tables::number(present, "category");
               });
    };
    if (has("likeCategory")) return {2, "likeEffect"};
    return has("dislikeCategory") ? Liking{0, "dislikeEffect"} : Liking{1, "effect"};
}

Value present(Call& call) {
    const std::string unit(call.request["unit_id"].asText()), item(call.request["item_id"].asText());
    const int64_t amount = call.request["amount"].asInt64();
    const Value *chara = Tables::row("chara_base", unit), *gift = Tables::row("present", item);
    Goods goods(call);
    if (!chara || !goods.owned(unit)) throw std::runtime_error("the player has no such character");
    // The take stands last in this condition on purpose: nothing leaves the inventory for an
    // unknown present or an amount below 1.
    if (!gift || amount < 1 || !goods.take(item, amount)) throw std::runtime_error("the player has no such present");

    const std::string id = Tables::text(*chara, "actressId");
    const Value actresses = call.block("actresses");
    const auto her = std::ranges::find_if(actresses.asList(),
                                          [&](const Value& actress) { return actress["actress_id"].asText() == id; });
    if (her == actresses.asList().end()) throw std::runtime_error("the player doesn't know " + id);
    // Has to be read before the new points are stored, since love points can open episodes. The
    // later call minus this set is what the present opened.
    const std::set<std::string> before = openEpisodes(call);
    const auto [reaction, effect] = likingOf(*chara, *gift);
    // Three presents with an effect of 20 for a character at 100 make more = 60, and 160 is
    // stored.
    const int64_t had = (*her)["love_point"].asInt64(), more = amount * Tables::number(*gift, effect);
    const Value now = her->with("love_point", had + more);
    goods.put("actresses", now);
    std::vector<Value> opened;
    for (const std::string& episode : openEpisodes(call))
        if (!before.contains(episode)) opened.emplace_back(episode);
    // Rewards and the tutorial step come before the answer reads goods.inventory(), so that what
    // they add is in it.
    const std::vector<Value> rewards = Rewards::giveForPoints(goods, id, Rewards::Points::Love, had, had + more);
    Tutorial::finish(call, goods, "main_1stPresent");
    return Value::map({{"actress", now},
                       {"additional_point", more},
                       {"inventory", goods.inventory()},
                       {"love_point_reward_ids", rewards},
                       {"open_scenario_ids", opened},
                       {"reaction", reaction}});
}

const Endpoints endpoints{{"api/v2/unit/present", present}};

}
}
