/*
 * Shows a marker at the edge of a round field when the player's unit comes near it. setup works
 * out three rings around the origin, makes the marker's root and starts the state machine;
 * setMarker needs that root, so it has to come after. In each frame a zone state looks up the
 * unit's position, places the marker from it and changes to another state if the unit is in
 * another ring. The visible and invisible signals switch the whole marker on and off.
 */
#include "battle/areas/MapBoundaryMarker.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"

using engine::Vector3;

// Its objects stand behind the edge.
static constexpr float markerOffset = 2;
static constexpr float hiddenScale = 0.01f;

void MapBoundaryMarker::setup(engine::Transform* parent, float systemAreaRange, float exteriorLength, float alertLength,
                              std::function<UnitBase*()> unitGetterFunc) {
    currentUnitGetter_ = std::move(unitGetterFunc);
    isActive_ = true;
    calcAreaRangeLength(systemAreaRange, exteriorLength, alertLength);
    markerTrans_ = engine::Object::create("bundaryMarker", parent)->transform();
    transition(state<&MapBoundaryMarker::stateInitialize>(this));
}

void MapBoundaryMarker::setMarker(engine::Ref<engine::Object>& marker, const engine::Object* markerTemplate) {
    // Before setup there is no root, and the call does nothing.
    if (!markerTrans_ || !markerTemplate) return;
    marker = engine::instantiate(markerTemplate, markerTrans_.get());
    // The root faces the centre, so its negative z points outwards. The distance shrinks with the
    // root: at half scale it is 1 instead of 2.
    marker->transform()->setLocalPosition({0, 0, -markerOffset});
}

void MapBoundaryMarker::calcAreaRangeLength(float systemAreaRange, float exteriorLength, float alertLength) {
    exteriorLength_ = exteriorLength;
    alertLength_ = alertLength;
    // For a range of 100 with 10 of exterior and 20 of alert, the rings end at 70, 90 and 100.
    // They are kept from going below 0, because the ranges are squared later and -5 would count
    // like 5.
    movableRange_ = std::max(0.f, systemAreaRange - (exteriorLength + alertLength));
    alertRange_ = std::max(0.f, systemAreaRange - exteriorLength);
    exteriorRange_ = std::max(0.f, systemAreaRange);
}

// Height is left out, and the root is spared by comparing squares.
static float groundDistanceSquared(Vector3 position) { return position.x * position.x + position.z * position.z; }

MapBoundaryMarker::MapArea MapBoundaryMarker::checkWorldPositionArea(Vector3 worldPos, MapArea currentArea) const {
    const float distance = groundDistanceSquared(worldPos);
    // The ring the unit is in gets a wider outer edge, so a unit on the border doesn't flicker
    // between two states. Leaving Movable takes 70 plus the tolerance, coming back from Alert
    // takes 70. The rings are tried from the inside out, so the first that fits is the right one.
    const auto isInside = [&](float range, MapArea area) {
        if (area == currentArea) range += AREA_ACCEPTABLE_RANGE;
        return distance <= range * range;
    };
    return isInside(movableRange_, MapArea::Movable)     ? MapArea::Movable
           : isInside(alertRange_, MapArea::Alert)       ? MapArea::Alert
           : isInside(exteriorRange_, MapArea::Exterior) ? MapArea::Exterior
                                                         : MapArea::None;
}

// --- states

void MapBoundaryMarker::look() {
    // Without a unit the last known position stays in use.
    if (const UnitBase* unit = currentUnitGetter_ ? currentUnitGetter_() : nullptr)
        unitPosition_ = unit->transform()->position();
    checkArea_ = checkWorldPositionArea(unitPosition_, currentArea_);
}

void MapBoundaryMarker::changeZone() {
    if (checkArea_ != currentArea_) enterZone(checkArea_);
}

void MapBoundaryMarker::enterZone(MapArea area) {
    switch (area) {
    case MapArea::Movable: return transition(state<&MapBoundaryMarker::stateMovable>(this));
    case MapArea::Alert: return transition(state<&MapBoundaryMarker::stateAlert>(this));
    case MapArea::Exterior: return transition(state<&MapBoundaryMarker::stateExterior>(this));
    // currentArea_ is kept as well, so the present state goes on running and looks again in the
    // next frame.
    case MapArea::None: return; // beyond the field it stays as it is
    }
}

void MapBoundaryMarker::show(bool isAlert, bool isExterior) {
    if (alert_) alert_->setActive(isAlert);
    if (exterior_) exterior_->setActive(isExterior);
}

