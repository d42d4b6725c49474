/*
 * Declares the catalog's chained lists and the parts that set them up. ScrollHolderBase holds what
 * the three looks share: ordered insertion, redrawing visible rows, and answering the base list's
 * questions from its HolderSetup or from the root. ScrollHoldersRoot owns the lists and the record
 * of each folder, and sends every change to all of them. Pages talk to ScrollHoldersRootHandler,
 * which creates the root in setup() and passes calls on, so setup() has to come first.
 */
#pragma once
#include "screens/catalog/CatalogElem.h"
#include "ui/input/FingerInput.h"
#include "ui/lists/OrderAllocScrollHolder.h"

namespace UI {
class UIFlipButton;
}
namespace engine {
class Animator;
}

// Lists of the catalog in up to three looks: panels with figures, icons, and folders, one for each actress. A pinch
// leads from one to the next. A tap tells the page; holding an entry shows its details.
namespace Common::CatalogHolder {

class ScrollHoldersRoot;
using PageLayout::BaseHolders::Holder;
using PageLayout::BaseHolders::InnerElemData;
using PageLayout::BaseHolders::ScrollbarBase;

// How a list is divided: its rows, and how many stand in a line.
template <class ElemT>
struct HolderBodyInfo {
    engine::Ref<ElemT> elemTmpl;
    float defaultScale = 1;
    // Aggregates of this type are filled by position in FoldersHolder::setup() and getSHRHInfo(),
    // so the order of the members matters.
    int defaultLC = 5, maxLC = 6, minLC = 2;
};

// What does not depend on the kind of entries.
struct HolderSetup {
    // The setups name these members with designated initializers, which must follow the order of
    // declaration; moving one here means moving it there.
    TexManager* texMngr = nullptr;
    ScrollHoldersRoot* parent = nullptr; // may be missing
    engine::Ref<ScrollbarBase> scrollbar = {};
    bool isToggleVisScrollbarHandleOnly = true;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInChkr = {};
    // The list that a pinch leads to next; null ends the chain.
    Holder* holderChainNext = nullptr;
    std::string saveName = {}; // empty: how many stand in a line isn't kept
    Holder::ScrollDirectionType scrollDirection = Holder::ScrollDirectionType::Vertical;
    Holder::PivotType pivot = Holder::PivotType::Top;
};

// Several methods are defined in ScrollHolders.cpp and instantiated there for three pairs of
// types. Another pair compiles against this header but needs its own instantiation to link.
template <class InfoT, class ElemT>
class ScrollHolderBase : public PageLayout::BaseHolders::OrderAllocScrollHolder<InfoT>, public ListLook {
public:
    using Base = PageLayout::BaseHolders::OrderAllocScrollHolder<InfoT>;
    using Info = std::shared_ptr<InfoT>;
    using OnTapped = std::function<void(const Info&)>;
    using Sort = std::function<int(const InfoT& a, const InfoT& b, bool isAsc)>;

    // Behind all that are at least as important.
    void push(const Info& info) {
        // The new entry stops before the first one of lower priority: 3 pushed into 5, 3, 1 gives
        // 5, 3, 3, 1, with the new 3 second of the two. isAsc is ignored here.
        push(info, false, [](const InfoT& a, const InfoT& b, bool) { return a.sortPriority > b.sortPriority ? 1 : 0; });
    }
    // Before the first one that it comes before.
    void push(const Info& info, bool isAsc, const Sort& sort) {
        // Walks from the front while sort gives 0 or less, so equal entries keep their order of
        // arrival. This relies on the list being sorted by the same rule already, and takes a step
        // for each entry passed.
        auto* next = this->firstElemData();
        while (next && sort(*info, *Base::infoOf(next), isAsc) <= 0) next = next->NextElem();
        this->pushAfter(next ? next->PrevElem() : this->lastElemData(), info);
    }
    // Appends without sorting or testing isAccepted(); ScrollHoldersRoot filters the entries
    // before it calls this.
    void pushAll(const std::vector<Info>& infos) { // in the order in which they are to be seen
        for (const Info& info : infos) Base::pushBack(info);
    }
    // Hidden from callers so that they can't bypass the order. pushAll() still reaches the base
    // version by its qualified name.
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    void refreshParam(); // of what can be seen

