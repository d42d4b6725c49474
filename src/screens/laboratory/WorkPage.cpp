/*
 * Holds what the laboratory pages share: the fading picture behind them, a tabbed list of pieces,
 * the panel of one chosen piece and the slots for pieces to be given up. Two list blocks take
 * turns, so that one can leave while the other enters. GivingPage keeps the chosen pieces in
 * selected_, from which both the marks in the list and the slots are drawn. Leaving a page takes
 * two passes through the back handler, with the fade between them.
 */
#include "screens/laboratory/WorkPage.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Routine.h"
#include "engine/widgets/Graphic.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_CostTableAccessor.h"
#include "tables/gear/Weapon_CostTableAccessor.h"
#include "ui/Capturer.h"
#include "ui/controls/FavBtn.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/BackKeyChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::Laboratory::SubPages {

COMPONENT(BlurFade)
COMPONENT(ChosenPiece)
COMPONENT(SelectedItem)

using base::Hash;
namespace Gear = Common::Gear;

// --- the picture behind

static void setAlpha(engine::Graphic& blur, int alpha) {
    const float grey = float(BlurFade::COL) / 255;
    blur.setColour({grey, grey, grey, float(alpha) / 255});
}

// Does nothing while there is no capturer.
static void drawWorkshop(bool on) {
    if (auto* capturer = Common::Fx::Capturer::Instance()) capturer->setCameraOn(on);
}

// The arguments are taken by value because the routine goes on after its caller has returned.
engine::Routine BlurFade::fade(engine::Ref<engine::Graphic> blur, float delay, bool isIn, std::function<void()> cb) {
    // The picture is partly see-through during the fade, so what lies behind it has to be drawn.
    drawWorkshop(true);
    if (isIn) {
        blur->object()->setActive(false);
        co_await engine::seconds(delay);
    }
    const int frames = isIn ? INFRAME : OUTFRAME;
    // Set before the picture is switched on, or it would show for a frame with the alpha of its
    // last fade.
    setAlpha(*blur, isIn ? 0 : 255);
    blur->object()->setActive(true);
    for (int i = 1; i <= frames; i++) {
        co_await engine::nextFrame();
        // Multiplied before dividing, as whole numbers would otherwise give 0 until the end. With
        // 10 frames, step 3 fading in gives 76, and the last step exactly 255, or 0 when fading
        // out.
        setAlpha(*blur, (isIn ? i : frames - i) * 255 / frames);
    }
    blur->object()->setActive(isIn);
    drawWorkshop(!isIn); // the picture hides it
    if (cb) cb();
}

void BlurFade::blurIn(engine::Graphic* blur, float delay, std::function<void()> cb) {
    start(fade(blur, delay, true, std::move(cb)));
}
void BlurFade::blurOut(engine::Graphic* blur, std::function<void()> cb) { start(fade(blur, 0, false, std::move(cb))); }

// --- a page

void WorkPage::fields(engine::Fields& f) {
    f("tab_", tab_);
    f("armaBlockTemplate_", armaBlockTemplate_);
    f("armaBlocksRoot_", armaBlocksRoot_);
    f("sortButton_", sortButton_);
    f("sortType_", sortType_);
    f("sortAscDsc_", sortAscDsc_);
    f("capCurrent_", capCurrent_);
    f("capMax_", capMax_);
    f("selectMsg_", selectMsg_);
    f("blur_", blur_);
}

void WorkPage::setupWork(TexManager* texManager, engine::Graphic* blur, const std::string& whatToChoose) {
    texManager_ = texManager;
    for (auto& each : armaBlocks_) {
        each = engine::instantiate(armaBlockTemplate_.get(), armaBlocksRoot_.get());
        each->object()->setActive(true);
        each->setup(texManager, *this);
    }
    block().resetFilterSetting();
    // The first tab that has something.
    const auto tab =
        std::ranges::find_if(Gear::Slots, [this](Category place) { return !block().collect(place, false).empty(); });
    // If no tab has anything, curTab_ keeps its value and an empty list is shown.
    if (tab != Gear::Slots.end()) {
        curTab_ = *tab;
        tab_->selectedIndex = int(tab - Gear::Slots.begin());
    }
    block().show(true, true, false);
    armaBlocks_[1]->hide(true, true);
    // Attached after selectedIndex was set above, so that choosing the opening tab cannot run
    // showTab.
    tab_->onChanged = [this](int, int to) { showTab(to); };
    sortButton_->onClick.add([this] { openSort(); });
    setMessage(whatToChoose);
    setSortLabel();
    refreshCapacityText();
    blurBody_ = blur;
    // Until the picture has faded in, way_ is not Here and the back button does nothing.
    blur_->blurIn(blur, FadeInTimeLength(), [this] { way_ = Way::Here; });
}

void WorkPage::setMessage(const std::string& whatToChoose) {
    selectMsg_->setText(
        base::format(Configs::getMessageStr("P_LAB_MSG_SELECT_FORMAT"), Configs::getMessageStr(whatToChoose)));
}

