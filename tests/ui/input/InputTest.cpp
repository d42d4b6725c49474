/*
 * Feeds fingers, keys and screen shapes into the input and layout classes and checks what they
 * report. The fixture's play() turns a whole press into a string with letters for taps, holds and
 * drags, so that one comparison covers every frame. Other tests look at who receives the back key,
 * how a root rectangle follows the safe area, which events a button raises and how a text sizes
 * itself. Settings that outlive a test are put back at its end.
 */
#include "app/ResolutionAdjuster.h"
#include "engine/machine/Device.h"
#include "platform/SafeAreaPlugin.h"
#include "tests/engine/Page.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/FingerInput.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

using namespace engine;
using InputSystem::FingerInput;
using InputSystem::SystemButtonListener;
using Priority = SystemButtonListener::Priority;

namespace {

struct UiInputTest : Page {
    FingerInput input{true};

    // Presses for so many frames and lets go; what each frame gave: t short tap, T other tap, h hold complete, d drag.
    std::string play(int frames, Vector2 from, Vector2 step, bool inArea) {
        std::string seen;
        // Called once for each frame, as the results tell of the last update only. A tap is
        // written before a drag of the same frame.
        auto look = [&] {
            input.update(inArea);
            if (input.IsLastTapped) seen += input.LastTappedParam.isShortTap ? 't' : 'T';
            if (input.IsLastDragged) seen += input.LastDraggedParam.isCompHoldFirst ? 'h' : 'd';
        };
        for (int i = 0; i < frames; ++i) {
            finger(i == 0 ? TouchPhase::Began : TouchPhase::Moved, from + step * float(i));
            look();
        }
        finger(TouchPhase::Ended, from + step * float(frames - 1));
        look();
        // The tap is reported after the frame of the lift, so a few more frames are needed to see
        // it. With 3 frames of pressing, these and the lift give "dddd", and the "t" follows.
        for (int i = 0; i < 3; ++i) world.frame(), look();
        return seen;
    }
};

}

TEST_F(UiInputTest, TellsTapsHoldsAndDragsApart) {
    world.frame();
    input.update(false);
    EXPECT_EQ(play(3, {100, 100}, {0, 0}, true), "ddddt");
    EXPECT_EQ(play(14, {100, 100}, {0, 0}, true), "dddddddddddddddt") << "a slow press is one, too";
    std::string hold = play(45, {100, 100}, {0, 0}, true);
    // The hold is reported in one frame only, however long the finger stays. The lift after it
    // still counts as a tap, but no longer as a short one.
    EXPECT_EQ(std::count(hold.begin(), hold.end(), 'h'), 1) << hold;
    EXPECT_EQ(hold.back(), 'T');
    // Three steps of 20 take the finger 60 away from where it began, which is enough to make the
    // tap a "T".
    EXPECT_EQ(play(4, {100, 100}, {20, 0}, true), "dddddT") << "moved too far";
    world.frame();
    input.update(false);
    EXPECT_EQ(play(3, {100, 100}, {0, 0}, false), "") << "began elsewhere";
}

TEST_F(UiInputTest, AFingerRightAfterAnotherOneDragsNothingBack) {
    Vector2 way;
    const auto move = [&](TouchPhase phase, float y) {
        finger(phase, {100, y});
        input.update(true);
        // Sums up the movement of all frames. Two strokes from 100 to 300 give 400. If the second
        // one started from the old finger's 300, its first frame would add -200 and the sum would
        // be 200.
        way += input.LastDraggedParam.dstPos - input.LastDraggedParam.srcPos;
    };
    for (int stroke = 0; stroke < 2; ++stroke) {
        move(TouchPhase::Began, 100);
        move(TouchPhase::Moved, 300);
        move(TouchPhase::Ended, 300);
    }
    EXPECT_EQ(way, Vector2(0, 400));
}

