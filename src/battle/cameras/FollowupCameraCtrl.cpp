/*
 * Loads camera moves by name and plays one at a time, by moving its own transform in the late
 * update. Each load is counted until it finishes, and its copy is kept as a child under its name.
 * requestPlay picks a loaded move and puts the battle's camera into its demo mode; step then goes
 * through the keys. Whether the move runs out, is broken off or loses its unit, breakFollowup ends
 * it and gives the camera back before it calls onEnd.
 */
#include "battle/cameras/FollowupCameraCtrl.h"
#include "assets/SceneResources.h"
#include "battle/Util.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/Report.h"
#include "engine/Time.h"

COMPONENT(FollowupCameraCtrl)

using Common::AppTime;
using engine::nextFrame, engine::Object, engine::Quaternion, engine::Routine, engine::Transform, engine::Vector3;

// --- loaded by name

void FollowupCameraCtrl::setup() { start(setupMain()); }

Routine FollowupCameraCtrl::setupMain() {
    for (const char* name : {"follow_0001", "follow_0002", "follow_0003"}) load(name);
    // This isn't a coroutine itself: the loads begin at the call, and the returned routine only
    // waits for them.
    return waitLoads();
}
Routine FollowupCameraCtrl::addAsyncFollowupCameras(std::vector<std::string> cameraNames) {
    for (const std::string& name : cameraNames)
        if (!name.empty()) load(name);
    co_await waitLoads();
}
Routine FollowupCameraCtrl::waitLoads() {
    // Falls back to false while more moves are loading, even if an earlier set was ready.
    isReady_ = loading_ == 0;
    co_await engine::until([this] { return loading_ <= 0; });
    isReady_ = true;
}

// One that nobody has is reported, and counts as loaded.
void FollowupCameraCtrl::load(const std::string& name) {
    if (getFollowupCamera(name)) return;
    const auto lack = [name](const std::string& why) { Diagnostics::Error::warn("camera move " + name + ": " + why); };
    auto source = SceneResources::loadAsync<Object>(name);
    if (!source) return lack("there is none");
    // Counted before the subscription, as a source that is already done may finish within it. The
    // count goes down after a failure too, so a missing move can't hold up waitLoads.
    ++loading_;
    source->finally(engine::whileAlive(*this, [this] { --loading_; }))
        .bindTo(*this)
        .subscribe([=, this](const engine::Ref<Object>& found) { found ? take(name, found) : lack("there is none"); },
                   [lack](std::exception_ptr error) { lack(engine::textOf(error)); });
}

void FollowupCameraCtrl::take(const std::string& name, Object* source) {
    // Asked again, because the same name may have been requested twice before the first load was
    // done.
    if (getFollowupCamera(name)) return;
    Object* copy = engine::instantiate(source, transform());
    auto* data = copy->get<FollowupCamera>();
    // A move without keys is refused here, so requestPlay can take the front key and step can
    // count on at least one.
    if (data && !data->followList.empty()) {
        dataList_[name] = data;
        return;
    }
    Diagnostics::Error::warn("camera move " + name + " has no keys");
    engine::destroy(copy);
}

FollowupCamera* FollowupCameraCtrl::getFollowupCamera(const std::string& name) const {
    const auto found = dataList_.find(name);
    return found == dataList_.end() ? nullptr : found->second.get();
}

// --- played

void FollowupCameraCtrl::requestPlay(Play play) {
    FollowupCamera* data = getFollowupCamera(play.cameraName);
    const UnitBase* player = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    if (!play.target && player) play.target = player->transform();
    // Nothing has been changed so far, so a refused request leaves a running move as it is.
    if (!data || !play.target) return;
    data_ = data;
    play_ = std::move(play);
    if (auto* camera = get<BattleCameraCtrl>()) {
        camera->resetOptionCameraDist();
        camera->requestDemoCamera();
    }
    isRequestPlay_ = true;
    lastTime_ = 0;
    nowIndex_ = 0;
    // Has to come before nodeOf, which returns this target for a key without a node name.
    placeTarget(play_.target);
    nowTarget_ = lastTarget_ = nodeOf(data_->followList.front());
}

// One target object serves all plays: it is made on first need and then moved from parent to
// parent, with its local place cleared each time.
void FollowupCameraCtrl::placeTarget(Transform* parent) {
    if (!target_) target_ = Object::create("demo target")->transform();
    target_->setParent(parent, false);
    target_->setLocalPosition({});
    target_->setLocalRotation({});
}

