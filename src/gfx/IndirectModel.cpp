/*
 * Keeps the wanted look and place apart from the model, so that they outlast a change of model and
 * can be set before there is one. A new model has its materials recorded, one shared and one
 * copied for each renderer, and then update() puts all settings onto it. The colour decides which
 * of the two materials is worn.
 */
#include "gfx/IndirectModel.h"
#include "assets/AssetLibrary.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/MeshCollider.h"
#include <algorithm>

namespace Sub::Mesh {

using engine::Material;
using engine::MeshRenderer;

static bool areSame(engine::Colour a, engine::Colour b) { return a.r == b.r && a.g == b.g && a.b == b.b && a.a == b.a; }

void IndirectModel::Model(engine::Object* model) {
    if (model_) engine::destroy(model_.get());
    clear();
    model_ = model;
    if (!model) return;
    for (MeshRenderer* renderer : model->getAllInChildren<MeshRenderer>(true)) {
        const engine::Ref<Material> shared = renderer->sharedMaterial();
        if (!shared) continue;
        materials_[renderer] = {shared, new Material(*shared)};
    }
    update();
}

void IndirectModel::clear() {
    // A fresh model still wears its shared materials, so both flags begin as true. The colour
    // counts as changed so that the next applyColor() compares it with the new materials.
    isUseSharedMaterial_ = isLastUseSharedMaterial_ = isColorChanged_ = true;
    materials_.clear();
}

MeshRenderer* IndirectModel::Renderer() const {
    if (!model_) return nullptr;
    MeshRenderer* own = model_->get<MeshRenderer>();
    // With IsMultiSubModel, null means that the model's top object has no renderer itself;
    // renderers() then takes all those below it.
    return own || IsMultiSubModel ? own : model_->getInChildren<MeshRenderer>(true);
}

IndirectModel::Renderers IndirectModel::renderers() const {
    if (MeshRenderer* single = Renderer()) return {single};
    return model_ ? model_->getAllInChildren<MeshRenderer>(true) : Renderers();
}

void IndirectModel::update() {
    if (!model_) return;
    // The parent comes before applyPlace(), as the place is relative to it. Without a parent the
    // model stays where it hangs.
    if (parent_) model_->transform()->setParent(parent_->transform());
    applySharedMaterial();
    applyColor();
    applyPlace();
    for (MeshRenderer* renderer : renderers()) renderer->setEnabled(isVisible_);
    applyCollision();
}

void IndirectModel::applyPlace() {
    if (model_) model_->transform()->setLocal(position_, rotation_, scale_);
}

void IndirectModel::applyCollision() {
    auto* collider = model_ ? model_->get<engine::MeshCollider>() : nullptr;
    if (collider) collider->setEnabled(isValidCollision_);
}

void IndirectModel::applySharedMaterial() {
    // Without a model the flag of the last state stays untouched, so the switch is not lost.
    if (!model_ || std::exchange(isLastUseSharedMaterial_, isUseSharedMaterial_) == isUseSharedMaterial_) return;
    for (MeshRenderer* renderer : renderers())
        if (const auto found = materials_.find(renderer); found != materials_.end())
            renderer->setSharedMaterial(isUseSharedMaterial_ ? found->second.shared : found->second.own);
}

void IndirectModel::Color(engine::Colour color) {
    if (!areSame(color, color_)) isColorChanged_ = true;
    color_ = color;
    applyColor();
}

void IndirectModel::applyColor() {
    if (!model_ || !std::exchange(isColorChanged_, false)) return;
    const Renderers all = renderers();
    const auto hasOtherColour = [&](const MeshRenderer* renderer) {
        const auto found = materials_.find(renderer);
        return found != materials_.end() && !areSame(found->second.shared->colour(), color_);
    };
    // One renderer of another colour is enough for all to change to their copies. With white and
    // red materials and the wanted colour white, both get copies, and the red one's copy turns
    // white.
    isUseSharedMaterial_ = std::ranges::none_of(all, hasOtherColour);
    // The copies must be in place before the loop below paints, or it would colour the shared
    // materials, which other models may wear too.
    applySharedMaterial();
    if (isUseSharedMaterial_) return;
    for (MeshRenderer* renderer : all)
        if (Material* material = renderer->sharedMaterial()) material->setColour(color_);
}

}
