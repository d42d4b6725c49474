#pragma once
#include <string_view>

namespace base {
class Value;
}

namespace engine {

class Object;

// Calls an operation by the name under which components list it in `fields()`, on every component of the object that
// has it. False: none has. Clip events and messages of the platform come this way.
bool callOperation(Object& object, std::string_view name, const base::Value& argument);
bool hasOperation(Object& object, std::string_view name);

}
