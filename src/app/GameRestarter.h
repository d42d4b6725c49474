#pragma once
#include "base/Value.h"
#include "core/FSMBase.h"
#include "engine/Component.h"
#include "engine/Stream.h"
#include <optional>

class GameRestarterDialog;

// Where every fatal error ends. The first one stops all traffic and shows a dialog over the last picture; a press leads
// to the scene "restart" and back to the login. Nothing is tried again.
class GameRestarter : public engine::Component {
public:
    enum class ErrorType {
        None,
        ErrorReason,
        ErrorStatus,
        Exception,
        ServerMaintenance,
        ErrorTimeout,
        ContentBroken,
        SheetException,
        BootingException,
        Force,
        SSL,
        InvalidAccount,
        InvalidSession,
        InvalidSheetVer,
        lackOfDiskSpace,
        ServerClockDiffLarge,
        InvalidDeviceClock
    };
    enum ServerErrorCode {
        MAINTENANCE = 10,
        FEATURE_MAINTENANCE = 11,
        INVALID_SHEET_VERSION = 12,
        NEED_VERSION_UP = 13,
        INVALID_DEVICE_CLOCK = 21,
        INVALID_USER_ID_OR_PASSCORD = 201,
        INVALID_SESSION = 202,
        INVALID_USER_ID = 203,
        INVALID_USER_TOKEN = 204
    };

    // An error that nobody else handles. An empty text becomes a general one.
    void notifyForce(const std::string& msg);
    virtual void notify(std::string msg, const std::string& error, ErrorType errorType);
    // What loaders, tables, clock and Web API report: an address, a text and a status.
    virtual void onWWWError(const std::string& url, const std::string& inError, int status);
    bool isWebAPIError(const base::Value& result); // the server's "result_code"

    // One unit just before the scene "restart" is loaded: loading marks end with it.
    engine::Stream<engine::Unit> OnRestartAsObservable() const { return onRestart_.stream(); }
    virtual void transitionRestart();

    // Runs once, after a fatal error. Restart::SceneRoot has one of this name for every restart.
    static void addStaticResetProcess(std::function<void()> action);

    static ErrorType getEmpiricalRuleError(std::string_view error); // by what platforms say of unreachable hosts
    static ErrorType getAssetBrokenError(std::string_view error);   // of loads that no retry can mend
    static std::string getErrorMessage(ErrorType type);
    static std::string formatRecordData(const std::string& src);
    static std::optional<double> isNumeric(const std::string& text);

    void started() override;
    void destroyed() override;
    void appQuit() override { onRestart_.next({}); }

protected:
    void stopAll();

    engine::Ref<GameRestarterDialog> dialog_;
    ErrorType errorType_ = ErrorType::ErrorReason;
    bool isError_ = false; // every later one is ignored
    int lastErrorCode_ = 0;
    engine::Subject<engine::Unit> onRestart_;

private:
    void createErrorDialog(std::string msg);
    void onClick();
    int wait(int signal);

    std::unique_ptr<StateMachineBase::FSMBase> state_;
};