// Expects an index into Gear::Slots. Going from tab 1 to 3 counts as forth, from 3 to 1 as back,
// and both blocks get the same direction.
void WorkPage::showTab(int tab) {
    const auto from = std::ranges::find(Gear::Slots, curTab_) - Gear::Slots.begin();
    const bool isForth = from < tab;
    block().hide(false, isForth);
    // From here on block() means the other block. It is hidden before it is shown with the new
    // tab.
    curArmaBlkIdx_ = 1 - curArmaBlkIdx_;
    block().hide(true, true);
    curTab_ = Gear::Slots[size_t(tab)];
    isFiltered_ = true;
    block().show(false, isForth, true);
    setSortLabel();
}

void WorkPage::refill() {
    block().refill(isFiltered_);
    // Stays usable on an empty list while a filter may be the cause, or the player could not
    // loosen that filter.
    sortButton_->setInteractable(block().GetItemNum() > 0 || isFiltered_);
}

void WorkPage::refreshCapacityText() {
    const auto status = UserStatus::Instance();
    const int64_t count = status->equipmentList.Count() + status->weaponList.Count();
    const int64_t most = status->MaxTotalArmamentAmount();
    capCurrent_->setText(std::to_string(count));
    // Just the number shown is capped; the colour goes by the real limit. With 1005 pieces and
    // room for 1200, it reads 1005 and 999 in white.
    capMax_->setText(std::to_string(std::min<int64_t>(most, 999)));
    for (const Text& label : {capCurrent_, capMax_})
        label->setColour(count > most ? engine::Colour{1, 0.36f, 0.4f, 1} : engine::Colour::white());
}

void WorkPage::setSortLabel() {
    sortType_->setText(Configs::getMessageStr(block().getOrderLabel()));
    sortAscDsc_->setText(block().getActiveSortSetting()->sortSetting->directionLabel());
}

void WorkPage::openSort() {
    const auto sorted = engine::whileAlive(*this, [this] {
        isFiltered_ = true;
        refill();
        setSortLabel();
    });
    Common::SortFilterWin::Body::create(FramePageController::WindowRoot(), texManager_, *block().getActiveSortSetting(),
                                        sorted);
}

// The first press clears the picture behind; that done, the page goes.
bool WorkPage::onTappedBackBtnCore() {
    Common::BackKeyChecker::tellBackKeyProcIsDone();
    // The second pass: the end of the fade below has set Gone and called onTappedBackBtn itself.
    if (way_ == Way::Gone) return true;
    // Presses during either fade are swallowed, so that a second fade cannot start over the first.
    if (way_ != Way::Here) return false;
    way_ = Way::FadingOut;
    blur_->blurOut(blurBody_.get(), [this] {
        way_ = Way::Gone;
        onTappedBackBtn();
    });
    return false;
}

// --- the chosen piece

void ChosenPiece::fields(engine::Fields& f) {
    f("panel_", panel_);
    f("icon_", icon_);
    f("equipping_", equipping_);
    f("nameRarerity_", nameRarerity_);
    f("favBtn_", favBtn_);
    f("detailBtn_", detailBtn_);
    templates_.fields(f);
}

void ChosenPiece::setup(WorkPage::TexManager* texManager, std::function<void()> onFavourite) {
    texManager_ = texManager;
    icon_->setup(texManager);
    favBtn_->setup(std::move(onFavourite));
    // Attached once; it reads elem_ when tapped and so opens whatever piece is shown by then.
    detailBtn_->onClick.add([this] {
        if (elem_)
            Common::DetailWin::Armament::Body::create(FramePageController::WindowRoot(), elem_->Piece(), nullptr);
    });
    show(nullptr);
}

// Null empties the panel. Otherwise the frame is fitted and filled before the icon is moved into
// it, and the wearer's name comes last, if somebody wears the piece.
void ChosenPiece::show(const ElemPtr& elem) {
    elem_ = elem;
    const auto piece = elem ? elem->Piece() : nullptr;
    favBtn_->setTgt(piece);
    detailBtn_->setInteractable(piece != nullptr);
    panel_->object()->setActive(piece != nullptr);
    icon_->object()->setActive(piece != nullptr); // else its ground would hide what stands there for nobody
    const Hash wearer = elem ? elem->EquippedCharaId : Hash();
    equipping_->setText(Configs::getMessageStr(wearer == Hash() ? "P_LAB_MSG_NO_EQUIPPING" : "P_LAB_MSG_EQUIPPING"));
    equipping_->object()->setActive(piece != nullptr);
    nameRarerity_->setText("");
    if (!piece) return icon_->release();
    edr_.fit(*elem, templates_, panel_.get());
    edr_.fill(*elem, texManager_);
    if (edr_.Root()) {
        edr_.Root()->object()->setActive(true);
        // The frame may be another one after fit, so the icon is hung into the present one.
        icon_->transform()->setParent(edr_.Root()->IconRoot(), false);
    }
    icon_->load(piece.get());
    if (wearer == Hash()) return;
    const size_t rarity = CatalogTableAccessor::rarityOf(wearer);
    std::string stars;
    // One star for each step of the wearer's rarity.
    for (size_t i = 0; i < rarity; i++) stars += Configs::getMessageStr("P_LAB_MSG_STAR");
    nameRarerity_->setText(
        base::format(Configs::getMessageStr("P_LAB_MSG_EQUIP_NAME_FORMAT"),
                     Configs::getMessageStr(Singleton<Chara_BaseTableAccessor>::Instance()->getName(wearer)), stars));
}

