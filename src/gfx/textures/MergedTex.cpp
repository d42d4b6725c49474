/*
 * Packs source textures into a few square pages and tells each Shown which part to draw. allocObj
 * first sees to it that the wanted textures have entries, then attaches the objects and calls
 * showPart. Entries are found by the hash of the name, so objects with the same name share one
 * part, which is freed with the last of them unless it is pinned. When something has no room, the
 * pages are emptied, the known textures are loaded again and packed by height, and their objects
 * get new parts.
 */
#include "gfx/textures/MergedTex.h"
#include "core/Diagnostics.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"
#include <algorithm>
#include <cmath>

namespace MergedTex {

using engine::Ref;
using engine::Texture2D;
using engine::Vector2;

// --- a page

static int globalCount_g = 0;

TextureSet::TextureSet(int texWidth, uint8_t minElemHBitIndex, uint8_t maxElemHBitIndex)
    : mainTex_(new Texture2D(texWidth, texWidth)),
      minElemHBitIndex_(minElemHBitIndex),
      maxElemHBitIndex_(maxElemHBitIndex) {
    mainTex_->setName("LocBlitTex_" + std::to_string(globalCount_g++));
    resetAllocator();
}

void TextureSet::resetAllocator() {
    // The elements belong to the allocator, so pointers from before are invalid after this.
    // Whoever resets must drop the entries that hold them.
    texAllocator_.emplace(uint32_t(mainTex_->width()), minElemHBitIndex_, maxElemHBitIndex_);
}

const TextureAllocator::IElement* TextureSet::write(Texture2D& src) {
    const auto* elem = texAllocator_->allocate(uint32_t(src.width()), uint32_t(src.height()));
    if (!elem) return nullptr;
    // readPixels takes its texels from the active render texture, so the source is copied into a
    // temporary one first. That one is made inactive before it is given back.
    Ref<engine::RenderTexture> copy = engine::RenderTexture::temporary(src.width(), src.height());
    engine::Paint::copy(&src, copy);
    engine::RenderTexture::setActive(copy);
    mainTex_->readPixels({0, 0, float(src.width()), float(src.height())}, int(elem->PosX), int(elem->PosY));
    engine::RenderTexture::setActive(nullptr);
    engine::RenderTexture::giveBack(copy);
    isNeedToApply_ = true;
    return elem;
}

void TextureSet::apply() {
    // A page is uploaded once for a whole batch of writes, and not at all if nothing was written
    // since the last time.
    if (std::exchange(isNeedToApply_, false)) mainTex_->upload();
}

// --- all of them

static constexpr const char* MemoryIsFull = "Common/memoryIsFullTex";

Manager::Manager(int textureWidth, uint8_t minElemHBitIndex, uint8_t maxElemHBitIndex, int textureNum,
                 Loader textureLoader)
    : textureLoader_(std::make_shared<Loader>(std::move(textureLoader))) {
    for (int i = 0; i < textureNum; i++) textureSets_.emplace_back(textureWidth, minElemHBitIndex, maxElemHBitIndex);
}

Manager::~Manager() {
    for (auto& [hash, info] : objAllocateInfos_) {
        for (Shown* obj : info.objects) {
            // The objects may live longer than the manager. With null here, their own destruction
            // doesn't call back into it.
            obj->manager = nullptr;
            obj->showNothing();
        }
    }
}

std::vector<Texture2D*> Manager::Textures() const {
    std::vector<Texture2D*> textures;
    for (const TextureSet& set : textureSets_) textures.push_back(set.Texture());
    return textures;
}

void Manager::allocObj(const std::vector<AllocationParam>& alcPrms) {
    std::vector<Wanted> list;
    for (const AllocationParam& prm : alcPrms) {
        if (prm.obj && prm.obj->manager) {
            if (!prm.canRealloc) Diagnostics::Error::stop("許可されていない二重アロケーションが発生");
            // The old part goes first, even if the new name is the same. If this object was the
            // last one on an unpinned texture, that texture is loaded again below.
            prm.obj->manager->deallocObj(prm.obj);
        }
        list.push_back({prm.name, prm.mode != AllocationMode::Default, textureLoader_});
    }
    // Places all textures before an object is attached, because a repack replaces the entries and
    // would leave pointers to them invalid.
    allocateAndMergeObjTexListAutoRetry(list);
    for (const AllocationParam& prm : alcPrms) {
        AllocationInfo* info = objAllocateInfos_.find(base::hashName(prm.name));
        if (!info || !prm.obj || prm.mode == AllocationMode::OnlyPinTexture) continue; // its texture is missing
        prm.obj->manager = this;
        prm.obj->texName = base::hashName(prm.name);
        info->objects.push_back(prm.obj);
        applyToObj(*info, prm.obj);
    }
}

void Manager::deallocObj(Shown* obj) {
    AllocationInfo* info = obj->manager == this ? objAllocateInfos_.find(obj->texName) : nullptr;
    if (!info) return Diagnostics::Error::stop("the object is already removed or not allocated! : ");
    std::erase(info->objects, obj);
    // A pinned entry stays without objects, ready for the next one that wants its name. An entry
    // without an element had no room, so there is nothing to give back to a page.
    if (!info->isPinned && info->objects.empty()) {
        if (info->allocElement) info->texSet->deallocate(info->allocElement);
        objAllocateInfos_.erase(obj->texName);
    }
    obj->manager = nullptr;
    obj->showNothing();
}

void Manager::precacheTextures(const std::vector<Ref<Texture2D>>& textures) {
    // Serves the textures from the given list by their own names, in place of the manager's
    // loader.
    const auto loader = std::make_shared<const Loader>([textures](const std::string& name) {
        const auto found = std::ranges::find_if(textures, [&](const auto& texture) { return texture->name() == name; });
        return found == textures.end() ? nullptr : *found;
    });
    std::vector<Wanted> list;
    for (const auto& texture : textures) list.push_back({texture->name(), true, loader});
    allocateAndMergeObjTexListAutoRetry(list);
}

void Manager::allocateAndMergeObjTexListAutoRetry(const std::vector<Wanted>& list) {
    std::vector<Wanted> missing;
    for (const Wanted& wanted : list) {
        if (AllocationInfo* known = objAllocateInfos_.find(base::hashName(wanted.name))) {
            // A known texture isn't loaded again. Its pin can be added here but isn't taken away
            // by a later request without one.
            known->isPinned |= wanted.isPinned;
            continue;
        }
        // The same name twice in one list becomes one load. If one of the two wants it pinned, the
        // pinned request is kept.
        const auto same = std::ranges::find(missing, wanted.name, &Wanted::name);
        if (same == missing.end())
            missing.push_back(wanted);
        else if (wanted.isPinned)
            *same = wanted;
    }
    if (missing.empty() || allocateAndMergeObjTexList(missing)) return;

    // Holds the entries that fitted as well as those that didn't, since the failed try has
    // recorded both. The placeholder is dropped too, as its element goes with the old allocators.
    Infos before = std::exchange(objAllocateInfos_, {});
    memIsFullTexAllocInfo_.reset();
    for (TextureSet& set : textureSets_) set.resetAllocator();
    std::vector<AllocationInfo*> all;
    for (auto& [hash, info] : before) all.push_back(&info);
    // The highest go first, because small ones can cut a high row into lower ones when no low row
    // is free. Heights 16, 64, 32 are placed as 64, 32, 16, and equal heights keep their order.
    std::ranges::stable_sort(all, std::greater<>(), [](const AllocationInfo* info) { return info->size.y; });
    std::vector<Wanted> again;
    for (const AllocationInfo* info : all) again.push_back({info->texName, info->isPinned, info->loader});
    // There is no further try. What still has no room keeps an entry without an element, and
    // applyToObj gives its objects the placeholder.
    allocateAndMergeObjTexList(again);
    for (AllocationInfo* info : all) {
        AllocationInfo* now = objAllocateInfos_.find(base::hashName(info->texName));
        if (!now) continue;
        now->objects = std::move(info->objects);
        for (Shown* obj : now->objects) applyToObj(*now, obj);
    }
}

bool Manager::allocateAndMergeObjTexList(const std::vector<Wanted>& list) {
    if (!memIsFullTexAllocInfo_) {
        const auto full = engine::Resources::load<Texture2D>(MemoryIsFull);
        // Nothing of the list is placed without the placeholder. The true keeps the caller from a
        // repack, which would need it just the same.
        if (!full) return Diagnostics::Error::stop(""), true;
        // Takes its place before the list does, so that there is something to show once the pages
        // are full. It isn't among objAllocateInfos_, so releasing objects can't free it.
        memIsFullTexAllocInfo_ = tryAllocateAndMergeTexOne({MemoryIsFull, true, nullptr}, *full);
        if (!memIsFullTexAllocInfo_->allocElement) throw std::runtime_error("a page has no room for its placeholder");
    }
    bool hadRoom = true;
    for (const Wanted& wanted : list) {
        Ref<Texture2D> texture = (*wanted.loader)(wanted.name);
        if (!texture) {
            Diagnostics::Error::stop(" texture : " + wanted.name + " is not found");
            continue; // the others are there all the same
        }
        AllocationInfo info = tryAllocateAndMergeTexOne(wanted, *texture);
        // Goes on after a failure, so that the rest get their entries too and the repack knows all
        // of them.
        hadRoom &= info.allocElement != nullptr;
        objAllocateInfos_.set(base::hashName(wanted.name), std::move(info));
        engine::Bundle::unload(texture); // the page has it now
    }
    for (TextureSet& set : textureSets_) set.apply();
    return hadRoom;
}

Manager::AllocationInfo Manager::tryAllocateAndMergeTexOne(const Wanted& wanted, Texture2D& src) {
    AllocationInfo info{wanted.name, wanted.isPinned, wanted.loader, nullptr, nullptr, {}, {}};
    info.size = {float(src.width()), float(src.height())};
    // The first page with room takes it. If none has, texSet is left at the last page, and only
    // the null allocElement tells that there is no part.
    for (TextureSet& set : textureSets_) {
        info.allocElement = set.write(src);
        info.texSet = &set;
        if (info.allocElement) break;
    }
    return info;
}

void Manager::applyToObj(AllocationInfo& info, Shown* obj) {
    const bool isThere = info.allocElement != nullptr;
    const AllocationInfo& shown = isThere ? info : *memIsFullTexAllocInfo_;
    // The placeholder is drawn half a texel inside its edges: one of 8 by 8 at 0, 0 on a page 256
    // wide gets offset 0.5 / 256 and scale 7 / 256. The size passed on is still that of the wanted
    // texture.
    const float width = float(shown.texSet->Texture()->width()), inset = isThere ? 0 : 0.5f;
    const Vector2 at{float(shown.allocElement->PosX) + inset, float(shown.allocElement->PosY) + inset};
    const Vector2 size = shown.size - Vector2{2 * inset, 2 * inset};
    obj->showPart({shown.texSet->Texture(), at / width, size / width, info.size});
}

void Manager::showDebugGUI(float scale) {
    // Scale 1 gives squares of 128, and a tiny scale still gives 5. On a screen 1920 wide the
    // first page is at x 1787 and the next at 1658.
    const float side = std::max(5.f, std::floor(128 * scale));
    const Vector2 screen = engine::Screen::size();
    float x = screen.x - 5 - side;
    for (Texture2D* page : Textures()) {
        engine::Gui::texture({x, screen.y - 5 - side, side, side}, page);
        x -= side + 1;
    }
}

}
