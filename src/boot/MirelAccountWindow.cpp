/*
 * Takes a migration number and a password, sends them to the server and makes the account in the
 * answer the one this device uses. The decide button closes the window and starts a flow on the
 * parent, as the window itself is about to go. That flow stores the new token and ids, logs in and
 * tells the player how it went; on failure the stored account stays as it was. At the end it calls
 * the close callback or, for login status 2, holds the player at the version-up window.
 */
#include "boot/MirelAccountWindow.h"
#include "app/Configs.h"
#include "app/SessionKeeper.h"
#include "base/Convert.h"
#include "base/Text.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "boot/TitleUI.h"
#include "boot/VersionupWindow.h"
#include "engine/files/Preferences.h"
#include "engine/widgets/Button.h"
#include "net/webapi/Client.h"
#include "ui/controls/InputBox.h"
#include "ui/covers/LoadingMark.h"

namespace Title {

using Common::LoadingMarkPtr;
using engine::RectTransform;
using engine::Routine;
using Migrate = WebApi::Decoder::Api::Account::Migrate;
using Effect = Common::LoadingEffect::Type;

COMPONENT(MirelAccountWindow)

void MirelAccountWindow::fields(engine::Fields& f) {
    f("migrateNumber_", migrateNumber_);
    f("password_", password_);
    f("decideBtn_", decideBtn_);
    f("closeBtn_", closeBtn_);
}

void MirelAccountWindow::create(RectTransform* parent, Action closeCallback, Action migrateCallback,
                                ShowTerms showTermsWin) {
    // The back key does the same as the close button: it closes the window and calls
    // closeCallback.
    auto back = ResourcesSimpleWindow::closing(closeCallback);
    ResourcesSimpleWindow::create(parent, "jp/title/MirelAccountWindow", {}, back, false, false, [=](BodyBase* body) {
        static_cast<MirelAccountWindow*>(body)->setup(parent, closeCallback, migrateCallback, showTermsWin);
    });
}

// The number as people copy or type it: "１２３４－５６７８ ９０".
static std::string digitsOf(std::string_view text) {
    std::u16string digits;
    for (char16_t c : base::toUtf16(text)) {
        // These spaces, hyphens and dashes are dropped wherever they stand, a leading minus too.
        // Other characters stay and make the parse fail.
        if (std::u16string_view(u" \t\u3000-\u2010\u2011\u2012\u2013\u2212\u30fc\uff0d").find(c) !=
            std::u16string::npos)
            continue;
        // In UTF-16 a full-width digit is one unit and can be shifted: U+FF13 minus U+FF10 plus
        // '0' gives '3'. The sample above becomes 1234567890.
        digits += c >= u'\uff10' && c <= u'\uff19' ? char16_t(c - u'\uff10' + u'0') : c;
    }
    return base::toUtf8(digits);
}

void MirelAccountWindow::setup(RectTransform* parent, Action closeCallback, Action migrateCallback,
                               ShowTerms showTermsWin) {
    decideBtn_->onClick.add([=, this] {
        // Text that is no number is sent as 0.
        const int64_t number = base::tryParse<int64_t>(digitsOf(migrateNumber_->Text())).value_or(0);
        std::function<void()> resetInput;
        // Looked up while the window is still in the tree. The reference is tested again at the
        // call, since the title may be gone by then.
        if (auto* title = getInParent<TitleUI>())
            resetInput = [title = engine::Ref<TitleUI>(title)] {
                if (title) title->input().reset();
            };
        // Closes without its own sound, as "positive" follows, and without a callback, since
        // closeCallback waits for the end of the flow.
        close(nullptr, false);
        ResourcesSound::playSe("positive");
        migreateProcess(parent, closeCallback, migrateCallback, showTermsWin, number, password_->Text(), resetInput);
    });
    closeWith(*closeBtn_, closeCallback);
    confirmBy(decideBtn_);
}

// --- taking it over

namespace {

struct TakeOver : std::enable_shared_from_this<TakeOver> {
    engine::Ref<RectTransform> parent;
    std::function<void()> closeCallback, migrateCallback, resetInput;
    base::Value::Map request;

