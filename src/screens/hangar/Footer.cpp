/*
 * Runs the lower edge of the hangar: the menu, the two skill buttons for arm and leg gear, and the
 * strip in which gear, costume and special skill are chosen. Root::update passes visibility down
 * each frame, from the owner's flag, the hide button and menuVis_. Opening a choice clears
 * menuVis_, and each way out of it sets it again, or the menu would stay away. setup has to run
 * first, then setChara; without a character nothing is updated. Changes are reported through the
 * callbacks and sent when submitted.
 */
#include "screens/hangar/Footer.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "screens/catalog/strip/BtmCatHolder.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/controls/HideUIButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::Hanger::Footer {

COMPONENT(Menu)
COMPONENT(SkillPanel)
COMPONENT(SkillBtn)
COMPONENT(Root)

using base::Hash;
using FadingState = ::Common::PageLayout::FadeIORootBase::FadingState;

static bool isLearningGear() { return Lessons::isAt("main_armaChg"); }

// --- the menu

void Menu::fields(engine::Fields& f) {
    f("backBtn_", backBtn_);
    f("armaBtn_", armaBtn_);
    f("cosBtn_", cosBtn_);
    f("sklBtn_", sklBtn_);
    f("charaBtn_", charaBtn_);
    f("rootCG_", rootCG_);
    f("mainAnim_", mainAnim_, "Panel");
}

void Menu::setup(const Actions& actions) {
    backBtn_->onClick.add(actions.back);
    armaBtn_->onClick.add(actions.arma);
    cosBtn_->onClick.add(actions.cos);
    sklBtn_->onClick.add(actions.skl);
    charaBtn_->onClick.add(actions.chara);
    // The gear button is left out on purpose: during this lesson it is the one the player has to
    // press.
    for (const auto& button : {backBtn_, cosBtn_, sklBtn_, charaBtn_}) button->setInteractable(!isLearningGear());
    rootCG_->setTakesHits(false); // until its animation lets them through
}

void Menu::update() {
    // Runs only when the visibility changes. The back button is checked again here, so it works
    // once the lesson has moved on.
    if (lastVis_ != Visible()) {
        lastVis_ = Visible();
        backBtn_->setInteractable(!isLearningGear());
        // Hits stop as soon as the menu is to go, not when its animation ends. Showing it doesn't
        // switch them on here.
        if (!lastVis_) rootCG_->setTakesHits(false);
    }
    mainAnim_->setFlag("Visible", Visible());
}

// --- a skill's name

void SkillPanel::fields(engine::Fields& f) { f("nameLbl_", nameLbl_); }

void SkillPanel::setup(float visMaxTLen, const Fades& fades) {
    visMaxTLen_ = visMaxTLen;
    fades_ = fades;
    // Starts hidden; a tap on its button brings it up.
    hideCore(true, true, 0);
}

void SkillPanel::setSkillId(Hash skill) {
    nameLbl_->setText(Configs::getMessageStr(Singleton<SkillactiveTableAccessor>::Instance()->getName(skill)));
}

void SkillPanel::show() {
    // Reset even if the name is already shown, so another tap keeps it for the full time without a
    // new fade.
    visTCnt_ = 0;
    if (CurrentFadingState() != FadingState::FadeIn && CurrentFadingState() != FadingState::Idle)
        showCore(false, true, 0);
}
void SkillPanel::hide() {
    // Does nothing when the panel is already going or gone, so it can be called each frame without
    // starting the fade again.
    if (CurrentFadingState() == FadingState::FadeIn || CurrentFadingState() == FadingState::Idle)
        hideCore(false, true, 0);
}

void SkillPanel::eachUpdate() {
    FadeIORootBase::eachUpdate();
    visTCnt_ += Timer::Statics::fixedDeltaT(2, false);
    // Stays true after the time is up until show resets the count; the check in hide makes the
    // repeated calls do nothing.
    if (visTCnt_ > visMaxTLen_) hide();
}

// --- the buttons for her gear

void SkillBtn::fields(engine::Fields& f) {
    f("anim_", anim_, "Panel");
    f("btnEA_", arm_.btn);
    f("btnEL_", leg_.btn);
    f("panelEA_", arm_.panel);
    f("panelEL_", leg_.panel);
    f("iconSklEA_", arm_.icon);
    f("iconSklEL_", leg_.icon);
    f("pnlVisMaxTLen_", pnlVisMaxTLen_);
    f("pnlFILen_", fades_.fILen);
    f("pnlFOLen_", fades_.fOLen);
    f("pnlFITLen_", fades_.fITLen);
    f("pnlFOTLen_", fades_.fOTLen);
}

