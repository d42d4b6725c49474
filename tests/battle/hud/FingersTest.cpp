/*
 * Plays touches on a display button while another finger may be held elsewhere, and counts how
 * often the button's action runs. The scene is built in the test itself: a canvas, an event system
 * with touch input, and the button with a counting callback. Every mix of the two button options
 * must give one press for each tap.
 */
#include "app/OptionParameters.h"
#include "battle/control/MouseCtrl.h"
#include "battle/hud/BattleInput.h"
#include "core/Singleton.h"
#include "engine/Canvas.h"
#include "engine/EventSystem.h"
#include "engine/Input.h"
#include "engine/RectTransform.h"
#include "engine/Screen.h"
#include "tests/battle/BattleField.h"
#include "ui/UIButtonEx.h"

using engine::Input, engine::TouchPhase, engine::Vector2;

// One finger steers, the other one presses a button, whatever the player has chosen for its buttons.
TEST_F(BattleField, ASecondFingerPressesAButtonOnce) {
    Input::reset();
    engine::Screen::setResolution(720, 1280);
    engine::Object* canvas = engine::Object::createRect("Canvas");
    canvas->add<engine::Canvas>();
    engine::Object* events = engine::Object::create("EventSystem");
    events->add<engine::EventSystem>();
    events->add<engine::TouchInputModule>();
    engine::Object* made = engine::instantiate(findTemplate("hud/HudButton").get(), canvas->transform());
    int presses = 0;
    BattleUI::BattleButtonSetupUtility::setupButton(
        made->get<UI::UIButtonEx>(), [&] { ++presses; }, BattleUI::BattleInput::ButtonType::None);
    // The button lies in the middle of 720 x 1280, the other point well away from it.
    const Vector2 onButton{360, 640}, beside{100, 200};
    const auto tap = [&](long id) {
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Stationary, TouchPhase::Ended}) {
            Input::feedFinger(id, phase, onButton);
            frames(0.05f);
        }
        // Hands over the count and sets it to 0, so that each tap is judged alone.
        return std::exchange(presses, 0);
    };
    auto options = Singleton<Config::OptionParameters>::Instance();
    for (const bool isMultiTap : {false, true})
        for (const bool isPressBegin : {false, true}) {
            options->IsBattleButtonMultiTapSupport = isMultiTap;
            options->IsBattleButtonPressedBeginSupport = isPressBegin;
            EXPECT_EQ(tap(0), 1) << isMultiTap << isPressBegin;
            // Finger 0 stays down here until its Ended below, so finger 1 taps while it is held.
            Input::feedFinger(0, TouchPhase::Began, beside);
            frames(0.05f);
            EXPECT_EQ(tap(1), 1) << isMultiTap << isPressBegin;
            Input::feedFinger(0, TouchPhase::Ended, beside);
            frames(0.05f);
            // Lifting the steering finger must not press anything.
            EXPECT_EQ(presses, 0);
        }
    // The options are shared through the singleton and would reach later tests.
    options->IsBattleButtonMultiTapSupport = options->IsBattleButtonPressedBeginSupport = false;
    Input::reset();
}
