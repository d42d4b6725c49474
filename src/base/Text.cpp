/*
 * Converts texts between UTF-8 and UTF-16 and offers small helpers for trimming, splitting,
 * replacing and URLs. The helpers work byte by byte and treat only ASCII characters specially.
 */
#include "base/Text.h"

namespace base {
namespace {

// Writes one character as one to four bytes, the first of which tells how many: U+20AC becomes E2
// 82 AC.
void encode(std::string& out, char32_t c) {
    if (c < 0x80) {
        out += static_cast<char>(c);
    } else if (c < 0x800) {
        out += static_cast<char>(0xC0 | c >> 6);
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else if (c < 0x10000) {
        out += static_cast<char>(0xE0 | c >> 12);
        out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    } else {
        out += static_cast<char>(0xF0 | c >> 18);
        out += static_cast<char>(0x80 | (c >> 12 & 0x3F));
        out += static_cast<char>(0x80 | (c >> 6 & 0x3F));
        out += static_cast<char>(0x80 | (c & 0x3F));
    }
}

}

std::u16string toUtf16(std::string_view utf8) {
    std::u16string out;
    out.reserve(utf8.size());
    for (size_t at = 0; at < utf8.size();) {
        char32_t c = nextCharacter(utf8, at);
        if (c < 0x10000) {
            out += static_cast<char16_t>(c);
        } else {
            // Beyond 16 bits a character takes two units with ten bits each: for U+1F600 the rest
            // is F600, which gives D83D and DE00.
            out += static_cast<char16_t>(0xD800 + ((c - 0x10000) >> 10));
            out += static_cast<char16_t>(0xDC00 + ((c - 0x10000) & 0x3FF));
        }
    }
    return out;
}

std::string toUtf8(std::u16string_view utf16) {
    std::string out;
    out.reserve(utf16.size() * 3);
    for (size_t i = 0; i < utf16.size(); ++i) {
        char32_t c = utf16[i];
        if (c >= 0xD800 && c < 0xDC00 && i + 1 < utf16.size() && utf16[i + 1] >= 0xDC00 && utf16[i + 1] < 0xE000) {
            c = 0x10000 + ((c - 0xD800) << 10) + (utf16[++i] - 0xDC00);
        } else if (c >= 0xD800 && c < 0xE000) {
            // Half a pair on its own has no form in UTF-8, so the replacement character stands in
            // for it.
            c = 0xFFFD;
        }
        encode(out, c);
    }
    return out;
}

std::string toLower(std::string_view text) {
    std::string out(text);
    for (char& c : out) c = c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
    return out;
}

std::string toUpper(std::string_view text) {
    std::string out(text);
    for (char& c : out) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 32) : c;
    return out;
}

// The result points into the caller's text and is valid only as long as that is.
std::string_view trimmed(std::string_view text) {
    const auto isBlank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    return text;
}

// "a,,b" gives "a", "" and "b", and an empty text one empty piece. `at` must not be empty, as each
// round has to shorten the text.
std::vector<std::string> split(std::string_view text, std::string_view at) {
    std::vector<std::string> pieces;
    for (size_t end; (end = text.find(at)) != text.npos; text.remove_prefix(end + at.size()))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

std::string replaced(std::string text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size()) text.replace(at, from.size(), to);
    return text;
}

// Works on bytes, so a character beyond ASCII becomes several groups: "é" gives "%C3%A9".
std::string toUrlPart(std::string_view text) {
    std::string out;
    for (char c : text) {
        bool plain = (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') ||
                     std::string_view("-_.~").find(c) != std::string_view::npos;
        if (plain)
            out += c;
        else
            out += {'%', "0123456789ABCDEF"[static_cast<uint8_t>(c) >> 4], "0123456789ABCDEF"[c & 15]};
    }
    return out;
}

}
