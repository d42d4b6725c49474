/*
 * Lets the player lay cubes at dealers, hand them in, sell them or shorten the wait. Opening goes
 * in two steps: setup() builds the list from what the user owns, then the server's orders fill the
 * static list that resetDealer() pairs with the dealers by index. A tap changes the cube's own
 * marks, its place in elemInfo_ and the dealer together, after which the bonus, the description
 * line and the submit button are worked out again. What depends on the clock, such as the sale's
 * cool-down, is polled in eachUpdate().
 */
#include "screens/home/analyze/AnalyzeWindow.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "battle/BattleResult.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "net/webapi/caller/Analyze.h"
#include "net/webapi/records/Analyze.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonReward.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/home/analyze/CubeList.h"
#include "screens/home/analyze/TimeShortCutWindow.h"
#include "screens/result/Reward.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/items/Analyze_CubeTableAccessor.h"
#include "tables/items/Analyze_Switch_TimeTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::AnalyzeWin {

COMPONENT(AnalyzeWindow)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Guide = Common::TutorialMask::Root;
using Loading = Common::LoadingEffect::Type;
using Sub::UI::SimpleWindow::SimpleWindow;
using Timer::ServerClock;

// The class has a member play() too, which hides this one inside its methods; hence the calls
// there are written AnalyzeWin::play().
static void play(const char* sound) { ::Sound::Player::playSE(sound); }
// The amount of this item is what the window shows as the battery count and hands to the time
// windows.
static Hash ticket() { return StrId::cnv("ticket_010_01"); }
static bool isCube(Hash id) { return CatalogTableAccessor::categoryOf(id) == Category::Cube; }

void AnalyzeWindow::fields(engine::Fields& f) {
    f("dealer_", dealer_, 4);
    f("cubeLineDesc_", cubeLineDesc_);
    f("cubeDetailBtn_", cubeDetailBtn_);
    f("itemHolder_", itemHolder_);
    f("sort_", sort_);
    f("sortType_", sortType_);
    f("sortAscDsc_", sortAscDsc_);
    f("noCube_", noCube_);
    f("amount_", amount_);
    f("warning_", warning_);
    f("submit_", submit_);
    f("close_", close_);
    f("fadeBaseTemplate_", fadeBaseTemplate_);
    f("fadeBaseTransform_", fadeBaseTransform_);
    f("rewardNormalTemplate_", rewardNormalTemplate_);
    f("rewardRareTemplate_", rewardRareTemplate_);
    f("bufImage_", bufImage_, 4);
    f("sellButton_", sellButton_);
    f("sellAllRelic_", sellAllRelic_);
    f("sellAnim_", sellAnim_);
    f("sellInfo_", sellInfo_);
    f("sellAllCoolTime_", sellAllCoolTime_);
    f("sellAllReqTime_", sellAllReqTime_);
    f("fullChargeBtn_", fullChargeBtn_);
    f("sameTimeAnim_", sameTimeAnim_, "Change");
    f("sameTimeBounus_", sameTimeBounus_);
    f("batteryAmount_", batteryAmount_);
    f("btnListener_", btnListener_);
    f("WAIT_REWARD_FADE_OUT", WAIT_REWARD_FADE_OUT);
    f("REWARD_OUT", REWARD_OUT);
    f("rewardSec_", rewardSec_);
    f("waitTimeScale_", waitTimeScale_);
}

// --- set-up

void AnalyzeWindow::create(TexMngr* texMngr, OnClose onClose, bool isTutorial) {
    // The back key obeys the close button: while that is disabled, nothing closes. A body of
    // another type comes out of the cast as null; the window then closes all the same and onClose
    // gets null.
    const auto onBack = [onClose](SimpleWindow* window) {
        Game::gcCollect();
        auto* body = dynamic_cast<AnalyzeWindow*>(window->Body());
        if (body && !body->close_->isInteractable()) return; // it waits for the server, or teaches
        window->close();
        if (onClose) onClose(body);
    };
    SimpleWindow::create<AnalyzeWindow>(FramePageController::WindowRoot(), "AnalyzeWindow",
                                        {.size = engine::Vector2(700, 952),
                                         .backButtonCallback = onBack,
                                         .showCloseButton = false,
                                         .showBodyFrame = false},
                                        [=](AnalyzeWindow* body) { body->setup(texMngr, onClose, isTutorial); });
}

