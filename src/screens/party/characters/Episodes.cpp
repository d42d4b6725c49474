/*
 * Turns the server's episode records into list rows, and marks which actresses have new episodes.
 * An element joins a record's status with what the tables demand: points, a character at some
 * level, a section of the story. The status alone decides whether a row is open; for a closed one
 * the reasons are worked out from the user's present state when the row is reset. Rows enter the
 * list one at a time, each at the place its table index gives it.
 */
#include "screens/party/characters/Episodes.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/records/CommonQuest.h"
#include "screens/quest/QuestType.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/quest/Quest_ChapterTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Story_Quest_PartTableAccessor.h"
#include "tables/scenario/Actress_ScenarioTableAccessor.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::ArmamentTop::SubPages::ScenarioList {

using base::Hash;
using Scenarios = Singleton<Actress_ScenarioTableAccessor>;
using Charas = Singleton<Chara_BaseTableAccessor>;

// The number from the server is cast unchecked, so a status may hold a value that has no name in
// the enum. IsOpen then decides by range alone.
ComuScenario::ComuScenario(const WebApi::Decoder::CommonScenarioType& data)
    : scenarioUId(StrId::cnv(data.ScenarioId())), status(Status(int(data.Status()))), type(int(data.Type())) {}

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

// --- an episode

bool ElemInfo::checkActressId(const std::string& key, int rarity) {
    // The endings do not simply count up: rarity 3 goes with _04, rarity 4 with _05 or _70, and
    // _03 fits none. A rarity outside 1 to 4 matches no key, so the constructor finds no unit for
    // it.
    switch (rarity) {
    case 1: return key.ends_with("_01");
    case 2: return key.ends_with("_02");
    case 3: return key.ends_with("_04");
    case 4: return key.ends_with("_05") || key.ends_with("_70");
    default: return false;
    }
}

ElemInfo::ElemInfo(const ComuScenario& info, Hash actId, const std::vector<std::string>& notProgress)
    : id(info.scenarioUId), status(info.status), actId(actId) {
    const auto table = Scenarios::Instance();
    // A whole number held as a float, which is what makes the comparison in ScrollHolder::push
    // work.
    sortPriority = float(table->getIndex(id));
    isActressScenario = table->getScenarioGroup(id) != 1;
    title = Configs::getMessageStr(table->getName(id));
    requiredFanNumber = table->getRequiredPoint(id);
    requiredTrust = table->getRequiredLovePoint(id);
    requiredSections = table->getRequiredSections(id);
    // True only if a section is demanded and the server listed it as not cleared; an episode
    // without such a demand never waits.
    waitsForSection =
        !requiredSections.empty() && std::ranges::find(notProgress, requiredSections) != notProgress.end();
    scenarioScriptName = table->getActressScenarioScript(id);
    btnImage = table->getButton(id);
    // A unit named by the table goes first, and the rules by rarity are then not looked at.
    if (const Hash unit = table->getTargetUnit(id); unit != Hash()) {
        requiredUnit = {unit};
        requiredUnitLevel = table->getTargetUnitLevel(id);
        return;
    }
    // Otherwise any card of this actress with the right rarity will do. The keys of the whole
    // character table are searched, owned or not, so that the lock text can name a card the player
    // lacks.
    const int rarity = table->getTargetActressRarity(id);
    for (const std::string& key : Charas::Instance()->Keys())
        if (checkActressId(key, rarity) && Charas::Instance()->getActressId(key) == actId)
            requiredUnit.push_back(StrId::cnv(key));
    // Without a matching card the level stays 0 and reasonOfUnit has nothing to demand.
    if (!requiredUnit.empty()) requiredUnitLevel = table->getTargetActressLevel(id);
}

// The episode before this one, as the texts say how ids are put together. One without four parts has none.
static std::string nameOfPrevious(Hash id) {
    const auto table = Scenarios::Instance();
    const std::string own = table->getId(id),
                      splitters = Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_MISSIONID_SPLITTER");
    // Each character of the splitter text splits on its own. If "_" is among them, "a_b_c_d_07"
    // gives five parts, of which the first four are used.
    std::vector<std::string> parts(1);
    for (const char c : own) {
        if (splitters.find(c) != std::string::npos)
            parts.emplace_back();
        else
            parts.back() += c;
    }
    if (parts.size() < 4) return "";
    // The last part of the earlier id isn't known, so 0 to 98 are tried until a key exists in the
    // same group with a number one lower: for number 3 it looks for 2. If none fits, the name is
    // empty.
    for (int i = 0; i < 99; ++i) {
        const std::string key = base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_MISSIONID_FORMAT"),
                                             parts[0], parts[1], parts[2], parts[3], i);
        if (table->containsKey(key) && table->getScenarioGroup(key) == table->getScenarioGroup(id) &&
            table->getScenarioNumber(key) == table->getScenarioNumber(id) - 1)
            return Configs::getMessageStr(table->getName(key));
    }
    return "";
}

