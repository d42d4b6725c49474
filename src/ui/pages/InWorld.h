#pragma once
#include "engine/Component.h"

namespace Pages {

// For 3D below a page, which slides and is scaled with its canvas. On the root of a template of its own, since whatever
// stands in the page's template is a rectangle too. It keeps the object at the world's origin, unturned and unscaled.
//
//     HangarStage
//         @Pages.InWorld
//         Floor
//             @MeshFilter  mesh=quad
class InWorld : public engine::Component {
public:
    static constexpr int UpdateOrder = 1000; // after all that moves pages

    void created() override { place(); }
    void parentChanged() override { seen_ = 0, place(); }
    void eachLateUpdate() override { place(); }

private:
    void place();
    uint32_t seen_ = 0; // the parent's placement
};

}
