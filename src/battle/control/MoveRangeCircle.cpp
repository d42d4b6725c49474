#include "battle/control/MoveRangeCircle.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

COMPONENT(MoveRangeCircle)

void MoveRangeCircle::eachUpdate() {
    if (!UnitManager::Instance()) return;
    const UnitBase* unit = UnitManager::Instance()->getCurrentPlayer();
    transform()->setPosition(unit ? engine::Vector3(0, unit->transform()->position().y + 0.5f, 0) : engine::Vector3());
}
