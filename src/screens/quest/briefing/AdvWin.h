/*
 * Declares the side panel's list in three layers: ElemInfo is the data of a row, Elem its view,
 * and Body owns the list together with the panel state that outlives each showing.
 */
#pragma once
#include "core/ComponentEx.h"
#include "screens/quest/briefing/SidePanel.h"
#include "ui/lists/ScrollHolder.h"

namespace Common::CatalogName {
class Handler;
}
namespace UI {
class UITextEx;
}

// What raises the result of a festa: its items, and who in the party brings more of them.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::AdvWin {

namespace Holder {

// Data of one row. kind decides how id is shown: as a plain name for Target, as a character name
// with stars for Chara. pts is finished text and is shown unchanged for both.
struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    enum class Kind { Target, Chara };
    ElemInfo(float sortPriority, Kind kind, base::Hash id, std::string pts)
        : sortPriority(sortPriority), kind(kind), id(id), pts(std::move(pts)) {}
    base::Hash CatId() const override { return id; }
    float sortPriority;
    Kind kind;
    base::Hash id;
    std::string pts;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texManager) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    // target_ is active for Target rows only, rarity_ and charaName_ for Chara rows only, and
    // point_ is filled for both.
    engine::Ref<::UI::UITextEx> target_, point_, rarity_;
    engine::Ref<Common::CatalogName::Handler> charaName_;
};

class ScrollHolder
    : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem, Common::PageLayout::BaseHolders::ElementPrefab> {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    // Deleted so that a call through this class doesn't compile; Body adds its entries with
    // push().
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
};

}

class Body : public ComponentEx {
public:
    using List = std::vector<std::shared_ptr<Holder::ElemInfo>>;
    void setup(TexClusterForImage::ManagerRoot* texMngr);
    void resetupList(float viewPos, List list);
    void show();
    void hide();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Holder::ScrollHolder> holder_;
    SidePanel panel_;
    // Kept after the rows are built, because show() fills the holder from it again.
    List list_;
};

}
