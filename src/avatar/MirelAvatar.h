/*
 * Declares the component on a character's body that owns her parts, node lists and helpers for
 * motion, face and lips. Nodes are collected first, on loading or by reCollect and
 * reCollectDisableBone; then setup or setupAsync stores the setting and meshes and applies the
 * mode. Pointers from MoveCtrl and Anim are not the caller's to keep: a change of mode replaces
 * the one, resetAnimator the other.
 */
#pragma once
#include "avatar/AvatarAnimation.h"
#include "avatar/AvatarSetting.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/SkinMeshUtility.h"

namespace Core::Mesh {
class RelocatedSkinMeshBinder;
class RelocatedSkinMeshTemplate;
}

namespace Common::Avatar {

class AttachmentParts;
class AvatarWriteDefaultResetter;
class BattleFaceObserver;
class FaceAnimationManager;
class HomeMoveAnimationController;
class MirelAvatarLipSyncPlayer;

// On the body of a character: her joints and meshes, and what she does by herself: looks, blinks, speaks.
class MirelAvatar : public ComponentEx, public engine::LooksAt {
public:
    using ModelMode = AvatarModelMode;
    using Template = Core::Mesh::RelocatedSkinMeshTemplate;
    using Meshes = std::vector<std::pair<int, engine::Ref<Template>>>; // by priority: the smallest one's meshes show
    using Skins = std::vector<engine::Ref<engine::SkinnedMeshRenderer>>;
    using Attachments = base::OrderedMap<std::string, std::shared_ptr<AttachmentParts>>;
    using Done = engine::Stream<engine::Unit>;

    // One switch for the whole program; hide heeds it only together with the avatar's own setting.
    static inline bool IsUnloadBattleModeDisableObjectMeshData = false; // on devices with little memory

    MirelAvatar();
    ~MirelAvatar() override;

    // --- putting her together

    void reCollect();
    // Sorts the nodes by the ends of their names, _hom and _btl, into what a mode shows and hides.
    // Needed again when such nodes come or go.
    void reCollectDisableBone();
    // The lists change once the stream delivers, so setup has to wait for that.
    Done reCollectDisableBoneAsync();
    // Throws when the list is empty; null parts in it are passed over.
    void setup(const AvatarSetting& setting, Meshes meshesList, bool overrideShaderFlag);
    // An empty list becomes the stream's error rather than an exception.
    Done setupAsync(const AvatarSetting& setting, Meshes meshesList, bool overrideShaderFlag);
    // Needs an earlier setup, and throws without one.
    void setModelMode(const AvatarSetting& setting, bool overrideShaderFlag);
    Done setModelModeAsync(const AvatarSetting& setting, bool overrideShaderFlag);
    // Compares active meshes of the same name across the parts and turns off those with the larger
    // priorities.
    static void setSharedPartsfilltering(const Meshes& meshes);
    void restore();
    void resetAnimator(); // ends what was asked of `stateEvents`

    // Modes from NoAlpha_Home upwards count as home, so a mode added behind it in the enum does
    // too.
    static bool checkHomeMode(ModelMode mode) { return mode == ModelMode::Home || mode >= ModelMode::NoAlpha_Home; }
    static const std::map<std::string, std::string>& boneNames(); // from a human's bones to nodes

    engine::Transform* getNode(const std::string& name) const;        // null: none, or not collected yet
    // The first call after reCollect builds the list, later ones search it.
    engine::Transform* getCollectNode(const std::string& name) const; // of those that the table lists
    const AvatarSetting& Setting() const { return setting_; }
    engine::Animator* Anim() const { return animator_; }
    Template* RelocatedTemplate() const { return template_; }
    const Meshes& MesheList() const { return meshesList_; }
    // Empty while setModelModeAsync is under way.
    const Skins& SkinList() const { return skinList_; }
    // Null until a mode has been set for the first time.
    HomeMoveAnimationController* MoveCtrl() const { return moveCtrl_.get(); }
    // As measured at the last reCollect, not as it is now.
    engine::Vector3 RootScale() const { return rootScale_; }
    // Stays 1, 1, 1 as long as no face root has been found.
    engine::Vector3 FaceScale() const { return faceScale_; }
    engine::StateEvents* StateMachineTrigger() const { return animator_ ? animator_->stateEvents() : nullptr; }
    std::shared_ptr<AvatarAnimation> AnimMng;
    std::shared_ptr<Attachments> AttachParts;

