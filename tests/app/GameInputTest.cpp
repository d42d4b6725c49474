#include "app/GameInput.h"
#include "engine/World.h"
#include <gtest/gtest.h>

using engine::Input;
using Code = GameInput::PeripheralCode;

TEST(GameInput, KnowsButtonsAndDirections) {
    EXPECT_EQ(GameInput::getKeyCode(Code::JoystickButton3), engine::Key(int(engine::Key::JoystickButton0) + 3));
    EXPECT_EQ(GameInput::getKeyCode(Code::DPad_Up), engine::Key::None);
    EXPECT_EQ(&GameInput::getPeriferal(Code(-1)), &GameInput::getPeriferal(Code::Max));
    EXPECT_EQ(GameInput::calcPeripheralCode(engine::Key::JoystickButton19), Code::JoystickButton19);
    EXPECT_EQ(GameInput::calcPeripheralCode("R-Vertical", -1), Code::RStick_Up);
    EXPECT_EQ(GameInput::calcPeripheralCode("D-Vertical", 1), Code::DPad_Up);
    EXPECT_EQ(GameInput::calcPeripheralCode("D-Vertical", 0.5f), Code::None);
}

TEST(GameInput, TellsPressesForOneFrame) {
    engine::World world;
    Input::reset();
    auto* input = engine::Object::create("GameInput")->add<GameInput>();
    std::string seen;
    auto frame = [&](float right) {
        Input::feedStick(Input::Stick::RightX, right);
        Input::beginFrame();
        input->eachUpdate();
        seen += input->getKeyDown(Code::RStick_Right) ? 'd' : input->getKeyUp(Code::RStick_Right) ? 'u' : '-';
        seen += input->getKey(Code::RStick_Right) ? '1' : '0';
    };
    for (float way : {0.9f, 0.91f, 1.0f, 0.0f, 0.0f}) frame(way);
    EXPECT_EQ(seen, "-0d1-1u0-0");
    Input::reset();
}
