/*
 * Declares a widget that keeps two lists of materials: the shared ones it was given and its own
 * copies, which are what it draws with. Changing a copy leaves the shared material as it was.
 */
#pragma once
#include "core/ComponentEx.h"

namespace engine {
class CanvasRenderer;
class Material;
class Mesh;
}

namespace UI {

// Shows any mesh among the widgets, with materials of its own.
class MeshView : public ComponentEx {
public:
    using Materials_ = std::vector<engine::Ref<engine::Material>>;

    void setMesh(engine::Mesh* mesh);
    void setSharedMaterials(const Materials_& materials); // copied; empty entries stay empty
    // Does nothing without a renderer or while switched off; enabled() calls it again.
    void assignMaterials();
    engine::Mesh* Mesh() const { return mesh_; }
    const Materials_& SharedMaterials() const { return sharedMatList_; }
    // Setting shared materials destroys these copies, so don't hold on to them.
    const Materials_& Materials() const { return matList_; }
    engine::CanvasRenderer* UiRenderer() const { return uiRenderer_; }

    void created() override;
    void enabled() override;
    void disabled() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void dropMaterials();
    engine::Ref<engine::Mesh> mesh_;
    // The shared list starts with one empty entry.
    Materials_ sharedMatList_{1}, matList_;
    engine::Ref<engine::CanvasRenderer> uiRenderer_;
};

}
