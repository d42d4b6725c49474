/*
 * Declares a text page and the scrolling list it is built on. Novel passes ElemInfo records to its
 * ScrollHolder, which shows them through Elem objects, and it asks the holder whether writing is
 * still going on. The records outlast the objects: a paragraph may have no Elem while it is out of
 * view, so code that wants one must allow for null.
 */
#pragma once
#include "scenario/view/ProgressIcon.h"
#include "scenario/view/TextSystem.h"
#include "ui/lists/FastScrollHolder.h"

namespace engine {
class TextAnimator;
}

namespace Scenario {
class RubyableText;
}

namespace Scenario::TextSystem {

namespace NovelHolder {

namespace Lists = Sub::UI::FastScrollHolder;

struct ElemInfo {
    int id; // how many there were before it
    std::string msg;
    float msgSpeed; // characters a second; 0: as before
};

// A paragraph. The newest is written, the others are dim.
class Elem : public Lists::ElementBase<ElemInfo> {
public:
    void playFade(bool force); // forced: it is an older one, and at its end
    // Ends the writing with all letters shown; forced, it also sets the dim alpha at once.
    void finish(bool force);
    void playEscapement();
    // Only the writing counts: a paragraph that is still fading doesn't hold up the page.
    bool isPlaying() const { return writing_.isRunning(); }
    // pIcon_ must be set, as it is dereferenced unchecked, although the icons within it may be
    // missing.
    NextIcons& marks() const;
    void fields(engine::Fields& f) override;

protected:
    void reset(Lists::HolderBase& parent, const Lists::Entry& info) override;
    void onFreed() override;

private:
    engine::Routine fade();
    engine::Routine write(float seconds);

    engine::Ref<engine::RectTransform> root_;
    engine::Ref<RubyableText> text_;
    engine::Ref<engine::TextAnimator> animator_;
    engine::Ref<engine::CanvasGroup> rootCG_;
    // A record with a positive msgSpeed overwrites animCharPerSec_, and the value then stays with
    // the object.
    float animCharPerSec_ = 10, fadeAlphaSec_ = 1, fadeAlphaMin_ = 0.5f, widthMargin_ = 20;
    engine::Ref<ProgressIcon> pIcon_;
    // Kept so that a new start can stop the former run; two at once would both set the same alpha
    // or progress.
    engine::Run fading_, writing_;
};

// Always on its way to its end.
class ScrollHolder : public Lists::HolderBaseT<ElemInfo> {
public:
    static constexpr float SCROLL_SEC = 0.25f;

    void pushBack(const Info& info);
    // With "at least" instead of "equal", this also holds for a paragraph that newest() doesn't
    // find in the list yet.
    bool isCurrentElem(int id) const { return id >= newest(); }
    bool isPlaying() const;
    void forceFinish() const;
    Elem* lastElem() const; // null while it isn't in view

    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Vertical; }
    PivotType Pivot() const override { return PivotType::Bottom; }
    BlanckElementAlignType BlankElementAlign() const override { return BlanckElementAlignType::TopXTopY; }
    Lists::ScrollbarBase* Scrollbar() const override { return nullptr; }
    Lists::ElemBaseInnerTrick* ElemObjTemplate() const override { return elem_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    int newest() const;

    engine::Ref<Elem> elem_;
    // The time of the scroll's easing, from 0 to 1 within SCROLL_SEC and then from 0 again.
    float scrollValue_ = 0;
};

}

// A page of a book, paragraph by paragraph. A tap writes the newest out.
class Novel : public Base {
public:
    void setMessageSetting(const MessageSetting& setting) override;
    void addMsg(base::Hash id, const std::string& msg) override;
    void addStamp(base::Hash id, const std::string& stamp, engine::Vector2 size) override;
    void clear() override { holder_->removeAll(); }
    void remove(int index) override;
    void removeLast() override { remove(holder_->ElemNum() - 1); }
    bool isVisAnim() const override { return holder_->isPlaying(); }
    // The same step that a short tap triggers in eachUpdate().
    void endVisAnim() override { holder_->forceFinish(); }
    void setInputEnabled(bool enabled) override;
    void rateProgress(float rate) override;
    void showProgress(bool isShown, bool isAuto) override;
    void resetProgress() override;

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<NovelHolder::ScrollHolder> holder_;
    InputSystem::FingerInput fInput_{true};
    // Copied into the records made from now on; paragraphs already on the page keep their own
    // speed.
    float messageSpeed_ = 1;
};

}
