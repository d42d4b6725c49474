// Presents that wait for the player. content/server/inbox.json has those that every account finds.
#include "server/Inbox.h"
#include "server/Clock.h"
#include "server/Goods.h"
#include "server/Tables.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

std::vector<Value> presentsOf(const Call& call) {
    const Value known = call.block("inbox");
    if (!known.isNull()) return {known.asList().begin(), known.asList().end()};
    std::vector<Value> first; // once for each account
    for (const Value& present : Tables::own("inbox")["presents"].asList())
        first.push_back(present.with("number", int64_t(first.size()) + 1).with("created_at", Clock::now()));
    call.setBlock("inbox", first);
    return first;
}

bool isExpired(const Value& present) {
    const Value* end = present.find("expire_at");
    return end && !end->isNull() && end->asInt64() <= Clock::now();
}

// As the device gets it: why it can't be had is nobody's business before.
Value shown(const Value& present) { return present.without("failed_reason"); }

Value getReceivables(Call& call) {
    std::vector<Value> list;
    for (const Value& present : presentsOf(call)) list.push_back(shown(present));
    return Value::map({{"receivables", list}});
}

Value receive(Call& call) {
    Goods goods(call);
    std::vector<Value> presents = presentsOf(call), left, receiveds, converteds, faileds;
    const Value& wanted = call.request["numbers"];
    for (const Value& present : presents) {
        const bool isWanted = std::ranges::any_of(
            wanted.asList(), [&](const Value& number) { return Value::alike(number, present["number"]); });
        if (!isWanted) {
            left.push_back(present);
        } else if (present.contains("failed_reason") || isExpired(present)) {
            left.push_back(present);
            faileds.push_back(present.contains("failed_reason") ? present : present.with("failed_reason", "expired"));
        } else {
            const std::string id(present["catalog_id"].asText());
            const Value reward = goods.give({id, present["amount"].asInt64()}), *turned = reward.find("convert_item");
            if (turned && !turned->isNull())
                converteds.push_back(present.with("failed_reason", "converted")
                                         .with("convert_item", Value::map({{"item_id", (*turned)["catalog_id"]},
                                                                           {"amount", (*turned)["amount"]}})));
            else
                receiveds.push_back(present.with("received_at", Clock::now()));
        }
    }
    call.setBlock("inbox", left);
    return Value::map({{"receiveds", receiveds},
                       {"converteds", converteds},
                       {"faileds", faileds},
                       {"inventory", goods.inventory()},
                       {"resource", goods.resource()}});
}

const Endpoints endpoints{{"api/v2/inbox/get_receivables", getReceivables}, {"api/v2/inbox/receive", receive}};

}

void Inbox::put(const Call& call, const std::string& id, int64_t amount, const std::string& message) {
    std::vector<Value> presents = presentsOf(call);
    int64_t number = 0;
    for (const Value& present : presents) number = std::max(number, present["number"].asInt64());
    presents.push_back(Value::map({{"number", number + 1},
                                   {"catalog_id", id},
                                   {"amount", amount},
                                   {"category", "present"},
                                   {"reason", "present"},
                                   {"message", message},
                                   {"created_at", Clock::now()}}));
    call.setBlock("inbox", presents);
}

int64_t Inbox::waiting(const Call& call) { return int64_t(presentsOf(call).size()); }

}
