/*
 * Builds the windows in which a hex or a whole map is skipped for tickets, gold or gems, and the
 * list of what a map brings. The static create functions end in a SimpleWindow::create call with a
 * callback that holds copies of their arguments and calls the window's setup(), which fills the
 * texts and hangs the handlers on the buttons. A choice travels through close(), which takes the
 * caller's callback along; nothing is spent here. Balances are read from UserStatus, and
 * MapSkip::refresh() can read them again while its window is open.
 */
#include "screens/frontier/MapWindows.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "screens/catalog/ScrollHolders.h"
#include "screens/frontier/KeyWin.h"
#include "screens/frontier/Shared.h"
#include "screens/shop/GemShopWin.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/frontier/FroMessageTableAccessor.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/TimeG.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(HexSkipWin)
COMPONENT(PaymentWin)
COMPONENT(CompleteRewards)
COMPONENT(CompleteRewardMark)
COMPONENT(MapSkip)
COMPONENT(MapInfoWin)

using Sub::UI::SimpleWindow::SimpleWindow;
using TexManager = TexClusterForImage::ManagerRoot;

// --- a hex

void HexSkipWin::fields(engine::Fields& f) {
    f("ticketSkip_", ticketSkip_);
    f("goldSkip_", goldSkip_);
    f("ticketBtn_", ticketBtn_);
    f("goldBtn_", goldBtn_);
    f("closeBtn_", closeBtn_);
}

void HexSkipWin::create(const HexPtr& hex, std::function<void()> onTicket, std::function<void()> onGold) {
    // The closure copies the HexPtr, not the reference to it, so the hex is there whenever the
    // window is set up.
    SimpleWindow::create<HexSkipWin>(FramePageController::WindowRoot(), "HexSkipWindow",
                                     {.size = engine::Vector2(640, 540),
                                      .backButtonCallback = SimpleWindow::closing(),
                                      .showCloseButton = false,
                                      .showBodyFrame = false},
                                     [=](HexSkipWin* window) { window->setup(*hex, onTicket, onGold); });
}

void HexSkipWin::setup(const HexData& hex, const std::function<void()>& onTicket, const std::function<void()>& onGold) {
    constexpr base::Hash ticket = base::hashName("ticket_012_01");
    const auto status = UserStatus::Instance();
    ticketSkip_->reset(status->getResourceCount(ticket), hex.skipTickets, ticket);
    goldSkip_->reset(status->resource.Gold(), hex.skipCost, ResourceLine::Mode::Gold);
    // Both buttons stay in place when the player has too little: a disabled one answers a click
    // with the reason. whyNot may be kept as a pointer because only string literals are passed.
    const auto offer = [this](::UI::UIButtonEx& button, bool isEnough, const char* whyNot,
                              const std::function<void()>& then) {
        button.setInteractable(isEnough);
        // `then` is a reference into the closure of create(), and capturing by value copies the
        // function itself, so the button can call it later.
        button.onClick.add([=, this] { close(then, false); });
        button.OnClickDisabled.add([whyNot] { toast(Configs::getMessageStr(whyNot)); });
    };
    offer(*ticketBtn_, ticketSkip_->isEnough(), "P_QUESTTOP_MSG_FRONTIER_TOAST_NOT_ENOUGH_TICKET", onTicket);
    offer(*goldBtn_, goldSkip_->isEnough(), "P_QUESTTOP_MSG_FRONTIER_TOAST_NOT_ENOUGH_GOLD", onGold);
    closeBtn_->onClick.add([this] { close(nullptr, false); });
}

// --- what is paid

static int64_t priceOfMap(base::Hash map, bool withGold) {
    // Gold has a price for each map, gems a single one for all maps.
    return withGold ? int64_t(Singleton<Frontier_MapTableAccessor>::Instance()->getGiveUpCost(map))
                    : int64_t(Singleton<DefinesTableAccessor>::Instance()->frontierGiveupPrice);
}

void PaymentWin::fields(engine::Fields& f) {
    f("title_", title_);
    f("desc_", desc_);
    f("resource_", resource_);
    f("submitBtn_", submitBtn_);
    f("closeBtn_", closeBtn_);
}

void PaymentWin::createForHex(const HexData& hex, std::function<void()> onSubmit) {
    create({ResourceLine::Mode::Gold, hex.skipCost, "P_QUESTTOP_MSG_FRONTIER_PAYMENT_HEX_SKIP_TITLE",
            "P_QUESTTOP_MSG_FRONTIER_PAYMENT_HEX_GOLD_SKIP_DESC"},
           std::move(onSubmit));
}

