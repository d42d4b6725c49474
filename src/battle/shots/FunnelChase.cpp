/*
 * Moves a funnel through its chase phase and, in most forms, asks for the next phase after a wait.
 * setup() turns a list of numbers into the settings of one form, enter() begins a cycle and
 * execute() picks the method for the form. Formations and OverTarget fly to dest_ with move() and
 * then wait, with exit_ and sec_ keeping track. Each form first copies the followed unit's target
 * to the funnel's own lock, and facing and homing work from that.
 */
#include "battle/shots/FunnelChase.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;
using State = FunnelCtrl::State;

// --- set up

void FunnelChase::setup(int type, const std::vector<float>& values) {
    const auto value = [&](int index, float defaultValue) {
        return FunnelCtrl::getListValue(values, index, defaultValue);
    };
    type_ = type;
    onetimeMove_ = false;
    // Until a form works out a destination, the funnel's present place stands in, so it must be
    // placed before setup.
    dest_ = place().position();
    switch (ChaseType(type)) {
    case ChaseType::None: wait_ = value(0, 0.25f); return;
    case ChaseType::ChaseOnce:
    case ChaseType::TriangleOnce:
    case ChaseType::WingFormOnce: onetimeMove_ = true; [[fallthrough]];
    case ChaseType::Chase:
    case ChaseType::Triangle:
    case ChaseType::WingForm: return setupFormation(values);
    case ChaseType::NoneLookAt:
        wait_ = value(0, 0.25f);
        lookAtFrom_ = value(1, 0.05f);
        lookAtTo_ = value(2, 0.5f);
        lookAtTime_ = value(3, 2);
        return;
    case ChaseType::FixPosition:
        wait_ = value(0, 0.25f);
        moveRatio_ = value(1, 0.24f);
        lookType_ = LookType(int(value(2, 0)));
        offset_ = ctrl_.getCurrentOffsetVector();
        node_ = ctrl_.getCurrentNodeName();
        return;
    case ChaseType::OverTarget:
        // Slots 1 and 2 are read in two ways: with easing they are the curve and its duration,
        // without it the share per step and the distance that counts as arrived. move() uses just
        // the pair that useEasing_ selects.
        useEasing_ = value(5, 0) != 0;
        wait_ = value(0, 0.25f);
        easeType_ = MathUtil::intToEaseType(int(value(1, 0)));
        easeTime_ = value(2, 0.5f);
        moveRatio_ = value(1, 0.24f);
        moveEndDist_ = value(2, 0.24f);
        rx_ = value(3, 0);
        ry_ = value(4, 0);
        offset_ = ctrl_.getCurrentOffsetVector();
        return;
    case ChaseType::Homing: return setupHoming(values);
    }
}

void FunnelChase::setupFormation(const std::vector<float>& values) {
    const auto value = [&](int index, float defaultValue) {
        return FunnelCtrl::getListValue(values, index, defaultValue);
    };
    // As with OverTarget, two slots have a double meaning, here 2 and 3, and the flag in slot 8
    // decides which one counts.
    useEasing_ = value(8, 0) != 0;
    wait_ = value(0, 0.25f);
    destRange_ = value(1, 0.25f);
    easeType_ = MathUtil::intToEaseType(int(value(2, 0)));
    easeTime_ = value(3, 0.5f);
    moveRatio_ = value(2, 0.05f);
    moveEndDist_ = value(3, 0.25f);
    anchorType_ = int(value(4, 0));
    offset_ = {value(5, 0), value(6, 0), value(7, 0)};
}

void FunnelChase::setupHoming(const std::vector<float>& values) {
    // The order of these addresses is the order of the values in the list and of the defaults
    // below, so all three must change together.
    float* const targets[] = {&addAngle_, &decAngle_, &maxAngle_, &minAngle_,
                              &addSpeed_, &decSpeed_, &maxSpeed_, &minSpeed_};
    constexpr float defaults[] = {5, 25, 12.5f, 5, 7.5f, 0.5f, 25, 10};
    for (int i = 0; i < 8; ++i) *targets[i] = FunnelCtrl::getListValue(values, i, defaults[i]);
    currentAngle_ = 0;
    currentSpeed_ = 15;
}