// reset() passes the texture manager on to the list, so it has to be stored first. Close is locked
// until the orders are in; in the tutorial the answer leaves it locked and starts the guide
// instead.
void AnalyzeWindow::setup(TexMngr* texMngr, const OnClose& onClose, bool isTutorial) {
    isTutorial_ = isTutorial;
    texManager_ = texMngr;
    close_->setInteractable(false);
    warning_->setActive(false);
    amount_->setText("");
    reset(onClose);
    // reset() has just filled elemInfos_, so this test can't move above it. Once the flag is
    // dropped, the answer unlocks close and skips guide().
    if (elemInfos_.empty()) isTutorial_ = false; // there is nothing to show her
    for (const auto& icon : bufImage_) icon->setup(texMngr);
    submit_->setInteractable(false);
    for (const auto& dealer : dealer_) {
        dealer->forceDisable();
        dealer->IsFirst = true;
    }
    const auto call = WebApi::Caller::api_analyze_get_orders().finally(
        [mark = Common::showLoading(Loading::Connecting)] { mark->end(); });
    engine::track<WebApi::Decoder::Api::Analyze::GetOrders>(
        apiHandle_, call.bindTo(*this), [this](const WebApi::Decoder::Api::Analyze::GetOrders& answer) {
            const auto result = answer.Result();
            UserStatus::Instance()->analyzeSlots.refresh(result.Orders());
            // The list is static and may still hold what setAnalyzeList() put there. Without the
            // clear, the new orders would land behind the old ones, and resetDealer(), going by
            // index, would bind the old.
            analyzeOrderList_g.clear();
            for (const auto order : result.Orders())
                analyzeOrderList_g.push_back(std::make_shared<DealerOrderModel>(order));
            for (const auto& dealer : dealer_) dealer->IsFirst = false;
            resetDealer();
            // An answer without a time keeps the one known so far. That is 0 at first, which lies
            // in the past, so eachUpdate() sees no wait.
            sellReady_ = result.SellReadyAt().value_or(sellReady_);
            if (!isTutorial_) close_->setInteractable(true);
            if (isTutorial_) guide();
        });
}

void AnalyzeWindow::reset(const OnClose& onClose) {
    // One empty place per dealer, so that a dealer's index fits elemInfo_ too. Until this is done,
    // eachUpdate() returns at once.
    elemInfo_.resize(dealer_.size());
    cubeDetailBtn_->onClick.add([this] {
        if (selectedElemInfo_)
            CubeInfoWindow::create(rectTransform(), selectedElemInfo_->id, "ITEM_WINDOW_MSG_DETAIL_TITLE",
                                   Category::Cube, nullptr);
    });
    checkSubmit();
    itemHolder_->setup(texManager_, [this](const std::shared_ptr<Common::CatalogHolder::ElemInfo>& info) {
        if (const auto cube = std::dynamic_pointer_cast<ScrollHolder::ElemInfo>(info)) onTapped(cube);
    });
    resetItemHolder();
    showCubeLine();
    setSortLabel();
    sort_->onClick.add([this] { openSort(); });
    submit_->onClick.add([this] { onSubmit(); });
    close_->onClick.add([this, onClose] {
        close([onClose, self = engine::Ref<AnalyzeWindow>(this)] {
            Game::gcCollect();
            if (onClose) onClose(self);
        });
    });
    showWarning();
    sellAllRelic_->setActive(false);
    btnListener_->setForceDisabled(true);
    // The sale starts from the dialog's callback, not from this tap.
    sellButton_->onClick.add([this] { CautionSellWindow::Body::create(rectTransform(), [this] { sellAll(); }); });
    // Times has one entry per dealer, in dealer order. On the way back, doForceReady() gets -1
    // where a single dealer's button passes its index.
    fullChargeBtn_->onClick.add([this] {
        TimeShortCutWindow::Body::Times times;
        for (const auto& dealer : dealer_) times.push_back(dealer->Remain());
        TimeShortCutWindow::Body::create(times, batteryAmountCache_,
                                         engine::whileAlive(*this, [this](int cost, bool isGem) {
                                             timeShortCutCB(cost, isGem, [=, this] { doForceReady(-1, cost, isGem); });
                                         }));
    });
}

