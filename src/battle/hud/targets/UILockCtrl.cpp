/*
 * Hands out the cursors shown on targets, drawing most kinds from pools keyed by their template.
 * setup has to run first: it gives the pools their root and asks for each template's share. A
 * create call takes a cursor and plays it on the target; the cursor goes back by itself when it
 * stops, so only the main cursor and the limit gauge are remembered here. Main and sub lock
 * cursors are made only for the current player.
 */
#include "battle/hud/targets/UILockCtrl.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/UILock.h"
#include "battle/hud/targets/UILockCursors.h"
#include "battle/hud/targets/UILockGauges.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"

namespace BattleUI::Lock {

void UILockCtrl::fields(engine::Fields& f) {
    f("mainLockTemplate_", mainLockTemplate_);
    f("subLockTemplate_", subLockTemplate_);
    f("enableLockTemplate_", enableLockTemplate_);
    f("weakLockTemplate_", weakLockTemplate_);
    f("chanceTemplate_", chanceTemplate_);
    f("limitGauge_", limitGauge_);
    f("jammingTemplate_", jammingTemplate_);
    f("vMediumTemplate_", vMediumTemplate_);
}

void UILockCtrl::setup(engine::Transform* root) {
    rootTransform_ = root;
    pools_.setup(root);
    // A template left unset is skipped by request, and play then makes no cursor from it.
    request(enableLockTemplate_, 32);
    request(subLockTemplate_, 32);
    request(weakLockTemplate_, 4);
    request(mainLockTemplate_, 4);
    request(jammingTemplate_, 4);
    request(chanceTemplate_, 4);
    request(limitGauge_, 2);
}

void UILockCtrl::onRemove() { pools_.clear(); }

void UILockCtrl::request(const UILockBase* source, int size) {
    if (!source) return;
    pools_.request(source->object(), size, [](const auto& pool, UILockBase& cursor) {
        // The callback locks the pool before use, so a cursor that ends after its pool has gone is
        // simply not put back.
        cursor.setup([pool](UILockBase* done) {
            if (const auto home = pool.lock()) home->free(done);
        });
    });
}

UILockBase* UILockCtrl::play(const UILockBase* source, UnitBase* owner, TargetBase* target) {
    UILockBase* cursor = source ? pools_.alloc(source->object(), false) : nullptr;
    if (cursor) cursor->play(owner, target);
    return cursor;
}

void UILockCtrl::stopAll(const UILockBase* source, const TargetBase* target) {
    if (!source) return;
    // Several cursors may sit on one target, so the loop goes on after a match.
    for (const auto& cursor : pools_.getActiveList(source->object()))
        if (cursor && cursor->Target() == target) cursor->stop();
}

static bool isPlayer(UnitBase* unit) {
    return UnitManager::Instance() && UnitManager::Instance()->isCurrentPlayer(unit);
}

void UILockCtrl::createMainLockCursor(UnitBase* ownerUnit, TargetBase* target, bool isDestructible) {
    if (!isPlayer(ownerUnit)) return;
    // The cursor can stop by itself and leave current_ pointing at it, so an active object is what
    // tells that it is still in use.
    const bool isThere = current_ && current_->object()->isActive();
    // The same owner and target keep their cursor, so repeated calls neither restart it nor play
    // its sound again.
    if (!isThere || current_->Owner() != ownerUnit || current_->Target() != target) {
        resetMainLockCursor();
        current_ = static_cast<Main::UILock*>(play(mainLockTemplate_, ownerUnit, target));
    }
    // Also done for a cursor that was kept, as the mark may change between calls.
    if (current_) current_->setDestructible(isDestructible);
}
void UILockCtrl::resetMainLockCursor() {
    if (current_ && current_->object()->isActive()) current_->stop();
}
void UILockCtrl::createSubLockCursor(UnitBase* ownerUnit, TargetBase* target) {
    if (isPlayer(ownerUnit)) play(subLockTemplate_, ownerUnit, target);
}
void UILockCtrl::createEnableLockCursor(TargetBase* target) { play(enableLockTemplate_, nullptr, target); }
void UILockCtrl::createEnableLockCursor(const Targets& targets) {
    for (const auto& target : targets) createEnableLockCursor(target);
}
void UILockCtrl::createWeakLockCursor(TargetBase* target) { play(weakLockTemplate_, nullptr, target); }
void UILockCtrl::stopWeakLockCursor(TargetBase* target) { stopAll(weakLockTemplate_, target); }
void UILockCtrl::createJamming(UnitBase* owner, TargetBase* target) { play(jammingTemplate_, owner, target); }

void UILockCtrl::createChanceGauge(TargetBase* target, float showTime) {
    if (auto* gauge = static_cast<UIChanceGauge*>(play(chanceTemplate_, nullptr, target))) gauge->setShowTime(showTime);
}
void UILockCtrl::stopChanceGaugeCursor(TargetBase* target) { stopAll(chanceTemplate_, target); }

void UILockCtrl::createLimitGauge(TargetBase* target, float time, float hpVal, bool isRatio,
                                  std::function<void(bool)> onEnd) {
    // A newer gauge takes the place of the remembered one, and isActiveLimitGauge answers for the
    // newest alone.
    currentLimitGauge_ = static_cast<UILimitGauge*>(play(limitGauge_, nullptr, target));
    if (currentLimitGauge_) currentLimitGauge_->setParam(time, hpVal, isRatio, std::move(onEnd));
}
bool UILockCtrl::isActiveLimitGauge() const { return currentLimitGauge_ && currentLimitGauge_->IsActive(); }

void UILockCtrl::createVMedium(VMediumCtrl* target) {
    if (!vMediumTemplate_) return;
    // Made anew on each call under the root given to setup, not drawn from a pool.
    engine::Object* made = engine::instantiate(vMediumTemplate_->object(), rootTransform_);
    made->setActive(true);
    made->get<UILockVColony>()->setup(target, [target] {
        if (auto* display = BattleUICtrl::Instance()) display->showVMediumStatus(target);
    });
}

}
