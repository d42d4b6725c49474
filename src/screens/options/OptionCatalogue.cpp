/*
 * Builds the list of rows for the option window, each with its caption, its present value and the
 * handler for a change. rows picks the contents by mode: a flat, short list in battle, otherwise
 * folders followed by the buttons. The helpers in the first half each make one kind of row, and
 * the second half says which options use them. Handlers either write straight to the option or
 * pass the change to a method of the body. Values are read while building, so a row shows an
 * option as it was at that moment.
 */
#include "screens/options/OptionCatalogue.h"
#include "app/Configs.h"
#include "battle/hud/buttons/KeyBindListWindow.h"
#include "platform/Bridge.h"
#include "platform/NetworkNative.h"

namespace Common::OptionWin {

using ScrollHolder::ElemInfo, ScrollHolder::Row;
using Type = ElemInfo::Type;
using Quality = Config::OptionParameters::QualityType;
using Buttons = std::vector<ElemInfo::ButtonSetting>;

static void answer(const ElemInfo::Reply& reply, int value) {
    if (reply) reply(value);
}

// --- how options are shown

ElemInfo& Body::Catalogue::add(Type type, const char* caption, bool hasDetail) {
    // The row is held by a shared pointer, so the reference returned stays good when rows_ grows
    // and callers can go on filling it in.
    rows_.push_back(std::make_shared<ElemInfo>(type, Configs::getMessageStr(caption)));
    // The detail text is found by the caption's own key: OPTION_MSG_LBL_FORCE_9X16 needs
    // OPTION_MSG_LBL_FORCE_9X16_DETAIL beside it. Pass hasDetail only where such a message exists.
    if (hasDetail) rows_.back()->detail = Configs::getMessageStr(std::string(caption) + "_DETAIL");
    return *rows_.back();
}

// Adds a folder's header and, if it is open, its contents. One option holds a bit for each folder,
// and a set bit means open, except for SANDBOX, where it means closed. With only the bit of BATTLE
// set, BATTLE and SANDBOX are open and the others closed.
void Body::Catalogue::folder(const char* caption, int id, void (Catalogue::*fill)()) {
    const bool isSandbox = id == FolderId::SANDBOX, isSet = options_.FolderId.value() & id;
    const bool isOpen = isSet != isSandbox;
    // Sets folders apart, but puts no gap above the first row.
    if (!rows_.empty()) rows_.push_back(std::make_shared<Info>(Type::Blank));
    Info& header = add(Type::Folder, caption);
    header.id = id;
    // The header carries its own id as limit while open and 0 while closed.
    header.limit = {isOpen ? id : 0};
    // Captures the body and not the catalogue, so the handler doesn't need the catalogue
    // afterwards. SANDBOX has a handler of its own because its bit is read the other way round.
    header.onId = [&body = body_, isSandbox](int id) { isSandbox ? body.onFolderSandbox(id) : body.onFolder(id); };
    // The contents of a closed folder aren't built at all, so none of their values are read
    // either.
    if (!isOpen) return;
    // Everything fill adds has to lie between these two calls; keep them paired.
    Info::beginFolder(id);
    (this->*fill)();
    Info::endFolder();
}

// A plain switch that needs nobody's consent: it stores the value and replies with it at once. The
// handler holds a reference to the option itself, so the options must live as long as the rows.
void Body::Catalogue::toggle(const char* caption, Options::Switch& option, bool hasDetail) {
    Info& row = add(Type::Switch, caption, hasDetail);
    row.id = option;
    row.onChange = [&option](int value, const Info::Reply& reply) {
        option = value != 0;
        answer(reply, value);
    };
}

// A switch turned round: the row is on when the dialog is not shown. With isShown true the row
// starts at 0, and switching it to 1 stores false.
void Body::Catalogue::skip(const char* caption, Options::Switch& isShown) {
    Info& row = add(Type::Switch, caption);
    row.id = !isShown;
    row.onChange = [&isShown](int value, const Info::Reply& reply) {
        isShown = value == 0;
        answer(reply, value);
    };
}

// A switch whose change the body carries out. Nothing is stored here: the method given as apply
// sets the option and decides when, and with which value, the row gets its reply.
void Body::Catalogue::ask(const char* caption, bool isOn, Apply apply) {
    Info& row = add(Type::Switch, caption);
    row.id = isOn;
    row.onChange = [&body = body_, apply](int value, const Info::Reply& reply) { (body.*apply)(value, reply); };
}

// The switch is on for the lower rate: Hi shows as 0, anything else as 1. Switching it on stores
// Low, and off stores Hi.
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
    row.setting = {{2, Configs::getMessageStr("OPTION_MSG_BTN_QUALITY_HI")},
                   {1, Configs::getMessageStr("OPTION_MSG_BTN_QUALITY_AUTO")},
                   {0, Configs::getMessageStr("OPTION_MSG_BTN_QUALITY_LOW")}};
    // Four stored qualities share three buttons. Mid is shown under the Auto button, and pressing
    // that button stores Auto, so Mid can be read here but isn't written.
    row.id = option == Quality::Hi ? 2 : option == Quality::Auto || option == Quality::Mid ? 1 : 0;
    row.onChange = [&option](int value, const Info::Reply& reply) {
        option = value == 2 ? Quality::Hi : value == 1 ? Quality::Auto : Quality::Low;
        answer(reply, value);
    };
}

