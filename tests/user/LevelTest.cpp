/*
 * Checks how level, grade-ups and quality turn into values, how a character's slots are filled,
 * and how a list of pieces is kept. The level tests make characters and pieces straight from the
 * tables of World, while the Chara tests also load a sample player with World::property(). Slots
 * without a piece are filled with defaults, so a change to one slot is checked by comparing all
 * four. Ids are made from names with StrId::cnv, and an error that a call will log is announced
 * with expectError before it.
 */
#include "core/StrId.h"
#include "net/webapi/records/CommonUnit.h"
#include "tests/Errors.h"
#include "tests/user/World.h"
#include "user/Chara.h"
#include <gtest/gtest.h>

using namespace UserData;
using base::Value;

namespace {

Wep wep(const std::string& id, int level, int gradeups = 0, int quality = 0) {
    return Wep(StrId::cnv(id), level, gradeups, 0, {}, quality, {}, 1, false);
}

TEST(Level, OfACharacter) {
    World world;
    auto at = [](int level, int gradeups = 0) {
        return *Chara::getBaseParamFromLevel(StrId::cnv("ako_01"), level, gradeups, 5, {StrId::cnv("guard")});
    };
    // The 79 steps from 100 to 900 are about 10.1 each. Five halves of that make 25, so level 85
    // has 925.
    EXPECT_EQ(at(1).Hp(), 100);
    EXPECT_EQ(at(80).Hp(), 900);
    EXPECT_EQ(at(85).Hp(), 925); // half a step for each level above the 80th
    EXPECT_EQ(at(80).LAttr()[7], 90);
    EXPECT_EQ(at(80).MaxLv(), 80);
    // Two grade-ups raise a character's last level from 80 to 82. For the sword they leave it at
    // 50.
    EXPECT_EQ(at(80, 2).MaxLv(), 82);
    EXPECT_EQ(at(80, 2).Cost(), 20 + 6);
    EXPECT_EQ(at(1).PsvSkills()[0], StrId::cnv("guard"));

    expectError("invalid charaId:" + std::to_string(StrId::cnv("nobody").value));
    EXPECT_FALSE(Chara::getBaseParamFromLevel(StrId::cnv("nobody"), 1, 0, 0, {}));
}

TEST(Level, OfAPiece) {
    World world;
    EXPECT_EQ(wep("sword", 1).LvData().Hp(), 100);
    EXPECT_EQ(wep("sword", 50).LvData().Hp(), 600);
    EXPECT_EQ(wep("sword", 70).LvData().Hp(), 600) << "from when it had more levels";
    EXPECT_EQ(wep("sword", 70).LvData().Lv(), 70);
    // Two grade-ups make 600 into 720, and quality 3 adds 7 on top.
    EXPECT_EQ(wep("sword", 50, 2).LvData().Hp(), 720);
    EXPECT_EQ(wep("sword", 50, 2, 3).LvData().Hp(), 727);
    EXPECT_EQ(wep("sword", 50, 2).LvData().MaxLv(), 50);
    EXPECT_EQ(wep("sword", 50, 0, 3).LvData().LAttr()[7], 91);
    EXPECT_EQ(wep("sword", 50, 0, 3).LvData().SAttr()[1], 91);
    EXPECT_EQ(wep("sword", 50, 0, 3).LvData().SAttr()[2], 90); // its row has two values only
    EXPECT_EQ(wep("stick", 7).LvData().Hp(), 100);             // has one level
    EXPECT_EQ(wep("sword", 1).SkillPoint(), 12);

    LvData preview = wep("sword", 50, 0, 3).LvData();
    LvData::Changes changes;
    // The new hp takes the place of the piece's own, and quality still adds its 7: 32767 + 7 =
    // 32774, which in 16 bits is 32774 - 65536 = -32762. With quality 0, below, nothing is added
    // and 1 stays 1.
    changes.hp = 32767;
    preview.resetParam(changes);
    EXPECT_EQ(preview.Hp(), -32762); // wraps
    changes.hp = 1;
    changes.quality = 0;
    preview.resetParam(changes);
    EXPECT_EQ(preview.Hp(), 1);
    EXPECT_EQ(preview.LAttr()[0], 90);
}

TEST(Level, OfAPreviewHasTheSkillsThatAreOpen) {
    World world;
    auto skills = [](int level) {
        Chara chara(StrId::cnv("ako_01"), level, 0, 0, 0, {}, {}, nullptr, nullptr, nullptr, nullptr, {});
        return std::vector<base::Hash>(chara.LvData().PsvSkills().begin(), chara.LvData().PsvSkills().end());
    };
    UserStatus::Instance()->weaponList.clear(); // knows the default pieces then
    UserStatus::Instance()->equipmentList.clear();
    const base::Hash guard = StrId::cnv("guard"), haste = StrId::cnv("haste");
    // haste opens at level 20 and comes between the two guards, so the order is checked as well.
    EXPECT_EQ(skills(19), (std::vector<base::Hash>{guard, guard}));
    EXPECT_EQ(skills(20), (std::vector<base::Hash>{guard, haste, guard}));
}

// The series of a character and what fills her slots, for each choice of pieces.
TEST(Chara, WearsOneSeries) {
    World world;
    World::load(World::property());
    auto user = UserStatus::Instance();
    auto chara = *user->characterList.find(StrId::cnv("umi_01"));
    auto sword = user->weaponList.getUnique(1, true), broom = user->weaponList.getUnique(3, true);
    auto shield = user->equipmentList.getUnique(5, true);
    auto wears = [&] {
        return std::vector<base::Hash>{chara->WepShort()->Id(), chara->WepLong()->Id(), chara->ArmEquip()->Id(),
                                       chara->LegEquip()->Id()};
    };
    auto ids = [](std::vector<std::string> names) { return StrId::cnv(names); };
    EXPECT_EQ(wears(), ids({"fist", "sling", "sleeve", "boot"}));
    chara->setWepShort(sword, false);
    EXPECT_EQ(wears(), ids({"sword", "sling", "sleeve", "boot"}));
    chara->setWepLong(broom, false); // of the witches: the sword has to go
    EXPECT_EQ(wears(), ids({"wand", "broom", "glove", "sock"}));
    EXPECT_EQ(chara->ArmaSeries(), Chara::Series::Witch);
    // The shield isn't of the witches, so their pieces go. The sword taken off before doesn't come
    // back; defaults fill the rest.
    chara->setArmEquip(shield, false);
    EXPECT_EQ(wears(), ids({"fist", "sling", "shield", "boot"}));
    // Broom and sword can't be worn together. The sword's series wins, and the broom gives way to
    // the default sling.
    chara->setArma(broom, sword, nullptr, nullptr, false); // the last slot that isn't empty decides
    EXPECT_EQ(wears(), ids({"sword", "sling", "sleeve", "boot"}));
    chara->setWepShort(nullptr, false);
    EXPECT_EQ(wears(), ids({"fist", "sling", "sleeve", "boot"}));
}

TEST(Chara, WearsOneAccessoryInEachPlace) {
    World world;
    World::load(World::property());
    auto chara = *UserStatus::Instance()->characterList.find(StrId::cnv("umi_01"));
    auto ids = [](std::vector<std::string> names) { return StrId::cnv(names); };
    EXPECT_EQ(chara->AcsSlots(), ids({"hat", "watch"}));
    // The ribbon pushes out the hat, which has the same place, and joins at the end.
    chara->addAccessory(StrId::cnv("ribbon"));
    EXPECT_EQ(chara->AcsSlots(), ids({"watch", "ribbon"}));
    // An empty id is kept as a slot of its own but brings no attachment.
    chara->addAccessory({});
    EXPECT_EQ(chara->AcsSlots(), ids({"watch", "ribbon", ""}));
    EXPECT_EQ(chara->getAvatarAttachments(), ids({"a_watch", "a_r"}));
    chara->removeAccessory(StrId::cnv("watch"));
    EXPECT_EQ(chara->AcsSlots(), ids({"ribbon", ""}));
    chara->removeAccessory({});
    EXPECT_TRUE(chara->AcsSlots().empty());
}

TEST(Chara, OfAnotherPlayerComesWithHerPieces) {
    World world;
    World::load(World::property());
    Value weapons = Value::list({World::weapon(70, "rifle", 9), World::weapon(71, "sword", 8)});
    Value equipments = Value::list({World::equipment(80, "skates", 7)});
    using namespace WebApi::Decoder;
    // The numbers name pieces by their unique id, looked up in the lists given here: 71 is the
    // sword of level 8 and 70 the rifle of level 9.
    Chara chara(CommonUnitV2Type(World::unit("ako_01", 71, 70, 81, 80)), Chara::Weapons(weapons),
                Chara::Equipments(equipments));
    EXPECT_EQ(chara.WepShort()->LvData().Lv(), 8);
    EXPECT_EQ(chara.WepLong()->LvData().Lv(), 9);
    EXPECT_EQ(chara.LegEquip()->UniqueId(), 80);
    EXPECT_EQ(chara.ArmEquip()->UniqueId(), 80); // number 81 didn't come: the first one stands in
    EXPECT_EQ(chara.CreatedAt(), 1000);
    EXPECT_EQ(chara.CostumeId(), StrId::cnv("dress"));
    EXPECT_EQ(chara.SpSklId(), StrId::cnv("strike"));

    // With empty lists there is no first piece to stand in, so defaults fill the slots.
    Chara bare(CommonUnitV2Type(World::unit("ako_01", 71, 70, 81, 80)), Chara::Weapons(Value::list({})), {});
    EXPECT_TRUE(bare.WepShort()->IsDefault());
    EXPECT_TRUE(bare.LegEquip()->IsDefault());
}

TEST(ArmaList, CountsPiecesOfExchangeGroups) {
    World world;
    WepList list;
    list.clear();
    for (int64_t number : {1, 2}) {
        list.add(std::make_shared<Wep>(StrId::cnv("sword"), 1, 0, 0, IdList(), 0, IdList(), number, false));
    }
    base::Hash blades = StrId::cnv("blades");
    EXPECT_EQ(list.getExgLmtGrpCnt(blades), 2);
    list.remove(1);
    EXPECT_EQ(list.getExgLmtGrpCnt(blades), 1);
    EXPECT_EQ(list.Count(), 1);
    // Number 0 means no piece and gives null without an error. An unknown number also gives null
    // but logs an error, while remove() throws for it.
    EXPECT_EQ(list.getUnique(0, WepList::DEFAULT0, StrId::cnv("ako_01"), true), nullptr);
    EXPECT_THROW(list.remove(1), std::out_of_range);
    expectError("1 is not fonded in ArmamentSettingList /CharaBaseId = ako_01");
    EXPECT_EQ(list.getUnique(1, WepList::DEFAULT0, StrId::cnv("ako_01"), true), nullptr);
}

}
