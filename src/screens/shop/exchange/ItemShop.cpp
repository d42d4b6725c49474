/*
 * Runs the exchange shop window, from the list of groups through a group's offers to the exchange
 * itself. currentRoot_ holds the page being shown, and whether it is a CatalogList::Root decides
 * what refresh and the close button do. A tapped offer passes the checks in onSelect, then a
 * yes/no question or the count window, and both end in onExchange. The server's answer updates
 * UserStatus first and the page afterwards, because the rows compute their flags from UserStatus.
 * Callbacks that may come late are tied to the window's lifetime.
 */
#include "screens/shop/exchange/ItemShop.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Shop.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/CommonReward.h"
#include "net/webapi/records/Shop.h"
#include "screens/shop/GemShopWin.h"
#include "screens/shop/RewardWin.h"
#include "screens/shop/exchange/CatalogList.h"
#include "screens/shop/exchange/ExchangeWins.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/Way.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Common::ItemShop {

COMPONENT(Body)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Sub::UI::SimpleWindow::SimpleDialog;
using namespace WebApi::Decoder::Api;

// Lets the shop be opened by the name "Exchange"; opened this way it reports to nobody when it
// closes.
static const Pages::Way way{"Exchange", [] { Body::show(Game::TexManager(), nullptr); }};

static void toast(const std::string& text) { Toast::Root::show(Toast::Mode::Normal, text, false); }

void Body::fields(engine::Fields& f) {
    f("listRoot_", listRoot_);
    f("titleListTemplate_", titleListTemplate_);
    f("catalogListTemplate_", catalogListTemplate_);
}

// Picks the text by the largest whole unit, rounding down: 3599 seconds left give 59 minutes, 7200
// give 2 hours, 90000 give 1 day. Below 600, which includes times already past, a text without a
// number is used. Zero means no expiry and gives an empty text.
std::string Body::getDurationText(int64_t expireAt) {
    if (expireAt == 0) return "";
    const int64_t left = expireAt - Timer::ServerClock::CurrentUTS();
    if (left < 600) return Configs::getMessageStr("ITEM_SHOP_MSG_REMAIN_TIME_N");
    if (left < 3600) return base::format(Configs::getMessageStr("ITEM_SHOP_MSG_REMAIN_TIME_M"), left / 60);
    if (left < 86400) return base::format(Configs::getMessageStr("ITEM_SHOP_MSG_REMAIN_TIME_H"), left / 3600);
    return base::format(Configs::getMessageStr("ITEM_SHOP_MSG_REMAIN_TIME_D"), left / 86400);
}

// --- the lists

FullscreenWindow::RootFrame* Body::show(TexMngr* texMngr, std::function<void(bool isBoughtAnything)> onClose) {
    return showCore(
        "ItemShopWindow", Configs::getMessageStr("ITEM_SHOP_MSG_TITLE"), std::nullopt,
        [texMngr](Body* body, const engine::Unit&) { body->setup(texMngr); },
        [onClose](Body* body) {
            // body may be null here, which is reported as nothing bought.
            if (onClose) onClose(body && body->isBoughtAnything_);
        },
        true);
}

void Body::setup(TexMngr* texMngr) {
    texMngr_ = texMngr;
    setupShopList(false);
}

// Doubles as the test for which page is open: null while the group list is shown or before the
// first page exists.
CatalogList::Root* Body::items() const { return dynamic_cast<CatalogList::Root*>(currentRoot_.get()); }

// Asks the server for the groups and shows them when the answer arrives; until then currentRoot_
// keeps its old value.
void Body::setupShopList(bool isBack) {
    engine::track<Item::GetExchangeList>(listupApiHandle_, WebApi::Caller::api_item_get_exchange_list().bindTo(*this),
                                         [this, isBack](const Item::GetExchangeList& answer) {
                                             // Kept for onExchange, which sends it along to tell
                                             // the server how old the shown list is.
                                             callApiTime_ = answer.ServerTime();
                                             std::vector<Group> groups;
                                             for (const auto group : answer.Result().Groups())
                                                 groups.emplace_back(group);
                                             currentRoot_ = TitleList::Root::show(
                                                 titleListTemplate_.get(), listRoot_.get(), texMngr_, groups, isBack,
                                                 [this](const Group& group) {
                                                     ::Sound::Player::playSE("button_positive");
                                                     // Must come before showItems, which overwrites
                                                     // currentRoot_ and with it the way to reach the
                                                     // group list.
                                                     currentRoot_->hide(false, true);
                                                     showItems(group, false);
                                                 });
                                         });
}

