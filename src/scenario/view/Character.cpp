/*
 * Creates, places and lets go of what a scenario shows: plain objects made from a template, and
 * avatars put together by a builder. Both kinds note their ids first, load through a stream, and
 * become active once the result stands at its node. For an avatar the animation states and
 * attachments are gathered beforehand, since the load reads both lists. release lets the body go
 * but keeps these lists, while destroy empties them too.
 */
#include "scenario/view/Character.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "core/Singleton.h"
#include "scenario/Loads.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"

namespace Scenario::Character {

using engine::Stream, engine::Unit;

// --- objects

Stream<Unit> AnyObject::create(const std::string& templateName, base::Hash nodeId, engine::Object* parent,
                               ObjType type) {
    PrefabHash = base::hashName(templateName);
    Type = type;
    // The parent is held as a Ref and looked at again after loading; if it is null by then, the
    // object is made without a parent and keeps its own layers.
    return loadAsset<engine::Object>(templateName)
        .map([this, nodeId, parent = engine::Ref<engine::Object>(parent)](const auto& source) {
            Obj = engine::instantiate(source.get(), parent ? parent->transform() : nullptr);
            if (parent) Obj->setLayerOfBranch(parent->layer());
            NodeId = nodeId;
            IsActive = true;
        });
}

void AnyObject::destroy() {
    IsActive = false;
    dispose.dispose();
    if (Obj) engine::destroy(Obj);
}

// --- figures

void Avatar::addAnimState(const std::string& state) {
    // Each state is kept once, in the order of arrival, which matters because place plays the
    // first.
    if (std::find(animState_.begin(), animState_.end(), state) == animState_.end()) animState_.push_back(state);
}

void Avatar::setAttribute(Attribute attribute, bool enabled) {
    // Sets or clears the bits of the attribute and leaves the others: from 5, enabling 2 gives 7
    // and disabling 4 gives 1. The cast is there because the operators work in int.
    attribute_ = uint8_t(enabled ? attribute_ | attribute : attribute_ & ~attribute);
}

Common::Avatar::MirelAvatarProvider* Avatar::provider() const {
    return AvatarBuilder ? AvatarBuilder->AvatarProvider() : nullptr;
}
Common::Avatar::MirelAvatar* Avatar::model() const {
    auto* facade = provider();
    return facade ? facade->Avatar() : nullptr;
}

Stream<Unit> Avatar::create(base::Hash charaBaseId, base::Hash costumeId, base::Hash nodeId, engine::Object* node,
                            bool defaultActive, float defaultAlpha) {
    if (!AvatarBuilder) AvatarBuilder = std::make_shared<Common::Avatar::AvatarBuilder>();
    CharaBaseId = charaBaseId;
    CostumeId = costumeId;
    NodeId = nodeId;
    // The lists and ids are read on subscription, so states and attachments added after this call
    // still count. Holding self keeps the avatar alive during the load, which requires that a
    // shared_ptr owns it.
    return Stream<Unit>::defer([self = shared_from_this(), node = engine::Ref<engine::Object>(node), defaultActive,
                                defaultAlpha] {
        const auto actress = Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(self->CharaBaseId);
        const int costume = Singleton<Costume_BaseTableAccessor>::Instance()->getCostumeNumber(self->CostumeId);
        Names accessories;
        // An id that the table doesn't know becomes an empty name, so the accessories stay in step
        // with the attachment list.
        for (const base::Hash id : self->attachmentList_)
            accessories.push_back(Singleton<Accessory_BaseTableAccessor>::Instance()->getKeyFromHash(id).value_or(""));
        return self->AvatarBuilder
            ->load(Singleton<ActressTableAccessor>::Instance()->getKeyFromHash(actress).value_or(""), self->CharaBaseId,
                   costume, accessories, self->animState_)
            .map([=](const auto&) { self->place(node, defaultActive, defaultAlpha); });
    });
}

void Avatar::place(engine::Object* node, bool isVisible, float alpha) {
    auto* facade = provider();
    if (!facade) throw std::runtime_error("she has no body");
    if (!animState_.empty())
        facade->playAnimation(animState_.front(), nullptr, -std::numeric_limits<float>::infinity());
    engine::Transform* root = facade->transform();
    root->setParent(node ? node->transform() : nullptr, false);
    // Place and turn are reset so that she stands exactly at the node, but her own scale is kept.
    root->setLocal({}, {}, root->localScale());
    // Cameras choose what they draw by layer, so she takes over that of her node.
    if (node) facade->object()->setLayerOfBranch(node->layer());
    facade->setOutLineWidth(1.2f);
    // The channels are given out of 255 and scaled to the range from 0 to 1.
    facade->setLineColor({54 / 255.f, 36 / 255.f, 28 / 255.f, 1});
    facade->setAvatarAlpha(alpha);
    AvatarBuilder->setVisible(isVisible, true, true);
    // Means that she is loaded and placed, not that she can be seen: it is set even when isVisible
    // is false.
    IsActive = true;
}

void Avatar::addAnimStateLoading() {
    // Passes the whole list of states, not just the new ones. Before create there is no builder,
    // and the states wait in the list for its load.
    if (AvatarBuilder) keepLoad(addAnimDisp, AvatarBuilder->addNewAnimation(animState_), "アバターの生成に失敗");
}

bool Avatar::isSameness(base::Hash charaBaseId, base::Hash costumeId, std::vector<base::Hash> attachments) const {
    // The order of the attachments doesn't matter, but their number does: {A, B} equals {B, A},
    // not {A, B, B}. The sizes are compared first because is_permutation with three iterators
    // would read past the end of a shorter second list.
    return CharaBaseId == charaBaseId && CostumeId == costumeId && attachments.size() == attachmentList_.size() &&
           std::is_permutation(attachments.begin(), attachments.end(), attachmentList_.begin());
}

// --- letting go

void Avatar::releaseAvatar() {
    IsActive = false;
    if (AvatarBuilder) AvatarBuilder->release();
}

void Avatar::deactivate() {
    IsActive = false;
    addAnimDisp.dispose();
    dispose.dispose();
}

void Avatar::release() {
    // The running loads are dropped before the body they work on is released.
    deactivate();
    releaseAvatar();
}

void Avatar::destroy() {
    deactivate();
    // Goes further than releaseAvatar, which calls the builder's release and not its Dispose.
    if (AvatarBuilder) AvatarBuilder->Dispose();
    clearAnimState();
    clearAttachmentList();
}

}
