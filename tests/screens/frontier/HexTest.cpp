/*
 * Tests the frontier's hex map from its geometry up to the touch camera. The Hexes tests build
 * single pieces by hand and check distances, places, looks, effects, meshes, the fading in of
 * materials, statues and the search view. The Map tests run a whole chain: a cell's place becomes
 * a screen point, a tap there comes back through the camera's callback as a ground point, and the
 * grid must name the same cell again. Fields that a template would fill are written by name with
 * fieldOf.
 */
#include "engine/Time.h"
#include "engine/drawing/Renderer.h"
#include "screens/frontier/HexFx.h"
#include "screens/frontier/MapCamera.h"
#include "tests/Errors.h"
#include "tests/engine/Page.h"
#include "tests/screens/frontier/PlainGround.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include <cmath>

using namespace engine;
using namespace Pages::Frame::QuestTop::SubPages::FrontierMap;

TEST(Hexes, OddColumnsStandHigher) {
    struct Case {
        Cell from, to;
        int steps;
    };
    // A cell in an even column touches rows y and y + 1 of the columns beside it, one in an odd
    // column rows y - 1 and y. So {2, 2} reaches {3, 3} in one step but needs two to {3, 1}. Over
    // four columns two rows come free: {0, 0} to {4, 2} takes 4 steps, to {4, 3} it takes 5.
    const Case cases[] = {{{2, 2}, {2, 2}, 0}, {{2, 2}, {2, 1}, 1}, {{2, 2}, {3, 2}, 1}, {{2, 2}, {3, 3}, 1},
                          {{2, 2}, {1, 3}, 1}, {{2, 2}, {3, 1}, 2}, {{2, 2}, {1, 1}, 2}, {{3, 2}, {2, 1}, 1},
                          {{3, 2}, {2, 2}, 1}, {{3, 2}, {2, 3}, 2}, {{0, 0}, {4, 2}, 4}, {{0, 0}, {4, 3}, 5}};
    for (const Case& c : cases) {
        EXPECT_EQ(c.from.stepsTo(c.to), c.steps) << c.from.x << c.from.y << " " << c.to.x << c.to.y;
        // The distance must be the same both ways, although the two ends may lie in columns of
        // different height.
        EXPECT_EQ(c.to.stepsTo(c.from), c.steps);
    }
}

TEST(Hexes, EachPlaceBelongsToTheNearestHex) {
    const HexGrid grid{5, 4};
    // The grid is centred on x = 0 and its columns are 1.5 pitches apart, so the first of five
    // lies two columns to the left. The width is 4 * 1.5 between the outer centres plus one pitch
    // on either side, 8 in all.
    EXPECT_NEAR(grid.place({0, 0}).x, -2 * 1.5f * HexGrid::Pitch, 0.001f);
    EXPECT_NEAR(grid.size().x, 8 * HexGrid::Pitch, 0.001f);
    for (int x = 0; x < 5; x++)
        for (int y = 0; y < 4; y++)
            for (int corner = 0; corner < 6; corner++) {
                // 1.0472 is 60 degrees in radians, so the six probes point towards the corners,
                // where a hex has the most neighbours to be mistaken for.
                const float angle = float(corner) * 1.0472f;
                const Vector3 inside{0.95f * std::cos(angle), 0, 0.95f * std::sin(angle)};
                EXPECT_EQ(grid.at(grid.place({x, y}) + inside), (Cell{x, y})) << x << " " << y << " " << corner;
            }
}

