/*
 * Checks which kind of install is chosen and that removing all data spares the account. The choice
 * depends on the type asked for, stored preferences and the asset version, so the fixture clears
 * the preferences before and after each test and puts the static install type back.
 */
#include "boot/Install.h"
#include "app/AccountHolder.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

namespace Preferences = engine::Preferences;
using Type = NextInstall::InstallType;

namespace {

struct InstallTest : testing::Test {
    engine::World world;
    InstallTest() {
        useTestParameters();
        Preferences::eraseAll();
    }
    ~InstallTest() override {
        NextInstall::setInstallType(Type::Internal);
        Preferences::eraseAll();
    }
    static void set(const char* key, int value) {
        Preferences::setInt(Configs::getConnectionSettingSaveKeyName(key), value);
    }
};

}

TEST_F(InstallTest, ChoosesTheKind) {
    struct Case {
        bool isFirst;
        Type asked;
        bool option;
        int installed;
        Type kind;
    };
    Configs::ExternalAssetVersion(121);
    // A first install wins over whatever was asked. Internal becomes Update only if the option is
    // on and the installed version differs, here 120 against 121. Diff stays as it is.
    for (const Case& c : std::vector<Case>{{true, Type::Diff, true, 120, Type::First},
                                           {false, Type::Internal, true, 120, Type::Update},
                                           {false, Type::Internal, true, 121, Type::Internal},
                                           {false, Type::Internal, false, 120, Type::Internal},
                                           {false, Type::Diff, true, 120, Type::Diff}}) {
        set("FULL_INSTALL_SKIP_FALG_KEY", c.isFirst ? 0 : 12);
        set("COMMON_ASSET_INSTALL_VERSION_KEY", c.installed);
        // This key is used as it stands, while those passed to set() go through Configs first.
        Preferences::setInt("OPTION_IsAssetUpdateCheck", c.option);
        NextInstall::setInstallType(c.asked);
        EXPECT_EQ(Install::getNextInstallType(), c.kind);
    }
}

TEST_F(InstallTest, RemovingAllKeepsTheAccount) {
    const std::string other = engine::Files::persistentPath() + "/bundle";
    Configs::setUserId(77, false);
    Configs::setPlayerToken("token", false);
    Configs::setUserHashCode("hash", false);
    auto account = Singleton<Config::AccountHolder>::Instance();
    // Clears away an account left in storage, so that what is read below was saved here.
    account->delete_();
    ASSERT_TRUE(account->save());
    for (bool isAsync : {false, true}) {
        engine::Files::write(other, std::string_view("old"));
        if (isAsync) {
            // The asynchronous removal advances only while frames run, so the loop has to drive it
            // to its end.
            auto run = Install::uninstallAsync().run();
            while (!run.isDone()) world.frame();
        } else {
            Install::uninstall();
        }
        EXPECT_FALSE(engine::Files::exists(other));
        // A fresh holder reads from storage; the singleton would still have the values in memory.
        Config::AccountHolder read;
        EXPECT_TRUE(read.load());
        EXPECT_EQ(read.UserId, 77);
    }
    account->delete_();
    Singleton<Config::AccountHolder>::clear();
    Configs::setUserId(0, false);
}
