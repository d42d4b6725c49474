// Who stands where at home, who of them is in front, and how the player dresses her.
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "gfx/CameraZoom.h"
#include "scenario/Loads.h"
#include "screens/home/cameras/CameraCtrl.h"
#include "screens/home/scene/HomePlayers.h"
#include "screens/home/scene/HomeStage.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/party/PartyEditManager.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Scenario {

using base::Hash, base::hashName;
using Character::Avatar;
using Diagnostics::Error;
using engine::Stream, engine::Unit;
using Home::NodeInfo;
using Mode = UserData::PlayerParty::Mode;
using CharaPtr = std::shared_ptr<UserData::Chara>;

static const char* noFocus = " フォーカスハンドルのアバターが見つかりません。";

// nodeId tells where she belongs and currentNodeId where she stands. They differ while she is in
// the dress view, and nodeId is then her way back.
NodeInfo::AvatarCache::AvatarCache(Hash cbaseId, Hash costumeId, std::vector<std::string> stateList,
                                   std::vector<Hash> attachmentList, Hash currentNodeId, Hash nodeId)
    : actressId(Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(cbaseId)),
      exActressId(Singleton<Chara_BaseTableAccessor>::Instance()->getExActressId(cbaseId)),
      cbaseId(cbaseId),
      costumeId(costumeId),
      stateList(std::move(stateList)),
      attachmentList(std::move(attachmentList)),
      nodeId(nodeId),
      currentNodeId(currentNodeId) {}

static void setParts(Avatar& avatar, const std::vector<std::string>& states, const std::vector<Hash>& attachments) {
    const auto wanted = states; // they may be her own
    avatar.clearAnimState();
    for (const std::string& state : wanted) avatar.addAnimState(state);
    // Copied for the same reason as the states: clearing the list would empty the argument as well
    // if it is the avatar's own.
    const auto worn = attachments;
    avatar.clearAttachmentList();
    for (const Hash id : worn) avatar.addAttachmentList(id);
}

static ScenarioPlayerHome::Look lookOf(const UserData::Chara& chara) {
    return {chara.Id(), chara.CostumeId(), chara.getAvatarAttachments()};
}

// --- places

NodeInfo* ScenarioPlayerHome::placeOf(Hash avatarHandle) const {
    for (const auto& place : nodeInfolList_)
        if (place->avatarHandle == avatarHandle) return place.get();
    return nullptr;
}

NodeInfo* ScenarioPlayerHome::dresser() const {
    for (const auto& place : nodeInfolList_)
        if (place->type == NodeInfo::Type::Dresser) return place.get();
    return nullptr;
}

// While the dresser is in front, this gives the home place she came from, which openDresserView
// has noted. A negative index turns into a huge size_t and ends in null like any other that is out
// of range.
NodeInfo* ScenarioPlayerHome::currentPlace() const {
    if (!focusNodeInfo_ || focusNodeInfo_->type != NodeInfo::Type::Dresser) return focusNodeInfo_;
    const size_t before = size_t(dressBeforeFocusIdx_);
    return before < nodeInfolList_.size() ? nodeInfolList_[before].get() : nullptr;
}

std::vector<NodeInfo*> ScenarioPlayerHome::otherPlaces(bool homeOnly) const {
    // In the dress view it is her home place that is left out, not the dresser. The dresser then
    // counts among the others unless homeOnly is set.
    const NodeInfo* current = currentPlace();
    std::vector<NodeInfo*> others;
    for (const auto& place : nodeInfolList_)
        if (place.get() != current && (!homeOnly || place->type == NodeInfo::Type::Home)) others.push_back(place.get());
    return others;
}

void ScenarioPlayerHome::resetNodeCache() {
    // Only the looks are forgotten; handles and colliders stay with their places.
    for (const auto& place : nodeInfolList_) place->avatar = nullptr;
    focusNodeInfo_ = nullptr;
}

// --- who is in front

Common::Avatar::AvatarBuilder* ScenarioPlayerHome::getFocusAvatar() const {
    const auto avatar = getLinkedAvatarModels(getFocusAvatarHandle());
    return avatar ? avatar->AvatarBuilder.get() : nullptr;
}
Hash ScenarioPlayerHome::getFocusAvatarHandle() const {
    // The root is asked, so a player below it answers with the same focus.
    const NodeInfo* place = root().focusNodeInfo_;
    return place ? place->avatarHandle : Hash();
}
Hash ScenarioPlayerHome::getFocusCbaseId() const {
    return focusNodeInfo_ && focusNodeInfo_->avatar ? focusNodeInfo_->avatar->cbaseId : Hash();
}
std::optional<NodeInfo::Party> ScenarioPlayerHome::getFocusParty() const {
    return focusNodeInfo_ ? focusNodeInfo_->party : std::nullopt;
}

void ScenarioPlayerHome::transFocusAvatarMotion(HomeCtrl::Motion motion) {
    if (!focusAvatarCtrl_ || !focusNodeInfo_) return;
    stopAvatarFace(focusNodeInfo_->avatarHandle, 0.25f);
    focusAvatarCtrl_->trans(motion);
}

void ScenarioPlayerHome::focusCtrlFor(Hash avatarHandle) {
    // One controller serves whoever is in front: it is made at the first use and from then on only
    // pointed at another handle.
    if (!focusAvatarCtrl_) focusAvatarCtrl_ = std::make_unique<HomeCtrl>(*this);
    focusAvatarCtrl_->setHandle(avatarHandle);
}

void ScenarioPlayerHome::evalCollaboration() {
    if (!collaboNM_ || !focusNodeInfo_ || !focusNodeInfo_->avatar) return;
    collaboNM_->evalNode(focusNodeInfo_->avatar->actressId, *focusNodeInfo_);
    collaboNM_->evalVis(focusNodeInfo_->avatar->actressId);
}

