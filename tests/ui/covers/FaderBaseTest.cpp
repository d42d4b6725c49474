/*
 * Checks the order of a fader's callbacks as it shows, changes and hides. They all write to one
 * string, which after() hands out and empties, so each expectation covers its own steps.
 */
#include "ui/covers/FaderBase.h"
#include <gtest/gtest.h>

namespace {

struct FaderBaseTest : testing::Test {
    std::string said;
    Sub::UI::FaderBase fader{[this](bool on) { said += on ? "on " : "off "; },
                             [this](float, bool isChange) { said += isChange ? "-" : "out "; },
                             [this](float, bool isChange) { said += isChange ? "+" : "in "; },
                             [this] { said += " changed "; }, [this] { said += "idle "; }};
    std::string after(int steps) {
        for (int i = 0; i < steps; i++) fader.update(0.05f);
        return std::exchange(said, "");
    }
};

}

TEST_F(FaderBaseTest, ShowsChangesAndHides) {
    EXPECT_EQ(after(1), "off ");
    fader.setVisible(true);
    EXPECT_EQ(after(5), "on in in in in idle ");
    fader.change();
    EXPECT_EQ(after(7), "--- changed +++idle ");
    fader.setVisible(false);
    fader.setVisible(false);
    EXPECT_EQ(after(5), "out out out out off ");
    // Called with true on a hidden fader, this skips the fade-out: "changed" follows "on" at once,
    // then comes the fade-in.
    fader.change(true);
    EXPECT_EQ(after(4), "on  changed in in in in idle ");
    fader.setVisible(false, true);
    EXPECT_EQ(after(1), "off ");
}
