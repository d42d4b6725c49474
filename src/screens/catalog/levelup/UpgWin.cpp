/*
 * Runs a grade-up from the choice of an item to the display of the result. UpgWin::setup() shows
 * the thing as it is against one grade more and lays out an icon for each entry of needsOf(). A
 * tap leads through ask() to upgrade(), which takes the items, changes the player's record in
 * place and plays the effect; when that ends, the window closes and UpgResultWin opens. As the
 * record is changed by then, the old grade count is handed along separately.
 */
#include "screens/catalog/levelup/UpgWin.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/levelup/Effect.h"
#include "screens/catalog/levelup/ParamView.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_RarityTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_RarityTableAccessor.h"
#include "tables/gear/Gradeup_ItemTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_RarityTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::LvUpUpgWindow {

COMPONENT(UpgItemIcon)
COMPONENT(UpgWin)
COMPONENT(UpgResultWin)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;
using UserData::LvData;

// --- an item

void UpgItemIcon::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("button_", button_);
    f("reqNumLabel_", reqNumLabel_);
    f("haveNumLabel_", haveNumLabel_);
    f("validLblCol_", validLblCol_);
    f("invalidLblCol_", invalidLblCol_);
}

void UpgItemIcon::setup(TexClusterForImage::ManagerRoot* texMngr, Hash itemId, int reqNum,
                        std::function<void()> onTapped) {
    itemId_ = itemId;
    // Decided once, here. Later calls of update() move the number shown, but change neither its
    // colour nor the button.
    const bool isEnough = UserStatus::Instance()->itemList.getAmount(itemId) >= reqNum;
    icon_->setup(texMngr);
    icon_->load(itemId);
    if (icon_->Body) icon_->Body->isValid = isEnough;
    // With 3 items where 5 are needed, no handler is added at all and the button is switched off
    // as well.
    if (isEnough) button_->onClick.add(std::move(onTapped));
    button_->setInteractable(isEnough);
    reqNumLabel_->setText(std::to_string(reqNum));
    haveNumLabel_->setColor(isEnough ? validLblCol_ : invalidLblCol_);
}

// Asks the item list anew each time, so the count follows when upgrade() takes items away.
void UpgItemIcon::update() { haveNumLabel_->setTargetValue(UserStatus::Instance()->itemList.getAmount(itemId_)); }

// --- the window

void UpgWin::fields(engine::Fields& f) {
    f("prmViewTmpl_", prmViewTmpl_);
    f("prmViewRoot_", prmViewRoot_);
    f("ItemIconsRoot_", ItemIconsRoot_);
    f("ItemIconTmpl_", ItemIconTmpl_);
    f("closeBtn_", closeBtn_);
    f("upgFxRoot_", upgFxRoot_);
}

void UpgWin::create(TexManager* texMngr, Data data, std::function<void()> onSubmit) {
    SimpleWindow::create<UpgWin>(Pages::FramePageController::WindowRoot(), "UpgWindow",
                                 {.size = engine::Vector2{678.3f, 1013.6f},
                                  .backButtonCallback = SimpleWindow::closing(),
                                  .showCloseButton = false,
                                  .showBodyFrame = false},
                                 [=](UpgWin* body) { body->setup(texMngr, data, onSubmit); });
}

// Lists the items that can pay for a grade-up, lowest rarity first. Each entry is a way of its
// own: upgrade() takes the one that was tapped and leaves the others. The result is empty if the
// catalog does not know the thing or its rarity has no line.
std::vector<UpgWin::Need> UpgWin::needsOf(const UserData::BaseWithLvData& data) {
    const Hash id = data.Id();
    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(id);
    if (!line) return {};
    const auto take = [&](const auto& table, const auto& rarities) {
        // The pair type is spelled out so that all three branches below yield the same type,
        // although their tables differ. The rarity line is passed on as a pointer to the common
        // base.
        return std::pair<uint32_t, const RarityTableAccessorBase::Line*>(table->getGradeupItem(id),
                                                                         rarities->get(line->rarity));
    };
    const auto [type, rarity] =
        dynamic_cast<const UserData::Chara*>(&data)
            ? take(Singleton<Chara_BaseTableAccessor>::Instance(), Singleton<Chara_RarityTableAccessor>::Instance())
        : dynamic_cast<const UserData::Wep*>(&data)
            ? take(Singleton<Weapon_BaseTableAccessor>::Instance(), Singleton<Weapon_RarityTableAccessor>::Instance())
            : take(Singleton<Equipment_BaseTableAccessor>::Instance(),
                   Singleton<Equipment_RarityTableAccessor>::Instance());
    std::vector<Need> needs;
    const int most = Singleton<DefinesTableAccessor>::Instance()->charaArmaMaxRarity;
    // Rarities count from 1 up to and including the highest. With amounts of 0, 10 and 3 for
    // rarities 1 to 3, and an item for each, two needs come out: 10 of rarity 2 and 3 of rarity 3.
    for (int r = 1; rarity && r <= most; r++) {
        const auto* item = Singleton<Gradeup_ItemTableAccessor>::Instance()->getByItemType(type, r);
        const int amount = rarity->getGradeupItemAmount(r);
        if (item && amount >= 1) needs.push_back({r, amount, item->id});
    }
    return needs;
}

