#pragma once
#include "base/EnumNames.h"
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Everything that a player can own.
class CatalogTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    UShort getType{this, "type"};
    Byte getRare{this, "rare"};
    Text getIcon{this, "icon", Names::Bundle};
    Float getSortPriority{this, "sortPriority"};
    Ids getSellPriceIds{this, "sellPriceIds"};
    UShorts getSellPriceAmounts{this, "sellPriceAmounts"};
};

}

// One line for each of them, read at once; then the table file is given back.
class CatalogTableAccessor : public TableHashMap {
public:
    enum class Category : int32_t {
        Resource = 10,
        ExResource = 15,
        UpgItem = 20,
        Character = 30,
        WeaponS = 50,
        WeaponL = 55,
        EquipA = 70,
        EquipL = 75,
        Costume = 100,
        Accessory = 110,
        Memoca = 120,
        Present = 130,
        ExpPresent = 135,
        RecycleOpt = 140,
        Cube = 150,
        Title = 160,
        Consume = 170,
        Event = 180,
        Material = 190,
        ExpTicket = 200,
        Ticket = 210,
        FestaPt = 220,
        FestaRsc = 225,
        PromoTicket = 230,
        UnlockItem = 240,
        ArbeitPrj = 250,
        SpSkill = 610
    };
    struct Line {
        base::Hash id;
        Category category; // as stored, also where there is no such member
        uint8_t rarity;
        std::string icon;
        float sortPriority;
        int16_t saleGoldPrice, saleMedalPrice; // 0: not sold for it

        // Message keys, from the table of the category; "" where that has none.
        std::string getName() const;
        std::string getDesc() const;
        std::string getShortDesc() const;
    };

    CatalogTableAccessor();
    const Line* get(base::Hash id) const;                 // null, and reported, where there is none
    std::string getKeyFromHash(base::Hash keyHash) const; // throws: servers are sent this text

    // Of the game's catalog. For an unknown id there is no line, name, category or rarity.
    static const Line* lineOf(base::Hash id);
    static std::string nameOf(base::Hash id); // as players read it
    static Category categoryOf(base::Hash id);
    static uint8_t rarityOf(base::Hash id);

private:
    std::vector<Line> datas_; // in the order of the rows
};
ENUM_NAMES(CatalogTableAccessor::Category, {"Resource", 10}, {"ExResource", 15}, {"UpgItem", 20}, {"Character", 30},
           {"WeaponS", 50}, {"WeaponL", 55}, {"EquipA", 70}, {"EquipL", 75}, {"Costume", 100}, {"Accessory", 110},
           {"Memoca", 120}, {"Present", 130}, {"ExpPresent", 135}, {"RecycleOpt", 140}, {"Cube", 150}, {"Title", 160},
           {"Consume", 170}, {"Event", 180}, {"Material", 190}, {"ExpTicket", 200}, {"Ticket", 210}, {"FestaPt", 220},
           {"FestaRsc", 225}, {"PromoTicket", 230}, {"UnlockItem", 240}, {"ArbeitPrj", 250}, {"SpSkill", 610})
