/*
 * Draws the rank as icon, number and bar, and opens the window that reports a change of rank. The
 * gauge compares two ranks held by the manager: the one before the last draw and the one that came
 * with the lists. setShowTarget() picks which is shown and may restart the movement,
 * updateAnimation() advances the time, and both lead to refreshCore(), which works out the bar
 * anew. The window takes its numbers and entries from a Change instead.
 */
#include "screens/gacha/RankGauge.h"
#include "core/Diagnostics.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "math/NTweener.h"
#include "sound/Player.h"
#include "ui/GaugeBar.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/WebViewManager.h"

namespace Pages::Frame::GachaTop {

using Diagnostics::Error;
using Rank = GachaManager::Rank;
using TexClusterForImage::ImageWithTexCluster;

DATA_ASSET(RankIcon)

void RankIcon::fields(engine::Fields& f) { f("iconNames_", iconNames_); }

std::string RankIcon::getIconName(int idx) const { return idx >= 0 && idx < Length() ? iconNames_[size_t(idx)] : ""; }

static void load(ImageWithTexCluster& image, const RankIcon* icons, int rank) {
    // Ranks count from 1 and the names from 0: rank 1 takes index 0, and rank 0 becomes -1, which
    // gives an empty name.
    const std::string name = icons ? icons->getIconName(rank - 1) : "";
    image.load(name, name);
}

// --- the gauge

namespace Header {

COMPONENT(RankGauge)

void RankGauge::fields(engine::Fields& f) {
    f("iconNames_", iconNames_);
    f("icon_", icon_);
    f("lvLbl_", lvLbl_);
    f("gauge_", gauge_);
    f("mainAnim_", mainAnim_, "Idle; Increase > Idle; Decrease > Idle");
}

void RankGauge::setup(TexClusterForImage::ManagerRoot* texMngr, std::shared_ptr<GachaManager> gachaMngr) {
    if (IsInitialized) return Error::stop("");
    IsInitialized = true;
    icon_->setup(texMngr);
    gachaMngr_ = std::move(gachaMngr);
}

const Rank* RankGauge::PrevRank() const {
    // Borrowed from GachaResult, so it is fetched anew for each use: the result may be replaced by
    // another draw.
    return gachaMngr_ && gachaMngr_->GachaResult ? gachaMngr_->GachaResult->srcRank.get() : nullptr;
}

float RankGauge::calcGaugeRate(const Rank& rank) {
    // 300 of 500 gives 0.6. A nextLvExp of 0 would divide by zero, so it gives an empty bar.
    return rank.nextLvExp > 0 ? std::clamp(float(rank.exp) / float(rank.nextLvExp), 0.f, 1.f) : 0;
}

void RankGauge::refreshCore() {
    const Rank *before = PrevRank(), *now = CurRank(), *rank = isShowLatestRank_ ? now : before;
    if (!rank) return;
    // This runs on every update, so icon and number are touched only when the rank differs. visLv_
    // starts at -1 to make the first real rank count as new.
    if (rank->lv != visLv_) {
        visLv_ = rank->lv;
        load(*icon_, iconNames_.get(), rank->lv);
        lvLbl_->setValue(rank->lv, true);
    }
    const float target = calcGaugeRate(*rank);
    // A higher rank fills the bar from 0, a lower one stands at its target at once, and the same
    // rank moves on from the old rate: 300 of 500 to 400 of 500 runs from 0.6 to 0.8.
    float start = 0;
    if (before && now && now->lv <= before->lv) start = now->lv < before->lv ? target : calcGaugeRate(*before);
    // The clamp ends the movement once the summed dt reaches 1. As gaugeAnimT_ starts far beyond
    // that, nothing moves until setShowTarget() resets it.
    gauge_->setValue(isShowLatestRank_ ? PMath::NTweener::easeOutExpo(start, target, std::clamp(gaugeAnimT_, 0.f, 1.f))
                                       : target);
}

void RankGauge::setShowTarget(bool isShowLatestRank) {
    if (isShowLatestRank == isShowLatestRank_) return;
    // Time restarts only on the way back to the latest rank, and only with two ranks to compare.
    if (const Rank *before = PrevRank(), *now = CurRank(); isShowLatestRank && before && now) {
        gaugeAnimT_ = 0;
        // A changed rank plays its animation; the sound is for a bar that moves within one rank
        // and doesn't end empty.
        if (before->lv != now->lv)
            mainAnim_->play(before->lv < now->lv ? "Increase" : "Decrease", 0, 0);
        else if (now->nextLvExp > 0 && before->exp != now->exp && now->exp != 0)
            Sound::Player::playSE("p_gacha_rank_gauge_bar");
    }
    isShowLatestRank_ = isShowLatestRank;
    refreshCore();
}

void RankGauge::updateAnimation(float dt) {
    if (!IsInitialized) return Error::stop("");
    gaugeAnimT_ += dt;
    refreshCore();
}

}

// --- when it has changed

namespace RankUpWin {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("beforeRank_", beforeRank_);
    f("afterRank_", afterRank_);
    f("srcRankIcon_", srcRankIcon_);
    f("dstRankIcon_", dstRankIcon_);
    f("rankIcon_", rankIcon_);
    f("beforeGachaName_", beforeGachaName_);
    f("afterGachaName_", afterGachaName_);
    f("ppBtn_", ppBtn_);
    f("closeBtn_", closeBtn_);
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, Change change, std::function<void()> onClose) {
    // The back button runs onClose itself before closing, while the close button hands it to
    // close().
    auto back = [onClose](SimpleWindow* window) {
        if (onClose) onClose();
        window->close();
    };
    // A fall such as 5 to 3 opens RankResetWindow; a rise or an equal rank opens RankUpWindow.
    SimpleWindow::create<Body>(FramePageController::WindowRoot(),
                               change.afterRank < change.beforeRank ? "RankResetWindow" : "RankUpWindow",
                               {.size = engine::Vector2{678, 694.4f},
                                .backButtonCallback = back,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, change, onClose); });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, const Change& change, std::function<void()> onClose) {
    if (closeBtn_) closeBtn_->onClick.add([=, this] { close(onClose, false); });
    confirmBy(closeBtn_);
    // The button shares ownership of the entry, which thus outlives a reload of the lists.
    if (ppBtn_ && change.dstEntry)
        ppBtn_->onClick.add([entry = change.dstEntry] {
            WebView::Manager::create("/web/gacha/detail3?gacha_id=" + gachaKeyOf(*entry), entry->Name(), nullptr);
        });
    // Both windows of create() share this class, so each part is tested first and a layout may
    // leave some out.
    if (beforeRank_) beforeRank_->setValue(change.beforeRank);
    if (afterRank_) afterRank_->setValue(change.afterRank);
    for (const auto& [icon, rank] : {std::pair(srcRankIcon_, change.beforeRank), {dstRankIcon_, change.afterRank}}) {
        if (!icon) continue;
        if (!icon->IsInitiaized()) icon->setup(texMngr);
        load(*icon, rankIcon_.get(), rank);
    }
    if (beforeGachaName_ && change.srcEntry) beforeGachaName_->setText(change.srcEntry->Name());
    if (afterGachaName_ && change.dstEntry) afterGachaName_->setText(change.dstEntry->Name());
}

}

}
