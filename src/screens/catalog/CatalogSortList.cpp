/*
 * Sorts the entries and folders of catalog lists, and reads from a table which orders and filters
 * a list offers. Each row of orders_g ties an order to functions that turn an entry into a key, a
 * number or a text; keys are compared first, and the default order settles ties. sort() takes the
 * key of an entry once, while the functions from getSortFunc() and getSortFldFunc() take it at
 * each comparison. In both, a positive result puts the first entry ahead. The filters are built
 * from filters_g in a similar way.
 */
#include "screens/catalog/CatalogSortList.h"
#include "app/Configs.h"
#include "screens/catalog/ElemInfo.h"
#include "screens/catalog/EvolRecipes.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "tables/avatar/Costume_BaseTableAccessor.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/Analyze_CubeTableAccessor.h"
#include "tables/items/Item_ConsumeTableAccessor.h"
#include "tables/items/Item_ExpirationTableAccessor.h"
#include "tables/items/Item_MaterialTableAccessor.h"
#include "tables/items/PresentTableAccessor.h"
#include "tables/items/Sort_SceneTableAccessor.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <algorithm>
#include <variant>

namespace Common::SortFilterWin {

using base::Hash;
using CatalogHolder::ElemInfo;
using CatalogHolder::ElemInfoFld;
using Category = CatalogTableAccessor::Category;
using Calc = Helper::CalcCharacterParameter;
using UserData::LvData;

// By what an entry is compared; none: as by default.
using Key = std::variant<std::monostate, int64_t, std::string>;

// --- what orders read of an entry

static const LvData* levelOf(const ElemInfo& e) { return e.data && e.data->HasLvData() ? &e.data->LvData() : nullptr; }

// Of a character with all that she wears, of a piece alone.
template <const Calc::Param& (Calc::*ofChara)() const, int16_t (LvData::*ofPiece)() const>
static Key valueOf(const ElemInfo& e) {
    // A calculator is built for each call, one reason why sort() keeps the keys instead of asking
    // again.
    if (e.charaData) return int64_t((Calc(e.charaData).*ofChara)().Total());
    const LvData* level = levelOf(e);
    // Entries without level data count as 0, so among themselves they fall back to the default
    // order.
    return int64_t(level ? (level->*ofPiece)() : 0);
}
// As valueOf, but equipment counts as 0 even where its level data has an attack value.
template <const Calc::Param& (Calc::*ofChara)() const, int16_t (LvData::*ofPiece)() const>
static Key attackOf(const ElemInfo& e) {
    return e.equipData ? int64_t(0) : valueOf<ofChara, ofPiece>(e);
}

static Key costOf(const ElemInfo& e) {
    if (e.charaData) return int64_t(Calc(e.charaData).Cost().total);
    const LvData* level = levelOf(e);
    return int64_t(level ? level->Cost() : 0);
}

static Key strengthOf(const ElemInfo& e) {
    // Characters and equipment get 0 here; their attack has orders of its own.
    if (!e.wepData || !levelOf(e)) return int64_t(0);
    // A weapon is measured by the attack of its own kind, so short-range and long-range ones can
    // be ranked in one list.
    return int64_t(e.category == Category::WeaponS   ? levelOf(e)->SAtk()
                   : e.category == Category::WeaponL ? levelOf(e)->LAtk()
                                                     : 0);
}

// Only characters and titles have a time. What the user does not have gets 0 and so comes first
// when ascending.
static Key timeOf(const ElemInfo& e) {
    if (e.category == Category::Character) return e.charaData ? e.charaData->CreatedAt() : int64_t(0);
    if (e.category != Category::Title) return int64_t(0);
    const auto status = UserStatus::Instance();
    // A search through the whole title list for each title that is asked about.
    const auto title = std::ranges::find(status->titleList, e.id, &UserData::Title::id);
    return title == status->titleList.end() ? int64_t(0) : title->gottenTime;
}

static Hash actressOf(const ElemInfo& e) {
    // A character the user owns knows her actress; for one that is only listed, the table is asked
    // by the id of the entry.
    return e.charaData ? e.charaData->ActressId() : Singleton<Chara_BaseTableAccessor>::Instance()->getActressId(e.id);
}

// Gives 0 for other categories and for an actress who is not in the user's list. The getter is a
// template argument, so that each use is a plain function that fits into orders_g.
template <int64_t (UserData::Actress::*points)() const>
static Key pointsOf(Category category, Hash actress) {
    const auto status = UserStatus::Instance();
    const auto* owned = category == Category::Character ? status->actressList.find(actress) : nullptr;
    return owned ? ((**owned).*points)() : int64_t(0);
}
template <int64_t (UserData::Actress::*points)() const>
static Key pointsOfElem(const ElemInfo& e) {
    return pointsOf<points>(e.category, e.category == Category::Character ? actressOf(e) : Hash());
}
// The id of a character folder is already that of the actress, so no lookup through the character
// is needed.
template <int64_t (UserData::Actress::*points)() const>
static Key pointsOfFolder(const ElemInfoFld& e) {
    return pointsOf<points>(e.category, e.id);
}

// Null both when there is no data and when the data is of another type, as dynamic_cast passes a
// null pointer through.
static const UserData::Arma* armaOf(const ElemInfo& e) { return dynamic_cast<const UserData::Arma*>(e.data.get()); }

// Sorts by the reading and not by the shown name. Readings are compared as std::string, by
// character codes and without rules of a language.
static Key readingOf(const ElemInfo& e) {
    const auto read = [&](const auto& table) { return Key(Configs::getMessageStr(table->getReading(e.id))); };
    switch (e.category) {
    case Category::Character:
        // All versions of one actress share this reading, so the default order decides among them.
        return Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getReading(actressOf(e)));
    case Category::WeaponS:
    case Category::WeaponL: return read(Singleton<Weapon_BaseTableAccessor>::Instance());
    case Category::EquipA:
    case Category::EquipL: return read(Singleton<Equipment_BaseTableAccessor>::Instance());
    case Category::Costume: return read(Singleton<Costume_BaseTableAccessor>::Instance());
    case Category::Accessory: return read(Singleton<Accessory_BaseTableAccessor>::Instance());
    case Category::Memoca: return read(Singleton<MemocaTableAccessor>::Instance());
    case Category::Present: return read(Singleton<PresentTableAccessor>::Instance());
    case Category::ExpPresent: return read(Singleton<Item_ExpirationTableAccessor>::Instance());
    case Category::Cube: return read(Singleton<Analyze_CubeTableAccessor>::Instance());
    case Category::Consume: return read(Singleton<Item_ConsumeTableAccessor>::Instance());
    case Category::Material: return read(Singleton<Item_MaterialTableAccessor>::Instance());
    // Categories without a table here are sorted by the name itself.
    default: return e.name;
    }
}

