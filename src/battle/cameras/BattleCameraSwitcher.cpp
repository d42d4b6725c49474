/*
 * Keeps track of which camera shows the battle and hands the picture from one to the other. A
 * special skill starts in liveCameraOn(), which turns the battle's camera off and lets the live
 * camera manager report its own camera as the current one. forceEndLiveCamera() and
 * battleCameraOn() lead back. Others reach it through a static instance that lives as long as the
 * component does.
 */
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Screen.h"

COMPONENT(BattleCameraSwitcher)

// All layers but the display's and those that special skills keep for themselves.
static constexpr engine::LayerMask battleMask{-67109665}, displayMask{1 << 5};

void BattleCameraSwitcher::fields(engine::Fields& f) {
    f("battleCamera_", battleCamera_);
    f("liveCameraManager_", liveCameraManager_);
}

void BattleCameraSwitcher::created() {
    // The first one stays the instance; a second neither replaces it nor, in destroyed(), clears
    // it.
    if (!instance_g) instance_g = this;
}

void BattleCameraSwitcher::destroyed() {
    if (instance_g == this) instance_g = nullptr;
}

engine::Camera* BattleCameraSwitcher::BattleCamera() const {
    return battleCamera_ ? battleCamera_->getCameraComponent() : nullptr;
}

void BattleCameraSwitcher::CurrentCamera(engine::Camera* camera) { currentCamera_ = camera; }

void BattleCameraSwitcher::setCameraRender(bool isBattle) {
    if (auto* camera = BattleCamera()) camera->setMask(isBattle ? battleMask : displayMask);
}

void BattleCameraSwitcher::battleCameraOn() {
    setCameraRender(true);
    currentCamera_ = BattleCamera();
    if (battleCamera_) battleCamera_->setCameraEnable(true);
}

void BattleCameraSwitcher::addShakeForce(engine::Vector2 force, float waitTime, float fadeTime) {
    const engine::Camera* camera = BattleCamera();
    // The battle's camera is disabled during a special skill, so the shake is dropped then and not
    // kept for later.
    if (camera && camera->isEnabled()) battleCamera_->addShakeForce(force, waitTime, fadeTime);
}

// --- special skills

void BattleCameraSwitcher::setLiveCameraOwner(UnitBase* unit) {
    if (liveCameraManager_) liveCameraManager_->setOwner(unit);
}

void BattleCameraSwitcher::liveCameraOn(const std::string& skillId, engine::Vector3 lookAt) {
    if (!liveCameraManager_ || !liveCameraManager_->LiveCamera()) return; // else nobody would give the picture back
    liveCameraOnFunction();
    liveCameraManager_->liveCameraOn(skillId, lookAt);
}

void BattleCameraSwitcher::liveCameraOnFunction() {
    setCameraRender(true);
    // The manager gets a callback instead of returning a camera, so currentCamera_ changes when
    // the manager calls it.
    liveCameraManager_->managerSetup([this](engine::Camera* camera) { currentCamera_ = camera; });
    if (battleCamera_) battleCamera_->setCameraEnable(false);
    engine::Screen::setAntiAliasing(0);
}

void BattleCameraSwitcher::forceEndLiveCamera() {
    if (liveCameraManager_) liveCameraManager_->liveCameraManagerEnd();
    // Runs even without a live camera manager, so the battle's camera is switched on in either
    // case.
    battleCameraOn();
}
