#pragma once
#include "ui/pages/SubPage.h"
#include <unordered_map>

namespace Pages {
class PageBase;
}

namespace Common::PageLayout {

class PageFooter;

// Shows the sub pages of a page, one at a time, and knows the way back. A page of its own derives from
// SubPageRootBaseT, and has a function for each of its sub pages that calls `showPage` of that class.
class SubPageRootBase : public ComponentEx {
public:
    using SubPageType = std::type_index; // typeid(StoryTop::Main)
    using SubPageTypes = std::vector<SubPageType>;
    using BackProcesses = std::unordered_map<SubPageType, std::function<void()>>;
    using TexManager = SubPageBase::TexManager;

    // Without a footer, and without one in the template, the default one comes.
    void setupCore(Pages::PageBase& parentPage, TexManager* texManager, PageFooter* footer = nullptr);
    Pages::PageBase* ParentPage() const;
    virtual bool FooterVis() const { return footerVis_; }
    virtual void FooterVis(bool visible);

    void backOneSubPage(int backDepth = 1);
    virtual void hideCurrentSubPage(bool isImmediate);
    void markForceReload(bool includeCurrentPage); // for changes that the pages before this one show, too

    // The way back, where a page opens on a sub page that one reaches over others.
    void forceRemakeHistory(SubPageTypes types) { subpageHistory_ = std::move(types); }
    void forceSetBackFade() { fadeDir_ = false; } // the next show is a step back: it adds nothing to the way

    struct Show {
        SubPageType type;
        std::shared_ptr<const void> loadPrm;
        std::function<void(SubPageBase& page, const void* preLoaded)> onSetup;
        std::function<void()> onLoaded;
        bool withFade;
    };
    virtual void showPageCore(Show show);
    virtual std::function<void()> BackFirstPageProcess() = 0; // where the way back ends. None: it does
    virtual BackProcesses BackSubPageProcesses() = 0;         // how each of them is shown again

    virtual void update() {} // each frame
    void eachUpdate() override { update(); }
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    static SubPageTypes upTo(const SubPageTypes& history, SubPageType type); // empty: it isn't in there

    engine::Ref<PageFooter> footer_;
    engine::Ref<SubPageBase> currentSubPage_, lastSubPage_;
    SubPageTypes subpageHistory_; // the last one is shown
    TexManager* texManager_ = nullptr;

private:
    void open(const Show& show, SubPageBase& prefab, const void* preLoaded, bool fadeDir);
    void giveUp(std::exception_ptr error);

    engine::Ref<Pages::PageBase> parentPage_;
    std::unordered_map<SubPageType, engine::Ref<SubPageBase>> subPagePrefabs_;
    engine::Serial subpageLoadingHandle_;
    bool fadeDir_ = true, footerVis_ = true;
};

// Remembers the way back when the page is gone: after a battle the player goes on where she was.
template <class Impl>
class SubPageRootBaseT : public SubPageRootBase {
public:
    template <class Page>
    static bool isLastOpened() {
        return !takeLastHistory(typeid(Page)).empty();
    }
    static SubPageTypes takeLastHistory(SubPageType type) { return upTo(historyCache_g, type); }
    void recycleAndRemakeHistory(SubPageTypes types) {
        SubPageTypes last = types.empty() ? SubPageTypes() : takeLastHistory(types.back());
        forceRemakeHistory(last.empty() ? std::move(types) : std::move(last));
    }
    void destroyed() override {
        historyCache_g = subpageHistory_;
        SubPageRootBase::destroyed();
    }

private:
    static inline SubPageTypes historyCache_g;
};

template <class Impl, class PreSetupPrm, class PreLoadPrm, class Core>
void SubPageBaseT<Impl, PreSetupPrm, PreLoadPrm, Core>::showPage(SubPageRootBase& parent, Show show) {
    parent.showPageCore({typeid(Impl), std::make_shared<const PreSetupPrm>(std::move(show.loadPrm)),
                         [onSetup = std::move(show.onSetup)](SubPageBase& page, [[maybe_unused]] const void* result) {
                             if (!onSetup) return;
                             if constexpr (AsksNothing)
                                 onSetup(static_cast<Impl&>(page));
                             else
                                 onSetup(static_cast<Impl&>(page), *static_cast<const PreLoadPrm*>(result));
                         },
                         std::move(show.onLoaded), show.withFade});
}

}
