/*
 * Runs the page before a battle: it fetches what the server says of the stage, shows the stage,
 * its areas and the party, and lets the player pick a helper. preSetup names the stage,
 * preLoadingProcess fills backableData_g through take, and only then can setup run, since it reads
 * the supporters without asking whether they are there. After that callbacks drive the page: a
 * chosen helper, a turned page or a closed edit window refreshes the party pages or what depends
 * on them. The index of the shown party lives in PartyManager, where update copies it from the
 * current page.
 */
#include "screens/quest/briefing/StoryBriefing.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "base/OrderedMap.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/Frontier.h"
#include "net/webapi/caller/Stage.h"
#include "net/webapi/records/Frontier.h"
#include "net/webapi/records/Stage.h"
#include "screens/home/analyze/AnalyzeButton.h"
#include "screens/party/PartyEditFullWindow.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/StgMsnView.h"
#include "screens/quest/briefing/AdvWin.h"
#include "screens/quest/briefing/AreaHolder.h"
#include "screens/quest/briefing/PartyHolder.h"
#include "screens/quest/briefing/SubmitFx.h"
#include "screens/quest/lists/Guide.h"
#include "sound/Player.h"
#include "tables/characters/Advantage_CharaTableAccessor.h"
#include "tables/frontier/FrontierTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/Lessons.h"
#include "user/Unit.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

COMPONENT(Main)

using base::Hash;
using PartyManager = PartyTop::PartyEditManager;
using PartyMode = UserData::PlayerParty::Mode;
using engine::Stream;
using engine::Unit;
using SupportType = Quest_LevelTableAccessor::SupportType;

void Main::fields(engine::Fields& f) {
    f("onlyDfcObj_", onlyDfcObj_);
    f("onlyStoryObj_", onlyStoryObj_);
    f("title_", title_);
    f("banner_", banner_);
    f("scoreLbl_", scoreLbl_);
    f("scoreRoot_", scoreRoot_);
    f("stgMsnView_", stgMsnView_);
    f("areaHolder_", areaHolder_);
    f("areaHldImgDelay_", areaHldImgDelay_);
    f("perfectObj_", perfectObj_);
    f("perfectValue_", perfectValue_);
    // plan_ is a plain struct and no component, so the animator inside it is bound in its place.
    f("plan_", plan_.anim_, "Panel");
    f("partyHolder_", partyHolder_);
    f("partyEditBtn_", partyEditBtn_);
    f("partyPrevBtn_", partyPrevBtn_);
    f("partyNextBtn_", partyNextBtn_);
    f("fesAdvButton_", fesAdvButton_);
    f("fesAdv_", fesAdv_);
    f("supporter_", supporter_);
    f("submitButton_", submitButton_);
    f("analyzeBtn_", analyzeBtn_);
    f("submitFx_", submitFx_);
}

// --- what the server says of the stage

void Main::preSetup(const OpenParamPtr& openPrm) {
    // Null keeps the record, fetched supporters included, so preLoadingProcess has nothing to ask.
    // A new stage empties the whole record first; otherwise the helpers, the preset and the
    // perfect counts of the last one would stay.
    if (!openPrm) return;
    backableData_g = {};
    backableData_g.openPrm = openPrm;
}

void Main::take(const WebApi::Records<WebApi::Decoder::CommonAdvantageUnitType>& advantage,
                const WebApi::Records<WebApi::Decoder::CommonSupporterType>& supporters,
                const PresetData::Preset& preset, bool isNpcForced) {
    backableData_g.advUnits = advantage;
    // From here on the supporters count as fetched, even if the server sent none.
    auto& all = backableData_g.supporters.emplace();
    for (const auto supporter : supporters) all.push_back(std::make_shared<const Supporter::SupportData>(supporter));
    // Null stands for going without help, and is missing where the stage forces an NPC. Two
    // supporters make three entries, or two when forced; no supporters and no force leave the
    // single null that takesHelper looks for.
    if (!isNpcForced) all.push_back(nullptr);
    backableData_g.presetData = PresetData(preset);
}

