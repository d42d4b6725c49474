/*
 * Keeps at most one weather object in the battle, and switches the lens flares of the battle
 * camera and the live camera. load() picks the way by prefix: "prg_" names run code, others name a
 * template that is fetched and instantiated below the battle. Both ways first destroy the old
 * weather and end in startCallback(), which marks the manager ready and calls back once. Pausing
 * and setup() keep their own flags, so weather that arrives late still comes up in the right
 * state.
 */
#include "battle/areas/WeatherManager.h"
#include "battle/Battle.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/LensFlare.h"
#include "gfx/effects/GPUParticle.h"

COMPONENT(WeatherManager)

using Common::GPUP::GPUParticle;

void WeatherManager::init() { setFlareLayer(false); }

void WeatherManager::setFlareLayer(bool status) {
    const auto set = [status](engine::Component* flare) {
        if (flare) flare->setEnabled(status);
    };
    if (auto* camera = BattleCameraCtrl::Instance()) set(camera->Flare());
    auto* cameras = BattleCameraSwitcher::Instance();
    auto* live = cameras ? cameras->getLiveCameraManager() : nullptr;
    if (live && live->LiveCamtrl()) set(live->LiveCamtrl()->Flare());
}

void WeatherManager::load(const std::string& funcName, Callback callback) {
    if (!Battle::Instance()) return callback();
    funcName.starts_with("prg_") ? addFunction(funcName, std::move(callback))
                                 : loadTemplate(funcName, std::move(callback));
}

void WeatherManager::addFunction(const std::string& funcName, Callback callback) {
    destroyWeather();
    currentNameHash_ = {};
    callback_ = std::move(callback);
    if (funcName == "prg_addFlareLayer") setFlareLayer(true);
    startCallback();
}

void WeatherManager::loadTemplate(const std::string& name, Callback callback) {
    const base::Hash hash = name == "none" ? base::Hash() : base::hashName(name);
    // The same name returns at once only when it is ready. While it still loads, asking again
    // starts over with the new callback.
    if (isReady_ && hash == currentNameHash_) return callback();
    destroyWeather();
    currentNameHash_ = hash;
    callback_ = std::move(callback);
    isReady_ = false;
    if (!hash.value) return startCallback();
    const int load = ++loadNumber_;
    LoadTemplate::fromOwnBundle(this, name, [this, load](engine::Object* found) {
        if (load != loadNumber_) return; // there is other weather by now
        if (found) {
            weather_ = engine::instantiate(found, Battle::Instance()->transform());
            if (auto* particles = weather_->get<GPUParticle>()) particles->setup(false);
            // Weather that arrives during a pause stays hidden until releasePause().
            weather_->setActive(!isPause_);
        }
        startCallback();
    });
}

void WeatherManager::startCallback() {
    isReady_ = true;
    // Emptied before the call, so a callback that starts another load can store its own.
    if (auto callback = std::exchange(callback_, nullptr)) callback();
}

void WeatherManager::show(bool isVisible) {
    if (auto* particles = weather_ ? weather_->get<GPUParticle>() : nullptr) particles->activate(isVisible);
}

void WeatherManager::setup() {
    isSetup_ = true;
    show(!isPause_);
}

// The map is hidden then, and what stands in it goes along.
void WeatherManager::startPause() {
    isPause_ = true;
    show(false);
    if (weather_) weather_->setActive(false);
}

void WeatherManager::releasePause() {
    isPause_ = false;
    if (weather_) weather_->setActive(true);
    if (isSetup_) show(true);
}

void WeatherManager::destroyWeather() {
    ++loadNumber_;
    if (weather_) engine::destroy(weather_);
    weather_ = nullptr;
}

void WeatherManager::release() {
    destroyWeather();
    currentNameHash_ = {};
    callback_ = nullptr;
    isReady_ = isSetup_ = false;
}
