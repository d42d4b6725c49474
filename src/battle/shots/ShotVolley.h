#pragma once
#include "battle/shots/ShotDefine.h"
#include "engine/Routine.h"

// The bullets of one event, all at once or one after the other. This is what all kinds of shots have in common; what
// they differ in stands here.
struct ShotVolley {
    using Trigger = ShotDefine::Trigger;
    // A bullet whose node the unit doesn't have leaves from the unit's own place, or stays out. The spread goes on in
    // the second case, but not in the third.
    enum class MissingNode { Unit, Skip, Ignore };
    using Target = std::function<TargetBase*(int index)>; // null: none

    int count = 0;
    int plusCount = 0; // of these, beyond those of the event
    int maxCount = 0;  // that share the spread; 0: all
    Target target = nullptr;
    bool isTargetNeeded = false;
    MissingNode missingNode = MissingNode::Unit;
    bool hasMotion = true, hasFirstMotion = true;
    std::function<bool()> goesOn = nullptr; // asked before each bullet

    // The lock target, read before each bullet, or once where all leave together.
    static Target aimAt(UnitLockCtrl* lock, const ShotEvent& evt);
    static bool prepare(Trigger& trigger); // settles its attribute. False: there are no such bullets
    static engine::Routine fire(Trigger trigger, ShotVolley volley);
    // In the event's time, as it is planned then.
    static engine::Routine fireInTime(Trigger trigger, std::function<ShotVolley(const Trigger&)> plan);

private:
    void fireBullet(const Trigger& trigger, struct ShotSpread& spread, int index) const;
};
