/*
 * Runs the start of the client as one routine whose outcome is a single stream of bool. process()
 * starts running(), which loads the settings, fetches the server list and awaits the caller's
 * routine. Then it either logs in by itself or registers the panel. The observer is passed along
 * to whichever part ends the login, and its value reaches the callback of process().
 */
#include "app/BootLogin.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/RegularGarbageCollector.h"
#include "app/Revision.h"
#include "core/DebugKeyCode.h"
#include "core/ImmediateGUIProxy.h"
#include "core/RxEx.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Input.h"
#include "net/webapi/DestinationReceptorBase.h"
#include "net/webapi/SessionKeeperBase.h"
#include <climits>

namespace Boot {

Login::Login() : Rev(std::to_string(Revision::NUMBER)), Ver("ver." + AppInfo::Version()) {}

void Login::process(std::function<void(bool)> callback, engine::Routine booting, bool isAuto) {
    IsRunnning = true;
    engine::Subscription keys;
    if (isAuto) {
        showDebugMenu_ = false;
    } else {
        // The key works only while the start is under way: the subscription is disposed of when
        // the result comes.
        keys = engine::everyUpdate().subscribe([this](engine::Unit) {
            if (engine::Input::keyUp(Common::DebugKeyCode::Global::toggleDebugMenu_g)) showDebugMenu_ = !showDebugMenu_;
        });
    }
    auto self = shared_from_this();
    // Shared, so that the routine lives on in the coroutine that awaits it after process() has
    // returned.
    auto shared = std::make_shared<engine::Routine>(std::move(booting));
    engine::Stream<bool>::fromRoutine([=](Observer observer, engine::CancelFlag) {
        return self->running(isAuto, shared, observer);
    }).subscribe([=](bool isSucceeded) {
        keys.dispose();
        // The callback runs first and so still sees IsRunnning as true.
        if (callback) callback(isSucceeded);
        self->IsRunnning = false;
    });
}

engine::Routine Login::running(bool isAuto, BootingPtr booting, Observer observer) {
    Configs::loadPerfs();
    DebugLoginId = Configs::DebugLoginId();
    Configs::InternalAssetVersion(Revision::NUMBER);
    Configs::ExternalAssetVersion(0);
    // If no language has the stored id, the index stays as it was, 0 at first.
    for (size_t i = 0; i < std::size(Configs::languages_g); i++)
        if (Configs::languages_g[i].id == Configs::LanguageId()) languageSelectIndex_ = int(i);

    auto receptor = Configs::DestinationReceptor();
    co_await RegularGarbageCollector::unloadResourcesInfinity();
    co_await RxEx::makeFromCB([receptor](std::function<void()> done) { receptor->getDestinationServerList(done); });
    // Without a server there is nothing to log in to. Ending here also keeps front() below from
    // being called on an empty list.
    if (receptor->EnvListCount() == 0) {
        if (errorNotifer_) errorNotifer_("", "booting exception");
        observer.yield(false);
        co_return;
    }
    Configs::resetSessionKeeper(); // a fresh one is made on next use
    co_await *booting;

    if (isAuto) {
        // The routine ends without a result of its own; login() yields it once the server is
        // chosen. The captured pointer keeps this object alive until then.
        receptor->getDestinationServer([self = shared_from_this(), observer] { self->login(observer, ""); }, true);
        co_return;
    }
    const auto& first = receptor->EnvList()->front();
    Configs::setup(first.ApiAddress, first.AssetAddress, first.BootMode, first.DBVersion, first.ApkAddress,
                   first.IsSSLPinning);
    // Here too the routine ends early: the panel holds the observer.
    UI::ImmediateGUIProxy::regist([self = shared_from_this(), observer] { return self->onGUIImpl(observer); }, INT_MAX);
}

// The preferences reach the disk with each login: a new account must outlive a crash one frame later.
void Login::login(Observer observer, const std::string& debugLoginId) {
    auto keeper = Configs::SessionKeeper();
    if (debugLoginId.empty()) {
        keeper->login([observer](bool isSucceeded) {
            if (isSucceeded) engine::Preferences::save();
            observer.yield(isSucceeded);
        });
        return;
    }
    keeper->debugLogin(debugLoginId, [=](bool isSucceeded) {
        if (isSucceeded) Configs::DebugLoginId(debugLoginId);
        // Saved after a failure too, unlike the login above, but the id is remembered only when it
        // worked.
        engine::Preferences::save();
        observer.yield(isSucceeded);
    });
}

}
