/*
 * Builds and lays out the row that shows how many gems and tickets the player holds, and works out
 * which of them a list of gachas costs. makeCosts() gathers the catalog ids, ElemInfo turns an id
 * into its kind and sort priority, and rebuild() makes an Elem for each info, sets it up and
 * places it. From then on eachUpdate() lets the labels follow UserStatus. A rebuilt row starts
 * hidden, so show() has to come after rebuild().
 */
#include "screens/gacha/ResourceBarPack.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "screens/shop/GemShopWin.h"
#include "tables/items/Payment_ElementTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/ResourceBar.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/CountUpFx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::ResourceBar {

COMPONENT(Elem)
COMPONENT(Pack)

using base::Hash;
using Common::ResourceIcon::Static;

// --- one of them

void Elem::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("label_", label_);
    f("buyBtn_", buyBtn_);
    f("detailBtn_", detailBtn_);
    f("withOmkPop_", withOmkPop_);
    f("wWithBtn_", wWithBtn_);
    f("wWithNoBtn_", wWithNoBtn_);
}

// Meant for a freshly made Elem, as rebuild() gives it: the click handlers are added on top of
// what the buttons already have.
void Elem::setup(TexClusterForImage::ManagerRoot* texMngr, const Shown& shown) {
    isGem_ = shown.isGem;
    catId_ = shown.catId;
    bool hasButton = false;
    if (isGem_) {
        icon_->reset(Common::ResourceIcon::Handler::Mode::Gem);
        if (buyBtn_) {
            hasButton = true;
            buyBtn_->onClick.add([texMngr, isSeason = shown.isSeason] {
                isSeason ? Common::GemShopWin::Body::createForSeasonal(texMngr)
                         : Common::GemShopWin::Body::create(texMngr);
            });
        }
        if (detailBtn_) detailBtn_->object()->setActive(false);
    } else {
        icon_->reset(catId_);
        if (buyBtn_) buyBtn_->object()->setActive(false);
        // One ticket of the ExpTicket category is left out, and so gets neither the detail button
        // nor the greater width.
        const bool expires = CatalogTableAccessor::categoryOf(catId_) == CatalogTableAccessor::Category::ExpTicket &&
                             catId_ != base::hashName("ticket_003_01");
        if (detailBtn_) {
            detailBtn_->object()->setActive(expires);
            if (expires) detailBtn_->onClick.add([id = catId_] { Common::ResourceBar::openExpiry(id); });
            hasButton = expires;
        }
    }
    // With the defaults, gems with a buy button are 200 wide and a plain ticket 150. rebuild()
    // measures this width, so it must be set before setup() returns.
    rectTransform()->setWidth(hasButton ? wWithBtn_ : wWithNoBtn_);
    if (withOmkPop_) withOmkPop_->setActive(isGem_ && shown.hasOffer);
    refreshValue(true);
}

void Elem::refreshValue(bool isImmediate) {
    const auto status = UserStatus::Instance();
    // A ticket may lie in either list, so both are added: 3 in one and 2 in the other show as 5.
    label_->setTargetValue(isGem_ ? status->resource.Gem()
                                  : status->itemList.getAmount(catId_) + status->expItemList.getAmount(catId_),
                           isImmediate);
}

// --- the row

Pack::ElemInfo::ElemInfo(Hash id) : isGem(id == Hash() || id == Static::GemCatId()), catId(id) {
    const CatalogTableAccessor::Line* line = isGem ? nullptr : CatalogTableAccessor::lineOf(id);
    // Gems get the greatest float and so end up last, at the right; an id without a catalog line
    // gets 0.
    sortPrio = isGem ? std::numeric_limits<float>::max() : line ? line->sortPriority : 0;
}

void Pack::fields(engine::Fields& f) {
    f("elemTemplate_", elemTemplate_);
    f("fadeInLen_", fadeInLen_);
    f("fadeInTLen_", fadeInTLen_);
    f("fadeOutLen_", fadeOutLen_);
    f("fadeOutTLen_", fadeOutTLen_);
}

std::vector<Pack::ElemInfo> Pack::sort(const std::vector<ElemInfo>& infos) {
    std::vector<ElemInfo> sorted = infos;
    // Ascending, and stable so that equal priorities keep the order in which they were given.
    std::ranges::stable_sort(sorted, {}, &ElemInfo::sortPrio);
    return sorted;
}

static bool hasOfferNow() {
    const auto& products = *Singleton<Payment_ElementTableAccessor>::Instance();
    const base::DateTime now = Timer::ServerClock::CurrentJP();
    auto time = [](std::string_view text) { return Timer::Statics::getJPTimeFromTableStr(text); };
    // A product counts if it has a bonus and is on sale now; both ends of the sale are exclusive.
    return std::ranges::any_of(products.HashKeys(), [&](Hash key) {
        return products.getBonusId(key) != Hash() && time(products.getStartAt(key)) < now &&
               now < time(products.getEndAt(key));
    });
}

void Pack::rebuild(const std::vector<ElemInfo>& infos, TexClusterForImage::ManagerRoot* texMngr, bool isSeason) {
    const bool hasOffer = hasOfferNow();
    for (const auto& elem : elems_) engine::destroyNow(elem->object());
    elems_.clear();
    float width = 0;
    for (const ElemInfo& info : sort(infos)) {
        Elem* elem = engine::instantiate(elemTemplate_.get(), transform());
        elem->object()->setActive(true);
        elem->setup(texMngr, {info.isGem, info.catId, isSeason, hasOffer});
        elems_.push_back(elem);
        width += elem->rectTransform()->size().x;
    }
    // Two elements of 200 and 150 with all pivots at 0.5: the row starts at -175, and they land at
    // -75 and 100.
    float left = -width * elemTemplate_->rectTransform()->pivot().x;
    for (const auto& elem : elems_) {
        const float own = elem->rectTransform()->size().x;
        elem->rectTransform()->setAnchoredPosition({left + own * elem->rectTransform()->pivot().x, 0});
        left += own;
    }
    hide(true, true);
}

void Pack::eachUpdate() {
    FadeIORootBase::eachUpdate();
    for (const auto& elem : elems_) elem->refreshValue(false);
}

// --- what gachas cost

void RootBase::add(std::vector<Hash>& costs, Hash id) {
    if (!std::ranges::count(costs, id)) costs.push_back(id);
}

void RootBase::makeCostsCore(std::vector<Hash>& costs, const GachaManager::EntryInfo& entry) {
    if (const auto* exchange = dynamic_cast<const GachaManager::ExchgrInfo*>(&entry)) {
        for (const GachaManager::Elem& elem : exchange->elems) add(costs, elem.costId);
        return;
    }
    // A cast to a reference: an entry of neither kind throws std::bad_cast.
    const auto& gacha = dynamic_cast<const GachaManager::GachaInfo&>(entry);
    const auto &single = gacha.snglLI, &bulk = gacha.bulkLI;
    // A cost of -1 means that the draw can't be paid that way. Gems go in before the ticket, as
    // the empty id.
    if ((single && single->gemCost != -1) || (bulk && bulk->gemCost != -1)) add(costs, {});
    if ((single && single->tktCost != -1) || (bulk && bulk->tktCost != -1)) add(costs, (single ? single : bulk)->tktId);
}

std::vector<Hash> RootBase::makeCosts(const std::vector<GachaManager::EntryPtr>& entries) {
    std::vector<Hash> costs;
    for (const auto& entry : entries) makeCostsCore(costs, *entry);
    return costs;
}

}