// --- pieces to be given up

void SelectedItem::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("btn_", btn_);
}

void SelectedItem::setup(WorkPage::TexManager* texManager, std::function<void(const ElemPtr&)> onClick) {
    icon_->setup(texManager);
    // The piece is looked up when tapped, because show changes it while the handler stays. An
    // empty slot does nothing.
    btn_->onClick.add([this, onClick] {
        if (info_) onClick(info_);
    });
    show(nullptr);
}

void SelectedItem::show(const ElemPtr& elem) {
    info_ = elem;
    icon_->object()->setActive(elem != nullptr);
    btn_->setInteractable(elem != nullptr);
    if (elem) icon_->load(elem->data.get());
}

void GivingPage::fields(engine::Fields& f) {
    WorkPage::fields(f);
    f("items_", items_, 10);
}

void GivingPage::setupItems() {
    // A filled slot holds a chosen piece, so the toggle in selectItem takes it out.
    for (const auto& item : items_)
        item->setup(texManager_, [this](const ElemPtr& elem) {
            ::Sound::Player::playSE("button_negative");
            selectItem(elem);
        });
}

bool GivingPage::isInUse(const ElemInfo& elem) const { return elem.Piece()->IsFav() || elem.EquippedCharaId != Hash(); }

// Compares with isSame and not by pointer, since the list may hold a different element for the
// same piece.
bool GivingPage::isSelected(const ElemInfo& elem) const {
    return std::ranges::any_of(selected_, [&](const ElemPtr& each) { return each->isSame(elem); });
}

void GivingPage::prepare(ElemInfo& elem) {
    elem.isValid = !isInUse(elem);
    elem.isSelected = isSelected(elem);
}

bool GivingPage::mayGive(const ElemInfo& elem) {
    if (!isInUse(elem)) return true;
    // For a piece that is both a favourite and worn, the favourite is named.
    Common::Toast::tell(elem.Piece()->IsFav() ? "P_RECYCLE_MSG_ANALYZE_TOAST_FAV"
                                              : "P_RECYCLE_MSG_ANALYZE_TOAST_EQUIP");
    return false;
}

// Toggles a piece: a chosen one is taken out, another is added if there is room. With a full list
// a new piece changes nothing. Returns true just when it was added.
bool GivingPage::selectItem(const ElemPtr& elem) {
    const auto found = std::ranges::find_if(selected_, [&](const ElemPtr& each) { return each->isSame(*elem); });
    // Worked out before the list changes, because erase and push_back make found unusable.
    const bool isAdded = found == selected_.end() && selected_.size() < SELECT_MAX;
    if (found != selected_.end())
        selected_.erase(found);
    else if (isAdded)
        selected_.push_back(elem);
    // After the change, as prepare marks the pieces by what selected_ holds now.
    block().refreshMarks();
    // Virtual, so a derived page recounts its totals here as well.
    refreshItems();
    return isAdded;
}

void GivingPage::refreshItems() {
    // Slots fill from the front. Taking out the second of three moves the third up and empties its
    // slot.
    for (size_t i = 0; i < items_.size(); i++) items_[i]->show(i < selected_.size() ? selected_[i] : nullptr);
}

int64_t GivingPage::worthOf(const ElemInfo& elem) {
    const UserData::LvData& level = elem.data->LvData();
    const bool isWeapon = Gear::isWeapon(elem.category);
    // Starts with the experience gained within the present level and adds the cost of the levels
    // below it. Level 3 with 40, after costs of 100 and 150, makes 290; at a rate of 0.5 that is
    // worth 145. Level 1 adds no costs.
    int64_t spent = level.Exp();
    for (int lv = 1; lv < level.Lv(); lv++)
        spent += isWeapon ? Singleton<Weapon_CostTableAccessor>::Instance()->getCost(elem.rarity, lv)
                          : Singleton<Equipment_CostTableAccessor>::Instance()->getCost(elem.rarity, lv);
    // Rounded down, so a fraction of a point is lost for each piece and not once for the total.
    return int64_t(std::floor(float(spent) * Singleton<DefinesTableAccessor>::Instance()->materialExpRate));
}

// Changes just the user's data held here. Weapons and equipment lie in separate lists, so the
// category decides where a number is looked up.
void GivingPage::removeOwned(const std::vector<ElemPtr>& pieces) {
    const auto status = UserStatus::Instance();
    for (const ElemPtr& elem : pieces) {
        if (Gear::isWeapon(elem->category))
            status->weaponList.remove(elem->UniId());
        else
            status->equipmentList.remove(elem->UniId());
    }
}

}
