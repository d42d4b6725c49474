// What there is for coming each day. content/server/login.json has the events, and the days that all count down to.
#include "server/rules/LoginBonus.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Bingo.h"
#include "server/rules/Festas.h"
#include "server/rules/Goods.h"
#include "server/rules/Inbox.h"
#include "server/rules/Round.h"

namespace server {

using base::Value;

namespace {

constexpr int64_t DayLength = 24 * 60 * 60;

// {"day": 20000, "days": 3, "events": {"login_winter": {"since": 17…, "until": 17…, "days": 2}}}: when the player came
// last, on how many days after her first one, and on how many of each event.
constexpr const char* Block = "login_bonus";

// Who has come since before events were counted goes on where she was. So does who knows a later round: her sheet once
// began anew each month.
int64_t daysOf(const Value& known, const Value& event) {
    const Value* events = known.find("events");
    if (!events) return Tables::number(known, "days");
    const Value* own = events->find(event["event_login_id"].asText());
    const bool goesOn = own && !Round::of(event).isAfter(Round::in(*own));
    return goesOn ? (*own)["days"].asInt64() : 0;
}

std::vector<Value> running() {
    std::vector<Value> events;
    for (const Value& event : Tables::own("login")["events"].asList())
        if (Tables::isOn(event) && !event["days"].empty()) events.push_back(event);
    return events;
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
    for (const Value& event : running())
        if (const int64_t days = daysOf(call.block(Block, Value::map()), event); days > 0)
            progresses.push_back(progressOf(event, days, {}));
    return Value::map({{"event_progresses", progresses}});
}

// The presents of this day go to the inbox. Null when there is nothing to wait for.
Value countDown(const Call& call) {
    const Value day = Tables::own("login", {"count_down"});
    const int64_t left = Tables::number(day, "count_end_at") - Clock::now();
    if (!Tables::isOn(day) || left <= 0) return {};
    for (const Value& present : day["to_inbox"].asList())
        Inbox::put(call, std::string(present["catalog_id"].asText()), present["amount"].asInt64(),
                   Tables::text(day, "message"));
    return day.without("message").without("start_at").with("remain_days", left / DayLength);
}

const Endpoints endpoints{{"api/v2/eventlogin/get_progress", getProgress}};

}

Value LoginBonus::greet(const Call& call, const Value& top) {
    const Value known = call.block(Block, Value::map());
    const int64_t lastDay = Tables::number(known, "day");
    Goods goods(call);
    const auto settleFestas = [&] {
        goods.part("what festas leave", [&] { return Festa::comeBack(call, goods), Value(); });
    };
    if (lastDay == Clock::todayAfter(lastDay)) {
        settleFestas(); // an author can have changed them meanwhile
        return top.with("inventory", goods.inventory());
    }
    const bool isFirst = known.size() == 0;
    std::vector<Value> progresses;
    Value events = known.contains("events") ? known["events"] : Value::map(); // also those that are away today
    if (!isFirst)
        for (const Value& event : running()) {
            const std::string id(event["event_login_id"].asText());
            const int64_t days = daysOf(known, event) + 1;
            const Value progress = goods.part("the login sheet \"" + id + "\"", [&] {
                std::vector<Value> rewards;
                for (const Value& reward : event["days"][size_t(placeIn(event, days))]["rewards"].asList())
                    rewards.push_back(
                        goods.give({std::string(reward["catalog_id"].asText()), reward["amount"].asInt64()}));
                return progressOf(event, days, rewards);
            });
            const bool isGiven = !progress.isNull(); // else she has this day once its mistake is mended
            events = events.with(id, Round::of(event).notedIn(Value::map({{"days", days - !isGiven}})));
            if (isGiven) progresses.push_back(progress);
        }
    call.setBlock("login_bonus", Value::map({{"day", Clock::today()},
                                             {"days", isFirst ? 0 : Tables::number(known, "days") + 1},
                                             {"events", events}}));
    if (isFirst) return top;
    settleFestas();
    call.part("what the last bingo card has earned", [&] { return Bingo::settle(call), Value(); });
    const Value waiting = call.part("the days that all count", [&] { return countDown(call); });
    const Value greeting = top.with("event_progresses", progresses)
                               .with("inventory", goods.inventory())
                               .with("resource", goods.resource());
    return waiting.isNull() ? greeting : greeting.with("count_down", waiting);
}

}