// In the dress view she alone can be touched.
ScenarioPlayerHome::TouchType ScenarioPlayerHome::touchTypeOf(const NodeInfo& place) const {
    // Handles are compared, not places. In the dress view the dresser and her home place have the
    // same handle, so both give DressTap.
    const bool isFocused = focusNodeInfo_ && place.avatarHandle == focusNodeInfo_->avatarHandle;
    if (focusNodeInfo_ && focusNodeInfo_->type == NodeInfo::Type::Dresser)
        return isFocused ? TouchType::DressTap : TouchType::None;
    return isFocused ? TouchType::HomeTap : TouchType::HomeSwitch;
}

// The dresser takes all that belongs to who goes there, and gives it back.
static void moveToDresser(NodeInfo& dresser, const NodeInfo& from) {
    dresser.avatar = from.avatar;
    dresser.avatarHandle = from.avatarHandle;
    dresser.collider = from.collider;
    dresser.colliderHandle = from.colliderHandle;
    dresser.party = from.party;
    // The cache is shared with the place she comes from, so the new node is seen there as well.
    // Its nodeId isn't touched, and moveHome reads it to bring her back.
    if (dresser.avatar) dresser.avatar->currentNodeId = dresser.nodeId;
    if (dresser.collider) dresser.collider->currentNodeId = dresser.nodeId;
}
static void moveHome(NodeInfo& to, NodeInfo& dresser) {
    // Her home place has kept its own pointers all along, so only the current node is set back.
    // The dresser then lets go of everything, or placeOf could later find it under her handle.
    if (to.avatar) to.avatar->currentNodeId = to.avatar->nodeId;
    if (to.collider) to.collider->currentNodeId = to.collider->nodeId;
    dresser.avatar = nullptr;
    dresser.collider = nullptr;
    dresser.avatarHandle = dresser.colliderHandle = {};
    dresser.party = {};
}

void ScenarioPlayerHome::switchFocus(const NodeInfo& target) {
    NodeInfo* place = nodeInfolList_[size_t(target.idx)].get();
    if (place->type == NodeInfo::Type::Dresser && focusNodeInfo_ && focusNodeInfo_ != place)
        moveToDresser(*place, *focusNodeInfo_);
    else if (focusNodeInfo_ && focusNodeInfo_ != place && focusNodeInfo_->type == NodeInfo::Type::Dresser)
        moveHome(*place, *focusNodeInfo_);
    // This has to stand between the two steps: the moves above need the place that was in front,
    // and touchTypeOf below already needs the new one.
    focusNodeInfo_ = place;
    for (const auto& each : nodeInfolList_) {
        const auto* object = otherModels_.find(each->colliderHandle);
        if (!object || !(*object)->Obj) continue;
        if (auto* touch = (*object)->Obj->get<Home::TouchCollisionProvider>())
            touch->switchCollider(touchTypeOf(*each));
    }
    if (TheaterStage()) TheaterStage()->setCameraActive(place->cameraIdx);
    IsOtherCamMode = false;
    stopAvatarFace(place->avatarHandle, 0.25f);
    focusCtrlFor(place->avatarHandle);
    // From now on playAvatarAnim turns down a script's animation while her model is still in
    // motion.
    checkAvatarInMotion_ = true;
}

// In the dress view nothing may stand between the camera and whom it goes around.
static void setThingsActive(const auto& models, const auto& handles, bool active) {
    // Things whose object isn't there yet are passed over, so what finishes loading later has to
    // be switched by another call.
    for (const Hash handle : handles)
        if (const auto* thing = models.find(handle); thing && (*thing)->Obj) (*thing)->Obj->setActive(active);
}

// Below 0: whoever is in front already.
void ScenarioPlayerHome::focusNodeInfo(int index) {
    if (index >= int(nodeInfolList_.size())) return;
    const bool isDressed = focusNodeInfo_ && focusNodeInfo_->type == NodeInfo::Type::Dresser;
    const NodeInfo* target = currentPlace();
    // While she is being dressed the index has no effect. Otherwise 2 takes the third place and -1
    // the current one; -1 with nobody in front becomes 0, the first place. With an empty list
    // nothing happens.
    if (isDresserView_ && isDressed)
        target = focusNodeInfo_;
    else if (index >= 0 || !target)
        target = nodeInfolList_.empty() ? nullptr : nodeInfolList_[size_t(std::max(index, 0))].get();
    if (!target) return;
    // openDresserView notes the place in front as the way back, so a home place has to get the
    // focus before it is called.
    switchFocus(*target);
    if (isDresserView_ && !isDressed) openDresserView(); // home begins in it
    if (bannerManager_) bannerManager_->setColliderActive(!isDresserView_);
    if (isDresserView_) // what stands around her has come anew
        for (const auto& place : nodeInfolList_) setThingsActive(otherModels_, place->gimmicks, false);
    resetCameraCtrl();
    setFocusEvent(isDresserView_ ? EventId::Focus2 : EventId::Focus0);
}

void ScenarioPlayerHome::switchNodeInfo() {
    if (!TheaterStage()) return;
    reportLinked();
    if (!switchTarget_ || !focusNodeInfo_ || switchTarget_->Idx < 0 ||
        size_t(switchTarget_->Idx) >= nodeInfolList_.size())
        return;
    if (!focusNodeInfo_->avatar || !avatarModels_.contains(focusNodeInfo_->avatarHandle)) return Error::stop(noFocus);
    // This comes before stop, after which IsPlaying could no longer tell that she was cut short,
    // and before switchFocus, after which focusNodeInfo_ would be somebody else.
    if (Player()->IsPlaying()) setOverrideFocusEvent(focusNodeInfo_->avatar->exActressId, EventId::Focus1);
    Player()->stop(false);
    switchFocus(*nodeInfolList_[size_t(switchTarget_->Idx)]);
    setFocusEvent(EventId::Focus0);
}

