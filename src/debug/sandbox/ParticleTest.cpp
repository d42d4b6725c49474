// One effect out of the scene's bundles.
#include "assets/SceneResources.h"
#include "engine/Transform.h"
#include "gfx/effects/ParticleSystemEx.h"

namespace Sandbox {

class ParticleTest : public ComponentEx {
public:
    void started() override {
        const auto source = SceneResources::load<engine::Object>("Tap_particle");
        particle_ = engine::instantiate(source.get())->get<Fx::ParticleSystemEx>();
        particle_->transform()->setParent(transform(), false);
        particle_->play();
    }

private:
    engine::Ref<Fx::ParticleSystemEx> particle_;
};

}

COMPONENT(Sandbox::ParticleTest)
