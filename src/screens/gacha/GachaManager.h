#pragma once
#include "engine/Stream.h"
#include "tables/items/CatalogTableAccessor.h"
#include <optional>

namespace UserData {
class Chara;
}
namespace WebApi::Decoder {
class CommonGachaRankType;
class CommonRewardType;
}

namespace Pages::Frame::GachaTop {

// What the gacha page knows: the gachas and exchanges that the server offers, which of them the player looks at, her
// rank, and what she drew last. Made with std::make_shared: a draw that is under way outlives the page.
class GachaManager : public std::enable_shared_from_this<GachaManager> {
public:
    enum class CostType { Gem, Ticket, PromoTicket };

    // Each load of the lists makes new ones, so two of them are compared as pointers that are still held.
    struct EntryInfo {
        virtual ~EntryInfo() = default;
        virtual std::string Name() const = 0;
        void setOlder() { IsNew = false; }

        base::Hash id;
        float sortPrio = 0; // the smallest comes first
        int64_t expireAt = 0;
        bool isShowExpireAt = true, isBegun = true;
        std::string message, stageName, bgmName;
        bool IsNew = false;
    };
    using EntryPtr = std::shared_ptr<EntryInfo>;

    struct LotInfo {
        int64_t amt = 0, gemCost = -1; // -1: not sold for gems, or for tickets
        base::Hash tktId = {};
        int64_t tktCost = -1;
    };
    struct Pickup {
        base::Hash catId;
        std::shared_ptr<UserData::Chara> movieChara; // who presents it
    };
    struct GachaInfo : EntryInfo {
        enum class Mode { Normal, Special, Accessory, Season, Tutorial, Retry, Box };

        std::string Name() const override { return name_; }
        const LotInfo* getLotInfo(bool isBulk, CostType costType) const; // null: there is no such lot
        const Pickup* getCurPickup() const;                              // null: there is none
        int pickupIdxMoveNext();

        base::Hash machineId;
        GachaInfo::Mode mode = Mode::Normal;
        std::optional<LotInfo> snglLI, sngl1stLI, bulkLI; // one; one at a discount; several
        std::vector<Pickup> pickupList;
        int bulkGuaRarity = -1;
        std::vector<std::string> newsLines;
        base::Hash promoTktId;
        bool haveEverything = false, isFestaOnly = false;
        std::optional<int64_t> remainCnt;
        base::Hash groupPackId;
        int PickupIdx = 0;
        std::string name_;
    };
    struct Elem {
        base::Hash catId, costId;
        int64_t costAmt = 0;
        std::vector<base::Hash> attachmentIds = {};
        std::vector<int64_t> attachmentAmt = {};
    };
    struct ExchgrInfo : EntryInfo {
        std::string Name() const override { return name_; }
        std::vector<Elem> elems;
        std::string name_;
    };

    struct Rank {
        Rank(int lv, int64_t exp, int64_t nextLvExp) : lv(lv), exp(exp), nextLvExp(nextLvExp) {}
        explicit Rank(const WebApi::Decoder::CommonGachaRankType& rank);
        int lv;
        int64_t exp, nextLvExp; // gems since the rank began, and those that it takes
    };
    struct CatData {
        CatData(base::Hash cId, int64_t amt, int lv, int64_t uId);
        base::Hash cId;
        int64_t amt, uId;
        int lv;
        CatalogTableAccessor::Category cate;
    };
    struct Result {
        struct Prize {
            base::Hash prizeId; // its row
            CatData mainCat;
            std::vector<CatData> subCats = {}; // what it turned into, what came with it
            bool isDupCancel = false, withUpg = false;
        };
        EntryPtr srcEntry;
        std::vector<Prize> prizes;
        std::shared_ptr<const Rank> srcRank, dstRank;
        CostType costType;
        bool isBulk;
    };

    EntryPtr Current;
    std::vector<std::shared_ptr<GachaInfo>> GachaList;
    std::vector<std::shared_ptr<ExchgrInfo>> ExchgrList;
    std::shared_ptr<const Result> GachaResult; // null before the first draw
    std::shared_ptr<const Rank> GachaRank;     // as the lists came with it: a draw doesn't change it
    std::shared_ptr<GachaInfo> CurGacha() const { return std::dynamic_pointer_cast<GachaInfo>(Current); }
    std::shared_ptr<ExchgrInfo> CurExchgr() const { return std::dynamic_pointer_cast<ExchgrInfo>(Current); }

    void setup(std::function<void()> callback); // loads the lists
    void setCurrent(EntryPtr entry) { Current = std::move(entry); }
    void setCurrent(base::Hash id); // null where nothing has it

    // Draws, and keeps a draw that was made here. False: the server refused, and nothing has changed. It happens in
    // this call, and what was won is the player's although nobody listens any more.
    engine::Stream<bool> gachaPlay(CostType costType, bool isBulk);
    engine::Stream<bool> gachaPlayPostProc();

private:
    engine::Stream<bool> playOnServer(CostType costType, bool isBulk);
    bool playHere(CostType costType, bool isBulk, bool dontDup);
};

// What the server calls them.
std::string gachaKeyOf(const GachaManager::EntryInfo& entry);

}
