/*
 * Holds what a shown figure consists of, her parts, gear, materials and renderers, and offers one
 * set of calls for her motions, weapons, special attack, looks and face. Parts come in through
 * setup(), and the end of the component runs clear(). The getters hand out references to members
 * kept here, so what a caller sees changes with the figure. Motions are told apart by the hash of
 * their name, and the current one is remembered here rather than read back from the animator. Work
 * that outlasts a call, such as fades and delayed resets, has its handle in a member.
 */
#pragma once
#include "avatar/AvatarSetting.h"
#include "avatar/SpAttackEvent.h"
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/Transform.h"
#include "engine/animation/AnimatorMachine.h"
#include <unordered_map>

// This and the classes below are used here only through pointers, references or template
// arguments, so naming them is enough. A source file that touches their members needs their own
// headers.
class LiveCameraUIObject;
namespace Common {
class SpAttackBody;
}
namespace engine {
class Animator;
class Material;
class Renderer;
class Shader;
}

namespace Common::Avatar {

class AttachmentParts;
class BlendingParts;
class LongWeaponPartsSyncAnimController;
class MirelAvatar;
class OptionPartsSyncAnimController;
class ShadowBase;
class ShortWeaponPartsSyncAnimController;
class SpPartsSyncAnimController;

// On the root of a figure: whoever shows her drives her through this one. What she has no part for does nothing, and a
// callback comes at once.
class MirelAvatarProvider : public ComponentEx {
public:
    using Action = std::function<void()>;
    using Done = engine::Stream<engine::Unit>;
    using Parts = base::OrderedMap<int, std::shared_ptr<BlendingParts>>; // by category: body, arms, legs
    using Attachments = base::OrderedMap<std::string, std::shared_ptr<AttachmentParts>>;
    using AttachmentList = std::vector<std::shared_ptr<AttachmentParts>>;
    using Materials = std::vector<engine::Ref<engine::Material>>;
    using Renderers = std::vector<engine::Ref<engine::Renderer>>;
    // Each controller has exactly one owner, so such a list can be moved but not copied. That is
    // why the getters for controllers return a const reference.
    template <class T>
    using Controllers = std::vector<std::unique_ptr<T>>;

    // The body belongs in the source file, as with the destructor: a constructor must be able to
    // destroy members already built if a later step throws, and for the controllers that takes
    // complete types.
    MirelAvatarProvider();
    // Defined out of line because the controller lists hold unique_ptr to classes that are only
    // declared here. Deleting those needs the full types, so `= default` in this header would not
    // compile for includers that lack them.
    ~MirelAvatarProvider() override;

    // --- what she is made of

    void init() { isSetup_ = false; }
    // The attachment table comes by shared pointer, so the call passes the table itself and not a
    // copy of it, while `parts` is a value that the caller can move in.
    void setup(Parts parts, std::shared_ptr<Attachments> attaches, const AvatarSetting& setting);
    // destroyed() calls this without looking at isSetup_, so it has to cope with a figure that was
    // never set up and with one that has been cleared before.
    void clear();
    void setupBattle();
    void setupHome();
    void collectMaterials();
    void collectRenderers();
    void setEnableAllAccessoryAnim(bool flag);
    // Static, so the index depends on the node's name alone and can be asked for without a figure.
    static int getHomeQueueIndex(const std::string& nodeName);

