/*
 * Declares the root that owns the header, footer and law button shared by the gacha sub pages and
 * switches between those pages. The show methods open a page, the private ones carry a draw from
 * the question to the way back, and the gacha data itself stays with the parent page's
 * GachaManager.
 */
#pragma once
#include "screens/gacha/GachaManager.h"
#include "ui/pages/OpenParams.h"
#include "ui/pages/SubPageRoot.h"

namespace Common::PageLayout {
class FadingButtonRoot;
}

namespace Pages::Frame::GachaTop {

class MainPage;
namespace Header {
class Root;
}

// The way of a draw: the list, a gacha, the question, the movie, and back.
class SubPageRoot : public Common::PageLayout::SubPageRootBaseT<SubPageRoot> {
public:
    enum class FirstPageType { Menu, GachaView };
    using FirstPageBackType = GachaTop::FirstPageBackType;
    using CostType = GachaManager::CostType;

    // Its footer lies over a background of its own.
    struct FooterInfo {
        engine::Ref<engine::Object> bgRoot_;
        engine::Ref<Common::PageLayout::PageFooter> body_;
        void setVis(bool visible, bool isImmediate);
        void fields(engine::Fields& f);
    };

    // Comes first: it sets up the header, gives the law button its handler, stores the way back
    // and opens the first page.
    void setup(MainPage& parentPage, FirstPageType firstPageType, const MainPageOpenParam& param,
               TexManager* texManager);
    void showMenu(bool isFirstPage);
    void showGachaView(base::Hash gachaId, bool isFirstPage);
    // Expects a covered screen, as it opens without a fade of its own.
    void showMovie();

    // A parent of another type is an error, not a null to test for.
    MainPage* ParentPage() const;
    const std::shared_ptr<GachaManager>& GachaMngr() const;
    void setHeaderEntryInfo(const GachaManager::EntryPtr& info);
    void setHeaderRankGaugeShowTarget(bool isShowLatestRank);
    void FooterVis(bool visible) override { footerInfo_.setVis(visible, false); }
    bool FooterVis() const override { return SubPageRootBase::FooterVis(); }

    std::function<void()> BackFirstPageProcess() override { return backFirstPageProc_; }
    BackProcesses BackSubPageProcesses() override;
    void update() override;
    void fields(engine::Fields& f) override;

private:
    void openGahaConfirmWindow(CostType costType, bool isBulk, const std::string& msgFormatId);
    bool canPay(CostType costType, bool isBulk); // else it tells what is missing
    void play(CostType costType, bool isBulk);
    void onMovieBack();
    void onMovieRetry();

    engine::Ref<Header::Root> header_;
    FooterInfo footerInfo_;
    engine::Ref<Common::PageLayout::FadingButtonRoot> lawBtn_;
    // Set by setup() and empty until then.
    std::function<void()> backFirstPageProc_;
};

}
