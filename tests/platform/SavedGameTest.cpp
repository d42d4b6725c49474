/*
 * Leads the saved game service through refusals, signing in, loading and saving, with a recording
 * bridge as the platform. What can't begin returns false and tells its callback so at once. What
 * has begun is answered by a message and a frame, and until then other operations are refused.
 */
#include "app/AppInfo.h"
#include "engine/Object.h"
#include "engine/World.h"
#include "platform/NativeReceiver.h"
#include "platform/SocialServiceUtilityAndroidTrevok.h"
#include "tests/platform/RecordingBridge.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using base::Value;
using Common::SocialServiceUtilityAndroidTrevok;

// However the platform behaves, there is one answer, and the next operation can begin.
TEST(SavedGame, AnswersOnceWhateverThePlatformDoes) {
    useTestParameters();
    engine::World world;
    Platform::RecordedPlatform bridge;
    NativeReceiver::create();
    const std::string games = "jp.trevok.mirel.GooglePlayGamesPlugin.", saves = "jp.trevok.libs.gms.SaveGames.";
    std::vector<std::string> heard;
    const auto hear = [&](bool ok) { heard.push_back(ok ? "yes" : "no"); };
    const auto read = [&](bool ok, const std::string& text) { heard.push_back((ok ? "yes " : "no ") + text); };
    // Delivers one message, runs the frame in which it is heard and takes what the callbacks have
    // noted.
    const auto answer = [&](const char* object, const char* method, const std::string& text) {
        Platform::send(object, method, text);
        world.frame();
        return std::exchange(heard, {});
    };
    using Heard = std::vector<std::string>;

    SocialServiceUtilityAndroidTrevok service;
    // Without set answers the bridge throws Missing, which the service has to turn into a refusal.
    EXPECT_FALSE(service.login(hear)) << "nobody signs in here";
    EXPECT_EQ(std::exchange(heard, {}), Heard{"no"});
    EXPECT_FALSE(service.IsRunning());
    EXPECT_FALSE(service.save("x", hear));
    EXPECT_FALSE(service.load(read));
    EXPECT_EQ(std::exchange(heard, {}), (Heard{"no", "no "}));

    bridge->answersAll = true;
    // She isn't signed in yet, so login has to wait for the message sent below.
    bridge->answers[games + "isSignedIn"] = [](auto&) { return Value(false); };
    EXPECT_TRUE(service.login(hear));
    EXPECT_FALSE(service.login(hear)) << "one at a time";
    // Only the second login hears "no". The first one still waits, and gets its "yes" from the
    // message.
    EXPECT_EQ(std::exchange(heard, {}), Heard{"no"});
    EXPECT_EQ(answer("NativeReceiver", "OnCompleteSignInGameService", "success"), Heard{"yes"});
    EXPECT_EQ(answer("NativeReceiver", "OnCompleteSignInGameService", "success"), Heard{});
    EXPECT_TRUE(service.IsCloudSaveAvailable());

    // Signing in has worked, but the platform gives null for the snapshots client.
    EXPECT_FALSE(service.load(read)) << "it keeps no saved games";
    EXPECT_EQ(std::exchange(heard, {}), Heard{"no "});
    bridge->answers["jp.trevok.mirel.MainActivity.getSnapshotsClient"] = [](auto&) { return Value("client"); };
    // Now there is a client, but the platform declines to save. The service must not stay running
    // after that, or the loads below would be refused.
    bridge->answers[saves + "save"] = [](auto&) { return Value(false); };
    EXPECT_FALSE(service.save("x", hear)) << "it can't begin";
    EXPECT_EQ(std::exchange(heard, {}), Heard{"no"});
    EXPECT_FALSE(service.IsRunning());

    bridge->answers[saves + "save"] = bridge->answers[saves + "load"] = [](auto&) { return Value(true); };
    const struct {
        const char* what;
        // What the platform sends, and what the reader hears. Enciphered text arrives deciphered,
        // empty text stays empty, and text that can't be deciphered is handed on as it is, still
        // with "yes".
        std::string stored, expected;
    } loads[] = {{"valid", AppInfo::encryptString("{}"), "yes {}"}, {"empty", "", "yes "}, {"damaged", "?!", "yes ?!"}};
    for (const auto& c : loads) {
        EXPECT_TRUE(service.load(read)) << c.what;
        // The refused save must not disturb the load, whose own answer follows.
        EXPECT_FALSE(service.save("x", hear)) << "while it loads";
        EXPECT_EQ(std::exchange(heard, {}), Heard{"no"});
        EXPECT_EQ(answer("AppCoreInfoSaveGames", "load", c.stored), Heard{c.expected}) << c.what;
    }
    EXPECT_TRUE(service.save("secret", hear));
    EXPECT_EQ(bridge->calls.back().find("secret"), std::string::npos) << "it leaves the game enciphered";
    EXPECT_EQ(answer("AppCoreInfoSaveGames", "save", "ok"), Heard{"yes"});
}