// The support type hangs on the level, not on the section: Hard has a level id of its own, and any
// other difficulty uses the normal one.
static bool isNpcForced(const OpenParamQuest& quest) {
    const auto sections = quest.questType->SecTbl();
    const Hash id = StrId::cnv(quest.data.SectionId());
    const Hash level =
        StrId::cnv(quest.difficulty == Difficulty::Hard ? sections->getHard(id) : sections->getNormal(id));
    return quest.questType->LvTbl()->getSupportType(level) == SupportType::ForceNPC;
}

Stream<Unit> Main::StaticParameters::preLoadingProcess(const Unit&) {
    // Back from a battle the answer is still there, so the page can open without another request.
    if (backableData_g.supporters) return Stream<Unit>::value({});
    Stream<Unit> answer;
    if (const auto quest = std::dynamic_pointer_cast<const OpenParamQuest>(backableData_g.openPrm)) {
        // The level is sent one higher than the enum value, so 0 goes out as 1. The lambda holds
        // the shared pointer by value, which keeps the quest alive until the answer comes.
        answer = WebApi::Caller::api_singlequest_get_stage_info({{"quest_type", quest->questType->Index()},
                                                                 {"section_id", quest->data.SectionId()},
                                                                 {"level", int(quest->difficulty) + 1}})
                     .map([quest](const WebApi::Decoder::Api::Singlequest::GetStageInfo& info) {
                         const auto result = info.Result();
                         take(result.AdvantageUnits(), result.Supporters(), result.PresetUnits(), isNpcForced(*quest));
                     });
    } else if (const auto hex = std::dynamic_pointer_cast<const OpenParamFrontier>(backableData_g.openPrm)) {
        answer =
            WebApi::Caller::api_frontier_get_stage_info(
                {{"frontier_id", Singleton<FrontierTableAccessor>::Instance()->getKeyFromHash(hex->froId).value_or("")},
                 {"map_id", hex->mapId},
                 {"hex_id", hex->hexIdIndex}})
                .map([hex](const WebApi::Decoder::Api::Frontier::GetStageInfo& info) {
                    const auto result = info.Result();
                    // The open parameters of a hex already carry its support type, so no level
                    // table is needed here.
                    take(result.AdvantageUnits(), result.Supporters(), result.PresetUnits(),
                         hex->supType == int(SupportType::ForceNPC));
                    // Without this record both counts keep the 0 that preSetup left, and showStage
                    // hides the bonus.
                    if (const auto bonus = result.PerfectBonusInfo()) {
                        backableData_g.perfectSuccesses = int(bonus.SuccessNumber());
                        backableData_g.perfectGoal = int(bonus.SuccessNumberToGachapoint());
                    }
                });
    }
    // The mark is made inside the deferred function, so that merely building the stream doesn't
    // show it; finally takes it away again, also when the request fails.
    return Stream<Unit>::defer([answer] {
        const auto mark = Common::showLoading(Common::LoadingEffect::Type::Connecting);
        return answer.finally([mark] { mark->end(); });
    });
}

// --- the page

static int& shownParty() { return PartyManager::Instance()->showingNormalPartyIdx; }

void Main::setup(std::function<void()> backToPartList) {
    backToPartList_ = std::move(backToPartList);
    // The accessor is a singleton and outlives the page, so destroyed has to clear what is put in
    // here, or this stage's advantages would linger afterwards.
    Singleton<Advantage_CharaTableAccessor>::Instance()->setupQuestData(backableData_g.advUnits);
    showStage();
    showBanner();
    showAreas();
    supporter_->setup(
        texManager_, *backableData_g.supporters,
        [this](const Supporter::SupportPtr& supporter) { return isOffered(supporter); },
        [this](const Supporter::SupportPtr& supporter) { choose(supporter); });
    if (takesHelper()) { // the page comes in with the list
        openHelpers(true);
    } else {
        // Nobody will be picked here, and it is choose that otherwise brings the panel in.
        supporter_->hide();
        plan_.setVisibleAtOnce(true);
    }
    setupParty();

    fesAdv_->setup(texManager_);
    fesAdv_->hide();
    fesAdvButton_->setup(false, [this](bool isOn) { isOn ? fesAdv_->show() : fesAdv_->hide(); });
    updateAdvList(shownParty());
    if (analyzeBtn_) {
        analyzeBtn_->object()->setActive(!takesHelper()); // it can welcome the player, who has to see it then
        analyzeBtn_->setOnWindowClose(engine::whileAlive(*this, [this] { checkBattleReady(shownParty()); }));
    }
    submitButton_->setTappedSE("");
    submitButton_->onClick.add([this] { submit(); });
    if (Lessons::isAt("main_3rdBtl")) start(guide(this));
}

