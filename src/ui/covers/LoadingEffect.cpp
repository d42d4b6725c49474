/*
 * Shows loading effects by counting how many handles ask for each one. setup() has to run first:
 * it makes a hidden copy of every effect under the given parent. play() then answers a Handle
 * whose constructor adds one to the count and whose Dispose() takes it off again, while
 * playAsObservable() ties such a handle to a subscription. Every change of a count shows or hides
 * the effect and decides anew whether input is blocked.
 */
#include "ui/covers/LoadingEffect.h"
#include "assets/Loader.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "engine/files/Bundle.h"

using Diagnostics::Error;

namespace Common {

COMPONENT(LoadingEffect)

namespace {
// In the order of Type, whose value is the index into effects_: Loading is 3 and so takes the
// fourth path.
constexpr const char* paths[] = {"Common/LoadingEffect/Connecting/ConnectingEffect",
                                 "Common/LoadingEffect/Connecting/ConnectingDarkEffect",
                                 "Common/LoadingEffect/SetupBattle/SetupBattleEffect",
                                 "Common/LoadingEffect/Loading/LoadingEffect",
                                 "Common/LoadingEffect/ClearEffect",
                                 "Common/LoadingEffect/ProgressDot"};
}

void LoadingEffect::setup(engine::Transform* parentCanvas) {
    if (ServiceLocator<LoadingEffect>::Valid()) ServiceLocator<LoadingEffect>::clear(); // of the scene before
    ServiceLocator<LoadingEffect>::Instance()->setupCore(parentCanvas);
}

void LoadingEffect::setupCore(engine::Transform* parent) {
    for (const char* path : paths) {
        auto original = engine::Resources::load<engine::Object>(path);
        engine::Object* body = original ? engine::instantiate(original.get(), parent) : nullptr;
        if (!body) Error::stop(std::string("there is no effect ") + path);
        if (body) body->setActive(false);
        // Added even without a body, so that the effects after it keep their index.
        effects_.push_back({body});
    }
    systemBtnLister_ = object()->getOrAdd<InputSystem::SystemButtonListener>();
    systemBtnLister_->setControllableMarginTimeLength(0.1f);
    systemBtnLister_->setPriority(InputSystem::SystemButtonListener::Priority::Frontmost);
    refreshCtrlState();
}

std::shared_ptr<LoadingEffect::Handle> LoadingEffect::play(Type type) {
    auto service = ServiceLocator<LoadingEffect>::InstanceOrNull();
    if (!service || size_t(type) >= service->effects_.size()) {
        Error::warn("");
        return nullptr;
    }
    return std::make_shared<Handle>(service, type);
}

// The effect starts when the wait ends, at the end of the frame for a delay of 0 or less. Both
// lambdas share one slot for the handle, which stays empty until then.
engine::Stream<engine::Unit> LoadingEffect::playAsObservable(Type type, float delay) {
    return engine::Stream<engine::Unit>::create([=](engine::Observer<engine::Unit> observer) {
        auto handle = std::make_shared<std::shared_ptr<Handle>>();
        auto wait = delay <= 0 ? engine::frameEnd() : engine::timer(delay).asUnit();
        engine::Subscription waiting = wait.bindTo(ServiceLocator<LoadingEffect>::InstanceOrNull().get())
                                           .subscribe(
                                               [=](const engine::Unit&) {
                                                   *handle = play(type);
                                                   observer.next({});
                                               },
                                               [=](std::exception_ptr e) { observer.fail(e); });
        // After its one value nobody else would keep the stream, and the effect with it.
        return engine::Subscription::onDispose([=, kept = observer] {
            // The wait ends first, so that it can't fill the slot after it has been emptied. If
            // the effect never began, there is nothing to dispose.
            waiting.dispose();
            if (auto shown = std::exchange(*handle, nullptr)) shown->Dispose();
        });
    });
}

// Two handles of one type bring the count to 2. Disposing the first leaves 1 and the effect stays;
// the second brings 0 and hides it.
void LoadingEffect::count(Type type, int by) {
    Effect& effect = effects_[size_t(type)];
    effect.callCount += by;
    if (effect.callCount < 0) {
        Error::warn("");
        // Left at -1, the next request would only reach 0 and show nothing.
        effect.callCount = 0;
    }
    if (effect.body) effect.body->setActive(effect.callCount > 0);
    refreshCtrlState();
}

void LoadingEffect::refreshCtrlState() {
    // One block serves all effects: it is taken with the first request and released when every
    // count is back at 0.
    bool isAsked = std::any_of(effects_.begin(), effects_.end(), [](const Effect& e) { return e.callCount != 0; });
    if (systemBtnLister_) systemBtnLister_->setForceDisabled(!isAsked);
    if (!isAsked)
        block_.release();
    else if (!block_)
        block_ = engine::EventSystem::Block(engine::EventSystem::current());
}

LoadingEffect::Handle::Handle(LoadingEffect* parent, Type type)
    : parent_(parent), type_(type), stack_(engine::CallStack::here()) {
    parent_->count(type, 1);
    if (type == Type::Loading) IO::Loader::LoadingPriority(IO::Loader::LoadingPriorityType::High);
}

LoadingEffect::Handle::~Handle() {
    // Only reports. The count is taken back in Dispose() alone.
    if (!isDisposed_) Error::stop("Handle is not disposed:\n" + stack_.names());
}

void LoadingEffect::Handle::Dispose() {
    // A second call must not lower the count again, as that would take away the share of another
    // handle.
    if (std::exchange(isDisposed_, true)) return Error::warn("");
    if (type_ == Type::Loading) IO::Loader::LoadingPriority(IO::Loader::LoadingPriorityType::Low);
    if (parent_) parent_->count(type_, -1);
}

engine::Object* LoadingEffect::Handle::Body() const {
    return parent_ ? parent_->effects_[size_t(type_)].body.get() : nullptr;
}

}
