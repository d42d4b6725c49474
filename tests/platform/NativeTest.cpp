/*
 * Checks what goes out to the platform and what comes back, with a recording bridge in its place.
 * Outgoing calls are compared as text from the list that the bridge keeps. Answers either come
 * straight from the bridge or are sent with Platform::send, and those are heard in the world's
 * next frame. The opening of links and the ciphers are checked too.
 */
#include "platform/Native.h"
#include "engine/Object.h"
#include "engine/World.h"
#include "engine/machine/Device.h"
#include "net/webapi/records/Shop.h"
#include "platform/AppCoreInfo.h"
#include "platform/Cipher.h"
#include "platform/LinkOpener.h"
#include "platform/NativeReceiver.h"
#include "platform/NetworkNative.h"
#include "platform/SocialServiceUtility.h"
#include "tests/platform/RecordingBridge.h"
#include <gtest/gtest.h>

using base::Value;

namespace {

class NativeTest : public testing::Test {
protected:
    // Takes the calls made since it was last asked, joined by "; ", and empties the list, so that
    // a case sees its own calls alone. Without a call it gives "".
    std::string called() {
        std::string all;
        for (auto& c : std::exchange(bridge->calls, {})) all += (all.empty() ? "" : "; ") + c;
        return all;
    }
    engine::World world;
    Platform::RecordedPlatform bridge;
};

}

