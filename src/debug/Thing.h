#pragma once
#include "base/Hash.h"
#include "engine/Math.h"
#include <memory>

namespace UserData {
class Unit;
}
namespace engine {
class Mesh;
class Object;
class Transform;
}

namespace Debug {

// A plain shape of one colour, of which pages for developers build their fields. Without a parent it stands alone.
engine::Object* thing(const char* name, engine::Mesh* mesh, engine::Transform* parent, engine::Vector3 at,
                      engine::Vector3 scale, engine::Colour colour);

// A character who wears what everybody can fall back on.
std::shared_ptr<UserData::Unit> plainUnit(base::Hash charaId);

}
