#include "app/BootLogin.h"
#include "app/Configs.h"
#include "engine/World.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"
#include "net/webapi/DestinationReceptorBase.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using engine::Gui;
using engine::Input;

namespace {

struct Receptor : WebApi::DestinationReceptorBase {
    void getDestinationServerListCore(WebApi::Client&, std::function<void()> callback) override {
        if (hasServer) setupEnvList({{"only", "", "https://only.test", "", "pub", "0", std::nullopt}});
        callback();
    }
    bool hasServer = true;
};

struct BootLogin : Boot::Login {
    void login(Observer observer, const std::string& debugLoginId) override {
        logins.push_back(debugLoginId);
        observer.yield(true);
    }
    std::vector<std::string> logins;
};

struct Boots : testing::Test {
    Boots() {
        useTestParameters();
        testDestinationReceptor = &receptor;
    }
    ~Boots() override {
        testDestinationReceptor = nullptr;
        Configs::setup("", "", "", "", "", std::nullopt);
        engine::Preferences::eraseAll();
        Input::reset();
    }
    void start(bool isAuto) {
        boot->process([this](bool isSucceeded) { result = isSucceeded; }, {}, isAuto);
        world.frames(20);
    }
    static bool press(const std::string& text) {
        for (auto& shown : Gui::shown()) {
            if (!shown.button || shown.text.find(text) == std::string::npos) continue;
            Input::feedMouse({shown.rect.x + shown.rect.width / 2,
                              float(engine::Screen::height()) - shown.rect.y - shown.rect.height / 2});
            for (bool down : {true, false}) {
                Input::feedMouseButton(0, down);
                engine::World::Instance().frames(2);
            }
            return true;
        }
        return false;
    }

    engine::World world;
    Receptor receptor;
    std::shared_ptr<BootLogin> boot = std::make_shared<BootLogin>();
    std::optional<bool> result;
};

}

TEST_F(Boots, AReleaseLogsInByItself) {
    start(true);
    EXPECT_EQ(boot->logins, std::vector<std::string>{""});
    EXPECT_EQ(result, true);
    EXPECT_EQ(Configs::WebApiHostName(), "https://only.test");
}

TEST_F(Boots, WithoutServersItFails) {
    receptor.hasServer = false;
    std::string heard;
    boot->setErrorNotifer([&](const std::string&, const std::string& error) { heard = error; });
    start(true);
    EXPECT_EQ(heard, "booting exception");
    EXPECT_EQ(result, false);
}

TEST_F(Boots, DevelopersChangeSettingsFirst) {
    start(false);
    EXPECT_EQ(result, std::nullopt);
    Configs::setPlayerToken("secret", false);
    world.frames(2);
    for (auto& shown : Gui::shown()) EXPECT_EQ(shown.text.find("secret"), std::string::npos);
    EXPECT_TRUE(press("Remove LoginId"));
    EXPECT_EQ(Configs::PlayerToken(), "");
    const bool isPinning = Configs::IsSSLPinning();
    EXPECT_TRUE(press("SSLPinning"));
    EXPECT_EQ(Configs::IsSSLPinning(), !isPinning);
    boot->DebugLoginId = "\n";
    EXPECT_TRUE(press("Debug Login "));
    EXPECT_EQ(result, std::nullopt);
    boot->DebugLoginId = "someone";
    world.frame();
    EXPECT_TRUE(press("Debug Login "));
    EXPECT_EQ(boot->logins, std::vector<std::string>{"someone"});
    EXPECT_EQ(result, true);
    EXPECT_FALSE(press("Debug Login ")); // the panel has gone
}
