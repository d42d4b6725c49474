/*
 * Words the error for a required component that is missing, and throws it.
 */
#include "core/SceneObjectHelper.h"
#include <stdexcept>

namespace Core {

void SceneObjectHelper::refuse(const std::type_info& type, const engine::Object& object, std::string_view where,
                               std::string_view message) {
    std::string name = engine::ClassInfo::nameOf(type);
    std::string text =
        name.substr(name.rfind('.') + 1) + " not found in \"" + object.name() + "\"" + std::string(where);
    if (!message.empty()) text += " : " + std::string(message);
    throw std::runtime_error(text);
}

}
