/*
 * Times when a picture of a special attack appears and goes, and lets one kind of it follow the
 * locked enemy. setup must come first, as it makes the key by which a picture is found; show only
 * sets the times, and update switches the object on and off. end hands it back to the parent that
 * setup was given.
 */
#include "battle/cameras/LiveCameraUIObject.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Transform.h"

COMPONENT(LiveCameraUIObject)
COMPONENT(LiveCameraUILockOnObject)

void LiveCameraUIObject::fields(engine::Fields& f) { f("keyName_", keyName_); }

void LiveCameraUIObject::setup(engine::Transform* originParent) {
    originParent_ = originParent;
    object()->setActive(false);
    if (keyName_.empty()) keyName_ = object()->name();
    key_ = base::hashName(keyName_);
}

void LiveCameraUIObject::show(float delay, float time) {
    delay_ = std::max(0.f, delay);
    time_ = std::max(0.f, time);
    delayTimeCnt_ = timeCnt_ = 0;
}

void LiveCameraUIObject::update(float dt) {
    if (!IsRunning()) return;
    // With a delay of 0.5 and calls of 0.2, the third reaches 0.6: the object comes on, the 0.1
    // left over counts as time shown, and the counter goes to 1.5, so this part is skipped
    // afterwards. A delay of 0 passes through here once, too.
    if (delayTimeCnt_ <= delay_) {
        delayTimeCnt_ += dt;
        if (delayTimeCnt_ < delay_) return;
        object()->setActive(true);
        if (auto* animator = get<engine::Animator>()) animator->update(0);
        dt = delayTimeCnt_ - delay_;
        delayTimeCnt_ = delay_ + 1; // over
    }
    timeCnt_ += dt;
    if (!IsRunning()) object()->setActive(false);
}

void LiveCameraUIObject::end() {
    // With no parent to go back to, it isn't kept for another film.
    if (!originParent_) return engine::destroy(object());
    transform()->setParent(originParent_, false);
    object()->setActive(false);
    delay_ = time_ = delayTimeCnt_ = timeCnt_ = 0;
}

void LiveCameraUILockOnObject::update(float dt) {
    const auto* cameras =
        BattleCameraSwitcher::Instance() ? BattleCameraSwitcher::Instance()->getLiveCameraManager() : nullptr;
    const UnitBase* player = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    const TargetBase* target = player && player->LockCtrl() ? player->LockCtrl()->getLockTarget() : nullptr;
    if (IsRunning() && cameras && cameras->LiveCamera() && cameras->LiveUICamera() && target) {
        const engine::Camera* front = cameras->LiveUICamera();
        engine::Vector3 seen = cameras->LiveCamera()->worldToViewport(target->transform()->position());
        const float depth = front->farPlane() - front->nearPlane();
        seen.z = std::clamp(seen.z, -depth, depth);
        transform()->setPosition(front->viewportToWorld(seen));
    }
    // Comes last, so that a picture switched on in this call already stands over the enemy.
    LiveCameraUIObject::update(dt);
}
