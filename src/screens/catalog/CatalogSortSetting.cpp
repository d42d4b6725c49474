/*
 * Turns a list's order and filter into JSON text and back, and keeps both in the preferences under
 * keys made from the list's name. SaveData starts with the caller's defaults and runs loadCore,
 * which swaps in the stored settings where format number and choices still agree; otherwise the
 * defaults stay. saveCore writes both back. Loading replaces the shared objects rather than
 * changing them, so a pointer to a default taken earlier may not be the one in use afterwards.
 */
#include "screens/catalog/CatalogSortSetting.h"
#include "app/Configs.h"
#include "base/Json.h"
#include "core/Diagnostics.h"
#include "engine/files/Preferences.h"
#include <algorithm>

namespace Common::SortFilterWin {

using base::Value;
using Diagnostics::Error;

// Numbers are cut to 32 bits, as enumerations have them.
template <class E>
static E memberOf(const Value& value) {
    // The cast doesn't check that such a member exists: a stored 99 becomes OrderBy(99). That is
    // why loadCore compares what it read with the caller's lists.
    return E(int32_t(value.asInt64()));
}

// --- the order

std::string SortSetting::serialize() const {
    std::vector<Value> orders;
    for (OrderBy order : orderByList_) orders.emplace_back(int(order));
    // The position in the array is the meaning, and deserialize reads by the same positions. Level
    // and Rarity on offer, ordered by Rarity, descending, gives [[1,4],4,false].
    return base::writeJson(Value::list({Value(orders), int(currentOrder), currentIsAsc}));
}

std::shared_ptr<SortSetting> SortSetting::deserialize(const std::string& text) {
    const Value root = base::readJson(text);
    std::vector<OrderBy> orders;
    for (const Value& order : root[0].asList()) orders.push_back(memberOf<OrderBy>(order));
    return std::make_shared<SortSetting>(std::move(orders), memberOf<OrderBy>(root[1]), root[2].asBool());
}

std::string SortSetting::ToString() const {
    std::string name = std::to_string(int(currentOrder));
    // A number without a name stays as it is, so OrderBy(99) is printed as "99".
    for (const base::EnumName& member : base::enumNames<OrderBy>())
        if (member.value == int(currentOrder)) name = member.name;
    return "[Setting: currentOrder=" + name + ", currentIsAsc=" + (currentIsAsc ? "True" : "False") + "]";
}

std::string SortSetting::directionLabel() const {
    return Configs::getMessageStr(currentIsAsc ? "SYSTEM_MSG_SORT_FLT_WIN_SORT_LABEL_ASC"
                                               : "SYSTEM_MSG_SORT_FLT_WIN_SORT_LABEL_DSC");
}

// --- the filter

CategorySetting::CategorySetting(TypeCategory category, const std::vector<CategoryParam>& params, const States& states)
    : Category(category) {
    for (size_t i = 0; i < params.size(); ++i) {
        // Each param takes the state at its own position. Fewer states than params throw
        // std::out_of_range, while surplus ones are ignored. A missing state gives a param that is
        // neither selected nor offered.
        const std::optional<bool>& state = states.at(i);
        categoryParams.push_back({params[i], state.value_or(false), state.has_value()});
    }
    // A category read from the preferences may lie outside the enumeration; it then keeps the
    // simple layout and a width of 0.
    if (category < TypeCategory::Other || category > TypeCategory::Title) return;
    LayoutType = category == TypeCategory::AttrType ? TypeLayout::Icon : TypeLayout::Simple;
    SimpleBtnWidth = 160;
}

// Takes all params from `first` to `last`, so it relies on the members of one category standing
// together in CategoryParam. Rare1 to Rare4 are 4 to 7, so createRarity needs four states, in that
// order.
static CategorySetting create(TypeCategory category, CategoryParam first, CategoryParam last,
                              const CategorySetting::States& states) {
    std::vector<CategoryParam> params;
    for (int param = int(first); param <= int(last); ++param) params.push_back(CategoryParam(param));
    return {category, params, states};
}

CategorySetting CategorySetting::createOther(const States& states) {
    return create(TypeCategory::Other, CategoryParam::Fav, CategoryParam::OtherGear, states);
}
CategorySetting CategorySetting::createRarity(const States& states) {
    return create(TypeCategory::Rarity, CategoryParam::Rare1, CategoryParam::Rare4, states);
}
CategorySetting CategorySetting::createAttrType(const States& states) {
    return create(TypeCategory::AttrType, CategoryParam::AtrNothing, CategoryParam::AtrTheory, states);
}
CategorySetting CategorySetting::createTtlType(const States& states) {
    return create(TypeCategory::Title, CategoryParam::Quest, CategoryParam::Mission, states);
}

// Params that aren't offered don't count, even if they are still selected. A category without any
// offered param is therefore turned off.
bool CategorySetting::isTurnedOffAll() const {
    return std::ranges::none_of(categoryParams, [](const Param& p) { return p.isOffered && p.isSelected; });
}

void CategorySetting::setAllView() {
    for (Param& param : categoryParams) param.isSelected = false;
}

// Writes params and selection as two parallel arrays. A rarity filter with Rare2 selected becomes
// [1,[4,5,6,7],[false,true,false,false]]. isOffered is left out, as it belongs to the list and not
// to the player's choice.
Value CategorySetting::serialize() const {
    std::vector<Value> params, selected;
    for (const Param& param : categoryParams) {
        params.emplace_back(int(param.param));
        selected.emplace_back(param.isSelected);
    }
    return Value::list({int(Category), Value(params), Value(selected)});
}

CategorySetting CategorySetting::deserialize(const Value& value) {
    std::vector<CategoryParam> params;
    for (const Value& param : value[1].asList()) params.push_back(memberOf<CategoryParam>(param));
    States states;
    // Each state gets a value here, so the constructor marks these params as offered until
    // loadCore corrects that.
    for (const Value& state : value[2].asList()) states.emplace_back(state.asBool());
    return {memberOf<TypeCategory>(value[0]), params, states};
}

void FilterSetting::resetSelection() {
    for (CategorySetting& category : categorySetting) category.setAllView();
}

std::string FilterSetting::serialize() const {
    std::vector<Value> categories;
    for (const CategorySetting& category : categorySetting) categories.push_back(category.serialize());
    return base::writeJson(Value(categories));
}

std::shared_ptr<FilterSetting> FilterSetting::deserialize(const std::string& text) {
    std::vector<CategorySetting> categories;
    for (const Value& category : base::readJson(text).asList())
        categories.push_back(CategorySetting::deserialize(category));
    return std::make_shared<FilterSetting>(std::move(categories));
}

// --- how both are kept

SaveData::SaveData(std::string name, std::shared_ptr<FilterSetting> filter, std::shared_ptr<SortSetting> sort)
    : Name(std::move(name)), filterSetting(std::move(filter)), sortSetting(std::move(sort)) {
    // The parameters have been moved from by now, so the members are passed, and loadCore may
    // replace both pointers.
    loadCore(Name, filterSetting, sortSetting);
}

// Null where nothing is stored, or something that can't be read.
template <class Setting>
static std::shared_ptr<Setting> stored(const std::string& key) {
    const std::string text = engine::Preferences::getText(key);
    if (text.empty()) return nullptr;
    try {
        return Setting::deserialize(text);
    } catch (const std::exception& e) {
        // Broken text, such as one with fewer states than params, ends here as a warning, and the
        // caller goes on with its defaults.
        Error::warn("deserialize error [" + key + "] : json=\n" + text + "\n\nstack trace=" + e.what());
        return nullptr;
    }
}

static bool hasSameParams(const CategorySetting& a, const CategorySetting& b) {
    return std::ranges::equal(a.categoryParams, b.categoryParams, {}, &CategorySetting::Param::param,
                              &CategorySetting::Param::param);
}

void SaveData::loadCore(const std::string& name, std::shared_ptr<FilterSetting>& filter,
                        std::shared_ptr<SortSetting>& sort) {
    // Text of another format isn't even parsed, since its numbers could mean other members.
    if (engine::Preferences::getInt("SFW_FV_" + name) != FORMAT_VER) return;
    const auto filterBefore = filter ? stored<FilterSetting>("SFW_F_" + name) : nullptr;
    // Categories and params must agree in number and order, because the loops below walk both
    // settings by the same indices.
    if (filterBefore && std::ranges::equal(filterBefore->categorySetting, filter->categorySetting, hasSameParams)) {
        // What a list offers is never stored.
        for (size_t i = 0; i < filter->categorySetting.size(); ++i) {
            auto& params = filterBefore->categorySetting[i].categoryParams;
            for (size_t j = 0; j < params.size(); ++j)
                params[j].isOffered = filter->categorySetting[i].categoryParams[j].isOffered;
        }
        filter = filterBefore;
    }
    const auto sortBefore = sort ? stored<SortSetting>("SFW_S_" + name) : nullptr;
    // The lists must match in sequence too. If a list offered {Level, Rarity} and now offers
    // {Level, Rarity, Cost}, the player's choice gives way to the default.
    if (sortBefore && sortBefore->OrderByList() == sort->OrderByList() &&
        std::ranges::find(sort->OrderByList(), sortBefore->currentOrder) != sort->OrderByList().end())
        sort = sortBefore; // no list can be put into an order that it doesn't know
}

void SaveData::saveCore(const std::string& name, const FilterSetting* filter, const SortSetting* sort) {
    using namespace engine;
    // Has to be read before the number is written below, or a change of format would go unnoticed.
    bool isNew = Preferences::getInt("SFW_FV_" + name) != FORMAT_VER;
    const auto keep = [&](const std::string& key, const std::string& text) {
        // Compares before it stores; the other way round the texts would always match and nothing
        // would ask for a save.
        isNew |= Preferences::getText(key) != text;
        Preferences::setText(key, text);
    };
    Preferences::setInt("SFW_FV_" + name, FORMAT_VER);
    // A null setting leaves the text stored under its key untouched.
    if (filter) keep("SFW_F_" + name, filter->serialize());
    if (sort) keep("SFW_S_" + name, sort->serialize());
    if (isNew) Preferences::save(); // so that it outlives a game that is killed
}

}
