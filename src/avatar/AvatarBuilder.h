#pragma once
#include "avatar/AnimationRule.h"
#include "avatar/AvatarSetting.h"
#include "base/OrderedMap.h"
#include "engine/Math.h"
#include "engine/Stream.h"
#include "engine/animation/AnimationClip.h"

namespace UserData {
class Chara;
class Unit;
}
namespace engine {
class AnimatorController;
class Object;
class Skeleton;
}

namespace Core::Mesh {
class RelocatedSkinMeshTemplate;
}

namespace Common::Avatar {

class AnimationSelector;
class AttachmentParts;
class AvatarAnimation;
class AvatarAssetsCache;
class BlendingParts;
class MirelAvatarProvider;

// Loads a character and puts her together below its root, "avatar". Made with std::make_shared. Each load takes the
// place of the one before, which ends without a figure if it still runs; the figure stands until `release` or
// `Dispose`, also when the builder has gone.
class AvatarBuilder : public std::enable_shared_from_this<AvatarBuilder> {
public:
    using Names = std::vector<std::string>;
    using Figure = engine::Stream<engine::Ref<engine::Object>>;
    using Done = engine::Stream<engine::Unit>;
    using Parts = std::vector<std::shared_ptr<BlendingParts>>;
    using AttachmentList = std::vector<std::shared_ptr<AttachmentParts>>;
    using Attachments = base::OrderedMap<std::string, std::shared_ptr<AttachmentParts>>;

    // What is loaded, and not put together yet. It builds once.
    class AvatarBuildContainer {
    public:
        void build();      // in this call
        Done buildAsync(); // over frames; she is seen at the end
        void clear() { loaded_ = nullptr; }
        const AvatarSetting& Setting() const { return setting_; }

    private:
        friend class AvatarBuilder;
        struct Loaded {
            ~Loaded();
            std::shared_ptr<AvatarBuilder> builder;
            int number = 0; // of the load
            bool isCurrent() const { return !builder->disposed_ && number == builder->loadNumber_; }
            Parts blendingParts;
            AttachmentList attachmentParts;
            base::OrderedMap<std::string, engine::Ref<engine::AnimationClip>> animationClips;
            Names clips; // that are counted on until she is built
            engine::Ref<engine::AnimatorController> controller;
            engine::Ref<engine::Object> humanoidAvatarTemplate, shadowTemplate;
        };
        std::shared_ptr<Loaded> loaded_; // null: nothing to build
        AvatarSetting setting_;
    };
    using Container = engine::Stream<std::shared_ptr<AvatarBuildContainer>>; // null from a disposed builder

    static constexpr engine::Vector3 FAR_POSITION{10000, 10000, 10000}; // where a hidden one is

    AvatarBuilder();
    virtual ~AvatarBuilder();

    // --- loads

    Figure load(const std::string& actressId, base::Hash charaBase, int costumeNumber, Names attachments, Names states);
    // For a battle: she is complete in the frame in which her last asset comes.
    Figure load(std::shared_ptr<UserData::Unit> unit, const AvatarSetting& setting, const AnimationRule::Param& param,
                engine::Object* parent);
    Figure load(std::shared_ptr<UserData::Chara> chara, const AvatarSetting& setting, Names states);
    Container loadOnly(std::shared_ptr<UserData::Chara> chara, const AvatarSetting& setting, Names states);
    struct PartIds {
        base::Hash charaBase;
        std::string body, arm, leg; // arms and legs may be empty
        Names attachments;          // of all kinds
    };
    Figure load(PartIds ids, AvatarModelMode mode, Names states);
    Figure load(PartIds ids, const AvatarSetting& setting, Names states);
    Container loadOnly(PartIds ids, const AvatarSetting& setting, Names states);
    static std::string getCostumeId(const std::string& actressId, int costumeNumber);

    Done addNewAnimation(const Names& states);
    Names checkLoadedAnimation(const Names& states) const; // those that she hasn't yet

    // --- the figure

    MirelAvatarProvider* AvatarProvider() const { return avatarProvider_; }
    engine::Object* AvatarRoot() const { return avatarRoot_; }
    bool IsVisible() const { return isVisible_; }
    void setVisible(bool show, bool updateAnimation, bool worldPosition);
    void setSpringManagerActive(bool active);
    std::shared_ptr<AttachmentParts> getAttachmentCategoryParts(const std::string& category) const; // null: none
    static void setTextureMipMapSetting(const Parts& parts, const AttachmentList& attachments, float bias);

