#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include <functional>
#include <memory>
#include <string>

// The platform's web page inside the game, on a scene object of its own that its messages are sent to.
class WebViewObject : public engine::Component {
public:
    using Callback = std::function<void(const std::string& message)>;

    void init(Callback callback, const std::string& domain, const std::string& cookie, bool isSoftWare);
    void setMargins(int left, int top, int right, int bottom);
    void setVisibility(bool visible);
    void loadURL(const std::string& address);
    void evaluateJS(const std::string& script);
    void CallFromJS(std::string text); // what the page says
    const std::string& Message() const { return message_; }

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    Callback callback_;
    std::string message_;
};

// A web view as the game's windows use it. They delete it, or dispose it, to close it.
class WebViewObjectExBase {
public:
    virtual ~WebViewObjectExBase() = default;
    virtual void Dispose() = 0;
    virtual std::string Message() const = 0; // the page's last one, until the next; empty: none
    virtual void setVisibility(bool visible) = 0;
    virtual void loadURL(const std::string& address) = 0;
    virtual void evaluateJS(const std::string& script) = 0;
    virtual void
    CallFromJS(const std::string& text) = 0; // as if the page had said it; an empty text clears the message

    static engine::Rect getRectFromMargin(int left, int top, int right, int bottom); // of the screen, in pixels
    static engine::Object* createGameObj(engine::Transform* parent);
};

class WebViewObjectEx final : public WebViewObjectExBase {
public:
    static constexpr int WEBVIEW_ENABLE_TLS = 10; // keys for thread-local storage that a web view needs

    // Null where this machine has no web view, or too little left for one. Nothing is loaded or shown yet.
    static std::unique_ptr<WebViewObjectEx> create(WebViewObject::Callback callback, engine::Transform* parent,
                                                   engine::Rect rect, const std::string& domain,
                                                   const std::string& cookie, bool isSoftWare);
    static bool check();   // looks once
    static int checkTLS(); // how many keys are free; doesn't count beyond what a web view needs

    ~WebViewObjectEx() override { Dispose(); }
    void Dispose() override;
    std::string Message() const override { return webViewObj_->Message(); }
    void setVisibility(bool visible) override { webViewObj_->setVisibility(visible); }
    void loadURL(const std::string& address) override { webViewObj_->loadURL(address); }
    void evaluateJS(const std::string& script) override { webViewObj_->evaluateJS(script); }
    void CallFromJS(const std::string& text) override { webViewObj_->CallFromJS(text); }

private:
    explicit WebViewObjectEx(WebViewObject* webView) : webViewObj_(webView) {}
    engine::Ref<WebViewObject> webViewObj_;
};
