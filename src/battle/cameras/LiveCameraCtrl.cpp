/*
 * Plays a film of camera steps around a unit. liveCameraSetup sorts the steps by camera type into
 * processors, which run one after the other; each moves the camera through place, starts the
 * effects of its steps, and the manager is told when the last is over. A stage can show the
 * fighters elsewhere for the picture only: setStage proposes it, place takes it over together with
 * the camera, and the late update moves the figures there. They are put back before the next
 * frame's work, so the battle sees them at their real places.
 */
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/areas/MapSetting.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/LensFlare.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/machine/Screen.h"
#include "gfx/CameraShaker.h"
#include "ui/OffScreenRenderer.h"
#include <cmath>
#include <numbers>

COMPONENT(LiveCameraCtrl)

using engine::Quaternion, engine::Vector3;

void LiveCameraCtrl::fields(engine::Fields& f) {
    f("camera_", camera_);
    f("flare_", flare_);
}

void LiveCameraCtrl::created() {
    // The viewport at rest. Shakes are worked out from it, so they don't add up from frame to
    // frame.
    if (camera_) viewportRect_ = camera_->viewport();
}

void LiveCameraCtrl::started() {
    if (camera_) camera_->object()->getOrAdd<Core::Fx::OffScreenRenderer>();
}

void LiveCameraCtrl::setOwner(UnitBase* owner) {
    owner_ = owner;
    ownerTrans_ = owner ? owner->transform() : nullptr;
}

void LiveCameraCtrl::liveCameraSetup(LiveCameraManager* manager, const engine::Camera* previous,
                                     const std::vector<LiveCameraData>& steps) {
    manager_ = manager;
    LiveCameraData last;
    if (previous) {
        const engine::Transform* from = previous->transform();
        // Steps are given in the owner's space, so the place of the previous camera is brought
        // there to serve as the first step's start.
        last.targetPosition = ownerTrans_ ? ownerTrans_->pointToLocal(from->position()) : from->position();
        camera_->transform()->setPlace(from->position(), from->rotation());
    }
    std::array<std::vector<LiveCameraData>, 3> lists;
    for (const LiveCameraData& step : steps) {
        LiveCameraData ready = step;
        // A step starts where the one before it in the whole list was to end, even if that one has
        // another camera type.
        ready.startPosition = last.targetPosition;
        ready.startLookAtOffset = last.targetLookAtOffset;
        ready.startRotationZ = last.targetRotationZ;
        if (step.moveMode == LiveCameraData::MoveMode::Turnning)
            ready.targetPosition = xzTurnMatrix(step.turnningAngle, step.turnningRadius);
        for (float* time : {&ready.transitionTime, &ready.waitTime, &ready.shakeDelay, &ready.shakeTime,
                            &ready.shakeCycle, &ready.uiDelay, &ready.uiTime})
            *time /= 60;
        last = step;
        // A type beyond the three lists is dropped, which also covers a negative one, as it turns
        // into a huge size_t.
        if (const size_t type = size_t(step.cameraType); type < lists.size()) lists[type].push_back(std::move(ready));
    }
    for (size_t i = 0; i < lists.size(); ++i)
        processList_[i].setup(this, std::move(lists[i]), i == size_t(LiveCameraData::CameraType::Loop));
    currentIndex_ = seenIndex_ = 0;
    stage_ = seen_ = std::nullopt;
    shaker_.clear();
    camera_->setViewport(viewportRect_);
    isRunning_ = true;
}

void LiveCameraCtrl::update(float dt) {
    if (!isRunning_) return;
    LiveProcessor& now = processList_[currentIndex_];
    now.update(dt);
    // At most one processor is finished per call. After the last one the index is past the array,
    // and only the cleared isRunning_ keeps the next update from using it.
    if (!now.IsRunning() && ++currentIndex_ >= processList_.size()) endLiveCamera();
}

void LiveCameraCtrl::endLiveCamera() {
    // Cleared before the manager is told, so a call that comes back here from it ends nothing
    // twice.
    if (!std::exchange(isRunning_, false)) return;
    stage_ = seen_ = std::nullopt;
    if (manager_) manager_->liveCameraManagerEnd();
}

// Goes by the step that last placed the camera, not by the one due next, so it fits the picture
// that is shown.
bool LiveCameraCtrl::IsBehindHer() const { return seenIndex_ == size_t(LiveCameraData::CameraType::Out); }

