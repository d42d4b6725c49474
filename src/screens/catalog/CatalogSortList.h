#pragma once
#include "screens/catalog/CatalogSortSetting.h"
#include <functional>

namespace Common::CatalogHolder {
struct ElemInfoFld;
}

namespace Common::SortFilterWin {

// By what lists of the catalog can be ordered, what that is called, and what each list offers.
class SortList {
public:
    using ElemInfo = CatalogHolder::ElemInfo;
    using ElemInfoFld = CatalogHolder::ElemInfoFld;
    // Above 0: `a` is shown before `b`. With `isAsc` the smaller one comes first. No strict order: entries whose
    // priorities lie less than 1 apart are equal.
    using SortFunc = std::function<int(const ElemInfo& a, const ElemInfo& b, bool isAsc)>;
    using SortFldFunc = std::function<int(const ElemInfoFld& a, const ElemInfoFld& b, bool isAsc)>;

    OrderBy getOrderBy(base::Hash sortSceneId) const; // these throw std::out_of_range for what they don't know
    std::string getOrderLabel(OrderBy order) const;   // a message's key
    SortFunc getSortFunc(OrderBy order) const;
    SortFldFunc getSortFldFunc(OrderBy order) const;

    // What a list of the table "sort_scene" begins with.
    std::shared_ptr<SortSetting> createSortSetting(const std::string& key) const;
    std::shared_ptr<FilterSetting> createFilterSetting(const std::string& key) const; // null: it has no filter

    // What that table can name in each column: the packer asks.
    static std::map<std::string, std::vector<std::string>> namesByColumn();

    // Puts a whole list into the order in which it is shown, and reads each entry's key once.
    void sort(std::vector<std::shared_ptr<ElemInfo>>& entries, const SortSetting& setting) const;
};

}
