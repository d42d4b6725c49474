/*
 * Runs the option window: it builds the list of rows, rebuilds it when a folder is toggled or the
 * app resumes, and puts the costly changes into effect on closing. setup() takes a snapshot of the
 * options that need such work before the player can touch them. On closing, apply() compares it
 * with the present state, restarts only what differs, and saves. The rows change the options
 * directly in between, so closing is no confirmation and there is nothing to cancel.
 */
#include "screens/options/OptionWin.h"
#include "app/AnalyzeLocalNotification.h"
#include "app/Configs.h"
#include "app/GraphicsSettingRegister.h"
#include "battle/hud/editor/BuilderHandler.h"
#include "core/Singleton.h"
#include "engine/machine/Device.h"
#include "screens/home/scene/HomePlayers.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/options/OptionCatalogue.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/InputEffect.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"

namespace Common::OptionWin {

COMPONENT(Body)

using Config::OptionParameters;
using FullscreenWindow::RootFrame;
using Sub::UI::SimpleWindow::SimpleDialog;

static Singleton<OptionParameters>::Pointer options() { return Singleton<OptionParameters>::Instance(); }

void Body::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
    f("buiBuilder_", buiBuilder_);
}

RootFrame* Body::show(TexMngr* texMngr, Action onClose, Mode mode) {
    return showCore(
        "OptionWindow", Configs::getMessageStr("OPTION_MSG_TITLE"), {},
        [=](Body* body, const engine::Unit&) { body->setup(texMngr, mode); },
        [onClose](Body* body) {
            // The options are applied and saved before the caller's onClose runs, so it can
            // already read the new state. It runs even if there is no body.
            if (body) body->onCloseBtn();
            if (onClose) onClose();
        },
        false);
}

void Body::setup(TexMngr* texMngr, Mode mode) {
    mode_ = mode;
    texMngr_ = texMngr;
    holder_->setup(texMngr);
    closeBtn_->onClick.add([this] { Parent()->close(); });
    prePrm_ = PreParams::now();
    createItems(0);
}

void Body::appPause(bool isPause) {
    // Skipped until the list has been built once. Unlike recreateItems(), this goes back to the
    // top.
    if (!isPause && isCreateOptionItems_) createItems(0);
}

// --- the list

void Body::createItems(float distance) {
    holder_->removeAll();
    for (const auto& row : Catalogue(*this).rows(mode_)) holder_->push(row);
    // This must follow the pushes, since the distance is divided by the length of the filled list.
    holder_->setDistance(distance);
    isCreateOptionItems_ = true;
}

// The distance is kept rather than the fraction, because a folder changes the length. At 300 of
// 1000 the view is at 0.3; if the list grows to 1500 it goes to 0.2, which is still 300 from the
// top.
void Body::recreateItems() { createItems(holder_->distance()); }

void Body::onFolder(int id) {
    // Flips this folder's bit and leaves the others: 6 ^ 4 is 2, and 2 ^ 4 is 6 again.
    options()->FolderId = options()->FolderId.value() ^ id;
    recreateItems();
}

void Body::onFolderSandbox(int id) {
    // A clear bit is set at once; only clearing it asks first. The window may be gone when the
    // answer comes, hence the checked reference.
    if (!(options()->FolderId.value() & id)) return onFolder(id);
    SimpleDialog::createYesNo(
        dialogRoot(), Configs::getMessageStr("OPTION_MSG_LBL_SANDBOX"),
        Configs::getMessageStr("OPTION_MSG_LBL_SANDBOX_CAUTION"),
        [self = engine::Ref<Body>(this), id](SimpleDialog*) {
            if (self) self->onFolder(id);
            return true;
        },
        [](SimpleDialog*) {
            options()->resetSandboxSetting();
            return true;
        },
        [](SimpleDialog*) { return true; });
}

// --- what counts when the window closes

Body::PreParams Body::PreParams::now() {
    const auto o = options();
    // A new graphics option that needs applying belongs in this list, and the array's size must
    // grow with it. The order is free, as both snapshots are made here.
    return {.qualities = {o->HomeResolutionType, o->HomeFpsType, o->HomeQuality, o->BattleResolutionType,
                          o->BattleFpsType, o->BattleQuality, o->OnlineResolutionType, o->OnlineQuality,
                          o->PostFilterType},
            .useDeviceResolution = o->IsUseDeviceResolution,
            .useDeviceFrameRate = o->IsUseDeviceFrameRate,
            .homePartySync = o->HomePartySync,
            .isAnalyzeNotification = o->IsAnalyzeNotification,
            .homeAvatarCapacity = o->HomeAvatarCapacity};
}

bool Body::PreParams::hasSameGraphics(const PreParams& other) const {
    return qualities == other.qualities && useDeviceResolution == other.useDeviceResolution &&
           useDeviceFrameRate == other.useDeviceFrameRate;
}
bool Body::PreParams::hasSameHome(const PreParams& other) const {
    return homeAvatarCapacity == other.homeAvatarCapacity && homePartySync == other.homePartySync;
}

void Body::onCloseBtn() {
    apply();
    BodyBaseT::onCloseBtn();
}

static void restartHome() {
    const auto home = Scenario::Home::HomeStageManager::InstanceOrNull();
    // Without a home scene there is nothing to restart.
    if (!home) return;
    home->ScenarioPlayer()->stop(false);
    home->HomeGamePlayer()->stop(false);
    home->StagePlayer()->stop(false);
    home->HomePlayer()->curtainCtrl(false);
    home->HomePlayer()->resetNodeCache();
    home->HomePlayer()->stopAndRestart();
}

void Body::apply() {
    // The flag makes a second close harmless. It is set even when there is no snapshot yet.
    if (std::exchange(isApply_, true) || !prePrm_) return;
    const PreParams now = PreParams::now();
    // Only the end result counts: an option changed and then changed back triggers nothing.
    if (!now.hasSameGraphics(*prePrm_)) Singleton<Config::GraphicsSettingRegister>::Instance()->applyAnew();
    if (!now.hasSameHome(*prePrm_)) restartHome();
    // Cancelling has to come before notifyAll(), or it would also remove what that has just
    // scheduled.
    if (now.isAnalyzeNotification != prePrm_->isAnalyzeNotification) AnalyzeLocalNotification::cancelAll();
    AnalyzeLocalNotification::notifyAll();
    engine::device().sleepTimeout = Configs::SleepTimeOut();

    const bool isAll = mode_ == Mode::All;
    // When opened from a battle, both this and the forced 9x16 area are switched off, whatever the
    // options say.
    Sub::Fx::InputEffect::setEnable(isAll && options()->IsTapEffect);
    Core::SafeArea::AutoSafeAreaRectTransform::setForceSet9x16(isAll && options()->IsForce9x16Mode.value() == 1);
    options()->save();
    Toast::tell("TOAST_MSG_OPTION_SUBMIT");
}

}