void LiveCameraCtrl::endWaitLoop() {
    constexpr size_t out = size_t(LiveCameraData::CameraType::Out);
    if (!isRunning_) return;
    // seen_ is left alone: the figures stay on the stage until the camera itself is placed anew,
    // so both leave it in the same picture.
    stage_ = std::nullopt;
    // Skips what comes before the last type, whether it has begun or not. If that type already
    // runs, the loop has nothing to do.
    for (; currentIndex_ < out; ++currentIndex_) processList_[currentIndex_].skip();
}

// --- the steps of one type

void LiveCameraCtrl::LiveProcessor::setup(LiveCameraCtrl* parent, std::vector<LiveCameraData> steps,
                                          bool isWaitSignal) {
    parent_ = parent;
    steps_ = std::move(steps);
    isWaitSignal_ = isWaitSignal;
    // Without steps there is no place to hold, so even the processor that waits for a signal is
    // over at once.
    state_ = steps_.empty() ? State::Over : State::Idle;
}

void LiveCameraCtrl::LiveProcessor::beginStep(size_t index) {
    if (index >= steps_.size()) {
        // index_ stays on the last step, whose end is then held until the processor is skipped.
        state_ = isWaitSignal_ ? State::Hold : State::Over;
        return;
    }
    index_ = index;
    time_ = 0;
    state_ = State::Move;
    parent_->beginEffects(step());
}

// What a move takes too long counts as waiting.
void LiveCameraCtrl::LiveProcessor::endMove() {
    parent_->placeAtEnd(step());
    // With a move of 0.5 and a wait of 0.2 seconds, a time of 0.6 leaves 0.1 of waiting done; a
    // time of 0.8 leaves 0.3, and the next step begins at once.
    time_ -= step().transitionTime;
    state_ = State::Wait;
    if (time_ >= step().waitTime) beginStep(index_ + 1);
}

void LiveCameraCtrl::LiveProcessor::update(float dt) {
    if (state_ == State::Over) return;
    // The first update only starts the first step; its dt isn't counted and the camera isn't moved
    // yet.
    if (state_ == State::Idle) return beginStep(0);
    time_ += dt;
    if (state_ != State::Move) {
        // Repeated while waiting and holding, because the owner or the stage may move under a
        // camera that stands still relative to them.
        parent_->placeAtEnd(step());
        if (state_ == State::Wait && time_ >= step().waitTime) beginStep(index_ + 1);
        return;
    }
    using PMath::NTweener;
    static constexpr float (*EASINGS[])(float, float, float) = {
        NTweener::linear,      NTweener::easeInQuad,   NTweener::easeOutQuad,   NTweener::easeInOutQuad,
        NTweener::easeInCubic, NTweener::easeOutCubic, NTweener::easeInOutCubic};
    const LiveCameraData& now = step();
    // A move without duration is at its end at once, and nothing is divided by zero.
    const float share = now.transitionTime <= 0 ? 1 : std::min(1.f, time_ / now.transitionTime);
    const size_t easing = size_t(now.easingType);
    // An easing outside the table counts as linear.
    const float eased = EASINGS[easing < std::size(EASINGS) ? easing : 0](0, 1, share);
    const Vector3 lookAt = engine::lerp(now.startLookAtOffset, now.targetLookAtOffset, eased);
    // What isn't interpolated takes its target value from the first moment of the move.
    parent_->place(calcMove(now, eased), now.isInterpolateLookAt ? lookAt : now.targetLookAtOffset,
                   now.isInterpolateZRotation ? engine::lerp(now.startRotationZ, now.targetRotationZ, eased)
                                              : now.targetRotationZ);
    if (eased >= 1) endMove();
}

// --- where it stands

Vector3 LiveCameraCtrl::xzTurnMatrix(float angle, float radius) {
    const float radians = angle * std::numbers::pi_v<float> / 180;
    // Angle 0 lies ahead on the z axis and 90 on the x axis: a radius of 5 gives about (0, 0, 5)
    // and (5, 0, 0).
    return {radius * std::sin(radians), 0, radius * std::cos(radians)};
}