void PaymentWin::createForMap(base::Hash map, bool withGold, std::function<void()> onSubmit) {
    // The price is looked up once, before the window opens, and the text and the balance line both
    // use that number.
    create({withGold ? ResourceLine::Mode::Gold : ResourceLine::Mode::Gem, priceOfMap(map, withGold),
            "P_QUESTTOP_MSG_FRONTIER_PAYMENT_MAP_SKIP_TITLE",
            withGold ? "P_QUESTTOP_MSG_FRONTIER_PAYMENT_MAP_GOLD_SKIP_DESC"
                     : "P_QUESTTOP_MSG_FRONTIER_PAYMENT_MAP_GEM_SKIP_DESC"},
           std::move(onSubmit));
}

void PaymentWin::create(const Price& price, std::function<void()> onSubmit) {
    // `price` is a temporary of the callers; the closure holds a copy of it, strings included.
    SimpleWindow::create<PaymentWin>(FramePageController::WindowRoot(), "PaymentWindow",
                                     {.size = engine::Vector2(640, 540),
                                      .backButtonCallback = SimpleWindow::closing(),
                                      .showCloseButton = false,
                                      .showBodyFrame = false},
                                     [=](PaymentWin* window) { window->setup(price, onSubmit); });
}

// Whoever pays with gems has been sent to the shop before if she had too few.
void PaymentWin::setup(const Price& price, const std::function<void()>& onSubmit) {
    const auto& resource = UserStatus::Instance()->resource;
    const bool isGold = price.mode == ResourceLine::Mode::Gold;
    title_->setText(Configs::getMessageStr(price.title));
    desc_->setText(base::format(Configs::getMessageStr(price.desc), price.cost));
    resource_->reset(isGold ? resource.Gold() : resource.Gem(), price.cost, price.mode);
    // Has to follow reset(), which gives resource_ the two amounts that are compared. For gems the
    // button is left as it is.
    if (isGold) submitBtn_->setInteractable(resource_->isEnough());
    submitBtn_->onClick.add([=, this] { close(onSubmit, false); });
    submitBtn_->OnClickDisabled.add([isGold] {
        toast(Configs::getMessageStr(isGold ? "P_QUESTTOP_MSG_FRONTIER_TOAST_NOT_ENOUGH_GOLD"
                                            : "P_QUESTTOP_MSG_FRONTIER_TOAST_NOT_ENOUGH_GEM"));
    });
    closeBtn_->onClick.add([this] { close(nullptr, false); });
}

// --- a map

void CompleteRewardMark::fields(engine::Fields& f) { f("gotMark_", gotMark_); }

void CompleteRewardMark::reset(Common::CatalogHolder::Elem* parent,
                               const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) {
    ElemAttachment::reset(parent, info);
    // CompleteReward tells through IsValidIcon() that it hasn't been got yet, so the mark is its
    // opposite: got, no valid icon, mark shown.
    gotMark_->setActive(!info->IsValidIcon());
}

void MapSkip::fields(engine::Fields& f) {
    f("resource_", resource_);
    f("submitBtn_", submitBtn_);
}

void MapSkip::setup(const Offer& offer, std::function<void()> onSubmit) {
    offer_ = offer;
    // The first reason that applies wins: a map that may not be skipped says so even if it is
    // clear as well. The text can be chosen once, since refresh() renews only the balance, not the
    // offer.
    const std::string whyNot = Configs::getMessageStr(!offer.isAllowed ? "P_QUESTTOP_MSG_FRONTIER_TOAST_DONT_MAP_SKIP"
                                                      : offer.isClear ? "P_QUESTTOP_MSG_FRONTIER_TOAST_NO_NEED_MAP_SKIP"
                                                      : offer.mode == ResourceLine::Mode::Gem
                                                          ? "P_QUESTTOP_MSG_FRONTIER_TOAST_NOT_ENOUGH_GEM"
                                                          : "P_QUESTTOP_MSG_FRONTIER_TOAST_NOT_ENOUGH_GOLD");
    submitBtn_->onClick.add(std::move(onSubmit));
    submitBtn_->OnClickDisabled.add([whyNot] { toast(whyNot); });
    refresh();
}

// Gems can be bought on the way.
void MapSkip::refresh() {
    const auto& resource = UserStatus::Instance()->resource;
    const bool isGem = offer_.mode == ResourceLine::Mode::Gem;
    resource_->reset(isGem ? resource.Gem() : resource.Gold(), offer_.cost, offer_.mode);
    // With 10 gems for a price of 50 the button still works and the press leads to the shop; with
    // 300 gold for 500 it is disabled. A clear or forbidden map disables both.
    submitBtn_->setInteractable(offer_.isAllowed && !offer_.isClear && (isGem || resource_->isEnough()));
}

