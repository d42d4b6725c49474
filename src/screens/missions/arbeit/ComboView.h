#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Curve.h"

namespace UI {
class UITextEx;
}
namespace engine {
class CanvasGroup;
}

namespace Common::Arbeit::Window::SubPages::TaskList::TaskHolder {

// How something small comes or goes: its height and how much of it is seen, over a share of the time.
struct CurveParam {
    engine::Curve posCurve, alphaCurve;
    float tLen = 1;
    void fields(engine::Fields& f);
    void apply(float seconds, engine::RectTransform& place, engine::CanvasGroup& group) const;
    static CurveParam coming() {
        return {engine::Curve::easeInOut(0, -16, 1, 0), engine::Curve::linear(0, 0, 1, 1), 0.25f};
    }
    static CurveParam going() {
        return {engine::Curve::easeInOut(0, 0, 1, 16), engine::Curve::linear(0, 1, 1, 0), 0.25f};
    }
};

// The combos that the characters of a task form with each other.
namespace ComboView {

// The name of one. It slides to its place in the stack, and rests until it is needed again.
class Elem : public ComponentEx {
public:
    base::Hash ComboId; // 0: it goes, or rests
    bool IsLiving() const { return ComboId != base::Hash() || animTCnt_ < fadeOutPrm_.tLen; }
    void show(base::Hash comboId);
    void hide();
    void update(float dt, int place);
    void created() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> label_;
    engine::Ref<engine::Object> activeRoot_;
    engine::Ref<engine::RectTransform> animRT_;
    engine::Ref<engine::CanvasGroup> animCG_;
    CurveParam fadeInPrm_ = CurveParam::coming(), fadeOutPrm_ = CurveParam::going();
    float spanY_ = 50, easeYHL = 0.1f;
    float animTCnt_ = 99999;
};

class Counter : public ComponentEx {
public:
    void update(int count);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> lbl_;
    int lastCnt_ = -1;
};

class Root : public ComponentEx {
public:
    void reset(const std::vector<base::Hash>& charaIds);
    void update(float dt, const std::vector<base::Hash>& charaIds);
    bool checkRefreshComboIds(const std::vector<base::Hash>& charaIds); // whether a name came or goes
    void fields(engine::Fields& f) override;

private:
    void showElem(base::Hash comboId);
    void hideElem(base::Hash comboId);

    engine::Ref<Elem> elemTemplate_;
    engine::Ref<Counter> comboCount_;
    std::vector<engine::Ref<Elem>> activeList_, freeList_;
    std::vector<base::Hash> charaIds_, comboIds_; // those that it looked at last, and what they form
};

}

// What a character says when she is given a task.
namespace CharaHukidashi {

class Body : public ComponentEx {
public:
    void reset(base::Hash charaId);
    void update(float dt, base::Hash charaId, bool isGood, bool isRowSelected);
    void created() override;
    void fields(engine::Fields& f) override;

private:
    void show(base::Hash charaId, bool isGood);
    void animate(float dt);

    engine::Ref<::UI::UITextEx> label_;
    engine::Ref<engine::RectTransform> animRT_;
    engine::Ref<engine::CanvasGroup> animCG_;
    CurveParam fadeInPrm_ = CurveParam::coming(), fadeOutPrm_ = CurveParam::going();
    float idleTLen_ = 1; // at least

    base::Hash charaId_; // whom it saw last
    bool vis_ = false, tgtVis_ = false;
    float animTCnt_ = 99999;
    int winCnt_ = 0;                                    // windows that were open before: over others it isn't seen
    static inline engine::Ref<Body> lastVisHukidashi_g; // only one of them stays
};

class Handler : public ComponentEx {
public:
    void reset(base::Hash charaId);
    void update(float dt, base::Hash charaId, bool isGood, bool isRowSelected);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> prefab_, body_;
};

}

}
