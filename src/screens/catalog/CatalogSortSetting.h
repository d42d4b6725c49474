#pragma once
#include "base/EnumNames.h"
#include "core/StrId.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace base {
class Value;
}
namespace Common::CatalogHolder {
struct ElemInfo;
}

// How a list is ordered and what it hides, and how that outlives the game.
namespace Common::SortFilterWin {

enum class OrderBy { // stored as numbers
    Default,
    Level,
    MasterId,
    TimeGet,
    Rarity,
    Cost,
    TimeLogin,
    TimeFriend,
    Name,
    Hp,
    CharLAtk,
    CharSAtk,
    Atk,
    Def,
    Spd,
    ActressP,
    WeaponType,
    Atr2nd,
    Slot,
    Evol,
    Fav,
    Quality,
    TrustP
};
ENUM_NAMES(OrderBy, {"Default", 0}, {"Level", 1}, {"MasterId", 2}, {"TimeGet", 3}, {"Rarity", 4}, {"Cost", 5},
           {"TimeLogin", 6}, {"TimeFriend", 7}, {"Name", 8}, {"Hp", 9}, {"CharLAtk", 10}, {"CharSAtk", 11}, {"Atk", 12},
           {"Def", 13}, {"Spd", 14}, {"ActressP", 15}, {"WeaponType", 16}, {"Atr2nd", 17}, {"Slot", 18}, {"Evol", 19},
           {"Fav", 20}, {"Quality", 21}, {"TrustP", 22})

enum class TypeCategory { Other, Rarity, AttrType, Title };
enum class TypeLayout { Simple, Icon };
enum class TitleMean { Quest = 1, Event, Trust, Fan, Mission }; // as in the table of titles

enum class CategoryParam { // stored as numbers
    Fav,
    Evol,
    MirelGear,
    OtherGear,
    Rare1,
    Rare2,
    Rare3,
    Rare4,
    AtrNothing,
    AtrThunder,
    AtrGravity,
    AtrFire,
    AtrIce,
    AtrLight,
    AtrCollapse,
    AtrTheory,
    Quest,
    Event,
    Trust,
    Fan,
    Mission
};

class SortSetting {
public:
    SortSetting(std::vector<OrderBy> orderByList, OrderBy currentOrder, bool currentIsAsc)
        : currentOrder(currentOrder), currentIsAsc(currentIsAsc), orderByList_(std::move(orderByList)) {}

    const std::vector<OrderBy>& OrderByList() const { return orderByList_; }
    std::string serialize() const;
    static std::shared_ptr<SortSetting> deserialize(const std::string& text); // throws base::ValueError
    std::string ToString() const;
    std::string directionLabel() const; // 昇順 or 降順

    OrderBy currentOrder;
    bool currentIsAsc; // the smaller one comes first

private:
    std::vector<OrderBy> orderByList_;
};

// One kind of filter. In all but `Other` a selected button hides what it stands for.
class CategorySetting {
public:
    struct Param {
        CategoryParam param;
        bool isSelected = false;
        bool isOffered = false; // else it is neither shown nor asked
    };
    using States = std::vector<std::optional<bool>>; // missing: not offered; else whether it is selected

    CategorySetting(TypeCategory category, const std::vector<CategoryParam>& params, const States& states);
    static CategorySetting createOther(const States& states);
    static CategorySetting createRarity(const States& states);
    static CategorySetting createAttrType(const States& states);
    static CategorySetting createTtlType(const States& states);

    bool isTurnedOffAll() const; // nothing that is offered is selected
    void setAllView();
    base::Value serialize() const;
    static CategorySetting deserialize(const base::Value& value);

    TypeCategory Category;
    std::vector<Param> categoryParams;
    TypeLayout LayoutType = TypeLayout::Simple;
    bool IsSidePut = false; // beside the one before, not below it
    float SimpleBtnWidth = 0;
    std::string SubCategoryTmplName;
};

class FilterSetting {
public:
    explicit FilterSetting(std::vector<CategorySetting> categorySetting)
        : categorySetting(std::move(categorySetting)) {}

    bool filterCore(const CatalogHolder::ElemInfo& elem) const; // whether it is shown
    void resetSelection();
    std::string serialize() const;
    static std::shared_ptr<FilterSetting> deserialize(const std::string& text); // throws base::ValueError

    static constexpr base::Hash mirelGear_g = StrId::cnv("arma_series_000");
    std::vector<CategorySetting> categorySetting;
};

// Both settings of one list, under its name among the player's preferences. The window changes them in place.
class SaveData {
public:
    // Takes what is stored, as long as it fits these.
    SaveData(std::string name, std::shared_ptr<FilterSetting> filter, std::shared_ptr<SortSetting> sort);
    void save() const { saveCore(Name, filterSetting.get(), sortSetting.get()); }

    static void loadCore(const std::string& name, std::shared_ptr<FilterSetting>& filter,
                         std::shared_ptr<SortSetting>& sort);
    static void saveCore(const std::string& name, const FilterSetting* filter, const SortSetting* sort);

    static constexpr int FORMAT_VER = 7;
    std::string Name;
    std::shared_ptr<FilterSetting> filterSetting; // null: the list has none
    std::shared_ptr<SortSetting> sortSetting;
};

}
