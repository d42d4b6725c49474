#pragma once
#include "engine/Component.h"
#include <vector>

namespace engine {

// What a component is to its canvas, as bits. Which class plays which part is looked up once: thousands are asked in
// every frame.
enum CanvasPart : uint8_t {
    IsRenderer = 1,
    IsGraphic = 2,
    IsGroup = 4,
    IsMask = 8,
    IsCanvas = 16,
    IsMeshEffect = 32,
    IsMaterialModifier = 64,
    IsKnown = 128,
};

// Whether there has been a canvas that snaps its widgets to pixels. As long as there is none, nobody looks for hers.
inline bool isAnyPixelPerfect_g = false;

uint8_t learnCanvasPart(const Component& component);
inline std::vector<uint8_t> canvasParts_g; // by the number of the class

inline uint8_t canvasPartOf(const Component& component) {
    const auto number = size_t(component.classInfo().number);
    if (number < canvasParts_g.size() && canvasParts_g[number]) return canvasParts_g[number];
    return learnCanvasPart(component);
}

}
