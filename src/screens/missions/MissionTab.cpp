#include "screens/missions/MissionTab.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "net/webapi/caller/Mission.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/CommonReward.h"
#include "net/webapi/records/Mission.h"
#include "screens/shop/GachaPtWin.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/missions/Daily_MissionTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Common::MissionWin {

COMPONENT(MissionTab)

using base::Hash;

// --- a mission

namespace OfbHolder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

static std::string weaponText(const std::string& kind, const std::string& type) {
    static constexpr const char* types[2][4] = {
        {"MSN_MSG_TYPE_SWORD", "MSN_MSG_TYPE_HAMMER", "MSN_MSG_TYPE_SPEAR", "MSN_MSG_TYPE_DAGGER"},
        {"MSN_MSG_TYPE_RIFLE", "MSN_MSG_TYPE_BAZOOKA", "MSN_MSG_TYPE_MACHINEGUN", "MSN_MSG_TYPE_SNIPER"}};
    const int category = std::atoi(kind.c_str()), number = std::atoi(type.c_str());
    if (category < 1 || category > 2 || number < 1 || number > 4) return "";
    return Configs::getMessageStr(types[category - 1][number - 1]);
}

static std::string descriptionOf(Hash row, int64_t goal) {
    const auto& missions = *Singleton<Daily_MissionTableAccessor>::Instance();
    const auto values = missions.getValue1(row);
    auto value = [&](int at) { return values && at < values.Count() ? std::string(values[at]) : std::string(); };
    auto text = [](const char* key) { return Configs::getMessageStr(key); };
    using Category = ElemInfo::Category;
    switch (Category(missions.getCategory(row))) {
    case Category::WeaponUsed:
        return base::format(text("MSN_MSG_WEAPON_USED"), goal,
                            text(value(0) == "2" ? "MSN_MSG_CATEGORY_LONG" : "MSN_MSG_CATEGORY_SHORT"),
                            weaponText(value(0), value(1)));
    case Category::Recycled: return base::format(text("MSN_MSG_RECYCLED"), goal);
    case Category::Analyzed: return base::format(text("MSN_MSG_ANALYZED"), goal);
    case Category::ArmamentEnhanced: return base::format(text("MSN_MSG_ARMAMENT_ENHANCED"), goal);
    case Category::MultiPlayed: return base::format(text("MSN_MSG_MULTIPLAYED"), goal);
    case Category::Cleared:
    case Category::BirthdayCleared1:
    case Category::BirthdayCleared2: {
        const bool isPlain = Category(missions.getCategory(row)) == Category::Cleared;
        return base::format(
            text(isPlain ? "MSN_MSG_CLEARED" : "MSN_MSG_BIRTHDAY_CLEARED"), goal,
            Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(StrId::cnv(value(0)))));
    }
    }
    return "";
}

ElemInfo::ElemInfo(const Mission& mission)
    : missionNum(mission.number),
      progress(mission.progress),
      startAt(mission.startAt),
      endAt(mission.endAt),
      rewardStatus_(mission.status) {
    const auto& missions = *Singleton<Daily_MissionTableAccessor>::Instance();
    const Hash row = StrId::cnv(mission.id);
    const auto ids = missions.getRewardCatalogIds(row);
    const auto amounts = missions.getRewardAmounts(row);
    if (ids && ids.Count()) cId = base::hashName(std::string(ids[0]));
    if (amounts && amounts.Count()) amount = amounts[0];
    goal = missions.getValue2(row);
    name = Configs::getMessageStr(missions.getName(row));
    desc = descriptionOf(row, goal);
    sortPriority = missions.getSortPriority(row);
}

void Elem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    row_.fields(f);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& info) {
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    refresh();
}

void Elem::refresh() {
    const ElemInfo& info = *Info();
    row_.show(info.desc, info.amount, info.RewardStatus());
    const float share = float(info.progress) / MissionTab::PROGRESS_MAX;
    row_.showProgress(share, std::lrint(float(info.goal) * float(info.progress) / MissionTab::PROGRESS_MAX), info.goal);
    row_.new_->setActive(false);
    updateRemain();
}

