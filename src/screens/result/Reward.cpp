#include "screens/result/Reward.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "battle/BattleResult.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "screens/home/analyze/AnalyzeButton.h"
#include "screens/result/ChestCovers.h"
#include "screens/result/ChestHolder.h"
#include "screens/result/CubeHolder.h"
#include "screens/result/FollowWindow.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult::SubPages::Reward {

COMPONENT(Main)

using Config::OptionParameters;
using Drop = EndBattleData::Drop;

constexpr float UntilTheFirstOpens = 2;

void Main::Mission::fields(engine::Fields& f) {
    f("off", off);
    f("on", on);
    f("already", already);
    f("text", text);
}

void Main::Layer::fields(engine::Fields& f) {
    f("obj", obj);
    f("row2use", row2use);
    f("row2Pos", row2Pos);
    f("row2Height", row2Height);
    f("row3use", row3use);
    f("row3Pos", row3Pos);
    f("row3Height", row3Height);
}

void Main::Layer::setup(bool raw3) {
    obj->object()->setActive(raw3 ? row3use : row2use);
    obj->setAnchoredPosition({obj->anchoredPosition().x, raw3 ? row3Pos : row2Pos});
    obj->setHeight(raw3 ? row3Height : row2Height);
}

void Main::fields(engine::Fields& f) {
    f("exitButton_", exitButton_);
    f("analyzeBtn_", analyzeBtn_);
    f("cubeHolder_", cubeHolder_);
    f("chestHolder_", chestHolder_);
    f("chestCover_", chestCover_);
    f("nothing_", nothing_);
    f("rootPIC_", rootPIC_);
    f("missions_", missions_);
    f("layer_", layer_);
}

static bool isCube(base::Hash id) {
    return CatalogTableAccessor::categoryOf(id) == CatalogTableAccessor::Category::Cube;
}

// Else it was a small game, in which gear plays no part.
static bool isFight(const auto& setting) {
    return !setting || !setting->stageTable || setting->stageTable->getStageType(setting->stageCode) < 100;
}

void Main::setup(std::function<void()> action) {
    exitButton_->onClick.add([this] { onClick(); });
    const auto& result = UserStatus::Instance()->btlResult;
    const auto& setting = UserStatus::Instance()->battleSetting;
    const auto& lessons = UserStatus::Instance()->tutorialData;
    const bool canHelpHerself =
        result && !result->isCleared && isFight(setting) && lessons.isFinishedFlag("labo_top_unlock");
    nothing_->setText(Configs::getMessageStr(canHelpHerself ? "P_RESULT_MSG_LBL_LOST" : "P_RESULT_MSG_LBL_NOTHING"));
    for (Layer& layer : layer_) layer.setup(setting && setting->missions);
    chestHolder_->setup(texManager_);
    cubeHolder_->setup(texManager_);
    if (!result || !result->endBattle) {
        Diagnostics::Error::warn("Stage Result Data is deficient");
        chestCover_->stop();
        analyzeBtn_->object()->setActive(false);
        return windowList_.setFinishCallback(std::move(action));
    }
    showMissions();
    showDrops(result->endBattle->dropList);
    windowSetup(action);
    if ((setting && setting->isOnlineMode) || !lessons.isFinishedFlag("analyze_unlock")) {
        analyzeBtn_->object()->setActive(false);
        auto* exit = exitButton_->rectTransform(); // alone it stands in the middle
        exit->setAnchoredPosition({0, exit->anchoredPosition().y});
    }
    analyzeBtn_->setOnWindowOpen([this] { exitButton_->setInteractable(false); });
    analyzeBtn_->setOnWindowClose(engine::whileAlive(*this, [this, action] {
        exitButton_->setInteractable(true);
        windowList_.forceClear();
        windowSetup(action); // there are fewer cubes now
    }));
}

void Main::showMissions() {
    const auto status = UserStatus::Instance();
    if (!status->battleSetting || !status->battleSetting->missions) return;
    const auto& missions = *status->battleSetting->missions;
    const auto& won = status->btlResult->endBattle->stgMisReward;
    for (size_t i = 0; i < missions_.size(); i++) {
        Mission& row = missions_[i];
        const bool isThere = i < missions.size();
        if (engine::Object* object = row.text->object()->parent()) object->setActive(isThere);
        if (!isThere) continue;
        bool isWonNow = false;
        if (won && won->missions)
            for (const auto mission : won->missions) isWonNow |= mission.Index() == int64_t(i);
        row.text->setText(missions[i].text);
        row.already->setActive(missions[i].isCleard);
        row.on->setActive(isWonNow && !missions[i].isCleard);
        row.off->setActive(!isWonNow && !missions[i].isCleard);
    }
}

// Who has helped comes last, and behind her what perfect stages bring. It is no strict order, so it is sorted in by
// hand.
static int compareChests(const Drop& a, const Drop& b) {
    if (bool(a.advantageCharaId.value) != bool(b.advantageCharaId.value)) return a.advantageCharaId.value ? 1 : -1;
    if (bool(a.perfectBonusCount) != bool(b.perfectBonusCount)) return a.perfectBonusCount ? 1 : -1;
    return int(a.sortPriority - b.sortPriority);
}

