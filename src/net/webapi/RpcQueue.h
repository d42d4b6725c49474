#pragma once
#include "engine/Component.h"
#include <deque>
#include <functional>

namespace WebApi {
class Client;
}

// Decides when each call to the game server starts. An action gets the client and starts one call or several on it.
//
//     predicable  when no call at all is under way, and until its own have ended nothing else starts
//     sequential  one after the other: the next when all calls of the last have ended
//     reliable    at once, within the budget of calls per second
//     unreliable  likewise, but refused when too many are waiting
class RpcQueue : public engine::Component {
public:
    using Action = std::function<void(WebApi::Client& sender)>;
    static constexpr int MAX_REQUEST = 100;
    static constexpr int UpdateOrder = 1000; // late, after all who queue something in this frame

    void sequential(Action func) { sequentialRequests_.push_back(std::move(func)); }
    void reliable(Action func) { reliableRequests_.push_back(std::move(func)); }
    void predicable(Action func) { predicableRequests_.push_back(std::move(func)); }
    bool unreliable(Action func); // false: refused

    void dropAllRequests(); // but for the predicable ones
    void dropAllUnreliableRequests() { unreliableRequests_.clear(); }
    void stop() { isRunning_ = false; }
    void play() { isRunning_ = true; }
    bool IsRuuning() const { return isRunning_; }
    engine::Ref<WebApi::Client> Sender() const { return sender_; }
    void Sender(engine::Ref<WebApi::Client> sender) { sender_ = std::move(sender); }
    int Count() const { return static_cast<int>(reliableRequests_.size() + unreliableRequests_.size()); }

    void created() override;
    void eachLateUpdate() override;

private:
    void runWithCheckPoint(std::deque<Action>& queue, bool& running);
    void runSome(std::deque<Action>& queue);

    std::deque<Action> sequentialRequests_, reliableRequests_, unreliableRequests_, predicableRequests_;
    int maxRequestPerSec_ = MAX_REQUEST;
    bool isRunning_ = true;
    engine::Ref<WebApi::Client> sender_;
    float elapsedTime_ = 0;
    int callInSec_ = 0;
    bool isSequentialRequestsRunning_ = false;
    bool isPredicableRequestsRunning_ = false;
};
