// Scenes of an area: its beginnings and ends, talks, and the steps of lessons.
#include "app/Configs.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/NavigatorManager.h"
#include "battle/ProgressManager.h"
#include "battle/ScenarioPlayerBattle.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BattleAreaInfo.h"
#include "battle/areas/TimeLimitBoss.h"
#include "battle/areas/WaveManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/cameras/FollowupCameraCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/hud/BattleFxCtrl.h"
#include "battle/hud/BattleFxFader.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/UIAttention.h"
#include "battle/hud/UITutorialCtrl.h"
#include "battle/skills/JustCounts.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/tutorial/TipsWin.h"
#include "script/FunctionBinder.h"
#include "script/MirelFennicPlayerWrapper.h"
#include "sound/Player.h"
#include "ui/Fader.h"
#include "ui/Foreground.h"
#include "ui/SimpleDialog.h"
#include "ui/UniversalFader.h"

using BattleNavigator::NavigatorManager;
using BattleUI::BattleUICtrl, BattleUI::Fx::BattleFxCtrl, BattleUI::UIAttention, BattleUI::Tutorial::UITutorialCtrl;
using FxType = BattleFxCtrl::FxType;
using engine::nextFrame, engine::Routine;
using FunctionUtil::FunctionBinder;

// Callbacks come also after the battle has gone.
static std::function<void()> ends(AreaManager* area, bool AreaManager::* flag) {
    return [area = engine::Ref<AreaManager>(area), flag] {
        if (area) (*area).*flag = false;
    };
}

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

void AreaManager::playCut(CutType cut, bool isEnd) {
    isRunning_ = true;
    cutDemoManager_->play(cut, areaInfo_->isFix, isEnd, ends(this, &AreaManager::isRunning_));
}

Routine AreaManager::startBattleStartStageDemo() {
    if (cutDemoManager_->IsSpecialDemo()) pauseWeather();
    playCut(CutType::StageStart, true);
    while (!cutDemoManager_->IsAnimationPlayTiming()) co_await nextFrame();
    while (isRunning_ || isFading_ || !BattleFxCtrl::Instance()->isFinishFx()) co_await nextFrame();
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
    playCut(CutType::AreaStart, true);
    constexpr const char* cameraMove = "follow_0003";
    auto* moves = Battle::Instance()->FollowupCam();
    isRunningCam_ = moves && moves->getFollowupCamera(cameraMove);
    if (isRunningCam_)
        moves->requestPlay({cameraMove,
                            unit ? unit->transform() : nullptr,
                            position,
                            yaw,
                            {},
                            ends(this, &AreaManager::isRunningCam_)});
    co_await nextFrame();

    if (!Battle::Instance()->IsTutorial()) showClearCondition();
    NavigatorManager::Instance()->startAreaTiming(areaInfo_->areaNum);
    // Nothing lies over the fight when it begins.
    while (isRunning_ || isRunningCam_ || !BattleFxCtrl::Instance()->isFinishFx()) co_await nextFrame();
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
    isFading_ = true;
    Battle::Instance()->ProgressMan()->closeTips(nullptr, 0.25f, [] {}, false); // there is no demo that would do it
    ServiceLocator<Fx::Fader>::Instance()->play(0, 0, false);
    Foreground::Instance()->UniversalFader()->play(0, 0.25f, ends(this, &AreaManager::isFading_), true, true);
    while (isFading_) co_await nextFrame();
    setPlayerEnableCtrl(true);
    setPlayerEnableInput(false);
}

Routine AreaManager::startBattleClearAreaDemo() {
    waveManager_->destroyAllSpPoints();
    playCut(CutType::AreaEnd, false);
    Sound::Player::playSE("efx_logo_hop_up_003");
    BattleFxCtrl::Instance()->startFx(FxType::NextStage);
    NavigatorManager::Instance()->areaCrearTiming();
    while (isRunning_ || !BattleFxCtrl::Instance()->isFinishFx()) co_await nextFrame();
}

Routine AreaManager::startBattleClearStageDemo() {
    BattleSoundPlayer::Instance()->stopBGM(0.25f);
    finishLastWaveFadeOut();
    waveManager_->destroyAllSpPoints();
    playCut(CutType::StageEnd, false);
    NavigatorManager::Instance()->stageCrearTiming();
    while (!cutDemoManager_->IsAnimationPlayTiming()) co_await nextFrame();
    while (isRunning_ || !BattleFxCtrl::Instance()->isFinishFx()) co_await nextFrame();
}

// --- talks

