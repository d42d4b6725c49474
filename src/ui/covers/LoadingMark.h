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

}
