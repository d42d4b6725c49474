#include "app/GraphicsSettingRegister.h"
#include "assets/Loader.h"
#include "core/AspectChecker.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "launcher/LocalServer.h"
#include "tests/tables/TableBundle.h"
#include "tests/tools/TestParameters.h"
#include "ui/OffScreenRenderer.h"
#include <gmock/gmock.h>

using Config::GraphicsSettingRegister;
using engine::Screen;
using engine::Vector2;

namespace {

struct Graphics : testing::Test {
    Graphics() {
        useTestParameters();
        Screen::setDeviceSize(1080, 2340);
        ResolutionAdjuster::DefaultResolution::Instance().initialize();
        bundle.add("performance_assessment", R"({
            "Mid": {"gpu": "Mid", "in_width": 700, "out_width": 720, "out_fps": 30, "in_fps": 60, "in_quality": 5,
                    "in_width_ratio": 1.0, "out_width_ratio": 1.0, "out_quality": 1},
            "Quick": {"gpu": "Quick", "in_width": 600, "out_width": 2000, "out_fps": 60, "in_fps": 60},
            "Quicker": {"gpu": "Quicker", "in_width": 1000, "out_width": 1000, "out_fps": 60, "in_fps": 60},
            "MaxLimit": {"gpu": "MaxLimit", "out_width": 1280, "in_width": 1280},
            "MinLimit": {"gpu": "MinLimit", "out_width": 710, "in_width": 640}})");
    }
    ~Graphics() override {
        Singleton<GraphicsSettingRegister>::clear();
        engine::Time::setTargetFrameRate(-1);
        Screen::setDeviceSize(720, 1280);
        Screen::setResolution(720, 1280);
    }

    engine::World world;
    TableBundle bundle;
};

}

TEST_F(Graphics, TheShorterSideKeepsItsLimitAndTheScreenItsForm) {
    ResolutionAdjuster(720, false);
    EXPECT_EQ(Screen::size(), Vector2(720, 1560));
    ResolutionAdjuster(5000, false);
    EXPECT_EQ(Screen::size(), Vector2(1080, 2340));
    ResolutionAdjuster(720, false);
    Screen::setDeviceSize(1280, 720); // it is turned
    ResolutionAdjuster::DefaultResolution::Instance().initialize();
    ResolutionAdjuster(640, false);
    EXPECT_EQ(Screen::size(), Vector2(1138, 640));
    ResolutionAdjuster(5000, false);
    EXPECT_EQ(Screen::size(), Vector2(1280, 720));
}

TEST_F(Graphics, PresetsReachTheEngine) {
    auto graphics = Singleton<GraphicsSettingRegister>::Instance();
    graphics->setQuality("a device nobody knows");
    graphics->apply(false, false);
    EXPECT_EQ(Screen::size(), Vector2(720, 1560));
    EXPECT_EQ(Screen::antiAliasing(), 2);
    EXPECT_EQ(engine::Time::targetFrameRate(), 40);
    graphics->apply(true, false);
    EXPECT_EQ(Screen::antiAliasing(), 4);
    EXPECT_EQ(engine::Time::targetFrameRate(), 60);
    EXPECT_EQ(Screen::width(), 700);

    graphics->setQuality("A Quicker chip");             // also holds "Quick", which comes first
    EXPECT_EQ(graphics->getSetting(false).width, 1080); // of 2000
    EXPECT_EQ(graphics->getSetting(true).width, 640);   // of 600
}

// A window that is pulled in a battle: what lies over it is as fine as pages, and the battle has its own limit.
TEST_F(Graphics, FollowsTheScreenWhereASceneIsDrawnAside) {
    using Core::Fx::OffScreenRenderer;
    auto graphics = Singleton<GraphicsSettingRegister>::Instance();
    graphics->setQuality(*Singleton<Config::OptionParameters>::Instance());
    graphics->apply(false, false);
    graphics->apply(true, true);
    const struct {
        Vector2 window, screen, scene;
    } cases[] = {{{2560, 1440}, {1280, 720}, {1244, 700}}, {{1440, 1920}, {720, 960}, {700, 933}}};
    for (const auto& c : cases) {
        const Vector2 before = Screen::size();
        Screen::setDeviceSize(int(c.window.x), int(c.window.y));
        EXPECT_EQ(Screen::size(), before); // all is laid out once, in the frame
        world.frames(2);
        EXPECT_EQ(Screen::size(), c.screen);
        EXPECT_EQ(OffScreenRenderer::PresetSize, c.scene);
    }
    OffScreenRenderer::PresetSize.reset();
}

// Who has no graphics card plays the sample world without multisampling.
TEST_F(Graphics, MesasOwnRendererTakesOneSample) {
    const engine::Ref<engine::Bundle> world =
        engine::Bundle::open(LocalServer::world() / "assets/rev/Android/jp/assets/scene" /
                             (IO::Loader::getHashFileName("binaryTableAssets") + ".bundle"));
    ASSERT_TRUE(world);
    for (const std::string& path : world->paths())
        if (path.find("performance_assessment") != path.npos)
            bundle.files["performance_assessment.json"] = world->load<engine::TextAsset>(path)->bytes();
    auto graphics = Singleton<GraphicsSettingRegister>::Instance();
    const std::pair<const char*, int> cases[] = {{"llvmpipe (LLVM 15.0.6, 256 bits)", 0}, {"another chip", 2}};
    for (const auto& [device, samples] : cases) {
        graphics->setQuality(std::string(device));
        for (bool isInGame : {false, true}) {
            graphics->apply(isInGame, false);
            EXPECT_EQ(Screen::antiAliasing(), samples) << device;
        }
    }
}

TEST_F(Graphics, StandardScreensReachFromThreeByFourToNineBySixteen) {
    const struct {
        int width, height;
        bool isStandard;
    } cases[] = {{1080, 1920, true}, {1536, 2048, true}, {1440, 2960, false}, {1920, 1080, false}};
    for (auto& c : cases) {
        Screen::setResolution(c.width, c.height);
        EXPECT_EQ(Common::GameScreen::AspectChecker::isStandardScreen(), c.isStandard) << c.width;
    }
}
