#pragma once
#include "base/Convert.h"
#include "base/EnumNames.h"
#include <algorithm>
#include <cctype>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

// Members of an enumeration by name, as data files write them. The enumeration says its names with ENUM_NAMES.
template <class T = void>
class EnumHelper;

// For an enumeration that is known only at run time.
template <>
class EnumHelper<void> {
public:
    static std::optional<int64_t> tryParse(std::span<const base::EnumName> type, std::string_view str,
                                           bool ignoreCase = false) {
        const std::optional<int> number = base::tryParse<int>(str); // a member's number will do, too
        for (const base::EnumName& member : type)
            if (equals(str, member.name, ignoreCase) || number == member.value) return member.value;
        return std::nullopt;
    }

private:
    static bool equals(std::string_view a, std::string_view b, bool ignoreCase) {
        return std::equal(a.begin(), a.end(), b.begin(), b.end(), [ignoreCase](unsigned char x, unsigned char y) {
            return x == y || (ignoreCase && std::tolower(x) == std::tolower(y));
        });
    }
};

template <class T>
class EnumHelper {
public:
    // Both in ascending order of the value, seen as unsigned. A value with two names comes twice.
    static const std::vector<T>& Values() {
        static const std::vector<T> values_g = listOf<T>([](auto& member) { return T(member.value); });
        return values_g;
    }
    static const std::vector<std::string>& Names() {
        static const std::vector<std::string> names_g =
            listOf<std::string>([](auto& member) { return std::string(member.name); });
        return names_g;
    }
    static int Count() { return int(Values().size()); }
    static T First() { return Values().at(0); }
    static T Last() { return Values().at(Values().size() - 1); }

    static int indexOf(T val) { // -1: no member
        auto found = std::find(Values().begin(), Values().end(), val);
        return found == Values().end() ? -1 : int(found - Values().begin());
    }

    static T parse(std::string_view name, bool ignoreCase = false) { // throws for a name of no member
        T value;
        if (!tryParse(name, ignoreCase, value)) throw std::invalid_argument("no member: " + std::string(name));
        return value;
    }
    static bool tryParse(std::string_view name, T& value) { return tryParse(name, false, value); }
    static bool tryParse(std::string_view name, bool ignoreCase, T& value) { // else the value becomes 0
        const std::optional<int64_t> found = EnumHelper<>::tryParse(base::enumNames<T>(), name, ignoreCase);
        value = T(found.value_or(0));
        return found.has_value();
    }
    static T parseOrElse(std::string_view name, T elseValue) { return parseOrElse(name, false, elseValue); }
    static T parseOrElse(std::string_view name, bool ignoreCase, T elseValue) {
        T value;
        return tryParse(name, ignoreCase, value) ? value : elseValue;
    }

private:
    template <class Entry>
    static std::vector<Entry> listOf(auto entryOf) {
        auto names = base::enumNames<T>();
        std::vector<base::EnumName> members(names.begin(), names.end());
        std::stable_sort(members.begin(), members.end(),
                         [](auto& a, auto& b) { return uint32_t(a.value) < uint32_t(b.value); });
        std::vector<Entry> list;
        for (auto& member : members) list.push_back(entryOf(member));
        return list;
    }
};
