#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "ui/windows/FullscreenWindow.h"

class WebViewObjectEx;

namespace WebView {

class PageText;

// A page of the server in a full-screen window. The page can send the player on, to pages of the game, to the browser
// or to the mail program; which words it does that with is data. One such window at a time.
class Manager : public Common::FullscreenWindow::BodyBaseT<Manager, base::Hash> {
public:
    using Action = std::function<void()>;

    class Viewer {
    public:
        enum class Next { None, JumpSubPage, MailTo, Brows };

        Viewer();
        ~Viewer();
        void setup(const std::string& path, Action onClose);
        void recieveMessage();
        void doCommandCore();
        void closeWeb();
        void closeFrame();

        bool NeedCloseFrame = false; // the command runs when the window has closed
        std::unique_ptr<WebViewObjectEx> body_;
        engine::Ref<Common::FullscreenWindow::RootFrame> frame_;
        std::string path_, message_, above_;
        Action onClose_;
        base::Hash arg_;
        Next next_ = Next::None;
        base::OrderedMap<std::string, std::function<void(base::Hash)>> jumpPage_; // by message
    };

    // `above` stands over what the page says: what only this device knows.
    static void create(const std::string& path, const std::string& title, Action onClose,
                       const std::string& above = "");
    static void create(const std::string& key, Action onClose); // a row of the table of web pages
    static void create(base::Hash key, Action onClose);
    static void setVisibility(bool visible); // of the page that is open, if one is

    void started() override;
    void eachUpdate() override;
    void enabled() override;
    void disabled() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void show();

    engine::Ref<engine::RectTransform> root_;
    engine::Ref<PageText> text_; // in place of a page, where the machine has none
    std::shared_ptr<Viewer> viewer_;
    static inline std::shared_ptr<Viewer> viewerCache_g;
};

}
