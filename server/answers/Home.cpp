#include "net/webapi/wire/QuestKind.h"
#include "server/Clock.h"
#include "server/GameApi.h"
#include "server/Matching.h"
#include "server/Service.h"
#include "server/Tables.h"
#include "server/rules/Bingo.h"
#include "server/rules/Episodes.h"
#include "server/rules/Festas.h"
#include "server/rules/Gacha.h"
#include "server/rules/Inbox.h"
#include "server/rules/LoginBonus.h"
#include "server/rules/Missions.h"
#include "server/rules/Quests.h"
#include "server/rules/Round.h"
#include "server/rules/Social.h"
#include "server/rules/Tutorial.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

// How often the player has come home on this day in Japan, this time included, and on how many days.
Value countVisit(const Call& call) {
    const Value known = call.block("home", Value::map());
    const bool isToday = Tables::number(known, "day") == Clock::today();
    const Value visits = Value::map({{"day", Clock::today()},
                                     {"visits", isToday ? Tables::number(known, "visits") + 1 : 1},
                                     {"days", Tables::number(known, "days") + !isToday}});
    call.setBlock("home", visits);
    return visits;
}

// --- what is announced on buttons

// What comes back is seen once each time: its last round by its id, beside the ids of what has no time.
constexpr const char *Seen = "seen_announcements", *SeenRounds = "seen_announcement_rounds";

bool isSeen(const Call& call, const Value& one) {
    if (one.contains("start_at")) {
        const Value rounds = call.block(SeenRounds, Value::map());
        const Value* known = rounds.find(std::to_string(one["id"].asInt64()));
        return known && !Round::of(one).isAfter(Round::in(*known));
    }
    const Value seen = call.block(Seen);
    return seen.isList() && contains(seen, one["id"]);
}

void noteSeen(const Call& call, const Value& one) {
    const bool comesBack = one.contains("start_at");
    const Value known = call.block(comesBack ? SeenRounds : Seen);
    if (comesBack)
        call.setBlock(SeenRounds, (known.isMap() ? known : Value::map())
                                      .with(std::to_string(one["id"].asInt64()), Round::of(one).notedIn(Value())));
    else {
        std::vector<Value> ids;
        if (known.isList()) ids.assign(known.asList().begin(), known.asList().end());
        ids.push_back(one["id"]);
        call.setBlock(Seen, ids);
    }
}

// What is on, and what the player hasn't looked at yet.
std::vector<Value> unseen(const Call& call) {
    std::vector<Value> news;
    for (const Value& one : Tables::own("home")["announcements"].asList())
        if (Tables::isOn(one) && !isSeen(call, one)) news.push_back(one);
    return news;
}

Value announcements(const Call& call) {
    std::vector<Value> told;
    for (const Value& one : unseen(call)) told.push_back(one.without("start_at").without("end_at"));
    return told;
}

Value setEventAnnounceOlder(Call& call) {
    const Value targets = call.request["target_ids"];
    for (const Value& one : unseen(call))
        if (contains(targets, one["target_id"])) noteSeen(call, one);
    return Value::map();
}

// --- the top

Value banners() {
    std::vector<Value> all;
    for (const Value& banner : Tables::own("home")["banners"].asList())
        if (Tables::isOn(banner)) // it tells until when there is what it leads to, not how long it hangs itself
            all.push_back(
                Value::map({{"banner_id", banner["banner_id"]}, {"end_at", Tables::number(banner, "until")}}));
    return all;
}

// Which of the festas in festas.json is on, from 1: on each third visit of a day, from the second one on, the girls
// speak of it to whoever can go there.
int64_t festaToTalkOf(const Call& call, const Value& visits) {
    if (visits["visits"].asInt64() % 3 != 2) return 0;
    const Value progress = call.block("tutorial_progress");
    const Value *flags = progress.find("flags"), *way = Tables::row("tutorial_flag", "multi_welcome");
    const auto isWay = [way](const Value& flag) { return flag.asInt64() == Tables::number(*way, "flagId"); };
    if (!flags || !way || std::ranges::none_of(flags->asList(), isWay)) return 0;
    const std::string running = Festa::running();
    int64_t place = 0;
    for (auto [id, festa] : Tables::own("festas").asMap())
        if (place++; id.string() == running) return place;
    return 0;
}

