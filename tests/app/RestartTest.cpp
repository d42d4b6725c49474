#include "app/GameRestarter.h"
#include "app/GameRestarterDialog.h"
#include "app/RestartCaller.h"
#include "app/RestartSceneRoot.h"
#include "app/RetryErrorNotifier.h"
#include "app/SceneChanger.h"
#include "assets/Loader.h"
#include "base/Format.h"
#include "core/CriticalSection.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Pace.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"
#include "launcher/LocalServer.h"
#include "net/webapi/Client.h"
#include "tests/tools/TestParameters.h"
#include "ui/covers/Fader.h"
#include <gmock/gmock.h>
#include <thread>

using engine::Gui;
using engine::Unit;
using engine::World;
using ErrorType = GameRestarter::ErrorType;

namespace {

struct Restarts : testing::Test {
    Restarts() {
        useTestParameters();
        begin();
    }
    ~Restarts() override { end(); }

    void begin() {
        world.emplace();
        engine::Resources::open(LocalServer::world() / "packaged.bundle");
    }
    void end() {
        SingletonClassCollection::release();
        world.reset();
    }

    static GameRestarter& restarter() {
        auto restarter = ServiceLocator<GameRestarter>::Instance();
        World::Instance().frame(); // until then it hasn't started
        return *restarter;
    }

    // What a dialog says; nothing without one.
    static std::string message() {
        World::Instance().frames(15);
        for (auto& shown : Gui::shown()) {
            if (dynamic_cast<DialogPanel*>(shown.by.get()) && !shown.button && !shown.text.empty()) return shown.text;
        }
        return "";
    }

    static void press() {
        for (auto& shown : Gui::shown()) {
            if (!shown.button || !dynamic_cast<DialogPanel*>(shown.by.get())) continue;
            engine::Input::feedMouse(
                {shown.rect.x + shown.rect.width / 2, engine::Screen::height() - shown.rect.y - shown.rect.height / 2});
            engine::Input::feedMouseButton(0, true);
            World::Instance().frame();
            engine::Input::feedMouseButton(0, false);
            World::Instance().frames(10);
            return;
        }
        FAIL() << "no dialog";
    }

    std::optional<World> world;
};

}

TEST_F(Restarts, TellsWhatEachErrorMeans) {
    struct Case {
        int resultCode, status;
        std::string url, error;
        ErrorType type;
        std::string argument;
    } cases[] = {
        {0, 0, "", "", ErrorType::Exception, ""},
        {0, -1, "", "", ErrorType::InvalidSession, "999"},
        {0, 503, "", "sheet exception", ErrorType::ErrorStatus, "503"},
        {201, 0, "", "", ErrorType::InvalidAccount, ""},
        {202, 0, "", "", ErrorType::InvalidSession, "202"},
        {203, 0, "", "", ErrorType::InvalidAccount, ""},
        {13, 0, "", "", ErrorType::InvalidSheetVer, ""},
        {10, 0, "", "", ErrorType::ServerMaintenance, ""},
        {21, 0, "", "", ErrorType::InvalidDeviceClock, ""},
        {777, 0, "", "", ErrorType::ErrorReason, "777"},
        {0, 0, "", "… java.net.UnknownHostException …", ErrorType::ErrorTimeout, ""},
        {777, 0, "", "javax.net.ssl.SSLHandshakeException", ErrorType::SSL, ""},
        {0, 0, "item.json", "sheet exception at 4", ErrorType::SheetException, "item.json"},
        {0, 0, "", "booting exception", ErrorType::BootingException, ""},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.error + " " + std::to_string(c.resultCode) + " " + std::to_string(c.status));
        end();
        begin();
        if (c.resultCode) restarter().isWebAPIError(base::Value::map({{"result_code", c.resultCode}}));
        restarter().onWWWError(c.url, c.error, c.status);
        restarter().onWWWError("", "a second error", 500); // changes nothing
        const std::string text = GameRestarter::getErrorMessage(c.type);
        ASSERT_FALSE(text.empty());
        EXPECT_EQ(message(), c.argument.empty() ? text : base::format(text, c.argument));
    }
}

// The whole client begins again and again, and leaves nothing behind.
TEST_F(Restarts, AHundredTimesLeaveNothingBehind) {
    struct Left {
        size_t objects, components, routines, streams;
        int singletons, services;
        bool operator==(const Left&) const = default;
    };
    std::vector<Left> left;
    Restart::SceneRoot::NextSceneName_g = "restart";
    World::loadScene("restart");
    world->frame();
    for (int i = 0; i < 100; i++) {
        restarter();
        ServiceLocator<WebApi::Client>::Instance();
        const int before = Restart::SceneRoot::RestartCount();
        Restart::SceneRoot::NextSceneName_g = "restart";
        for (int frames = 0; Restart::SceneRoot::RestartCount() == before; frames++) {
            ASSERT_LT(frames, 1000) << "restart " << i;
            world->frame();
        }
        const auto counts = world->counts();
        left.push_back({counts.objects, counts.components, counts.routines, counts.streams,
                        SingletonClassCollection::Count(), ServiceLocatorClassCollection::Count()});
    }
    EXPECT_TRUE(left[2] == left.back()) << testing::PrintToString(left[2]) << testing::PrintToString(left.back());
}