TEST(Hexes, LookLikeWhatTheyAre) {
    using Type = HexData::Type;
    using Status = HexData::Status;
    using Term = HexData::Term;
    using Ground::GlidType;
    // One row for each rule of kindOf; an empty kind means that nothing is drawn. The rows with
    // several marks fix which one wins: a guard hides the goal, a time limit hides the guard, and
    // a cleared end looks like its type again instead of like a goal.
    struct Case {
        Type type;
        Status status;
        std::optional<GlidType> kind;
        Term term = Term::None;
        bool isGuarded = false, isTimed = false, hasHint = false;
    };
    const Case cases[] = {
        {Type::Boss, Status::Secret, {}},
        {Type::Boss, Status::Disable, GlidType::Hidden},
        {Type::Boss, Status::Lock, GlidType::LockedBoss},
        {Type::Boss, Status::UnLock, GlidType::Boss},
        {Type::Boss, Status::Clear, GlidType::ReachedBtl},
        {Type::PowDwnRwd, Status::Lock, GlidType::LockedPowDwnRwd},
        {Type::PowDwnRwd, Status::UnLock, GlidType::PowDwnRwd},
        {Type::PowDwnRwd, Status::Clear, GlidType::ReachedNml},
        {Type::Endless, Status::Clear, GlidType::ReachedEndless},
        {Type::Normal, Status::Lock, GlidType::Start, Term::Start},
        {Type::Normal, Status::Lock, GlidType::LockedGoal, Term::End},
        {Type::Normal, Status::UnLock, GlidType::Goal, Term::End},
        {Type::Normal, Status::Clear, GlidType::ReachedBtl, Term::End},
        {Type::Scenario, Status::Clear, GlidType::ReachedScena, Term::End},
        {Type::Normal, Status::UnLock, GlidType::Guard, Term::End, true},
        {Type::Normal, Status::Lock, GlidType::LockedTimed, Term::None, true, true},
        {Type::Bonus, Status::Clear, GlidType::ReachedHitokoeNml, Term::None, false, false, true},
        {Type::Rare, Status::Clear, GlidType::ReachedHitokoeBtl, Term::None, false, false, true},
        {Type::Scenario, Status::Clear, {}, Term::None, false, false, true},
        {Type(7), Status::UnLock, {}},
    };
    for (const Case& c : cases) {
        HexData hex;
        hex.type = c.type;
        hex.status = c.status;
        hex.term = c.term;
        hex.isGuarded = c.isGuarded;
        hex.isTimed = c.isTimed;
        hex.repeatsHint = c.hasHint;
        // The hint is set for every row, so only repeatsHint can make the difference between
        // ReachedNml and ReachedHitokoeNml.
        hex.hint = base::hashName("htk");
        EXPECT_EQ(Ground::kindOf(hex), c.kind) << int(c.type) << " " << int(c.status) << " " << int(c.term);
    }
    // Two rows have no look and report an error too: a cleared scenario that repeats its hint, and
    // a type outside the enum. The secret boss has none either, but that is no error.
    expectError("invalid hexType:Scenario");
    expectError("invalid hexType:7");
}

TEST(Hexes, EachEventHasAnEffectOfItsOwn) {
    using namespace Fx::HexFx;
    using Type = HexData::Type;
    World world;
    Root::Templates all;
    // Each template gets an object of its own, so comparing references tells exactly which one was
    // chosen.
    for (Ref<Body>* each : {&all.openNormal, &all.openBoss, &all.openRare, &all.openGoal, &all.openRemote,
                            &all.clearNormal, &all.clearBoss, &all.clearRare, &all.clearGoal, &all.clearBuffL,
                            &all.clearBuffM, &all.clearBuffS, &all.relGuard, &all.relTimed})
        *each = Object::create("Effect")->add<Body>();
    HexData hex;
    // The list of buffs is there but empty, which is the case of a buff without a range.
    hex.clearBuffs = std::make_shared<BuffData>(std::vector<base::Hash>());
    const auto of = [&](Type type, FxType event) {
        hex.type = type;
        return all.of(hex, event);
    };
    EXPECT_EQ(of(Type::Normal, FxType::Open), all.openNormal);
    EXPECT_EQ(of(Type::Boss, FxType::Open), all.openBoss);
    EXPECT_EQ(of(Type::Boss, FxType::OpenRemote), all.openRemote);
    EXPECT_EQ(of(Type::Rare, FxType::Clear), all.clearRare);
    EXPECT_EQ(of(Type::PowUpAct, FxType::Clear), all.clearBuffL) << "without a range it acts everywhere";
    EXPECT_EQ(of(Type::Boss, FxType::RelGuard), all.relGuard);
    // The end of the map comes before the type: the same boss now opens as a goal, and the buff is
    // cleared as one.
    hex.term = HexData::Term::End;
    EXPECT_EQ(of(Type::Boss, FxType::Open), all.openGoal);
    EXPECT_EQ(of(Type::PowUpAct, FxType::Clear), all.clearGoal);
}