TEST_F(UiInputTest, ASecondFingerNearbyTurnsNoWayRound) {
    FingerInput both{false};
    const auto next = [&] {
        world.frame();
        both.update(true);
    };
    for (int i = 0; i < 3; ++i) next(); // without the last test's finger
    Input::feedFinger(0, TouchPhase::Began, {100, 100});
    next();
    Input::feedFinger(0, TouchPhase::Moved, {300, 100});
    // The second finger lands 20 from where the first one now is, in the same frame. The drag must
    // still be measured along the first finger, from 100 to 300.
    Input::feedFinger(1, TouchPhase::Began, {320, 100});
    next();
    EXPECT_EQ(both.LastDraggedParam.dstPos - both.LastDraggedParam.srcPos, Vector2(200, 0));
}

TEST_F(UiInputTest, TheBackKeyGoesToTheFrontmost) {
    auto* screen = SystemButtonListener::create(nullptr, Priority::Normal, 0.1f);
    auto* window = SystemButtonListener::create(nullptr, Priority::Normal, 0.1f);
    world.frames(10);
    // Presses the key, asks each living listener in three frames and returns the names of those
    // that got the tap. A name that came twice would show that one press was told twice.
    auto takers = [&](SystemButtonListener* fader) {
        Input::feedKey(Key::Escape, true);
        std::string who;
        for (int i = 0; i < 3; ++i) { // a key held down is one tap
            world.frame();
            if (screen && !screen->isDestroyed() && screen->IsEscapeKeyTapped(true)) who += "screen ";
            if (window && !window->isDestroyed() && window->IsEscapeKeyTapped(true)) who += "window ";
            if (fader && fader->IsEscapeKeyTapped(true)) who += "fader ";
        }
        // The key is let go and two frames pass, so that the next call begins with a new press.
        Input::feedKey(Key::Escape, false);
        world.frames(2);
        return who;
    };
    // Both have the same priority, and the one created later wins.
    EXPECT_EQ(takers(nullptr), "window ");
    auto* fader = SystemButtonListener::create(nullptr, Priority::Frontmost, 0.1f);
    EXPECT_EQ(takers(fader), "fader ");
    fader->setForceDisabled(true);
    EXPECT_EQ(takers(nullptr), "") << "right after another one has gone";
    world.frames(10);
    EXPECT_EQ(takers(nullptr), "window ");
    // Unlike setForceDisabled(), which lets the key pass on to the others after a while, this
    // keeps the listener in front: it takes no tap itself and the screen behind gets none either.
    window->setControlDisabled(true);
    EXPECT_EQ(takers(nullptr), "") << "keeps the focus";
    destroyNow(window->object());
    window = nullptr;
    world.frames(10);
    EXPECT_EQ(takers(nullptr), "screen ");
}

