#include "app/OptionParameters.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "net/webapi/records/CommonPlayer.h"
#include <gtest/gtest.h>

namespace Preferences = engine::Preferences;
using Config::OptionParameters;
using Quality = OptionParameters::QualityType;
using WebApi::Decoder::CommonSettingType;

TEST(OptionParameters, WriteAllDefaultsAtTheFirstStartAndKeepChanges) {
    Preferences::eraseAll();
    {
        OptionParameters options;
        EXPECT_EQ(options.BgmVolume.value(), 0);
        options.setup({});
        EXPECT_EQ(Preferences::getFloat("OPTION_BgmVolume"), 0.75f);
        EXPECT_EQ(Preferences::getText("OPTION_PlayTime"), "0");
        EXPECT_EQ(Preferences::getInt("OPTION_FolderId"), 255);
        options.BgmVolume = 0.5f;
        options.BattleKeyBind = "x";
    }
    OptionParameters next;
    next.setup({});
    EXPECT_EQ(next.BgmVolume.value(), 0.5f);
    EXPECT_EQ(next.BattleKeyBind.value(), "x");
    next.PlayTime = 12;
    OptionParameters::deleteAll();
    EXPECT_FALSE(Preferences::has("OPTION_BgmVolume"));
    EXPECT_EQ(next.BgmVolume.value(), 0.5f);
    next.setup({});
    EXPECT_EQ(next.BgmVolume.value(), 0.75f);
    EXPECT_EQ(next.PlayTime.value(), 12);
}

TEST(OptionParameters, ReadOddValuesAsTheyAreMeant) {
    Preferences::eraseAll();
    Preferences::setInt("OPTION_IsTapEffect", 2);
    Preferences::setInt("OPTION_BattleResolutionType", int(Quality::Hi));
    Preferences::setInt("OPTION_IsPurchaseNotification", 1);
    Preferences::setText("OPTION_PlayTime", "soon");
    OptionParameters options;
    options.setup(CommonSettingType(base::Value::map({{"parental_pass", 1}, {"stopper", 2}, {"push_notify", 0}})));
    EXPECT_FALSE(options.IsTapEffect.value()); // only 1 is on
    EXPECT_EQ(Preferences::getInt("OPTION_IsTapEffect"), 0);
    EXPECT_EQ(options.OnlineResolutionType.value(), Quality::Hi); // as in battle
    EXPECT_TRUE(options.IsFamilySafetyLock.value());
    EXPECT_FALSE(options.IsPurchaseNotification.value()); // the server's word counts
    EXPECT_EQ(options.PlayTime.value(), 0);
}

TEST(OptionParameters, CountOnlyTheTimeInFront) {
    Preferences::eraseAll();
    engine::Device before = engine::device();
    int64_t now = 1'000'000;
    engine::device().now = [&] { return base::DateTime::fromUnix(now); };
    OptionParameters options;
    options.setup({});
    now += 100;
    options.updateTime(false); // pause
    now += 600;
    options.updateTime(true);
    now += 300;
    options.updateTime(false); // quit
    EXPECT_EQ(options.PlayTime.value(), 400 * base::TimeSpan::perSecond);
    engine::device() = before;
}
