#pragma once
#include "core/ServiceLocator.h"
#include "ui/LoadingEffect.h"

namespace Boot {

// A loading effect for as long as this lives, also when a restart ends what it was shown for. Scenes without effects
// show none.
class LoadingMark {
public:
    explicit LoadingMark(Common::LoadingEffect::Type type)
        : handle_(ServiceLocator<Common::LoadingEffect>::InstanceOrNull() ? Common::LoadingEffect::play(type)
                                                                          : nullptr) {}
    LoadingMark(const LoadingMark&) = delete;
    ~LoadingMark() { end(); }
    void end() {
        if (auto handle = std::exchange(handle_, nullptr)) handle->Dispose();
    }

private:
    std::shared_ptr<Common::LoadingEffect::Handle> handle_;
};
using LoadingMarkPtr = std::shared_ptr<LoadingMark>;

inline LoadingMarkPtr showLoading(Common::LoadingEffect::Type type) { return std::make_shared<LoadingMark>(type); }

}
