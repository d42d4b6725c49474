/*
 * Draws the developers' start panel anew on each GUI call: an info bar, then areas for login,
 * servers and settings. `onGUIImpl` picks the layout, calls the drawing methods in turn and
 * returns true once a login was started. The settings live in `Configs`, which the buttons read
 * and write directly; the panel itself holds scroll positions, the typed debug id and the state of
 * a download. While an installer runs, the info bar alone is drawn.
 */
#include "app/AppInfo.h"
#include "app/BootLogin.h"
#include "app/Configs.h"
#include "assets/AssetInstaller2.h"
#include "base/Format.h"
#include "core/DefaultGUI.h"
#include "engine/machine/Device.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"
#include "net/webapi/DestinationReceptorBase.h"

// The panel at which builds for developers begin.
namespace Boot {

using engine::Gui;
using engine::GuiOptions;
using engine::Rect;

// Login, servers, settings; on a wide screen, and on an upright one.
static constexpr Rect layout_g[2][3] = {{{10, 30, 240, 420}, {260, 30, 240, 420}, {510, 30, 200, 420}},
                                        {{0, 26, 230, 380}, {240, 26, 230, 680}, {0, 406, 230, 300}}};

static bool button(const std::string& text, float minHeight = 40) {
    return Gui::button(text, GuiOptions{Gui::minHeight(minHeight)});
}

bool Login::onGUIImpl(Observer observer) {
    if (!showDebugMenu_) return false;
    const engine::Vector2 screen = Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
    onGUIInfo({0, 0, screen.x, 24});
    if (isInstallerRunnning_) return false;
    // A square screen counts as wide.
    const Rect* layout = layout_g[screen.x >= screen.y ? 0 : 1];
    // After a start the server and setting areas are left out of this pass, so none of their
    // buttons can act in it.
    if (onLoginGUI(layout[0], observer)) return true;
    Gui::beginArea(layout[1]);
    // The panel holds a copy of the id, so it fetches it again when the receptor's GUI returns
    // true; otherwise the text field would keep the former one.
    if (Configs::DestinationReceptor()->onDebugGUI()) DebugLoginId = Configs::DebugLoginId();
    Gui::endArea();
    onCoreSettingGUI(layout[2]);
    return false;
}

void Login::onGUIInfo(Rect place) {
    std::string text = Ver + " rev." + Rev;
    if (isInstallerRunnning_) text += " download: " + std::to_string(progress_) + " byte";
    text += " GPU: " + engine::device().graphics;
    text += base::format(" s({0},{1})", engine::Screen::width(), engine::Screen::height());
    Gui::box(place, text);
}

bool Login::onLoginGUI(Rect place, Observer observer) {
    bool isStarted = false;
    Gui::beginArea(place);
    loginScroll_ = Gui::beginScrollView(loginScroll_);
    // At most ten stars: a token of 64 characters shows 10, one of 3 shows 3. The text itself
    // stays off the screen.
    const std::string stars(std::min<size_t>(Configs::PlayerToken().size(), 10), '*');
    if (button("Login \nLoginId: '" + stars + "'")) {
        login(observer, "");
        // Noted and not returned at once, because the scroll view and the area opened above must
        // still be closed.
        isStarted = true;
    }
    Gui::space(20);
    if (button("^ Remove LoginId")) {
        // `false` makes these lasting changes: they reach the storage of the current environment
        // as well as memory.
        Configs::setPlayerToken("", false);
        Configs::setUserId(0, false);
        Configs::setUserHashCode("", false);
    }
    Gui::space(10);
    DebugLoginId = Gui::textField(DebugLoginId);
    if (button("Debug Login \nDebug LoginId: '" + DebugLoginId + "'", 64)) {
        // Typed text may hold line breaks: "ab\r\n" becomes "ab", and line breaks alone become an
        // empty id, which starts no login.
        std::erase_if(DebugLoginId, [](char c) { return c == '\r' || c == '\n'; });
        if (!DebugLoginId.empty()) {
            login(observer, DebugLoginId);
            isStarted = true;
        }
    }
    if (button("キャッシュクリア")) IO::AssetInstaller2::uninstall();
    Gui::space(10);
    if (button("ローカル情報全削除")) {
        IO::AssetInstaller2::uninstall();
        AppInfo::clearAllPrefs();
        Configs::setPlayerToken("", false);
        // Reads the account and the language again, so that memory follows what the storage holds
        // now.
        Configs::loadPerfs();
    }
    if (!AppInfo::IsRelease()) {
        Gui::space(10);
        // The button is drawn in either case, but a press counts only for an address that ends in
        // ".apk". Both callbacks hold the panel through `shared_from_this`, so it stays alive as
        // long as the installer keeps them. The last one lowers the flag, which brings the other
        // areas back.
        if (button("apkの更新\n") && Configs::AppURL().ends_with(".apk"))
            isInstallerRunnning_ = AppInfo::installApp(
                Configs::AppURL(), [self = shared_from_this()](int64_t bytes) { self->progress_ = bytes; },
                [self = shared_from_this()](bool) { self->isInstallerRunnning_ = false; });
        Gui::textArea(Configs::AppURL());
    }
    Gui::space(20);
    Gui::endScrollView();
    Gui::endArea();
    return isStarted;
}

void Login::onCoreSettingGUI(Rect place) {
    Gui::beginArea(place);
    settingScroll_ = Gui::beginScrollView(settingScroll_);
    // The label shows the present state and a press sets the opposite. One name can serve for both
    // getter and setter, since the pointer types pick the overload.
    auto toggle = [](const char* label, const char* on, const char* off, bool (*get)(), void (*set)(bool)) {
        if (button(label + std::string(get() ? on : off))) set(!get());
    };
    toggle("DownloadTarget: ", "アプリ内", "サーバー", Configs::IsLocalHostDownload, Configs::IsLocalHostDownload);
    toggle("WebApi型: ", "MessagePack", "JSON", Configs::IsUseMessagePack, Configs::IsUseMessagePack);
    toggle("WabApi圧縮: ", "圧縮", "非圧縮", Configs::IsCmpressedWebApiResponse, Configs::IsCmpressedWebApiResponse);
    if (Configs::IsDebugMode()) {
        toggle("Debug Menu: ", "有効", "無効", Configs::IsEnableDebugMenu, Configs::IsEnableDebugMenu);
        toggle("Debug Log: ", "有効", "無効", Configs::IsEnableDebugLog, Configs::IsEnableDebugLog);
    }
    toggle("SSLPinning: ", "有効", "無効", Configs::IsSSLPinning, Configs::IsSSLPinning);

    std::vector<std::string> names;
    for (auto& language : Configs::languages_g) names.push_back(language.upperName);
    Gui::skin().verticalScrollbar.fixedWidth = Gui::skin().verticalScrollbarThumb.fixedWidth =
        float(engine::Screen::width()) / 20;
    Gui::textField("Language: " + names[languageSelectIndex_]);
    languageScroll_ = Gui::beginScrollView(languageScroll_);
    // One column; seven languages at 40 each ask for a height of 280.
    const int chosen = Gui::selection(languageSelectIndex_, names, 1, {Gui::minHeight(40 * float(names.size()))});
    // `setLanguage` writes to the storage, so it is called on a change and not on each pass. The
    // index is a place in the table and not an id: index 3 is FR, whose id is 5.
    if (chosen != languageSelectIndex_) {
        languageSelectIndex_ = chosen;
        Configs::setLanguage(Configs::languages_g[chosen].id);
    }
    Gui::endScrollView();
    Gui::endScrollView();
    Gui::endArea();
}

}
