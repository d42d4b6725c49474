/*
 * Halts the fight behind a window with the area, missions, finish conditions and drops. play
 * refuses while another effect is active; otherwise it dims the picture, pauses the clock offline
 * and takes the controls from the player. toGame gives these back, whether called by the close
 * button, a key, the photo mode or a battle already cleared. Retiring and retrying go through
 * leaveWith instead.
 */
#include "battle/hud/banners/BattlePause.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"
#include "battle/Util.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveManager.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/hud/buttons/KeyBindManager.h"
#include "battle/photo/Root.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"
#include "screens/options/OptionWin.h"
#include "sound/Player.h"
#include "tables/scenario/MusicTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::Fx::Pause::BattlePause)

namespace BattleUI::Fx::Pause {

using Common::AppTime;

void BattlePause::TogglePair::fields(engine::Fields& f) {
    f("root_", root_);
    f("active_", active_);
    f("inactive_", inactive_);
}
void BattlePause::TogglePair::setActive(bool isOn) const {
    if (active_) active_->setActive(isOn);
    if (inactive_) inactive_->setActive(!isOn);
}

void BattlePause::fields(engine::Fields& f) {
    BattleFxWindowBase::fields(f);
    f("areaNo_", areaNo_);
    f("areaToggles_", areaToggles_);
    f("conditions_", conditions_);
    f("missions_", missions_);
    f("missionRoot_", missionRoot_);
    f("noMissRoot_", noMissRoot_);
    f("dropsRoot_", dropsRoot_);
    f("closeBtn_", closeBtn_);
    f("optionBtn_", optionBtn_);
    f("viewModeBtn_", viewModeBtn_);
}

static BattleSnapMode::Root* photoMode() {
    return BattleUICtrl::Instance() ? BattleUICtrl::Instance()->SnapModeRoot() : nullptr;
}

void BattlePause::setup(BattleFxCtrl* ctrl) {
    // In debug mode the missions and area toggles stay as the template has them.
    if (!Battle::Instance()->IsDebugMode()) setupMissions();
    BattleFxWindowBase::setup(ctrl);
    if (optionBtn_)
        optionBtn_->onClick.add([] { Common::OptionWin::Body::showFromBattle(Game::TexManager(), nullptr); });
    if (viewModeBtn_) {
        viewModeBtn_->onClick.add([] {
            if (auto* photo = photoMode()) photo->show(nullptr);
        });
    }
    // Keep this after the other buttons: whatever follows is skipped in a window without a close
    // button.
    if (!closeBtn_) return;
    closeBtn_->onClick.add([this] { toGame(); });
    if (auto* input = BattleInput::Instance())
        input->setupButton(closeBtn_, [this] { toGame(); }, BattleInput::ButtonType::Continue);
}

void BattlePause::setupMissions() {
    std::vector<std::string> texts;
    std::vector<bool> isCleared;
    const bool hasMissions = Util::Tables::Single::getMissions(texts, isCleared) && !texts.empty();
    if (missionRoot_) missionRoot_->setActive(hasMissions);
    if (missionRoot_ && dropsRoot_ && !hasMissions) { // the list takes their place
        // The drops stretch from the top of the missions to their own bottom, which counts on
        // centred pivots and common anchors. Missions at y 100 with height 200 have their top at
        // 200, drops at y -150 with height 100 their bottom at -200; the new height is 400 and the
        // new centre 0.
        const auto* free = missionRoot_->rect();
        const engine::Vector2 place = dropsRoot_->anchoredPosition();
        const float top = free->anchoredPosition().y + free->size().y / 2;
        const float bottom = place.y - dropsRoot_->size().y / 2;
        dropsRoot_->setHeight(top - bottom);
        dropsRoot_->setAnchoredPosition({place.x, (top + bottom) / 2});
    }
    if (noMissRoot_) noMissRoot_->setActive(!hasMissions);
    for (size_t i = 0; i < missions_.size(); ++i) {
        if (!missions_[i]) continue;
        // Labels without a mission show a grey dash, since a missing entry in isCleared counts as
        // not done.
        missions_[i]->setText(i < texts.size() ? texts[i] : "-");
        const bool isDone = i < isCleared.size() && isCleared[i];
        missions_[i]->setColour(isDone ? engine::Colour::white() : engine::Colour{0.5f, 0.5f, 0.5f, 1});
    }
    const size_t areas = size_t(Battle::Instance()->ProgressMan()->AreaInfo().lastAreaNum);
    // With 3 areas the toggles from index 3 on are hidden.
    for (size_t i = areas; i < areaToggles_.size(); ++i)
        if (areaToggles_[i].root_) areaToggles_[i].root_->setActive(false);
}

void BattlePause::enabled() { winAvdrHdl_ = Common::UI::WindowAvoider::countCustomWindow(); }
void BattlePause::disabled() {
    // The exchange empties the member, so a handle is disposed of only once.
    if (const auto handle = std::exchange(winAvdrHdl_, nullptr)) handle->Dispose();
}

bool BattlePause::play(const Fx::FxParam* param) {
    // This effect does not count itself here, since playFx sets isActive_ after play returns.
    if (!ctrl_ || !ctrl_->isFinishFx()) return false;
    const Battle& battle = *Battle::Instance();
    if (auto* display = BattleUICtrl::Instance()) display->resetPauseFlag();
    BattleFxWindowBase::play(param);
    if (auto* fader = ctrl_->Fader()) fader->playBlur();
    object()->setActive(true);
    // Online the others play on, so the clock is left running.
    if (!battle.IsOnlineMode()) AppTime::Instance()->pause();
    setInputActive(false);
    setAreaNo(battle.ProgressMan()->AreaInfo().areaNum);
    setConditions();
    // Otherwise the key that closed the last pause would close this one in its first update.
    isPauseEnd_ = false;
    if (viewModeBtn_)
        viewModeBtn_->object()->setActive(Singleton<Config::OptionParameters>::Instance()->IsEnableBtlSnapMode);
    // A null parameter, or one of another type, gives null and thus an ordinary pause.
    const auto* own = dynamic_cast<const FxParam*>(param);
    if (auto* photo = own && own->DirectSnapMode ? photoMode() : nullptr) {
        // The blur begun above would lie over the photo mode. The callback handed to show is
        // toGame, so it leads to the fight and not back to this window.
        if (auto* fader = ctrl_->Fader()) fader->stop(0.2f);
        photo->show([this] { toGame(); });
    }
    return true;
}

void BattlePause::setAreaNo(int area) {
    if (areaNo_) areaNo_->setText(base::format("{0:D2}", area));
    // Areas count from 1 and toggles from 0, so area 2 switches on index 1.
    for (size_t i = 0; i < areaToggles_.size(); ++i) areaToggles_[i].setActive(int(i) == area - 1);
}

void BattlePause::setConditions() {
    const auto texts = Battle::Instance()->AreaMan()->FinishCondition().getClearConditionMessageText();
    for (size_t i = 0; i < conditions_.size(); ++i) {
        if (!conditions_[i]) continue;
        // With 2 texts and 3 labels the third is hidden; texts beyond the labels are dropped.
        conditions_[i]->object()->setActive(i < texts.size());
        if (i < texts.size()) conditions_[i]->setText(texts[i]);
    }
}

void BattlePause::setInputActive(bool isActive) {
    const UnitBase* unit = UnitManager::Instance() ? UnitManager::Instance()->getCurrentPlayer() : nullptr;
    if (!unit || !unit->MainCtrl()) return;
    isActive ? unit->MainCtrl()->enableCtrl(true, false) : unit->MainCtrl()->disableCtrl(false, true);
}

void BattlePause::pauseBGM(bool status) {
    const std::string music = Sound::Player::getPlayingMusicId();
    if (!music.empty() && Singleton<MusicTableAccessor>::Instance()->getIsPause(music)) Sound::Player::pauseBGM(status);
}

// Bound to a button of the fight it would press that, too, as soon as the fight goes on.
static bool isReturnFree() {
    return Singleton<KeyBind::Manager>::Instance()->checkAssignedKeyCode(engine::Key::Return).empty();
}

void BattlePause::eachUpdate() {
    if (!IsActive()) return;
    const WaveManager* waves = Battle::Instance() ? Battle::Instance()->WaveMan() : nullptr;
    if (isPauseEnd_ || (waves && waves->IsClearedBattle())) return toGame(); // or the clock would stand for ever
    const auto* display = BattleUICtrl::Instance();
    const bool isEscape = display && display->IsEscTapped();
    const bool isReturn = display && display->IsReturnTapped() && isReturnFree();
    if (!isEscape && !isReturn) return;
    // Return stands for the close button and borrows its sound; Escape, or a window without that
    // button, has the negative one.
    Sound::Player::playSE(isReturn && closeBtn_ ? closeBtn_->TappedSE() : "button_negative");
    isPauseEnd_ = true; // in the next frame nobody else hears the same key
}

void BattlePause::toGame() {
    // Buttons, keys and the photo callback can come here in turn; once end() has cleared the
    // active flag, later calls do nothing.
    if (!IsActive()) return;
    if (auto* photo = photoMode()) { // also where the pause ends by itself
        photo->hide();
        photo->clearCamCache();
    }
    resumeBGM();
    Game::gcCollect();
    // Clock and controls are back before end(), whose callbacks thus meet a running fight.
    AppTime::Instance()->play();
    setInputActive(true);
    if (auto* display = BattleUICtrl::Instance()) {
        display->resetOptionParam();
        display->resetPauseFlag();
    }
    end();
}

void BattlePause::innerRetire() {
    resumeBGM();
    end();
    // Unlike toGame this does not start the clock; leaveWith does that after the banner, and makes
    // sure a battle still exists before the lambda uses it.
    ctrl_->leaveWith(FxType::Retire, [] { Battle::Instance()->end(BattleOutcome::Retired); });
}

void BattlePause::innerRetry() {
    resumeBGM();
    // The base resets the drops and ends the window, so the pause is no longer active when
    // leaveWith ends the remaining effects.
    BattleFxWindowBase::innerRetry();
    ctrl_->leaveWith(FxType::Retry, [] { Battle::Instance()->end(BattleOutcome::Retried, 10); });
}

}
