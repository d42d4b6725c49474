#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Opening.h"
#include "ui/windows/FadingObject.h"

namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIButtonEx;
class UIGraphicHiddenCollider;
}
namespace Sub::UI {
class BackBlackCurtain;
}

namespace Sub::UI::SimpleWindow {

class BodyBase;
class SimpleWindow;

struct WindowOptions {
    std::optional<engine::Vector2> size = {}; // none: over the whole parent, without a frame
    FadingObject::FadeInAnim fadeInAnim = FadingObject::FadeInAnim::ZoomOut1;
    FadingObject::FadeOutAnim fadeOutAnim = FadingObject::FadeOutAnim::ZoomOut1;
    // For the back key, a tap beside the body and the close button. Without it none of them does anything.
    std::function<void(SimpleWindow* window)> backButtonCallback = {};
    bool showCloseButton = true;
    bool showBodyFrame = true; // with a size only
    int layerIdx = -1;
};

// Every modal window of the game: a shell that comes and goes, dims what lies behind, holds input back meanwhile and
// hears the back key. What it shows is a body, a template of its own:
//
//     SimpleWindow::create<SortBody>(parent, "SortWindow", {.backButtonCallback = SimpleWindow::closing()},
//                                    [=](SortBody* body) { body->setup(order); });
//
// A body that doesn't come is reported, and the window closes.
class SimpleWindow : public ComponentEx {
public:
    enum class State { Setup, OpeningReady, Opening, Idle, Closing };
    using Callback = std::function<void(SimpleWindow* window)>;
    using BodyLoader = engine::Stream<engine::Ref<BodyBase>>;

    template <class T>
    static SimpleWindow* create(engine::RectTransform* parent, const std::string& bodyTemplateName,
                                WindowOptions options, std::function<void(T* body)> onLoaded = nullptr) {
        return createCore(parent, load(bodyTemplateName), std::move(options), taker(std::move(onLoaded)));
    }
    template <class T>
    static SimpleWindow* create(engine::RectTransform* parent, const engine::Stream<engine::Ref<T>>& bodyTemplateLoader,
                                WindowOptions options, std::function<void(T* body)> onLoaded = nullptr) {
        return createCore(
            parent, bodyTemplateLoader.map([](const engine::Ref<T>& body) { return engine::Ref<BodyBase>(body); }),
            std::move(options), taker(std::move(onLoaded)));
    }

    // `closedCallback` runs when the window is gone; a second call only exchanges it.
    void close(bool isImmediate = false, Callback closedCallback = nullptr, bool playSE = true);
    static Callback closing(std::function<void()> told = nullptr); // the back callback of most windows

    BodyBase* Body() const { return body_; } // null until it has come
    bool IsCompletelyVisible() const { return state_ == State::Idle; }
    static int WindowCount() { return openedCount_g; }
    static void setLayer(engine::Object* object, int layer); // with all below it
    void setBodySize(std::optional<engine::Vector2> size);   // none: over the whole parent
    engine::Vector2 BodySize() const;
    void putCloseButtonOn(engine::RectTransform& panel); // over its upper right corner
    void wantClick() { wantsClick_ = true; }             // Return doesn't say yes, as to what can't be undone

    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    friend class BodyBase;
    struct WindowTemplateCache;
    using OnLoaded = std::function<bool(BodyBase* body)>; // false: it is of another class

    template <class T>
    static OnLoaded taker(std::function<void(T*)> onLoaded) {
        return [onLoaded = std::move(onLoaded)](BodyBase* body) {
            T* typed = dynamic_cast<T*>(body);
            if (typed && onLoaded) onLoaded(typed);
            return typed != nullptr;
        };
    }
    static BodyLoader load(const std::string& bodyTemplateName);
    static SimpleWindow* createCore(engine::RectTransform* parent, const BodyLoader& loader, WindowOptions options,
                                    OnLoaded onLoaded);
    void open(engine::RectTransform* parent);
    void take(const BodyBase* bodyTemplate, const OnLoaded& onLoaded);
    void giveUp(const std::string& why);
    void makeCurtain();
    void goBack();
    void removeCollider();

    engine::Ref<engine::RectTransform> closeBtnArea_, bodyRoot_, contentRoot_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    engine::Ref<FadingObject> fadingObject_;
    engine::Ref<engine::Object> bodyFrame_;
    std::string seNameOpen_ = "system_dialog_open", seNameClose_ = "system_dialog_close";

    WindowOptions options_;
    engine::Ref<BodyBase> body_;
    engine::Serial ldTemplateHdl_;
    engine::Ref<BackBlackCurtain> backBlackCurtain_;
    engine::Ref<::UI::UIGraphicHiddenCollider> allScreenCollider_; // while it comes and goes
    std::optional<engine::Opening> opening_;
    engine::Ref<InputSystem::SystemButtonListener> systemButtonListener_;
    State state_ = State::Setup;
    bool wantsClick_ = false;
    Callback closedCallback_;

    static inline int openedCount_g = 0;
};

// What a window shows; the root of a template.
class BodyBase : public ComponentEx {
public:
    SimpleWindow* Parent() const { return parent_; }
    void setup(SimpleWindow* parent); // by the window, once
    void close(std::function<void()> closedCallback = nullptr, bool playSE = true);
    engine::Vector2 WindowSize() const { return parent_->BodySize(); }
    void setWindowSize(std::optional<engine::Vector2> size) { parent_->setBodySize(size); }

protected:
    friend class SimpleWindow;
    void confirmBy(::UI::UIButtonEx* button); // Return presses it
    virtual void setupCore() {}
    virtual void lateSetup() {}      // after `setup`, before the opener gets the body
    virtual void onBeginClosing() {} // animated closes only

private:
    engine::Ref<SimpleWindow> parent_;
    engine::Ref<::UI::UIButtonEx> confirmBtn_;
    bool isInitialized_ = false;
};

}