void Elem::updateRemain() {
    const ElemInfo& info = *Info();
    const int64_t now = Timer::ServerClock::CurrentUTS();
    if (info.endAt < now) return row_.remain_->setText(Configs::getMessageStr("MSN_MSG_TIMEOUT"));
    if (info.startAt >= now) return;
    const int64_t minutes = (info.endAt - now) / 60, hours = minutes / 60 % 24; // whole days are left out
    row_.remain_->setText(hours < 1 ? base::format(Configs::getMessageStr("MSN_MSG_LEFT_MIN"), minutes % 60)
                                    : base::format(Configs::getMessageStr("MSN_MSG_LEFT_HOUR"), hours));
}

void Elem::update(float dt) {
    PageLayout::BaseHolders::Elem<ElemInfo>::update(dt);
    if (Info()) updateRemain();
}

void ScrollHolder::fields(engine::Fields& f) {
    RowList::fields(f);
    f("nothing_", nothing_);
}

void ScrollHolder::push(const Info& info) {
    auto* before = lastElemData();
    while (before && infoOf(before)->sortPriority >= info->sortPriority) before = before->PrevElem();
    pushAfter(before, info);
}

void ScrollHolder::setNothingView(bool visible) { nothing_->object()->setActive(visible); }

}

// --- the tab

void MissionTab::fields(engine::Fields& f) {
    f("ofbHolder_", ofbHolder_);
    f("alertMark_", alertMark_);
}

void MissionTab::setup(TexClusterForImage::ManagerRoot* texMngr) {
    ofbHolder_->setup(texMngr, [this](const InfoPtr& info) { onTappedRecieve(info); });
    alertMark_->setup(MiniAlertMark::Body::Mode::AlertMark);
}

void MissionTab::setBadge(size_t amount) {
    if (auto mark = alertMark_->Body) mark->amount = int(amount);
}

void MissionTab::eachUpdate() { alertMark_->update(Timer::Statics::fixedDeltaT(2, false)); }

engine::Stream<MissionTab::Missions> MissionTab::load() {
    return WebApi::Caller::api_dailymission_get_missions().map(
        [](const WebApi::Decoder::Api::Dailymission::GetMissions& answer) {
            Missions missions;
            for (const auto each : answer.Result().Missions())
                missions.push_back({each.MissionId().value_or(""), int(each.MissionNumber()),
                                    int(each.ProgressionRate()), each.StartAt(), each.EndAt(),
                                    MissionRewardStatus(each.RewardStatus())});
            return missions;
        });
}

void MissionTab::beginDay(std::function<void()> then) {
    tellInFrame(Configs::getMessageStr("SYSTEM_MSG_EXPIRE_ENDED_DIAG"), std::move(then));
    load().bindTo(*this).subscribe([this](const Missions& missions) {
        ofbHolder_->removeAll();
        setData(missions);
    });
}

void MissionTab::setData(const Missions& missions) {
    for (const auto& mission : missions)
        if (mission.status != MissionRewardStatus::Recieved)
            ofbHolder_->push(std::make_shared<OfbHolder::ElemInfo>(mission));
    checkMissions();
}

std::vector<int> MissionTab::numbersOf(bool withoutOver) const {
    std::vector<int> numbers;
    for (auto* elem = ofbHolder_->firstElemData(); elem; elem = elem->NextElem()) {
        const auto info = ofbHolder_->infoOf(elem);
        if (info->RewardStatus() == MissionRewardStatus::Achive &&
            !(withoutOver && isOverResource(info->cId, info->amount)))
            numbers.push_back(info->missionNum);
    }
    return numbers;
}
std::vector<int> MissionTab::getAllAchieveMissions() const { return numbersOf(false); }
std::vector<int> MissionTab::getAllAchieveMissionsWithoutOverResource() const { return numbersOf(true); }

void MissionTab::removeMissions(const std::vector<int>& numbers) {
    for (int number : numbers)
        for (auto* elem = ofbHolder_->firstElemData(); elem; elem = elem->NextElem())
            if (ofbHolder_->infoOf(elem)->missionNum == number) {
                ofbHolder_->remove(ofbHolder_->infoOf(elem));
                break;
            }
}

