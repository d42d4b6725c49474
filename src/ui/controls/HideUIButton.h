#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"

namespace engine {
class CanvasGroup;
}
namespace UI {
class UIButtonEx;
}

// An arrow that folds a part of the screen away and brings it back. Its owner updates it in each frame.
namespace Common::HideUIButton {

class Button : public ComponentEx {
public:
    enum class State { UpArrow, DownArrow };
    struct StateImg {
        std::vector<engine::Ref<engine::CanvasGroup>> animCG;
        engine::Ref<engine::RectTransform> animTrans;
        void fields(engine::Fields& f);
    };

    void setup(State first, std::function<void(State)> onTapped);
    void setState(State next);
    void update(float dt);
    State CurState() const { return curState_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIButtonEx> rawBtn_;
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Curve scalingAC_ = engine::Curve::easeInOut(0, 1, 1, 0), alphaAC_ = engine::Curve::easeInOut(0, 1, 1, 0);
    float animTLen_ = 1, nonBlockTLen_ = 1; // seconds of a change, and how long it can't be pressed after one
    std::vector<StateImg> stateImgs_;       // by state
    State curState_ = State::UpArrow;
    float stateTCnt_ = 9999;
};

class Body : public ComponentEx {
public:
    enum class OpeningState { Opened, Closed };
    struct AnimParam {
        engine::Curve alphaAC, posAC; // over the share of the time
        float timeLen = 1;
        void fields(engine::Fields& f);
    };

    void setup(std::function<void(OpeningState)> onTapped);
    void setOpState(OpeningState state, bool isImmediate);
    void setVisible(bool vis, bool isImmediate);
    void transOpState(OpeningState next); // begins anew, also where nothing changes
    void transVisState(bool vis);
    void update(float dt);
    OpeningState CurOpState() const { return curOpState_; }
    bool Visible() const { return visible_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::CanvasGroup> opAnimCG_, visAnimCG_; // what opens (may be missing), and all of it
    engine::Ref<engine::RectTransform> opAnimTrans_, visAnimTrans_;
    engine::Ref<Button> button_;
    AnimParam openAnimPrm_, closeAnimPrm_, showAnimPrm_, hideAnimPrm_;
    OpeningState curOpState_ = OpeningState::Closed;
    bool visible_ = false;
    float opStTimeCnt_ = 99999, visStTimeCnt_ = 99999;
};

}
