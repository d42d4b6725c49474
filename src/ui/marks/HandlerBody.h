#pragma once
#include "core/ComponentEx.h"
#include "core/Diagnostics.h"

namespace Common {

// Many small widgets stand in a page's template as a handler, which makes the widget itself from a template of its own.
template <class Body>
Body* makeBody(const engine::Component& handler, const engine::Ref<Body>& prefab) {
    if (prefab) return engine::instantiate(prefab.get(), handler.transform());
    Diagnostics::Error::warn("prefab_ is null");
    return nullptr;
}

}
