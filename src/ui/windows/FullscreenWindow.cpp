/*
 * Opens windows in a shared frame and fills them once their content is loaded. staticSetup()
 * prepares the root and the frame's template; showCore() clones the frame and listens to a stream
 * such as load() builds. That stream gives the body's template first, for the backdrop, and then
 * template and answer together, from which takeBody() makes, sets up and shows the body. Failures
 * end in giveUp(), which reports them and closes the window.
 */
#include "ui/windows/FullscreenWindow.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "engine/Report.h"
#include "engine/animation/Animator.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/Backdrop.h"
#include "ui/text/UITextEx.h"

namespace Common::FullscreenWindow {

using Diagnostics::Error;
using engine::Object;
using engine::Ref;
using engine::Stream;

COMPONENT(RootFrame)

void RootFrame::fields(engine::Fields& f) {
    f("animator_", animator_, "FadeIn; FadeOut");
    f("bodyRoot_", bodyRoot_);
    f("titleLabel_", titleLabel_);
    f("titleFrame_", titleFrame_);
    f("closeBtn_", closeBtn_);
    f("backdrop_", backdrop_);
    f("systemBtnListner_", systemBtnListner_);
}

// A closing frame stays in the list until its object is destroyed, so readers may meet one with
// IsClosing() set.
void RootFrame::created() { allRoots_.push_back(this); }
void RootFrame::destroyed() { std::erase(allRoots_, this); }

static engine::Serial& frameLoading() {
    static engine::Serial loading;
    return loading;
}

void RootFrame::staticSetup(engine::Transform* parent, std::function<void()> onComplete) {
    if (framePrefab_g && frameRoot_g) engine::destroyNow(frameRoot_g->object());
    // Makes showCore() return null until the new frame is loaded.
    framePrefab_g = nullptr;
    frameRoot_g = Object::createRect("FullscreenWindowsRoot", parent)->rect();
    frameRoot_g->stretch();
    auto load = SceneResources::loadAsync<Object>("FullscreenWindow");
    if (!load) return;
    frameLoading() = load->subscribe([onComplete](const Ref<Object>& frame) {
        if (!frameRoot_g) return Error::stop("");
        // onComplete follows even when no frame came; showCore() then keeps returning null.
        framePrefab_g = frame ? frame->get<RootFrame>() : nullptr;
        if (onComplete) onComplete();
    });
}

RootFrame* RootFrame::showCore(const Stream<Loaded>& loadPrefabStream, const std::string& title, OnSetup onSetup,
                               OnClose onClose, bool showCloseBtn) {
    if (!framePrefab_g || !frameRoot_g) return nullptr;
    frameRoot_g->setLast();
    RootFrame* frame = engine::instantiate(framePrefab_g, frameRoot_g);
    frame->titleLabel_->setText(title);
    if (!title.empty()) frame->animator_->play("FadeIn");
    frame->onClose_ = std::move(onClose);
    frame->closeBtn_->object()->setActive(showCloseBtn);
    frame->closeBtn_->onClick.add([frame] {
        if (frame->body_) frame->body_->onCloseBtn();
    });
    engine::track<Loaded>(
        frame->bodyLoadingHandle_, loadPrefabStream.bindTo(frame),
        [frame, onSetup](const Loaded& loaded) {
            if (loaded.isAll)
                frame->takeBody(loaded, onSetup);
            else if (loaded.body)
                frame->showPlaceOf(*loaded.body);
        },
        [frame](std::exception_ptr error) { frame->giveUp(error); });
    return frame;
}

void RootFrame::showPlaceOf(const Object& body) {
    const auto* place = body.get<Pages::Backdrop>();
    if (place && backdrop_) backdrop_->object()->getOrAdd<Pages::PlaceImage>()->show(place->Views());
}

void RootFrame::takeBody(const Loaded& loaded, const OnSetup& onSetup) {
    auto* body = loaded.body ? loaded.body->get<BodyBase>() : nullptr;
    if (!body || !loaded.answer)
        return giveUp(std::make_exception_ptr(
            std::runtime_error(body ? "the server gave no answer" : "there is no template for the body")));
    body_ = engine::instantiate(body, bodyRoot_);
    // Comes before onSetup, so that Parent() already answers there.
    body_->preSetup(this);
    try {
        if (onSetup) onSetup(body_, loaded.answer.get());
    } catch (...) {
        if (body_) engine::destroyNow(body_->object()); // nobody sees half of it
        return giveUp(std::current_exception());
    }
    // onSetup may have closed the window, which clears body_.
    if (body_) body_->showBody();
}

void RootFrame::giveUp(std::exception_ptr error) {
    engine::report(error, "the window \"" + titleLabel_->text() + "\"");
    close();
}

void RootFrame::close() {
    if (isClosing_ || (body_ && !body_->IsEnableToClose())) return;
    isClosing_ = true;
    // Ends the loading, so that no body arrives in a closing frame.
    bodyLoadingHandle_ = nullptr;
    if (body_) body_->hideBody();
    animator_->play("FadeOut");
    // Taken out of the member so that it is called once, and before body_ is cleared, as it gets
    // the body.
    if (auto onClose = std::exchange(onClose_, nullptr)) onClose(body_);
    // Outlasts the body's default fade-out of 0.35 s; unscaled time lets it run on in a paused
    // game.
    engine::timer(0.4, engine::Clock::Unscaled).bindTo(this).subscribe([this](int64_t) { engine::destroy(object()); });
    body_ = nullptr;
}

void RootFrame::eachUpdate() {
    if (!systemBtnListner_->IsEscapeKeyTapped(false)) return;
    Sound::Player::playSE("button_negative");
    // Until the body is there, the key closes the frame itself; afterwards the body decides.
    body_ ? body_->onCloseBtn() : close();
}

// Timer and disposal share the mark: disposed before the delay is over, the timer is cancelled and
// nothing shows; afterwards the reset takes the effect away.
engine::Subscription BodyBase::showConnecting(float delay) {
    auto mark = std::make_shared<LoadingMarkPtr>();
    engine::Subscription wait = engine::timer(delay, engine::Clock::Unscaled).subscribe([mark](int64_t) {
        *mark = showLoading(LoadingEffect::Type::Connecting);
    });
    return engine::Subscription::onDispose([wait, mark] {
        wait.dispose();
        mark->reset();
    });
}

Stream<RootFrame::Loaded> BodyBase::load(const std::string& prefabName, const Stream<PreLoaded>& preLoadingProcess) {
    // A template that can't be asked for becomes null, which takeBody() reports.
    const auto body = SceneResources::loadAsync<Object>(prefabName).value_or(Stream<Ref<Object>>::value(nullptr));
    return Stream<RootFrame::Loaded>::create([=](engine::Observer<RootFrame::Loaded> observer) {
        // Passes the template on ahead of the rest, with isAll false, so that showPlaceOf() can
        // fill the backdrop early.
        const auto told = body.doOnValue([observer](const Ref<Object>& prefab) { observer.next({.body = prefab}); });
        // The timer sets a minimum: with the template at 0.1 s and the answer at 0.2 s the full
        // value comes at 0.3 s; with the answer at 1.2 s it comes then.
        return engine::whenAll(preLoadingProcess, told, engine::timer(0.3, engine::Clock::Unscaled))
            .subscribe(
                [observer](const std::tuple<PreLoaded, Ref<Object>, int64_t>& all) {
                    observer.next({std::get<1>(all), std::get<0>(all), true});
                },
                [observer](std::exception_ptr error) { observer.fail(error); }, [observer] { observer.complete(); });
    });
}

}