    engine::Stream<Migrate> ask() const;
    static bool store(const std::optional<Migrate>& answer);
    Routine message(const char* titleId, std::string textId);
    Routine run();
    static void insistOnStore(engine::Ref<RectTransform> parent);
};

engine::Stream<Migrate> TakeOver::ask() const {
    // The request is copied into the stream, so sending it doesn't need this object.
    return engine::Stream<Migrate>::create([request = request](engine::Observer<Migrate> observer) {
        auto send = [=](WebApi::Client& client) { client.migrate(request).subscribe(observer); };
        WebApi::Client::createQueue(send, WebApi::Client::QueueType::sequential);
        return engine::Subscription();
    });
}

// Status 0 is success. On anything else, no answer included, it returns before a setting is
// touched.
bool TakeOver::store(const std::optional<Migrate>& answer) {
    if (!answer || !*answer || answer->Result().Status() != 0) return false;
    auto account = answer->Result();
    Configs::setPlayerToken(account.Token().value_or(""), false);
    // Keeps the low 32 bits: the id 3000000000 is stored as -1294967296.
    Configs::setUserId(int(uint32_t(account.UserId())), false);
    Configs::setUserHashCode(account.Uh().value_or(""), false);
    engine::Preferences::save();
    return true;
}

// The text id is held by value, so it lasts as long as the routine. The title id is a bare pointer
// and must still be valid when the routine reads it.
Routine TakeOver::message(const char* titleId, std::string textId) {
    co_await ResourcesSimpleDialog::tell(parent, ResourcesSimpleDialog::getMessageStr(titleId),
                                         ResourcesSimpleDialog::getMessageStr(textId), true);
}

Routine TakeOver::run() {
    LoadingMarkPtr connecting = Common::showLoading(Effect::Connecting);
    if (!store(co_await ask().run())) {
        // The loading mark goes first, so that it doesn't stay up while the dialog waits for a
        // tap.
        connecting->end();
        co_await message("TITLE_MIREL_ACCOUNT_MIGRATE_FAILED", "TITLE_MIREL_ACCOUNT_MIGRATE_FAILED_DESC");
        if (closeCallback) closeCallback();
        co_return;
    }
    // Comes after store(), which has put the new token and ids in place.
    co_await loginAsNewAccount().run();
    auto keeper = ServiceLocator<Config::SessionKeeper>::Instance();
    if (!keeper->IsAgreeTerms) keeper->agreeTerms();
    if (migrateCallback) migrateCallback();
    connecting->end();
    co_await message("PREGAME_DIALOG_TITLE_CHECK", "TITLE_MIREL_ACCOUNT_MIGRATE_SUCCESS");

    const auto& login = ServiceLocator<Config::SessionKeeper>::Instance()->LoginResult;
    // With status 2 the title's input is reset and the player is held at insistOnStore(), so
    // closeCallback isn't called.
    if (login && login.MultiDeviceStatus() == 2) {
        if (resetInput) resetInput();
        insistOnStore(parent);
    } else if (closeCallback) {
        closeCallback();
    }
}

// Starts itself again each time the window's callback has run and the timer has passed, so it goes
// on until the parent ends, to which the timer is bound. It is static and carries its own
// reference, so it needs nothing of a TakeOver.
void TakeOver::insistOnStore(engine::Ref<RectTransform> parent) {
    VersionupWindow::createForce(parent, [parent] {
        LoadingMarkPtr clear = Common::showLoading(Effect::Clear);
        engine::timer(3).bindTo(parent).subscribe([=](int64_t) {
            clear->end();
            insistOnStore(parent);
        });
    });
}

}

// Uses only what it is handed, as the window that calls it is already closing.
void MirelAccountWindow::migreateProcess(RectTransform* parent, Action closeCallback, Action migrateCallback, ShowTerms,
                                         int64_t migrateNum, const std::string& password,
                                         std::function<void()> resetInput) {
    auto flow = std::make_shared<TakeOver>();
    flow->parent = parent;
    flow->closeCallback = std::move(closeCallback);
    flow->migrateCallback = std::move(migrateCallback);
    flow->resetInput = std::move(resetInput);
    flow->request = {{"migration_number", migrateNum}, {"password", password}};
    parent->start(flow->run());
}

}