    // --- where she looks

    void setIkLookAt(bool flag, engine::Object* obj);
    void setIkLookAtWeight(float ratio, float sec);
    void setIkLookAtMinY(bool flag, float limit);
    void setWeightHead(float weight) { weightHead_ = weight; }
    float WeightHead() const { return weightHead_; }
    bool IsIkLookAt() const { return isIkLookAt_; }
    engine::Object* LookAtObj() const { return lookAtObj_; }
    float CurrentLookAtWeight() const { return currentLookAtWeight_; }
    void animatorLookAt(int layer) override;

    // --- her face

    void setBlendShapeTarget();
    void initFacialData();
    void resetHomeMotionTransitionCallBack() { initFacialData(); }
    bool IsInMotion() const;
    void requestAutoWink(const std::string& state);
    void requestAutoWinkOverride(const std::string& state, float transDuration);
    void disableOverrideAutoWinl(float transDuration);
    bool EnableWink() const;
    void EnableWink(bool enable);

    Done playLipSync(const std::string& msg);
    Done playLipSyncTimer(const std::string& msg, float duration);
    Done playLipSyncTimer(const std::string& msg) { return playLipSync(msg); }
    Done playLipSyncProgress(const std::string& msg, float speed);
    // Opens and closes the mouth once for two characters, all in `totalCount` seconds.
    void autoLipSyncInit(const std::string& message, float totalCount, const std::string& syncType);

    // --- cloth that stretches, and clips of special combos

    void setupNobiParam();
    void setNobiPower(float pow);
    void applyAlterAnimation(AvatarAnimation::AlterType type);
    void revertAlterAnimation();

    void loaded() override;
    void eachLateUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Objects = std::vector<engine::Ref<engine::Object>>;
    // A node is put into one of these lists at most, since variantOf gives it a single value.
    struct Variants {
        Objects body, face, hair;
    };

    // What both ways of setup have in common before the mode is applied: stores setting and meshes
    // and binds the parts.
    void begin(const AvatarSetting& setting, Meshes meshesList);
    void setModelModeCore(bool overrideShaderFlag);
    void show(const Objects& home, const Objects& battle, bool isHome) const;
    // Besides turning the objects off, may destroy their meshes for good.
    void hide(const Objects& objects) const;
    void resetFace();
    void setupLips();
    void collectNodes() const;
    Skins skinsNamed(const char* name) const;
    void flapMouth();

    AvatarSetting setting_;
    engine::Ref<engine::Animator> animator_;
    engine::Ref<Core::Mesh::RelocatedSkinMeshBinder> binder_;
    engine::Ref<Template> template_;
    // Empty means not set up yet.
    Meshes meshesList_;
    Skins skinList_;
    // Mutable, since the const getCollectNode has them filled when first asked.
    mutable std::vector<engine::Ref<engine::Transform>> avatarCollectNode_;
    mutable bool isCollected_ = false;
    std::unordered_map<std::string, engine::Ref<engine::Transform>> nodeMap_;
    Variants btl_, home_;
    engine::Vector3 rootScale_{1, 1, 1}, faceScale_{1, 1, 1};
    // Gets the battle faces when a mode without the home face is set.
    std::unique_ptr<BattleFaceObserver> btlFaceObs_;
    std::unique_ptr<MirelAvatarLipSyncPlayer> lipSyncPlayer_;
    std::unique_ptr<HomeMoveAnimationController> moveCtrl_;
    // Holds the weapons' scales from the time of setup.
    std::unique_ptr<AvatarWriteDefaultResetter> resetter_;

    bool isIkLookAt_ = false, isUseLookAtMinY_ = false;
    engine::Ref<engine::Object> lookAtObj_;
    float currentLookAtWeight_ = 0, currentLookAtMinY_ = -4.4f;
    // weight_ is not among the fields that can be set from outside the code; the other four are.
    float weight_ = 1, weightHead_ = 0.2f, weightBody_ = 0.036f, weighteye_ = 0.484f, weightClamp_ = 1;
    engine::Serial lookAtDisposable_;

    std::unique_ptr<FaceAnimationManager> faceMng_;
    // setupLips stops with an error while this is null.
    engine::Ref<engine::SkinnedMeshRenderer> face_;
    struct Flapping {
        int shape = -1, rest = 0; // cycles
        float step = 0, weight = 0;
        bool isClosing = false;
    } flapping_;
};

}
