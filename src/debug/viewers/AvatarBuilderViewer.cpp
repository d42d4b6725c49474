/*
 * Builds figures for the viewer and copes with clips that don't exist. The builder installs the
 * viewer's selector, which names clips by pattern, so some names may have nothing behind them. The
 * cache therefore drops names without a bundle and loads the rest bundle by bundle, turning a
 * failure into an empty result.
 */
#include "debug/viewers/AvatarBuilderViewer.h"
#include "assets/AssetDataBase.h"
#include "assets/Loader.h"
#include "avatar/AnimationSelector.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "debug/viewers/AnimationRuleEditor.h"
#include "engine/Transform.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"

namespace Sandbox::MirelViewer {

using Cache = AvatarAssetsCacheViewer;
using Builder = AvatarBuilderViewer;

// Where a state has no row, or the world no such bundle, nobody has made a motion.
static std::string bundleOf(const std::string& clip) {
    // Both ways of being absent end as an empty string: a SystemError from the lookups, or no
    // entry in the asset database. Other exceptions pass through.
    try {
        const std::string name = Cache::_getAnimClipAssetBundleName(clip);
        const auto file = IO::Loader::getHashFileName(Cache::getAssetBundleName(name));
        return Singleton<IO::AssetDataBase>::Instance()->getParam(file) ? name : "";
    } catch (const Diagnostics::SystemError&) {
        return "";
    }
}

// Those of each bundle by themselves, so that one which fails takes no others along.
engine::Stream<Cache::Ptrs<Cache::Clip>> Cache::loadAnimationClips(const Names& names) {
    using Load = engine::Stream<Ptrs<Clip>>;
    base::OrderedMap<std::string, Names> bundles;
    for (const std::string& name : names)
        if (const std::string bundle = bundleOf(name); !bundle.empty()) bundles[bundle].push_back(name);
    std::vector<Load> loads;
    for (const auto& [bundle, clips] : bundles)
        loads.push_back(
            AvatarAssetsCache::loadAnimationClips(clips).timeout(TIME_OUT_SEC).catchError([](std::exception_ptr) {
                // An error or a timeout becomes an empty list, so whenAll still completes with the
                // other bundles.
                return Load::value({});
            }));
    return engine::whenAll(loads).map([](const std::vector<Ptrs<Clip>>& loaded) {
        // Clips come out grouped by bundle and may be fewer than the names asked for, so don't
        // match them to names by position.
        Ptrs<Clip> all;
        for (const auto& clips : loaded) all.insert(all.end(), clips.begin(), clips.end());
        return all;
    });
}

// The base is told to skip its setup, which runs in this body instead, followed by the viewer's
// own selector.
Builder::AvatarBuilderViewer() : AvatarBuilder(NoSetup()) {
    setup();
    setSelector(std::make_unique<AnimationSelectorViewer>());
}

Builder::Figure Builder::load(const Names& parts, Names attachments, Names states, Common::Avatar::AvatarModelMode mode,
                              engine::Object* parent) {
    if (parent) AvatarRoot()->transform()->setParent(parent->transform(), false);
    // parts must hold at least three ids, in the order the base expects; at throws on a shorter
    // list.
    return AvatarBuilder::load({{}, parts.at(0), parts.at(1), parts.at(2), std::move(attachments)}, mode,
                               std::move(states));
}

// The lists name attachments; only what her costume brings along is an accessory of the game.
void Builder::convertAccessoryToAttach(Names& accessories) const {
    for (std::string& id : accessories) {
        if (!Singleton<Accessory_BaseTableAccessor>::Instance()->containsKey(id)) continue;
        // Converting one id at a time keeps the list's length and order; ids without a row in the
        // table stay untouched.
        Names one{id};
        AvatarBuilder::convertAccessoryToAttach(one);
        id = one[0];
    }
}

}
