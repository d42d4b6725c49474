// Mini games: stages of type 100 and more. The server hears of their start and their end as it does of a battle's.
#include "app/Game.h"
#include "app/GraphicsSettingRegister.h"
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "core/TemporaryListPool.h"
#include "net/realtime/Synchronizer2.h"
#include "net/webapi/Client.h"
#include "net/webapi/records/Frontier.h"
#include "net/webapi/records/Stage.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/shooting/Shooting.h"
#include "tables/FrontierTableAccessor.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

using base::Value;
using engine::Routine;
using WebApi::Client;
namespace Api = WebApi::Decoder::Api;
using Setting = std::shared_ptr<BattleStartSetting>;
using Result = std::shared_ptr<BattleResult>;
using Callback = std::function<void()>;

static void sendInTurn(std::function<void(Client&)> request) {
    Client::createQueue(std::move(request), Client::QueueType::sequential);
}

// What the server answers to a start. Where the stage has closed by now, status 1, the play gets no id.
template <class Answer>
static void takeStart(BattleStartSetting& setting, BattleResult& result, const Answer& answer) {
    if (answer.Status() == 1) return;
    const auto detail = answer.Detail();
    const auto characterOf = [](const auto& member) {
        return std::make_shared<UserData::Chara>(member.Unit(), member.Weapons(), member.Equipments());
    };
    BattleStartSetting::Characters party;
    for (auto member : detail.Party()) party.emplace_back(int(member.Slot()), characterOf(member));
    auto supporter = detail.Supporter();
    setting.updateBattleStartSettingParty(party, supporter ? characterOf(supporter) : nullptr);
    setting.supportType = 2;
    if constexpr (requires { detail.SupportType(); }) setting.supportType = int(detail.SupportType().value_or(2));
    if constexpr (requires { detail.PerfectBonusInfo(); }) {
        if (auto bonus = detail.PerfectBonusInfo())
            setting.perfectInfo = {int(bonus.SuccessNumber()), int(bonus.ConsecutiveSuccessNumber()),
                                   int(bonus.SuccessNumberToGachapoint())};
    }
    result.playerSettings = setting.playerSettings;
    result.gameId = detail.GameId().value_or("");
}

static void callStartGameSingle(const Setting& setting, const Result& result, const Callback& callback) {
    sendInTurn([=](Client& client) {
        const auto& quest = std::get<BattleStartSetting::QuestNmlInfo>(setting->questInfo);
        client.singleQuestStartStage(setting->questType, quest.secId, quest.level, setting->partyIndex,
                                     setting->supporterId, [=](const Value& answer) {
                                         takeStart(*setting, *result,
                                                   answer.asObject<Api::Singlequest::StartStage>()->Result());
                                         callback();
                                     });
    });
}

static void callStartGameFrontier(const Setting& setting, const Result& result, const Callback& callback) {
    sendInTurn([=](Client& client) {
        const auto& quest = std::get<BattleStartSetting::QuestFroInfo>(setting->questInfo);
        const auto frontierId = Singleton<FrontierTableAccessor>::Instance()->getKeyFromHash(quest.froId);
        client.frontierStartStage(
            frontierId.value_or(""), quest.hexIdx, setting->partyIndex, setting->supporterId, [=](const Value& answer) {
                takeStart(*setting, *result, answer.asObject<Api::Frontier::StartStage>()->Result());
                callback();
            });
    });
}

// Both games end with the values of the shooting game: the other one has none.
static void endStageSingle(const Setting& setting, const Result& result, const Callback& callback) {
    sendInTurn([=](Client& client) {
        const auto& quest = std::get<BattleStartSetting::QuestNmlInfo>(setting->questInfo);
        client.singleQuestEndStage(setting->questType, quest.secId, quest.level, result->gameId,
                                   Shooting::Shooting::score, Shooting::Shooting::isPlayed, Value::list({}),
                                   Value::map({}), [=](const Value& answer) {
                                       auto detail = answer.asObject<Api::Singlequest::EndStage>()->Result().Detail();
                                       result->endBattle = std::make_shared<EndBattleData>(detail);
                                       auto progress = detail.StageMissionProgresses();
                                       result->missionProg = progress ? progress.CoreJson() : Value();
                                       result->canFollow = detail.FollowForecast() == 1;
                                       callback();
                                   });
    });
}

static void endStageFrontier(const Result& result, const Callback& callback) {
    sendInTurn([=](Client& client) {
        client.frontierEndStage(result->gameId, Shooting::Shooting::isPlayed, Value::list({}), Value::map({}),
                                [=](const Value& answer) {
                                    auto all = answer.asObject<Api::Frontier::EndStage>()->Result();
                                    result->endBattle = std::make_shared<EndBattleData>(all);
                                    result->missionProg = {};
                                    result->canFollow = all.Detail().FollowForecast() == 1;
                                    callback();
                                });
    });
}

static void prepare(BattleResult& result, const BattleStartSetting& setting) {
    result.isPlayed = true;
    result.isScenarioSkip = setting.isScenarioSkip;
    result.userInfos = setting.userInfos;
    result.playerSettings = setting.playerSettings;
    for (size_t i = 0; i < result.isActives.size(); i++)
        result.isActives[i] = i < setting.playerSettings.size() && setting.playerSettings[i];
    result.myPlayerNum = Synchronizer2::BattlePlayerSlotNum() - 1;
    result.questType = setting.questType;
    result.questInfo = setting.questInfo;
    result.gameId.clear();
}

// It ends by itself: whatever is asked for meanwhile gives way to the result page.
Routine Game::phaseMiniGame(int stageType) {
    co_await leavePages();
    Singleton<Config::GraphicsSettingRegister>::Instance()->apply(true, true);
    co_await engine::nextFrame();
    const Setting setting = UserStatus::Instance()->battleSetting;
    const Result result = UserStatus::Instance()->btlResult;
    makeRoomForBattle(*setting);
    co_await unloadResources();

    Container::TemporaryListPool<>::clear();
    prepare(*result, *setting);
    auto isOver = std::make_shared<bool>(false);
    const Callback end = [isOver] { *isOver = true; };
    if (setting->isDebugMode)
        end(); // the server knows nothing of it
    else if (setting->IsFrontierMode())
        callStartGameFrontier(setting, result, end);
    else
        callStartGameSingle(setting, result, end);
    while (!*isOver) co_await engine::nextFrame();
    if (result->gameId.empty() && !setting->isDebugMode) {
        createHomeTopPage(); // the stage has closed meanwhile
        co_return;
    }

    *isOver = false;
    if (stageType == 200)
        Defense::Defense::create(end, nullptr);
    else
        Shooting::Shooting::create(end, nullptr);
    while (!*isOver) co_await engine::nextFrame();

    if (!setting->isDebugMode) {
        *isOver = false;
        setting->IsFrontierMode() ? endStageFrontier(result, end) : endStageSingle(setting, result, end);
        while (!*isOver) co_await engine::nextFrame();
    }
    createForceTopSingleStageResultPage();
}
