// Commands: their events begin here, report here, and are broken off here.
#include "battle/shots/ShotCtrl.h"
#include "battle/bullets/BulletBase.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/shots/ShotWeaponExtension.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

using Category = ShotCommandCategory;

ShotCtrl::ShotCtrl() = default;
ShotCtrl::~ShotCtrl() = default;

// --- a command

const ShotEvents& ShotCtrl::getShotEvents(const UnitBase* parent, int commandId) const {
    // Only a player's commands are split over sets by category; other units find all of theirs in
    // the normal set. While isExecSpAltShot_ is on, the same shot ids lead to the alt set.
    if (!parent->isPlayerUnit()) return normalShotEvents_;
    const Category category = ShotDefine::commandIdToCategory(commandId);
    if (ShotDefine::isShotCategory(category)) return isExecSpAltShot_ ? spAltShotEvents_ : normalShotEvents_;
    return category == Category::Invalid ? normalShotEvents_ : skillShotEvents_;
}
bool ShotCtrl::hasCommand(const UnitBase* parent, int commandId) const {
    const ShotEvents::List* events = getShotEvents(parent, commandId).find(commandId);
    return events && !events->empty();
}
// Decides whether execEvents() counts a command's events. For the other categories eventCount_
// stays 0, so isExecuteEvent() is false and completeEvent() doesn't report.
bool ShotCtrl::needShotCompleteCallback(int commandId) const {
    const Category category = ShotDefine::commandIdToCategory(commandId);
    return ShotDefine::isShotCategory(category) || category == Category::Sp || category == Category::SpEx;
}

void ShotCtrl::execEvents(UnitBase* parent, ShotCommandType command, uint16_t flag, CompleteEventCallback callback) {
    parent->addAttackCount(false);
    execEvents(parent, int(command), flag, std::move(callback));
}
void ShotCtrl::execSpEvents(UnitBase* parent, int commandId, CompleteEventCallback callback) {
    parent->addAttackCount(false);
    execEvents(parent, commandId, 0, std::move(callback));
}

void ShotCtrl::execEvents(UnitBase* parent, int commandId, uint16_t flag, CompleteEventCallback callback) {
    completeEventCallback_ = std::move(callback);
    // Has to be lowered before the early report(false) below, which would otherwise be swallowed
    // by the flag of the run before.
    isReported_ = false;
    eventCount_ = completeEventCount_ = 0;
    enableCancelTime_ = 0;

    ShotEvents::List kept;
    const ShotEvents::List* events = getShotEvents(parent, commandId).find(commandId);
    if (events && checkPermitCommandId(commandId)) {
        if (UnitTutorialCtrl* tutorial = parent->TutorialCtrl()) tutorial->activateShotFlag(commandId);
        const int variation = getCommandVariation(commandId);
        const bool isJust = ShotDefine::ShotFlag::check(flag, ShotDefine::ShotFlag::JustShot);
        for (const Event& evt : *events)
            if (evt->varId == variation && evt->isExecuteJustType(isJust)) kept.push_back(evt);
    }
    // A command with no event left, whether unknown, refused or filtered out, still completes, so
    // a caller that waits for the callback isn't left hanging.
    if (kept.empty()) return report(false);

    // The full count is set before the first event starts. With three events, one that ends at
    // once makes it 1 of 3; counting while starting would make it 1 of 1 and complete the command
    // early.
    if (needShotCompleteCallback(commandId)) eventCount_ = int(kept.size());
    for (const Event& evt : kept) {
        enableCancelTime_ = std::max(enableCancelTime_, evt->cancelTime);
        if (evt->eventType == ShotEventType::LookAt) containLookAtEvent_[commandId] = int(kept.size());
    }
    // The last one may complete the command at once, and that begin the next.
    for (const Event& evt : kept) execEvent(parent, evt, nullptr);
}

// Reports of a run that come later reach nobody.
void ShotCtrl::report(bool abort) {
    // The flag goes up before the call, since the callback may start the next run, which lowers it
    // again; setting it afterwards would silence that run.
    if (std::exchange(isReported_, true)) return;
    // A local copy is called, because execEvents() within the callback assigns
    // completeEventCallback_ and would destroy the function while it runs.
    if (const CompleteEventCallback callback = completeEventCallback_) callback(abort);
}