void Body::showItems(const Group& group, bool isBack) {
    currentRoot_ = CatalogList::Root::show(
        catalogListTemplate_.get(), listRoot_.get(), texMngr_, group, isBack, [this](const Row& row) { onSelect(row); },
        [this](const Group& shown) { openGemShop(shown); });
    updateNewMark(group);
}

// Tells the server that the group's new offers have been seen. The answer is ignored, and the rows
// on screen keep their marks, because they hold their own copies of the offers.
void Body::updateNewMark(const Group& group) {
    std::vector<base::Value> ids;
    for (const Offer& offer : group.items)
        if (offer.isNew) ids.emplace_back(offer.exchangeId);
    WebApi::Caller::api_item_set_older_exchange_list({{"group_id", group.id}, {"exchange_ids", ids}},
                                                     [](const Item::SetOlderExchangeList&) {});
}

// With a group, an open offer page is renewed in place, and otherwise a new one is opened. Without
// a group, an open offer page is left for a freshly loaded group list; if the group list is
// already open, nothing happens.
void Body::refresh(const std::optional<Group>& group) {
    if (group && items()) return items()->refresh(*group);
    if (group) return showItems(*group, false);
    if (!items()) return;
    currentRoot_->hide(false, false);
    setupShopList(true);
}

void Body::onCloseBtn() {
    // On an offer page the button only goes back to the groups; the window itself closes from the
    // group list.
    if (!items()) return BodyBaseT::onCloseBtn();
    refresh({});
}

// --- an offer

bool Body::isOverResource(const Offer& offer, int64_t count) {
    // Only gold and energy have a ceiling here. With 950 gold, a maximum of 1000 and an amount of
    // 30, one exchange gives 980 and fits, two give 1010 and are too many. Landing exactly on the
    // maximum is allowed.
    const UserData::Resource& wallet = UserStatus::Instance()->resource;
    if (offer.catalogId == "gold") return wallet.Gold() + offer.amount * count > wallet.GoldMax();
    if (offer.catalogId == "energy") return wallet.Energy() + offer.amount * count > wallet.EnergyMax();
    return false;
}

// Smallest of what the balance, the stock and the wallet's room permit. With 200 of the material
// and a cost of 30 the balance allows 6; a remainCount of 4 lowers it to 4; 50 gold of room at 20
// apiece lowers it to 2.
int64_t Body::mostOf(const Offer& offer) {
    constexpr int64_t MostAtOnce = 1'000'000; // the server refuses more
    // Keeps the division below from dividing by zero; a free offer is taken once at a time.
    if (offer.costAmount <= 0) return 1;
    const UserData::Resource& wallet = UserStatus::Instance()->resource;
    int64_t most = UserStatus::Instance()->getResourceCount(StrId::cnv(offer.materialId)) / offer.costAmount;
    most = std::min(most, MostAtOnce);
    // A negative remainCount means unlimited and must not lower the result.
    if (offer.remainCount > 0) most = std::min(most, offer.remainCount);
    // The room is divided by amount next, so zero and negative amounts leave here.
    if (offer.amount <= 0) return most;
    if (offer.catalogId == "gold") most = std::min(most, (wallet.GoldMax() - wallet.Gold()) / offer.amount);
    if (offer.catalogId == "energy") most = std::min(most, (wallet.EnergyMax() - wallet.Energy()) / offer.amount);
    return most;
}