// Binds orders to dealers by index and goes only as far as the shorter of the two: with 4 dealers
// and 3 orders, dealers 0 to 2 are set up and the last gets no handlers here.
void AnalyzeWindow::resetDealer() {
    for (size_t i = 0; i < std::min(dealer_.size(), analyzeOrderList_g.size()); ++i) {
        DealerInfo& dealer = *dealer_[i];
        dealer.setup(int(i), analyzeOrderList_g[i], texManager_);
        dealer.Btn()->onClick.add([this, i, &dealer] {
            if (dealer.Status() == DealerInfo::State::Waiting) return;
            AnalyzeWin::play("button_negative");
            const int before = filledSlots();
            // Num() holds for a selected cube at any dealer, so emptying dealer 1 also clears the
            // line of one selected at dealer 0, which stays marked there. A cube that is merely
            // looked at keeps its line.
            const bool isPlaced = selectedElemInfo_ && selectedElemInfo_->Num() >= 0; // until it is taken back
            takeBack(int(i));
            if (isPlaced) select(nullptr);
            showCubeLine();
            checkSubmit();
            showBonus(before);
        });
        // Lays down the first cube in list order that has no dealer. onTapped() looks for the free
        // dealer itself, from 0 up, so the cube can land at a lower one than the machine that was
        // tapped. When each cube has a dealer, nothing happens.
        dealer.Btn()->OnClickDisabled.add([this, &dealer] { // an empty machine shows a plus
            if (!dealer.isEmpty()) return;
            for (const auto& each : itemHolder_->Elements()) {
                const auto cube = std::dynamic_pointer_cast<ScrollHolder::ElemInfo>(each);
                if (cube && cube->Num() < 0) return onTapped(cube);
            }
        });
        dealer.TimeShortBtn()->onClick.add([this, i, &dealer] {
            if (dealer.Status() != DealerInfo::State::Waiting) return;
            AnalyzeWin::play("button_positive");
            // The callback may come when this window is gone, hence the Ref and its test instead
            // of a plain this.
            TimeShortCutWindow::Body::create(dealer.Remain(), batteryAmountCache_,
                                             [self = engine::Ref<AnalyzeWindow>(this), i](int cost, bool isGem) {
                                                 if (self)
                                                     self->timeShortCutCB(
                                                         cost, isGem, [=] { self->doForceReady(int(i), cost, isGem); });
                                             });
        });
    }
}

// Two steps in a row: an arrow at a cube's row, then one at the submit button. flatMap() starts
// the second when the first has delivered; without a mask nothing is shown.
void AnalyzeWindow::guide() {
    auto* mask = Guide::Instance();
    if (!mask) return;
    const auto firstCube = [this, mask](engine::Unit) {
        // Looked up when the step runs, not when the chain is built, so the row is one that the
        // list has by then.
        auto* row = itemHolder_->getInChildren<Common::CatalogHolder::Elem>();
        return mask->showArrow(row, "ANALYZE_ARW_20_2", true, Guide::Mode::Block);
    };
    const auto begin = [this, mask](engine::Unit) {
        return mask->showArrow(Guide::Target::create(submit_->object()), "ANALYZE_ARW_20_3", true, Guide::Mode::Block);
    };
    mask->blockWaitSt(0.5, firstCube)({}).flatMap(mask->blockWaitSt(0.5, begin)).bindTo(*this).subscribe();
}

