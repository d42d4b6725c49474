#pragma once
#include "base/Value.h"

namespace packer {

// The template of a component that nobody has written one for, put together from the pieces of all screens. Throws
// where there is no such component.
base::Value stubOf(const std::string& name, const std::string& className);
// The same as text, to draw on from there.
std::string printedStub(const std::string& className);

}
