#pragma once
#include "avatar/AvatarAssetsCache.h"

namespace Core::Mesh {
class RelocatedSkinMeshTemplate;
}
namespace SimpleSpring {
class SpringManagerList;
}

namespace Common::Avatar {

class MirelAvatar;

// Her body, arms or legs: meshes that move with the body's joints. The cache holds what was loaded, each figure a copy.
class BlendingParts : public AvatarAssetsCache::DisposableAssetBase {
public:
    enum class CategoryName : int { Invalid, Body, Arm, Leg, Accessory1, Accessory2, Accessory3, Accessory4, Max };

    BlendingParts(const std::string& id, std::string modelName, engine::Object* loaded);
    explicit BlendingParts(const BlendingParts& original);
    void Dispose() override;

    CategoryName Category() const { return category_; }
    int Priority() const { return priority_; }
    const std::string& Name() const { return Id; }
    const std::string& ModelName() const { return modelName_; } // of a loaded one
    engine::Object* Template() const { return template_; }
    MirelAvatar* Avatar() const { return mirelAvatar_; } // null: it is no body
    Core::Mesh::RelocatedSkinMeshTemplate* SkinMesh() const { return relocatedSkinMeshTemplate_; }

    // Hair and cloth that swing.
    bool getSpringManagerActive() const;
    void setSpringManagerActive(bool active);
    void resetSplingManager();
    void setRootBone(engine::Object* rootBone);

private:
    void find();
    SimpleSpring::SpringManagerList* springs();

    CategoryName category_ = CategoryName::Invalid;
    int priority_ = 0;
    std::string modelName_;
    bool isOriginalTemplate_ = true;
    engine::Ref<engine::Object> template_;
    engine::Ref<MirelAvatar> mirelAvatar_;
    engine::Ref<Core::Mesh::RelocatedSkinMeshTemplate> relocatedSkinMeshTemplate_;
    engine::Ref<SimpleSpring::SpringManagerList> springManagerList_; // that this one has added
};

}
