/*
 * Loads the model of an area's map and dresses the scene for it: sky, floor limit, boundary marker
 * and, in a battle's first area, a start scene. The coroutine setup clears the old map, asks for
 * what it needs and waits until each of its own requests has answered before it builds anything.
 * The aura sky is asked for once and comes on its own time, so its users must cope with its
 * absence. After startDemo, eachUpdate waits for the start scene to end, if there is one, and then
 * calls the callback.
 */
#include "battle/areas/MapManager.h"
#include "app/RegularGarbageCollector.h"
#include "battle/AuraSky.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/areas/MapSetting.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"

using engine::Object;

COMPONENT(MapManager)

// The last metre of the field, and where its wall begins to grow.
static constexpr float exteriorLength = 1, alertLength = 15;

// loadedMapCode_ keeps its old value here; the null model is what tells setup that the map has to
// be loaded again.
void MapManager::clear() {
    clearSkybox();
    if (mapModel_) engine::destroy(mapModel_);
    mapModel_ = nullptr;
    // Stops a start that is still pending, so its callback isn't called while the next map loads.
    isStarted_ = false;
    reset();
}

void MapManager::reset() {
    if (!aura_) return;
    if (auto* sky = AruaSky()) sky->reset();
    aura_->setActive(false);
}

void MapManager::destroyed() {
    // The marker's transform belongs to an object in the scene, which the unique_ptr doesn't own,
    // so it has to be destroyed by hand.
    if (boundaryMarker_ && boundaryMarker_->MarkerTrans()) engine::destroy(boundaryMarker_->MarkerTrans()->object());
    if (aura_) engine::destroy(aura_);
    clearSkybox();
}

// --- loading

engine::Routine MapManager::setup(std::string mapCode) {
    // The code alone isn't enough: after clear, or after a load that found nothing, it still
    // matches although there is no model.
    if (loadedMapCode_ == mapCode && mapModel_) co_return;
    clear();
    co_await engine::nextFrame();
    // Before the first map there is nothing to unload. Later the frame waited for above comes
    // first, then the resources of the old map go.
    if (!isFirst_) co_await RegularGarbageCollector::unloadResources().run();

    // Made once and kept for all later maps. UnitManager must exist by now, as its radius is read
    // without a test; the getter below does test, since it runs at later times.
    if (!boundaryMarker_) {
        boundaryMarker_ = std::make_unique<MapBoundaryMarker>();
        boundaryMarker_->setup(transform(), UnitManager::Instance()->MovableRadius, exteriorLength, alertLength, [] {
            auto* units = UnitManager::Instance();
            return units ? units->getCurrentPlayer() : nullptr;
        });
    }
    if (!isAuraAsked_) loadAuraSky();
    loadedMapCode_ = mapCode;

    struct Loads {
        engine::Ref<Object> map, exterior, alert;
        // Counts the answers still due. It starts at 1 for the map, which is always asked for;
        // with both markers missing it gets to 3.
        int open = 1;
    };
    // Shared with the callbacks, so the counter and places live on even if this routine ends
    // before an answer comes.
    auto loads = std::make_shared<Loads>();
    const auto into = [loads](engine::Ref<Object> Loads::* place) {
        return [loads, place](Object* found) {
            (*loads).*place = found;
            // Counted down for a null result as well, or a failed load would keep the loop below
            // waiting forever.
            --loads->open;
        };
    };
    LoadTemplate::fromOwnBundle(this, mapCode, into(&Loads::map));
    if (!boundaryMarker_->IsInitializedExteiorMarker()) {
        ++loads->open;
        LoadTemplate::fromScene(this, "MoveRange_02", into(&Loads::exterior));
    }
    if (!boundaryMarker_->IsInitializedAlertMarker()) {
        ++loads->open;
        LoadTemplate::fromScene(this, "MoveRange_01", into(&Loads::alert));
    }
    while (loads->open > 0) co_await engine::nextFrame();

    if (loads->map) {
        mapModel_ = engine::instantiate(loads->map, transform());
        setupSkybox(mapModel_);
        const auto* setting = mapModel_->get<MapSetting>();
        // A map without a MapSetting gets NoFloor, so the limit of the map before it doesn't stay
        // in force.
        if (auto* units = UnitManager::Instance()) units->MovableFloor = setting ? setting->floor : MapSetting::NoFloor;
        setupStartCut(mapModel_);
    }
    boundaryMarker_->setExteriorMarkerTrans(loads->exterior);
    boundaryMarker_->setAlertMarkerTrans(loads->alert);
    isFirst_ = false;
}

