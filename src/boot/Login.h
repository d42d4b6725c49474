#pragma once
#include "core/ComponentEx.h"
#include "net/webapi/records/Server.h"

namespace Title {
class LoginLimitUI;
}

// The root of the first scene, to which every restart returns. It chooses the server, brings a lost account back, waits
// where the server is full, under maintenance or too new for this client, logs an account in, and goes on to the title.
class Login : public ComponentEx {
public:
    using Status = WebApi::Decoder::Api::Server::Status;
    static constexpr float API_INTERVAL = 30; // seconds for which an answer counts
    enum class VersionupStatus { Invalid, None, Recommend, Force };

    struct LoginMaintenanceStatus {
        explicit LoginMaintenanceStatus(const Status& status);
        std::vector<WebApi::Decoder::CommonMaintenanceStatusType> Statuses;
        int64_t VersionupStatus;
        WebApi::Decoder::CommonAssetVersionType AssetVersion; // false: the server names none
    };

    engine::Stream<Status> getServerStatus(bool ignoreError, bool useCache);
    static void restart(); // begins anew, also in the middle of another change of scenes

    void created() override;
    void started() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    // Each of these waits for the player or the server. True: the player may go on.
    engine::Routine transition(bool result, std::string sceneName);
    engine::Routine recoverAccount();
    engine::Routine waitInQueue();
    engine::RoutineOf<bool> checkOnlineLimit();
    engine::RoutineOf<bool> checkLoginStatus();
    engine::RoutineOf<bool> offerVersionup();
    engine::Routine insistOnStore(void (*open)(engine::RectTransform*, std::function<void()> toStoreCallback));
    engine::Routine printAccountStatus();
    engine::Routine showInformation();
    engine::RoutineOf<Status> askStatus();

    engine::Ref<Title::LoginLimitUI> limitUi_;
    engine::Ref<engine::RectTransform> dialogRoot_;
    Status serverStatusCache_;
    double lastCachingTime_ = 0;
};
