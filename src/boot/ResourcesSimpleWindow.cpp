/*
 * Opens a window from a cached template, loads a body into it and leads it through its states
 * until it is destroyed. create() starts the load and the opening animation side by side.
 * eachUpdate() goes from OpeningReady over Opening to Idle, where the back and confirm keys count;
 * close() starts Closing, whose end destroys the object. A body is given its window before the
 * caller's onLoaded sees it, so it can close or resize that window. A collider over the whole
 * screen is there while the window opens and closes.
 */
#include "boot/ResourcesSimpleWindow.h"
#include "boot/ResourcesBackBlackCurtain.h"
#include "boot/ResourcesFadingObject.h"
#include "boot/ResourcesSound.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "engine/files/Bundle.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "ui/input/RectTransTransformer.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Title {

using engine::RectTransform;
using engine::Ref;

COMPONENT(ResourcesSimpleWindow)

struct ResourcesSimpleWindow::WindowTemplateCache {
    // The template is loaded on first use and kept until clear().
    WindowTemplateCache()
        : window(
              engine::Resources::load<engine::Object>("Common/ResourcesSimpleWindow")->get<ResourcesSimpleWindow>()) {}
    Ref<ResourcesSimpleWindow> window;
};

void ResourcesSimpleWindow::fields(engine::Fields& f) {
    f("backBtnArea_", backBtnArea_);
    f("bodyRoot_", bodyRoot_);
    f("contentRoot_", contentRoot_);
    f("fadingObject_", fadingObject_);
    f("backBlackCurtain_", backBlackCurtain_);
    f("bgPIC_", bgPIC_);
    f("seNameOpen_", seNameOpen_);
    f("seNameClose_", seNameClose_);
}

void ResourcesSimpleWindow::clear() { Singleton<WindowTemplateCache>::clear(); }

template <class T>
engine::Routine ResourcesSimpleWindow::loadAsync(engine::Observer<Ref<T>> observer, engine::CancelFlag cancel,
                                                 std::string templateName) {
    auto request = engine::Resources::loadAsync(templateName, typeid(engine::Object));
    // Looks once a frame. When cancelled it ends without telling the observer anything.
    while (!request->isDone()) {
        co_await engine::nextFrame();
        if (cancel) co_return;
    }
    if (cancel) co_return;
    try {
        auto* found = dynamic_cast<engine::Object*>(request->result().get());
        // A result that is no engine object is passed on as null, which take() ignores.
        observer.next(found ? found->get<T>() : nullptr);
    } catch (...) {
        observer.fail(std::runtime_error("Resources.LoadAsync : " + templateName));
    }
    observer.complete();
}

ResourcesSimpleWindow* ResourcesSimpleWindow::create(RectTransform* parent, const std::string& bodyTemplateName,
                                                     engine::Vector2 size, Callback backButtonCallback,
                                                     bool showBodyFrame, bool showBgCurtain, OnLoaded onLoaded) {
    auto loader = BodyLoader::fromRoutine([=](engine::Observer<Ref<BodyBase>> observer, engine::CancelFlag cancel) {
                      return loadAsync<BodyBase>(observer, cancel, bodyTemplateName);
                  }).named(bodyTemplateName);
    return create(parent, loader, size, std::move(backButtonCallback), showBodyFrame, showBgCurtain,
                  std::move(onLoaded));
}

ResourcesSimpleWindow* ResourcesSimpleWindow::create(RectTransform* parent, const BodyLoader& bodyTemplateLoader,
                                                     engine::Vector2 size, Callback backButtonCallback,
                                                     bool showBodyFrame, bool showBgCurtain, OnLoaded onLoaded) {
    auto* window = engine::instantiate(Singleton<WindowTemplateCache>::Instance()->window, parent);
    window->backButtonCallback_ = std::move(backButtonCallback);
    window->systemButtonListener_ = window->get<InputSystem::SystemButtonListener>();
    if (showBodyFrame)
        UI::RectTransTransformer::setRectSize(*window->bodyRoot_, size);
    else
        window->bodyRoot_->stretch();
    window->showBgCurtain_ = showBgCurtain;
    if (!window->seNameOpen_.empty()) ResourcesSound::playSe(window->seNameOpen_);
    // Bound to the window, as the handler holds only a bare pointer to it.
    bodyTemplateLoader.bindTo(window).subscribe(
        [window, onLoaded](const Ref<BodyBase>& body) { window->take(body, onLoaded); });
    window->allScreenCollider_ = UI::UIGraphicHiddenCollider::create(parent);
    // Invisible until the first step of the fade. setup() has to run before playAnim(), since it
    // would end the animation; done here, it also keeps started() from doing so later.
    window->fadingObject_->setAlpha(0);
    window->fadingObject_->setup();
    window->fadingObject_->playAnim(ResourcesFadingObject::FadeInAnim::SlideUp1);
    // The collider takes hits while the body doesn't, and the other way round. It may be gone
    // already, hence the test.
    window->opening_.emplace(window->bodyRoot_, [window](bool takesHits) {
        if (window->allScreenCollider_) window->allScreenCollider_->setTakesHits(!takesHits);
    });
    window->transition(State::OpeningReady);
    InputSystem::Statics::forceResetUIPointerExitAndEnter();
    return window;
}

void ResourcesSimpleWindow::take(const BodyBase* bodyTemplate, const OnLoaded& onLoaded) {
    if (!bodyTemplate) return;
    body_ = engine::instantiate(bodyTemplate, contentRoot_);
    // The order matters: the body gets its window, then does its late step, and only then does the
    // caller fill it, so onLoaded can close or resize through the window.
    body_->setup(this);
    body_->lateSetup();
    if (onLoaded) onLoaded(body_);
}

