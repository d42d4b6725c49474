/*
 * Checks how presses, swipes and flicks are told apart, whether they come from a finger, the auto
 * pilot, keys or a stick. A table of presses runs through three sources that must agree on the
 * outcome. look() advances one frame and notes what MouseCtrl reports in it, since a start or an
 * end is seen for a single frame. Options and input are shared by the whole process, so they are
 * put back after a test.
 */
#include "app/OptionParameters.h"
#include "battle/control/MouseCtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "core/Singleton.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "tests/battle/Field.h"

using engine::Input;
using engine::Key;
using engine::TouchPhase;
using engine::Vector2;

namespace {

// What a press was in its last frame, and whether it has steered before.
struct Press {
    const char* name;
    float seconds;
    Vector2 way; // 1 is the width of the screen
    bool isFlick, isSwipe;
};
// Neighbours differ in one thing to enclose a limit: 0.3 of the width is a flick in 0.15 s but not
// in 0.25 s, and 0.15 of the width is none in 0.15 s.
constexpr Press presses[] = {
    {"tap", 0.05f, {}, false, false},
    {"long tap", 0.5f, {}, false, false},
    {"quick flick", 0.1f, {0.3f, 0}, true, false},
    {"flick", 0.15f, {0.3f, 0}, true, true}, // it has steered already
    {"short flick", 0.15f, {0.15f, 0}, false, true},
    {"slow flick", 0.25f, {0.3f, 0}, false, true},
    {"swipe", 0.5f, {0, 0.3f}, false, true},
    {"trembling finger", 0.5f, {0.02f, 0}, false, false},
    {"the same, up", 0.5f, {0, 0.02f}, false, true}, // up and down count more
};

class Gestures : public Field, public testing::WithParamInterface<Press> {
protected:
    Gestures() {
        mouse = engine::Object::create("mouse")->add<MouseCtrl>();
        world.frame();
    }
    // The options live in a singleton and would otherwise reach the tests that follow.
    ~Gestures() override { options().IsAutoPilot = options().IsFastInputBattle = false; }
    static Config::OptionParameters& options() { return *Singleton<Config::OptionParameters>::Instance(); }
    void look() {
        world.frame();
        // Remembers a start for good, because it is gone in the next frame.
        isSwipe |= mouse->Swipe() == MouseState::Start;
        // Flick and swipe must report their end in the same frame as the tap, so they are compared
        // here and nowhere later.
        if (mouse->Tap() == MouseState::End) {
            EXPECT_EQ(mouse->Flick() == MouseState::End, GetParam().isFlick);
            EXPECT_EQ(mouse->Swipe() == MouseState::End, GetParam().isSwipe);
            ++ends;
        }
    }
    void playFinger();
    MouseCtrl* mouse;
    bool isSwipe = false;
    int ends = 0;
};

void Gestures::playFinger() {
    // Half a frame is added so that the cast rounds: 0.15 s has to be 9 frames even if the product
    // falls just below.
    const int frames = int(GetParam().seconds * 60 + 0.5f);
    const float width = float(engine::Screen::width());
    const Vector2 from = Vector2{0.5f, 0.5f} * width, way = GetParam().way * width;
    Input::setMode(false);
    Input::feedFinger(0, TouchPhase::Began, from);
    look();
    for (int i = 1; i < frames; i++) {
        // The finger covers the whole way by the last frame before the release. With 3 frames it
        // is at one half, then at 1; with a single frame the loop does not run, so nothing is
        // divided by zero.
        Input::feedFinger(0, TouchPhase::Moved, from + way * std::min(1.f, float(i) / float(frames - 1)));
        look();
    }
    Input::feedFinger(0, TouchPhase::Ended, from + way);
    // Some frames more than the release needs, to show that it is reported once and that the tap
    // then rests.
    for (int i = 0; i < 4; i++) look();
    EXPECT_EQ(isSwipe, GetParam().isSwipe);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(mouse->Tap(), MouseState::None);
}

TEST_P(Gestures, OfAFinger) { playFinger(); }

TEST_P(Gestures, OfAFingerBetweenFrames) {
    options().IsFastInputBattle = true;
    // The option is on before the new MouseCtrl exists, and the one from the constructor is gone,
    // so a single one reads the finger.
    engine::destroyNow(mouse);
    mouse = engine::Object::create("quick")->add<MouseCtrl>();
    world.frame();
    playFinger();
}

TEST_P(Gestures, OfTheAutoPilot) {
    options().IsAutoPilot = true;
    mouse->setParentUnit(addPlayer(0));
    // A press and a release take a frame each, and the way begins at the press.
    mouse->emulateSwipe({}, GetParam().way, GetParam().seconds - 1 / 60.f, GetParam().seconds / 2, true);
    // The five extra frames cover the release and the fraction that the cast cuts off.
    for (int i = 0; i < int(GetParam().seconds * 60) + 5; i++) look();
    EXPECT_EQ(isSwipe, GetParam().isSwipe);
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(mouse->isEmulateQueueEmpty());
}

TEST_F(Field, LetsGoWhenTheAutoPilotsQueueIsCleared) {
    Singleton<Config::OptionParameters>::Instance()->IsAutoPilot = true;
    auto* mouse = engine::Object::create("mouse")->add<MouseCtrl>();
    mouse->setParentUnit(addPlayer(0));
    mouse->emulateTap({}, 10, true);
    world.frames(5);
    EXPECT_EQ(mouse->Tap(), MouseState::Keep);
    mouse->clearQueue();
    // A finger that is down cannot just vanish: the release stays in the queue, and the next frame
    // delivers it as End. Once that has happened, clearing leaves nothing behind.
    EXPECT_FALSE(mouse->isEmulateQueueEmpty());
    world.frame();
    EXPECT_EQ(mouse->Tap(), MouseState::End);
    mouse->clearQueue();
    EXPECT_TRUE(mouse->isEmulateQueueEmpty());
    // This test runs on the plain Field, which has no destructor of Gestures to put the option
    // back.
    Singleton<Config::OptionParameters>::Instance()->IsAutoPilot = false;
}

class Keys : public Field {
protected:
    Keys() {
        engine::Object::create("keys")->add<BattleUI::BattleInput>();
        mouse = engine::Object::create("mouse")->add<MouseCtrl>();
        mouse->setParentUnit(addPlayer(0));
        world.frame();
    }
    // Keys and sticks that were fed stay as they are until reset, even beyond the test.
    ~Keys() override { Input::reset(); }
    void look(double dt) {
        world.frame(dt);
        if (mouse->Flick() == MouseState::End) steps.push_back(mouse->getSwipeVectorNonScale());
    }
    MouseCtrl* mouse;
    std::vector<engine::Vector3> steps;
};

// Also where frames are slow. Who lets go after a run stays where she is.
TEST_F(Keys, TappedLightlyAreAFlick) {
    for (const double dt : {1 / 60.0, 0.08})
        for (const double seconds : {0.02, 0.034, 0.05, 0.1, 0.5})
            for (const int apart : {-1, 0, 1, 3}) { // frames between the keys of a diagonal; -1: there is one key
                // A key is down for at least one frame, even where 0.02 s is shorter than a frame
                // of 0.08 s. The second key has to come while the first is held: with 3 frames
                // held and 3 apart it comes at frame 2.
                const int held = std::max(1, int(seconds / dt + 0.5)), second = std::min(apart, held - 1);
                const bool isDiagonal = apart >= 0, isLong = seconds > 0.1;
                steps.clear();
                for (int i = 0; i < held + 20; i++) {
                    if (i == 0) Input::feedKey(Key::LeftArrow, true);
                    if (i == held) Input::feedKey(Key::LeftArrow, false);
                    if (isDiagonal && i == second) Input::feedKey(Key::UpArrow, true);
                    // The second key is held as long as the first, so the two are also let go
                    // apart, and that must not make a second flick.
                    if (isDiagonal && i == held + second) Input::feedKey(Key::UpArrow, false);
                    look(dt);
                }
                const auto which = [&] {
                    return std::to_string(seconds) + " s by " + std::to_string(dt) + ", apart " + std::to_string(apart);
                };
                // Of the durations, 0.5 s alone counts as a run and gives no flick. A diagonal
                // gives one flick, not one for each key.
                ASSERT_EQ(steps.size(), isLong ? 0 : 1) << which();
                if (!isLong) EXPECT_EQ(steps.front(), engine::Vector3(-1, isDiagonal)) << which();
                EXPECT_EQ(mouse->Swipe(), MouseState::None) << which();
            }
}

TEST_F(Keys, AStickThatIsOnItsWayIsNoFlickYet) {
    // Feeds one stick position a frame, waits five frames for a late answer and returns the number
    // of flicks. The lists end with 0, so the next push starts from rest.
    const auto push = [&](std::initializer_list<float> way) {
        steps.clear();
        for (const float x : way) {
            Input::feedStick(Input::Stick::LeftX, x);
            look(1 / 60.0);
        }
        for (int i = 0; i < 5; i++) look(1 / 60.0);
        return steps.size();
    };
    EXPECT_EQ(push({0.5f, 0}), 0);
    EXPECT_EQ(push({0.5f, 0.9f, 0}), 0);
    // Goes all the way to 1 and back, while the pushes above turn round at 0.5 and 0.9.
    EXPECT_EQ(push({0.4f, 0.7f, 1, 0.6f, 0.2f, 0}), 1);
}

// Nine presses in three tests make 27. The index names them, since a test name may not hold the
// spaces and commas of the press names.
INSTANTIATE_TEST_SUITE_P(All, Gestures, testing::ValuesIn(presses),
                         [](const auto& info) { return "Press" + std::to_string(info.index); });

}
