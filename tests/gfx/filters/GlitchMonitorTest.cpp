/*
 * Checks that a one-shot handler makes its own copy of a body prefab, and that the copy's camera
 * is enabled only while a burst runs.
 */
#include "gfx/filters/GlitchMonitor.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include <gtest/gtest.h>

using namespace engine;
namespace OneShot = Common::Fx::GlitchMonitor::OneShot;

TEST(GlitchMonitor, ABurstLastsAsLongAsItIsStrong) {
    World world;
    // Sets a reference by the name of its field, through the field's own type, so private members
    // can be wired as a loaded scene would do it.
    const auto refer = [](Component& from, const char* name, Target* to) {
        const FieldPath field = findField(from, name);
        field.type->refer(field.value, to);
    };
    Object* source = Object::create("monitor");
    source->setActive(false);
    auto* body = source->add<OneShot::Body>();
    refer(*body, "camera_", source->add<Camera>());
    refer(*body, "fxCtrl_", source->add<Common::Fx::GlitchMonitor::PostFxCntrl>());

    Object* place = Object::create("place");
    place->setActive(false);
    auto* handler = place->add<OneShot::Handler>();
    refer(*handler, "bodyPrefab_", source);
    place->setActive(true);
    // This is the camera of the copy that appeared under place, not the one added to source.
    auto* camera = place->transform()->child(0)->get<Camera>();
    camera->object()->setActive(true);
    world.frames(1);
    EXPECT_FALSE(camera->isEnabled());
    handler->shot(1); // 0.3 seconds
    // Fifteen frames are 0.25 seconds, still within the burst; five more make 0.33 and are past
    // its end.
    world.frames(15);
    EXPECT_TRUE(camera->isEnabled());
    world.frames(5);
    EXPECT_FALSE(camera->isEnabled());
}
