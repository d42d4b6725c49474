/*
 * Hangs the nodes of a character's parts on her skeleton and shows the parts either as separate
 * renderers or merged into one. A reconfigure has to come first; it leaves everything switched off
 * until optimaize or one of the deoptimize calls switches it on. These all remove an earlier
 * merged renderer before going on. The map of parts is shared with the caller, who sees it emptied
 * when the parts are given back or this component is destroyed.
 */
#include "gfx/bodies/RelocatedSkinMeshBinder.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/RelocatedSkinMeshObj.h"
#include "gfx/bodies/RelocatedSkinMeshTemplate.h"

COMPONENT(Core::Mesh::RelocatedSkinMeshBinder)

namespace Core::Mesh {

void RelocatedSkinMeshBinder::ExtensionPart::restoreBones() {
    // The list is emptied as it is taken, so a second call moves nothing. Pairs with a destroyed
    // end are skipped.
    for (const auto& [parent, node] : std::exchange(bones, {}))
        if (parent && node) node->setParent(parent, false);
}

void RelocatedSkinMeshBinder::reconfigure(engine::Object* skelton, std::shared_ptr<Parts> extensionParts) {
    cleanup();
    skelton_ = skelton;
    extensionParts_ = std::move(extensionParts);
    // Remembers which nodes were moved and from where, which restoreBones needs to hand them back.
    // Neither argument may be null, as both are used right away.
    for (const auto& [name, part] : *extensionParts_)
        part->bones = SkinMeshUtility::mergeSkeleton(skelton, part->partTemplate->object());
    for (const auto& [name, part] : *extensionParts_) part->partTemplate->object()->setActive(false);
    skelton->setActive(false);
}

SkinMeshUtility::Skins RelocatedSkinMeshBinder::activeSkins() const {
    SkinMeshUtility::Skins skins;
    if (extensionParts_)
        for (const auto& [name, part] : *extensionParts_)
            if (part->partTemplate)
                for (const auto& skin : part->partTemplate->Skins())
                    if (skin && skin->object()->isActive()) skins.push_back(skin);
    return skins;
}

RelocatedSkinMeshBinder::Renderers RelocatedSkinMeshBinder::show(const SkinMeshUtility::Skins& skins) const {
    for (const auto& [name, part] : *extensionParts_)
        if (part->partTemplate) part->partTemplate->object()->setActive(true);
    if (skelton_) skelton_->setActive(true);
    Renderers renderers;
    for (const auto& skin : skins)
        if (skin) renderers.emplace_back(skin->Skin());
    return renderers;
}

engine::SkinnedMeshRenderer* RelocatedSkinMeshBinder::optimaize() {
    cleanup();
    optimizedSkin_ = SkinMeshUtility::mergeSkinnedMeshesCombine(activeSkins(), skelton_, 2048);
    optimizedSkin_->transform()->setParent(skelton_->transform(), false);
    // The merged renderer takes the place of the parts, which would otherwise be drawn a second
    // time.
    for (const auto& [name, part] : *extensionParts_)
        if (part->partTemplate) part->partTemplate->object()->setActive(false);
    skelton_->setActive(true);
    return optimizedSkin_;
}

void RelocatedSkinMeshBinder::cleanup() {
    SkinMeshUtility::removeCombineSkinnedMesh(std::exchange(optimizedSkin_, nullptr));
}

RelocatedSkinMeshBinder::Renderers RelocatedSkinMeshBinder::deoptimize() {
    cleanup();
    return show(SkinMeshUtility::mergeSkinnedMeshes(activeSkins(), skelton_));
}

engine::Stream<RelocatedSkinMeshBinder::Renderers> RelocatedSkinMeshBinder::deoptimizeAsync() {
    cleanup();
    // The merged renderer goes at the call, but the skins are gathered only when the stream is
    // subscribed to. Binding the stream to this component matters because the steps use its
    // pointer.
    return engine::Stream<Renderers>::defer([this] {
               return SkinMeshUtility::mergeSkinnedMeshesAsync(activeSkins(), skelton_)
                   .map([this](const SkinMeshUtility::Skins& skins) {
                       // The parts may have been released while the merge was under way; the
                       // result is then an empty list.
                       return extensionParts_ ? show(skins) : Renderers();
                   });
           })
        .bindTo(*this);
}

void RelocatedSkinMeshBinder::resotre() {
    if (!extensionParts_) return;
    for (const auto& [name, part] : *extensionParts_) part->restoreBones();
    extensionParts_->clear();
}

void RelocatedSkinMeshBinder::destroyed() {
    // The merged renderer hangs below the skeleton, so it is removed before the skeleton is
    // destroyed.
    cleanup();
    if (skelton_) engine::destroy(std::exchange(skelton_, nullptr));
    if (!extensionParts_) return;
    for (const auto& [name, part] : *extensionParts_)
        if (part->partTemplate) engine::destroy(part->partTemplate->object());
    // Other holders of the map would otherwise keep entries for destroyed templates.
    extensionParts_->clear();
    extensionParts_ = nullptr;
}

}
