#pragma once
#include "base/EnumNames.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

// The values of an enumeration as a column of buttons, below the name of the chosen one.
template <class E>
void choose(int column, E& value) {
    using engine::Gui, engine::Rect;
    const float x = float(column) * 110 + 10;
    float y = 31;
    for (const base::EnumName& each : base::enumNames<E>()) {
        if (E(each.value) == value) Gui::label(Rect{x, 10, 100, 20}, each.name);
        if (Gui::button(Rect{x, y, 100, 20}, each.name)) value = E(each.value);
        y += 21;
    }
}

}
