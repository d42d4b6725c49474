/*
 * Carries out those option rows that need more than a stored value: calls to the server, the
 * platform's game service, the layout of the battle buttons and the ways to another scene. A row
 * calls its method with the new value and a reply, through which the method gives back the value
 * the row is to show. Where the server decides, the reply waits for its answer; local choices are
 * answered at once. Leaving the game first asks the player, then applies the options and changes
 * the scene one frame later.
 */
#include "app/Configs.h"
#include "app/Game.h"
#include "app/NextInstall.h"
#include "app/RestartSceneRoot.h"
#include "app/SceneChanger.h"
#include "battle/hud/editor/BuilderHandler.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/Unit.h"
#include "net/webapi/records/User.h"
#include "platform/NetworkNative.h"
#include "scenario/stage/TheaterStage.h"
#include "screens/home/SocialServiceUpdater.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/options/FamilySafetyWin.h"
#include "screens/options/OptionWin.h"
#include "screens/options/SelectMigrationWin.h"
#include "sound/Player.h"
#include "ui/covers/LoadingMark.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

// What rows of the option window do beside keeping a value.
namespace Common::OptionWin {

using engine::Unit;
using Sub::UI::SimpleWindow::SimpleDialog;
namespace Answers = WebApi::Decoder::Api;

static Singleton<Config::OptionParameters>::Pointer options() {
    return Singleton<Config::OptionParameters>::Instance();
}
static void answer(const Body::Reply& reply, int64_t value) {
    if (reply) reply(int(value));
}

// One level above Parent(), so that a dialog becomes its neighbour and not its child.
engine::RectTransform* Body::dialogRoot() const { return Parent()->transform()->parent()->object()->rect(); }

// --- what the server keeps

template <class Answer>
void Body::send(const engine::Stream<Answer>& call, std::function<void(const Answer&)> onAnswer) {
    // The delay keeps the answer back for at least the minimal loading time. It runs on the
    // unscaled clock and so doesn't depend on the speed of game time.
    call.delay(WAIT_MIN_SEC_LOADING, engine::Clock::Unscaled).bindTo(*this).subscribe(connecting(std::move(onAnswer)));
}

void Body::setIsBattleOperationAssistance(int value, const Reply& reply) {
    options()->IsBattleOperationAssistance = value != 0;
    send<Answers::User::SetControlType>(WebApi::Caller::api_user_set_control_type({{"control_type", value}}),
                                        [=](const auto&) { answer(reply, value); });
}

// The server's status decides, not the value that was asked for: option, reply and dialog all
// follow it. Asking for 1 and getting 0 leaves the option off and replies 0.
void Body::stopper(int value, const Reply& reply) {
    send<Answers::User::SetStopper>(
        WebApi::Caller::api_user_set_stopper({{"status", value}}), [=, this](const auto& result) {
            const int64_t status = result.Result().Status();
            options()->IsPurchaseNotification = status == 1;
            answer(reply, status);
            if (status == 1)
                SimpleDialog::tell({Configs::getMessageStr("OPTION_MSG_DIALOG_STOPPER_ON"), "", dialogRoot()});
        });
}

void Body::familySafetyLock(int value, const Reply& reply) {
    FamilySafetyWin::Body::createSetting(
        value == 1,
        [=](bool isLocked) {
            // Runs only after the server has accepted the change, so a closed window or a refusal
            // leaves the option as it was.
            options()->IsFamilySafetyLock = isLocked;
            answer(reply, isLocked);
        },
        dialogRoot());
}

void Body::pushNotify(int value, const Reply& reply) {
    // Lets go of the timer of an earlier change, which still holds the old status.
    registPushNotificationDisposable_ = nullptr;
    send<Answers::User::SetPushNotify>(
        WebApi::Caller::api_user_set_push_notify({{"status", value}}), [=, this](const auto& result) {
            const int64_t status = result.Result().Status();
            options()->IsPushNotification = status == 1;
            NetworkNative::createRegistrationId();
            // The token is registered a little after the registration id was requested, and the
            // reply doesn't wait for it. When notifications are off, the token is registered all
            // the same and unsubscribed right after, so the two calls must keep this order.
            registPushNotificationDisposable_ =
                engine::timer(1, engine::Clock::Unscaled).bindTo(*this).subscribe([status](int64_t) {
                    NetworkNative::registerNotificationToken();
                    if (status != 1) NetworkNative::unsubscribeNotification();
                });
            answer(reply, status);
        });
}

// The characters of home don't follow the party any more: they stay those who are in it now.
void Body::syncFavoParty(int value, const Reply& reply) {
    options()->HomePartySync = value != 0;
    answer(reply, value);
    // Switching on needs no more than the option. Only switching off fixes the party.
    if (value) return;
    using Mode = UserData::PlayerParty::Mode;
    auto& parties = UserStatus::Instance()->partySetting;
    const auto main = parties.getParty(Mode::Normal, 0);
    if (!main) return;
    // A copy, so that the favorite party is an object of its own beside the main one. It is in
    // place before the server is told.
    parties.addParty(Mode::Favorite, 0, main->copy());
    base::Value::Map slots;
    for (const auto& [slot, unit] : main->Units()) {
        const auto chara = unit ? unit->Character() : nullptr;
        // An empty slot is sent as "none" and not left out. With nobody in slot 2, the map holds
        // "2" with the unit_id "none".
        slots.set(std::to_string(slot), base::Value::map({{"unit_id", chara ? chara->CharaBaseId() : "none"}}));
    }
    WebApi::Caller::api_party_modify({{"party_type", "favorite"}, {"party_number", 0}, {"slots", base::Value(slots)}},
                                     connecting([](const Answers::Party::Modify&) {}));
}

// --- the platform's game service

void Body::googlePlayLogin(int value, const Reply& reply) {
    auto mark = showLoading(LoadingEffect::Type::Connecting);
    isCreateOptionItems_ = false; // the platform's own screen comes between
    (value ? SocialServiceUpdater::login() : SocialServiceUpdater::logout())
        .bindTo(*this)
        .subscribe([](const Unit&) {}, [mark](std::exception_ptr) { mark->end(); },
                   [=, this] {
                       mark->end();
                       // Raised before the reply, so that the reply already runs with the flag up.
                       isCreateOptionItems_ = true;
                       answer(reply, value);
                   });
}

void Body::restorePurchase() {
    auto mark = showLoading(LoadingEffect::Type::Connecting);
    // Both outcomes end here: the mark goes first, then the dialog opens with the text for an
    // error or for completion.
    const auto tell = [mark, this](const char* text) {
        mark->end();
        SimpleDialog::tell(
            {Configs::getMessageStr(text), Configs::getMessageStr("OPTION_MSG_LBL_RESTORE"), dialogRoot()});
    };
    // The store answers in silence, and only if there is something.
    SocialServiceUpdater::restorePurchase().bindTo(*this).subscribe(
        [](const Unit&) {}, [tell](std::exception_ptr) { tell("SYSTEM_MSG_ACCOUNT_LOGIN_ERROR_GOOGLE"); },
        [tell] { tell("OPTION_MSG_RESTORE_TOLD"); });
}

// --- the battle's buttons

int Body::getBattleUICustomId() {
    const auto o = options();
    if (o->IsBattleUIArrange) return 4;
    const int layout = o->BattleUILayout;
    return layout == 0 || layout == 1 ? layout * 2 + o->IsTapTargetBtnPos : 0;
}

void Body::setupBattleUICustom(int value, const Reply& reply) {
    const auto o = options();
    o->IsBattleUIArrange = value == 4;
    if (value == 4) {
        // Choosing 4 leaves the stored layout and position untouched. The reply below doesn't wait
        // for the builder; the rows are made anew when it calls back, provided this body is still
        // there.
        buiBuilder_->show(Game::TexManager(), dialogRoot(),
                          engine::whileAlive(*this, [this](int) { recreateItems(); }));
    } else {
        // The reverse of getBattleUICustomId: 3 gives layout 3 / 2 = 1 and position 3 % 2 = 1.
        // Values out of range are stored like 0.
        const int choice = value < 0 || value > 4 ? 0 : value;
        o->BattleUILayout = choice / 2;
        o->IsTapTargetBtnPos = choice % 2 == 1;
    }
    answer(reply, value);
}

// --- ways out of the game

void Body::leave(const char* title, const char* question, std::function<void()> prepare) {
    const auto go = [this, prepare] {
        // The options are applied here, while the body is still at hand; the step one frame later
        // captures only prepare.
        apply();
        ::Sound::Player::stopBGM(0.25f);
        // Not bound to the body, so it also runs if the window is gone by the next frame.
        engine::oneFrame().subscribe([prepare](const Unit&) {
            if (const auto home = Scenario::Home::HomeStageManager::InstanceOrNull()) {
                if (auto* stage = home->HomeCache().Stage()) stage->object()->setActive(false);
                home->stop();
            }
            // Has to come before the scene change, since it sets what the restart goes to.
            if (prepare) prepare();
            SceneChanger::process("restart", 0.25f);
        });
    };
    SimpleDialog::onYes(*this, {Configs::getMessageStr(question), Configs::getMessageStr(title), dialogRoot()}, go);
}

void Body::goInstall() {
    // The install type and the next scene are set only after the player has said yes, so a
    // declined question leaves both alone.
    leave("P_HOME_MSG_A_WIN_GOTO_INSTALL_TITLE", "P_HOME_MSG_A_WIN_GOTO_INSTALL_MSG", [] {
        NextInstall::setInstallType(NextInstall::InstallType::Diff);
        Restart::SceneRoot::NextSceneName_g = "install";
    });
}
void Body::goTitile() { leave("P_HOME_MSG_A_WIN_GOTO_TITLE_TITLE", "P_HOME_MSG_A_WIN_GOTO_TITLE_MSG", nullptr); }

// The migration window may outlive this one, so its callback is dropped once the body is gone.
void Body::acountSetting() {
    SelectMigrationWin::Body::show(engine::whileAlive(*this, [this](SelectMigrationWin::Body*) { recreateItems(); }));
}

}
