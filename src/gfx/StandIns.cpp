// What is still to come in this room, so that templates can name it.
#include "gfx/AuraSky.h"
#include "gfx/GPUParticle.h"
#include "gfx/VColony.h"

COMPONENT(Common::Fx::AuraSky::Root)
COMPONENT(Common::Fx::VColony::Root)
COMPONENT(Common::GPUP::GPUParticle)
