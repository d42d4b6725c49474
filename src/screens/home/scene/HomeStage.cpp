/*
 * Runs what moves or changes in the room: banner pictures, parts that shift for a guest, desks, a
 * camera reached by touch and a clock. The managers hold lists filled through the fields functions
 * and pass each request on to the entries it concerns. Banner changes and desk moves are streams
 * kept in members, while shifted parts and clock hands are set again on each update. Saved places
 * and hashed names are the state that later calls compare with, so the guest nodes need their
 * setup before they are evaluated.
 */
#include "screens/home/scene/HomeStage.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/Collider.h"
#include "math/NTween.h"
#include "scenario/Loads.h"
#include "screens/home/cameras/CameraCtrl.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"

namespace Scenario::Home {

using base::Hash, base::hashName;
using engine::Stream, engine::Unit, engine::Vector3;

COMPONENT(HomeStage)
COMPONENT(Banner)
COMPONENT(BannerManager)
COMPONENT(CollaboNodeManager)
COMPONENT(ObjectAdjustForAvatar)
COMPONENT(ObjectAdjustManager)
COMPONENT(HiddenCamera)
COMPONENT(Clock::Analog)

// --- banners

void Banner::fields(engine::Fields& f) {
    f("renderer_", renderer_);
    f("collider_", collider_);
    f("anim_", anim_, "Visible");
    // Registered under this name so that an animation clip can call it.
    f.operation<&Banner::onSetTexture>("onSetTexture", this);
}

// Tells the two kinds of animator apart by their number of parameters alone, so adding a parameter
// to a switching one makes it count as a fading one.
bool Banner::isSwitching() const { return anim_ && anim_->parameterCount() == 1; }

void Banner::setup(engine::Texture2D* tex, int eventId) {
    // Stored before the trigger, because the clip event reads tex_ only later, in the middle of
    // the change.
    tex_ = tex;
    EventId = eventId;
    if (renderer_) renderer_->setEnabled(true);
    if (isSwitching())
        anim_->setTrigger("Switch");
    else
        onSetTexture();
}

void Banner::fade(bool fadein) {
    // A switching animator has no such flag and is left alone.
    if (anim_ && !isSwitching()) anim_->setFlag("Visible", fadein);
}

void Banner::setColliderActive(bool active) {
    if (collider_) collider_->setEnabled(active);
}

void Banner::onSetTexture() {
    if (renderer_ && renderer_->material()) renderer_->material()->setTexture("_MainTex", tex_);
}

// The texture is taken off the material while the renderer still has it, and the board stays off
// until the next setup enables it.
void Banner::release() {
    if (!renderer_ || !renderer_->material()) return;
    tex_ = nullptr;
    onSetTexture();
    renderer_->setEnabled(false);
}

void BannerManager::fields(engine::Fields& f) { f("bannerList_", bannerList_); }

void BannerManager::setColliderActive(bool active) {
    for (const auto& banner : bannerList_)
        if (banner) banner->setColliderActive(active);
}

void BannerManager::fade(bool isIn) {
    for (const auto& banner : bannerList_)
        if (banner) banner->fade(isIn);
}

Stream<Unit> BannerManager::load(const std::string& name) {
    // A picture loaded before needs no second load; the ready value lets the change go on.
    if (cache_.contains(StrId::cnv(name))) return Stream<Unit>::value({});
    // A failed load still yields a value, so the steps after it run: the cache has no such
    // picture, the boards keep the old one and fade in again. Clearing shown_ lets the same id be
    // asked for once more.
    return loadAsset<engine::Texture2D>(name)
        .map([this, name](const engine::Ref<engine::Texture2D>& picture) { cache_[StrId::cnv(name)] = picture; })
        .catchError([this](std::exception_ptr error) { // that before fades in again
            reportFailure("", error);
            shown_.clear();
            return Stream<Unit>::value({});
        });
}

void BannerManager::setup(const std::string& bannerId) {
    // Stores the new id and compares the former one in a single step, so asking again for a banner
    // that is shown or still loading does not restart the change.
    if (std::exchange(shown_, bannerId) == bannerId) return;
    // Deferred, so the fade out starts when the stream is subscribed to. The order is fade out,
    // half a second's wait, load, new picture on each board, fade in; the picture is thus swapped
    // after the fade has had its time.
    const Stream<Unit> change = Stream<Unit>::defer([this] {
                                    fade(false);
                                    return engine::timer(0.5).asUnit();
                                }).flatMap([this, bannerId](Unit) {
                                      return load(bannerId);
                                  }).map([this, bannerId](Unit) {
        const auto picture = cache_.find(StrId::cnv(bannerId));
        for (const auto& banner : bannerList_)
            if (banner && picture != cache_.end()) banner->setup(picture->second, 0);
        fade(true);
    });
    engine::track(loadDisp_, change.bindTo(*this));
}

void BannerManager::release() {
    // Let go first, so that a change on its way does not fill the boards after they are emptied.
    loadDisp_ = nullptr;
    shown_.clear();
    for (const auto& banner : bannerList_)
        if (banner) banner->release();
    cache_.clear();
}

// --- guests

void CollaboNodeManager::fields(engine::Fields& f) { f("info_", info_); }
void CollaboNodeManager::Info::fields(engine::Fields& f) {
    f("collaboId", collaboId);
    f("node", node);
    f("vis", vis);
}
void CollaboNodeManager::Info::Node::fields(engine::Fields& f) {
    f("body", body);
    f("target", target);
}

// Position and rotation are kept in world space and the scale in local space, matching the setters
// in reset and follow.
void CollaboNodeManager::Info::Node::save() {
    if (!body) return;
    bodyHash = hashName(body->name());
    prePos = body->transform()->position();
    preScale = body->transform()->localScale();
    preRot = body->transform()->rotation();
    isShift = false;
}
void CollaboNodeManager::Info::Node::reset() {
    // Acts only on a shifted node, so a body that was never moved is not put back over a place
    // something else gave it. The flag falls even when the body is gone.
    if (!std::exchange(isShift, false) || !body) return;
    body->transform()->setPlace(prePos, preRot);
    body->transform()->setLocalScale(preScale);
}
void CollaboNodeManager::Info::Node::follow() {
    if (!isShift || !body || !target) return;
    body->transform()->setPlace(target->position(), target->rotation());
    body->transform()->setLocalScale(target->localScale());
}

void CollaboNodeManager::setup() {
    for (Info& info : info_) {
        // A hash that is set marks an entry as done. A second pass would save shifted bodies in
        // their moved place and lose the original one.
        if (info.collaboHash.value) continue;
        info.collaboHash = hashName(info.collaboId);
        for (Info::Node& node : info.node) node.save();
    }
}

static Hash collaborationOf(Hash actressId) {
    return Singleton<ActressTableAccessor>::Instance()->getCollaborationId(actressId);
}

// Touches only nodes whose body name is in the list. Each is first put back and then shifted if
// the entry belongs to the actress's collaboration. When a guest leaves for an actress of another
// one, reset restores the body, isShift becomes false and follow returns at once.
void CollaboNodeManager::evalNode(Hash actressId, const std::vector<Hash>& nodeList) {
    const Hash guest = collaborationOf(actressId);
    for (Info& info : info_)
        for (const Hash id : nodeList) {
            const auto node = std::ranges::find(info.node, id, &Info::Node::bodyHash);
            if (node == info.node.end()) continue;
            node->reset();
            node->isShift = info.collaboHash.value && info.collaboHash == guest;
            node->follow();
        }
}

void CollaboNodeManager::evalVis(Hash actId) {
    const auto show = [](const Info& info, bool isShown) {
        for (const Info::Vis& vis : info.vis)
            if (vis.obj) vis.obj->setActive(isShown);
    };
    // Hiding everything comes first, so an object listed for two guests ends up visible when
    // either of them is there.
    for (const Info& info : info_) show(info, false);
    const auto guest = std::ranges::find(info_, collaborationOf(actId), &Info::collaboHash);
    if (guest != info_.end()) show(*guest, true);
}

// Repeated on each update so that a shifted body keeps up with a target that moves.
void CollaboNodeManager::eachUpdate() {
    for (Info& info : info_)
        for (Info::Node& node : info.node) node.follow();
}

// --- the desk

void ObjectAdjustForAvatar::fields(engine::Fields& f) {
    f("targetNode_", targetNode_);
    f("desk_", desk_);
    f("keyboard_", keyboard_);
}
void ObjectAdjustForAvatar::Info::fields(engine::Fields& f) {
    f("obj", obj);
    f("axis", axis);
}

// The name is hashed once, at the first question, and later renames go unnoticed. Without a target
// node the answer is false, even for an empty hash.
bool ObjectAdjustForAvatar::isSelf(Hash node) {
    if (!nodeId_.value && targetNode_) nodeId_ = hashName(targetNode_->name());
    return nodeId_.value && nodeId_ == node;
}

// Moves one axis and holds the other two at their values from the start of the move. From a local
// position of (1, 2, 3), with axis Z and a goal of 5, the end is (1, 2, 5).
Stream<Vector3> ObjectAdjustForAvatar::adjust(const Info& what, float to) {
    if (!what.obj) return {};
    const Vector3 from = what.obj->transform()->localPosition();
    Vector3 end = from;
    end[int(what.axis)] = to;
    return PMath::NTween::tweenVector3AsObservable(1, from, end, PMath::NTweener::easeOutCirc)
        .doOnValue([obj = what.obj](Vector3 place) {
            // The object can disappear while the move is still running.
            if (obj) obj->transform()->setLocalPosition(place);
        })
        .bindTo(*this);
}

// Both moves start from where the objects are now, so a call in the middle of a move goes on from
// there without a jump. Each has its own member, which lets them run side by side.
void ObjectAdjustForAvatar::setup(Hash exActId) {
    const auto table = Singleton<Ex_ActressTableAccessor>::Instance();
    deskMove_ = adjust(desk_, table->getDeskHeight(exActId)).subscribe();
    keyboardMove_ = adjust(keyboard_, table->getKeyboardLength(exActId)).subscribe();
}

void ObjectAdjustManager::setup(Hash exActId, Hash nodeId) {
    // Goes through the whole list, so several desks can share one node.
    for (const auto& each : obj_)
        if (each && each->isSelf(nodeId)) each->setup(exActId);
}

// --- a camera that is found by touching

void HiddenCamera::fields(engine::Fields& f) {
    TouchResponder::fields(f);
    f("cameraCtrl_", cameraCtrl_);
    f("cameraIdx_", cameraIdx_);
}
engine::Camera* HiddenCamera::Cam() const { return cameraCtrl_ ? cameraCtrl_->Camera() : nullptr; }
void HiddenCamera::reset() {
    if (cameraCtrl_) cameraCtrl_->resetCamera();
    Activate = false;
}

// --- the clock

void Clock::Analog::fields(engine::Fields& f) {
    f("longHand_", longHand_);
    f("shortHand_", shortHand_);
    f("time_", time_);
    f("handAxis_", handAxis_);
    f("isClockwise_", isClockwise_);
}

void Clock::Analog::turn(engine::Object& hand, float degrees) const {
    Vector3 angles;
    angles[int(handAxis_)] = isClockwise_ ? degrees : -degrees;
    hand.transform()->setLocalAngles(angles);
}

// Angles count from midnight and are not wrapped, since full turns look the same. At 15:30 the
// long hand gets 930 * 6 = 5580 degrees, which is 15 turns and a half, and the short hand 15.5 *
// 30 = 465, which shows as 105.
void Clock::Analog::eachUpdate() {
    const base::TimeSpan now = (time_ == TimeType::Server ? Timer::ServerClock::CurrentJP()
                                                          : Timer::Statics::getLocalTime(base::DateTime::now()))
                                   .timeOfDay();
    if (longHand_) turn(*longHand_, float(now.totalMinutes()) * MINUTES_TO_DEGREES);
    if (shortHand_) turn(*shortHand_, float(now.totalHours()) * HOURS_TO_DEGREES);
}

}
