/*
 * Opens one sub page at a time and steps back through a history of their types. showPageCore hides
 * the current page, then waits for the preload answer, the prefab and the end of the old page
 * before open instantiates the new one; failures there end in giveUp. backOneSubPage shortens the
 * history and runs the process for the type that is now last. Both directions share fadeDir_: true
 * lets a show add to the history, false marks it as a step back.
 */
#include "ui/pages/SubPageRoot.h"
#include "app/GameRestarter.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "engine/ClassInfo.h"
#include "engine/Report.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/PageBase.h"
#include "ui/pages/PageFooter.h"
#include "ui/pages/VexilHeader.h"

namespace Common::PageLayout {

using Diagnostics::Error;
using engine::Object;
using engine::Ref;
using engine::Stream;
using engine::Unit;

void SubPageRootBase::fields(engine::Fields& f) { f("footer_", footer_); }

void SubPageRootBase::destroyed() { subpageLoadingHandle_ = nullptr; }

Pages::PageBase* SubPageRootBase::ParentPage() const { return parentPage_; }

void SubPageRootBase::setupCore(Pages::PageBase& parentPage, TexManager* texManager, PageFooter* footer) {
    texManager_ = texManager;
    parentPage_ = &parentPage;
    if (footer) {
        if (footer_) Error::warn("");
        footer_ = footer;
    }
    engine::Ref<SubPageRootBase> self = this; // the footer may be somebody else's
    // While a sub page loads, currentSubPage_ is null, so the button then steps back by itself,
    // which also clears the loading handle.
    auto onBack = [self] {
        if (!self) return;
        if (self->currentSubPage_)
            self->currentSubPage_->onTappedBackBtn();
        else
            self->backOneSubPage(1);
    };
    if (footer_) return footer_->setup(onBack);
    // The default footer may arrive after FooterVis was called, so the remembered footerVis_ is
    // applied to it.
    PageFooter::createDefault(transform(), onBack, [this](PageFooter& created) {
        footer_ = &created;
        if (!footerVis_) created.setVisImmediate(false);
    });
}

void SubPageRootBase::FooterVis(bool visible) {
    footerVis_ = visible;
    if (footer_) footer_->visible = visible;
}

// Includes the type itself and cuts at its first place: [A, B, C] up to B gives [A, B].
SubPageRootBase::SubPageTypes SubPageRootBase::upTo(const SubPageTypes& history, SubPageType type) {
    auto it = std::find(history.begin(), history.end(), type);
    return it == history.end() ? SubPageTypes() : SubPageTypes(history.begin(), it + 1);
}

// --- to another page

void SubPageRootBase::showPageCore(Show show) {
    if (isDestroyed()) return Error::stop("");
    // Copied because the member goes back to true before the page opens. hideCurrentSubPage still
    // needs the old value for its direction, so the reset stands after that call.
    const bool fadeDir = fadeDir_;
    if (fadeDir) subpageHistory_.push_back(show.type);
    hideCurrentSubPage(!show.withFade);
    fadeDir_ = true;
    if (subpageLoadingHandle_) return Error::stop("");

    SubPageStatics& statics = *SubPageStatics::of(show.type);
    Stream<SubPageStatics::PreLoaded> answer = statics.preLoad(show.loadPrm.get());
    const std::string prefabName = statics.PrefabName();
    if (prefabName.empty()) return Error::stop("サブページのプレファブ名が未設定");
    if (const std::string bgm = statics.BgmName(); !bgm.empty()) SubPageBase::playBgmWithFade(bgm);
    if (auto header = VexilHeader::Root::Instance()) header->setTitle(statics.Title());

    // A prefab that failed to load is kept as null, so the next show of the type tries again.
    Ref<SubPageBase>& known = subPagePrefabs_[show.type];
    Stream<Ref<SubPageBase>> prefab = known ? engine::oneFrame().map([page = known](Unit) { return page; })
                                            : SceneResources::loadAsync<Object>(prefabName)
                                                  .value_or(Stream<Ref<Object>>::value(nullptr))
                                                  .map([this, type = show.type](const Ref<Object>& loaded) {
                                                      return subPagePrefabs_[type] =
                                                                 loaded ? loaded->get<SubPageBase>() : nullptr;
                                                  });
    // hideCurrentSubPage has moved the old page to lastSubPage_; the ref becomes empty when that
    // page is gone, and only then may the new one open.
    Stream<Unit> isLastGone = engine::untilTrue([this] { return !lastSubPage_; });

    engine::track<std::tuple<SubPageStatics::PreLoaded, Ref<SubPageBase>, Unit>>(
        subpageLoadingHandle_, engine::whenAll(answer, prefab, isLastGone).bindTo(*this),
        [this, show, fadeDir, prefabName](const auto& all) {
            const auto& [result, page, gone] = all;
            subpageLoadingHandle_ = nullptr;
            if (page && result) return open(show, *page, result.get(), fadeDir);
            giveUp(std::make_exception_ptr(std::runtime_error(page ? "the sub page " + prefabName + " got no answer"
                                                                   : "there is no sub page " + prefabName)));
        },
        [this](std::exception_ptr error) { giveUp(error); });
}

void SubPageRootBase::open(const Show& show, SubPageBase& prefab, const void* preLoaded, bool fadeDir) {
    SubPageBase* page = engine::instantiate(&prefab, transform());
    currentSubPage_ = page;
    page->texManager_ = texManager_;
    page->show(*this, !show.withFade, fadeDir, [this] { backOneSubPage(1); });
    try {
        if (show.onSetup) show.onSetup(*page, preLoaded);
        if (show.onLoaded) show.onLoaded();
    } catch (...) {
        giveUp(std::current_exception());
    }
}

// Nobody may be left before a covered screen. One that can be seen has a way back.
void SubPageRootBase::giveUp(std::exception_ptr error) {
    subpageLoadingHandle_ = nullptr;
    engine::report(error, "opening a sub page");
    auto* fader = UniversalFader::TransitionFade::Instance().Fader();
    if (fader && fader->CurrentTarget()) ServiceLocator<GameRestarter>::Instance()->notifyForce("");
}

void SubPageRootBase::hideCurrentSubPage(bool isImmediate) {
    // lastSubPage_ holds a single page, so one that is still fading out is hidden at once before
    // its place is taken.
    if (lastSubPage_) lastSubPage_->hide(true, true);
    if (currentSubPage_) currentSubPage_->hide(isImmediate, fadeDir_);
    subpageLoadingHandle_ = nullptr;
    lastSubPage_ = currentSubPage_;
    currentSubPage_ = nullptr;
}

// --- and back

void SubPageRootBase::backOneSubPage(int backDepth) {
    // A depth beyond the history empties it and a negative one counts as 0: from [A, B, C], 1
    // leaves [A, B] and 5 leaves nothing. The size never grows here; typeid(void) is passed
    // because type_index has no default constructor.
    subpageHistory_.resize(subpageHistory_.size() - std::min(size_t(std::max(backDepth, 0)), subpageHistory_.size()),
                           typeid(void));
    subpageLoadingHandle_ = nullptr;
    fadeDir_ = false;
    if (subpageHistory_.empty()) {
        hideCurrentSubPage(false);
        if (auto leave = BackFirstPageProcess()) leave();
        return;
    }
    const BackProcesses processes = BackSubPageProcesses();
    auto it = processes.find(subpageHistory_.back());
    if (it == processes.end() || !it->second)
        return Error::stop("BackSubPageProcesses has no way back to " +
                           engine::ClassInfo::nameOf(subpageHistory_.back()));
    // The process may destroy this root, hence the ref. showPageCore sets fadeDir_ to true, so
    // false afterwards means that nothing was shown; each further call drops one more entry, which
    // ends the recursion at an empty history.
    const Ref<SubPageRootBase> self(this);
    it->second();
    if (self && !fadeDir_) backOneSubPage(1); // it has closed meanwhile, and shows nothing: past it
}

void SubPageRootBase::markForceReload(bool includeCurrentPage) {
    for (const SubPageType& type : subpageHistory_) {
        // Compared by type, not by place: with [A, B, A] and the current page left out, only B is
        // marked.
        if (!includeCurrentPage && type == subpageHistory_.back()) continue;
        if (SubPageStatics* statics = SubPageStatics::of(type)) statics->markForceReload();
    }
}

}