// The button's number is itself what gets stored, so the numbers in buttons must be the values the
// option knows. Their order in the list is independent of that.
void Body::Catalogue::choice(const char* caption, Options::Integer& option, const Buttons& buttons, bool hasDetail) {
    Info& row = add(Type::SelectButton, caption, hasDetail);
    row.setting = buttons;
    row.id = option;
    row.onChange = [&option](int value, const Info::Reply& reply) {
        option = value;
        answer(reply, value);
    };
}

// One row for two options: the slider writes the volume and the switch turns the sound on or off.
// Muting therefore keeps the volume. The reply isn't used here.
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
    // The list is moved out at the end, which leaves rows_ in an unspecified state, so it has to
    // be cleared before the next use.
    rows_.clear();
    // In battle there are no folders and no buttons that lead out of the game. The operation
    // assistance and the target change button are missing as well, though the battle folder below
    // has them; a new battle option has to be added in both places if both are to show it.
    if (mode == Mode::Battle) {
        add(Type::Label, "OPTION_MSG_LBL_SOUND");
        sound();
        rows_.push_back(std::make_shared<Info>(Type::Blank));
        add(Type::Label, "OPTION_MSG_LBL_BATTLE");
        layout();
        cameraRange();
        toggle("OPTION_MSG_LBL_BATTLE_AUTO_PROXIMITY_COMBAT", options_.IsAutoProximityCombat);
        toggle("OPTION_MSG_LBL_BATTLE_TAP_TARGET_CHANGE", options_.IsTapTargetChange);
        damage();
        swipe();
        toggle("OPTION_MSG_LBL_BATTLE_BUY_GEM_AT_CONTINUE", options_.IsBattleEnableBuyGemAtContinue);
        toggle("OPTION_MSG_LBL_IS_BATTLE_BUTTON_MULTITAP_SUPPORT", options_.IsBattleButtonMultiTapSupport);
        toggle("OPTION_MSG_LBL_IS_BATTLE_BUTTON_PRESSED_BEGIN_SUPPORT", options_.IsBattleButtonPressedBeginSupport);
        return std::move(rows_);
    }
    folder("OPTION_MSG_LBL_SOUND", FolderId::SOUND, &Catalogue::sound);
    folder("OPTION_MSG_LBL_GRAPHICS", FolderId::GRAPHIC, &Catalogue::graphics);
    folder("OPTION_MSG_LBL_BATTLE", FolderId::BATTLE, &Catalogue::battle);
    folder("OPTION_MSG_LBL_HOME", FolderId::HOME, &Catalogue::home);
    folder("OPTION_MSG_LBL_SUGGEST", FolderId::SUGGEST, &Catalogue::suggestion);
    folder("OPTION_MSG_LBL_DIALOG", FolderId::DIALOG, &Catalogue::dialogs);
    folder("OPTION_MSG_LBL_SANDBOX", FolderId::SANDBOX, &Catalogue::sandbox);
    folder("OPTION_MSG_LBL_OTHER", FolderId::OTHER, &Catalogue::other);
    // From here on the rows stand outside the folders and are present whichever of those are open.
    rows_.push_back(std::make_shared<Info>(Type::Blank));
    button("OPTION_MSG_LBL_INSTALL", Type::InstallButton, &Body::goInstall);
    button("OPTION_MSG_LBL_ACOUNT", Type::AcountButton, &Body::acountSetting);
    button("OPTION_MSG_LBL_TITLE", Type::TitleButton, &Body::goTitile);
    button("OPTION_MSG_LBL_RESTORE", Type::RestoreButton, &Body::restorePurchase);
    return std::move(rows_);
}

