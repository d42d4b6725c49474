#pragma once
#include "base/OrderedMap.h"
#include "engine/Stream.h"
#include "engine/animation/AnimatorController.h"
#include <unordered_map>

namespace engine {
class AnimationClip;
class Animator;
}

namespace Common::Avatar {

class AvatarAssetsCache;

// Gives a body the clips that she plays in place of the controller's own, and in special combos others in their place.
class AvatarAnimation {
public:
    enum class AlterType : int { None = -1, SpComboMelee, SpComboShot };
    using Clips = base::OrderedMap<std::string, engine::Ref<engine::AnimationClip>>; // by the controller's clips
    using Overrides = std::vector<engine::ClipOverride>;

    AvatarAnimation();
    ~AvatarAnimation();

    // The clips are this one's from then on: `release` gives each back once.
    void setupOverride(engine::Animator* animator, const engine::AnimatorController* base, const Clips& clips,
                       AvatarAssetsCache* cache);
    engine::Stream<engine::Unit> setupOverrideAsync(engine::Animator* animator, const engine::AnimatorController* base,
                                                    const Clips& clips, AvatarAssetsCache* cache);
    void addAnimation(const Clips& clips);
    void applyAlterAnimation(AlterType type);
    void revertAlterAnimation();
    void release(AvatarAssetsCache* cache);

    // Where the clips of a controller stand in its list. All who play it share this.
    class AnimationClipClipToIndexCache {
    public:
        void setup(const std::shared_ptr<const engine::ControllerData>& controller);
        int getIndex(const std::string& clip) const; // -1: it has none of this name

    private:
        std::shared_ptr<const engine::ControllerData> controller_;
        std::unordered_map<std::string, int> clipNameToIndex_;
    };

private:
    using Changes = std::vector<std::pair<int, std::shared_ptr<const engine::ClipData>>>;
    struct Alter {
        Overrides source, target; // as it is, and with the others
    };

    bool prepare(engine::Animator* animator, const engine::AnimatorController* base, const Clips& clips,
                 AvatarAssetsCache* cache);
    void own(const Clips& clips);
    void apply(const Changes& changes);
    void setupAlter();
    Alter alter(const std::vector<std::pair<std::string, std::string>>& pairs) const;

    engine::Ref<engine::Animator> targetAnim_;
    engine::Ref<engine::AnimatorOverrides> overrideAnimCtrl_;
    Overrides clipOverrides_;
    std::vector<std::string> ownClips_;
    Alter spComboMelee_, spComboShot_;
    AlterType current_ = AlterType::None;
};

}
