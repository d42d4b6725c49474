/*
 * Moves scrolling lists and pagers with fingers, mouse, wheel and scrollbar and checks where they
 * come to rest. The small classes at the top fill in what the list templates leave open and make
 * the scroll position readable. The fixture builds a list or a pager from a template row, fills it
 * and runs frames until it is laid out. Most checks compare positions before and after a gesture,
 * with rows 100 high in a view of 700 by 800 whose top is at 1040 on the screen.
 */
#include "engine/drawing/Camera.h"
#include "engine/widgets/Selectable.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "ui/lists/PagingScrollHolder.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/lists/ScrollbarDefault.h"

using namespace engine;
using namespace Common::PageLayout::BaseHolders;
namespace Paging = Sub::UI::PagingScrollHolder;

namespace {

struct Mail : ElemInfo {
    explicit Mail(int number) : number(number) {}
    int number;
};
class MailRow : public Elem<Mail> {
public:
    void created() override {
        // The part that moves within the row has to exist before the base class's created() runs.
        animRoot_ = Object::createRect("Part", transform())->rect();
        Elem::created();
    }
    // How far the row's part has been pulled out of its place; 0 when it is at rest.
    float pulled() const { return animRoot_->localPosition().y; }
};
struct MailList : ScrollHolder<Mail> {
    std::string SaveName() const override { return ""; }
    // Empty until addBar() sets it, so most of the lists here run without a bar.
    Ref<ScrollbarBase> bar;
    ScrollbarBase* Scrollbar() const override { return bar; }
    // The position along the scroll axis. In a vertical list it belongs to the lower edge of the
    // view: less the view's height, it tells how much is hidden above, such as 1200 when twelve
    // rows are.
    float place() const { return rangeMovable_->pos; }
    float start() const { return rangeMovable_->Range().RangeBottom(); }
};

struct Sheet : Paging::ElementInfoBase {
    std::string SpriteName() const override { return ""; }
};
class SheetPage : public Paging::ElementBase<Sheet> {};
struct Pager : Paging::HolderBase<Sheet> {
    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Horizontal; }
    float place() const { return rangeMovable_->pos; }
};

// Lists as fingers move them.
struct ListMotion : Page {
    std::vector<Ref<Object>> originals;

    void SetUp() override {
        Page::SetUp();
        Camera* camera = Object::create("Camera")->add<Camera>();
        camera->setOrthographic(true);
        canvas->get<Canvas>()->setMode(CanvasMode::Camera);
        canvas->get<Canvas>()->setWorldCamera(camera);
    }
    void TearDown() override {
        // Templates have no parent, so they are collected here and destroyed by hand before the
        // page goes.
        for (const Ref<Object>& each : originals) destroyNow(each);
        Page::TearDown();
    }
    // Makes a row of the given size as a template, with the component T on it, and remembers it
    // for TearDown().
    template <class T>
    T* original(Vector2 size) {
        World::MakingTemplates making;
        Object* object = Object::createRect("Row");
        object->rect()->setSizeDelta(size);
        originals.emplace_back(object);
        return object->add<T>();
    }
    // The parameters come by value, as the template row is put into them here. Rows are numbered
    // from 0, and row n lies between 1040 - 100n and 100 below that while the list is at its
    // start.
    MailList* list(MailList::Param param, int rows) {
        auto* made = make<MailList>("List", {10, 240, 700, 800});
        param.elementPrefab = original<MailRow>({700, 100});
        made->setupCore(param);
        for (int i = 0; i < rows; ++i) made->pushBack(std::make_shared<Mail>(i));
        made->resetViewPos(0);
        world.frames(3);
        return made;
    }
    // At the list's right edge, or at its lower one.
    RectTransform* addBar(MailList& mails, Rect rail, BarDirection direction) {
        auto* bar = widget<Scrollbar>("Bar", rail, mails.transform());
        RectTransform* handle = make<Image>("Handle", {}, bar->transform())->rectTransform();
        fieldOf<Ref<RectTransform>>(*bar, "handleRect") = handle;
        fieldOf<BarDirection>(*bar, "direction") = direction;
        auto* shown = bar->object()->add<Sub::UI::FastScrollHolder::ScrollbarDefault>();
        fieldOf<Ref<Scrollbar>>(*shown, "scrollbar_") = bar;
        mails.bar = shown;
        return handle;
    }
    void swipe(Vector2 from, Vector2 step, int frames) {
        // Positions are counted from the start point and not from the last one, and the lift is
        // where the last move ended, so it adds no movement of its own.
        finger(TouchPhase::Began, from);
        for (int i = 1; i <= frames; ++i) finger(TouchPhase::Moved, from + step * float(i));
        finger(TouchPhase::Ended, from + step * float(frames));
    }
};

