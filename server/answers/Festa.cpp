/*
 * Answers the requests about a festa. Each handler builds a Festa from the festa_id of the
 * request, and those that give or take something put a Goods beside it. The change is made first
 * and the answer is put together afterwards from the same two objects, so it has the new state.
 * Both investments share one form of answer.
 */
#include "server/Tables.h"
#include "server/rules/Festas.h"
#include "server/rules/Quests.h"

namespace server {

using base::Value;

namespace {

Festa festaOf(const Call& call) { return {call, call.request["festa_id"].asText()}; }

Value getInfo(Call& call) {
    Festa festa = festaOf(call);
    Value::Map info;
    info.set("festa", festa.record());
    // The player's record and the unread count are read before visit() is called below, so they
    // are as this visit found them.
    info.set("user_festa", festa.player());
    info.set("festa_scenarios", festa.episodes());
    info.set("unread_count", festa.unread());
    info.set("is_first", festa.visit());
    if (const Value* gachas = festa.own().find("gachas")) info.set("gacha_list", *gachas);
    if (festa.isStreet()) {
        info.set("facilities", festa.facilities());
        info.set("product", festa.product());
    }
    return info;
}

Value getChapters(Call& call) {
    const Festa festa = festaOf(call);
    std::vector<Value> chapters;
    // The key is the chapter's id and the value its type. A chapter that comes back null is left
    // out of the list.
    for (auto [id, type] : festa.own()["chapters"].asMap())
        if (Value chapter = Quests::chapter(call, type.asInt64(), id.string()); !chapter.isNull())
            chapters.push_back(std::move(chapter));
    return Value::map({{"festa", festa.record()}, {"chapters", chapters}, {"frontieres", Value::list({})}});
}

Value getScenarios(Call& call) {
    const Festa festa = festaOf(call);
    return Value::map(
        {{"festa", festa.record()}, {"festa_scenarios", festa.episodes()}, {"user_festa", festa.player()}});
}

Value readScenario(Call& call) {
    Festa festa = festaOf(call);
    // Reading comes first, as the unread count and the next episode below are asked for
    // afterwards. Where it fails, the status is 1 and no new episode is named.
    const bool isRead = festa.read(call.request["scenario_id"].asText());
    return Value::map({{"new_unread_scenario_id", isRead ? festa.newEpisode() : ""},
                       {"status", isRead ? 0 : 1},
                       {"unread_count", festa.unread()}});
}

Value receiveRewards(Call& call) {
    Festa festa = festaOf(call);
    Goods goods(call);
    // This has to stay a statement of its own before the answer: the episodes, the inventory and
    // the resource are all read after the rewards are in.
    const Value rewards = festa.receive(goods);
    return Value::map({{"festa", festa.record()},
                       {"festa_scenarios", festa.episodes()},
                       {"inventory", goods.inventory()},
                       {"new_unread_scenario_id", rewards.empty() ? "" : festa.newEpisode()},
                       {"resource", goods.resource()},
                       {"reward_array", rewards},
                       {"unread_count", festa.unread()},
                       {"user_festa", festa.player()}});
}

Value street(const Festa& festa, const Goods& goods, const std::optional<Value>& rewards) {
    const Value inventory = goods.inventory();
    // This points into inventory, which is why that is kept in a variable and not asked for twice.
    const Value* resources = inventory.find("festa_resources");
    return Value::map({{"facilities", festa.facilities()},
                       {"festa_resources", resources ? *resources : Value::list({})},
                       {"inventory", inventory},
                       {"product", festa.product()},
                       {"resource", goods.resource()},
                       {"rewards", rewards.value_or(Value::list({}))},
                       {"user_festa", festa.player()}});
}

Value investFacility(Call& call) {
    Festa festa = festaOf(call);
    Goods goods(call);
    // Without a value here, street() answers with an empty list of rewards and otherwise as after
    // an investment that went through.
    const auto rewards = festa.invest(goods, call.request["facility_id"].asText());
    return street(festa, goods, rewards);
}

Value investProduct(Call& call) {
    Festa festa = festaOf(call);
    Goods goods(call);
    const auto rewards = festa.investAll(goods);
    // What counts is whether there is a value, not whether the list in it has entries: an empty
    // list still asks for a new episode.
    return street(festa, goods, rewards)
        .with("new_unread_scenario_id", rewards ? festa.newEpisode() : "")
        .with("unread_count", festa.unread());
}

const Endpoints endpoints{{"api/v2/festa/get_info", getInfo},
                          {"api/v2/festa/get_chapters", getChapters},
                          {"api/v2/festa/get_scenarios", getScenarios},
                          {"api/v2/festa/read_scenario", readScenario},
                          {"api/v2/festa/receive_rewards", receiveRewards},
                          {"api/v2/buildfesta/invest_facility", investFacility},
                          {"api/v2/buildfesta/invest_product", investProduct}};

}
}
