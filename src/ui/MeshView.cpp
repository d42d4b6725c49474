/*
 * Passes a mesh and copies of the shared materials to a canvas renderer. Both are remembered while
 * the component is off and handed over when it is switched on, so they can be set at any time.
 */
#include "ui/MeshView.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/widgets/Graphic.h"

namespace UI {

COMPONENT(MeshView)

void MeshView::fields(engine::Fields& f) {
    f("mesh_", mesh_);
    f("sharedMatList_", sharedMatList_);
}

void MeshView::created() {
    uiRenderer_ = object()->getOrAdd<engine::CanvasRenderer>();
    setSharedMaterials(Materials_(sharedMatList_));
}

void MeshView::setMesh(engine::Mesh* mesh) {
    mesh_ = mesh;
    // Before created() there is no renderer yet; enabled() hands the stored mesh over later.
    if (!uiRenderer_) return;
    uiRenderer_->clear();
    if (isActiveAndEnabled()) uiRenderer_->setMesh(mesh);
}

void MeshView::dropMaterials() {
    for (auto& each : matList_)
        if (each) engine::destroy(each);
    matList_.clear();
}

void MeshView::setSharedMaterials(const Materials_& materials) {
    sharedMatList_ = materials;
    dropMaterials();
    // An empty entry is kept as null, so the indices of both lists agree.
    for (auto& each : sharedMatList_) matList_.push_back(each ? new engine::Material(*each) : nullptr);
    assignMaterials();
}

void MeshView::assignMaterials() {
    if (!uiRenderer_ || !isActiveAndEnabled()) return;
    uiRenderer_->setMaterialCount(int(matList_.size()));
    // An empty entry is skipped, yet the later materials keep their own slots.
    for (size_t i = 0; i < matList_.size(); ++i)
        if (matList_[i]) uiRenderer_->setMaterial(matList_[i], int(i));
}

void MeshView::enabled() {
    setMesh(mesh_);
    assignMaterials();
}

void MeshView::disabled() {
    if (uiRenderer_) uiRenderer_->clear();
}

// The copies were made here with new, so they are destroyed here; the shared materials are left
// alone.
void MeshView::destroyed() { dropMaterials(); }

}
