/*
 * Ties the menu, the figures, the skill panels and the pane button together over the stage. The
 * footer is the source: its callbacks renew the figures before they are passed on, and its
 * selection decides on each update which views are seen. Changing the character hides the footer
 * until the outside reports that loading is done.
 */
#include "screens/hangar/UIRoot.h"
#include "screens/catalog/Gear.h"
#include "screens/hangar/ParamView.h"
#include "screens/hangar/SkillView.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::Hanger {

COMPONENT(UIRoot)

using Category = Footer::Root::Category;

void UIRoot::fields(engine::Fields& f) {
    f("footerTemplate_", footerTemplate_);
    f("paramViewTemplate_", paramViewTemplate_);
    f("skillViewRoot_", skillViewRoot_);
    f("plnVisBtn_", plnVisBtn_);
}

void UIRoot::setup(Footer::Root::TexManager* texMngr, const CharaPtr& charaData, const Callbacks& callbacks) {
    chara_ = charaData;
    // Made before the footer, whose callbacks use it.
    paramView_ = engine::instantiate(paramViewTemplate_.get(), transform());
    paramView_->setup(charaData);
    footer_ = engine::instantiate(footerTemplate_.get(), transform());
    footer_->setup(texMngr, {.onTappedBack = callbacks.onTappedBack,
                             .onChangeData =
                                 [this, tell = callbacks.onChangeData] {
                                     // The figures are renewed before the listener hears of the
                                     // change.
                                     paramView_->onChangeParam();
                                     tell();
                                 },
                             .onChangeChara = [this, callbacks](base::Hash id) { changeChara(id, callbacks); },
                             .onSubmit =
                                 [this, tell = callbacks.onSubmit] {
                                     // Once submitted, the present gear becomes the new starting
                                     // point, so the shown differences go back to zero.
                                     paramView_->resetSrcParam();
                                     tell();
                                 },
                             .onTappedSklEA = callbacks.onTappedSklEA,
                             .onTappedSklEL = callbacks.onTappedSklEL});
    // Starting without a character is allowed; the footer is then simply not given one.
    if (charaData) footer_->setChara(charaData->Id());
    skillViewRoot_->setup();
    plnVisBtn_->setup(true, callbacks.onTappedPlnVis);
    plnVisBtn_->show();
}

// The menu waits for her.
void UIRoot::changeChara(base::Hash id, const Callbacks& callbacks) {
    chara_ = UserStatus::Instance()->characterList.at(id);
    footer_->visible = false;
    paramView_->resetChara(chara_);
    // The answer may come much later and uses this object, hence the tie to its lifetime. The
    // footer gets its new character before it is shown again.
    callbacks.onChangeChara(id, engine::whileAlive(*this, [this, id] {
                                footer_->setChara(id);
                                footer_->visible = true;
                            }));
}

bool UIRoot::PlateVis() const { return plnVisBtn_->Current(); }
void UIRoot::setPlateVis(bool visible) { plnVisBtn_->setVal(visible); }

void UIRoot::update(float dt) {
    // The footer goes first, so the selection read next is already this update's.
    footer_->update(dt);
    const auto selected = SelCategory();
    const bool isGear = selected && (::Common::Gear::isWeapon(*selected) || ::Common::Gear::isEquip(*selected));
    // Set ahead of the panel's update(), which reads it to begin opening or closing. During
    // lessons the panel stays away even when gear is selected.
    paramView_->visible = isGear && !Lessons::isLearning();
    paramView_->update(dt);
    const bool hasSkill = chara_ && selected && ::Common::Gear::isEquip(*selected);
    const auto piece = hasSkill ? ::Common::Gear::pieceIn(*chara_, *selected) : nullptr;
    // An empty slot, or a category that is not equipment, gives the empty id and thereby hides
    // both skill panels.
    skillViewRoot_->setSelCatId(piece ? piece->Id() : base::Hash());
    // Repeating the wish on each update is harmless, as only a change restarts the button's wait.
    footer_->visible ? plnVisBtn_->show() : plnVisBtn_->hide();
    plnVisBtn_->update(dt);
}

}
