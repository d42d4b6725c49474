/*
 * Shows the active skill of the selected gear, and works the button for the panes. Root turns a
 * gear id into a catalogue line and lets one of two panels follow each category, so one can leave
 * while the other comes. PlaneVisBtn separates what is wanted from what is on screen: show() and
 * hide() note the wish, and update() starts the fade once the waits are over.
 */
#include "screens/hangar/SkillView.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/motion/RichLoopAnim.h"
#include "ui/motion/SimpleFadeIORoot.h"
#include "ui/text/UITextEx.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::Hanger {

using FadingState = ::Common::PageLayout::FadeIORootBase::FadingState;

// A fade-in under way counts as shown and a fade-out as not, so either can be turned round midway.
static bool isShown(FadingState state) { return state == FadingState::FadeIn || state == FadingState::Idle; }

namespace SkillView {

COMPONENT(Panel)
COMPONENT(Root)

void Panel::fields(engine::Fields& f) {
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
    f("bgTFA_", bgTFA_, 0);
    f("minHeight_", minHeight_);
    f("margin_", margin_);
}

void Panel::setup(const Fades& fades) {
    fades_ = fades;
    // fades_ must be set by now, since the fade lengths are read from it through the overrides.
    hideCore(true, true, 0);
}

void Panel::show(base::Hash skill) {
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    nameLbl_->setText(Configs::getMessageStr(skills->getName(skill)));
    descLbl_->setText(Configs::getMessageStr(skills->getDesc(skill)));
    // The texts are set first because the preferred height depends on them. Subtracting a negative
    // y adds the space above the description: 60 high at -40 with a margin of 10 wants 110, which
    // the default minimum raises to 114.
    const float wanted = descLbl_->preferredHeight() - descLbl_->rectTransform()->anchoredPosition().y + margin_;
    rectTransform()->setSizeDelta({rectTransform()->sizeDelta().x, std::max(wanted, minHeight_)});
    if (bgTFA_) bgTFA_->play();
    showCore(false, true, 0);
}

void Panel::hide() {
    // Without the check, a repeated call would start the fade-out anew.
    if (isShown(CurrentFadingState())) hideCore(false, true, 0);
}

void Root::fields(engine::Fields& f) {
    f("panelTemplate_", panelTemplate_);
    f("pnlFILen_", fades_.fILen);
    f("pnlFOLen_", fades_.fOLen);
    f("pnlFITLen_", fades_.fITLen);
    f("pnlFOTLen_", fades_.fOTLen);
}

void Root::setup() {
    for (auto* panel : {&panelEA_, &panelEL_}) {
        *panel = engine::instantiate(panelTemplate_.get(), transform());
        (*panel)->setup(fades_);
    }
}

void Root::setSelCatId(base::Hash id) {
    using Category = CatalogTableAccessor::Category;
    // UIRoot passes the id on every update; only a new one may restart the fades.
    if (catId_ == id) return;
    catId_ = id;
    const auto* line = id == base::Hash() ? nullptr : CatalogTableAccessor::lineOf(id);
    const auto follow = [&](Panel& panel, Category category) {
        // With no line, both panels hide.
        if (!line || line->category != category) return panel.hide();
        panel.show(StrId::cnv(Singleton<Equipment_BaseTableAccessor>::Instance()->getActiveSkill(id)));
        // Puts the arriving panel over the one that is leaving.
        panel.transform()->setLast();
    };
    follow(*panelEA_, Category::EquipA);
    follow(*panelEL_, Category::EquipL);
}

}

COMPONENT(PlaneVisBtn)

void PlaneVisBtn::fields(engine::Fields& f) {
    f("body_", body_);
    f("fader_", fader_);
    f("firstWaitSec_", firstWaitSec_);
    f("fInWaitSec_", fInWaitSec_);
    f("fOutWaitSec_", fOutWaitSec_);
}

void PlaneVisBtn::setup(bool value, std::function<void()> onTapped) {
    // The button's new value is not passed on; listeners ask Current() for it.
    body_->setup(value, [onTapped = std::move(onTapped)](bool) { onTapped(); });
    fader_->hide(true, true);
    body_->interactable(!Lessons::isLearning());
}

bool PlaneVisBtn::Current() const { return body_->Current(); }
void PlaneVisBtn::setVal(bool value) { body_->setVal(value, true, true); }

void PlaneVisBtn::want(bool visible) {
    // The wish is repeated on every update, and resetting the count each time would keep the waits
    // from ever running out.
    if (vis_ == visible) return;
    vis_ = visible;
    timeCnt_ = 0;
}

void PlaneVisBtn::update(float dt) {
    timeCnt_ += dt;
    // Runs down once and then stays below zero, so it holds back only the first appearance; later
    // ones wait for fInWaitSec_ alone.
    firstWaitSec_ -= dt;
    const bool isThere = isShown(fader_->CurrentFadingState());
    if (vis_ && !isThere && firstWaitSec_ < 0 && timeCnt_ > fInWaitSec_) fader_->show(false, true);
    if (!vis_ && isThere && timeCnt_ > fOutWaitSec_) fader_->hide(false, true);
}

}
