/*
 * Holds what one unit aims at: a main target with its last known position, radius and distance, a
 * second point that can stand for it, and an ordered list of several targets with a count each.
 * Two switches gate locking and searching, and UnitMainCtrl turns both off and on around pauses
 * and character changes. The small accessors read stored state without starting a search. The
 * lists, flags and timers are shared by the private update steps, so a setter called between
 * frames changes what the next step finds.
 */
#pragma once
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <functional>
#include <limits>

// Forward declarations are enough for these. A shared_ptr may hold an incomplete type, because its
// deleter is fixed where the object is made.
class TargetBase;
class UnitBase;
struct BattleLockonInterest;

enum class LockCtrlMode : int { Player, Friend, Enemy };
// The choice matters once there are more shots than targets: with three targets, Normal stops at
// three, while Overlap goes round them again.
enum class MultiLockType : int {
    Normal,  // each target once
    Overlap, // the same ones again, evenly
};

// One of several targets of a shot.
struct MultiLockTarget {
    engine::Ref<TargetBase> target;
    // How often this target has been taken. The list is keyed by instance id, so a repeated target
    // raises a number here and does not get a second entry.
    int count = 0;
};

// What a unit aims at: found by itself, asked for, or told by another player's device.
class UnitLockCtrl : public ComponentEx {
public:
    using CtrlMode = LockCtrlMode;
    using MultiLockType = ::MultiLockType;
    using MultiTarget = MultiLockTarget;
    using MultiTargets = base::OrderedMap<int, MultiTarget>; // by the target's instance id
    using Targets = std::vector<engine::Ref<TargetBase>>;
    using Interest = std::shared_ptr<const BattleLockonInterest>;

    // --- the target

    TargetBase* getLockTarget() const;
    // The pointer turns into a bool, so null means no lock.
    bool isLockOn() const { return getLockTarget(); }
    const std::string& getLockTargetId() const; // "": none
    void setLockTarget(TargetBase* target, bool isImmediate);
    // A plain nullptr picks the pointer overload above, since that conversion beats building a
    // string from it.
    void setLockTarget(const std::string& targetId, bool searchFromPlayers);
    void setReceiveTarget(const std::string& targetId);
    void reset();
    // Called when a reserve character takes over, so that she goes on aiming at what the one
    // before her aimed at.
    void copyTarget(const UnitLockCtrl& src);
    void findPlayerTargetImmediate();
    float getTargetDist() const { return targetDist_; }
    // Returned by value from stored state, so the caller needs no living target to use it.
    // UnitMainCtrl turns the unit towards this point while a target is locked.
    engine::Vector3 getLastTargetPosition() const { return lastTargetPosition_; } // also when it is gone
    float getLastTargetRadius() const { return lastTargetRadius_; }
    void setLastTarget(engine::Vector3 position, float radius);
    float getNoLockTime() const { return noLockTime_; }

    // Another point that stands for the target, as the camera sees it.
    TargetBase* getLockTargetAlias() const;
    engine::Vector3 getLastTargetPositionAlias() const;
    float getTargetDistAlias() const;
    void setLastTargetAlias(engine::Vector3 position, float radius);

    // Getter and setter share one name here and in the pairs below; the argument decides which is
    // called.
    bool EnableLock() const { return isEnableLock_; }
    void EnableLock(bool enable) { isEnableLock_ = enable; }
    bool EnableSearch() const { return isEnableSearch_; } // off: it keeps what it has
    void EnableSearch(bool enable) { isEnableSearch_ = enable; }
    // This is a reference to the member, so it shows a later change. Copy the shared_ptr to hold
    // on to the present one.
    const Interest& LockonInterest() const { return lockonInterest_; }
    void LockonInterest(Interest interest) { lockonInterest_ = std::move(interest); }

    // --- several at once

