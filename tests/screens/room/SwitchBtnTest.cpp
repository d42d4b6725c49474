/*
 * Clicks a room switch back and forth and checks that its value and its two sets of objects change
 * together.
 */
#include "engine/World.h"
#include "screens/room/RoomConfigWin.h"
#include "tests/FieldOf.h"
#include "ui/controls/UIButtonEx.h"
#include <gtest/gtest.h>

using Pages::Frame::BattleRoom::RoomConfigWin::SwitchBtn;
using Things = std::vector<engine::Ref<engine::Object>>;

TEST(RoomSwitch, ShowsOneStateAtATime) {
    engine::World world;
    auto* it = engine::Object::createRect("Switch")->add<SwitchBtn>();
    auto* button = engine::Object::createRect("Button", it->transform())->add<UI::UIButtonEx>();
    engine::Object *on = engine::Object::createRect("On"), *off = engine::Object::createRect("Off");
    fieldOf<engine::Ref<UI::UIButtonEx>>(*it, "body_") = button;
    // The two sets are filled before setup, which has to show the right one from the start.
    fieldOf<Things>(*it, "activeVis_") = {on};
    fieldOf<Things>(*it, "inactiveVis_") = {off};
    it->setup(true);
    for (const bool isOn : {true, false, true}) {
        EXPECT_EQ(it->Value(), isOn);
        EXPECT_EQ(on->isActive(), isOn);
        EXPECT_EQ(off->isActive(), !isOn);
        // The click comes after the checks, so each pass sees what the previous click left and the
        // first sees what setup did.
        button->onClick();
    }
}
