/*
 * Measures the user's stocks against their limits, and the gear of each character against the cost
 * she can bear, and turns this into a Result. The evaluate variants choose which checks count and
 * pass true for the rest; the Result's constructor makes error flags of them and works out
 * isReady. Two options of the player decide whether an overflow of cubes, or of gold or energy,
 * has to be asked about. They also divide the work afterwards: requestErrorWindow() acts when
 * something stands in the way, tryShowToast() tells of an overflow that isn't asked about.
 */
#include "screens/quest/BattleReadyCheck.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop {

using Sub::UI::SimpleWindow::SimpleDialog;

static engine::RectTransform* orWindowRoot(engine::RectTransform* parent) {
    return parent ? parent : FramePageController::WindowRoot();
}
// Fits a plain action to the dialog's callback. An empty one is allowed, so callers can pass
// nullptr for what needs no reaction.
static SimpleDialog::Callback calling(std::function<void()> action) {
    return [action = std::move(action)](SimpleDialog*) {
        if (action) action();
        return true;
    };
}

// --- the single checks

bool BattleReadyCheck::isReadyCube() {
    const auto status = UserStatus::Instance();
    const auto catalog = Singleton<CatalogTableAccessor>::Instance();
    int64_t cubes = 0;
    for (const auto& item : status->itemList) {
        const auto* line = catalog->get(item.id);
        // An item the catalog doesn't know is passed over, and the amounts of all kinds of cube
        // add up against one limit.
        if (line && line->category == CatalogTableAccessor::Category::Cube) cubes += item.amount;
    }
    // A full stock is no longer ready: 99 of 100 passes, 100 of 100 doesn't.
    return cubes < status->MaxTotalCubeAmount();
}

bool BattleReadyCheck::isReadyArmament() {
    const auto status = UserStatus::Instance();
    // Gear and weapons share one limit, and here reaching it still passes: 60 and 40 of 100 are
    // ready, 61 and 40 aren't.
    return status->equipmentList.Count() + status->weaponList.Count() <= status->MaxTotalArmamentAmount();
}

bool BattleReadyCheck::isReadyGE() {
    const auto& resource = UserStatus::Instance()->resource;
    // One of the two being full is enough to fail.
    return resource.Gold() < resource.GoldMax() && resource.Energy() < resource.EnergyMax();
}

bool BattleReadyCheck::isReadyMemoca() {
    const auto& cards = UserStatus::Instance()->memocaList;
    return cards.TotalAmout() < cards.MaxTotalAmount();
}

int BattleReadyCheck::calcTotalCost(const UserData::Chara* chara) {
    if (!chara) return 0;
    // An empty slot costs nothing: pieces of 4, 3 and 2 with one slot free make 9.
    const auto cost = [](const auto& piece) { return piece ? int(piece->LvData().Cost()) : 0; };
    return cost(chara->WepLong()) + cost(chara->WepShort()) + cost(chara->ArmEquip()) + cost(chara->LegEquip());
}

bool BattleReadyCheck::isReadyUnitCost(const Unit& unit) {
    const UserData::Chara* chara = unit ? unit->Character().get() : nullptr;
    // A place without a unit or character passes. The limit may be used up: a character who bears
    // 9 can wear gear of 9, but not of 10.
    return !chara || chara->LvData().Cost() >= calcTotalCost(chara);
}

bool BattleReadyCheck::isReadyUnitCost(const Units& units) {
    // A party with no units passes, as all_of is true for an empty range.
    return std::ranges::all_of(units, [](const Unit& unit) { return isReadyUnitCost(unit); });
}

// --- and what they say together

BattleReadyCheck::Result BattleReadyCheck::evaluate() {
    // True stands for a check that isn't made here; without a party there is no cost to compare.
    return {true, isReadyCube(), isReadyArmament(), true, isReadyGE()};
}
BattleReadyCheck::Result BattleReadyCheck::evaluate(const Units& units) {
    return {isReadyUnitCost(units), isReadyCube(), isReadyArmament(), true, isReadyGE()};
}
BattleReadyCheck::Result BattleReadyCheck::evaluate(const Unit& unit) { return evaluate(Units{unit}); }
BattleReadyCheck::Result BattleReadyCheck::evaluateHexSkip() { return {true, isReadyCube(), true, true, isReadyGE()}; }