void Main::destroyed() {
    Singleton<Advantage_CharaTableAccessor>::Instance()->clearQuestData();
    SubPageBaseT::destroyed();
}

void Main::showStage() {
    const OpenParam& stage = *backableData_g.openPrm;
    const auto* quest = dynamic_cast<const OpenParamQuest*>(&stage);
    // A frontier stage has no difficulty and shows the group at 0.
    SectionList::showOnly(onlyDfcObj_, quest ? int(quest->difficulty) : 0);
    for (const auto& group : onlyStoryObj_) group.setVis(stage.questType == QuestType::SingleQuest());
    title_->setText(stage.secTitle);
    scoreRoot_->setActive(quest);
    if (quest) scoreLbl_->setTargetValue(quest->lvData.HighScore());
    stgMsnView_->reset(stage.stageMission);
    // A goal of 10 with 3 successes leaves 7; with 12 successes max holds it at 0 instead of -2.
    const int left = std::max(backableData_g.perfectGoal - backableData_g.perfectSuccesses, 0);
    const bool hasPerfect = stage.questType == QuestType::FrontierQuest() && backableData_g.perfectGoal > 0;
    perfectObj_->setActive(hasPerfect);
    perfectValue_->setValue(hasPerfect ? std::optional<double>(left) : std::nullopt);
}

// The picture under which the lists name it.
void Main::showBanner() {
    if (!banner_) return;
    banner_->setup(texManager_);
    const OpenParam* stage = backableData_g.openPrm.get();
    std::string picture;
    if (const auto* quest = dynamic_cast<const OpenParamQuest*>(stage))
        picture = quest->questType->SecTbl()->getBanner(StrId::cnv(quest->data.SectionId()));
    else if (const auto* hex = dynamic_cast<const OpenParamFrontier*>(stage)) // that of its map
        picture = Singleton<FrontierTableAccessor>::Instance()->getStageBanner(StrId::cnv(hex->froId));
    // An empty name and the word "none" both leave the image without a load.
    if (!picture.empty() && picture != "none") banner_->load(picture, picture);
}

void Main::showAreas() {
    const OpenParam& stage = *backableData_g.openPrm;
    const auto* hex = dynamic_cast<const OpenParamFrontier*>(&stage);
    // The weakness goes to the party pages and to the helpers alike, so that both judge by the
    // same target.
    areaHolder_->setup(texManager_, [this](Supporter::WeakAttr weakAttr) {
        partyHolder_->tgtWeakAttr = weakAttr;
        supporter_->setTgtWeakAttr(weakAttr);
    });
    // Each area goes in at the front, so area 0 ends up last, and the view is then set to position
    // 1. The pictures come one after another: with the default delay of 0.15, area 2 waits 0.3.
    for (int area = 0; area < stage.questType->StgTbl()->getAreaNum(stage.stageId); area++)
        areaHolder_->pushFront(std::make_shared<AreaHolder::ElemInfo>(
            AreaHolder::ElemInfo::Param{.questType = stage.questType,
                                        .playStatus = stage.playStatus,
                                        .areaNo = area,
                                        .stageId = base::hashName(stage.stageId),
                                        .imgDelayTime = float(area) * areaHldImgDelay_,
                                        .areaEAId = hex ? hex->areaEATblId : Hash(),
                                        .bossEAId = hex ? hex->bossEATblId : Hash()}));
    areaHolder_->resetViewPos(1);
    areaHolder_->firstSelect();
}

