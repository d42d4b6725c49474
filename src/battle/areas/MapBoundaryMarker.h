/*
 * Watches how near a unit is to the edge of the field and keeps that as an area, with a state
 * machine driven by signals. Its owner calls setup first with the field's range, two lengths and a
 * way to ask for the unit, then hands in the two marker templates and calls update in each frame.
 * Distances are measured from the middle of the field, and both markers can be asked for before
 * they are loaded.
 */
#pragma once
#include "core/FSMBase.h"
#include "engine/Math.h"
#include "engine/Object.h"

class UnitBase;

// Shows the player where the field ends: a wall that grows out of its edge as he comes near.
class MapBoundaryMarker : public StateMachineBase::FSMBase {
public:
    static constexpr float AREA_ACCEPTABLE_RANGE = 0.5f; // so far beyond its edge a zone still counts

    enum class MapArea : int { None, Movable, Alert, Exterior };
    struct Signal : FSMBase::Signal {
        static constexpr int IN_MOVABLE_AREA = 1, IN_ALERT_AREA = 3, IN_EXTERIOR_AREA = 5;
        static constexpr int MARKER_VISIBLE = 7, MARKER_INVISIBLE = 8;
    };

    // The unit is asked for through a function, not kept, as the player's unit can change during a
    // battle. The function may answer null.
    void setup(engine::Transform* parent, float systemAreaRange, float exteriorLength, float alertLength,
               std::function<UnitBase*()> unitGetterFunc);
    void setExteriorMarkerTrans(const engine::Object* markerTemplate) { setMarker(exterior_, markerTemplate); }
    void setAlertMarkerTrans(const engine::Object* markerTemplate) { setMarker(alert_, markerTemplate); }
    // MapManager asks this before it loads, so a marker that is already here isn't fetched again
    // for the next map.
    bool IsInitializedExteiorMarker() const { return static_cast<bool>(exterior_); }
    bool IsInitializedAlertMarker() const { return static_cast<bool>(alert_); }

    // Only sends a signal: the flag that IsActive reads isn't written here, but left to the state
    // machine.
    void setActive(bool isActive) { call(isActive ? Signal::MARKER_VISIBLE : Signal::MARKER_INVISIBLE); }
    bool IsActive() const { return isActive_; }
    MapArea CurrentArea() const { return currentArea_; }
    engine::Transform* MarkerTrans() const { return markerTrans_; }

    void calcAreaRangeLength(float systemAreaRange, float exteriorLength, float alertLength);
    // Changes the range alone and passes the two stored lengths on, so setup must have given them
    // before.
    void setSystemAreaRange(float range) { calcAreaRangeLength(range, exteriorLength_, alertLength_); }
    // The present area comes in as an argument and nothing of the marker changes, so a place other
    // than the unit's can be tested too.
    MapArea checkWorldPositionArea(engine::Vector3 worldPos, MapArea currentArea) const;

    int stateInitialize(int signal);
    int stateMovable(int signal);
    int stateAlert(int signal);
    int stateExterior(int signal);
    int stateInvisible(int signal);

private:
    void setMarker(engine::Ref<engine::Object>& marker, const engine::Object* markerTemplate);
    void look();
    void changeZone();
    void enterZone(MapArea area);
    int zoneSignal(int signal);
    void show(bool isAlert, bool isExterior);
    void updateMarkerTrans();
    void updateExteriorMarker();
    float ratioBetween(float begin, float end) const;

    bool isActive_ = false;
    engine::Ref<engine::Transform> markerTrans_;
    engine::Ref<engine::Object> alert_, exterior_;
    std::function<UnitBase*()> currentUnitGetter_;
    engine::Vector3 unitPosition_;
    MapArea checkArea_ = MapArea::None, currentArea_ = MapArea::None;
    float movableRange_ = 0, alertRange_ = 0, exteriorRange_ = 0; // from the middle
    float exteriorLength_ = 0, alertLength_ = 0;
};
