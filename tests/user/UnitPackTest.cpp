#include "core/StrId.h"
#include "tests/tools/Allocations.h"
#include "tests/user/World.h"
#include "user/Unit.h"
#include <gtest/gtest.h>
#include <random>

using namespace UserData;

namespace {

std::shared_ptr<Chara> ako() { return *UserStatus::Instance()->characterList.find(StrId::cnv("ako_01")); }

std::vector<int> stats(const Unit& unit) {
    const Chara& chara = *unit.Character();
    std::vector<int> all;
    auto add = [&](const LvData& lv) {
        for (int v : {lv.Lv(), lv.Hp(), lv.LAtk(), lv.SAtk(), lv.Def(), lv.Spd(), lv.UpgCnt(), lv.MaxLv(), lv.Cost()})
            all.push_back(v);
        for (int v : lv.LAttr()) all.push_back(v);
        for (int v : lv.SAttr()) all.push_back(v);
    };
    add(chara.LvData());
    add(chara.WepShort()->LvData());
    add(chara.WepLong()->LvData());
    add(chara.ArmEquip()->LvData());
    add(chara.LegEquip()->LvData());
    all.push_back(chara.UpgBonus().cost);
    all.push_back(chara.WepShort()->SkillPoint());
    return all;
}

TEST(UnitPack, ReachesAnotherPlayerWhole) {
    World world;
    World::load(World::property());
    Unit mine(ako(), false);
    mine.playerId = 42;
    auto bytes = mine.pack();
    EXPECT_EQ(bytes->size(), static_cast<size_t>(mine.Size()));

    Unit theirs;
    theirs.unpack(bytes, 0);
    EXPECT_EQ(stats(theirs), stats(mine));
    EXPECT_EQ(theirs.hash, mine.hash);
    EXPECT_EQ(theirs.playerId, 42);
    EXPECT_NE(theirs.Character()->WepShort(), mine.Character()->WepShort());
    EXPECT_EQ(theirs.Character()->WepShort()->UniqueId(), 0);
    EXPECT_EQ(theirs.Character()->WepShort()->getMemoca(0), StrId::cnv("card"));
    EXPECT_EQ(theirs.Character()->AcsSlots(), StrId::cnv(std::vector<std::string>{"hat", "watch", ""}));

    uint32_t before = mine.hash;
    mine.pack();
    EXPECT_EQ(mine.hash, before);
    ako()->addAccessory(StrId::cnv("ribbon"));
    mine.pack();
    EXPECT_NE(mine.hash, before);
    Unit ai(ako(), true), copy(ai);
    EXPECT_FALSE(copy.IsAi());
}

// The very bytes, since other versions of the game read them too.
TEST(UnitPack, LaysALevelOutAsAgreed) {
    LvData level(nullptr,
                 {.lv = 2,
                  .exp = 3,
                  .hp = 4,
                  .lAtk = 5,
                  .lAttr = {6, -7},
                  .sAtk = 8,
                  .sAttr = {9},
                  .def = 10,
                  .spd = 11,
                  .upgCnt = 12,
                  .maxLv = 13,
                  .psvSkills = {base::Hash{0x01020304}},
                  .cost = 14},
                 0);
    EXPECT_EQ(*level.pack(), (base::Bytes{0, 2, 0, 0, 0,  0, 0,  0, 0,  3, 0,  4, 0, 5, 2, 0, 6, 0xFF, 0xF9, 0, 8,
                                          1, 0, 9, 0, 10, 0, 11, 0, 12, 0, 13, 1, 1, 2, 3, 4, 0, 14,   0,    0}));
}

// Whatever a stranger sends is read or refused, and nothing of it stays.
TEST(UnitPack, SurvivesDamage) {
    World world;
    World::load(World::property());
    Unit mine(ako(), false);
    const base::Bytes whole = *mine.pack();
    std::mt19937 random(1);
    int read = 0, refused = 0;
    size_t memory = 0;
    for (int i = 0; i < 100'000; ++i) {
        if (i == 10'000) memory = __sanitizer_get_current_allocated_bytes();
        auto damaged = std::make_shared<base::Bytes>(whole);
        for (unsigned n = random() % 4; n-- > 0;)
            (*damaged)[random() % damaged->size()] = static_cast<uint8_t>(random());
        if (random() % 2) damaged->resize(random() % damaged->size());
        Unit unit;
        try {
            unit.unpack(damaged, 0);
            ++read;
        } catch (const std::exception&) {
            ++refused;
        }
    }
    EXPECT_LT(__sanitizer_get_current_allocated_bytes(), memory + 100'000);
    EXPECT_GT(read, 10'000);
    EXPECT_GT(refused, 10'000);
}

}