Vector3 LiveCameraCtrl::calcMove(const LiveCameraData& step, float share) {
    using enum LiveCameraData::MoveMode;
    const Vector3 from = step.startPosition, to = step.targetPosition;
    if (step.moveMode == Lerp) return engine::lerp(from, to, share);
    if (step.moveMode == Turnning) {
        constexpr float ahead = 0.8f; // it comes to the circle at once
        // At share 0 it already stands 0.8 of the way from its start to the circle.
        return engine::lerp(from, xzTurnMatrix(share * step.turnningAngle, step.turnningRadius), share + ahead);
    }
    if (step.moveMode != Slerp) return {};
    // Half a circle around the middle of both points: share 0 gives the start, and 180 degrees the
    // end. From (2, 0, 0) to (-2, 0, 0) the axis is up, and halfway the camera is 2 to the side of
    // the centre at the same height.
    const Vector3 centre = (from + to) * 0.5f, radius = from - centre, way = radius.normalized();
    const Vector3 upright = Vector3::up() - way * dot(Vector3::up(), way);
    // The axis is the part of up that is square to the way. For a vertical way nothing of it is
    // left, so the x axis is used instead.
    const Vector3 axis = upright.length() > 0.001f ? upright.normalized() : Vector3::right();
    return centre + Quaternion::about(axis, 180 * share) * radius;
}

void LiveCameraCtrl::place(Vector3 position, Vector3 lookAt, float roll) {
    if (!ownerTrans_) return;
    // From here on the picture uses this stage, and the figures follow it in the late update.
    seen_ = stage_;
    seenIndex_ = currentIndex_;
    const auto toWorld = [this](Vector3 at) {
        return seen_ ? seen_->hers.position + seen_->hers.rotation * at : ownerTrans_->pointToWorld(at);
    };
    const Vector3 goal = toWorld(lookAt);
    Vector3 place = toWorld(position);
    // The height is corrected before the rotation is worked out, so from its raised place the
    // camera still looks at the goal.
    if (IsBehindHer()) // who looks up at a giant would be seen from below the ground
        place.y = std::max(place.y, MapSetting::Ground + BattleCameraCtrl::LeastHeight);
    camera_->transform()->setPlace(place, Quaternion::look(goal - place) * Quaternion::euler({0, 0, roll}));
}
void LiveCameraCtrl::placeAtEnd(const LiveCameraData& step) {
    place(step.targetPosition, step.targetLookAtOffset, step.targetRotationZ);
}

// --- where she is seen

void LiveCameraCtrl::setStage(const Stage& stage) {
    // Refused once the last type has been reached, where the camera stands relative to the owner's
    // real place again.
    if (isRunning_ && currentIndex_ < size_t(LiveCameraData::CameraType::Out)) stage_ = stage;
}
Vector3 LiveCameraCtrl::FigurePosition() const {
    return seen_ ? seen_->hers.position : ownerTrans_ ? ownerTrans_->position() : Vector3();
}
float LiveCameraCtrl::StageDepth() const {
    if (!seen_) return 0;
    // The nearer of her and his front: with her at 6, and him at 8 with a size of 3, it is 5.
    return std::min(camera_->worldToViewport(seen_->hers.position).z,
                    camera_->worldToViewport(seen_->his.position).z - seen_->size);
}

// All others stand still while she strikes, and whoever is between her and the camera, or touches him,
// isn't in the picture.
void LiveCameraCtrl::holdOthers() {
    constexpr float Large = 1.6f, Room = 1, Away = 1000; // m
    others_.clear();
    if (!UnitManager::Instance()) return;
    const Vector3 from = camera_->transform()->position(), way = seen_->hers.position - from;
    for (const auto& enemy : UnitManager::Instance()->getEnemyList()) {
        const auto* target = enemy && !enemy->getTargetBase().empty() ? enemy->getTargetBase().front().get() : nullptr;
        // The struck enemy is left out, as showFigures places him itself; the large ones go on
        // moving and stay in the picture.
        if (!target || target->radius > Large || enemy->transform()->isBelow(seen_->enemy)) continue;
        const Vector3 middle = target->transform()->position();
        // The point on the line from the camera to her that is nearest to this enemy, kept between
        // the two. The lower bound avoids a division by zero when the camera is right at her
        // place.
        const float share = engine::clamp01(dot(middle - from, way) / std::max(dot(way, way), 0.01f));
        // With a radius of 0.5, an enemy within 1.5 m of that line or of the struck one is in the
        // way.
        const bool isInTheWay = (from + way * share - middle).length() < target->radius + Room ||
                                (seen_->his.position - middle).length() < target->radius + Room;
        others_.emplace_back(
            enemy->transform(),
            Place{enemy->transform()->position() - Vector3(0, isInTheWay * Away, 0), enemy->transform()->rotation()});
    }
}