TEST_F(UiInputTest, FitsIntoTheSafeArea) {
    using Core::SafeArea::AutoSafeAreaRectTransform;
    // A copy of the whole device, put back at the end together with the static settings and the
    // resolution.
    Device before = device();
    struct Case {
        bool forced;
        Rect safe, secure, area;
        Vector2 anchorMin, anchorMax;
        float scale;
    } cases[] = {
        {false, {0, 0, 1080, 2400}, {0, 0, 1, 1}, {0, 0, 1080, 2400}, {0, 0}, {1, 1}, 1},
        {true, {0, 0, 1080, 2400}, {0, 0, 1, 1}, {0, 240, 1080, 1920}, {0, 0.1f}, {1, 0.9f}, 1},
        {true, {0, 0, 1080, 2000}, {0, 0, 1, 1}, {0, 80, 1080, 1920}, {0, 80 / 2400.f}, {1, 2000 / 2400.f}, 1},
        {false, {0, 0, 1080, 2400}, {0, 0.02f, 1, 0.98f}, {0, 48, 1080, 2352}, {0, 0.02f}, {1, 1}, 1},
        {false,
         {50, 0, 930, 2400},
         {0, 0, 1, 1},
         {50, 0, 930, 2400},
         {-0.0231f, -0.0806f},
         {0.9769f, 1.0806f},
         0.8611f},
    };
    Screen::setDeviceSize(1080, 2400);
    Screen::setResolution(1080, 2400);
    ResolutionAdjuster::DefaultResolution::Instance().initialize();
    auto* fitted = make<AutoSafeAreaRectTransform>("root", {0, 0, 100, 100});
    for (auto& c : cases) {
        device().safeArea = {int(c.safe.x), int(c.safe.y), int(c.safe.width), int(c.safe.height)};
        // Has to follow the change of the device, so that the new safe area is taken up. refresh()
        // comes last, after all settings of the case.
        SafeAreaPlugin::reset();
        AutoSafeAreaRectTransform::setForceSecureSafeArea(c.secure);
        AutoSafeAreaRectTransform::setForceSet9x16(c.forced);
        fitted->refresh();
        Rect area = AutoSafeAreaRectTransform::getSafeAreaWithForce9x16Option();
        EXPECT_NEAR(area.y, c.area.y, 0.01f);
        EXPECT_NEAR(area.height, c.area.height, 0.01f);
        EXPECT_NEAR(fitted->rectTransform()->anchorMin().x, c.anchorMin.x, 0.001f);
        EXPECT_NEAR(fitted->rectTransform()->anchorMin().y, c.anchorMin.y, 0.001f);
        EXPECT_NEAR(fitted->rectTransform()->anchorMax().y, c.anchorMax.y, 0.001f);
        EXPECT_NEAR(fitted->transform()->localScale().x, c.scale, 0.001f);
    }
    AutoSafeAreaRectTransform::setForceSet9x16(false);
    AutoSafeAreaRectTransform::setForceSecureSafeArea({0, 0, 1, 1});
    device() = before;
    Screen::setResolution(720, 1280);
    ResolutionAdjuster::DefaultResolution::Instance().initialize();
    SafeAreaPlugin::reset();
}

TEST_F(UiInputTest, ButtonsTellWhatWasTapped) {
    auto* button = widget<UI::UIButtonEx>("button", {0, 0, 100, 100});
    make<UI::UIImageEx>("cover", {0, 0, 300, 300}); // lets taps through
    std::string seen;
    button->onClick.add([&] { seen += "click "; });
    button->OnClickDisabled.add([&] { seen += "disabled "; });
    button->OnPressedBegin.add([&] { seen += "begin "; });
    tap({50, 50});
    button->setInteractable(false);
    tap({50, 50});
    button->setInteractable(true);
    button->setControllable(false);
    tap({50, 50});
    button->setControllable(true);
    button->forcePress();
    // The first tap gives "begin click". Not interactable, the button says only "disabled"; not
    // controllable, it says nothing. forcePress() gives a click without a begin.
    EXPECT_EQ(seen, "begin click disabled click ");
}

TEST_F(UiInputTest, ATextFitsItsRectangleToWhatIsWritten) {
    auto* text = make<UI::UITextEx>("text", {0, 0, 200, 50});
    text->setFont(Font::standard());
    text->setFontSize(20);
    text->setText("ひとつの長い文が折り返される");
    // The text that is read back already holds the line breaks put in to fit the width of 200.
    // More than 40 in height at font size 20 means at least two lines.
    std::string broken = text->text();
    Vector2 size = text->calcPreferredSize(broken);
    EXPECT_NE(broken.find('\n'), std::string::npos);
    EXPECT_LE(size.x, 200);
    EXPECT_GT(size.y, 40);
    text->forceFitRect(false, true);
    EXPECT_NEAR(text->rectTransform()->size().y, size.y, 0.01f);
    EXPECT_EQ(text->rectTransform()->size().x, 200);
    text->transform()->setLocalScale({0, 0, 1}); // about to pop up
    // With a scale of 0 the text has no extent on the screen, so the fitting has to use the
    // rectangle's own units, and the height stays the same.
    text->forceFitRect(false, true);
    EXPECT_NEAR(text->rectTransform()->size().y, size.y, 0.01f);
}