bool Main::update(float dt) {
    if (!SubPageBaseT::update(dt)) return false;
    // Both conditions protect the stored index. During editing the old page would overwrite a
    // value changed meanwhile, before the closing callback reads it; and the single page of a lent
    // party has index 0, which would throw the player back to her first party.
    const bool isHers = !isEditing_ && !backableData_g.presetData.IsEnabled(); // a lent party is no choice of hers
    if (const auto page = isHers ? partyHolder_->CurrentPageInfo() : nullptr) shownParty() = page->index;
    return true;
}

// --- the party

static void tellFixed() { Common::Toast::tell("P_QUESTTOP_MSG_NO_EDIT_TST"); }

void Main::setupParty() {
    partyHolder_->setup(texManager_, {.onFocusChange = [this] { onPartyChanged(); },
                                      .onSupporterSelect =
                                          [this] {
                                              if (!takesHelper())
                                                  return Common::Toast::tell("P_QUESTTOP_MSG_NO_SUPPORTER_TST");
                                              // While the festa list is open, a tap on the helper
                                              // does nothing.
                                              if (!fesAdvButton_->Current()) openHelpers(false);
                                          },
                                      .onTapPreset = &tellFixed});
    // Has to be known before updatePartyList makes the pages.
    partyHolder_->TakesSupporter = takesHelper();
    updatePartyList();
    partyEditBtn_->onClick.add([this] { editParty(); });
    // The button is disabled just where the stage lends a party, so a tap on it then tells why.
    partyEditBtn_->OnClickDisabled.add(&tellFixed);
    partyEditBtn_->setInteractable(!backableData_g.presetData.IsEnabled());
    partyPrevBtn_->onClick.add([this] { partyHolder_->snapNext(false); }); // pages run against the parties
    partyNextBtn_->onClick.add([this] { partyHolder_->snapPrev(false); });
}

void Main::updatePartyList() {
    const bool isPreset = backableData_g.presetData.IsEnabled();
    // At least one page is made, even if the settings count no party. The index is read before the
    // old pages go.
    const int count = isPreset ? 1 : std::max(PartyManager::PartySetting().getPartyCount(PartyMode::Normal), 1),
              index = shownParty();
    partyHolder_->removeAll();
    if (isPreset)
        partyHolder_->push(std::make_shared<PartyHolder::ElemInfo>(0, &backableData_g.presetData));
    else
        for (int i = 0; i < count; i++) partyHolder_->push(std::make_shared<PartyHolder::ElemInfo>(i));
    // Party 0 lies at 1 and the last one at 0: with five parties, index 1 gives 1 - 1/4 = 0.75. A
    // single page takes 1 directly, since the quotient would divide by zero.
    partyHolder_->resetViewPos(count > 1 ? 1 - float(index) / float(count - 1) : 1);
    // A preset has to pass 0 here: its last index is 0, and the player's own, say 2, would match
    // neither end and leave both arrows on. The readiness check below still gets her own index.
    checkPageChangeBtn(isPreset ? 0 : index, count - 1);
    checkBattleReady(index);
}

void Main::onPartyChanged() {
    const auto page = partyHolder_->CurrentPageInfo();
    if (!page) return;
    checkPageChangeBtn(page->index, partyHolder_->ElemNum() - 1);
    checkBattleReady(page->index);
    updateAdvList(page->index);
}

// max is the last index and not the count. With a single page both values are 0, and both arrows
// go.
void Main::checkPageChangeBtn(int current, int max) {
    partyPrevBtn_->object()->setActive(current != 0);
    partyNextBtn_->object()->setActive(current != max);
}

// It looks at the player's own party, also where the stage has another one.
void Main::checkBattleReady(int partyIdx) {
    BattleReadyCheck::Units units;
    // A party that isn't there leaves the list empty, and that is evaluated too, so readyCheck_
    // doesn't keep the result of another page.
    if (const auto party = PartyManager::Instance()->getParty(PartyMode::Normal, partyIdx))
        for (const auto& [slot, unit] : party->Units()) units.push_back(unit);
    readyCheck_ = BattleReadyCheck::evaluate(units);
}