// The page of news opens by itself when this changes: the last time that has come. On her first day a player has enough
// to read.
int64_t newsUpdatedAt(const Value& visits) {
    const Value home = Tables::own("home"), *times = home.find("news_updated_at");
    if (!times || visits["days"].asInt64() <= 1) return 0;
    int64_t last = 0;
    for (const Value& at : times->isList() ? times->asList() : std::span(times, 1))
        if (at.asInt64() <= Clock::now()) last = std::max(last, at.asInt64());
    return last;
}

// What the marks on the buttons count, and what the girls speak of.
std::vector<Value> badgesOf(const Call& call, const Value& visits) {
    std::vector<Value> badges;
    const auto add = [&](int category, const std::function<int64_t()>& count) {
        const Value value = call.part("mark " + std::to_string(category) + " at home", count, 0);
        badges.push_back(Value::map({{"category", category}, {"value", value}}));
    };
    using WebApi::QuestKind;
    add(11, [&] { return Inbox::waiting(call); });
    add(12, [&] { return Social::newFollowers(call); });
    add(13, [&] { return Missions::waiting(call); });
    add(14, [&] { return Social::unread(call); });
    add(15, [] { return 0; });
    add(16, [&] { return Bingo::waiting(call); });
    add(43, [&] { return Quests::news(call, QuestKind::SingleQuest); });
    add(44, [&] { return Quests::news(call, QuestKind::MultiEvent) + Quests::news(call, QuestKind::MultiQuest); });
    add(60, [&] { return Matching::invitations(call); });
    add(70, [&] { return Gacha::news(call); });
    constexpr int talk = 100, festaTalk = 101; // no button shows them
    add(talk, [&] { return Quests::takeTalk(call); });
    add(festaTalk, [&] { return festaToTalkOf(call, visits); });
    return badges;
}

Value top(Call& call) {
    const Value visits = countVisit(call), thanks = Social::thanks(call), none = Value::list({});
    Value top = Value::map({{"banners", call.part("home's banners", banners, none)},
                            {"event_announce", call.part(
                                                   "home's news", [&] { return announcements(call); }, none)},
                            {"event_rewards", none},
                            {"has_rejoinable_lobby", Matching::rejoinable(call).has_value()},
                            {"last_login_at", call.block("profile")["last_login_at"]},
                            {"login_count_today", visits["visits"]},
                            {"support_reward", thanks},
                            {"total_login_days", visits["days"]},
                            {"unread_scenarios", unreadEpisodes(call)},
                            {"web_version", 1},
                            {"news_updated_at", newsUpdatedAt(visits)}});
    const auto add = [&](const char* name, const std::function<Value()>& make) {
        if (const Value value = call.part(std::string(name) + " at home", make); !value.isNull())
            top = top.with(name, value);
    };
    add("bingo_info", [&] { return Bingo::info(call); });
    if (!thanks.isNull()) top = top.with("resource", call.block("resource"));
    if (const std::string festa = Festa::running(); !festa.empty())
        add("festa", [&] { return Festa(call, festa).record(); });
    if (visits["visits"].asInt64() == 1) top = Service::tell("home", top); // pages open once a day
    Quests::comeBack(call);
    Value greeting = call.part("the greeting of the day", [&] { return LoginBonus::greet(call, top); }, top);
    greeting = greeting.with("badges", badgesOf(call, visits)); // it can have brought presents
    if (call.block("tutorial_progress")["main_id"].asText() != "main_finish") return greeting;
    const Value* given = greeting.find("inventory"); // what has opened meanwhile opens now
    return greeting.with("inventory", Tutorial::tell(call, given ? *given : Goods(call).inventory()));
}

const Endpoints endpoints{{"api/v2/home/top", top}, {"api/v2/user/set_event_announce_older", setEventAnnounceOlder}};

}
}
