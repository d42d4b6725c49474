/*
 * Registers the component and exposes its flag bits as one field.
 */
#include "scenario/view/NodeAttribute.h"

namespace Scenario {

COMPONENT(NodeAttribute)

void NodeAttribute::fields(engine::Fields& f) { f("type", type); }

}
