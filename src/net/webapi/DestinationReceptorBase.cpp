/*
 * Loads the server environments when it has none and installs one of them in Configs. The
 * automatic choice goes by the build's type; otherwise a window offers a button for each server.
 * Either way the caller's callback runs after the choice is installed.
 */
#include "net/webapi/DestinationReceptorBase.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "base/Text.h"
#include "core/DefaultGUI.h"
#include "core/ImmediateGUIProxy.h"
#include "core/ServiceLocator.h"
#include "engine/files/Preferences.h"
#include "engine/widgets/Gui.h"
#include "net/webapi/RpcQueue.h"

using engine::Gui;

namespace WebApi {
namespace {

void install(const DestinationReceptorBase::EnvsType& env) {
    Configs::setup(env.ApiAddress, env.AssetAddress, env.BootMode, env.DBVersion, env.ApkAddress, env.IsSSLPinning);
}

}

void DestinationReceptorBase::getDestinationServerList(std::function<void()> callback) {
    // A loaded but empty list counts as none here and is fetched again; getDestinationServer asks
    // only whether a list was loaded.
    if (EnvListCount() > 0) return callback();
    ServiceLocator<RpcQueue>::Instance()->predicable([this, callback = std::move(callback)](Client& client) {
        getDestinationServerListCore(client, callback); // this lives as long as the process, or until a restart
    });
}

void DestinationReceptorBase::getDestinationServer(std::function<void()> callback, bool isAuto) {
    if (envList_) return select(std::move(callback), isAuto);
    getDestinationServerList([this, callback = std::move(callback), isAuto] { select(callback, isAuto); });
}

void DestinationReceptorBase::select(std::function<void()> callback, bool isAuto) {
    if (isAuto) {
        // With an empty list nothing is installed, but the callback still runs.
        if (const EnvsType* env = choose()) install(*env);
        return callback();
    }
    callback_ = std::move(callback);
    UI::ImmediateGUIProxy::regist(
        [this]() -> bool {
            Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
            Gui::beginArea({300, 30, 200, 420});
            bool isPicked = onDebugGUI();
            Gui::endArea();
            return isPicked;
        },
        -1);
}

// The first that suits this build, else the first of all.
const DestinationReceptorBase::EnvsType* DestinationReceptorBase::choose() const {
    if (EnvListCount() == 0) return nullptr;
    // Indexed by the value of AppInfo::DevType(), so the order must follow that enum and a new
    // value needs a name here, in lower case.
    constexpr const char* names[] = {"invalid", "pub", "dev", "qa", "presentation", "stg"};
    const std::string wanted = names[static_cast<int>(AppInfo::DevType())];
    for (const EnvsType& env : *envList_) {
        if (base::toLower(base::trimmed(env.BootMode)) == wanted) return &env;
    }
    return &envList_->front();
}

bool DestinationReceptorBase::onDebugGUI() {
    if (!envList_) return false;
    // Only noted in the loop and acted on after it, so that the scroll view is closed before the
    // callback runs.
    const EnvsType* picked = nullptr;
    guiScrollPosition_ = Gui::beginScrollView(guiScrollPosition_);
    for (const EnvsType& env : *envList_) {
        std::string address = env.ApiAddress.size() < 30 ? env.ApiAddress : env.ApiAddress.substr(0, 30) + "..";
        std::string label = "Server \n" + env.Name + "\n" + address;
        if (env.ApiAddress == Configs::WebApiHostName()) label = "> " + label;
        if (Gui::button(label, {Gui::minHeight(64)})) picked = &env;
    }
    Gui::endScrollView();
    if (!picked) return false;
    // The pick points into envList_, so it is used up before the callback, which may set a new
    // list.
    install(*picked);
    engine::Preferences::setText(LAST_SERVER_KEY, picked->ApiAddress);
    // Emptied before it runs, so the callback runs once and may itself start another choice.
    if (auto callback = std::exchange(callback_, nullptr)) callback();
    return true;
}

}
