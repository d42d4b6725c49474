#include "screens/quest/lists/SectionList.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Quest.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/quest/RewardWebView.h"
#include "screens/quest/StgMsnView.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "tables/quest/Story_Quest_PartTableAccessor.h"
#include "tables/quest/Update_Quest_PartTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::SubPages::SectionList {

COMPONENT(Elem)
COMPONENT(ScrollHolder)
COMPONENT(SwitchBtn)

using base::Hash;
using Diagnostics::Error;

engine::Stream<WebApi::Decoder::Api::Quest::GetSections> load(const QuestType& type, Hash part, Hash chapter) {
    const auto partKey = &type == QuestType::SingleQuest()
                             ? Singleton<Story_Quest_PartTableAccessor>::Instance()->getKeyFromHash(part)
                             : Singleton<Update_Quest_PartTableAccessor>::Instance()->getKeyFromHash(part);
    const auto condition = base::Value::map({{"quest_type", type.Index()},
                                             {"part_id", partKey.value_or("")},
                                             {"chapter_id", type.ChapTbl()->getKeyFromHash(chapter).value_or("")}});
    return WebApi::Caller::api_quest_get_sections({{"conditions", base::Value::list({condition})}});
}

// --- what the tables tell

static bool isLevelWhole(const QuestType& questType, Hash id) {
    if (!questType.LvTbl()->getQuestId(id).empty()) return true;
    Error::warn("Table error : " + std::to_string(id.value) + "のQuestIdが不正です。");
    return false;
}

static bool hasStage(const QuestType& questType, Hash sectionId) {
    const Hash level = StrId::cnv(questType.SecTbl()->getNormal(sectionId));
    const std::string stage = level == Hash() ? "" : questType.LvTbl()->getQuestId(level);
    return !stage.empty() && questType.StgTbl()->get(stage);
}

// They are for battles only, though their sections may name a story too.
static bool isForRooms(const QuestType& questType) {
    return &questType == QuestType::MultiQuest() || &questType == QuestType::MultiEvent();
}

// Of a story each battle has two levels, of an event one.
bool isWhole(const QuestType& questType, Hash sectionId) {
    if (isForRooms(questType)) return hasStage(questType, sectionId);
    const bool isStory = &questType == QuestType::SingleQuest();
    const auto sections = questType.SecTbl();
    const Hash scenario = StrId::cnv(sections->getScenario(sectionId)),
               normal = StrId::cnv(sections->getNormal(sectionId)),
               hard = isStory ? StrId::cnv(sections->getHard(sectionId)) : normal, none;
    const std::string names = isStory ? "Scenario, Normal, Hard" : "Scenario, Normal";
    const char* wrong = nullptr;
    if (scenario == none && normal == none && hard == none)
        wrong = "の値が全てnoneが設定されています。";
    else if (scenario != none && normal != none && hard != none)
        wrong = "の値が全て設定されています。";
    if (wrong) {
        Error::warn("Table error : " + names + wrong);
        return false;
    }
    if (scenario == none && (normal == none || hard == none)) {
        Error::warn("Table error : Normal, Hardの値が足りません。");
        return false;
    }
    for (Hash level : {scenario, normal, hard == normal ? none : hard})
        if (level != none && !isLevelWhole(questType, level)) return false;
    return true;
}

// --- a section

using PlayStatus = ElemInfo::PlayStatus;

static PlayStatus statusOf(int64_t status) {
    if (status >= 0 && status <= 4) return PlayStatus(status);
    Error::warn("invalid status:" + std::to_string(status));
    return PlayStatus::Played;
}

