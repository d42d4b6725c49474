/*
 * Opens the platform's dialogs and longer jobs, and brings their answers back to the game. A
 * static call such as show() creates a scene object, stores the callback in it and asks the
 * Bridge; keepIf() then keeps the object waiting or removes it. The answer arrives through an
 * operation bound in fields(), and the handler takes the callback out, closes the object and runs
 * the callback last. open_g holds the open dialog of each kind and lets openAs() refuse a second.
 * The pen support stands apart: one object that stays and mirrors the pen's state.
 */
#include "platform/NativeDialog.h"
#include "base/Log.h"
#include "engine/Object.h"
#include "platform/AppCoreInfo.h"
#include "platform/Bridge.h"
#include <charconv>

using base::Value;
using Platform::Bridge;

COMPONENT(AppCoreInfoAlert)
COMPONENT(AppCoreInfoAppReview)
COMPONENT(AppCoreInfoDatePicker)
COMPONENT(AppCoreInfolLocalNotificationAuthorize)
COMPONENT(AppCoreInfoSaveGames)
COMPONENT(AppCoreInfoSNS)
COMPONENT(Hvc::AppCoreInfoAutoAppInstaller)
COMPONENT(AppCoreInfoSPenSupport)

namespace {

// The saved games live in another package, so their run() calls the Bridge without opens() or
// does().
const std::string package = "net.inc.halvec.appinfo.";

// False where the platform refuses or can't; the latter is logged.
bool opens(const char* type, const char* method, Bridge::Arguments arguments = {}) {
    return Platform::attempt(
        [&] { return Bridge::Instance().call(package + type, method, std::move(arguments)).asBool(); }, false, true);
}
// Unlike opens(), this ignores what the platform answers: true means only that the call went
// through.
bool does(const char* type, const char* method, Bridge::Arguments arguments = {}) {
    return Platform::attempt(
        [&] { return Bridge::Instance().call(package + type, method, std::move(arguments)), true; }, false, true);
}

// The whole text must be the number: "12" gives 12, while "12a", " 12", an empty text or a number
// too large for T gives nothing.
template <class T>
std::optional<T> numberIn(const std::string& text) {
    T number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

// Keyed by class. A closed kind keeps its key with a null value, and find() adds such an entry for
// a kind it hasn't met.
std::unordered_map<const engine::ClassInfo*, engine::Ref<NativeDialog>> open_g;

}

NativeDialog* NativeDialog::find(const engine::ClassInfo& type) { return open_g[&type]; }

// The cast needs a type derived from NativeDialog, which open<T>() has to ensure. The dialog is
// entered before the platform is asked, so a second call is refused from here on.
NativeDialog* NativeDialog::openAs(const engine::ClassInfo& type, const char* refusal) {
    if (find(type)) {
        base::logError(refusal);
        return nullptr;
    }
    auto* dialog = static_cast<NativeDialog*>(engine::Object::create(type.simpleName)->addComponent(type));
    open_g[&type] = dialog;
    return dialog;
}

// After false the dialog is destroyed, so the caller must not touch it again. The stored callback
// goes with it and is not run.
bool NativeDialog::keepIf(bool opened) {
    if (opened)
        object()->keepOverScenes();
    else
        close();
    return opened;
}

// The entry is cleared so that this kind can be opened again. The object is destroyed at once, so
// handlers move what they still need into locals before they call this.
void NativeDialog::close() {
    open_g[&classInfo()] = nullptr;
    engine::destroyNow(object());
}

// Keeps open_g in step where the object goes by another way than close().
void NativeDialog::destroyed() { open_g[&classInfo()] = nullptr; }

// --- Alert

void AppCoreInfoAlert::fields(engine::Fields& f) { f.operation<&AppCoreInfoAlert::resv>("resv", this); }

// Where this returns false, the callback is never run, whether another alert was open or the
// platform didn't show this one.
bool AppCoreInfoAlert::show(const std::string& title, const std::string& msg, const std::string& button,
                            std::function<void()> callback) {
    auto* alert = open<AppCoreInfoAlert>("Alertの多重起動禁止");
    if (!alert) return false;
    alert->callback_ = std::move(callback);
    return alert->keepIf(opens("Alert", "show", {title, msg, button}));
}

void AppCoreInfoAlert::close() {
    auto* alert = current<AppCoreInfoAlert>();
    if (!alert) return;
    does("Alert", "close");
    // resv() ignores its text, so the callback runs just as after a press of the button.
    alert->resv("");
}

void AppCoreInfoAlert::resv(const std::string&) {
    auto callback = std::exchange(callback_, nullptr);
    // Qualified, because plain close() is the static one of this class, which would call resv()
    // again without end. With the dialog gone first, the callback may open a new alert.
    NativeDialog::close();
    if (callback) callback();
}

// --- Review

void AppCoreInfoAppReview::fields(engine::Fields& f) {
    f.operation<&AppCoreInfoAppReview::onClickDialogButton>("onClickDialogButton", this);
}
void AppCoreInfoAppReview::initialize() { does("AppReview", "initialize"); }
void AppCoreInfoAppReview::resetAgreeState() { does("AppReview", "resetAgreeState"); }

bool AppCoreInfoAppReview::show(int days, int launches, int remindDays, const Texts& t,
                                std::function<void(int)> callback, bool ignoresConditions) {
    auto* review = open<AppCoreInfoAppReview>("レビュー誘導ダイアログの多重起動禁止");
    if (!review) return false;
    review->callback_ = std::move(callback);
    Bridge::Arguments texts{t.appId, t.title, t.message, t.accept, t.deny, t.later};
    if (ignoresConditions) return review->keepIf(opens("AppReview", "openReviewDialog", texts));
    // The conditional method takes the three numbers before the six texts, nine arguments in all;
    // the unconditional one takes the texts alone.
    texts.insert(texts.begin(), {Value(days), Value(launches), Value(remindDays)});
    return review->keepIf(opens("AppReview", "openReviewDialogIfMeetsConditions", texts));
}

void AppCoreInfoAppReview::onClickDialogButton(const std::string& button) {
    auto callback = std::exchange(callback_, nullptr);
    close();
    // "2" passes 2 to the callback. A text that isn't a number still closes the dialog, but the
    // callback isn't run.
    if (auto state = numberIn<int>(button); state && callback) callback(*state);
}

// --- Date picker

void AppCoreInfoDatePicker::fields(engine::Fields& f) {
    f.operation<&AppCoreInfoDatePicker::decide>("decide", this);
    f.operation<&AppCoreInfoDatePicker::cancel>("cancel", this);
}

bool AppCoreInfoDatePicker::show(const std::string& title, const std::string& decide, const std::string& cancel,
                                 Callback callback) {
    auto* picker = open<AppCoreInfoDatePicker>("日付入力の多重起動禁止");
    if (!picker) return false;
    picker->callback_ = std::move(callback);
    return picker->keepIf(opens("DatePicker", "show", {title, decide, cancel}));
}

// Lets the game answer in the user's place; without an open picker it does nothing.
void AppCoreInfoDatePicker::close(bool decided, const std::string& date) {
    if (auto* picker = current<AppCoreInfoDatePicker>()) picker->answer(decided, date);
}

void AppCoreInfoDatePicker::answer(bool decided, const std::string& date) {
    auto callback = std::exchange(callback_, nullptr);
    NativeDialog::close();
    if (callback) callback(decided, date);
}

void AppCoreInfoDatePicker::destroyed() {
    NativeDialog::destroyed();
    // Takes the platform's picker down too when the scene object goes, since nothing would be left
    // to receive its answer.
    does("DatePicker", "close");
}

// --- Notifications

void AppCoreInfolLocalNotificationAuthorize::fields(engine::Fields& f) {
    f.operation<&AppCoreInfolLocalNotificationAuthorize::decide>("decide", this);
    f.operation<&AppCoreInfolLocalNotificationAuthorize::cancel>("cancel", this);
}

bool AppCoreInfolLocalNotificationAuthorize::authorize(std::function<void(bool)> callback) {
    auto* dialog = open<AppCoreInfolLocalNotificationAuthorize>("LocalNotificationAuthorizeの多重起動禁止");
    if (!dialog) return false;
    dialog->callback_ = std::move(callback);
    // No keepIf() here: the dialog is closed at once, and the callback learns whether the setup
    // call went through. If decide() or cancel() came during that call, close() finds no dialog
    // and does nothing. A failed setup reaches the callback as false, while authorize() still
    // returns true.
    close(does("LocalNotification", "setup"));
    return true;
}

void AppCoreInfolLocalNotificationAuthorize::close(bool granted) {
    auto* dialog = current<AppCoreInfolLocalNotificationAuthorize>();
    if (!dialog) return;
    auto callback = std::exchange(dialog->callback_, nullptr);
    dialog->NativeDialog::close();
    if (callback) callback(granted);
}

// --- Saved games

void AppCoreInfoSaveGames::fields(engine::Fields& f) {
    f.operation<&AppCoreInfoSaveGames::save>("save", this);
    f.operation<&AppCoreInfoSaveGames::load>("load", this);
}

bool AppCoreInfoSaveGames::saveSaveGame(const std::string& key, const std::string& value, Callback callback) {
    base::log("saveSaveGame:start");
    return run("save", {key, value}, std::move(callback));
}
bool AppCoreInfoSaveGames::loadSaveGame(const std::string& key, Callback callback) {
    base::log("loadSaveGame:start");
    return run("load", {key}, std::move(callback));
}

// Saving and loading share one kind, so a load is refused while a save is still waiting, and the
// other way round.
bool AppCoreInfoSaveGames::run(const char* method, std::vector<std::string> texts, Callback callback) {
    auto* games = open<AppCoreInfoSaveGames>("AppCoreInfoSaveGamesの多重起動禁止");
    if (!games) return false; // no call either, or its answer would go to the one that is open
    games->callback_ = std::move(callback);
    Bridge::Arguments arguments(texts.begin(), texts.end());
    return games->keepIf(Platform::attempt(
        [&] { return Bridge::Instance().call("jp.trevok.libs.gms.SaveGames", method, arguments).asBool(); }, false,
        true));
}

void AppCoreInfoSaveGames::answer(const char* line, const std::string& result) {
    base::log(line);
    auto callback = std::exchange(callback_, nullptr);
    close();
    if (callback) callback(result);
}

// --- Social post

void AppCoreInfoSNS::fields(engine::Fields& f) {
    f.operation<&AppCoreInfoSNS::success>("success", this);
    f.operation<&AppCoreInfoSNS::cancel>("cancel", this);
    f.operation<&AppCoreInfoSNS::error>("error", this);
}

engine::Stream<bool> AppCoreInfoSNS::postSNS(const std::string& message, const std::string& hashTag,
                                             const std::string& image) {
    // The texts are captured by copy, because the post starts only when someone subscribes.
    return engine::Stream<bool>::create([=](engine::Observer<bool> observer) {
        post({message, hashTag, image}, observer);
        return engine::Subscription();
    });
}

// Needs exactly the three texts that postSNS() packs. Both ways to fail also reach the observer as
// an error, so postSNS() can ignore the result.
bool AppCoreInfoSNS::post(const std::vector<std::string>& texts, const engine::Observer<bool>& observer) {
    constexpr const char* refusal = "SNSへの投稿多重起動禁止";
    auto* sns = open<AppCoreInfoSNS>(refusal);
    if (!sns) return observer.fail(std::runtime_error(refusal)), false;
    sns->observer_ = observer;
    if (sns->keepIf(does("SNS", "postSNS", {texts[0], texts[1], texts[2]}))) return true;
    // Uses the parameter, as keepIf() has already destroyed the object that held the copy.
    observer.fail(std::runtime_error("error"));
    return false;
}

void AppCoreInfoSNS::answer(bool posted) {
    // Copied out before close() destroys this object; the subscriber hears of it once a new post
    // is possible again.
    auto observer = observer_;
    close();
    observer.next(posted);
}

void AppCoreInfoSNS::error(const std::string&) {
    auto observer = observer_;
    close();
    observer.fail(std::runtime_error("error"));
}

// --- Installer

namespace Hvc {

void AppCoreInfoAutoAppInstaller::fields(engine::Fields& f) {
    f.operation<&AppCoreInfoAutoAppInstaller::resv>("resv", this);
    f.operation<&AppCoreInfoAutoAppInstaller::ok>("ok", this);
    f.operation<&AppCoreInfoAutoAppInstaller::ng>("ng", this);
}

bool AppCoreInfoAutoAppInstaller::run(std::string address, std::function<void(int64_t)> progress,
                                      std::function<void(bool)> complete) {
    auto* installer = open<AppCoreInfoAutoAppInstaller>("インストーラーの多重起動禁止");
    if (!installer) return false;
    if (progress) progress(0);
    installer->progress_ = std::move(progress);
    // Copied, not moved, since a failed start below still has to call it. A refused second run, in
    // contrast, returns false without calling complete.
    installer->complete_ = complete;
    if (!address.starts_with("http")) address = "https://" + address;
    base::log("apk install: " + address);
    if (installer->keepIf(opens("AutoAppInstaller", "run", {address}))) return true;
    if (complete) complete(false);
    return false;
}

void AppCoreInfoAutoAppInstaller::resv(const std::string& text) {
    // Progress may come many times, so the dialog stays open here; only ok() and ng() end it. Text
    // that isn't a whole number is skipped.
    if (auto progress = numberIn<int64_t>(text); progress && progress_) progress_(*progress);
}

void AppCoreInfoAutoAppInstaller::end(bool installed) {
    auto complete = std::exchange(complete_, nullptr);
    close();
    if (complete) complete(installed);
}

}

// --- Pen

namespace {
engine::Ref<AppCoreInfoSPenSupport> pen_g;
}

void AppCoreInfoSPenSupport::fields(engine::Fields& f) { f.operation<&AppCoreInfoSPenSupport::resv>("resv", this); }

AppCoreInfoSPenSupport* AppCoreInfoSPenSupport::Instance() {
    if (!Hvc::AppCoreInfo::isSPenSupported()) return nullptr;
    // Created at the first request on a device that supports the pen, and reads the state at once
    // so that it doesn't start from the default false.
    if (!pen_g) {
        engine::Object* object = engine::Object::create("AppCoreInfoSPenSupport");
        object->keepOverScenes();
        pen_g = object->add<AppCoreInfoSPenSupport>();
        pen_g->setHidden(true);
        pen_g->readState();
    }
    return pen_g;
}

// Doesn't create the object, so this stays false until Instance() or Receiver() has done so.
bool AppCoreInfoSPenSupport::IsPenActive() { return pen_g && pen_g->isPenActive_; }
// Replaces the earlier receiver, and isn't told the present state until the next message. Without
// pen support the function is dropped.
void AppCoreInfoSPenSupport::Receiver(ReceiverFunction function) {
    if (auto* pen = Instance()) pen->receiver_ = std::move(function);
}
void AppCoreInfoSPenSupport::readState() { isPenActive_ = Hvc::AppCoreInfo::isSPenActive(); }
void AppCoreInfoSPenSupport::enabled() { readState(); }
void AppCoreInfoSPenSupport::appPause(bool paused) {
    // The pen may have changed while the app was paused. The state is read again, but the receiver
    // isn't called.
    if (!paused) readState();
}

// "true" means that the pen is not active.
void AppCoreInfoSPenSupport::resv(const std::string& text) {
    if (text == "true" || text == "True") isPenActive_ = false;
    if (text == "false" || text == "False") isPenActive_ = true;
    // Called for each message, even where the state is unchanged or the text was neither of the
    // two words.
    if (receiver_) receiver_(isPenActive_);
}
