/*
 * Shows three numbered sub pages below a root and checks how they slide in, which way back is
 * remembered and what happens when one cannot come. Showing a page first runs its
 * preLoadingProcess; the page appears once the answer is there, and onSetup stores that answer in
 * it. The root keeps the types shown so far as its history, and going back looks up in
 * BackSubPageProcesses how to show an earlier one again. Tests therefore run enough frames for
 * both the answer and the slide.
 */
#include "ui/pages/SubPage.h"
#include "tests/Errors.h"
#include "tests/ui/pages/PageWorld.h"
#include "ui/pages/PageRoot.h"

using namespace Common::PageLayout;

namespace {

// Grows by one entry whenever a page asks its server, also when it is shown again on the way back.
std::vector<std::string> asked;

// Three pages, each of which asks a server that takes half a second.
template <class Impl, int N>
class Numbered : public SubPageBaseT<Impl, int, std::string> {
    using Base = SubPageBaseT<Impl, int, std::string>;

public:
    struct StaticParameters : Base::StaticParametersBase {
        std::string PrefabName() const override { return "Numbered" + std::to_string(N); }
        engine::Stream<std::string> preLoadingProcess(const int& number) override {
            asked.push_back("page " + std::to_string(N));
            // A negative number stands for a server that ends without an answer.
            if (number < 0) return engine::Stream<std::string>::empty();
            return engine::timer(0.5).map([number](int64_t) { return "answer " + std::to_string(number); });
        }
    };
    std::string answer;
};
struct One : Numbered<One, 1> {};
struct Two : Numbered<Two, 2> {};
struct Three : Numbered<Three, 3> {};
COMPONENT(One)
COMPONENT(Two)
COMPONENT(Three)

struct Leaf : Pages::PageBase {
    void setup() override {}
};
COMPONENT(Leaf)

class TestRoot : public SubPageRootBaseT<TestRoot> {
public:
    template <class P>
    void show(int number = 0) {
        P::showPage(*this, {.loadPrm = number, .onSetup = [](P& page, const std::string& a) { page.answer = a; }});
    }
    std::function<void()> BackFirstPageProcess() override {
        return [this] { left = true; };
    }
    // Three is left out on purpose: one test needs a page with no way back. The entry for Two
    // shows nothing once isTwoClosed is set, which makes the root go on to the page before it.
    BackProcesses BackSubPageProcesses() override {
        return {{typeid(One), [this] { show<One>(); }}, {typeid(Two), [this] {
                                                             if (!isTwoClosed) show<Two>();
                                                         }}};
    }
    SubPageBase* current() const { return currentSubPage_; }
    const SubPageTypes& history() const { return subpageHistory_; }
    bool left = false, isTwoClosed = false;
};
COMPONENT(TestRoot)

struct SubPages : PageWorld {
    TestRoot* root = nullptr;
    Leaf* page = nullptr;

    void SetUp() override {
        PageWorld::SetUp();
        asked.clear();
        templates({"Numbered1  margin=(0, 0, 0, 0)\n    @One", "Numbered2  margin=(0, 0, 0, 0)\n    @Two",
                   "Numbered3  margin=(0, 0, 0, 0)\n    @Three"});
        page = engine::Object::createRect("Page", canvas->transform())->add<Leaf>();
        makeRoot();
    }
    // Separate from SetUp so that a test can destroy the root and open a second one on the same
    // page.
    void makeRoot() {
        root = engine::Object::createRect("Root", page->transform())->add<TestRoot>();
        root->setupCore(*page, nullptr);
    }
    float x() const { return root->current()->rectTransform()->anchoredPosition().x; }
};

}

TEST_F(SubPages, ComeFromTheRightAndBackFromTheLeft) {
    root->show<One>(1);
    // The answer takes half a second, 30 frames at sixty a second. After 35 the page exists but is
    // still sliding in from the right; 30 more bring it to its place.
    world.frames(35);
    ASSERT_TRUE(dynamic_cast<One*>(root->current()));
    EXPECT_EQ(static_cast<One*>(root->current())->answer, "answer 1");
    EXPECT_GT(x(), 0);
    world.frames(30);
    EXPECT_EQ(x(), 0);
    root->show<Two>();
    world.frames(60);
    root->show<Three>();
    world.frames(60);
    ASSERT_TRUE(dynamic_cast<Three*>(root->current()));

    // Two steps back from Three skip Two. One comes in from the left, hence the negative x, and
    // the history is cut down to it.
    root->backOneSubPage(2);
    world.frames(35);
    ASSERT_TRUE(dynamic_cast<One*>(root->current()));
    EXPECT_LT(x(), 0);
    EXPECT_EQ(root->history(), TestRoot::SubPageTypes{typeid(One)});
    // Three pages shown, and One asked a second time on the way back.
    EXPECT_EQ(asked.size(), 4u);
    root->current()->onTappedBackBtn();
    EXPECT_TRUE(root->left);
    world.frames(30);
    EXPECT_FALSE(root->current());
    EXPECT_EQ(root->transform()->childCount(), 0);
}