void MissionTab::checkMissions() {
    setBadge(getAllAchieveMissions().size());
    ofbHolder_->setNothingView(!ofbHolder_->firstElemData());
}

std::function<void()> MissionTab::beginClaim(MissionRewardStatus status, Hash catId, int64_t amount) {
    if (*isReceiving_) return nullptr;
    if (status != MissionRewardStatus::Achive) {
        ::Sound::Player::playSE("button_negative");
        return nullptr;
    }
    if (isOverResource(catId, amount)) {
        tellInFrame(Configs::getMessageStr("MSN_MSG_CANT_RECIEVE"));
        return nullptr;
    }
    ::Sound::Player::playSE("button_positive");
    *isReceiving_ = true;
    return [mark = showLoading(LoadingEffect::Type::Connecting), isReceiving = isReceiving_] {
        mark->end();
        *isReceiving = false;
    };
}

void MissionTab::onTappedRecieve(const InfoPtr& info) {
    if (info->endAt <= Timer::ServerClock::CurrentUTS()) return beginDay();
    const int number = info->missionNum;
    claim(
        info,
        [=](auto onAnswer) {
            WebApi::Caller::api_dailymission_end_missions({{"mission_numbers", base::Value::list({number})}}, onAnswer);
        },
        engine::whileAlive(*this, [=, this](const auto&) {
            removeMissions({number});
            checkMissions();
        }));
}

// --- what came

bool MissionTab::hasRewardsResource(const Rewards& rewards) {
    for (const auto reward : rewards) {
        const auto* line = CatalogTableAccessor::lineOf(StrId::cnv(reward.CatalogId()));
        if (line && line->category == CatalogTableAccessor::Category::Resource) return true;
    }
    return false;
}

std::string createRecieveResourcesMessage(const std::array<int64_t, 4>& more, const std::vector<std::string>& others) {
    static constexpr const char* names[] = {"SYSTEM_MSG_GOLD_NAME", "SYSTEM_MSG_ENERGY_NAME", "SYSTEM_MSG_GEM_NAME",
                                            "SYSTEM_MSG_GACHA_POINT_NAME"};
    if (others.empty() && std::ranges::all_of(more, [](int64_t each) { return each == 0; }))
        return Configs::getMessageStr("MSN_MSG_FULL");
    std::string text;
    for (size_t i = 0; i < more.size(); i++)
        if (more[i] > 0)
            text += base::format(Configs::getMessageStr("MSN_MSG_RECIEVE_ACHIEVEMENT_RESOURCE"),
                                 Configs::getMessageStr(names[i]), more[i]) +
                    "\n";
    for (const std::string& name : others)
        text += base::format(Configs::getMessageStr("MSN_MSG_RECIEVE_ACHIEVEMENT"), name) + "\n";
    while (text.ends_with('\n') || text.ends_with('\r')) text.pop_back();
    return text;
}

void MissionTab::recieveRewards(const Rewards& rewards, const WebApi::Decoder::CommonResourceType& before,
                                const WebApi::Decoder::CommonResourceType& after,
                                const WebApi::Decoder::CommonMaxResourceType& afterMax,
                                const WebApi::Decoder::CommonInventoryType& inventory) {
    std::vector<std::string> others;
    for (const auto reward : rewards) {
        const auto* line = CatalogTableAccessor::lineOf(StrId::cnv(reward.CatalogId()));
        if (line && line->category != CatalogTableAccessor::Category::Resource)
            others.push_back(Configs::getMessageStr(line->getName()));
    }
    std::array<int64_t, 4> more{};
    if (after && hasRewardsResource(rewards))
        more = {after.Gold() - before.Gold(), after.Energy() - before.Energy(), after.Gem() - before.Gem(),
                after.GachaPoint() - before.GachaPoint()};
    ::Sound::Player::playSE("jgl_lv_up");
    tellInFrame(
        createRecieveResourcesMessage(more, others),
        [] { Singleton<GachaPtWin::Manager>::Instance()->tryOpenWindow(nullptr); }, false);
    UserStatus::Instance()->updateUserParams(inventory, after, afterMax);
}

}
