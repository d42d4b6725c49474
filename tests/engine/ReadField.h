#pragma once
#include "base/Value.h"
#include "engine/Fields.h"

namespace engine {

// What a field holds, as it would be written; references as objects.
base::Value readField(const FieldPath& field);

}
