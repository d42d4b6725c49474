/*
 * Asks the scenario player to run a scene and hands the stream's own callback over as onFinish, so
 * that the end of the scene is what completes the stream.
 */
#include "scenario/Episode.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "core/RxEx.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "scenario/ScenarioPlayer.h"

namespace Scenario {

// A true flag reaches the script as 1, a false one as 0; staysCovered only becomes noFadeOut.
engine::Stream<engine::Unit> playEpisode(const std::string& script, base::Hash tips, bool flag, bool staysCovered) {
    return RxEx::makeFromCB([=](std::function<void()> done) {
        ServiceLocator<ScenarioPlayer>::Instance()->request(
            {.scriptId = script,
             .onFinish = std::move(done),
             .isFade = true,
             .noFadeOut = staysCovered,
             .texManager = Game::TexManager(),
             .constValue = {{"Scenario_Clear_Flag", int64_t(flag)}},
             .isComeback = true,
             .tipsId = tips,
             .withForce9x16 = Singleton<Config::OptionParameters>::Instance()->IsForce9x16Mode.value() == 2});
    });
}

}