    void release(); // the root stays
    void releaseShadow();
    virtual void Dispose();
    virtual bool IsDisposed() const { return disposed_; }

protected:
    struct NoSetup {}; // for a derived one, which calls its own
    explicit AvatarBuilder(NoSetup);
    void setSelector(std::unique_ptr<AnimationSelector> selector);
    virtual void setup();
    virtual void convertAccessoryToAttach(Names& accessories) const;
    // Adds what the costume brings along. Gives the costume that it becomes with these accessories.
    std::string setupAccessoryAndCustomParts(const std::string& costumeId, Names& accessories, Names& customParts,
                                             const AvatarSetting& setting) const;

private:
    struct LoadIds { // in the order in which they are loaded
        base::Hash charaBase;
        Names parts; // body, arms, legs
        std::string shortWeapon = {}, longWeapon = {}, spAttack = {};
        Names customParts = {}, accessories = {}, options = {};
        Names attachments() const;
    };
    struct Request {
        int number = 0;
        LoadIds ids;
        Names states;
        AvatarSetting setting;
        std::optional<AnimationRule::Param> param;
    };
    using Loaded = AvatarBuildContainer::Loaded;
    using BuildResult = std::shared_ptr<AvatarBuildContainer>;

    // --- ids (AvatarPartIds.cpp)

    LoadIds sortIds(const PartIds& ids, const AvatarSetting& setting) const;

    // --- loading

    Container createAvatarBuildContainer(const PartIds& ids, const AvatarSetting& setting, Names states,
                                         std::optional<AnimationRule::Param> param);
    Figure createAvatarLoadStream(PartIds ids, const AvatarSetting& setting, Names states,
                                  std::optional<AnimationRule::Param> param, bool isSync);
    Container loadCore(Request request);
    static engine::Routine loadProcess(engine::Observer<BuildResult> observer, engine::CancelFlag cancel,
                                       std::shared_ptr<AvatarBuilder> self, Request request);
    static engine::RoutineOf<BuildResult> loadAll(std::shared_ptr<AvatarBuilder> self, Request request,
                                                  engine::CancelFlag cancel);
    AnimationRule::Ids ruleIds(const LoadIds& ids) const;

    // --- assembly (AvatarAssembly.cpp)

    void build(Loaded& loaded, const AvatarSetting& setting);
    static engine::Routine buildProcess(engine::Observer<engine::Unit> observer, engine::CancelFlag cancel,
                                        std::shared_ptr<Loaded> loaded, AvatarSetting setting);
    static engine::Routine assemble(std::shared_ptr<Loaded> loaded, AvatarSetting setting, engine::CancelFlag cancel);
    void setupAvatarParts(const Parts& parts);
    void setCustomPart(const std::shared_ptr<AttachmentParts>& part, const AvatarSetting& setting);
    void dropAttachments(const AttachmentList& wanted);
    void setAttachment(const std::shared_ptr<AttachmentParts>& part);
    void bindRoots();
    bool checkShaderOverrideFlag(const AttachmentList& parts) const;
    void checkFaceParts(const AttachmentParts& part, const AvatarSetting& setting) const;
    std::vector<std::pair<int, engine::Ref<Core::Mesh::RelocatedSkinMeshTemplate>>> meshList() const;
    void dress(const Loaded& loaded, const AvatarSetting& setting);
    void handOver(const AvatarSetting& setting);
    void giveSkeleton(const AvatarSetting& setting, const engine::Object* humanoid);
    BlendingParts* part(int category) const;
    BlendingParts& body() const;

    void releaseAvatar();

    base::OrderedMap<int, std::shared_ptr<BlendingParts>> avatarPartsSet_; // by category
    std::shared_ptr<Attachments> attachPartsSet_;
    Attachments customPartsSet_;
    Names loadedNames_;    // parts and attachments, each counted on once
    Names loadStateNames_; // motions
    std::shared_ptr<AvatarAnimation> animMng_;
    std::unique_ptr<AnimationSelector> animSelect_;
    AvatarSetting currentSetting_;
    base::Hash chrBaseIdHash_;
    engine::Vector3 lastPosition_;
    bool disposed_ = false, isVisible_ = true;
    int loadNumber_ = 0; // of the newest load: an older one leaves the figure alone
    engine::Ref<engine::Object> avatarRoot_;
    engine::Ref<MirelAvatarProvider> avatarProvider_;
    engine::Ref<engine::Skeleton> genericAvatar_;
};

}
