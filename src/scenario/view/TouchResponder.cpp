/*
 * Registers the component and exposes its event number as a field.
 */
#include "scenario/view/TouchResponder.h"

namespace Scenario {

COMPONENT(TouchResponder)

void TouchResponder::fields(engine::Fields& f) { f("eventId_", eventId_); }

}
