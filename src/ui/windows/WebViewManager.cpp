/*
 * Opens a server page in a full-screen window and acts on the messages the page sends. create
 * makes a Viewer, shared by the window body, its callbacks and viewerCache_g; started then loads
 * the page through show. eachUpdate polls for a message, which recieveMessage turns into a
 * command. Links run at once with the window open, while jumps close page and frame first and run
 * from the close callback.
 */
#include "ui/windows/WebViewManager.h"
#include "app/Configs.h"
#include "app/ResolutionAdjuster.h"
#include "base/Format.h"
#include "core/ServiceLocator.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"
#include "platform/LinkOpener.h"
#include "platform/WebViewObjectEx.h"
#include "tables/home/WebviewTableAccessor.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/PageText.h"
#include <cmath>

namespace WebView {

using Common::FullscreenWindow::RootFrame;

COMPONENT(Manager)

static constexpr float BASE_W = 720, BASE_H = 1280;
// Margins in a 720 by 1280 layout; show scales them to the safe area.
static constexpr float BASE_MARGIN_L = 40, BASE_MARGIN_R = 40, BASE_MARGIN_T = 120, BASE_MARGIN_B = 172;

static void eraseAll(std::string& text, const std::string& part) {
    // An empty part would be found at 0 forever and the loop would not end.
    if (part.empty()) return;
    for (size_t at; (at = text.find(part)) != text.npos;) text.erase(at, part.size());
}

// --- one page

Manager::Viewer::Viewer() {
    using Pages::FramePageController;
    // The keys are configured texts and must equal what recieveMessage leaves in message_, or the
    // jump is not made.
    jumpPage_[Configs::getMessageStr("WEBVIEW_MSG_JUMP_GACHA")] = [](base::Hash id) {
        FramePageController::transGachaPage(id, false);
    };
    jumpPage_[Configs::getMessageStr("WEBVIEW_MSG_JUMP_UPDATE_QUEST")] = [](base::Hash) {
        FramePageController::transQuestPage(true, false);
    };
    jumpPage_[Configs::getMessageStr("WEBVIEW_MSG_JUMP_OPTION_MENU")] = [](base::Hash) {
        FramePageController::transConfigPage();
    };
}
Manager::Viewer::~Viewer() = default;

void Manager::Viewer::setup(const std::string& path, Action onClose) {
    const char* joint = path.find('?') == path.npos ? "?v=" : "&v=";
    // With a clock of 125.7, "news?id=3" becomes "news?id=3&v=125", so a copy cached under an
    // earlier address does not match.
    path_ = path + joint + std::to_string(int64_t(engine::Time::realtime()));
    onClose_ = std::move(onClose);
}

void Manager::Viewer::recieveMessage() {
    message_ = body_->Message();
    if (message_.empty()) return;
    const std::string gacha = Configs::getMessageStr("WEBVIEW_MSG_JUMP_GACHA_ID");
    auto begins = [&](const std::string& with) { return !with.empty() && message_.starts_with(with); };
    // Whole messages are tried before prefixes. If nothing fits, next_ stays None and
    // doCommandCore just drops the message.
    if (jumpPage_.contains(message_)) {
        next_ = Next::JumpSubPage;
        NeedCloseFrame = true;
    } else if (begins(gacha)) {
        next_ = Next::JumpSubPage;
        NeedCloseFrame = true;
        std::string id = message_;
        // If the prefix were "P:", then "P:7" gives the id "7", and message_ shrinks to "P:" and
        // then "P", which must be a key of jumpPage_.
        eraseAll(id, gacha);
        arg_ = StrId::cnv(id);
        eraseAll(message_, id);
        while (message_.ends_with(':')) message_.pop_back();
    } else if (begins(Configs::getMessageStr("WEBVIEW_MSG_LINK_MAIL"))) {
        // The text stays whole here, while the browser case cuts its marker off.
        next_ = Next::MailTo;
        NeedCloseFrame = false;
    } else if (begins(Configs::getMessageStr("WEBVIEW_MSG_LINK_BROWSER"))) {
        eraseAll(message_, Configs::getMessageStr("WEBVIEW_MSG_LINK_BROWSER"));
        next_ = Next::Brows;
        NeedCloseFrame = false;
    }
}

void Manager::Viewer::doCommandCore() {
    // Both are reset before anything runs, so a command is carried out once.
    const Next next = std::exchange(next_, Next::None);
    const std::string message = std::exchange(message_, "");
    if (body_) body_->CallFromJS("");
    if (next == Next::MailTo || next == Next::Brows) LinkOpener::openFromPage(message);
    if (next == Next::JumpSubPage && jumpPage_.contains(message)) jumpPage_[message](arg_);
}

void Manager::Viewer::closeWeb() { body_.reset(); }
void Manager::Viewer::closeFrame() {
    if (frame_) frame_->close();
}

// --- the window

void Manager::fields(engine::Fields& f) {
    f("root_", root_);
    f("text_", text_);
}

void Manager::create(const std::string& path, const std::string& title, Action onClose, const std::string& above) {
    if (viewerCache_g && viewerCache_g->frame_) { // another finger was faster. Without a frame a restart has taken it
        if (onClose) onClose();
        return;
    }
    auto viewer = std::make_shared<Viewer>();
    viewer->setup(path, std::move(onClose));
    viewer->above_ = above;
    // Holds the viewer itself, so it outlives the two references dropped below. The cache is
    // cleared before onClose_, so that onClose_ can open another page; otherwise create would turn
    // it away.
    auto close = [viewer](Manager* body) {
        viewer->closeWeb();
        if (body) body->viewer_ = nullptr;
        viewerCache_g = nullptr;
        if (viewer->onClose_) viewer->onClose_();
        if (viewer->NeedCloseFrame) viewer->doCommandCore();
    };
    viewer->frame_ = showCore(
        "WebPanel", title, std::nullopt, [viewer](Manager* body, base::Hash) { body->viewer_ = viewer; }, close, true);
    if (viewer->frame_) viewerCache_g = viewer;
}

void Manager::create(const std::string& key, Action onClose) { create(StrId::cnv(key), std::move(onClose)); }

void Manager::create(base::Hash key, Action onClose) {
    WebviewTableAccessor table;
    create(std::string(table.getUrlAndroid(key)), Configs::getMessageStr(std::string(table.getTitle(key)).c_str()),
           std::move(onClose));
}

void Manager::setVisibility(bool visible) {
    if (viewerCache_g && viewerCache_g->body_) viewerCache_g->body_->setVisibility(visible);
}

void Manager::started() {
    if (viewer_) show();
}

void Manager::show() {
    const std::string& host = Configs::WebApiHostName();
    const std::string address = host + "/" + viewer_->path_;
    const engine::Rect safe = Core::SafeArea::AutoSafeAreaRectTransform::getSafeAreaWithForce9x16Option();
    const engine::Vector2 screen = ResolutionAdjuster::DefaultResolution::Instance().Size();
    // On a 1440 by 2700 screen with a full-width safe area 2560 high from y = 40, both scales are
    // 2: left is 80, top 240 + 100 = 340 and bottom 344 + 40 = 384.
    const float sx = safe.width / BASE_W, sy = safe.height / BASE_H;
    auto whole = [](float v) { return int(std::nearbyint(v)); };
    const engine::Rect area = WebViewObjectExBase::getRectFromMargin(
        whole(BASE_MARGIN_L * sx + safe.x), whole(BASE_MARGIN_T * sy + screen.y - safe.y - safe.height),
        whole(BASE_MARGIN_R * sx + screen.x - safe.x - safe.width), whole(BASE_MARGIN_B * sy + safe.y));

    auto queue = ServiceLocator<RpcQueue>::InstanceOrNull();
    // Without a queue or sender the cookie is still built, with an empty session.
    const std::string session = queue && queue->Sender() ? queue->Sender()->SessionId() : "";
    const std::string cookie = base::format(Configs::getMessageStr("WEBVIEW_MSG_COOKIE"), session);
    viewer_->body_ = WebViewObjectEx::create([](const std::string&) {}, root_, area, host, cookie, false);
    // No web view could be made, so the address goes to the text instead; body_ stays null and
    // eachUpdate has nothing to poll.
    if (!viewer_->body_) {
        text_->load(address, viewer_->above_);
        return;
    }
    viewer_->body_->loadURL(address);
    viewer_->body_->setVisibility(true);
}

void Manager::eachUpdate() {
    BodyBaseT::eachUpdate();
    if (isDestroyed() || !viewer_ || !viewer_->body_) return;
    if (!viewer_->body_->Message().empty()) {
        viewer_->recieveMessage();
        if (!viewer_->NeedCloseFrame) return viewer_->doCommandCore();
        // Closing the page first makes later frames return early, so the message is not read
        // twice.
        viewer_->closeWeb();
        viewer_->closeFrame();
    } else if (!viewer_->frame_ || !viewer_->frame_->Body() || CurrentFadingState() == FadingState::FadeOut) {
        viewer_->closeWeb();
    }
}

void Manager::enabled() {
    if (viewer_ && viewer_->body_) viewer_->body_->setVisibility(true);
}
void Manager::disabled() {
    if (viewer_ && viewer_->body_) viewer_->body_->setVisibility(false);
}

void Manager::destroyed() {
    if (!viewer_) return;
    viewer_->closeWeb();
    // Another viewer may be cached by now and must stay.
    if (viewerCache_g == viewer_) viewerCache_g = nullptr;
    viewer_ = nullptr;
}

}