void ResourcesSimpleWindow::created() { ++openedCount_g; }

void ResourcesSimpleWindow::destroyed() {
    removeCollider();
    // Called from here, so it comes when the window really goes and not when close() is called. It
    // is taken out of the field first and so runs once.
    if (auto callback = std::exchange(closedCallback_, nullptr)) callback(this);
    if (--openedCount_g < 0) Diagnostics::Error::stop("");
}

void ResourcesSimpleWindow::removeCollider() {
    if (allScreenCollider_) engine::destroyNow(allScreenCollider_->object());
}

void ResourcesSimpleWindow::transition(State next) {
    state_ = next;
    stateTimeCount_ = 0;
}

void ResourcesSimpleWindow::eachUpdate() {
    fingerInput_.update(bgPIC_ && bgPIC_->IsPointerInside());
    // A short tap counts while the window is still opening; the keys below wait for Idle.
    const bool isOpen = state_ == State::Opening || state_ == State::Idle;
    if (fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap && isOpen && backButtonCallback_)
        backButtonCallback_(this);

    stateTimeCount_ += Timer::Statics::fixedDeltaT(2, false);
    switch (state_) {
    case State::Setup: break;
    case State::OpeningReady:
        if (backBlackCurtain_) {
            backBlackCurtain_->object()->setActive(showBgCurtain_);
            if (showBgCurtain_) {
                backBlackCurtain_->reset(backBtnArea_);
                // Has to follow reset(), which gives the curtain its new parent: the place is one
                // among that parent's children.
                backBlackCurtain_->transform()->setFirst();
            }
        }
        transition(State::Opening);
        break;
    case State::Opening:
        if (!fadingObject_->isAnimComplete()) break;
        removeCollider();
        opening_.reset();
        transition(State::Idle);
        break;
    // Back is asked first, so if both keys come in one frame only back counts. Confirm first tries
    // to move on to a next input field, and presses the button only when there is none.
    case State::Idle:
        if (backButtonCallback_ && systemButtonListener_->IsEscapeKeyTapped(false))
            backButtonCallback_(this);
        else if (body_ && body_->confirmBtn_ && systemButtonListener_->IsConfirmKeyTapped() &&
                 !engine::InputField::activateNextIn(*body_->object()))
            body_->confirmBtn_->press();
        break;
    case State::Closing:
        if (!fadingObject_->isAnimComplete()) break;
        removeCollider();
        // Leads to destroyed() and so to closedCallback_; no member may be touched after it.
        engine::destroyNow(object());
        break;
    default: throw Diagnostics::SystemError();
    }
}

// The given function runs as soon as closing has begun, while the window still fades. A callback
// handed to close() waits for the end instead.
ResourcesSimpleWindow::Callback ResourcesSimpleWindow::closing(std::function<void()> told) {
    return [told = std::move(told)](ResourcesSimpleWindow* window) {
        window->close(false, nullptr, true);
        if (told) told();
    };
}

void ResourcesSimpleWindow::close(bool isImmediate, Callback closedCallback, bool playSE) {
    if (isDestroyed()) return;
    // Replaces the callback of an earlier call, also while the window is closing.
    closedCallback_ = std::move(closedCallback);
    // Stands before the test for Closing, so an immediate close can cut a running fade out short.
    if (isImmediate || state_ == State::Setup) return engine::destroyNow(object());
    if (state_ == State::Closing) return;
    opening_.reset();
    if (playSE && !seNameClose_.empty()) ResourcesSound::playSe(seNameClose_);
    if (body_) body_->onBeginClosing();
    // After opening the collider has been removed and a new one is needed; a close during the
    // opening keeps the one that is there.
    if (!allScreenCollider_) allScreenCollider_ = UI::UIGraphicHiddenCollider::create(transform()->parent()->asRect());
    fadingObject_->playAnim(ResourcesFadingObject::FadeOutAnim::SlideDown1);
    // Fades for as long as the window slides, so both end together.
    if (backBlackCurtain_)
        backBlackCurtain_->close(fadingObject_->getTimeLength(ResourcesFadingObject::FadeOutAnim::SlideDown1), nullptr);
    transition(State::Closing);
}

// --- the body

void ResourcesSimpleWindow::BodyBase::setup(ResourcesSimpleWindow* parent) {
    // A body belongs to one window for good, so a second setup() throws.
    if (isInitialized_) throw Diagnostics::SystemError();
    // Set before setupCore(), which can then use the window.
    parent_ = parent;
    setupCore();
    isInitialized_ = true;
}

void ResourcesSimpleWindow::BodyBase::close(std::function<void()> closedCallback, bool playSE) {
    Callback callback;
    // Left empty when there is nothing to call: a wrapper around an empty function would pass the
    // test in destroyed() and then throw.
    if (closedCallback) callback = [closed = std::move(closedCallback)](ResourcesSimpleWindow*) { closed(); };
    parent_->close(false, std::move(callback), playSE);
}

// Null takes the confirm key away again.
void ResourcesSimpleWindow::BodyBase::confirmBy(engine::Button* button) { confirmBtn_ = button; }

void ResourcesSimpleWindow::BodyBase::closeWith(engine::Button& button, std::function<void()> told) {
    // The window is read at the click, not when the button is wired.
    button.onClick.add([this, close = closing(std::move(told))] { close(parent_); });
}

engine::Vector2 ResourcesSimpleWindow::BodyBase::WindowSize() const { return parent_->bodyRoot_->size(); }

void ResourcesSimpleWindow::BodyBase::setWindowSize(engine::Vector2 size) {
    UI::RectTransTransformer::setRectSize(*parent_->bodyRoot_, size);
}

}