// Gives a copy of the slots. A party that can't be found counts as an empty one, so callers
// needn't check.
UserData::Party::Slots Main::partyUnits() const {
    if (backableData_g.presetData.IsEnabled()) return backableData_g.presetData.Units();
    const auto party = PartyManager::Instance()->getParty(PartyMode::Normal, shownParty());
    return party ? party->Units() : UserData::Party::Slots();
}

// Where nobody can come along there is one entry, for nobody.
bool Main::takesHelper() { return backableData_g.supporters->size() != 1 || backableData_g.supporters->front(); }

// The story's own girls can't be there twice. Other players' characters are others, however alike.
bool Main::isOffered(const Supporter::SupportPtr& supporter) const {
    // Nobody and other players' characters pass at once. Only an NPC is compared with the party,
    // and only for her is characterSetting dereferenced.
    return !supporter || !supporter->isNpc || !isAmong(partyUnits(), *supporter->characterSetting);
}

void Main::openHelpers(bool isAtOnce) {
    // The panel goes without its animation either way; isAtOnce is just for the list.
    plan_.setVisibleAtOnce(false);
    supporter_->show(isAtOnce);
}

void Main::choose(const Supporter::SupportPtr& supporter) {
    supporterData_ = supporter;
    // Comes before updatePartyList, so that the new pages are made with the new helper. Null
    // passes through as a null unit, which means nobody.
    partyHolder_->setSupporter(supporter ? supporter->Unit() : nullptr, supporter && supporter->isNpc);
    updatePartyList();
    supporter_->hide();
    plan_.setVisible(true);
    // setup hid it for as long as the player had a helper to pick.
    if (analyzeBtn_) analyzeBtn_->object()->setActive(true);
}

void Main::editParty() {
    isEditing_ = partyHolder_->NowEditting = true;
    Common::FullscreenWindow::PartyEditFullWindow::show(texManager_, PartyMode::Normal, shownParty(), true,
                                                        engine::whileAlive(*this, [this] {
                                                            updatePartyList();
                                                            updateAdvList(shownParty());
                                                            // Falls last, so that the pages rest until they show
                                                            // the edited parties.
                                                            isEditing_ = partyHolder_->NowEditting = false;
                                                        }));
}

// --- what a festa brings

namespace {

struct Advantage {
    using Kind = AdvWin::Holder::ElemInfo::Kind;
    Kind kind;
    // pri places the entry in the list; Pts is a sum over the advantages that share its id.
    float pri;
    int Pts;
};
using Advantages = base::OrderedMap<Hash, Advantage>;

// The item itself, and who brings more of it: `place` in the party counts from 1.
void add(Advantages& all, const std::string& catalogId, int pts, const UserData::Unit* unit, int place) {
    const auto join = [&](Hash id, const Advantage& more) {
        // A known id only gains points and keeps its first kind and priority. A character who
        // brings two items thus stays at the place the first one gave her.
        if (Advantage* known = all.find(id))
            known->Pts += more.Pts;
        else
            all.set(id, more);
    };
    const Hash id = StrId::cnv(catalogId);
    const auto* line = CatalogTableAccessor::lineOf(id);
    // The factor of ten leaves room for members behind their item: a sortPriority of 3 gives the
    // item 30 and the member at place 2 gets 32, still short of 40 for the next item. An item
    // without a catalog line counts as 0.
    const float priority = line ? 10 * line->sortPriority : 0;
    // Without a fitting member the item is still listed, with 0 points, so the player sees what
    // she could earn.
    join(id, {Advantage::Kind::Target, priority, unit ? pts : 0});
    if (unit) join(unit->Character()->Id(), {Advantage::Kind::Chara, float(place) + priority, pts});
}

}