void ScenarioPlayerHome::resetCameraCtrl() {
    IsOtherCamMode = false;
    if (!TheaterStage()) return;
    for (const auto& control : TheaterStage()->CameraCtrlList())
        if (control) control->resetCamera();
    // A camera control of another kind makes the cast give null; it is reset with the others above
    // but isn't told who is in front.
    auto* control = dynamic_cast<Pages::Frame::HomeTop::CameraCtrl::Base*>(TheaterStage()->cameraCtrl());
    if (control && focusNodeInfo_ && focusNodeInfo_->avatar) control->setFocusAvatar(focusNodeInfo_->avatar->actressId);
}

void ScenarioPlayerHome::setAvatarLookAtCamera(Hash handle, bool enabled) {
    if (!TheaterStage()) return Error::stop(" ステージが存在しません");
    const auto avatar = getLinkedAvatarModels(handle);
    const auto* control = TheaterStage()->cameraCtrl();
    if (avatar && avatar->provider()) avatar->provider()->setLookAt(enabled, control ? control->object() : nullptr);
}

// --- whom a place shows

CharaPtr ScenarioPlayerHome::getCharaDataFromParty(Mode mode, int idx, int slot) {
    // A missing party, an empty slot and a unit without a character all give null, so callers need
    // only one test.
    const auto party = UserStatus::Instance()->partySetting.getParty(mode, idx);
    const auto unit = party ? party->getPlayerSetting(slot) : nullptr;
    return unit ? unit->Character() : nullptr;
}

CharaPtr ScenarioPlayerHome::getRandomCharaData() const {
    std::vector<CharaPtr> others;
    // Actresses are compared and not characters, so nobody appears twice in two versions. If all
    // of them are on the stage already, the result is null.
    for (auto& [id, chara] : UserStatus::Instance()->characterList)
        if (std::ranges::none_of(nodeInfolList_, [&](const auto& place) {
                return place->avatar && place->avatar->actressId == chara->ActressId();
            }))
            others.push_back(chara);
    return others.empty() ? nullptr : others[size_t(engine::Random::range(0, int(others.size())))];
}

CharaPtr ScenarioPlayerHome::ownedOrReport(Hash cbaseId) const {
    const auto* chara = UserStatus::Instance()->characterList.find(cbaseId);
    if (chara) return *chara;
    Error::stop(" " + std::to_string(cbaseId.value) + "がUserData.Charaに見つかりません。");
    return nullptr;
}

void ScenarioPlayerHome::setupHomeAvatar(int idx, int partyIdx, int partySlot) {
    if (idx < 0 || size_t(idx) >= nodeInfolList_.size()) return Error::stop(" argIdxは定義外の値です。");
    NodeInfo& place = *nodeInfolList_[size_t(idx)];
    CharaPtr chara;
    Hash parentNode = place.nodeId, node = place.nodeId;
    // A place that has shown somebody shows her again, with the look the player's data has now.
    // Only a place without a cache asks the party.
    if (place.avatar) {
        chara = ownedOrReport(place.avatar->cbaseId);
        node = place.avatar->nodeId;
        // In the dress view she is made where she stands at the moment, while node still tells
        // where she belongs.
        parentNode = isDresserView_ ? place.avatar->currentNodeId : node;
    } else {
        const bool isSynced = Singleton<Config::OptionParameters>::Instance()->HomePartySync.value();
        place.party = {isSynced ? Mode::Normal : Mode::Favorite, partyIdx, partySlot};
        chara = getCharaDataFromParty(place.party->mode, partyIdx, partySlot);
        // If the leader's slot of the favourite party is empty, the leader of the normal party
        // steps in, and the place notes that mode so that modifyParty changes the right party.
        // Other slots stay empty.
        if (!chara && !isSynced && partySlot == 0) {
            place.party->mode = Mode::Normal;
            chara = getCharaDataFromParty(Mode::Normal, partyIdx, 0);
        }
    }
    if (!chara) return;
    // The avatar comes before the collider, because bindCollider looks it up and reports an error
    // if the handle isn't known.
    creteAvatarCore(place.avatarHandle, {avatarAnimStateList_, lookOf(*chara), parentNode, node});
    NodeInfo::ColliderCache collider =
        place.collider ? *place.collider : NodeInfo::ColliderCache{"avatar_collision", place.nodeId, place.nodeId, idx};
    // Outside the dress view the collider goes back to its own node, even if its cache still names
    // the dresser's.
    if (!isDresserView_) collider.currentNodeId = collider.nodeId;
    createAvatarColliderAsync(place, collider);
    if (isDresserView_) evalCollaboration();
}

