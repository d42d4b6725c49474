/*
 * Gives an effect its retire and retry buttons, its titles and its list of drops. A button leads
 * to ask(), which opens a yes/no dialog; the yes calls innerRetire or innerRetry, which a derived
 * window can override to leave the battle. end() takes the open dialog and the drop details away
 * before the base ends the effect.
 */
#include "battle/hud/banners/BattleFxWindowBase.h"
#include "app/Configs.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/DropItemHolder.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"

namespace BattleUI::Fx {

void BattleFxWindowBase::fields(engine::Fields& f) {
    BattleFxBase::fields(f);
    f("chapterTitle_", chapterTitle_);
    f("sectionTitle_", sectionTitle_);
    f("retireBtn_", retireBtn_);
    f("retryBtn_", retryBtn_);
    f("drops_", drops_);
}

void BattleFxWindowBase::setup(BattleFxCtrl* ctrl) {
    BattleFxBase::setup(ctrl);
    if (retireBtn_) retireBtn_->onClick.add([this] { retire(); });
    if (retryBtn_) retryBtn_->onClick.add([this] { retry(); });
    const BattleStartSetting& setting = *Battle::Instance()->Setting();
    if (chapterTitle_) chapterTitle_->setText(setting.chapterName);
    if (sectionTitle_) sectionTitle_->setText(setting.sectionName);
    if (drops_) drops_->setup(Battle::Instance()->TexClusterManager());
    updateItemList();
}

bool BattleFxWindowBase::play(const FxParam*) {
    // Drops can change after setup, so the list is filled anew at each opening.
    updateItemList();
    return true;
}

void BattleFxWindowBase::updateItemList() {
    const auto* drops = BattleUICtrl::Instance() ? BattleUICtrl::Instance()->DropItems() : nullptr;
    if (drops && drops_) drops_->show(*drops);
}

void BattleFxWindowBase::end() {
    if (drops_) drops_->closeDetailWindow();
    if (question_) question_->close(false, nullptr, false);
    BattleFxBase::end();
}

void BattleFxWindowBase::setRetryButtonActive(bool isActive) {
    if (retryBtn_) retryBtn_->object()->setActive(isActive);
}
void BattleFxWindowBase::setRetireButtonActive(bool isActive) {
    // Sets the retry button too, so to show retire alone call setRetryButtonActive(false)
    // afterwards.
    if (retireBtn_) retireBtn_->object()->setActive(isActive);
    setRetryButtonActive(isActive);
}

void BattleFxWindowBase::retire() {
    const Battle& battle = *Battle::Instance();
    ask(!battle.IsOnlineMode() ? "BATTLE_MSG_RETIRE_WIN_NOTE"
        : battle.IsHost()      ? "BATTLE_MSG_RETIRE_WIN_NOTE_HOST"
                               : "BATTLE_MSG_RETIRE_WIN_NOTE_GUEST",
        &BattleFxWindowBase::innerRetire);
}
void BattleFxWindowBase::retry() { ask("BATTLE_MSG_RETRY_WIN_NOTE", &BattleFxWindowBase::innerRetry); }

// The answer points to a virtual method, so a call through it reaches the override:
// BattlePause::innerRetire runs although the base method was passed.
void BattleFxWindowBase::ask(const char* note, void (BattleFxWindowBase::*answer)()) {
    using Sub::UI::SimpleWindow::SimpleDialog;
    question_ = SimpleDialog::createYesNo(
        BattleUICtrl::Instance()->getImportantMessageRoot(), Configs::getMessageStr("SYSTEM_MSG_DIALOG_WARNING"),
        Configs::getMessageStr(note),
        [self = engine::Ref<BattleFxWindowBase>(this), answer](SimpleDialog*) {
            // The effect may have ended or gone while the question was open; a late yes then does
            // nothing. question_ is cleared before the answer runs, since end() would otherwise
            // close the dialog as well.
            if (!self || !self->IsActive()) return true;
            self->question_ = nullptr; // it closes with the answer
            (self->*answer)();
            return true;
        },
        [](SimpleDialog*) { return true; });
    question_->wantClick();
}

void BattleFxWindowBase::innerRetry() {
    // The drops belong to the try that is given up, so they are reset before the window goes.
    if (auto* display = BattleUICtrl::Instance(); display && display->DropItems()) display->DropItems()->reset();
    end();
}

}
