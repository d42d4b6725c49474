/*
 * Starts queued actions once a frame and hands each the client. Predicable ones come first and
 * hold back the rest while one waits or runs. Otherwise at most one sequential action starts, and
 * the reliable and then the unreliable ones share what is left of the budget. The budget counts
 * actions, not the calls that they make.
 */
#include "net/webapi/RpcQueue.h"
#include "core/ServiceLocator.h"
#include "engine/Time.h"
#include "net/webapi/Client.h"

COMPONENT(RpcQueue)

bool RpcQueue::unreliable(Action func) {
    if (unreliableRequests_.size() > MAX_REQUEST) return false;
    unreliableRequests_.push_back(std::move(func));
    return true;
}

// Leaves the two running flags alone: calls already under way still clear them when they end.
void RpcQueue::dropAllRequests() {
    unreliableRequests_.clear();
    reliableRequests_.clear();
    sequentialRequests_.clear();
    elapsedTime_ = 0;
    callInSec_ = 0;
}

void RpcQueue::created() { sender_ = ServiceLocator<WebApi::Client>::Instance(); }

void RpcQueue::eachLateUpdate() {
    if (!isRunning_ || !sender_) return;
    // Unscaled, since a battle's pause nearly stops the scaled time.
    if (engine::Time::timeScale() > 0) elapsedTime_ += engine::Time::unscaledDelta();
    // The budget is refilled in whole windows, not bit by bit. While the time scale is 0 the
    // window stands still, and so does the refill.
    if (elapsedTime_ > 1) {
        elapsedTime_ = 0;
        callInSec_ = 0;
    }
    if (callInSec_ >= maxRequestPerSec_ || isPredicableRequestsRunning_) return;

    if (!predicableRequests_.empty()) {
        if (!sender_->IsRunning()) runWithCheckPoint(predicableRequests_, isPredicableRequestsRunning_);
        return;
    }
    if (!sequentialRequests_.empty() && !isSequentialRequestsRunning_) {
        ++callInSec_;
        runWithCheckPoint(sequentialRequests_, isSequentialRequestsRunning_);
    }
    runSome(reliableRequests_);
    runSome(unreliableRequests_);
}

void RpcQueue::runWithCheckPoint(std::deque<Action>& queue, bool& running) {
    Action action = std::move(queue.front()); // it may queue further ones
    queue.pop_front();
    sender_->beginCheckPoint();
    action(*sender_);
    // The check point counts the calls that the action started. An action that started none must
    // not set the flag, or its queue would wait for an end that doesn't come.
    int calls = sender_->endCheckPoint(engine::whileAlive(*this, [&running] { running = false; }));
    if (calls > 0) running = true;
}

void RpcQueue::runSome(std::deque<Action>& queue) {
    // With 98 of 100 used and 5 waiting, 2 start now and 3 stay. The count is fixed beforehand, so
    // actions queued meanwhile don't lengthen the loop; the check for empty covers an action that
    // drops the queue.
    int count = std::min(static_cast<int>(queue.size()), maxRequestPerSec_ - callInSec_);
    for (int i = 0; i < count && !queue.empty(); ++i) {
        ++callInSec_;
        Action action = std::move(queue.front());
        queue.pop_front();
        action(*sender_);
    }
}