ElemInfo::ElemInfo(const Section& section, Difficulty difficulty)
    : rawData(section),
      id(StrId::cnv(section.SectionId())),
      questType(QuestType::getFromIndex(section.QuestType())),
      startAt(section.StartAt().value_or(0)),
      expireAt(section.ExpireAt().value_or(0)),
      difficulty(difficulty) {
    const auto sections = questType ? questType->SecTbl() : nullptr;
    if (!sections) return;
    title = Configs::getMessageStr(sections->getName(id));
    desc = Configs::getMessageStr(sections->getDesc(id));
    titleStr = sections->getTitleStr(id);
    sortPriority = sections->getSortPriority(id);
    spriteName_ = sections->getBanner(id);
    scenarioId = StrId::cnv(sections->getScenario(id));
    if (scenarioId != Hash() && !isForRooms(*questType)) {
        playStatus = statusOf(section.Scenario().Status());
        return;
    }
    const bool isHard = difficulty == Difficulty::Hard;
    if (!isHard && difficulty != Difficulty::Normal)
        Error::warn("invalid difficulty:" + std::to_string(int(difficulty)));
    playStatus = statusOf((isHard ? section.Hard() : section.Normal()).Status());
    isAfterNormal = playStatus == PlayStatus::PriorNotice && section.Normal().Status() != int64_t(playStatus);
    const Hash level = StrId::cnv(isHard ? sections->getHard(id) : sections->getNormal(id));
    if (level == Hash()) return;
    const auto levels = questType->LvTbl();
    recomLv = levels->getRecomLv(level);
    for (Hash reward : levels->getFirstRewardCatalogIds(level)) rewardCatIds.push_back(reward);
    const std::string stage = levels->getQuestId(level);
    if (const auto* line = questType->StgTbl()->get(stage)) isRewardDetailEnable = line->stageType == 0;
    isPlayable = questType->StgTbl()->isPlayable(stage);
}

ElemInfo::SectionType ElemInfo::SecType() const {
    if (scenarioId == Hash()) return SectionType::Battle;
    return rawData.Quiz() ? SectionType::SubGame : SectionType::Scenario;
}

bool ElemInfo::IsNotStart() const {
    return playStatus == PlayStatus::PriorNotice ||
           (playStatus == PlayStatus::New && Timer::ServerClock::CurrentUTS() < startAt);
}

// --- a line

void ToggleVisObj::fields(engine::Fields& f) { f("obj", obj); }
void ToggleVisObj::setVis(bool vis) const {
    for (const auto& each : obj) each->setActive(vis);
}
void showOnly(const std::vector<ToggleVisObj>& groups, int index) {
    for (size_t i = 0; i < groups.size(); i++) groups[i].setVis(int(i) == index);
}
void showOnly(const std::vector<engine::Ref<engine::Object>>& objects, int index) {
    for (size_t i = 0; i < objects.size(); i++)
        if (objects[i]) objects[i]->setActive(int(i) == index);
}

void Elem::RewardIcon::fields(engine::Fields& f) {
    f("image", image);
    f("emptyMark", emptyMark);
    f("checkMark", checkMark);
}

void Elem::fields(engine::Fields& f) {
    ElemCore::fields(f);
    f("title_", title_, 1);
    f("ttlIndexLbl_", ttlIndexLbl_, 1);
    f("playStatusRoot_", playStatusRoot_, 5);
    f("notStart_", notStart_);
    f("lockMask_", lockMask_);
    f("startAt_", startAt_);
    f("battleRoot_", battleRoot_);
    f("scenarioRoot_", scenarioRoot_);
    f("subgameRoot_", subgameRoot_);
    f("battlePages_", battlePages_, 3);
    f("onlyDfcObj_", onlyDfcObj_);
    f("rewardIcons_", rewardIcons_);
    f("rewardDetailBtn_", rewardDetailBtn_);
    f("rewardDetailBtnPIC_", rewardDetailBtnPIC_);
    f("stgMsnView_", stgMsnView_);
    f("recomLvLbl_", recomLvLbl_);
    f("recomLvNoneMark_", recomLvNoneMark_);
    f("elemWidthL_", elemWidthL_);
    f("elemWidthS_", elemWidthS_);
}

void Elem::firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           Common::PageLayout::BaseHolders::TexManager* texManager) {
    ElemCore::firstInitialize(slidableDirection, texManager);
    for (const RewardIcon& icon : rewardIcons_) icon.image->setup(texManager);
    rewardDetailBtn_->onClick.add([this] { openRewards(); });
}

void Elem::openRewards() {
    const auto info = Info();
    if (!info || !info->questType) return;
    const auto key = info->questType->SecTbl()->getKeyFromHash(info->id);
    RewardWebView::open(key.value_or(""), info->questType->Index(), info->difficulty);
}

