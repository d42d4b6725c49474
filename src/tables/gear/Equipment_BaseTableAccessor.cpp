/*
 * Turns the category column into an enumeration once, at construction, and answers later lookups
 * from that list. A lookup finds the row's position and uses it as the index, so the list has to
 * stay in row order.
 */
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "core/Diagnostics.h"

Equipment_BaseTableAccessor::Equipment_BaseTableAccessor() {
    for (base::Hash key : HashKeys()) {
        uint8_t category = Layout::getCategory(key);
        if (category != 1 && category != 2) Diagnostics::Error::warn("invalid category:" + std::to_string(category));
        // A line is added even after a warning, since skipping one would shift all later
        // positions. 2 gives Leg; 1 and bad values such as 0 or 3 give Arm.
        datas_.push_back({category == 2 ? Category::Leg : Category::Arm});
    }
}

const Equipment_BaseTableAccessor::Line* Equipment_BaseTableAccessor::get(base::Hash id) const {
    int place = placeOf(id);
    if (place >= 0) return &datas_[place];
    Diagnostics::Error::stop("invalid id:" + std::to_string(id.value));
    return nullptr;
}

uint8_t Equipment_BaseTableAccessor::getCategory(std::string_view) const {
    Diagnostics::Error::stop("");
    return 0;
}

// The empty view just picks the other overload, which ignores its argument.
uint8_t Equipment_BaseTableAccessor::getCategory(base::Hash) const { return getCategory(std::string_view()); }
