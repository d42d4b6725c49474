#pragma once
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"
#include "gfx/bodies/SkinMeshUtility.h"

namespace engine {
class SkinnedMeshRenderer;
}

namespace Core::Mesh {

class RelocatedSkinMeshTemplate;

// On the body of a character: binds her parts to its skeleton, and takes them off again.
class RelocatedSkinMeshBinder : public ComponentEx {
public:
    struct ExtensionPart {
        engine::Ref<RelocatedSkinMeshTemplate> partTemplate;
        SkinMeshUtility::Grafted bones = {}; // that hang on the skeleton now
        void restoreBones();
    };
    using Parts = base::OrderedMap<std::string, std::shared_ptr<ExtensionPart>>;
    using Renderers = std::vector<engine::Ref<engine::SkinnedMeshRenderer>>;

    // The parts' nodes go to the skeleton, and nothing is seen until they are shown. The map stays the caller's too.
    void reconfigure(engine::Object* skelton, std::shared_ptr<Parts> extensionParts);
    engine::SkinnedMeshRenderer* optimaize(); // all parts as one renderer, which stands below the skeleton
    Renderers deoptimize();                   // the renderers, which follow the skeleton now
    engine::Stream<Renderers> deoptimizeAsync();
    void resotre(); // the parts get their nodes back, and the map is emptied
    void cleanup(); // takes the one renderer away
    const std::shared_ptr<Parts>& ExtensionParts() const { return extensionParts_; }

    void destroyed() override;

private:
    SkinMeshUtility::Skins activeSkins() const;
    Renderers show(const SkinMeshUtility::Skins& skins) const;

    engine::Ref<engine::Object> skelton_;
    engine::Ref<engine::SkinnedMeshRenderer> optimizedSkin_;
    std::shared_ptr<Parts> extensionParts_;
};

}
