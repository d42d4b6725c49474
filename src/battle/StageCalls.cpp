/*
 * Turns each request about a stage into a stream that gives one value once the answer has been
 * taken in. The public functions pick the request by the setting's mode and hand send() two
 * functions: one that makes the call, one that writes the answer into the setting, the result or
 * the wave manager. The gameId written by start or prepareStartMulti is what the later calls name
 * the game by, so one of them, or another source of the id, has to come first.
 */
#include "battle/StageCalls.h"
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "battle/areas/WaveManager.h"
#include "core/Singleton.h"
#include "net/webapi/Client.h"
#include "net/webapi/records/Frontier.h"
#include "net/webapi/records/Stage.h"
#include "tables/frontier/FrontierTableAccessor.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

using base::Value;
using engine::Stream, engine::Unit;
using WebApi::Client;
namespace Api = WebApi::Decoder::Api;

namespace StageCalls {

// `take` gets the answer and gives what the stream gives.
template <class Answer, class Take>
static auto send(std::function<void(Client&, Client::Responder)> call, Take take) {
    using Taken = decltype(take(std::declval<const Answer&>().Result()));
    using Given = std::conditional_t<std::is_void_v<Taken>, Unit, Taken>;
    // `call` and `take` are copied into the stream and on into the responder, since the answer
    // comes long after this function has returned. What they need must therefore be held by value
    // or by shared pointer.
    return Stream<Given>::create([=](engine::Observer<Given> observer) {
        const Client::Responder responder = [=](const Value& answer) {
            // A `take` that gives nothing still has to tell its caller that the answer is in, so
            // an empty Unit is sent in its place. In both branches `take` has run before the
            // observer hears of it.
            if constexpr (std::is_void_v<Taken>) {
                take(answer.asObject<Answer>()->Result());
                observer.next({});
            } else {
                observer.next(take(answer.asObject<Answer>()->Result()));
            }
            observer.complete();
        };
        // The sequential queue keeps the order of the calls, so that an end can't overtake its
        // start.
        Client::createQueue([=](Client& client) { call(client, responder); }, Client::QueueType::sequential);
        return engine::Subscription();
    });
}

// Generic, as the members and supporters of the various answers are different types with the same
// three getters. Each call makes a new Chara.
static const auto characterOf = [](const auto& member) {
    return std::make_shared<UserData::Chara>(member.Unit(), member.Weapons(), member.Equipments());
};

static void takeDrops(const WaveManager::Drops& plan) {
    if (auto* waves = WaveManager::Instance()) waves->setDropPlan(plan); // mini games have none
}

static BattleStartSetting::PerfectInfo perfectInfoOf(const WebApi::Decoder::CommonPerfectBonusInfo& bonus) {
    // The order has to match the fields of PerfectInfo. The casts are written out because braces
    // allow no narrowing.
    return {int(bonus.SuccessNumber()), int(bonus.ConsecutiveSuccessNumber()), int(bonus.SuccessNumberToGachapoint())};
}

// Shared by the answers of all three single-player starts, whose details don't have the same
// getters. What one of them may lack is asked for with `requires` and left out at compile time.
template <class Detail>
static void takeStart(const Setting& setting, const Result& result, const Detail& detail) {
    setting->supportType = 2;
    // A detail without the getter, or with no value in it, leaves 2; a value of 1 gives 1.
    if constexpr (requires { detail.SupportType(); }) setting->supportType = int(detail.SupportType().value_or(2));
    result->questType = setting->questType;
    result->questInfo = setting->questInfo;
    result->gameId = detail.GameId().value_or("");
    BattleStartSetting::Characters party;
    for (auto member : detail.Party()) party.emplace_back(int(member.Slot()), characterOf(member));
    auto supporter = detail.Supporter();
    // The party goes into the setting first, because setParty is given the whole setting and has
    // to find the new characters there. Without a supporter a null goes in.
    setting->updateBattleStartSettingParty(party, supporter ? characterOf(supporter) : nullptr);
    result->setParty(*setting);
    takeDrops(detail.DropPlan());
    if constexpr (requires { detail.PerfectBonusInfo(); })
        if (auto bonus = detail.PerfectBonusInfo()) setting->perfectInfo = perfectInfoOf(bonus);
}

Stream<bool> start(Setting setting, Result result) {
    const auto take = [=](const auto& answer) {
        // Nothing is written in this case, neither party nor gameId, so the caller must not go on
        // into the battle.
        if (answer.Status() == 1) return true;
        takeStart(setting, result, answer.Detail());
        return false;
    };
    // The mode decides which kind of questInfo is read, so the two have to agree in the setting.
    if (setting->IsFrontierMode())
        return send<Api::Frontier::StartStage>(
            [=](Client& client, Client::Responder responder) {
                const auto& quest = std::get<BattleStartSetting::QuestFroInfo>(setting->questInfo);
                // The setting keeps only a hash, while the call wants the key itself. A hash the
                // table doesn't know is sent as an empty id.
                const auto frontierId = Singleton<FrontierTableAccessor>::Instance()->getKeyFromHash(quest.froId);
                client.frontierStartStage(frontierId.value_or(""), quest.hexIdx, setting->partyIndex,
                                          setting->supporterId, std::move(responder));
            },
            take);
    if (setting->IsTutorialMode())
        return send<Api::Tutorial::StartStage>(
            [=](Client& client, Client::Responder responder) {
                const auto& quest = std::get<BattleStartSetting::QuestNmlInfo>(setting->questInfo);
                client.tutorialStartStage(setting->questType, quest.secId, quest.level, setting->partyIndex, {},
                                          std::move(responder));
            },
            [=](const auto& answer) { return takeStart(setting, result, answer.Detail()), false; });
    return send<Api::Singlequest::StartStage>(
        [=](Client& client, Client::Responder responder) {
            const auto& quest = std::get<BattleStartSetting::QuestNmlInfo>(setting->questInfo);
            client.singleQuestStartStage(setting->questType, quest.secId, quest.level, setting->partyIndex,
                                         setting->supporterId, std::move(responder));
        },
        take);
}

// The game goes on under its old gameId, and the party stays as it is. What comes new is the drop
// plan, and for the frontier the bonus counts too. Without a bonus in the answer the old ones
// remain.
Stream<Unit> retry(Setting setting, Result result, int retryType) {
    if (setting->IsFrontierMode())
        return send<Api::Frontier::RetryStage>(
            [=](Client& client, Client::Responder responder) {
                client.frontierRetryStage(result->gameId, retryType, std::move(responder));
            },
            [=](const auto& answer) {
                takeDrops(answer.Detail().DropPlan());
                if (auto bonus = answer.Detail().PerfectBonusInfo()) setting->perfectInfo = perfectInfoOf(bonus);
            });
    return send<Api::Singlequest::RetryStage>(
        [=](Client& client, Client::Responder responder) {
            client.singleQuestRetryStage(result->gameId, retryType, std::move(responder));
        },
        [](const auto& answer) { takeDrops(answer.Detail().DropPlan()); });
}

Stream<bool> proceed(const BattleStartSetting& setting, Result result) {
    const auto take = [](const auto& answer) {
        // Success hangs on the status alone: with 0 the answer is true even if no detail came to
        // update the resources from.
        if (answer.Status() != 0) return false; // then there may be a detail, and nothing in it
        if (auto detail = answer.Detail())
            UserStatus::Instance()->resource.update(detail.Resource(), WebApi::Decoder::CommonMaxResourceType());
        return true;
    };
    // The setting comes as a plain reference, which may be gone when the queue gets to this call.
    // So what is needed of it is copied now, whereas the gameId is read when the call is sent.
    const auto type = setting.questType;
    const auto party = setting.partyIndex;
    const auto supporter = setting.supporterId;
    if (setting.IsFrontierMode())
        return send<Api::Frontier::ContinueStage>(
            [=, quest = std::get<BattleStartSetting::QuestFroInfo>(setting.questInfo)](Client& client,
                                                                                       Client::Responder responder) {
                const auto frontierId = Singleton<FrontierTableAccessor>::Instance()->getKeyFromHash(quest.froId);
                client.frontierContinueStage(type, frontierId.value_or(""), quest.hexIdx, party, supporter,
                                             result->gameId, std::move(responder));
            },
            take);
    return send<Api::Singlequest::ContinueStage>(
        [=, quest = std::get<BattleStartSetting::QuestNmlInfo>(setting.questInfo)](Client& client,
                                                                                   Client::Responder responder) {
            client.singleQuestContinueStage(type, quest.secId, quest.level, party, supporter, result->gameId,
                                            std::move(responder));
        },
        take);
}

// The score goes out only with the single quest; the calls for frontier and tutorial have no place
// for it.
Stream<Unit> end(Setting setting, Result result, Outcome outcome) {
    if (setting->IsFrontierMode())
        return send<Api::Frontier::EndStage>(
            [=](Client& client, Client::Responder responder) {
                client.frontierEndStage(result->gameId, outcome.isClear, outcome.defeats, outcome.logs,
                                        std::move(responder));
            },
            [=](const Api::Frontier::EndStage::ResultType& answer) {
                result->endBattle = std::make_shared<EndBattleData>(answer);
                // The frontier answer's missions aren't read, so what an earlier end may have left
                // here is wiped.
                result->missionProg = {};
                result->canFollow = answer.Detail().FollowForecast() == 1;
            });

    // Serves tutorial and single quest. It gives the detail back so that the single quest can read
    // the follow forecast from it; the tutorial drops it and leaves canFollow as it was.
    const auto take = [=](const auto& answer) {
        auto detail = answer.Detail();
        result->endBattle = std::make_shared<EndBattleData>(detail);
        auto progress = detail.StageMissionProgresses();
        result->missionProg = progress ? progress.CoreJson() : Value();
        return detail;
    };
    if (setting->IsTutorialMode())
        return send<Api::Tutorial::EndStage>(
            [=](Client& client, Client::Responder responder) {
                const auto& quest = std::get<BattleStartSetting::QuestNmlInfo>(setting->questInfo);
                client.tutorialEndStage(setting->questType, quest.secId, quest.level, result->gameId, outcome.isClear,
                                        outcome.defeats, outcome.logs, std::move(responder));
            },
            [=](const auto& answer) { take(answer); });
    return send<Api::Singlequest::EndStage>(
        [=](Client& client, Client::Responder responder) {
            const auto& quest = std::get<BattleStartSetting::QuestNmlInfo>(setting->questInfo);
            client.singleQuestEndStage(setting->questType, quest.secId, quest.level, result->gameId, outcome.score,
                                       outcome.isClear, outcome.defeats, outcome.logs, std::move(responder));
        },
        [=](const auto& answer) { result->canFollow = take(answer).FollowForecast() == 1; });
}

Stream<bool> prepareStartMulti(Result result, int64_t lobbyId, std::vector<int64_t> entryUsers) {
    return send<Api::Multiquest::PrepareStartStage>(
        [=](Client& client, Client::Responder responder) {
            client.multiquestPrepareStartStage(lobbyId, entryUsers, std::move(responder));
        },
        [=](const auto& answer) {
            auto detail = answer.Detail();
            // Written whatever the status, so without a detail an older gameId is lost too.
            result->gameId = detail ? detail.GameId().value_or("") : "";
            return answer.Status() == 1;
        });
}

Stream<bool> startMulti(Setting setting, Result result) {
    return send<Api::Multiquest::StartStage>(
        [=](Client& client, Client::Responder responder) {
            client.multiquestStartStage(result->gameId, std::move(responder));
        },
        [=](const auto& answer) {
            // Set before the detail is tested, so type and info are in the result even when the
            // answer is false. Party and drops are then untouched.
            result->questType = setting->questType;
            result->questInfo = setting->questInfo;
            auto detail = answer.Detail();
            if (!detail) return false;
            if (auto plan = detail.DropPlan()) takeDrops(plan);
            BattleStartSetting::Characters party;
            for (auto member : detail.Party()) party.emplace_back(int(member.Slot()), characterOf(member.User()));
            // No supporter comes along with other players, hence the null. As in takeStart, the
            // setting must have its party before the result takes it.
            setting->updateBattleStartSettingParty(party, nullptr);
            result->setParty(*setting);
            return true;
        });
}

Stream<Unit> prepareEndMulti(Result result, Outcome outcome) {
    return send<Api::Multiquest::PrepareEndStage>(
        [=](Client& client, Client::Responder responder) {
            client.multiquestPrePareEndStage(result->gameId, outcome.isClear, outcome.defeats, outcome.logs,
                                             std::move(responder));
        },
        [](const auto&) {});
}

Stream<Unit> endMulti(Result result) {
    return send<Api::Multiquest::EndStage>(
        [=](Client& client, Client::Responder responder) {
            client.multiquestEndStage(result->gameId, std::move(responder));
        },
        [=](const EndBattleData::Multi& answer) {
            // Whether it was won is taken from the server's answer, not from what this device saw.
            // The result is complete before the stream gives its value.
            result->endBattle = std::make_shared<EndBattleData>(answer);
            result->isPlayed = true;
            result->isCleared = answer.Detail().IsWin();
        });
}

}
