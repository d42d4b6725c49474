// How the gacha page draws: the server does it, or this device and the server keeps what the player likes.
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/caller/Gacha.h"
#include "net/webapi/caller/Stage.h"
#include "net/webapi/records/Gacha.h"
#include "net/webapi/records/Stage.h"
#include "screens/gacha/GachaManager.h"
#include "screens/gacha/Simulator.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gacha/Gacha_GroupTableAccessor.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop {

using base::Hash;
using base::Value;
using Diagnostics::Error;
using Category = CatalogTableAccessor::Category;
using Manager = GachaManager;
using Mode = Manager::GachaInfo::Mode;
using Prize = Manager::Result::Prize;
namespace Api = WebApi::Decoder::Api;

// Whatever isn't one of the two tickets is sent as gems.
static const char* caseOf(Manager::CostType type) {
    switch (type) {
    case Manager::CostType::Ticket: return "ticket";
    case Manager::CostType::PromoTicket: return "promo_ticket";
    default: return "gem";
    }
}
static const char* caseOf(bool isBulk) { return isBulk ? "bulk" : "single"; }

// The tutorial and retry modes are drawn here and give a stream that already holds its answer; the
// others wait for the server. Either way a successful draw is in GachaResult when true arrives.
// What was drawn here becomes known to the server only through gachaPlayPostProc().
engine::Stream<bool> Manager::gachaPlay(CostType costType, bool isBulk) {
    const Mode mode = CurGacha()->mode;
    if (mode != Mode::Tutorial && mode != Mode::Retry) return playOnServer(costType, isBulk);
    return engine::Stream<bool>::value(playHere(costType, isBulk, mode == Mode::Tutorial));
}

// --- the server draws

static Prize prizeOf(const WebApi::Decoder::CommonRewardType& reward, int64_t prizeId) {
    // A reward without a level counts as level 1, one without a number as 0.
    Prize prize{StrId::cnv(std::to_string(prizeId)),
                {StrId::cnv(reward.CatalogId()), reward.Amount(), int(reward.Level().value_or(1)),
                 reward.Number().value_or(0)}};
    // Takes what comes along with the prize, the converted item before the attachment; one that is
    // absent leaves no entry.
    auto add = [&](const auto& item) {
        if (item) prize.subCats.emplace_back(StrId::cnv(item.CatalogId()), item.Amount(), 0, item.Number().value_or(0));
    };
    add(reward.ConvertItem());
    add(reward.AttachmentItem());
    prize.isDupCancel = reward.IsDuplicated().value_or(false);
    // Only the presence of the count matters, not its value.
    prize.withUpg = reward.GradeupCount().has_value();
    return prize;
}

// Takes the gems off the local wallet at once, before the server has answered. If it accepts, its
// own figures are put in place; if it refuses, the same price is given back.
engine::Stream<bool> Manager::playOnServer(CostType costType, bool isBulk) {
    const std::shared_ptr<GachaInfo> gacha = CurGacha();
    const LotInfo* lot = gacha->getLotInfo(isBulk, costType);
    // Stays 0 for tickets or when there is no such lot, and then paying and giving back change
    // nothing.
    const int64_t price = costType == CostType::Gem && lot ? lot->gemCost : 0;
    // A negative amount gives back: from 500 gems, 300 leave 200, and -300 makes it 500 again.
    auto pay = [](int64_t gems) {
        UserData::Resource& wallet = UserStatus::Instance()->resource;
        wallet.update({}, {}, wallet.Gem() - gems, {}, {}, {});
    };
    pay(price);

    engine::OneShotSubject<bool> accepted;
    // Holds the manager weakly, as the answer may come after it is gone. The rank is taken now, so
    // that the result can show it next to the one the server sends back.
    auto apply = [=, weak = weak_from_this(), rank = GachaRank](const Api::Gacha3::Lot& answer) {
        const auto result = answer.Result();
        const bool isDrawn = result.Status() == 0;
        if (isDrawn) {
            const auto detail = result.Detail();
            UserStatus::Instance()->updateUserParams(detail.Inventory(), detail.Resource(),
                                                     WebApi::Decoder::CommonMaxResourceType());
            auto drawn = std::make_shared<Result>(
                Result{gacha, {}, rank, std::make_shared<Rank>(detail.GachaRank()), costType, isBulk});
            const auto ids = detail.PrizeIds();
            size_t i = 0;
            for (WebApi::Decoder::CommonRewardType reward : detail.Rewards()) {
                // Rewards and ids belong together by position; a reward beyond the end of the ids
                // gets 0.
                drawn->prizes.push_back(prizeOf(reward, i < ids.size() ? ids[i] : 0));
                i++;
            }
            // Without a manager the result is dropped, but the user's data above is updated all
            // the same.
            if (auto self = weak.lock()) self->GachaResult = drawn;
        } else {
            Error::warn("invalid Gacha");
            pay(-price);
        }
        // Sent after GachaResult is set, so that listeners can read it straight away.
        accepted.next(isDrawn);
        accepted.complete();
    };
    WebApi::Caller::api_gacha3_lot(
        {{"gacha_group_id", gachaKeyOf(*gacha)}, {"lot_case", caseOf(isBulk)}, {"cost_case", caseOf(costType)}}, apply);
    return accepted.stream();
}

