/*
 * Runs a modal window from its opening to its end, with a state that goes from Setup through
 * OpeningReady, Opening and Idle to Closing. createCore() makes the shell, opens it at once and
 * subscribes to the body's template, which may come later; take() then puts the body in.
 * eachUpdate() moves the state on as the animations complete, and in Idle it hears the keys. An
 * animated close() only starts the way out: a later update destroys the object, and destroyed()
 * then calls the closed callback.
 */
#include "ui/windows/SimpleWindow.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/InputField.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/BackKeyChecker.h"
#include "ui/windows/BackBlackCurtain.h"

namespace Sub::UI::SimpleWindow {

COMPONENT(SimpleWindow)

using engine::Object;
using engine::RectTransform;
using engine::Ref;

static constexpr float SoundDelay = 0.03f;

struct SimpleWindow::WindowTemplateCache {
    Ref<Object> window = SceneResources::load<Object>("SimpleWindow");
};

void SimpleWindow::fields(engine::Fields& f) {
    f("closeBtnArea_", closeBtnArea_);
    f("bodyRoot_", bodyRoot_);
    f("contentRoot_", contentRoot_);
    f("closeBtn_", closeBtn_);
    f("fadingObject_", fadingObject_);
    f("bodyFrame_", bodyFrame_);
    f("seNameOpen_", seNameOpen_);
    f("seNameClose_", seNameClose_);
}

// --- opening

SimpleWindow::BodyLoader SimpleWindow::load(const std::string& bodyTemplateName) {
    auto assets = SceneResources::loadAsync<Object>(bodyTemplateName);
    // An empty stream ends without a value, so the `end` handler in createCore() gives the window
    // up.
    if (!assets) return BodyLoader::empty().named(bodyTemplateName);
    return assets->map([](const Ref<Object>& found) { return Ref<BodyBase>(found ? found->get<BodyBase>() : nullptr); })
        .named(bodyTemplateName);
}

SimpleWindow* SimpleWindow::createCore(RectTransform* parent, const BodyLoader& loader, WindowOptions options,
                                       OnLoaded onLoaded) {
    auto* shell = Singleton<WindowTemplateCache>::Instance()->window->get<SimpleWindow>();
    const Ref<SimpleWindow> window = engine::instantiate(shell, parent);
    // The options must be there before open(), which reads the layer, the size and the animation
    // from them.
    window->options_ = std::move(options);
    try {
        window->open(parent);
    } catch (...) { // half a window would hold all input back
        engine::destroyNow(window->object());
        throw;
    }
    // Shared by `take` and `end`: only the first body is used, and an end after it is no failure.
    auto hasCome = std::make_shared<bool>(false);
    auto take = [window, onLoaded = std::move(onLoaded), hasCome](const Ref<BodyBase>& body) {
        if (!std::exchange(*hasCome, true)) window->take(body, onLoaded);
    };
    auto fail = [window](const std::exception_ptr& error) {
        try {
            std::rethrow_exception(error);
        } catch (const std::exception& e) {
            window->giveUp(e.what());
        }
    };
    auto end = [window, hasCome] {
        if (!*hasCome) window->giveUp("no template");
    };
    window->ldTemplateHdl_ = loader.bindTo(window).subscribe(take, fail, end);
    // Body() may still be null for the caller; what needs the body belongs in onLoaded.
    return window;
}

static bool isWriting() {
    const auto* events = engine::EventSystem::current();
    const auto* field = events && events->selected() ? events->selected()->get<engine::InputField>() : nullptr;
    return field && field->isFocused();
}

void SimpleWindow::open(RectTransform* parent) {
    if (isWriting()) wantClick(); // her next Return is meant for what she writes
    systemButtonListener_ = get<InputSystem::SystemButtonListener>();
    if (options_.layerIdx >= 0) setLayer(object(), options_.layerIdx);
    setBodySize(options_.showBodyFrame ? options_.size : std::nullopt);
    if (!seNameOpen_.empty()) Sound::Player::delayPlaySE(SoundDelay, seNameOpen_);
    allScreenCollider_ = ::UI::UIGraphicHiddenCollider::create(parent);
    fadingObject_->setAlpha(0);
    fadingObject_->setup();
    fadingObject_->playAnim(options_.fadeInAnim);
    // The collider takes hits just while the body doesn't.
    opening_.emplace(bodyRoot_, [this](bool takesHits) {
        if (allScreenCollider_) allScreenCollider_->setTakesHits(!takesHits);
    });
    state_ = State::OpeningReady;
    InputSystem::Statics::forceResetUIPointerExitAndEnter();
}

void SimpleWindow::take(const BodyBase* bodyTemplate, const OnLoaded& onLoaded) {
    if (!bodyTemplate) return giveUp("no body");
    try {
        body_ = engine::instantiate(bodyTemplate, contentRoot_);
        // The body gets its parent here, so setupCore(), lateSetup() and onLoaded, which run in
        // this order, can use the window.
        body_->setup(this);
        body_->lateSetup();
        if (!onLoaded(body_)) giveUp("another class");
    } catch (...) {
        close(false, std::move(closedCallback_)); // half a body is none
        throw;
    }
}

void SimpleWindow::giveUp(const std::string& why) {
    Diagnostics::Error::stop("a window's body doesn't come: " + why);
    // close() replaces the stored callback, so the present one is handed back in; otherwise
    // whoever waits for the end of the window wouldn't hear of it.
    close(false, std::move(closedCallback_));
}

void SimpleWindow::setLayer(Object* object, int layer) { object->setLayerOfBranch(layer); }

void SimpleWindow::setBodySize(std::optional<engine::Vector2> size) {
    if (size) return ::UI::RectTransTransformer::setRectSize(*bodyRoot_, *size);
    bodyRoot_->stretch();
    // Nothing here turns the frame on again when a size is set later.
    if (bodyFrame_) bodyFrame_->setActive(false);
}

engine::Vector2 SimpleWindow::BodySize() const { return bodyRoot_->size(); }

void SimpleWindow::putCloseButtonOn(RectTransform& panel) {
    if (!closeBtn_) return;
    RectTransform& button = *closeBtn_->rectTransform();
    button.setParent(&panel, false);
    button.setAnchoredPosition({-6, -6});
}

// --- while it stands

void SimpleWindow::created() { ++openedCount_g; }

void SimpleWindow::makeCurtain() {
    backBlackCurtain_ = BackBlackCurtain::create(closeBtnArea_, [this] {
        if (state_ == State::Opening || state_ == State::Idle) goBack();
    });
    backBlackCurtain_->transform()->setFirst();
    if (!closeBtn_) return;
    // Without a back callback the button would do nothing, so it is hidden even if the options ask
    // for it.
    const bool isShown = options_.showCloseButton && options_.backButtonCallback;
    if (isShown) closeBtn_->onClick.add([this] { goBack(); });
    closeBtn_->object()->setActive(isShown);
}

void SimpleWindow::goBack() {
    // A copy is called, because the callback may destroy the window, and options_ with it, while
    // it runs.
    if (auto callback = options_.backButtonCallback) callback(this);
}

void SimpleWindow::eachUpdate() {
    switch (state_) {
    case State::Setup: break;
    case State::OpeningReady:
        state_ = State::Opening; // also if the curtain fails
        makeCurtain();
        break;
    case State::Opening:
        if (!fadingObject_->isAnimComplete()) break;
        removeCollider();
        opening_.reset();
        state_ = State::Idle;
        break;
    case State::Idle:
        if (!systemButtonListener_) break;
        // The back key goes before Return. Return presses the confirm button only if the body has
        // one, no click is demanded and activateNextIn() finds no further input field to go to.
        if (systemButtonListener_->IsEscapeKeyTapped(true))
            goBack();
        else if (body_ && body_->confirmBtn_ && !wantsClick_ && systemButtonListener_->IsConfirmKeyTapped() &&
                 !engine::InputField::activateNextIn(*body_->object()))
            body_->confirmBtn_->forcePress();
        break;
    case State::Closing:
        if (fadingObject_->isAnimComplete()) engine::destroyNow(object());
        break;
    default: throw Diagnostics::SystemError();
    }
}

// --- closing

SimpleWindow::Callback SimpleWindow::closing(std::function<void()> told) {
    return [told = std::move(told)](SimpleWindow* window) {
        // `told` runs as the closing begins, whereas a callback given to close() waits until the
        // window is destroyed.
        window->close();
        if (told) told();
    };
}

void SimpleWindow::close(bool isImmediate, Callback closedCallback, bool playSE) {
    if (isDestroyed()) return;
    // Otherwise a body that comes late would be put into a window that is closing.
    ldTemplateHdl_.dispose();
    // Stored before the checks below, so a call during Closing still counts, and one without a
    // callback clears the earlier one.
    closedCallback_ = std::move(closedCallback);
    Common::BackKeyChecker::tellBackKeyProcIsDone();
    // This way out has no sound, no animation and no onBeginClosing(), but destroyed() still calls
    // the callback.
    if (isImmediate || state_ == State::Setup) return engine::destroyNow(object());
    if (state_ == State::Closing) return;
    state_ = State::Closing;
    if (playSE) Sound::Player::delayPlaySE(SoundDelay, seNameClose_);
    // The collider of the opening is still there if the window closes before Idle; then it is used
    // again.
    if (!allScreenCollider_)
        if (auto* parent = transform()->parent())
            allScreenCollider_ = ::UI::UIGraphicHiddenCollider::create(parent->asRect());
    fadingObject_->playAnim(options_.fadeOutAnim);
    if (backBlackCurtain_) backBlackCurtain_->close(fadingObject_->getTimeLength(options_.fadeOutAnim));
    auto* group = fadingObject_->get<engine::CanvasGroup>();
    opening_.emplace(
        transform(),
        [this, group](bool isOpen) {
            // Both follow the same flag: with true neither the collider nor the window takes hits.
            // In open() the collider gives way to the body instead.
            if (allScreenCollider_) allScreenCollider_->setTakesHits(!isOpen);
            group->setTakesHits(!isOpen);
        },
        engine::Opening::Side::Behind);
    // Comes last, with the state already Closing, so a plain close() from within it doesn't start
    // the animation again.
    if (body_) body_->onBeginClosing();
}

void SimpleWindow::removeCollider() {
    // The collider is made for the window's parent, not for the window, so it has to be removed
    // separately.
    if (allScreenCollider_) engine::destroyNow(allScreenCollider_->object());
}

void SimpleWindow::destroyed() {
    // Who asked a question closes it when both go with the page: there is nothing left to move then.
    state_ = State::Closing;
    // Its destructor runs last, so the callback still finds this window counted: with one open,
    // WindowCount() is 1 there and 0 afterwards.
    struct Count { // also when the callback throws
        ~Count() {
            if (--openedCount_g < 0) Diagnostics::Error::stop("");
        }
    } count;
    removeCollider();
    if (auto callback = std::exchange(closedCallback_, nullptr)) callback(this);
}

// --- the body

void BodyBase::setup(SimpleWindow* parent) {
    // A body belongs to one window for its whole life; a second setup would connect its controls
    // twice.
    if (isInitialized_) throw Diagnostics::SystemError();
    parent_ = parent;
    setupCore();
    isInitialized_ = true;
}

void BodyBase::confirmBy(::UI::UIButtonEx* button) { confirmBtn_ = button; }

void BodyBase::close(std::function<void()> closedCallback, bool playSE) {
    SimpleWindow::Callback callback;
    // Wrapped only if set: a wrapper around an empty function would count as a callback and throw
    // when destroyed() calls it.
    if (closedCallback) callback = [closed = std::move(closedCallback)](SimpleWindow*) { closed(); };
    parent_->close(false, std::move(callback), playSE);
}

}