void Body::onSelect(const Row& row) {
    ::Sound::Player::playSE("button_positive");
    auto refuse = [](const char* key) { toast(Configs::getMessageStr(key)); };
    // The same order as in Elem::showMask, so the toast matches the text on the row. IsLimited
    // again comes before IsSoldOut, because a used-up limit sets both.
    if (row->IsLocked) return refuse("TOAST_MSG_SHOP_ERROR_LOCKED");
    if (row->IsLimited) return refuse("TOAST_MSG_SHOP_ERROR_LIMITED");
    if (row->IsSoldOut) return refuse("TOAST_MSG_SHOP_ERROR_SOLDOUT");
    if (row->IsAlreadyGot) return refuse("TOAST_MSG_SHOP_ERROR_ALREADYGOT");
    const Offer& offer = row->data;
    if (!row->IsResEnough)
        return toast(base::format(Configs::getMessageStr("TOAST_MSG_SHOP_ERROR_NOT_ENOUGH"),
                                  CatalogTableAccessor::nameOf(StrId::cnv(offer.materialId))));
    // Tested with a single exchange: if even one does not fit, there is no count worth asking for.
    if (isOverResource(offer, 1)) {
        SimpleDialog::tell({base::format(Configs::getMessageStr("ITEM_SHOP_MSG_OVER_MAX_RESOURCE"), row->name), "",
                            Parent()->rectTransform()});
        return;
    }
    const auto* line = CatalogTableAccessor::lineOf(StrId::cnv(offer.catalogId));
    const Category category = line ? line->category : Category{};
    const bool isArmament = category == Category::WeaponS || category == Category::WeaponL ||
                            category == Category::EquipA || category == Category::EquipL;
    // Offers with one left, armaments and free offers are taken singly, so a yes/no question is
    // enough and the count window is skipped.
    if (offer.remainCount == 1 || isArmament || offer.costAmount <= 0) return ask(row);
    // Copied now, since another page may be open by the time the count is submitted, and items()
    // could then be null.
    const std::string group = items()->GroupId();
    CatalogList::BulkWin::Body::create(
        Parent()->rectTransform(), texMngr_, mostOf(offer), offer,
        engine::whileAlive(*this, [this, offer, group](int count) { onExchange(offer, group, count); }));
}

// Confirms a single exchange. The offer and the group id are captured by value, so the answer does
// not depend on the row still existing.
void Body::ask(const Row& row) {
    const Offer& offer = row->data;
    SimpleDialog::onYes(
        *this,
        {.text = base::format(Configs::getMessageStr("ITEM_SHOP_MSG_CONFIRM_DESC"),
                              CatalogTableAccessor::nameOf(StrId::cnv(offer.materialId)), offer.costAmount,
                              CatalogTableAccessor::nameOf(StrId::cnv(offer.catalogId)), offer.amount),
         .title = Configs::getMessageStr("ITEM_SHOP_MSG_CONFIRM_TITLE"),
         .parent = Parent()->rectTransform(),
         .isOkCancel = true,
         .isFinal = true},
        [this, offer, group = items()->GroupId()] { onExchange(offer, group, 1); });
}

// Sends the exchange and handles the answer, which may arrive after the window has gone.
void Body::onExchange(const Offer& offer, const std::string& groupId, int count) {
    WebApi::Caller::api_item_exchange(
        {{"group_id", groupId},
         {"exchange_id", offer.exchangeId},
         {"amount", count},
         {"prev_exchange_called_at", callApiTime_}},
        connecting([self = engine::Ref<Body>(this)](const Item::Exchange& answer) {
            const auto result = answer.Result();
            const bool isDone = result.Status() == 0;
            // Done before the self check, so that a finished exchange reaches the player's data
            // even if the window was closed meanwhile. It also has to precede the refresh, which
            // reads the new balances.
            if (isDone)
                UserStatus::Instance()->updateUserParams(result.Inventory(), result.Resource(),
                                                         WebApi::Decoder::CommonMaxResourceType());
            if (!self) return;
            self->isBoughtAnything_ = true;
            // Stays empty if the answer has no group; refresh then leaves the offer page and loads
            // the group list again.
            std::optional<Group> group;
            if (const auto told = result.Group()) group.emplace(told);
            // Runs later when handed to the reward window, so self is checked once more.
            auto refresh = [self, group] {
                if (self) self->refresh(group);
            };
            if (isDone)
                return RewardWin::Body::createForShop(self->texMngr_, result.Rewards(), refresh,
                                                      self->Parent()->rectTransform());
            // Status 2 has a message of its own; the remaining non-zero values share the expiry
            // message. The page is then refreshed at once, as there is no reward window to do it.
            toast(Configs::getMessageStr(result.Status() == 2 ? "TOAST_MSG_SHOP_ERROR_PERIOD_RESET"
                                                              : "TOAST_MSG_SHOP_ERROR_EXPIREAT"));
            refresh();
        }));
}

void Body::openGemShop(const Group& group) {
    // The group is captured by value and given to refresh, which keeps the offer page open and
    // renews its balances and affordability.
    GemShopWin::Body::create(Game::TexManager(), engine::whileAlive(*this, [this, group] { refresh(group); }),
                             Parent()->rectTransform());
}

}
