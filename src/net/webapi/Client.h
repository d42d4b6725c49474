#pragma once
#include "base/Value.h"
#include "engine/Component.h"
#include "engine/Stream.h"
#include "net/webapi/TicketCounter.h"
#include "platform/UserFromAttributeData.h"

namespace WebApi::Decoder::Api {
namespace Account {
class Migrate;
}
namespace Server {
class MaintenanceStatus;
class Status;
}
namespace User {
class RegisterDeviceToken;
}
}

namespace WebApi {

// Every call to the game server goes through this one service. It adds what each request carries, waits for the
// network, posts, tries again where that can help, and hands the answer's record to the caller on the main thread.
// Failures go to the error notifers: the restarter takes over there, and the caller hears nothing more.
//
// Screens use WebApi::Caller. Actions on the RpcQueue use the account calls and stage flows below.
class Client : public engine::Component {
public:
    using Map = base::Value::Map;
    // Gets the answer's record (see Decoder::Generator), or null.
    using Responder = std::function<void(const base::Value& result)>;
    using ErrorNotifer = std::function<void(const std::string& api, const std::string& error, int status)>;
    using ErrorFilter = std::function<bool(const base::Value& result)>; // true: the unpacked answer is an error
    using RetransmissionFilter = std::function<bool(const base::Value& result)>;
    using DisconnectNotifer = std::function<engine::Routine(bool isDisconnect, std::optional<std::string> msg)>;
    enum class QueueType { sequential, reliable, predicable };

    // How a request differs from an ordinary one.
    struct Manner {
        std::string rsaKey = {}, rsaIV = {}; // empty: the session's
        bool isIgnoreErrors = false;
        bool isSSLPinning = true;
    };
    // The map gets "d" and, once there is a player, "req_id". An api that begins with "http" is a whole address.
    void httpCall(const std::string& api, Map parameter, Responder responder);
    void httpCall(const std::string& api, Map parameter, Manner manner, Responder responder);

    static void createQueue(std::function<void(Client&)> action, QueueType type);

    void addErrorNotifer(ErrorNotifer errorNotifer);
    void setErrorFillter(ErrorFilter errorFilter) { errorFilter_ = std::move(errorFilter); }
    void setRetransmissionFilter(RetransmissionFilter filter) { retransmissionFilter_ = std::move(filter); }
    void setDisconnectNotifer(DisconnectNotifer notifer) { disconnectNotifer_ = std::move(notifer); }

    // Between the two, all started calls belong to one checkpoint. The second answers how many are under way; the
    // callback runs when the last of them has ended, in whatever way, and never for 0.
    void beginCheckPoint();
    int endCheckPoint(std::function<void()> callback);

    // Forgets the calls under way: they go on, but count no more.
    void clear();
    void clearAllRequest() { clear(); }

    bool IsRunning() const;
    static bool IsDisconnect();
    static bool IsUseMsgPack();

    const std::string& PlayerToken() const { return playerToken_; }
    void PlayerToken(const std::string& token) { playerToken_ = token; }
    const std::string& SessionId() const { return sessionId_; }
    void SessionId(const std::string& id) { sessionId_ = id; }
    const std::string& RSAKey() const { return rsaKey_; }
    void RSAKey(const std::string& key) { rsaKey_ = key; }
    const std::string& RSAIV() const { return rsaIV_; }
    void RSAIV(const std::string& iv) { rsaIV_ = iv; }
    int TableVersion() const { return tableVersion_; }
    void TableVersion(int version) { tableVersion_ = version; }

    // --- Account and server. The first three fill the credentials above; the streams post when they are subscribed.

    void createAccount(const std::optional<std::string>& deviceId, const UserFromAttributeData* userFromAttribute,
                       Responder responder);
    void login(const std::string& playerToken, const std::string& userHash, Responder responder);
    void debugLogin(const std::string& name, Responder responder);
    engine::Stream<Decoder::Api::Account::Migrate> migrate(Map param);
    engine::Stream<Decoder::Api::Server::Status> getServerStatus(bool ignoreError);
    engine::Stream<Decoder::Api::Server::MaintenanceStatus> getMentenansStatus();
    engine::Stream<Decoder::Api::User::RegisterDeviceToken> registerDeviceToken(const std::string& id);