static Key readingOfFolder(const ElemInfoFld& e) {
    if (e.category != Category::Character) return e.name;
    return Configs::getMessageStr(Singleton<ActressTableAccessor>::Instance()->getReading(e.id));
}

// Short-range weapons before long-range ones, and each kind by what the table says.
static Key weaponKey(const ElemInfo& e, int kind) {
    // The empty key equals any other in compareKeys(), which leaves the matter to the default
    // order.
    if (!e.wepData) return {};
    // The category outweighs the kind while the kind lies in 0 to 255: category 2 with kind 5
    // gives 517, category 3 with kind 0 gives 768.
    return int64_t(e.category) * 256 + kind;
}
// The argument is worked out first, so the table is asked even for an entry that is no weapon;
// weaponKey() then drops the answer.
static Key weaponTypeOf(const ElemInfo& e) {
    return weaponKey(e, Singleton<Weapon_BaseTableAccessor>::Instance()->getType(e.id));
}
static Key elementOf(const ElemInfo& e) {
    return weaponKey(e, Singleton<Weapon_BaseTableAccessor>::Instance()->getAttribute2nd(e.id));
}

// What can be made into something better comes first.
static Key evolOf(const ElemInfo& e) {
    const LvData* level = armaOf(e) ? levelOf(e) : nullptr;
    // 0 sorts before 1, so these lead only in ascending order; descending puts them last.
    return int64_t(level && Singleton<EvolRecipes>::Instance()->canBeMade(e.id, level->Lv()) ? 0 : 1);
}