void MapInfoWin::fields(engine::Fields& f) {
    f("mapName_", mapName_);
    f("dateText_", dateText_);
    f("clearRewardIcons_", clearRewardIcons_);
    f("compRewardHolder_", compRewardHolder_);
    f("goldSkip_", goldSkip_);
    f("gemSkip_", gemSkip_);
    f("keyRoot_", keyRoot_);
    f("keyInfoBtn_", keyInfoBtn_);
    f("closeBtn_", closeBtn_);
    f("heightL_", heightL_);
    f("heightS_", heightS_);
}

void MapInfoWin::create(TexManager* texManager, const std::shared_ptr<const MapData>& map, OnSkip onSkip) {
    // A key list that is empty or all zero counts as no keys, and the window is then 810 high by
    // default instead of 880.
    const bool hasKeys = std::ranges::any_of(map->keys, [](int64_t count) { return count > 0; });
    // The closure shares ownership of the map, so the reference that setup() gets is good for the
    // whole call.
    SimpleWindow::create<MapInfoWin>(FramePageController::WindowRoot(), "FrontierMapInfoWindow",
                                     {.size = engine::Vector2(640, 880),
                                      .backButtonCallback = SimpleWindow::closing(),
                                      .showCloseButton = false,
                                      .showBodyFrame = false},
                                     [=](MapInfoWin* window) {
                                         window->keyRoot_->setActive(hasKeys);
                                         window->rectTransform()->setHeight(hasKeys ? window->heightL_
                                                                                    : window->heightS_);
                                         window->setup(texManager, *map, onSkip);
                                     });
}

void MapInfoWin::setup(TexManager* texManager, const MapData& map, const OnSkip& onSkip) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    mapName_->setText(Singleton<FroMessageTableAccessor>::Instance()->getMessage(maps->getName(map.id()), map.id()));
    // No end and an end of 0 both hide the date. Only a positive one is dereferenced below.
    const bool ends = map.endAt.value_or(0) > 0;
    dateText_->object()->setActive(ends);
    if (ends) dateText_->setText(Common::TimeG::ExpireChecker::getRemDuraStr(*map.endAt));

    // Runs over the icons, not the rewards: with three icons, a fourth reward isn't shown, and a
    // single reward leaves two icons with an empty id and amount 0.
    for (size_t i = 0; i < clearRewardIcons_.size(); i++) {
        const bool isThere = map.clearRewards && i < map.clearRewards.size();
        clearRewardIcons_[i]->show(texManager, isThere ? StrId::cnv(map.clearRewards[i].CatalogId()) : base::Hash(),
                                   isThere ? map.clearRewards[i].Amount() : 0, map.isClear());
    }
    compRewardHolder_->setup(texManager, [texManager](const CompleteRewards::Info& info) {
        if (!info) return;
        ::Sound::Player::playSE("button_positive");
        Common::CatalogHolder::ScrollHoldersRoot::showElemDetailWin(texManager, info);
    });
    if (map.completeRewards)
        for (const auto reward : map.completeRewards)
            compRewardHolder_->push(
                std::make_shared<CompleteReward>(StrId::cnv(reward.CatalogId()), reward.Amount(), map.isComplete()));
    compRewardHolder_->resetViewPos(0);
    offerSkips(texManager, map, onSkip);
    // Copies of id and keys, because `map` is a reference that the button may outlive.
    keyInfoBtn_->onClick.add([id = map.id(), keys = map.keys] { KeyWin::create(id, keys); });
    closeBtn_->onClick.add([this] { close(); });
}

void MapInfoWin::offerSkips(TexManager* texManager, const MapData& map, const OnSkip& onSkip) {
    const int64_t gold = priceOfMap(map.id(), true), gems = priceOfMap(map.id(), false);
    const bool isAllowed = Singleton<Frontier_MapTableAccessor>::Instance()->getCanGiveUp(map.id());
    // onSkip is handed to close() instead of being called here. Both closures hold their own copy,
    // as the parameter is only a reference.
    const auto choose = [=, this](bool withGold) { close([=] { onSkip(withGold); }); };
    goldSkip_->setup({isAllowed, map.isClear(), gold, ResourceLine::Mode::Gold}, [=] { choose(true); });
    gemSkip_->setup({isAllowed, map.isClear(), gems, ResourceLine::Mode::Gem}, [=, this] {
        // The balance is read at the press, not when the window opened. With 120 gems for a price
        // of 300 the shop comes up and nothing is skipped; its callback only refreshes the line,
        // and the player has to press again.
        if (UserStatus::Instance()->resource.Gem() >= gems) return choose(false);
        // The shop may outlast this window, so its callback is tied to the life of this one.
        Common::GemShopWin::Body::create(texManager, {}, nullptr,
                                         engine::whileAlive(*this, [this](auto&&...) { gemSkip_->refresh(); }));
    });
}

}
