/*
 * Lays out the festa table, where most columns are text and the name kind beside a column tells
 * what sort of name it holds.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Festas.
class FestaTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getStoryBanner{this, "storyBanner", Names::Bundle};
    Text getMainFroBanner{this, "mainFroBanner", Names::Bundle};
    Text getHomeBanner{this, "homeBanner", Names::Bundle};
    Text getTopBanner{this, "topBanner", Names::Bundle};
    Text getBgm{this, "bgm", Names::Music};
    Text getScriptName{this, "scriptName", Names::Script};
    // Carries Names::FestaScenario where scriptName carries Names::Script, so the two columns hold
    // different kinds of names and cannot be swapped.
    Text getPrologueScriptName{this, "prologueScriptName", Names::FestaScenario};
    Bool getShowShopButton{this, "showShopButton"};
    Bool getEnableFestaReward{this, "enableFestaReward"};
    Text getBodyPrefab{this, "bodyPrefab", Names::Bundle};
    // Read as a Float, so a caller that wants to switch on it must convert it to an integer first.
    Float getMode{this, "mode"};
};

}

using FestaTableAccessor = TableFile<MsgPackTable::FestaTableAccessorBase, "festa">;
