#pragma once
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/frontier/HexData.h"
#include "screens/frontier/HexParts.h"
#include "ui/windows/SimpleWindow.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// A hex can be skipped for tickets or for gold.
class HexSkipWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    // Either is called when the window has gone.
    static void create(const HexPtr& hex, std::function<void()> onTicket, std::function<void()> onGold);
    void fields(engine::Fields& f) override;

private:
    void setup(const HexData& hex, const std::function<void()>& onTicket, const std::function<void()>& onGold);

    engine::Ref<ResourceLine> ticketSkip_, goldSkip_;
    engine::Ref<::UI::UIButtonEx> ticketBtn_, goldBtn_, closeBtn_;
};

// The last question before gold or gems are spent, beside what the player has.
class PaymentWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    // `onSubmit` is called when the window has gone.
    static void createForHex(const HexData& hex, std::function<void()> onSubmit);
    static void createForMap(base::Hash map, bool withGold, std::function<void()> onSubmit);
    void fields(engine::Fields& f) override;

private:
    struct Price {
        ResourceLine::Mode mode; // gold or gems
        int64_t cost;
        std::string title, desc; // names of texts
    };
    static void create(const Price& price, std::function<void()> onSubmit);
    void setup(const Price& price, const std::function<void()>& onSubmit);

    engine::Ref<::UI::UITextEx> title_, desc_;
    engine::Ref<ResourceLine> resource_;
    engine::Ref<::UI::UIButtonEx> submitBtn_, closeBtn_;
};

// What all of a map brings, in a list.
struct CompleteReward : Common::CatalogHolder::ElemInfo {
    CompleteReward(base::Hash id, int64_t amount, bool isGot)
        : Common::CatalogHolder::ElemInfo(id, amount), isGot(isGot) {}
    bool IsValidIcon() const override { return !isGot; }
    bool isGot;
};

class CompleteRewards : public Common::CatalogHolder::ScrollHolder_Old {
public:
    bool IsEnableToPush() const override { return false; } // it is only looked at
};

class CompleteRewardMark : public Common::CatalogHolder::ElemAttachment {
public:
    void reset(Common::CatalogHolder::Elem* parent,
               const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> gotMark_;
};

// A way past the rest of a map, with its price.
class MapSkip : public ComponentEx {
public:
    struct Offer {
        bool isAllowed = false, isClear = false; // on this map; by now
        int64_t cost = 0;
        ResourceLine::Mode mode = ResourceLine::Mode::Gold; // or gems
    };
    void setup(const Offer& offer, std::function<void()> onSubmit);
    void refresh();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<ResourceLine> resource_;
    engine::Ref<::UI::UIButtonEx> submitBtn_;
    Offer offer_;
};

// What a map brings, and how to leave it before its end.
class MapInfoWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnSkip = std::function<void(bool withGold)>;
    static void create(TexClusterForImage::ManagerRoot* texManager, const std::shared_ptr<const MapData>& map,
                       OnSkip onSkip);
    void fields(engine::Fields& f) override;

private:
    void setup(TexClusterForImage::ManagerRoot* texManager, const MapData& map, const OnSkip& onSkip);
    void offerSkips(TexClusterForImage::ManagerRoot* texManager, const MapData& map, const OnSkip& onSkip);

    engine::Ref<::UI::UITextEx> mapName_, dateText_;
    std::vector<engine::Ref<RewardIcon>> clearRewardIcons_;
    engine::Ref<CompleteRewards> compRewardHolder_;
    engine::Ref<MapSkip> goldSkip_, gemSkip_;
    engine::Ref<engine::Object> keyRoot_;
    engine::Ref<::UI::UIButtonEx> keyInfoBtn_, closeBtn_;
    float heightL_ = 880, heightS_ = 810; // with and without keys
};

}
