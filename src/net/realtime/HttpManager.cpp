/*
 * Builds a form request, sends it and raises one of two events when the transfer is done. Send
 * copies the stored request and finish clears the form and the listeners.
 */
#include "net/realtime/HttpManager.h"
#include "base/Text.h"
#include "engine/Stream.h"

namespace Vell::Library {

void HttpManager::Reset() {
    // The address, headers and method stay.
    form_.clear();
    OnResponse.clear();
    OnError.clear();
}

void HttpManager::Header(const std::string& name, const std::string& value) {
    if (request_) request_->headers.emplace_back(name, value);
}

void HttpManager::Add(const std::string& name, const std::string& value) {
    // Adding a=1 and then b=2 gives "a=1&b=2".
    form_ += (form_.empty() ? "" : "&") + base::toUrlPart(name) + "=" + base::toUrlPart(value);
}

void HttpManager::Send() {
    if (!request_) return;
    // A copy, so the header and body added here don't pile up in request_.
    engine::HttpRequest request = *request_;
    request.headers.emplace_back("Content-Type", "application/x-www-form-urlencoded");
    if (method_ == POST) request.body.emplace(form_.begin(), form_.end());
    transfer_ = engine::Http::Instance().send(std::move(request));
    waiting_ = engine::untilTrue([transfer = transfer_] { return transfer->isDone(); }).subscribe([this](engine::Unit) {
        finish();
    });
}

void HttpManager::finish() {
    // Emptied before the events run; the local pointer keeps the result readable.
    const auto transfer = std::exchange(transfer_, nullptr);
    if (transfer->state() == engine::HttpTransfer::State::Finished)
        OnResponse(std::string(base::textOf(transfer->response()->body)));
    else
        OnError(transfer->error());
    Reset();
}

}
