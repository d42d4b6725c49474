/*
 * Declares both types to the engine and lists the component's one field.
 */
#include "core/containers/NodesPosHolder.h"

COMPONENT(Container::NodesPosHolder)
DATA_ASSET(Container::AssetHolderNodes)

void Container::NodesPosHolder::fields(engine::Fields& f) { f("nodeContainer_", nodeContainer_); }
