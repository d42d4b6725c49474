/*
 * Wraps a loaded model and the components on it that others need. The cache's original is made
 * from the loaded object, and each copy instantiates its own from that. Dispose destroys only what
 * a copy owns, and springs are looked up or added when first needed.
 */
#include "avatar/BlendingParts.h"
#include "avatar/MirelAvatar.h"
#include "avatar/RelocatedSkinMeshTemplateExtension.h"
#include "base/Convert.h"
#include "core/Singleton.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"
#include "gfx/bodies/SpringManagerList.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"

namespace Common::Avatar {

// Category and priority come from the table as values that still have to be turned into numbers.
BlendingParts::BlendingParts(const std::string& id, std::string modelName, engine::Object* loaded)
    : DisposableAssetBase(id), modelName_(std::move(modelName)), template_(loaded) {
    const auto table = Singleton<AvatarpartsTableAccessor>::Instance();
    category_ = CategoryName(base::toInteger<int>(table->getCategory(id)));
    priority_ = base::toInteger<int>(table->getPriority(id));
    find();
}
BlendingParts::BlendingParts(const BlendingParts& original)
    : DisposableAssetBase(original.Id),
      category_(original.category_),
      priority_(original.priority_),
      isOriginalTemplate_(false),
      template_(engine::instantiate(original.template_.get())) {
    // The copy needs a search of its own, or it would point to the components of the original.
    find();
}

void BlendingParts::find() {
    mirelAvatar_ = template_->get<MirelAvatar>();
    relocatedSkinMeshTemplate_ = template_->get<Core::Mesh::RelocatedSkinMeshTemplate>();
}

// Does nothing for the original, whose object is not this class's to destroy, nor on a second
// call, since template_ is null by then.
void BlendingParts::Dispose() {
    if (isOriginalTemplate_ || !template_) return;
    // The materials are reached through the object's renderers, so they have to go before the
    // object does.
    if (relocatedSkinMeshTemplate_)
        for (const auto& skin : relocatedSkinMeshTemplate_->Skins())
            if (engine::SkinnedMeshRenderer* renderer = skin ? skin->Skin() : nullptr)
                for (engine::Material* material : renderer->sharedMaterials())
                    if (material) engine::destroy(material);
    engine::destroy(std::exchange(template_, nullptr));
    mirelAvatar_ = nullptr;
    relocatedSkinMeshTemplate_ = nullptr;
    springManagerList_ = nullptr;
}

SimpleSpring::SpringManagerList* BlendingParts::springs() {
    if (!template_) return nullptr;
    if (springManagerList_) return springManagerList_;
    // A list that came with the model is returned but not kept: springManagerList_ stands only for
    // one added here.
    if (auto* own = template_->get<SimpleSpring::SpringManagerList>()) return own;
    springManagerList_ = template_->add<SimpleSpring::SpringManagerList>();
    return springManagerList_;
}
bool BlendingParts::getSpringManagerActive() const {
    return springManagerList_ && springManagerList_->EnabledManager();
}
void BlendingParts::setSpringManagerActive(bool active) {
    if (auto* list = springs()) {
        list->SetEmable(active);
        // Resets after switching on as well as off.
        list->reset();
    }
}
void BlendingParts::resetSplingManager() {
    if (auto* list = springs()) list->reset();
}
void BlendingParts::setRootBone(engine::Object* rootBone) {
    if (relocatedSkinMeshTemplate_)
        RelocatedSkinMeshTemplateExtension::setRootBone(*relocatedSkinMeshTemplate_, rootBone);
}

}
