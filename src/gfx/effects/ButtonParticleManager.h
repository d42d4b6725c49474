#pragma once
#include "base/Hash.h"
#include "engine/Component.h"
#include "engine/Math.h"
#include <map>

namespace engine {
class Camera;
}

namespace Fx {

class ParticleSystemEx;

// The bursts under a finger that taps a button.
class ButtonParticleManager : public engine::Component {
public:
    enum class ParticleType { Default, Back };
    using Type = ParticleType;

    // Without a manager, and before their templates are there, these play nothing.
    static void tryPlay(ParticleType type, engine::Vector2 scPos);
    static void tryPlay(const ParticleSystemEx* pSysTemplate, engine::Vector2 scPos); // a button's own

    void created() override;
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> showCamera_;
    std::map<ParticleType, base::Hash> names_;
};

}
