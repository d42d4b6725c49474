/*
 * Shows the name, rarity and love points of the character being dressed, and offers a button for
 * the favourite. Root remembers the last character and passes show, hide and update on to the name
 * plate and the love point view; it doesn't drive FavoriteButton. In each part show and hide only
 * set a flag, which update hands to the animator. A show is ignored while the part is visible, so
 * to present someone else hide has to come first.
 */
#include "screens/home/menu/DressHeader.h"
#include "app/Game.h"
#include "core/Diagnostics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogName.h"
#include "screens/home/profile/ActressTitleWin.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::Menu::DressHeader {

COMPONENT(NamePlate)
COMPONENT(LPView)
COMPONENT(FavoriteButton)
COMPONENT(Root)

// It comes in from where it was hidden, also when that was a moment ago.
static void begin(const engine::Ref<engine::Animator>& animator) {
    if (animator) animator->play("Hidden");
}
static void setVisible(const engine::Ref<engine::Animator>& animator, bool isVisible) {
    if (animator) animator->setFlag("Visible", isVisible);
}

// --- her name

void NamePlate::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel");
    f("label_", label_);
    f("stars_", stars_, 5);
}

void NamePlate::setup(TexMngr* texMngr) {
    if (label_) label_->setup(texMngr);
}

void NamePlate::show(base::Hash chrId) {
    if (std::exchange(visible_, true)) return;
    const size_t rarity = CatalogTableAccessor::rarityOf(chrId);
    // Both ways are set, so stars of the character before don't stay: with rarity 3 the first
    // three come on and the others go off.
    for (size_t i = 0; i < stars_.size(); ++i)
        if (stars_[i]) stars_[i]->setActive(i < rarity);
    if (label_) label_->setName(chrId);
    begin(mainAnim_);
}

void NamePlate::update() { setVisible(mainAnim_, visible_); }

// --- her love points

void LPView::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel");
    f("label_", label_);
    f("upLbl_", upLbl_);
    f("upAnimTLen_", upAnimTLen_);
    f("upAnimACrv_", upAnimACrv_);
    f("upAnimPosCrv_", upAnimPosCrv_);
    f("titleBtn_", titleBtn_);
}

void LPView::show(base::Hash actId, bool resetCnt) {
    if (std::exchange(visible_, true)) return;
    const auto* actress = UserStatus::Instance()->actressList.find(actId);
    // For an unknown actress this is null: update then leaves the number alone, and the title
    // button does nothing.
    tgtAct_ = actress ? *actress : nullptr;
    // Back to zero at once, so that the next update makes the label count up from there. A reshow
    // keeps the number it had.
    if (resetCnt) label_->setTargetValue(0, true);
    // Taken before the first update, so that the points she already has don't pass for a rise.
    lastLP_ = tgtAct_ ? tgtAct_->LP() : 0;
    begin(mainAnim_);
    // The handler is added on the first show only; otherwise a tap would open one window for each
    // show so far. Whether the button can be pressed is settled then, too.
    if (std::exchange(isSetupTitleBtn_, true) || !titleBtn_) return;
    titleBtn_->setInteractable(!Lessons::isLearning());
    titleBtn_->onClick.add([this] { openTitles(); });
}

void LPView::openTitles() {
    if (tgtAct_) ActressTitleWin::Body::create(Game::TexManager(), tgtAct_->Id(), nullptr);
}