void ScenarioPlayerHome::creteAvatarCore(Hash handle, const AvatarParts& parts) {
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const Hash actress = charas->getActressId(parts.look.charaBaseId);
    // A handle that belongs to no place skips the camera and the props and only gets an avatar.
    if (NodeInfo* place = placeOf(handle)) {
        const auto* controls = TheaterStage() ? &TheaterStage()->CameraCtrlList() : nullptr;
        // The cast makes a negative camera index huge, so it fails this test too and leaves the
        // place with an empty look-at hash.
        const bool hasCamera = controls && size_t(place->cameraIdx) < controls->size();
        const auto* control = hasCamera ? (*controls)[size_t(place->cameraIdx)].get() : nullptr;
        place->camLookatHash =
            control && control->LookatObj() ? hashName(control->LookatObj()->object()->name()) : Hash();
        if (collaboNM_) collaboNM_->evalNode(actress, *place);
        gimmick_.install(*place, actress, parts.look.charaBaseId);
    }
    if (auto* desks = onStage<Home::ObjectAdjustManager>())
        desks->setup(charas->getExActressId(parts.look.charaBaseId), parts.nodeId);
    const auto* known = avatarModels_.find(handle);
    const auto avatar = known ? *known : std::make_shared<Avatar>();
    // The avatar has to be in the map before createAvatarAsync runs, which looks it up there and
    // gives up if it is missing.
    if (!known) avatarModels_.set(handle, avatar);
    // The parts are set first because createAvatarAsync copies both lists from the avatar into the
    // place's cache.
    setParts(*avatar, parts.states, parts.look.attachments);
    createAvatarAsync(handle, parts.look.charaBaseId, parts.look.costumeId, parts.parentNodeId, parts.nodeId);
}

void ScenarioPlayerHome::createAvatarAsync(Hash handle, Hash charaBaseId, Hash costumeId, Hash parentNodeId,
                                           Hash nodeId) {
    reportLinked();
    const auto* known = avatarModels_.find(handle);
    if (!known)
        return Error::stop(" addAvatarAnimStateが呼ばれる前にcreateAvatarが呼ばれました。addAvatarAnimStateでAnimState"
                           "を設定してください。");
    engine::Object* parent = findLeaf(parentNodeId);
    if (!parent) return Error::stop(" ノードIDは存在しません。");
    const auto avatar = *known;
    // A costume id of 0 stands for the default costume. It is replaced before the cache is filled,
    // so the cache tells what she really wears.
    if (!costumeId.value) costumeId = Singleton<Chara_BaseTableAccessor>::Instance()->getDefaultCostume(charaBaseId);
    if (NodeInfo* place = placeOf(handle))
        place->avatar = std::make_shared<NodeInfo::AvatarCache>(charaBaseId, costumeId, avatar->AnimState(),
                                                                avatar->AttachmentList(), parentNodeId, nodeId);
    avatar->release();
    // She is shown only when the load is done, and whileAlive ties the callback to this player,
    // whose members fadeIn uses.
    keepLoad<Unit>(avatar->dispose, avatar->create(charaBaseId, costumeId, nodeId, parent, true, 0),
                   "アバターの生成に失敗", engine::whileAlive(*this, [this, handle](Unit) { fadeIn(handle); }));
}

void ScenarioPlayerHome::fadeIn(Hash handle) {
    const auto avatar = getLinkedAvatarModels(handle);
    if (!avatar || !avatar->provider()) return;
    const NodeInfo* dressed = dresser();
    // In the dress view only the one at the dresser may be seen; somebody whose load ends
    // meanwhile stays hidden.
    if (isDresserView_) avatar->AvatarBuilder->setVisible(dressed && dressed->avatarHandle == handle, true, true);
    // The fade is multiplied by the share that fadeNeighbours allows: halfway, with shown at 0.2,
    // the alpha is 0.1. The player and the figure may both go before the fade ends, so each step
    // tests them.
    actions_.playLinear(handle, NTFunc::NoSkip, 0, 1, 0.25f,
                        [self = engine::Ref<ScenarioPlayerHome>(this), handle,
                         figure = engine::Ref<Common::Avatar::MirelAvatarProvider>(avatar->provider())](float alpha) {
                            const NodeInfo* place = self ? self->placeOf(handle) : nullptr;
                            if (figure) figure->setAvatarAlpha(place ? alpha * place->shown : alpha);
                        });
}

// The nearer the player looks at one of them, the less the picture's edges may leave of the others: nobody is shown by
// half a face. They can be touched all the same: a tap aside is the way back to them.
void ScenarioPlayerHome::fadeNeighbours() {
    constexpr float CloseUp = 40, FadeTime = 0.3f, Chest = 1.1f; // degrees; seconds; metres above the floor
    constexpr float HalfWidth = 0.16f;                           // hers, in metres
    const engine::Camera* camera = nullptr;
    // In the dress view, or with nobody in front, camera stays null. Nobody counts as cut then,
    // and all return to full view step by step.
    if (focusNodeInfo_ && TheaterStage() && !isDresserView_)
        for (const auto& each : TheaterStage()->Camera())
            if (each && each->object()->isActiveInHierarchy()) camera = each;
    const bool isCloseUp = camera && Fx::toldFieldOfView(*camera) < CloseUp;
    for (const auto& place : nodeInfolList_) {
        const auto avatar = getLinkedAvatarModels(place->avatarHandle);
        if (!avatar || !avatar->provider()) continue;
        const engine::Vector3 chest = avatar->provider()->transform()->position() + engine::Vector3{0, Chest, 0};
        // The picture runs from 0 to 1 across with its middle at 0.5, so more than 0.5 from the
        // middle is outside. A shoulder at 1.05 is 0.55 away and cut; one at 0.9 is 0.4 away and
        // seen. It reads camera, so isCut tests for null before calling it.
        const auto beside = [&](engine::Vector3 at) { return std::abs(camera->worldToViewport(at).x - 0.5f); };
        // From close by both sides of her body count, each 0.16 to the side as the camera sees it.
        // From farther off only the middle of her chest does.
        const engine::Vector3 aside = isCloseUp ? camera->transform()->right() * HalfWidth : engine::Vector3();
        const bool isCut =
            camera && place.get() != focusNodeInfo_ && std::max(beside(chest + aside), beside(chest - aside)) > 0.5f;
        const float step = engine::Time::delta() / FadeTime;
        // The share moves towards its goal by one step at most and can't overshoot. A frame of
        // 0.03 seconds gives a step of 0.1, so 1 becomes 0.9, and the whole way takes 0.3 seconds.
        const float shown = std::clamp(isCut ? 0.0f : 1.0f, place->shown - step, place->shown + step);
        // An alpha is set only when the share changes, so a fade-in isn't disturbed once the share
        // has settled.
        if (shown != place->shown) avatar->provider()->setAvatarAlpha(place->shown = shown);
    }
}