void MapManager::loadAuraSky() {
    // Set before the answer comes, so a second setup doesn't ask again; a load that found nothing
    // isn't repeated either.
    isAuraAsked_ = true;
    LoadTemplate::fromScene(this, SFX_AURASKY_FNAME, [this](Object* found) {
        if (!found) return;
        aura_ = engine::instantiate(found, transform(), true);
        // It arrives switched off. A setActiveAuraSky call made before that returned false and
        // isn't remembered, so the caller has to repeat it.
        aura_->setActive(false);
    });
}

Common::Fx::AuraSky::Root* MapManager::AruaSky() const {
    return aura_ ? aura_->getInChildren<Common::Fx::AuraSky::Root>(true) : nullptr;
}

bool MapManager::setActiveAuraSky(bool status) {
    if (!aura_) return false;
    aura_->setActive(status);
    return true;
}

void MapManager::setMovableRange(float radius, float height) {
    auto* units = UnitManager::Instance();
    if (!units) return;
    units->MovableRadius = radius;
    units->MovableHeight = height;
    // Before the first map there is no marker to tell; setup then reads the radius from
    // UnitManager, where it was just stored.
    if (boundaryMarker_) boundaryMarker_->setSystemAreaRange(radius);
}

// --- the sky

void MapManager::clearSkybox() { engine::Camera::setSky(nullptr); }

void MapManager::setupSkybox(Object* map) {
    clearSkybox();
    const auto* setting = map->get<MapSetting>();
    if (!setting) return;
    engine::Material* sky = setting->GetSkyboxMaterial();
    engine::Camera::setSky(sky);
    auto* battleCamera = BattleCameraCtrl::Instance();
    // Without a sky material the camera clears depth only.
    if (engine::Camera* camera = battleCamera ? battleCamera->getCameraComponent() : nullptr)
        camera->setClearMode(sky ? engine::ClearMode::Sky : engine::ClearMode::Depth);
}

// --- the map's own start

void MapManager::setupStartCut(Object* map) {
    // Each map decides anew; only the first area of a battle, with a cut scene in its setting,
    // turns this on again.
    useStartScene_ = false;
    const auto* battle = Battle::Instance();
    const auto* setting = map->get<MapSetting>();
    if (!battle || !battle->ProgressMan()->IsFirstArea() || !setting || !setting->GetStageStartCutScene()) return;
    startScene_ = engine::instantiate(setting->GetStageStartCutScene(), transform(), true);
    // Kept still until startDemo, so its animation doesn't run while the battle is being prepared.
    startScene_->setActive(false);
    useStartScene_ = true;
}

void MapManager::startDemo() {
    isStarted_ = true;
    if (startScene_) startScene_->setActive(true);
}

void MapManager::eachUpdate() {
    // Stands before the test of isStarted_ because the marker has to follow the player throughout
    // the battle.
    if (boundaryMarker_) boundaryMarker_->update();
    if (!isStarted_) return;
    if (useStartScene_ && startScene_) {
        auto* animator = startScene_->get<engine::Animator>();
        if (!animator || animator->current().time < 1) return;
        engine::destroy(startScene_);
        startScene_ = nullptr;
    }
    // With no callback yet isStarted_ stays true, so one that is set later is called in the next
    // frame.
    if (!startSceneCallback_) return;
    // Cleared before the call: the callback may call startDemo again, and clearing afterwards
    // would undo that.
    isStarted_ = false;
    startSceneCallback_();
}