void ShotCtrl::completeEvent(UnitBase* parent, const ShotEvent& evt, BulletBase* parentBullet) {
    UnitAvatarCtrl* avatar = parent->AvatarCtrl();
    if (evt.moveEnd && parent->MoveCtrl()) {
        parent->MoveCtrl()->finishMove();
        if (avatar && ShotDefine::isChargeCommand(getRootCommandId(evt.commandId))) avatar->resetBlendParams();
    }
    eventFreeze(parent, evt);
    // Done before the report below: the callback may start a command that records a handle under
    // the same id, and a later erase would lose that one.
    removeEventRoutine(evt.id, parentBullet);

    const int key = lookAtKey(evt);
    const auto left = containLookAtEvent_.find(key);
    // Each finished event takes one off the count kept under its key. At 0 the look scale of that
    // key is dropped, and the common scale is recomputed only if there was one.
    if (left != containLookAtEvent_.end() && left->second > 0 && --left->second == 0 && lookAtLerpScaleList_.erase(key))
        updateLookAtLerpScale();

    // The order of these tests matters: events of a bullet and of uncounted commands return before
    // the increment, so they can't complete the command.
    if (parentBullet || !needShotCompleteCallback(evt.commandId) || ++completeEventCount_ < eventCount_) return;
    resetMotionSpeed(parent);
    report(false);
}

void ShotCtrl::abortShotEvent(UnitBase* parent, bool all, int prevCommandId, int nextCommandId) {
    // Kept for the follow-up command, as report(true) may run code that clears or replaces the
    // member.
    const CompleteEventCallback callback = completeEventCallback_;
    // Read before the counters are zeroed; afterwards both are equal and the abort would go
    // unreported.
    const bool isIncomplete = eventCount_ != completeEventCount_;
    eventCount_ = completeEventCount_ = 0;
    // Each map is emptied before its handles are stopped, so code reached from a stop can't alter
    // the map under the loop.
    for (const auto& [id, run] : std::exchange(eventRoutines_, {})) run.stop();
    for (const auto& [id, hold] : std::exchange(holds_, {})) hold->end();
    if (all)
        for (const auto& [id, routines] : std::exchange(evShotCtrlList_, {}))
            for (const auto& [eventId, run] : routines) run.stop();
    resetMotionSpeed(parent);
    resetLookAtEvent();
    resetConstraintEvent(*parent);
    executeGatling_ = false;
    completeGatlingCount_ = 0;
    activeGatlingId_.clear();

    if (isIncomplete) report(true);
    // The next command starts here only if it has the same category as the previous one or extends
    // it: Shot to ShotEx goes on, Shot to ArmEx doesn't.
    if (nextCommandId <= 0 || !ShotDefine::isInvalidExtendCategory(prevCommandId, nextCommandId)) return;
    // Recorded first, so that getRootCommandId() can trace the next command back to it. If the
    // previous command is itself extended, the call changes nothing and the older root stays.
    overwriteRootCommandId(prevCommandId);
    execEvents(parent, nextCommandId, 0, callback);
}

void ShotCtrl::resetMotionSpeed(UnitBase* parent) {
    if (parent->AvatarCtrl()) parent->AvatarCtrl()->requestAnimSpeed(1);
}

void ShotCtrl::update() {
    const float dt = Common::AppTime::DeltaTime();
    if (enableCancelTime_ > 0) enableCancelTime_ -= dt;
    reloader_.update(dt);
}

void ShotCtrl::setMultiLockTarget(const UnitLockCtrl::MultiTargets& targets) { targetList_ = targets; }

// --- which commands there are

void ShotCtrl::overwriteRootCommandId(int commandId) {
    const Category category = ShotDefine::commandIdToCategory(commandId);
    if (!ShotDefine::isExtendCommandCategory(category)) rootCommandList_[category] = commandId;
}
int ShotCtrl::getRootCommandId(int commandId) const {
    const Category category = ShotDefine::commandIdToCategory(commandId);
    if (!ShotDefine::isExtendCommandCategory(category)) return commandId;
    const auto root = rootCommandList_.find(ShotDefine::extendCommandToStandardCommand(category));
    return root == rootCommandList_.end() ? 0 : root->second;
}
void ShotCtrl::setPermitCommand(int commandId) {
    if (std::ranges::find(permitCommandList_, commandId) == permitCommandList_.end())
        permitCommandList_.push_back(commandId);
}
bool ShotCtrl::checkPermitCommandId(int commandId) const {
    return permitCommandList_.empty() || std::ranges::find(permitCommandList_, commandId) != permitCommandList_.end();
}

// --- what runs. A routine that ends with its unit reports nothing, so its handle is asked

