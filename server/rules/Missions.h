#pragma once
#include "server/GameApi.h"

// What players do, for all that counts it: daily missions and achievements.
namespace server::Missions {

// As the column "category" of both tables has them.
enum Deed {
    WeaponUsed = 10, // of "1/3": the column "category" of weapon_base, and its "type"
    Recycled = 20,
    Analyzed = 30,
    Enhanced = 40,
    MultiPlayed = 50,
    Cleared = 60, // with the actresses of the party
    BirthdayCleared = 70,
    Drawn = 110,
    Exchanged = 120,
    GoldSpent = 130,
    Felled = 140, // enemies; only the bingo card asks for them
};

// `with`: what a mission can ask for in "value1", and a cell of the bingo card beside its number
// (server/rules/Bingo.h). One that asks for something else doesn't count the deed.
void happened(const Call& call, Deed deed, int64_t times = 1, const std::vector<std::string>& with = {});

// The day whose missions she does: no earlier one than the last on which she did something (Clock::todayAfter).
int64_t day(const Call& call);

// How often, today for a daily mission, ever for an achievement.
int64_t today(const Call& call, std::string_view mission);
int64_t ever(const Call& call, const std::string& deed); // its number, or one of Bingo::conditions
int64_t waiting(const Call& call);                       // rewards that can be had

}
