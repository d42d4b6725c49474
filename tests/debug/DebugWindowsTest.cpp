/*
 * Checks the debug windows that display logged errors, and the scope that changes GUI colours for
 * one block. A test writes log entries, lets world frames pass, then draws a GUI frame and
 * searches the texts in it. Errors provoked on purpose are announced through expectError
 * beforehand.
 */
#include "base/Log.h"
#include "core/DefaultGUI.h"
#include "core/GUIHelper.h"
#include "debug/ExceptionWindow.h"
#include "debug/LogWindow.h"
#include "engine/World.h"
#include "engine/machine/Screen.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

using engine::Gui;
using engine::Object;

namespace {

struct Windows : testing::Test {
    bool shows(const std::string& text) {
        // Gui::shown is read only after a fresh frame, so the answer fits the windows' present
        // state.
        Gui::runFrame(engine::Screen::size());
        for (auto& shown : Gui::shown()) {
            if (shown.text.find(text) != std::string::npos) return true;
        }
        return false;
    }
    engine::World world;
};

struct Painter : engine::Component {
    void immediateGui() override {
        if (draw) draw();
    }
    std::function<void()> draw;
};

}

TEST_F(Windows, TheFirstExceptionStaysOnTheScreen) {
    Object::create("window")->add<Sub::ExceptionWindow>();
    expectError("only an error");
    expectError("broken");
    expectError("again");
    base::logError("only an error");
    world.frames(2);
    // An entry of type Error doesn't open the window; it takes an Exception. The later "again"
    // must not replace "broken".
    EXPECT_FALSE(shows("Condition"));
    base::writeLog({base::LogType::Exception, "broken", "  there\n"});
    base::writeLog({base::LogType::Exception, "again", ""});
    world.frames(2);
    EXPECT_TRUE(shows("\nCondition : broken\nStackTrace :   there\nType : Exception"));
}

TEST_F(Windows, TheLogWindowKeepsTheLastErrors) {
    auto* window = Object::create("log")->add<Diagnostics::LogWindow>();
    window->showWindow = true;
    world.frames(2);
    for (int i = 0; i < 50; ++i) window->print("line " + std::to_string(i) + ".");
    EXPECT_EQ(window->Message().find("line 9."), 0u);
    EXPECT_EQ(std::count(window->Message().begin(), window->Message().end(), '\n'), 41);
    EXPECT_TRUE(shows("line 49."));
    expectError("an error");
    base::logWarning("a warning");
    base::writeLog({base::LogType::Error, "an error", "with a stack"});
    world.frames(2);
    EXPECT_TRUE(window->Message().ends_with("an error\r\nwith a stack\r\n"));
}

TEST_F(Windows, ColoursLastForABlock) {
    engine::Colour red{1, 0, 0, 1}, before, within, after;
    Object::create("painter")->add<Painter>()->draw = [&] {
        before = Gui::backgroundColour();
        {
            // The third argument is the background; the end of the block restores it, and also
            // undoes the colour set by hand inside.
            auto scope = Core::GUIHelper::colorScope(std::nullopt, std::nullopt, red);
            within = Gui::backgroundColour();
            Gui::setColour(red);
        }
        after = Gui::backgroundColour();
        EXPECT_FALSE(Gui::colour() == red);
        EXPECT_EQ(Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI(), (engine::Vector2{480, 720}));
        // The matrix stretches the layout of 480 by 720 so that its right edge meets that of the
        // screen.
        EXPECT_NEAR(Gui::matrix().point({480, 720, 0}).x, engine::Screen::width(), 0.01);
    };
    world.frames(2);
    Gui::runFrame(engine::Screen::size());
    // This also proves that the painter has drawn, without which its inner checks would never run.
    EXPECT_EQ(within, red);
    EXPECT_EQ(after, before);
    EXPECT_FALSE(before == red);
}