TEST_F(Restarts, APressLeadsToTheRestartScene) {
    restarter();
    static int restarts, resets; // told also when the program ends
    restarts = resets = 0;
    GameRestarter::addStaticResetProcess([] { resets++; });
    restarter().OnRestartAsObservable().subscribe([](Unit) { restarts++; });
    restarter().notifyForce("The end");
    EXPECT_EQ(message(), "The end");
    EXPECT_EQ(resets, 1);
    EXPECT_EQ(engine::Time::timeScale(), 0);
    press();
    EXPECT_EQ(restarts, 1);
    EXPECT_EQ(World::sceneName(), "restart");
    EXPECT_EQ(engine::Time::timeScale(), 1);
    EXPECT_FALSE(GameRestarterDialog::IsValid);
}

// It stands still from then on, so its page would never come.
TEST_F(Restarts, AFatalErrorOfALoadOutlivesASceneChange) {
    restarter();
    World::setSceneSource({[](const std::string&) { return true; }, [](const std::string&) {}});
    const auto loader = ServiceLocator<IO::Loader>::Instance();
    bool isTold = false;
    loader->addErrorNotifer([&](auto&, auto&, int) { isTold = true; });
    ASSERT_TRUE(SceneChanger::process("next", 10));
    loader->load({.groupName = "", .url = "file:///nowhere"}, [](const std::string&, const IO::LoadedValue&) {});
    for (int i = 0; i < 5000 && !isTold; i++, world->frame()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    ASSERT_TRUE(isTold && SceneChanger::IsRunning());
    for (int i = 0; i < 3000 && SceneChanger::IsRunning(); i++) world->frame();
    EXPECT_FALSE(message().empty());
    World::setSceneSource({});
}

TEST_F(Restarts, RetriesWaitForThePlayerAndFatalErrorsForRetries) {
    auto notifier = ServiceLocator<RetryErrorNotifier>::Instance();
    restarter();
    engine::Routine retry = notifier->onError(false, "lackOfDislSpace:12:more");
    EXPECT_TRUE(retry.step());
    EXPECT_EQ(message(), base::format(GameRestarter::getErrorMessage(ErrorType::lackOfDiskSpace), "12"));
    EXPECT_EQ(engine::Time::timeScale(), 0);

    restarter().notifyForce("The end");
    EXPECT_NE(message(), "The end");
    press();
    EXPECT_EQ(message(), "The end");
}

TEST_F(Restarts, ARetryComesInAPausedBattleToo) {
    auto notifier = ServiceLocator<RetryErrorNotifier>::Instance();
    restarter();
    engine::Time::setTimeScale(0.0001f);
    const engine::Pace::Work hurry = engine::Pace::hurry(); // while it is loaded
    engine::Routine retry = notifier->onError(true, std::nullopt);
    EXPECT_TRUE(retry.step());
    EXPECT_FALSE(message().empty());
    EXPECT_FALSE(engine::Pace::isHurried());
    press();
    EXPECT_TRUE(engine::Pace::isHurried());
    int frames = 0;
    for (; retry.step() && frames < 600; frames++) world->frame();
    EXPECT_NEAR(frames, 180, 20) << "three seconds after the press";
}

TEST_F(Restarts, ARetryOutlivesTheSceneInWhichItBegan) {
    auto notifier = ServiceLocator<RetryErrorNotifier>::Instance();
    restarter();
    World::setSceneSource({[](const std::string&) { return true; }, [](const std::string&) {}});
    engine::Routine retry = notifier->onError(false, "gone");
    EXPECT_TRUE(retry.step());
    World::loadScene("next"); // comes at the end of the frame in which the dialog opens
    world->frames(2);
    EXPECT_TRUE(retry.step());
    EXPECT_EQ(message(), "gone");
    press();
    EXPECT_EQ(engine::Time::timeScale(), 1);
    EXPECT_FALSE(retry.step());
}

TEST_F(Restarts, ADialogThatNobodyWantsAnyMoreLeavesItsPlace) {
    auto notifier = ServiceLocator<RetryErrorNotifier>::Instance();
    restarter();
    engine::Routine retry = notifier->onError(false, "too late");
    retry.step();
    EXPECT_TRUE(GameRestarterDialog::IsValid);
    engine::destroyNow(notifier->object());
    world->frames(3);
    EXPECT_FALSE(GameRestarterDialog::IsValid);
    EXPECT_FALSE(retry.step());
}

TEST_F(Restarts, ACallerLetsPagesFinishFirst) {
    for (bool isPressedFirst : {true, false}) {
        auto caller = ServiceLocator<Restart::Caller>::Instance();
        std::optional section = Restart::CriticalSection::enter();
        caller->onWWWError("", "404 Not Found", 0);
        EXPECT_EQ(message(), base::format(GameRestarter::getErrorMessage(ErrorType::ErrorStatus), "404"));
        EXPECT_EQ(engine::Time::timeScale(), 1);
        if (isPressedFirst) press();
        world->frames(10);
        EXPECT_NE(World::sceneName(), "restart");
        section.reset();
        world->frames(10);
        if (!isPressedFirst) press(); // the game stands still by now, the dialog doesn't
        for (int i = 0; i < 300 && World::sceneName() != "restart"; i++) world->frame();
        EXPECT_EQ(World::sceneName(), "restart");
        end();
        begin();
    }
}

TEST_F(Restarts, ACallerBeginsAnewAfterADay) {
    auto caller = ServiceLocator<Restart::Caller>::Instance();
    const engine::Device device = engine::device();
    for (int64_t hours : {23, 25}) {
        world->tellPause(true);
        engine::device().now = [=] { return device.now() + base::TimeSpan::ofSeconds(hours * 3600); };
        world->tellPause(false);
        EXPECT_EQ(message(), hours == 23 ? "" : "resume reset sec:90000");
        engine::device() = device;
    }
}