static std::string reasonOfUnit(const ElemInfo& info) {
    // An empty answer means that the unit is no obstacle; lockReasons drops it.
    if (info.requiredUnit.empty()) return "";
    const auto status = UserStatus::Instance();
    // The owned one with the highest level, as the nearest to the goal. If level 30 is needed and
    // two are owned at 12 and 25, the text names the one at 25. On a tie the first stays.
    std::shared_ptr<UserData::Chara> best;
    for (const Hash id : info.requiredUnit)
        if (const auto* owned = status->characterList.find(id))
            if (!best || (*owned)->LvData().Lv() > best->LvData().Lv()) best = *owned;
    if (best && best->LvData().Lv() >= info.requiredUnitLevel) return "";
    // With none owned, the first possible card stands for them all.
    const Hash id = best ? best->Id() : info.requiredUnit.front();
    const std::string name = Configs::getMessageStr(Charas::Instance()->getName(id));
    const int rarity = CatalogTableAccessor::rarityOf(id);
    // A level below 2 is met by just having her, so the text asks for the character alone;
    // otherwise it names the level too.
    return !best && info.requiredUnitLevel < 2
               ? base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_LOCK_NO_CHARA"), name, rarity)
               : base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_LOCK_CHARA_LV"), name, rarity,
                              info.requiredUnitLevel);
}

std::string ElemInfo::lockReasons() const {
    std::vector<std::string> lines;
    const auto status = UserStatus::Instance();
    const auto* actress = status->actressList.find(actId);
    // Either kind of points is enough, so the line appears only when both fall short. With 100 and
    // 50 needed, 120 and 10 give no line. An actress not in the list gives none either.
    if (actress && (*actress)->AP() < requiredFanNumber && (*actress)->LP() < requiredTrust)
        lines.push_back(
            base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_LOCK_ACTRESSPOINT"),
                         Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_REQUIRED_ACT_POINT"), requiredFanNumber,
                         Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_REQUIRED_TRUST_POINT"), requiredTrust));
    lines.push_back(reasonOfUnit(*this));
    if (waitsForSection) {
        const auto* story = QuestTop::QuestType::SingleQuest();
        const auto sections = story->SecTbl();
        const auto& parts = *Singleton<Story_Quest_PartTableAccessor>::Instance();
        lines.push_back(
            base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_LOCK_STAGE"),
                         Configs::getMessageStr(parts.getName(sections->getPartId(requiredSections))),
                         Configs::getMessageStr(story->ChapTbl()->getName(sections->getChapterId(requiredSections))),
                         Configs::getMessageStr(sections->getName(requiredSections))));
    }
    // The local status hides the member, hence this->.
    if (this->status == Status::ShortScenario)
        lines.push_back(
            base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_LOCK_SCENARIO"), nameOfPrevious(id)));
    // Empty entries are skipped, so no blank lines arise between the reasons or at the ends.
    std::string all;
    for (const std::string& line : lines)
        if (!line.empty()) all += (all.empty() ? "" : "\n") + line;
    return all;
}

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    row_.fields(f);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    // The base goes first, as Info() is read right after it and has to belong to the new entry.
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    const auto info = Info();
    if (info->IsOpen())
        row_.showOpen(info->title, info->IsNew());
    else
        row_.showClosed(base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_LOCK_TITLE"), info->title),
                        info->lockReasons());
}

// --- all of them

void ScrollHolder::setup(Common::PageLayout::BaseHolders::TexManager* texManager,
                         std::function<void(const Info&)> onTapped) {
    setupCore(rows(texManager, std::move(onTapped)));
}

void ScrollHolder::push(const Info& info) {
    auto* next = firstElemData();
    while (next && std::floor(infoOf(next)->sortPriority - info->sortPriority) <= 0) next = next->NextElem();
    pushAfter(next ? next->PrevElem() : lastElemData(), info);
}

float ScrollHolder::ElemHeight() const { return row_->rectTransform()->size().y; }

}

COMPONENT(ScenarioHolder)
COMPONENT(Tab)

void ScenarioHolder::fields(engine::Fields& f) { f("scenarioHolder_", scenarioHolder_); }

float ScenarioHolder::findNewPos() const {
    return Common::PageLayout::viewPosOfFirst(*scenarioHolder_, [](const auto& info) { return info->IsNew(); });
}

void Tab::tabChange(int dst) {
    // Called before the index changes, so Index() still gives the old tab inside the callback.
    // Choosing the same tab again is reported too.
    if (onChanged) onChanged(selectedIndex, dst);
    selectedIndex = dst;
}

// --- whose episodes

namespace CharaSelect {

COMPONENT(ElemAttachment)

using Common::CatalogHolder::ShowMode;

ElemInfo::ElemInfo(const UserData::Chara& chara, bool hasNewScenario)
    : Common::CatalogHolder::ElemInfo(chara.Id()), ActressId(chara.ActressId()), HasNewScenario(hasNewScenario) {}

void ElemAttachment::fields(engine::Fields& f) {
    f("normalNewScenario_", normalNewScenario_);
    f("detailNewScenario_", detailNewScenario_);
}

void ElemAttachment::reset(Common::CatalogHolder::Elem* parent,
                           const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) {
    Common::CatalogHolder::ElemAttachment::reset(parent, info);
    // Simple is only the start; update passes the real mode in later.
    refreshShowMode(ShowMode::Simple);
}

void ElemAttachment::update(float, ShowMode showMode) { refreshShowMode(showMode); }

void ElemAttachment::refreshShowMode(ShowMode showMode) {
    // No info, or info of another kind, counts as nothing new and turns both marks off.
    const auto* info = dynamic_cast<const ElemInfo*>(info_.get());
    const bool isNew = info && info->HasNewScenario, isDetail = showMode == ShowMode::Detail;
    // Repeated on each refresh in detail mode, so that the mark stays last among its siblings even
    // if others were added meanwhile.
    if (isDetail) detailNewScenario_->transform()->setLast();
    normalNewScenario_->setActive(isNew && !isDetail);
    detailNewScenario_->setActive(isNew && isDetail);
}

}

}
