#include "tables/DefinesTableAccessor.h"
#include "core/Diagnostics.h"
#include "tables/TableExType.h"

template <class T>
DefinesTableAccessor::Row::operator T() const {
    if constexpr (std::is_same_v<T, std::string>)
        return table->getString(name).value_or("");
    else if constexpr (std::is_integral_v<T>)
        return static_cast<T>(table->getLong(name));
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(table->getDouble(name));
    else {
        if (!table->get(name)) Diagnostics::Error::stop(std::string("defines: no row: ") + name);
        if constexpr (std::is_same_v<T, base::DateTime>) {
            return TableExType::stringToDateTime(table->getString(name).value_or(""));
        } else {
            using Stored = std::conditional_t<std::is_same_v<T, std::vector<double>>, double, int64_t>;
            T elements;
            for (Stored element : table->getArray<Stored>(name, "value")) {
                elements.push_back(static_cast<typename T::value_type>(element));
            }
            return elements;
        }
    }
}

template DefinesTableAccessor::Row::operator std::string() const;
template DefinesTableAccessor::Row::operator uint8_t() const;
template DefinesTableAccessor::Row::operator int32_t() const;
template DefinesTableAccessor::Row::operator int64_t() const;
template DefinesTableAccessor::Row::operator float() const;
template DefinesTableAccessor::Row::operator std::vector<double>() const;
template DefinesTableAccessor::Row::operator std::vector<uint8_t>() const;
template DefinesTableAccessor::Row::operator base::DateTime() const;

int64_t DefinesTableAccessor::seconds(const char* name) const {
    base::DateTime date = read(name);
    return date.unixSeconds();
}
