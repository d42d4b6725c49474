/*
 * Shows achievements in two lists, those still to be reached or claimed and those already claimed,
 * and claims rewards for them. push sorts an achievement into a list by its reward status, so
 * whatever changes the status has to remove the entry and push it again. A tap claims a single
 * one; the answer moves it to the done list and brings in its successors of the same category. The
 * methods that collect ids serve for claiming many at once, if wanted without running over the
 * limits for gold and energy.
 */
#include "screens/missions/AchieveTab.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Mission.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/CommonReward.h"
#include "net/webapi/records/Mission.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/missions/Achievement_Category2MessageTableAccessor.h"
#include "tables/missions/Achievement_MissionTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/motion/CrossFadeObj.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::MissionWin {

COMPONENT(AchieveTab)

using base::Hash;

// --- an achievement

namespace AchvHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

ElemInfo::ElemInfo(const Mission& mission, bool isNew)
    : missionUid(StrId::cnv(mission.id)),
      progress(mission.progress),
      progressValue(mission.value),
      isNew(isNew),
      rewardStatus_(mission.status) {
    // Full progress counts as achieved even if the status does not say so yet, so that the reward
    // can be claimed at once.
    if (progress == MissionTab::PROGRESS_MAX && rewardStatus_ == MissionRewardStatus::NotAchieve)
        rewardStatus_ = MissionRewardStatus::Achive;
    const auto& missions = *Singleton<Achievement_MissionTableAccessor>::Instance();
    const auto ids = missions.getRewardCatalogIds(missionUid);
    const auto amounts = missions.getRewardAmounts(missionUid);
    // Shows the first reward alone. With none in the table, cId and amount keep their initial
    // values.
    if (ids && ids.Count()) cId = StrId::cnv(std::string(ids[0]));
    if (amounts && amounts.Count()) amount = amounts[0];
    goal = missions.getValue1(missionUid);
    // The message belongs to the category and is shared by its steps; the goal is filled in to
    // tell them apart.
    desc = base::format(
        Configs::getMessageStr(Singleton<Achievement_Category2MessageTableAccessor>::Instance()->getMessageId(
            base::hashName(std::to_string(category())))),
        goal);
}

std::string ElemInfo::id() const { return Singleton<Achievement_MissionTableAccessor>::Instance()->getId(missionUid); }
int ElemInfo::category() const {
    return Singleton<Achievement_MissionTableAccessor>::Instance()->getCategory(missionUid);
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    row_.fields(f);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& entry) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    const ElemInfo& info = *Info();
    row_.show(info.desc, info.amount, info.RewardStatus());
    // A goal of 0 would divide by zero, so it counts as a full bar. Otherwise 3 of 4 gives 0.75.
    row_.showProgress(info.goal > 0 ? float(info.progressValue) / float(info.goal) : 1, info.progressValue, info.goal);
    row_.remain_->object()->setActive(false);
    // Comes after row_.show, as it depends on whether the clear mark is visible: a cleared row
    // shows no new mark.
    row_.new_->setActive(info.isNew && !row_.clear_->isActive());
}

void ScrollHolder::fields(engine::Fields& f) {
    RowList::fields(f);
    f("nothing_", nothing_);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const Info&)> onTapped,
                         bool isDone) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .holdingMode = isDone ? PageLayout::BaseHolders::HoldingModeType::NoChange
                                     : PageLayout::BaseHolders::HoldingModeType::Select,
               .slidableDirection = PageLayout::BaseHolders::SlidableDirectionType::BothUpDown,
               .onShortTapped = std::move(onTapped)});
}

void ScrollHolder::setNothingView(bool visible) { nothing_->object()->setActive(visible); }

}

// --- the tab

void AchieveTab::fields(engine::Fields& f) {
    f("alertMark_", alertMark_);
    f("challengeHolder_", challengeHolder_);
    f("doneHolder_", doneHolder_);
    f("challenge_", challenge_);
    f("done_", done_);
    f("switchBtn_", switchBtn_);
}

void AchieveTab::setup(TexClusterForImage::ManagerRoot* texMngr) {
    // Tapping claims a reward, so just the challenge list gets a callback; the done list gets
    // none.
    challengeHolder_->setup(texMngr, [this](const Achievement& info) { onTapped(info); }, false);
    doneHolder_->setup(texMngr, nullptr, true);
    alertMark_->setup(MiniAlertMark::Body::Mode::AlertMark);
    // Without a fade, since the tab is only now being set up. It also sets mode_, which the
    // button's callback reads.
    showDone(false, true);
    switchBtn_->onClick.add([this] { showDone(mode_ == ViewMode::Recieved, false); });
}

void AchieveTab::showDone(bool isDone, bool isImmediate) {
    challenge_->fade(!isDone, isImmediate);
    done_->fade(isDone, isImmediate);
    // mode_ names the list that the button leads to, not the one on view: while the done list is
    // visible it is Challenge. The label follows the same rule.
    mode_ = isDone ? ViewMode::Challenge : ViewMode::Recieved;
    switchBtn_->setLabel(Configs::getMessageStr(isDone ? "MSN_MSG_ACHIEVEMENT" : "MSN_MSG_CHALLENGE"));
}

void AchieveTab::setTabNormal() {
    // Challenge here means that the done list is on view, so this goes back to the challenges, and
    // does nothing if they are there already.
    if (mode_ == ViewMode::Challenge) showDone(false, false);
}

