/*
 * Builds small object trees and checks how a stage finds its nodes, orders its cameras and moves
 * chained nodes, and how movies are laid out and played. The Theater fixture reads one tree for
 * its tests, with a second stage inside it under Props, and each test calls setup itself, as the
 * order of these calls is part of what is tried. The movie tests need no stage and work with a
 * canvas of their own or none.
 */
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "engine/machine/Device.h"
#include "engine/widgets/Canvas.h"
#include "scenario/stage/Movie.h"
#include "scenario/stage/ScenarioNode.h"
#include "scenario/stage/TheaterStage.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

using namespace PageCommon;

namespace {

struct Theater : testing::Test {
    Theater() {
        // Names in square brackets refer to other objects of this tree. There is a Lamp both at
        // the top and under Props, and B starts inactive, because tests rely on these.
        auto tree = engine::TextForm::read(R"(Stage
    @PageCommon.TheaterStage  node_=[Door, Lamp]  camera_=[A, B, C]  additionals_=[Props]
    Door
    Lamp
    OfA
        A
            @Camera  depth=5
    OfB
        B  active=false
            @Camera  depth=1
    OfC
        C
            @Camera  depth=3
    Props
        @PageCommon.TheaterStage  node_=[Props/Lamp, Props/Rug]
        Lamp
        Rug
    Chain
        @PageCommon.ScenarioNode  child_=Link
        Link
            @PageCommon.ScenarioNode  parent_=Chain
)");
        engine::World::Building building;
        // A reference that can't be resolved, or any other fault in reading, fails the test at
        // once.
        auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
        root = engine::TemplateReader(engine::findAsset, fault).read(tree.toValue());
        stage = root->get<TheaterStage>();
    }
    engine::Object* child(const char* path) { return root->transform()->find(path)->object(); }
    // Depths in the order of camera_, so A, B, C, whatever their order in front of one another.
    std::vector<float> depths() {
        std::vector<float> all;
        for (auto& camera : stage->Camera()) all.push_back(camera->depth());
        return all;
    }
    engine::World world;
    engine::Object* root;
    TheaterStage* stage;
};

}

TEST_F(Theater, FindsNodesByNameOrHash) {
    child("Props")->get<TheaterStage>()->setup(nullptr);
    stage->setup(nullptr);
    EXPECT_EQ(stage->find("Door"), child("Door"));
    // Rug belongs to the stage under Props, so it is found only because additionals_ names that
    // stage.
    EXPECT_EQ(stage->find(base::hashName("Rug")), child("Props/Rug"));
    EXPECT_EQ(stage->find("Lamp"), child("Props/Lamp")) << "a further manager's node replaces one of its name";
    stage->addNode(child("Lamp"));
    EXPECT_EQ(stage->find("Lamp"), child("Props/Lamp")) << "a single node doesn't";
    // Removal goes by name, not by object: the Lamp handed over isn't the one that was registered,
    // yet afterwards no Lamp is found.
    stage->remNode(child("Lamp"));
    EXPECT_EQ(stage->find("Lamp"), nullptr);
    world.frames(1);
}

TEST_F(Theater, BringsACameraToTheFront) {
    stage->setup(nullptr);
    stage->setCameraDepthSort(1);
    // The three depths are dealt out anew. B gets the highest, 5, and the others follow in their
    // old order: A was in front of C, so A gets 3 and C gets 1.
    EXPECT_EQ(depths(), (std::vector<float>{3, 5, 1}));
    // There are cameras 0 to 2, so 3 changes nothing, and setCameraActive answers false to it.
    stage->setCameraDepthSort(3);
    EXPECT_EQ(depths(), (std::vector<float>{3, 5, 1}));
    EXPECT_FALSE(stage->setCameraActive(3));
    EXPECT_TRUE(stage->setCameraActive(1));
    EXPECT_FALSE(child("OfA")->isActive());
    // B was inactive itself, so it has to be switched on along with its parent to be active in the
    // hierarchy.
    EXPECT_TRUE(child("OfB/B")->isActiveInHierarchy());
    child("Props")->get<TheaterStage>()->setup(nullptr);
}

TEST_F(Theater, AChainMovesThroughItsRoot) {
    auto* first = child("Chain")->get<ScenarioNode>();
    auto* link = child("Chain/Link")->get<ScenarioNode>();
    first->refresh();
    // The second node of the chain answers with the object of the first, which is the one to move.
    EXPECT_EQ(link->Position(), child("Chain"));
    engine::Object* gone = nullptr;
    link->setDestroyCallback([&](engine::Object* node) { gone = node; });
    engine::Object* node = link->object();
    engine::destroyNow(node);
    // The object is gone by now, so only the address may be compared.
    EXPECT_EQ(gone, node);
}

// A 1280 by 720 movie on a screen of 1080 by 1920 is turned by -90 degrees and gets the size 1920
// by 1080, measured before the turn. When movie and screen lie the same way, the angle stays 0.
TEST(Movie, AWideOneLiesOnItsSideOnAnUprightScreen) {
    struct {
        engine::Vector2 movie, screen, size;
        float angle;
    } cases[] = {{{1280, 720}, {1080, 1920}, {1920, 1080}, -90},
                 {{720, 1280}, {1080, 1920}, {1080, 1920}, 0},
                 {{1280, 720}, {1920, 1080}, {1920, 1080}, 0}};
    for (auto& c : cases) {
        auto layout = Common::Movie::Image::layoutOf(c.movie, c.screen, true);
        EXPECT_EQ(layout.size, c.size);
        EXPECT_EQ(layout.angle, c.angle);
    }
}

TEST(Movie, KeepsTheScreenAwakeAndEndsAlsoWithoutAPicture) {
    engine::World world;
    // A value that can be recognised later: it gives way to -1 while the image exists and must be
    // back once that is deleted.
    engine::device().sleepTimeout = 30;
    engine::Object* canvas = engine::Object::createRect("canvas");
    canvas->add<engine::Canvas>();
    struct {
        const char* file;
        bool plays;
    } cases[] = {{"tests/scenes/redblue.bytes", true}, {"tests/engine/data/tone.ogg", false}, {"", false}};
    for (auto& [file, plays] : cases) {
        Common::Movie::Image* image = Common::Movie::Player::getImage();
        image->transform()->setParent(canvas->transform(), false);
        EXPECT_EQ(engine::device().sleepTimeout, -1);
        if (*file) image->setFileName(file);
        // Only a named file that can't be played is an error. Without a name the play just ends.
        if (*file && !plays) expectError("A movie can't be played");
        int values = 0;
        bool isOver = false;
        auto all = Common::Movie::Player::preload().flatMap([](engine::Unit) { return Common::Movie::Player::play(); });
        all.subscribe([&](engine::Unit) { ++values; }, {}, [&] { isOver = true; });
        world.frames(30);
        // After 30 frames the real movie must still be running and the others be over; 60 more are
        // enough for it too.
        EXPECT_EQ(isOver, !plays) << file;
        world.frames(60);
        EXPECT_TRUE(isOver) << file;
        // A movie that played gives one value before its end, the others end without any, so the
        // flag counts as 1 or 0.
        EXPECT_EQ(values, plays) << file;
        Common::Movie::Player::delete_();
        // The old timeout is looked for after one more frame, when the deletion has taken effect.
        world.frames(1);
        EXPECT_EQ(engine::device().sleepTimeout, 30);
    }
}
