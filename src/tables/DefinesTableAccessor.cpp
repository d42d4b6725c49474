/*
 * Turns one row of the constants table into whatever type the receiving variable has. The
 * conversion of a Row first looks the row up and reports a missing one or an unsuitable type, then
 * reads the value through the getters of Defines. Dates that are wanted as seconds take the same
 * path and are converted last.
 */
#include "tables/DefinesTableAccessor.h"
#include "core/Diagnostics.h"
#include "tables/TableExType.h"

// What the value isn't, though it is read as that; null: all is well.
template <class T>
static const char* wantedOf(const ParameterTable::Value& value) {
    using namespace Hvc::AppPlugin;
    const PrmTblType type = value.GetType();
    // Whole numbers come as two types, split by sign, so both have to count: 5 is one and -5 the
    // other.
    const bool isWhole = type == POSITIVE_INTEGER || type == NEGATIVE_INTEGER;
    // A date is stored as a text, so it must also parse. Whole numbers pass for a float, but 1.5
    // doesn't pass for an integer.
    if constexpr (std::is_same_v<T, std::string>)
        return type == STRING ? nullptr : "a text";
    else if constexpr (std::is_same_v<T, base::DateTime>)
        return type == STRING && TableExType::isParse(value.get<std::string>()) ? nullptr : "a date";
    else if constexpr (std::is_integral_v<T>)
        return isWhole ? nullptr : "a whole number";
    else if constexpr (std::is_floating_point_v<T>)
        return isWhole || type == DOUBLE ? nullptr : "a number";
    else
        return type == ARRAY ? nullptr : "a list of numbers";
}

template <class T>
DefinesTableAccessor::Row::operator T() const {
    // An unsuitable type is only warned about, and the read below still takes place. A missing row
    // is a warning for texts and numbers, which fall back to "" or 0, but goes to stop() for dates
    // and lists.
    if (table->get(name)) {
        if (const char* wanted = wantedOf<T>(table->getValue(name)))
            Diagnostics::Error::warn(std::string("defines: \"") + name + "\" \"value\": wants " + wanted);
    } else if constexpr (std::is_same_v<T, std::string> || std::is_arithmetic_v<T>) {
        Diagnostics::Error::warn(std::string("defines: no row: ") + name);
    } else {
        Diagnostics::Error::stop(std::string("defines: no row: ") + name);
    }
    // Numbers are read at full width and then narrowed to T with no range check, so a value for a
    // uint8_t has to lie in 0 to 255.
    if constexpr (std::is_same_v<T, std::string>)
        return table->getString(name).value_or("");
    else if constexpr (std::is_integral_v<T>)
        return static_cast<T>(table->getLong(name));
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(table->getDouble(name));
    else if constexpr (std::is_same_v<T, base::DateTime>)
        return TableExType::stringToDateTime(table->getString(name).value_or(""));
    else {
        using Stored = std::conditional_t<std::is_same_v<T, std::vector<double>>, double, int64_t>;
        T elements;
        for (Stored element : table->getArray<Stored>(name, "value"))
            elements.push_back(static_cast<typename T::value_type>(element));
        return elements;
    }
}

// The operator's body is in this file, so other files can link only to the types listed here. A
// constant of a further type needs its own line.
template DefinesTableAccessor::Row::operator std::string() const;
template DefinesTableAccessor::Row::operator uint8_t() const;
template DefinesTableAccessor::Row::operator int32_t() const;
template DefinesTableAccessor::Row::operator int64_t() const;
template DefinesTableAccessor::Row::operator float() const;
template DefinesTableAccessor::Row::operator std::vector<double>() const;
template DefinesTableAccessor::Row::operator std::vector<uint8_t>() const;
template DefinesTableAccessor::Row::operator base::DateTime() const;

// The declared type of the local variable is what selects the date conversion, along with its
// checks.
int64_t DefinesTableAccessor::seconds(const char* name) const {
    base::DateTime date = read(name);
    return date.unixSeconds();
}
