/*
 * Measures a frame of a battle's world with four player units, 100 enemies and a camera.
 * templateOf makes a source object with the wanted controllers, and place copies it, puts it
 * somewhere and gives it points to aim at. The UnitManager then gets to know the units. The world
 * runs for a while before allocations are counted and frames are timed.
 */
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "benches/Bench.h"
#include "core/ServiceLocatorClassCollection.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "launcher/LocalServer.h"
#include "tables/TableContent.h"
#include "tests/tables/TableBundle.h"
#include <iostream>

using namespace engine;

namespace {

// A template, since units find their controllers when they are copied from one.
template <class... Controllers>
Object* templateOf(const char* name) {
    // Holds until the function returns, so the object and all its components are made as a
    // template.
    World::MakingTemplates making;
    Object* object = Object::create(name);
    object->add<UnitBase>();
    (object->add<Controllers>(), ...);
    return object;
}

// Copies a unit from a template and makes it ready: the battle values come before the hit points
// are reset, and the points exist before setTargetBase gets their names. With three points they
// are point0 to point2, at heights 0, 1 and 2.
UnitBase* place(Object* source, Vector3 at, int points) {
    auto* unit = instantiate(source)->get<UnitBase>();
    unit->transform()->setPosition(at);
    unit->setBattleParam(std::make_shared<UnitBattleParam>());
    unit->resetHitPoint();
    std::vector<std::string> nodes;
    for (int i = 0; i < points; i++) {
        nodes.push_back("point" + std::to_string(i));
        Object::create(nodes.back(), unit->transform())->transform()->setLocalPosition({0, float(i), 0});
    }
    unit->setTargetBase(nodes);
    return unit;
}

}

// The characters of a party, and as many enemies as a battle ever has, with three points each to aim at.
BENCH(unit_frame) {
    World world;
    TableBundle tables;
    // This replaces all files of the bundle, so the table added by hand has to come after it.
    tables.files = TableContent::packAll(LocalServer::world() / "../../../content/tables");
    tables.add("battle_AI_Parameter", R"({"nobody": {"trendStyle": 0.5}})");
    Common::AppTime::Instance()->init();
    auto* units = Object::create("Units")->add<UnitManager>();
    auto* eye = Object::create("Eye");
    eye->transform()->setPosition({0, 2, -8});
    eye->add<Camera>();
    eye->add<BattleCameraCtrl>();
    Object* player = templateOf<UnitMainCtrl, UnitLockCtrl, UnitLookAtCtrl, UnitMoveCtrl, UnitChargeCtrl>("player");
    Object* enemy = templateOf<UnitLockCtrl>("enemy");
    // The party stands in a row, 2 apart, and the unit in slot 0 is the one being played.
    for (int slot = 0; slot < 4; slot++) {
        UnitBase* unit = place(player, {float(slot) * 2, 0, 0}, 1);
        unit->objId = ObjId("p_" + std::to_string(slot) + "_0");
        units->addUnitBase(UnitType::Player, unit, slot);
        if (slot == 0) units->setCurrentPlayer(unit);
    }
    for (int i = 0; i < 100; i++) {
        // Ten rows of ten, 4 apart, in front of the party: enemy 37 stands at x = 7 * 4 - 18 = 10
        // and z = 3 * 4 + 6 = 18.
        UnitBase* unit = place(enemy, {float(i % 10) * 4 - 18, 0, float(i / 10) * 4 + 6}, 3);
        units->addUnitBase(UnitType::Enemy, unit);
        units->addTargetBase(UnitType::Enemy, unit->getTargetBase());
    }
    // What is allocated once in the first frames should not count, so 60 frames pass before the
    // count begins.
    world.frames(60);
    const int64_t before = bench::allocations();
    world.frames(60);
    std::cout << "unit-frame allocates " << bench::allocations() - before << " times in 60 frames\n";
    bench::measure("unit-frame", [&] { world.frame(); });
    ServiceLocatorClassCollection::release();
}
