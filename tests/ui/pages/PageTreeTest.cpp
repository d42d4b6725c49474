/*
 * Moves through the tree of pages, from the root over the frame to a leaf, and checks which page
 * objects survive, which are made anew and what is left after a failure. The fixture writes a
 * small template for the page types, all carrying the same recording component, and then creates
 * the root, so a frame is already open when a test begins. Tests call trans on an open page and
 * compare the resulting branch with the way that parentOf and defaultLeafOf describe.
 */
#include "app/GameRestarter.h"
#include "core/ServiceLocator.h"
#include "tests/Errors.h"
#include "tests/ui/pages/PageWorld.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/FramePages.h"
#include "ui/pages/PageRoot.h"
#include "ui/pages/PageTypes.h"
#include <gmock/gmock.h>

using namespace Pages;

namespace {

// Stands for all pages, and tells when it is set up.
struct NotedPage : PageBase {
    static inline std::vector<PageType> setUp;
    static inline std::vector<PageType> destroyedPages;
    static inline bool fails = false;
    void setup() override {
        if (fails) throw std::runtime_error("this page fails");
        setUp.push_back(Type());
    }
    void destroyed() override { destroyedPages.push_back(Type()); }
};
COMPONENT(NotedPage)

struct PageTree : PageWorld {
    PageRoot* root = nullptr;

    void SetUp() override {
        PageWorld::SetUp();
        std::vector<std::string> all;
        // Types before FramePage get no template. The rest need theirs before PageRoot::create,
        // since the root has its first child page as soon as it is created.
        for (int type = int(PageType::FramePage); type < pageCount(); type++)
            all.push_back(prefabNameOf(PageType(type)) + "\n    @NotedPage");
        templates(all);
        NotedPage::fails = false;
        root = PageRoot::create(canvas->transform());
    }
    PageBase* frame() { return root->ChildPages().front(); }
    // From the root to the leaf.
    std::vector<PageBase*> branch() {
        std::vector<PageBase*> all{root};
        // Fits a tree without side branches: a page on the way may have just one child, and the
        // page tree and the transforms must agree on who its parent is.
        while (!all.back()->ChildPages().empty()) {
            EXPECT_EQ(all.back()->ChildPages().size(), 1u);
            PageBase* child = all.back()->ChildPages().front();
            EXPECT_EQ(child->ParentPage(), all.back());
            EXPECT_EQ(child->transform()->parent(), all.back()->transform());
            all.push_back(child);
        }
        return all;
    }
};

// Climbs from the leaf through parentOf and puts each parent in front, so the way starts with
// PageRoot. It ends only for types that descend from PageRoot.
std::vector<PageType> wayTo(PageType leaf) {
    std::vector<PageType> way{leaf};
    while (way.front() != PageType::PageRoot) way.insert(way.begin(), parentOf(way.front()));
    return way;
}

}

TEST_F(PageTree, KeepsWhatIsOnTheWayAndMakesTheRestAnew) {
    const int last = pageCount() - 1;
    for (int from = 0; from <= last; from++) {
        for (int to = 0; to <= last; to++) {
            for (bool fromLeaf : {false, true}) {
                SCOPED_TRACE(prefabNameOf(PageType(from)) + " to " + prefabNameOf(PageType(to)));
                frame()->trans(PageType(from), false);
                const auto before = branch();
                // A Ref turns false once its page is destroyed, so the last check can ask about
                // pages that are gone.
                std::vector<engine::Ref<PageBase>> old(before.begin(), before.end());
                const auto way = wayTo(defaultLeafOf(PageType(to)));
                // Counts the pages both branches share from the root down, but never the new leaf:
                // when from and to are the same page, its ancestors stay and the leaf is still
                // made anew.
                size_t kept = 0;
                while (kept + 1 < way.size() && kept < before.size() && before[kept]->Type() == way[kept]) kept++;

                NotedPage::setUp.clear();
                PageBase* start = fromLeaf ? before.back() : before[1];
                // Read before the transition, which may destroy start.
                const PageType startType = start->Type();
                EXPECT_EQ(start->trans(PageType(to), false)->Type(), PageType(to));

                const auto after = branch();
                ASSERT_EQ(after.size(), way.size());
                std::vector<PageType> made;
                for (size_t i = 0; i < way.size(); i++) {
                    EXPECT_EQ(after[i]->Type(), way[i]);
                    if (i < kept) EXPECT_EQ(after[i], old[i]);
                    if (i < kept) continue;
                    // Setup runs from the leaf upwards, hence the insertion in front: with a way
                    // of four pages and two kept, made is {way[3], way[2]}.
                    made.insert(made.begin(), way[i]);
                    EXPECT_EQ(after[i]->BeforePage(), startType);
                }
                EXPECT_EQ(NotedPage::setUp, made) << "the leaf first";
                for (size_t i = kept; i < old.size(); i++) EXPECT_FALSE(old[i]);
            }
        }
    }
}