// --- this device draws

namespace {

// Upgrades is a further copy of a character that still raises it; Useless is one that brings
// nothing more.
enum class Duplicate { None, Upgrades, Useless };

// `earlier`: how often the same prize came already in this draw.
Duplicate duplicateOf(Hash id, int earlier) {
    // An id that the catalog doesn't know is never a duplicate.
    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(id);
    if (!line) return Duplicate::None;
    const auto status = UserStatus::Instance();
    if (line->category == Category::Character) {
        const auto* owned = status->characterList.find(line->id);
        // The copies had before this one: the first counts 1 and each upgrade one more. An owned
        // character with UpgCnt 2 that already came once in this draw gives 1 + 2 + 1 = 4; one
        // that is neither owned nor drawn gives 0 and is no duplicate.
        const int copies = earlier + (owned ? (*owned)->LvData().UpgCnt() + 1 : 0);
        if (owned && copies >= int(Singleton<Chara_BaseTableAccessor>::Instance()->getGradeupLimit((*owned)->Id())))
            return Duplicate::Useless;
        return copies > 0 ? Duplicate::Upgrades : Duplicate::None;
    }
    if (line->category != Category::Costume && line->category != Category::Accessory) return Duplicate::None;
    // Costumes and accessories have no upgrades, so one that is owned or came earlier in the draw
    // makes the next useless.
    return earlier || status->getResourceCount(line->id) != 0 ? Duplicate::Useless : Duplicate::None;
}

// Picks one of the prize's attachments by their ratios. Ids and ratios are paired by position and
// whatever exceeds the shorter list is ignored; if either is missing, nothing is attached.
std::vector<Manager::CatData> attachmentOf(const Gacha3_PrizeTableAccessor& prizes, Hash key) {
    const auto ids = prizes.getPrimaryAttachmentCatalogIds(key);
    const auto ratios = prizes.getPrimaryAttachmentRatios(key);
    std::vector<Simulator::Core<Hash>::Info> infos;
    for (int i = 0; ids && ratios && i < std::min(ids.Count(), ratios.Count()); i++)
        infos.push_back({ids[i], ratios[i]});
    if (infos.empty()) return {};
    // One piece, at level 1, with number 0.
    return {{Simulator::Core<Hash>(infos).lot(), 1, 1, 0}};
}

}

