/*
 * Turns mouse, pen and touches into taps, drags and pinches, and lets each area keep the gestures
 * that began in it. One recogniser is shared by all instances and works once a frame, at the first
 * update that asks, comparing the pointers with those it remembers. Each update then copies the
 * results if the gesture is its own. A tap is reported when a press was under way and neither drag
 * nor pinch goes on, so it comes on release. The functions near the end apply a gesture's turn,
 * move and scale to points and transforms.
 */
#include "ui/input/FingerInput.h"
#include "app/AppInfo.h"
#include "core/time/TimerStatics.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/EventSystem.h"
#include <cmath>
#include <numbers>

using engine::Input;
using engine::Vector2;

namespace InputSystem {
namespace {

using State = FingerInput::CompHoldCalcState;

// What all instances share: the press in progress, and the results of this frame.
struct Recogniser {
    int64_t frame = 0;
    int touchCounts[3] = {}; // of this frame and the two before
    bool isPureDragged = false;
    float holdTime = 0;
    State holdState = State::Ready;
    // Whenever dragged is set, tapStart is set too; calcDragged relies on that when it measures
    // how far the press has gone.
    std::optional<Vector2> pinchLeft, pinchRight, dragged, tapStart, tapEnd;
    std::vector<Vector2> oldTouches;

    std::optional<FingerInput::TappedParam> tap;
    std::optional<FingerInput::DraggedParam> drag;
    std::optional<FingerInput::PinchedParam> pinch;

