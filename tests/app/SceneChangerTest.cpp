#include "app/SceneChanger.h"
#include "core/ImmediateGUIProxy.h"
#include "core/ServiceLocator.h"
#include "engine/World.h"
#include "tests/tools/TestParameters.h"
#include "ui/covers/Fader.h"
#include <gtest/gtest.h>

using engine::World;

namespace {

struct Scenes : testing::Test {
    Scenes() {
        useTestParameters();
        World::setSceneSource(
            {[](const std::string&) { return true; },
             [](const std::string& name) { engine::Object::create(name)->add<engine::EventSystem>(); }});
        SceneChanger::process("one", 0);
        world.frame();
        fader = ServiceLocator<Fx::Fader>::Instance();
    }
    ~Scenes() override {
        SceneChanger::reset();
        World::setSceneSource({});
    }
    void untilOver() {
        for (int i = 0; i < 500 && SceneChanger::IsRunning(); i++) world.frame();
        EXPECT_FALSE(SceneChanger::IsRunning());
    }

    World world;
    engine::Ref<Fx::Fader> fader;
};

}

TEST_F(Scenes, ChangeBehindAFade) {
    EXPECT_EQ(World::sceneName(), "one");
    EXPECT_FALSE(SceneChanger::process("", 1));
    EXPECT_TRUE(SceneChanger::process("two", 0.1f));
    EXPECT_EQ(SceneChanger::LastSceneName, "one");
    EXPECT_FALSE(SceneChanger::process("three", 0.1f));
    EXPECT_FALSE(SceneChanger::process("three", 0));
    float darkest = 0;
    for (int i = 0; i < 500 && World::sceneName() == "one"; i++) {
        darkest = fader->Alpha();
        world.frame();
    }
    EXPECT_GT(darkest, 0.9f);
    untilOver();
    EXPECT_EQ(World::sceneName(), "two");
    EXPECT_EQ(fader->Alpha(), 0);
    EXPECT_TRUE(SceneChanger::process("three", 0));
}

TEST_F(Scenes, StayWhenAChangeIsCancelled) {
    SceneChanger::process("two", 0.5f);
    for (int i = 0; i < 500 && fader->Alpha() < 0.5f; i++) world.frame();
    SceneChanger::reset();
    EXPECT_FALSE(SceneChanger::IsRunning());
    world.frames(120);
    EXPECT_EQ(World::sceneName(), "one");
    EXPECT_GT(fader->Alpha(), 0);
}

TEST_F(Scenes, ATransparentFaderLetsPressesThrough) {
    int faded = 0;
    fader->play(1, 0, false, [&] { faded++; });
    EXPECT_EQ(faded, 1);
    EXPECT_FALSE(engine::EventSystem::current()->isActiveAndEnabled() && !engine::EventSystem::current()->isBlocked());
    fader->play(0, 0.1f, false, [&] { faded++; });
    EXPECT_EQ(faded, 1);
    world.frames(60);
    EXPECT_EQ(faded, 2);
    EXPECT_FALSE(engine::EventSystem::current()->isBlocked());
}

TEST(ImmediateGUIProxy, DrawsTheLowestPriorityFirst) {
    World world;
    std::string drawn;
    auto action = UI::ImmediateGUIProxy::regist([&] { drawn += 'b'; }, 5);
    int passes = 0;
    UI::ImmediateGUIProxy::regist([&] { return drawn += 'a', ++passes == 2; }, -1);
    world.frames(3);
    EXPECT_EQ(drawn.substr(0, 4), "abab");
    EXPECT_EQ(passes, 2);
    action.dispose();
    drawn.clear();
    world.frame();
    EXPECT_EQ(drawn, "b"); // once more
    world.frame();
    EXPECT_FALSE(ServiceLocator<UI::ImmediateGUIProxyImpl>::Valid());
}
