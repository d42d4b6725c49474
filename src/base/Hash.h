#pragma once
#include "base/Text.h"
#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

// Hashes of names. Tables, stored files and other players hold them, so they are the same everywhere to the last bit.
namespace base {

// What a name hashes to. 0 is the hash of no name.
struct Hash {
    uint32_t value = 0;
    constexpr auto operator<=>(const Hash&) const = default;
};

struct Md5 {
    std::array<uint8_t, 16> bytes{};
    constexpr auto operator<=>(const Md5&) const = default;
    std::string hex() const; // 32 lower-case digits
};

// The id of a name, as tables and scripts hold it: CRC-32 over the low byte of each UTF-16 unit. "あ" and "B" are one.
constexpr Hash hashName(std::string_view utf8, uint32_t start = 0xFFFFFFFF);

// CRC-32 over the UTF-8 bytes: states of animators.
constexpr Hash hashUtf8(std::string_view utf8, uint32_t start = 0xFFFFFFFF);

// MD5 over UTF-16LE: names of stored assets.
constexpr Md5 md5Name(std::string_view utf8);

// A parameter of this type takes a name written in the code and costs nothing at run time.
struct LiteralHash : Hash {
    consteval LiteralHash(const char* name) : Hash(hashName(name)) {}
};

// MD5 of what is added, piece by piece.
class Md5Stream {
public:
    constexpr void add(uint8_t byte) {
        block_[size_++ % 64] = byte;
        if (size_ % 64 == 0) mix();
    }
    constexpr Md5 end() {
        uint64_t bits = size_ * 8;
        add(0x80);
        while (size_ % 64 != 56) add(0);
        for (int i = 0; i < 8; ++i) add(static_cast<uint8_t>(bits >> 8 * i));
        Md5 out;
        for (int i = 0; i < 16; ++i) out.bytes[i] = static_cast<uint8_t>(state_[i / 4] >> 8 * (i % 4));
        return out;
    }

private:
    constexpr void mix();

