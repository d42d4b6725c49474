/*
 * Puts an override controller over a base one and replaces clips in it by their index. `prepare`
 * makes the controller and takes the clips over, `changesOf` turns names into indices, and `apply`
 * writes the changes; the asynchronous form does the middle step on a pool. Once that is done,
 * `setupAlter` works out two lists for each special combo, so that switching there and back is one
 * call each. `release` undoes it all and gives the clips back to the cache.
 */
#include "avatar/AvatarAnimation.h"
#include "avatar/AvatarAssetsCache.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/animation/AnimatorExtension.h"
#include "engine/animation/AnimationClip.h"

namespace Common::Avatar {

using IndexCache = AvatarAnimation::AnimationClipClipToIndexCache;
using Names = std::vector<std::pair<std::string, std::string>>;

AvatarAnimation::AvatarAnimation() = default;
AvatarAnimation::~AvatarAnimation() = default;

void IndexCache::setup(const std::shared_ptr<const engine::ControllerData>& controller) {
    // The same data means the same list. Holding the pointer also keeps the old data alive, so
    // that new data can't turn up at its address and be taken for it.
    if (controller == controller_) return;
    controller_ = controller;
    clipNameToIndex_.clear();
    // Where two clips share a name, the later index counts.
    for (size_t i = 0; i < controller->clips.size(); ++i) clipNameToIndex_[controller->clips[i]->name] = int(i);
}
int IndexCache::getIndex(const std::string& clip) const {
    const auto found = clipNameToIndex_.find(clip);
    return found == clipNameToIndex_.end() ? -1 : found->second;
}

// Figures that come one after the other mostly have one controller, so the last one's list is kept.
static const IndexCache& placesOf(const engine::AnimatorController& controller) {
    // The reference is to a map that all share, and the next controller refills it. Use it at once
    // or copy it.
    IndexCache& places = *Singleton<IndexCache>::Instance();
    places.setup(controller.data());
    return places;
}

// --- her own clips

bool AvatarAnimation::prepare(engine::Animator* animator, const engine::AnimatorController* base, const Clips& clips,
                              AvatarAssetsCache* cache) {
    // Refuses before anything changes: the former setup stays, and the clips aren't taken over.
    if (!animator || !base || !base->data() || !cache) return false;
    Anim::AnimatorExtension::stop(*animator);
    // Gives back the clips of the last setup and destroys its controller before a new one is made.
    release(cache);
    targetAnim_ = animator;
    overrideAnimCtrl_ = new engine::AnimatorOverrides(*base);
    overrideAnimCtrl_->setName(base->name());
    animator->setController(overrideAnimCtrl_);
    // The indices from `IndexCache` are used on this list, so both must have the same order.
    clipOverrides_ = overrideAnimCtrl_->overrides();
    own(clips);
    return true;
}

void AvatarAnimation::own(const Clips& clips) {
    // Several states may share a clip, which then counts once for the call. Calls add up: a clip
    // from `setupOverride` that comes again with `addAnimation` is listed twice and given back
    // twice.
    std::vector<std::string> names;
    for (const auto& [state, clip] : clips)
        if (clip && std::find(names.begin(), names.end(), clip->name()) == names.end()) names.push_back(clip->name());
    ownClips_.insert(ownClips_.end(), names.begin(), names.end());
}

// Plain data, so that it can be worked out on any thread.
static auto changesOf(const std::vector<std::pair<std::string, std::shared_ptr<const engine::ClipData>>>& clips,
                      const IndexCache& places) {
    std::vector<std::pair<int, std::shared_ptr<const engine::ClipData>>> changes;
    for (const auto& [name, clip] : clips)
        if (const int place = places.getIndex(name); place >= 0) changes.emplace_back(place, clip);
    return changes;
}
// Takes the shared data out of the engine's references, so that the pool needs no engine objects.
// Null clips drop out here.
static auto dataOf(const AvatarAnimation::Clips& clips) {
    std::vector<std::pair<std::string, std::shared_ptr<const engine::ClipData>>> data;
    for (const auto& [name, clip] : clips)
        if (clip) data.emplace_back(name, clip->data());
    return data;
}

void AvatarAnimation::apply(const Changes& changes) {
    if (!targetAnim_ || !overrideAnimCtrl_) return;
    Overrides changed;
    for (const auto& [place, clip] : changes) {
        // Noted in `clipOverrides_` as well, because `alter` reads the replacements from there.
        // The controller gets just the changed entries.
        clipOverrides_[size_t(place)].replacement = clip;
        changed.push_back(clipOverrides_[size_t(place)]);
    }
    overrideAnimCtrl_->apply(changed);
}

void AvatarAnimation::setupOverride(engine::Animator* animator, const engine::AnimatorController* base,
                                    const Clips& clips, AvatarAssetsCache* cache) {
    if (!prepare(animator, base, clips, cache)) return;
    apply(changesOf(dataOf(clips), placesOf(*overrideAnimCtrl_)));
    // Has to come after `apply`, since it pairs up the replacements that were just set.
    setupAlter();
}

engine::Stream<engine::Unit> AvatarAnimation::setupOverrideAsync(engine::Animator* animator,
                                                                 const engine::AnimatorController* base,
                                                                 const Clips& clips, AvatarAssetsCache* cache) {
    if (!prepare(animator, base, clips, cache)) return engine::unit();
    // The work on the pool holds copies of the clip data and of the index map, as the shared map
    // may be refilled for another figure in the meantime.
    return engine::Stream<Changes>::onPool(
               [data = dataOf(clips), places = placesOf(*overrideAnimCtrl_)] { return changesOf(data, places); })
        .bindTo(*animator)
        .map([this](const Changes& changes) {
            apply(changes);
            setupAlter();
        });
}

void AvatarAnimation::addAnimation(const Clips& clips) {
    // Before a setup, or after `release`, there is nothing to change, and the clips aren't taken
    // over.
    if (!targetAnim_ || clipOverrides_.empty()) return;
    own(clips);
    apply(changesOf(dataOf(clips), placesOf(*overrideAnimCtrl_)));
}

void AvatarAnimation::release(AvatarAssetsCache* cache) {
    // The list is emptied first, so a second call gives nothing back twice.
    for (const std::string& clip : std::exchange(ownClips_, {}))
        if (cache) cache->release(clip);
    clipOverrides_.clear();
    spComboMelee_ = spComboShot_ = {};
    current_ = AlterType::None;
    // Takes off its own controller and leaves one that somebody else has set since.
    if (targetAnim_ && overrideAnimCtrl_ && targetAnim_->controller() == overrideAnimCtrl_)
        targetAnim_->setController(nullptr);
    if (overrideAnimCtrl_) engine::destroy(std::exchange(overrideAnimCtrl_, nullptr));
}

// --- in special combos

// In the place of each state's clip another state's.
static const Names& meleeNames() {
    static const Names names = [] {
        Names all;
        // "anim_a01_leg" plays what "anim_x01_leg" has, and so on up to 05.
        for (int i = 1; i <= 5; ++i)
            all.emplace_back(base::format("anim_a{0:D2}_leg", i), base::format("anim_x{0:D2}_leg", i));
        return all;
    }();
    return names;
}
static const Names& shotNames() {
    static const Names names = [] {
        Names all;
        for (const char* tag : {"arm", "chr", "leg"}) {
            int to = 0;
            // The targets are numbered in the order of these calls, anew for each tag: a01 to a05
            // take y01 to y05, b01 to b11 take y06 to y16, b36 takes y17, and b13 to b22 take y18
            // to y27. Moving a line shifts all that follow.
            const auto add = [&](char letter, int number) {
                all.emplace_back(base::format(std::string("anim_") + letter + "{0:D2}_{1}", number, tag),
                                 base::format("anim_y{0:D2}_{1}", ++to, tag));
            };
            for (int i = 1; i <= 5; ++i) add('a', i);
            for (int i = 1; i <= 11; ++i) add('b', i);
            add('b', 36); // b12 keeps its own
            for (int i = 13; i <= 22; ++i) add('b', i);
        }
        return all;
    }();
    return names;
}

AvatarAnimation::Alter AvatarAnimation::alter(const Names& pairs) const {
    Alter alter;
    if (!overrideAnimCtrl_) return alter; // she has gone while her clips were being worked out
    const IndexCache& places = placesOf(*overrideAnimCtrl_);
    for (const auto& [from, to] : pairs) {
        const int own = places.getIndex(from), other = places.getIndex(to);
        if (own < 0 || other < 0) continue;
        const engine::ClipOverride& now = clipOverrides_[size_t(own)];
        const auto& replacement = clipOverrides_[size_t(other)].replacement;
        // Both states need a replacement and a place in the controller; otherwise this one keeps
        // its clip in the combo.
        if (!now.replacement || !replacement) continue;
        alter.source.push_back(now);
        alter.target.push_back({now.clip, replacement});
    }
    return alter;
}
void AvatarAnimation::setupAlter() {
    spComboMelee_ = alter(meleeNames());
    spComboShot_ = alter(shotNames());
}

void AvatarAnimation::applyAlterAnimation(AlterType type) {
    if (!targetAnim_ || !overrideAnimCtrl_ || type == AlterType::None) return;
    const Overrides& clips = (type == AlterType::SpComboShot ? spComboShot_ : spComboMelee_).target;
    // Leaves `current_` alone, so that no revert follows for a switch that didn't happen.
    if (clips.empty()) return;
    current_ = type;
    // Goes to the controller alone; `clipOverrides_` keeps the normal clips.
    overrideAnimCtrl_->apply(clips);
}
void AvatarAnimation::revertAlterAnimation() {
    if (!targetAnim_ || !overrideAnimCtrl_) return;
    // Reset at once, so a second revert does nothing.
    const AlterType type = std::exchange(current_, AlterType::None);
    if (type != AlterType::None)
        overrideAnimCtrl_->apply((type == AlterType::SpComboShot ? spComboShot_ : spComboMelee_).source);
}

}
