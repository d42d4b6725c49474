/*
 * Sells the pieces the player has chosen. The chosen list changes through selectItem, which calls
 * refreshItems, so the totals of gold and medals follow it; they are recounted, not adjusted. A
 * sale goes from sell, by way of a warning for rarer pieces, to finalWin and then to request. The
 * server's answer updates the user's data first and the page after that. A second window asks by
 * what rule the page should fill the rest of the list itself.
 */
#include "screens/laboratory/Sale.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/StrId.h"
#include "net/webapi/caller/Armament.h"
#include "net/webapi/records/Armament.h"
#include "screens/catalog/Gear.h"
#include "screens/laboratory/FinalWin.h"
#include "sound/Player.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Pages::Frame::Laboratory::SubPages::Sale {

COMPONENT(AutoSelectConfig)
COMPONENT(Main)

using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;
namespace Gear = Common::Gear;

// --- by what the page chooses

void AutoSelectConfig::Choice::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("onFrame_", onFrame_);
}

void AutoSelectConfig::fields(engine::Fields& f) {
    // Entry i stands for AutoType(i), so the six entries must lie in the order of the enum.
    f("choices_", choices_, 6);
    f("submitBtn_", submitBtn_);
    f("closeBtn_", closeBtn_);
}

void AutoSelectConfig::create(AutoType first, std::function<void(AutoType)> onSubmit) {
    SimpleWindow::create<AutoSelectConfig>(FramePageController::WindowRoot(), "AutoSelectConfigWin",
                                           {.size = engine::Vector2{655, 820},
                                            .backButtonCallback = SimpleWindow::closing(),
                                            .showCloseButton = false,
                                            .showBodyFrame = false},
                                           [=](AutoSelectConfig* body) {
                                               for (size_t i = 0; i < body->choices_.size(); i++)
                                                   body->choices_[i].btn_->onClick.add(
                                                       [=] { body->select(AutoType(i)); });
                                               // Lights the frame of the rule the caller passed in,
                                               // so that submitting without a tap returns that same
                                               // rule.
                                               body->select(first);
                                               body->closeBtn_->onClick.add([=] { body->close(nullptr, false); });
                                               body->submitBtn_->onClick.add([=] {
                                                   // Copied before close, so that nothing of the body
                                                   // is read once the window is going away.
                                                   const AutoType selected = body->selected_;
                                                   body->close(nullptr, false);
                                                   onSubmit(selected);
                                               });
                                           });
}

void AutoSelectConfig::select(AutoType type) {
    selected_ = type;
    for (size_t i = 0; i < choices_.size(); i++) choices_[i].onFrame_->setActive(AutoType(i) == type);
}

// --- the page

void Main::fields(engine::Fields& f) {
    GivingPage::fields(f);
    f("nowGoldValue_", nowGoldValue_);
    f("nowMedalValue_", nowMedalValue_);
    f("saleGoldValue_", saleGoldValue_);
    f("saleMedalValue_", saleMedalValue_);
    f("submitBtn_", submitBtn_);
    f("autoBtn_", autoBtn_);
}

// setupWork comes before setupItems, because the slots are handed the texManager_ that it stores.
// The refreshItems at the end sets both totals to zero and locks the submit button while nothing
// is chosen.
void Main::setup(TexManager* texManager, engine::Graphic* blur) {
    setupWork(texManager, blur, "P_LAB_MSG_SELECT_SALE");
    setupItems();
    submitBtn_->onClick.add([this] { sell(); });
    autoBtn_->onClick.add([this] {
        AutoSelectConfig::create(autoConfig_, engine::whileAlive(*this, [this](AutoType type) { doAutoSelect(type); }));
    });
    showOwned();
    refreshItems();
}

void Main::showOwned() {
    const auto status = UserStatus::Instance();
    nowGoldValue_->setValue(double(status->resource.Gold()));
    nowMedalValue_->setValue(double(status->exResourceList.getAmount(StrId::cnv("medal_001_01"))));
}

// A tap toggles. selectItem returns true just for a piece that was added, so taking one out and
// tapping with a full list both give the negative sound. A piece in use gets a toast from mayGive
// and goes no further.
void Main::onTapped(const ElemPtr& elem) {
    if (!mayGive(*elem)) return;
    ::Sound::Player::playSE(selectItem(elem) ? "button_positive" : "button_negative");
}

// Runs after each change of the list. A piece brings the worth of its levels plus its table price:
// worth 120 and price 50 add 170 gold. One without a table line brings its worth alone and no
// medals.
void Main::refreshItems() {
    GivingPage::refreshItems();
    gold_ = medals_ = 0;
    for (const ElemPtr& elem : selected_) {
        const auto* line = CatalogTableAccessor::lineOf(elem->id);
        gold_ += worthOf(*elem) + (line ? line->saleGoldPrice : 0);
        medals_ += line ? line->saleMedalPrice : 0;
    }
    const UserData::Resource& owned = UserStatus::Instance()->resource;
    saleGoldValue_->setValue(double(gold_));
    saleMedalValue_->setValue(double(medals_));
    // Red warns that gold would pass the limit, but does not lock the button. With 990 owned and a
    // limit of 1000, a sale for 20 turns red, while one for 10 stays white.
    saleGoldValue_->setColour(owned.Gold() + gold_ > owned.GoldMax() ? engine::Colour{1, 0.36f, 0.4f, 1}
                                                                     : engine::Colour::white());
    submitBtn_->setInteractable(!selected_.empty());
}

