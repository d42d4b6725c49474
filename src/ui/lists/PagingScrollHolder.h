#pragma once
#include "gfx/textures/ImageWithTexCluster.h"
#include "ui/lists/FastScrollHolder.h"

// A list whose entries are pages as large as the view. It comes to rest on whole ones.
namespace Sub::UI::PagingScrollHolder {

using FastScrollHolder::Entry;
using FastScrollHolder::InnerElemData;
using InputSystem::FingerInput;

struct ElementInfoBase {
    virtual ~ElementInfoBase() = default;
    virtual std::string SpriteName() const = 0; // of the page's picture; may be empty
    virtual std::string SpriteABName() const { return ""; }
};

class ElementCore : public FastScrollHolder::ElemBaseInnerTrick {
public:
    virtual void setVisibleImage(bool visible);
    virtual void firstInitialize(TexClusterForImage::ManagerRoot* manager);
    void fields(engine::Fields& f) override;

protected:
    void reset(FastScrollHolder::HolderBase& parent, const Entry& info) override;
    void onFreed() override;
    virtual std::shared_ptr<ElementInfoBase> pageInfo() const = 0;

    engine::Ref<TexClusterForImage::ImageWithTexCluster> artImage_; // may be missing
};

class HolderCore : public FastScrollHolder::HolderBase {
public:
    static constexpr float SNAP_TIME_LENGTH = 0.8f, SNAP_TRIGGER_SPEED = 600, SNAP_SPEED_RATE = 0.2f, HUGE_SIZE = 10000;

    PivotType Pivot() const override { return PivotType::Bottom; }
    BlanckElementAlignType BlankElementAlign() const override { return BlanckElementAlignType::TopXTopY; }
    float MinLineCount() const override { return 9999; }
    float DefaultElementWidth() const override { return elemWidthCache_; }
    float AdditionalOffsetPos() const override { return additionalOffsetPos_; }
    FastScrollHolder::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    FastScrollHolder::ElemBaseInnerTrick* ElemObjTemplate() const override { return elementTemplate_; }

    bool IsAlreadySetup() const { return texClusterManager_ != nullptr; }
    bool VisibleImage() const { return visibleImage_; }
    void setVisibleImage(bool visible); // pictures are loaded only while they are wanted
    int CurrentPageIndex() const;       // the nearest one
    void snapNext(bool loop);
    void snapPrev(bool loop);
    void resetViewPos(float posRate) override;
    void beginFadeIn(float posLength, float timeLength); // the pages slide in from there

    void started() override;
    void eachUpdate() override;
    void scroll(engine::PointerEvent& event) override; // a notch turns a page
    void fields(engine::Fields& f) override;

protected:
    void setupPages(TexClusterForImage::ManagerRoot* manager, ElementCore* elementTemplate);
    virtual void onFocusChanged(InnerElemData& from, InnerElemData& to);
    virtual void tellHoldingBegin(const Entry&) {}
    virtual bool takesShortTaps() const { return false; }
    virtual void tellShortTapped(const Entry&) {}

    FastScrollHolder::ElemBaseInnerTrick* allocElemObj(const Entry& info) override;
    void elementFirstInitializerBody(FastScrollHolder::ElemBaseInnerTrick& elem) override;
    void recalcRangeMovableRange(bool forceKeepPosRate) override;
    void resetScrollbarWidth() override;
    void onHoldingBegin(InnerElemData* elem) override;
    void onTapped(const FingerInput::TappedParam& param, InnerElemData* elem) override;

    std::string pagingSEName_;

private:
    static constexpr int Idle = -2, Released = -1; // from 0 on: the page it goes to
    bool measure();                                // answers whether the pages have another length now
    void fit(FastScrollHolder::ElemBaseInnerTrick& elem);
    int pageAt(float position) const;
    void snapTo(int index);
    void updateSnapState();
    void slideIn();

    engine::Ref<FastScrollHolder::ScrollbarBase> scrollbar_;
    bool visibleImage_ = false;
    TexClusterForImage::ManagerRoot* texClusterManager_ = nullptr; // the game's; it outlives the pages
    engine::Ref<ElementCore> elementTemplate_;
    float additionalOffsetPos_ = 0, fadeInLength_ = 0, fadeInTime_ = 0, fadeInElapsed_ = 0;
    float elemWidthCache_ = HUGE_SIZE, presetViewPos_ = 0;
    int snapTgtIndex_ = Idle;
    float snapTimecount_ = 0, snapSrcPos_ = 0;
    float notch_ = 0; // the part of one that the wheel has turned
};

// T derives from ElementInfoBase.
template <class T>
class ElementBase : public FastScrollHolder::ElementBase<T, ElementCore> {
protected:
    std::shared_ptr<ElementInfoBase> pageInfo() const override { return this->Info(); }
};

template <class T>
class HolderBase : public FastScrollHolder::HolderBaseT<T, HolderCore> {
public:
    using Info = std::shared_ptr<T>;
    using Told = std::function<void(const Info&)>;

    // Before pages are pushed.
    void setupCore(TexClusterForImage::ManagerRoot* manager, ElementCore* elementTemplate,
                   Told onHoldingBegin = nullptr, Told onShortTapped = nullptr) {
        this->setupPages(manager, elementTemplate);
        onHoldingBegin_ = std::move(onHoldingBegin);
        onShortTapped_ = std::move(onShortTapped);
    }
    Info CurrentPageInfo() const { return this->infoOf(this->elemDataAt(this->CurrentPageIndex())); }

protected:
    void tellHoldingBegin(const Entry& info) override {
        if (onHoldingBegin_) onHoldingBegin_(std::static_pointer_cast<T>(info));
    }
    bool takesShortTaps() const override { return bool(onShortTapped_); }
    void tellShortTapped(const Entry& info) override { onShortTapped_(std::static_pointer_cast<T>(info)); }

private:
    Told onHoldingBegin_, onShortTapped_;
};

}
