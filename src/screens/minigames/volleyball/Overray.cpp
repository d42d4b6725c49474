/*
 * Draws the state of a volleyball match and takes the player's choice. For a choice the caller
 * adds the labels, shows them under a title and then reads SelectedIdx, which the button callbacks
 * write. The labels serve one showing and are dropped by it. refreshUI stands apart from this: it
 * sets scores, stamina and places anew from what it is given.
 */
#include "screens/minigames/volleyball/Overray.h"
#include "base/Format.h"
#include "engine/RectTransform.h"
#include "scenario/Util.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

COMPONENT(Scenario::MiniGame::Volleyball::Overray)

namespace Scenario::MiniGame::Volleyball {

void Overray::Score::fields(engine::Fields& f) {
    f("set", set);
    f("point", point);
}
void Overray::SelectBtn::fields(engine::Fields& f) {
    f("root", root);
    f("title", title);
    f("btns", btns);
    f("details", details);
}
void Overray::UnitUI::fields(engine::Fields& f) {
    f("root", root);
    f("stamina", stamina);
    f("index", index);
}
void Overray::fields(engine::Fields& f) {
    f("selectBtn_", selectBtn_);
    f("scores_", scores_);
    f("unitUIs_", unitUIs_);
    f("unitRoots_", unitRoots_);
    f("currentIcon_", currentIcon_);
}

// --- the choice

void Overray::setup() {
    // Adds callbacks to the buttons, so it is meant to run once. Each one holds its own copy of i.
    for (int i = 0; i < int(selectBtn_.btns.size()); ++i)
        selectBtn_.btns[size_t(i)]->onClick.add([this, i] { SelectedIdx = i; });
    hideSelectBtn();
}

void Overray::SelectBtn::refresh() {
    for (size_t i = 0; i < btns.size(); ++i) {
        // Buttons beyond the labels get an empty pair, and an empty text hides them below. With
        // two labels and four buttons, the last two vanish.
        const auto& [label, detail] = i < labels.size() ? labels[i] : std::pair<std::string, std::string>();
        const std::string shown = Util::convMessage(label);
        btns[i]->setLabel(shown);
        btns[i]->object()->setActive(!shown.empty());
        if (i < details.size()) details[i]->setText(Util::convMessage(detail));
    }
    labels.clear();
}

void Overray::addSelectBtn(const std::string& label, const std::string& detail) {
    // Labels for which there is no button left are dropped without a word.
    if (selectBtn_.labels.size() < selectBtn_.btns.size()) selectBtn_.labels.emplace_back(label, detail);
}
void Overray::showSelectBtn(const std::string& title) {
    // Otherwise the tap of the last choice would pass for an answer to this one.
    SelectedIdx = -1;
    selectBtn_.title->setText(title);
    selectBtn_.refresh();
    selectBtn_.root->setActive(true);
}
void Overray::hideSelectBtn() {
    // Cleared first, so that refresh finds no labels and hides all buttons. Labels added before
    // this call are lost, so hide first and add afterwards. SelectedIdx stays and can still be
    // read.
    selectBtn_.labels.clear();
    selectBtn_.root->setActive(false);
    selectBtn_.refresh();
}

// --- the court

void Overray::Score::reset(const GameStatus::Score& score) {
    set->setText(base::format("Point {0}", score.point));
    point->setText(base::format("Set {0}", score.set));
}

size_t Overray::getRootIdx(const Unit& unit) {
    // Own players take the roots 0 to 2, the others 3 to 5: position 1 is root 0 for the own team
    // and root 3 for the other. A position outside the table gives 0 for either team, also a
    // negative one, which becomes huge as size_t.
    static constexpr size_t places[] = {2, 0, 1}; // by position
    const size_t at = size_t(unit.Pos());
    if (at >= std::size(places)) return 0;
    return places[at] + (unit.Team() == Team::Self ? 0 : 3);
}

static void put(engine::RectTransform* what, engine::RectTransform* where) {
    if (!what || !where) return;
    what->setParent(where, false);
    what->setAnchoredPosition({0, 0});
    what->setLocalScale(engine::Vector3::one());
}

void Overray::refreshUI(const GameStatus& status, const Units& units, int acting) {
    for (size_t i = 0; i < scores_.size() && i < 2; ++i)
        scores_[i].reset(i == 0 ? status.ScoreSelf : status.ScoreOpponent);
    for (UnitUI& shown : unitUIs_) {
        const Unit* unit =
            shown.index >= 0 && shown.index < int(units.size()) ? units[size_t(shown.index)].get() : nullptr;
        shown.stamina->setText(unit ? std::to_string(unit->Stamina()) : "");
        const size_t place = unit ? getRootIdx(*unit) : 0;
        // Without a player the stamina is blank but the root stays where it was. With -1 as
        // acting, the icon stays too.
        if (!unit || place >= unitRoots_.size()) continue;
        if (shown.index == acting) put(currentIcon_, unitRoots_[place]);
        put(shown.root, unitRoots_[place]);
    }
}

}
