/*
 * Owns the players behind home and the stage kept between visits. A single manager is made on the
 * first setup and lives until destroy; in between, play starts a script on the home player and
 * stop ends whatever runs, leaving the players ready for the next play. It also remembers the
 * avatar capacity last applied, to tell when the option has changed.
 */
#include "screens/home/scene/HomeStageManager.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "core/Singleton.h"
#include "scenario/stage/TheaterStage.h"
#include "screens/home/scene/HomePlayers.h"
#include "screens/home/scene/ScenarioPlayerHome.h"

namespace Scenario::Home {

COMPONENT(HomeStageManager)

// --- the stage that stays

void HomeStageManager::HomeTheaterCache::setCache(base::Hash stageName, PageCommon::TheaterStage* stage) {
    // Handing over the stage already held only renames it; any other one, null included, destroys
    // the old stage. The name is set afterwards because clear empties it.
    if (stage != stage_) clear();
    name_ = stageName;
    stage_ = stage;
}

void HomeStageManager::HomeTheaterCache::clear() {
    name_ = {};
    if (stage_) engine::destroy(stage_->object());
    stage_ = nullptr;
}

// --- from the first visit to the next battle

HomeStageManager* HomeStageManager::setup() {
    // Later calls get the same manager, and its players are not made twice.
    if (self_g) return self_g;
    auto* manager = engine::Object::create("HomeStageManager")->add<HomeStageManager>();
    self_g = manager;
    engine::Transform* root = manager->transform();
    manager->homePlayer_ = createObj<ScenarioPlayerHome>(root, "HomePlayer");
    manager->stagePlayer_ = createObj<ScenarioPlayerHome>(root, "StagePlayer");
    manager->scenarioPlayer_ = createObj<ScenarioPlayerHomeAction>(root, "ScenarioPlayer");
    manager->miniGamePlayer_ = createObj<ScenarioPlayerHomeGame>(root, "MiniGamePlayer");
    manager->homePlayer_->setManager(manager);
    manager->stagePlayer_->setManager(manager);
    manager->homePlayer_->setStagePlayer(manager->stagePlayer_);
    return manager;
}

void HomeStageManager::destroy() {
    if (!self_g) return;
    // The kept stage is destroyed through the manager, so this must happen while self_g is still
    // set.
    self_g->cache_.clear();
    engine::destroy(self_g->object());
    self_g = nullptr;
}

// --- a visit

void HomeStageManager::play(const std::string& scriptName, engine::Object* layoutParent,
                            Pages::Frame::HomeTop::MainPage* homeTopPage, bool isDressView) {
    // The players are switched on and given their page before the request, so the script finds
    // both when it begins.
    setActive(true);
    homePlayer_->setHomeTopPage(homeTopPage, isDressView);
    request(*homePlayer_, scriptName, layoutParent);
}

void HomeStageManager::setActive(bool active) {
    for (engine::Component* player : std::initializer_list<engine::Component*>{
             homePlayer_.get(), stagePlayer_.get(), scenarioPlayer_.get(), miniGamePlayer_.get()})
        if (player) player->object()->setActive(active);
}

void HomeStageManager::request(ScenarioPlayerHome& player, const std::string& scriptName, engine::Object* layoutParent,
                               ScenarioPlayerHome* linkedParent) {
    // Gives scripts each event id as a constant, named by prefix: an enumerator Foo with value 3
    // would become EventId_Foo = 3.
    Fennic::ConstValues events;
    for (const base::EnumName& event : base::enumNames<ScenarioPlayerHome::EventId>())
        events.set("EventId_" + std::string(event.name), int64_t(event.value));
    player.request({.scriptId = scriptName,
                    .isFrameVisible = true,
                    .texManager = Game::TexManager(),
                    .layouterParent = layoutParent,
                    .parent = linkedParent,
                    .constValue = std::move(events)});
}

void HomeStageManager::stop() {
    for (const auto& player : {homePlayer_, stagePlayer_}) {
        if (!player) continue;
        // Stopped first, so the page is dropped only after the player was told to end.
        player->stopAndRequestClear(true);
        player->resetHomeTopPage();
    }
    if (scenarioPlayer_) scenarioPlayer_->stopAndRequestClear(true);
    if (miniGamePlayer_) miniGamePlayer_->stopAndRequestClear(true);
}

static int avatarCapacity() { return Singleton<Config::OptionParameters>::Instance()->HomeAvatarCapacity.value(); }

// Stays true from a change of the option until updateForceReset stores the new value: with 3
// stored and 5 chosen it is true, and after the update false.
bool HomeStageManager::isForceReset() const { return avatarCapacity() != preAvatarCap_; }
void HomeStageManager::updateForceReset() { preAvatarCap_ = avatarCapacity(); }

}
