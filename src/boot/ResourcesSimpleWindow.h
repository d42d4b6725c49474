#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Opening.h"
#include "ui/input/FingerInput.h"

namespace engine {
class Button;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace UI {
class UIGraphicHiddenCollider;
class UIGraphicPointerInsideChecker;
}

namespace Title {

class ResourcesBackBlackCurtain;
class ResourcesFadingObject;

// The window of the scenes before the game, which have nothing but what is packaged with the client. It is a shell: it
// slides in and out, dims what lies behind, holds input back meanwhile and hears the back key. What it shows is a body:
//
//     ResourcesSimpleWindow::create(parent, "jp/title/TermsWindow", {}, back, false, false, [=](auto* body) { … });
class ResourcesSimpleWindow : public ComponentEx {
public:
    enum class State { Setup, OpeningReady, Opening, Idle, Closing };
    class BodyBase;
    using Callback = std::function<void(ResourcesSimpleWindow* window)>;
    using OnLoaded = std::function<void(BodyBase* body)>;
    using BodyLoader = engine::Stream<engine::Ref<BodyBase>>;

    // The body arrives in a later frame. Without a back callback neither the back key nor a tap beside the window does
    // anything. Without a frame the body is as large as the parent, and `size` doesn't count.
    static ResourcesSimpleWindow* create(engine::RectTransform* parent, const std::string& bodyTemplateName,
                                         engine::Vector2 size, Callback backButtonCallback, bool showBodyFrame,
                                         bool showBgCurtain, OnLoaded onLoaded);
    static ResourcesSimpleWindow* create(engine::RectTransform* parent, const BodyLoader& bodyTemplateLoader,
                                         engine::Vector2 size, Callback backButtonCallback, bool showBodyFrame,
                                         bool showBgCurtain, OnLoaded onLoaded);

    // The back callback of most windows: closes the window and tells the opener.
    static Callback closing(std::function<void()> told);

    // `closedCallback` runs when the window is gone.
    void close(bool isImmediate, Callback closedCallback, bool playSE);
    static void clear(); // forgets the template of the shell
    static bool IsThereLeastOneWindows() { return openedCount_g != 0; }
    bool IsCompletelyVisible() const { return state_ == State::Idle; }
    BodyBase* Body() const { return body_; }

    // The component T of a packaged template; null where there is no such template.
    template <class T>
    static engine::Routine loadAsync(engine::Observer<engine::Ref<T>> observer, engine::CancelFlag cancel,
                                     std::string templateName);

    void created() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    struct WindowTemplateCache;

    void take(const BodyBase* bodyTemplate, const OnLoaded& onLoaded);
    void transition(State next);
    void removeCollider();

    engine::Ref<engine::RectTransform> backBtnArea_, bodyRoot_, contentRoot_;
    engine::Ref<ResourcesFadingObject> fadingObject_;
    engine::Ref<ResourcesBackBlackCurtain> backBlackCurtain_;
    engine::Ref<UI::UIGraphicPointerInsideChecker> bgPIC_;
    std::string seNameOpen_ = "open", seNameClose_ = "close";

    Callback backButtonCallback_;
    engine::Ref<BodyBase> body_;
    engine::Ref<UI::UIGraphicHiddenCollider> allScreenCollider_; // while it opens and while it closes
    std::optional<engine::Opening> opening_;
    engine::Ref<InputSystem::SystemButtonListener> systemButtonListener_;
    bool showBgCurtain_ = false;
    InputSystem::FingerInput fingerInput_{false};
    State state_ = State::Setup;
    float stateTimeCount_ = 0;
    Callback closedCallback_;

    static inline int openedCount_g = 0;
};

// What a window shows.
class ResourcesSimpleWindow::BodyBase : public ComponentEx {
public:
    ResourcesSimpleWindow* Parent() const { return parent_; }
    void setup(ResourcesSimpleWindow* parent); // by the window, once
    void close(std::function<void()> closedCallback, bool playSE);
    engine::Vector2 WindowSize() const;
    void setWindowSize(engine::Vector2 size);

protected:
    // A tap on the button closes the window and tells the opener, as the back key does with `closing`.
    void closeWith(engine::Button& button, std::function<void()> told);
    void confirmBy(engine::Button* button); // Return presses it
    friend class ResourcesSimpleWindow;
    virtual void setupCore() {}
    virtual void lateSetup() {}
    virtual void onBeginClosing() {} // animated closes only

private:
    engine::Ref<ResourcesSimpleWindow> parent_;
    engine::Ref<engine::Button> confirmBtn_;
    bool isInitialized_ = false;
};

}
