/*
 * Names the stored fields of the map components and holds an object at a steady size in the world
 * while its parents are scaled.
 */
#include "battle/areas/MapSetting.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/drawing/Material.h"

COMPONENT(MapSetting)
COMPONENT(Scale)
COMPONENT(Line)

void MapSetting::fields(engine::Fields& f) {
    f("skyboxMaterial", skyboxMaterial);
    f("stageStartCut", stageStartCut);
    f("floor", floor);
}

void Line::fields(engine::Fields& f) {
    f("p0", p0);
    f("p1", p1);
}

void Scale::started() { defaultScale = object()->transform()->scale(); }

void Scale::eachUpdate() {
    // Wanted 2, with local 1 and world 4, gives 2 * 1 / 4 = 0.5, which cancels the parents' factor
    // of 4. A world size of 0 would divide by zero, so the local one stays.
    const auto axis = [](float wanted, float local, float world) {
        return world == 0 ? local : wanted * local / world;
    };
    const engine::Vector3 local = object()->transform()->localScale(), world = object()->transform()->scale();
    object()->transform()->setLocalScale({axis(defaultScale.x, local.x, world.x),
                                          axis(defaultScale.y, local.y, world.y),
                                          axis(defaultScale.z, local.z, world.z)});
}
