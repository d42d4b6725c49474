#pragma once
#include "core/ComponentEx.h"
#include "core/containers/GameObjPoolUI.h"
#include "engine/widgets/PointerEvent.h"
#include "math/SmoothLimitedRangeMovable.h"
#include "math/SmoothLinedSampler.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"
#include <optional>

namespace UI {
class UIGraphicPointerInsideChecker;
}

// Lists of any length. Each entry has a light record; an object that shows it is bound to it only while it can be seen.
//
//     class MailRow : public FastScrollHolder::ElementBase<Mail> {
//         void reset(HolderBase& parent, const Entry& info) override {
//             ElementBase::reset(parent, info);
//             title_->setText(Info()->title);
//         }
//     };
//     class MailList : public FastScrollHolder::HolderBaseT<Mail> { … direction, pivot, template, onTapped … };
//     list->pushBack(mail); // a std::shared_ptr<Mail>: the same pointer is the same entry
//
// Positions are lengths along the scroll axis, larger further down the list. Any hook may change the list, close the
// page or destroy it.
namespace Sub::UI::FastScrollHolder {

class HolderBase;
class ScrollbarBase;
using Entry = std::shared_ptr<void>;
using InputSystem::FingerInput;

// Shows an entry while that can be seen. It waits in a pool otherwise.
class ElemBaseInnerTrick : public ComponentEx {
public:
    HolderBase* Parent() const { return parent_; }
    float Width() const { return width_; } // along the scroll axis
    bool IsHolded() const { return isHolded_; }

    // Keeps the object with its entry when that scrolls out, so that an animation can end.
    bool DontFree() const { return dontFree_; }
    void setDontFree(bool dontFree);

protected:
    friend class HolderBase;
    friend class InnerElemData;
    virtual void onHoldingBegin() { isHolded_ = true; }
    virtual void onHolding(const FingerInput::DraggedParam&) {}
    virtual void onHoldingEnd() { isHolded_ = false; }
    virtual void onTapped(const FingerInput::TappedParam&) {}
    virtual void onFreed() { elemInfo_.reset(); }
    virtual void setFreeAction(std::function<void()> action) { freeAction_ = std::move(action); }
    virtual void setPotisionVisRate(float /*rate*/) {}             // how much of it lies in the view
    virtual void reset(HolderBase& parent, const Entry& elemInfo); // binds it to an entry
    virtual void update(float /*deltaT*/) {}                       // each frame while it is shown
    virtual float calcWidth() { return -1; }                       // -1: as the template says

    const Entry& elemInfo() const { return elemInfo_; }

private:
    engine::Ref<HolderBase> parent_;
    Entry elemInfo_;
    std::function<void()> freeAction_;
    float width_ = 0;
    bool dontFree_ = false, isHolded_ = false;
};

// The record of an entry. One that was removed lives on while a hold runs on it or its object waits.
class InnerElemData : public std::enable_shared_from_this<InnerElemData> {
public:
    virtual ~InnerElemData() = default;
    ElemBaseInnerTrick* ElemObj() const { return elemObj_; }
    bool IsVisible() const { return isVisible_; }
    const Entry& Info() const { return info_; }
    template <class T>
    std::shared_ptr<T> InfoAs() const {
        return std::static_pointer_cast<T>(info_);
    }
    float Width() const { return width_; }
    float DefPos() const { return defPos_; } // without fixed widths
    int Index() const { return index_; }
    InnerElemData* PrevElem() const;
    InnerElemData* NextElem() const;

    // Throws Diagnostics::SystemError when it is so already.
    virtual void changeVisible(bool visible, float visRate);
    void tryChangeVisible(bool visible, float visRate);

protected:
    virtual void activate(bool on); // of the bound object
    HolderBase* holder() const { return parent_; }

private:
    friend class HolderBase;
    void setVisible(bool visible);

    engine::Ref<HolderBase> parent_; // none: it was removed
    engine::Ref<ElemBaseInnerTrick> elemObj_;
    Entry info_;
    float width_ = 0, defPos_ = 0;
    int index_ = 0;
    bool isVisible_ = false;
};

// Everything but the type of the entries. A drag that begins on it is its own: no button in a row is pressed by it, and
// nothing around the list moves.
class HolderBase : public ComponentEx, public engine::DragHandler, public engine::ScrollHandler {
public:
    enum class ScrollDirectionType { Horizontal, Vertical };
    enum class PivotType { Top, Center, Bottom }; // where a list sits that is shorter than the view
    enum class BlanckElementAlignType { TopXTopY, TopXBottomY, BottomXTopY, BottomXBottomY }; // empty cells of a grid
    using ElemPool = Container::GameObjPoolUI<ElemBaseInnerTrick>;