// --- the cubes

Common::SortFilterWin::SaveData AnalyzeWindow::getSortSaveData() const {
    return {SORT_SAVE_NAME, nullptr, sortList_.createSortSetting("SORT_CUBELIST")};
}

// Climbs to the topmost parent before it searches, so `place` counts wherever it sits under the
// same root as the rewards' page, not just below that page.
static bool isAmongRewards(engine::Transform* place) {
    while (place->parent()) place = place->parent();
    return place->object()->getInChildren<StageResult::SubPages::Reward::Main>(true);
}

// The item list already counts what a battle gave, so among the rewards those amounts are taken
// off again: 5 held with 2 in clearRewardList gives 3. Elsewhere, or without an endBattle, the
// held amount is returned as it is.
int64_t AnalyzeWindow::knownAmount(Hash id, engine::Transform* place) {
    const auto user = UserStatus::Instance();
    int64_t amount = user->itemList.getAmount(id);
    const auto battle = user->btlResult;
    if (!isAmongRewards(place) || !battle || !battle->endBattle) return amount;
    // A list that is absent takes nothing off; an id listed twice is taken off twice.
    const auto holdBack = [&](const auto& rewards) {
        if (!rewards) return;
        for (const auto reward : rewards)
            if (StrId::cnv(reward.CatalogId()) == id) amount -= reward.Amount();
    };
    holdBack(battle->endBattle->clearRewardList);
    if (battle->endBattle->apiResultFro) {
        const auto frontier = battle->endBattle->apiResultFro.Detail();
        holdBack(frontier.MapClearRewards());
        holdBack(frontier.MapCompleteRewards());
        holdBack(frontier.ClearRewards());
    }
    // 1 held against 3 in the rewards would give -2; the floor keeps a negative number out of the
    // battery count.
    return std::max<int64_t>(amount, 0);
}

void AnalyzeWindow::resetItemHolder() {
    elemInfos_.clear();
    itemHolder_->removeAll();
    itemHolder_->resetViewPos(0);
    // One entry per single cube: 3 of one id become three entries with uniId 0, 1 and 2. Counting
    // restarts for each id, so only id and uniId together tell entries apart. Items that are no
    // cubes count 0 and are skipped.
    for (const auto& item : UserStatus::Instance()->itemList)
        for (int64_t i = 0, count = isCube(item.id) ? knownAmount(item.id, transform()) : 0; i < count; ++i)
            elemInfos_.push_back(std::make_shared<ScrollHolder::ElemInfo>(item.id, i));
    batteryAmountCache_ = knownAmount(ticket(), transform());
    const bool isAfterBattle = isAmongRewards(transform());
    sellButton_->object()->setActive(!isAfterBattle);
    if (isAfterBattle) close_->transform()->setLocalPosition({0, close_->transform()->localPosition().y, 0});
    batteryAmount_->setValue(double(batteryAmountCache_));
    fillHolder();
    // Counts what the holder has, so it must follow fillHolder().
    resetItemCount();
}

// Sorts a copy, which also turns the entries into the base type the holder takes. The entries
// themselves are shared and not rebuilt, so dealer numbers survive when openSort() empties the
// holder and fills it again.
void AnalyzeWindow::fillHolder() {
    std::vector<std::shared_ptr<Common::CatalogHolder::ElemInfo>> all(elemInfos_.begin(), elemInfos_.end());
    sortList_.sort(all, *getSortSaveData().sortSetting);
    itemHolder_->pushAll(all);
}

// Reaching the limit already counts as full: with a limit of 50, the 50th cube turns the text red.
// showWarning() goes by the same test.
void AnalyzeWindow::resetItemCount() {
    const int64_t count = int64_t(itemHolder_->Elements().size()), most = UserStatus::Instance()->MaxTotalCubeAmount();
    amount_->setText(base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_CUBE_AMOUNT"), count, most,
                                  count >= most ? "#e24856" : "#ffffff"));
    noCube_->setActive(count == 0);
    sort_->setInteractable(count > 0);
}

