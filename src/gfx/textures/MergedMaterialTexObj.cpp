/*
 * Points a renderer's material at its part of an atlas page, and lets the copies of an object
 * template get all their parts in one go. A template has to be initialized first, which caches the
 * source textures of its materials or destroys them. After that, instantiateAndAllocateAll makes a
 * copy and hands the names of all its objects to the atlas manager together. Dropping the cache
 * later doesn't touch the parts that copies already have.
 */
#include "gfx/textures/MergedMaterialTexObj.h"
#include "core/Diagnostics.h"
#include "engine/drawing/Renderer.h"

COMPONENT(MergedTex::MergedMaterialTexObj)
COMPONENT(MergedTex::MergedMaterialTexTemplate)

namespace MergedTex {

using engine::Ref;
using engine::Texture2D;

void MergedMaterialTexObj::fields(engine::Fields& f) {
    f("defaultTexName_", defaultTexName_);
    f("renderer_", renderer_);
}

void MergedMaterialTexObj::created() {
    if (!renderer_) Diagnostics::Error::stop("");
}

void MergedMaterialTexObj::forceRelease() {
    // A further call, such as the one from destroyed, does nothing, because deallocObj has set
    // manager to null.
    if (manager) manager->deallocObj(this);
}

void MergedMaterialTexObj::showPart(const Part& part) {
    engine::Material* material = renderer_ ? renderer_->material() : nullptr;
    if (!material) return;
    material->setMainTexture(part.page);
    // Scale goes into xy and offset into zw, as the shader expects. A 64 by 32 part at texel 128,
    // 0 of a page 256 wide gives 0.25, 0.125, 0.5, 0.
    material->setVector("_UVModify", {part.uvScale.x, part.uvScale.y, part.uvOffset.x, part.uvOffset.y});
}

void MergedMaterialTexObj::showNothing() {
    if (engine::Material* material = renderer_ ? renderer_->material() : nullptr) material->setMainTexture(nullptr);
}

Ref<Texture2D> MergedMaterialTexObj::firstPickupSourceTexture() const {
    const engine::Material* material = renderer_ ? renderer_->sharedMaterial() : nullptr;
    // Also null when the main texture is of another kind than Texture2D.
    return material ? dynamic_cast<Texture2D*>(material->mainTexture()) : nullptr;
}

// --- templates of them

void MergedMaterialTexTemplate::fields(engine::Fields& f) { f("mergedMaterialTexObjList_", mergedMaterialTexObjList_); }

bool MergedMaterialTexTemplate::check(bool isRight) const {
    if (!isRight) Diagnostics::Error::stop("");
    return isRight;
}

bool MergedMaterialTexTemplate::IsTemplateInitialized() const { return check(isTemplate_) && isTemplateInitialized_; }

void MergedMaterialTexTemplate::firstInitializeTemplate(bool unloadTextures) {
    check(isTemplate_ && !isTemplateInitialized_);
    isTemplateInitialized_ = true;
    textureCache_.reset();
    if (!unloadTextures) textureCache_.emplace();
    for (const auto& obj : mergedMaterialTexObjList_) {
        const auto texture = obj->firstPickupSourceTexture();
        // Whether the cache exists decides what happens: with it the texture is kept under its
        // name, even a null one, and without it the texture is destroyed.
        if (textureCache_)
            textureCache_->add(obj->DefaultTexName(), texture);
        else if (texture)
            engine::destroy(texture);
    }
}

Ref<Texture2D> MergedMaterialTexTemplate::getCachedTexture(const std::string& texName) const {
    if (!check(isTemplate_ && isTemplateInitialized_ && textureCache_)) return nullptr;
    const auto* found = textureCache_->find(texName);
    return found ? *found : nullptr;
}

std::vector<Ref<Texture2D>> MergedMaterialTexTemplate::getCachedTextures() const {
    std::vector<Ref<Texture2D>> textures;
    if (check(textureCache_.has_value()))
        for (const auto& [name, texture] : *textureCache_) textures.push_back(texture);
    return textures;
}

void MergedMaterialTexTemplate::unloadCachedTextures() {
    check(isTemplate_ && isTemplateInitialized_);
    textureCache_.reset();
}

MergedMaterialTexTemplate* MergedMaterialTexTemplate::instantiateAndAllocateAll(engine::Transform* parent,
                                                                                Manager& manager, bool canRealloc,
                                                                                Mode mode) {
    check(isTemplate_ && isTemplateInitialized_);
    MergedMaterialTexTemplate* made = this;
    // Pinning alone needs no copy: the template only supplies the names and is itself returned,
    // and the manager attaches none of its objects.
    if (mode != Mode::OnlyPinTexture) {
        made = engine::instantiate(object(), parent)->get<MergedMaterialTexTemplate>();
        // Has to come before allocateAll, which reports a template in these modes.
        made->isTemplate_ = false;
    }
    made->allocateAll(manager, canRealloc, mode);
    return made;
}

void MergedMaterialTexTemplate::allocateAll(Manager& manager, bool canRealloc, Mode mode) {
    check(mode == Mode::OnlyPinTexture || !isTemplate_);
    std::vector<Manager::AllocationParam> params;
    // All go in one call, so that full pages lead to one move of everything at most, not one for
    // each object.
    for (const auto& obj : mergedMaterialTexObjList_) params.push_back({obj->DefaultTexName(), obj, canRealloc, mode});
    manager.allocObj(params);
}

void MergedMaterialTexTemplate::deallocAll(Manager& manager) {
    check(!isTemplate_);
    // A part becomes free only when no other object shows the same texture and it isn't pinned.
    for (const auto& obj : mergedMaterialTexObjList_) manager.deallocObj(obj);
}

MergedMaterialTexObj* MergedMaterialTexTemplate::findMaterialTexObj(const std::string& name) const {
    // Compares the name of the engine object, not the texture name. The first match wins.
    for (const auto& obj : mergedMaterialTexObjList_)
        if (obj && obj->object()->name() == name) return obj;
    return nullptr;
}

}