std::shared_ptr<Avatar> ScenarioPlayerHome::addAnimStateLoading(Hash handle) {
    auto avatar = ScenarioPlayer::addAnimStateLoading(handle);
    NodeInfo* place = root().placeOf(handle);
    // The cache follows the avatar's list. She is made anew from the cache after the dress view,
    // and a state added by a script would be lost otherwise.
    if (avatar && place && place->avatar) place->avatar->stateList = avatar->AnimState();
    return avatar;
}

// --- where she can be touched

void ScenarioPlayerHome::createAvatarColliderAsync(const NodeInfo& place, const NodeInfo::ColliderCache& collider) {
    reportLinked();
    nodeInfolList_[size_t(place.idx)]->collider = std::make_shared<NodeInfo::ColliderCache>(collider);
    // The callback takes only the index along and bindCollider finds the place by it, so it sees
    // what holds when the object is ready, not what held at the call.
    createObjectBase({.handle = place.colliderHandle,
                      .templateName = collider.templateName,
                      .node = collider.currentNodeId,
                      .created = engine::whileAlive(*this, [this, idx = collider.homeInfoIdx](engine::Object& made) {
                          bindCollider(made, idx);
                      })});
}

void ScenarioPlayerHome::bindCollider(engine::Object& made, int homeInfoIdx) {
    if (size_t(homeInfoIdx) >= nodeInfolList_.size()) return Error::stop(" 指定したHomeIdxが配列外です");
    const NodeInfo& place = *nodeInfolList_[size_t(homeInfoIdx)];
    const auto* avatar = avatarModels_.find(place.avatarHandle);
    if (!avatar) return Error::stop(" 指定したAvatarが見つかりません");
    auto* touch = made.get<Home::TouchCollisionProvider>();
    if (!touch) return;
    touch->setInfo({homeInfoIdx}, "");
    touch->setAvatarBuilder((*avatar)->AvatarBuilder);
    // With nobody in front yet she can't be touched; switchFocus sets the type once somebody is.
    touch->switchCollider(focusNodeInfo_ ? touchTypeOf(place) : TouchType::None);
}

// --- what scripts let her do

bool ScenarioPlayerHome::playAvatarAnim(Hash handle, Hash state, float transDuration, float normalizedTime) {
    const auto avatar = getLinkedAvatarModels(handle);
    if (!isScriptEventEnabled() || !avatar || !avatar->model()) return false;
    // While the flag is set, a movement under way isn't cut off by a script. The false tells the
    // caller that nothing was played.
    if (checkAvatarInMotion_ && avatar->model()->IsInMotion()) return false;
    return ScenarioPlayer::playAvatarAnim(handle, state, transDuration, normalizedTime);
}

// --- the dresser

bool ScenarioPlayerHome::isDresserView() const {
    // A player that has a home above it answers with that one's view and not with its own flag.
    const ScenarioPlayerHome* parent = homeParent();
    return parent ? parent->isDresserView_ : isDresserView_;
}

// It serves both ways: closeDresserView calls it with the dresser as preNode and her home as
// nextNode.
void ScenarioPlayerHome::transHome2Dresser(Hash avatarHandle, Hash preNode, Hash nextNode) {
    checkAvatarInMotion_ = true;
    const auto avatar = getLinkedAvatarModels(avatarHandle);
    const auto swing = [&](bool isOn) {
        if (avatar && avatar->AvatarBuilder) avatar->AvatarBuilder->setSpringManagerActive(isOn);
    };
    swing(false); // or her hair would follow her through the room
    engine::Object *from = findLeaf(preNode), *to = findLeaf(nextNode);
    // Everything under the old node moves, not just the avatar. The loop runs over a copy of the
    // list, because setParent takes children out of it. If one of the nodes is missing nothing
    // moves, but camera and gaze are still set.
    if (from && to)
        for (engine::Transform* child : std::vector(from->transform()->children())) {
            child->setParent(to->transform(), false);
            child->object()->setLayerOfBranch(to->layer());
        }
    resetCameraCtrl();
    setAvatarLookAtCamera(avatarHandle, true);
    if (avatar && avatar->provider()) avatar->provider()->setLookAtWeight(1, 0.5f);
    swing(true);
}

void ScenarioPlayerHome::setAvatarActive(bool active, int ignoreIdx, bool ignoreDress) {
    for (const auto& place : nodeInfolList_) {
        // The props are switched before the test below, so those of the places that are left out
        // follow as well.
        setThingsActive(otherModels_, place->gimmicks, active);
        // openDresserView leaves out both her home place and the dresser: they have the same
        // handle, and hiding either would hide her. closeDresserView passes -1 to leave out no
        // home place.
        if (place->idx == ignoreIdx || (ignoreDress && place->type == NodeInfo::Type::Dresser)) continue;
        const auto avatar = getLinkedAvatarModels(place->avatarHandle);
        if (avatar && avatar->AvatarBuilder) avatar->AvatarBuilder->setVisible(active, true, true);
    }
}

