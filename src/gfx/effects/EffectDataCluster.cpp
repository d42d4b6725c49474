/*
 * Binds the cluster's scale root and collider list to their field names.
 */
#include "gfx/effects/EffectDataCluster.h"
#include "engine/physics/Collider.h"

COMPONENT(Common::EffectDataCluster)

namespace Common {

void EffectDataCluster::fields(engine::Fields& f) {
    f("scaleRoot_", scaleRoot_);
    f("colList_", colList_);
}

}
