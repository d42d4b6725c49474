/*
 * Fires the bullets of one event and sees to their aim, spread, recoil and motion. fireInTime has
 * prepare settle the attribute and check that such bullets exist, waits for the event's timing,
 * asks for a plan and hands it to fire, which calls fireBullet for each index. With an interval
 * above 0 each bullet has its own recoil and a wait after it; otherwise one recoil follows them
 * all.
 */
#include "battle/shots/ShotVolley.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotSpread.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

using Common::AppTime;

static int attributeOf(const ShotDefine::Trigger& trigger) {
    return trigger.bullet
               ? trigger.bullet->ShotCauseAttribute()
               : ShotDefine::getLongCommandIdAttribute(trigger.parent, trigger.evt->commandId, ExShotPart::None, false);
}
static engine::Transform* nodeOf(const ShotDefine::Trigger& trigger, int index) {
    if (trigger.bullet) return trigger.bullet->transform();
    const auto& names = trigger.evt->nodes;
    if (names.empty()) return nullptr;
    const auto& nodes = trigger.shotCtrl->getNodeList();
    // The nodes take turns: with three names, bullet 4 takes 4 % 3 = 1, the second.
    const auto found = nodes.find(names[size_t(index) % names.size()]);
    return found == nodes.end() ? nullptr : found->second.get();
}

ShotVolley::Target ShotVolley::aimAt(UnitLockCtrl* lock, const ShotEvent& evt) {
    // The function outlives this call, so it holds a Ref. It asks the lock anew for each bullet,
    // so a change of target counts in mid-volley.
    if (evt.interval > 0)
        return [lock = engine::Ref<UnitLockCtrl>(lock)](int) { return lock ? lock->getLockTarget() : nullptr; };
    // Read once, now. A negative interval gets no target at all.
    engine::Ref<TargetBase> target = lock && evt.interval == 0 ? lock->getLockTarget() : nullptr;
    return [target](int) { return target.get(); };
}

bool ShotVolley::prepare(Trigger& trigger) {
    BulletManager* bullets = BulletManager::Instance();
    // The template is looked up by effect and attribute, so the attribute has to be settled first.
    trigger.attribute = attributeOf(trigger);
    return bullets && bullets->isExistBulletTemplate(trigger.evt->effectId, trigger.attribute);
}

void ShotVolley::fireBullet(const Trigger& trigger, ShotSpread& spread, int index) const {
    TargetBase* aim = target(index);
    engine::Transform* node = nodeOf(trigger, index);
    // Leaves before spread.update, so this bullet takes no place in the spread. The exit below
    // comes after it and leaves a gap.
    if (!node && missingNode == MissingNode::Ignore) return;
    spread.update(index);
    if ((!node && missingNode != MissingNode::Unit) || (!aim && isTargetNeeded)) return;
    engine::Transform* unit = trigger.parent->transform();
    ShotDefine::createBullet({.parent = trigger.parent,
                              .shotCtrl = trigger.shotCtrl.get(),
                              .evt = trigger.evt.get(),
                              .targetBase = aim,
                              .node = node ? node : unit,
                              .forward = node ? ShotDefine::getForward(trigger.parent, node) : unit->forward(),
                              .shotParams = &trigger.shotParams,
                              .shotSpread = &spread,
                              .attribute = trigger.attribute,
                              .parentBullet = trigger.bullet,
                              .index = hasMotion ? index : 0});
}

// Both parameters are values, since the coroutine goes on when the caller's own objects may be
// gone.
engine::Routine ShotVolley::fire(Trigger trigger, ShotVolley volley) {
    const ShotEvent& evt = *trigger.evt;
    const bool isMotionFirst = evt.motionFirst && volley.hasFirstMotion;
    const auto recoil = [&](int index, bool isAll) {
        if (!volley.hasMotion) return;
        ShotDefine::shotRecoil(trigger.parent, evt, index, isAll);
        if (!isMotionFirst) ShotCtrl::setShotMotion(trigger.parent, evt, index);
    };
    ShotSpread spread(evt, volley.plusCount);
    if (volley.maxCount > 0) spread.maxCount(volley.maxCount);

    for (int i = 0; i < volley.count && (!volley.goesOn || volley.goesOn()); ++i) {
        if (isMotionFirst) {
            ShotCtrl::setShotMotion(trigger.parent, evt, i);
            // These waits come for each bullet, so even without an interval the bullets are spread
            // over frames: three of them take six.
            co_await engine::nextFrame();
            co_await engine::nextFrame();
        }
        volley.fireBullet(trigger, spread, i);
        // Without an interval the recoil is left to the single call after the loop.
        if (evt.interval <= 0) continue;
        recoil(i, false);
        co_await AppTime::waitSec(evt.interval);
    }
    if (evt.interval <= 0) recoil(0, true);
}

engine::Routine ShotVolley::fireInTime(Trigger trigger, std::function<ShotVolley(const Trigger&)> plan) {
    if (!prepare(trigger)) co_return;
    // The plan is made after this wait, so count and target are those of the moment of firing.
    co_await AppTime::waitSec(trigger.evt->timing);
    co_await fire(trigger, plan(trigger));
}