void SkillBtn::setup(TexClusterForImage::ManagerRoot* texMngr, const Action& onTappedEA, const Action& onTappedEL) {
    for (Side* side : {&arm_, &leg_}) {
        side->panel->setup(pnlVisMaxTLen_, fades_);
        side->icon->setup(texMngr);
        // Keeps a pointer to the side, not its present gear, so the handler set once here follows
        // later changes of id.
        side->btn->onClick.add([side, tell = side == &arm_ ? onTappedEA : onTappedEL] {
            // Without gear a tap neither shows a name nor reaches the callback.
            if (side->id == Hash()) return;
            side->panel->show();
            tell();
        });
    }
}

// Goes from the piece to its active skill, and from there to the icon and the name. The id is
// stored even when it is empty, so that update sees no difference and doesn't do this again each
// frame.
void SkillBtn::Side::reset(const std::shared_ptr<UserData::Equip>& piece) {
    id = piece ? piece->Id() : Hash();
    if (id == Hash()) return icon->forceRelease();
    const Hash skill = StrId::cnv(Singleton<Equipment_BaseTableAccessor>::Instance()->getActiveSkill(id));
    const std::string picture = Singleton<SkillactiveTableAccessor>::Instance()->getButtonIcon(skill);
    icon->load(picture, picture);
    panel->setSkillId(skill);
}

void SkillBtn::setCharaData(const CharaPtr& chara) {
    chara_ = chara;
    // Without a character both sides are emptied and release their icons.
    arm_.reset(chara ? chara->ArmEquip() : nullptr);
    leg_.reset(chara ? chara->LegEquip() : nullptr);
}

void SkillBtn::update() {
    anim_->setFlag("Visible", Visible());
    if (!Visible()) {
        // The names go with the buttons, and hidden buttons don't follow her gear; they catch up
        // when they are shown again.
        arm_.panel->hide();
        leg_.panel->hide();
        return;
    }
    const auto follow = [](Side& side, const auto& piece) {
        // The strip changes her gear in place and tells nothing to this class, so the ids are
        // compared each frame. The icon is loaded only if they differ; no piece counts as an empty
        // id.
        if (side.id != (piece ? piece->Id() : Hash())) side.reset(piece);
    };
    // chara_ isn't null here, as Root::update returns early without a character.
    follow(arm_, chara_->ArmEquip());
    follow(leg_, chara_->LegEquip());
}

// --- all of it

void Root::fields(engine::Fields& f) {
    f("menu_", menu_);
    f("sklBtn_", sklBtn_);
    f("catSelecter_", catSelecter_);
    f("hideBtn_", hideBtn_);
    f("hideBtnVisMinAliveTimeCnt_", hideBtnVisMinAliveTimeCnt_);
}

::Common::UI::BtmCatHolder::Root& Root::strip() const { return *catSelecter_->Body(); }

void Root::setup(TexManager* texMngr, const Callbacks& callbacks) {
    texMngr_ = texMngr;
    callbacks_ = callbacks;
    menu_->setup({.back = callbacks.onTappedBack,
                  .arma = [this] { showArmament(); },
                  .cos = [this] { showCostume(); },
                  .skl = [this] { showSkill(); },
                  .chara = [this] { showCharacters(); }});
    sklBtn_->setup(texMngr, callbacks.onTappedSklEA, callbacks.onTappedSklEL);
    catSelecter_->setup(texMngr);
    strip().setBGMode(::Common::UI::BtmCatHolder::Root::BGMode::Hanger);
    if (Lessons::isLearning()) {
        // A lesson does without the hide button. The reference is cleared as well, because
        // updateHideBtn takes null to mean that everything is open.
        engine::destroy(hideBtn_->object());
        hideBtn_ = nullptr;
    } else {
        // The handler is empty because updateHideBtn reads the button's state each frame.
        hideBtn_->setup([](auto) {});
        hideBtn_->setOpState(::Common::HideUIButton::Body::OpeningState::Opened, true);
    }
}