// Draws on the device and leaves the outcome in GachaResult. Wallet and inventory stay untouched;
// they change once the server has confirmed in gachaPlayPostProc(). If nothing could be drawn it
// returns false and the former GachaResult stays.
bool Manager::playHere(CostType costType, bool isBulk, bool dontDup) {
    using Behaviour = Gacha_GroupTableAccessor::AttachmentBehavior;
    const std::shared_ptr<GachaInfo> gacha = CurGacha();
    const auto& groups = *Singleton<Gacha_GroupTableAccessor>::Instance();
    const Gacha3_PrizeTableAccessor prizes(groups.getPrize(gacha->id));
    // A bulk draw without a bulk lot falls back to a single one.
    const int count = isBulk && gacha->bulkLI ? int(gacha->bulkLI->amt) : 1;
    std::vector<Hash> keys = Simulator::simulatePureGacha(prizes, Gacha3_MachineTableAccessor(gachaKeyOf(*gacha)),
                                                          GachaRank->lv, count, dontDup);
    if (keys.empty()) {
        Error::warn("invalid Gacha");
        return false;
    }
    // An empty key becomes the first prize of the table. This has to precede the loop below, which
    // looks the keys up and compares them.
    for (Hash& key : keys)
        if (key == Hash()) key = prizes.HashKeys().front();

    // The rank before and after is the same, as a draw on the device doesn't raise it.
    auto drawn = std::make_shared<Result>(Result{gacha, {}, GachaRank, GachaRank, costType, isBulk});
    const Behaviour behaviour = groups.getAttachmentBehavior(gacha->id);
    for (size_t i = 0; i < keys.size(); i++) {
        const Hash id = prizes.getCatalogId(keys[i]);
        // Counts the same key among those before this one: in A, B, A the last has one earlier, so
        // it can be a duplicate even if the player owns none.
        const Duplicate duplicate =
            duplicateOf(id, int(std::count(keys.begin(), keys.begin() + ptrdiff_t(i), keys[i])));
        const bool isDuplicate = duplicate != Duplicate::None;
        // An attachment comes with each prize or just with duplicates, useless ones included,
        // depending on the group.
        const bool brings = behaviour == Behaviour::Always || (behaviour == Behaviour::WhenDup && isDuplicate);
        drawn->prizes.push_back({keys[i],
                                 {id, 0, int(prizes.getLevel(keys[i])), 0},
                                 brings ? attachmentOf(prizes, keys[i]) : std::vector<CatData>(),
                                 isDuplicate,
                                 duplicate == Duplicate::Upgrades});
    }
    GachaResult = drawn;
    return true;
}

// Reports a draw made on this device, so that the server books it. Server draws are booked already
// and pass with true. The other modes need a successful gachaPlay() first, as GachaResult is read
// without a check.
engine::Stream<bool> Manager::gachaPlayPostProc() {
    const Mode mode = CurGacha()->mode;
    if (mode != Mode::Tutorial && mode != Mode::Retry) return engine::Stream<bool>::value(true);

    std::vector<Value> ids;
    // The server takes catalog keys as text, so the hashes are turned back, in the order of the
    // prizes.
    for (const Prize& prize : GachaResult->prizes)
        ids.emplace_back(Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(prize.mainCat.cId));
    engine::OneShotSubject<bool> accepted;
    // Shared by both calls below. It holds its own copy of the subject, since the answer comes
    // after this function has returned.
    auto tell = [accepted](bool isKept) {
        if (!isKept) Error::warn("invalid Gacha");
        accepted.next(isKept);
        accepted.complete();
    };
    const std::string group = gachaKeyOf(*Current);
    // A retry also names lot and cost, and its answer brings resources besides the inventory. The
    // tutorial sends just the group and the ids and gets an inventory, so an empty resource record
    // is passed on there.
    if (mode == Mode::Retry) {
        WebApi::Caller::api_gacha3_fix_retry_lot({{"gacha_group_id", group},
                                                  {"lot_case", caseOf(GachaResult->isBulk)},
                                                  {"cost_case", caseOf(GachaResult->costType)},
                                                  {"catalog_ids", ids}},
                                                 [tell](const Api::Gacha3::FixRetryLot& answer) {
                                                     const auto result = answer.Result();
                                                     if (result.Status() == 0)
                                                         UserStatus::Instance()->updateUserParams(
                                                             result.Detail().Inventory(), result.Detail().Resource(),
                                                             WebApi::Decoder::CommonMaxResourceType());
                                                     tell(result.Status() == 0);
                                                 });
    } else {
        WebApi::Caller::api_tutorial_gacha_lot(
            {{"gacha_group_id", group}, {"unit_ids", ids}}, [tell](const Api::Tutorial::GachaLot& answer) {
                const auto result = answer.Result();
                if (result.Status() == 0)
                    UserStatus::Instance()->updateUserParams(result.Inventory(), WebApi::Decoder::CommonResourceType(),
                                                             WebApi::Decoder::CommonMaxResourceType());
                tell(result.Status() == 0);
            });
    }
    return accepted.stream();
}

}
