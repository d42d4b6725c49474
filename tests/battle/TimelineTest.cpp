/*
 * Checks a timeline area in two ways: what its waves look like written out as tables, and how one
 * wave runs by itself. The tables take their names from the objects, so the tests create objects
 * with telling names. To play a wave, fields without a setter here are filled through the
 * component's own field listing, and then the world and the wave are stepped by hand, in that
 * order.
 */
#include "base/Value.h"
#include "battle/areas/BezierSpline.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/SplineWalker.h"
#include "battle/areas/TimelineWave.h"
#include "battle/enemies/UnitActionData.h"
#include "engine/Fields.h"
#include "engine/Transform.h"
#include "tests/battle/Field.h"

namespace {
// Sets a designer's choice.
struct Choose : engine::Fields {
    // Both members are set before the body runs, which matters because fields() calls field() back
    // from within it. The work is done when the constructor ends, so a temporary is enough.
    Choose(engine::Component* component, std::string name, engine::Target* target) : wanted(name), target(target) {
        component->fields(*this);
    }
    void field(const char* name, void* value, const engine::FieldType& type, const engine::FieldNote&) override {
        // Without a target the value is written as a float without a look at its type, so a null
        // target may only go with the name of a float field.
        if (wanted == name) target ? void(type.refer(value, target)) : void(*static_cast<float*>(value) = 0.2f);
    }
    std::string wanted;
    engine::Target* target;
};
}

TEST_F(Field, ATimelineIsWrittenToTables) {
    auto* area = engine::Object::create("wave_9")->add<TimelineArea>();
    engine::Object::create("12", area->transform())->add<TimelineWave>();
    const base::Value row = area->ToJson()["wave_9"]["12"];
    EXPECT_EQ(area->ToJson()["class"].asText(), "wave_9Table");
    EXPECT_EQ(row["id"].asInt(), 12);
    EXPECT_EQ(row["spline"].asText(), "");
    EXPECT_EQ(row["warning"].asText(), "none");
    ASSERT_EQ(row["triggerGroup"].size(), 1u);
    EXPECT_EQ(row["triggerGroup"][0].asInt(), 0);
    // The hash stands in both tables, so the second one leads from 0x4f5344cd back to the key
    // "12". Spline and triggerGroup, present in the Value above, are left out here.
    EXPECT_EQ(area->ToPHP(), "<?php\n$wave_9 = array(\n"
                             "    \"12\" => array(\"id\" => \"12\", \"underLevel\" => -1, \"upperLevel\" => -1, "
                             "\"exclusions\" => 0, \"warning\" => \"none\", \"enemy\" => \"\", "
                             "\"hashedId\" => 0x4f5344cd),\n"
                             ");\n\n$wave_9_hashed_keys = array(\n    0x4f5344cd => \"12\",\n);\n?>\n");
}

TEST_F(Field, AWaveCanBePlayedWithoutABattle) {
    auto* formation = engine::Object::create("form")->add<SplineWalker>();
    // Two places make two members; the second belongs at x = 1.
    for (float x : {-1.f, 1.f})
        engine::Object::create("place", formation->transform())->transform()->setLocalPosition({x, 0, 0});
    auto* wave = engine::Object::create("12")->add<TimelineWave>();
    Choose(wave, "splineWalker_", formation);
    Choose(wave, "delayTime_", nullptr);
    engine::Object* enemy = addEnemy()->object();
    enemy->setActive(false);

    wave->PlaySimulate(enemy, nullptr, nullptr, nullptr);
    ASSERT_TRUE(wave->isSpawned());
    const auto members = wave->splineWalker()->get<FormCtrl>()->childUnits();
    ASSERT_EQ(members.size(), 2u);
    const auto play = [&](int count) {
        for (; count > 0; count--) world.frame(), wave->update();
    };
    // At 60 frames a second 2 frames last 0.03 s, less than the delay of 0.2 s, so only the first
    // member is awake. The 15 that follow make it 0.28 s.
    play(2);
    EXPECT_TRUE(members[0]->object()->isActive());
    EXPECT_FALSE(members[1]->object()->isActive());
    // A member stands at its place before it is woken.
    EXPECT_EQ(members[1]->transform()->position().x, 1);
    play(15);
    EXPECT_TRUE(members[1]->object()->isActive());

    engine::destroyNow(members[0]->object());
    play(1);
    EXPECT_TRUE(wave->isSpawned());
    engine::destroyNow(members[1]->object());
    play(1);
    EXPECT_FALSE(wave->isSpawned()) << "nobody is left";
    EXPECT_EQ(wave->transform()->childCount(), 0);
}
