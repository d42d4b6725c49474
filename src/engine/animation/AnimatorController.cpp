/*
 * Makes clips and controllers loadable as assets and keeps the lists of replaced clips. A
 * controller finds its clips as assets by path, and what is loaded is shared as constant data.
 * Overrides sit over the same data as their base and change just their own list and its version,
 * by which an animator notices a change.
 */
#include "engine/animation/AnimatorController.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/MotionFile.h"
#include "engine/files/Bundle.h"

namespace engine {

namespace {

const AssetKind clip{"clip", typeid(AnimationClip), [](const AssetBytes& from) -> AssetKind::Finish {
                         auto data = std::make_shared<const ClipData>(readClip(from.tree()));
                         return [data] { return new AnimationClip(data); };
                     }};

// The clips that it names are assets of their own.
std::shared_ptr<const ClipData> clipAt(std::string_view path) {
    const auto* clip = dynamic_cast<AnimationClip*>(findAsset(base::Value(path), typeid(AnimationClip)));
    return clip ? clip->data() : nullptr;
}

const AssetKind controller{"controller", typeid(AnimatorController), [](const AssetBytes& from) -> AssetKind::Finish {
                               // The controller is read in the finishing step, since reading it
                               // looks up other assets through clipAt().
                               return [tree = from.tree()] {
                                   return new AnimatorController(
                                       std::make_shared<const ControllerData>(readController(tree, clipAt)));
                               };
                           }};

}

AnimatorOverrides::AnimatorOverrides(const AnimatorController& base) : AnimatorController(base.data()) {
    if (data_) replacements_.resize(data_->clips.size());
}

std::vector<ClipOverride> AnimatorOverrides::overrides() const {
    std::vector<ClipOverride> all;
    for (size_t i = 0; i < replacements_.size(); ++i) all.push_back({data_->clips[i], replacements_[i]});
    return all;
}

void AnimatorOverrides::apply(const std::vector<ClipOverride>& changes) {
    if (changes.empty()) return;
    std::unordered_map<const ClipData*, size_t> places;
    // A clip that the controller lists twice is known by its first place, so a change reaches that
    // one.
    for (size_t i = 0; i < replacements_.size(); ++i) places.try_emplace(data_->clips[i].get(), i);
    // Clips that the controller does not have are passed over.
    for (const ClipOverride& change : changes)
        if (const auto place = places.find(change.clip.get()); place != places.end())
            replacements_[place->second] = change.replacement;
    ++version_;
}

}