    bool ShowNewMark() const override;
    bool FadeEdge() const override;
    CatalogHolder::ElemAttachment* ElemAttachment() const override;
    float DefaultElementWidth() const override { return elementWidth_; }
    ScrollbarBase* Scrollbar() const override { return setup_.scrollbar; }
    bool IsToggleVisScrollbarHandleOnly() const override { return setup_.isToggleVisScrollbarHandleOnly; }
    std::string SaveName() const override { return setup_.saveName; }
    // Read during setupCore(): false turns the holding mode from Select to NoChange, so a later
    // change of the answer has no effect on it.
    virtual bool IsEnableToPush() const { return true; }

protected:
    void setupCore(const HolderSetup& setup, const HolderBodyInfo<ElemT>& body, OnTapped onTapped, float elementWidth);
    void onHolding(const InputSystem::FingerInput::DraggedParam& param, InnerElemData* elem) override;

    HolderSetup setup_;
    float elementWidth_ = 0;
    // Empty for folders, whose holds then go to the base list.
    OnTapped onHolded_;
};

class ScrollHolderDtl : public ScrollHolderBase<ElemInfo, ElemDtl> {
public:
    void setup(const HolderSetup& setup, const HolderBodyInfo<ElemDtl>& body, OnTapped onTapped, OnTapped onHolded);
};
class ScrollHolderSmpl : public ScrollHolderBase<ElemInfo, ElemSmpl> {
public:
    void setup(const HolderSetup& setup, const HolderBodyInfo<ElemSmpl>& body, OnTapped onTapped, OnTapped onHolded);
};
class ScrollHolderFld : public ScrollHolderBase<ElemInfoFld, ElemFld> {
public:
    void setup(const HolderSetup& setup, const HolderBodyInfo<ElemFld>& body, OnTapped onTapped);
};

// What an open folder holds, in a line over the list.
class FoldersHolder : public ComponentEx {
public:
    using OnTapped = ScrollHolderSmpl::OnTapped;
    // Needed before show() and refreshParam(), as it prepares the inner list that both use.
    void setup(TexManager* texMngr, const engine::Ref<ElemSmpl>& elemTmpl, float defaultScale, OnTapped onTapped,
               OnTapped onHolded, ScrollHoldersRoot* parent);
    void show(const std::vector<std::shared_ptr<ElemInfo>>& infos);
    // Only clears the flag. The entries stay in the inner list until the next show(), and the
    // animator follows on the next update().
    void hide() { visible_ = false; }
    bool IsVisible() const { return visible_; }
    // Called by the root from its eachUpdate(), so a folder without a running root neither closes
    // on a background tap nor animates.
    void update(float dt);
    void refreshParam() { holder_->refreshParam(); }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIGraphicPointerInsideChecker> holderPIC_;
    engine::Ref<ScrollHolderSmpl> holder_;
    engine::Ref<ScrollbarBase> scrollbar_;
    bool isToggleVisScrollbarHandleOnly_ = true;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> bgPIC_;
    engine::Ref<::UI::UIFlipButton> closeBtn_;
    engine::Ref<engine::Animator> anim_;
    bool visible_ = false;
    InputSystem::FingerInput fInput_{false};
};

// Owns up to three lists over the same entries. Which of them exist is settled in setup(), and
// every other method copes with a missing one unless noted below.
class ScrollHoldersRoot : public ComponentEx {
public:
    using Info = std::shared_ptr<ElemInfo>;
    using InfoFld = std::shared_ptr<ElemInfoFld>;
    using OnTapped = ScrollHolderSmpl::OnTapped;
    struct Bodies { // one that is missing takes its list away. Folders need icons
        std::optional<HolderBodyInfo<ElemDtl>> dtl;
        std::optional<HolderBodyInfo<ElemSmpl>> smpl;
        std::optional<HolderBodyInfo<ElemFld>> fld;
    };
    void setup(TexManager* texMngr, const engine::Ref<CatalogHolder::ElemAttachment>& elemAtc, OnTapped onTapped,
               const Bodies& bodies, const std::string& saveName);

    void push(const Info& info);
    void push(const Info& info, bool isAsc, const SortFunc& sort, const SortFldFunc& sortFld);
    // Without sortFld the folders stand by falling sortPriority; isAsc then has no effect.
    void pushAll(const std::vector<Info>& infos, bool isAsc = false, const SortFldFunc& sortFld = nullptr);
    // Finds the entry by pointer, so it needs the object that was pushed.
    void remove(const Info& info);
    void removeAll();
    void refreshParam();

    Holder* ValidHolder() const;
    int ValidHolderIdx() const; // 0 panels, 1 icons, 2 folders
    void setValidHolder(int holderIdx);
    // This and the next two read the list in use without a test, so at least one list must have
    // been left by setup(). resetViewPos() does test.
    float Scale() const { return ValidHolder()->Scale(); }
    void setScale(float scale) { ValidHolder()->setScale(scale); }
    float ViewPos() const { return ValidHolder()->ViewPos(); }
    void resetViewPos(float posRate);
    std::vector<Info> Elements() const;
    int ElemNum() const;