TEST(Hexes, EachMaterialIsAPartOfTheGround) {
    World world;
    // Both have the same name but count as two materials, so the mesh must keep two parts.
    Ref<Material> first = Material::named("Engine/Sprite"), second = Material::named("Engine/Sprite");
    Ground::VisInfo one, two;
    one.layers_.resize(2);
    one.layers_[0].mat_ = first;
    one.layers_[1].mat_ = second;
    one.layers_[1].isDecal_ = true;
    two.layers_.resize(1);
    two.layers_[0].mat_ = second;
    auto* cells = Object::create("Cells")->add<Ground::CellMesh>();
    for (int time = 0; time < 2; time++) { // what was there before is gone
        cells->add({}, 1, one);
        cells->add({3, 0, 0}, 1, two);
        cells->flash();
        const Mesh& mesh = *cells->object()->get<MeshFilter>()->sharedMesh();
        // A plain layer is a hexagon of 6 vertices, a decal a quad of 4. The first cell brings one
        // of each, the second cell another hexagon.
        EXPECT_EQ(mesh.vertexCount(), 6 + 4 + 6);
        ASSERT_EQ(mesh.partCount(), 2);
        // A hexagon takes 4 triangles, or 12 indices. The second material gathers the quad's 6
        // from one cell and the hexagon's 12 from the other, so parts follow materials and not
        // cells.
        EXPECT_EQ(mesh.indices(0).size(), 12u);
        EXPECT_EQ(mesh.indices(1).size(), 6u + 12u);
        EXPECT_EQ(cells->Renderer()->sharedMaterials(), (std::vector{first, second}));
    }
    // A flash with nothing added since the last one must leave an empty mesh, not the old one.
    cells->flash();
    EXPECT_EQ(cells->object()->get<MeshFilter>()->sharedMesh()->vertexCount(), 0);

    auto* net = Object::create("Net")->add<Ground::NetMesh>();
    // The net has no template here, so its count and both materials are set before rebuild.
    fieldOf<int>(*net, "triNumR_") = 1;
    fieldOf<Ref<Material>>(*net, "matLine_") = first;
    fieldOf<Ref<Material>>(*net, "matPlane_") = second;
    net->rebuild(1);
    const Mesh& mesh = *net->object()->get<MeshFilter>()->sharedMesh();
    EXPECT_EQ(mesh.vertexCount(), 9 * 7);
    EXPECT_EQ(mesh.indices(0).size(), 8u * 6 * 3);
    EXPECT_EQ(mesh.indices(1).size(), 4u * 3);
}

TEST(Hexes, TheGroundAppearsMaterialAfterMaterial) {
    World world;
    Renderer* renderers[4];
    for (Renderer*& each : renderers) {
        each = Object::create("Part")->add<MeshRenderer>();
        each->setSharedMaterials({Material::named("Engine/Sprite"), Material::named("Engine/Sprite")});
    }
    // Copies, because the fader swaps the materials of the renderers themselves and the originals
    // are needed for comparison.
    const auto main = renderers[0]->sharedMaterials(), mainOfNet = renderers[3]->sharedMaterials();
    auto* fader = Object::create("Fader")->add<Ground::MatFaderCtrl>();
    fader->rebuild(renderers[0], renderers[1], renderers[2], renderers[3]);
    EXPECT_EQ(renderers[0]->sharedMaterials(), main) << "it stands there already";
    // The clock is set by hand instead of running frames. At 1.02 the first material is back to
    // its original while the second, which starts 0.08 s later, still shows a substitute.
    fader->animT = 1.02f;
    fader->update();
    EXPECT_EQ(renderers[0]->sharedMaterials()[0], main[0]);
    EXPECT_NE(renderers[0]->sharedMaterials()[1], main[1]) << "0.08 s later";
    fader->animT = 1.3f;
    fader->update();
    EXPECT_EQ(renderers[0]->sharedMaterials(), main);
    EXPECT_NE(renderers[3]->sharedMaterials()[0], renderers[3]->sharedMaterials()[1]);

    // The net is still fading here, so the second rebuild meets substitutes on its renderer. The
    // fader must not take them for the originals, or the last check would find them there for
    // good.
    EXPECT_NE(renderers[3]->sharedMaterials(), mainOfNet);
    fader->rebuild(renderers[0], renderers[1], renderers[2], renderers[3]);
    fader->animT = 999;
    fader->update();
    EXPECT_EQ(renderers[3]->sharedMaterials(), mainOfNet) << "the ground was built anew while its net appeared";
}

