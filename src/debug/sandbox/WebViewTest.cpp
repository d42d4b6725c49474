// Opens a web page inside the game, where the system can.
#include "base/Log.h"
#include "core/ComponentEx.h"
#include "engine/widgets/Gui.h"
#include "platform/WebViewObjectEx.h"

namespace Sandbox::WebViewTest {

class DrawWebView : public ComponentEx {
public:
    void immediateGui() override {
        using engine::Gui, engine::Rect;
        if (Gui::button(Rect{10, 250, 100, 100}, "End")) end();
        if (Gui::button(Rect{10, 360, 100, 100}, "setup")) setup();
    }
    void destroyed() override { end(); }
    // Dropping the pointer destroys the view; with none held this does nothing, so it can run
    // before the first setup or twice in a row.
    void end() { webViewObject_ = nullptr; }

private:
    void setup() {
        // The old view goes first: the assignment below would build the new one before releasing
        // the old, so both would exist at once.
        end();
        webViewObject_ = WebViewObjectEx::create([](const std::string&) {}, nullptr,
                                                 WebViewObjectEx::getRectFromMargin(10, 10, 10, 10), "", "", false);
        // create can return null, and the calls below need a view.
        if (!webViewObject_) return base::log("WebView init Faild");
        webViewObject_->loadURL(url_);
        webViewObject_->setVisibility(true);
    }

    std::string url_ = "https://www.example.com/";
    std::unique_ptr<WebViewObjectEx> webViewObject_;
};

}

COMPONENT(Sandbox::WebViewTest::DrawWebView)
