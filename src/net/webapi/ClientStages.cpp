/*
 * Turns stage actions into posts: each method packs its arguments into a map under the server's
 * key names and hands it to stageCall with its address. stageCall shows the connecting mark,
 * posts, and on the answer runs the responder, ends the mark and tells the listener, in that
 * order. Single, tutorial and frontier starts carry no game id; the calls that follow them name
 * the game by one. Multiquest starts and ends in two steps, a prepare call and the call itself.
 */
#include "net/webapi/Client.h"
#include "net/webapi/wire/URL.h"
#include "ui/covers/LoadingMark.h"

namespace WebApi {

using base::Value;

namespace {

// One for the whole process, whichever client made the call. There is no lock, so it must be set
// on the main thread, where answers arrive.
std::function<void(const Value&)> stageCallback;

// The supporter's key is there only when there is one.
Client::Map with(Client::Map map, Client::Supporter supporterId) {
    // The test is for presence, not value: a supporter id of 0 would still be sent.
    if (supporterId) map.set("supporter_user_id", *supporterId);
    return map;
}

}

void Client::setStageCallback(std::function<void(const Value& result)> callback) {
    stageCallback = std::move(callback);
}

void Client::stageCall(std::string_view api, Map parameter, Responder responder) {
    auto connecting = Common::showLoading(Common::LoadingEffect::Type::Connecting); // also ends with a call that fails
    // The lambda owns the mark's handle, so the mark lasts as long as the call is pending; without
    // the capture nothing here would hold it after this method returns.
    httpCall(std::string(api), std::move(parameter),
             [connecting, responder = std::move(responder)](const Value& result) mutable {
                 // Runs while the mark is still up, so a stage call made from the responder shows
                 // its own mark before this one ends. The responder must not be empty, or calling
                 // it throws.
                 responder(result);
                 connecting->end();
                 // Read when the answer comes, not when the call is posted. The copy keeps the
                 // function alive while it runs, so the listener may replace or clear itself
                 // through setStageCallback.
                 if (auto callback = stageCallback) callback(result);
             });
}

void Client::singleQuestStartStage(int questType, const std::string& sectionId, int level, int partyNumber,
                                   Supporter supporterId, Responder responder) {
    stageCall(
        URL::API_SINGLEQUEST_START_STAGE,
        with({{"quest_type", questType}, {"section_id", sectionId}, {"level", level}, {"party_number", partyNumber}},
             supporterId),
        std::move(responder));
}

void Client::singleQuestContinueStage(int questType, const std::string& sectionId, int level, int partyNumber,
                                      Supporter supporterId, const std::string& game_id, Responder responder) {
    // The same keys as the start call, plus the id of the game to go on with.
    stageCall(URL::API_SINGLEQUEST_CONTINUE_STAGE,
              with({{"quest_type", questType},
                    {"section_id", sectionId},
                    {"level", level},
                    {"party_number", partyNumber},
                    {"game_id", game_id}},
                   supporterId),
              std::move(responder));
}

void Client::singleQuestRetryStage(const std::string& game_id, int retryType, Responder responder) {
    stageCall(URL::API_SINGLEQUEST_RETRY_STAGE, {{"game_id", game_id}, {"retry_type", retryType}},
              std::move(responder));
}

void Client::singleQuestEndStage(int questType, const std::string& sectionId, int level, const std::string& gameId,
                                 int score, bool isWin, Value defeats, Value logs, Responder responder) {
    stageCall(URL::API_SINGLEQUEST_END_STAGE,
              {{"quest_type", questType},
               {"section_id", sectionId},
               {"level", level},
               {"game_id", gameId},
               {"score", score},
               {"is_win", isWin},
               {"defeats", std::move(defeats)},
               {"logs", std::move(logs)}},
              std::move(responder));
}

// Without a score the key is absent rather than 0. The argument count, eight instead of nine,
// picks this overload.
void Client::singleQuestEndStage(int questType, const std::string& sectionId, int level, const std::string& gameId,
                                 bool isWin, Value defeats, Value logs, Responder responder) {
    stageCall(URL::API_SINGLEQUEST_END_STAGE,
              {{"quest_type", questType},
               {"section_id", sectionId},
               {"level", level},
               {"game_id", gameId},
               {"is_win", isWin},
               {"defeats", std::move(defeats)},
               {"logs", std::move(logs)}},
              std::move(responder));
}

void Client::tutorialStartStage(int questType, const std::string& sectionId, int level, int partyNumber, Supporter,
                                Responder responder) {
    // Built without with(), so a tutorial request has these four keys and no supporter's.
    stageCall(URL::API_TUTORIAL_START_STAGE,
              {{"quest_type", questType}, {"section_id", sectionId}, {"level", level}, {"party_number", partyNumber}},
              std::move(responder));
}

void Client::tutorialEndStage(int questType, const std::string& sectionId, int level, const std::string& gameId,
                              bool isWin, Value defeats, Value logs, Responder responder) {
    stageCall(URL::API_TUTORIAL_END_STAGE,
              {{"quest_type", questType},
               {"section_id", sectionId},
               {"level", level},
               {"game_id", gameId},
               {"is_win", isWin},
               {"defeats", std::move(defeats)},
               {"logs", std::move(logs)}},
              std::move(responder));
}

void Client::frontierStartStage(const std::string& frontierId, int64_t hexId, int partyNumber, Supporter supporterId,
                                Responder responder) {
    stageCall(URL::API_FRONTIER_START_STAGE,
              with({{"frontier_id", frontierId}, {"hex_id", hexId}, {"party_number", partyNumber}}, supporterId),
              std::move(responder));
}

// The server wants the frontier and its field under the names that quests use.
void Client::frontierContinueStage(int questType, const std::string& frontierId, int64_t hexId, int partyNumber,
                                   Supporter supporterId, const std::string& game_id, Responder responder) {
    // For frontierId "f1" and hexId 12 the request has section_id = "f1" and level = 12, where the
    // start call sends frontier_id and hex_id.
    stageCall(URL::API_FRONTIER_CONTINUE_STAGE,
              with({{"quest_type", questType},
                    {"section_id", frontierId},
                    {"level", hexId},
                    {"party_number", partyNumber},
                    {"game_id", game_id}},
                   supporterId),
              std::move(responder));
}

void Client::frontierRetryStage(const std::string& game_id, int retryType, Responder responder) {
    stageCall(URL::API_FRONTIER_RETRY_STAGE, {{"game_id", game_id}, {"retry_type", retryType}}, std::move(responder));
}

void Client::frontierEndStage(const std::string& gameId, bool isWin, Value defeats, Value logs, Responder responder) {
    // The game id alone names the stage; the frontier and its field are not sent again.
    stageCall(URL::API_FRONTIER_END_STAGE,
              {{"game_id", gameId}, {"is_win", isWin}, {"defeats", std::move(defeats)}, {"logs", std::move(logs)}},
              std::move(responder));
}

void Client::multiquestPrepareStartStage(int64_t lobbyId, const std::vector<int64_t>& entryUsers, Responder responder) {
    std::vector<Value> users;
    // Each id becomes a map of its own, in the given order: users 7 and 9 go as two maps, user_id
    // = 7 and user_id = 9.
    for (int64_t user : entryUsers) users.push_back(Value::map({{"user_id", user}}));
    stageCall(URL::API_MULTIQUEST_PREPARE_START_STAGE, {{"lobby_id", lobbyId}, {"entry_users", std::move(users)}},
              std::move(responder));
}

void Client::multiquestStartStage(const std::string& gameId, Responder responder) {
    // The lobby is named only in the prepare call; from here on the game id stands for it.
    stageCall(URL::API_MULTIQUEST_START_STAGE, {{"game_id", gameId}}, std::move(responder));
}

void Client::multiquestPrePareEndStage(const std::string& gameId, bool isWin, Value defeats, Value logs,
                                       Responder responder) {
    // The outcome goes with this call; multiquestEndStage then sends just the game id.
    stageCall(URL::API_MULTIQUEST_PREPARE_END_STAGE,
              {{"game_id", gameId}, {"is_win", isWin}, {"defeats", std::move(defeats)}, {"logs", std::move(logs)}},
              std::move(responder));
}

void Client::multiquestEndStage(const std::string& gameId, Responder responder) {
    stageCall(URL::API_MULTIQUEST_END_STAGE, {{"game_id", gameId}}, std::move(responder));
}

void Client::questGetSections(const std::string& partId, const std::string& chapterId, Responder responder) {
    // No stage is played here, but going through stageCall means that the mark shows and the stage
    // listener hears this answer too.
    stageCall(URL::API_QUEST_GET_SECTIONS, {{"part_id", partId}, {"chapter_id", chapterId}}, std::move(responder));
}

void Client::setTutorialStep(int64_t step, Responder responder) {
    stageCall(URL::API_USER_SET_TUTORIAL_STEP, {{"step", step}}, std::move(responder));
}

}