// --- what the page chooses

void Main::sortBy(std::vector<ElemPtr>& pieces, AutoType type) {
    // For the four slot rules the first key is 0, so priority alone decides. The cast drops a
    // fraction: 2.3 and 2.9 count as equal, and the stable sort keeps their order.
    std::ranges::stable_sort(pieces, {}, [type](const ElemPtr& piece) {
        const int first = type == AutoType::Rarity    ? piece->rarity
                          : type == AutoType::Quality ? piece->data->LvData().Quality()
                                                      : 0;
        return std::pair(first, int(piece->sortPriority));
    });
}

// Leaves out pieces already chosen, since selectItem would take those out again, and pieces that
// prepare marked as not valid.
std::vector<ElemPtr> Main::candidatesIn(Category place) const {
    std::vector<ElemPtr> found = block().collect(place, true);
    std::erase_if(found, [](const ElemPtr& elem) { return elem->isSelected || !elem->isValid; });
    return found;
}

void Main::take(const std::vector<ElemPtr>& candidates) {
    for (const ElemPtr& elem : candidates)
        if (!selectItem(elem)) return;
}

// Adds to what is chosen already, until there is no more room.
void Main::doAutoSelect(AutoType type) {
    autoConfig_ = type;
    // Rarity gives -2 and Quality -1; Long to Leg give 0 to 3, which index Gear::Slots.
    const int tab = int(type) - int(AutoType::Long); // below 0: any place
    std::vector<ElemPtr> others;
    // Pieces of the wanted slot go in before all others, in the order collect returns them. The
    // other slots just fill the room that is left, sorted by sortBy.
    if (tab >= 0) take(candidatesIn(Gear::Slots[size_t(tab)]));
    for (const Category place : Gear::Slots)
        if (tab < 0 || place != Gear::Slots[size_t(tab)])
            for (const ElemPtr& elem : candidatesIn(place)) others.push_back(elem);
    sortBy(others, type);
    if (selected_.size() < SELECT_MAX) take(others);
    // Nothing to turn to for Rarity and Quality, or when the wanted tab is open already.
    if (tab < 0 || Gear::Slots[size_t(tab)] == CurTab()) return;
    // showTab changes the lists but not the row of tabs, so selectedIndex is set as well.
    showTab(tab);
    tab_->selectedIndex = tab;
}

// --- the sale

void Main::sell() {
    // One piece of rarity 3 or more is enough to ask before the final window.
    if (std::ranges::none_of(selected_, [](const ElemPtr& elem) { return elem->rarity > 2; })) return finalWin();
    SimpleDialog::onYes(*this, {Configs::getMessageStr("P_LAB_MSG_SALE_WARN")}, [this] { finalWin(); });
}

void Main::finalWin() {
    const UserData::Resource& owned = UserStatus::Instance()->resource;
    const bool isOver = owned.Gold() + gold_ > owned.GoldMax();
    FinalWin::create({.texManager = texManager_,
                      .pieces = selected_,
                      .message = base::format(Configs::getMessageStr("P_LAB_MSG_SALE_FINAL_MSG_FORMAT"), gold_, medals_,
                                              isOver ? "FF5C66" : "FFFFFF",
                                              isOver ? Configs::getMessageStr("P_LAB_MSG_SALE_GOLD_OVER") : ""),
                      .onSubmit = engine::whileAlive(*this, [this](FinalWin* window) { request(window); })});
}

void Main::request(FinalWin* window) {
    window->setBusy();
    window->close(nullptr, false);
    std::vector<base::Value> weapons, equipments;
    for (const ElemPtr& elem : selected_)
        (Gear::isWeapon(elem->category) ? weapons : equipments).emplace_back(elem->UniId());
    // Both are copied now, because refreshItems sets gold_ back to 0 before the comparison below.
    const int64_t before = UserStatus::Instance()->resource.Gold(), promised = gold_;
    const engine::Subject<engine::Unit> sold;
    running_ = sold.stream().subscribe([=, this](engine::Unit) {
        ::Sound::Player::playSE("jgl_get_treasure");
        // Cleared before refill, so that prepare finds nothing chosen when the list is built anew.
        selected_.clear();
        refreshItems();
        refill();
        refreshCapacityText();
        showOwned();
        const UserData::Resource& owned = UserStatus::Instance()->resource;
        // True if the gain differs from the promise: from 950 with a limit of 1000, a promised 100
        // may bring just 50. A balance standing at the limit gets the note too.
        const bool isLess = owned.Gold() - before != promised || owned.Gold() == owned.GoldMax();
        SimpleDialog::tell({base::format(Configs::getMessageStr("P_LAB_MSG_GET_GOLD_FORMAT"),
                                         isLess ? Configs::getMessageStr("P_LAB_MSG_GET_GOLD_DIFF") : "")});
    });
    WebApi::Caller::api_armament_sell(
        {{"weapon_numbers", weapons}, {"equipment_numbers", equipments}, {"catalog_ids", std::vector<base::Value>()}},
        Common::connecting([=, given = selected_](const WebApi::Decoder::Api::Armament::Sell& answer) {
            // given is the list as it was when the request was made, so the same pieces that were
            // sent are removed here.
            const auto result = answer.Result();
            removeOwned(given);
            UserStatus::Instance()->updateUserParams(result.Inventory(), result.Resource(), {});
            // Last, since the subscriber above refills the list and reads the gold, and needs the
            // updated data for both.
            sold.next({});
        }));
}

}