void AreaManager::requestTalk(const std::string& script, const std::string& label, bool isOverBattle) {
    isExecute_ = true;
    Scenario::ScenarioPlayerBattle::Request talk;
    talk.scriptId = script;
    talk.labelId = label;
    talk.onFinish = ends(this, &AreaManager::isExecute_);
    talk.noFadeOut = false;
    talk.texManager = Battle::Instance()->TexClusterManager();
    if (auto* bottom = isOverBattle ? BattleUICtrl::Instance()->getBgBottomRoot() : nullptr)
        talk.layouterParent = bottom->object();
    talk.isComeback = true;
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

Routine AreaManager::waitPlayerAction(int mission) {
    const auto isMissing = [=] {
        const auto* lessons = lessonsOfPlayer();
        return lessons && !lessons->isComplete(UnitTutorialCtrl::MissionType(mission));
    };
    while (isMissing()) co_await nextFrame();
}

Routine AreaManager::loadAttention(bool isInBattle) {
    const auto isOver = std::make_shared<bool>(bool(attention_)); // also where nobody has it
    if (!attention_)
        UIAttention::create(
            [=, self = engine::Ref<AreaManager>(this)](UIAttention* attention) {
                *isOver = true;
                if (self) self->attention_ = attention;
            },
            isInBattle ? BattleUICtrl::Instance()->getBgBottomRoot() : nullptr);
    do co_await nextFrame();
    while (!*isOver);
}

Routine AreaManager::openTips(std::string tipsId, bool isSquare) {
    const base::Hash id = base::hashName(tipsId);
    if (Common::TipsWin::picturesOf(id).empty()) {
        Diagnostics::Error::stop("there are no tips " + tipsId);
        co_return;
    }
    isRunning_ = true;
    const auto show = isSquare ? &Common::SquareTipsWin::Body::show : &Common::TutorialTipsWin::Body::show;
    show(Game::TexManager(), id, [end = ends(this, &AreaManager::isRunning_)](auto*) { end(); });
    while (isRunning_) co_await nextFrame();
}

Routine AreaManager::selectOperationAssistance() {
    using Sub::UI::SimpleWindow::SimpleDialog;
    auto* shade = BattleFxCtrl::Instance()->Fader();
    const auto message = [](const char* id) { return Configs::getMessageStr(id); };
    const std::string title = message("BATTLE_MSG_TUTORIAL_ASSISTANCE_TITLE");
    shade->play({0, 0, 0, 0.5f}, 0, nullptr, false, true);
    const auto options = Singleton<Config::OptionParameters>::Instance();
    const auto isChosen = std::make_shared<bool>(options->IsBattleOperationAssistance.value());
    const auto answer = [&](bool isYes) {
        return [isChosen, isYes, end = ends(this, &AreaManager::isRunning_)](auto*) {
            *isChosen = isYes;
            end();
            return true;
        };
    };
    isRunning_ = true;
    engine::RectTransform* parent = BattleUICtrl::Instance()->getImportantMessageRoot();
    SimpleDialog::createYesNo(parent, title, message("BATTLE_MSG_TUTORIAL_ASSISTANCE_SELECT"), answer(true),
                              answer(false), nullptr);
    while (isRunning_) co_await nextFrame();
    setAllUnitAssistance(*isChosen);
    shade->play({0, 0, 0, 0}, 0, nullptr, false, true);

    isRunning_ = true;
    SimpleDialog::createOk(parent, title, message("BATTLE_MSG_TUTORIAL_ASSISTANCE_AFTER"), answer(*isChosen), nullptr);
    while (isRunning_) co_await nextFrame();
}

// After a retry they are still there, and tell only what nobody has read yet.
Routine AreaManager::prepareUITutorial() {
    if (tutorialCtrl_) co_return;
    const auto isOver = std::make_shared<bool>(false);
    UITutorialCtrl::create([=, self = engine::Ref<AreaManager>(this)](UITutorialCtrl* ctrl) {
        *isOver = true;
        if (self) self->tutorialCtrl_ = ctrl;
    });
    while (!*isOver) co_await nextFrame();
}

Routine AreaManager::addUITutorialWindow(int type) {
    using Type = UITutorialCtrl::Type;
    static const std::vector<Type> windows[] = {
        {Type::ChangeTarget},
        {Type::ChangeTarget, Type::SPSkill, Type::Skill},
        {Type::ChangeTarget, Type::ChangeUnit, Type::Supporter},
    };
    if (!tutorialCtrl_ || type < 0 || type >= int(std::size(windows))) co_return;
    loadTutorial_ = true;
    tutorialCtrl_->addWindow(ends(this, &AreaManager::loadTutorial_), windows[type]);
    while (loadTutorial_) co_await nextFrame();
}
