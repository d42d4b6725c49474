// Presents that wait for the player. content/server/inbox.json has those that every account finds.
#include "server/rules/Inbox.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

constexpr int64_t KeptAfterwards = 3 * 86400; // a clock that is ahead for a while takes nothing away

// Those that every account finds, from a moment on.
std::vector<Value> firstOnes(int64_t from) {
    std::vector<Value> first;
    for (const Value& present : Tables::own("inbox", from)["presents"].asList())
        first.push_back(present.with("number", int64_t(first.size()) + 1).with("created_at", from));
    return first;
}

// Presents of old accounts that wait for a day don't know which.
Value dated(const Value& present) {
    if (!present.contains("failed_reason") || present.contains("open_at")) return present;
    for (const Value& one : firstOnes(present["created_at"].asInt64()))
        if (Value::alike(one["catalog_id"], present["catalog_id"]) && one.contains("open_at"))
            return present.with("open_at", one["open_at"]);
    return present.without("failed_reason");
}

std::vector<Value> presentsOf(const Call& call) {
    const Value known = call.block("inbox");
    std::vector<Value> presents;
    if (known.isNull()) { // once for each account
        presents = firstOnes(Clock::now());
        call.setBlock("inbox", presents);
    } else {
        for (const Value& present : known.asList()) presents.push_back(dated(present));
    }
    std::erase_if(presents, [](const Value& present) {
        const int64_t end = Tables::number(present, "expire_at");
        return end != 0 && end + KeptAfterwards <= Clock::now();
    });
    return presents;
}

bool isExpired(const Value& present) {
    const int64_t end = Tables::number(present, "expire_at");
    return end != 0 && end <= Clock::now();
}
bool isLocked(const Value& present) { return Tables::number(present, "open_at") > Clock::now(); }

// What the world doesn't have any more waits for its return.
bool isKnown(const Value& present) { return Tables::row("catalog", present["catalog_id"].asText()); }

// The mark on the box is as high as the list is long, so only what can be had now is there.
bool isOpen(const Value& present) { return isKnown(present) && !isLocked(present) && !isExpired(present); }

// As the device gets it: why it can't be had is nobody's business before.
Value shown(const Value& present) { return present.without("failed_reason").without("open_at"); }

Value getReceivables(Call& call) {
    std::vector<Value> list;
    for (const Value& present : presentsOf(call))
        if (isOpen(present)) list.push_back(shown(present));
    return Value::map({{"receivables", list}});
}

Value receive(Call& call) {
    Goods goods(call);
    std::vector<Value> presents = presentsOf(call), left, receiveds, converteds, faileds;
    const Value& wanted = call.request["numbers"];
    for (const Value& present : presents) {
        const bool isWanted = std::ranges::any_of(
            wanted.asList(), [&](const Value& number) { return Value::alike(number, present["number"]); });
        if (!isWanted || !isKnown(present)) {
            left.push_back(present);
        } else if (!isOpen(present)) {
            left.push_back(present);
            faileds.push_back(shown(present).with("failed_reason", isLocked(present) ? "locked" : "expired"));
        } else {
            const std::string id(present["catalog_id"].asText());
            const Value reward =
                goods.part("the present \"" + id + "\"", [&] { return goods.give({id, present["amount"].asInt64()}); });
            const Value* turned = reward.isNull() ? nullptr : reward.find("convert_item");
            if (reward.isNull())
                left.push_back(present);
            else if (turned && !turned->isNull())
                converteds.push_back(shown(present)
                                         .with("failed_reason", "converted")
                                         .with("convert_item", Value::map({{"item_id", (*turned)["catalog_id"]},
                                                                           {"amount", (*turned)["amount"]}})));
            else
                receiveds.push_back(shown(present).with("received_at", Clock::now()));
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

int64_t Inbox::waiting(const Call& call) { return std::ranges::count_if(presentsOf(call), isOpen); }

}