void AnalyzeWindow::showWarning() {
    warning_->setActive(int64_t(itemHolder_->Elements().size()) >= UserStatus::Instance()->MaxTotalCubeAmount());
}

void AnalyzeWindow::setSortLabel() {
    const auto saved = getSortSaveData();
    sortType_->setText(Configs::getMessageStr(sortList_.getOrderLabel(saved.sortSetting->currentOrder)));
    sortAscDsc_->setText(saved.sortSetting->directionLabel());
}

void AnalyzeWindow::openSort() {
    using SortWindow = Common::SortFilterWin::Body;
    const auto saved = std::make_shared<Common::SortFilterWin::SaveData>(getSortSaveData());
    // The window gets saved->sortSetting itself and may change it in place, so the choice to
    // compare with is kept as a copy.
    const auto before = *saved->sortSetting;
    SortWindow::create(
        rectTransform(), texManager_,
        [self = engine::Ref<AnalyzeWindow>(this), saved, before](SortWindow* window) {
            saved->sortSetting = window->getCurrentSort();
            if (!self || (saved->sortSetting->currentOrder == before.currentOrder &&
                          saved->sortSetting->currentIsAsc == before.currentIsAsc))
                return;
            // Saved before the refill, as fillHolder() and setSortLabel() fetch the setting again
            // through getSortSaveData().
            saved->save();
            self->itemHolder_->removeAll();
            self->itemHolder_->resetViewPos(0);
            self->fillHolder();
            self->setSortLabel();
        },
        nullptr, nullptr, saved->sortSetting);
}

// --- at the dealers

int AnalyzeWindow::filledSlots() const {
    // Counts the cubes noted in elemInfo_; it doesn't ask the dealers whether they are busy.
    return int(std::ranges::count_if(elemInfo_, [](const Cube& cube) { return cube != nullptr; }));
}

// Goes by the dealers themselves, not by elemInfo_; -1 means that none is empty.
int AnalyzeWindow::searchDealer() const {
    for (size_t i = 0; i < dealer_.size(); ++i)
        if (dealer_[i]->isEmpty()) return int(i);
    return -1;
}

// The slot must be a valid dealer index; it isn't tested. The dealer is released even if no cube
// is noted for the place. `cube` is a reference into elemInfo_, so the last line empties the
// place.
void AnalyzeWindow::takeBack(int slot) {
    dealer_[size_t(slot)]->releaseCube();
    Cube& cube = elemInfo_[size_t(slot)];
    if (!cube) return;
    cube->isSelected = false;
    cube->outSelect();
    cube = nullptr;
}

// The one whose line is shown. One that lies at a dealer stays marked.
void AnalyzeWindow::select(const Cube& cube) {
    // The old one is unmarked before the new one is marked, so choosing the same cube again leaves
    // it marked.
    if (selectedElemInfo_ && selectedElemInfo_->Num() < 0) selectedElemInfo_->isSelected = false;
    selectedElemInfo_ = cube;
    if (cube) cube->isSelected = true;
    cubeDetailBtn_->object()->setActive(cube != nullptr);
}

// A tap toggles. A cube at a dealer is taken back; another goes to the first free dealer, or is
// merely selected to show its line if none is free.
void AnalyzeWindow::onTapped(const Cube& cube) {
    AnalyzeWin::play("button_positive");
    const int before = filledSlots();
    // Compares pointers, so two cubes of the same id are told apart.
    const auto slot = std::ranges::find(elemInfo_, cube);
    if (slot != elemInfo_.end()) {
        takeBack(int(slot - elemInfo_.begin()));
        select(nullptr);
    } else {
        cube->outSelect();
        for (size_t i = 0; i < dealer_.size(); ++i) {
            // A dealer must be empty by his own state and have no cube noted. With dealer 0 busy
            // and a cube at 1, the next goes to 2 and gets number 2.
            if (!dealer_[i]->isEmpty() || elemInfo_[i]) continue;
            elemInfo_[i] = cube;
            dealer_[i]->setCube(cube->id);
            cube->numSelect(int(i));
            break;
        }
        select(cube);
    }
    showBonus(before);
    showCubeLine();
    checkSubmit();
}

