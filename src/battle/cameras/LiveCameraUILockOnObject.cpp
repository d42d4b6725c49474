/*
 * Keeps a picture over the locked enemy by taking his position through the live camera to the
 * viewport, and from there back to the world through the camera that shows the pictures.
 */
#include "battle/cameras/LiveCameraUILockOnObject.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"

COMPONENT(LiveCameraUILockOnObject)

void LiveCameraUILockOnObject::update(float dt) {
    const auto* cameras =
        BattleCameraSwitcher::Instance() ? BattleCameraSwitcher::Instance()->getLiveCameraManager() : nullptr;
    const UnitBase* player = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    const TargetBase* target = player && player->LockCtrl() ? player->LockCtrl()->getLockTarget() : nullptr;
    if (IsRunning() && cameras && cameras->LiveCamera() && cameras->LiveUICamera() && target) {
        const engine::Camera* front = cameras->LiveUICamera();
        engine::Vector3 seen = cameras->LiveCamera()->worldToViewport(target->transform()->position());
        const float depth = front->farPlane() - front->nearPlane();
        // The enemy may be farther away than this camera reaches: with planes at 1 and 101, a
        // depth of 250 becomes 100. One behind the live camera keeps his negative sign.
        seen.z = std::clamp(seen.z, -depth, depth);
        transform()->setPosition(front->viewportToWorld(seen));
    }
    LiveCameraUIObject::update(dt);
}