// --- a cycle

void FunnelChase::enter() {
    FunnelBase::enter();
    // With its own lock dropped, the first updateCurrentTarget() of the cycle sees the unit's
    // target as a new one and formations then refresh their destination.
    if (UnitLockCtrl* lock = ctrl_.FunnelUnit()->LockCtrl()) lock->reset();
    src_ = place().position();
    first_ = true;
    const bool isStandard = ChaseType(type_) == ChaseType::Chase || ChaseType(type_) == ChaseType::ChaseOnce;
    // Gives the first cycle a destination even if the unit has no target, as then no change of
    // target would bring one. Later cycles get theirs at the end of the wait in
    // executeFormation().
    if (isStandard && ctrl_.getChaseCount() == 0) refreshDestination();
}
// The count of finished cycles is what stops the forms that move once.
void FunnelChase::exit() { ctrl_.addChaseCount(); }

void FunnelChase::execute() {
    switch (ChaseType(type_)) {
    case ChaseType::None: return executeNone();
    case ChaseType::NoneLookAt: return executeNoneLookAt();
    case ChaseType::FixPosition: return executeFixPosition();
    case ChaseType::OverTarget: return executeOverTarget();
    case ChaseType::Homing: return executeHoming();
    default:
        // A number outside the known forms does nothing, so the funnel stays in this phase until
        // FunnelCtrl ends it.
        if (type_ >= int(ChaseType::Chase) && type_ <= int(ChaseType::WingFormOnce)) executeFormation();
    }
}

// Without a shot phase it enters Chase again, which runs exit() and enter() and so raises the
// chase count and restarts the clock. A refused request leaves the state as it is, and the callers
// ask again in the next frame.
void FunnelChase::requestNextPhase() {
    ctrl_.transitState(ctrl_.getParams().skipShotPhase ? State::Chase : State::Shoot, false);
}
bool FunnelChase::waits() {
    if (!exit_) return false;
    if (updateTime() >= wait_) requestNextPhase();
    return true;
}

// --- its target

TargetBase* FunnelChase::target() const {
    const UnitLockCtrl* lock = ctrl_.FunnelUnit()->LockCtrl();
    return lock ? lock->getLockTarget() : nullptr;
}

// Whether it has got another one, or lost it.
bool FunnelChase::updateCurrentTarget() {
    UnitLockCtrl* lock = ctrl_.FunnelUnit()->LockCtrl();
    TargetBase* theirs = currentTarget();
    // Nothing is set while both agree, so callers can take true as the moment to work out a new
    // destination.
    if (!lock || lock->getLockTarget() == theirs) return false;
    if (theirs)
        lock->setLockTarget(theirs, false);
    else
        lock->reset();
    return true;
}

void FunnelChase::skipShotExecute() {
    // An interval of 0 means no shots on the way.
    if (ctrl_.getParams().skipShotPhase && ctrl_.getParams().shotInterval > 0) ctrl_.updateChaseShot();
}

// --- how it gets there

void FunnelChase::move() {
    const Vector3 position = place().position();
    // Eased flight depends on time alone. The division is reached just when sec_ is below
    // easeTime_, so a duration of 0 ends the flight at once and never divides by zero.
    if (useEasing_) {
        if (updateTime() < easeTime_)
            place().setPosition(lerp(src_, dest_, MathUtil::easeRatio(easeType_, sec_ / easeTime_)));
        else
            toExit();
    } else if ((dest_ - position).lengthSquared() > moveEndDist_ * moveEndDist_)
        place().setPosition(lerp(position, dest_, moveRatio_ * AppTime::DeltaRatio()));
    else
        toExit();
}

void FunnelChase::face() const {
    if (!ctrl_.FunnelUnit()->LockCtrl()) return;
    if (const TargetBase* there = target())
        lookAt(there);
    else if (const UnitBase* owner = ctrl_.OwnerUnit())
        place().setRotation(owner->transform()->rotation());
}

// --- those that stay where they are

