#pragma once
#include "base/Hash.h"
#include "engine/Stream.h"

namespace Common::Avatar {
class AvatarBuilder;
class MirelAvatar;
class MirelAvatarProvider;
}
namespace engine {
class Object;
}

// What scripts name by their handles.
namespace Scenario::Character {

class Base {
public:
    virtual ~Base() = default;
    engine::Serial dispose; // its load, as long as that runs
    base::Hash NodeId;      // where it was put
    bool IsActive = false;
};

// Anything that was made from a template.
class AnyObject : public Base {
public:
    enum class ObjType { None, Icon, Image, MsgWindow, MsgSystem, TVShow, ETitle, EStage, HomeGimmick, MiniGame, Node };

    engine::Ref<engine::Object> Obj; // null while it loads
    base::Hash PrefabHash;
    ObjType Type = ObjType::None;

    engine::Stream<engine::Unit> create(const std::string& templateName, base::Hash nodeId, engine::Object* parent,
                                        ObjType type);
    void destroy();
};

// A figure. It begins in the first of its states, so one has to be added before.
class Avatar : public Base, public std::enable_shared_from_this<Avatar> {
public:
    enum Attribute : uint8_t { None = 0, NoSkip = 1 };
    using Names = std::vector<std::string>;

    base::Hash CharaBaseId, CostumeId;
    std::shared_ptr<Common::Avatar::AvatarBuilder> AvatarBuilder; // null until she is made
    engine::Serial addAnimDisp;                                   // more states, as long as they load

    void addAnimState(const std::string& state);
    void clearAnimState() { animState_.clear(); }
    void addAttachmentList(base::Hash id) { attachmentList_.push_back(id); }
    void clearAttachmentList() { attachmentList_.clear(); }
    const Names& AnimState() const { return animState_; }
    const std::vector<base::Hash>& AttachmentList() const { return attachmentList_; }

    engine::Stream<engine::Unit> create(base::Hash charaBaseId, base::Hash costumeId, base::Hash nodeId,
                                        engine::Object* node, bool defaultActive, float defaultAlpha);
    void addAnimStateLoading(); // for one who stands already
    bool IsSetuped() const { return bool(AvatarBuilder); }
    bool isSameness(base::Hash charaBaseId, base::Hash costumeId, std::vector<base::Hash> attachments) const;
    void setAttribute(Attribute attribute, bool enabled);
    bool isAttribute(Attribute attribute) const { return attribute_ && !(attribute_ & ~attribute); }

    Common::Avatar::MirelAvatarProvider* provider() const; // null while she isn't there
    Common::Avatar::MirelAvatar* model() const;

    void releaseAvatar(); // her parts go, loads run on
    void deactivate();    // the other way round
    void release();       // both; she can be made again
    void destroy();

private:
    void place(engine::Object* node, bool isVisible, float alpha);

    Names animState_;
    std::vector<base::Hash> attachmentList_;
    uint8_t attribute_ = None;
};

}
