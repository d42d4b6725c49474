#pragma once
#include "engine/animation/ClipData.h"

namespace engine {

class Object;

// Calls the operation on every component of the object that lists it. One that nobody has is reported once.
void call(Object& object, const ClipEvent& event);

}
