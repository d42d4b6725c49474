/*
 * Describes the rows of the gacha list and the holder that keeps them. The info of a row answers
 * the questions it is sorted by, and ScrollHolder::push finds its place from the answers. Banner
 * infos add what the row shows and what a tap opens; one banner stands for a single entry or for a
 * pack of gachas, and ElemInfoBannerBase lets both be handled alike.
 */
#pragma once
#include "screens/gacha/GachaManager.h"
#include "ui/lists/ScrollHolder.h"

// The list of gachas: headings, and below each of them its banners.
namespace Pages::Frame::GachaTop::SubPages::Menu::Holder {

using Mode = GachaManager::GachaInfo::Mode;
// Only declared here, because the header of the row includes this one.
class Elem;

struct ElemInfoBase : Common::PageLayout::BaseHolders::ElemInfo {
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }
    virtual bool IsGacha() const = 0; // else an exchange
    // Means something only if IsGacha is true: exchanges report Normal, so ask IsGacha first.
    virtual Mode GachaMode() const = 0;
    virtual float SortPrioBody() const = 0;
    virtual base::Hash CaptionId() const { return {}; }
    int SortPrioCate() const;
    float SortPrioCaption() const;

protected:
    std::string spriteName_;
};

struct ElemInfoHeader : ElemInfoBase {
    ElemInfoHeader(bool isGacha, Mode mode) : isGacha(isGacha), gachaMode(mode) {}
    static std::shared_ptr<ElemInfoHeader> make4Gacha(Mode mode) {
        return std::make_shared<ElemInfoHeader>(true, mode);
    }
    static std::shared_ptr<ElemInfoHeader> make4Exchgr() {
        return std::make_shared<ElemInfoHeader>(false, Mode::Normal);
    }
    bool IsGacha() const override { return isGacha; }
    Mode GachaMode() const override { return gachaMode; }
    float SortPrioBody() const override;
    bool isGacha;
    Mode gachaMode;
};

// Has the same caption priority as the banners below it and comes before them by its body priority
// alone.
struct ElemInfoCaption : ElemInfoBase {
    ElemInfoCaption(base::Hash capId, bool isGacha, Mode mode);
    bool IsGacha() const override { return isGacha_; }
    Mode GachaMode() const override { return gachaMode; }
    float SortPrioBody() const override;
    base::Hash CaptionId() const override { return capId_; }
    std::string labelStr;
    base::Hash capId_;
    bool isGacha_;
    Mode gachaMode;
};

struct ElemInfoBannerBase : ElemInfoBase {
    virtual const GachaManager::EntryPtr& RepInfo() const = 0; // what a tap opens
    // While this is false, ScrollHolder::select drops taps on the banner, and the row shows the
    // message in its prior place and no time.
    virtual bool IsBegun() const = 0;
    virtual int64_t ExpireAt() const = 0; // 0: isn't shown
    virtual std::string Message() const = 0;
    virtual bool IsNew() const = 0;
    // Throws std::logic_error for a pack, so a caller that holds only the base type has to tell
    // the two apart first.
    virtual void setOlder() = 0;
};

struct ElemInfoBannerOne : ElemInfoBannerBase {
    explicit ElemInfoBannerOne(GachaManager::EntryPtr entry);
    bool IsGacha() const override { return gacha(); }
    Mode GachaMode() const override { return gacha() ? gacha()->mode : Mode::Normal; }
    float SortPrioBody() const override { return info->sortPrio; }
    base::Hash CaptionId() const override { return capId_; }
    const GachaManager::EntryPtr& RepInfo() const override { return info; }
    bool IsBegun() const override { return info->isBegun; }
    // A gacha that belongs to a pack gives no time and no message of its own; autoBuild shows it
    // through the pack's banner, which combines those of the members.
    int64_t ExpireAt() const override { return !info->isShowExpireAt || isInPack() ? 0 : info->expireAt; }
    std::string Message() const override { return isInPack() ? "" : info->message; }
    bool IsNew() const override { return isNew_; }
    // Changes only this banner's copy of the flag. The entry keeps its IsNew, and a banner made
    // from it later starts from that again.
    void setOlder() override { isNew_ = false; }
    GachaManager::EntryPtr info;

private:
    const GachaManager::GachaInfo* gacha() const { return dynamic_cast<const GachaManager::GachaInfo*>(info.get()); }
    bool isInPack() const { return gacha() && gacha()->groupPackId != base::Hash(); }
    base::Hash capId_;
    bool isNew_;
};

// Several gachas behind one banner; at least one.
struct ElemInfoBannerPack : ElemInfoBannerBase {
    using Members = std::vector<std::shared_ptr<GachaManager::GachaInfo>>;
    explicit ElemInfoBannerPack(const Members& members);
    bool IsGacha() const override { return true; }
    Mode GachaMode() const override { return mode_; }
    // The pack is placed by its first member, even where another one with a higher priority
    // supplies the message.
    float SortPrioBody() const override { return repInfo_->sortPrio; }
    base::Hash CaptionId() const override { return capId_; }
    const GachaManager::EntryPtr& RepInfo() const override { return repInfo_; }
    bool IsBegun() const override { return isBegun_; }
    int64_t ExpireAt() const override { return expireAt_; }
    std::string Message() const override { return message_; }
    bool IsNew() const override { return isNew_; }
    void setOlder() override;

private:
    GachaManager::EntryPtr repInfo_;
    Mode mode_;
    base::Hash capId_;
    bool isNew_ = false, isBegun_ = false;
    int64_t expireAt_;
    std::string message_;
};

class ScrollHolder : public Common::PageLayout::BaseHolders::RowList<ElemInfoBase, Elem> {
public:
    using Banner = std::shared_ptr<ElemInfoBannerBase>;
    using OnTapped = std::function<void(const Banner& banner, bool isSelectionChanged)>;

    // Rows dereference it in Elem::reset, so it must be set before a row is filled.
    std::shared_ptr<GachaManager> GachaMngr;
    Banner SelInfo; // null: none

    void setup(TexClusterForImage::ManagerRoot* texMngr, OnTapped onTapped, std::shared_ptr<GachaManager> gachaMngr);
    void autoBuild();             // all that the server offers
    void push(const Info& entry); // at its place
    // Deleted, as is pushBack, because push counts on the list being sorted already.
    void pushFront(const Info&) = delete;
    void pushBack(const Info&) = delete;
    void fields(engine::Fields& f) override;

private:
    void select(const Banner& banner, const OnTapped& action);

    // When this is off, taps still reach the callback, but no banner is marked and
    // isSelectionChanged is false.
    bool isSelectable_ = false;
};

}
