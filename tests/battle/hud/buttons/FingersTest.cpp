/*
 * Checks touches on a display button from two sides: how often the button is pressed, and whether
 * the mouse control knows that a tap was on the button. The fixture builds canvas, event system
 * and button, and counts presses through the callback. Tests feed raw touch phases into Input and
 * let frames pass, so that the event system and the mouse control can take each phase up. Input
 * and the options are shared state, which is why they are put back at the end.
 */
#include "app/OptionParameters.h"
#include "battle/control/MouseCtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/EventSystem.h"
#include "tests/battle/BattleField.h"
#include "ui/controls/UIButtonEx.h"

using engine::Input, engine::TouchPhase, engine::Vector2;

namespace {

// A button of the display, in the middle of the screen.
class Fingers : public BattleField {
protected:
    Fingers() {
        Input::reset();
        engine::Screen::setResolution(720, 1280);
        engine::Object* canvas = engine::Object::createRect("Canvas");
        canvas->add<engine::Canvas>();
        engine::Object* events = engine::Object::create("EventSystem");
        events->add<engine::EventSystem>();
        events->add<engine::TouchInputModule>();
        engine::Object* made = engine::instantiate(findTemplate("hud/HudButton").get(), canvas->transform());
        BattleUI::BattleButtonSetupUtility::setupButton(
            made->get<UI::UIButtonEx>(), [this] { ++presses; }, BattleUI::BattleInput::ButtonType::None);
    }
    // Otherwise a finger or key still down would be there for the next test.
    ~Fingers() override { Input::reset(); }

    // The middle of the 720 x 1280 screen, and a point well away from it.
    const Vector2 onButton{360, 640}, beside{100, 200};
    int presses = 0;
    Singleton<Config::OptionParameters>::Pointer options = Singleton<Config::OptionParameters>::Instance();
};

}

// One finger steers, the other one presses a button, whatever the player has chosen for its buttons.
TEST_F(Fingers, ASecondFingerPressesAButtonOnce) {
    // One whole touch by the given finger. The count is handed over and set to 0, so that presses
    // of an earlier tap don't add to the next.
    const auto tap = [&](long id) {
        for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Stationary, TouchPhase::Ended}) {
            Input::feedFinger(id, phase, onButton);
            frames(0.05f);
        }
        return std::exchange(presses, 0);
    };
    for (const bool isMultiTap : {false, true})
        for (const bool isPressBegin : {false, true}) {
            options->IsBattleButtonMultiTapSupport = isMultiTap;
            options->IsBattleButtonPressedBeginSupport = isPressBegin;
            EXPECT_EQ(tap(0), 1) << isMultiTap << isPressBegin;
            // Finger 0 is now held beside the button, and remains so while finger 1 taps.
            Input::feedFinger(0, TouchPhase::Began, beside);
            frames(0.05f);
            EXPECT_EQ(tap(1), 1) << isMultiTap << isPressBegin;
            Input::feedFinger(0, TouchPhase::Ended, beside);
            frames(0.05f);
            // The finger that steered is lifted away from the button, which is no press.
            EXPECT_EQ(presses, 0);
        }
    options->IsBattleButtonMultiTapSupport = options->IsBattleButtonPressedBeginSupport = false;
}

// Or she would attack with each tap on a button.
TEST_F(Fingers, ATapOnAButtonIsKnownWhenItEnds) {
    engine::Object::create("Keys")->add<BattleUI::BattleInput>();
    for (const bool isFast : {false, true}) {
        // Set before the mouse control is made, so that it has the choice from its first frame.
        options->IsFastInputBattle = isFast;
        auto* mouse = engine::Object::create("mouse")->add<MouseCtrl>();
        mouse->setParentUnit(addPlayer(isFast));
        world.frame();
        const auto tap = [&](auto feed) { // whether it was on a button; nothing: it hasn't ended
            std::optional<bool> isOnButton;
            for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Stationary, TouchPhase::Ended}) {
                feed(phase);
                // The end of a tap may show some frames after the phase was fed, so each frame is
                // looked at, and isTouchUI() is asked in the very frame that reports End.
                for (int i = 0; i < 3; i++) {
                    world.frame();
                    if (mouse->Tap() == MouseState::End) isOnButton = mouse->isTouchUI();
                }
            }
            return isOnButton;
        };
        const auto fingerAt = [](Vector2 at) { return [at](TouchPhase phase) { Input::feedFinger(0, phase, at); }; };
        // A key has no phases: it is down for Began and Stationary and up for Ended.
        const auto key = [](TouchPhase phase) { Input::feedKey(engine::Key::X, phase != TouchPhase::Ended); };
        // A tap that never ended gives an empty optional, which equals neither true nor false, so
        // it fails in each of these lines.
        EXPECT_EQ(tap(fingerAt(onButton)), true) << isFast;
        // The key comes straight after a tap on the button and must not inherit its answer.
        EXPECT_EQ(tap(key), false) << isFast;
        EXPECT_EQ(tap(fingerAt(onButton)), true) << isFast;
        EXPECT_EQ(tap(fingerAt(beside)), false) << isFast;
        // The next round makes its own, and two of them would follow the same touches.
        engine::destroyNow(mouse);
    }
    options->IsFastInputBattle = false;
}