// --- all orders

struct Order {
    OrderBy kind;
    const char* name;                      // in the table "sort_scene"
    // A plain function pointer, so the lambdas in the table must not capture anything.
    Key (*key)(const ElemInfo&) = nullptr; // null: the default order
    // Null where folders have no such value; they then keep their default order.
    Key (*folderKey)(const ElemInfoFld&) = nullptr;
    const char* label = nullptr; // where its message is called otherwise
};

// An order has to be listed here to be usable: orderOf() throws for a kind that is missing, and
// getOrderBy() for an unknown name.
static const Order orders_g[] = {
    {OrderBy::Default, "DEFAULT"},
    {OrderBy::Level, "LEVEL", [](const ElemInfo& e) { return Key(int64_t(levelOf(e) ? levelOf(e)->Lv() : 0)); }},
    {OrderBy::TimeGet, "GETTIME", timeOf, nullptr, "TIMEGET"},
    {OrderBy::Rarity, "RARITY", [](const ElemInfo& e) { return Key(int64_t(e.rarity)); }},
    {OrderBy::Cost, "COST", costOf},
    {OrderBy::Name, "NAME", readingOf, readingOfFolder},
    {OrderBy::Hp, "HP", valueOf<&Calc::Hp, &LvData::Hp>},
    {OrderBy::CharLAtk, "CHARLATK", attackOf<&Calc::LAtk, &LvData::LAtk>},
    {OrderBy::CharSAtk, "CHARSATK", attackOf<&Calc::SAtk, &LvData::SAtk>},
    {OrderBy::Atk, "ATK", strengthOf},
    {OrderBy::Def, "DEF", valueOf<&Calc::Def, &LvData::Def>},
    {OrderBy::Spd, "SPD", valueOf<&Calc::Spd, &LvData::Spd>},
    {OrderBy::ActressP, "ACTRESSP", pointsOfElem<&UserData::Actress::AP>, pointsOfFolder<&UserData::Actress::AP>},
    {OrderBy::WeaponType, "WEAPONTYPE", weaponTypeOf},
    {OrderBy::Atr2nd, "ATR2ND", elementOf},
    {OrderBy::Slot, "SLOT", [](const ElemInfo& e) { return Key(int64_t(armaOf(e) ? armaOf(e)->MemocaSlotNum() : 0)); }},
    {OrderBy::Evol, "EVOL", evolOf},
    {OrderBy::Quality, "QUALITY",
     [](const ElemInfo& e) { return Key(int64_t(armaOf(e) && levelOf(e) ? levelOf(e)->Quality() : 0)); }},
    {OrderBy::TrustP, "TRUSTP", pointsOfElem<&UserData::Actress::LP>, pointsOfFolder<&UserData::Actress::LP>},
};

static const Order& orderOf(OrderBy kind) {
    const auto found = std::ranges::find(orders_g, kind, &Order::kind);
    if (found == std::end(orders_g)) throw std::out_of_range("no list can be sorted by " + std::to_string(int(kind)));
    return *found;
}

// --- comparing

static int turned(int c, bool isAsc) { return isAsc ? -c : c; }

// Entries without an id stand for something special and come first.
static int specialFirst(Hash a, Hash b) { return a == Hash() ? 1 : b == Hash() ? -1 : 0; }