void FunnelChase::executeNone() {
    updateCurrentTarget();
    if (target()) {
        place().lookAt(ctrl_.FunnelUnit()->LockCtrl()->getLastTargetPosition());
        skipShotExecute();
    }
    // This form doesn't move, so its wait runs from enter() and needs no toExit().
    if (updateTime() >= wait_) requestNextPhase();
}

void FunnelChase::executeNoneLookAt() {
    updateCurrentTarget();
    if (target()) {
        // The share per frame grows with the time in this cycle: from 0.05 to 0.5 over 2 seconds
        // it is 0.275 after one second. Past lookAtTime_ it stays at the upper value, which also
        // keeps a time of 0 out of the division.
        if (const TargetBase* theirs = currentTarget())
            turnTowards(*theirs, engine::lerp(lookAtFrom_, lookAtTo_, sec_ < lookAtTime_ ? sec_ / lookAtTime_ : 1));
        skipShotExecute();
    }
    if (updateTime() >= wait_) requestNextPhase();
}

// --- formations

void FunnelChase::executeFormation() {
    const bool isStandard = type_ <= int(ChaseType::ChaseOnce);
    if (updateCurrentTarget() && (isStandard || target())) refreshDestination();
    // It holds still while it waits. Afterwards the destination is worked out for the next cycle,
    // which matters for Chase and ChaseOnce, since enter() does this for them in the first cycle
    // only.
    if (exit_) {
        if (updateTime() < wait_) return;
        requestNextPhase();
        return refreshDestination();
    }
    if (!isStandard) refreshDestination(); // it follows its anchor
    // From the second cycle on it skips the flight and goes straight to the wait, so it stays
    // where the first one left it.
    if (onetimeMove_ && ctrl_.getChaseCount() > 0) return toExit();
    skipShotExecute();
    move();
    face();
}

void FunnelChase::refreshDestination() {
    const UnitBase* unit = ctrl_.CurrentUnit();
    const TargetBase* there = anchorType_ == 0 ? target() : nullptr;
    const bool isWing = type_ >= int(ChaseType::WingForm);
    // Wings turn with the unit. The other forms get an identity rotation, so their spread and
    // offset stay in world axes.
    const Quaternion heading = isWing && unit ? unit->transform()->rotation() : Quaternion();
    // This stands if it is its own anchor or there is no unit to follow.
    dest_ = place().position() + heading * offset_;
    if ((anchorType_ != 0 && anchorType_ != 1) || !unit) return;

    const int index = ctrl_.getLaunch().index;
    // Once the places of a form are used up, the next round mirrors them with a negative range. In
    // a form with 3 places, indices 0 to 2 get the plain range, 3 to 5 the mirrored one and 6 the
    // plain one again.
    const auto range = [&](int members) { return index / members % 2 == 0 ? destRange_ : -destRange_; };
    // Chase and ChaseOnce turn a diagonal at random, which keeps its length: a range of 0.25 puts
    // them about 0.43 from the anchor on some side.
    Vector3 spread;
    if (isWing)
        spread = MathUtil::wingForm(index) * range(MathUtil::MaxVertexWingForm);
    else if (type_ >= int(ChaseType::Triangle))
        spread = MathUtil::deltaCone(index) * range(MathUtil::MaxVertexDeltaCone);
    else
        spread = Quaternion::euler(MathUtil::RandomVector() * 180) * (Vector3::one() * destRange_);
    // Without a target the formation gathers around the unit instead.
    const Vector3 anchor = there ? there->transform()->position() : unit->transform()->position();
    dest_ = anchor + heading * (spread + offset_);
}

// Holds its place for as long as its owner is the one who is played.
void FunnelChase::executeFixPosition() {
    updateCurrentTarget();
    if (ctrl_.OwnerUnit() != ctrl_.CurrentUnit()) return ctrl_.transitState(State::Exit, false);
    const Transform& anchor = anchorNode(node_);
    place().setPosition(lerp(place().position(), fixedPoint(anchor, offset_), moveRatio_ * AppTime::DeltaRatio()));
    orient(lookType_, anchor);
    // The place is updated before this, so it keeps to its node during the wait too. With a shot
    // phase the wait begins in the first frame; without one it never begins, and the funnel stays
    // in this cycle and shoots from there.
    if (waits()) return;
    if (ctrl_.getParams().skipShotPhase)
        skipShotExecute();
    else
        toExit();
}