void Main::updateAdvList(int partyIdx) {
    const auto& units = backableData_g.advUnits;
    // Outside a festa, or without advantages for the stage, the button is hidden and the list
    // stays as it was.
    const bool isFesta = UserStatus::Instance()->festa.needShowAdvCharaNow() && units && !units.empty();
    fesAdvButton_->object()->setActive(isFesta);
    if (!isFesta) return;
    const auto party = PartyManager::Instance()->getParty(PartyMode::Normal, partyIdx);
    // Kept apart because one item may come with a ratio and with a count; those can't be added up,
    // and each has its own message.
    Advantages ratios, counts;
    for (const auto advantage : units) {
        // The first member with the right base id is taken, and a second one adds nothing. Slot 0
        // becomes place 1.
        const UserData::Unit* member = nullptr;
        int place = 0;
        if (party)
            for (const auto& [slot, unit] : party->Units())
                if (!member && unit && unit->Character() &&
                    unit->Character()->CharaBaseId() == advantage.UnitId().value_or("")) {
                    member = unit.get();
                    place = slot + 1;
                }
        for (const auto item : advantage.RatioItems())
            add(ratios, item.CatalogId().value_or(""), int(item.Ratio()), member, place);
        for (const auto item : advantage.CountItems())
            add(counts, item.CatalogId().value_or(""), int(item.Count()), member, place);
    }
    // Two members who bring 20 and 30 of an item make three entries: the item with 50, and each of
    // them with her own share. Ratios are put in before counts.
    AdvWin::Body::List list;
    for (const auto& [all, message] :
         {std::pair(&ratios, "FESTA_MSG_ADVCHR_RATE_TTL"), std::pair(&counts, "FESTA_MSG_ADVCHR_CNT_TTL")})
        for (const auto& [id, each] : *all)
            list.push_back(std::make_shared<AdvWin::Holder::ElemInfo>(
                each.pri, each.kind, id, base::format(Configs::getMessageStr(message), each.Pts)));
    fesAdv_->resetupList(1, std::move(list));
}

// --- the first time with somebody's help

engine::Routine Main::guide(engine::Ref<Main> self) {
    // self is taken by value, so the coroutine's frame keeps the reference through the waits.
    // Without a mask there is no guide, and the page works as usual.
    auto* mask = Guide::Mask::Instance();
    if (!mask) co_return;
    using Mode = Guide::Mask::Mode;
    // Nothing below uses it by name; it lives in the coroutine's frame through each wait and goes
    // when the guide ends.
    const Common::TutorialMask::Explanation explanation;
    co_await mask->blockWaitSt(1.0)({});
    co_await mask->showHitokoe_OLD("cbase_006_01", Guide::Mask::Texts{"MAIN_KOE_400_25_1", "MAIN_KOE_400_25_2"});
    co_await mask->blockWaitSt(0.5)({});
    const auto rows = self->supporter_->Holder()->AllActiveElemObj();
    if (!rows.empty()) co_await mask->showArrow(rows.front(), "MAIN_QUEST_SELECT_SUP", true, Mode::BlockAndNotTellTgt);
    ::Sound::Player::playSE("button_positive");
    const auto& all = *backableData_g.supporters;
    // The guide makes the choice itself, by the same choose that a pick in the list calls. It
    // takes the first entry that isOffered lets through, which passes over a story character who
    // is already in the party; if there is none, nothing is chosen.
    const auto first = std::ranges::find_if(all, [&](const auto& each) { return self->isOffered(each); });
    if (first != all.end()) self->choose(*first);
    co_await mask->blockWaitSt(1.0)({});
    co_await mask->showHitokoe_OLD("cbase_005_01", Guide::Mask::Texts{"MAIN_KOE_400_30_1", "MAIN_KOE_400_30_2"});
    co_await mask->blockWaitSt(0.5)({});
    // The button belongs to the panel that choose has brought back, so this arrow has to come
    // after the choice.
    co_await mask->showArrow(Guide::Mask::Target::create(self->submitButton_->object()), "MAIN_QUEST_SELECT_SALLY",
                             true, Mode::Block);
}

}
