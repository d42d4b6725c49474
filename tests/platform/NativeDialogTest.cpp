/*
 * Tests dialogs, purchases and stored preferences against a recorded platform instead of a real
 * device. The dialog tests set the replies of the bridge, send answers by receiver and method
 * name, and let the world run frames so that callbacks arrive. Callbacks append to one list of
 * strings, which shows both how often they ran and in which order. The preferences test works on
 * the file itself and drops the loaded state between steps.
 */
#include "platform/NativeDialog.h"
#include "app/AppInfo.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include "platform/DevicePreferences.h"
#include "platform/PurchaseUtility.h"
#include "tests/Errors.h"
#include "tests/platform/RecordingBridge.h"
#include <gtest/gtest.h>

using base::Value;
using Heard = std::vector<std::string>;

namespace {

class NativeDialogTest : public testing::Test {
protected:
    // Sends the answer as the platform would and runs one frame, so a callback that waits for the
    // next frame has also been heard when this returns.
    void answer(const char* name, const char* method, const char* text) {
        Platform::send(name, method, text);
        world.frame();
    }
    // Members are destroyed in reverse order, so the world outlives the bridge, and both outlive
    // nothing that a test declares locally.
    engine::World world;
    Platform::RecordedPlatform bridge;
    Heard heard;
};

}

// An answer that comes now, later, twice or never gives one callback at most, and the dialog can be opened again.
TEST_F(NativeDialogTest, PassesOnOneAnswerAndOpensAgain) {
    // One row for each dialog: the receiver and method its answer is sent to, the text that goes
    // along, how to open it, and the one entry its callback should leave in the list.
    struct Case {
        const char *name, *method, *text;
        std::function<bool(Heard&)> open;
        const char* expected;
    } cases[] = {
        {"AppCoreInfoAlert", "resv", "",
         [](Heard& h) { return AppCoreInfoAlert::show("t", "m", "b", [&] { h.push_back("closed"); }); }, "closed"},
        {"AppCoreInfoAppReview", "onClickDialogButton", "2",
         [](Heard& h) {
             return AppCoreInfoAppReview::show(0, 0, 3, {}, [&](int s) { h.push_back(std::to_string(s)); }, false);
         },
         "2"},
        {"AppCoreInfoDatePicker", "cancel", "",
         [](Heard& h) {
             return AppCoreInfoDatePicker::show("t", "d", "c", [&](bool ok, auto&) { h.push_back(ok ? "yes" : "no"); });
         },
         "no"},
        {"AppCoreInfoSaveGames", "load", "data",
         [](Heard& h) { return AppCoreInfoSaveGames::loadSaveGame("k", [&](auto& r) { h.push_back(r); }); }, "data"},
        {"AppCoreInfoAutoAppInstaller", "ok", "",
         [](Heard& h) {
             return Hvc::AppCoreInfoAutoAppInstaller::run("x.test/app", {},
                                                          [&](bool ok) { h.push_back(ok ? "ok" : "ng"); });
         },
         "ok"},
    };
    for (auto& c : cases) {
        // No reply is set up yet, so opening fails. A callback is allowed here but not required,
        // hence at most one entry, which is then cleared.
        EXPECT_FALSE(c.open(heard)) << c.name << " opens though nobody answers";
        EXPECT_LE(heard.size(), 1u);
        heard.clear();
        for (const char* type : {"net.inc.halvec.appinfo.Alert.show", "net.inc.halvec.appinfo.DatePicker.show",
                                 "net.inc.halvec.appinfo.AppReview.openReviewDialogIfMeetsConditions",
                                 "net.inc.halvec.appinfo.AutoAppInstaller.run", "jp.trevok.libs.gms.SaveGames.load"})
            bridge->answers[type] = [](auto&) { return Value(true); };
        // The second round shows that an answered dialog has given up its lock. Without that, the
        // first open of round two would return false.
        for (int round = 0; round < 2; ++round) {
            EXPECT_TRUE(c.open(heard)) << c.name;
            // The error is announced before the call that raises it, because the second open is
            // refused while the first is still waiting.
            expectError("多重起動禁止");
            EXPECT_FALSE(c.open(heard)) << c.name << " opens twice";
            EXPECT_EQ(heard, Heard{}) << c.name;
            answer(c.name, c.method, c.text);
            // The repeated answer must be dropped. For the review dialog the list has to be {"2"},
            // not {"2", "2"}.
            answer(c.name, c.method, c.text);
            // The exchange also empties the list, so the next round starts from nothing.
            EXPECT_EQ(std::exchange(heard, {}), Heard{c.expected}) << c.name;
        }
        // The next row begins with a platform that doesn't reply, so the replies must not carry
        // over.
        bridge->answers.clear();
    }
}