// A home place has to be in front when this is called. Its index is kept as the way back, and
// currentPlace relies on it as long as the dresser has the focus.
void ScenarioPlayerHome::openDresserView() {
    const NodeInfo* dressed = dresser();
    if (!focusNodeInfo_ || !dressed) return;
    Player()->stopAndRequestClear(false);
    isDresserView_ = true;
    dressBeforeFocusIdx_ = focusNodeInfo_->idx;
    // Read before switchFocus, after which focusNodeInfo_ is the dresser and gives the node to
    // move to.
    const Hash from = focusNodeInfo_->nodeId;
    switchFocus(*dressed);
    if (bannerManager_) bannerManager_->setColliderActive(false);
    transHome2Dresser(focusNodeInfo_->avatarHandle, from, focusNodeInfo_->nodeId);
    evalCollaboration();
    setAvatarActive(false, dressBeforeFocusIdx_, true);
    // Her look on entering is kept without asking whether somebody else is the same person, so
    // there is a look to fall back on from the start.
    updateDressPreCache(false);
}

void ScenarioPlayerHome::closeDresserView() {
    if (!focusNodeInfo_) return;
    Player()->stopAndRequestClear(false);
    isDresserView_ = false;
    // Both are read now because moveHome, called from switchFocus, empties the dresser's handle.
    const Hash handle = focusNodeInfo_->avatarHandle, from = focusNodeInfo_->nodeId;
    if (!avatarModels_.contains(handle)) Error::stop(noFocus);
    const NodeInfo* place = currentPlace();
    if (!place) return;
    switchFocus(*place);
    if (bannerManager_) bannerManager_->setColliderActive(true);
    transHome2Dresser(handle, from, focusNodeInfo_->nodeId);
    evalCollaboration();
    // The controller surely exists here, since switchFocus has made it if it was missing.
    focusAvatarCtrl_->reset();
    setAvatarActive(true, -1, true);
    for (const auto& each : nodeInfolList_) // what was changed meanwhile is seen now
        if (each->avatar && each->cameraIdx != focusNodeInfo_->cameraIdx) {
            // A copy, because creteAvatarCore puts a new cache in the place while these values are
            // still in use.
            const NodeInfo::AvatarCache her = *each->avatar;
            creteAvatarCore(
                each->avatarHandle,
                {her.stateList, {her.cbaseId, her.costumeId, her.attachmentList}, her.currentNodeId, her.nodeId});
        }
    // She herself isn't made again, as she has her new look already. Only her props are chosen
    // anew, since they may depend on what she wears.
    if (focusNodeInfo_->avatar)
        gimmick_.install(*focusNodeInfo_, focusNodeInfo_->avatar->actressId, focusNodeInfo_->avatar->cbaseId);
    dressPreCache_ = nullptr;
}

// --- a new look

bool ScenarioPlayerHome::createDresserAvatar(Look look, std::function<void()> onCreated, float delaySec) {
    reportLinked();
    if (!focusNodeInfo_) return false;
    const auto* present = avatarModels_.find(focusNodeInfo_->avatarHandle);
    if (!present) {
        Error::stop(noFocus);
        return false;
    }
    if (!look.costumeId.value)
        look.costumeId = Singleton<Chara_BaseTableAccessor>::Instance()->getDefaultCostume(look.charaBaseId);
    // If another look is asked for while one is still loading, the same new avatar is used again
    // and dressOldCache_ isn't touched. So it holds the look from before the first try, to which
    // giveUpDresserAvatar returns.
    if (!dressNewAvatar_) {
        // She looks like that already: nothing is loaded, and with false the caller knows that
        // onCreated won't come.
        if ((*present)->isSameness(look.charaBaseId, look.costumeId, look.attachments)) return false;
        dressNewAvatar_ = std::make_shared<Avatar>();
        dressOldCache_ = focusNodeInfo_->avatar;
    }
    dressPreAvatar_ = *present;
    dressNewAvatar_->deactivate();
    const auto begin = delaySec > 0 ? engine::timer(delaySec).asUnit() : Stream<Unit>::value({});
    // The avatar is made only after the delay, and from the members as they are then.
    const auto making = begin.flatMap([this, look](Unit) { return makeDresserAvatar(look); }).bindTo(*this);
    // onCreated comes after a failure as well, so whoever waits for it goes on. By then
    // giveUpDresserAvatar has cleared the new avatar, and switchDresserAvatar finds nothing to
    // exchange.
    engine::track<Unit>(
        dressNewAvatar_->dispose, making, {},
        [this, onCreated](std::exception_ptr error) {
            reportFailure("アバターの生成に失敗", error);
            giveUpDresserAvatar();
            onCreated();
        },
        onCreated);
    eventId_ = EventId::CharaChange;
    return true;
}

Stream<Unit> ScenarioPlayerHome::makeDresserAvatar(Look look) {
    const auto charas = Singleton<Chara_BaseTableAccessor>::Instance();
    const Hash before = charas->getExActressId(dressPreAvatar_->CharaBaseId);
    const Hash after = charas->getExActressId(look.charaBaseId);
    // The voice is exchanged only when it is another person; a new costume for the same one leaves
    // it loaded and lets her go on.
    if (after != before) {
        Player()->stopAndRequestClear(false);
        removeVoice(dressPreAvatar_->CharaBaseId);
        loadVoiceAsync(look.charaBaseId);
    }
    // She keeps the animation states of the one before her, while the attachments come from the
    // new look.
    setParts(*dressNewAvatar_, dressPreAvatar_->AnimState(), look.attachments);
    engine::Object* parent = findLeaf(focusNodeInfo_->nodeId);
    if (!parent) Error::stop(" ノードIDは存在しません。");
    // This is the node where she belongs and goes into the cache as such, whereas parent is the
    // dresser's node, where she is put now.
    const Hash node = dressPreAvatar_->NodeId;
    if (auto* desks = onStage<Home::ObjectAdjustManager>()) desks->setup(after, node);
    // The dresser and her home place have the same handle, so both get the new look, each in a
    // cache of its own. It is noted before the load ends, which is why a failure has to take it
    // back.
    for (const auto& place : nodeInfolList_)
        if (place->avatarHandle == focusNodeInfo_->avatarHandle)
            place->avatar =
                std::make_shared<NodeInfo::AvatarCache>(look.charaBaseId, look.costumeId, dressNewAvatar_->AnimState(),
                                                        look.attachments, focusNodeInfo_->nodeId, node);
    dressNewAvatar_->releaseAvatar();
    return dressNewAvatar_->create(look.charaBaseId, look.costumeId, node, parent, false, 1);
}

