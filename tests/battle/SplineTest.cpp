/*
 * Checks what moves and orders a formation: the shape of a path, a walker on it, and the turns in
 * which members shoot. The expected numbers belong to the template path_circle, which has a radius
 * of 14 around the origin.
 */
#include "battle/areas/BezierSpline.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/SplineWalker.h"
#include "engine/Transform.h"
#include "tests/battle/BattleField.h"

using engine::Vector3;

TEST_F(Field, ACircleIsAsLongAsItLooks) {
    auto* path = instantiate("path_circle")->get<BezierSpline>();
    EXPECT_NEAR(path->CalcDistance(), 2 * 3.14159f * 14, 1);
    for (float t : {0.f, 0.1f, 0.25f, 0.6f, 1.f}) {
        EXPECT_NEAR(path->GetPoint(t).length(), 14, 0.1f) << t;
        // On a circle the way forward is at right angles to the radius, so their product is zero.
        EXPECT_NEAR(dot(path->GetPoint(t).normalized(), path->GetDirection(t)), 0, 0.02f) << t;
    }
    EXPECT_NEAR((path->GetPoint(0) - path->GetPoint(1)).length(), 0, 0.01f);
}

// A step as long as the path, as after a long frame, comes to an end.
TEST_F(Field, AWalkerPassesAShortCircleInOneStep) {
    auto* path = instantiate("path_circle")->get<BezierSpline>();
    // Leaves a circle of about 2 * 3.14 * 0.14 = 0.88 in length, so that a single step at speed
    // 500 goes past its end.
    for (BezierAnchor& anchor : path->anchors) anchor.Scale(Vector3::one() * 0.01f);
    auto* form = instantiate("form_enemy_row");
    auto* walker = form->get<SplineWalker>();
    walker->Spline(path);
    walker->Speed(500);
    frames(0.5f);
    EXPECT_LT(form->transform()->position().length(), 1);
}

TEST_F(Field, MembersOfAFormationShootInTurn) {
    engine::Object* object = engine::Object::create("Form");
    for (int i = 0; i < 6; i++) engine::Object::create("Place", object->transform());
    auto* form = object->add<FormCtrl>();
    form->shotApproveNumber(2);
    std::vector<UnitBase*> members;
    for (int i = 0; i < 6; i++) form->add(members.emplace_back(addEnemy()), false);
    const auto whoShoots = [&] {
        std::string all;
        for (size_t i = 0; i < 6; i++)
            if (form->checkShotApprove(members[i])) all += char('0' + i);
        return all;
    };
    // Two of six may shoot at a time. Three rounds give each member one turn, and the fourth
    // begins again with the first pair.
    EXPECT_EQ(whoShoots() + " " + whoShoots() + " " + whoShoots() + " " + whoShoots(), "24 13 05 24");
}
