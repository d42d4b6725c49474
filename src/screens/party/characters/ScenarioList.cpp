/*
 * Runs the page with the episodes of one actress, split over two tabs, and the panel through which
 * another actress can be picked. setup() takes the list that preLoadingProcess() has fetched,
 * reads the actress from the given character and fills the page from both. Two hashes steer what
 * is seen: actId_ decides whose episodes, colour and points are shown, charaId_ which character
 * stands beside them. Whoever changes actId_ has to call showActress(), refreshList() and then
 * showNewOnes(), since none of these runs by itself.
 */
#include "screens/party/characters/ScenarioList.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/StrId.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Quest.h"
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/catalog/detail/ResumeWin.h"
#include "sound/Player.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/scenario/Actress_ScenarioTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/pages/BackKeyChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::ArmamentTop::SubPages::ScenarioList {

COMPONENT(Main)

using base::Hash;
using Scenarios = Singleton<Actress_ScenarioTableAccessor>;
using Mark = Common::MiniAlertMark::Body::Mode;

void Main::NamePlate::fields(engine::Fields& f) {
    f("label_", label_);
    f("stars_", stars_, 4);
}

void Main::fields(engine::Fields& f) {
    f("charaImage_", charaImage_);
    f("resumeBtn_", resumeBtn_);
    f("lvView_", lvView_);
    f("scenarioCanvasGroup_", scenarioCanvasGroup_);
    f("mainScenarioHolder_", mainScenarioHolder_);
    f("subScenarioHolder_", subScenarioHolder_);
    f("scenarioTab_", scenarioTab_);
    f("mainScenarioNew_", mainScenarioNew_);
    f("subScenarioNew_", subScenarioNew_);
    f("noMainScenario_", noMainScenario_);
    f("noSubScenario_", noSubScenario_);
    f("namePlate_", namePlate_);
    f("apView_", apView_);
    f("lpView_", lpView_);
    f("charaChangeBtn_", charaChangeBtn_);
    f("charaSelecterAnim_", charaSelecterAnim_);
    f("charaSelecter_", charaSelecter_);
    f("charaHolder_", charaHolder_);
    f("charaSubmitBtn_", charaSubmitBtn_);
    f("charaCancelBtn_", charaCancelBtn_);
    f("charaSortBtn_", charaSortBtn_);
    f("sortType_", sortType_);
    f("sortAscDsc_", sortAscDsc_);
    f("charImageColor_", charImageColor_);
}

// The character isn't used: the request isn't narrowed to her, and refreshList() picks the
// episodes by actress later. That is why changing the actress in the panel needs no further
// request. Episodes with status ShortQuest also leave their required sections in notProgress,
// which refreshList() hands to each row.
engine::Stream<Episodes> Main::StaticParameters::preLoadingProcess(const CharaPtr&) {
    return WebApi::Caller::api_scenario_get_list().map([](const WebApi::Decoder::Api::Scenario::GetList& answer) {
        Episodes episodes;
        for (const auto record : answer.Result().Scenarios().Actress()) {
            // The reference from emplace_back() holds until allScenario grows again, so it may be
            // used within this pass but not kept.
            const ComuScenario& scenario = episodes.allScenario.emplace_back(record);
            if (scenario.status == Status::ShortQuest)
                episodes.notProgress.push_back(Scenarios::Instance()->getRequiredSections(scenario.scenarioUId));
        }
        return episodes;
    });
}

