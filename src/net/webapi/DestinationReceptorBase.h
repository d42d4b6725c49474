#pragma once
#include "engine/Math.h"
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace WebApi {

class Client;

// Knows the server environments and installs one of them in the configuration, by itself or by a developer's choice.
class DestinationReceptorBase {
public:
    static constexpr const char* LAST_SERVER_KEY = "LAST_SERVER_KEY";

    struct EnvsType {
        std::string Name, AssetAddress, ApiAddress, ApkAddress, BootMode, DBVersion;
        std::optional<bool> IsSSLPinning;
    };

    virtual ~DestinationReceptorBase() = default;

    const std::optional<std::vector<EnvsType>>& EnvList() const { return envList_; } // none before it is loaded
    int EnvListCount() const { return envList_ ? static_cast<int>(envList_->size()) : 0; }
    void setupEnvList(std::vector<EnvsType> newEnvList) { envList_ = std::move(newEnvList); }

    // Each loads the list first where that is needed.
    void getDestinationServerList(std::function<void()> callback);
    void getDestinationServer(std::function<void()> callback, bool isAuto);

    bool onDebugGUI(); // true once a server was picked

protected:
    // Hands the list to `setupEnvList`, then calls back.
    virtual void getDestinationServerListCore(Client& client, std::function<void()> callback) = 0;

private:
    const EnvsType* choose() const;
    void select(std::function<void()> callback, bool isAuto);

    std::optional<std::vector<EnvsType>> envList_;
    engine::Vector2 guiScrollPosition_;
    std::function<void()> callback_;
};

}