// --- past the target, again and again

void FunnelChase::executeOverTarget() {
    updateCurrentTarget();
    // Aims once a cycle. This can't move to enter(), where the lock has just been dropped and
    // target() has nothing until updateCurrentTarget() has run.
    if (std::exchange(first_, false)) {
        refreshOverTarget();
        if (ctrl_.getParams().skipShotPhase) ctrl_.shoot();
    }
    if (waits()) return;
    move();
    face();
}

void FunnelChase::refreshOverTarget() {
    const TargetBase* there = target();
    // Without a target the previous destination stays.
    if (!there) return;
    // These draws come from the funnel's seeded generator, so their number and order must stay the
    // same for a seed to give the same flight.
    PMath::Xorshift& random = ctrl_.getShotCtrl()->Xorshift();
    const float x = random.range(-rx_, rx_);
    const float y = random.range(-ry_, ry_);
    const Vector3 goal = there->transform()->position();
    const Vector3 up = ctrl_.OwnerUnit() ? ctrl_.OwnerUnit()->transform()->up() : Vector3::up();
    // The offset is turned to the line from the funnel to the target, so 5 along the forward axis
    // ends 5 beyond the target. The random angles swing that point around the target, not around
    // the funnel.
    dest_ = goal + Quaternion::look(goal - place().position(), up) * (Quaternion::euler(x, y, 0) * offset_);
}

// --- like a missile

// Turns by so many degrees at most, and grows or shrinks by at most 1.
static Vector3 rotateTowards(Vector3 from, Vector3 to, float degrees) {
    const float angle = engine::angle(from, to);
    // The length of the result matters to the caller, which multiplies it by the speed. From a
    // forward of length 1 towards a target 10 away it becomes 2.
    const float length = engine::moveTowards(from.length(), to.length(), 1);
    // Within reach it takes the wanted direction itself, so it can't turn too far and needs no
    // axis from two vectors that are nearly parallel.
    const Vector3 way = angle <= degrees ? to : Quaternion::about(cross(from, to).normalized(), degrees) * from;
    return way.normalized() * length;
}

// Homing has no end of its own: it asks for no next phase and flies until FunnelCtrl ends it.
void FunnelChase::executeHoming() {
    updateCurrentTarget();
    const float dt = AppTime::DeltaTime();
    const Vector3 position = place().position(), forward = place().forward();
    const TargetBase* there = target();
    // With nothing to steer for, it flies straight on, slows to its lowest speed and doesn't
    // shoot.
    if (!there) {
        currentSpeed_ = std::max(minSpeed_, currentSpeed_ - decSpeed_ * dt);
        return place().setPosition(position + forward * (currentSpeed_ * dt));
    }
    const Vector3 way = there->transform()->position() - position;
    const float angle = engine::angle(forward, way);
    // The turn limit moves against the speed. After setup it is 0: with the target well ahead it
    // rises to minAngle_ at once, but with the target far to the side it grows from 0 by addAngle_
    // a second.
    if (angle > maxAngle_) { // slower, to get round
        currentSpeed_ = std::max(minSpeed_, currentSpeed_ - decSpeed_ * dt);
        currentAngle_ = std::min(maxAngle_, currentAngle_ + addAngle_ * dt);
    } else {
        currentSpeed_ = std::min(maxSpeed_, currentSpeed_ + addSpeed_ * dt);
        currentAngle_ = std::max(minAngle_, currentAngle_ - decAngle_ * dt);
    }
    skipShotExecute();
    // The old heading is kept within 0.5 of the target, where the direction to it would jump
    // about. A target exactly behind gives no axis to turn around, so a random one is used.
    Vector3 heading = forward;
    if (angle >= 180)
        heading = Quaternion::about(MathUtil::RandomVector(), maxAngle_) * forward;
    else if (way.lengthSquared() > 0.25f)
        heading = rotateTowards(forward, way, currentAngle_);
    const Vector3 next = position + heading * (currentSpeed_ * dt);
    // It has to look before it moves, because afterwards next is its own position and gives no
    // direction.
    place().lookAt(next);
    place().setPosition(next);
}
