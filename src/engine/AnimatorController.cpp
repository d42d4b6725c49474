#include "engine/AnimatorController.h"

namespace engine {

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
    for (size_t i = 0; i < replacements_.size(); ++i) places.try_emplace(data_->clips[i].get(), i);
    for (const ClipOverride& change : changes)
        if (const auto place = places.find(change.clip.get()); place != places.end())
            replacements_[place->second] = change.replacement;
    ++version_;
}

}
