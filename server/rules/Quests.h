#pragma once
#include "server/rules/Goods.h"

// How far the player is in all quests, and what of them is open to her. Parts, chapters and sections stand in the
// tables; content/server/quests.json has when they begin and end, and who helps.
namespace server::Quests {

// So many seconds before it begins, something stands in the lists with its day. Earlier it would only be in the way.
constexpr int64_t AnnouncedFor = 8 * 86400;

// What a won stage, or a story that was seen to its end, has changed.
struct Progress {
    std::vector<base::Value> rewards;         // of the first time
    std::vector<base::Value> treasures;       // her helper's thanks
    std::vector<base::Value> sections;        // as CommonQuestSectionType, with those that it has opened
    std::vector<base::Value> chapters;        // ids of those that it has opened
    base::Value missions;                     // of the stage, with what they bring; null: it has none
    std::vector<base::Value> completeRewards; // now that all of them are done
};

// The section that a request names; null where the tables don't know it.
const base::Value* sectionOf(const base::Value& request);
// Which stage a request to its start or its end means; empty where the tables don't know its section.
std::string stageOf(const base::Value& request);
// What of a request names the section. Its end is about the one that has begun, whatever its own request says. Null
// where an older server has begun it.
base::Value named(const base::Value& request);
void endWhatBegan(Call& call, const base::Value& named);

// Events that have come back begin anew. All functions here see to it; a visit does so before it is noted, since for an
// account from before rounds were known her last one tells which she has played.
void comeBack(const Call& call);

// "quest_type", "section_id" and "level" of the request tell which one. It changes nothing where they name none.
void begun(const Call& call);
Progress won(const Call& call, Goods& goods, const base::Value& missionsNow); // those that this battle has fulfilled
Progress seen(const Call& call, Goods& goods);

bool isOpen(const Call& call, const base::Value& request);
bool isOn(const base::Value& request);                  // its section's time has come, and isn't over
std::optional<int64_t> end(const base::Value& request); // when its section is over; none: never
int64_t news(const Call& call, int64_t type); // how many she hasn't begun; for rooms, those that no list has shown her
void listed(const Call& call, int64_t type);  // she has one now

int64_t takeTalk(const Call& call); // what home speaks of: a place in "talked_of", counted from 1, once; 0: nothing

// Records for the lists, in the order of the tables.
std::vector<base::Value> parts(const Call& call, int64_t type);
std::vector<base::Value> chapters(const Call& call, int64_t type, std::string_view part);
std::vector<base::Value> sections(const Call& call, int64_t type, std::string_view chapter);
base::Value chapter(const Call& call, int64_t type, std::string_view id); // null: it isn't open

// Who fights in a section that brings its own party, each with what she wears; empty: the player's own.
std::vector<base::Value> preset(std::string_view section);

// Whose girls can be borrowed for a stage, as the column "supportType" has it. Nobody's also where no girl fights.
enum Support { Nobodys = 0, TheStorys = 1, PlayersOwn = 2, Everybodys = 3 };
int64_t supportOf(const base::Value& request); // of a section's level

// Those that no player owns have numbers below 0.
std::vector<base::Value> supporters(const Call& call, int64_t support = Everybodys);
base::Value supporter(const Call& call, int64_t userId); // with what she wears; null: nobody

}