void UpgWin::setup(TexManager* texMngr, Data data, std::function<void()> onSubmit) {
    texMngr_ = texMngr;
    data_ = std::move(data);
    onSubmit_ = std::move(onSubmit);
    const LvData& now = data_->LvData();
    ParamView* view = engine::instantiate(prmViewTmpl_.get(), prmViewRoot_.get());
    view->object()->setActive(true);
    view->setup(texMngr, ParamView::ViewType::Delta, true);
    // Level and quality are the same on both sides, so the differences shown are those of one more
    // grade alone.
    view->refresh(data_, {now.Lv(), now.UpgCnt(), now.Quality()}, {now.Lv(), now.UpgCnt() + 1, now.Quality()});
    for (const Need& need : needsOf(*data_)) {
        UpgItemIcon* icon = engine::instantiate(ItemIconTmpl_.get(), ItemIconsRoot_.get());
        icon->object()->setActive(true);
        // need is captured by value because the vector it comes from is gone once the loop ends,
        // long before a tap.
        icon->setup(texMngr, need.itemId, need.amount, [this, need] { ask(need); });
        itemIcons_.push_back(icon);
    }
    closeBtn_->onClick.add([this] { close(nullptr, false); });
    upgFxRoot_->setup();
}

void UpgWin::eachUpdate() {
    for (const auto& icon : itemIcons_) icon->update();
}

void UpgWin::destroyed() {
    // The effect would otherwise outlive the window, as removing the window's own objects does not
    // reach it.
    if (upgFxRoot_) engine::destroy(upgFxRoot_->object()); // it lies beside the pages
}

// Nothing is taken before the question is answered with yes; need is copied into the callback for
// that reason.
void UpgWin::ask(const Need& need) {
    SimpleDialog::onYes(*this, {.text = Configs::getMessageStr("P_ARMATOP_MSG_UPGWIN_CAUTION"), .isFinal = true},
                        [this, need] { upgrade(need); });
}

void UpgWin::upgrade(const Need& need) {
    // Read before the record changes, since the result window needs the old count for its
    // comparison.
    const int srcUpgCnt = data_->LvData().UpgCnt();
    UserStatus::Instance()->itemList.addAmount(need.itemId, -need.amount);
    Diagnostics::Error::stop(""); // there is no request for it
    // A copy, not a reference: the next call rewrites the record from which these values are read.
    const LvData now = data_->LvData();
    // The level is set to the maximum that held before the grade-up. With a maximum of 50 at count
    // 1, the record ends up at level 50 with count 2. Passive skills and quality are carried over.
    data_->setBaseParamFromLevel(data_->Id(), now.MaxLv(), srcUpgCnt + 1, 0, UserData::IdList(now.PsvSkills()),
                                 now.Quality());
    // The order matters to the caller: onSubmit_ runs after the record has changed and before the
    // result window is created, so a page can redraw itself first.
    upgFxRoot_->play([this, srcUpgCnt] {
        close(nullptr, false);
        if (onSubmit_) onSubmit_();
        UpgResultWin::create(texMngr_, data_, srcUpgCnt);
    });
}

// --- the result

void UpgResultWin::fields(engine::Fields& f) {
    f("prmViewTmpl_", prmViewTmpl_);
    f("prmViewRoot_", prmViewRoot_);
    f("closeBtn_", closeBtn_);
}

void UpgResultWin::create(UpgWin::TexManager* texMngr, UpgWin::Data data, int srcUpgCnt) {
    SimpleWindow::create<UpgResultWin>(Pages::FramePageController::WindowRoot(), "UpgResultWin",
                                       {.size = engine::Vector2{678, 694.4f},
                                        .backButtonCallback = SimpleWindow::closing(),
                                        .showCloseButton = false,
                                        .showBodyFrame = false},
                                       [=](UpgResultWin* body) { body->setup(texMngr, data, srcUpgCnt); });
}

void UpgResultWin::setup(UpgWin::TexManager* texMngr, const UpgWin::Data& data, int srcUpgCnt) {
    const LvData& now = data->LvData();
    ParamView* view = engine::instantiate(prmViewTmpl_.get(), prmViewRoot_.get());
    view->object()->setActive(true);
    view->setup(texMngr, ParamView::ViewType::Trans, true);
    // The level is the present one on both sides and only the count differs, so the gains shown
    // come from the grade alone. Trans makes the new values the main ones.
    view->refresh(data, {now.Lv(), srcUpgCnt, now.Quality()}, {now.Lv(), now.UpgCnt(), now.Quality()});
    closeBtn_->onClick.add([this] { close(nullptr, false); });
}

}
