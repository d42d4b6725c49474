#pragma once
#include "core/ServiceLocator.h"
#include "ui/covers/LoadingEffect.h"

namespace Common {

// A loading effect for as long as this lives, also when a restart ends what it was shown for. Scenes without effects
// show none.
class LoadingMark {
public:
    explicit LoadingMark(LoadingEffect::Type type)
        : handle_(ServiceLocator<LoadingEffect>::InstanceOrNull() ? LoadingEffect::play(type) : nullptr) {}
    LoadingMark(const LoadingMark&) = delete;
    ~LoadingMark() { end(); }
    void end() {
        if (auto handle = std::exchange(handle_, nullptr)) handle->Dispose();
    }

private:
    std::shared_ptr<LoadingEffect::Handle> handle_;
};
using LoadingMarkPtr = std::shared_ptr<LoadingMark>;

inline LoadingMarkPtr showLoading(LoadingEffect::Type type) { return std::make_shared<LoadingMark>(type); }

// For what an answer calls. "Connecting…" is seen until then, or until nobody waits for the answer any more.
//     call.bindTo(*this).subscribe(connecting([this](const Answer& answer) { refresh(answer); }));
template <class F>
auto connecting(F callback) {
    return [mark = showLoading(LoadingEffect::Type::Connecting),
            callback = std::move(callback)]<class... A>(A&&... arguments)
        requires std::is_invocable_v<const F&, A...>
    {
        mark->end();
        callback(std::forward<A>(arguments)...);
    };
}

}
