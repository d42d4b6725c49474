#include "debug/sandbox/CircleList.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include <cmath>
#include <numbers>

COMPONENT(Sandbox::MirelViewer::CircleList)

namespace Sandbox::MirelViewer {

constexpr float Radians = std::numbers::pi_v<float> / 180;

void CircleList::fields(engine::Fields& f) {
    f("listItem_", listItem_);
    f("center_", center_);
    f("redius_", redius_);
}

void CircleList::moveList(float baseAngle) {
    if (listItem_.empty()) return;
    const int step = 360 / int(listItem_.size()); // in whole degrees: seven things leave a gap
    const engine::Vector3 centre = center_->transform()->localPosition();
    for (size_t i = 0; i < listItem_.size(); ++i) {
        engine::Transform* item = listItem_[i]->transform();
        const float angle = (float(step * int(i)) + baseAngle) * Radians;
        const engine::Vector3 place{std::cos(angle) * redius_, std::sin(angle) * redius_, 0};
        item->setLocalPosition(place);
        item->setAngles({0, 0, std::atan2(centre.y - place.y, centre.x - place.x) / Radians});
    }
}

void CircleList::drag(engine::PointerEvent& event) {
    baseAngle_ += 0.1f * (event.position.y - startPos_.y);
    startPos_ = event.position;
    moveList(baseAngle_);
}

}
