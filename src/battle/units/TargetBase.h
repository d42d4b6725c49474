#pragma once
#include "battle/enemies/LockTargetYAdjustType.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/physics/Contacts.h"
#include <span>

class UnitBase;
namespace engine {
class Camera;
}

// A point of a unit that can be aimed at, on a node of its model.
class TargetBase : public ComponentEx {
public:
    void set(UnitBase* unit, engine::Transform* node, int index);
    void set(UnitBase* unit, engine::Transform* node, float radius, int index); // radius 0: that of its collider
    void setDecoyId(int decoyId);
    UnitBase* getUnitBase() const { return parentUnit; }

    void updateInnerCamera(engine::Camera& camera);
    // Whether something stands between `from` and the point. Unless forced, only every sixth call looks.
    void updateHide(engine::Vector3 from, engine::LayerMask layers, std::span<engine::RayHit> hits, bool force);
    bool isSameParent(const engine::Transform* transform) const; // whether that is a part of the point's unit

    void fields(engine::Fields& f) override;

    engine::Ref<UnitBase> parentUnit;
    engine::Ref<engine::Transform> parentNode;
    std::string id;
    float radius = 0;
    bool isInnerCamera = false; // in the picture, or just beside it
    bool isHide = false;        // not to be found
    bool isHideForUI = false;   // behind something else, as the camera sees it
    LockTargetYAdjustType yAdjustType = LockTargetYAdjustType::Weak;
    engine::Vector3 viewportPoint;        // x and y from 0 to 1 across the picture, z its depth
    engine::Ref<TargetBase> aliasTarget_; // is aimed at in its place

private:
    int frame_ = 0;
};
