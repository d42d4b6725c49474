#pragma once
#include "avatar/AvatarAssetsCache.h"
#include "avatar/AvatarBuilder.h"

namespace Sandbox::MirelViewer {

// Stands in for the game's cache while a viewer is there. Motions that are missing, or take too long, are left out: a
// figure that is being made has few of her own.
class AvatarAssetsCacheViewer : public Common::Avatar::AvatarAssetsCache {
public:
    static constexpr double TIME_OUT_SEC = 3;
    engine::Stream<Ptrs<Clip>> loadAnimationClips(const Names& names) override;
};

// Builds a figure of any parts, whether the game would let her have them together or not.
class AvatarBuilderViewer : public Common::Avatar::AvatarBuilder {
public:
    AvatarBuilderViewer();
    // `parts`: body, arms, legs.
    Figure load(const Names& parts, Names attachments, Names states, Common::Avatar::AvatarModelMode mode,
                engine::Object* parent);

protected:
    void convertAccessoryToAttach(Names& accessories) const override;
};

}
