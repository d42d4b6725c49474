/*
 * Holds one request while it is being put together and while it is under way. Url comes first,
 * then Header and Add, then Send; listeners are added before the answer can arrive.
 */
#pragma once
#include "engine/Subscription.h"
#include "engine/machine/Http.h"
#include "net/realtime/relay/Event.h"

namespace Vell::Library {

// Sends a form and tells what came back. Its callbacks serve one request.
class HttpManager {
public:
    static constexpr const char *POST = "POST", *GET = "GET";

    void Reset();
    void Post() { method_ = POST; }
    void Get() { method_ = GET; }
    // Replaces the whole request, so headers added earlier are lost.
    void Url(const std::string& url) { request_ = engine::HttpRequest{.address = url}; }
    void Header(const std::string& name, const std::string& value);
    void Add(const std::string& name, const std::string& value);
    void Send();

    Event<const std::string&> OnResponse, OnError;

private:
    void finish();

    // Empty until Url is called; until then Header and Send do nothing.
    std::optional<engine::HttpRequest> request_;
    std::string method_ = GET, form_;
    std::shared_ptr<engine::HttpTransfer> transfer_;
    engine::Serial waiting_;
};

}
