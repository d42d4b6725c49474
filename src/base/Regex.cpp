// Wraps PCRE2 for patterns over UTF-8. The constructor compiles the pattern once; search() finds
// one match, all() repeats it from the end of the last match, and both forms of replace() build on
// all(). The compiled code is shared with each Match, which needs it to look up groups by name and
// so may outlive its Regex.
#define PCRE2_CODE_UNIT_WIDTH 8
#include "base/Regex.h"
#include <pcre2.h>
#include <stdexcept>

namespace base {
namespace {

const pcre2_code* codeOf(const std::shared_ptr<const void>& code) { return static_cast<const pcre2_code*>(code.get()); }
// An empty view may have a null pointer. With "" instead, an empty match in it still counts as
// found, since has() asks for a pointer that isn't null.
PCRE2_SPTR units(std::string_view text) { return reinterpret_cast<PCRE2_SPTR>(text.data() ? text.data() : ""); }

}

Regex::Regex(std::string_view pattern, int options) {
    uint32_t flags = PCRE2_UTF | PCRE2_MATCH_INVALID_UTF | PCRE2_DUPNAMES;
    if (options & IgnoreCase) flags |= PCRE2_CASELESS;
    if (options & DotMatchesLineBreak) flags |= PCRE2_DOTALL;
    if (options & Lines) flags |= PCRE2_MULTILINE;
    int error = 0;
    PCRE2_SIZE at = 0;
    pcre2_code* code = pcre2_compile(units(pattern), pattern.size(), flags, &error, &at, nullptr);
    if (!code) {
        char message[200] = {};
        pcre2_get_error_message(error, reinterpret_cast<PCRE2_UCHAR*>(message), sizeof message);
        throw std::invalid_argument(std::string(message) + " in the pattern " + std::string(pattern));
    }
    // The result may be ignored: where no machine code can be made, pcre2_match interprets the
    // pattern.
    pcre2_jit_compile(code, PCRE2_JIT_COMPLETE);
    code_ = std::shared_ptr<const void>(
        code, [](const void* c) { pcre2_code_free(const_cast<pcre2_code*>(static_cast<const pcre2_code*>(c))); });
}

std::string_view Regex::Match::operator[](std::string_view name) const {
    PCRE2_SPTR first = nullptr, last = nullptr;
    int size = pcre2_substring_nametable_scan(codeOf(code_), units(std::string(name)), &first, &last);
    if (size <= 0) return {};
    // Each entry of the table begins with the group's number in two bytes, high byte first.
    // Several groups may share a name; the first one that took part in the match counts.
    for (; first <= last; first += size) {
        if (size_t group = first[0] << 8 | first[1]; has(group)) return groups_[group];
    }
    return {};
}

std::optional<Regex::Match> Regex::search(std::string_view text, size_t from) const {
    if (from > text.size()) return std::nullopt;
    std::unique_ptr<pcre2_match_data, void (*)(pcre2_match_data*)> data(
        pcre2_match_data_create_from_pattern(codeOf(code_), nullptr), pcre2_match_data_free);
    int count = pcre2_match(codeOf(code_), units(text), text.size(), from, 0, data.get(), nullptr);
    if (count < 1) return std::nullopt; // none, or a pattern that would try for ever
    const PCRE2_SIZE* ends = pcre2_get_ovector_pointer(data.get());
    Match match;
    match.code_ = code_;
    match.at_ = ends[0];
    match.groups_.resize(pcre2_get_ovector_count(data.get()));
    for (size_t i = 0; i < match.groups_.size(); ++i) {
        // `count` is one more than the highest group that matched. Groups that took no part keep a
        // null view, which has() tells from an empty one.
        bool found = static_cast<int>(i) < count && ends[2 * i] != PCRE2_UNSET && ends[2 * i + 1] >= ends[2 * i];
        if (found)
            match.groups_[i] = {reinterpret_cast<const char*>(units(text)) + ends[2 * i],
                                ends[2 * i + 1] - ends[2 * i]};
    }
    return match;
}

std::vector<Regex::Match> Regex::all(std::string_view text) const {
    std::vector<Match> out;
    for (size_t from = 0;;) {
        auto match = search(text, from);
        if (!match) return out;
        from = match->end();
        if ((*match)[0].empty()) { // one character further, or it would be found for ever
            // Steps over the following bytes of a UTF-8 character, so the next search begins at a
            // whole one. At the end of the text, `from` goes beyond its size and search() ends the
            // loop.
            do ++from;
            while (from < text.size() && (text[from] & 0xC0) == 0x80);
        }
        out.push_back(std::move(*match));
    }
}

std::string Regex::replace(std::string_view text, const std::function<std::string(const Match&)>& with) const {
    std::string out;
    size_t done = 0;
    for (auto& match : all(text)) {
        out += text.substr(done, match.at() - done);
        out += with(match);
        done = match.end();
    }
    return out += text.substr(done);
}

// Only one digit is read: "$12" is group 1 and then a "2". A group that isn't there gives nothing,
// and a "$" with nothing fitting behind it stays.
std::string Regex::replace(std::string_view text, std::string_view with) const {
    return replace(text, [with](const Match& match) {
        std::string out;
        for (size_t at = 0; at < with.size(); ++at) {
            char next = at + 1 < with.size() ? with[at + 1] : '\0';
            size_t end = with.find('}', at);
            if (with[at] != '$') {
                out += with[at];
            } else if (next == '$') {
                out += '$', ++at;
            } else if (next >= '0' && next <= '9') {
                out += match[static_cast<size_t>(next - '0')], ++at;
            } else if (next == '{' && end != std::string_view::npos) {
                out += match[with.substr(at + 2, end - at - 2)];
                at = end;
            } else {
                out += '$';
            }
        }
        return out;
    });
}

}