void Root::setChara(Hash id) {
    const auto* chara = UserStatus::Instance()->characterList.find(id);
    // An unknown id leaves no character, which stops update until a known one is set.
    chara_ = chara ? *chara : nullptr;
    sklBtn_->setCharaData(chara_);
}

std::optional<Root::Category> Root::SelCategory() const {
    // Empty while the strip is hidden, even though it may still hold a category.
    return strip().Visible() ? std::optional(strip().CurCategory()) : std::nullopt;
}

bool Root::updateHideBtn(float dt) {
    if (!hideBtn_) return true;
    // vis1 is still the value of the last update here, so the button follows the menu one frame
    // later. It also waits until the footer has been running for the minimum time.
    const bool isWanted = menu_->vis1 && aliveTimeCnt_ > hideBtnVisMinAliveTimeCnt_;
    // Called only on a change.
    if (hideBtn_->Visible() != isWanted) hideBtn_->setVisible(isWanted, false);
    hideBtn_->update(dt);
    return hideBtn_->CurOpState() == ::Common::HideUIButton::Body::OpeningState::Opened;
}

void Root::update(float dt) {
    if (!chara_) return;
    // Counts only the time with a character.
    aliveTimeCnt_ += dt;
    const bool isOpen = updateHideBtn(dt);
    // vis1 says whether the menu is wanted at all, vis2 whether the hide button lets it be seen.
    menu_->vis1 = menuVis_ && visible;
    menu_->vis2 = isOpen;
    menu_->update();
    // Needs both pieces: with gear for the arm alone, neither button is shown.
    sklBtn_->vis1 = menuVis_ && visible && chara_->ArmEquip() && chara_->LegEquip();
    sklBtn_->vis2 = isOpen;
    sklBtn_->update();
    catSelecter_->update();
}

// --- what the menu opens. The strip changes her at once, and puts everything back when it is cancelled.

void Root::submit(bool isChanged) {
    menuVis_ = true;
    // Her data has already been changed by the strip, so it is sent as it stands, and only if
    // something differs. onSubmit is called in both cases.
    if (isChanged) ::Common::Gear::sendModified(*chara_);
    callbacks_.onSubmit();
}
void Root::cancel(bool isChanged) {
    menuVis_ = true;
    // The strip has put her old things back by now, so the owner has to be told once more to show
    // them.
    if (isChanged) callbacks_.onChangeData();
}

void Root::showArmament() {
    menuVis_ = false;
    strip().showArmament(
        chara_,
        [this](const auto&, bool isChanged) {
            // Runs while the player is still choosing: the owner refreshes her, but nothing is
            // sent yet.
            if (isChanged) callbacks_.onChangeData();
        },
        [this](bool isChanged) { submit(isChanged); }, [this](bool isChanged) { cancel(isChanged); });
}

void Root::showCostume() {
    menuVis_ = false;
    strip().showCostume(
        chara_,
        [this](const auto&, bool isChanged) {
            if (isChanged) callbacks_.onChangeData();
        },
        [this](bool isChanged) { submit(isChanged); }, [this](bool isChanged) { cancel(isChanged); });
}

void Root::showSkill() {
    menuVis_ = false;
    // Takes only her id. Picks are ignored and neither onChangeData nor onSubmit is called; a
    // changed skill is just sent on submit.
    strip().showSpSkill(
        chara_->Id(), [](const auto&, bool) {},
        [this](bool isChanged) {
            menuVis_ = true;
            if (isChanged) ::Common::Gear::sendModified(*chara_);
        },
        [this](bool) { menuVis_ = true; });
}

void Root::showCharacters() {
    using SelectWindow = ::Common::SelectCatWin::Body;
    menuVis_ = false;
    // The window isn't part of the footer and may outlast it, so both of its handlers are bound to
    // the life of this object.
    const auto chosen = engine::whileAlive(*this, [this](Hash id) {
        menuVis_ = true;
        // Choosing the same character again only brings the menu back.
        if (id == chara_->Id()) return;
        // The change is announced before the submit, so the owner knows the new character when
        // onSubmit arrives.
        callbacks_.onChangeChara(id);
        callbacks_.onSubmit();
    });
    SelectWindow::show(texMngr_, {.lType = SelectWindow::ListType::Character,
                                  .onSubmit = chosen,
                                  .onClose = engine::whileAlive(*this, [this] { menuVis_ = true; }),
                                  .data = chara_});
}

}
