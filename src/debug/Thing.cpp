#include "debug/Thing.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "user/Unit.h"

namespace Debug {

using namespace engine;

Object* thing(const char* name, Mesh* mesh, Transform* parent, Vector3 at, Vector3 scale, Colour colour) {
    Object* object = Object::create(name, parent);
    object->transform()->setLocalPosition(at);
    object->transform()->setLocalScale(scale);
    object->add<MeshFilter>()->setSharedMesh(mesh);
    auto* renderer = object->add<MeshRenderer>();
    renderer->setSharedMaterial(Material::named("Engine/Texture"));
    renderer->sharedMaterial()->setColour(colour);
    return object;
}

std::shared_ptr<UserData::Unit> plainUnit(base::Hash charaId) {
    auto chara = std::make_shared<UserData::Chara>(charaId, 1, 0, 0, 0, base::Hash(), std::vector<base::Hash>(),
                                                   nullptr, nullptr, nullptr, nullptr, base::Hash());
    return std::make_shared<UserData::Unit>(chara, false);
}

}
