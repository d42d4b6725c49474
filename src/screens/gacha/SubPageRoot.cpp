/*
 * Leads the player through a draw and keeps the header, the footer and the law button in step with
 * the open sub page. A choice in the menu opens the gacha view, whose buttons lead to
 * openGahaConfirmWindow(); its checks passed and the window confirmed, play() covers the screen,
 * asks GachaManager for the draw and shows the movie. From there onMovieBack() finishes the draw
 * and steps back, while onMovieRetry() draws again with the same payment. Much of this runs in
 * callbacks after fades and requests, so they are tied to the life of this object.
 */
#include "screens/gacha/SubPageRoot.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "screens/gacha/GachaPlayWin.h"
#include "screens/gacha/Header.h"
#include "screens/gacha/MainPage.h"
#include "screens/gacha/SubPageBase.h"
#include "screens/gacha/list/Menu.h"
#include "screens/gacha/movie/Movie.h"
#include "screens/gacha/view/GachaView.h"
#include "screens/shop/GemShopWin.h"
#include "ui/controls/FadingButtonRoot.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/PageFooter.h"
#include "ui/pages/WayBack.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/WebViewManager.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop {

COMPONENT(SubPageRoot)

using base::Hash;
using Diagnostics::Error;
using Sub::UI::SimpleWindow::SimpleDialog;
using Fade = Common::UniversalFader::TransitionFade;
using GachaInfo = GachaManager::GachaInfo;

// The first covers the screen before a movie, the second when the player leaves one.
constexpr base::Hash MovieFade = base::hashName("other_gacha_movie"), SimpleFade = base::hashName("other_gacha_simple");
constexpr float PostProcDelay = 1.5f;

void SubPageRoot::FooterInfo::fields(engine::Fields& f) {
    f("bgRoot_", bgRoot_);
    f("body_", body_);
}

void SubPageRoot::FooterInfo::setVis(bool visible, bool isImmediate) {
    // The cast to void gives both arms of the conditional the same type. The background below has
    // no such choice and switches at once.
    if (body_) isImmediate ? body_->setVisImmediate(visible) : void(body_->visible = visible);
    if (bgRoot_) bgRoot_->setActive(visible);
}

void SubPageRoot::fields(engine::Fields& f) {
    SubPageRootBaseT::fields(f);
    f("header_", header_);
    f("footerInfo_", footerInfo_);
    f("lawBtn_", lawBtn_);
}

MainPage* SubPageRoot::ParentPage() const {
    auto* page = dynamic_cast<MainPage*>(SubPageRootBase::ParentPage());
    if (!page) Error::stop("");
    return page;
}
const std::shared_ptr<GachaManager>& SubPageRoot::GachaMngr() const { return ParentPage()->GachaMngr; }
void SubPageRoot::setHeaderEntryInfo(const GachaManager::EntryPtr& info) { header_->setEntryInfo(info, false); }
void SubPageRoot::setHeaderRankGaugeShowTarget(bool isShowLatestRank) {
    header_->setRankGaugeShowTarget(isShowLatestRank);
}

// Defined here because SubPageBase.h knows SubPageRoot by a forward declaration alone, which is
// not enough for dynamic_cast.
SubPageRoot* SubPages::SubPageCore::Parent() const { return dynamic_cast<SubPageRoot*>(parent_.get()); }

// The header entry is handed over at every update that goes through, so a sub page whose
// HeaderElemInfo() changes need not report it. Where the base update returns false, the header
// stays as it was.
bool SubPages::SubPageCore::update(float dt) {
    if (!SubPageBase::update(dt)) return false;
    if (SubPageRoot* root = Parent()) root->setHeaderEntryInfo(HeaderElemInfo());
    return true;
}

void SubPageRoot::setup(MainPage& parentPage, FirstPageType firstPageType, const MainPageOpenParam& param,
                        TexManager* texManager) {
    setupCore(parentPage, texManager, footerInfo_.body_.get());
    header_->setup(GachaMngr(), texManager);
    // The click handler is given here, and the button put away at once. update() brings it back
    // with reshow(), which takes no handler.
    lawBtn_->show([] { WebView::Manager::create("tos_gacha", nullptr); }, false, true, 0);
    lawBtn_->hide(true, true, 0);

    // The type is copied because param is a reference that may be gone by the time the player goes
    // back. A type other than FestaTop leads home.
    backFirstPageProc_ = [backType = param.backType] {
        if (backType == FirstPageBackType::FestaTop) {
            orHome(FramePageController::transFestaPage({}));
            return;
        }
        if (backType != FirstPageBackType::Home) Error::warn("");
        FramePageController::transHomePage(false);
    };
    if (firstPageType == FirstPageType::GachaView) {
        showGachaView(param.gachaId, true);
        // Coming by way of the menu, the player finds it one step back, although it was not opened
        // here; otherwise the view is the first page of the history.
        if (param.viaMenu)
            forceRemakeHistory({typeid(SubPages::Menu::Main), typeid(SubPages::GachaView::Main)});
        else
            forceRemakeHistory({typeid(SubPages::GachaView::Main)});
    } else {
        if (firstPageType != FirstPageType::Menu) Error::warn("");
        showMenu(true);
        if (firstPageType == FirstPageType::Menu) forceRemakeHistory({typeid(SubPages::Menu::Main)});
    }
    markForceReload(false);
}

SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    // Pages reached by going back are not first pages: they come with a fade and force no reload.
    // The gacha view gets an empty id here instead of a particular gacha.
    return {{typeid(SubPages::Menu::Main), [this] { showMenu(false); }},
            {typeid(SubPages::GachaView::Main), [this] { showGachaView({}, false); }}};
}

// --- the sub pages

void SubPageRoot::showMenu(bool isFirstPage) {
    using SubPages::Menu::Main;
    // Has to precede showPage(): the preloading of the menu skips the manager's setup if there is
    // a current entry and no reload is forced.
    if (isFirstPage) Main::markForceReload();
    Main::showPage(
        *this, {.loadPrm = {GachaMngr()},
                .onSetup =
                    [this](Main& page, const auto&) {
                        page.setup([this](const GachaManager::EntryInfo& entry) { showGachaView(entry.id, false); });
                    },
                .onLoaded = &Fade::openUnivFade,
                .withFade = !isFirstPage});
}

void SubPageRoot::showGachaView(Hash gachaId, bool isFirstPage) {
    using SubPages::GachaView::Main;
    if (isFirstPage) Main::markForceReload();
    Main::showPage(*this, {.loadPrm = {GachaMngr(), gachaId},
                           .onSetup =
                               [this](Main& page, const auto&) {
                                   page.setup(
                                       [this](CostType costType, bool isBulk, const std::string& msgFormatId) {
                                           openGahaConfirmWindow(costType, isBulk, msgFormatId);
                                       },
                                       [this] { backOneSubPage(1); });
                               },
                           .onLoaded = &Fade::openUnivFade,
                           .withFade = !isFirstPage});
}

void SubPageRoot::showMovie() {
    using SubPages::Movie::Main;
    // No fade of its own, since play() and onMovieRetry() have already covered the screen. Header,
    // footer and law button vanish in onSetup, thus still under the cover that onLoaded opens.
    Main::showPage(*this, {.onSetup =
                               [this](Main& page) {
                                   page.setup(GachaMngr(), [this] { onMovieBack(); }, [this] { onMovieRetry(); });
                                   header_->setEntryInfo(nullptr, true);
                                   footerInfo_.setVis(false, true);
                                   lawBtn_->hide(true, true, 0);
                               },
                           .onLoaded = &Fade::openUnivFade,
                           .withFade = false});
}

void SubPageRoot::update() {
    SubPageRootBaseT::update();
    // The base update may leave this without its object, and then nothing below may be touched.
    if (!object()) return;
    if (header_ && header_->IsInitialized()) header_->update(Timer::Statics::fixedDeltaT(2, false));
    auto* view = dynamic_cast<SubPages::GachaView::Main*>(currentSubPage_.get());
    if (!lawBtn_) return;
    // The cast gives null while another sub page is open, which hides the button there too.
    if (view && view->IsNeed2ShowLawBtn)
        lawBtn_->reshow(false, false, 0.2f);
    else
        lawBtn_->hide(false, true, 0);
}

// --- a draw

static void tell(const std::string& text, std::function<void()> onOk = nullptr) {
    // Read before onOk is moved from. A dialog with something to do on OK can't be left by going
    // back, as that would skip the step.
    const bool mayGoBack = !onOk;
    SimpleDialog::tell({.text = text, .mayGoBack = mayGoBack}, std::move(onOk));
}

static void tellLack(Hash ticket) {
    tell(base::format(Configs::getMessageStr("P_GCH_MSG_TOP_LACK_ITEM"), CatalogTableAccessor::nameOf(ticket)));
}

static bool isOpen(const GachaManager::EntryInfo& gacha) {
    // The second of expireAt itself still counts as open.
    if (Timer::ServerClock::CurrentUTS() <= gacha.expireAt) return true;
    tell(Configs::getMessageStr("P_GCH_MSG_TOP_GACHA_TIME_OVER"), [] { FramePageController::transHomePage(false); });
    return false;
}