static bool asksForCubes() { return Singleton<Config::OptionParameters>::Instance()->IsShellOverflowWin.value(); }
static bool asksForGold() { return Singleton<Config::OptionParameters>::Instance()->IsGoldAnimaOverflowWin.value(); }

// Five bools in a row, which the compiler can't tell apart: cost, cubes, gear, memoca, gold or
// energy. They say what is in order, the flags what isn't.
BattleReadyCheck::Result::Result(bool isReadyUnitCost, bool isReadyCubeCapOver, bool isReadyArmCapOver,
                                 bool isReadyMemocaCapOver, bool isReadyGECapOver)
    : errorUnitCostOver(!isReadyUnitCost),
      errorCubeCapOver(!isReadyCubeCapOver),
      errorArmCapOver(!isReadyArmCapOver),
      errorMemocaCapOver(!isReadyMemocaCapOver),
      errorGECapOver(!isReadyGECapOver) {
    // Cubes and gold or energy stand in the way only if their option asks for it. So isReady can
    // be true with errorCubeCapOver set, and that is the case tryShowToast() is for.
    isReady = !errorUnitCostOver && !errorArmCapOver && !errorMemocaCapOver && !(errorCubeCapOver && asksForCubes()) &&
              !(errorGECapOver && asksForGold());
}

void BattleReadyCheck::Result::requestErrorWindow(Action onIgnore, Action onClose, engine::RectTransform* parent) {
    if (isReady) return;
    // Closes the window of an earlier call, so that a Result holds one at most.
    Dispose();
    parent = orWindowRoot(parent);
    const std::string title = Configs::getMessageStr("P_QUESTTOP_MSG_BATTLE_READY_TITLE");
    // Too much gear can't be ignored: the window has just an OK, which leads to onClose, and
    // onIgnore isn't used. The other errors aren't mentioned then.
    if (errorArmCapOver) {
        hdl_ = SimpleDialog::createOk(parent, title, Configs::getMessageStr("P_QUESTTOP_MSG_BATTLE_READY_ERROR_ARM"),
                                      calling(onClose));
        return;
    }
    std::string text;
    const auto add = [&](bool isSo, const char* key) {
        // The line break goes between entries and not before the first. Once something stands in
        // the way, an overflow is listed here even if its option is off.
        if (isSo) text += (text.empty() ? "" : "\n") + Configs::getMessageStr(key);
    };
    add(errorUnitCostOver, "P_QUESTTOP_MSG_BATTLE_READY_ERROR_COST");
    add(errorCubeCapOver, "P_QUESTTOP_MSG_BATTLE_READY_ERROR_CUBE");
    add(errorMemocaCapOver, "P_QUESTTOP_MSG_BATTLE_READY_ERROR_MEMOCA");
    add(errorGECapOver, "P_QUESTTOP_MSG_BATTLE_READY_ERROR_GOLDANIMA");
    add(!text.empty(), "P_QUESTTOP_MSG_BATTLE_READY_ERROR_DESC");
    hdl_ = SimpleDialog::createYesNo(parent, title, text, calling(onIgnore), calling(onClose));
}

void BattleReadyCheck::Result::tryShowToast() const {
    const auto show = [](const char* key) {
        Common::Toast::Root::show(Common::Toast::Mode::Normal, Configs::getMessageStr(key), true);
    };
    // The counterpart to the options in isReady: what isn't asked about is told here. Both
    // messages can come from one call.
    if (errorGECapOver && !asksForGold()) show("P_QUESTTOP_MSG_BATTLE_READY_ERROR_GOLDANIMA_TOAST");
    if (errorCubeCapOver && !asksForCubes()) show("P_QUESTTOP_MSG_BATTLE_READY_ERROR_CUBE_TOAST");
}

void BattleReadyCheck::Result::Dispose() {
    if (hdl_) hdl_->close();
    // Forgetting the window makes a second Dispose() do nothing.
    hdl_ = nullptr;
}

void PlayableCheck::openErrorWin(std::function<void()> action, engine::RectTransform* parent) {
    SimpleDialog::tell({Configs::getMessageStr("SYSTEM_MSG_ERROR_STAGE_VERSION"),
                        Configs::getMessageStr("SYSTEM_MSG_DIALOG_WARNING"), parent},
                       std::move(action));
}

}