void LPView::update(float dt) {
    if (tgtAct_) {
        const int64_t now = tgtAct_->LP();
        label_->setTargetValue(now);
        // A change from 120 to 150 starts the animation again with "+30", even if an earlier one
        // is still running.
        if (const int64_t before = std::exchange(lastLP_, now); before != now) {
            upAnimTCnt_ = 0;
            upLbl_->setText("+" + std::to_string(now - before));
        }
    }
    const bool isRising = upAnimTCnt_ < upAnimTLen_;
    upLbl_->object()->setActive(isRising);
    if (isRising) {
        // Half a second into a length of 2 gives a share of 0.25. A length of 0 never gets here,
        // so it isn't divided by.
        const float share = upAnimTCnt_ / upAnimTLen_;
        upLbl_->setColour({1, 1, 1, upAnimACrv_.evaluate(share)});
        // Only the height follows the curve; x stays where the layout put it.
        upLbl_->rectTransform()->setAnchoredPosition(
            {upLbl_->rectTransform()->anchoredPosition().x, upAnimPosCrv_.evaluate(share)});
    }
    // Added after drawing, so a rise begins with a share of exactly 0.
    upAnimTCnt_ += dt;
    setVisible(mainAnim_, visible_);
}

// --- the favourite

void FavoriteButton::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_, "Panel");
    f("button_", button_);
    f("icon_", icon_);
}

// Call it once, since each call adds another handler to the button.
void FavoriteButton::setup(TexMngr* texMngr, std::function<base::Hash()> onTapped) {
    const auto favourite =
        Scenario::ScenarioPlayerHome::getCharaDataFromParty(UserData::PlayerParty::Mode::Favorite, 0, 0);
    lastFavoId_ = favourite ? favourite->Id() : base::Hash();
    icon_->setup(texMngr);
    if (onTapped)
        button_->onClick.add([this, onTapped = std::move(onTapped)] {
            // The icon changes right after the tap, to whatever onTapped names as the new
            // favourite.
            lastFavoId_ = onTapped();
            setStatus(lastFavoId_);
        });
    button_->object()->setActive(!Lessons::isLearning());
}

void FavoriteButton::show(base::Hash chrId) {
    if (std::exchange(visible_, true)) return;
    showCharaId_ = chrId;
    // The icon is that of the favourite, not of the character passed in.
    setStatus(lastFavoId_);
    begin(mainAnim_);
}

// An empty id, or one the catalog has no line for, switches the icon off.
void FavoriteButton::setStatus(base::Hash id) {
    const auto* line = id.value ? CatalogTableAccessor::lineOf(id) : nullptr;
    icon_->object()->setActive(line);
    if (line) icon_->load(line->icon, line->icon);
}

void FavoriteButton::update() { setVisible(mainAnim_, visible_); }

// --- both

void Root::fields(engine::Fields& f) {
    f("namePlate_", namePlate_);
    f("lpView_", lpView_);
}

void Root::showCore(base::Hash chrId, bool isReshow) {
    // An empty id leaves lastChrId_ as it was, so reshow still has someone to show.
    if (!chrId.value) return;
    lastChrId_ = chrId;
    namePlate_->show(chrId);
    const auto* chara = UserStatus::Instance()->characterList.find(chrId);
    // The love points belong to the actress, who is found through the player's character list. A
    // character not in it gives an empty id.
    lpView_->show(chara ? (*chara)->ActressId() : base::Hash(), !isReshow);
}

void Root::show(base::Hash chrId) {
    vis_ = fixVis_ = true;
    showCore(chrId, false);
}

void Root::reshow() {
    if (!lastChrId_.value) return Diagnostics::Error::warn("");
    vis_ = fixVis_ = true;
    showCore(lastChrId_, true);
}

void Root::hide() {
    vis_ = fixVis_ = false;
    namePlate_->hide();
    lpView_->hide();
}

void Root::update(float dt, bool forceHide) {
    // While forced, the parts hide but vis_ is set again, since hide has cleared both flags; that
    // marks the header as wanted but held back. When the force ends, the second branch shows the
    // last character without restarting the count. A real hide meanwhile clears vis_, and then
    // nothing returns.
    if (vis_ && fixVis_ && forceHide) {
        hide();
        vis_ = true;
    } else if (vis_ && !fixVis_ && !forceHide) {
        fixVis_ = true;
        showCore(lastChrId_, true);
    }
    // Comes after the flags are settled, so a forced hide reaches the animators in the same
    // update.
    namePlate_->update();
    lpView_->update(dt);
}

}
