/*
 * Binds the columns of the "festa" table to typed getters, mostly texts such as banners, music and
 * script names, plus two flags.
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
    Text getStoryBanner{this, "storyBanner"};
    Text getMainFroBanner{this, "mainFroBanner"};
    Text getHomeBanner{this, "homeBanner"};
    Text getTopBanner{this, "topBanner"};
    Text getBgm{this, "bgm"};
    Text getScriptName{this, "scriptName"};
    Text getPrologueScriptName{this, "prologueScriptName"};
    Bool getShowShopButton{this, "showShopButton"};
    Bool getEnableFestaReward{this, "enableFestaReward"};
    Text getBodyPrefab{this, "bodyPrefab"};
    // Read as a float, so a caller that wants to switch on it has to convert it to an integer
    // first.
    Float getMode{this, "mode"};
};

}

using FestaTableAccessor = TableFile<MsgPackTable::FestaTableAccessorBase, "festa">;