    MirelAvatar* Avatar() const;
    // Empty until a body has been set. The reference follows the member, so copy the shared
    // pointer if the body must outlive a later change of parts.
    const std::shared_ptr<BlendingParts>& Body() const { return body_; }
    engine::Animator* BodyAnimator() const;
    const Controllers<ShortWeaponPartsSyncAnimController>& getShortWeapon() const { return shortWep_; }
    const Controllers<LongWeaponPartsSyncAnimController>& getLongWeapon() const { return longWep_; }
    // Like the other list getters, this returns the list itself and no snapshot. Copy it before a
    // walk whose steps may rebuild or clear the figure, or the iterators go stale.
    const AttachmentList& getAllSpAttack() const { return spAttackList_; }
    const Controllers<SpPartsSyncAnimController>& getAllSPCombo() const { return spComboList_; }
    const AttachmentList& getAccessory() const { return accessoryList_; }
    // The same list as getAccessory(), under a second name; a change to one getter has to be made
    // to the other.
    const AttachmentList& AccessoryList() const { return accessoryList_; }
    const AttachmentList& getArmAttach() const { return armAttachList_; }
    const AttachmentList& getLegAttach() const { return legAttachList_; }
    const AttachmentList& getVernier() const { return vernierList_; }
    const Materials& AllMaterials() const { return allMaterialList_; }
    const Materials& AllSkinMaterialList() const { return allSkinMaterialList_; }
    const Materials& BodyMaterialList() const { return bodyMaterialList_; }
    const Materials& ArmMaterialList() const { return armMaterialList_; }
    const Materials& LegMaterialList() const { return legMaterialList_; }
    const Materials& SpModelMaterialList() const { return spModelMaterialList_; }
    const Materials& accessoryMaterialList() const { return accessoryMaterialList_; }
    const Materials& shortWeaponMaterialList() const { return shortWeaponMaterialList_; }
    const Materials& longWeaponMaterialList() const { return longWeaponMaterialList_; }
    const Renderers& AllRenderers() const { return allRendererList_; }
    const Renderers& BodyRenderers() const { return bodyRendererList_; }
    const Renderers& ArmRenderers() const { return armRendererList_; }
    const Renderers& LegRenderers() const { return legRendererList_; }
    const Renderers& SpModelRenderers() const { return spModelRendererList_; }
    bool ArmSkillFlag() const { return armSkillFlag_; }
    bool LegSkillFlag() const { return legSkillFlag_; }
    bool isMatcapMaterial(int instanceId) const;
    engine::Object* getNodeObject(const std::string& name) const; // of those that the table lists
    engine::Vector3 getAvatarRootScale() const;
    engine::Vector3 getAvatarFaceScale() const;
    // T can't be deduced from the argument and must be written out at the call. `target` itself is
    // never part of the result.
    template <class T>
    static std::vector<engine::Transform*> getChildObjects(const engine::Transform& target) { // the deepest first
        std::vector<engine::Transform*> all;
        for (engine::Transform* child : target.children()) {
            // What lies below a child goes in before the child, but siblings keep their order. If
            // A has nothing below it and its next sibling B has C below, and all carry T, the
            // result is A, C, B: deepest first holds within a branch, not across branches.
            for (engine::Transform* below : getChildObjects<T>(*child)) all.push_back(below);
            // A child without T is left out, yet the walk has already gone below it, so a T
            // further down is still found.
            if (child->get<T>()) all.push_back(child);
        }
        return all;
    }

    // --- her motions, by name or by the name's hash

    void playAnimation(const std::string& name, Action callBack, float normalizedTime);
    void playAnimation(base::Hash name, Action callBack, float normalizedTime);
    void playAnimationCrossFade(const std::string& name, float transitionDuration, Action callBack,
                                float normalizedTime);
    void playAnimationCrossFade(base::Hash name, float transitionDuration, Action callBack, float normalizedTime);
    void playAnimationEnd(const std::string& name, Action callBack);
    void playAnimationEnd(base::Hash name, Action callBack);
    void setAnimationEndCallback(Action callback); // once, when the present state has run out
    void updateAnimation();
    // Hashes the name and goes on to the overload below, so both forms come to the same
    // comparison. The recorded hash must therefore stem from base::hashName() too.
    bool IsAnimationPlaying(const std::string& name) const { return IsAnimationPlaying(base::hashName(name)); }
    // Compares with the recorded motion and does not ask the animator. A motion that has run to
    // its end still counts as playing while the record stands.
    bool IsAnimationPlaying(base::Hash name) const { return name == playingAnimNameHash_; }
    base::Hash PlayingAnimNameHash() const { return playingAnimNameHash_; }
    float LastTransDuration() const { return lastTransDuration_; }
    bool IsAnimationUpdated() const; // a frame has gone by since the last one was asked for
    engine::StateInfo PlayingAnimName() const;
    // Fetches the state anew on each call. Use PlayingAnimName() once when more than the time is
    // needed from the same moment.
    float AnimationNormalizedTime() const { return float(PlayingAnimName().time); }
    void setAnimSpeed(float speed);
    // The remembered speed, 1 until another is stored; the animator itself is not asked.
    float getAnimSpeed() const { return animSpeed_; }
    void setAnimationEnable(bool flag);
    void resetSplingManager();
    void resetSplingManagerImmediate();

    // --- with weapons and gear