void ShotCtrl::execEventRoutine(UnitBase* parent, const std::string& id, BulletBase* parentBullet,
                                engine::Routine routine) {
    if (!parent || !parent->object()->isActiveInHierarchy()) return;
    const int evShotId = parentBullet ? parentBullet->evShotId : 0;
    const engine::Run run = parent->start(std::move(routine));
    // Looked up only after start(), as the routine may by then have ended or the bullet's entry
    // may be gone.
    const auto evShot = evShotCtrlList_.find(evShotId);
    if (run.isDone() || (parentBullet && evShot == evShotCtrlList_.end())) return;
    engine::Run& recorded = (parentBullet ? evShot->second : eventRoutines_)[id];
    if (recorded.isDone()) recorded = run;
}
void ShotCtrl::removeEventRoutine(const std::string& id, const BulletBase* parentBullet) {
    if (!parentBullet)
        eventRoutines_.erase(id);
    else if (const auto evShot = evShotCtrlList_.find(parentBullet->evShotId); evShot != evShotCtrlList_.end())
        evShot->second.erase(id);
}

// --- shots that bullets release

void ShotCtrl::execEvShotEvent(UnitBase* parent, const std::string& bulletId, BulletBase* bullet) {
    // Ids run from 1 to 255 and wrap: 0 gives 1, 254 gives 255, 255 gives 1. 0 is left for events
    // without a bullet.
    evShotId_ = evShotId_ % EvShotIdMax + 1;
    bullet->evShotId = evShotId_;
    const auto command = convertEventBulletToShotCommand(bulletId);
    const auto shot = command ? evShotEvents_.find(command->shotId) : evShotEvents_.end();
    const ShotEvents::List* events = shot != evShotEvents_.end() ? shot->second.find(command->commandId) : nullptr;
    if (!events) return;
    // The entry must exist before the events start, as execEventRoutine() records no handle for a
    // bullet without one.
    evShotCtrlList_.try_emplace(evShotId_);
    for (const Event& evt : ShotEvents::List(*events)) execEvent(parent, evt, bullet);
}
// Asking also cleans up: once no routine of the shot runs, its entry is erased.
bool ShotCtrl::isActiveEvShot(int evShotId) {
    const auto shot = evShotCtrlList_.find(evShotId);
    if (shot == evShotCtrlList_.end()) return false;
    if (std::ranges::any_of(shot->second, [](const auto& entry) { return entry.second.isRunning(); })) return true;
    evShotCtrlList_.erase(shot);
    return false;
}
void ShotCtrl::abortEvShotRoutine(int evShotId) {
    const auto shot = evShotCtrlList_.find(evShotId);
    if (shot == evShotCtrlList_.end()) return;
    const Routines routines = std::move(shot->second);
    evShotCtrlList_.erase(shot);
    for (const auto& [id, run] : routines) run.stop();
}

// --- while a charge is held

bool ShotCtrl::isActiveGatling(const std::string& id) const {
    return std::ranges::find(activeGatlingId_, id) != activeGatlingId_.end();
}
void ShotCtrl::completeGatling(UnitBase* parent) {
    if (++completeGatlingCount_ != int(activeGatlingId_.size())) return;
    completeGatlingCount_ = 0;
    activeGatlingId_.clear();
    if (parent->ChargeCtrl()) parent->ChargeCtrl()->chargeRelease();
    if (parent->ActionCtrl()) parent->ActionCtrl()->changeState(PlayerAttackState::None);
}
void ShotCtrl::resetGatling(UnitBase* parent) {
    if (activeGatlingId_.empty()) return;
    activeGatlingId_.clear();
    if (parent->ChargeCtrl()) parent->ChargeCtrl()->chargeRelease();
    PlayerActionCtrl* action = parent->ActionCtrl();
    // Only a Shot state is ended here, so an attack state that has replaced it in the meantime is
    // left alone.
    if (action && action->checkAttackState(PlayerAttackState::Shot)) action->changeState(PlayerAttackState::None);
}

void ShotCtrl::setAddBulletParams(int bulletCount, float interval) {
    maxBulletCount_ = bulletCount;
    addInterval_ = interval;
}
void ShotCtrl::updateAddBullet(bool trigger) {
    if (trigger) {
        chargeTime_ = 0;
        addBulletCount_ = 0;
        return;
    }
    chargeTime_ += Common::AppTime::DeltaTime();
    if (chargeTime_ < addInterval_ || addBulletCount_ >= maxBulletCount_) return;
    // Time beyond the interval is dropped. With an interval of 0.125 and steps of 0.05, the third
    // call reaches 0.15, adds one bullet and starts again from 0.
    chargeTime_ = 0;
    ++addBulletCount_;
}

// All three numbers are drawn whatever the mask, so a 0 in it doesn't shift the later sequence of
// xorshift_. A mask of (1, 0, 2) leaves y at 0 and z between -2 and 2.
engine::Vector3 ShotCtrl::RandomVector(engine::Vector3 mask) {
    const float x = xorshift_.range(-1.f, 1.f);
    const float y = xorshift_.range(-1.f, 1.f);
    const float z = xorshift_.range(-1.f, 1.f);
    return {x * mask.x, y * mask.y, z * mask.z};
}
