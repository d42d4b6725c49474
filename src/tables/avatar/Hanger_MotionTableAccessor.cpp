/*
 * Picks the motion names for the short and the long weapon by trying rules against the four pieces
 * worn. The constructor parses every row once and files it by form of the actress and by mode,
 * sorted by priority. The rules of a piece share that piece's variables, which eval must bind
 * before it tries a line, because the parsed rules read them through pointers. Since eval
 * overwrites these shared variables, two calls on one accessor must not overlap.
 */
#include "tables/avatar/Hanger_MotionTableAccessor.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/avatar/HangerRule.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include <stdexcept>

using Diagnostics::Error;

// The variables that the rules for one slot read. It must stay where it is after parsing, as the
// rules point into its map.
struct Hanger_MotionTableAccessor::Piece {
    HangerRule::Variables variables;

    // A rule that can't be parsed is reported and becomes nullopt, so the constructor goes on with
    // the other rows.
    std::optional<HangerRule> parse(const std::string& rule) {
        try {
            return HangerRule(rule, variables);
        } catch (const std::exception& error) {
            Error::stop(error.what());
            return std::nullopt;
        }
    }

    void bind(base::Hash item, base::Hash actressId) {
        auto line = item.value ? CatalogTableAccessor::lineOf(item) : nullptr;
        // Sets only names that some rule has mentioned, since parsing is what adds them. All three
        // are set on each call, so nothing is left from the previous item; an empty slot gives
        // rarity 0, id 0 and isPrivate false.
        auto set = [this](base::LiteralHash name, const base::Value& value) {
            auto variable = variables.find(name);
            if (variable != variables.end()) variable->second = value;
        };
        set("rarity", line ? line->rarity : 0);
        set("id", item.value);
        set("isPrivate", line && isPrivate(*line, actressId));
    }

    // True if the weapon or equipment belongs to this very actress; other categories are never
    // private.
    static bool isPrivate(const CatalogTableAccessor::Line& line, base::Hash actressId) {
        using Category = CatalogTableAccessor::Category;
        switch (line.category) {
        case Category::WeaponS:
        case Category::WeaponL:
            return Singleton<Weapon_BaseTableAccessor>::Instance()->getActressId(line.id) == actressId;
        case Category::EquipA:
        case Category::EquipL:
            return Singleton<Equipment_BaseTableAccessor>::Instance()->getActressId(line.id) == actressId;
        default: return false;
        }
    }
};

struct Hanger_MotionTableAccessor::RuleLine {
    float priority;
    std::string motName;
    std::array<std::optional<HangerRule>, 4> rules; // none: it can't be read, and the line never matches

    // All four conditions must hold, and the first false one ends the check. A rule that is
    // missing or throws counts as no match, with a warning, so one bad line doesn't end the
    // search.
    bool eval() const {
        try {
            return std::all_of(rules.begin(), rules.end(), [](auto& rule) {
                return rule ? rule->eval() : throw std::runtime_error("no condition");
            });
        } catch (const std::exception& error) {
            Error::warn(std::string("[expression tree] exception is occurred: ") + error.what());
            return false;
        }
    }
};

Hanger_MotionTableAccessor::Hanger_MotionTableAccessor() : pieces_(new Piece[4]) {
    for (base::Hash key : HashKeys()) {
        uint8_t mode = getMode(key);
        // The mode is an index into an array of two below, so a larger one has to be skipped.
        if (mode > 1) {
            Error::stop("hanger_motion: invalid mode:" + std::to_string(mode));
            continue;
        }
        RuleLine line{getPriority(key),
                      getName(key),
                      {pieces_[0].parse(getRuleWepShort(key)), pieces_[1].parse(getRuleWepLong(key)),
                       pieces_[2].parse(getRuleArmEquip(key)), pieces_[3].parse(getRuleLegEquip(key))}};
        Lines& lines = exActressRules_[getExActressId(key)][mode];
        // Finds the first line that is not of higher priority: with 5, 3, 3 in the list, a new 3
        // goes in right after the 5.
        auto place = std::find_if(lines.begin(), lines.end(),
                                  [&](const RuleLine& other) { return other.priority <= line.priority; });
        lines.insert(place, std::move(line)); // of equal ones the later stands first
    }
}

// Defined here because Piece and RuleLine are only complete in this file, and destroying the
// members needs them.
Hanger_MotionTableAccessor::~Hanger_MotionTableAccessor() = default;

Hanger_MotionTableAccessor::EvalResult Hanger_MotionTableAccessor::eval(base::Hash actressId, base::Hash exActressId,
                                                                        base::Hash wepShort, base::Hash wepLong,
                                                                        base::Hash armEquip, base::Hash legEquip) {
    base::Hash items[] = {wepShort, wepLong, armEquip, legEquip};
    for (int i = 0; i < 4; ++i) pieces_[i].bind(items[i], actressId);

    static const std::array<Lines, 2> none;
    // The return type has to be a reference: indexing a returned copy would leave `all` and `own`
    // referring to a destroyed temporary.
    auto find = [this](base::Hash form) -> const std::array<Lines, 2>& {
        auto rules = exActressRules_.find(form);
        return rules == exActressRules_.end() ? none : rules->second;
    };
    EvalResult result;
    for (int mode = 0; mode < 2; ++mode) {
        const Lines& all = find({})[mode];
        // Without a form the own list is empty; looking up 0 would walk the common lines a second
        // time.
        const Lines& own = exActressId.value ? find(exActressId)[mode] : none[mode];
        auto a = all.begin(), e = own.begin();
        const RuleLine* match = nullptr;
        while (!match && (a != all.end() || e != own.end())) {
            // Merges two sorted lists, with the common line first on a tie. Common 5, 2 and own 5,
            // 3 are tried as common 5, own 5, own 3, common 2.
            bool isOwn = a == all.end() || (e != own.end() && a->priority < e->priority);
            const RuleLine& line = isOwn ? *e++ : *a++;
            if (line.eval()) match = &line;
        }
        // Ends the search for both modes: if the short weapon has no match, the long one isn't
        // tried and both names stay empty.
        if (!match) {
            Error::stop("no one rule is muched");
            break;
        }
        (mode == 0 ? result.motNameWepShort : result.motNameWepLong) = match->motName;
    }
    return result;
}
