#include "app/Configs.h"
#include "app/AccountHolder.h"
#include "app/AppInfo.h"
#include "assets/Loader.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>
#include <sys/stat.h>

namespace Files = engine::Files;
namespace Preferences = engine::Preferences;

namespace {
class ConfigsTest : public testing::Test {
protected:
    void SetUp() override {
        Preferences::eraseAll();
        useTestParameters();
        Configs::setup("https://api", "https://assets", "pub", "", "", {});
        Files::remove(file());
    }
    void TearDown() override {
        Configs::setLanguage(Configs::LanguageType::JP);
        Configs::resetPlayerToken();
    }
    static void signIn() {
        Configs::setUserId(41, false);
        Configs::setPlayerToken("token", false);
        Configs::setUserHashCode("hash", false);
    }
    static std::string file() { return IO::Loader::getHashFileName(Configs::PersistentDataPath() + "/virovarir.dat"); }
    static std::string key(const char* name) { return Configs::getConnectionSettingSaveKeyName(name); }
    static std::string plain(const std::string& text) {
        const std::string body = text.substr(3); // the byte-order mark
        auto& keys = base::Deployment::get();
        auto bytes = base::decryptAes(base::bytesOf(keys.preferenceKey), base::bytesOf(keys.preferenceIv),
                                      base::fromBase64(body));
        return std::string(bytes.begin(), bytes.end());
    }
};
}

TEST_F(ConfigsTest, EachEnvironmentHasItsOwnAccount) {
    EXPECT_FALSE(Configs::HasAccount());
    signIn();
    EXPECT_TRUE(Configs::HasAccount());
    EXPECT_EQ(key("userId:1"), "https://api:Android:userId:1#");
    Configs::setUserId(7, true); // only in memory
    Configs::setup("https://other", "https://assets", "pub", "", "", {});
    EXPECT_EQ(Configs::UserId(), 0);
    EXPECT_EQ(Configs::PlayerToken(), "");
    Configs::setup("https://api", "https://assets", "pub", "", "", {});
    EXPECT_EQ(Configs::UserId(), 41);
    EXPECT_EQ(Configs::UserHashCode(), "hash");
    Configs::resetPlayerToken();
    EXPECT_FALSE(Configs::HasAccount());
}

TEST_F(ConfigsTest, ADamagedCredentialCountsAsNoAccount) {
    for (const char* name : {"playerToken:1", "userHashCode:1"}) {
        signIn();
        std::string stored = AppInfo::loadString(key(name));
        stored[3] = stored[3] == 'A' ? 'B' : 'A';
        AppInfo::saveString(key(name), stored);
        Configs::loadPerfs();
        EXPECT_EQ(Configs::UserId(), 0);
        EXPECT_EQ(Configs::PlayerToken() + Configs::UserHashCode(), "");
        EXPECT_TRUE(Configs::HasAccount()); // what is stored stays
        Configs::resetPlayerToken();
    }
}

TEST_F(ConfigsTest, AnUnknownLanguageBecomesJapanese) {
    Configs::setLanguage("FR");
    EXPECT_EQ(AppInfo::loadString("lang:1"), "fr");
    AppInfo::saveString("lang:1", "xx");
    Configs::loadPerfs();
    EXPECT_EQ(Configs::LanguageId(), Configs::LanguageType::JP);
    EXPECT_EQ(Configs::Language(), "jp");
    EXPECT_THROW(Configs::setLanguage("xx"), std::invalid_argument);
}

TEST_F(ConfigsTest, AssetPathsFollowTheVersions) {
    Configs::InternalAssetVersion(0);
    Configs::ExternalAssetVersion(0);
    EXPECT_EQ(Configs::InternalAssetPath() + "|" + Configs::ExternalAssetPath(), "rev/|");
    Configs::ExternalAssetVersion(3);
    EXPECT_EQ(Configs::ExternalAssetPath(), "common/");
    EXPECT_EQ(Configs::DebugLoginId()[0], 'i');
    EXPECT_LE(Configs::DebugLoginId().size(), 9u);
}

