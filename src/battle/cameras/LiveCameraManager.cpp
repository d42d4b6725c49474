/*
 * Films a special attack with a separate camera and then gives the picture back to the battle's.
 * managerSetup copies the settings of the current camera, registUIObject takes the pictures, and
 * liveCameraOn reads the steps from the table and starts; eachLateUpdate then moves camera and
 * pictures on until liveCameraManagerEnd. Without isSetup_, starting and ending do nothing.
 * Pictures belong between set-up and start: a running film refuses them, and a new set-up clears
 * those of a film that was still set up.
 */
#include "battle/cameras/LiveCameraManager.h"
#include "avatar/LiveCameraUIObject.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "tables/battle/LivecameraTableAccessor.h"
#include "ui/OffScreenRenderer.h"

COMPONENT(LiveCameraManager)

void LiveCameraManager::fields(engine::Fields& f) {
    f("liveCamera_", liveCamera_);
    f("uiCamera_", uiCamera_);
}

void LiveCameraManager::started() {
    if (uiCamera_) uiCamera_->object()->getOrAdd<Core::Fx::OffScreenRenderer>();
}

engine::Camera* LiveCameraManager::LiveCamera() const { return liveCamera_ ? liveCamera_->CameraComponent() : nullptr; }

void LiveCameraManager::setOwner(UnitBase* owner) {
    if (liveCamera_) liveCamera_->setOwner(owner);
}

void LiveCameraManager::managerSetup(CameraCallback cameraChange) {
    // Comes before the current camera is asked for, so that the battle's camera is switched on
    // again and the new film doesn't copy the settings of the last one.
    liveCameraManagerEnd();
    const engine::Camera* now = BattleCameraSwitcher::Instance()->CurrentCamera();
    engine::Camera* live = LiveCamera();
    if (!now || !live) return;
    isSetup_ = true;
    live->setClearMode(now->clearMode());
    live->setBackgroundColour(now->backgroundColour());
    // Bullets would fly in front of it, and pictures have a camera of their own.
    live->setMask({now->mask().bits & ~engine::Layers::mask({"EnemyBullet", "IgnoreRaycast"}).bits});
    live->setFieldOfView(now->fieldOfView());
    live->setDepth(now->depth());
    live->setTarget(now->target());
    live->setNearPlane(0.1f);
    live->setFarPlane(now->farPlane());
    live->setEnabled(true);
    if (uiCamera_) {
        uiCamera_->setBackgroundColour(now->backgroundColour());
        uiCamera_->setDepth(now->depth() + 1);
        uiCamera_->setTarget(now->target());
        uiCamera_->setEnabled(true);
    }
    cameraChangeFunction_ = std::move(cameraChange);
}

static std::vector<LiveCameraData> stepsOf(const std::string& skillId) {
    const auto table = Singleton<LivecameraTableAccessor>::Instance();
    std::vector<LiveCameraData> steps;
    const auto& t = *table;
    // The order of the columns is that of the steps, and empty ones are passed over: texts in 1, 2
    // and 4 give three steps. Each text is converted in a guarded call of its own.
    for (const auto* column :
         {&t.getLiveCamera1,  &t.getLiveCamera2,  &t.getLiveCamera3,  &t.getLiveCamera4,  &t.getLiveCamera5,
          &t.getLiveCamera6,  &t.getLiveCamera7,  &t.getLiveCamera8,  &t.getLiveCamera9,  &t.getLiveCamera10,
          &t.getLiveCamera11, &t.getLiveCamera12, &t.getLiveCamera13, &t.getLiveCamera14, &t.getLiveCamera15,
          &t.getLiveCamera16, &t.getLiveCamera17, &t.getLiveCamera18, &t.getLiveCamera19, &t.getLiveCamera20,
          &t.getLiveCamera21, &t.getLiveCamera22, &t.getLiveCamera23})
        if (const std::string text = (*column)(skillId); !text.empty())
            engine::guarded("live camera", [&] { steps.push_back(LiveCameraData::convertStringToData(text)); });
    return steps;
}

void LiveCameraManager::liveCameraOn(const std::string& skillId, engine::Vector3) {
    if (!isSetup_) return;
    // If one film ends in frame 500 and the next starts in frame 500, it goes on from where the
    // live camera stands; from frame 501 on it would start from the current camera.
    const bool isSequel = endedIn_ == engine::Time::frame(); // nobody has seen the battle's camera in between
    const engine::Camera* from = isSequel ? LiveCamera() : BattleCameraSwitcher::Instance()->CurrentCamera();
    liveCamera_->liveCameraSetup(this, from, stepsOf(skillId));
    if (cameraChangeFunction_) cameraChangeFunction_(LiveCamera());
    isRunning_ = true;
}

void LiveCameraManager::loopWaitEndRequest() {
    if (liveCamera_) liveCamera_->endWaitLoop();
}

void LiveCameraManager::liveCameraManagerEnd() {
    // isSetup_ is set only once a live camera was found, so liveCamera_ is used below without a
    // check. A second call returns here and leaves endedIn_ as it was.
    if (!std::exchange(isSetup_, false)) return;
    isRunning_ = false;
    endedIn_ = engine::Time::frame();
    cameraChangeFunction_ = nullptr;
    if (auto* switcher = BattleCameraSwitcher::Instance()) switcher->battleCameraOn();
    // From before her face, or from an enemy far away, it would fly around her.
    if (auto* battle = BattleCameraCtrl::Instance(); battle && liveCamera_->IsBehindHer())
        battle->comeFrom(*liveCamera_->CameraComponent()->transform());
    // Must follow comeFrom, which takes the place of the live camera while the film still stands.
    liveCamera_->endLiveCamera();
    LiveCamera()->setEnabled(false);
    if (uiCamera_) uiCamera_->setEnabled(false);
    clearUIObject();
}

void LiveCameraManager::eachLateUpdate() {
    if (!isRunning_) return;
    const float dt = Common::AppTime::DeltaTime();
    liveCamera_->update(dt);
    // Loops over a copy, as an update may change the list. The camera moves first, because a
    // picture that follows an enemy is placed by what the live camera sees.
    for (const auto& object : std::vector(currentCtrlEffectObjs_))
        if (object) object->update(dt);
}

// --- pictures

void LiveCameraManager::registUIObject(const std::vector<LiveCameraUIObject*>& objects) {
    if (isRunning_ || !uiCamera_) return;
    clearUIObject();
    for (LiveCameraUIObject* object : objects) {
        object->object()->setActive(false);
        object->transform()->setParent(uiCamera_->transform(), false);
        object->transform()->setLocalPosition({0, 0, 1});
        currentCtrlEffectObjs_.push_back(object);
    }
}

void LiveCameraManager::clearUIObject() {
    // The list is emptied before the first end(), so nothing called from there finds a picture
    // that is leaving.
    for (const auto& object : std::exchange(currentCtrlEffectObjs_, {}))
        if (object) object->end();
}

void LiveCameraManager::runEffect(base::Hash key, float delay, float time) {
    // Only the first picture with this key is shown; an unknown key does nothing.
    for (const auto& object : currentCtrlEffectObjs_)
        if (object && object->Key() == key) return object->show(delay, time);
}
