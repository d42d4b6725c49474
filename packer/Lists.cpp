// Lists for authors, from the tables that the game itself reads.
#include "packer/Lists.h"
#include "battle/enemies/LogicJudgeParamTable.h"
#include "battle/enemies/UnitActionOrderParamTable.h"
#include "core/EnumHelper.h"
#include <regex>
#include <set>
#include <sstream>

namespace packer {

namespace {

using Table = UnitActionOrderParamTable;
using Key = UnitActionOrderParamKey;
// Found by the hundreds of a key's number: 0 to 99 are "true or false", 100 to 199 "whole number",
// and so on up to 899. A new kind of key needs its text here, at the same place.
constexpr const char* types[] = {"true or false", "whole number", "name",    "number",  "text",
                                 "(x, y, z)",     "curve",        "#rrggbb", "gradient"};

// A row of the second table on the page: a parameter, its number as a key, and what it says.
struct KeyText {
    const char* name;
    int number;
    const char* what;
};
// The macro turns each entry of the included list into a row, with the key's name as text, so the
// page follows the list.
constexpr KeyText keys[] = {
#define KEY(name, number, what) {#name, number, what},
#include "battle/enemies/UnitActionOrderParams.def"
};

// Key numbers are grouped by hundreds, so a name is found by the key's position among the names
// and not by its number.
std::string nameOf(Key key) { return EnumHelper<Key>::Names()[size_t(EnumHelper<Key>::indexOf(key))]; }

// As one writes it in an action. The table has it as the game reads it.
std::string defaultOf(const Table::ValueInfo& value) {
    const std::string text = value.init ? value.init : "";
    // Rounding down to the hundred leaves the kind of the key: 312 becomes 300.
    switch (Key(int(value.key) / 100 * 100)) {
    case Key::Bool: return text == "True" ? "true" : "false";
    case Key::Vector3:
        // The pattern takes spaces after a comma with it, so "1,2, 3" becomes "(1, 2, 3)" without
        // doubled ones. Text without a comma, empty text included, counts as the zero vector.
        return text.find(',') != text.npos ? "(" + std::regex_replace(text, std::regex(", *"), ", ") + ")"
                                           : "(0, 0, 0)";
    // Colours are shown as white, whatever the table holds.
    case Key::Color: return "#ffffff";
    case Key::Int:
    case Key::Enum:
    case Key::Float: return text;
    // What is left is written in quotes, and a missing default as an empty pair of them.
    default: return "\"" + text + "\"";
    }
}

// The default case adds no note; the page's introduction says what holds for orders without one.
const char* playerOf(Table::Player player) {
    switch (player) {
    case Table::Player::Supporters: return "supporters: ";
    case Table::Player::Both: return "also supporters: ";
    default: return "";
    }
}

}

std::string orderList() {
    std::ostringstream out;
    out << R"(# Orders, triggers and conditions of enemies

`packer --orders` prints this page from the code, and a unit test compares both. `docs/enemies.md` tells how to put them together.

## Orders

Besides its own parameters an order has `invokeTime` (0) and `actionTime` (0: a moment, −1: the rest of the action), `invoke` and `invokeCheckDuration` (`docs/enemies.md`), `checkRepeat=true`, which ends it as soon as what started it holds no more, and `isImportant=true`: if it never came, it comes at the action's end. An action itself has `finishTime`, `repeatTime`, `motionKeep=true` (its last motion goes on afterwards), `useAbsoluteTime=true` (it runs on in slow motion) and `comment`.

Each with its parameters and what holds where one is left out. Enemies play all of them but those that say so; who calls somebody as a supporter gives her actions, too.

| | | |
|---|---|---|
)";
    std::set<Key> used;
    // Entry 0 is left out. Names and infos are matched by position alone, so both have to keep the
    // same order.
    for (size_t type = 1; type < Table::actionInfos_g().size(); ++type) {
        const Table::ActionInfo& info = Table::actionInfos_g()[type];
        out << "| `" << base::enumNames<UnitActionType>()[type].name << "` | " << playerOf(info.player) << info.what
            << " |";
        for (const Table::ValueInfo& value : info.values) {
            out << (&value == info.values.data() ? " `" : " `") << nameOf(value.key) << "=" << defaultOf(value) << "`";
            // Remembered for the next table, which explains only parameters that some order takes.
            used.insert(value.key);
        }
        out << " |\n";
    }

