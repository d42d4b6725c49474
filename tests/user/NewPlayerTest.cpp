#include "app/Configs.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "launcher/LocalServer.h"
#include "net/webapi/Client.h"
#include "net/webapi/Request.h"
#include "net/webapi/RpcQueue.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/Account.h"
#include "net/webapi/records/User.h"
#include "net/webapi/wire/Schema.h"
#include "net/webapi/wire/URL.h"
#include "tables/TableContent.h"
#include "tests/tables/TableBundle.h"
#include "tests/tools/TestParameters.h"
#include "user/Unit.h"
#include "user/UserStatus.h"
#include <gtest/gtest.h>

using namespace UserData;

namespace {

// The real client before the local server, with the tables of the sample world.
struct NewPlayer : testing::Test {
    LocalServer server = LocalServer::beside();
    TableBundle tables;
    std::optional<engine::World> world;
    bool isVirtual = (engine::Time::setVirtual(true), true);

    NewPlayer() {
        SingletonClassCollection::release();
        tables.files = TableContent::packAll(LocalServer::world() / "../../../content/tables");
        useTestParameters();
        Configs::IsUseMessagePack(true);
        Configs::setup(base::Deployment::get().api, "", "pub", "", "", std::nullopt);
        WebApi::Request::setup(server.folder());
        world.emplace();
        ServiceLocator<RpcQueue>::create();
    }
    ~NewPlayer() override {
        ServiceLocator<ServiceLocatorRoot>::clear();
        world->frame();
        world.reset();
        SingletonClassCollection::release();
        Timer::ServerClock::reset();
        engine::Time::setVirtual(false);
    }
    bool runUntil(const std::function<bool()>& come) {
        for (double end = engine::Time::unscaledTime() + 60; !come(); world->frame()) {
            if (engine::Time::unscaledTime() > end) return false;
        }
        return true;
    }
};

TEST_F(NewPlayer, HasWhatTheServerGivesToNewcomers) {
    using Property = WebApi::Decoder::Api::User::GetProperty;
    WebApi::Client::Map needs;
    bool isIn = false; // among the keys of the call
    for (const WebApi::Schema::Line& line : WebApi::Schema::calls()) {
        if (line.word == WebApi::Schema::Word::Call) isIn = line.name == WebApi::URL::API_USER_GET_PROPERTY;
        if (line.word == WebApi::Schema::Word::Field && isIn) needs.set(line.name, true);
    }
    ASSERT_EQ(needs.size(), 23u);

    bool isFilled = false;
    ServiceLocator<WebApi::Client>::Instance()->createAccount(std::nullopt, nullptr, [&](const base::Value&) {
        WebApi::Caller::api_user_get_property(needs).subscribe([&](const Property& answer) {
            UserStatus::Instance()->updateUserParams(answer.Result());
            isFilled = true;
        });
    });
    ASSERT_TRUE(runUntil([&] { return isFilled; }));

    auto user = UserStatus::Instance();
    EXPECT_EQ(user->resource.Gold(), 5000);
    EXPECT_EQ(user->resource.EnergyMax(), 99999999);
    auto chara = *user->characterList.find(StrId::cnv("cbase_005_01"));
    EXPECT_EQ(user->partySetting.getParty(PlayerParty::Mode::Normal, 0)->getPlayerSetting(0)->Character(), chara);
    EXPECT_EQ(chara->WepShort(), user->weaponList.getUnique(chara->WepShort()->UniqueId(), true));
    EXPECT_FALSE(chara->WepLong()->IsDefault());
    EXPECT_TRUE(chara->ArmEquip()->IsDefault() && chara->LegEquip()->IsDefault());
    EXPECT_GT(chara->LvData().Hp(), 0);
    EXPECT_EQ(user->tutorialData.CurMainProg()->Next(), nullptr);

    EXPECT_FALSE(user->newMarkData.setOld({}));
    EXPECT_FALSE(user->newMarkData.isNew(StrId::cnv("cbase_005_01"))); // nothing is marked as new at the moment

    // What the player has seen is told to the server once.
    for (int time = 0; time < 2; ++time) {
        user->tutorialData.finishFlag("name_given");
        EXPECT_EQ(user->newMarkData.setOld(StrId::cnv("cbase_006_01")), time == 0);
    }
    auto sent = [&](const std::string& path) {
        std::vector<base::Value> maps;
        for (const std::string& line : server.requests()) {
            size_t at = line.find(path + " {");
            if (at == line.npos) continue;
            maps.push_back(base::readJson(line.substr(at + path.size())).without("d").without("req_id"));
        }
        return maps;
    };
    EXPECT_TRUE(runUntil([&] { return !sent("set_older").empty(); }));
    for (int frame = 0; frame < 60; ++frame) world->frame();
    EXPECT_EQ(sent("set_tutorial_flag"), std::vector{base::readJson(R"({"flag": 20})")});
    EXPECT_EQ(sent("set_older"), std::vector{base::readJson(R"({"catalog_ids": ["cbase_006_01"]})")});
    EXPECT_EQ(server.errors(), std::vector<std::string>());
}

}