    uint32_t state_[4] = {0x67452301, 0xEFCDAB89, 0x98BADCFE, 0x10325476};
    uint8_t block_[64] = {};
    uint64_t size_ = 0;
};

// Four tables, so that four bytes are taken at a time.
inline constexpr auto crcTables = [] {
    std::array<std::array<uint32_t, 256>, 4> tables{};
    for (uint32_t n = 0; n < 256; ++n) {
        uint32_t c = n;
        for (int bit = 0; bit < 8; ++bit) c = c >> 1 ^ (c & 1 ? 0xEDB88320 : 0);
        tables[0][n] = c;
    }
    for (int t = 1; t < 4; ++t) {
        for (int n = 0; n < 256; ++n) tables[t][n] = tables[t - 1][n] >> 8 ^ tables[0][tables[t - 1][n] & 0xFF];
    }
    return tables;
}();

constexpr uint32_t crcStep(uint32_t crc, uint32_t byte) { return crc >> 8 ^ crcTables[0][(crc ^ byte) & 0xFF]; }

constexpr uint32_t crcStep4(uint32_t crc, uint32_t four) {
    crc ^= four;
    return crcTables[3][crc & 0xFF] ^ crcTables[2][crc >> 8 & 0xFF] ^ crcTables[1][crc >> 16 & 0xFF] ^
           crcTables[0][crc >> 24];
}

constexpr uint32_t fourBytes(const char* p) {
    return static_cast<uint8_t>(p[0]) | static_cast<uint8_t>(p[1]) << 8 | static_cast<uint8_t>(p[2]) << 16 |
           static_cast<uint32_t>(static_cast<uint8_t>(p[3])) << 24;
}

constexpr Hash hashName(std::string_view utf8, uint32_t start) {
    if (utf8.empty()) return {};
    uint32_t crc = start;
    for (size_t at = 0; at < utf8.size();) {
        if (at + 4 <= utf8.size()) {
            uint32_t four = fourBytes(utf8.data() + at);
            if ((four & 0x80808080) == 0) {
                crc = crcStep4(crc, four);
                at += 4;
                continue;
            }
        }
        char32_t c = nextCharacter(utf8, at);
        if (c >= 0x10000) crc = crcStep(crc, (c - 0x10000) >> 10); // 0xD800 adds nothing to the low byte
        crc = crcStep(crc, c);                                     // nor does 0xDC00, and 0x10000 is no part of it
    }
    return {~crc};
}

constexpr Hash hashUtf8(std::string_view utf8, uint32_t start) {
    uint32_t crc = start;
    size_t at = 0;
    for (; at + 4 <= utf8.size(); at += 4) crc = crcStep4(crc, fourBytes(utf8.data() + at));
    for (; at < utf8.size(); ++at) crc = crcStep(crc, static_cast<uint8_t>(utf8[at]));
    return {~crc};
}

constexpr Md5 md5Name(std::string_view utf8) {
    Md5Stream md5;
    auto unit = [&](char32_t u) {
        md5.add(static_cast<uint8_t>(u));
        md5.add(static_cast<uint8_t>(u >> 8));
    };
    for (size_t at = 0; at < utf8.size();) {
        char32_t c = nextCharacter(utf8, at);
        if (c >= 0x10000) {
            unit(0xD800 + ((c - 0x10000) >> 10));
            c = 0xDC00 + ((c - 0x10000) & 0x3FF);
        }
        unit(c);
    }
    return md5.end();
}

// The sines that the algorithm mixes in.
inline constexpr uint32_t md5Sines[64] = {
    0xD76AA478, 0xE8C7B756, 0x242070DB, 0xC1BDCEEE, 0xF57C0FAF, 0x4787C62A, 0xA8304613, 0xFD469501, //
    0x698098D8, 0x8B44F7AF, 0xFFFF5BB1, 0x895CD7BE, 0x6B901122, 0xFD987193, 0xA679438E, 0x49B40821, //
    0xF61E2562, 0xC040B340, 0x265E5A51, 0xE9B6C7AA, 0xD62F105D, 0x02441453, 0xD8A1E681, 0xE7D3FBC8, //
    0x21E1CDE6, 0xC33707D6, 0xF4D50D87, 0x455A14ED, 0xA9E3E905, 0xFCEFA3F8, 0x676F02D9, 0x8D2A4C8A, //
    0xFFFA3942, 0x8771F681, 0x6D9D6122, 0xFDE5380C, 0xA4BEEA44, 0x4BDECFA9, 0xF6BB4B60, 0xBEBFBC70, //
    0x289B7EC6, 0xEAA127FA, 0xD4EF3085, 0x04881D05, 0xD9D4D039, 0xE6DB99E5, 0x1FA27CF8, 0xC4AC5665, //
    0xF4292244, 0x432AFF97, 0xAB9423A7, 0xFC93A039, 0x655B59C3, 0x8F0CCC92, 0xFFEFF47D, 0x85845DD1, //
    0x6FA87E4F, 0xFE2CE6E0, 0xA3014314, 0x4E0811A1, 0xF7537E82, 0xBD3AF235, 0x2AD7D2BB, 0xEB86D391,
};

constexpr void Md5Stream::mix() {
    constexpr int turns[4][4] = {{7, 12, 17, 22}, {5, 9, 14, 20}, {4, 11, 16, 23}, {6, 10, 15, 21}};
    uint32_t words[16] = {};
    for (int i = 0; i < 64; ++i) words[i / 4] |= static_cast<uint32_t>(block_[i]) << 8 * (i % 4);
    uint32_t a = state_[0], b = state_[1], c = state_[2], d = state_[3];
    for (int i = 0; i < 64; ++i) {
        uint32_t f = 0;
        int word = 0;
        switch (i / 16) {
        case 0: f = (b & c) | (~b & d), word = i; break;
        case 1: f = (d & b) | (~d & c), word = (5 * i + 1) % 16; break;
        case 2: f = b ^ c ^ d, word = (3 * i + 5) % 16; break;
        default: f = c ^ (b | ~d), word = 7 * i % 16; break;
        }
        f += a + md5Sines[i] + words[word];
        int turn = turns[i / 16][i % 4];
        a = d;
        d = c;
        c = b;
        b += f << turn | f >> (32 - turn);
    }
    state_[0] += a;
    state_[1] += b;
    state_[2] += c;
    state_[3] += d;
}

}

template <>
struct std::hash<base::Hash> {
    size_t operator()(base::Hash h) const noexcept { return h.value; }
};
