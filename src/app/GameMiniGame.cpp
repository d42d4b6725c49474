// Mini games: stages of type 100 and more. The server hears of their start and their end as it does of a battle's.
#include "app/Game.h"
#include "app/GraphicsSettingRegister.h"
#include "battle/BattleResult.h"
#include "battle/BattleScoreInfo.h"
#include "battle/EndMessage.h"
#include "battle/StageCalls.h"
#include "battle/sync/Synchronizer2.h"
#include "core/RxEx.h"
#include "core/containers/TemporaryListPool.h"
#include "engine/Time.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/shooting/Shooting.h"
#include "user/UserStatus.h"
#include <cmath>

using engine::Routine;

// It ends by itself: whatever is asked for meanwhile gives way to the result page.
Routine Game::phaseMiniGame(int stageType) {
    co_await leavePages();
    Singleton<Config::GraphicsSettingRegister>::Instance()->apply(true, false);
    co_await engine::nextFrame();
    const auto setting = UserStatus::Instance()->battleSetting;
    const auto result = UserStatus::Instance()->btlResult;
    makeRoomForBattle(*setting);
    co_await unloadResources();

    Container::TemporaryListPool<>::clear();
    result->isPlayed = true;
    result->isScenarioSkip = setting->isScenarioSkip;
    result->myPlayerNum = Synchronizer2::BattlePlayerSlotNum() - 1;
    result->questType = setting->questType;
    result->questInfo = setting->questInfo;
    result->gameId.clear();
    result->setParty(*setting);
    if (!setting->isDebugMode) { // else the server knows nothing of it
        co_await StageCalls::start(setting, result).run();
        if (result->gameId.empty()) { // the stage has closed meanwhile
            EndMessage::show("SYSTEM_MSG_COMM_OUTSIDE_PERIOD");
            createForceTopQuestTopPage();
            co_return;
        }
    }

    const double began = engine::Time::unscaledTime();
    co_await RxEx::makeFromCB([stageType](std::function<void()> end) {
        if (stageType == 200)
            Defense::Defense::create(end, nullptr);
        else
            Shooting::Shooting::create(end, nullptr);
    });

    const bool isCleared = stageType == 200 ? Defense::Defense::isCleared : Shooting::Shooting::isPlayed;
    const int score = stageType == 200 ? Defense::Defense::score : int(Shooting::Shooting::score);
    const auto points = std::make_shared<BattleScoreInfo>();
    points->Point = points->MaxPoint = points->DefeatPoint = score; // all of it is for what was hit
    result->isCleared = isCleared;
    result->totalScore = score;
    result->totalTime = float(std::floor(engine::Time::unscaledTime() - began));
    result->scoreInfo = points;
    if (!setting->isDebugMode) {
        const StageCalls::Outcome outcome{isCleared, score, base::Value::list({}), base::Value::map({})};
        co_await StageCalls::end(setting, result, outcome).run();
    }
    createForceTopSingleStageResultPage();
}