void Main::showDrops(const Drops& dropList) {
    Drops cubes, chests;
    for (const Drop& drop : dropList) (isCube(StrId::cnv(drop.id)) ? cubes : chests).push_back(drop);
    EndBattleData::sortDrops(cubes);
    for (size_t i = 1; i < chests.size(); i++)
        for (size_t j = i; j > 0 && compareChests(chests[j], chests[j - 1]) < 0; j--)
            std::swap(chests[j], chests[j - 1]);

    std::vector<int> types;
    for (const Drop& chest : chests) types.push_back(chest.type);
    chestCover_->setup(types, UntilTheFirstOpens);

    cubeHolder_->removeAll();
    for (const Drop& cube : cubes)
        cubeHolder_->push(std::make_shared<CubeHolder::ElemInfo>(cube.id, cube.amount, cube.type));
    cubeHolder_->resetViewPos(1);
    cubeHolder_->setPlayTime();

    chestHolder_->removeAll();
    const auto& covers = chestCover_->Elems();
    for (size_t i = 0; i < chests.size(); i++) {
        const Drop& chest = chests[i];
        chestHolder_->push(std::make_shared<ChestHolder::ElemInfo>(
            chest.id, chest.amount, chest.type, chest.advantageCharaId,
            i < covers.size() ? covers[i] : ChestCovers::Elem(), chest.perfectBonusCount));
    }
    chestHolder_->resetViewPos(0);
    chestHolder_->setupBonusView();
}

// --- what the player hears on the way out

static void toast(const char* id) {
    Common::Toast::Root::show(Common::Toast::Mode::Normal, Configs::getMessageStr(id), true);
}

static Sub::UI::SimpleWindow::SimpleWindowList::Opener notice(const char* title, const char* text) {
    return [title, text] {
        return Sub::UI::SimpleWindow::SimpleDialog::createOk(FramePageController::WindowRoot(),
                                                             Configs::getMessageStr(title),
                                                             Configs::getMessageStr(text), [](auto*) { return true; });
    };
}

void Main::windowSetup(const std::function<void()>& onFinishCallback) {
    windowList_.setFinishCallback(onFinishCallback);
    if (UserStatus::Instance()->btlResult->isCleared) {
        noticeCubes();
        noticeOverflow();
    }
    offerToFollow();
}

void Main::noticeCubes() {
    const auto status = UserStatus::Instance();
    int64_t held = 0;
    for (const auto& [id, amount] : status->itemList)
        if (isCube(id)) held += amount;
    const int64_t capacity = status->MaxTotalCubeAmount();
    if (held < capacity || held - cubeHolder_->ElemNum() >= capacity) return;
    if (Singleton<OptionParameters>::Instance()->IsShellOverflowWin)
        windowList_.add(notice("P_RESULT_MSG_COM_CUBE_MAX_TITLE", "P_RESULT_MSG_COM_CUBE_MAX_DESC"));
    else
        toast("P_RESULT_MSG_COM_CUBE_MAX_TOAST");
}

void Main::noticeOverflow() {
    const UserData::Resource& resource = UserStatus::Instance()->resource;
    const bool isGoldFull = resource.Gold() >= resource.GoldMax(),
               isEnergyFull = resource.Energy() >= resource.EnergyMax();
    if (!isGoldFull && !isEnergyFull) return;
    const auto [title, text] =
        isGoldFull && isEnergyFull
            ? std::pair("SYSTEM_MSG_OVERFLOW_GOLD_ENERGY_TITLE", "SYSTEM_MSG_OVERFLOW_GOLD_ENERGY_DESC")
        : isEnergyFull ? std::pair("SYSTEM_MSG_OVERFLOW_ENERGY_TITLE", "SYSTEM_MSG_OVERFLOW_ENERGY_DESC")
                       : std::pair("SYSTEM_MSG_OVERFLOW_GOLD_TITLE", "SYSTEM_MSG_OVERFLOW_GOLD_DESC");
    if (Singleton<OptionParameters>::Instance()->IsGoldAnimaOverflowWin)
        windowList_.add(notice(title, text));
    else
        toast(text);
}

void Main::offerToFollow() {
    const auto& result = *UserStatus::Instance()->btlResult;
    const auto& setting = UserStatus::Instance()->battleSetting;
    if (!setting || !setting->supporterId.value_or(0) || setting->supporterName.empty()) return;
    if (!result.isPlayed || !result.isCleared || !result.canFollow) return;
    windowList_.add([id = uint32_t(*setting->supporterId), name = setting->supporterName, lent = setting->supporter] {
        return FollowWindow::create(nullptr, id, name, lent);
    });
}

// --- each frame

bool Main::isPresented() const { return chestCover_->IsFinish() && cubeHolder_->IsFinish(); }

bool Main::update(float dt) {
    if (!SubPageBaseT::update(dt)) return false;
    chestCover_->update(dt);
    fInput_.update(rootPIC_->IsPointerInside());
    const bool isTapped = (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) ||
                          InputSystem::SystemButtonListener::isNextKeyTapped(*rootPIC_->object());
    if (!isForceFinish_ && isTapped) forceFinish();
    if (isPresented()) {
        rootPIC_->object()->setActive(false);
        confirmBy(exitButton_); // before, Return opens what is covered, as a tap does
    }
    if (!isFinish_ && isGoFinish_ && isPresented()) {
        isFinish_ = true;
        if (auto header = Common::VexilHeader::Root::Instance()) header->setTitle("");
        windowList_.play();
    }
    const engine::Ref<Main> self(this); // the last notice leads out
    windowList_.update();
    return self;
}

void Main::onClick() {
    isGoFinish_ = true;
    forceFinish();
}

void Main::forceFinish() {
    isForceFinish_ = true;
    if (!chestCover_->IsFinish()) chestCover_->forceFinish();
    if (!cubeHolder_->IsFinish()) cubeHolder_->forceFinish();
}

void Main::onExit() {
    windowList_.forceClose(false);
    closeItemDetail();
}

}