void Main::setup(TexManager* texManager, const CharaPtr& charaSetting, const Episodes& episodes) {
    // Without a character there is no actress to list, so this comes before any member is touched.
    if (!charaSetting) return Diagnostics::Error::stop("");
    texManager_ = texManager;
    episodes_ = episodes;
    if (const auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = true;
    charaImage_->setup(texManager);
    mainScenarioNew_->setup(Mark::AlertMark);
    subScenarioNew_->setup(Mark::AlertMark);
    for (const auto& holder : {mainScenarioHolder_, subScenarioHolder_})
        holder->List()->setup(texManager, [this](const Info& info) { onTapped(info); });
    // showCharacter() sets charaId_ but not actId_, so this is done by hand, and before
    // showActress(), refreshList() and fillSelecter(), which read it.
    actId_ = charaSetting->ActressId();
    showCharacter(charaSetting);
    showActress();
    refreshList();
    showNewOnes();

    // A tap in the panel moves the mark and the pending choice newCharaInfo_; the page itself
    // changes in closeSelecter(true). The old mark is cleared before the new one is set, so a
    // second tap on the same entry leaves it selected. The cast fits because fillSelecter() puts
    // in nothing but CharaSelect::ElemInfo.
    charaHolder_->setup(texManager, [this](const auto& info) {
        if (newCharaInfo_) newCharaInfo_->isSelected = false;
        newCharaInfo_ = std::dynamic_pointer_cast<CharaSelect::ElemInfo>(info);
        newCharaInfo_->isSelected = true;
        ::Sound::Player::playSE("button_positive");
    });
    fillSelecter();
    charaSelecter_->setActive(false);
    charaCancelBtn_->onClick.add([this] { closeSelecter(false); });
    charaSubmitBtn_->onClick.add([this] { closeSelecter(true); });
    charaChangeBtn_->onClick.add([this] { openSelecter(); });
    charaSortBtn_->onClick.add([this] { openSort(); });
    setSortLabel();
    resumeBtn_->onClick.add([this] {
        if (const auto* chara = UserStatus::Instance()->characterList.find(charaId_))
            Common::CharaDetailWin::Resume::Body::create(texManager_, *chara);
    });
    // The handler is set before tabChange(0), so a change reported by that call already reaches
    // changeTab().
    scenarioTab_->onChanged = [this](int, int index) { changeTab(index); };
    scenarioTab_->tabChange(0);
    // Comes last because guide() looks for its episode among the rows that refreshList() has put
    // into the main list.
    if (Lessons::isAt("main_1stCommu")) start(guide());
}

void Main::destroyed() {
    if (const auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = true;
}

bool Main::update(float dt) {
    if (!SubPageBaseT::update(dt)) return false;
    mainScenarioNew_->update(dt);
    subScenarioNew_->update(dt);
    return true;
}

// With the panel open, back presses its cancel button, so the pending choice is dropped through
// closeSelecter(false). That also clears isSelecterOpen_, and the next back takes the first
// branch.
bool Main::onTappedBackBtnCore() {
    if (!isSelecterOpen_) return true;
    charaCancelBtn_->forcePress();
    Common::BackKeyChecker::tellBackKeyProcIsDone();
    return false;
}

// --- the lists

void Main::refreshList() {
    // Rebuilds one tab in a single pass, so that the rows, the number on the mark and the text for
    // an empty list agree.
    const auto fill = [this](ScenarioHolder& holder, bool isMain, Common::MiniAlertMark::Handler& badge,
                             const Text& none) {
        Holder::ScrollHolder& list = *holder.List();
        // Read before the rows go and set again once the new ones are in: a refresh after an
        // episode leaves the player where she was.
        const float place = list.ViewPos();
        int fresh = 0;
        list.removeAll();
        for (const ComuScenario& scenario : episodes_.allScenario) {
            // allScenario holds the episodes of other actresses too; they are left out before a
            // row is made for them.
            if (Scenarios::Instance()->getTarget(scenario.scenarioUId) != actId_) continue;
            const auto info = std::make_shared<Holder::ElemInfo>(scenario, actId_, episodes_.notProgress);
            // The two calls below pass true and false, so an episode of this actress lands in
            // exactly one of the lists.
            if (info->isActressScenario != isMain) continue;
            list.push(info);
            // A new episode counts as 1, another as 0: four rows with one new among them put 1 on
            // the mark.
            fresh += info->IsNew();
        }
        badge.Body->amount = fresh;
        list.resetViewPos(place);
        none->object()->setActive(list.ElemNum() == 0);
    };
    fill(*mainScenarioHolder_, true, *mainScenarioNew_, noMainScenario_);
    fill(*subScenarioHolder_, false, *subScenarioNew_, noSubScenario_);
}

// Has to follow refreshList(), because it searches the rows and replaces the position restored
// there. It runs when an actress comes onto the page; after an episode refreshList() runs alone,
// which keeps the place.
void Main::showNewOnes() {
    for (const auto& holder : {mainScenarioHolder_, subScenarioHolder_})
        holder->List()->resetViewPos(holder->findNewPos());
}

// Index 0 is the main list, any other the sub list. `from` is simply the other holder and not a
// remembered one, so a first call with 0 also hides the sub list. `to` gets hide() before show(),
// so that it enters from the hidden state whatever it was before.
void Main::changeTab(int index) {
    const bool isSub = index != 0;
    const auto &from = isSub ? mainScenarioHolder_ : subScenarioHolder_,
               &to = isSub ? subScenarioHolder_ : mainScenarioHolder_;
    from->hide(false, isSub);
    to->hide(true, isSub);
    to->show(false, isSub);
}

// A locked episode isn't begun. If it is one of the main list, the page also turns to a character
// who is among those it requires, as far as the user has one.
void Main::onTapped(const Info& info) {
    if (info->IsOpen()) {
        ::Sound::Player::playSE("button_positive");
        return playScenario(info);
    }
    Common::Toast::tell("P_ARMATOP_MSG_SCENALIST_NOT_OPEN");
    if (info->isActressScenario) showCandidate(info);
}

// The rarer one first; of equal ones that which lists show first.
static bool isBetter(const UserData::Chara& a, const UserData::Chara& b) {
    const auto catalog = Singleton<CatalogTableAccessor>::Instance();
    const auto *x = catalog->get(a.Id()), *y = catalog->get(b.Id());
    // A character without a catalog line loses to one that has it: with x missing the answer is
    // false, with y alone missing it is true.
    if (!x || !y) return x;
    // At equal rarity the lower sortPriority wins: 10 against 30 gives -20, which is below 0. If
    // both values are equal, neither is better.
    return x->rarity != y->rarity ? x->rarity > y->rarity : int(x->sortPriority - y->sortPriority) < 0;
}

template <class Test>
static std::shared_ptr<UserData::Chara> bestOf(Test test) {
    std::shared_ptr<UserData::Chara> best;
    const auto status = UserStatus::Instance();
    // A later one has to be strictly better to replace the one found, so on a tie the first met
    // stays. The result is null if nobody passes the test.
    for (const auto& [id, chara] : status->characterList)
        if (test(*chara) && (!best || isBetter(*chara, *best))) best = chara;
    return best;
}

// Changes the character shown, and with her the one sent when an episode begins, but neither
// actId_ nor the lists. If the user has none of the required ones, everything stays as it is.
void Main::showCandidate(const Info& info) {
    const auto best = bestOf([&](const UserData::Chara& chara) {
        return std::ranges::find(info->requiredUnit, chara.Id()) != info->requiredUnit.end();
    });
    if (best) showCharacter(best);
}

// --- who is shown

void Main::NamePlate::show(Hash chrId) const {
    const size_t rarity = CatalogTableAccessor::rarityOf(chrId);
    // With four stars and rarity 3, stars 0 to 2 are switched on and star 3 off. A rarity above
    // the number of stars lights them all.
    for (size_t i = 0; i < stars_.size(); ++i) stars_[i]->setActive(i < rarity);
    // The name belongs to the actress and not to the character, hence the way over two tables:
    // character to actress, actress to message key.
    const Hash actress = Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(chrId);
    label_->setText(Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getName(actress)));
}

// Needs a character, as the pointer is followed at once. charaId_ set here is also what the resume
// button looks up and beginRun() passes on.
void Main::showCharacter(const CharaPtr& chara) {
    charaId_ = chara->Id();
    namePlate_.show(charaId_);
    lvView_->setText(
        base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_CHARA_LV"), int(chara->LvData().Lv())));
    const std::string picture = Singleton<Chara_BaseTableAccessor>::Instance()->getImage(charaId_);
    charaImage_->load(picture, picture);
}

void Main::showActress() {
    const auto colour = Singleton<ActressTableAccessor>::Instance()->getImageColor(actId_);
    // Brings a channel from 0..255 to 0..1, so 51 becomes 0.2. A channel missing from the table's
    // list counts as 0.
    const auto share = [&](int i) { return float(i < colour.Count() ? colour[i] : 0) / 255; };
    charImageColor_->setColour({share(0), share(1), share(2), 1});
    // An actress the user has no entry for is shown with 0 in both values.
    const auto* actress = UserStatus::Instance()->actressList.find(actId_);
    apView_->setValue(actress ? (*actress)->AP() : 0);
    lpView_->setValue(actress ? (*actress)->LP() : 0);
}

// --- the panel with all actresses

std::vector<Main::Selecter> Main::makeSelecters() {
    std::vector<Selecter> all;
    const auto status = UserStatus::Instance();
    // One entry for each actress in the user's list, with the best of her characters standing for
    // her. One without a character is left out, as there would be nobody to show.
    for (const auto& [actressId, actress] : status->actressList) {
        const auto best = bestOf([&](const UserData::Chara& chara) { return chara.ActressId() == actressId; });
        if (!best) continue;
        // Main and sub episodes count alike here, while the tabs have a mark each.
        const bool hasNew = std::ranges::any_of(episodes_.allScenario, [&](const ComuScenario& scenario) {
            return scenario.status == Status::New &&
                   Scenarios::Instance()->getTarget(scenario.scenarioUId) == actressId;
        });
        all.push_back(std::make_shared<CharaSelect::ElemInfo>(*best, hasNew));
    }
    return all;
}

// Makes new entries each time, so both pointers are dropped first and found again through actId_;
// the old ones would mark objects no longer in the panel. A tap that wasn't confirmed is therefore
// forgotten when the order changes. If the actress has no entry, both stay null, which the other
// methods allow for.
void Main::fillSelecter() {
    std::vector<std::shared_ptr<Common::CatalogHolder::ElemInfo>> all;
    newCharaInfo_ = selectCharaInfo_ = nullptr;
    for (const Selecter& info : makeSelecters()) {
        if (info->ActressId == actId_) newCharaInfo_ = selectCharaInfo_ = info;
        all.push_back(info);
    }
    if (newCharaInfo_) newCharaInfo_->isSelected = true;
    // The order is made in the vector, before the holder gets the entries.
    sortList_.sort(all, *getSortSaveData().sortSetting);
    charaHolder_->removeAll();
    charaHolder_->pushAll(all);
    charaHolder_->resetViewPos(0);
}

void Main::openSelecter() {
    isSelecterOpen_ = true;
    // closeSelecter(false) takes the mark away without giving it to the confirmed entry, so it is
    // set again on opening.
    if (newCharaInfo_) newCharaInfo_->isSelected = true;
    ::Sound::Player::playSE("button_positive");
    charaSelecter_->setActive(true);
    charaHolder_->refreshParam();
    charaSelecterAnim_->setTrigger("In");
}

void Main::closeSelecter(bool isChosen) {
    // The flag is read and cleared in one step, so a second press during the closing animation
    // does nothing.
    if (!std::exchange(isSelecterOpen_, false)) return;
    charaSelecterAnim_->setTrigger("Out");
    if (!isChosen) {
        if (newCharaInfo_) newCharaInfo_->isSelected = false;
        newCharaInfo_ = selectCharaInfo_;
        return;
    }
    // Both hashes are compared. After showCandidate() the character can differ from the panel's
    // entry although the actress is the same; confirming her then brings back the character of
    // that entry.
    if (!newCharaInfo_ || (newCharaInfo_->id == charaId_ && newCharaInfo_->ActressId == actId_)) return;
    selectCharaInfo_ = newCharaInfo_;
    actId_ = newCharaInfo_->ActressId;
    if (const auto* chara = UserStatus::Instance()->characterList.find(newCharaInfo_->id)) showCharacter(*chara);
    showActress();
    refreshList();
    showNewOnes();
}

// The panel's order, its label and the sort window all take their setting from here, so the label
// names the order the entries are in.
Common::SortFilterWin::SaveData Main::getSortSaveData() const {
    return {SORT_SAVE_NAME, nullptr, sortList_.createSortSetting(SORT_ID)};
}

void Main::openSort() {
    // Runs when the window reports a result, possibly much later, and touches members, hence the
    // tie to the page's life. The panel is refilled as a whole, since sorting happens in
    // fillSelecter().
    const auto sorted = engine::whileAlive(*this, [this] {
        fillSelecter();
        setSortLabel();
    });
    Common::SortFilterWin::Body::create(FramePageController::WindowRoot(), texManager_, getSortSaveData(), sorted);
}

void Main::setSortLabel() {
    const auto sort = getSortSaveData().sortSetting;
    sortType_->setText(Configs::getMessageStr(sortList_.getOrderLabel(sort->currentOrder)));
    sortAscDsc_->setText(sort->directionLabel());
}

}