    void setMultiLock(bool enable) { enableMultiLock_ = enable; }
    void setMultiLockKeep(bool enable) { keepMultiLock_ = enable; }
    void setMultiTargetRange(float range) { targetRange_ = range; }
    void setMaxTargetCount(int count) { maxTargetCount_ = count; }
    // Depends on UseMultiLock and not on enableMultiLock_: with the starting limit of 12 it gives
    // 0 until the weapon sets the flag.
    int getMaxTargetCount() const { return UseMultiLock ? maxTargetCount_ : 0; }
    void setTargetDelay(float delay);
    void setMultiLockType(MultiLockType type) { multiLockType_ = type; }
    MultiLockType getMultiLockType() const { return multiLockType_; }
    // Hands out the list itself, so a caller's change is a change to this unit's targets.
    MultiTargets& getMultiTargetList() { return multiTargetList_; }
    int countMultiTarget() const { return countMultiTarget(multiTargetList_); }
    // Static and given the list, so a copy taken earlier can be counted in the same way as the
    // live one.
    static int countMultiTarget(const MultiTargets& targetList);
    bool containsMultiLockTarget(const TargetBase* target) const;
    void addMultiTarget(TargetBase* target);
    Targets getIgnoreMultiList() const;
    MultiTargets& updateMultiTargetList(); // without those who are gone
    void updateMultiTargetRT(int maxTargetCount, float targetRange);
    static Targets convertTargetBaseList(MultiLockType type, const MultiTargets& targetList); // one for each bullet
    void chargeRetarget();

    // --- the display

    void changePlayerTarget();
    void resetPlayerTarget();
    void createTargetCursor();
    bool isDestructibleSignTarget(UnitBase* target) const;
    using OnChangeLockCallback = std::function<void(UnitLockCtrl&)>;
    void setOnChangeLockCallback(OnChangeLockCallback callback); // also calls it
    void callOnChangeLockCallback();

    void update();

    void loaded() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

    bool IsEnableAutoRetarget = true;
    bool IsBuffParamDirty = false;
    bool IsImmediateTarget = false;
    bool UseMultiLock = false; // the weapon does
    bool forceChangeNoLock = false;

private:
    void updateCover();
    void updateBuffParams();
    void updateTarget();
    void rememberTarget();
    void updateReceiveTarget();
    void updateMultiLock();
    void search();
    void setFound(TargetBase* target);
    void searchPlayer();
    void searchFriend();
    void searchEnemy();
    void addMultiLock(TargetBase* target);
    TargetBase* findMultiTarget(float range, const Targets& ignore) const;

    engine::Ref<UnitBase> parentUnit_;
    bool isEnableLock_ = true, isEnableSearch_ = true;
    CtrlMode ctrlMode_ = CtrlMode::Player;
    // Infinity means no limit: every finite distance is below it.
    float findDistLimit_ = std::numeric_limits<float>::infinity();
    float overlapLimitRange_ = 0.125f;
    Targets ignoreTargetList_;
    // Separate slots for separate sources, so that a target asked for or received can wait beside
    // the current one without overwriting it.
    engine::Ref<TargetBase> primaryTarget_, prevTarget_, requestTarget_, receiveTarget_, primaryTargetAlias_;
    Interest lockonInterest_;
    bool hasLostTarget_ = false;
    float targetDist_ = 0, lastTargetRadius_ = 0, targetDistAlias_ = 0, lastTargetAliasRadius_ = 0;
    engine::Vector3 lastTargetPosition_, lastTargetAliasPosition_;
    float noLockTime_ = 0, coverChangeTime = 1, coverTime_ = 0;

    bool enableMultiLock_ = false, keepMultiLock_ = false;
    int maxTargetCount_ = 12;
    float targetDelay_ = 0.1f, baseTargetDelay_ = 0.1f, targetTime_ = 0, targetRange_ = 10;
    MultiTargets multiTargetList_;
    MultiLockType multiLockType_ = MultiLockType::Normal;
    OnChangeLockCallback onChangeLockCallback_;
};
