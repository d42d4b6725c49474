/*
 * Hands the cluster's two fields, each with its name, to the engine.
 */
#include "gfx/EffectDataCluster.h"
#include "engine/Collider.h"

COMPONENT(Common::EffectDataCluster)

namespace Common {

void EffectDataCluster::fields(engine::Fields& f) {
    f("scaleRoot_", scaleRoot_);
    f("colList_", colList_);
}

}
