#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "engine/Math.h"
#include "engine/drawing/Texture.h"
#include "gfx/textures/TextureAllocator.h"
#include <optional>

// Many small textures in few large ones, so that what shows them is drawn together.
namespace MergedTex {

class Manager;

// A page of the atlas, and who has which part of it.
class TextureSet {
public:
    TextureSet(int texWidth, uint8_t minElemHBitIndex, uint8_t maxElemHBitIndex);
    const TextureAllocator::IElement* write(engine::Texture2D& src); // null: there is no room
    void deallocate(const TextureAllocator::IElement* elem) { texAllocator_->deallocate(elem); }
    void apply();          // what was written shows from now on
    void resetAllocator(); // all of it is free; what it shows stays until something else is written there
    engine::Texture2D* Texture() const { return mainTex_; }

private:
    engine::Ref<engine::Texture2D> mainTex_;
    uint8_t minElemHBitIndex_, maxElemHBitIndex_;
    std::optional<TextureAllocator> texAllocator_;
    bool isNeedToApply_ = false;
};

// Something that shows a part of a page: an image, a renderer's material.
struct Shown {
    struct Part {
        engine::Texture2D* page;
        engine::Vector2 uvOffset, uvScale, size; // of the source, in texels
    };
    Manager* manager = nullptr; // null: it shows nothing
    base::Hash texName;

    virtual void showPart(const Part& part) = 0;
    virtual void showNothing() = 0;

protected:
    ~Shown() = default;
};

class Manager {
public:
    using Loader = std::function<engine::Ref<engine::Texture2D>(const std::string& name)>;
    enum class AllocationMode { Default, WithPinned, OnlyPinTexture }; // what is pinned stays, whoever lets go of it
    struct AllocationParam {
        std::string name;
        Shown* obj = nullptr; // null with OnlyPinTexture
        bool canRealloc = false;
        AllocationMode mode = AllocationMode::Default;
    };

    Manager(int textureWidth, uint8_t minElemHBitIndex, uint8_t maxElemHBitIndex, int textureNum, Loader textureLoader);
    ~Manager();

    std::vector<engine::Texture2D*> Textures() const;
    bool isAlreadyAllocated(base::Hash texNameHash) const { return objAllocateInfos_.contains(texNameHash); }
    void allocObj(const AllocationParam& alcPrm) { allocObj(std::vector{alcPrm}); }
    // What doesn't fit makes all of them move together anew, the highest first; what still doesn't shows a placeholder.
    void allocObj(const std::vector<AllocationParam>& alcPrms);
    void deallocObj(Shown* obj);
    void precacheTextures(const std::vector<engine::Ref<engine::Texture2D>>& textures);
    void showDebugGUI(float scale);

private:
    struct AllocationInfo {
        std::string texName;
        bool isPinned = false;
        std::shared_ptr<const Loader> loader;
        const TextureAllocator::IElement* allocElement = nullptr; // null: there was no room
        TextureSet* texSet = nullptr;
        engine::Vector2 size;
        std::vector<Shown*> objects;
    };
    struct Wanted {
        std::string name;
        bool isPinned;
        std::shared_ptr<const Loader> loader;
    };
    using Infos = base::OrderedMap<base::Hash, AllocationInfo>;

    void allocateAndMergeObjTexListAutoRetry(const std::vector<Wanted>& list);
    bool allocateAndMergeObjTexList(const std::vector<Wanted>& list); // false: something had no room
    AllocationInfo tryAllocateAndMergeTexOne(const Wanted& wanted, engine::Texture2D& src);
    void applyToObj(AllocationInfo& info, Shown* obj);

    std::vector<TextureSet> textureSets_;
    Infos objAllocateInfos_;
    std::optional<AllocationInfo> memIsFullTexAllocInfo_;
    std::shared_ptr<const Loader> textureLoader_;
};

}
