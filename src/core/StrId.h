#pragma once
#include "base/Hash.h"
#include <optional>
#include <vector>

// Makes ids of the names that tables, servers and scripts give. A missing name, an empty one and "none" all mean that
// there is nothing, so all three get the id 0.
class StrId {
public:
    static constexpr base::Hash cnv(std::string_view str) { return str == "none" ? base::Hash{} : base::hashName(str); }
    static base::Hash cnv(const std::string& str) { return cnv(std::string_view(str)); }
    static constexpr base::Hash cnv(const char* str) { return str ? cnv(std::string_view(str)) : base::Hash{}; }
    template <class Text>
    static base::Hash cnv(const std::optional<Text>& str) {
        return str ? cnv(std::string_view(*str)) : base::Hash{};
    }

    // For ids that were made elsewhere and can be the hash of "none".
    static constexpr base::Hash cnv(base::Hash hashWithNone) {
        return hashWithNone == hashOfNone_g ? base::Hash{} : hashWithNone;
    }

    // One id for each entry, in order; a missing list stays missing.
    template <class T>
    static std::vector<base::Hash> cnv(const std::vector<T>& list) {
        std::vector<base::Hash> ids;
        ids.reserve(list.size());
        for (auto& entry : list) ids.push_back(cnv(entry));
        return ids;
    }
    template <class T>
    static std::optional<std::vector<base::Hash>> cnv(const std::optional<std::vector<T>>& list) {
        if (!list) return std::nullopt;
        return cnv(*list);
    }

private:
    static constexpr base::Hash hashOfNone_g = base::hashName("none");
};