// She stays as she is, with her own voice.
void ScenarioPlayerHome::giveUpDresserAvatar() {
    if (!dressNewAvatar_ || !dressPreAvatar_ || !focusNodeInfo_) return;
    if (dressOldCache_) {
        const NodeInfo::AvatarCache old = *dressOldCache_;
        // This is read before the loop restores the caches. Afterwards both ids would be the same,
        // and the voice of the one who didn't come would stay.
        const Hash tried = focusNodeInfo_->avatar ? focusNodeInfo_->avatar->cbaseId : Hash();
        for (const auto& place : nodeInfolList_)
            if (place->avatarHandle == focusNodeInfo_->avatarHandle)
                place->avatar = std::make_shared<NodeInfo::AvatarCache>(old);
        if (tried != old.cbaseId) {
            removeVoice(tried);
            loadVoiceAsync(old.cbaseId);
        }
    }
    // Only the new avatar goes. The old one is still in avatarModels_, because switchDresserAvatar
    // is what exchanges them.
    dressNewAvatar_->destroy();
    dressNewAvatar_ = dressPreAvatar_ = nullptr;
    dressOldCache_ = nullptr;
}

void ScenarioPlayerHome::switchDresserAvatar() {
    resetCameraCtrl();
    const auto before = std::exchange(dressPreAvatar_, nullptr), after = dressNewAvatar_;
    if (before && after) {
        // The states were copied when the load began. Those that the old avatar has got since then
        // are handed over here, before it is destroyed.
        for (const std::string& state : before->AnimState()) after->addAnimState(state);
        after->addAnimStateLoading();
    }
    const auto* old = before ? before->model() : nullptr;
    // Where she looks is noted before the old avatar is destroyed, as old mustn't be used after
    // that.
    const bool wasLooking = old && old->IsIkLookAt();
    const engine::Ref<engine::Object> looksAt = old ? old->LookAtObj() : nullptr;
    if (before && after) before->destroy();
    // After a failed load both avatars are null already, and the call ends here with the old one
    // still in place.
    if (!after || !after->provider() || !focusNodeInfo_) {
        dressNewAvatar_ = nullptr;
        return;
    }
    const Hash handle = focusNodeInfo_->avatarHandle;
    after->AvatarBuilder->setVisible(true, true, true);
    if (!after->AnimState().empty())
        after->provider()->playAnimation(after->AnimState().front(), nullptr, -std::numeric_limits<float>::infinity());
    after->IsActive = true;
    // The new avatar takes over the handle, so places, colliders and scripts that know her by it
    // find the new one.
    avatarModels_.set(handle, after);

    // The collider was given the old avatar's builder when it was bound, so it has to be told of
    // the new one.
    const auto* collider = otherModels_.find(focusNodeInfo_->colliderHandle);
    if (!collider || !(*collider)->Obj)
        Error::stop(" コリダーが見つかりません。");
    else if (auto* touch = (*collider)->Obj->get<Home::TouchCollisionProvider>())
        touch->setAvatarBuilder(after->AvatarBuilder);
    if (wasLooking) {
        after->provider()->setLookAt(true, looksAt);
        after->provider()->setLookAtWeight(1, 0);
    }
    engine::track(lipsyncDisp_[handle], after->provider()->playLipSync("abc").bindTo(after->provider()));
    focusCtrlFor(handle);
    focusAvatarCtrl_->reset();
    focusAvatarCtrl_->stand();
    evalCollaboration();
    dressNewAvatar_ = nullptr;
    dressOldCache_ = nullptr;
    // The cache in front already has the new look, from makeDresserAvatar, and modifyParty takes
    // from it who goes into the slot.
    modifyParty();
    updateDressPreCache(true);
}

// --- others who are the same person

const NodeInfo* ScenarioPlayerHome::getOverlapNI() const {
    if (!focusNodeInfo_ || !focusNodeInfo_->avatar) return nullptr;
    // Only home places are searched, and the one she came from is left out; otherwise she would be
    // found as her own double.
    for (const NodeInfo* place : otherPlaces(true))
        if (place->avatar && place->avatar->actressId == focusNodeInfo_->avatar->actressId) return place;
    return nullptr;
}

void ScenarioPlayerHome::updateDressPreCache(bool checkOverlap) {
    // With checkOverlap a look is kept only if no other place shows the same person.
    // dressPreCache_ then stays at the last one who can be handed to that other place without
    // making a new double.
    if (!focusNodeInfo_ || !focusNodeInfo_->avatar || (checkOverlap && getOverlapNI())) return;
    dressPreCache_ = std::make_shared<NodeInfo::AvatarCache>(*focusNodeInfo_->avatar);
}

