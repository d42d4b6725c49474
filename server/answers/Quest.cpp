/*
 * Answers the device's questions about quests: which parts, chapters and sections there are, what
 * to show before a stage or a frontier's hex, and the start and end of a section that is a story.
 * The lists go through the request's conditions, leave the rules to Quests, Frontier and Festa,
 * and join what those return. A story takes two calls that share two blocks of the player:
 * startScenario stores a new game_id and the quest, and endScenario compares the id and settles
 * the stored quest.
 */
#include "base/Codec.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Festas.h"
#include "server/rules/Frontiers.h"
#include "server/rules/Quests.h"
#include "server/rules/Tutorial.h"

namespace server {

using base::Value;

namespace {

void append(std::vector<Value>& all, std::vector<Value> more) { all.insert(all.end(), more.begin(), more.end()); }

// A name that is absent or no text becomes an empty one. The view points into the condition, which
// has to outlive it.
std::string_view nameIn(const Value& condition, const char* name) {
    const Value* value = condition.find(name);
    return value && value->isText() ? value->asText() : "";
}

// Several at once, or one in the request itself.
std::vector<Value> conditionsOf(const Value& request) {
    const Value* list = request.find("conditions");
    // Without a list the request is its own single condition, so the callers read the same fields
    // either way.
    if (!list) return {request};
    return {list->asList().begin(), list->asList().end()};
}

Value getParts(Call& call) {
    std::vector<Value> parts;
    for (const Value& condition : conditionsOf(call.request)) {
        const int64_t type = Tables::number(condition, "quest_type");
        append(parts, Quests::parts(call, type));
        // Comes after the parts are gathered, so that nothing it changes can show in those just
        // added.
        Quests::listed(call, type);
    }
    return Value::map({{"parts", parts}});
}

Value getChapters(Call& call) {
    std::vector<Value> chapters, frontiers;
    for (const Value& condition : conditionsOf(call.request)) {
        const int64_t type = Tables::number(condition, "quest_type");
        append(chapters, Quests::chapters(call, type, nameIn(condition, "part_id")));
        Quests::listed(call, type);
        append(frontiers, Frontier::ofEvents(call, nameIn(condition, "part_id")));
    }
    return Value::map({{"chapters", chapters}, {"frontieres", frontiers}});
}

Value getSections(Call& call) {
    std::vector<Value> chapters, sections;
    for (const Value& condition : conditionsOf(call.request)) {
        const int64_t type = Tables::number(condition, "quest_type");
        const Value chapter = Quests::chapter(call, type, nameIn(condition, "chapter_id"));
        // A chapter that isn't found is passed over whole: its sections aren't asked for, and its
        // type isn't reported as listed for it.
        if (chapter.isNull()) continue;
        chapters.push_back(chapter);
        append(sections, Quests::sections(call, type, nameIn(condition, "chapter_id")));
        Quests::listed(call, type);
    }
    const Value unread = call.part("the festa's episodes", [&] { return Festa::unread(call); }, 0);
    return Value::map({{"chapters", chapters}, {"sections", sections}, {"festa_unread_count", unread}});
}

// Shared by plain stages and frontier hexes, which differ in where the support comes from: the
// request for the one, the frontier's hex for the other. The key "preset_units" is there only if
// the section has a preset party.
Value stageInfo(const Call& call, int64_t support) {
    Value::Map info;
    info.set("advantage_units", Festa::advantages(call, nameIn(call.request, "section_id"), Clock::now()));
    info.set("supporters", Quests::supporters(call, support));
    if (auto party = Quests::preset(nameIn(call.request, "section_id")); !party.empty())
        info.set("preset_units", std::move(party));
    return info;
}

Value getStageInfo(Call& call) { return stageInfo(call, Quests::supportOf(call.request)); }

Value getHexInfo(Call& call) {
    const Frontier frontier(call, nameIn(call.request, "frontier_id"));
    const Value perfect = frontier.perfect(),
                info = stageInfo(call, frontier.supportOf(Tables::number(call.request, "hex_id")));
    // The key is left out, not sent as null, where there is no perfect bonus.
    return perfect.isNull() ? info : info.with("perfect_bonus_info", perfect);
}

// --- a section that is a story

Value startScenario(Call& call) {
    // A closed quest leaves both blocks as they were, so a story begun earlier can still be ended.
    if (!Quests::isOpen(call, call.request)) return Value::map({{"status", 1}});
    const Value game = Value(randomText(16));
    // The quiz requests compare their game_id with this block as well. Another start overwrites
    // it, and the earlier id is refused from then on.
    call.setBlock("scenario_game", game);
    call.setBlock("scenario_quest", Quests::named(call.request));
    return Value::map({{"status", 0},
                       {"detail", Value::map({{"game_id", game},
                                              {"has_trailer", false},
                                              {"modified_sections", Value::list({})},
                                              {"quest_type", call.request["quest_type"]},
                                              {"section_id", call.request["section_id"]}})}});
}

// Told twice it counts once.
Value endScenario(Call& call) {
    if (!Value::alike(call.block("scenario_game"), call.request["game_id"])) throw Refusal{Session};
    // The quest comes from what the start stored and not from this request, so the end can't name
    // another one.
    Quests::endWhatBegan(call, call.block("scenario_quest"));
    Goods goods(call);
    const Quests::Progress progress = Quests::seen(call, goods);
    // Has to come before the answer is put together, since that reads the inventory and the
    // resources.
    Tutorial::finish(call, goods, "main_1stQuest");
    return Value::map({{"status", 0},
                       {"detail", Value::map({{"clear_rewards", progress.rewards},
                                              {"other_rewards", Value::list({})},
                                              {"modified_sections", progress.sections},
                                              {"open_chapter_ids", progress.chapters},
                                              {"inventory", Tutorial::tell(call, goods.inventory())},
                                              {"resource", goods.resource()}})}});
}

const Endpoints endpoints{{"api/v2/quest/get_parts", getParts},
                          {"api/v2/quest/get_chapters", getChapters},
                          {"api/v2/quest/get_sections", getSections},
                          {"api/v2/singlequest/get_stage_info", getStageInfo},
                          {"api/v2/frontier/get_stage_info", getHexInfo},
                          {"api/v2/singlequest/start_scenario", startScenario},
                          {"api/v2/singlequest/end_scenario", endScenario}};

}
}