bool SubPageRoot::canPay(CostType costType, bool isBulk) {
    const auto gacha = GachaMngr()->CurGacha();
    const GachaManager::LotInfo* lot = gacha->getLotInfo(isBulk, costType);
    const auto status = UserStatus::Instance();
    auto refuse = [] {
        Error::warn("invalid cost type");
        return false;
    };
    // Comes before the price, as a promo ticket needs no LotInfo: one of them pays for the draw,
    // and it is looked for among the expiring items alone.
    if (costType == CostType::PromoTicket) {
        if (gacha->promoTktId == Hash()) return refuse();
        if (status->expItemList.getAmount(gacha->promoTktId) > 0) return true;
        tellLack(gacha->promoTktId);
        return false;
    }
    // A missing lot becomes 0 and a way of paying that is not offered is -1, so the next line
    // refuses both, and below it lot is not null.
    const int64_t price = !lot ? 0 : costType == CostType::Gem ? lot->gemCost : lot->tktCost;
    if (price <= 0) return refuse();
    if (costType == CostType::Gem) {
        if (status->resource.Gem() >= price) return true;
        Common::GemShopWin::Body::create(texManager_);
        return false;
    }
    // Both lists count together: 4 in one and 6 in the other meet a price of 10.
    if (status->itemList.getAmount(lot->tktId) + status->expItemList.getAmount(lot->tktId) >= price) return true;
    tellLack(lot->tktId);
    return false;
}

void SubPageRoot::openGahaConfirmWindow(CostType costType, bool isBulk, const std::string& msgFormatId) {
    const auto gacha = GachaMngr()->CurGacha();
    // The order matters: isOpen() and canPay() dereference the gacha, and a closed one should not
    // send the player to the shop.
    if (!gacha || !isOpen(*gacha) || !canPay(costType, isBulk)) return;
    // The window gets the expiry test as well, because time goes on while it is open. The lambda
    // keeps its own copy of the pointer, so it asks about the gacha that was chosen.
    GachaPlayWin::Body::create({GachaMngr(), costType, isBulk, msgFormatId, [gacha] { return isOpen(*gacha); },
                                engine::whileAlive(*this, [this, costType, isBulk] { play(costType, isBulk); })});
}

// Nothing was drawn, so there is nothing to show: the cover goes, and the gachas are loaded anew.
static void tellRefusal(std::function<void()> after) {
    Fade::openUnivFade();
    tell(Configs::getMessageStr("SYSTEM_MSG_COMMON_ERROR"), std::move(after));
}

void SubPageRoot::play(CostType costType, bool isBulk) {
    // The draw is requested once the screen is covered. By then the page may be gone, hence the
    // Ref and its test; the refusal below tests again, since it waits for the player to answer.
    Fade::Instance().fadeOut(MovieFade.value, 0, [self = engine::Ref<SubPageRoot>(this), costType, isBulk] {
        if (!self) return;
        self->GachaMngr()->gachaPlay(costType, isBulk).bindTo(*self).subscribe([self](bool isDrawn) {
            if (isDrawn) return self->showMovie();
            tellRefusal([self] {
                if (!self) return;
                self->markForceReload(true);
                self->backOneSubPage(1);
            });
        });
    });
}

// --- after the movie

void SubPageRoot::onMovieBack() {
    auto mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
    engine::OneShotSubject<engine::Unit> covered;
    Fade::Instance().fadeOut(SimpleFade.value, 0, [covered] {
        covered.next({});
        covered.complete();
    });
    // Read before the post-processing starts, so that the way back depends on the gacha just
    // drawn.
    const bool isTutorial = GachaMngr()->CurGacha()->mode == GachaInfo::Mode::Tutorial;
    auto kept = GachaMngr()->gachaPlayPostProc().delay(PostProcDelay);
    // Both must be through: the cover, so that the change of pages is not seen, and the
    // post-processing, whose answer is held back by PostProcDelay even if it comes at once.
    engine::whenAll(covered.stream(), kept)
        .bindTo(*this)
        .subscribe([this, mark, isTutorial](const std::tuple<engine::Unit, bool>& both) {
            mark->end();
            markForceReload(false);
            // A tutorial draw goes two steps back, past the gacha view; others go one, to the view
            // itself. After a failure this runs once the dialog is answered.
            const auto goBack = engine::whileAlive(*this, [this, isTutorial] { backOneSubPage(isTutorial ? 2 : 1); });
            if (!std::get<bool>(both)) return tellRefusal(goBack);
            // Reserved before going back, so that the view finds it when it opens.
            SubPages::GachaView::Main::reserveShowRankUp();
            goBack();
        });
}

void SubPageRoot::onMovieRetry() {
    auto mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
    Fade::Instance().fadeOut(MovieFade.value, 0, [self = engine::Ref<SubPageRoot>(this), mark] {
        if (!self) return;
        // Taken before gachaPlay(), which is given the cost type and the count of this last draw.
        const auto last = self->GachaMngr()->GachaResult;
        self->GachaMngr()->gachaPlay(last->costType, last->isBulk).bindTo(*self).subscribe([self, mark](bool) {
            mark->end();
            // The finished movie leaves the history before the next one opens; otherwise one step
            // back would meet the old movie, for which BackSubPageProcesses() has no entry.
            self->subpageHistory_.pop_back();
            self->showMovie();
        });
    });
}

}