// Negative when a is the smaller, as in compareKeys(). Priorities 10 and 30 give -20, which
// turned() makes 20 in ascending order, and that puts a first. Equal priorities are settled by the
// unique id.
static int compareDefault(const ElemInfo& a, const ElemInfo& b) {
    const int c = base::toInteger<int>(a.sortPriority - b.sortPriority);
    return c != 0 ? c : base::lowBits<int32_t>(a.UniId() - b.UniId());
}
// Folders have no second criterion, so equal priorities give 0.
static int compareDefault(const ElemInfoFld& a, const ElemInfoFld& b) {
    return base::toInteger<int>(a.sortPriority - b.sortPriority);
}

// Only keys of the same type are compared. An empty key, or a number against a text, counts as
// equal.
static int compareKeys(const Key& a, const Key& b) {
    if (a.index() != b.index() || a.index() == 0) return 0;
    return a < b ? -1 : b < a ? 1 : 0;
}

template <class Elem>
static std::function<int(const Elem&, const Elem&, bool)> funcOf(Key (*key)(const Elem&)) {
    return [key](const Elem& a, const Elem& b, bool isAsc) {
        // Returned without turned(), so entries without an id stay in front in descending order
        // too.
        if (const int c = specialFirst(a.id, b.id)) return c;
        if (const int c = key ? compareKeys(key(a), key(b)) : 0) return turned(c, isAsc);
        // Ties are turned as well: descending reverses the default order among entries with equal
        // keys.
        return turned(compareDefault(a, b), isAsc);
    };
}

SortList::SortFunc SortList::getSortFunc(OrderBy order) const { return funcOf<ElemInfo>(orderOf(order).key); }
SortList::SortFldFunc SortList::getSortFldFunc(OrderBy order) const {
    return funcOf<ElemInfoFld>(orderOf(order).folderKey);
}

// Gives the order of getSortFunc() with far fewer key calculations. An unknown order throws before
// an entry is touched.
void SortList::sort(std::vector<std::shared_ptr<ElemInfo>>& entries, const SortSetting& setting) const {
    const auto key = orderOf(setting.currentOrder).key;
    struct Row {
        Key key;
        std::shared_ptr<ElemInfo> elem;
    };
    std::vector<Row> rows;
    rows.reserve(entries.size());
    // Braces are evaluated from left to right, so the key is read before the entry is moved away.
    // Entries without an id get no key. From here until the last step the pointers in entries are
    // null.
    for (auto& elem : entries) rows.push_back({key && elem->id != Hash() ? key(*elem) : Key(), std::move(elem)});
    // What comes back is the second group, the entries with an id; those without one lie before
    // its beginning.
    const auto special = std::ranges::stable_partition(rows, [](const Row& row) { return row.elem->id == Hash(); });
    // specialFirst() answers 1 for two entries without an id, whichever comes first. Reversing
    // matches that: X, Y becomes Y, X.
    std::ranges::reverse(rows.begin(), special.begin()); // each goes before those that are there
    std::stable_sort(special.begin(), rows.end(), [&](const Row& a, const Row& b) {
        int c = compareKeys(a.key, b.key);
        if (c == 0) c = compareDefault(*a.elem, *b.elem);
        // Strictly greater, because std::stable_sort needs false for equal entries; those then
        // keep their places.
        return turned(c, setting.currentIsAsc) > 0;
    });
    std::ranges::transform(rows, entries.begin(), [](Row& row) { return std::move(row.elem); });
}

// --- what the tables say of a list

OrderBy SortList::getOrderBy(Hash sortSceneId) const {
    // The table holds hashed names, so each name is hashed and compared until one fits.
    const auto found =
        std::ranges::find_if(orders_g, [&](const Order& order) { return StrId::cnv(order.name) == sortSceneId; });
    if (found == std::end(orders_g)) throw std::out_of_range("no such order: " + std::to_string(sortSceneId.value));
    return found->kind;
}

std::string SortList::getOrderLabel(OrderBy order) const {
    const Order& found = orderOf(order);
    // Gives the key of a message, not its text. TimeGet ends in TIMEGET here, though the table
    // calls it GETTIME.
    return std::string("SYSTEM_MSG_SORT_FLT_WIN_SORT_") + (found.label ? found.label : found.name);
}