TEST_F(ConfigsTest, TheAccountFileBringsTheAccountBack) {
    Config::AccountHolder holder;
    Configs::setUserId(0, false);
    EXPECT_FALSE(holder.save());
    EXPECT_FALSE(holder.load());
    signIn();
    EXPECT_TRUE(holder.save());
    EXPECT_EQ(plain(*Files::readText(file())), R"({"userId":41,"token":"token","userHash":"hash"})");

    Configs::setPlayerToken("later", false);
    EXPECT_TRUE(Config::AccountHolder().save()); // it is written once

    Configs::resetPlayerToken();
    Config::AccountHolder next;
    EXPECT_TRUE(next.recovery());
    EXPECT_EQ(Configs::UserId(), 41);
    EXPECT_EQ(Configs::PlayerToken(), "token");
    Preferences::reload();
    EXPECT_TRUE(Configs::HasAccount());
}

TEST_F(ConfigsTest, OnlyADamagedAccountFileIsDeleted) {
    const std::string good = "\xEF\xBB\xBF" + AppInfo::encryptString(R"({"userId":41,"token":"t","userHash":"h"})");
    struct Case {
        std::string content;
        bool loads, hasAccount, stays;
    } cases[] = {
        {good, true, true, true},
        {good.substr(3), true, true, true},
        {good.substr(0, good.size() - 9), false, false, false},
        {"", false, false, false},
        {"!random!", false, false, false},
        {AppInfo::encryptString("[1]"), false, false, false},
        {AppInfo::encryptString(R"({"userId":41,"token":5,"userHash":"h"})"), false, false, false},
        {AppInfo::encryptString(R"({"userId":0,"token":"t","userHash":"h"})"), true, false, true},
        {AppInfo::encryptString(R"({"userId":41,"userHash":"h"})"), true, false, true},
    };
    for (auto& c : cases) {
        Files::write(file(), c.content);
        Config::AccountHolder holder;
        EXPECT_EQ(holder.load(), c.loads) << c.content;
        EXPECT_EQ(holder.HashAccount, c.hasAccount) << c.content;
        EXPECT_EQ(Files::exists(file()), c.stays) << c.content;
    }
    // One that can't be read may be whole.
    Files::remove(file());
    mkdir(file().c_str(), 0700);
    EXPECT_FALSE(Config::AccountHolder().load());
    EXPECT_TRUE(Files::exists(file()));
    Files::remove(file());
}

TEST(AppInfo, TellsVersionsAndMemory) {
    struct Case {
        const char *version, *number;
        AppInfo::DevelopmentType type;
    } cases[] = {{"1.2.3.dev4", "1.2.3", AppInfo::DevelopmentType::Dev},
                 {"1.2.3", "1.2.3", AppInfo::DevelopmentType::Pub},
                 {"1.2.3.Stg", "1.2.3", AppInfo::DevelopmentType::Stg},
                 {"beta", "beta", AppInfo::DevelopmentType::Pub}};
    engine::Device before = engine::device();
    for (auto& c : cases) {
        engine::device().appVersion = c.version;
        EXPECT_EQ(AppInfo::VersionNumber(), c.number);
        EXPECT_EQ(AppInfo::DevType(), c.type);
    }
    using Size = AppInfo::MemorySizeType;
    for (auto [megabytes, size] :
         {std::pair{1500, Size::VeryLow}, {1501, Size::Low}, {4100, Size::Hi}, {4101, Size::Amazing}}) {
        engine::device().memoryMegabytes = megabytes;
        EXPECT_EQ(AppInfo::SystemMemorySizeType(), size);
    }
    engine::device() = before;
    EXPECT_EQ(AppInfo::decryptString(AppInfo::encryptString("あ")), "あ");
    EXPECT_NE(AppInfo::encryptString(""), "");
}
