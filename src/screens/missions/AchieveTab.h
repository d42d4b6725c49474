#pragma once
#include "screens/missions/MissionTab.h"

namespace Common::UI {
class CrossFadeObj;
}

// What the player has achieved so far. Those that she has her reward for lie in a list of their own.
namespace Common::MissionWin {

namespace AchvHolder {

struct ElemInfo : PageLayout::BaseHolders::ElemInfo {
    struct Mission { // as the server tells it
        std::string id;
        int progress = 0;
        int64_t value = 0;
        MissionRewardStatus status = MissionRewardStatus::NotAchieve;
    };
    ElemInfo(const Mission& mission, bool isNew);

    base::Hash cId, missionUid;
    std::string desc;
    int progress = 0;
    int64_t progressValue = 0, goal = 0;
    bool isNew = false;
    uint32_t amount = 0;
    base::Hash CatId() const override { return cId; }
    MissionRewardStatus RewardStatus() const { return rewardStatus_; }
    void done() { rewardStatus_ = MissionRewardStatus::Recieved; }
    std::string id() const; // as the server knows it
    int category() const;

private:
    MissionRewardStatus rewardStatus_;
};

class Elem : public PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) override;

private:
    MissionRow row_;
};

class ScrollHolder : public PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const Info&)> onTapped, bool isDone);
    void setNothingView(bool visible);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> nothing_;
};

}

class AchieveTab : public MissionTab {
public:
    enum class ViewMode { Challenge, Recieved }; // the done list is shown, the challenge list is
    using Mission = AchvHolder::ElemInfo::Mission;
    using Achievement = std::shared_ptr<AchvHolder::ElemInfo>;

    void setup(TexClusterForImage::ManagerRoot* texMngr) override;
    void setData(const std::vector<Mission>& missions);
    void checkMissions(const std::vector<Mission>& missions); // those that are new
    void missionDone(const Achievement& info);                // null: nothing
    Achievement getChallengeElemInfo(const std::string& missionId) const;
    std::vector<std::string> getAllAchieveMissions() const;
    std::vector<std::string> getAllAchieveMissionsWithoutOverResource() const; // all together
    void setTabNormal();
    void fields(engine::Fields& f) override;

    // The rewards that fit one after the other, the largest first.
    static std::vector<Achievement> selectElemInfoList(int64_t current, int64_t most, std::vector<Achievement> list);

private:
    std::vector<Achievement> achieved() const;
    void push(const Achievement& info);
    void refreshMarks();
    void onTapped(const Achievement& info);
    void showDone(bool isDone, bool isImmediate);

    engine::Ref<AchvHolder::ScrollHolder> challengeHolder_, doneHolder_;
    engine::Ref<UI::CrossFadeObj> challenge_, done_;
    engine::Ref<::UI::UIButtonEx> switchBtn_;
    ViewMode mode_ = ViewMode::Recieved;
};

// As the answers of the calls have them.
template <class Records>
std::vector<AchieveTab::Mission> achievementsOf(const Records& records) {
    std::vector<AchieveTab::Mission> missions;
    for (const auto each : records)
        missions.push_back({each.MissionId().value_or(""), int(each.ProgressionRate()),
                            each.ProgressionValue().value_or(0), MissionRewardStatus(each.RewardStatus())});
    return missions;
}

}
