#pragma once
#include "screens/catalog/CatalogElem.h"
#include "ui/lists/OrderAllocScrollHolder.h"

namespace Common::CatalogHolder {

// A list of the catalog that is one grid: icons, or panels with figures while few stand in a line. A tap tells the
// page; holding an entry shows its details.
class ScrollHolder_Old : public PageLayout::BaseHolders::OrderAllocScrollHolder<ElemInfo>, public ListLook {
public:
    using Base = PageLayout::BaseHolders::OrderAllocScrollHolder<ElemInfo>;
    using ShowMode = CatalogHolder::ShowMode;
    static constexpr float SPL_MODE_ELEM_W = 132, DTL_MODE_ELEM_W = 68;

    void setup(TexManager* texMngr, std::function<void(const Info&)> onTapped);

    void push(const Info& info); // behind all that have no greater priority: the other way round than ScrollHolders
    void push(const Info& info, bool isAsc, const SortFunc& sort); // before the first one that it comes before
    void pushAll(const std::vector<Info>& infos);                  // in the order in which they are to be seen
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    void refreshParam(); // of what can be seen

    ShowMode CurShowMode() const override { return curShowMode_; }
    bool ShowNewMark() const override { return showNewMark_; }
    bool FadeEdge() const override { return fadeEdge_; }
    CatalogHolder::ElemAttachment* ElemAttachment() const override { return elemAtc_; }
    virtual bool IsEnableToPush() const { return true; }
    float DefaultElementWidth() const override {
        return curShowMode_ == ShowMode::Simple ? SPL_MODE_ELEM_W : DTL_MODE_ELEM_W;
    }
    float getElemWidth(const Entry&) const override { return DefaultElementWidth(); }
    PageLayout::BaseHolders::ScrollbarBase* Scrollbar() const override { return scrollbar_; }
    bool IsToggleVisScrollbarHandleOnly() const override { return isToggleVisScrollbarHandleOnly_; }
    std::string SaveName() const override { return saveName_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   PageLayout::BaseHolders::InnerElemData* elem) override;
    void showElemDetailWin(PageLayout::BaseHolders::InnerElemData* elem);

private:
    engine::Ref<Elem> elementTmpl_;
    bool showNewMark_ = true;
    engine::Ref<CatalogHolder::ElemAttachment> elemAtc_;
    float defaultScale_ = 1;
    int defaultLC_ = 5, maxLC_ = 7, detailModeMaxLC_ = 2;
    bool fadeEdge_ = false;
    engine::Ref<PageLayout::BaseHolders::ScrollbarBase> scrollbar_;
    bool isToggleVisScrollbarHandleOnly_ = true;
    std::string saveName_;
    ShowMode curShowMode_ = ShowMode::Simple;
    TexManager* texMngr_ = nullptr;
};

}