// Nothing is put into the bridge's answers, so it throws Missing for what is called here, but only
// after writing the call down. That is why both the call and the fallback can be checked.
TEST_F(NativeTest, CallsByNameAndFallsBackWhereNobodyAnswers) {
    struct Case {
        // Gives text, so that numbers, flags and calls without a result fit one table. Those
        // without a result give "-" through the comma operator.
        std::function<std::string()> call;
        // An empty `called` means that the platform must not be asked at all, as for the
        // notification whose last argument is 0.
        const char *called, *fallback;
    } cases[] = {
        {[] { return std::to_string(Native::CheckPermissionOfNotification()); },
         "jp.trevok.mirel.AppHelper.checkPermissionOfNotification()", "1"},
        {[] { return std::to_string(Native::getScreenLockMode()); }, "jp.trevok.mirel.AppHelper.getScreenLockMode()",
         "1"},
        {[] { return std::to_string(Native::IsAdsRemoved()); }, "jp.trevok.mirel.AppHelper.isAdsRemoved()", "0"},
        {[] { return std::to_string(Native::CancelLocalNotification(4000)); },
         "jp.trevok.mirel.LocalNotificationPlugin.Cancel(4000)", "1"},
        {[] { return Native::RegisterLocalNotification(1, "t", "b", 0), "-"; }, "", "-"},
        {[] { return Native::RegisterLocalNotification(1, "t", "b", 5), "-"; },
         "jp.trevok.mirel.LocalNotificationPlugin.Register(1, \"t\", \"b\", 5)", "-"},
        {[] { return Native::SendIdfaOrAdidWithUid(7u), "-"; },
         "jp.trevok.mirel.AppHelper.sendAdidWithUid(\"7\", true)", "-"},
        {[] { return std::to_string(Native::GetInstallReferrer().has_value()); },
         "jp.trevok.mirel.AppHelper.GetInstallReferrerAtInstall()", "0"},
        {[] { return std::to_string(Hvc::AppCoreInfo::getBatteryLevel()); },
         "net.inc.halvec.appinfo.DeviceInformation.getBatteryStatus()", "100"},
        {[] { return std::to_string(Hvc::AppCoreInfo::openStoreApp("x")); },
         "net.inc.halvec.appinfo.OpenStore.openApp(\"x\")", "1"},
        {[] { return Hvc::AppCoreInfo::notify("hello", 5, 1, nullptr), "-"; },
         "net.inc.halvec.appinfo.LocalNotification.notify(\"hello\", 5, 1, \"hello\")", "-"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(c.call(), c.fallback) << c.called;
        // Has to come after c.call() above, which fills the list. A second call to the platform
        // would show up behind a "; " and fail.
        EXPECT_EQ(called(), c.called);
    }
    // This one has no fallback: Missing reaches the caller.
    EXPECT_THROW(NetworkNative::isNetworkConnected(), Platform::Missing);
}

// Of a repeated key the last value counts, so "a=1&a=2" gives 2. A part with two equals signs is
// dropped without spoiling its neighbours, and "A" is not "a".
TEST_F(NativeTest, ReadsWhoHasSentThePlayer) {
    struct Case {
        const char* referrer;
        std::optional<std::string> a, p, c;
    } cases[] = {
        {"a=x&p=y&c=z", "x", "y", "z"}, {"c=1", {}, {}, {}},        {"", {}, {}, {}},
        {"a=1&a=2", "2", {}, {}},       {"a=b=c&p=1", {}, "1", {}}, {"A=1&c=2", {}, {}, "2"},
    };
    for (auto& c : cases) {
        // Set anew in each round, because it holds the round's case by reference.
        bridge->answers["jp.trevok.mirel.AppHelper.GetInstallReferrerAtInstall"] = [&](auto&) {
            return Value(c.referrer);
        };
        auto data = Native::GetInstallReferrer();
        // An empty referrer still gives data, with nothing in it. Without an answer from the
        // platform there is no data at all, as the test above shows.
        ASSERT_TRUE(data) << c.referrer;
        EXPECT_EQ(data->fromAffiliate, c.a) << c.referrer;
        EXPECT_EQ(data->fromParam, c.p) << c.referrer;
        EXPECT_EQ(data->fromCode, c.c) << c.referrer;
    }
}

TEST_F(NativeTest, AnswersReachTheReceiverOnce) {
    // Makes the object to which the answers below are addressed by name.
    NativeReceiver::create();
    std::vector<std::string> heard;
    auto listen = [&] {
        NativeReceiver::OnCompletePurchaseAction = [&](auto& resource, auto& inventory) {
            heard.push_back(std::string(resource ? "resource" : "-") + (inventory ? " inventory" : " -"));
        };
    };
    // Sends an answer, makes sure that nobody hears it before the frame, then runs the frame and
    // takes what was heard. Taking it empties the list, on which the check in the next call
    // relies.
    auto answer = [&](const char* method, const char* text) {
        Platform::send("NativeReceiver", method, text);
        EXPECT_TRUE(heard.empty());
        world.frame();
        return std::exchange(heard, {});
    };
    using Heard = std::vector<std::string>;
    listen();
    EXPECT_EQ(answer("OnCompletePurchase", ""), Heard{"- -"});
    EXPECT_TRUE(NativeReceiver::OnCompletePurchaseAction); // stays after an empty answer
    EXPECT_EQ(answer("OnCompletePurchase", R"({"result_code":0,"server_time":1,"result":{"status":1,"resource":{}}})"),
              Heard{"resource -"});
    EXPECT_EQ(answer("OnCompletePurchase", R"({"result_code":0,"server_time":1,"result":{"status":1}})"), Heard{});
    // The answer with a resource has used up the listener, so the next part needs a new one. A
    // failed purchase uses it up as well.
    listen();
    EXPECT_EQ(answer("OnFailedPurchase", "gem_1"), Heard{"- -"});
    EXPECT_EQ(answer("OnFailedPurchase", "gem_1"), Heard{});

    // From here on a call without a set answer gives null instead of throwing, so that a sign-in
    // can begin. Its outcome is sent separately.
    bridge->answersAll = true;
    // Two wait for the same sign-in: one answer reaches both, and a second answer reaches neither.
    for (int i = 0; i < 2; ++i)
        NetworkNative::GoGooglePlayGamesSignIn([&](bool ok) { heard.push_back(ok ? "in" : "out"); });
    EXPECT_EQ(answer("OnCompleteSignInGameService", "success"), (Heard{"in", "in"}));
    EXPECT_EQ(answer("OnCompleteSignInGameService", "success"), Heard{});

    const std::string games = "jp.trevok.mirel.GooglePlayGamesPlugin.";
    bridge->answers[games + "getPlayerId"] = [](auto&) { return "g1"; };
    bridge->answers[games + "isUnderAge"] = [](auto&) { return true; };
    auto service = std::make_unique<SocialService::SocialServiceUtility>();
    // Asks for the id inside the callback, so the service must know it before it calls back.
    auto hear = [&](bool ok) { heard.push_back(ok ? service->SocialId() : "refused"); };
    EXPECT_TRUE(service->login(hear));
    EXPECT_EQ(answer("OnCompleteSignInGameService", "failure"), Heard{"refused"});
    // The platform would say true, but after a refused sign-in the service doesn't take that over.
    EXPECT_FALSE(service->IsUnderAge());
    EXPECT_TRUE(service->login(hear));
    EXPECT_EQ(answer("OnCompleteSignInGameService", "success"), Heard{"g1"});
    EXPECT_TRUE(service->IsUnderAge());
    service = std::make_unique<SocialService::SocialServiceUtility>();
    service->login(hear);
    // The service goes while its sign-in is still open. If the late answer still called `hear`,
    // that would reach through a null pointer.
    service.reset(); // a restart
    EXPECT_EQ(answer("OnCompleteSignInGameService", "success"), Heard{});
}

TEST_F(NativeTest, PagesOpenOnlyWebAndMail) {
    std::vector<std::string> opened;
    // The replacement holds a local list by reference, so the former opener has to be put back
    // before the test ends.
    auto before = std::exchange(engine::device().openLink, [&](const std::string& a) { opened.push_back(a); });
    // Besides other schemes, an address with a space in front, one without a scheme and an empty
    // one are refused, and none of them reaches openLink.
    for (const char* address : {"file:///etc/passwd", "javascript:alert(1)", "line://msg", " http://x", "nothing", ""})
        EXPECT_FALSE(LinkOpener::openFromPage(address)) << address;
    EXPECT_TRUE(opened.empty());
    // Spaces, semicolons and quotes must arrive at openLink unchanged.
    const char* odd = "https://x/?q=a b;\"rm\"";
    EXPECT_TRUE(LinkOpener::openFromPage(odd));
    // open() takes a scheme that openFromPage() has refused above.
    EXPECT_TRUE(LinkOpener::open("line://msg/text/a"));
    EXPECT_EQ(opened, (std::vector<std::string>{odd, "line://msg/text/a"}));
    engine::device().openLink = before;
}

TEST(Ciphers, GoBothWays) {
    const std::string key(32, 'k'), iv(16, 'i');
    for (size_t size : {0u, 1u, 15u, 16u, 1000u}) {
        base::Bytes plain(size, 7);
        base::Bytes cipher = Trevok::Cipher::EncryptRJ128Byte(key, iv, plain);
        // Padding is added even to full blocks: 15 bytes become 16, 16 become 32 and 1000 become
        // 1008.
        EXPECT_EQ(cipher.size(), size / 16 * 16 + 16);
        EXPECT_EQ(Trevok::Cipher::DecryptRJ128Byte(base::bytesOf(key), base::bytesOf(iv), cipher), plain);
    }
    BlowFish blowFish(key);
    // A line break after the enciphered text does no harm, and text of several bytes a character
    // survives.
    EXPECT_EQ(blowFish.Decrypt_CTR(blowFish.Encrypt_CTR("アリス") + "\n"), "アリス");
    EXPECT_ANY_THROW(blowFish.Decrypt_CTR("bm90IGl0"));
    EXPECT_ANY_THROW(Trevok::Cipher::EncryptRJ128Byte("short", iv, {}));
}
