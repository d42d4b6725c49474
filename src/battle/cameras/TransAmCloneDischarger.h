#pragma once
#include "battle/cameras/TransAmClone.h"
#include "core/containers/GameObjPool.h"

namespace Common::Avatar {
class MirelAvatarProvider;
}

// The after-images of a battle, eight at most.
class TransAmCloneDischarger {
public:
    using Done = engine::Stream<engine::Unit>;
    ~TransAmCloneDischarger() { stopAll(); }
    Done setup(engine::Transform* root);
    struct Times {
        float interval = 0, keep = 0;
    };
    // One after the other, until it is stopped.
    Done play(Common::Avatar::MirelAvatarProvider* avatar, TransAmEffectType effType, engine::Colour color, Times times,
              StopHandle stop);
    void stopAll();

private:
    using Pool = Container::GameObjPool<TransAmClone>;
    std::shared_ptr<Pool> pool_ = std::make_shared<Pool>(); // empty until it is loaded
};
