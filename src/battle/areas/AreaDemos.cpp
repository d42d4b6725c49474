// Scenes of an area: its beginnings and ends, talks, and the steps of lessons.
#include "app/Configs.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/BattleStartSetting.h"
#include "battle/NavigatorManager.h"
#include "battle/ProgressManager.h"
#include "battle/ScenarioPlayerBattle.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleAreaInfo.h"
#include "battle/areas/WaveManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/UIAttention.h"
#include "battle/hud/UITutorialCtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/tutorial/TipsWin.h"
#include "script/FunctionBinder.h"
#include "script/MirelFennicPlayerWrapper.h"
#include "sound/Player.h"
#include "ui/covers/Fader.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Unit.h"

using BattleNavigator::NavigatorManager;
using BattleUI::BattleUICtrl, BattleUI::Fx::BattleFxCtrl, BattleUI::UIAttention, BattleUI::Tutorial::UITutorialCtrl;
using FxType = BattleFxCtrl::FxType;
using engine::nextFrame, engine::Routine;
using FunctionUtil::FunctionBinder;

void AreaManager::bindDemos(FunctionBinder& b) {
    b.bindSAE("startBattleStartStageDemo", [this] { return startBattleStartStageDemo(); });
    b.bindSAE("startBattleClearStageDemo", [this] { return startBattleClearStageDemo(); });
    b.bindSAE("startBattleStartAreaDemo", [this] { return startBattleStartAreaDemo(); });
    b.bindSAE("startBattleClearAreaDemo", [this] { return startBattleClearAreaDemo(); });
    b.bindSAE("startBattleStartTutorial", [this] { return startBattleStartTutorial(); });

    const auto text = [](const ScrArg& arg) { return arg.Str().value_or(""); };
    b.bindSA("requestTalk",
             [=, this](const ScrArg& script, const ScrArg& label) { requestTalk(text(script), text(label), false); });
    b.bindSA("requestTalkBattle",
             [=, this](const ScrArg& script, const ScrArg& label) { requestTalk(text(script), text(label), true); });
    b.bindSAE("executeTalk",
              [=, this](ScrArg script, ScrArg label) { return executeTalk(text(script), text(label), false); });
    b.bindSAE("executeTalkBattle",
              [=, this](ScrArg script, ScrArg label) { return executeTalk(text(script), text(label), true); });
    b.bindSAE("waitTalk", [this] { return waitTalk(); });
}

// --- beginnings and ends

engine::StreamRun<engine::Unit> AreaManager::playCut(CutType cut, bool isEnd) {
    return RxEx::makeFromCB([=, this](std::function<void()> over) {
               cutDemoManager_->play(cut, areaInfo_->isFix, isEnd, std::move(over));
           })
        .run();
}

static Routine banners() {
    while (!BattleFxCtrl::Instance()->isFinishFx()) co_await nextFrame();
}

Routine AreaManager::startBattleStartStageDemo() {
    if (cutDemoManager_->IsSpecialDemo()) pauseWeather();
    const auto cut = playCut(CutType::StageStart, true);
    while (!cutDemoManager_->IsAnimationPlayTiming()) co_await nextFrame();
    co_await cut;
    co_await banners();
    if (cutDemoManager_->IsSpecialDemo()) releaseWeather();
}

static void beginBehindPlayer(WaveManager& waves) {
    waves.setPlayerStartParam();
    auto* camera = BattleCameraCtrl::Instance();
    if (auto* owner = camera ? camera->getOwnerTransform() : nullptr) camera->resetCamera(owner->position());
}

Routine AreaManager::startBattleStartAreaDemo() {
    beginBehindPlayer(*waveManager_);
    const UnitBase* unit = UnitManager::Instance()->getCurrentPlayer();
    const int slot = unit ? std::max(0, unit->objId.PlayerSlot()) : 0;
    const engine::Vector3 position = waveManager_->getPlayerPos(slot);
    const float yaw = waveManager_->getPlayerRot(slot).euler().y;
    cutDemoManager_->setAreaStartDemoFinishPosition(position, yaw);
    const auto cut = playCut(CutType::AreaStart, true);
    constexpr const char* cameraMove = "follow_0003";
    auto* moves = Battle::Instance()->FollowupCam();
    engine::StreamRun<engine::Unit> camera;
    if (moves && moves->getFollowupCamera(cameraMove))
        camera = RxEx::makeFromCB([=](std::function<void()> over) {
                     moves->requestPlay(
                         {cameraMove, unit ? unit->transform() : nullptr, position, yaw, {}, std::move(over)});
                 }).run();
    co_await nextFrame();

    if (!Battle::Instance()->IsTutorial()) showClearCondition();
    NavigatorManager::Instance()->startAreaTiming(areaInfo_->areaNum);
    // Nothing lies over the fight when it begins.
    co_await cut;
    co_await camera;
    co_await banners();
    setPlayerEnableCtrl(true);
    setPlayerEnableInput(false); // until the script says so
}

