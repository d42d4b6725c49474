/*
 * Finds objects of the game by name or by test, walking from a start object through its active
 * descendants; an empty target finds nothing and gives another empty one, so lookups can be
 * chained unchecked.
 */
#include "screens/tutorial/Target.h"
#include "app/Game.h"
#include "engine/Transform.h"

namespace Common::TutorialMask {

Target::Target(engine::Transform* transform) : obj_(transform ? transform->object() : nullptr), trans_(transform) {}

Target Target::create() {
    const auto game = Game::Instance();
    return game ? Target(game->transform()->root()->object()) : Target();
}

Target Target::get(const std::string& name) const {
    return get([&](const engine::Object& object) { return object.name() == name; });
}

Target Target::get(const Test<engine::Object>& test) const {
    engine::Transform* found = nullptr;
    if (obj_)
        obj_->visit(false, [&](engine::Object& object) {
            if (test(object)) found = object.transform();
            return found != nullptr;
        });
    return Target(found);
}

bool Target::isBelow(const engine::Component& component, const Target& top) {
    // The root is compared, not each ancestor, so top has to be a root object itself.
    return top.obj_ && component.transform()->root() == top.obj_->transform();
}

}