// When it opens, or with what.
static std::string startOf(const ElemInfo& info, const std::string& message) {
    if (info.isAfterNormal) return Configs::getMessageStr("P_QUESTTOP_MSG_SSEC_AFTER_NORMAL");
    if (info.startAt == 0) return "";
    const base::DateTime start = Timer::Statics::uts2JPTime(info.startAt);
    return base::format(Configs::getMessageStr(message), start.month(), start.day(), start.hour(), start.minute());
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    const auto info = std::static_pointer_cast<ElemInfo>(entry);
    const auto type = info->SecType();
    battleRoot_->setActive(type == ElemInfo::SectionType::Battle);
    scenarioRoot_->setActive(type == ElemInfo::SectionType::Scenario);
    subgameRoot_->setActive(type == ElemInfo::SectionType::SubGame);
    const bool isNotStart = info->IsNotStart();
    elemWidth_ = type == ElemInfo::SectionType::Battle || isNotStart ? elemWidthL_ : elemWidthS_;
    ElemCore::reset(parent, entry);

    for (const auto& label : title_) label->setText(info->title);
    for (const auto& label : ttlIndexLbl_) label->setText(info->titleStr);
    showOnly(playStatusRoot_, info->isAfterNormal ? -1 : int(info->playStatus));
    notStart_->setActive(isNotStart);
    if (lockMask_) lockMask_->setActive(!info->isPlayable);
    startAt_->setText(startOf(*info, static_cast<ScrollHolder&>(parent).StartMessage()));
    showOnly(onlyDfcObj_, int(info->difficulty));
    if (type != ElemInfo::SectionType::Battle) return;

    showRewards(*info);
    rewardDetailBtn_->setInteractable(info->isRewardDetailEnable);
    for (const auto& view : stgMsnView_) view->reset(info->rawData, info->difficulty);
    recomLvNoneMark_->setActive(info->recomLv == 0);
    recomLvLbl_->object()->setActive(false);
    if (info->recomLv == 0) return;
    recomLvLbl_->playFromValue = 0; // it counts up whenever it comes into view
    recomLvLbl_->setTargetValue(info->recomLv, true);
    recomLvLbl_->object()->setActive(true);
}

void Elem::showRewards(const ElemInfo& info) {
    for (size_t i = 0; i < rewardIcons_.size(); i++) {
        const RewardIcon& icon = rewardIcons_[i];
        const bool isThere = i < info.rewardCatIds.size();
        icon.emptyMark->setActive(!isThere);
        icon.image->object()->setActive(isThere);
        icon.checkMark->setActive(isThere && info.IsGotClearReward());
        if (!isThere) continue;
        icon.image->load(info.rewardCatIds[i]);
        if (icon.image->Body) icon.image->Body->isValid = !info.IsGotClearReward();
    }
}

void Elem::update(float dt) {
    ElemCore::update(dt);
    const auto info = Info();
    if (!info) return;
    auto* list = static_cast<ScrollHolder*>(Parent());
    if (!lastHolded_ && IsHolded() && rewardDetailBtnPIC_->IsPointerInsideLast()) { // the button's own press
        list->haltControl();
        halt();
    }
    lastHolded_ = IsHolded();
    const bool isBattle = info->SecType() == ElemInfo::SectionType::Battle;
    showOnly(battlePages_, int(list->visMode));
    for (const auto& label : title_) label->object()->setActive(list->visMode == VisMode::Normal || !isBattle);
}

// --- the list

void ScrollHolder::fields(engine::Fields& f) {
    RowList::fields(f);
    f("startMessage_", startMessage_);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texManager, std::function<void(const Info& info)> onTapped) {
    setupCore(rows(texManager, std::move(onTapped)));
}

void ScrollHolder::refresh(const std::vector<ElemInfo::Section>& sections, Difficulty difficulty, float viewPos) {
    removeAll();
    for (const ElemInfo::Section& section : sections) {
        const QuestType* type = QuestType::getFromIndex(section.QuestType());
        if (type && isWhole(*type, StrId::cnv(section.SectionId())))
            push(std::make_shared<ElemInfo>(section, difficulty));
        else
            Error::warn("");
    }
    resetViewPos(viewPos);
}

// --- switches

void SwitchBtn::fields(engine::Fields& f) {
    SelectBtnBase::fields(f);
    f("modeObj_", modeObj_);
}

void SwitchBtn::select(int index) {
    selIndex_ = index;
    refreshVis();
}

void SwitchBtn::refreshVis() {
    SelectBtnBase::refreshVis();
    showOnly(modeObj_, selIndex_);
}

}