TEST_F(SubPages, OfTwoShowsInARowOnlyTheSecondComes) {
    root->show<One>();
    // Too short for One's answer, so Two is asked for while One is still loading, and One must not
    // turn up later.
    world.frames(10);
    root->show<Two>();
    world.frames(80);
    EXPECT_TRUE(dynamic_cast<Two*>(root->current()));
    EXPECT_EQ(root->transform()->childCount(), 1);
}

TEST_F(SubPages, RememberTheWayWhenThePageOpensAgain) {
    for (auto show : {&TestRoot::show<One>, &TestRoot::show<Two>, &TestRoot::show<Three>}) {
        (root->*show)(0);
        world.frames(60);
    }
    engine::destroyNow(root->object());
    // The way outlives the destroyed root. Two still counts as opened last time, although Three
    // was shown after it.
    EXPECT_TRUE(TestRoot::isLastOpened<Two>());
    makeRoot();
    // Takes the remembered way One, Two, Three and cuts it after Two. Showing Two then adds no
    // second entry for it.
    root->recycleAndRemakeHistory({typeid(Two)});
    EXPECT_EQ(root->history(), (TestRoot::SubPageTypes{typeid(One), typeid(Two)}));
    root->forceSetBackFade();
    root->show<Two>();
    EXPECT_EQ(root->history().size(), 2u);
    root->recycleAndRemakeHistory({typeid(Leaf)}); // it was never there
    EXPECT_EQ(root->history(), TestRoot::SubPageTypes{typeid(Leaf)});
}

TEST_F(SubPages, ThatGetNoAnswerAreReportedAndLeaveAWayBack) {
    root->show<One>();
    world.frames(60);
    expectError("Numbered2 got no answer");
    root->show<Two>(-1);
    world.frames(60);
    EXPECT_FALSE(root->current());
    templates({"Other"});
    expectError("there is no sub page Numbered3");
    root->show<Three>();
    world.frames(60);
    EXPECT_FALSE(root->current());
    // The two pages that failed still count as steps, so two steps back from Three lead to One,
    // whose template was loaded before the bundle was replaced.
    root->backOneSubPage(2);
    world.frames(60);
    EXPECT_TRUE(dynamic_cast<One*>(root->current())) << "its template is known already";
}

TEST_F(SubPages, ThatAreForgottenOnTheWayBackAreNamed) {
    for (auto show : {&TestRoot::show<Three>, &TestRoot::show<One>}) {
        (root->*show)(0);
        world.frames(60);
    }
    expectError("BackSubPageProcesses has no way back to (anonymous namespace).Three");
    // One was shown after Three, so going back needs an entry for Three, and there is none.
    root->current()->onTappedBackBtn();
    world.frames(60);
}

TEST_F(SubPages, ThatHaveClosedMeanwhileArePassedOnTheWayBack) {
    for (auto show : {&TestRoot::show<One>, &TestRoot::show<Two>, &TestRoot::show<Three>}) {
        (root->*show)(0);
        world.frames(60);
    }
    root->isTwoClosed = true;
    root->current()->onTappedBackBtn();
    world.frames(60);
    EXPECT_TRUE(dynamic_cast<One*>(root->current()));
    EXPECT_EQ(root->history(), TestRoot::SubPageTypes{typeid(One)});
}

TEST_F(SubPages, MarkTheOnesBeforeForANewAnswer) {
    struct Marks : One::StaticParameters {
        using SubPageStatics::forceReload_;
    };
    auto isMarked = [](SubPageStatics& statics) { return static_cast<Marks&>(statics).forceReload_; };
    root->forceRemakeHistory({typeid(One), typeid(Two)});
    // Marks the pages before the last one in the history. The mark is kept in the static
    // parameters of the page type, not in the root.
    root->markForceReload(false);
    EXPECT_TRUE(isMarked(One::staticParameters()));
    EXPECT_FALSE(isMarked(Two::staticParameters()));
}
