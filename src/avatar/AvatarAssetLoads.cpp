// How figures' assets are loaded: from the cache where they are there, else from their bundles.
#include "app/Configs.h"
#include "app/GraphicsSettingRegister.h"
#include "assets/AsyncAssetLoader.h"
#include "avatar/AttachmentParts.h"
#include "avatar/AvatarAssetsCache.h"
#include "avatar/BlendingParts.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/animation/AnimatorController.h"
#include "engine/drawing/Texture.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"

namespace Common::Avatar {

using Cache = AvatarAssetsCache;
using engine::Ref, engine::Stream;
using Loader = IO::AsyncAssetLoader;

// Hands back the very reference it was given, so the check can stand inside an expression. A null
// asset ends in a SystemError with the name that was asked for.
template <class T>
static const Ref<T>& there(const Ref<T>& asset, const std::string& name) {
    if (!asset) throw Diagnostics::SystemError("there is no " + name);
    return asset;
}

// --- one asset

template <class T>
Cache::Load<T> Cache::loadShared(const std::string& name, const std::string& bundle, SecondCacheType type) {
    // A hit answers at once through the uncounted lookup, made when this is called and not when
    // the stream is subscribed to. A name that is held as another type throws std::bad_cast.
    if (const auto known = getCacheWeakReference<DisposableAsset<T>>(name)) return Load<T>::value(known->Asset());
    // `keep` holds the cache until the callback has run: the callback uses `this`, and the load
    // may outlast the other owners.
    return Loader::loadAssetBundleAssetAsync<T>(bundle, name)
        .map([this, keep = alive(), name, type](const Ref<T>& asset) -> Ref<T> {
            // Returns the registered asset, not simply the loaded one: if another load of this
            // name came in first, registImpl keeps that one and both callers share it.
            return regist(name, std::make_shared<DisposableAsset<T>>(name, there(asset, name)), type)->Asset();
        });
}

Cache::Load<engine::AnimatorController> Cache::loadAnimatorController() {
    return loadAnimatorController("allStatesAnimationController");
}
Cache::Load<engine::AnimatorController> Cache::loadAnimatorController(const std::string& name) {
    return loadShared<engine::AnimatorController>(name, getAssetBundleName(name), SecondCacheType::Controller);
}
Cache::Load<engine::Object> Cache::loadHumanoidAvatarTemplate() {
    // The template lies in the shared controller's bundle and takes a slot in the controllers'
    // ring, so the two kinds push each other out.
    return loadShared<engine::Object>("avatar_humanoidAvatarPrefab", AllStatesAnimationControllerPath(),
                                      SecondCacheType::Controller);
}
Cache::Load<engine::Object> Cache::loadShadow() {
    const auto* graphics = Singleton<Config::GraphicsSettingRegister>::InstanceOrNull();
    // Without a settings register the choice is as for a low rate: 30 gives "avatar_shadow", 60 or
    // more "footShadow". The two are cached under their own names.
    const bool isFast = graphics && graphics->Setting().fps >= 60;
    return loadShared<engine::Object>(isFast ? "footShadow" : "avatar_shadow", AllStatesAnimationControllerPath(),
                                      SecondCacheType::Shadow);
}
Cache::Load<engine::Texture2D> Cache::loadCubeMap(const std::string& name) {
    // This path is passed on as it stands, without getAssetBundleName.
    return loadShared<engine::Texture2D>(name, "assets/scene/globalAssets.bundle", SecondCacheType::CubeMap);
}

// --- lists

// Two references for each at first: the subscription's, which goes at its end, and the caller's.
template <class T>
Stream<Cache::Ptrs<T>> Cache::loadList(const Names& names,
                                       std::function<Stream<std::shared_ptr<T>>(const std::string&)> load,
                                       SecondCacheType type) {
    // Deferred, so that each subscription has its own `taken` and looks into the cache only once
    // it starts.
    return Stream<Ptrs<T>>::defer([=, this, keep = alive()] {
        auto taken = std::make_shared<Names>();
        std::vector<Stream<std::shared_ptr<T>>> loads;
        for (const std::string& name : names)
            loads.push_back(load(name).map([=, this, keep = alive()](const std::shared_ptr<T>& asset) {
                // Registered as soon as it arrives, so that nobody else's release can dispose of
                // it while the rest of the list still loads. Each name gets a ring slot here and
                // another in the list's regist below: 10 parts fill 20 slots.
                const std::shared_ptr<T> shared = regist(name, asset, type);
                taken->push_back(name);
                return shared;
            }));
        return engine::whenAll(loads)
            .map([=, this, keep = alive()](const Ptrs<T>& all) {
                for (size_t i = 0; i < all.size(); ++i)
                    if (!all[i]) throw Diagnostics::SystemError("there is no " + names[i]);
                // Counts everything a second time, now for the caller, before the subscription's
                // counts go. A name that is listed twice is counted twice, so the caller owes a
                // release for each place in the list.
                return regist(names, all, type);
            })
            .finally([this, keep = alive(), taken] {
                // Gives back only what had arrived, so a list that fails halfway leaves no counts
                // of its own behind. The exchange empties `taken`, so no name can be released
                // twice.
                for (const std::string& name : std::exchange(*taken, {})) release(name);
            });
    });
}

// Cached by part id, but loaded by model name: two ids of one model become two BlendingParts.
// Nothing is registered here; loadList does that with what this yields.
Stream<std::shared_ptr<BlendingParts>> Cache::loadParts(const std::string& id) {
    using Load = Stream<std::shared_ptr<BlendingParts>>;
    if (auto known = getCacheWeakReference<BlendingParts>(id)) return Load::value(known);
    const std::string model = Singleton<AvatarpartsTableAccessor>::Instance()->getModelName(id);
    if (model.empty()) return Load::error(Diagnostics::SystemError("there is no part " + id));
    return Loader::loadAssetBundleAssetAsync<engine::Object>(getPartsAssetBundleName(model), model)
        .map([id, model](const Ref<engine::Object>& object) {
            return std::make_shared<BlendingParts>(id, model, there(object, model));
        });
}
Stream<Cache::Ptrs<BlendingParts>> Cache::loadAllParts(const Names& ids) {
    return loadList<BlendingParts>(
        ids, [this](const std::string& id) { return loadParts(id); }, SecondCacheType::Parts);
}

Stream<std::shared_ptr<AttachmentParts>> Cache::loadAttachmentParts(const std::string& keyName) {
    using Load = Stream<std::shared_ptr<AttachmentParts>>;
    if (auto known = getCacheWeakReference<AttachmentParts>(keyName)) return Load::value(known);
    // Takes what follows the first slash: "12/hat" gives "hat". Without a slash, npos is cut down
    // to the last index and the rest is empty, as it is for "12/". For an empty key, size() - 1
    // wraps to npos and adding 1 gives 0, so substr stays in range. All three end in the error
    // below.
    const std::string model = keyName.substr(std::min(keyName.find('/'), keyName.size() - 1) + 1);
    if (model.empty()) return Load::error(Diagnostics::SystemError("there is no attachment " + keyName));
    return Loader::loadAssetBundleAssetAsync<engine::Object>(getPartsAssetBundleName(model), model)
        .map([keyName, model](const Ref<engine::Object>& object) {
            return std::make_shared<AttachmentParts>(keyName, model, there(object, model));
        });
}
Stream<Cache::Ptrs<AttachmentParts>> Cache::loadAllAttachmentPartsFromPartsIdList(const Names& keyNames) {
    return loadList<AttachmentParts>(
        keyNames, [this](const std::string& name) { return loadAttachmentParts(name); }, SecondCacheType::Parts);
}

// --- clips

Stream<std::shared_ptr<Cache::Clip>> Cache::loadAnimationClip(const std::string& name) {
    using Load = Stream<std::shared_ptr<Clip>>;
    if (auto known = getCacheWeakReference<Clip>(name)) return Load::value(known);
    // Deferred because working out the bundle name throws for a clip of an unknown kind; that now
    // happens on subscription, not in the caller's hands.
    return Load::defer([name] {
        return Loader::loadAssetBundleAssetAsync<engine::AnimationClip>(
                   getAssetBundleName(_getAnimClipAssetBundleName(name)), name)
            .map([name](const Ref<engine::AnimationClip>& clip) {
                return std::make_shared<Clip>(name, there(clip, name));
            });
    });
}

// Whole bundles at once. A clip that its bundle lacks is left out: the controller's own plays.
Stream<Cache::Ptrs<Cache::Clip>> Cache::loadAnimationClips(const Names& names) {
    Ptrs<Clip> known;
    for (const std::string& name : names)
        if (auto clip = getCacheWeakReference<Clip>(name)) known.push_back(clip);
    // Only a complete hit skips loading, an empty list included. If one clip is missing, the
    // bundles of all the names are loaded, and regist later prefers the clips already cached.
    if (known.size() == names.size()) return Stream<Ptrs<Clip>>::value(known);
    return Stream<Ptrs<Clip>>::defer([names] {
        // Clips often share a bundle, so each bundle is listed once, in the order of first use.
        Names bundles;
        for (const std::string& name : names)
            if (const std::string bundle = getAssetBundleName(_getAnimClipAssetBundleName(name));
                !bundle.empty() && std::find(bundles.begin(), bundles.end(), bundle) == bundles.end())
                bundles.push_back(bundle);
        std::vector<Stream<std::vector<Ref<engine::AnimationClip>>>> loads;
        for (const std::string& bundle : bundles)
            loads.push_back(Loader::loadAssetBundleAllAssetAsync<engine::AnimationClip>(bundle));
        return engine::whenAll(loads).map([names](const std::vector<std::vector<Ref<engine::AnimationClip>>>& all) {
            // A bundle with exactly as many clips as there are names is taken whole, without
            // comparing names; from others only the clips asked for are taken. With 3 names, a
            // bundle of 3 passes by its count, one of 5 is filtered.
            Ptrs<Clip> clips;
            for (const auto& bundle : all)
                for (engine::AnimationClip* clip : bundle)
                    if (clip && (bundle.size() == names.size() ||
                                 std::find(names.begin(), names.end(), clip->name()) != names.end()))
                        clips.push_back(std::make_shared<Clip>(clip->name(), clip));
            return clips;
        });
    });
}

// Several states may play one clip: idle→a, wait→a, run→b gives a, b. So each clip is loaded and
// counted once, however many states use it.
static Cache::Names distinctClips(const Cache::ClipNames& clips) {
    Cache::Names names;
    for (const auto& [state, name] : clips)
        if (std::find(names.begin(), names.end(), name) == names.end()) names.push_back(name);
    return names;
}
// regist pairs names with assets by index, and clips may have been left out, so the names must
// come from what was loaded and not from what was wanted.
static Cache::Names idsOf(const Cache::Ptrs<Cache::Clip>& clips) {
    Cache::Names ids;
    for (const auto& clip : clips) ids.push_back(clip->Id);
    return ids;
}
// By their own names, and by those of the controller's clips.
static Cache::Clips byState(const Cache::Ptrs<Cache::Clip>& loaded, const Cache::ClipNames& wanted) {
    Cache::Clips clips;
    for (const auto& clip : loaded)
        if (clip->Asset()) clips.set(clip->Asset()->name(), clip->Asset());
    // With run→b, clip b is found under "b" and set under "run" as well. A state whose clip did
    // not come gets no entry. The Ref is copied first, because `clip` points into the map that
    // set() changes.
    for (const auto& [state, name] : wanted)
        if (const auto* clip = clips.find(name)) clips.set(state, engine::Ref(*clip));
    return clips;
}

Stream<Cache::Clips> Cache::loadAnimationsAll(const ClipNames& clips) {
    // Unlike loadAnimations, this goes on without the clips that are missing. Clips are registered
    // together at the end, so the caller owes one release for each loaded clip, by the clip's own
    // name and not by state.
    return Stream<Clips>::defer([this, keep = alive(), clips] {
        return loadAnimationClips(distinctClips(clips)).map([this, keep = alive(), clips](const Ptrs<Clip>& loaded) {
            return byState(regist(idsOf(loaded), loaded, SecondCacheType::Clip), clips);
        });
    });
}
Stream<Cache::Clips> Cache::loadAnimations(const ClipNames& clips) {
    // Here a single missing clip fails the whole list, through `there`. The counts are per
    // distinct clip, not per state.
    return loadList<Clip>(
               distinctClips(clips), [this](const std::string& name) { return loadAnimationClip(name); },
               SecondCacheType::Clip)
        .map([clips](const Ptrs<Clip>& loaded) { return byState(loaded, clips); });
}

}
