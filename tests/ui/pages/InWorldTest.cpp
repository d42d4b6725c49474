/*
 * Moves a page about on a scaled canvas and checks that a stage with InWorld below it keeps its
 * place and its unit scale in the world.
 */
#include "ui/pages/InWorld.h"
#include "engine/Transform.h"
#include "tests/engine/Page.h"

TEST_F(Page, AStageBelowAPageStaysWhereItIsInTheWorld) {
    engine::Screen::setResolution(1080, 2340); // the canvas scales what hangs below it
    world.frame();
    engine::Object* page = engine::Object::createRect("Page", canvas->transform());
    engine::Object* stage = engine::Object::create("Stage", page->transform());
    stage->add<Pages::InWorld>();
    engine::Object* floor = engine::Object::create("Floor", stage->transform());
    floor->transform()->setLocalPosition({1, 2, 3});
    for (float x : {0.f, 300.f, -40.f}) {
        page->rect()->setAnchoredPosition({x, 10});
        world.frame();
        // The floor's world position equals its local one only if the stage undoes both the page's
        // offset and the canvas's scale.
        EXPECT_LT((floor->transform()->position() - engine::Vector3(1, 2, 3)).length(), 0.01f) << x;
        EXPECT_LT((stage->transform()->scale() - engine::Vector3::one()).length(), 0.001f);
    }
}
