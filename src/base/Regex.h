#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace base {

// A regular expression over UTF-8, searched anywhere in a text. Made once, used often, on any thread.
class Regex {
public:
    enum Option { None = 0, IgnoreCase = 1, DotMatchesLineBreak = 2, Lines = 4 }; // Lines: ^ and $ at each line
    // Throws std::invalid_argument for a broken pattern.
    explicit Regex(std::string_view pattern, int options = None);

    // The whole match is group 0. Its views point into the text that was searched.
    class Match {
    public:
        std::string_view operator[](size_t group) const { return has(group) ? groups_[group] : std::string_view(); }
        std::string_view operator[](std::string_view name) const;
        bool has(size_t group) const { return group < groups_.size() && groups_[group].data(); }
        size_t at() const { return at_; } // in bytes
        size_t end() const { return at_ + groups_[0].size(); }

    private:
        friend class Regex;
        std::vector<std::string_view> groups_;
        size_t at_ = 0;
        std::shared_ptr<const void> code_;
    };
    std::optional<Match> search(std::string_view text, size_t from = 0) const;
    bool matches(std::string_view text) const { return search(text).has_value(); }
    std::vector<Match> all(std::string_view text) const;

    // `with` may name groups: "$1", "${body}", "$$".
    std::string replace(std::string_view text, std::string_view with) const;
    std::string replace(std::string_view text, const std::function<std::string(const Match&)>& with) const;

private:
    std::shared_ptr<const void> code_;
};

}
