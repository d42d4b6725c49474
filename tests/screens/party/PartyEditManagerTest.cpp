/*
 * Checks how members are put into a party and taken out of it. Each test loads a player with three
 * characters, acts through the PartyEditManager singleton and reads the outcome from its answers
 * or from the party settings in UserStatus. Members are set by character id, such as "ako_01",
 * while overlaps are looked for by actress, such as "ako".
 */
#include "screens/party/PartyEditManager.h"
#include "tests/user/World.h"
#include "user/Unit.h"
#include <gtest/gtest.h>

using Pages::Frame::PartyTop::PartyEditManager;
using Mode = PartyEditManager::Mode;

// Writes the first letter of each of the three members, and "-" for a slot without a unit or whose
// unit has no character: "a-w" would be Ako, nobody, and the witch.
static std::string members(int party) {
    std::string all;
    const auto slots = UserStatus::Instance()->partySetting.getParty(Mode::Normal, party);
    for (int slot = 0; slot < 3; ++slot) {
        const auto unit = slots->getPlayerSetting(slot);
        all += unit && unit->Character() ? unit->Character()->CharaBaseId().substr(0, 1) : "-";
    }
    return all;
}

TEST(PartyEditManager, KeepsMembersTogether) {
    struct Case {
        const char *what, *before;
        int slot;
        const char *chara, *after;
    };
    const Case cases[] = {
        {"somebody takes a place", "auw", 1, "ako_01", "aaw"},
        {"the first empty place before it", "a--", 2, "umi_01", "au-"},
        {"an empty leader's place", "---", 2, "umi_01", "u--"},
        {"the leader goes", "auw", 0, "", "uw-"},
        {"the one in the middle goes", "auw", 1, "", "aw-"},
        {"the last one goes", "auw", 2, "", "au-"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        World world;
        base::Value player = World::property();
        player = player.with("units", list({World::unit("ako_01"), World::unit("umi_01"), World::unit("witch_01")}));
        World::load(player);
        const auto party = UserStatus::Instance()->partySetting.getParty(Mode::Normal, 0);
        for (int slot = 0; slot < 3; ++slot) {
            const char who = c.before[slot];
            // "-" becomes an empty id, which finds no character, so the slot is set to nullptr.
            const auto* chara = UserStatus::Instance()->characterList.find(id(who == 'a'   ? "ako_01"
                                                                              : who == 'u' ? "umi_01"
                                                                              : who == 'w' ? "witch_01"
                                                                                           : ""));
            party->setPlayerSetting(slot, chara ? *chara : nullptr);
        }
        // An empty id takes the member out and the later ones move up. Somebody set behind a gap
        // lands in the first empty slot, so umi sent to slot 2 of "a--" ends in slot 1.
        PartyEditManager::Instance()->setSlotCharacter(Mode::Normal, 0, c.slot, id(c.chara));
        EXPECT_EQ(members(0), c.after);
    }
}

TEST(PartyEditManager, FindsAnActressWhoIsThereAlready) {
    World world;
    base::Value player = World::property();
    World::load(player.with("units", list({World::unit("ako_01"), World::unit("umi_01"), World::unit("witch_01")})));
    const auto manager = PartyEditManager::Instance(); // ako, umi, nobody, ako, umi
    EXPECT_EQ(manager->getOverlapPartySlot(Mode::Normal, 0, 2, id("ako")), 0);
    // The slot being edited doesn't count against itself, so slot 0 is skipped and Ako is found in
    // slot 3. The search goes on past the three slots that members() reads.
    EXPECT_EQ(manager->getOverlapPartySlot(Mode::Normal, 0, 0, id("ako")), 3);
    EXPECT_TRUE(manager->isPartyJoinPermit(Mode::Normal, 0, 0, id("sena")));
    EXPECT_TRUE(manager->isPartyJoinPermit(Mode::Normal, 7, 0, id("ako"))); // no such party
    manager->setForceAwake(true);
    // Reading the flag also clears it, so a caller gets true once for each setForceAwake(true).
    EXPECT_TRUE(manager->IsForceAwake());
    EXPECT_FALSE(manager->IsForceAwake());
}