TEST(Hexes, ModelsGoWithTheirHexes) {
    using namespace Ground::StatueMdl;
    World world;
    const Ref<Elem> model = Object::create("Model")->add<Elem>();
    auto* statues = Object::create("Statues")->add<Root>();
    const auto build = [&](std::vector<Cell> cells) {
        statues->begin({2, 2});
        for (const Cell cell : cells) statues->place(cell, model, nullptr);
        statues->end();
        // The children are counted only after a frame, which gives removals time to take effect.
        world.frame();
        return statues->transform()->childCount();
    };
    EXPECT_EQ(build({{0, 0}, {1, 1}}), 2);
    EXPECT_EQ(build({{1, 1}}), 1) << "the next map has no hex there";
}

TEST(Hexes, TheSearchShowsHiddenCellsAroundOne) {
    World world;
    const Ref<Ground::VisInfoSetList> looks = new Ground::VisInfoSetList;
    // The search look gets one layer, so each cell that is found adds a single hexagon; found()
    // relies on this when it divides the vertices by 6.
    findField(*looks, "search_.layers_").type->resize(findField(*looks, "search_.layers_").value, 1);
    HexGround* ground = plainGround(looks);

    std::vector<HexGround::Looks> cells;
    for (int x = 0; x < 7; x++)
        for (int y = 0; y < 7; y++)
            cells.push_back({{x, y}, x == 3 && y == 3 ? Ground::GlidType::Blank : Ground::GlidType::Hidden, {}});
    ground->buildCore({7, 7}, cells);
    const auto found = [&] {
        auto& search = fieldOf<Ref<Ground::CellMesh>>(*ground, "cMeshSearch_");
        return search->object()->get<MeshFilter>()->sharedMesh()->vertexCount() / 6;
    };
    // Rows of 1, 3 and 3 cells for a range of 2, without the one in the middle that isn't hidden.
    const std::pair<int, int> cases[] = {{0, 0}, {1, 0}, {2, 6}, {1, 0}};
    // The ranges run on one ground, and 1 comes again after 2 to show that the six cells of the
    // wider search go away.
    for (const auto& [range, count] : cases) {
        ground->showSearchGlid(3, 3, range);
        EXPECT_EQ(found(), count) << range;
    }
}

TEST(Hexes, TheMapShowsWhereThePlayerWas) {
    MapData map;
    auto start = std::make_shared<HexData>();
    start->cell = {1, 2};
    start->term = HexData::Term::Start;
    start->status = HexData::Status::Clear;
    auto open = std::make_shared<HexData>();
    open->cell = {1, 1};
    open->status = HexData::Status::UnLock;
    map.hexes = {start, open};
    EXPECT_EQ(map.firstLook(), (Cell{1, 2})) << "nothing but the start is clear";
    // No hex stands at {4, 4}, so a remembered look is taken as it is and comes before the start.
    map.look = Cell{4, 4};
    EXPECT_EQ(map.firstLook(), (Cell{4, 4}));
}

namespace {

struct Eye : MapCamera {
    // Passes on the time of the frame, so that world.frame() is enough to move the camera.
    void eachUpdate() override { update(Time::delta(), false); }
};

// A page with a grid of 7 by 5 and a camera above it. The callback given to setup turns a ground
// point into a cell and leaves it in tapped, where the tests read it.
struct Map : Page {
    Eye* eye = nullptr;
    HexGrid grid{7, 5};
    std::optional<Cell> tapped;

