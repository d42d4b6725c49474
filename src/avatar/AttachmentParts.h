#pragma once
#include "avatar/AvatarAssetsCache.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Material.h"

namespace Common::Avatar {

class TemplateSkinMeshs;

// What hangs on a body: weapons, accessories, jets, the model of a special attack, face and hair. The cache holds what
// was loaded, each figure a copy.
class AttachmentParts : public AvatarAssetsCache::DisposableAssetBase {
public:
    AttachmentParts(const std::string& keyName, std::string templateName, engine::Object* loaded);
    AttachmentParts(const AttachmentParts& original, engine::Transform* parent); // inactive at first
    void Dispose() override;

    const std::string& TableId() const { return tableId_; }
    const std::string& Name() const { return name_; }
    const std::string& TemplateName() const { return templateName_; }
    const std::string& Category() const { return category_; } // "longWeapon", "accessory", …
    engine::Object* Template() const { return template_; }
    TemplateSkinMeshs* Mesh() const { return mesh_; }
    // Each goes to the joint of its name. What cameras show in front of the picture isn't among them.
    const std::vector<engine::Ref<engine::Transform>>& ChildrenTemplate() const { return childrenTemplate_; }
    const std::vector<engine::Ref<engine::Animator>>& getAnimes() const { return anims_; }
    const std::vector<engine::Ref<engine::Material>>& AllMaterial() const;

    // What gear for arms and legs plays when its skill begins, goes on, ends and is over; 0 for all else.
    struct SkillStates {
        bool isBattleUnique = false;
        const char *start = "", *open = "", *end = "", *close = "";
    };
    const SkillStates& OptionPartsSkillStates() const { return skillStates_; }

    void init();
    void setChildren();
    void setAnimatorsFromChildren();
    void setAnimSpeed(float speed);
    void playAnim(engine::NameId state, int layer, float time);
    void playBlendTreeAnimation(engine::NameId state) { playAnim(state, 0, 0); }
    void playCrossFadeAnim(engine::NameId state, float transitionDuration, float fixedTime);
    void setMoveBlendTreeParameter(float x, float y);
    void setTrigger(const std::string& name);
    void resetTrigger(const std::string& name);
    void setActive(bool active); // its children
    void resetParent();

private:
    void eachAnimator(auto&& action);

    std::string tableId_, name_, templateName_, category_;
    bool isOriginalTemplate_ = true;
    engine::Ref<engine::Object> template_;
    engine::Ref<TemplateSkinMeshs> mesh_;
    std::vector<engine::Ref<engine::Transform>> childrenTemplate_;
    std::vector<engine::Ref<engine::Animator>> anims_;
    engine::Quaternion defaultRotation_;
    engine::Vector3 defaultPosition_;
    SkillStates skillStates_;
};

}
