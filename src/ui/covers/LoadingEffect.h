#pragma once
#include "core/ComponentEx.h"
#include "engine/StackNames.h"
#include "engine/widgets/EventSystem.h"
#include "ui/input/SystemButtonListener.h"

namespace Common {

// Shows that something loads or connects. While any effect is asked for, nothing below can be pressed or backed out of.
class LoadingEffect : public ComponentEx {
public:
    enum class Type { Connecting, ConnectingDark, SetupBattle, Loading, Clear, ProgressDot };

    // The effect is seen as long as one of these isn't disposed. Dropping one without that is reported.
    class Handle {
    public:
        Handle(LoadingEffect* parent, Type type);
        ~Handle();
        Handle(const Handle&) = delete;
        void Dispose();
        engine::Object* Body() const; // of the effect, for those who drive a widget in it

    private:
        engine::Ref<LoadingEffect> parent_;
        Type type_;
        engine::CallStack stack_; // of who asked for it
        bool isDisposed_ = false;
    };

    static void setup(engine::Transform* parentCanvas);
    static std::shared_ptr<Handle> play(Type type); // null without a service: callers must allow for that
    static engine::Stream<engine::Unit> playAsObservable(Type type, float delay); // as long as it is subscribed

    // The stream, with an effect that comes after the delay and goes when it completes.
    template <class T>
    static engine::Stream<T> playWithStream(const engine::Stream<T>& stream, Type type, float delay) {
        return engine::Stream<T>::create([=](engine::Observer<T> observer) {
            engine::Subscription effect = playAsObservable(type, delay).subscribe();
            // Where the game begins anew nothing comes any more, and nobody disposes: it goes with the stream.
            std::shared_ptr<void> last(nullptr, [effect](void*) { effect.dispose(); });
            engine::Subscription source = stream.subscribe([observer](const T& v) { observer.next(v); },
                                                           [observer](std::exception_ptr e) { observer.fail(e); },
                                                           [observer, effect] {
                                                               effect.dispose();
                                                               observer.complete();
                                                           });
            return engine::Subscription::onDispose([source, effect, last] {
                source.dispose();
                effect.dispose();
            });
        });
    }

private:
    struct Effect {
        engine::Ref<engine::Object> body;
        int callCount = 0;
    };
    void setupCore(engine::Transform* parent);
    void count(Type type, int by);
    void refreshCtrlState();

    std::vector<Effect> effects_; // by type
    engine::Ref<InputSystem::SystemButtonListener> systemBtnLister_;
    engine::EventSystem::Block block_;
};

}
