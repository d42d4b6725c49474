/*
 * Plays through purchases without a store: Instance() gives the mock, which waits a second, runs
 * the app's own delivery procedure and reports the outcome. A login must come first, and one
 * purchase or restore runs at a time. A failed purchase leaves its product id and a restore state
 * that bars further purchases until a restore succeeds. The base class answers its calls at once
 * and also measures how often the network was reachable.
 */
#include "platform/PurchaseUtility.h"
#include "engine/Stream.h"
#include "engine/machine/Device.h"

using engine::Routine;

namespace SocialService {

PurchaseUtility& PurchaseUtility::Instance() {
    static const std::shared_ptr<PurchaseUtility> implementation_g = std::make_shared<PurchaseUtilityMock>();
    return *implementation_g;
}

// Yields a single successful step, so a purchase without a procedure of its own counts as
// delivered.
Routine PurchaseUtility::defaultAppPurchaseProcedure(ReceiptPtr) { co_yield Step{true}; }

// The subscription holds a bare `this`, so it must end before the object does.
PurchaseUtility::~PurchaseUtility() { endConnectionRate(); }

bool PurchaseUtility::login(const std::vector<std::string>&, Callback callback) {
    if (callback) callback(true);
    return true;
}

// It reports success and still returns false: callers read the callback.
bool PurchaseUtility::purchase(const std::string&, PurchaseCallback callback, AppPurchaseProcedure) {
    if (callback) callback(true, nullptr);
    return false;
}

bool PurchaseUtility::restore(Callback callback, AppPurchaseProcedure) {
    if (callback) callback(true);
    return true;
}

bool PurchaseUtility::IsNetworkConnected() {
    return engine::device().reachability() != engine::Device::Reachability::None;
}

void PurchaseUtility::beginConnectionRate() {
    connectionRate_ = 1;
    connectedCount_ = connectedInterval_ = 0;
    // A measurement that is already running starts again from zero with its old subscription; a
    // second one would count each frame twice.
    if (!calcConnectionRateTask_.isDisposed()) return;
    calcConnectionRateTask_ = engine::everyUpdate().subscribe([this](const engine::Unit&) {
        connectedCount_ += IsNetworkConnected();
        // The interval is raised before the division, so it is at least 1. Three connected frames
        // out of four give 0.75.
        connectionRate_ = float(connectedCount_) / float(++connectedInterval_);
    });
}

void PurchaseUtility::endConnectionRate() {
    // connectionRate_ is left as it is, so the last rate can still be read.
    connectedCount_ = connectedInterval_ = 0;
    std::exchange(calcConnectionRateTask_, {}).dispose();
}

bool PurchaseUtilityMock::login(const std::vector<std::string>&, Callback callback) {
    if (isRunning_) return false;
    // Here the return value is the whole answer: the callback is not called.
    if (isLogin_) return true;
    errorState_ = ErrorStatus::None;
    restoreState_ = RestoreStatus::Optional;
    isLogin_ = true;
    if (callback) callback(true);
    return true;
}

void PurchaseUtilityMock::logout() {
    if (!isLogin_) return;
    errorState_ = ErrorStatus::None;
    // In this state purchase() and restore() both refuse; the next login sets Optional again.
    restoreState_ = RestoreStatus::Ready;
    isRunning_ = isLogin_ = false;
}

void PurchaseUtilityMock::run(std::function<Routine()> start) {
    // Set before the routine can start. The routine itself clears it at its end.
    isRunning_ = true;
    errorState_ = ErrorStatus::None;
    engine::Stream<engine::Unit>::fromRoutine([start](auto, auto) { return start(); }).subscribe();
}

bool PurchaseUtilityMock::purchase(const std::string& id, PurchaseCallback callback, AppPurchaseProcedure procedure) {
    // A refused call returns false and never calls back. True means only that the routine was
    // started; the outcome comes through the callback. Any state but Optional asks for a restore
    // first.
    if (isRunning_ || !isLogin_ || restoreState_ != RestoreStatus::Optional) return false;
    if (!procedure) procedure = defaultAppPurchaseProcedure;
    // Captured by value, as the routine runs on long after this call and its references are gone.
    run([=, this] { return purchaseRoutine(id, callback, procedure); });
    return true;
}

bool PurchaseUtilityMock::restore(Callback callback, AppPurchaseProcedure procedure) {
    if (isRunning_ || !isLogin_ || restoreState_ == RestoreStatus::Ready) return false;
    if (!procedure) procedure = defaultAppPurchaseProcedure;
    run([=, this] { return restoreRoutine(callback, procedure); });
    return true;
}

// Runs the app's own procedure, a step a frame; what it yields last counts.
Routine PurchaseUtilityMock::deliver(ReceiptPtr receipt, AppPurchaseProcedure procedure, std::shared_ptr<Step> last) {
    Routine steps = procedure(receipt);
    while (steps.step()) {
        // Yields of another type are passed over. `last` is shared with the caller, which reads
        // the outcome from it once this routine has ended.
        if (auto* step = steps.value<Step>()) *last = *step;
        co_await engine::nextFrame();
    }
    receipt->AppPurchaseParam = last->param;
}

Routine PurchaseUtilityMock::purchaseRoutine(std::string id, PurchaseCallback callback,
                                             AppPurchaseProcedure procedure) {
    co_await engine::seconds(1);
    auto receipt = std::make_shared<Receipt>();
    receipt->Id = id;
    bool ok = false;
    if (!IsNetworkConnected()) {
        errorState_ = ErrorStatus::PurchasingUnknown;
        restoreState_ = RestoreStatus::Error;
    } else {
        auto last = std::make_shared<Step>();
        co_await deliver(receipt, procedure, last);
        // The network is asked again: a connection lost during the delivery makes the purchase
        // fail, even if the procedure succeeded.
        ok = last->ok && IsNetworkConnected();
        errorState_ = ok ? ErrorStatus::None : ErrorStatus::CompleteUnknown;
        // Error means the procedure succeeded but the network was gone, Required that the
        // procedure itself failed. Both bar purchase() and admit restore().
        restoreState_ = ok ? RestoreStatus::Optional : last->ok ? RestoreStatus::Error : RestoreStatus::Required;
    }
    // Kept for restoreRoutine(), which delivers this product again; a success clears it.
    errorProductId_ = ok ? "" : id;
    // isRunning_ still holds during the callback, so a purchase begun inside it is refused.
    if (callback) callback(ok, receipt);
    isRunning_ = false;
    endConnectionRate();
}

Routine PurchaseUtilityMock::restoreRoutine(Callback callback, AppPurchaseProcedure procedure) {
    co_await engine::seconds(1);
    bool ok = true;
    // With no failed purchase on record there is nothing to deliver, and the restore succeeds
    // without looking at the network.
    if (!errorProductId_.empty()) {
        auto receipt = std::make_shared<Receipt>();
        receipt->Id = errorProductId_;
        auto last = std::make_shared<Step>();
        co_await deliver(receipt, procedure, last);
        ok = IsNetworkConnected();
    }
    errorState_ = ok ? ErrorStatus::None : ErrorStatus::InvalidState;
    // After a failure the state is Error, so restore() can be tried again while purchases stay
    // barred.
    restoreState_ = ok ? RestoreStatus::Optional : RestoreStatus::Error;
    if (callback) callback(ok);
    isRunning_ = false;
    endConnectionRate();
}

}
