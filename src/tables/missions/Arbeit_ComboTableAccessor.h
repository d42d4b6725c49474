#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Actresses who work well together.
class Arbeit_ComboTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Float getId{this, "id"};
    Text getName{this, "name"};
    Text getFlavorText{this, "flavorText"};
    Ids getActressIds{this, "actressIds", Names::Actress};
    SByte getHandLowerLimit{this, "handLowerLimit"};
};

}

class Arbeit_ComboTableAccessor : public TableFile<MsgPackTable::Arbeit_ComboTableAccessorBase, "arbeit_combo"> {
public:
    struct OneSet {
        base::Hash id;
        std::vector<base::Hash> actressIds;
        int needNum;
        bool isContains(base::Hash id) const;
        bool isMuch(const std::vector<base::Hash>& ids) const; // an id that is given twice counts twice
    };

    Arbeit_ComboTableAccessor();
    // The combos that these actresses form, in the order of the rows.
    std::vector<base::Hash> solveMatchComboList(const std::vector<base::Hash>& ids) const;

private:
    std::vector<OneSet> comboSets_;
};
