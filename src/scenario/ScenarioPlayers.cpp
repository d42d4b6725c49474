/*
 * Adapts the plain scenario player to quests, hints and the laboratory. Quest scripts get their
 * own commands on top of those the base binds; the one that starts the shooting game covers the
 * change with a loading effect and holds the script until the game calls back. The laboratory
 * plays on a stage handed in from outside, which is wired up at setup and again after each opening
 * of a scene.
 */
#include "scenario/ScenarioPlayers.h"
#include "core/ServiceLocator.h"
#include "scenario/ScriptFunctions.h"
#include "scenario/stage/TheaterStage.h"
#include "screens/minigames/shooting/Shooting.h"

namespace Scenario {

COMPONENT(ScenarioPlayerQuest)
COMPONENT(ScenarioPlayerTutorial)
COMPONENT(ScenarioPlayerLaboratory)

// --- quests

engine::Ref<ScenarioPlayerQuest> ScenarioPlayerQuest::Instance() {
    return ServiceLocator<ScenarioPlayerQuest>::Instance();
}

engine::Routine ScenarioPlayerQuest::startShootingGame() {
    // The handle leaves the member before it is disposed, so nothing of an earlier start remains
    // when the new effect takes its place.
    if (auto shown = std::exchange(loadHdl_, nullptr)) shown->Dispose();
    loadHdl_ = Common::LoadingEffect::play(Common::LoadingEffect::Type::Clear);
    co_await waitSec(0.5f, nullptr);
    co_await ScriptFunctions::untilEnded([self = engine::Ref<ScenarioPlayerQuest>(this)](Ended ended) {
        ::Shooting::Shooting::create(
            [self, ended] {
                // The player may have gone while the game ran; ended is called even then, since
                // the routine waits for it.
                if (self)
                    if (auto shown = std::exchange(self->loadHdl_, nullptr)) shown->Dispose();
                ended();
            },
            nullptr);
    });
}

void ScenarioPlayerQuest::bind(FunctionUtil::FunctionBinder& binder) {
    ScenarioPlayer::bind(binder);
    using Game = ::Shooting::Shooting;
    binder.bindSA("setShootingTitleBgm", [](const ScrArg& music) { Game::setTitleBgm(music.Str().value_or("")); });
    binder.bindSA("setShootingGameBgm", [](const ScrArg& music) { Game::setGameBgm(music.Str().value_or("")); });
    binder.bindSAE("startShootingGame",
                   [p = engine::Ref<ScenarioPlayerQuest>(this)] { return p->startShootingGame(); });
}

// --- hints

ScenarioPlayerTutorial* ScenarioPlayerTutorial::createPlayer(engine::Transform* parent) {
    return engine::Object::create("ScenarioPlayerTutorial", parent)->add<ScenarioPlayerTutorial>();
}

// --- the laboratory

void ScenarioPlayerLaboratory::setup(PageCommon::TheaterStage* stage) {
    theater_.stage = stage;
    setupStage();
}

// Each scene begins without nodes; these are there before it.
engine::Routine ScenarioPlayerLaboratory::open() {
    co_await ScenarioPlayer::open();
    setupStage();
}

}
