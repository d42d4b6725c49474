#include "base/Log.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonInventory.h"
#include "screens/shop/GachaPtWin.h"
#include "tests/Errors.h"
#include "tests/user/World.h"
#include "user/Unit.h"
#include <gmock/gmock.h>

using namespace UserData;
using namespace WebApi::Decoder;
using base::Hash;
using base::Value;
using testing::ElementsAre;

namespace {

// A change of nothing, to which a test adds what it is about.
Value inventory() {
    Value::Map all;
    for (const char* key : {"accessories", "achievements", "actresses", "costumes", "equipments", "expiration_items",
                            "items", "memocas", "offerboards", "units", "user_festas", "weapons"})
        all.set(key, Value::list({}));
    return all;
}

TEST(UserStatusMerge, TakesInWhatACallChanged) {
    World world;
    World::load(World::property());
    auto user = UserStatus::Instance();
    Singleton<Common::GachaPtWin::Manager>::Instance()->init();
    auto sword = user->weaponList.getUnique(1, true);

    Value ticket = Value::map({{"number", 5}, {"catalog_id", "ticket"}, {"expire_at", 2000}, {"status", 0}});
    Value change = inventory()
                       .with("weapons", list({World::weapon(1, "sword", 9), World::weapon(8, "rifle")}))
                       .with("items", list({item("item_id", "cake", 0), item("item_id", "iron", 6)}))
                       .with("costumes", list({"dress"}))
                       .with("expiration_items", list({ticket, ticket.with("number", 6).with("status", 1)}))
                       .with("units", list({World::unit("witch_01")}))
                       .with("gacha_pt_factors", list({Value::map({{"id", 100}, {"point", 2}}),
                                                       Value::map({{"id", 500}, {"point", 3}, {"value", "fast"}}),
                                                       Value::map({{"id", 1300}, {"point", 4}, {"value", "umi"}})}));
    Value wallet = Value::map({{"energy", 1}, {"gacha_point", 7 + 2 + 3 + 4 + 5}, {"gem", 2}, {"gold", 3}});
    user->updateUserParams(CommonInventoryType(change), CommonResourceType(wallet), {});

    EXPECT_EQ(sword->LvData().Lv(), 9); // the very piece that ako wears
    EXPECT_EQ(user->weaponList.Count(), 4);
    EXPECT_EQ(user->itemList.getAmount(id("cake")), 0);
    EXPECT_EQ(user->itemList.TotalAmout(), 6);
    EXPECT_EQ(user->resource.GoldMax(), 5000);
    EXPECT_TRUE(user->characterList.contains(id("witch_01")));
    std::vector<std::pair<std::string, int>> causes;
    for (auto& stroke : Singleton<Common::GachaPtWin::Manager>::Instance()->Records())
        causes.emplace_back(stroke.factorStr, stroke.amount);
    EXPECT_THAT(causes, ElementsAre(std::pair("GPF_WIN", 2), std::pair("MISSION_FAST", 3), std::pair("GPF_NAMED", 4),
                                    std::pair("GPF_REST", 5)));

    user->updateUserParams(CommonInventoryType(), CommonResourceType(wallet.with("gold", 77)), {});
    EXPECT_EQ(user->resource.Gold(), 77);
    expectError("invalid item catId : dress");
    user->updateUserParams(CommonInventoryType(inventory().with("items", list({item("item_id", "dress", 1)}))), {}, {});
}

TEST(UserStatusMerge, PutsNewCharactersIntoThePartiesAfterABattle) {
    World world;
    World::load(World::property());
    auto user = UserStatus::Instance();
    auto old = *user->characterList.find(id("ako_01"));
    Value property = World::property();
    user->updateUserParams(
        CommonProfileType(), CommonResourceType(), CommonMaxResourceType(),
        CommonCapacitiesType(property["capacities"].with("cube", 31)),
        WebApi::Records<CommonUnitV2Type>(
            list({World::unit("ako_01", 1, 2).with("level", 6), World::unit("witch_01")})),
        WebApi::Records<CommonActressType>(list({property["actresses"][0].with("actress_point", 9)})),
        CommonInventoryType(inventory()));
    auto ako = *user->characterList.find(id("ako_01"));
    EXPECT_NE(ako, old);
    EXPECT_EQ(old->LvData().Lv(), 5);
    EXPECT_EQ(ako->LvData().Lv(), 6);
    EXPECT_EQ(inSlot(PlayerParty::Mode::Normal, 0, 0), ako);
    EXPECT_EQ(inSlot(PlayerParty::Mode::Normal, 0, 3), old); // the last slot keeps whom it has
    EXPECT_FALSE(user->characterList.contains(id("witch_01")));
    EXPECT_EQ(user->actressList.at(id("ako"))->AP(), 9);
    EXPECT_EQ(user->MaxTotalCubeAmount(), 31);
}

}
