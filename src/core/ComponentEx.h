#pragma once
#include "engine/Object.h"
#include "engine/Stream.h"

// The base of the game's components.
class ComponentEx : public engine::Component {
public:
    engine::RectTransform* rectTransform() const { return object()->rect(); } // null when it has no rectangle
    engine::Stream<engine::Unit> UpdateAsObservable() { return engine::updates(*this); }
};
