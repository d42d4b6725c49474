// Bodies for what is still to come in this room. A battle runs on them.
#include "battle/Battle.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/cameras/DynamicNodeManager.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/cameras/LiveCameraUIObject.h"
#include "battle/cameras/TransAmClone.h"
#include "battle/cameras/WindTrail.h"
#include "engine/Camera.h"
#include "engine/Transform.h"
#include "ui/Foreground.h"
#include "ui/UniversalFader.h"

COMPONENT(BattleCameraCtrl)
COMPONENT(BattleCameraSwitcher)
COMPONENT(CutDemoManager)
COMPONENT(BattleDynamicNode::DynamicNodeManager)
COMPONENT(FollowupCameraCtrl)
COMPONENT(LiveCameraCtrl)
COMPONENT(LiveCameraManager)
COMPONENT(LiveCameraUIObject)
COMPONENT(TransAmClone)
COMPONENT(WindTrail)

using engine::Quaternion, engine::Vector3;

engine::Camera* BattleCameraCtrl::getCameraComponent() const { return get<engine::Camera>(); }
void BattleCameraCtrl::setCameraEnable(bool enable) {
    if (auto* camera = getCameraComponent()) camera->setEnabled(enable);
}
Vector3 BattleCameraCtrl::getLookAtPosition() const {
    return owner_ ? owner_->position() + Vector3(0, 1, 0) : Vector3();
}
Vector3 BattleCameraCtrl::convertDirection(Vector3 swipeVector, Vector3) const {
    return (Quaternion::euler(0, transform()->angles().y, 0) * Vector3(swipeVector.x, 0, swipeVector.y)).normalized();
}
void BattleCameraCtrl::follow(float share) {
    if (!owner_) return;
    const Vector3 place =
        owner_->position() + Quaternion::euler(0, owner_->angles().y, 0) * Vector3(0, 2.5f, -CameraDist());
    transform()->setPosition(lerp(transform()->position(), place, share));
    transform()->lookAt(getLookAtPosition());
}

engine::Camera* BattleCameraSwitcher::BattleCamera() const {
    auto* ctrl = BattleCameraCtrl::Instance();
    return ctrl ? ctrl->getCameraComponent() : nullptr;
}
void BattleCameraSwitcher::setCameraRender(bool isBattle) {
    if (auto* camera = BattleCamera()) camera->setEnabled(isBattle);
}

engine::Routine FollowupCameraCtrl::addAsyncFollowupCameras(std::vector<std::string>) { co_return; }
engine::Routine FollowupCameraCtrl::run(Play play) {
    if (play.onStart) play.onStart();
    co_await engine::seconds(0.5);
    if (play.onEnd) play.onEnd();
}
void FollowupCameraCtrl::requestPlay(Play play) { start(run(std::move(play))); }

void CutDemoManager::setupStageData(const std::string&, base::Hash, base::Hash) {}
void CutDemoManager::play(CutType, bool, UnitBase*, bool isEnd, Callback completion) {
    if (!Battle::Instance() || !Battle::Instance()->IsRetry()) start(run(isEnd, std::move(completion)));
}
engine::Routine CutDemoManager::run(bool isEnd, Callback completion) {
    while (isRunning_) co_await engine::nextFrame();
    isRunning_ = true;
    isAnimationEnd_g = false;
    isAnimationPlayReady_ = true;
    co_await engine::nextFrame();
    isAnimationPlayTiming_ = true;
    if (auto* foreground = Foreground::Instance()) foreground->UniversalFader()->play(false, nullptr, true);
    co_await engine::seconds(0.5);
    isAnimationEnd_g = true;
    if (isEnd) stopAll();
    isRunning_ = false;
    isAnimationPlayReady_ = isAnimationPlayTiming_ = false;
    if (completion) completion();
}
bool CutDemoManager::changeAnimationPlay(const std::string&) { return isAnimationEnd_g = true; }
void CutDemoManager::stopAll() {}
