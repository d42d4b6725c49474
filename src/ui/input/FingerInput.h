#pragma once
#include "engine/Math.h"
#include <optional>

namespace engine {
class Camera;
class Transform;
}

namespace InputSystem {

// Gestures over one area: taps, holds, drags and pinches. Fingers are read once a frame for all; an instance only tells
// apart which gestures began inside its area. Its owner calls `update` once a frame. Positions are screen pixels.
class FingerInput {
public:
    static constexpr float SHORT_TAP_MAX_HOLD_TLEN = 0.2f;
    static constexpr float COMP_HOLD_TLEN = 0.6f;
    static constexpr float SHORT_TAP_MAX_DRAG_LEN = 0.013f; // of the screen's width and height together

    enum class CompHoldCalcState { Ready, Done, Failed };

    struct TappedParam {
        engine::Vector2 beginPos, lastPos;
        bool isShortTap = false;
    };
    struct DraggedParam {
        engine::Vector2 srcPos, dstPos; // the last frame's and this one's
        bool isCompHold = false, isCompHoldFirst = false;
        float holdTCnt = 0;
        bool isOutOfShortTap = false, isOutOfShortTapFirst = false;
        bool isFirst = false;
    };
    struct PinchedParam {
        engine::Vector2 srcPos, srcPosLeft, srcPosRight, dstPos, dstPosLeft, dstPosRight;
        float rot = 0; // radians
        float scale = 1;
    };

    explicit FingerInput(bool cancelDragWhenPinched) : cancelDragWhenPinched_(cancelDragWhenPinched) {}

    void update(bool fingerIsInArea);
    void reset(); // forgets the gesture in progress; the next update begins anew

    bool IsLastTapped = false, IsLastDragged = false, IsLastPinched = false;
    TappedParam LastTappedParam; // kept until the next one
    DraggedParam LastDraggedParam;
    PinchedParam LastPinchedParam;

    static std::optional<engine::Vector2> getPointerPosGlobal();
    static bool isPressedGlobal();
    static float ShortTapMaxDragLengthScreen();
    static float SqrShortTapMaxDragLengthScreen();

    // Applies a move from `src` to `dst` with a turn and a scale to a point of the screen.
    static void changeTransformByFingerInputResult(engine::Vector2& screenPos, engine::Vector2 src, engine::Vector2 dst,
                                                   float rot, float scale);
    static void changeTransformByFingerInputResult(engine::Vector3& worldPos, engine::Quaternion& rotation,
                                                   engine::Vector3& localScale, const engine::Camera& camera,
                                                   const PinchedParam& result);
    static void changeTransformByFingerInputResult(engine::Transform& target, const engine::Camera& camera,
                                                   const PinchedParam& result);

private:
    bool cancelDragWhenPinched_;
    bool fingerWasInAreaWhenBegin_ = false, isReset_ = false;
};

class Statics {
public:
    static void forceResetUIPointerExitAndEnter(); // who is entered is found out anew
};

}
