/*
 * Buys, restores and delivers products through a store that can be swapped: callers use the base
 * class, and a derived store overrides its virtual operations. The caller hands in a procedure
 * that gets the receipt and yields Steps, while callbacks carry the outcome as a flag. Derived
 * stores can write the protected state, which callers read through the getters. The mock derives
 * from enable_shared_from_this, so a shared_ptr must own it before shared_from_this can be used.
 */
#pragma once
#include "base/Value.h"
#include "engine/Routine.h"
#include "engine/Subscription.h"
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace SocialService {

// A store with its own procedure between payment and delivery. This one grants everything at once.
class PurchaseUtility {
public:
    enum class RestoreStatus { Ready, Optional, Required, Error };
    enum class ErrorStatus { None, InvalidState, PurchasingUnknown, CompleteUnknown };

    // A store can derive its own receipt and override both texts; here they are empty.
    struct Receipt {
        enum class StateType { None, Purchasing, Purchased, Canceled, Deferred, Error };
        virtual ~Receipt() = default;
        virtual std::string Data() const { return ""; }
        virtual std::string Signature() const { return ""; }
        std::string Id;
        // Starts as Error, so a receipt whose state nobody has set doesn't pass for a purchase.
        StateType State = StateType::Error;
        base::Value AppPurchaseParam, PlatformReceipt;
    };
    using ReceiptPtr = std::shared_ptr<Receipt>;
    using Callback = std::function<void(bool)>;
    using PurchaseCallback = std::function<void(bool, const ReceiptPtr&)>;
    struct Step { // what the app's procedure yields; the last one counts
        // False until the procedure says otherwise: a Step left at its defaults is a failure.
        bool ok = false;
        base::Value param = {};
    };
    using AppPurchaseProcedure = std::function<engine::Routine(ReceiptPtr)>;

    static PurchaseUtility& Instance(); // a SocialService::PurchaseUtilityMock, unless another was set
    static engine::Routine defaultAppPurchaseProcedure(ReceiptPtr receipt);

    virtual ~PurchaseUtility();
    virtual bool login(const std::vector<std::string>& productIds, Callback callback);
    virtual void logout() {}
    virtual bool purchase(const std::string& productId, PurchaseCallback callback, AppPurchaseProcedure procedure);
    // Leaves the callback uncalled; the return value is the whole answer here.
    virtual bool complete(const ReceiptPtr&, Callback) { return true; }
    virtual bool restore(Callback callback, AppPurchaseProcedure procedure);
    virtual std::string PublicKey() const { return ""; }

    bool IsRunning() const { return isRunning_; }
    bool IsLogin() const { return isLogin_; }
    RestoreStatus RestoreState() const { return restoreState_; }
    ErrorStatus ErrorState() const { return errorState_; }
    float ConnectionRate() const { return connectionRate_; } // share of the frames with a network
    static bool IsNetworkConnected();
    void beginConnectionRate();
    void endConnectionRate();

protected:
    bool isRunning_ = false, isLogin_ = false;
    RestoreStatus restoreState_ = RestoreStatus::Ready;
    ErrorStatus errorState_ = ErrorStatus::None;

private:
    float connectionRate_ = 0;
    int connectedCount_ = 0, connectedInterval_ = 0;
    engine::Subscription calcConnectionRateTask_;
};

// Plays a store: everything takes a second, and without a network it fails as a real one would.
class PurchaseUtilityMock : public PurchaseUtility, public std::enable_shared_from_this<PurchaseUtilityMock> {
public:
    bool login(const std::vector<std::string>& productIds, Callback callback) override;
    void logout() override;
    bool purchase(const std::string& productId, PurchaseCallback callback, AppPurchaseProcedure procedure) override;
    bool restore(Callback callback, AppPurchaseProcedure procedure) override;

private:
    // The arguments are values, so they stay valid when the routine goes on after its caller has
    // returned.
    engine::Routine purchaseRoutine(std::string id, PurchaseCallback callback, AppPurchaseProcedure procedure);
    // The Step is shared, so whoever started the delivery can still read the result left in it.
    engine::Routine deliver(ReceiptPtr receipt, AppPurchaseProcedure procedure, std::shared_ptr<Step> last);
    engine::Routine restoreRoutine(Callback callback, AppPurchaseProcedure procedure);
    // Takes a function that makes the routine, so the routine needn't exist before this is called.
    void run(std::function<engine::Routine()> start);
    std::string errorProductId_;
};

}