    bool ShowNewMark() const { return showNewMark_; }
    bool FadeEdge() const { return fadeEdge_; }
    CatalogHolder::ElemAttachment* ElemAttachment() const { return elemAtc_; }

    // The window that tells most of an entry. Over the first full-screen window, if there is one.
    static void showElemDetailWin(TexManager* texMngr, const Info& info);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    // One folder: its entries in order of arrival, and the object that stands for it in the folder
    // list. Both hold the same pointer, so a changed IsInParty reaches the listed folder. A record
    // never outlives its last entry.
    struct FldInfoData {
        std::vector<Info> infos;
        InfoFld infoFld;
    };
    // Files the entry under its actress. Null also if there is no folder list.
    InfoFld addToFolder(const Info& info); // null: it was there
    void onFolderTapped(const InfoFld& folder);

    // Null after setup() for each look that was given no body.
    engine::Ref<ScrollHolderDtl> holderDtl_;
    engine::Ref<ScrollHolderSmpl> holderSmpl_;
    engine::Ref<ScrollHolderFld> holderFld_;
    bool showNewMark_ = true, fadeEdge_ = false;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> ptrInChkr_;
    engine::Ref<ScrollbarBase> scrollbar_;
    bool isToggleVisScrollbarHandleOnly_ = true;
    engine::Ref<FoldersHolder> foldersHolder_;
    TexManager* texMngr_ = nullptr;
    engine::Ref<CatalogHolder::ElemAttachment> elemAtc_;
    // Kept for the folder with the empty id, whose tap is passed on as a tap on its entry.
    OnTapped onTapped_;
    // Keyed by actress id, or by the empty hash for entries without an id. It has to change
    // together with holderFld_, or folders would be missing or listed twice.
    std::map<base::Hash, FldInfoData> infosEachFld_;
};

// Stands in a page's template where the list is to be, and tells how it is divided.
class ScrollHoldersRootHandler : public ComponentEx {
public:
    using Info = ScrollHoldersRoot::Info;
    template <class ElemT>
    struct PreHolderBodyInfo {
        bool useThis = false;
        engine::Ref<ElemT> elemTmpl;
        float defaultScale = 1;
        int defaultLC = 5, maxLC = 6, minLC = 2;
        std::optional<HolderBodyInfo<ElemT>> getSHRHInfo() const {
            // An empty result makes the root destroy that list, whatever else is filled in here.
            if (!useThis) return {};
            return HolderBodyInfo<ElemT>{elemTmpl, defaultScale, defaultLC, maxLC, minLC};
        }
        void fields(engine::Fields& f) {
            f("useThis", useThis);
            f("elemTmpl", elemTmpl);
            f("defaultScale", defaultScale);
            f("defaultLC", defaultLC);
            f("maxLC", maxLC);
            f("minLC", minLC);
        }
    };

    // Call once, before anything else: each call creates another root, and the methods below use
    // body_ without a test.
    void setup(TexManager* texMngr, ScrollHoldersRoot::OnTapped onTapped, bool useFolder);
    ScrollHoldersRoot* Body() const { return body_; }

    void push(const Info& info) { body_->push(info); }
    void push(const Info& info, bool isAsc, const SortFunc& sort, const SortFldFunc& sortFld) {
        body_->push(info, isAsc, sort, sortFld);
    }
    void pushAll(const std::vector<Info>& infos, bool isAsc = false, const SortFldFunc& sortFld = nullptr) {
        body_->pushAll(infos, isAsc, sortFld);
    }
    void remove(const Info& info) { body_->remove(info); }
    void removeAll() { body_->removeAll(); }
    void refreshParam() { body_->refreshParam(); }
    void resetViewPos(float posRate) { body_->resetViewPos(posRate); }
    void setValidHolder(int holderIdx) { body_->setValidHolder(holderIdx); }
    void setScale(float scale) { body_->setScale(scale); }
    int ValidHolderIdx() const { return body_->ValidHolderIdx(); }
    float Scale() const { return body_->Scale(); }
    float ViewPos() const { return body_->ViewPos(); }
    std::vector<Info> Elements() const { return body_->Elements(); }
    int ElemNum() const { return body_->ElemNum(); }
    void fields(engine::Fields& f) override;

private:
    // The first is the template, the second the copy that setup() makes; body_ is null until then.
    engine::Ref<ScrollHoldersRoot> bodyTmpl_, body_;
    PreHolderBodyInfo<ElemDtl> holderDtlInfo_;
    PreHolderBodyInfo<ElemSmpl> holderSmplInfo_;
    PreHolderBodyInfo<ElemFld> holderFldInfo_;
    engine::Ref<ElemAttachment> elemAtc_;
    std::string saveName_;
};

}