void ScenarioPlayerHome::adjustNodeCreateAvatar() {
    // If A was dressed as B and place 1 shows B too, place 1 gets A from dressPreCache_. Nothing
    // happens without a double, or if the player doesn't own her.
    const NodeInfo* other = focusNodeInfo_ && dressPreCache_ ? getOverlapNI() : nullptr;
    if (!other || !ownedOrReport(dressPreCache_->cbaseId)) return;
    const NodeInfo::AvatarCache her = *dressPreCache_;
    creteAvatarCore(other->avatarHandle, {her.stateList,
                                          {her.cbaseId, her.costumeId, her.attachmentList},
                                          isDresserView_ ? other->avatar->currentNodeId : other->nodeId,
                                          other->nodeId});
}

// Finds the double in the same way as adjustNodeCreateAvatar but changes only the cache and makes
// no avatar. closeDresserView makes the others from their caches later.
void ScenarioPlayerHome::adjustNodeUpdateCache() {
    const NodeInfo* other = focusNodeInfo_ && dressPreCache_ ? getOverlapNI() : nullptr;
    if (!other || !ownedOrReport(dressPreCache_->cbaseId)) return;
    auto her = std::make_shared<NodeInfo::AvatarCache>(*dressPreCache_);
    // Her look moves to the other place but not her nodes, which are replaced by those of that
    // place.
    her->currentNodeId = other->avatar->currentNodeId;
    her->nodeId = other->nodeId;
    nodeInfolList_[size_t(other->idx)]->avatar = std::move(her);
}

// --- the party that home shows

bool ScenarioPlayerHome::isDiscrepancyParty() const {
    const auto party = UserStatus::Instance()->partySetting.getParty(Mode::Normal, 0);
    if (!party) return false;
    // The number of a slot is taken as the index of a place. A slot emptied while its place still
    // shows somebody counts as a difference, since the empty hash isn't her id; a place that shows
    // nobody never does.
    return std::ranges::any_of(party->Units(), [this](const auto& slot) {
        if (slot.first < 0 || size_t(slot.first) >= nodeInfolList_.size()) return false;
        const auto& shown = nodeInfolList_[size_t(slot.first)]->avatar;
        const CharaPtr chara = slot.second ? slot.second->Character() : nullptr;
        return shown && shown->cbaseId != (chara ? chara->Id() : Hash());
    });
}

// Home shows who goes into battle, and not everybody who calls a girl here thinks of that.
static void tellWhoFights(const char* text, int party, Hash cbaseId) {
    const std::string name = Configs::getMessageStr(Singleton<Chara_BaseTableAccessor>::Instance()->getName(cbaseId));
    // Parties are counted from 0 here and from 1 for the player.
    Common::Toast::Root::show(Common::Toast::Mode::Normal, base::format(Configs::getMessageStr(text), party + 1, name),
                              false);
}

// Who was dressed takes the slot of her place. If she had another one, both change places.
void ScenarioPlayerHome::modifyParty() {
    if (!focusNodeInfo_->party || !focusNodeInfo_->avatar) return;
    const NodeInfo::Party slot = *focusNodeInfo_->party;
    const auto party = UserStatus::Instance()->partySetting.getParty(slot.mode, slot.partyIdx);
    const CharaPtr chara = ownedOrReport(focusNodeInfo_->avatar->cbaseId);
    if (!party || !chara) return;
    // Who leads and who is in has to be read before the slots change, since the messages below
    // compare with it.
    const CharaPtr led = getCharaDataFromParty(slot.mode, slot.partyIdx, 0);
    const bool wasIn = std::ranges::any_of(
        party->Units(), [&](const auto& unit) { return unit.second && unit.second->Character() == chara; });
    // Her other slot is found by the actress, so another version of the same person counts as
    // well.
    const auto other = std::ranges::find_if(party->Units(), [&](const auto& unit) {
        return unit.first != slot.partySlot && unit.second && unit.second->Character() &&
               unit.second->Character()->ActressId() == chara->ActressId();
    });
    // The other slot gets whoever stood here, and so this comes before the line that overwrites
    // her. With A in slot 0 and B in slot 2, dressing slot 0 as B puts A into slot 2.
    if (other != party->Units().end())
        party->setPlayerSetting(other->first, getCharaDataFromParty(slot.mode, slot.partyIdx, slot.partySlot));
    party->setPlayerSetting(slot.partySlot, chara);
    const CharaPtr leads = getCharaDataFromParty(slot.mode, slot.partyIdx, 0);
    // At most one message appears, and a new leader goes before a new member. A mere change of
    // clothes brings none, and neither does any change in the favourite party.
    if (slot.mode == Mode::Normal && leads && leads != led)
        tellWhoFights("TOAST_MSG_HOME_LEADER", slot.partyIdx, leads->Id());
    else if (slot.mode == Mode::Normal && !wasIn)
        tellWhoFights("TOAST_MSG_HOME_MEMBER", slot.partyIdx, chara->Id());
    Pages::Frame::PartyTop::PartyEditManager::Instance()->partyModifyApi(slot.mode, slot.partyIdx);
    // Both slots may have changed, so the cache of each place is taken anew from its party. States
    // and nodes stay as they are, and no avatar is made here.
    for (const auto& place : nodeInfolList_) {
        if (!place->party || !place->avatar) continue;
        const CharaPtr shown =
            getCharaDataFromParty(place->party->mode, place->party->partyIdx, place->party->partySlot);
        // A place whose slot is empty now keeps the look it had.
        if (!shown) continue;
        const Look look = lookOf(*shown);
        place->avatar = std::make_shared<NodeInfo::AvatarCache>(look.charaBaseId, look.costumeId,
                                                                place->avatar->stateList, look.attachments,
                                                                place->avatar->currentNodeId, place->avatar->nodeId);
    }
}

}
