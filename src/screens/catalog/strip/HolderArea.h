#pragma once
#include "screens/catalog/CatalogSortList.h"
#include "screens/catalog/strip/StripHolder.h"
#include "ui/pages/InPageBlockBase.h"

namespace Common::CatalogHolder {
class ScrollHoldersRootHandler;
}

namespace Common::UI::BtmCatHolder {

// One tab's list: icons, icons in folders, or special skills. Two of them take turns, so that one goes while the other
// comes.
class HolderArea : public PageLayout::InPageBlockBase {
public:
    using Category = CatalogTableAccessor::Category;
    using Info = std::shared_ptr<Holder::ElemInfo>;
    using TexManager = PageLayout::BaseHolders::TexManager;
    enum class Mode { Normal, WithFolder, Skill };
    struct Division { // which of the list's looks, and how large
        int holderIdx = 1;
        float scale = 1;
    };

    void setup(TexManager* texMngr, std::function<void(const Info&)> onSelected);
    void show(bool isImmediate, bool fadeDirSign, std::vector<Info> elemInfos, Category category,
              std::optional<Division> division);
    void refresh(const std::shared_ptr<SortFilterWin::SortSetting>& newSort,
                 const std::shared_ptr<SortFilterWin::FilterSetting>& newFilter); // keeps the order for next time
    // What is kept for such a list; null, and reported, for a category without.
    std::unique_ptr<SortFilterWin::SaveData> createSortSaveData(Category category) const;
    void resetFilterSetting(); // characters and pieces are all seen again
    std::string getOrderLabel() const;
    Division ScaleIdx() const;
    const std::vector<Info>& ElemInfos() const { return elemInfos_; }
    void fields(engine::Fields& f) override;

protected:
    float FadeInLength() const override { return 125; }
    float FadeOutLength() const override { return 125; }
    float FadeInTimeLength() const override { return 0.37f; }
    float FadeOutTimeLength() const override { return 0.37f; }

private:
    CatalogHolder::ScrollHoldersRootHandler* current() const;
    void fill(const SortFilterWin::FilterSetting* filter);

    engine::Ref<CatalogHolder::ScrollHoldersRootHandler> holderNml_, holderFld_;
    engine::Ref<Holder::SkillHolder> holderSkl_;
    engine::Ref<engine::Object> emptyLabel_;
    std::vector<Info> elemInfos_;
    bool isInitialized_ = false;
    SortFilterWin::SortList sortList_;
    std::unique_ptr<SortFilterWin::SaveData> sortSaveData_;
    Mode curMode_ = Mode::Normal;
};

}