void AchieveTab::push(const Achievement& info) {
    switch (info->RewardStatus()) {
    // Unfinished ones go to the back and claimable ones to the front, so that what can be had
    // stands on top.
    case MissionRewardStatus::NotAchieve: return challengeHolder_->pushBack(info);
    case MissionRewardStatus::Achive: return challengeHolder_->pushFront(info);
    case MissionRewardStatus::Recieved:
        doneHolder_->pushFront(info);
        // The newest is at the front, so the one dropped at the end is the oldest. With a limit of
        // 20, the 21st entry pushes out the last.
        if (int(doneHolder_->Elements().size()) > Singleton<DefinesTableAccessor>::Instance()->missionRecentAchievement)
            doneHolder_->remove(doneHolder_->infoOf(doneHolder_->lastElemData()));
    }
}

void AchieveTab::refreshMarks() {
    // The badge counts what can be claimed, not everything in the list. To be called after each
    // change of the lists, as the notes for an empty list depend on it too.
    setBadge(achieved().size());
    challengeHolder_->setNothingView(!challengeHolder_->firstElemData());
    doneHolder_->setNothingView(!doneHolder_->firstElemData());
}

void AchieveTab::setData(const std::vector<Mission>& missions) {
    // Nothing is checked for duplicates here, so it is meant for lists that don't hold these
    // missions yet; checkMissions is the one for later additions.
    for (const Mission& mission : missions) push(std::make_shared<AchvHolder::ElemInfo>(mission, false));
    refreshMarks();
}

void AchieveTab::checkMissions(const std::vector<Mission>& missions) {
    for (const Mission& mission : missions) {
        auto info = std::make_shared<AchvHolder::ElemInfo>(mission, true);
        // A mission already among the challenges is passed over, and its entry is not updated.
        if (info->RewardStatus() != MissionRewardStatus::Recieved && !getChallengeElemInfo(mission.id)) push(info);
    }
    refreshMarks();
}

void AchieveTab::missionDone(const Achievement& info) {
    if (!info) return;
    // The status has to change first, because push goes by it; then the entry leaves the challenge
    // list, or it would stand in both.
    info->done();
    challengeHolder_->remove(info);
    push(info);
}

AchieveTab::Achievement AchieveTab::getChallengeElemInfo(const std::string& missionId) const {
    for (const Achievement& info : challengeHolder_->Elements())
        if (info->missionUid == StrId::cnv(missionId)) return info;
    return nullptr;
}

// --- what can be had

std::vector<AchieveTab::Achievement> AchieveTab::achieved() const {
    // Works on a copy, so the holder's own list stays whole.
    std::vector<Achievement> all = challengeHolder_->Elements();
    std::erase_if(all, [](const Achievement& info) { return info->RewardStatus() != MissionRewardStatus::Achive; });
    return all;
}

std::vector<std::string> AchieveTab::getAllAchieveMissions() const {
    std::vector<std::string> ids;
    for (const Achievement& info : achieved()) ids.push_back(info->id());
    return ids;
}

std::vector<AchieveTab::Achievement> AchieveTab::selectElemInfoList(int64_t current, int64_t most,
                                                                    std::vector<Achievement> list) {
    // The largest amounts come first, and equal ones keep their order.
    std::ranges::stable_sort(list, std::greater(), [](const Achievement& info) { return info->amount; });
    // Takes whatever still fits: with 50 of 100 and rewards of 40, 30 and 10, the 40 makes 90, the
    // 30 would make 120 and is left out, and the 10 just reaches 100. The sum is captured by
    // reference, so it carries on from one entry to the next.
    std::erase_if(list, [&](const Achievement& info) {
        if (current + info->amount > most) return true;
        current += info->amount;
        return false;
    });
    return list;
}

std::vector<std::string> AchieveTab::getAllAchieveMissionsWithoutOverResource() const {
    std::vector<Achievement> things, gold, energy, others;
    for (const Achievement& info : achieved()) {
        const bool isResource = CatalogTableAccessor::categoryOf(info->cId) == CatalogTableAccessor::Category::Resource;
        (!isResource                             ? things
         : info->cId == base::hashName("gold")   ? gold
         : info->cId == base::hashName("energy") ? energy
                                                 : others)
            .push_back(info);
    }
    const UserData::Resource& wallet = UserStatus::Instance()->resource;
    std::vector<std::string> ids;
    // Gold and energy are each reckoned from what the player has now, so a full purse leaves out
    // every gold reward but doesn't hold back energy.
    for (const auto& list : {things, selectElemInfoList(wallet.Gold(), wallet.GoldMax(), gold),
                             selectElemInfoList(wallet.Energy(), wallet.EnergyMax(), energy), others})
        for (const Achievement& info : list) ids.push_back(info->id());
    return ids;
}

// The lambdas copy info, so the entry stays alive until the answer is there, even if its row has
// gone.
void AchieveTab::onTapped(const Achievement& info) {
    claim(
        info,
        [=](auto onAnswer) {
            WebApi::Caller::api_achievement_end_missions({{"mission_ids", base::Value::list({info->id()})}}, onAnswer);
        },
        engine::whileAlive(*this, [=, this](const auto& result) {
            // Comes before the filter below, which looks into the done list.
            missionDone(info);
            std::vector<Mission> next = achievementsOf(result.Missions());
            // Of the missions in the answer, this leaves those of the same category that aren't
            // the one just claimed and aren't in the done list.
            std::erase_if(next, [&](const Mission& mission) {
                const Hash id = StrId::cnv(mission.id);
                return id == info->missionUid ||
                       Singleton<Achievement_MissionTableAccessor>::Instance()->getCategory(id) != info->category() ||
                       std::ranges::any_of(doneHolder_->Elements(),
                                           [&](const Achievement& done) { return done->missionUid == id; });
            });
            // Adds them marked as new and refreshes the badge, which covers the change by
            // missionDone as well.
            checkMissions(next);
        }));
}

}
