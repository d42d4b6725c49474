#pragma once
#include "ui/lists/FastScrollHolder.h"

namespace Sub::UI {
class SelectionFrame;
}

// Lists whose elements answer to being held: they shrink a little, or follow the finger out of the list to be placed
// elsewhere. They can also hop and blink, and show a frame while their entry is selected.
namespace Sub::UI::PlaceableScrollHolder {

using FastScrollHolder::Entry;
using FastScrollHolder::InnerElemData;
using InputSystem::FingerInput;

enum class HoldingModeType { Select, Slide, NoChange };
enum class SlidableDirectionType { OnlyUp, OnlyDown, BothUpDown };

struct ElemInfoBase {
    virtual ~ElemInfoBase() = default;
    bool isSelected = false;
};

class ElementCore : public FastScrollHolder::ElemBaseInnerTrick {
public:
    enum class State { Idle, Hopping, Blink, Holding, FadingEndHolding };

    virtual void halt(); // back to rest
    void startHopping(); // not while it is held
    void startBlink();   // nor at the start of a hop
    float HoldingScale() const { return holdingScale_; }
    void HoldingScale(float scale) { holdingScale_ = scale; }

    // The list's own step, before `onPlacingBegin`. Throws Diagnostics::SystemError the second time.
    using OnPlacing = std::function<void(ElementCore& elem, const Entry& info)>;
    void setOnBeginPlacingCore(OnPlacing action);

    void created() override;
    void fields(engine::Fields& f) override;

    // Three bounces, each lower and shorter.
    struct HoppingStateStatics {
        static constexpr float START_DASH_RATE = 0.3f, FIRST_BOUNCE_HEIGHT = 50, FIRST_BOUNCE_TIME_LENGTH = 0.17f,
                               BOUNCE_COR = 0.55f;
        static constexpr int BOUNCE_NUM = 3;
        static bool calcPosY(float time, float& height); // false: it is over
    };

protected:
    virtual SlidableDirectionType SlidableDirection() const { return SlidableDirectionType::OnlyUp; }
    virtual HoldingModeType HoldingMode() const; // the list's, unless told otherwise
    virtual bool IsPlacable() const { return true; }
    virtual void onPlacingBegin() {}
    virtual bool isSelected() const = 0; // the entry

    void reset(FastScrollHolder::HolderBase& parent, const Entry& info) override;
    void update(float deltaT) override;
    void onHoldingBegin() override;
    void onHoldingEnd() override;
    void onTapped(const FingerInput::TappedParam& param) override;

    engine::Ref<engine::RectTransform> animRoot_; // what moves and scales
    engine::Ref<SelectionFrame> selectingFrame_;  // may be missing

private:
    void transition(State next);
    void place(float y) { animRoot_->setLocalPosition({animRootDefaultPos_.x, y, 0}); }
    void scale(float to) { animRoot_->setLocalScale({to, to, to}); }
    void slide();

    FingerInput fingerInput_{false};
    ::UI::RectTransTransformer rectTransTransfomer_{nullptr};
    engine::Vector2 animRootDefaultPos_, posStateBegan_;
    float stateTimeCount_ = 0, holdingScale_ = 0.9f;
    State state_ = State::Idle;
    OnPlacing onBeginPlacingCore_;
};

class HolderCore : public FastScrollHolder::HolderBase {
public:
    HoldingModeType HoldingMode() const { return holdingMode_; }
    void setHoldingMode(HoldingModeType mode);       // brings all elements to rest when it changes
    virtual float ElemHeight() const { return 100; } // how far one is pulled until it is placed
    float ScrollOverLimitMargin() const override { return 100; }

    // An element is pulled out of the list. It lets go of the element.
    virtual void onPlacingBegin(ElementCore& elem, const Entry& info);

protected:
    void elementFirstInitializerBody(FastScrollHolder::ElemBaseInnerTrick& elem) override;

private:
    HoldingModeType holdingMode_ = HoldingModeType::Select;
};

// T derives from ElemInfoBase.
template <class T, class Core = ElementCore>
class ElementBase : public FastScrollHolder::ElementBase<T, Core> {
protected:
    bool isSelected() const override {
        const auto info = this->Info();
        return info && info->isSelected;
    }
};

template <class T, class Core = HolderCore>
using HolderBase = FastScrollHolder::HolderBaseT<T, Core>;

}
