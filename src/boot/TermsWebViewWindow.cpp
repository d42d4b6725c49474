/*
 * Shows a server page in a window body, over an area worked out from the safe area and the
 * margins. Two routines, stepped once a frame by eachUpdate, drive it: one waits, opens the page
 * and wires the close button; the other removes the page, waits, closes the window and runs the
 * callback. In between, eachUpdate also asks the web view for messages from the page. The back key
 * and the close button both end in beginClosing.
 */
#include "boot/TermsWebViewWindow.h"
#include "app/Configs.h"
#include "app/ResolutionAdjuster.h"
#include "assets/Loader.h"
#include "boot/ResourcesSound.h"
#include "core/time/TimerStatics.h"
#include "engine/widgets/Button.h"
#include "platform/LinkOpener.h"
#include "platform/WebViewObjectEx.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include <cmath>

namespace Title {

COMPONENT(TermsWebViewWindow)

TermsWebViewWindow::TermsWebViewWindow() = default;
TermsWebViewWindow::~TermsWebViewWindow() = default;

void TermsWebViewWindow::fields(engine::Fields& f) {
    f("webViewParent_", webViewParent_);
    f("webViewMarginTop_", webViewMarginTop_);
    f("webViewMarginBottom_", webViewMarginBottom_);
    f("webViewMarginLeft_", webViewMarginLeft_);
    f("webViewMarginRight_", webViewMarginRight_);
    f("closeBtn_", closeBtn_);
}

void TermsWebViewWindow::create(engine::RectTransform* parent, const std::string& path,
                                std::function<void()> callback) {
    // The body arrives later than the window, so a back key before that finds null and does
    // nothing.
    auto back = [](ResourcesSimpleWindow* window) {
        if (auto* body = static_cast<TermsWebViewWindow*>(window->Body())) body->beginClosing();
    };
    ResourcesSimpleWindow::create(parent, "jp/title/TermsWebViewWindow", {}, back, false, false, [=](BodyBase* body) {
        static_cast<TermsWebViewWindow*>(body)->setup(path, callback);
    });
}

void TermsWebViewWindow::setup(const std::string& path, std::function<void()> callback) {
    webViewUrl_ = path;
    callback_ = std::move(callback);
    if (!openProcess_) openProcess_ = openProcess();
}

void TermsWebViewWindow::destroyed() {
    webView_.reset();
    openProcess_ = {}; // they hold this object
    closeProcess_ = {};
}

void TermsWebViewWindow::beginClosing() {
    // A second tap or back key during the closing starts no second routine, so the callback isn't
    // run twice by it.
    if (!closeProcess_) closeProcess_ = closeProcess();
}

void TermsWebViewWindow::eachUpdate() {
    if (webView_) hearPage();
    if (openProcess_ && !openProcess_.step()) openProcess_ = {};
    if (closeProcess_ && !closeProcess_.step()) closeProcess_ = {};
}

void TermsWebViewWindow::hearPage() {
    std::string message = webView_->Message();
    const std::string browser = LINK_BROWSER;
    if (message.starts_with(browser)) {
        // Removes every occurrence, not just the leading one: "browser:browser:a" becomes "a". A
        // mail link keeps its prefix, and any other message is ignored.
        for (size_t at; (at = message.find(browser)) != message.npos;) message.erase(at, browser.size());
    } else if (!message.starts_with(LINK_MAIL)) {
        return;
    }
    LinkOpener::openFromPage(message);
    // Message() is read again in the next frame, so an empty message is handed in once the link
    // has been opened.
    webView_->CallFromJS("");
}

// Stepped by hand, once a frame.
static engine::Routine pass(float length) {
    // The comparison includes the end, so even a length of 0 waits one frame.
    for (float time = 0; time <= length; time += Timer::Statics::fixedDeltaT(2, false)) co_await engine::nextFrame();
}

engine::Routine TermsWebViewWindow::openProcess() {
    co_await pass(OPEN_DELAY);
    try {
        openPage();
    } catch (const std::exception&) { // the window can still be closed
    }
    closeBtn_->onClick.removeAll();
    closeBtn_->onClick.add([this] {
        ResourcesSound::playSe("negative");
        beginClosing();
    });
}

void TermsWebViewWindow::openPage() {
    const std::string& host = Configs::WebApiHostName();
    const std::string address = host + "/" + webViewUrl_ + IO::Loader::getQuery();
    webView_ = WebViewObjectEx::create([](const std::string&) {}, webViewParent_, pageArea(), host, "", true);
    // Without a web view the page goes to the browser, and this window stays open until it is
    // closed.
    if (!webView_) {
        LinkOpener::open(address);
        return;
    }
    webView_->loadURL(address);
    webView_->setVisibility(true);
}

// Margins scale with the safe area and count from its edges; y runs from the bottom. On a 1080 by
// 2100 screen with a safe area at y 60, 1080 by 1920, both scales are 1.5: a top margin of 100
// becomes 2100 - 60 - 1920 + 150 = 270, and a bottom margin of 40 becomes 60 + 60 = 120.
engine::Rect TermsWebViewWindow::pageArea() const {
    const engine::Vector2 screen = ResolutionAdjuster::DefaultResolution::Instance().Size();
    const engine::Rect safe = Core::SafeArea::AutoSafeAreaRectTransform::getSafeAreaWithForce9x16Option();
    const float sx = safe.width / BASE_W, sy = safe.height / BASE_H;
    auto whole = [](float v) { return int(std::nearbyint(v)); };
    return WebViewObjectExBase::getRectFromMargin(
        whole(safe.x + sx * float(webViewMarginLeft_)),
        whole(screen.y - safe.y - safe.height + sy * float(webViewMarginTop_)),
        whole(screen.x - safe.x - safe.width + sx * float(webViewMarginRight_)),
        whole(safe.y + sy * float(webViewMarginBottom_)));
}

engine::Routine TermsWebViewWindow::closeProcess() {
    co_await engine::nextFrame();
    webView_.reset();
    co_await pass(CLOSE_DELAY);
    close(nullptr, true);
    // Runs right after the close is asked for, not when the window is gone. It may be null, as it
    // is when TermsWindow opens a page.
    if (callback_) callback_();
}

}
