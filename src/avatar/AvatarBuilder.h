#pragma once
#include "engine/Stream.h"
#include <memory>

namespace UserData {
class Unit;
}
namespace engine {
class Object;
}

namespace Common::Avatar {

class MirelAvatarProvider;

// Builds a character's figure.
class AvatarBuilder {
public:
    engine::Stream<engine::Ref<engine::Object>> load(std::shared_ptr<UserData::Unit> playerSetting);
    const std::shared_ptr<MirelAvatarProvider>& AvatarProvider() const { return provider_; }
    void Dispose() { provider_ = nullptr; }

private:
    std::shared_ptr<MirelAvatarProvider> provider_;
};

}
