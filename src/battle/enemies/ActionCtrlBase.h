#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"

class UnitActionData;
class UnitBase;

// Plays an action on a unit: starts its orders in time, moves them on and ends them.
class ActionCtrlBase {
public:
    ActionCtrlBase(UnitBase* unitBase, UnitActionData* unitAction, bool editMode);
    virtual ~ActionCtrlBase();
    ActionCtrlBase(const ActionCtrlBase&) = delete;

    void SetAction(UnitActionData* unitAction); // null: none. Ends the one before
    virtual void Update();
    void destroy(); // with all effects that still play

    bool IsActive() const { return unitAction_; }
    bool IsPlaying() const;
    float ProgressTime() const { return progressTime_; }
    float ProgressRatio01() const;
    UnitActionData* Action() const { return unitAction_; }

    // For who waits until the present action has ended.
    bool checkFinish() const { return checkFinish_; }
    void checkFinish(bool value) { checkFinish_ = value, isFinished = false; }
    bool isFinished = false;

    // In edit mode shots and destruction are only told here.
    bool editShot = false, editKill = false;

protected:
    const bool editMode_;
    engine::Ref<UnitBase> unitBase_;
    engine::Ref<UnitActionData> unitAction_;
    bool checkFinish_ = false;
    float progressTime_ = 0;
};
