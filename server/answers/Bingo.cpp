// The bingo card that runs now. Looking at it brings what its missions and lines have earned meanwhile.
#include "server/rules/Bingo.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Goods.h"
#include "server/rules/Inbox.h"
#include "server/rules/Missions.h"
#include "server/rules/Round.h"

namespace server {

using base::Value;

namespace {

enum State { NotYet = 0, Done = 1, Received = 2 };

const Value* cardRow(const Value& running) {
    const Value* id = running.isNull() || !Tables::isOn(running) ? nullptr : running.find("card");
    return id ? Tables::row("bingo_card", id->asText()) : nullptr;
}

const Value& cellsOf(const Value& running) { return Tables::rows(Tables::text(*cardRow(running), "cardMission")); }

// What a mission counts: a deed by its number, "60", or one with conditions, "60 actress_006_001 ConditionID/2".
struct Counted {
    int64_t deed = 0;
    std::vector<std::string> conditions{};
    std::string key() const {
        std::string key = std::to_string(deed);
        for (const std::string& condition : conditions) key += " " + condition;
        return key;
    }
};

// `card`: the running one, or what the player has of one that is over. No deed where the author has forgotten to name
// one: then nobody can do it, and the rest of the card goes on.
Counted countedBy(const Value& card, const Value& mission) {
    const std::string id = Tables::text(mission, "categoryId");
    const Value *deeds = card.find("deeds"), *deed = deeds ? deeds->find(id) : nullptr;
    const Value* category = Tables::row("bingo_mission_category", id);
    if (!deed || !category) return {};
    Counted counted{deed->asInt64()};
    const Value *named = category->find("argTypes"), *told = mission.find("values");
    if (!named || !told) return counted; // once, and in any way
    const Value &types = *named, &values = *told;
    for (size_t i = 1; i < std::min(types.size(), values.size()); ++i) {
        const std::string type(types[i].asText()), value(values[i].asText());
        if (value.empty()) continue; // anybody
        const bool isPair = type == "QuestType" || type == "GearCategoryID";
        if (isPair && ++i == values.size()) break;
        counted.conditions.push_back(isPair ? value + "/" + std::string(values[i].asText())
                                     : type == "AttrID" || type == "ConditionID" ? type + "/" + value
                                                                                 : value);
    }
    return counted;
}

// "60 actress_006_001 ConditionID/2". What the player has of a card knows it, whatever the tables say now.
std::string keyOf(const Value& card, const Value& mission) {
    const Value* noted = mission.find("key");
    return noted ? std::string(noted->asText()) : countedBy(card, mission).key();
}

// With what the player has done by now of all that the card counts and `before` lacks.
Value doneBefore(const Call& call, const Value& running, Value before) {
    for (auto [position, mission] : cellsOf(running).asMap())
        if (const std::string key = countedBy(running, mission).key(); !before.contains(key))
            before = before.with(key, Missions::ever(call, key));
    return before;
}

// As the card is now: what it owes her is paid by this, also when all of it is gone from the tables.
Value noted(const Value& state, const Value& running) {
    Value::Map cells;
    for (auto [position, mission] : cellsOf(running).asMap())
        cells.set(position.string(), mission.with("key", countedBy(running, mission).key()));
    return Round::of(running).notedIn(state).with("row", *cardRow(running)).with("cells", cells);
}

// {"bingo_001": {…}}: how she has left each card. It can be back in the same round, where an author lets it end later
// or has taken it away by mistake.
constexpr const char* Left = "bingo_left";

bool isSameRound(const Value& known, const Value& running) {
    return !known.isNull() && Value::alike(known["card"], running["card"]) &&
           !Round::of(running).isAfter(Round::in(known));
}

// {"card": "bingo_001", "since": 17…, "until": 17…, "seen": [1, 2], "before": {"60": 14}, "row": {…}, "cells":
// {"1": {…}}}: "before" has what the player had done when she first saw the card, or a cell that has changed; it is
// empty for cards from before they came back. "row" and "cells" are the card's own.
Value stateOf(const Call& call, const Value& running) {
    const Value known = call.block("bingo"), blank = Value::map({{"card", running["card"]}, {"seen", Value::list({})}});
    if (!known.isNull() && !known.contains("before")) { // from before cards came back
        const Value first = noted(known.without("since").with("before", Value::map()), running);
        call.setBlock("bingo", first);
        return first;
    }
    if (isSameRound(known, running)) {
        Value now = noted(known, running);
        if (!known["before"].empty()) now = now.with("before", doneBefore(call, running, known["before"]));
        if (!(now == known)) call.setBlock("bingo", now);
        return now;
    }
    Bingo::settle(call);
    const Value all = call.block(Left, Value::map()), *left = all.find(running["card"].asText());
    const Value anew = left && isSameRound(*left, running)
                           ? noted(*left, running)
                           : noted(blank, running).with("before", doneBefore(call, running, Value::map()));
    call.setBlock("bingo", anew);
    return anew;
}

// How often the player has done what the mission's category counts. A cell that has changed begins when she sees it.
int64_t progressOf(const Call& call, const Value& card, const Value& before, const Value& mission) {
    const std::string key = keyOf(card, mission);
    if (!before.empty() && !before.contains(key)) return 0;
    return Missions::ever(call, key) - Tables::number(before, key.c_str());
}

int64_t targetOf(const Value& mission) {
    const Value* values = mission.find("values");
    return values && !values->empty() ? std::max(std::stoll(std::string((*values)[0].asText())), 1LL) : 1;
}

struct Card {
    std::string id;
    int row;
    std::vector<int> seen; // positions whose reward was given
    std::vector<Value> missions;
    std::vector<int64_t> progress, targets;
    bool isAchieved(int position) const { return progress[size_t(position) - 1] >= targets[size_t(position) - 1]; }
    bool isSeen(int position) const { return std::ranges::count(seen, position) > 0; }
};

std::optional<Card> cardOf(const Call& call) {
    const Value running = Tables::own("bingo");
    const Value* row = cardRow(running);
    if (!row) return {};
    Card card{std::string(running["card"].asText()), Tables::number(*row, "cardSize") ? 3 : 5, {}, {}, {}, {}};
    const Value& cells = cellsOf(running);
    const Value state = stateOf(call, running);
    for (int position = 1; position <= card.row * card.row; ++position) {
        const Value* mission = cells.find(std::to_string(position));
        if (!mission) throw std::runtime_error(card.id + " has no cell " + std::to_string(position));
        card.missions.push_back(*mission);
        card.progress.push_back(progressOf(call, running, state["before"], *mission));
        card.targets.push_back(targetOf(*mission));
    }
    for (const Value& position : state["seen"].asList()) card.seen.push_back(position.asInt());
    return card;
}

int linesOf(int row, const std::vector<int>& achieved) {
    const auto has = [&](int index) { return std::ranges::count(achieved, index + 1) > 0; };
    int lines = 0;
    const auto look = [&](int start, int step) {
        bool isWhole = true;
        for (int k = 0; k < row; ++k) isWhole &= has(start + k * step);
        lines += isWhole;
    };
    for (int i = 0; i < row; ++i) {
        look(i, row);
        look(i * row, 1);
    }
    look(0, row + 1);
    look(row * (row - 1), 1 - row);
    return lines;
}

std::vector<Goods::Good> prizeOf(const Value& card, int line) {
    const std::string prize = "prize" + std::to_string(line);
    return Goods::in(card, prize + "CatalogIds", prize + "Counts");
}

Value told(int position, const Value& rewards) { return Value::map({{"position", position}, {"rewards", rewards}}); }

// Null where there is no card.
Value lookAtCard(const Call& call) {
    const std::optional<Card> card = cardOf(call);
    if (!card) return {};
    Goods goods(call);
    const Value& row = *Tables::row("bingo_card", card->id);
    std::vector<Value> missions, missionRewards, lineRewards, seen;
    std::vector<int> achieved;
    for (int position = 1; position <= card->row * card->row; ++position) {
        const Value& mission = card->missions[size_t(position) - 1];
        const int64_t progress = card->progress[size_t(position) - 1], target = card->targets[size_t(position) - 1];
        const bool isDone = card->isAchieved(position), isSeen = card->isSeen(position);
        if (isDone || isSeen) {
            achieved.push_back(position);
            seen.emplace_back(position);
        }
        if (isDone && !isSeen)
            missionRewards.push_back(told(position, goods.give(Goods::in(mission, "catalogIds", "counts"))));
        missions.push_back(Value::map({{"position", position},
                                       {"mission_status", int(isSeen   ? Received
                                                              : isDone ? Done
                                                                       : NotYet)},
                                       {"progression_rate", std::min<int64_t>(1000, progress * 1000 / target)},
                                       {"progression_value", std::min(progress, target)}}));
    }
    for (int line = linesOf(card->row, card->seen) + 1; line <= linesOf(card->row, achieved); ++line)
        lineRewards.push_back(told(line, goods.give(prizeOf(row, line))));
    call.setBlock("bingo", stateOf(call, Tables::own("bingo")).with("seen", seen));
    const Value state = Value::map({{"card_count", 1},
                                    {"card_id", card->id},
                                    {"card_order", 1},
                                    {"end_at", Tables::own("bingo")["end_at"]},
                                    {"missions", missions}});
    return Value::map({{"bingo_card", state},
                       {"inventory", goods.inventory()},
                       {"line_rewards", lineRewards},
                       {"mission_rewards", missionRewards},
                       {"resource", goods.resource()}});
}

Value bingo(Call& call) {
    const Value card = call.part("the bingo card", [&] { return lookAtCard(call); }),
                done = Value::map({{"status", 0}});
    return card.isNull() ? done : done.with("detail", card);
}

const Endpoints endpoints{{"api/v2/home/bingo", bingo}};

}

void Bingo::settle(const Call& call) {
    const Value known = call.block("bingo"), running = Tables::own("bingo");
    if (known.isNull() || !running.contains("card")) return; // it would begin anew if the file came back
    const Value* noted = known.find("row");                  // older accounts go by the tables
    const Value* row = noted ? noted : Tables::row("bingo_card", known["card"].asText());
    if (!row || (Tables::isOn(running) && isSameRound(known, running))) return;
    const int side = Tables::number(*row, "cardSize") ? 3 : 5;
    const Value &cells = noted ? known["cells"] : Tables::rows(Tables::text(*row, "cardMission")),
                *before = known.find("before");
    const Value& counted = known.contains("deeds") ? known : running; // as the version before has noted it
    std::vector<Goods::Good> rest;
    const auto add = [&rest](const std::vector<Goods::Good>& goods) {
        rest.insert(rest.end(), goods.begin(), goods.end());
    };
    std::vector<int> seen, achieved;
    for (const Value& position : known["seen"].asList()) seen.push_back(position.asInt());
    achieved = seen;
    for (int position = 1; position <= side * side; ++position) {
        const Value* mission = std::ranges::count(seen, position) ? nullptr : cells.find(std::to_string(position));
        if (!mission || progressOf(call, counted, before ? *before : Value::map(), *mission) < targetOf(*mission))
            continue;
        achieved.push_back(position);
        add(Goods::in(*mission, "catalogIds", "counts"));
    }
    for (int line = linesOf(side, seen) + 1; line <= linesOf(side, achieved); ++line) add(prizeOf(*row, line));
    call.setBlock("bingo", Value());
    std::vector<Value> paid(achieved.begin(), achieved.end());
    call.setBlock(Left,
                  call.block(Left, Value::map())
                      .with(std::string(known["card"].asText()), known.without("row")
                                                                     .without("cells")
                                                                     .with("seen", paid)
                                                                     .with("before", before ? *before : Value::map())));
    for (const Goods::Good& good : rest) Inbox::put(call, good.id, good.amount, "ビンゴの報酬です");
}

int64_t Bingo::waiting(const Call& call) {
    const std::optional<Card> card = cardOf(call);
    int64_t count = 0;
    for (int position = 1; card && position <= card->row * card->row; ++position)
        count += card->isAchieved(position) && !card->isSeen(position);
    return count;
}

std::set<std::string> Bingo::conditions(const Call& call, int64_t deed, const std::vector<std::string>& with) {
    std::set<std::string> names;
    const Value running = Tables::own("bingo");
    if (!cardRow(running)) return names;
    call.part("what the bingo card counts", [&] {
        stateOf(call, running); // what she does counts from now on, also before she has seen the card
        for (auto [position, mission] : cellsOf(running).asMap()) {
            const Counted counted = countedBy(running, mission);
            const bool isMet = std::ranges::all_of(counted.conditions, [&](const std::string& condition) {
                return std::ranges::count(with, condition) > 0;
            });
            if (counted.deed == deed && !counted.conditions.empty() && isMet) names.insert(counted.key());
        }
        return Value();
    });
    return names;
}

Value Bingo::info(const Call& call) {
    const std::optional<Card> card = cardOf(call);
    if (!card) return {};
    return Value::map({{"achieved_mission_count", int64_t(card->seen.size())},
                       {"bingo_id", 1},
                       {"end_at", Tables::own("bingo")["end_at"]}});
}

}