TEST_F(PageTree, GivesTheParameterToThePageWhoseTypeItIs) {
    using Frame::HomeTop::MainPageOpenParam;
    PageBase* home = frame()->trans(PageType::HomeTopPage, false, std::make_shared<MainPageOpenParam>(true));
    PageBase* leaf = home->ChildPages().front();
    ASSERT_TRUE(leaf->OpenParam<MainPageOpenParam>());
    EXPECT_TRUE(leaf->OpenParam<MainPageOpenParam>()->isDressView);
    EXPECT_FALSE(leaf->OpenParam<Frame::Laboratory::MainPageOpenParam>());
}

TEST_F(PageTree, StaysWhenThereIsNoTemplate) {
    frame()->trans(PageType::ConfigPage, false);
    const auto before = branch();
    const auto roots = canvas->transform()->childCount();
    // Takes the page templates away. The failed transition must leave the very same page objects
    // open and nothing half made below the canvas.
    templates({"Nothing"});
    EXPECT_THROW(frame()->trans(PageType::GachaTopPage, false), std::runtime_error);
    EXPECT_EQ(branch(), before);
    EXPECT_EQ(canvas->transform()->childCount(), roots);
}

TEST_F(PageTree, ADamagedFrameLeadsToTheRestart) {
    struct Restarter : GameRestarter {
        void notify(std::string, const std::string&, ErrorType) override { ++calls; }
        int calls = 0;
    };
    Restarter* restarter = engine::Object::create("restarter")->add<Restarter>();
    ServiceLocator<GameRestarter>::set(restarter);
    auto* frame = engine::Object::createRect("frame", canvas->transform())->add<FramePage>();
    templates({"FramePage\n    @Image"});
    expectError("FramePage has no controller");
    expectError("error_message.json"); // there are no texts here
    FramePageController::create(*frame, canvas);
    for (int i = 0; i < 200 && !restarter->calls; ++i) world.frame(); // it loads on another thread
    EXPECT_EQ(restarter->calls, 1);
    // The restarter goes with this test's world, so the locator must not keep pointing to it.
    ServiceLocator<GameRestarter>::clear();
}

TEST_F(PageTree, RemovesAPageWithAncestorsThatHaveNoOtherChild) {
    PageBase* home = frame()->trans(PageType::HomeTopPage, false);
    home->trans(PageType::GachaTopPage, true); // beside it
    ASSERT_EQ(frame()->ChildPages().size(), 2u);
    PageBase* gacha = frame()->ChildPages().back();
    // The page above this leaf has no other child and goes with it, while the frame stays because
    // it still has home. When home's leaf is removed later, home and the frame are left without
    // children too, so the removal climbs up to the root, which is never removed.
    EXPECT_EQ(gacha->ChildPages().front()->removeBranch(), frame());
    EXPECT_EQ(frame()->ChildPages(), PageBase::Children{home});
    EXPECT_EQ(home->ChildPages().front()->removeBranch(), root);
    EXPECT_EQ(root->removeBranch(), root);
}
