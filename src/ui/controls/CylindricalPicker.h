#pragma once
#include "core/ComponentEx.h"
#include "math/SmoothLinedSampler.h"
#include "sound/BarragedSePlayer.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"
#include <memory>

namespace UI {
class UIGraphicPointerInsideChecker;
class UITextEx;
}

// A wheel that is seen from the side: the entry in the middle is the chosen one, those above and below turn away. After
// the last one comes the first again. It always comes to rest on an entry.
namespace Sub::UI::CylindricalPicker {

using Entry = std::shared_ptr<void>;

// What shows one entry.
class ElemBaseInnerTrick : public ComponentEx {
public:
    virtual void setup(const Entry& entry) { elemInfo_ = entry; }

protected:
    friend class HolderBaseInnerTrick;
    virtual void refreshAlpha(float /*alpha*/) {}
    const Entry& elemInfo() const { return elemInfo_; }

private:
    Entry elemInfo_;
};

// All but the type of the entries.
class HolderBaseInnerTrick : public ComponentEx {
public:
    enum class State { Idle, Dragging, FreeSliding, QuickSnap, SmoothSnap };
    static constexpr float CYLINDER_RADIUS_RATE = 1.15f, INDEX_V_HALF_LIFE = 0.5f, QUICK_SNAP_TIME_LENGTH = 0.15f,
                           SMOOTH_SNAP_TIME_LENGTH = 0.25f, FREE_SLIDING_STOP_VEL = 3.5f;

    State CurrentState() const { return state_; }
    void created() override;
    void parentChanged() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void reset(std::vector<Entry> entries, const Entry& current); // throws std::invalid_argument for a foreign one
    void resetSelection(const Entry& current);                    // likewise; at once
    const Entry& current() const { return elemInfos_[size_t(focus())]; }
    virtual ElemBaseInnerTrick* ElemTemplate() const = 0;
    virtual float ElemHeight() const = 0; // on the wheel's surface
    virtual void focusChanged(const Entry& left, const Entry& entered) = 0;
    virtual void holdingBegan(const Entry& entry) { currentHoldingElemInfo_ = entry; } // null: beside them
    virtual void holdingEnded(const Entry& entry);
    virtual void tapped(const Entry& entry) = 0;

private:
    float clampElemInfoIndex(float index) const; // not below 0
    int focus() const { return int(curIndex_ + 0.5f) % int(elemInfos_.size()); }
    void transition(State next);
    void refreshElementsPos();
    void release();
    void slide(float dt);
    void snap(float dt);
    float localY(engine::Vector2 screen) const { return rectTransTransformer_.screenToLocal(screen).y - middle_; }

    engine::Ref<::UI::UIGraphicPointerInsideChecker> controlArea_;
    bool changeElementsAlpha_ = true;
    std::vector<Entry> elemInfos_;
    State state_ = State::Idle;
    float stateTimeCount_ = 0;
    float curIndex_ = 0; // the entry in the middle, and how far the wheel is on to the next
    float indexVel_ = 0; // entries a second
    int snapTargetIndex_ = 0;
    float snapSrcIndex_ = 0;
    InputSystem::FingerInput fInput_{false};
    ::UI::RectTransTransformer rectTransTransformer_{nullptr};
    std::vector<engine::Ref<ElemBaseInnerTrick>> elemObjects_;
    Entry currentHoldingElemInfo_;
    PMath::SmoothLinedSamplerFloat indexVelSampler_{5};
    float visibleScreenH_ = 0, visibleCircLen_ = 0, radius_ = 0, middle_ = 0;
};

template <class T>
class ElementBase : public ElemBaseInnerTrick {
public:
    std::shared_ptr<T> Info() const { return std::static_pointer_cast<T>(elemInfo()); }
};

template <class T>
class HolderBase : public HolderBaseInnerTrick {
public:
    using Info = std::shared_ptr<T>;
    virtual void reset(const std::vector<Info>& entries, const Info& currentSelection) {
        HolderBaseInnerTrick::reset({entries.begin(), entries.end()}, currentSelection);
    }
    virtual void resetSelection(const Info& newSelection) { HolderBaseInnerTrick::resetSelection(newSelection); }
    Info Current() const { return typed(current()); } // not before the first reset

protected:
    virtual void onFocusChanged(const Info& /*left*/, const Info& /*entered*/) {}
    virtual void onTapped(const Info& /*entry*/) {} // beside the middle: one on

private:
    static Info typed(const Entry& entry) { return std::static_pointer_cast<T>(entry); }
    void focusChanged(const Entry& left, const Entry& entered) override { onFocusChanged(typed(left), typed(entered)); }
    void tapped(const Entry& entry) override { onTapped(typed(entry)); }
};

// One of several texts. It ticks while it turns.
struct TextInfo {
    int Id;
    std::string Text;
};

class SimpleTextElement : public ElementBase<TextInfo> {
public:
    float height() const;
    void setup(const Entry& entry) override;
    void fields(engine::Fields& f) override;

protected:
    void refreshAlpha(float alpha) override;

private:
    engine::Ref<::UI::UITextEx> text_;
};

class SimpleText : public HolderBase<TextInfo> {
public:
    using ElemInfo = TextInfo;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    ElemBaseInnerTrick* ElemTemplate() const override { return elemTemplate_; }
    float ElemHeight() const override { return elemTemplate_->height(); }
    void onFocusChanged(const Info&, const Info&) override { tickSEPlayer_.play(); }

private:
    engine::Ref<SimpleTextElement> elemTemplate_;
    Sound::BarragedSePlayer tickSEPlayer_{"common_slider_tick", 0.082f};
};

}
