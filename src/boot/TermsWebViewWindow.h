/*
 * Declares the window body that holds a server page, with its margins and the two routines that
 * open and close it. Callers use create, which hands the path and the callback to setup once the
 * body is there, and setup starts the opening.
 */
#pragma once
#include "boot/ResourcesSimpleWindow.h"

namespace engine {
class Button;
}
class WebViewObjectEx;

namespace Title {

// Shows a page of the server, in the game where the platform can, else in the browser.
class TermsWebViewWindow : public ResourcesSimpleWindow::BodyBase {
public:
    // The margins are written for a safe area of BASE_W by BASE_H: at a width of 1080, a left
    // margin of 20 becomes 30.
    static constexpr float BASE_W = 720, BASE_H = 1280, OPEN_DELAY = 0.2f, CLOSE_DELAY = 0.1f;
    static constexpr const char *LINK_BROWSER = "browser:", *LINK_MAIL = "mailto:"; // before what the page says

    static void create(engine::RectTransform* parent, const std::string& path, std::function<void()> callback);
    using BodyBase::setup;
    // Would hide the base's setup, which the window calls, without the using declaration.
    void setup(const std::string& path, std::function<void()> callback);

    TermsWebViewWindow();
    // Defined in the source file, because the unique_ptr can delete WebViewObjectEx only where
    // that class is complete.
    ~TermsWebViewWindow() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void beginClosing();
    void hearPage();
    engine::Routine openProcess();
    engine::Routine closeProcess();
    void openPage();
    engine::Rect pageArea() const;

    engine::Ref<engine::RectTransform> webViewParent_;
    int webViewMarginTop_ = 0, webViewMarginBottom_ = 0, webViewMarginLeft_ = 0, webViewMarginRight_ = 0;
    engine::Ref<engine::Button> closeBtn_;

    std::string webViewUrl_;
    engine::Routine openProcess_, closeProcess_;
    std::unique_ptr<WebViewObjectEx> webView_;
    std::function<void()> callback_;
};

}
