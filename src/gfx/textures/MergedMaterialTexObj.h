#pragma once
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"
#include "gfx/textures/MergedTex.h"

namespace engine {
class Renderer;
}

namespace MergedTex {

// Beside a renderer whose material draws from a part of a page. Its shader reads the texture at uv × xy + zw of
// _UVModify.
class MergedMaterialTexObj : public ComponentEx, public Shown {
public:
    const std::string& DefaultTexName() const { return defaultTexName_; }
    void forceRelease();
    engine::Ref<engine::Texture2D> firstPickupSourceTexture() const; // what its shared material has

    void showPart(const Part& part) override;
    void showNothing() override;
    void created() override;
    void destroyed() override { forceRelease(); }
    void fields(engine::Fields& f) override;

private:
    std::string defaultTexName_;
    engine::Ref<engine::Renderer> renderer_;
};

// An object template with such renderers. Its copies get all of their parts at once.
class MergedMaterialTexTemplate : public ComponentEx {
public:
    // Keeps the textures of the template's materials, by name, unless they are to go.
    void firstInitializeTemplate(bool unloadTextures);
    bool IsTemplateInitialized() const;
    engine::Ref<engine::Texture2D> getCachedTexture(const std::string& texName) const;
    std::vector<engine::Ref<engine::Texture2D>> getCachedTextures() const;
    void unloadCachedTextures();

    using Mode = Manager::AllocationMode;
    MergedMaterialTexTemplate* instantiateAndAllocateAll(engine::Transform* parent, Manager& manager, bool canRealloc,
                                                         Mode mode);
    void allocateAll(Manager& manager, bool canRealloc, Mode mode);
    void deallocAll(Manager& manager);
    MergedMaterialTexObj* findMaterialTexObj(const std::string& name) const; // null: none

    void fields(engine::Fields& f) override;

private:
    bool check(bool isRight) const; // reports what isn't

    std::vector<engine::Ref<MergedMaterialTexObj>> mergedMaterialTexObjList_;
    bool isTemplate_ = true, isTemplateInitialized_ = false;
    std::optional<base::OrderedMap<std::string, engine::Ref<engine::Texture2D>>> textureCache_;
};

}