void Body::Catalogue::sound() {
    volume("OPTION_MSG_LBL_SOUND_BGM", options_.BgmVolume, options_.IsEnableBgm);
    volume("OPTION_MSG_LBL_SOUND_SE", options_.SeVolume, options_.IsEnableSe);
    volume("OPTION_MSG_LBL_SOUND_VOICE", options_.VoiceVolume, options_.IsEnableVoice);
}

void Body::Catalogue::graphics() {
    frameRate("OPTION_MSG_LBL_GRAPHICS_HOME_FPS", options_.HomeFpsType);
    frameRate("OPTION_MSG_LBL_GRAPHICS_BATTLE_FPS", options_.BattleFpsType);
    quality("OPTION_MSG_LBL_GRAPHICS_HOME_RESOLUTION", options_.HomeResolutionType);
    quality("OPTION_MSG_LBL_GRAPHICS_BATTLE_RESOLUTION", options_.BattleResolutionType);
    quality("OPTION_MSG_LBL_GRAPHICS_ONLINE_RESOLUTION", options_.OnlineResolutionType);
    quality("OPTION_MSG_LBL_GRAPHICS_HOME_QUALITY", options_.HomeQuality);
    quality("OPTION_MSG_LBL_GRAPHICS_BATTLE_QUALITY", options_.BattleQuality);
    quality("OPTION_MSG_LBL_GRAPHICS_ONLINE_QUALITY", options_.OnlineQuality);
    quality("OPTION_MSG_LBL_POSTFILTER_QUALITY", options_.PostFilterType);
}

// Five buttons for three options. The body joins them into the id shown here and takes them apart
// again on a change, so the numbers 0 to 4 have to agree with getBattleUICustomId and
// setupBattleUICustom. Left hand 1, for example, is id 2: layout 1 without the target button's
// position.
void Body::Catalogue::layout() {
    Info& row = add(Type::BattleUiCustom, "OPTION_MSG_LBL_BATTLE_LAYOUT", true);
    row.setting = {{0, Configs::getMessageStr("OPTION_MSG_BTN_CTRL_RIGHT_HAND_1")},
                   {1, Configs::getMessageStr("OPTION_MSG_BTN_CTRL_RIGHT_HAND_2")},
                   {2, Configs::getMessageStr("OPTION_MSG_BTN_CTRL_LEFT_HAND_1")},
                   {3, Configs::getMessageStr("OPTION_MSG_BTN_CTRL_LEFT_HAND_2")},
                   {4, Configs::getMessageStr("OPTION_MSG_BTN_CTRL_CUSTOMIZE")}};
    row.id = getBattleUICustomId();
    row.onChange = [&body = body_](int value, const Info::Reply& reply) { body.setupBattleUICustom(value, reply); };
}
void Body::Catalogue::cameraRange() {
    choice("OPTION_MSG_LBL_BATTLE_CAMERA_RANGE", options_.BattleCameraSetting,
           {{2, Configs::getMessageStr("OPTION_MSG_BTN_CAMERA_RANGE_FAR")},
            {1, Configs::getMessageStr("OPTION_MSG_BTN_CAMERA_RANGE_NORMAL")},
            {0, Configs::getMessageStr("OPTION_MSG_BTN_CAMERA_RANGE_NEAR")}});
}
void Body::Catalogue::damage() {
    choice("OPTION_MSG_LBL_BATTLE_DAMAGE_SHOW_MODE", options_.BattleDamageShowMode,
           {{2, Configs::getMessageStr("OPTION_MSG_BTN_SHOW_DAMAGE_MODE_2")},
            {1, Configs::getMessageStr("OPTION_MSG_BTN_SHOW_DAMAGE_MODE_1")},
            {0, Configs::getMessageStr("OPTION_MSG_BTN_SHOW_DAMAGE_MODE_0")}},
           true);
}
// The slider's value is stored as it comes, without scaling, and no reply is given.
void Body::Catalogue::swipe() {
    Info& row = add(Type::Slider, "OPTION_MSG_LBL_BATTLE_SWIPE_SENSITIVITY");
    row.slider = options_.SwipeSensitivity;
    row.onSlider = [&option = options_.SwipeSensitivity](float value) { option = value; };
}

