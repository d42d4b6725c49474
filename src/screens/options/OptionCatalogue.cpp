#include "screens/options/OptionCatalogue.h"
#include "app/Configs.h"
#include "battle/hud/KeyBindListWindow.h"
#include "platform/Bridge.h"
#include "platform/NetworkNative.h"

namespace Common::OptionWin {

using ScrollHolder::ElemInfo, ScrollHolder::Row;
using Type = ElemInfo::Type;
using Quality = Config::OptionParameters::QualityType;
using Buttons = std::vector<ElemInfo::ButtonSetting>;

static std::string text(const std::string& key) { return Configs::getMessageStr("OPTION_MSG_" + key); }

static void answer(const ElemInfo::Reply& reply, int value) {
    if (reply) reply(value);
}

// --- how options are shown

ElemInfo& Body::Catalogue::add(Type type, const char* caption, bool hasDetail) {
    const std::string key = std::string("LBL_") + caption;
    rows_.push_back(std::make_shared<ElemInfo>(type, text(key)));
    if (hasDetail) rows_.back()->detail = text(key + "_DETAIL");
    return *rows_.back();
}

void Body::Catalogue::folder(const char* caption, int id, void (Catalogue::*fill)()) {
    const bool isSandbox = id == FolderId::SANDBOX, isSet = options_.FolderId.value() & id;
    const bool isOpen = isSet != isSandbox;
    if (!rows_.empty()) rows_.push_back(std::make_shared<Info>(Type::Blank));
    Info& header = add(Type::Folder, caption);
    header.id = id;
    header.limit = {isOpen ? id : 0};
    header.onId = [&body = body_, isSandbox](int id) { isSandbox ? body.onFolderSandbox(id) : body.onFolder(id); };
    if (!isOpen) return;
    Info::beginFolder(id);
    (this->*fill)();
    Info::endFolder();
}

void Body::Catalogue::toggle(const char* caption, Options::Switch& option, bool hasDetail) {
    Info& row = add(Type::Switch, caption, hasDetail);
    row.id = option;
    row.onChange = [&option](int value, const Info::Reply& reply) {
        option = value != 0;
        answer(reply, value);
    };
}

void Body::Catalogue::skip(const char* caption, Options::Switch& isShown) {
    Info& row = add(Type::Switch, caption);
    row.id = !isShown;
    row.onChange = [&isShown](int value, const Info::Reply& reply) {
        isShown = value == 0;
        answer(reply, value);
    };
}

void Body::Catalogue::ask(const char* caption, bool isOn, Apply apply) {
    Info& row = add(Type::Switch, caption);
    row.id = isOn;
    row.onChange = [&body = body_, apply](int value, const Info::Reply& reply) { (body.*apply)(value, reply); };
}

void Body::Catalogue::frameRate(const char* caption, Options::Quality& option) {
    Info& row = add(Type::Switch, caption, true);
    row.id = option != Quality::Hi;
    row.onChange = [&option](int value, const Info::Reply& reply) {
        option = value ? Quality::Low : Quality::Hi;
        answer(reply, value);
    };
}

void Body::Catalogue::quality(const char* caption, Options::Quality& option) {
    Info& row = add(Type::SelectButton, caption);
    row.setting = {{2, text("BTN_QUALITY_HI")}, {1, text("BTN_QUALITY_AUTO")}, {0, text("BTN_QUALITY_LOW")}};
    row.id = option == Quality::Hi ? 2 : option == Quality::Auto || option == Quality::Mid ? 1 : 0;
    row.onChange = [&option](int value, const Info::Reply& reply) {
        option = value == 2 ? Quality::Hi : value == 1 ? Quality::Auto : Quality::Low;
        answer(reply, value);
    };
}

void Body::Catalogue::choice(const char* caption, Options::Integer& option, const Buttons& buttons, bool hasDetail) {
    Info& row = add(Type::SelectButton, caption, hasDetail);
    row.setting = buttons;
    row.id = option;
    row.onChange = [&option](int value, const Info::Reply& reply) {
        option = value;
        answer(reply, value);
    };
}

void Body::Catalogue::volume(const char* caption, Options::Number& volume, Options::Switch& isEnabled) {
    Info& row = add(Type::SliderAndSwitch, caption);
    row.slider = volume;
    row.id = isEnabled;
    row.onSlider = [&volume](float value) { volume = value; };
    row.onChange = [&isEnabled](int value, const Info::Reply&) { isEnabled = value != 0; };
}

void Body::Catalogue::button(const char* caption, Type type, void (Body::*action)()) {
    add(type, caption).onAction = [&body = body_, action] { (body.*action)(); };
}

// --- which there are

Body::Catalogue::Rows Body::Catalogue::rows(Mode mode) {
    rows_.clear();
    if (mode == Mode::Battle) {
        add(Type::Label, "SOUND");
        sound();
        rows_.push_back(std::make_shared<Info>(Type::Blank));
        add(Type::Label, "BATTLE");
        layout();
        cameraRange();
        toggle("BATTLE_AUTO_PROXIMITY_COMBAT", options_.IsAutoProximityCombat);
        toggle("BATTLE_TAP_TARGET_CHANGE", options_.IsTapTargetChange);
        damage();
        swipe();
        toggle("BATTLE_BUY_GEM_AT_CONTINUE", options_.IsBattleEnableBuyGemAtContinue);
        toggle("IS_BATTLE_BUTTON_MULTITAP_SUPPORT", options_.IsBattleButtonMultiTapSupport);
        toggle("IS_BATTLE_BUTTON_PRESSED_BEGIN_SUPPORT", options_.IsBattleButtonPressedBeginSupport);
        return std::move(rows_);
    }
    folder("SOUND", FolderId::SOUND, &Catalogue::sound);
    folder("GRAPHICS", FolderId::GRAPHIC, &Catalogue::graphics);
    folder("BATTLE", FolderId::BATTLE, &Catalogue::battle);
    folder("HOME", FolderId::HOME, &Catalogue::home);
    folder("SUGGEST", FolderId::SUGGEST, &Catalogue::suggestion);
    folder("DIALOG", FolderId::DIALOG, &Catalogue::dialogs);
    folder("SANDBOX", FolderId::SANDBOX, &Catalogue::sandbox);
    folder("OTHER", FolderId::OTHER, &Catalogue::other);
    rows_.push_back(std::make_shared<Info>(Type::Blank));
    button("INSTALL", Type::InstallButton, &Body::goInstall);
    button("ACOUNT", Type::AcountButton, &Body::acountSetting);
    button("TITLE", Type::TitleButton, &Body::goTitile);
    button("RESTORE", Type::RestoreButton, &Body::restorePurchase);
    return std::move(rows_);
}

void Body::Catalogue::sound() {
    volume("SOUND_BGM", options_.BgmVolume, options_.IsEnableBgm);
    volume("SOUND_SE", options_.SeVolume, options_.IsEnableSe);
    volume("SOUND_VOICE", options_.VoiceVolume, options_.IsEnableVoice);
}

void Body::Catalogue::graphics() {
    frameRate("GRAPHICS_HOME_FPS", options_.HomeFpsType);
    frameRate("GRAPHICS_BATTLE_FPS", options_.BattleFpsType);
    quality("GRAPHICS_HOME_RESOLUTION", options_.HomeResolutionType);
    quality("GRAPHICS_BATTLE_RESOLUTION", options_.BattleResolutionType);
    quality("GRAPHICS_ONLINE_RESOLUTION", options_.OnlineResolutionType);
    quality("GRAPHICS_HOME_QUALITY", options_.HomeQuality);
    quality("GRAPHICS_BATTLE_QUALITY", options_.BattleQuality);
    quality("GRAPHICS_ONLINE_QUALITY", options_.OnlineQuality);
    quality("POSTFILTER_QUALITY", options_.PostFilterType);
}

void Body::Catalogue::layout() {
    Info& row = add(Type::BattleUiCustom, "BATTLE_LAYOUT", true);
    row.setting = {{0, text("BTN_CTRL_RIGHT_HAND_1")},
                   {1, text("BTN_CTRL_RIGHT_HAND_2")},
                   {2, text("BTN_CTRL_LEFT_HAND_1")},
                   {3, text("BTN_CTRL_LEFT_HAND_2")},
                   {4, text("BTN_CTRL_CUSTOMIZE")}};
    row.id = getBattleUICustomId();
    row.onChange = [&body = body_](int value, const Info::Reply& reply) { body.setupBattleUICustom(value, reply); };
}
void Body::Catalogue::cameraRange() {
    choice(
        "BATTLE_CAMERA_RANGE", options_.BattleCameraSetting,
        {{2, text("BTN_CAMERA_RANGE_FAR")}, {1, text("BTN_CAMERA_RANGE_NORMAL")}, {0, text("BTN_CAMERA_RANGE_NEAR")}});
}
void Body::Catalogue::damage() {
    choice(
        "BATTLE_DAMAGE_SHOW_MODE", options_.BattleDamageShowMode,
        {{2, text("BTN_SHOW_DAMAGE_MODE_2")}, {1, text("BTN_SHOW_DAMAGE_MODE_1")}, {0, text("BTN_SHOW_DAMAGE_MODE_0")}},
        true);
}
void Body::Catalogue::swipe() {
    Info& row = add(Type::Slider, "BATTLE_SWIPE_SENSITIVITY");
    row.slider = options_.SwipeSensitivity;
    row.onSlider = [&option = options_.SwipeSensitivity](float value) { option = value; };
}

void Body::Catalogue::battle() {
    layout();
    cameraRange();
    ask("BATTLE_OPERATION_ASSIST", options_.IsBattleOperationAssistance, &Body::setIsBattleOperationAssistance);
    toggle("BATTLE_TARGET_CHANGE_BUTTON", options_.IsBattleEnableTargetChangeButton);
    toggle("BATTLE_AUTO_PROXIMITY_COMBAT", options_.IsAutoProximityCombat);
    toggle("BATTLE_TAP_TARGET_CHANGE", options_.IsTapTargetChange);
    damage();
    swipe();
    toggle("BATTLE_BUY_GEM_AT_CONTINUE", options_.IsBattleEnableBuyGemAtContinue);
    toggle("IS_BATTLE_BUTTON_MULTITAP_SUPPORT", options_.IsBattleButtonMultiTapSupport);
    toggle("IS_BATTLE_BUTTON_PRESSED_BEGIN_SUPPORT", options_.IsBattleButtonPressedBeginSupport);
}

void Body::Catalogue::home() {
    Info& count = add(Type::SelectNumber, "HOME_AVATAR_COUNT");
    count.id = options_.HomeAvatarCapacity;
    count.limit = {1, 3};
    count.onChange = [&option = options_.HomeAvatarCapacity](int value, const Info::Reply&) { option = value; };
    ask("HOME_MEMBER_SYNC", options_.HomePartySync, &Body::syncFavoParty);
    toggle("HOME_CLOSED_CAPTION", options_.HomeClosedCaption);
}

void Body::Catalogue::suggestion() {
    choice("SUGGEST_TARGET", options_.SuggestTarget,
           {{1, text("BTN_SUGGEST_TARGET_PERSON")}, {0, text("BTN_SUGGEST_TARGET_PARTY")}});
    toggle("SUGGEST_SEARCH_IN_EQUIP", options_.IsSuggestSearchInEquip);
    toggle("SUGGEST_CONFIRM", options_.IsSuggestConfirm);
}

void Body::Catalogue::dialogs() {
    skip("SMPL_GP_WIN", options_.IsShowGPWin);
    skip("SMPL_RW_WIN", options_.IsShowRewardWin);
    skip("DIALOG_OVERFLOW_GOLDANIM", options_.IsGoldAnimaOverflowWin);
    skip("DIALOG_OVERFLOW_SHELL", options_.IsShellOverflowWin);
}

void Body::Catalogue::sandbox() {
    toggle("BATTLE_FASTINPUT", options_.IsFastInputBattle);
    toggle("PRECEDE_INPUT_GEAR_SKILL", options_.IsPrecedeInputGearSkill, true);
    toggle("USE_ANALYZE_ORDER_REMAIN_NOTIFICATION", options_.IsAnalyzeNotification, true);
    toggle("COMPLETE_BATTLE_OPERATION", options_.IsCompleteBattleOperation, true);
    toggle("NEVER_SLEEP", options_.IsNeverSleep);
    toggle("USE_DEVICE_RESOLUTION", options_.IsUseDeviceResolution, true);
    toggle("USE_DEVICE_FRAME_RATE", options_.IsUseDeviceFrameRate, true);
    toggle("IS_TITLE_SOUND_MUTE", options_.IsTitleSoundMute);
    choice("FORCE_9X16", options_.IsForce9x16Mode,
           {{0, text("LBL_FORCE_9X16_NONE")}, {2, text("LBL_FORCE_9X16_SCENARIO")}, {1, text("LBL_FORCE_9X16_ALL")}},
           true);
    toggle("REVERSE_CAM_CTRL", options_.IsReverseCamCtrl);
    toggle("ENABLE_BATTLE_SNAPMODE", options_.IsEnableBtlSnapMode);
    toggle("ENABLE_MOUSEMODE", options_.IsEnableMouseMode, true);
    Info& keys = add(Type::PushButton, "KEYBIND");
    keys.setting = {{0, text("BTN_SETTING")}};
    keys.onAction = [&body = body_] { BattleUI::KeyBind::Edit::BindListWindow::show(body.texMngr_, nullptr); };
}

void Body::Catalogue::other() {
    ask("PURCHASE_NOTIFICAT", options_.IsPurchaseNotification, &Body::stopper);
    ask("PURCHASE_FAMILYSAFE", options_.IsFamilySafetyLock, &Body::familySafetyLock);
    ask("PUSH_NOTIFICAT", options_.IsPushNotification, &Body::pushNotify);
    toggle("TAP_EFFECT", options_.IsTapEffect);
    toggle("ASSET_UPDATE_CHECK", options_.IsAssetUpdateCheck);
    const bool isSignedIn = Platform::attempt([] { return NetworkNative::GoGooglePlayGamesIsSignedIn(); }, false, true);
    ask("GPLAY_LOGIN", isSignedIn, &Body::googlePlayLogin);
}

}