const Vector2 Middle{360, 640};

}

TEST_F(ListMotion, AFlickGlidesOnUntilATap) {
    MailList* mails = list({}, 10'000);
    swipe(Middle, {0, 40}, 6);
    const float released = mails->place();
    world.frames(30);
    const float half = mails->place();
    world.frames(30);
    const float whole = mails->place();
    EXPECT_GT(half - released, 300);
    // Thirty frames are half a second. If the speed halves in that time, the second stretch is
    // half as long as the first.
    EXPECT_NEAR((whole - half) / (half - released), 0.5f, 0.05f) << "half as fast each half second";
    tap(Middle);
    const float stopped = mails->place();
    world.frames(10);
    EXPECT_EQ(mails->place(), stopped);
    // The view shows 8 rows of 100, so of the 10,000 entries only these and a few spare ones have
    // an object.
    EXPECT_LE(mails->object()->getAllInChildren<MailRow>(true).size(), 12u) << "as many objects as can be seen";
}

TEST_F(ListMotion, APullBeyondTheStartSpringsBack) {
    MailList* mails = list({}, 50);
    const float start = mails->start();
    EXPECT_EQ(mails->place(), start);
    finger(TouchPhase::Began, Middle);
    // The finger goes 500 down in all, but the list follows only up to its margin beyond the
    // start. It has to be back exactly at the start 65 frames after the lift.
    for (int i = 1; i <= 20; ++i) finger(TouchPhase::Moved, Middle - Vector2{0, 25.f * float(i)});
    EXPECT_LT(mails->place(), start - 50);
    EXPECT_GE(mails->place(), start - mails->ScrollOverLimitMargin());
    finger(TouchPhase::Ended, Middle - Vector2{0, 500});
    world.frames(65);
    EXPECT_EQ(mails->place(), start);
}

TEST_F(ListMotion, TheWheelMovesAListAtOnce) {
    MailList* mails = list({}, 30);
    // 30 rows of 100 in a view of 800 leave 3000 - 800 = 2200 to scroll.
    const float start = mails->start(), end = start + 2200;
    const auto turn = [&](float notches) {
        Input::feedMouse(Middle);
        Input::feedWheel(notches);
        world.frames(12);
        // The movement has to be over within 12 frames. The 60 that follow show that nothing
        // glides on after it.
        const float there = mails->place();
        world.frames(60);
        EXPECT_NEAR(mails->place(), there, 0.01f) << "it stands";
        return there;
    };
    // One notch down moves the list by 290, two by 580, which makes 870 from the start; one notch
    // up leads back to 580.
    EXPECT_NEAR(turn(-1), start + 290, 1);
    EXPECT_NEAR(turn(-2), start + 870, 1);
    EXPECT_NEAR(turn(1), start + 580, 1);
    // Ten tenths have to add up to a full notch, 580 + 290 = 870, with none of the small steps
    // lost.
    for (int i = 0; i < 10; ++i) { // as a touchpad does
        Input::feedWheel(-0.1f);
        world.frame();
    }
    world.frames(12);
    EXPECT_NEAR(mails->place(), start + 870, 1);
    // A hundred notches would be far more than the list has, so it stops at its end, and then at
    // its start.
    EXPECT_NEAR(turn(-100), end, 1);
    EXPECT_NEAR(turn(100), start, 1);

    Input::feedWheel(-1);
    // Four frames are fewer than a notch takes, so the press catches the list on its way.
    world.frames(4);
    const float pressed = mails->place();
    EXPECT_GT(pressed, start + 100);
    mouse(true, Middle);
    world.frames(30);
    EXPECT_EQ(mails->place(), pressed) << "a press ends it";
    mouse(false, Middle);
}

TEST_F(ListMotion, TheWheelMovesARowToTheRight) {
    MailList* mails = list({.scrollDirection = MailList::ScrollDirectionType::Horizontal}, 30);
    mails->resetViewPos(1); // the left end, where one begins to read
    const float left = mails->place();
    Input::feedMouse(Middle);
    Input::feedWheel(-1);
    world.frames(12);
    // In a horizontal list the position falls as one goes on to the right, so a notch down takes
    // 290 off.
    EXPECT_NEAR(mails->place(), left - 290, 1);
}

TEST_F(ListMotion, AMouseHasTheBarUnderIt) {
    using enum MailList::ScrollDirectionType;
    for (const auto direction : {Vertical, Horizontal})
        for (const int rows : {12, 30, 10'000}) { // the last has a longer handle than its share
            const bool isVertical = direction == Vertical;
            SCOPED_TRACE(testing::Message() << rows << (isVertical ? " rows" : " columns"));
            int pressed = 0;
            MailList* mails =
                list({.scrollDirection = direction, .onHoldingBegin = [&](const std::shared_ptr<Mail>&) { ++pressed; }},
                     rows);
            const RectTransform* handle = isVertical ? addBar(*mails, {692, 0, 8, 800}, BarDirection::BottomToTop)
                                                     : addBar(*mails, {0, 0, 700, 8}, BarDirection::LeftToRight);
            mails->resetViewPos(0.4f);
            // A row added after the jump changes the length of the content, so the handle has to
            // be placed anew before it is gripped.
            mails->pushBack(std::make_shared<Mail>(rows));
            world.frames(3);
            const auto middle = [&] { // on the screen
                // The handle's centre is turned into the list's own coordinates; the list's corner
                // at (10, 240) makes a screen position of it.
                return mails->transform()->pointToLocal(handle->pointToWorld(handle->rect().centre())).xy() +
                       Vector2{10, 240};
            };
            const Vector2 way = isVertical ? Vector2{0, -30} : Vector2{-30, 0}, from = middle();
            mouse(true, from);
            mouse(true, from + way);
            EXPECT_NEAR((middle() - from - way).length(), 0, 0.5f);
            // 3000 is far beyond the rail, so the handle stops at its end. Coming back, it has to
            // lie under the mouse as it did when it was gripped, and not be off by the part that
            // was cut.
            mouse(true, from + way * 100);
            mouse(true, from - way);
            EXPECT_NEAR((middle() - from + way).length(), 0, 0.5f) << "also after it has been beyond the end";
            mouse(false, from - way);
            const float place = mails->place();
            world.frames(10);
            EXPECT_EQ(mails->place(), place) << "it stays there";
            EXPECT_EQ(pressed, 0) << "no row below it";
            // A finger on the same spot does not grip the handle: the rows under it follow one to
            // one, by 30, and the touched row reports the press that the mouse did not cause.
            finger(TouchPhase::Began, from - way);
            finger(TouchPhase::Moved, from);
            EXPECT_NEAR(mails->place() - place, -30, 0.5f) << "a finger pulls the rows";
            EXPECT_EQ(pressed, 1);
            finger(TouchPhase::Ended, from);
            // The next list is put at the same place, so this one has to be gone by then.
            destroyNow(mails->object());
        }
}

// The screen is turned while a list is open.
TEST_F(ListMotion, ANewHeightKeepsTheRowsInView) {
    // With 20 rows the content is 2000 high. Half way at height 800 hides 1200 / 2 = 600, so row 6
    // is the first. At the end at height 300, 1700 are hidden; at 800 only 1200 can be, so row 12
    // comes first. Five rows fit into 800 as a whole, and the list goes back to row 0.
    const struct {
        int rows;
        float at, before, after, first; // the first that is wholly seen
    } cases[]{{20, 0, 800, 300, 0},  {20, 0, 300, 800, 0}, {20, 0.5f, 800, 300, 6}, {20, 1, 800, 300, 12},
              {20, 1, 300, 800, 12}, {5, 0, 800, 300, 0},  {5, 1, 300, 800, 0}};
    for (const auto& each : cases) {
        SCOPED_TRACE(testing::Message() << each.rows << " rows, " << each.at << " of the way, " << each.before << " to "
                                        << each.after);
        MailList* mails = list({}, each.rows);
        auto resize = [&](float height) {
            mails->rectTransform()->setSize({700, height});
            world.frames(3);
        };
        resize(each.before);
        mails->resetViewPos(each.at);
        resize(each.after);
        // The position belongs to the lower edge, so the height is taken off to get the upper one,
        // which is what has to stay.
        const float top = mails->place() - each.after;
        EXPECT_NEAR(top, each.first * 100, 1);
        EXPECT_TRUE(mails->elemDataAt(int(each.first))->IsVisible());
        world.frames(60);
        EXPECT_NEAR(mails->place() - each.after, top, 1) << "it rests there";
    }
}

// It was hidden or filled anew meanwhile, and whoever shows it again says where it begins.
TEST_F(ListMotion, AListFilledAtANewHeightStaysWhereItWasPut) {
    MailList* mails = list({}, 20);
    for (const float height : {300.f, 800.f, 500.f}) {
        SCOPED_TRACE(height);
        // The height changes while the list is off, and the rows are new as well. The old place
        // must not be carried over: resetViewPos(0) has the last word.
        mails->object()->setActive(false);
        mails->rectTransform()->setSize({700, height});
        mails->removeAll();
        for (int i = 0; i < 20; ++i) mails->pushBack(std::make_shared<Mail>(i));
        mails->object()->setActive(true);
        mails->resetViewPos(0);
        world.frames(3);
        EXPECT_EQ(mails->place(), mails->start());
    }
}

TEST_F(ListMotion, ATapMayEmptyTheList) {
    // Declared on its own, since the callback refers to the list that is only made in the next
    // statement. By the time of the tap the pointer is set.
    MailList* mails = nullptr;
    mails = list({.onShortTapped = [&](const std::shared_ptr<Mail>&) { mails->removeAll(); }}, 20);
    // removeAll() runs from within the list's own handling of this tap, so the list has to bear
    // losing the tapped row in the middle of it.
    tap(Middle);
    world.frames(5);
    EXPECT_EQ(mails->ElemNum(), 0);
}

TEST_F(ListMotion, APinchEndsOnWholeLinesOrInTheNextList) {
    const auto grid = [&](int lines, float least, float most, MailList* next) {
        return list({.defaultElementWidth = 100,
                     .defaultLineCount = lines,
                     .maxLineCount = most,
                     .minLineCount = least,
                     .holderChainNext = next},
                    500);
    };
    // The list with more in a line is made first, because the other one takes it as its successor.
    MailList* small = grid(8, 7, 10, nullptr);
    MailList* large = grid(5, 3, 7, small);
    small->object()->setActive(false);
    large->resetViewPos(0.5f);
    const auto pinch = [&](float from, float to) {
        // Each finger is half the distance away from the middle, so the centre of the pinch stays
        // where it is.
        const auto at = [](float way) { return Vector2{way / 2, 0}; };
        Input::feedFinger(0, TouchPhase::Began, Middle - at(from));
        Input::feedFinger(1, TouchPhase::Began, Middle + at(from));
        world.frame();
        for (int i = 1; i <= 10; ++i) {
            const Vector2 now = at(from + (to - from) * float(i) / 10);
            Input::feedFinger(0, TouchPhase::Moved, Middle - now);
            Input::feedFinger(1, TouchPhase::Moved, Middle + now);
            world.frame();
        }
        Input::feedFinger(0, TouchPhase::Ended, Middle - at(to));
        Input::feedFinger(1, TouchPhase::Ended, Middle + at(to));
        world.frames(60);
    };
    // Closing the fingers puts more in a line: 5 * 280 / 250 = 5.6. That is within the limits of 3
    // and 7 but not whole, and after the lift the list returns to 5.
    pinch(280, 250); // 5.6 in a line
    EXPECT_NEAR(large->LineCount(), 5, 0.01f);
    EXPECT_TRUE(large->object()->isActive());
    // 5 * 300 / 150 = 10 is more than the 7 allowed here, so this list is switched off and its
    // successor comes on, at about the same place.
    pinch(300, 150);
    EXPECT_FALSE(large->object()->isActive());
    EXPECT_TRUE(small->object()->isActive());
    EXPECT_NEAR(small->ViewPos(), 0.5f, 0.1f) << "where the other one was";
}

TEST_F(ListMotion, APagerRestsOnWholePages) {
    auto* pager = make<Pager>("Pager", {10, 240, 700, 800});
    pager->setupCore(nullptr, original<SheetPage>({700, 800}));
    for (int i = 0; i < 4; ++i) pager->pushBack(std::make_shared<Sheet>());
    world.frames(60);
    const int first = pager->CurrentPageIndex();
    const float place = pager->place();
    // The direction depends on the page, as the first has a neighbour on one side only. 12 steps
    // of 40 make 480, less than the page width of 700, and the pager covers the rest by itself.
    swipe(Middle, {first == 0 ? 40.f : -40.f, 0}, 12);
    world.frames(90);
    EXPECT_EQ(std::abs(pager->CurrentPageIndex() - first), 1);
    EXPECT_NEAR(std::abs(pager->place() - place), 700, 1);
}

TEST_F(ListMotion, ANotchTurnsAPage) {
    auto* pager = make<Pager>("Pager", {10, 240, 700, 800});
    pager->setupCore(nullptr, original<SheetPage>({700, 800}));
    for (int i = 0; i < 4; ++i) pager->pushBack(std::make_shared<Sheet>());
    world.frames(60);
    const auto turn = [&](float notches) {
        Input::feedMouse(Middle);
        Input::feedWheel(notches);
        world.frames(60);
        return pager->CurrentPageIndex();
    };
    const int first = pager->CurrentPageIndex();
    // The page numbers below count from 0, so the test ends here if the pager starts on another
    // page.
    ASSERT_EQ(first, 0);
    const float place = pager->place();
    EXPECT_EQ(turn(1), 1);
    EXPECT_NEAR(pager->place() - place, 700, 1);
    // Half a notch turns no page but is kept, even over the 60 frames that turn() waits, and the
    // next half completes it.
    EXPECT_EQ(turn(0.5f), 1);
    EXPECT_EQ(turn(0.5f), 2);
    EXPECT_EQ(turn(1), 3);
    EXPECT_EQ(turn(1), 3) << "there is no other";
    EXPECT_EQ(turn(-1), 2);
}

TEST_F(ListMotion, ARowIsPulledOutOnce) {
    std::vector<int> placed;
    MailList* mails = list(
        {.holdingMode = HoldingModeType::Slide,
         .onPlacingBegin = [&](const std::shared_ptr<Mail>& mail, Vector3, float) { placed.push_back(mail->number); }},
        5);
    // 350 below the top at 1040 is the middle of row 3, which reaches from 300 to 400.
    finger(TouchPhase::Began, {360, 1040 - 350});
    for (int i = 1; i <= 20; ++i) finger(TouchPhase::Moved, {360, 1040 - 350 + 10.f * float(i)});
    finger(TouchPhase::Ended, {360, 1040 - 150});
    world.frames(10);
    // The finger moves on for 200 after the row has come out, yet the placing is told once. The
    // list keeps all five rows; it does not take the pulled one away.
    EXPECT_EQ(placed, std::vector{3});
    EXPECT_EQ(mails->ElemNum(), 5);
}

TEST_F(ListMotion, AnotherHoldingModeBringsAPulledRowBack) {
    MailList* mails = list({.holdingMode = HoldingModeType::Slide}, 5);
    const auto* row = static_cast<MailRow*>(mails->elemDataAt(3)->ElemObj());
    finger(TouchPhase::Began, {360, 1040 - 350});
    for (int i = 1; i <= 5; ++i) finger(TouchPhase::Moved, {360, 1040 - 350 + 10.f * float(i)});
    EXPECT_GT(row->pulled(), 20);
    // The finger is still down and no frame runs before the check, so the change of mode itself
    // has to put the row back.
    mails->setHoldingMode(HoldingModeType::Select);
    EXPECT_EQ(row->pulled(), 0);
    finger(TouchPhase::Ended, {360, 1040 - 300});
}

TEST_F(ListMotion, AListThatWasHiddenHoldsNothingAnyMore) {
    std::vector<int> tapped;
    MailList* mails =
        list({.onShortTapped = [&](const std::shared_ptr<Mail>& mail) { tapped.push_back(mail->number); }}, 20);
    finger(TouchPhase::Began, {360, 1040 - 50});
    finger(TouchPhase::Moved, {360, 1040 - 50});
    // The list goes off between press and lift, so it cannot see the lift. Once it is on again,
    // the old press on row 0 must not turn into a tap.
    mails->object()->setActive(false);
    finger(TouchPhase::Ended, {360, 1040 - 50});
    world.frames(3);
    mails->object()->setActive(true);
    world.frames(3);
    EXPECT_EQ(tapped, std::vector<int>()) << "nobody saw the finger go";
    // A new tap on row 3 shows that the list takes input again, and row 3 is the only entry in the
    // log.
    tap({360, 1040 - 350});
    world.frames(2);
    EXPECT_EQ(tapped, std::vector{3});
}