// The display starts at two cubes. From 1 to 2 the flag alone brings it in; from 2 to 3, or back
// from 3 to 2, it is there already and plays "Change". An unchanged count leaves before anything
// moves.
void AnalyzeWindow::showBonus(int before) {
    const int after = filledSlots();
    if (after == before) return;
    if (after <= 1) return sameTimeAnim_->setFlag("Visible", false);
    sameTimeAnim_->setFlag("Visible", true);
    if (before > 1) sameTimeAnim_->play("Change", 0, 0);
    const auto& bonus = Singleton<DefinesTableAccessor>::Instance()->analyzeBulkBonus;
    // The table starts with the value for one cube, so 3 cubes read entry 2. A count beyond its
    // end shows 0.
    sameTimeBounus_->setValue(size_t(after) <= bonus.size() ? bonus[size_t(after) - 1] : 0);
}

void AnalyzeWindow::showCubeLine() {
    cubeDetailBtn_->object()->setActive(selectedElemInfo_ != nullptr);
    if (!selectedElemInfo_) return cubeLineDesc_->setText("");
    const auto& switches = *Singleton<Analyze_Switch_TimeTableAccessor>::Instance();
    const Hash id = selectedElemInfo_->id;
    const std::string date = switches.getSwitchDateTime(id);
    // Both sides are Japanese time, and the moment of the switch already counts as changed. An id
    // without a date keeps the text of the cube table.
    const bool hasChanged =
        !date.empty() && Timer::Statics::getJPTimeFromTableStr(date) <= Timer::ServerClock::CurrentJP();
    cubeLineDesc_->setText(Configs::getMessageStr(
        hasChanged ? switches.getLineDesc(id) : Singleton<Analyze_CubeTableAccessor>::Instance()->getLineDesc(id)));
}

// One cube is enough. Nothing watches elemInfo_, so whoever changes it has to call this
// afterwards.
void AnalyzeWindow::checkSubmit() { submit_->setInteractable(filledSlots() > 0); }

// --- frames

void AnalyzeWindow::eachUpdate() {
    if (!Parent() || elemInfo_.empty()) return;
    for (const auto& dealer : dealer_) dealer->update();
    const int64_t left = sellReady_ - ServerClock::CurrentUTS();
    // A sale needs cubes in the list, an expired wait and no cube laid at a dealer; a wait of
    // exactly 0 seconds has expired.
    sellButton_->setInteractable(!itemHolder_->Elements().empty() && left <= 0 && filledSlots() == 0);
    sellAllCoolTime_->setActive(left > 0);
    if (left > 0) {
        // Hours from 3600 seconds on, minutes below, both rounded up so that a running wait never
        // shows 0: 3601 gives 2 hours, 3599 gives 60 minutes and 1 gives 1 minute.
        const int64_t unit = left >= 3600 ? 3600 : 60;
        sellInfo_->setValue(double((left + unit - 1) / unit));
        sellAllReqTime_->setText(Configs::getMessageStr(unit == 3600 ? "P_RECYCLE_MSG_ANALYZE_SALE_TIME_HOUR"
                                                                     : "P_RECYCLE_MSG_ANALYZE_SALE_TIME_MIN"));
    }
    fullChargeBtn_->setInteractable(std::ranges::any_of(
        dealer_, [](const auto& dealer) { return dealer->Status() == DealerInfo::State::Waiting; }));
}

void AnalyzeWindow::destroyed() {
    apiHandle_ = nullptr;
    // Static, so without this it would outlive the window and keep its orders.
    analyzeOrderList_g.clear();
    selectedElemInfo_ = nullptr;
    // With no places left, eachUpdate() has nothing to do from here on.
    elemInfo_.clear();
    elemInfos_.clear();
}

}
