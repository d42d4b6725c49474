// A mesh that code makes, and a copy that makes its own: each one begins with another corner.
#include "core/ComponentEx.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Gui.h"

namespace Sandbox::GfxTest {

// Builds one triangle in started(), in apply(), and shows it by the filter and renderer of its own
// object. The mesh belongs to this component, so a copied object makes a new one when it starts.
class GfxTestDynamicMesh : public ComponentEx {
public:
    void started() override {
        mesh_ = new engine::Mesh();
        meshFilter_ = dynamic_cast<engine::MeshFilter*>(object()->get("MeshFilter"));
        // Off until apply() has filled the mesh and given it to the filter; its last step turns
        // the renderer on again.
        get<engine::Renderer>()->setEnabled(false);
        apply();
    }

private:
    void apply() {
        mesh_->clear();
        // The counter is shared by all instances, so each one begins a corner further. With first
        // = 1, {0, 0, 0} goes to index 1, {0, 100, 10} to 2 and {100, 0, 10} to 0. The corners
        // only rotate, so the winding stays; the uvs keep to the index and so move to other
        // corners.
        const int first = count_g++;
        engine::Vector3 vertices[3];
        vertices[first % 3] = {0, 0, 0};
        vertices[(first + 1) % 3] = {0, 100, 10};
        vertices[(first + 2) % 3] = {100, 0, 10};
        constexpr int triangles[] = {0, 1, 2};
        constexpr engine::Vector2 uvs[] = {{0, 0}, {1, 0}, {0, 1}};
        mesh_->setPositions(vertices);
        mesh_->setTriangles(triangles);
        mesh_->setUv(uvs);
        // Normals come from positions and triangles, so both must be set before.
        mesh_->updateNormals();
        mesh_->updateBounds();
        meshFilter_->setSharedMesh(mesh_);
        mesh_->setName("SimpleMesh");
        get<engine::Renderer>()->setEnabled(true);
    }

    engine::Ref<engine::Mesh> mesh_;
    engine::Ref<engine::MeshFilter> meshFilter_;
    static inline int count_g = 0;
};

class GfxTestMesh : public ComponentEx {
public:
    void immediateGui() override {
        if (!engine::Gui::button(engine::Rect{256, 64, 128, 128}, "mesh")) return;
        engine::Object* copy = engine::instantiate(mesh->object());
        // The old object goes only after it has been copied; mesh must then point to the copy's
        // component, or the next press would copy a destroyed object.
        engine::destroy(mesh->object());
        copy->transform()->setParent(transform(), false);
        mesh = copy->get<GfxTestDynamicMesh>();
    }
    void fields(engine::Fields& f) override { f("mesh", mesh); }

private:
    engine::Ref<GfxTestDynamicMesh> mesh;
};

}

COMPONENT(Sandbox::GfxTest::GfxTestDynamicMesh)
COMPONENT(Sandbox::GfxTest::GfxTestMesh)