    void SetUp() override {
        Page::SetUp();
        Object* object = Object::create("Eye");
        // From a height of 17, looking down at 50 degrees, the line of sight meets the ground
        // about 14.3 ahead, close to the origin.
        object->transform()->setPlace({0, 17, -14}, Quaternion::euler({50, 0, 0}));
        Camera* lens = object->add<Camera>();
        lens->setFieldOfView(30);
        eye = object->add<Eye>();
        fieldOf<Ref<Camera>>(*eye, "camera_") = lens;
        eye->setup(widget<UI::UIGraphicPointerInsideChecker>("Touch", {0, 0, 720, 1280}),
                   [this](Vector3 ground) { tapped = grid.at(ground); });
        // {3, 2} is the middle cell of 7 by 5. The camera is placed there first and gets the size
        // of the map with begin a frame later.
        eye->reset(grid.place({3, 2}));
        world.frame();
        eye->begin(grid.size());
        world.frame();
    }
    void expectThatTapsHit(const char* when) {
        int hit = 0;
        for (int x = 0; x < grid.columns; x++)
            for (int y = 0; y < grid.rows; y++) {
                const Vector2 at = eye->screenOf(grid.place({x, y}));
                // Cells outside the 720 by 1280 page can't be tapped and are skipped. The count at
                // the end makes sure that at least six were tried, so a view that has lost the map
                // can't pass.
                if (at.x < 0 || at.y < 0 || at.x > 720 || at.y > 1280) continue;
                // Cleared before each tap, so that one that doesn't arrive fails instead of
                // showing an earlier cell.
                tapped.reset();
                tap(at);
                world.frame();
                EXPECT_EQ(tapped, (Cell{x, y})) << when << " " << x << " " << y;
                hit++;
            }
        EXPECT_GT(hit, 5) << when;
    }
};

}

TEST_F(Map, TapsHitWhatLiesUnderThem) {
    expectThatTapsHit("at first");
    finger(TouchPhase::Began, {300, 600}, 0);
    finger(TouchPhase::Began, {420, 600}, 1);
    const Vector3 held = eye->groundAt({300, 600});
    // The fingers move apart around a middle that stays at {360, 600}. Their distance grows from
    // 120 to about 197 and their line turns by about 24 degrees, so one gesture zooms and turns at
    // once.
    for (int i = 1; i <= 10; i++) {
        finger(TouchPhase::Moved, {300 - 3 * float(i), 600 - 4 * float(i)}, 0);
        finger(TouchPhase::Moved, {420 + 3 * float(i), 600 + 4 * float(i)}, 1);
    }
    EXPECT_LT((eye->groundAt({270, 560}) - held).length(), 0.15f) << "it stays under the finger";
    finger(TouchPhase::Ended, {270, 560}, 0);
    finger(TouchPhase::Ended, {450, 640}, 1);
    EXPECT_GT(std::abs(eye->transform()->rotation().euler().y), 5) << "it has turned";
    // The frames let the motion run out; a tap on a moving map could meet another cell than the
    // one computed before it.
    world.frames(120);
    expectThatTapsHit("zoomed and turned");
    finger(TouchPhase::Began, {360, 640});
    for (int i = 1; i <= 6; i++) finger(TouchPhase::Moved, {360 - 20 * float(i), 640});
    finger(TouchPhase::Ended, {240, 640});
    world.frames(120);
    expectThatTapsHit("after a glide");
}

TEST_F(Map, TallScreensShowAsMuchFromLeftToRight) {
    const auto width = [&] {
        // The reset belongs to each measurement, so that the view is set up for the resolution of
        // that moment. From 720 by 1280 to 1080 by 2340 the aspect falls from 0.5625 to 0.46; with
        // an unchanged vertical angle the width would shrink to 82 percent.
        eye->reset(grid.place({3, 2}));
        const float middle = float(Screen::height()) / 2;
        return (eye->groundAt({float(Screen::width()), middle}) - eye->groundAt({0, middle})).length();
    };
    const float usual = width();
    Screen::setResolution(1080, 2340);
    EXPECT_NEAR(width(), usual, 0.01f);
}

TEST_F(Map, TwoFingersOnOnePointMoveNothing) {
    finger(TouchPhase::Began, {300, 600}, 0);
    finger(TouchPhase::Began, {420, 600}, 1);
    finger(TouchPhase::Moved, {360, 600}, 0);
    // Both fingers now lie on {360, 600}, so their distance is 0 and the next move has nothing to
    // be measured against. A division by it would spoil the camera's place, and the taps at the
    // end would miss.
    finger(TouchPhase::Moved, {360, 600}, 1);
    finger(TouchPhase::Moved, {380, 600}, 1);
    finger(TouchPhase::Ended, {360, 600}, 0);
    finger(TouchPhase::Ended, {380, 600}, 1);
    world.frames(120);
    expectThatTapsHit("afterwards");
}