// Only for the picture: the battle finds everybody where they are.
void LiveCameraCtrl::showFigures() {
    // Comes first, or the staged places would be saved as the real ones and the figures would
    // never come back.
    putBackFigures();
    if (!seen_) return;
    // Only in the first frame of a stage. The places found then are used until it ends, which is
    // what makes the others stand still.
    if (!wasStaged_) holdOthers();
    for (const auto& [enemy, place] : others_)
        if (enemy) showAt(enemy, place);
    if (seen_->enemy) showAt(seen_->enemy, seen_->his);
    showHer();
}
void LiveCameraCtrl::showHer() {
    if (!seen_) return;
    const engine::Object* figure = owner_ && owner_->AvatarCtrl() ? owner_->AvatarCtrl()->getAvatarObj() : nullptr;
    if (!figure) return;
    const engine::Transform* hers = figure->transform();
    // Her figure keeps its own offset and turn relative to the unit, now applied to her place on
    // the stage.
    showAt(figure->transform(), {seen_->hers.position + seen_->hers.rotation * hers->localPosition(),
                                 seen_->hers.rotation * hers->localRotation()});
}
void LiveCameraCtrl::showAt(engine::Transform* figure, const Place& place) {
    // Saved relative to the parent, so the figure returns to its proper spot even if the parent
    // has moved meanwhile.
    shown_.emplace_back(figure, Place{figure->localPosition(), figure->localRotation()});
    figure->setPlace(place.position, place.rotation);
    for (auto* mesh : figure->object()->getAllInChildren<engine::SkinnedMeshRenderer>())
        mesh->prepare(); // somebody may have asked in this frame where it is
}
void LiveCameraCtrl::putBackFigures() {
    // The list is emptied in the same step, so calling this again changes nothing.
    for (const auto& [figure, place] : std::exchange(shown_, {})) {
        if (!figure) continue;
        figure->setLocalPosition(place.position);
        figure->setLocalRotation(place.rotation);
    }
}
// After a standstill the figures may still be at their staged places.
void LiveCameraCtrl::enabled() { putBackFigures(); }
void LiveCameraCtrl::disabled() {
    if (isEnabled()) putBackFigures(); // else the game stands still behind a message, and so does the picture
}

// Before anything of the next frame. Not all frames have a fixed step, but all have contacts.
static void putBackFiguresOfFilm() {
    const auto* cameras = BattleCameraSwitcher::Instance();
    const LiveCameraManager* film = cameras ? cameras->getLiveCameraManager() : nullptr;
    // A disabled camera is passed over, so a picture that was frozen on purpose stays whole until
    // it is enabled again.
    if (film && film->LiveCamtrl() && film->LiveCamtrl()->isEnabled()) film->LiveCamtrl()->putBackFigures();
}
static engine::World::System putBack{engine::Phase::Answers, putBackFiguresOfFilm, -1};

// --- what comes with a step

void LiveCameraCtrl::beginEffects(const LiveCameraData& step) {
    if (!step.uiKey.empty()) manager_->runEffect(base::hashName(step.uiKey), step.uiDelay, step.uiTime);
    if (step.shakeTime <= 0) return;
    // A shorter cycle gives a higher speed: 0.05 seconds gives 2. The lower bound keeps a cycle of
    // 0 from dividing by zero.
    const float speed = 0.1f / std::max(step.shakeCycle, 0.001f);
    if (step.isShakeRand)
        shaker_.addRandForceXY(step.shakeType, step.shakeForce.x, step.shakeDelay, step.shakeTime, speed);
    else
        shaker_.addForce(step.shakeType, {step.shakeForce.x, step.shakeForce.y, 0}, step.shakeDelay, step.shakeTime,
                         speed);
}

void LiveCameraCtrl::eachLateUpdate() {
    showFigures();
    // True only when a stage has begun or ended since the last frame. The flag may change only
    // after showFigures, which needs its old value to recognise the first staged frame.
    if (std::exchange(wasStaged_, IsStaged()) != IsStaged() && owner_) // nothing trails her from there to here
        for (auto* trail : owner_->object()->getAllInChildren<engine::TrailRenderer>()) trail->clear();
    if (shaker_.ActiveCount() == 0) return;
    shaker_.tick(engine::Time::delta());
    // The tick may have ended the last shake. The zero offset then brings the viewport back to
    // rest, which no later frame would do, as they return above.
    const Vector3 way = shaker_.ActiveCount() ? shaker_.ShakeOffset() : Vector3();
    // The offset is in pixels and the viewport in shares of the screen: 19.2 of 1920 pixels is
    // 0.01.
    const engine::Vector2 share{way.x / float(engine::Screen::width()), way.y / float(engine::Screen::height())};
    camera_->setViewport(Fx::CameraShaker::moved(viewportRect_, share));
}
