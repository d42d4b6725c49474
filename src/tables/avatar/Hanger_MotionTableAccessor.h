#pragma once
#include "tables/TableColumns.h"
#include <array>
#include <map>

namespace MsgPackTable {

// Rules that choose the motions of a character in the hangar.
class Hanger_MotionTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Id getExActressId{this, "exActressId", Names::ExActress};
    Byte getMode{this, "mode"};
    Float getPriority{this, "priority"};
    Text getName{this, "name"};
    Text getRuleWepShort{this, "ruleWepShort"};
    Text getRuleWepLong{this, "ruleWepLong"};
    Text getRuleArmEquip{this, "ruleArmEquip"};
    Text getRuleLegEquip{this, "ruleLegEquip"};
};

}

// Each rule has a condition on each of the four pieces that a character wears, such as `rarity >= 4 && isPrivate`.
// Rules are tried by priority; those for one form of an actress stand beside those for everybody.
class Hanger_MotionTableAccessor : public TableFile<MsgPackTable::Hanger_MotionTableAccessorBase, "hanger_motion"> {
public:
    struct EvalResult {
        std::optional<std::string> motNameWepShort, motNameWepLong; // holding either weapon; none: the common motion
    };

    Hanger_MotionTableAccessor();
    ~Hanger_MotionTableAccessor() override;

    // The pieces by their catalog ids, 0 for an empty slot.
    EvalResult eval(base::Hash actressId, base::Hash exActressId, base::Hash wepShort, base::Hash wepLong,
                    base::Hash armEquip, base::Hash legEquip);

private:
    struct Piece;
    struct RuleLine;
    using Lines = std::vector<RuleLine>; // highest priority first

    std::unique_ptr<Piece[]> pieces_;                           // short and long weapon, arm, leg
    std::map<base::Hash, std::array<Lines, 2>> exActressRules_; // by form and weapon; 0 is everybody
};