// No frame runs between the calls and the check, so both callbacks must have come before authorize
// returned: "no" without a reply, "yes" once the bridge answers everything.
TEST_F(NativeDialogTest, ThePermissionIsAnsweredInsideTheCall) {
    AppCoreInfolLocalNotificationAuthorize::authorize([&](bool ok) { heard.push_back(ok ? "yes" : "no"); });
    bridge->answersAll = true;
    AppCoreInfolLocalNotificationAuthorize::authorize([&](bool ok) { heard.push_back(ok ? "yes" : "no"); });
    EXPECT_EQ(heard, (Heard{"no", "yes"}));
}

TEST_F(NativeDialogTest, TheMockStoreSellsAndRestores) {
    auto store = std::make_shared<SocialService::PurchaseUtilityMock>();
    using Status = SocialService::PurchaseUtility::RestoreStatus;
    auto tell = [&](bool ok, auto& receipt) { heard.push_back((ok ? "ok " : "no ") + receipt->Id); };
    // Before login the product can't be bought, and the refusal is seen in the return value.
    EXPECT_FALSE(store->purchase("gem", tell, nullptr));
    store->login({"gem"}, nullptr);
    EXPECT_TRUE(store->purchase("gem", tell, nullptr));
    // The first purchase is still running, so a second one for the same product is refused. After
    // the frames the list holds a single "ok gem", so the refused call left no entry.
    EXPECT_FALSE(store->purchase("gem", tell, nullptr));
    world.frames(70);
    EXPECT_EQ(std::exchange(heard, {}), Heard{"ok gem"});

    // Stands in for the step that handles the receipt and reports failure. The purchase then ends
    // with "no gem" and leaves a receipt to restore.
    struct Failing {
        static engine::Routine run(SocialService::PurchaseUtility::ReceiptPtr) {
            co_yield SocialService::PurchaseUtility::Step{false, 5};
        }
    };
    store->purchase("gem", tell, Failing::run);
    world.frames(70);
    EXPECT_EQ(std::exchange(heard, {}), Heard{"no gem"});
    EXPECT_EQ(store->RestoreState(), Status::Required);
    // Restoring without a handler succeeds, and the state goes from Required back to Optional.
    store->restore([&](bool ok) { heard.push_back(ok ? "restored" : "lost"); }, nullptr);
    world.frames(70);
    EXPECT_EQ(heard, Heard{"restored"});
    EXPECT_EQ(store->RestoreState(), Status::Optional);
}

TEST(DevicePreferences, KeepTheOldContentOrTheNew) {
    using Hvc::DevicePreferences;
    namespace Files = engine::Files;
    // Stored values can remain from an earlier run, so both the file and what is held in memory
    // are dropped first.
    DevicePreferences::clearAllPrefs();
    DevicePreferences::forget();
    EXPECT_TRUE(DevicePreferences::saveString("name", "アリス"));
    // The same key holds a string and an integer side by side; the later loads expect both "アリス"
    // and -1.
    EXPECT_TRUE(DevicePreferences::saveInteger("name", -1));
    std::string file = Files::persistentPath() + "/net.halvec_inc.mirel/cfg.dat";
    std::string before = Files::readText(file).value();
    // Saving an unchanged value must leave the file's content as it was.
    EXPECT_TRUE(DevicePreferences::saveInteger("name", -1));
    EXPECT_EQ(Files::readText(file), before);

    Files::write(file + ".123-4.part", std::string_view("half")); // killed while it saved
    // Without this the load could be served from memory and would not notice what was done to the
    // file. The same holds for the calls below.
    DevicePreferences::forget();
    EXPECT_EQ(DevicePreferences::loadString("name"), "アリス");
    EXPECT_FALSE(Files::exists(file + ".123-4.part"));
    EXPECT_EQ(DevicePreferences::loadInteger("name"), -1);
    EXPECT_EQ(DevicePreferences::loadString("other"), "");

    Files::remove(file); // killed by an older version between its two steps: the copy counts
    DevicePreferences::forget();
    EXPECT_EQ(DevicePreferences::loadString("name"), "アリス");
    // Loading also puts the main file back, so the next start doesn't depend on the copy.
    EXPECT_TRUE(Files::exists(file));

    Files::write(file, std::string_view("bm90IGl0")); // damaged: empty, and the next save goes on
    DevicePreferences::forget();
    EXPECT_EQ(DevicePreferences::loadString("name"), "");
    EXPECT_TRUE(DevicePreferences::saveString("name", "new"));
    // Clearing through AppInfo has to remove the file too, not just the values in memory.
    AppInfo::clearAllPrefs();
    EXPECT_FALSE(Files::exists(file));
}