static void scale(const engine::Ref<engine::Object>& marker, bool isVisible) {
    if (marker) marker->transform()->setLocalScale(Vector3::one() * (isVisible ? 1 : hiddenScale));
}

int MapBoundaryMarker::stateInitialize(int signal) {
    // With None no ring is widened, and a unit that starts beyond the field keeps this state
    // waiting until it comes in.
    if (signal == Signal::ENTER) currentArea_ = MapArea::None;
    if (signal == Signal::MARKER_INVISIBLE) transition(state<&MapBoundaryMarker::stateInvisible>(this));
    if (signal != Signal::EXECUTE) return 0;
    show(false, true);
    look();
    if (isActive_)
        changeZone();
    else
        transition(state<&MapBoundaryMarker::stateInvisible>(this));
    return 0;
}

// Common end of the three zone states: each of them can be hidden from outside.
int MapBoundaryMarker::zoneSignal(int signal) {
    if (signal == Signal::MARKER_INVISIBLE) transition(state<&MapBoundaryMarker::stateInvisible>(this));
    return 0;
}

int MapBoundaryMarker::stateMovable(int signal) {
    if (signal == Signal::ENTER) {
        currentArea_ = MapArea::Movable;
        // Switches the root off with all that hangs on it; the other two zones have to switch it
        // on again.
        markerTrans_->object()->setActive(false);
        show(false, true);
    }
    if (signal == Signal::EXECUTE) {
        look();
        changeZone();
    }
    return zoneSignal(signal);
}

int MapBoundaryMarker::stateAlert(int signal) {
    if (signal == Signal::ENTER) {
        currentArea_ = MapArea::Alert;
        markerTrans_->object()->setActive(true);
        show(true, true);
        scale(alert_, true);
        scale(exterior_, false);
    }
    if (signal == Signal::EXECUTE) {
        // look comes first, as the marker is placed from the position it stores. The zone is
        // changed last, after this state's work is done.
        look();
        updateMarkerTrans();
        changeZone();
    }
    return zoneSignal(signal);
}

int MapBoundaryMarker::stateExterior(int signal) {
    if (signal == Signal::ENTER) {
        currentArea_ = MapArea::Exterior;
        markerTrans_->object()->setActive(true);
        // The scales are not set here, because updateExteriorMarker sets them in each frame.
        show(true, true);
    }
    if (signal == Signal::EXECUTE) {
        look();
        updateMarkerTrans();
        updateExteriorMarker();
        changeZone();
    }
    return zoneSignal(signal);
}

// Nothing is looked up while hidden, so the stored position grows old.
int MapBoundaryMarker::stateInvisible(int signal) {
    if (signal == Signal::ENTER) {
        isActive_ = false;
        markerTrans_->object()->setActive(false);
    }
    if (signal == Signal::EXIT) isActive_ = true;
    // Goes to Movable wherever the unit is; that state looks and moves on to the right zone.
    if (signal == Signal::MARKER_VISIBLE) transition(state<&MapBoundaryMarker::stateMovable>(this));
    return 0;
}

// --- where it stands

float MapBoundaryMarker::ratioBetween(float begin, float end) const {
    const float from = begin * begin, to = end * end;
    // A ring without width counts as fully crossed, which also avoids dividing by 0.
    if (to <= from) return 1;
    // The share is one of squares, so it grows faster towards the end: at 80 between 70 and 90 it
    // is 1500 / 3200, about 0.47.
    return engine::clamp01((groundDistanceSquared(unitPosition_) - from) / (to - from));
}

// On the edge of the field, in the player's direction, and larger the nearer he is.
void MapBoundaryMarker::updateMarkerTrans() {
    const Vector3 way = Vector3(unitPosition_.x, 0, unitPosition_.z).normalized();
    // A unit at (48, 5, 64) is 80 away in the direction (0.6, 0, 0.8); with an alert range of 90
    // the marker stands at (54, 5, 72), at the unit's own height.
    markerTrans_->setPosition({way.x * alertRange_, unitPosition_.y, way.z * alertRange_});
    markerTrans_->setForward(-way);
    markerTrans_->setLocalScale(Vector3::one() * ratioBetween(movableRange_, alertRange_));
}

void MapBoundaryMarker::updateExteriorMarker() {
    // Above 0 means past the alert range. Only one of the two objects is shown at full size, the
    // other is shrunk to hiddenScale and stays active.
    const bool isOutside = ratioBetween(alertRange_, exteriorRange_) > 0;
    scale(alert_, !isOutside);
    scale(exterior_, isOutside);
}
