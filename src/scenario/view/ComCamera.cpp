/*
 * Registers as a component the stage camera whose resetCamera does nothing.
 */
#include "scenario/view/ComCamera.h"

namespace Scenario {

COMPONENT(ComCamera)

}
