/*
 * Steps a world frame by frame to check how a receptor settles on a server. With automatic choice
 * the app version and the modes of the entries decide; without it a list is drawn and waits for a
 * mouse click. Both ways end in the host name held by Configs, which is what the test reads. The
 * world has to exist before the first run, since the callback is awaited over its frames.
 */
#include "app/Configs.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "engine/World.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"
#include "net/webapi/DestinationReceptorBase.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

namespace {

// Answers within the call itself from `envs`, and counts the loads so that a repeated request can
// be told from a reused list.
struct Receptor : WebApi::DestinationReceptorBase {
    std::vector<EnvsType> envs;
    int loads = 0;
    void getDestinationServerListCore(WebApi::Client&, std::function<void()> callback) override {
        ++loads;
        setupEnvList(envs);
        callback();
    }
};

WebApi::DestinationReceptorBase::EnvsType env(const char* name, const char* mode) {
    return {name, "", std::string("https://") + name + ".test", "", mode, "0", std::nullopt};
}

}

TEST(Destination, IsChosenByTheBuildOrByHand) {
    engine::World world;
    useTestParameters();
    std::string version = engine::device().appVersion;
    bool done = false;
    auto run = [&](Receptor& receptor, bool isAuto) {
        done = false;
        // The callback writes to the test's own `done`, not to a local of this lambda, so it may
        // still arrive after the five frames are over, as it does for the click further down.
        receptor.getDestinationServer([&] { done = true; }, isAuto);
        for (int i = 0; i < 5 && !done; ++i) world.frame();
        return done;
    };
    struct Case {
        const char* version;
        std::vector<WebApi::DestinationReceptorBase::EnvsType> envs;
        const char* chosen;
    };
    // A version without a suffix takes the first entry whose mode is pub once blanks and case are
    // ignored, so " PUB " wins over the later "pub". The version with .qa7 prefers qa, and with no
    // such entry gets the first one here, although the second is pub. A lone entry is taken
    // whatever its mode.
    for (const Case& one : {Case{"1.2.3", {env("only", "stg")}, "only"},
                            Case{"1.2.3", {env("a", "dev"), env("b", " PUB "), env("c", "pub")}, "b"},
                            Case{"1.2.3.qa7", {env("a", "dev"), env("b", "pub")}, "a"},
                            Case{"1.2.3.qa7", {env("a", "dev"), env("b", "qa")}, "b"}}) {
        engine::device().appVersion = one.version;
        Receptor receptor;
        receptor.envs = one.envs;
        EXPECT_TRUE(run(receptor, true));
        EXPECT_EQ(Configs::WebApiHostName(), "https://" + std::string(one.chosen) + ".test") << one.version;
        // The second request has to call back as well, but from the list already loaded.
        EXPECT_TRUE(run(receptor, true));
        EXPECT_EQ(receptor.loads, 1);
    }
    engine::device().appVersion = version;

    Receptor receptor;
    receptor.envs = {env("short", "pub"), env("an-address-of-more-than-thirty", "pub")};
    EXPECT_FALSE(run(receptor, false));
    EXPECT_EQ(receptor.EnvListCount(), 2);
    std::optional<engine::Rect> button;
    std::string labels;
    for (const auto& shown : engine::Gui::shown()) {
        labels += shown.text + "\n";
        // This matches the name, which is shown whole. The address is cut after 30 characters,
        // before the "n" of "than", so its label can't match.
        if (shown.text.find("more-than") != std::string::npos) button = shown.rect;
    }
    ASSERT_TRUE(button) << labels;
    EXPECT_NE(labels.find("https://an-address-of-more-tha..\n"), std::string::npos) << labels;
    // Rectangles count y from the top and the mouse from the bottom. On a screen 720 high, a
    // middle at 100 is fed as 620.
    engine::Vector2 middle{button->x + button->width / 2, button->y + button->height / 2};
    engine::Input::feedMouse({middle.x, engine::Screen::size().y - middle.y});
    // Press and release each need a frame of their own to be seen as a click.
    for (bool down : {true, false}) {
        engine::Input::feedMouseButton(0, down);
        world.frame();
    }
    EXPECT_EQ(Configs::WebApiHostName(), "https://an-address-of-more-than-thirty.test");
    EXPECT_TRUE(done);
    EXPECT_EQ(engine::Preferences::getText("LAST_SERVER_KEY"), Configs::WebApiHostName());
    world.frame();
    EXPECT_TRUE(engine::Gui::shown().empty()); // the list is gone
    ServiceLocator<ServiceLocatorRoot>::clear();
    world.frame();
    engine::Input::reset();
}
