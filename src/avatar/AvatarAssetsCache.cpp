/*
 * Keeps assets by the hash of their name, with a count for each, and works out which bundle a part
 * or clip is loaded from. Registering stores an asset or finds the one already there; a ring for
 * each kind then holds a count of its own, which it gives back when the slot is used again. An
 * asset is disposed of and leaves the map when its last count goes, be it a caller's or a ring's.
 * The bundle names are built from the pieces between underscores, for clips with the help of the
 * state table, and then turned into paths by the configured converter.
 */
#include "avatar/AvatarAssetsCache.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "avatar/MirelAvatarLipSyncPlayer.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/avatar/Mirel_State_ListTableAccessor.h"

namespace Common::Avatar {

using Cache = AvatarAssetsCache;

Cache::AvatarAssetsCache() {
    using Size = AppInfo::MemorySizeType;
    const Size memory = AppInfo::SystemMemorySizeType();
    const size_t parts = memory == Size::Amazing ? 60 : memory == Size::Hi ? 45 : 19;
    const size_t clips = memory == Size::Amazing ? 192 : memory == Size::Hi ? 128 : 64;
    // One ring for each SecondCacheType, in the order of the enum, since regist2ndCache uses the
    // type as index. A new type needs a size here, and not 0, as the ring takes a remainder by it.
    for (size_t size : {parts, clips, size_t(4), size_t(4), size_t(4)})
        asset2ndCacheList_.emplace_back().array_.resize(size);
}

// --- counting

int Cache::nameHash(std::string_view name) { return MirelAvatarLipSyncPlayer::textHash(name); }

Cache::Entry* Cache::find(int hash) const {
    const auto* entry = assetCache_.find(hash);
    return entry ? entry->get() : nullptr;
}

Cache::Entry& Cache::registImpl(const std::string& name, std::shared_ptr<DisposableAssetBase> asset) {
    const int hash = nameHash(name);
    // The first asset under a name stays; the one passed in is then not stored. Callers must go on
    // with what the entry holds, not with what they gave.
    if (Entry* known = find(hash)) return *known;
    auto entry = std::make_shared<Entry>(std::move(asset), [](const auto& last) { last->Dispose(); });
    assetCache_.set(hash, entry);
    return *entry;
}

void Cache::regist2ndCache(Entry& entry, SecondCacheType type) {
    DequeCache& ring = asset2ndCacheList_[size_t(type)];
    // The counter runs on and the remainder picks the slot: in a ring of 4 the fifth asset (count
    // 4) lands in slot 0 and pushes out the first.
    auto& slot = ring.array_[ring.count_++ % ring.array_.size()];
    // This is the ring's own count. It is taken before the oldest is released, so an asset that
    // replaces itself in a slot never drops to nothing in between.
    const std::shared_ptr<DisposableAssetBase> asset = entry.getDisposable();
    const auto oldest = std::exchange(slot, {nameHash(asset->Id), asset->UniqueId});
    if (oldest.first) release(oldest.first, oldest.second);
}

void Cache::giveBack(int hash, Entry& entry) {
    // Shares ownership of the entry until the end, so that `entry` stays valid even when the map
    // lets go of it. The hash must be in the map; both callers have looked it up.
    const std::shared_ptr<Entry> alive = *assetCache_.find(hash);
    entry.Dispose();
    if (entry.IsDisposed()) assetCache_.erase(hash);
}
void Cache::release(int hash) {
    if (Entry* entry = find(hash)) giveBack(hash, *entry);
}
void Cache::release(int hash, uint32_t uniqueId) {
    Entry* entry = find(hash);
    // The name may by now belong to a newer asset, whose count is not the ring's to give back; the
    // unique id tells them apart.
    if (entry && entry->getDisposableWeakReference()->UniqueId == uniqueId) giveBack(hash, *entry);
}

void Cache::release2ndCache() {
    for (DequeCache& ring : asset2ndCacheList_) {
        for (auto& slot : ring.array_)
            if (const auto kept = std::exchange(slot, {}); kept.first) release(kept.first, kept.second);
        ring.count_ = 0;
    }
}

void Cache::releaseAll() {
    // The rings go first, while their entries can still be found. The map is then emptied before
    // anything is disposed of, so a lookup made meanwhile finds nothing.
    release2ndCache();
    const auto all = std::exchange(assetCache_, {});
    for (const auto& [hash, entry] : all) entry->Dispose(true);
}

std::string Cache::dump() const {
    std::string lines = "## AvatarAssetsCache ##";
    // Reads through the weak reference, so that dumping doesn't change the counts it prints.
    for (const auto& [hash, entry] : assetCache_)
        lines += "\n" + base::format("id:{0} ct:{1}", entry->getDisposableWeakReference()->Id, entry->RefCount());
    return lines;
}

// --- bundles

static std::vector<std::string> pieces(const std::string& name) {
    std::vector<std::string> all = base::split(name, "_");
    // Filled up with empty pieces, so that indices 0 to 2 can be read for any name: "arm_01" gives
    // "arm", "01", "".
    all.resize(std::max(all.size(), size_t(3)));
    return all;
}

std::string Cache::getAssetBundleName(const std::string& shortName) {
    return Configs::AssetPathConverter()->convertAssetBundlePath(shortName);
}
const std::string& Cache::AllStatesAnimationControllerPath() {
    // Worked out on the first call and kept from then on, so the path converter must be set up by
    // then.
    static const std::string path = getAssetBundleName("allStatesAnimationController");
    return path;
}

std::string Cache::_getPartsAssetBundleName(const std::string& model) {
    const auto piece = pieces(model);
    // Arms and legs drop what follows the third piece: "arm_01_02_L" is in "arm_01_02". Other
    // models, "spa" ones aside, have a bundle of their own name.
    if (model.starts_with("arm") || model.starts_with("leg")) return piece[0] + "_" + piece[1] + "_" + piece[2];
    return model.starts_with("spa") ? getSpSkillAssetBundleName(model) : model;
}
std::string Cache::getSpSkillAssetBundleName(const std::string& model) {
    const auto piece = pieces(model);
    return "spa_" + piece[1] + "_" + piece[2];
}
std::string Cache::getPartsAssetBundleName(const std::string& model) {
    return getAssetBundleName(_getPartsAssetBundleName(model));
}

std::string Cache::getClipAssetBundleName(const std::string& clip,
                                          const std::function<bool(const std::string& state)>& contains,
                                          const std::function<std::string(const std::string& state)>& getCategory) {
    static const std::map<std::string, std::string> beginnings{{"homeMove", "hmove_"},
                                                               {"activeSkill", "skill_anim_"},
                                                               {"interlockCombat", "interlockCombat_"},
                                                               {"armSkillOneshot", "skill_anim_"},
                                                               {"legSkillOneshot", "skill_anim_"},
                                                               {"armSkillLoop", "skill_anim_arm_"},
                                                               {"armSkillAdd", "skill_anim_arm_"},
                                                               {"legSkillLoop", "skill_anim_leg_"},
                                                               {"legSkillAdd", "skill_anim_leg_"},
                                                               {"spCombo", "spCombo_melee_"},
                                                               {"spComboShot", "spCombo_shot_"},
                                                               {"hangerSpecial", "hanger_special_"}};
    const auto piece = pieces(clip);
    // The second piece is the state. With category homeMove, "m_walk_07" gives "hmove_07"; with
    // longWeapon, "m_07". getCategory is asked only about states that are known.
    if (contains(piece[1])) {
        const std::string category = getCategory(piece[1]);
        if (category == "homeCommon" || category == "homeSpecific") return clip;
        if (category == "longWeapon" || category == "shortWeapon" || category == "spAttack")
            return piece[0] + "_" + piece[2];
        if (const auto beginning = beginnings.find(category); beginning != beginnings.end())
            return beginning->second + piece[2];
    } else if (piece[1] == "u01") {
        return piece[0] + "_" + piece[2];
    } else if (piece[1] == "v04" || piece[1] == "w04") {
        return (piece[1] == "v04" ? "skill_anim_arm_" : "skill_anim_leg_") + piece[2];
    }
    // Also reached by a known state whose category isn't listed above, as the u01, v04 and w04
    // cases are tried only for unknown states.
    throw Diagnostics::SystemError("非対応のAnimationClipAssetです : " + clip);
}
std::string Cache::_getAnimClipAssetBundleName(const std::string& clip) {
    const auto states = Singleton<Mirel_State_ListTableAccessor>::Instance();
    return getClipAssetBundleName(
        clip, [&](const std::string& state) { return states->containsKey(state); },
        [&](const std::string& state) { return states->getCategoryName(state); });
}

Cache::Names Cache::createAttachPartsName(const Names& attachments) const {
    const auto table = Singleton<AvatarattachmentTableAccessor>::Instance();
    Names names;
    // Id and model are joined by a slash, which loadAttachmentParts splits again to find the
    // model.
    for (const std::string& id : attachments) names.push_back(createUniqueAttachPartsName(id, table->getModelName(id)));
    return names;
}

}