void Body::Catalogue::battle() {
    layout();
    cameraRange();
    // Goes through the body because the server is told of this one too, unlike the switches around
    // it.
    ask("OPTION_MSG_LBL_BATTLE_OPERATION_ASSIST", options_.IsBattleOperationAssistance,
        &Body::setIsBattleOperationAssistance);
    toggle("OPTION_MSG_LBL_BATTLE_TARGET_CHANGE_BUTTON", options_.IsBattleEnableTargetChangeButton);
    toggle("OPTION_MSG_LBL_BATTLE_AUTO_PROXIMITY_COMBAT", options_.IsAutoProximityCombat);
    toggle("OPTION_MSG_LBL_BATTLE_TAP_TARGET_CHANGE", options_.IsTapTargetChange);
    damage();
    swipe();
    toggle("OPTION_MSG_LBL_BATTLE_BUY_GEM_AT_CONTINUE", options_.IsBattleEnableBuyGemAtContinue);
    toggle("OPTION_MSG_LBL_IS_BATTLE_BUTTON_MULTITAP_SUPPORT", options_.IsBattleButtonMultiTapSupport);
    toggle("OPTION_MSG_LBL_IS_BATTLE_BUTTON_PRESSED_BEGIN_SUPPORT", options_.IsBattleButtonPressedBeginSupport);
}

void Body::Catalogue::home() {
    Info& count = add(Type::SelectNumber, "OPTION_MSG_LBL_HOME_AVATAR_COUNT");
    count.id = options_.HomeAvatarCapacity;
    // For this type limit gives the smallest and largest number, not a folder's id. The handler
    // stores what it gets without checking it against them.
    count.limit = {1, 3};
    count.onChange = [&option = options_.HomeAvatarCapacity](int value, const Info::Reply&) { option = value; };
    // Goes through the body because switching it off also copies the present party.
    ask("OPTION_MSG_LBL_HOME_MEMBER_SYNC", options_.HomePartySync, &Body::syncFavoParty);
    toggle("OPTION_MSG_LBL_HOME_CLOSED_CAPTION", options_.HomeClosedCaption);
}

void Body::Catalogue::suggestion() {
    choice("OPTION_MSG_LBL_SUGGEST_TARGET", options_.SuggestTarget,
           {{1, Configs::getMessageStr("OPTION_MSG_BTN_SUGGEST_TARGET_PERSON")},
            {0, Configs::getMessageStr("OPTION_MSG_BTN_SUGGEST_TARGET_PARTY")}});
    toggle("OPTION_MSG_LBL_SUGGEST_SEARCH_IN_EQUIP", options_.IsSuggestSearchInEquip);
    toggle("OPTION_MSG_LBL_SUGGEST_CONFIRM", options_.IsSuggestConfirm);
}

