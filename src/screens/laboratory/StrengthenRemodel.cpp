/*
 * Lets the player choose one piece and opens the window that raises its level or turns it into
 * another, depending on the mode. setup gathers the recipes that have begun, and the list asks
 * prepare and isListed how to treat a piece. Taps and finished changes both end in choose, which
 * keeps marks, panel and button in step with last_.
 */
#include "screens/laboratory/StrengthenRemodel.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/catalog/levelup/LvUpWin.h"
#include "screens/laboratory/RemodelWin.h"
#include "screens/tutorial/TipsWin.h"
#include "sound/Player.h"
#include "tables/gear/Equipment_RecipeTableAccessor.h"
#include "tables/gear/Weapon_RecipeTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/windows/TimeG.h"
#include "ui/windows/Toast.h"
#include "user/Arma.h"

namespace Pages::Frame::Laboratory::SubPages::StrengthenRemodel {

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    WorkPage::fields(f);
    f("toStrengthenBtn_", toStrengthenBtn_);
    f("toRemodelBtn_", toRemodelBtn_);
    f("submitBtn_", submitBtn_);
    f("chosen_", chosen_);
}

std::string Main::saveName() const { return mode_g == Mode::Strengthen ? "LabStrengthen" : "LabRemodel"; }
std::string Main::sortId() const { return mode_g == Mode::Strengthen ? "SORT_LAB_STRENGTEHN_" : "SORT_LAB_REMODEL_"; }

void Main::setup(TexManager* texManager, engine::Graphic* blur, std::function<void()> showAnotherPage) {
    // Serves the weapon and the equipment table alike. Recipes that have not begun are skipped, so
    // their pieces count neither as source nor as result.
    const auto gather = [this](const auto& table) {
        for (const base::Hash row : table->HashKeys()) {
            if (!Common::TimeG::StartChecker::isStart(table->getStartAt(row))) continue;
            sources_.insert(base::Hash(table->getCatalogId(row)).value);
            results_.insert(base::Hash(table->getRemodelId(row)).value);
        }
    };
    gather(Singleton<Weapon_RecipeTableAccessor>::Instance());
    gather(Singleton<Equipment_RecipeTableAccessor>::Instance());
    const bool isRemodel = mode_g == Mode::Remodel;
    showAnotherPage_ = std::move(showAnotherPage);
    toRemodelBtn_->object()->setActive(!isRemodel);
    toStrengthenBtn_->object()->setActive(isRemodel);
    // Just one of the two is visible, and either leads to the other mode.
    for (const Button& button : {toRemodelBtn_, toStrengthenBtn_}) button->onClick.add([this] { showAnotherPage_(); });
    submitBtn_->setLabel(
        Configs::getMessageStr(isRemodel ? "P_LAB_MSG_BTN_DO_REMODEL" : "P_LAB_MSG_BTN_DO_STRENGTHEN"));
    submitBtn_->onClick.add([this] { submit(); });
    chosen_->setup(texManager, [this] { onChanged(); });
    // Builds the list, for which prepare and isListed read the two sets, so the recipes must be
    // gathered by now.
    setupWork(texManager, blur, isRemodel ? "P_LAB_MSG_SELECT_REMODEL" : "P_LAB_MSG_SELECT_STRENGTHEN");
    choose(nullptr);
    if (isRemodel) Common::TutorialTipsWin::Handler::tryOpen("tutorial_tips_GUIDE_REMODEL", nullptr);
}

// --- the list

static bool isMost(const ElemInfo& elem) { return elem.data->LvData().Lv() >= elem.data->LvData().MaxLv(); }

void Main::prepare(ElemInfo& elem) {
    elem.isValid = mode_g == Mode::Remodel ? sources_.contains(elem.id.value) : !isMost(elem);
    elem.isSelected = last_ && last_->isSame(elem);
}

// Results are listed too, though they may lead no further. With recipes from A to B and B to C,
// all three appear, but prepare marks C as not valid.
bool Main::isListed(const ElemInfo& elem) const {
    return mode_g == Mode::Strengthen || sources_.contains(elem.id.value) || results_.contains(elem.id.value);
}

// A piece that cannot be changed is still chosen and shown; the toast tells why its button stays
// locked.
void Main::onTapped(const ElemPtr& elem) {
    ::Sound::Player::playSE("button_positive");
    choose(elem);
    if (mode_g == Mode::Strengthen && isMost(*elem)) Common::Toast::tell("P_RECYCLE_MSG_ANALYZE_TOAST_LVMAX");
    if (mode_g == Mode::Remodel && !elem->isValid) Common::Toast::tell("P_LAB_MSG_REMODEL_MAX");
}

void Main::choose(const ElemPtr& elem) {
    // Set before refreshMarks, because prepare marks the piece that equals last_.
    last_ = elem;
    block().refreshMarks();
    chosen_->show(elem);
    submitBtn_->setInteractable(elem && elem->isValid && !elem->Piece()->IsDefault());
}

// --- the change

void Main::submit() {
    if (!last_) return;
    const auto changed = engine::whileAlive(*this, [this] { onChanged(); });
    if (mode_g == Mode::Remodel)
        return RemodelWin::Body::create(texManager_, nullptr, last_->Piece(), [=](const auto&) { changed(); });
    Common::LvUpUpgWindow::LvUpWin::create(texManager_, last_->data,
                                           {.onSubmit = changed,
                                            .isToRemodel = true,
                                            .toRemodel = engine::whileAlive(*this, [this] { showAnotherPage_(); })});
}

// Of the piece as it is now, which may be another one by the same number. Another tab may be open meanwhile.
void Main::onChanged() {
    const ElemPtr before = last_;
    // Refilled before the search, so that the elements found carry the piece's new state.
    refill();
    // Searches the category of the piece, not the open tab. isSame finds it even if refill made a
    // new element for it.
    if (before)
        for (const ElemPtr& elem : block().collect(before->category, false))
            if (elem->isSame(*before)) return choose(elem);
    // Nothing was chosen, or the piece is no longer there: panel and button are cleared.
    choose(nullptr);
}

}
