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
using testing::StartsWith;

namespace {

TEST(UserStatus, HoldsWhatTheServerTells) {
    World world;
    World::load(World::property());
    auto user = UserStatus::Instance();
    EXPECT_EQ(user->resource.Gem(), 300);
    EXPECT_EQ(user->resource.GoldMax(), 5000);
    EXPECT_EQ(user->weaponList.Count(), 3); // the one without a number isn't there
    EXPECT_EQ(user->MaxTotalArmamentAmount(), 100);
    EXPECT_EQ(user->MaxTotalArmamentLimit(), 200);
    EXPECT_THAT(user->accessoryList, ElementsAre(id("hat"), id("watch"), id("hat")));
    EXPECT_EQ(user->characterList.size(), 2u);
    auto ako = *user->characterList.find(id("ako_01"));
    EXPECT_EQ(ako->WepShort(), user->weaponList.getUnique(1, true));
    EXPECT_TRUE(ako->ArmEquip()->IsDefault());
    EXPECT_EQ(user->actressList.at(ako->ActressId())->LP(), 4);
    EXPECT_EQ(user->itemList.getAmount(id("cake")), 2);
    EXPECT_EQ(user->memocaList.MaxTotalAmount(), 40);

    EXPECT_EQ(user->partySetting.getPartyCount(PlayerParty::Mode::Normal), 1);
    EXPECT_EQ(inSlot(PlayerParty::Mode::Normal, 0, 0), ako);
    EXPECT_EQ(inSlot(PlayerParty::Mode::Normal, 0, 2), nullptr);
    EXPECT_EQ(user->partySetting.getParty(PlayerParty::Mode::Normal, 0)->Units().size(), 4u); // of five
    EXPECT_EQ(inSlot(PlayerParty::Mode::Multi, 2, 0), *user->characterList.find(id("umi_01")));
    EXPECT_EQ(user->partySetting.getParty(PlayerParty::Mode::Multi, 0), nullptr);
}

TEST(UserStatus, KeepsWhatAnAnswerDoesNotMention) {
    World world;
    World::load(World::property());
    auto user = UserStatus::Instance();
    Value little = Value::map({{"parties", Value::map()}});
    World::load(little);
    EXPECT_EQ(user->weaponList.Count(), 3);
    EXPECT_EQ(user->itemList.TotalAmout(), 7);
    EXPECT_EQ(user->partySetting.getPartyCount(PlayerParty::Mode::Normal), 0);
    World::load(little.with("weapons", Value::list({})).with("memocas", list({item("memoca_id", "card", 1)})));
    EXPECT_EQ(user->weaponList.Count(), 0);
    EXPECT_EQ(user->memocaList.MaxTotalAmount(), 40); // no capacities came along
}

TEST(UserStatus, ReportsAndSkipsOrStops) {
    World world;
    auto user = UserStatus::Instance();
    Value property = World::property();
    Value party = Value::map({{"party_number", 0}, {"party_type", "x"}, {"slots", Value::list({})}});
    std::vector<std::string> warnings;
    base::LogListener listener([&](const base::LogLine& line) {
        const bool isOfConstants = line.text.starts_with("defines: "); // this world has few of them
        if (line.type == base::LogType::Warning && !isOfConstants) warnings.push_back(line.text);
    });
    World::load(property.with(
        "parties",
        Value::map({{"a", list({party, party.with("party_type", "rental"), party.with("party_type", nullptr)})}})));
    EXPECT_THAT(warnings, ElementsAre(StartsWith("invalid party mode:x ("), StartsWith("invalid party mode: (")));
    EXPECT_EQ(user->partySetting.getPartyCount(PlayerParty::Mode::Rental), 1);

    Value richer = property.with("resource", property["resource"].with("gold", 9));
    EXPECT_THROW(World::load(richer.with("units", list({nullptr}))), base::NullReference);
    EXPECT_EQ(user->resource.Gold(), 9);
    EXPECT_THROW(World::load(property.without("parties")), base::KeyNotFound);
    EXPECT_THROW(World::load(property.with("units", list({World::unit("ako_01"), World::unit("ako_01")}))),
                 base::DuplicateKey);

    expectError("invalid charaId:" + std::to_string(id("stranger").value));
    expectError("actress \"" + std::to_string(id("umi").value) + "\" is not found");
    World::load(property.with("units", list({World::unit("stranger"), World::unit("umi_01")}))
                    .with("actresses", list({property["actresses"][0]})));
    EXPECT_EQ(user->characterList.size(), 1u);
}

TEST(UserStatus, CountsWhatIsOwned) {
    World world;
    World::load(World::property().with("weapons", list({World::weapon(1, "rifle"), World::weapon(2, "rifle")})));
    auto user = UserStatus::Instance();
    const std::pair<const char*, int64_t> cases[] = {
        {"gold", 1000},  {"gem", 300}, {"energy", 50},  {"gacha_point", 7}, {"coin", 0},  {"ako_01", 1},
        {"witch_01", 0}, {"rifle", 2}, {"skates", 1},   {"uniform", 1},     {"dress", 0}, {"hat", 1},
        {"card", 3},     {"iron", 5},  {"festa_pt", 0}, {"hero", -1},
    };
    for (auto& [name, count] : cases) EXPECT_EQ(user->getResourceCount(id(name)), count) << name;
}

TEST(UserStatus, FindsTheLastAnnouncement) {
    World world;
    auto user = UserStatus::Instance();
    auto info = [](int number, int target) { return Value::map({{"id", number}, {"target_id", target}}); };
    user->setEventAnnouce(WebApi::Records<CommonEventAnnounceType>(list({info(1, 2), info(2, 2), info(3, 5)})));
    using Target = EventAnnouceInfo::Target;
    EXPECT_EQ(user->findeEventAnnounce(Target::Multi)->id, 2);
    user->removeEventAnnounce(Target::Multi);
    EXPECT_EQ(user->findeEventAnnounce(Target::Multi)->id, 1);
    user->removeEventAnnounce(Target::Party);
    EXPECT_EQ(user->eventAnnounce.size(), 2u);
}

TEST(Items, KeepTheirPlaceUntilTheyAreGone) {
    World world;
    Items items;
    auto all = [&] {
        std::vector<std::pair<Hash, int64_t>> out;
        for (auto& elem : items) out.emplace_back(elem.id, elem.amount);
        return out;
    };
    items.setAmount(id("cake"), 0);
    EXPECT_TRUE(all().empty());
    items.setAmount(id("cake"), 5);
    items.addAmount(id("iron"), 3);
    items.addAmount(id("cake"), 1);
    EXPECT_THAT(all(), ElementsAre(std::pair(id("iron"), 3), std::pair(id("cake"), 6)));
    items.addAmount(id("iron"), -3);
    EXPECT_EQ(items.TotalAmout(), 6);
    expectError("invalid item amount: id=" + std::to_string(id("cake").value) + ", amount=-1");
    items.addAmount(id("cake"), -7);
    expectError("invalid item id: id=" + std::to_string(id("card").value));
    items.setAmount(id("card"), 1);
    EXPECT_EQ(items.TotalAmout(), 6);
}

}