void AreaManager::showClearCondition() {
    const auto banner = std::make_shared<BattleUI::Fx::FxParam>();
    banner->texts = finishCondition_->makeClearConditionMessageText(getRegisterStrings("RULE_MSG_ID"));
    Sound::Player::playSE("efx_logo_hop_up_002");
    const size_t lines = banner->texts.size();
    BattleFxCtrl::Instance()->startFx(lines > 2    ? FxType::StartOperations3
                                      : lines == 2 ? FxType::StartOperations2
                                                   : FxType::StartOperations1,
                                      {.param = banner});
}

Routine AreaManager::startBattleStartTutorial() {
    beginBehindPlayer(*waveManager_);
    // There is no demo that would do these.
    Battle::Instance()->ProgressMan()->closeTips(nullptr, 0.25f, [] {}, false);
    waveManager_->requestStartBgm("");
    ServiceLocator<Fx::Fader>::Instance()->play(0, 0, false);
    co_await RxEx::makeFromCB([](std::function<void()> uncovered) {
        Foreground::Instance()->UniversalFader()->play(0, 0.25f, std::move(uncovered), true, true);
    });
    setPlayerEnableCtrl(true);
    setPlayerEnableInput(false);
}

Routine AreaManager::startBattleClearAreaDemo() {
    waveManager_->destroyAllSpPoints();
    const auto cut = playCut(CutType::AreaEnd, false);
    Sound::Player::playSE("efx_logo_hop_up_003");
    BattleFxCtrl::Instance()->startFx(FxType::NextStage);
    NavigatorManager::Instance()->areaCrearTiming();
    co_await cut;
    co_await banners();
}

Routine AreaManager::startBattleClearStageDemo() {
    BattleSoundPlayer::Instance()->stopBGM(0.25f);
    finishLastWaveFadeOut();
    waveManager_->destroyAllSpPoints();
    const auto cut = playCut(CutType::StageEnd, false);
    NavigatorManager::Instance()->stageCrearTiming();
    while (!cutDemoManager_->IsAnimationPlayTiming()) co_await nextFrame();
    co_await cut;
    co_await banners();
}

// --- talks

// Whom the player leads now.
static std::shared_ptr<UserData::Chara> leader() {
    const UnitBase* player = UnitManager::currentPlayer();
    const auto& units = Battle::Instance()->Setting()->playerSettings;
    const auto slot = size_t(player ? player->objId.PlayerSlot() : Battle::Instance()->MyPlayerNum());
    return slot < units.size() && units[slot] ? units[slot]->Character() : nullptr;
}

void AreaManager::requestTalk(const std::string& script, const std::string& label, bool isOverBattle) {
    isExecute_ = true;
    Scenario::ScenarioPlayerBattle::Request talk;
    talk.scriptId = script;
    talk.labelId = label;
    talk.onFinish = engine::whileAlive(*this, [this] { isExecute_ = false; });
    talk.noFadeOut = false;
    talk.texManager = Battle::Instance()->TexClusterManager();
    if (auto* bottom = isOverBattle ? BattleUICtrl::Instance()->getBgBottomRoot() : nullptr)
        talk.layouterParent = bottom->object();
    talk.isComeback = true;
    talk.character = leader();
    Battle::Instance()->ScenarioBattle()->request(std::move(talk));
}

Routine AreaManager::executeTalk(std::string script, std::string label, bool isOverBattle) {
    if (isExecute_) co_return; // another one is playing
    requestTalk(script, label, isOverBattle);
    while (isExecute_) co_await nextFrame();
}

Routine AreaManager::waitTalk() {
    while (isExecute_) co_await nextFrame();
}

// --- lessons

static UnitTutorialCtrl* lessonsOfPlayer() {
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    return player ? player->TutorialCtrl() : nullptr;
}

void AreaManager::bindLessons(FunctionBinder& b) {
    using Mission = UnitTutorialCtrl::MissionType;
    b.bindSA("resetActionCount", [] {
        if (auto* lessons = lessonsOfPlayer()) lessons->resetFlag();
    });
    b.bindSAE("waitPlayerAction", [this](ScrArg mission) { return waitPlayerAction(mission.I32()); });
    b.bindSAE("waitPlayerActionTime", [this](ScrArg mission, ScrArg missionTime) {
        if (auto* lessons = lessonsOfPlayer()) lessons->setCompleteTime(Mission(mission.I32()), missionTime.F());
        return waitPlayerAction(mission.I32());
    });

    b.bindSAE("loadUIAttention", [this] { return loadAttention(false); });
    b.bindSAE("loadUIAttentionInBattleNode", [this] { return loadAttention(true); });
    b.bindSA("dispUIAttention", [this](const ScrArg& type) {
        if (!attention_) return;
        attention_->inattention();
        attention_->attention(UIAttention::Type(type.I32()));
    });
    b.bindSA("eraseUIAttention", [this] {
        if (attention_) attention_->inattention();
    });
    b.bindSA("showTutorialText", [this](const ScrArg& message) {
        if (attention_) attention_->showText(message.Str().value_or(""));
    });
    b.bindSA("showTutorialSheetText", [this](const ScrArg& messageId) {
        if (attention_) attention_->showText(Configs::getMessageStr(messageId.Str().value_or("")));
    });
    b.bindSA("stopTutorialText", [this] {
        if (attention_) attention_->stopText();
    });
    b.bindSA("setDisableTutorialText", [this] {
        if (attention_) attention_->setActiveText(false);
    });

    b.bindSAE("openTips", [this](ScrArg message) { return openTips(message.Str().value_or(""), false); });
    b.bindSAE("openSquareTips", [this](ScrArg message) { return openTips(message.Str().value_or(""), true); });
    b.bindSAE("selectOperationAssistance", [this] { return selectOperationAssistance(); });
    b.bindSAE("prepareUITutorial", [this] { return prepareUITutorial(); });
    b.bindSAE("addUITutorialWindow", [this](ScrArg type) { return addUITutorialWindow(type.I32()); });
}

