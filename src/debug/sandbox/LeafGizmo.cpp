/*
 * Draws a wire box for an object. When the component starts, it gives its object a mesh filter and
 * a renderer and passes on the colour. The mesh is built at the first start and shared by later
 * ones; it is one unit wide around the origin, so the transform alone gives size and place.
 */
#include "debug/sandbox/LeafGizmo.h"
#include "engine/drawing/Renderer.h"

COMPONENT(Sandbox::LeafGizmo)

namespace Sandbox {

// The twelve edges of a box; one for all.
static engine::Mesh* edges() {
    static engine::Ref<engine::Mesh> edges_g;
    if (edges_g) return edges_g;
    edges_g = new engine::Mesh("edges");
    std::vector<engine::Vector3> corners;
    std::vector<int> lines;
    for (int corner = 0; corner < 8; ++corner) {
        corners.push_back({corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f});
        // Bits 1, 2 and 4 stand for x, y and z. A line goes only from a clear bit to a set one, so
        // no edge comes twice: corner 0 gives 0-1, 0-2 and 0-4, corner 5 gives 5-7, corner 7 none.
        for (const int way : {1, 2, 4})
            if (!(corner & way)) lines.insert(lines.end(), {corner, corner | way});
    }
    edges_g->setPositions(corners);
    edges_g->setLines(lines);
    return edges_g;
}

void LeafGizmo::fields(engine::Fields& f) { f("color", color); }

void LeafGizmo::started() {
    object()->setName("LeafGizmo");
    object()->add<engine::MeshFilter>()->setSharedMesh(edges());
    auto* renderer = object()->add<engine::MeshRenderer>();
    renderer->setSharedMaterial(engine::Material::named("Engine/Texture"));
    renderer->sharedMaterial()->setColour(color);
}

}