    void armSkillStart(bool crossFade, float transitionDuration);
    void armSkillLoopEnd();
    void armSkillEnd(bool crossFade, float transitionDuration);
    void legSkillStart(bool crossFade, float transitionDuration);
    void legSkillLoopEnd();
    void legSkillEnd(bool crossFade, float transitionDuration);
    void playArmPartsChange(int state, Action callback, float normalizedTime);
    void playLegPartsChange(int state, Action callback, float normalizedTime);
    void changeArmOptionParts(int state);
    void changeLegOptionParts(int state);
    // Without a callBack the function object is empty. Calling an empty std::function throws, so
    // it has to be tested before use.
    void playSyncAnimation(const std::string& state, int layer, float fixedTime, Action callBack = {});
    void playSyncCrossFadeAnimation(const std::string& state, float transitionDuration, Action callBack = {});
    void selectOptionPartsAnimation(const std::string& state, float transitionDuration, float fixedTime);
    void selectWeaopnPartsAnimation(const std::string& state, float transitionDuration, float fixedTime);
    void setBlendTreeParameter(float directionX, float directionY);
    void setAttachBlendParameter(float directionX, float directionY);
    void setVernierAnim(const std::string& state);
    void playArmAttachAnim(const std::string& state);
    void setShortWeaponAnimSpeed(float speed);
    void setLongWeaponAnimSpeed(float speed);
    // In the hangar gear opens and closes by itself. `momentFlag`: at once. False: she has none that moves.
    bool hangerArmSkillStart(bool momentFlag, bool crossFade);
    bool hangerArmSkillEnd(bool momentFlag, bool crossFade);
    bool hangerLegSkillStart(bool momentFlag, bool crossFade);
    bool hangerLegSkillEnd(bool momentFlag, bool crossFade);
    static bool playAnim(const AttachmentList& parts, engine::NameId state, bool crossFade);

    // --- her special attack, 0 to 8, with a model of its own

    struct SpCallbacks {
        // The three handlers travel as one value, so a caller can fill in those it wants and move
        // the whole set into startSpSkill().
        SpAttackEvent::SpAttackEventCallback::Handler event;
        SpAttackEvent::SpAttackSoundEventCallback::Handler sound;
        SpAttackEvent::SpAttackEffectCallBack::Handler effect;
    };
    void setupSp(const std::shared_ptr<AttachmentParts>& spAtkParts);
    void startSpSkill(int index, SpCallbacks callbacks);
    // The vector is the caller's own, but the pointers in it own nothing and keep no picture
    // alive.
    std::vector<LiveCameraUIObject*> SpPictures() const; // for the camera of her special attack
    void endSpSkill();
    void abortSpSkill();
    void setSpSkillAnimSpeed(float speed);
    // The handler's type chooses between this and the sound overload. A lambda should name its
    // parameter type, since one that takes `auto` could fit both.
    void setSpAttackCallBack(SpAttackEvent::SpAttackEventCallback::Handler callBack, bool isAdd);
    void setSpAttackCallBack(SpAttackEvent::SpAttackSoundEventCallback::Handler callBack, bool isAdd);
    void setSpEffectCallBack(SpAttackEvent::SpAttackEffectCallBack::Handler callBack, bool isAdd);

    // --- how she looks

    void setLineColor(engine::Colour color);
    void setOutLineWidth(float width);
    void setAmbientColor(engine::Colour color);
    void setAmbientLight(engine::Colour color);
    void setEmissionColor(engine::Colour color);
    void setRimColor(engine::Colour color);
    void setFogColor(engine::Colour color);
    void setPresetAmbientColor(const std::string& name);
    void setCustomAmbientColor(float r, float g, float b, float a);
    void setAlphaBlend(bool flag);
    void setAvatarAlpha(float alpha);               // 0 hides her
    void beginStealthFade(bool dir, float timeLen); // true: until she can't be seen
    void stopStealthFade();
    void setPhantomRate(float rate);
    void setsCheekColor(float alpha);
    void setShadow(engine::Object* shadow);
    void setAvatarShadowEnable(bool flag);
    bool IsAlphaBlend = true;

    // --- her face, at home

    bool EnableWink() const;
    // Shares its name with the getter: with an argument it writes, without one it reads.
    void EnableWink(bool value);
    void playAnimFace(const std::string& name, float normalizedTime);
    void stopAnimFace();
    void playAnimCrossFadeFace(const std::string& name, float transDuration, float normalizedTime);
    void stopAnimCrossFadeFace(float transDuration);
    void setLookAt(bool flag, engine::Object* obj);
    void setLookAtWeight(float ratio, float sec);
    void setLookAtMinY(bool flag, float limit);
    void deteriorationLipSync(const std::string& message, float time, const std::string& lipType);
    Done playLipSync(const std::string& msg);
    Done playLipSyncTimer(const std::string& msg, float duration);
    Done playLipSyncProgress(const std::string& msg, float speed);
    float HomeMoveMaxSpd() const;
    void playMove(engine::Vector3 spd);

