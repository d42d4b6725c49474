/*
 * Slides and zooms a camera over the ground by drags, pinches and snaps. `update` ticks a state
 * machine once a frame: its outer state reads the fingers, picks the inner state and passes moves
 * down as events. The inner states share one range object that holds position, speed and limits,
 * and the camera is placed from its position. Since the limits depend on where the camera is, they
 * are worked out again around the moves. `setup` has to run before a snap can be asked for.
 */
#include "ui/input/SimpleSlideCameraController.h"
#include "core/SimpleHFSM.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "math/SmoothLinedSampler.h"
#include "sound/Player.h"
#include "ui/input/FingerInput.h"
#include <algorithm>
#include <cmath>

namespace Sub::UI {

using engine::Vector2;
using engine::Vector3;
using PMath::NTweener;

// A screen point whose ray misses the ground has no usable position, so results are tested with
// this before they reach the camera or the sound.
static bool isFinite(Vector3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

// --- the states of the camera

namespace {

using namespace StateMachineBase::SimpleHFSM;
using Controller = SimpleSlideCameraController;

// Without an easing function the camera jumps at once; without a time the controller's default
// length is taken.
struct SignalSnap {
    Vector3 TargetSlideSpacePos;
    NTweener::TweenerFunc EasingFunc;
    std::optional<float> TimeLength;
};
struct SignalMove { // a drag, or with a scale a pinch
    float DeltaT;
    Vector2 SrcPos, DstPos;
    float Scale = 1;
};
struct SignalHaltControll {
    bool KeepShiftSpeed;
};

class SimpleStateMachineImpl : public SimpleMachine<SimpleStateMachineImpl, Controller>,
                               public Controller::IStateMachine {
public:
    // Building the range already asks the camera for its position, so the controller's camera must
    // be set before.
    explicit SimpleStateMachineImpl(Controller& controller)
        : SimpleMachine(controller), range_(controller.createLimitedRangeMovable(true)) {
        transition(controllable_.idle_);
    }

    void tick(float dt) override { SimpleMachine::tick(dt); }
    bool IsDragging() const override { return controllable_.CurrentState() == &controllable_.dragging_; }
    void normalSnap(Vector3 pos, NTweener::TweenerFunc easing, std::optional<float> time) override {
        processEvent(SignalSnap{pos, std::move(easing), time});
    }
    void haltControll(bool keepShiftSpeed) override { processEvent(SignalHaltControll{keepShiftSpeed}); }
    Vector3 NormalSnapTargetPos() const override { return normalSnapTargetPos_; }
    // Takes the position back from the camera, which may have been moved by others meanwhile. With
    // easing the machine enters SmoothShift and stays there until the position is inside the
    // limits; without it, Idle puts the position inside at once.
    void reset(bool useSnapEasing) override {
        refreshLimits();
        range_->pos = target_.Camera()->getPosBySlideSpace();
        haltControll(useSnapEasing);
        // This has to come after the halt, because leaving Dragging stores the drag's speed in the
        // range.
        if (useSnapEasing) range_->Speed({});
    }

private:
    void refreshLimits() { target_.refreshLimitedRangeXYLimit(*range_, true); }
    void placeCamera() { target_.Camera()->setPosBySlideSpace(range_->pos); }
    // The first update makes the move. Its result changes the limits, so a second one, with no
    // time and no way, lets the new limits act on the position before the camera is placed for
    // good.
    void move(float dt, Vector3 way, bool glides) {
        range_->update(dt, way, glides);
        placeCamera();
        refreshLimits(); // they follow depth and zoom
        range_->update(0, {}, glides);
        placeCamera();
    }

    struct Controllable;
    template <class Self>
    using Child = State<Self, Controllable>;

    struct Idle : Child<Idle> {
        using Child<Idle>::Child;
        void handle(const Event& event) override { event.to(*this, &Idle::onEnter); }
        void onEnter(const SignalEnter&) {
            SimpleStateMachineImpl& m = Root();
            m.refreshLimits();
            m.range_->Speed({});
            // Idle doesn't tolerate a position beyond the limits. Entering it from outside is a
            // visible jump, which is why SmoothShift waits until it is inside.
            m.range_->pos = m.range_->Range().getNearestInsideValue(m.range_->pos);
            m.placeCamera();
        }
    };

    // What lies under the finger stays there.
    struct Dragging : Child<Dragging> {
        using Child<Dragging>::Child;
        void handle(const Event& event) override {
            event.to(*this, &Dragging::onEnter, &Dragging::onExit, &Dragging::onMove);
        }
        void onEnter(const SignalEnter&) {
            // Zeros replace the samples of the drag before, so that its speed can't enter this
            // one's average.
            speed_.SampleNumMax(Tgt().ShiftSpeedSampleNum());
            speed_.fill({});
        }
        // Hands the averaged speed to the range, where SmoothShift or a snap picks it up. Depth
        // gets none, so a zoom doesn't glide on.
        void onExit(const SignalExit&) {
            Root().range_->Speed({speed_.Average().x, speed_.Average().y, 0});
            Root().refreshLimits();
        }
        void onMove(const SignalMove& move) {
            SimpleStateMachineImpl& m = Root();
            SlideCamera& camera = *Tgt().Camera();
            m.refreshLimits();
            const Vector3 ground = Tgt().getPosGroundFromScreen(move.SrcPos);
            // The way is source minus destination, as the camera must move against the finger. If
            // the finger goes from ground x = 10 to x = 12, the camera moves by -2 and the point
            // at 10 is under the finger again.
            const Vector3 way = camera.getSlideSpaceVecFromWorldVec(ground - Tgt().getPosGroundFromScreen(move.DstPos));
            // The time is tested too because the pan is divided by it below. A pinch loses its
            // zoom for this frame as well.
            if (!isFinite(way) || move.DeltaT <= 0) return; // the finger points at the sky
            // Rays that hardly meet the ground would throw the camera far.
            const Vector2 most = (move.DstPos - move.SrcPos) * Tgt().FixDraggingGroundPointToScreenMaxGradient();
            // The bound is set for each axis from the finger's own way: 20 pixels at a gradient of
            // 0.1 allow 2 units either way. `std::clamp` needs its low bound below the high one,
            // hence the absolute values.
            const Vector2 pan{std::clamp(way.x, -std::abs(most.x), std::abs(most.x)),
                              std::clamp(way.y, -std::abs(most.y), std::abs(most.y))};
            speed_.addSample(pan / move.DeltaT);
            m.move(move.DeltaT, Vector3(pan.x, pan.y, 0) + zoom(move.Scale, ground), false);
        }
        // Moves the camera along the line to the pivot, so that the pivot keeps its place on the
        // screen. A scale of 2 covers half the distance (1 - 1/2); a scale of 0.5 gives 1 - 2 = -1
        // and backs off by the whole distance. The small addend keeps a scale of 0 from dividing
        // by zero.
        Vector3 zoom(float scale, Vector3 pivot) const {
            if (scale == 1) return {};
            const SlideCamera& camera = *Tgt().Camera();
            const Vector3 at = camera.transform()->localPosition();
            Vector3 way = camera.getSlideSpaceVecFromWorldVec((pivot - at) * (1 - 1 / (scale + 0.0001f)));
            // In an orthographic view distance doesn't change the size, so depth carries the zoom
            // in powers of two: scale 2 gives +1, scale 0.5 gives -1.
            if (camera.Camera()->isOrthographic()) way.z = std::log2(scale);
            if (!isFinite(way)) return {};
            // Where the zoom has an end, so has the move to the side that belongs to it.
            const Controller::Range& range = *Root().range_;
            Vector3 limited;
            range.Range().calc(range.pos, way, limited);
            // The whole way shrinks by the share of depth that the limits let through. If 4 was
            // wanted and 1 is left, the sideways part is cut to a quarter too; otherwise the
            // camera would drift aside at the end of the zoom. With hardly any depth the share
            // can't be computed and the way stays whole.
            return way * (std::abs(way.z) < 0.000001f ? 1 : (limited.z - range.pos.z) / way.z);
        }
        PMath::SmoothLinedSamplerVector2 speed_{5};
    };

    // Glides on after it was let go.
    struct SmoothShift : Child<SmoothShift> {
        using Child<SmoothShift>::Child;
        void handle(const Event& event) override { event.to(*this, &SmoothShift::onTick); }
        void onTick(const SignalTick& tick) {
            SimpleStateMachineImpl& m = Root();
            m.move(tick.DeltaT, {}, true);
            // A low speed alone doesn't end the glide: beyond the limits it goes on until the
            // range has brought the position back.
            if (m.range_->Speed().length() <= Tgt().CameraStopSpeedMax() && m.range_->IsInside())
                this->transition(Parent().idle_);
        }
    };

    // On its way to a place; what speed it had dies away.
    struct SnapEasing : Child<SnapEasing> {
        using Child<SnapEasing>::Child;
        void handle(const Event& event) override { event.to(*this, &SnapEasing::onExit, &SnapEasing::onTick); }
        // The speed left in the range belongs to the snap and must not carry on into the next
        // state.
        void onExit(const SignalExit&) { Root().range_->Speed({}); }
        // Has to run after the state was entered, since it reads the speed that the state before
        // left in the range. Depth is dropped from it, so the old motion lives on just sideways.
        void setup(const SignalSnap& snap) {
            snap_ = snap;
            elapsed_ = 0;
            Root().normalSnapTargetPos_ = snap.TargetSlideSpacePos;
            start_ = Root().range_->pos;
            speed_ = Root().range_->Speed();
            speed_.z = 0;
        }
        void onTick(const SignalTick& tick) {
            SimpleStateMachineImpl& m = Root();
            Controller::Range& range = *m.range_;
            // The lower bound keeps a time of zero from dividing by zero below.
            const float length = std::max(snap_.TimeLength.value_or(Tgt().NormalSnapEaseTimeLengthDefault()), 0.001f);
            const float there = snap_.EasingFunc(0, 1, elapsed_ / length);
            // The start point itself drifts on with the old speed, so a snap during a glide
            // doesn't stop the camera dead. That speed halves with every half-life and is faded
            // further as the easing advances.
            range.Range().calc(start_, range.Speed() * tick.DeltaT, start_);
            speed_ *= std::pow(0.5f, tick.DeltaT / Tgt().ShiftSpeedHalfLife());
            range.Speed(speed_ * (1 - there));
            m.refreshLimits();
            // Worked out anew each tick, because the limits move along with the camera's depth.
            const Vector3 target = range.Range().getNearestInsideValue(snap_.TargetSlideSpacePos);
            // A blend of the drifting start and the target: from 0 to 10 with the easing at 0.25
            // gives 2.5.
            range.pos = start_ * (1 - there) + target * there;
            m.placeCamera();
            elapsed_ += tick.DeltaT;
            if (elapsed_ < length) return;
            // Sets the target exactly, as the last tick's easing value may lie short of 1.
            range.pos = target;
            m.placeCamera();
            this->transition(Parent().smoothShift_);
        }
        SignalSnap snap_;
        float elapsed_ = 0;
        Vector3 start_, speed_;
    };

    // Hears the fingers, whatever the camera does.
    struct Controllable : State<Controllable> {
        using State<Controllable>::State;
        void handle(const Event& event) override {
            event.to(*this, &Controllable::onEnter, &Controllable::onTick, &Controllable::onSnap,
                     &Controllable::onHalt);
        }
        // Both are cleared together. Were `isDragedNow_` left true, a touch in the next tick would
        // count as no change and Dragging wouldn't be entered.
        void letGo() {
            isDragedNow_ = false;
            fInput_.reset();
        }
        void onEnter(const SignalEnter&) { letGo(); }
        void onTick(const SignalTick& tick) {
            fInput_.update(Tgt().IsPointerInside());
            const bool isTouched = fInput_.IsLastDragged || fInput_.IsLastPinched;
            // The state changes just when touching begins or ends, so going from a drag to a pinch
            // stays within Dragging and keeps its speed samples. The move is sent after the
            // change, so that Dragging receives the first one too.
            if (std::exchange(isDragedNow_, isTouched) != isTouched) {
                if (isTouched)
                    transition(dragging_);
                else
                    transition(smoothShift_);
            }
            if (fInput_.IsLastPinched) {
                const auto& pinch = fInput_.LastPinchedParam;
                Root().processEvent(SignalMove{tick.DeltaT, pinch.srcPos, pinch.dstPos, pinch.scale});
            } else if (fInput_.IsLastDragged) {
                const auto& drag = fInput_.LastDraggedParam;
                Root().processEvent(SignalMove{tick.DeltaT, drag.srcPos, drag.dstPos});
            }
        }
        void onSnap(const SignalSnap& snap) {
            if (snap.EasingFunc) {
                // The transition comes before `setup`, so that a drag's speed, stored on leaving
                // Dragging, is there to be read.
                transition(snapEasing_);
                return snapEasing_.setup(snap);
            }
            // Entering Idle puts the old position inside the limits, so the target is set after
            // it. The target is taken as given, without limiting.
            transition(idle_);
            SimpleStateMachineImpl& m = Root();
            m.normalSnapTargetPos_ = m.range_->pos = snap.TargetSlideSpacePos;
            m.range_->Speed({});
            m.placeCamera();
        }
        void onHalt(const SignalHaltControll& halt) {
            letGo();
            if (halt.KeepShiftSpeed)
                transition(smoothShift_);
            else
                transition(idle_);
        }
        Idle idle_{*this};
        SnapEasing snapEasing_{*this};
        SmoothShift smoothShift_{*this};
        Dragging dragging_{*this};
        InputSystem::FingerInput fInput_{false};
        bool isDragedNow_ = false;
    };

    std::unique_ptr<Controller::Range> range_;
    Vector3 normalSnapTargetPos_;
    Controllable controllable_{*this};
};

}

// --- the controller

void SimpleSlideCameraController::fields(engine::Fields& f) { f("camera_", camera_); }

void SimpleSlideCameraController::setup() {
    isEnable_ = true;
    stateMachine_ = createStateMachine();
}

std::unique_ptr<Controller::IStateMachine> SimpleSlideCameraController::createStateMachine() {
    return std::make_unique<SimpleStateMachineImpl>(*this);
}

// Acts on the change from off to on alone; switching on twice doesn't disturb a move in progress.
void SimpleSlideCameraController::setEnable(bool on) {
    if (std::exchange(isEnable_, on) != on && on && stateMachine_) stateMachine_->reset(true);
}

void SimpleSlideCameraController::enabled() {
    UIGraphicPointerInsideChecker::enabled();
    if (stateMachine_) stateMachine_->reset(true);
}

// The machine is made in `setup`, which has to be called before this.
void SimpleSlideCameraController::normalSnap(Vector3 pos, NTweener::TweenerFunc easing, std::optional<float> time) {
    stateMachine_->normalSnap(pos, std::move(easing), time);
}

void SimpleSlideCameraController::eachUpdate() {
    UIGraphicPointerInsideChecker::eachUpdate();
    update();
}

bool SimpleSlideCameraController::update() {
    if (!isActiveAndEnabled() || !isEnable_ || !stateMachine_) return false;
    // A second call in the same frame does nothing, so an owner may call this early and
    // `eachUpdate` won't move the camera twice. True is returned just for the call that ticked.
    if (std::exchange(lastUpdateFrameCount_, engine::Time::frame()) == engine::Time::frame()) return false;
    stateMachine_->tick(Timer::Statics::fixedDeltaT(2, false));
    const Vector3 ear = getPosGroundFromScreen();
    // Where the ray misses the ground, the listener stays at its last place.
    if (isFinite(ear)) Sound::Player::setListenerPos(ear, {});
    return true;
}

// Gives the point at height 0. It may be not finite, which callers have to test.
Vector3 SimpleSlideCameraController::getPosGroundFromScreen(std::optional<Vector2> screen) const {
    return camera_->getWorldPosOnPlaneXZFromScreen(0, screen);
}

Vector2 SimpleSlideCameraController::getPosScreenFromGround(Vector3 ground) const {
    return camera_->getScreenPosFromWorldPos(ground).xy();
}

// --- limits

std::unique_ptr<Controller::Range> SimpleSlideCameraController::createLimitedRangeMovable(bool useMargin) const {
    auto range = Range::create({getShiftLimitPosBottomX(useMargin), getShiftLimitPosBottomY(useMargin), ZoomMin()},
                               {getShiftLimitPosTopX(useMargin), getShiftLimitPosTopY(useMargin), ZoomMax()},
                               ShiftOverLimitLengthMaxBottom(), ShiftOverLimitLengthMaxTop(), ShiftSpeedHalfLife(),
                               ClampSnapEaseTimeStartLength());
    // The range was made from raw limits that may cross; this sorts them out before the position
    // is used.
    refreshLimitedRangeXYLimit(*range, useMargin);
    range->pos = camera_->getPosByCameraSpace();
    return range;
}

void SimpleSlideCameraController::refreshLimitedRangeXYLimit(Range& range, bool useMargin) const {
    auto& limits = range.Range();
    Vector3 bottom = limits.RangeBottom(), top = limits.RangeTop(), marginBottom = ShiftOverLimitLengthMaxBottom(),
            marginTop = ShiftOverLimitLengthMaxTop();
    // Where more is seen than there is room for, the limits cross: then it stays in the middle, and gives less.
    const auto refresh = [&](float Vector3::* axis, float low, float high) {
        // With low 0 and high 4 nothing crosses and both stay. With low 4 and high 0 the middle is
        // 2 and `crossed` is 2, so both limits become 2 and the margins lose 2. The margins start
        // from their full lengths on each call, so the loss doesn't add up.
        const float middle = (low + high) / 2, crossed = std::max(low - middle, 0.f);
        marginTop.*axis -= crossed;
        marginBottom.*axis -= crossed;
        top.*axis = std::max(middle, high);
        bottom.*axis = std::min(middle, low);
    };
    refresh(&Vector3::x, getShiftLimitPosBottomX(useMargin), getShiftLimitPosTopX(useMargin));
    refresh(&Vector3::y, getShiftLimitPosBottomY(useMargin), getShiftLimitPosTopY(useMargin));
    // Depth isn't refreshed here, so its margins are copied back from the range instead of being
    // overwritten by the defaults.
    marginTop.z = limits.OverLimitMarginTop().z;
    marginBottom.z = limits.OverLimitMarginBottom().z;
    limits.RangeBottom(bottom);
    limits.RangeTop(top);
    limits.OverLimitMarginBottom(marginBottom);
    limits.OverLimitMarginTop(marginTop);
}

// In the plane through the camera along which it slides.
Vector3 SimpleSlideCameraController::cameraAt(Vector3 seen, float rate, Vector3 nearEdge, Vector3 farEdge,
                                              bool isAcross) const {
    const engine::Transform& camera = *camera_->transform();
    const Vector3 normal = camera_->SlideSpaceNormal();
    const float distance = dot(camera.localPosition() - seen, normal);
    if (camera_->Camera()->isOrthographic())
        return seen + normal * distance +
               (isAcross ? camera.right() * camera_->OrthoRadiusX() : camera.up() * camera_->OrthoRadiusY()) *
                   (1 - 2 * rate);
    // In perspective the line of sight is mixed from the two edges: rate 0 looks along the near
    // edge, rate 1 along the far one. Dividing by the part of it along the normal makes the step
    // from `seen` end in the plane the camera slides in.
    const Vector3 way = (nearEdge * (1 - rate) + farEdge * rate).normalized();
    return seen + way * (distance / dot(normal, way));
}

// Finds where the camera stands when the limit point is seen at that rate from the left edge, then
// measures it from `BasePos` along the slide space's right. The margin is subtracted, as it widens
// the range downwards.
float SimpleSlideCameraController::getShiftLimitPosBottomXSimple(Vector3 limitWorldPos, float limitRate,
                                                                 bool useMargin) const {
    const Vector3 at = cameraAt(limitWorldPos, limitRate, camera_->ViewportLeftVec, camera_->ViewportRightVec, true);
    return dot(at - camera_->BasePos, camera_->SlideSpaceRight()) -
           (useMargin ? ShiftSafeAreaAdditionalLengthHori() : 0);
}
// The edges are swapped against the lower limit, so in perspective the rate counts from the right.
// The margin is added here, as the range widens upwards.
float SimpleSlideCameraController::getShiftLimitPosTopXSimple(Vector3 limitWorldPos, float limitRate,
                                                              bool useMargin) const {
    const Vector3 at = cameraAt(limitWorldPos, limitRate, camera_->ViewportRightVec, camera_->ViewportLeftVec, true);
    return dot(at - camera_->BasePos, camera_->SlideSpaceRight()) +
           (useMargin ? ShiftSafeAreaAdditionalLengthHori() : 0);
}
// Up and down have margins of their own, unlike left and right, which share one length.
float SimpleSlideCameraController::getShiftLimitPosBottomYSimple(Vector3 limitWorldPos, float limitRate,
                                                                 bool useMargin) const {
    const Vector3 at = cameraAt(limitWorldPos, limitRate, camera_->ViewportBottomVec, camera_->ViewportTopVec, false);
    return dot(at - camera_->BasePos, camera_->SlideSpaceUp()) -
           (useMargin ? ShiftSafeAreaAdditionalLengthBottom() : 0);
}
float SimpleSlideCameraController::getShiftLimitPosTopYSimple(Vector3 limitWorldPos, float limitRate,
                                                              bool useMargin) const {
    const Vector3 at = cameraAt(limitWorldPos, limitRate, camera_->ViewportTopVec, camera_->ViewportBottomVec, false);
    return dot(at - camera_->BasePos, camera_->SlideSpaceUp()) + (useMargin ? ShiftSafeAreaAdditionalLengthTop() : 0);
}

}