    // --- Stages. The connecting indicator is up from the call until its responder has run.

    using Supporter = std::optional<int64_t>;
    void singleQuestStartStage(int questType, const std::string& sectionId, int level, int partyNumber,
                               Supporter supporterId, Responder responder);
    void singleQuestContinueStage(int questType, const std::string& sectionId, int level, int partyNumber,
                                  Supporter supporterId, const std::string& game_id, Responder responder);
    void singleQuestRetryStage(const std::string& game_id, int retryType, Responder responder);
    void singleQuestEndStage(int questType, const std::string& sectionId, int level, const std::string& gameId,
                             int score, bool isWin, base::Value defeats, base::Value logs, Responder responder);
    void singleQuestEndStage(int questType, const std::string& sectionId, int level, const std::string& gameId,
                             bool isWin, base::Value defeats, base::Value logs, Responder responder);
    void tutorialStartStage(int questType, const std::string& sectionId, int level, int partyNumber,
                            Supporter supporterId, Responder responder);
    void tutorialEndStage(int questType, const std::string& sectionId, int level, const std::string& gameId, bool isWin,
                          base::Value defeats, base::Value logs, Responder responder);
    void frontierStartStage(const std::string& frontierId, int64_t hexId, int partyNumber, Supporter supporterId,
                            Responder responder);
    void frontierContinueStage(int questType, const std::string& frontierId, int64_t hexId, int partyNumber,
                               Supporter supporterId, const std::string& game_id, Responder responder);
    void frontierRetryStage(const std::string& game_id, int retryType, Responder responder);
    void frontierEndStage(const std::string& gameId, bool isWin, base::Value defeats, base::Value logs,
                          Responder responder);
    void multiquestPrepareStartStage(int64_t lobbyId, const std::vector<int64_t>& entryUsers, Responder responder);
    void multiquestStartStage(const std::string& gameId, Responder responder);
    void multiquestPrePareEndStage(const std::string& gameId, bool isWin, base::Value defeats, base::Value logs,
                                   Responder responder);
    void multiquestEndStage(const std::string& gameId, Responder responder);
    void questGetSections(const std::string& partId, const std::string& chapterId, Responder responder);
    void setTutorialStep(int64_t step, Responder responder);

    // Hears every answer to a stage call after its caller. Null: nobody.
    static void setStageCallback(std::function<void(const base::Value& result)> callback);

    Client();
    void destroyed() override;

private:
    struct Calls;
    struct Parameter; // one request
    struct CheckPointCallback;
    class Flight;

    Map getSendParameter(Map param);
    engine::Routine httpCallRoutine(std::shared_ptr<Parameter> param);
    engine::Routine sendHttpCall(std::shared_ptr<Parameter> param);
    engine::Routine joinNetwork();
    engine::Routine disconnectNotification(bool isDisconnect);
    engine::Routine pause(double seconds);
    void take(Parameter& param, const base::Value& result, std::string error, const std::string& address);
    void notiferError(Parameter& param, const std::string& error, int status);
    void notify(const std::string& api, const std::string& error, int status);
    void takeAccount(const std::string& token, const std::string& uh, const std::string& sessionId, int64_t sheet);
    void stageCall(std::string_view api, Map parameter, Responder responder);

    int loginId_ = 0;
    Map loginArgs_;
    std::vector<ErrorNotifer> errorNotiferFunction_;
    ErrorFilter errorFilter_;
    RetransmissionFilter retransmissionFilter_;
    DisconnectNotifer disconnectNotifer_;
    std::string playerToken_, sessionId_, rsaKey_, rsaIV_;
    int tableVersion_ = 0;
    TicketCounter ticketCounter_;
    std::shared_ptr<Calls> calls_;
    bool isDuringDisconnectNotification_ = false;
    std::shared_ptr<CheckPointCallback> checkPointCallback_;
    int startCheckPointHttpCallCount_ = 0;
    engine::CancelFlag gone_; // all requests end when the client does
};

}