    void eachLateUpdate() override;
    // Ties the release of parts and gear to the end of the component, so whoever destroys the
    // figure need not call clear() first.
    void destroyed() override { clear(); }

private:
    using BlendList = std::vector<std::shared_ptr<BlendingParts>>;
    // Returns a fresh list of shared pointers, so the parts in it stay alive while a caller walks
    // it, even if the members are reset meanwhile.
    BlendList blendParts() const; // those that are there
    void begin(const std::string& name, float transitionDuration);
    void reportUnknownState(base::Hash name, const Action& callBack) const;
    // The `auto&&` parameter makes this a template. It can only be used where its definition is
    // visible, which suits a private helper defined in the one source file that calls it.
    void eachMaterial(auto&& action) const;
    void setToon(const char* property, engine::Vector4 value);
    void setStealth(float amount);
    void hideSpObjects();
    void eachOption(const Controllers<OptionPartsSyncAnimController>& list, auto&& action);
    bool hasHomeFace() const;
    bool hasFace(const std::string& name) const;
    void fadeFace(float duration, bool enable);
    // Static and fed by value: the routine runs on over several frames, and this way it holds
    // neither `this` nor references to arguments that are gone by then.
    static engine::Routine fadeWeight(engine::Ref<engine::Animator> animator, float duration, bool enable);

    // False from the start and again after init().
    bool isSetup_ = false;
    // Each of the three can be empty, so test before use or go through blendParts(), which leaves
    // out the missing ones.
    std::shared_ptr<BlendingParts> body_, arm_, leg_;
    std::shared_ptr<Attachments> attaches_;
    AvatarSetting currentSetting_;
    // Shared ownership: an attachment can stand in one of these lists and in the table at once,
    // and lives until the last holder lets go.
    AttachmentList shortWeaponList_, longWeaponList_, spAttackList_, accessoryList_, armAttachList_, legAttachList_,
        vernierList_;
    Controllers<ShortWeaponPartsSyncAnimController> shortWep_;
    Controllers<LongWeaponPartsSyncAnimController> longWep_;
    Controllers<OptionPartsSyncAnimController> armOpt_, legOpt_, vernierOpt_;
    Controllers<SpPartsSyncAnimController> spComboList_;
    std::vector<engine::Ref<engine::Object>> spObjExcludeSpComboList_;
    Materials bodyMaterialList_, armMaterialList_, legMaterialList_, allMaterialList_, allSkinMaterialList_,
        shortWeaponMaterialList_, longWeaponMaterialList_, accessoryMaterialList_, spModelMaterialList_, homeFaceMtl_;
    Renderers allRendererList_, bodyRendererList_, armRendererList_, legRendererList_, spModelRendererList_;
    std::unordered_map<int, std::string> materialShaderInfo_; // the shaders that she came with

    // Members are destroyed from the last to the first. Standing below the parts, controllers and
    // lists, these handles go before the things that their pending work may reach.
    engine::Serial handle_, resetSplingManagerDisposable_;
    // Shared pointers, so a part whose springs are stopped lives on until this list is emptied,
    // even if the figure has changed parts.
    BlendList stoppedSprings_; // until the next frame
    // IsAnimationPlaying() looks at this hash only. The engine::NameId beside it is another type,
    // the kind that animators take, and the two don't compare with each other.
    base::Hash playingAnimNameHash_;
    engine::NameId playingAnimName_;
    int64_t playingAnimLastFrame_ = 0;
    int resetPhysCnt_ = 0; // frames in which springs are still put back
    float lastTransDuration_ = 0, animSpeed_ = 1;
    bool armSkillFlag_ = false, legSkillFlag_ = false;

    std::shared_ptr<AttachmentParts> spAtkAttach_;
    engine::Ref<SpAttackBody> spAtkBody_;
    std::vector<engine::Ref<LiveCameraUIObject>> spUIObjs_;
    // -1 stands for none, as the attacks themselves count from 0.
    int currentSpIndex_ = -1;
    bool isSpRunning_ = false;

    std::vector<std::pair<engine::Ref<engine::Material>, engine::Ref<engine::Shader>>> smShaderCache_;
    engine::Serial stealthFade_;
    // Three cases in one: empty means no fade, true a fade towards invisible, and false one back
    // into sight. Test for a value before reading the direction.
    std::optional<bool> stealthDirection_; // while she fades
    engine::Serial cheekColor_;
    engine::Ref<ShadowBase> avatarShadow_;
    engine::Run faceFade_;
};

}
