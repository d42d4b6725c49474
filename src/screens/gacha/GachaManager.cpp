/*
 * Joins the server's list of gachas and exchanges with the tables on the device and keeps the
 * outcome as entries that the pages can read. Control starts in setup(): when the answer arrives
 * it rebuilds both lists, chooses Current, replaces the rank and only then calls back, so readers
 * wait for that call. A header has to pass isKnown() before gachaOf() or exchangeOf() looks up its
 * rows. Later setCurrent() moves Current among the loaded entries, and a GachaInfo finds its own
 * lots and pickups.
 */
#include "screens/gacha/GachaManager.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/Statics.h"
#include "core/StrId.h"
#include "net/webapi/caller/Gacha.h"
#include "net/webapi/records/Gacha.h"
#include "tables/gacha/Gacha3_MachineTableAccessor.h"
#include "tables/gacha/Gacha3_PrizeTableAccessor.h"
#include "tables/gacha/Gacha_ExchangeTableAccessor.h"
#include "tables/gacha/Gacha_Exchange_PrizeTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "user/Chara.h"

namespace Pages::Frame::GachaTop {

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Manager = GachaManager;
using Mode = Manager::GachaInfo::Mode;
namespace Answer = WebApi::Decoder::Api::Gacha3;
using GachaHeader = Answer::GetList::ResultType::HeadersType;
using ExchangeHeader = Answer::GetList::ResultType::ExchangeHeadersType;

// --- the lists

static Mode modeOf(const std::optional<std::string>& type) {
    static const std::pair<const char*, Mode> modes[] = {{"normal", Mode::Normal},
                                                         {"special", Mode::Special},
                                                         {"season", Mode::Season},
                                                         {"accessory", Mode::Accessory},
                                                         {"tutorial", Mode::Tutorial},
                                                         {"retry", Mode::Retry},
                                                         {"box", Mode::Box}};
    // A missing type equals none of the names, so it ends in the warning below and counts as
    // Normal, just as an unknown one does.
    for (const auto& [name, mode] : modes)
        if (type == name) return mode;
    Diagnostics::Error::warn("invalid mode:" + type.value_or(""));
    return Mode::Normal;
}

template <class Lot>
static std::optional<Manager::LotInfo> lotOf(const Lot& lot) {
    // No lot gives an empty optional. A currency that the lot isn't sold for keeps its -1, which
    // getLotInfo() tests; a zero would read as a price.
    if (!lot) return {};
    Manager::LotInfo info{.amt = lot.LotCount()};
    if (auto gem = lot.Cost().Gem()) info.gemCost = gem.Amount();
    if (auto ticket = lot.Cost().Ticket()) {
        info.tktId = StrId::cnv(ticket.CatalogId());
        info.tktCost = ticket.Amount();
    }
    return info;
}

static std::vector<Manager::Pickup> pickupsOf(const std::string& prizeTable) {
    const Gacha3_PrizeTableAccessor prizes(prizeTable);
    std::vector<Manager::Pickup> all;
    for (Hash key : prizes.HashKeys()) {
        if (!prizes.getPickup(key)) continue;
        const Hash id = prizes.getCatalogId(key);
        const Category category = CatalogTableAccessor::categoryOf(id);
        // The presenter wears the item: a costume id goes in as the costume, an accessory id into
        // the accessory list. For other categories both are null hashes, and the list still has
        // one element. A level below 1 is raised to 1.
        all.push_back(
            {id, std::make_shared<UserData::Chara>(prizes.getMovieCharaId(key), std::max(1, int(prizes.getLevel(key))),
                                                   0, 0, 0, category == Category::Costume ? id : Hash(),
                                                   std::vector<Hash>{category == Category::Accessory ? id : Hash()},
                                                   nullptr, nullptr, nullptr, nullptr, Hash())});
    }
    // PickupIdx starts at 0, so this order also decides which pickup comes first after a load.
    Container::Statics::shuffle(all);
    return all;
}

static std::shared_ptr<Manager::GachaInfo> gachaOf(const GachaHeader& header) {
    const auto& groups = *Singleton<Gacha_GroupTableAccessor>::Instance();
    const std::string group = header.GachaGroupId().value_or("");
    auto info = std::make_shared<Manager::GachaInfo>();
    info->id = StrId::cnv(group);
    info->sortPrio = float(header.SortPriority().value_or(0));
    info->expireAt = header.EndAt();
    info->isShowExpireAt = header.IsDisplayEndAt().value_or(true);
    info->isBegun = header.Status() == 20;
    info->message = header.Message().value_or("");
    info->stageName = groups.getStageAsset(info->id);
    info->bgmName = groups.getMusic(info->id);
    info->IsNew = header.IsNew().value_or(false);
    info->mode = modeOf(header.Type());
    info->machineId = StrId::cnv(header.GachaMachineId());
    info->promoTktId = StrId::cnv(groups.getPromoTicketId(info->id));
    info->bulkGuaRarity = int(header.BulkGuaranteeRarity().value_or(-1));
    if (auto news = header.News())
        for (const auto& line : *news) info->newsLines.push_back(line.value_or(""));
    info->haveEverything = header.HaveEverythingForPrize().value_or(false);
    // The group's name is a format that takes the machine's name, and the machine is looked up in
    // a table opened by the group's key. Both id and machineId must be filled by now.
    info->name_ = base::format(Configs::getMessageStr(groups.getName(info->id)),
                               Configs::getMessageStr(Gacha3_MachineTableAccessor(group).getName(info->machineId)));
    info->isFestaOnly = header.IsForFesta().value_or(false);
    // Stays optional, so that no count can be told from a count of 0.
    info->remainCnt = header.RemainCountInGacha();
    info->groupPackId = StrId::cnv(groups.getGroupPackId(info->id));
    info->snglLI = lotOf(header.Single());
    info->sngl1stLI = lotOf(header.Discount());
    info->bulkLI = lotOf(header.Bulk());
    info->pickupList = pickupsOf(groups.getPrize(info->id));
    return info;
}

static std::shared_ptr<Manager::ExchgrInfo> exchangeOf(const ExchangeHeader& header) {
    const auto& exchanges = *Singleton<Gacha_ExchangeTableAccessor>::Instance();
    auto info = std::make_shared<Manager::ExchgrInfo>();
    info->id = StrId::cnv(header.GexchId());
    info->sortPrio = float(header.SortPriority().value_or(0));
    info->expireAt = header.EndAt();
    info->stageName = exchanges.getStageAsset(info->id);
    info->bgmName = exchanges.getMusic(info->id);
    info->IsNew = header.IsNew().value_or(false);
    info->name_ = Configs::getMessageStr(exchanges.getName(info->id));
    const Gacha_Exchange_PrizeTableAccessor prizes(exchanges.getPrize(info->id));
    for (Hash key : prizes.HashKeys()) {
        Manager::Elem elem{prizes.getCatalogId(key), prizes.getCostId(key), prizes.getCostAmount(key)};
        const auto ids = prizes.getAttachmentCatalogIds(key);
        const auto amounts = prizes.getAttachmentAmounts(key);
        // Ids and amounts are parallel lists and the shorter one sets the end: 3 ids with 2
        // amounts give 2 attachments. Where either list is missing there are none.
        for (int i = 0; ids && amounts && i < std::min(ids.Count(), amounts.Count()); i++) {
            elem.attachmentIds.push_back(ids[i]);
            elem.attachmentAmt.push_back(amounts[i]);
        }
        info->elems.push_back(std::move(elem));
    }
    return info;
}

// A list may be newer than this device's tables.
static bool isKnown(const TableColumns& table, const std::optional<std::string>& id) {
    const bool isThere = table.containsKeyHash(StrId::cnv(id));
    if (!isThere) Diagnostics::Error::stop("no such gacha: " + id.value_or(""));
    return isThere;
}

void Manager::setup(std::function<void()> callback) {
    // Holding self keeps the manager alive until the answer has come. shared_from_this() throws if
    // no shared_ptr owns the manager.
    WebApi::Caller::api_gacha3_get_list().subscribe(
        [self = shared_from_this(), callback = std::move(callback)](const Answer::GetList& answer) {
            const auto result = answer.Result();
            self->GachaList.clear();
            for (GachaHeader header : result.Headers())
                if (isKnown(*Singleton<Gacha_GroupTableAccessor>::Instance(), header.GachaGroupId()))
                    self->GachaList.push_back(gachaOf(header));
            self->ExchgrList.clear();
            for (ExchangeHeader header : result.ExchangeHeaders())
                if (isKnown(*Singleton<Gacha_ExchangeTableAccessor>::Instance(), header.GexchId()))
                    self->ExchgrList.push_back(exchangeOf(header));
            // The smallest sortPrio wins, and the strict comparison keeps the earlier of two
            // equals: with 3, 1, 1 the second entry is taken. Exchanges aren't considered, so
            // without a gacha Current stays null.
            self->Current = nullptr;
            for (const auto& gacha : self->GachaList)
                if (!self->Current || gacha->sortPrio < self->Current->sortPrio) self->Current = gacha;
            // A new object instead of a change in place: whoever still holds the old rank keeps
            // its numbers.
            self->GachaRank = std::make_shared<Rank>(result.GachaRank());
            callback();
        });
}

void Manager::setCurrent(Hash id) {
    Current = nullptr;
    // The first exchange with the id is taken. The gachas are then walked from the back, a match
    // replacing the one before, so a gacha beats an exchange and the lowest index beats later
    // ones: matches at 2 and 0 end with 0.
    for (const auto& exchange : ExchgrList)
        if (!Current && exchange->id == id) Current = exchange;
    for (size_t i = GachaList.size(); i-- > 0;)
        if (GachaList[i]->id == id) Current = GachaList[i];
}

// --- one gacha

const Manager::LotInfo* Manager::GachaInfo::getLotInfo(bool isBulk, CostType costType) const {
    // Takes the optional by reference, because the pointer leads into this GachaInfo: it is valid
    // only as long as the entry lives and its lots stay unchanged.
    auto pointer = [](const std::optional<LotInfo>& lot) { return lot ? &*lot : nullptr; };
    if (isBulk) return pointer(bulkLI);
    // The discounted lot counts only if it has a price in the wanted currency. With gemCost 50 and
    // tktCost -1, Gem gets the discounted lot and Ticket the plain one; PromoTicket gets the plain
    // one in either case.
    const bool isDiscounted = sngl1stLI && ((costType == CostType::Ticket && sngl1stLI->tktCost != -1) ||
                                            (costType == CostType::Gem && sngl1stLI->gemCost != -1));
    return pointer(isDiscounted ? sngl1stLI : snglLI);
}

const Manager::Pickup* Manager::GachaInfo::getCurPickup() const {
    return PickupIdx >= 0 && PickupIdx < int(pickupList.size()) ? &pickupList[size_t(PickupIdx)] : nullptr;
}

int Manager::GachaInfo::pickupIdxMoveNext() {
    // Wraps round: 3 pickups go 0, 1, 2, 0. The empty list is caught first, as a remainder by 0 is
    // undefined.
    return PickupIdx = pickupList.empty() ? 0 : (PickupIdx + 1) % int(pickupList.size());
}

std::string gachaKeyOf(const Manager::EntryInfo& entry) {
    // The runtime type decides which table is asked for the id. A hash without a key gives an
    // empty string.
    const bool isGacha = dynamic_cast<const Manager::GachaInfo*>(&entry);
    return (isGacha ? Singleton<Gacha_GroupTableAccessor>::Instance()->getKeyFromHash(entry.id)
                    : Singleton<Gacha_ExchangeTableAccessor>::Instance()->getKeyFromHash(entry.id))
        .value_or("");
}

// The server counts gems in total, while the gauge needs them from the start of the rank: Gem
// 1300, CurrentRankGem 1000 and NextRankGem 1500 become exp 300 of nextLvExp 500.
Manager::Rank::Rank(const WebApi::Decoder::CommonGachaRankType& rank)
    : lv(int(rank.Rank())),
      exp(rank.Gem() - rank.CurrentRankGem()),
      nextLvExp(rank.NextRankGem() - rank.CurrentRankGem()) {}

Manager::CatData::CatData(Hash cId, int64_t amt, int lv, int64_t uId)
    : cId(cId), amt(amt), uId(uId), lv(lv), cate(CatalogTableAccessor::categoryOf(cId)) {}

}