    // Looks at the two frames before and not at this one. A press begun in frame 10 is fresh in 10
    // and 11, but not in 12. A long press isn't fresh in the frame of its release either, so its
    // tap can't pass to an area it slid into.
    bool isFresh() const { return touchCounts[1] == 0 || touchCounts[2] == 0; }
    void calc();
    void calcDragged();
    void calcPinched();
    void calcPinchedByMouse();
} shared_g;

bool usesMouse() { return Input::mousePresent() || AppInfo::IsPenDeviceActive(); }

// The points must not be empty. Of equally near ones the first wins.
Vector2 nearest(const std::vector<Vector2>& points, Vector2 to) {
    Vector2 best = points.front();
    for (Vector2 p : points) {
        if ((p - to).lengthSquared() < (best - to).lengthSquared()) best = p;
    }
    return best;
}

void Recogniser::calc() {
    const int64_t now = engine::Time::frame();
    // Several areas ask within one frame. A second pass would shift the counts again and find that
    // the drag had made no way.
    if (frame == now) return;
    if (std::exchange(frame, now) + 1 != now) { // nobody has looked for a while: what was pressed then is no tap now
        tapStart.reset();
        dragged.reset();
    }
    tap.reset();
    drag.reset();
    pinch.reset();
    calcPinched();
    calcDragged();
    // Without a press calcDragged returns before it touches holdState, which therefore still tells
    // how the press went. The flag is true only if the pointer neither strayed nor stayed long
    // enough for a hold.
    if (!drag && !pinch && tapStart) {
        tap = {*tapStart, *tapEnd, holdState == State::Ready}; // many press slowly; what is no long hold is a tap
        tapStart.reset();
    }
    // Shifted after the recognition, so that update finds this frame at index 0. The mouse counts
    // as one pointer, however many buttons are down.
    touchCounts[2] = touchCounts[1];
    touchCounts[1] = touchCounts[0];
    touchCounts[0] = usesMouse() ? Input::mouseButton(0) || Input::mouseButton(1) || Input::mouseButton(2)
                                 : int(Input::touches().size());
}

void Recogniser::calcDragged() {
    std::vector<Vector2> touches;
    for (auto& touch : Input::touches()) touches.push_back(touch.position);
    const bool mouse = usesMouse() && touches.empty() && Input::mouseButton(0);
    isPureDragged = mouse ? Input::axis("Mouse ScrollWheel") == 0 && !Input::mouseButton(2) : touches.size() == 1;
    if (!mouse && touches.empty()) {
        dragged.reset();
        return;
    }

    // The same finger is followed, also when others are added, lifted or numbered anew.
    Vector2 now = mouse ? Input::mousePosition() : touches.front();
    // With fingers at x 100 and 300, the first is lifted and the other moves to 302. That one is
    // now nearest, and its own old place, 300, becomes the source: the drag moves by 2 and not by
    // 202.
    if (dragged && !mouse) {
        now = nearest(touches, *dragged);
        // Always found, since now was copied from this list.
        const auto touch = std::ranges::find(Input::touches(), now, &engine::Touch::position);
        if (touch->phase == engine::TouchPhase::Began)
            dragged = now; // it has made no way yet
        else if (!oldTouches.empty())
            dragged = nearest(oldTouches, now);
    }
    oldTouches = std::move(touches);

    FingerInput::DraggedParam param;
    if (dragged) {
        const float holdBefore = holdTime;
        const State stateBefore = holdState;
        holdTime += Timer::Statics::fixedDeltaT(2, false);
        bool isFar = (now - *tapStart).lengthSquared() >= FingerInput::SqrShortTapMaxDragLengthScreen();
        // Failed lasts for the rest of the press, even if the pointer comes back, and a completed
        // hold is lost by straying too.
        if (holdState != State::Failed && isFar) holdState = State::Failed;
        if (holdState == State::Ready && holdTime >= FingerInput::COMP_HOLD_TLEN) {
            holdState = State::Done;
            param.isCompHoldFirst = true;
        }
        param.isOutOfShortTap = holdState != State::Ready || !(holdTime < FingerInput::SHORT_TAP_MAX_HOLD_TLEN);
        // True in one frame of a press at most: the next one finds either the time already over or
        // the state no longer Ready.
        param.isOutOfShortTapFirst =
            param.isOutOfShortTap && holdBefore < FingerInput::SHORT_TAP_MAX_HOLD_TLEN && stateBefore == State::Ready;
    } else {
        holdState = State::Ready;
        holdTime = 0;
    }
    // The first frame of a press has no earlier place, so source and target are the same.
    param.srcPos = dragged.value_or(now);
    param.dstPos = now;
    param.isCompHold = holdState == State::Done;
    param.holdTCnt = holdTime;
    drag = param;
    if (!tapStart) tapStart = now;
    dragged = tapEnd = now;
}

void Recogniser::calcPinched() {
    const auto& touches = Input::touches();
    if (Input::mousePresent() && touches.empty()) return calcPinchedByMouse();
    if (touches.size() < 2) {
        pinchLeft.reset();
        pinchRight.reset();
        return;
    }
    const Vector2 left = touches[0].position, right = touches[1].position;
    // A new pair is compared with itself, which gives a turn of 0 and a scale of 1.
    if (!pinchLeft || !pinchRight) pinchLeft = left, pinchRight = right;
    const Vector2 now = right - left, before = *pinchRight - *pinchLeft;
    FingerInput::PinchedParam param;
    // From (1, 0) to (0, 1) this is atan2(-1, 0), a quarter turn with a negative sign;
    // changeTransformByFingerInputResult therefore turns by minus rot.
    param.rot = std::atan2(now.x * before.y - now.y * before.x, engine::dot(now, before));
    param.scale = before.length() > 0 ? now.length() / before.length() : 1;
    param.srcPos = (*pinchLeft + *pinchRight) / 2;
    param.srcPosLeft = *pinchLeft;
    param.srcPosRight = *pinchRight;
    param.dstPos = (left + right) / 2;
    param.dstPosLeft = left;
    param.dstPosRight = right;
    pinch = param;
    pinchLeft = left;
    pinchRight = right;
}

// The middle button holds a pair of fingers that turns and grows with the mouse; with the left one it moves. The wheel
// pinches for one frame.
void Recogniser::calcPinchedByMouse() {
    const Vector2 mouse = Input::mousePosition();
    FingerInput::PinchedParam param;
    if (Input::mouseButton(2)) {
        // These values serve a new hold: a flat pair, 100 apart, around the mouse, with neither
        // turn nor growth.
        Vector2 centre = mouse, offset;
        float angle = 0, oldAngle = 0, length = 1, oldLength = 1;
        if (pinchLeft && pinchRight) {
            const Vector2 middle = (*pinchLeft + *pinchRight) / 2;
            if (Input::mouseButton(0)) {
                // The pair jumps to the mouse and lies flat at its first width. When the left
                // button is let go, turning starts again from there without a leap.
                offset = mouse - middle;
            } else {
                const Vector2 before = *pinchRight - *pinchLeft;
                centre = middle;
                oldAngle = std::atan2(before.y, before.x);
                oldLength = before.length() / 100;
                // Measured from the fixed centre: 50 to the right and 100 up give an angle of 0.5
                // and a length of 2. If the mouse then rests, the old length is 2 as well and the
                // scale is 1.
                angle = (mouse.x - centre.x) * 0.01f;
                length = std::fabs((mouse.y - centre.y) * 0.01f + 1);
            }
        }
        const Vector2 oldHalf = Vector2{std::cos(oldAngle), std::sin(oldAngle)} * 50 * oldLength;
        const Vector2 half = Vector2{std::cos(angle), std::sin(angle)} * 50 * length;
        // Filled by position, so this order must match the fields of PinchedParam.
        param = {centre - offset,
                 centre - oldHalf - offset,
                 centre + oldHalf - offset,
                 centre,
                 centre - half,
                 centre + half,
                 angle - oldAngle,
                 oldLength > 0 ? length / oldLength : 1};
        pinchLeft = centre - half;
        pinchRight = centre + half;
    } else if (float wheel = Input::axis("Mouse ScrollWheel"); wheel != 0) {
        // A wheel value of 0.1 scales by 1.1. The lower bound keeps values of -1 and below from
        // giving zero or a mirrored pair.
        const float scale = std::max(0.001f, wheel + 1);
        const Vector2 ten{10, 0};
        param = {mouse, mouse - ten, mouse + ten, mouse, mouse - ten * scale, mouse + ten * scale, 0, scale};
        pinchLeft = param.dstPosLeft;
        pinchRight = param.dstPosRight;
    } else {
        pinchLeft.reset();
        pinchRight.reset();
        return;
    }
    pinch = param;
}

}

// Call it in each frame: after a gap the recogniser forgets the press. Where the gesture isn't
// ours only the flags are cleared, and the Last parameters keep their old values.
void FingerInput::update(bool fingerIsInArea) {
    Recogniser& all = shared_g;
    all.calc();
    bool& isMine = fingerWasInAreaWhenBegin_;
    if (std::exchange(isReset_, false)) {
        // The first update after a reset takes the area as it is, even in the middle of a press.
        isMine = fingerIsInArea;
    } else if (fingerIsInArea != isMine) {
        if (isMine)
            isMine = all.tap || all.drag || all.pinch; // goes on outside of the area
        else
            isMine = all.isFresh(); // a press that slid in from elsewhere isn't ours
    }
    if (!isMine) {
        IsLastTapped = IsLastDragged = IsLastPinched = false;
        return;
    }
    if (all.drag && (!cancelDragWhenPinched_ || all.isPureDragged)) {
        LastDraggedParam = *all.drag;
        // A drag that resumes after a pinch isn't a first one, as its press is no longer fresh.
        LastDraggedParam.isFirst = !IsLastDragged && all.isFresh();
        IsLastDragged = true;
    } else {
        IsLastDragged = false;
    }
    IsLastPinched = all.pinch.has_value();
    if (all.pinch) LastPinchedParam = *all.pinch;
    IsLastTapped = all.tap.has_value();
    if (all.tap) {
        LastTappedParam = *all.tap;
        // The press is over. Otherwise a new one, begun outside in the very next frame, would pass
        // for its continuation.
        isMine = false;
    }
}

void FingerInput::reset() {
    fingerWasInAreaWhenBegin_ = false;
    isReset_ = true;
}

// The mouse has a position even when nothing is pressed; touches give their mean, or nothing if
// there are none.
std::optional<Vector2> FingerInput::getPointerPosGlobal() {
    if (usesMouse()) return Input::mousePosition();
    const auto& touches = Input::touches();
    if (touches.empty()) return {};
    Vector2 sum;
    for (auto& touch : touches) sum += touch.position;
    return sum / float(touches.size());
}

bool FingerInput::isPressedGlobal() {
    if (usesMouse()) return Input::mouseButton(0) || Input::mouseButton(1) || Input::mouseButton(2);
    return !Input::touches().empty();
}

// Grows with the screen: at 1920 by 1080 it is 3000 times the constant.
float FingerInput::ShortTapMaxDragLengthScreen() {
    return SHORT_TAP_MAX_DRAG_LEN * float(engine::Screen::width() + engine::Screen::height());
}
float FingerInput::SqrShortTapMaxDragLengthScreen() {
    return ShortTapMaxDragLengthScreen() * ShortTapMaxDragLengthScreen();
}

// Turns about src, moves src onto dst, then scales about dst. Without a turn, p 3, src 1, dst 5
// and scale 2 give 7 after the move and 9 in the end.
void FingerInput::changeTransformByFingerInputResult(Vector2& p, Vector2 src, Vector2 dst, float rot, float scale) {
    const float c = std::cos(-rot), s = std::sin(-rot);
    const Vector2 way = p - src;
    p = Vector2{way.x * c - way.y * s, way.x * s + way.y * c} + src + (dst - src);
    p = (p - dst) * scale + dst;
}

void FingerInput::changeTransformByFingerInputResult(engine::Vector3& worldPos, engine::Quaternion& rotation,
                                                     engine::Vector3& localScale, const engine::Camera& camera,
                                                     const PinchedParam& result) {
    const auto turn =
        engine::Quaternion::about(camera.transform()->forward(), result.rot * -180 / std::numbers::pi_v<float>);
    rotation = rotation * turn;
    localScale *= result.scale;
    // Pivot and result use this one depth, so the move and the scaling take place on the screen
    // and don't change the distance from the camera.
    const float depth = camera.worldToScreen(worldPos).z;
    const engine::Vector3 pivot = camera.screenToWorld({result.srcPos, depth});
    worldPos = turn * (worldPos - pivot) + pivot;
    const Vector2 moved = camera.worldToScreen(worldPos).xy() + (result.dstPos - result.srcPos);
    worldPos = camera.screenToWorld({(moved - result.dstPos) * result.scale + result.dstPos, depth});
}

void FingerInput::changeTransformByFingerInputResult(engine::Transform& target, const engine::Camera& camera,
                                                     const PinchedParam& result) {
    engine::Vector3 position = target.position(), scale = target.localScale();
    engine::Quaternion rotation = target.rotation();
    changeTransformByFingerInputResult(position, rotation, scale, camera, result);
    target.setPlace(position, rotation);
    target.setLocalScale(scale);
}

void Statics::forceResetUIPointerExitAndEnter() {
    if (auto* system = engine::EventSystem::current()) system->reset();
}

}
