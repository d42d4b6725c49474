#pragma once
#include "screens/missions/MissionRow.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/marks/MiniAlertMark.h"

namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonInventoryType;
class CommonMaxResourceType;
class CommonMissionRewardType;
class CommonResourceType;
}
}

// What there is to do today, and what it brings.
namespace Common::MissionWin {

namespace OfbHolder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    enum class Category {
        WeaponUsed = 10,
        Recycled = 20,
        Analyzed = 30,
        ArmamentEnhanced = 40,
        MultiPlayed = 50,
        Cleared = 60,
        BirthdayCleared1 = 70,
        BirthdayCleared2 = 71,
    };
    struct Mission { // as the server tells it
        std::string id;
        int number = 0, progress = 0; // the latter in thousandths
        int64_t startAt = 0, endAt = 0;
        MissionRewardStatus status = MissionRewardStatus::NotAchieve;
    };
    explicit ElemInfo(const Mission& mission);

    base::Hash cId;
    std::string name, desc;
    int missionNum = 0, progress = 0;
    int64_t startAt = 0, endAt = 0, goal = 0;
    uint32_t amount = 0;
    uint16_t sortPriority = 0;
    base::Hash CatId() const override { return cId; }
    MissionRewardStatus RewardStatus() const { return rewardStatus_; }

private:
    MissionRewardStatus rewardStatus_;
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;

private:
    void refresh();
    void updateRemain();
    MissionRow row_;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    void push(const Info& info); // before those of the same priority
    void setNothingView(bool visible);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> nothing_;
};

}

class MissionTab : public ComponentEx {
public:
    static constexpr int PROGRESS_MAX = 1000;
    using Rewards = WebApi::Records<WebApi::Decoder::CommonMissionRewardType>;
    using InfoPtr = std::shared_ptr<OfbHolder::ElemInfo>;

    using Missions = std::vector<OfbHolder::ElemInfo::Mission>;

    virtual void setup(TexClusterForImage::ManagerRoot* texMngr);
    static engine::Stream<Missions> load();
    void setData(const Missions& missions);
    void beginDay(std::function<void()> then = {}); // tells that the one before is over, and shows what there is now
    void removeMissions(const std::vector<int>& numbers);
    void checkMissions();
    std::vector<int> getAllAchieveMissions() const;
    std::vector<int> getAllAchieveMissionsWithoutOverResource() const; // each for itself

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    // Applies what came, and shows it.
    static void recieveRewards(const Rewards& rewards, const WebApi::Decoder::CommonResourceType& before,
                               const WebApi::Decoder::CommonResourceType& after,
                               const WebApi::Decoder::CommonMaxResourceType& afterMax,
                               const WebApi::Decoder::CommonInventoryType& inventory);
    static bool hasRewardsResource(const Rewards& rewards);
    // A tap on a mission: has its reward come, where that is due and there is room for it. `call` asks the server, and
    // `then` gets its result before the reward is shown.
    void claim(const auto& info, auto call, auto then) {
        const std::function<void()> end = beginClaim(info->RewardStatus(), info->cId, info->amount);
        if (!end) return;
        call([=](const auto& answer) {
            end();
            const auto result = answer.Result();
            then(result);
            const auto after =
                hasRewardsResource(result.ReceivedRewards()) ? result.After() : decltype(result.After())();
            recieveRewards(result.ReceivedRewards(), result.Before().Resource(), after.Resource(), after.MaxResource(),
                           result.Inventory());
        });
    }
    void setBadge(size_t amount);
    engine::Ref<MiniAlertMark::Handler> alertMark_;

private:
    std::function<void()> beginClaim(MissionRewardStatus status, base::Hash catId, int64_t amount); // empty: not now
    std::vector<int> numbersOf(bool withoutOver) const;
    void onTappedRecieve(const InfoPtr& info);
    engine::Ref<OfbHolder::ScrollHolder> ofbHolder_;
    std::shared_ptr<bool> isReceiving_ = std::make_shared<bool>(false); // taps do nothing meanwhile
};

}
