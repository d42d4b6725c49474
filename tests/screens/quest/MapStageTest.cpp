/*
 * Builds a small stage from a text template and checks what the map shows, and how its camera
 * moves, once a place is chosen. The template names objects and the components wired to them, the
 * reader turns it into a tree, and root->update then advances fade and camera by the seconds it is
 * given. The checks build on one another, since each update goes on from the state the last one
 * left.
 */
#include "screens/quest/MapStage.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Bundle.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Text.h"
#include <gtest/gtest.h>

using engine::Object;
using engine::Vector3;

TEST(MapStage, ShowsAndFollowsTheChosenPlace) {
    engine::World world;
    const auto tree = engine::TextForm::read(R"(Stage
    @Common.MapStage.Root  camera_=Eye  placeIcons_=Icons  camPlaceRoot_=Rig  camPlaces_=[Far]  mainAnim_=Shots
    Shots
        @Animator  controller={line="Idle*; ShotIdx#:"}
    Rig
        Eye
            @Camera
    Map
        @Common.MapStage.PlaceIcon.Locator
            infos_ = [{pos=(0, 0, 500)}, {pos=(-10, 4, 500), placeType=Landmark}, {pos=(10, 10, 500)}]
        Far  position=(0, 0, 500)
    Canvas
        @Canvas  mode=Camera  worldCamera=Eye
        Icons
            @Common.MapStage.PlaceIcon.Root  locator_=Map  iconActress_=Actress  iconMobTemplate_=Spot
                mobIconInfos_ = [{label=Shop}, {label=Tower}]
            Actress
                @CanvasGroup
                @Common.MapStage.PlaceIcon.IconActress  rootCG_=Actress  anim_=Actress
                @Animator  controller={line="Begin*"}
            Spot  active=false
                @CanvasGroup
                @Common.MapStage.PlaceIcon.IconMob  rootCG_=Spot  icon_=Icon  label_=Label
                Icon
                    @Image
                Label
                    @Text
)");
    // Whatever the reader complains of fails the test and names the place, so a slip in the
    // template isn't mistaken for wrong behaviour of the stage.
    auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
    Object* stage = engine::instantiate(engine::TemplateReader(engine::findAsset, fault).read(tree.toValue()));
    world.frame();
    auto* root = stage->get<Common::MapStage::Root>();
    auto* icon = stage->getInChildren<Common::MapStage::PlaceIcon::IconActress>(true);
    root->setup();
    EXPECT_FALSE(icon->object()->isActive());

    // Index 0 picks Far, the one entry of camPlaces_, which stands at the same point as the first
    // of infos_.
    root->camPlaceIdx = 0;
    root->update(0.25f);
    EXPECT_TRUE(icon->object()->isActive());
    EXPECT_FLOAT_EQ(icon->get<engine::CanvasGroup>()->alpha(), 0.5f); // half way in
    std::vector<std::string> spots; // in the same quarter: x beyond the middle, y below it
    for (auto* spot : root->object()->getAllInChildren<Common::MapStage::PlaceIcon::IconMob>(false)) {
        spots.push_back(spot->getInChildren<engine::Text>(true)->text());
        EXPECT_NEAR(spot->transform()->localPosition().x, 0, 0.01);
    }
    // Neither Tower nor the inactive Spot may be in the list.
    EXPECT_EQ(spots, std::vector<std::string>{"Shop"});
    const Vector3 middle = icon->transform()->localPosition();
    EXPECT_NEAR(middle.x, 0, 0.01);
    EXPECT_NEAR(middle.y, 0, 0.01);
    // Eye hangs below Rig, so its parent is the object whose position the stage changes.
    engine::Transform* rig = root->Camera()->transform()->parent();
    const float z = rig->localPosition().z;
    EXPECT_GT(z, 250);
    root->update(0.1f); // half of what is left
    // The rest of the way to 500 halves in 0.1 seconds: from z = 400 it would have to reach 450.
    EXPECT_NEAR(500 - rig->localPosition().z, (500 - z) / 2, 0.01);
}
