#include "battle/hud/BattleUICtrl.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "app/GameRestarter.h"
#include "app/OptionParameters.h"
#include "assets/SceneResources.h"
#include "battle/Battle.h"
#include "battle/BattleUtil.h"
#include "battle/CommunicateTalk.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BGMInfoDisp.h"
#include "battle/hud/UITime.h"
#include "battle/hud/UIVMediumStatus.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "battle/hud/banners/BattlePause.h"
#include "battle/hud/banners/UICutInCtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/hud/buttons/UICombat.h"
#include "battle/hud/editor/BuilderBody.h"
#include "battle/hud/party/UIInvActWarn.h"
#include "battle/hud/targets/UITargetArrows.h"
#include "battle/photo/Root.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/widgets/Canvas.h"
#include "gfx/filters/GlitchMonitor.h"
#include "sound/Player.h"
#include "tables/scenario/MusicTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include <cmath>

COMPONENT(BattleUI::BattleUICtrl)

namespace BattleUI {

using Common::AppTime;
using engine::Object, engine::Routine, engine::Vector2, engine::Vector3;
using Fx::BattleFxCtrl;

void BattleUICtrl::fields(engine::Fields& f) {
    f("battleUIVisShifter_", battleUIVisShifter_);
    f("importantMessageRoot_", importantMessageRoot_);
    f("bgBottomRoot_", bgBottomRoot_);
    f("fader_", fader_);
    f("temporaryTrans", temporaryTrans);
    f("productionTrans_", productionTrans_);
    f("headerCanvas_", headerCanvas_);
    f("score_", score_);
    f("hpBar_", hpBar_);
    f("stBar_", stBar_);
    f("time_", time_);
    f("combatBtn_", combatBtn_);
    f("pauseBtn_", pauseBtn_);
    f("snapModeBtn_", snapModeBtn_);
    f("skillButtonList", skillButtonList);
    f("unitIcons_", unitIcons_);
    f("statusIconCtrl_", statusIconCtrl_);
    f("dropItems_", dropItems_);
    f("cutInCtrl_", cutInCtrl_);
    f("combo_", combo_);
    f("damageCtrl_", damageCtrl_);
    f("lockCtrl_", lockCtrl_);
    f("targetChangeCtrl_", targetChangeCtrl_);
    f("leftHand_", leftHand_);
    f("bossStatus_", bossStatus_);
    f("vMediumStatus_", vMediumStatus_);
    f("arrows_", arrows_);
    f("timeBase_", timeBase_);
    f("warningTime_", warningTime_);
    f("invActWarn_", invActWarn_);
    f("bgmInfo_", bgmInfo_);
    f("damageGlitch_", damageGlitch_);
    f("damageGlitchCurve_", damageGlitchCurve_);
    f("buttonListener_", buttonListener_);
    f("builder_", builder_);
    f("snapModeRoot_", snapModeRoot_);
    f("simpleOffObjs_", simpleOffObjs_);
}

// --- from its creation to its end

// Behind whatever else the game shows; in a scene without a game it brings a canvas of its own.
static Object* place(const Object* source) {
    const auto game = Game::Instance();
    Object* display = engine::instantiate(source, game ? game->transform() : nullptr);
    if (game) {
        display->transform()->setFirst();
        display->rect()->stretch();
        display->transform()->setLocalScale(Vector3::one());
        return display;
    }
    auto* canvas = display->getOrAdd<engine::Canvas>();
    canvas->setMode(engine::CanvasMode::Camera);
    for (engine::Camera* camera : engine::Camera::all())
        if (camera->name() == "Pages") canvas->setWorldCamera(camera);
    canvas->setSortOrder(-1);
    return display;
}

engine::Stream<engine::Unit> BattleUICtrl::createBattleUI() {
    using Source = engine::Ref<Object>;
    return engine::Stream<engine::Unit>::defer([] {
               auto source = SceneResources::loadAsync<Object>("BattleUICtrl");
               if (!source) throw std::runtime_error("there is no template BattleUICtrl");
               return source->flatMap([](const Source& found) {
                   instance_g = place(found.get())->get<BattleUICtrl>();
                   instance_g->setupBattleUI();
                   return instance_g->damageCtrl_.setup(instance_g->temporaryTrans);
               });
           })
        .catchError([](std::exception_ptr error) {
            ServiceLocator<GameRestarter>::Instance()->notifyForce("");
            return engine::Stream<engine::Unit>::error(error);
        });
}

void BattleUICtrl::setupBattleUI() {
    if (builder_ && !builder_->IsInit()) {
        builder_->setup();
        builder_->OnHeld = [this] { keepSkillNames(); };
    }
    if (!leftHand_.IsSetuped()) leftHand_.setup();
    setVisible(false);
    setTimeWarningActive(false);
    resetOptionParam();
    if (combatBtn_) btnCtrl_.addActionButton(combatBtn_->Button());
    btnCtrl_.addActionButton(pauseBtn_);
    btnCtrl_.addActionButton(snapModeBtn_);
    setTime(0);
    if (score_) score_->reset();
    if (bossStatus_) bossStatus_->off();
    if (vMediumStatus_) vMediumStatus_->setup();
    activeUnits_.clear();
    setEnablePauseButton(!Battle::isOnline(), false);
    if (hpBar_) hpBar_->setup();
    for (const SkillType type : {SkillType::First, SkillType::Second}) // they come with the area's beginning
        if (UISkillButton* button = getSkillButton(type)) button->object()->setActive(false);
    if (UnitBase* player = UnitManager::currentPlayer()) {
        if (hpBar_) hpBar_->reset(player->getHitPoint(), player->getHitPointRatio());
        if (player->MainCtrl())
            setSwitchTarget([player = engine::Ref<UnitBase>(player)] {
                if (player && player->isCurrentPlayer() && player->MainCtrl()) player->MainCtrl()->pressCombat();
            });
    }
    enableTapToSearch = enableChangePlayer = true;
}

void BattleUICtrl::setup(Callback onFinish) {
    isLeft_ = !engine::World::Instance().hasFocus(); // who waits for a battle looks elsewhere, too
    start(setupMain(std::move(onFinish)));
}

Routine BattleUICtrl::setupMain(Callback onFinish) {
    using Type = BattleInput::ButtonType;
    const auto bind = [](UI::UIButtonEx* button, Callback act, Type type) {
        if (!button) return;
        button->onClick.add(act);
        if (auto* input = BattleInput::Instance()) input->setupButton(button, std::move(act), type);
    };
    bind(pauseBtn_, [this] { pauseBattle(); }, Type::Pause);
    bind(snapModeBtn_, [this] { gotoSnapMode(); }, Type::Snap);
    enableTapToSearch = true;
    co_await textures_.loadAllUnitIcons(UITextures::LoadType::BattleInit, true).run();

    unitIcons_.setup();
    if (cutInCtrl_) {
        cutInCtrl_->object()->setActive(true);
        cutInCtrl_->setup();
    }
    targetChangeCtrl_.setup();
    for (const auto& button : skillButtonList)
        if (button) button->setup();
    co_await BattleFxCtrl::create();
    if (auto* effects = BattleFxCtrl::Instance()) {
        effects->transform()->setParent(productionTrans_, false);
        effects->transform()->setFirst();
    }
    if (auto* camera = BattleCameraCtrl::Instance()) camera->setupOffScreenRenderer(transform());
    lockCtrl_.setup(temporaryTrans);
    co_await engine::until([this] { return lockCtrl_.isLoadRequestComplete(); });
    if (snapModeRoot_) snapModeRoot_->setup();

    applyCurrentSkills();
    activeUnits_.push_back(UnitManager::currentPlayer());
    if (bgmInfo_) bgmInfo_->object()->setActive(false);
    if (onFinish) onFinish();
}

void BattleUICtrl::reset() {
    if (combo_) combo_->reset();
    if (bossStatus_) bossStatus_->off();
    if (vMediumStatus_) vMediumStatus_->setup();
}

void BattleUICtrl::restart() {
    setupBattleUI();
    reset();
    if (dropItems_) dropItems_->reset();
    if (snapModeRoot_) snapModeRoot_->clearCamCache();
    activeUnits_.clear();
    unitIcons_.onRestart();
    for (const auto& button : skillButtonList)
        if (button) button->restart();
}

void BattleUICtrl::removeBattleUI() {
    if (!instance_g) return;
    instance_g->onRemove();
    engine::destroy(instance_g->object());
}

void BattleUICtrl::onRemove() {
    unitIcons_.onRemove();
    if (fader_) fader_->onRemove();
    damageCtrl_.onRevemo();
    if (dropItems_) dropItems_->onRemove();
    if (cutInCtrl_) cutInCtrl_->forceCutOut();
    if (combo_) combo_->reset();
    lockCtrl_.onRemove();
    targetChangeCtrl_.reset();
    if (bossStatus_) bossStatus_->clear();
    if (vMediumStatus_) vMediumStatus_->hide();
    for (const auto& button : skillButtonList)
        if (button) button->onRemove();
    textures_.onRemove();
    btnCtrl_.onRemove();
    activeUnits_.clear();
}

void BattleUICtrl::destroyed() {
    if (instance_g == this) instance_g = nullptr;
}

// --- each frame

void BattleUICtrl::eachUpdate() {
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    // Alone, Escape is always for here.
    if (!Battle::isOnline() && (IsEscTapped() || isToWait()) && IsEnablePause()) pauseBattle();
    setVisible(isToBeSeen());
    if (bossStatus_) bossStatus_->update();
    if (vMediumStatus_) vMediumStatus_->update();
    targetChangeCtrl_.update();
    if (invActWarn_) invActWarn_->update(dt);
    if (hasPauseRequest_) pause(hasPauseRequest_ == 2);
}

bool BattleUICtrl::isToBeSeen() const {
    const auto* units = UnitManager::Instance();
    const UnitBase* player = units && !units->isExecChangePlayer() ? units->getCurrentPlayer() : nullptr;
    if (!player || !player->SkillCtrl() || player->SkillCtrl()->IsExecSpSkill()) return false;
    const Battle* battle = Battle::Instance();
    return !(player->MainCtrl() && player->MainCtrl()->IsExecResurrect) && battle && battle->IsInAction() &&
           battle->IsEnableUI();
}

void BattleUICtrl::setVisible(bool isVisible) {
    if (isVisible == isVisibleUI_) return;
    isVisibleUI_ = isVisible;
    battleUIVisShifter_->setLocalPosition(isVisible ? Vector3() : Vector3(43322, 32123, 0));
    if (!isVisible) return;
    applyCurrentSkills();
    if (std::exchange(hasSkillWindowRequest_, false))
        for (const SkillType type : {SkillType::First, SkillType::Second})
            if (UISkillButton* button = getSkillButton(type); button && button->object()->isActive())
                button->playSkillWindow(SKILL_ICON_POPUP_TIME); // the first lessons have no such buttons yet
    if (bgmInfo_) bgmInfo_->cancelForce();
}

// --- pause

bool BattleUICtrl::IsEnablePause() const {
    const Battle* battle = Battle::Instance();
    return isVisibleUI_ && enablePause_ && battle && !battle->IsOnlineMode() &&
           !(battle->CutMan() && battle->CutMan()->IsWaitTargetDestruction());
}
// She looks at another window. A pause of what has been won would end at once; that of the next area lasts.
bool BattleUICtrl::isToWait() const {
    const WaveManager* waves = Battle::Instance() ? Battle::Instance()->WaveMan() : nullptr;
    return isLeft_ && buttonListener_ && buttonListener_->IsControllableNow() && waves && !waves->IsClearedBattle();
}
bool BattleUICtrl::IsEscTapped() const { return buttonListener_ && buttonListener_->IsEscapeKeyTapped(false); }
bool BattleUICtrl::IsReturnTapped() const { return buttonListener_ && buttonListener_->IsConfirmKeyTapped(); }

void BattleUICtrl::setEnablePauseButton(bool enable, bool isVisibleOnDisable) {
    enablePause_ = enable;
    const bool isShown = (enable || isVisibleOnDisable) && !Battle::isOnline();
    for (const auto& button : {pauseBtn_, snapModeBtn_})
        if (button) button->object()->setActive(isShown);
}

void BattleUICtrl::requestPause(int request) {
    if (!IsRunningPause && !AppTime::Instance()->IsPause()) hasPauseRequest_ = request;
}

void BattleUICtrl::pause(bool directSnapMode) {
    hasPauseRequest_ = 0;
    const Battle* battle = Battle::Instance();
    if (!isVisibleUI_ || (headerCanvas_ && headerCanvas_->alpha() <= 0) || !battle || battle->IsExit()) return;
    if (!IsEnablePause()) {
        Sound::Player::playSE("system_dialog_push_cancel");
        return;
    }
    auto* effects = BattleFxCtrl::Instance();
    if (!effects || !effects->isFinishFx() || IsRunningPause || !effects->getFxBase(Fx::FxType::Pause)) return;
    IsRunningPause = true;
    isLeft_ = false;
    Fx::Pause::BattlePause::pauseBGM();
    effects->startFx(Fx::FxType::Pause,
                     {.param = std::make_shared<Fx::Pause::BattlePause::FxParam>(directSnapMode),
                      .finishCallback = engine::whileAlive(*this, [this] { IsRunningPause = false; })});
}

// --- options

void BattleUICtrl::resetOptionParam() {
    const auto options = Singleton<Config::OptionParameters>::Instance();
    optionParam_.updateFromOption();
    applyViewFlags();
    const bool isOwn = options->IsBattleUIArrange; // as the player has put it together
    isOwn ? targetChangeCtrl_.reflesh(false) : targetChangeCtrl_.refleshOption();
    options->BattleUILayout == 1 && !isOwn ? leftHand_.arrange() : leftHand_.original();
    if (builder_) builder_->build(!isOwn);
}

// Buttons that the player has arranged herself stay inside a window that becomes narrower; their names go along.
void BattleUICtrl::keepSkillNames() {
    for (const auto& button : skillButtonList)
        if (button) button->moveSkillWindow();
}

void BattleUICtrl::setViewMode(bool isAssistMode) {
    optionParam_.setFlag(UIOptionParam::Flag::Manual, !isAssistMode);
    applyViewFlags();
}

void BattleUICtrl::applyViewFlags() {
    for (size_t i = 0; i < simpleOffObjs_.size(); ++i)
        if (simpleOffObjs_[i]) simpleOffObjs_[i]->setActive(optionParam_.hasFlag(int(i)));
}

// --- what it shows

void BattleUICtrl::setTime(float seconds) {
    if (time_) time_->setCurrentTime(int64_t(std::floor(seconds)));
}
void BattleUICtrl::setTimeWarningActive(bool isActive) {
    if (!warningTime_ || warningTime_->isActive() == isActive) return;
    if (timeBase_) timeBase_->setActive(!isActive);
    warningTime_->setActive(isActive);
}
void BattleUICtrl::setHeaderAlpha(float alpha) {
    if (headerCanvas_) headerCanvas_->setAlpha(alpha);
    if (bossStatus_) bossStatus_->setTutorialPosition(alpha <= 0);
}
void BattleUICtrl::showInvActWarn() {
    if (invActWarn_) invActWarn_->show();
}
void BattleUICtrl::hideInvActWarn() {
    if (invActWarn_) invActWarn_->hide();
}
void BattleUICtrl::showBossStatus() {
    if (bossStatus_) bossStatus_->show();
    if (vMediumStatus_) vMediumStatus_->hide();
}
void BattleUICtrl::showVMediumStatus(VMediumCtrl* target) {
    if (vMediumStatus_) vMediumStatus_->show(target);
}
void BattleUICtrl::playVMediumStatusDamage() {
    if (vMediumStatus_) vMediumStatus_->playDamage();
}
void BattleUICtrl::playDanger(Vector3 position) {
    if (arrows_) arrows_->playDenger(position);
}
void BattleUICtrl::playDamageGlitchFx(float strength) {
    if (!damageGlitch_ || AppInfo::SystemMemorySizeType() == AppInfo::MemorySizeType::VeryLow) return;
    if (const float power = damageGlitchCurve_.evaluate(strength); power > 0.01f) damageGlitch_->shot(power);
}

void BattleUICtrl::setDispBGMInfo(const std::string& musicId, float delay) {
    const Battle* battle = Battle::Instance();
    if (!bgmInfo_ || !battle || (battle->CommTalk() && battle->CommTalk()->IsRunning())) return;
    const std::string& id = musicId.empty() && battle->WaveMan() ? battle->WaveMan()->RequestStartBGMId() : musicId;
    const auto music = Singleton<MusicTableAccessor>::Instance();
    const auto text = [](const std::string& key) { return key.empty() ? key : Configs::getMessageStr(key); };
    bgmInfo_->setTexts(text(music->getTitleName(id)), text(music->getAlbumName(id)));
    bgmInfo_->requestDisp(delay);
}

Vector2 BattleUICtrl::RootSize() {
    return instance_g && instance_g->rectTransform() ? instance_g->rectTransform()->size()
                                                     : Vector2(Configs::BaseScreenSize());
}

bool BattleUICtrl::HasPlate() const {
    return (bossStatus_ && bossStatus_->object()->isActive()) ||
           (vMediumStatus_ && vMediumStatus_->object()->isActive());
}
float BattleUICtrl::HeaderBottom() { return RootSize().y / 2 - (instance_g && instance_g->HasPlate() ? 196.f : 110.f); }

Vector3 BattleUICtrl::worldToCanvas(Vector3 position) {
    const auto* cameras = BattleCameraSwitcher::Instance();
    const engine::Camera* camera = cameras ? cameras->CurrentCamera() : nullptr;
    if (!camera && BattleCameraCtrl::Instance()) camera = BattleCameraCtrl::Instance()->getCameraComponent();
    if (!camera) return {10000, 10000, 0};
    const Vector3 seen = camera->worldToViewport(position);
    const Vector2 size = RootSize();
    return {(seen.x - 0.5f) * size.x, (seen.y - 0.5f) * size.y, seen.z};
}

// --- the player's characters, skills and targets

void BattleUICtrl::applyCurrentSkills() {
    const UnitBase* player = UnitManager::currentPlayer();
    if (player && player->SkillCtrl()) player->SkillCtrl()->applySkillButton();
}

void BattleUICtrl::onPlayerChange(int nextPlayerId, int prevPlayerId) {
    UnitBase* next = unitIcons_.changeUnitButton(nextPlayerId, prevPlayerId);
    if (next && std::ranges::none_of(activeUnits_, [next](const auto& unit) { return unit == next; })) {
        activeUnits_.push_back(next);
        hasSkillWindowRequest_ = true;
    }
    const UnitBase* player = UnitManager::currentPlayer();
    if (hpBar_ && player) hpBar_->reset(player->getHitPoint(), player->getHitPointRatio());
    unitIcons_.reloadIcon();
    if (cutInCtrl_) cutInCtrl_->reload();
}

void BattleUICtrl::setSwitchTarget(Callback callback) {
    if (combatBtn_) combatBtn_->setOnClick(std::move(callback));
}

bool BattleUICtrl::lookSideTarget(TargetArrowZone zone) {
    if (!arrows_) return false;
    if (!optionParam_.HasFlagOutLock()) arrows_->updateTarget(); // they don't do it by themselves
    return arrows_->onClick(zone);
}
bool BattleUICtrl::isActiveArrows() const { return arrows_ && arrows_->isActive(); }

void BattleUICtrl::changePlayerTarget(UnitBase* player, TargetBase* target) {
    for (const auto& button : skillButtonList)
        if (button) button->setResistIcons(player, target ? target->getUnitBase() : nullptr);
}

UISkillButton* BattleUICtrl::getSkillButton(SkillType type) const {
    return size_t(type) < skillButtonList.size() ? skillButtonList[size_t(type)].get() : nullptr;
}
void BattleUICtrl::disableSkillButtons() {
    for (const auto& button : skillButtonList)
        if (button) button->enableButton(false);
}
void BattleUICtrl::enableSkillButtons() {
    for (const auto& button : skillButtonList)
        if (button) button->enableButton(true);
}
bool BattleUICtrl::enableSkillWindow(SkillType type) const {
    const UISkillButton* button = getSkillButton(type);
    return button && button->enableSkillWindow();
}
void BattleUICtrl::playSkillWindow(SkillType type, bool isNotDemo) {
    UISkillButton* button = getSkillButton(type);
    if (!button) return;
    button->object()->setActive(true);
    if (!isNotDemo && button->enableSkillWindow()) button->playSkillWindow(-1);
}
void BattleUICtrl::stopSkillWindow() {
    for (const auto& button : skillButtonList)
        if (button) button->stopSkillWindow();
}

std::optional<engine::Colour> BattleUICtrl::getSkillButtonColor(SkillType type) const {
    using Colours = BattleUtil::ColorPallet;
    const UISkillButton* button = getSkillButton(type);
    const auto* skill = button ? button->ActiveSkill() : nullptr;
    if (!skill) return {};
    const std::string& detail = skill->DetailCategoryName;
    switch (skill->category()) {
    case 10: return Colours::shinePinkColor_g;
    case 20: return Colours::shineYellowColor_g;
    case 30:
        return detail == "acsk_top_rcv" || detail == "acsk_btm_rcv" ? Colours::shineGreenColor_g
                                                                    : Colours::shineBlueColor_g;
    case 11:
    case 21: return Colours::shineBlueColor_g;
    default: return {};
    }
}

}
