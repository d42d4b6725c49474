/*
 * Declares the gacha point window, its list of causes and the ticket effect. Body holds the state
 * of the run, namely points, price and elapsed time, and makes a CaptureFx from its template when
 * there are tickets to present. The effect answers through a callback that sets isEnd_, and from
 * then on close() really closes. The rows take their data from copies of the strokes, so the
 * caller's list needn't outlive the call.
 */
#pragma once
#include "base/DateTime.h"
#include "screens/shop/GachaPtWin.h"
#include "ui/input/FingerInput.h"
#include "ui/lists/FastScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace UI {
class GaugeBar;
class UIGraphicPointerInsideChecker;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Animator;
class CanvasGroup;
class ParticleSystem;
}

namespace Common::GachaPtWin {

// Announces the tickets.
class CaptureFx : public ComponentEx {
public:
    // onComplete runs once, after the fade-out and just before the object is destroyed.
    void setup(int amount, std::optional<base::DateTime> expireAt, std::function<void()> onComplete);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIGraphicPointerInsideChecker> mainPIC_;
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<::UI::UITextEx> amountLbl_, descLbl_;
    InputSystem::FingerInput fingerInput_{false};
    // Seconds since the effect began, compared with the time during which taps are ignored.
    float timeCnt_ = 0;
    std::function<void()> onComplete_;
};

// --- why the points came

namespace RecordHolder {

struct ElemInfo {
    Manager::Stroke stroke;
};

class Elem : public Sub::UI::FastScrollHolder::ElementBase<ElemInfo> {
public:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;
    void setPotisionVisRate(float rate) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> factorLbl_, amountLbl_;
    engine::Ref<engine::CanvasGroup> rootCG_;
    // The normal scale of the cause's text, and the unscaled width beyond which it is shrunk to
    // fit.
    float labelDefScl_ = 1, labelMaxW_ = 100;
};

// Answers the list base's layout questions from fields, so that layout can differ through fields()
// without another subclass.
class ScrollHolder : public Sub::UI::FastScrollHolder::HolderBaseT<ElemInfo> {
public:
    ScrollDirectionType ScrollDirection() const override { return scrollDirection_; }
    PivotType Pivot() const override { return pivot_; }
    BlanckElementAlignType BlankElementAlign() const override { return blankElementAlign_; }
    Sub::UI::FastScrollHolder::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    bool IsToggleVisScrollbarHandleOnly() const override { return isToggleVisScrollbarHandleOnly_; }
    Sub::UI::FastScrollHolder::ElemBaseInnerTrick* ElemObjTemplate() const override { return elementTemplate_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> elementTemplate_;
    ScrollDirectionType scrollDirection_ = ScrollDirectionType::Vertical;
    PivotType pivot_ = PivotType::Bottom;
    BlanckElementAlignType blankElementAlign_ = BlanckElementAlignType::TopXTopY;
    engine::Ref<Sub::UI::FastScrollHolder::ScrollbarBase> scrollbar_;
    bool isToggleVisScrollbarHandleOnly_ = true;
};

}

// --- the window: a gauge that fills up

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    struct Points {
        // Balances before any trade for tickets, so last may hold several prices at once: 250 at a
        // price of 100 stands for two tickets and a rest of 50.
        int first, last;
        std::optional<base::DateTime> expireAt; // of the tickets; none: there are none yet
    };
    static void create(TexClusterForImage::ManagerRoot* texManager, const std::vector<Manager::Stroke>& records,
                       const Points& points, std::function<void()> onClose);
    void close(); // only hurries it while it still fills
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setup(const std::vector<Manager::Stroke>& records, const Points& points, std::function<void()> onClose);
    // Depends on nothing but points_ and price_, so it stays the same from setup() to the end of
    // the run.
    float AnimTLen() const;
    // Takes the total points; label and gauge show only the part beyond the last full ticket.
    void show(float value);
    void end();

    engine::Ref<::UI::UIButtonEx> closeBtn_, detailBtn_;
    engine::Ref<RecordHolder::ScrollHolder> holder_;
    engine::Ref<::UI::UITextEx> descLbl_;
    engine::Ref<::UI::GaugeBar> gauge_;
    engine::Ref<engine::ParticleSystem> reachedFx_; // may be missing
    engine::Ref<::UI::NumericText::Root> gpMaxLbl_, gpCurLbl_;
    std::string gaugeBeginSe_, gaugeReachedSe_;
    engine::Ref<CaptureFx> captureFx_;

    engine::Ref<engine::RectTransform> root_; // of its own window
    // Also serves as a switch: eachUpdate() does nothing while it is empty, which holds before
    // setup() and after close().
    std::function<void()> onClose_;
    Points points_{};
    int price_ = 1;
    // Seconds into the run; it is over when this reaches AnimTLen().
    float animTCnt_ = 0;
    // close() reads isEnd_ to choose between closing and hurrying, and sets forceBoost_ for the
    // latter, which eachUpdate() picks up in its next step.
    bool isEnd_ = false, forceBoost_ = false;
};

}