// Once all have fallen there may be nobody left to do it to.
Routine AreaManager::waitPlayerAction(int mission) {
    const auto isMissing = [=] {
        const auto* lessons = lessonsOfPlayer();
        return lessons && !lessons->isComplete(UnitTutorialCtrl::MissionType(mission));
    };
    while (isMissing() && !waveManager_->IsClearedBattle()) co_await nextFrame();
}

// Who is loaded stays, also where the script has ended meanwhile.
Routine AreaManager::loadAttention(bool isInBattle) {
    if (attention_) co_return;
    co_await RxEx::makeFromCB([isInBattle, self = engine::Ref<AreaManager>(this)](std::function<void()> loaded) {
        UIAttention::create(
            [=](UIAttention* attention) {
                if (self) self->attention_ = attention;
                loaded();
            },
            isInBattle ? BattleUICtrl::Instance()->getBgBottomRoot() : nullptr);
    });
}

Routine AreaManager::openTips(std::string tipsId, bool isSquare) {
    const base::Hash id = base::hashName(tipsId);
    if (Common::TipsWin::picturesOf(id).empty()) {
        Diagnostics::Error::stop("there are no tips " + tipsId);
        co_return;
    }
    const auto show = isSquare ? &Common::SquareTipsWin::Body::show : &Common::TutorialTipsWin::Body::show;
    co_await RxEx::makeFromCB(
        [=](std::function<void()> closed) { show(Game::TexManager(), id, [closed](auto*) { closed(); }); });
}

Routine AreaManager::selectOperationAssistance() {
    using Sub::UI::SimpleWindow::SimpleDialog;
    auto* shade = BattleFxCtrl::Instance()->Fader();
    const auto message = [](const char* id) { return Configs::getMessageStr(id); };
    const std::string title = message("BATTLE_MSG_TUTORIAL_ASSISTANCE_TITLE");
    shade->play({0, 0, 0, 0.5f}, 0, nullptr, false, true);
    co_await engine::seconds(0.8); // whoever taps away at enemies doesn't answer unawares
    const engine::Ref<engine::RectTransform> parent = BattleUICtrl::Instance()->getImportantMessageRoot();
    const bool isChosen = co_await RxEx::makeFromCB<bool>([=](std::function<void(bool)> answered) {
        const auto answer = [=](bool isYes) {
            return [=](SimpleDialog*) {
                answered(isYes);
                return true;
            };
        };
        SimpleDialog::createYesNo(parent, title, message("BATTLE_MSG_TUTORIAL_ASSISTANCE_SELECT"), answer(true),
                                  answer(false));
    });
    setAllUnitAssistance(isChosen);
    shade->play({0, 0, 0, 0}, 0, nullptr, false, true);
    co_await RxEx::makeFromCB([=](std::function<void()> closed) {
        SimpleDialog::createOk(parent, title, message("BATTLE_MSG_TUTORIAL_ASSISTANCE_AFTER"), [closed](SimpleDialog*) {
            closed();
            return true;
        });
    });
}

// After a retry they are still there, and tell only what nobody has read yet.
Routine AreaManager::prepareUITutorial() {
    if (tutorialCtrl_) co_return;
    co_await RxEx::makeFromCB([self = engine::Ref<AreaManager>(this)](std::function<void()> loaded) {
        UITutorialCtrl::create([=](UITutorialCtrl* ctrl) {
            if (self) self->tutorialCtrl_ = ctrl;
            loaded();
        });
    });
}

Routine AreaManager::addUITutorialWindow(int type) {
    using Type = UITutorialCtrl::Type;
    static const std::vector<Type> windows[] = {
        {Type::ChangeTarget},
        {Type::ChangeTarget, Type::SPSkill, Type::Skill},
        {Type::ChangeTarget, Type::ChangeUnit, Type::Supporter},
    };
    if (!tutorialCtrl_ || type < 0 || type >= int(std::size(windows))) co_return;
    tutorialCtrl_->addWindow(nullptr, windows[type]);
}
