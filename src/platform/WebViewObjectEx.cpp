/*
 * Shows a platform web page inside the game and carries messages both ways. Commands leave through
 * tell, which passes them to the bridge; the page's messages come back to CallFromJS on the scene
 * object whose name init handed over. The wrapper's create first checks that a web view is
 * possible, then builds that object and places it, and Dispose destroys it. Rectangles count from
 * the bottom of the screen, while the platform gets margins.
 */
#include "platform/WebViewObjectEx.h"
#include "engine/Object.h"
#include "engine/machine/Screen.h"
#include "platform/Bridge.h"
#include <cmath>
#include <pthread.h>
#include <vector>

using Platform::Bridge;

COMPONENT(WebViewObject)

// --- the platform's side

static void tell(const char* method, Bridge::Arguments arguments = {}) {
    Platform::attempt([&] { return Bridge::Instance().call("WebView", method, std::move(arguments)), 0; }, 0, true);
}

// Registers the method under its name, so a message can reach it by text; the two must stay in
// step.
void WebViewObject::fields(engine::Fields& f) { f.operation<&WebViewObject::CallFromJS>("CallFromJS", this); }

void WebViewObject::init(Callback callback, const std::string& domain, const std::string& cookie, bool isSoftWare) {
    // Stored before the platform hears of the view, so that an early message already finds it.
    callback_ = std::move(callback);
    tell("init", {name(), domain, cookie, isSoftWare});
}
void WebViewObject::setMargins(int left, int top, int right, int bottom) {
    tell("setMargins", {left, top, right, bottom});
}
void WebViewObject::setVisibility(bool visible) { tell("setVisibility", {visible}); }
void WebViewObject::loadURL(const std::string& address) { tell("loadURL", {address}); }
void WebViewObject::evaluateJS(const std::string& script) { tell("evaluateJS", {script}); }
void WebViewObject::destroyed() { tell("destroy"); }

void WebViewObject::CallFromJS(std::string text) {
    // Stored first, so a callback that asks for Message() gets this text and not the previous one.
    message_ = std::move(text);
    if (callback_) callback_(message_);
}

// --- the game's side

engine::Rect WebViewObjectExBase::getRectFromMargin(int left, int top, int right, int bottom) {
    // The y is the bottom margin. On a screen of 800 by 600, margins of left 10, top 20, right 30
    // and bottom 40 give x 10, y 40, width 760 and height 540.
    return {float(left), float(bottom), float(engine::Screen::width() - left - right),
            float(engine::Screen::height() - top - bottom)};
}

engine::Object* WebViewObjectExBase::createGameObj(engine::Transform* parent) {
    return engine::Object::create("WebView", parent);
}

int WebViewObjectEx::checkTLS() {
    std::vector<pthread_key_t> keys;
    // Takes keys until there are ten or the system refuses one, so a result below ten is the
    // number that was free.
    for (pthread_key_t key; keys.size() < WEBVIEW_ENABLE_TLS && pthread_key_create(&key, nullptr) == 0;)
        keys.push_back(key);
    // The keys were taken only to count them; they go back so that the web view can have them.
    for (size_t i = 0; i < keys.size(); ++i)
        if (pthread_key_delete(keys[i]) != 0)
            throw std::runtime_error("Key Delete Error. index : " + std::to_string(i));
    return int(keys.size());
}

bool WebViewObjectEx::check() {
    if (!Bridge::Instance().hasWebView()) return false;
    static bool needCheck_g = true, enable_g = false;
    // The keys are counted on the first call that gets this far, and that result is kept for the
    // process.
    if (needCheck_g) {
        enable_g = checkTLS() >= WEBVIEW_ENABLE_TLS;
        needCheck_g = false;
    }
    return enable_g;
}

std::unique_ptr<WebViewObjectEx> WebViewObjectEx::create(WebViewObject::Callback callback, engine::Transform* parent,
                                                         engine::Rect rect, const std::string& domain,
                                                         const std::string& cookie, bool isSoftWare) {
    if (!check()) return nullptr;
    auto* view = createGameObj(parent)->add<WebViewObject>();
    view->init(std::move(callback), domain, cookie, isSoftWare);
    auto whole = [](float v) { return int(std::nearbyint(v)); };
    // The reverse of getRectFromMargin: on 800 by 600, the rectangle 10, 40, 760, 540 gives a top
    // of 600 - 40 - 540 = 20 and a right of 800 - 10 - 760 = 30.
    view->setMargins(whole(rect.x), whole(float(engine::Screen::height()) - rect.y - rect.height),
                     whole(float(engine::Screen::width()) - rect.x - rect.width), whole(rect.y));
    return std::unique_ptr<WebViewObjectEx>(new WebViewObjectEx(view));
}

void WebViewObjectEx::Dispose() {
    // Destroys the whole scene object, not just the component. Clearing the reference lets the
    // destructor call this again after an explicit Dispose.
    if (webViewObj_) engine::destroy(webViewObj_->object());
    webViewObj_ = nullptr;
}