using Offers = TableColumns::Ids MsgPackTable::Sort_SceneTableAccessorBase::*;

// Each column falls back by itself: a list with its own orders but no filters keeps the orders and
// takes the filters of its base. Only one step is taken, so the base of a base is not asked.
static ParameterTable::IArray<Hash> offered(const std::string& list, Offers column) {
    const auto table = Singleton<Sort_SceneTableAccessor>::Instance();
    auto own = ((*table).*column)(list);
    if (own.Count() > 0) return own;
    const std::string base = table->getBaseId(list);
    return base.empty() ? own : ((*table).*column)(base);
}

std::shared_ptr<SortSetting> SortList::createSortSetting(const std::string& key) const {
    std::vector<OrderBy> orders;
    for (const Hash id : offered(key, &Sort_SceneTableAccessor::getSortKind)) orders.push_back(getOrderBy(id));
    // Has to come before front(), which must not be called on an empty vector.
    if (orders.empty()) throw std::out_of_range("no order for the list " + key);
    // Copied before the vector is moved into the setting. The order named first in the table
    // becomes the current one.
    const OrderBy first = orders.front();
    return std::make_shared<SortSetting>(std::move(orders), first, true);
}

// The position of a name is its meaning for create(), which gets only the states; names must not
// be reordered or left out without changing it too.
struct Filters {
    const char* column;
    Offers offers;
    std::vector<const char*> names;
    CategorySetting (*create)(const CategorySetting::States&);
};

static const Filters filters_g[] = {
    {"filterKind1",
     &Sort_SceneTableAccessor::getFilterKind1,
     {"FAV", "EVOL", "MIRELGEAR", "OTHERGEAR"},
     CategorySetting::createOther},
    {"filterKind2",
     &Sort_SceneTableAccessor::getFilterKind2,
     {"RARE1", "RARE2", "RARE3", "RARE4"},
     CategorySetting::createRarity},
    {"filterKind3",
     &Sort_SceneTableAccessor::getFilterKind3,
     {"ATRNOTHING", "ATRTHUN", "ATRGRAV", "ATRFIRE", "ATRICE", "ATRLIGHT", "ATRCOLLAPSE", "ATRTHEORY"},
     CategorySetting::createAttrType},
    {"filterKind4",
     &Sort_SceneTableAccessor::getFilterKind4,
     {"QUEST", "EVENT", "TRUST", "FAN", "MISSION"},
     CategorySetting::createTtlType},
};

// Null when no column offers a filter, so callers have to check. An id that fits none of the names
// is ignored here, whereas an unknown order throws.
std::shared_ptr<FilterSetting> SortList::createFilterSetting(const std::string& key) const {
    std::vector<CategorySetting> categories;
    for (const Filters& filters : filters_g) {
        const auto some = offered(key, filters.offers);
        if (some.Count() == 0) continue;
        // One state for each known name, offered or not. If only RARE1 and RARE3 are offered, the
        // states are false, nullopt, false, nullopt: nullopt marks what is not offered, false is
        // the starting value of the rest.
        CategorySetting::States states;
        for (const char* name : filters.names)
            states.push_back(some.contains(StrId::cnv(name)) ? std::optional(false) : std::nullopt);
        categories.push_back(filters.create(states));
    }
    return categories.empty() ? nullptr : std::make_shared<FilterSetting>(std::move(categories));
}

// Taken from the same two tables that the lookups use, so a new order or filter appears here
// without further work. The names are those of the table, not of the labels.
std::map<std::string, std::vector<std::string>> SortList::namesByColumn() {
    std::map<std::string, std::vector<std::string>> names;
    for (const Order& order : orders_g) names["sortKind"].push_back(order.name);
    for (const Filters& filters : filters_g) names[filters.column].assign(filters.names.begin(), filters.names.end());
    return names;
}

}
