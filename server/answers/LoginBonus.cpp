// What there is for coming each day. content/server/login.json has the events, and the days that all count down to.
#include "server/LoginBonus.h"
#include "server/Clock.h"
#include "server/Goods.h"
#include "server/Inbox.h"
#include "server/Tables.h"

namespace server {

using base::Value;

namespace {

constexpr int64_t DayLength = 24 * 60 * 60;

// How many days the player has come, after her first one.
int64_t daysOf(const Call& call) {
    const Value known = call.block("login_bonus");
    return known.isNull() ? 0 : known["days"].asInt64();
}

// An event begins anew after its last day.
int64_t placeIn(const Value& event, int64_t days) { return (days - 1) % int64_t(event["days"].size()); }

Value contentsOf(const Value& event) {
    std::vector<Value> contents;
    for (const Value& day : event["days"].asList())
        contents.push_back(
            Value::map({{"feature_type", Tables::number(day, "feature_type")}, {"rewards", day["rewards"]}}));
    return contents;
}

Value progressOf(const Value& event, int64_t days, const std::vector<Value>& rewards) {
    const Value detail = Value::map({{"bonus_contents", contentsOf(event)},
                                     {"start_at", event["start_at"]},
                                     {"end_at", event["end_at"]},
                                     {"event_id", event["event_id"]},
                                     {"event_login_id", event["event_login_id"]},
                                     {"user_progress", placeIn(event, days) + 1}});
    return Value::map(
        {{"event_progress", Value::map({{"status", 0}, {"detail", detail}})}, {"event_rewards", rewards}});
}

Value getProgress(Call& call) {
    std::vector<Value> progresses;
    if (const int64_t days = daysOf(call); days > 0)
        for (const Value& event : Tables::own("login")["events"].asList())
            progresses.push_back(progressOf(event, days, {}));
    return Value::map({{"event_progresses", progresses}});
}

// The presents of this day go to the inbox.
Value countDown(const Call& call) {
    const Value day = Tables::own("login")["count_down"];
    for (const Value& present : day["to_inbox"].asList())
        Inbox::put(call, std::string(present["catalog_id"].asText()), present["amount"].asInt64(),
                   Tables::text(day, "message"));
    return day.without("message").with("remain_days", (day["count_end_at"].asInt64() - Clock::now()) / DayLength);
}

const Endpoints endpoints{{"api/v2/eventlogin/get_progress", getProgress}};

}

Value LoginBonus::greet(const Call& call, const Value& top) {
    const Value known = call.block("login_bonus");
    if (!known.isNull() && known["day"].asInt64() == Clock::today()) return top;
    const int64_t days = known.isNull() ? 0 : daysOf(call) + 1;
    call.setBlock("login_bonus", Value::map({{"day", Clock::today()}, {"days", days}}));
    if (days == 0) return top;

    Goods goods(call);
    std::vector<Value> progresses;
    for (const Value& event : Tables::own("login")["events"].asList()) {
        std::vector<Value> rewards;
        for (const Value& reward : event["days"][size_t(placeIn(event, days))]["rewards"].asList())
            rewards.push_back(goods.give({std::string(reward["catalog_id"].asText()), reward["amount"].asInt64()}));
        progresses.push_back(progressOf(event, days, rewards));
    }
    return top.with("event_progresses", progresses)
        .with("count_down", countDown(call))
        .with("inventory", goods.inventory())
        .with("resource", goods.resource());
}

}
