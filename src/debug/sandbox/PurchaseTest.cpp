// The store by hand: login, a purchase with the game's own step in it, restoring, logout.
#include "app/AppInfo.h"
#include "base/Format.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "engine/widgets/Gui.h"
#include "platform/PurchaseUtility.h"

namespace Sandbox::PurchaseTest {

using engine::Gui, SocialService::PurchaseUtility;

class PurchaseTest : public ComponentEx {
public:
    void immediateGui() override;
    void destroyed() override {
        if (isLogin_) store().logout();
    }

private:
    static constexpr const char *PRODUCT_ID1 = "sandbox_gems_1", *PRODUCT_ID2 = "sandbox_gems_2";
    static PurchaseUtility& store() { return PurchaseUtility::Instance(); }
    static std::string getErrorStateString();

    void onLogin(bool isOk);
    void onPurchase(bool isOk) { tell((isOk ? "購入成功 " : "購入失敗 ") + getErrorStateString()); }
    void onRestore(bool isOk) { tell((isOk ? "リストア成功 " : "リストア失敗 ") + getErrorStateString()); }
    engine::Routine gamePurchase(PurchaseUtility::ReceiptPtr receipt);
    void tell(const std::string& message, std::function<void()> closed = nullptr);
    bool showAlert();
    void showStore();

    bool isLogin_ = false;
    struct Alert { // where the system has none
        std::string message;
        std::function<void()> closed;
    };
    std::optional<Alert> alert_;
};

std::string PurchaseTest::getErrorStateString() {
    switch (store().ErrorState()) {
    case PurchaseUtility::ErrorStatus::PurchasingUnknown: return "購入したかも?";
    case PurchaseUtility::ErrorStatus::CompleteUnknown: return "完了できてないかも?";
    default: return "";
    }
}

void PurchaseTest::onLogin(bool isOk) {
    tell(isOk ? "ログイン成功" : "ログイン失敗", engine::whileAlive(*this, [this, isOk] { isLogin_ = isOk; }));
}

// A step a frame, until the player has closed the message. The store steps it even when the scene has gone.
engine::Routine PurchaseTest::gamePurchase(PurchaseUtility::ReceiptPtr) {
    const engine::Ref<PurchaseTest> self(this);
    const auto isClosed = std::make_shared<bool>(false);
    tell("ゲーム側の処理中等...", [isClosed] { *isClosed = true; });
    do co_yield PurchaseUtility::Step{false};
    while (!*isClosed && self);
    if (*isClosed) co_yield PurchaseUtility::Step{true};
}

void PurchaseTest::tell(const std::string& message, std::function<void()> closed) {
    if (!AppInfo::alart("", message, "ok", closed)) alert_ = {message, std::move(closed)};
}

bool PurchaseTest::showAlert() {
    if (!alert_) return false;
    Gui::label(alert_->message);
    if (Gui::button("ok", {Gui::minHeight(100)}))
        if (const auto closed = std::exchange(alert_, std::nullopt)->closed) closed();
    return true;
}

void PurchaseTest::immediateGui() {
    Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
    Gui::beginArea({32, 32, 256, 512});
    if (showAlert()) {
    } else if (isLogin_) {
        showStore();
    } else if (Gui::button("ログイン", {Gui::minHeight(100)})) {
        store().login({PRODUCT_ID1, PRODUCT_ID2}, engine::whileAlive(*this, [this](bool isOk) { onLogin(isOk); }));
    }
    Gui::endArea();
}

void PurchaseTest::showStore() {
    static constexpr const char *restoreStates[] = {"Ready", "Optional", "Required", "Error"},
                                *errorStates[] = {"None", "InvalidState", "PurchasingUnknown", "CompleteUnknown"};
    const auto button = [](const char* text) { return Gui::button(text, {Gui::minHeight(100)}); };
    const engine::Ref<PurchaseTest> self(this); // the store answers later
    Gui::label(base::format("IsRunning: {0}", store().IsRunning()));
    Gui::label(base::format("RestoreState: {0}", restoreStates[int(store().RestoreState())]));
    Gui::label(base::format("ErrorState: {0}", errorStates[int(store().ErrorState())]));
    if (button("購入"))
        store().purchase(
            PRODUCT_ID1,
            [self](bool isOk, const PurchaseUtility::ReceiptPtr&) {
                if (self) self->onPurchase(isOk);
            },
            [self](PurchaseUtility::ReceiptPtr receipt) {
                return self ? self->gamePurchase(receipt) : PurchaseUtility::defaultAppPurchaseProcedure(receipt);
            });
    if (button("ログアウト")) {
        store().logout();
        isLogin_ = false;
    }
    if (button("リストア"))
        store().restore(
            [self](bool isOk) {
                if (self) self->onRestore(isOk);
            },
            nullptr);
}

}

COMPONENT(Sandbox::PurchaseTest::PurchaseTest)
