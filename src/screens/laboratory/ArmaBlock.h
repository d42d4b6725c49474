#pragma once
#include "screens/catalog/CatalogSortList.h"
#include "screens/catalog/ElemInfo.h"
#include "ui/pages/InPageBlockBase.h"

namespace Common::CatalogHolder {
class ScrollHolder_Old;
}
namespace UserData {
class Arma;
}

namespace Pages::Frame::ArmamentTop::SubPages::ArmamentList {

// A piece in one of the laboratory's lists.
struct ElemInfo : Common::CatalogHolder::ElemInfo {
    using Common::CatalogHolder::ElemInfo::ElemInfo;
    bool isValid = true; // else it is dark
    bool isBase = false; // it is the one that gets better

    bool IsValidIcon() const override { return isValid; }
    std::shared_ptr<UserData::Arma> Piece() const;
    bool isSame(const ElemInfo& other) const; // entries are made anew, pieces stay
};
using ElemPtr = std::shared_ptr<ElemInfo>;

// The player's pieces for one place, in an order and without what is hidden. How they are shown is its page's business.
class ArmaBlock : public Common::PageLayout::InPageBlockBase {
public:
    using Category = CatalogTableAccessor::Category;
    class Owner {
    public:
        virtual ~Owner() = default;
        virtual Category CurTab() const = 0;
        virtual std::string saveName() const = 0; // "LabSale"; the place's name follows
        virtual std::string sortId() const = 0;   // "SORT_LAB_SALE_"
        virtual void prepare(ElemInfo& elem) = 0; // tells whether it can be chosen, and whether it is
        virtual bool isListed(const ElemInfo&) const { return true; }
        virtual void onTapped(const ElemPtr& elem) = 0;
    };

    void setup(Common::PageLayout::BaseHolders::TexManager* texManager, Owner& owner);
    void resetFilterSetting(); // in all places: orders stay
    void show(bool isImmediate, bool fadeDirSign, bool isFiltered);
    void refill(bool isFiltered); // with the pieces as they are now, where the player stands
    std::unique_ptr<Common::SortFilterWin::SaveData> getActiveSortSetting() const;
    std::string getOrderLabel() const;
    void refreshMarks(); // after the page has chosen something
    int GetItemNum() const;
    std::vector<ElemPtr> collect(Category place, bool isFiltered) const; // in the order in which it is shown
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return 125; }
    float FadeOutLength() const override { return 125; }
    float FadeInTimeLength() const override { return 0.37f; }
    float FadeOutTimeLength() const override { return 0.37f; }

private:
    std::unique_ptr<Common::SortFilterWin::SaveData> settingsOf(Category place) const;

    engine::Ref<Common::CatalogHolder::ScrollHolder_Old> catHolder_;
    engine::Ref<engine::Object> nothing_;
    Owner* owner_ = nullptr;
    Common::SortFilterWin::SortList sortList_;
};

}
