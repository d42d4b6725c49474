/*
 * Moves and fades the title, the operators' message and the battery display of the header, each
 * driven by update calls from outside. Title and message share fade, which closes in on its target
 * by a share per step instead of running for a fixed time. A new title waits a moment before it
 * reaches a label, while message and battery are polled at intervals.
 */
#include "ui/pages/VexilHeaderParts.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "engine/Time.h"
#include "engine/widgets/Canvas.h"
#include "math/Statics.h"
#include "ui/GaugeBar.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleWindow.h"
#include <cmath>

namespace Common::VexilHeader {

COMPONENT(TitleBar)
COMPONENT(OpeMsgBar)
COMPONENT(BatteryView)

constexpr float HalfLife = 0.08f; // of all that fades here, in seconds

// True while there is something left to do.
static bool fade(engine::CanvasGroup& group, bool isOn, float oldShare) {
    // The alpha comes ever closer to its target without a clear end, so the last 0.001 counts as
    // done. With an oldShare of 0.5 an alpha of 0.2 goes to 0.6 when on, to 0.1 when off.
    if (isOn ? group.alpha() > 0.999f : group.alpha() < 0.001f) return false;
    group.setAlpha(engine::lerp(isOn ? 1.f : 0.f, group.alpha(), oldShare));
    return true;
}

static float oldShareAfter(float dt) { return PMath::Statics::calcRateByHalfLife(HalfLife, dt); }

// --- the title

constexpr float LABEL_FADE_LEN = 180, VIS_DELAY_T_LEN = 0.1f;

void TitleBar::fields(engine::Fields& f) {
    f("label_", label_, 2);
    f("labelCanvas_", labelCanvas_, 2);
    f("bgCG_", bgCG_);
}

void TitleBar::setup() {
    for (auto& group : labelCanvas_) group->setAlpha(0);
    bgCG_->setAlpha(0);
}

void TitleBar::setTitle(const std::string& title) {
    // Compared with the waiting title, so the same one set again in each frame doesn't restart the
    // delay; a different one does.
    if (title == preApplyTtl_) return;
    preApplyTtl_ = title;
    visDelayTCnt_ = VIS_DELAY_T_LEN;
}

void TitleBar::bringIn() {
    engine::CanvasGroup& group = *labelCanvas_[curLblIdx_];
    group.object()->rect()->setAnchoredPosition({LABEL_FADE_LEN, 0});
    group.setAlpha(0);
}

void TitleBar::update(float dt) {
    visDelayTCnt_ -= dt;
    if (visDelayTCnt_ < 0 && title_ != preApplyTtl_) {
        title_ = preApplyTtl_;
        curLblIdx_ = 1 - curLblIdx_;
        label_[curLblIdx_]->setText(title_);
        bringIn();
    }
    const bool visible = !title_.empty() && Sub::UI::SimpleWindow::SimpleWindow::WindowCount() == 0;
    if (visible && !visible_) bringIn();
    visible_ = visible;

    const float oldShare = oldShareAfter(dt);
    fade(*bgCG_, visible, oldShare);
    for (size_t i = 0; i < labelCanvas_.size(); i++) {
        const bool isOn = visible && i == curLblIdx_;
        // Position and alpha approach their targets by the same share, so they end together: at an
        // oldShare of 0.5, x goes 180, 90, 45 for the label coming in and 0, -90, -135 for the one
        // leaving.
        if (!fade(*labelCanvas_[i], isOn, oldShare)) continue;
        engine::RectTransform& rect = *labelCanvas_[i]->object()->rect();
        const engine::Vector2 now = rect.anchoredPosition();
        rect.setAnchoredPosition({engine::lerp(isOn ? 0 : -LABEL_FADE_LEN, now.x, oldShare), now.y});
    }
}

// --- the operators' message

constexpr float LABEL_SHIFT_SPD = -40, LABEL_MARGIN = 60;

void OpeMsgBar::fields(engine::Fields& f) {
    f("label_", label_, 2);
    f("rootCG_", rootCG_);
}

void OpeMsgBar::setup() { rootCG_->setAlpha(0); }

void OpeMsgBar::update(float dt, bool isHeaderShown) {
    if (++checkOpeMsgCnt_ > 30) {
        checkOpeMsgCnt_ = 0;
        const auto game = Game::Instance();
        const std::string message = game ? game->OperationalMessage : "";
        if (message != title_) {
            title_ = message;
            // On an empty message the labels keep the old text, so that it stays there while the
            // bar fades out.
            if (!title_.empty())
                for (auto& label : label_) label->setText(title_);
        }
    }
    fade(*rootCG_, !title_.empty(), oldShareAfter(dt));
    if (!isHeaderShown || rootCG_->alpha() <= 0.001f || label_.empty()) return;

    const engine::RectTransform& first = *label_.front()->object()->rect();
    // At least 1, so that a single label doesn't divide by zero. With three labels 300 wide at
    // scale 1 in a bar of 800, the pitch is max(360, 400) = 400.
    const float gaps = std::max(float(label_.size()) - 1, 1.f);
    const float pitch =
        std::max(first.size().x * first.localScale().x + LABEL_MARGIN, object()->rect()->size().x / gaps);
    // fmod keeps the minus sign, hence the correction below: after 3 seconds -120 becomes 280 at a
    // pitch of 400, and three labels stand at -520, -120 and 280. Wrapping shifts the row by one
    // pitch, which the equal texts hide.
    float shift = float(std::fmod(engine::Time::fixedTime() * LABEL_SHIFT_SPD, pitch));
    if (shift < 0) shift += pitch;
    for (size_t i = 0; i < label_.size(); i++)
        label_[i]->object()->rect()->setAnchoredPosition({shift + (float(i) - 2) * pitch, 0});
}

// --- the battery

using BatteryStat = AppInfo::BatteryStat;

void BatteryView::fields(engine::Fields& f) {
    f("label_", label_);
    f("gauge_", gauge_);
    f("chargingMark_", chargingMark_);
}

void BatteryView::refreshCache() {
    refreshTCnt_ = 0;
    state_ = int(AppInfo::BatteryStatus());
    level_ = AppInfo::BatteryLevel();
}

void BatteryView::show(int percent, bool isCharging) {
    gauge_->setValue(float(percent) / 100);
    label_->setValue(percent);
    chargingMark_->setActive(isCharging);
}

void BatteryView::update(float dt) {
    refreshTCnt_ += dt;
    switch (BatteryStat(state_)) {
    case BatteryStat::Unknown: show(0, false); break;
    case BatteryStat::Unplugged: show(std::max(level_, 0), false); break;
    case BatteryStat::Charging: show(level_, true); break;
    case BatteryStat::Full: show(100, false); break;
    default: Diagnostics::Error::warn(""); break;
    }
    // Comes after the drawing, so a fresh reading shows with the next update.
    if (refreshTCnt_ > 1) refreshCache();
}

}