    // --- what a list says about itself. A horizontal one runs from right to left.
    virtual ScrollDirectionType ScrollDirection() const = 0;
    virtual PivotType Pivot() const = 0;
    virtual BlanckElementAlignType BlankElementAlign() const = 0;
    virtual ScrollbarBase* Scrollbar() const = 0; // may be none
    virtual ElemBaseInnerTrick* ElemObjTemplate() const = 0;
    virtual bool IsToggleVisScrollbarHandleOnly() const { return true; }
    virtual float DefaultElemLocalScale() const { return 1; }
    virtual float DefaultLineCount() const { return 1; } // entries in a line, at scale 1
    virtual float MaxLineCount() const { return 0; }     // what pinching reaches
    virtual float MinLineCount() const { return DefaultLineCount(); }
    virtual float DefaultElementWidth() const { return -1; } // up to 0: each entry has its own
    virtual float ScrollOverLimitMargin() const { return 60; }
    virtual float AdditionalOffsetPos() const { return 0; }
    virtual ::UI::UIGraphicPointerInsideChecker* PtrInChkr() const;

    // --- entries
    virtual void removeAll();
    int ElemNum() const { return int(records_.size()); }
    std::vector<ElemBaseInnerTrick*> AllActiveElemObj() const;
    InnerElemData* firstElemData() const { return records_.empty() ? nullptr : records_.front().get(); }
    InnerElemData* lastElemData() const { return records_.empty() ? nullptr : records_.back().get(); }
    InnerElemData* elemDataAt(int index) const;
    InnerElemData* findElemData(const void* info) const; // null: it isn't in the list

    // --- the view. Positions are shares of the scroll range: 0 its start, 1 its end, and 1 when all fits.
    float ViewPos() const { return getValidChainHolder()->ThisViewPos(); }
    float ThisViewPos() const;
    virtual void resetViewPos(float posRate) { getValidChainHolder()->resetViewPosCore(posRate); }
    virtual void resetViewPosCore(float posRate);
    void setControllable(bool controllable); // of the whole chain
    bool IsControllable() const;
    bool IsPointerInside() const;
    bool IsInitialized() const { return isInitialized_; }
    void haltControl(); // the finger counts again only after it was lifted

    // --- pinching changes how many entries stand in a line
    bool IsFixedWidth() const { return DefaultElementWidth() > 0; }
    float LineCount() const { return IsFixedWidth() ? DefaultLineCount() / scale_ : 1; }
    float Scale() const { return scale_; }
    float MaxScale() const { return DefaultLineCount() / std::min(MinLineCount(), DefaultLineCount()); }
    float MinScale() const { return DefaultLineCount() / std::max(DefaultLineCount(), MaxLineCount()); }
    bool IsScalingEnabled() const;
    void setScale(float scale);

    // Lists of the same entries in other layouts, from the fewest to the most in a line. One of them is active, and a
    // pinch beyond its limits hands over to the next.
    HolderBase* HolderChainNext() const { return holderChainNext_; }
    HolderBase* HolderChainPrev() const { return holderChainPrev_; }
    void setHolderChainNext(HolderBase* next);
    HolderBase* getFirstChainHolder() const;
    HolderBase* getValidChainHolder() const;
    HolderBase* setThisValidHolder(); // answers the first one

    void created() override;
    void started() override;
    void eachUpdate() override;
    void parentChanged() override;
    void drag(engine::PointerEvent&) override {} // it reads the fingers itself
    void scroll(engine::PointerEvent& event) override;
    void fields(engine::Fields& f) override;

protected:
    friend class InnerElemData;
    using Range = PMath::SmoothLimitedRangeMovable<float>;

    // Behind `before`, or first. It is measured with an object, and shown at once where it can be seen.
    virtual InnerElemData* pushAfterCore(InnerElemData* before, const Entry& info);
    virtual void remove(const void* info); // throws std::out_of_range when it isn't there
    virtual std::shared_ptr<InnerElemData> makeElemData() const { return std::make_shared<InnerElemData>(); }
    InnerElemData* insertElemData(InnerElemData* before, const Entry& info, float width); // without layout

    // --- objects
    ElemPool& elemObjPool(); // made at the first call
    bool hasElemObjPool() const { return elemObjPool_.has_value(); }
    ElemBaseInnerTrick* takeElemObj(); // out of the pool, or a new one
    virtual ElemBaseInnerTrick* allocElemObj(const Entry& info);
    void resetElemObj(ElemBaseInnerTrick& elem, const Entry& info) { elem.reset(*this, info); }
    void freeElemObjCore(ElemBaseInnerTrick* elem);
    virtual void elementFirstInitializerBody(ElemBaseInnerTrick&) {} // once for each new object

