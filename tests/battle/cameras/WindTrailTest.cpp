/*
 * Checks that a trail lets go of the model it follows as soon as that model is switched off. The
 * trail is moved along once, the model is deactivated and reused elsewhere, and the streak must
 * stay where it was until its fade has run and the subscription completes.
 */
#include "battle/cameras/WindTrail.h"
#include "engine/Transform.h"
#include "engine/drawing/TrailRenderer.h"
#include "tests/battle/enemies/EnemyField.h"
#include <gtest/gtest.h>

using engine::Object, engine::Vector3;

// Its model goes back to a pool then, and to whoever comes next.
TEST(WindTrail, StaysWhereAnEnemyFell) {
    EnemyField field;
    Object* streak = Object::create("streak");
    streak->add<engine::TrailRenderer>();
    auto* trail = streak->add<WindTrail>();
    trail->setup();
    WindTrailParam look = trail->OwnLook();
    // Longer than the 0.3 s of moves below, so it is the deactivation that ends the following and
    // not the duration.
    look.duration = 2;
    Object* model = Object::create("model");
    bool isOver = false;
    const auto playing = trail->play(model->transform(), look, {}).subscribe({}, {}, [&] { isOver = true; });
    const auto moveTo = [&](Vector3 place) {
        model->transform()->setPosition(place);
        field.play(0.1);
        return streak->transform()->position();
    };
    EXPECT_EQ(moveTo({3, 0, 0}), Vector3(3, 0, 0));
    model->setActive(false);
    EXPECT_EQ(moveTo({}), Vector3(3, 0, 0));
    model->setActive(true);
    // Active again, the model may already belong to somebody else, so the trail must not pick it
    // up a second time.
    EXPECT_EQ(moveTo({0, 0, 9}), Vector3(3, 0, 0));
    EXPECT_FALSE(isOver);
    field.play(look.fadeTime);
    EXPECT_TRUE(isOver);
}
