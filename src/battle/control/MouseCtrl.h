#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <array>
#include <deque>
#include <functional>
#include <memory>

class UnitBase;
namespace engine {
struct Hit;
struct PointerEvent;
enum class TouchPhase;
}
namespace InputSystem {
class ImmediateInputAccumulator;
}

enum class MouseState : int { None, Start, Keep, End };

// A finger in the battle: tap, swipe and flick, each with its state in this frame. Each character has one too, which
// the auto-pilot works by a queue of presses, and which pads and keys drive.
class MouseCtrl : public engine::Component {
public:
    using State = MouseState;
    enum class EmulateQueueType : int { Down, Wait, Up };
    struct EmulateQueue {
        EmulateQueueType type = EmulateQueueType::Wait;
        float time = 0;
        engine::Vector2 vec1, vec2;
    };

    MouseCtrl();
    ~MouseCtrl() override;
    State Tap() const { return tapHid_ != State::None ? tapHid_ : tap_; }
    State Swipe() const { return swipeHid_ != State::None ? swipeHid_ : swipe_; }
    State Flick() const { return flickHid_ != State::None ? flickHid_ : flick_; }
    bool isInputHid() const;
    bool isInputHidSwipe() const { return swipeHid_ != State::None || flickHid_ != State::None; }
    bool isHidFlick() const { return isHidFlick_; }
    engine::Vector3 getSwipeVector() const;
    engine::Vector3 getSwipeVectorNonScale() const;
    float getSwipeRatio(float min, float max) const;
    float getSwipeRatioLowerCut(float min, float max, float lower, float higher) const;
    float getTapTime() const { return isInputHid() ? hidDownTime_ : downTime_; }
    bool isTouchUI() const { return isTouchUI_; }
    engine::Vector3 getCurrentPositionFromCenterRatio() const;
    engine::Vector3 getStartPosition() const { return startPosition_; }
    engine::Vector3 getCurrentPosition() const { return currentPosition_; }
    engine::Vector2 getStartPositionV2() const { return startPosition_.xy(); }
    engine::Vector2 getCurrentPositionV2() const { return currentPosition_.xy(); }

    void setParentUnit(UnitBase* unit);
    bool EmulateMode() const { return emulateMode_; }
    void EmulateMode(bool enable);
    void overwritePosition(const MouseCtrl& src);
    void reset();

    void addQueue(EmulateQueueType type, float time, engine::Vector2 vec1, engine::Vector2 vec2 = {});
    void clearQueue(); // a press that is held gets its release
    void emulateTap(engine::Vector2 pos, float time, bool clear);
    void emulateSwipe(engine::Vector2 src, engine::Vector2 dest, float time, float leapTime, bool clear);
    void setEmulateParam(bool down, bool up, engine::Vector3 position);
    void resetEmulateParam() { setEmulateParam(false, false, {}); }
    bool isEmulateQueueEmpty() const { return emulateQueueList_.empty(); }

    // Tells of single fingers, and what lies under them: the second one presses buttons while the first one steers.
    class MultiTouch {
    public:
        using TouchEvent =
            std::function<void(engine::PointerEvent&, std::span<const engine::Hit> hits, engine::TouchPhase phase)>;
        void addEvent(int fingerIndex, TouchEvent listener);
        void update();

    private:
        std::array<std::vector<TouchEvent>, 2> touchEvents_;
    };
    MultiTouch& Touch() { return multiTouch_; }

    void started() override;
    void enabled() override;
    void disabled() override;
    void eachUpdate() override;
    void destroyed() override;

private:
    void press();
    void hold(float dt);
    void release();
    void updateNormal();
    void updateFast();
    void releaseFast(float length);
    void updateEmulate();
    void execEmulateQueue();
    void updateHidInputMode();
    void followUI();
    static bool checkTouchUI();

    engine::Ref<UnitBase> parentUnit_;
    State tap_{}, swipe_{}, flick_{};
    engine::Vector3 swipeScale_{1, 1.5f, 1};
    float swipeTimeThreshold_ = 0.1f, swipeRangeThreashold_ = 0.025f;
    float flickTimeThreshold_ = 0.2f, flickRangeThreshold_ = 0.2f;
    float adjustScale_ = 1;
    bool emulateMode_ = false;
    float downTime_ = 0;
    engine::Vector3 startPosition_, prevPosition_, currentPosition_;
    bool onButtonDown_ = false, isSwipe_ = false, isCheck_ = false, isTouchUI_ = false, reset_ = false;
    MultiTouch multiTouch_;

    std::unique_ptr<InputSystem::ImmediateInputAccumulator> inputAccumulator_; // null: frames are quick enough
    int lastFingerId_ = -1;
    engine::Vector2 flickLastVec_; // where that finger went last

    bool emulateButtonDown_ = false, emulateButtonUp_ = false, emulateKeepDown_ = false;
    engine::Vector3 emulatePosition_;
    std::deque<EmulateQueue> emulateQueueList_;
    float emulateWaitTime_ = 0;

    State tapHid_{}, swipeHid_{}, flickHid_{};
    engine::Vector3 hidStartPosition_, hidCurrentPosition_, hidPrevPosition_, hidFlickDirection_;
    float hidDownTime_ = 0, hidSwipeTime_ = 0, acceptFlickSec_ = 0.15f, prevInputVectorSqr_ = 0;
    bool isHidFlick_ = false, readyHidFlick_ = false;
};