// These rows use skip, so a switch that is on means the window stays away, the reverse of the
// option behind it.
void Body::Catalogue::dialogs() {
    skip("OPTION_MSG_LBL_SMPL_GP_WIN", options_.IsShowGPWin);
    skip("OPTION_MSG_LBL_SMPL_RW_WIN", options_.IsShowRewardWin);
    skip("OPTION_MSG_LBL_DIALOG_OVERFLOW_GOLDANIM", options_.IsGoldAnimaOverflowWin);
    skip("OPTION_MSG_LBL_DIALOG_OVERFLOW_SHELL", options_.IsShellOverflowWin);
}

void Body::Catalogue::sandbox() {
    toggle("OPTION_MSG_LBL_BATTLE_FASTINPUT", options_.IsFastInputBattle);
    toggle("OPTION_MSG_LBL_PRECEDE_INPUT_GEAR_SKILL", options_.IsPrecedeInputGearSkill, true);
    toggle("OPTION_MSG_LBL_USE_ANALYZE_ORDER_REMAIN_NOTIFICATION", options_.IsAnalyzeNotification, true);
    toggle("OPTION_MSG_LBL_COMPLETE_BATTLE_OPERATION", options_.IsCompleteBattleOperation, true);
    toggle("OPTION_MSG_LBL_NEVER_SLEEP", options_.IsNeverSleep);
    toggle("OPTION_MSG_LBL_USE_DEVICE_RESOLUTION", options_.IsUseDeviceResolution, true);
    toggle("OPTION_MSG_LBL_USE_DEVICE_FRAME_RATE", options_.IsUseDeviceFrameRate, true);
    toggle("OPTION_MSG_LBL_IS_TITLE_SOUND_MUTE", options_.IsTitleSoundMute);
    // In spite of its name the option holds a number with three settings. The buttons run none,
    // scenario, all, which is 0, 2, 1 in stored values; sorting the numbers would change the order
    // on screen.
    choice("OPTION_MSG_LBL_FORCE_9X16", options_.IsForce9x16Mode,
           {{0, Configs::getMessageStr("OPTION_MSG_LBL_FORCE_9X16_NONE")},
            {2, Configs::getMessageStr("OPTION_MSG_LBL_FORCE_9X16_SCENARIO")},
            {1, Configs::getMessageStr("OPTION_MSG_LBL_FORCE_9X16_ALL")}},
           true);
    toggle("OPTION_MSG_LBL_REVERSE_CAM_CTRL", options_.IsReverseCamCtrl);
    toggle("OPTION_MSG_LBL_ENABLE_BATTLE_SNAPMODE", options_.IsEnableBtlSnapMode);
    toggle("OPTION_MSG_LBL_ENABLE_MOUSEMODE", options_.IsEnableMouseMode, true);
    Info& keys = add(Type::PushButton, "OPTION_MSG_LBL_KEYBIND");
    keys.setting = {{0, Configs::getMessageStr("OPTION_MSG_BTN_SETTING")}};
    // Opens a window and changes no option itself, so the row has onAction and no onChange.
    keys.onAction = [&body = body_] { BattleUI::KeyBind::Edit::BindListWindow::show(body.texMngr_, nullptr); };
}

// The first three rows are decided by the server and may end up with another value than the one
// tapped, so they go through the body. The two toggles after them are purely local.
void Body::Catalogue::other() {
    ask("OPTION_MSG_LBL_PURCHASE_NOTIFICAT", options_.IsPurchaseNotification, &Body::stopper);
    ask("OPTION_MSG_LBL_PURCHASE_FAMILYSAFE", options_.IsFamilySafetyLock, &Body::familySafetyLock);
    ask("OPTION_MSG_LBL_PUSH_NOTIFICAT", options_.IsPushNotification, &Body::pushNotify);
    toggle("OPTION_MSG_LBL_TAP_EFFECT", options_.IsTapEffect);
    toggle("OPTION_MSG_LBL_ASSET_UPDATE_CHECK", options_.IsAssetUpdateCheck);
    // The sign-in state isn't kept among the options but asked of the platform each time this
    // folder is built open.
    const bool isSignedIn = Platform::attempt([] { return NetworkNative::GoGooglePlayGamesIsSignedIn(); }, false, true);
    ask("OPTION_MSG_LBL_GPLAY_LOGIN", isSignedIn, &Body::googlePlayLogin);
}

}