void FollowupCameraCtrl::breakFollowup() {
    // The flag goes first, so another call before the next request does nothing, and onEnd runs
    // once at most.
    if (!std::exchange(isRequestPlay_, false)) return;
    placeTarget(transform());
    if (auto* camera = get<BattleCameraCtrl>()) {
        camera->resetCamera(camera->getOwnerPosition());
        camera->requestBattleCamera();
        camera->setEnableOptionCameraDist(true);
    }
    play_.onStart = nullptr;
    // Taken out of play_ before it is called, since onEnd may request the next move, which
    // overwrites play_.
    if (const Callback onEnd = std::exchange(play_.onEnd, nullptr)) onEnd();
}

void FollowupCameraCtrl::eachLateUpdate() {
    if (!isRequestPlay_) return;
    if (!play_.target || !data_) return breakFollowup(); // whom it was about has gone
    // Called in the first late update after the request, not within requestPlay, and emptied so
    // that it runs once.
    if (const Callback onStart = std::exchange(play_.onStart, nullptr)) onStart();
    if (step(engine::Time::delta())) breakFollowup();
}

void FollowupCameraCtrl::destroyed() {
    // The copies made in take belong to this object, so they go with it.
    for (const auto& [name, data] : std::exchange(dataList_, {}))
        if (data) engine::destroy(data->object());
    if (target_) engine::destroy(target_->object());
}

// --- where it stands, and what it looks at

Transform* FollowupCameraCtrl::nodeOf(const Key& key) const {
    if (key.targetNode.empty()) return target_;
    // Null stands for the world's origin: the key's offset is then itself the point to look at.
    return key.targetNode == NODE_NAME ? nullptr : Util::FindChildTrans(play_.target, key.targetNode);
}

FollowupCameraCtrl::Base FollowupCameraCtrl::baseOf(const Key& key) const {
    if (!key.isAttach) return {play_.basePosition, play_.baseRotationY};
    if (key.targetNode == NODE_NAME) return {};
    // Half a turn is added to the unit's heading, so a heading of 30 gives a base turn of 210.
    return {play_.target->position(), play_.target->angles().y + 180};
}

bool FollowupCameraCtrl::step(float dt) {
    const auto& keys = data_->followList;
    const int count = int(keys.size());
    float time = lastTime_ + dt;
    const Vector3 shake = data_->shakeAt(time);
    int index = nowIndex_;
    while (index < count && time > keys[size_t(index)].time) ++index;
    const bool isOver = index == count;
    // The key at index ends the present part and the one before begins it. With keys at 0, 1 and
    // 3, a time of 1.5 gives index 2 and a part from 1 to 3, of which 0.25 is done.
    const Key& to = keys[size_t(std::min(index, count - 1))];
    const Key& from = keys[size_t(std::max(index - 1, 0))];
    // Past the end, from and to are both the last key. The length is then 0 and so is the share,
    // and the camera ends exactly on that key's values.
    if (isOver) time = to.time;

    const bool isNewPart = index != nowIndex_;
    if (isNewPart) {
        nowTarget_ = lastTarget_;
        lastTarget_ = nodeOf(from);
    }
    const float length = to.time - from.time;
    // A share of 0 keeps the values of the earlier key; it also avoids a division by zero where
    // two keys have the same time.
    const float share = from.isFixed || length == 0 ? 0 : (time - from.time) / length;
    const auto between = [=](const auto& a, const auto& b) { return engine::lerp(a, b, share); };
    const Vector3 offset = between(from.offset, to.offset), angles = between(from.angles, to.angles);
    const Vector3 way = between(from.dir, to.dir) + offset;
    const Base begin = baseOf(from), end = baseOf(to);
    // A new part starts with the full rate, so the view doesn't drift over slowly from the part
    // before.
    const float lookLerp = isNewPart ? 1 : between(from.lookLerp, to.lookLerp);
    lastTime_ = time;
    nowIndex_ = index;

    const auto lookPoint = [&](const Transform* node) {
        return node ? node->position() + node->rotation() * offset : offset;
    };
    const Vector3 look = between(lookPoint(nowTarget_), lookPoint(lastTarget_));
    Transform* camera = transform();
    camera->setLocalPosition(between(begin.position, end.position) +
                             Quaternion::euler({0, between(begin.turn, end.turn), 0}) * way);
    // The order matters: first around the vertical through the look point, then around the world's
    // x axis. Both change the position, so the view is worked out only afterwards.
    camera->rotateAround(look, Vector3::up(), angles.y);
    camera->rotateAround(look, Vector3::right(), angles.x);
    camera->setRotation(engine::lerp(camera->rotation(), Quaternion::look(look - camera->position()),
                                     engine::clamp01(lookLerp * AppTime::getDeltaRatio(dt))));
    camera->setLocalAngles(camera->localAngles() + Vector3(0, 0, angles.z));
    // Comes after the turn towards the look point, which would otherwise make up for part of the
    // shake.
    camera->setLocalPosition(camera->localPosition() + camera->rotation() * shake);
    return isOver;
}