    // --- layout
    virtual void refreshShowElem();
    virtual void recalcRangeMovableRange(bool forceKeepPosRate);
    virtual void resetScrollbarWidth();
    float VisibleAreaWidth() const;     // in list units
    float contentLength() const;        // without margins
    float DefaultElementHeight() const; // across
    bool isVertical() const { return ScrollDirection() == ScrollDirectionType::Vertical; }

    // --- gestures. A hook that ends the hold ends what the gesture does in this frame, scrolling too. `elem` is none
    // where nothing is held.
    virtual void onHoldingBegin(InnerElemData* elem);
    virtual void onHolding(const FingerInput::DraggedParam&, InnerElemData* /*elem*/) {}
    virtual void onHoldingEnd(InnerElemData* elem);
    virtual void onTapped(const FingerInput::TappedParam&, InnerElemData* /*elem*/) {}
    virtual void updateDragged(float dt, const FingerInput::DraggedParam& param, engine::Vector2 src,
                               engine::Vector2 dst);
    virtual void updatePinched(float dt, const FingerInput::PinchedParam& param, float srcX, float dstX);
    virtual void updateTapped(float dt, const FingerInput::TappedParam& param);

    float marginTop_ = 0, marginBottom_ = 0; // behind the last entry, before the first one
    std::unique_ptr<Range> rangeMovable_ = Range::create(0, 0, 0, 0, 0.5f, 1);
    bool isHoldingNow_ = false;
    float scale_ = 1;
    FingerInput fInput_{true};
    ::UI::RectTransTransformer transformer_{nullptr};
    std::shared_ptr<InnerElemData> holdingElemData_;

private:
    struct Layout;
    Layout layout() const;
    int columns() const;
    void renumber(int from);
    bool isHeld() const { return !isDestroyed() && isHoldingNow_; }
    InnerElemData* elemDataAt(engine::Vector2 local) const;        // in the rectangle's own space
    InnerElemData* elemDataIn(float position, float across) const; // of those that are shown
    void endHold();
    void fitToSize();
    void move(float dt);
    void followWheel(float dt);
    void stopWheel();
    float scalingProcess(float scale, float srcX, float dstX);
    void handOver(HolderBase& next, bool zoomIn);
    bool isMouseOnBar(engine::Vector2 local) const;
    float shiftByBar(float way);
    void initializeElement(ElemBaseInnerTrick& elem);

    std::vector<std::shared_ptr<InnerElemData>> records_;
    std::vector<std::shared_ptr<InnerElemData>> shown_; // in the order of the list
    engine::Vector2 size_;                              // that the range was made for
    uint32_t changes_ = 0;                              // of the records or of which are shown
    std::optional<ElemPool> elemObjPool_;
    PMath::SmoothLinedSamplerFloat speedSampler_{5};
    float wheelWay_ = 0, wheelTime_ = 0; // that are left of what the wheel has asked for
    std::optional<float> pulledByBar_;   // to that place
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInChkr_;
    engine::Ref<HolderBase> holderChainNext_, holderChainPrev_;
    bool isFirstUpd_ = true, isInitialized_ = false;
};

// `Core` holds what a kind of list does whatever it shows; these two only know the type.
template <class T, class Core = ElemBaseInnerTrick>
class ElementBase : public Core {
public:
    std::shared_ptr<T> Info() const { return std::static_pointer_cast<T>(this->elemInfo()); }
};

template <class T, class Core = HolderBase>
class HolderBaseT : public Core {
public:
    using Info = std::shared_ptr<T>;
    void pushFront(const Info& info) { this->pushAfterCore(nullptr, info); }
    void pushBack(const Info& info) { this->pushAfterCore(this->lastElemData(), info); }
    InnerElemData* pushAfter(InnerElemData* before, const Info& info) { return this->pushAfterCore(before, info); }
    void remove(const Info& info) { Core::remove(info.get()); }
    std::vector<Info> Elements() const {
        std::vector<Info> all;
        for (InnerElemData* each = this->firstElemData(); each; each = each->NextElem()) all.push_back(infoOf(each));
        return all;
    }
    ElemBaseInnerTrick* getElemObj(const Info& info) const { // null while it isn't shown
        InnerElemData* found = this->findElemData(info.get());
        return found && found->IsVisible() ? found->ElemObj() : nullptr;
    }
    static Info infoOf(const InnerElemData* elem) { return elem ? elem->template InfoAs<T>() : nullptr; }

protected:
    using Core::remove;
};

// Shows where the view stands. The value is 1 at the start of the list and 0 at its end.
class ScrollbarBase : public ComponentEx {
public:
    virtual float Value() const = 0;
    virtual engine::Object* Handle() const = 0; // may be none
    virtual float HandleSize() const = 0;
    virtual void setValue(float value) = 0;
    virtual void setHandleSize(float size) = 0;
};

}