    out << "\n## What the parameters say\n\n| | | |\n|---|---|---|\n";
    for (const KeyText& key : keys) {
        if (!used.contains(Key(key.number))) continue;
        // Built from the key alone, just to ask for its members. A key with members lists them;
        // one without gets its kind from `types`.
        const Table::ValueInfo value{Key(key.number), "", ""};
        out << "| `" << key.name << "` | ";
        if (value.members().empty()) out << types[key.number / 100];
        for (const base::EnumName& member : value.members())
            out << (&member == value.members().data() ? "" : " ") << member.name;
        out << " | " << key.what << " |\n";
    }

    out << "\n## What can start an order\n\nAs in `invoke=[LifeUnder, 50, 1]  invokeTime=-1`.\n\n| | |\n|---|---|\n";
    // Unlike the orders, this list starts with entry 0.
    for (size_t type = 0; type < Table::invokeInfos_g().size(); ++type) {
        const Table::InvokeInfo& info = Table::invokeInfos_g()[type];
        out << "| `" << base::enumNames<UnitActionInvokeType>()[type].name;
        for (const char* number : info.numbers) out << ", " << number;
        out << "` | " << info.what << " |\n";
    }

    out << "\n## Conditions of logics\n\nAs in `judge=[[OffenceDist, 30, Above]]`. `Above` and `Under` both hold at "
           "the bound itself, too.\n\n| | |\n|---|---|\n";
    for (size_t type = 0; type < LogicJudgeParamTable::infos_g().size(); ++type) {
        std::string written = LogicJudgeParamTable::written(LogicJudgeType(type));
        // A bar would end the Markdown cell, so it gets a backslash. The step of 2 passes both:
        // "a|b" becomes "a\|b" and the search goes on at "b"; a smaller step would find the same
        // bar again.
        for (size_t at = 0; (at = written.find('|', at)) != written.npos; at += 2) written.replace(at, 1, "\\|");
        out << "| `" << written << "` | " << LogicJudgeParamTable::infos_g()[type].what << " |\n";
    }
    return out.str();
}

// Numbers of tables that stand for something, by its name in the code.
std::string numberList() {
    // The same kind of list as the two below: the macro keeps number and text, drops the name, and
    // is undefined again after its include.
    static constexpr std::pair<int, const char*> details[] = {
#define DETAIL(name, number, what) {number, what},
#include "battle/skills/SkillDetailTypes.def"
#undef DETAIL
    };
    static constexpr std::pair<int, const char*> triggers[] = {
#define TRIGGER(name, number, what) {number, what},
#include "battle/skills/SkillTriggerTypes.def"
#undef TRIGGER
    };
    static constexpr std::pair<int, const char*> placements[] = {
#define PLACEMENT(name, number, what) {number, what},
#include "battle/areas/WavePlacements.def"
#undef PLACEMENT
    };
    std::ostringstream out;
    // Takes arrays of different lengths and keeps the order of their entries.
    const auto list = [&out](const auto& numbers) {
        out << "\n| | |\n|---|---|\n";
        for (const auto& [number, what] : numbers) out << "| " << number << " | " << what << " |\n";
    };
    out << "# Numbers of tables\n\n`packer --numbers` prints this page from the code, and a unit test compares "
           "both.\n\n"
           "## What a skill does\n\n`type` of `skillDetail`; `value` is how much. `docs/skills.md` tells how to write "
           "one.\n";
    list(details);
    out << "\n## When it does so\n\n`type` of `skillTrigger`; `value` is the number that is asked for.\n";
    list(triggers);
    out << "\n## Where a group comes\n\n`placement` in `Wave_Data/` (`docs/stages.md`).\n";
    list(placements);
    return out.str();
}

}
