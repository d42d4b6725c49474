#pragma once
#include "base/Bytes.h"
#include <bit>
#include <cstring>
#include <memory>
#include <optional>

namespace RTC::Protocol {

using ByteArray = std::shared_ptr<base::Bytes>;

// Writes and reads what players send each other: every number with its highest byte first. It works on an array of a
// size that its maker has worked out, which nobody changes meanwhile. Copies share the array, but not the position.
//
// Beyond the end std::out_of_range is thrown, without an array base::NullReference.
class Packer {
public:
    Packer() = default;
    explicit Packer(int size) : Packer(std::make_shared<base::Bytes>(size)) {}
    explicit Packer(ByteArray buf, int offset = 0) : offset_(offset) { Buffer(std::move(buf)); }
    // Its own end lies at `end`: a record that stops early doesn't read on into what follows it.
    Packer(ByteArray buf, int offset, int end) : Packer(std::move(buf), offset) {
        if (end < end_) end_ = end;
    }
    static Packer over(const Packer& other) { return Packer(other.buffer_); } // from the start

    void reset(ByteArray buf, int offset) { *this = Packer(std::move(buf), offset); }
    void resize(int size); // back to the start; an array of that size is kept as it is

    const ByteArray& Buffer() const { return buffer_; }
    void Buffer(ByteArray buffer) {
        buffer_ = std::move(buffer);
        data_ = buffer_ ? buffer_->data() : nullptr;
        end_ = buffer_ ? static_cast<int>(buffer_->size()) : 0;
    }
    int Offset() const { return offset_; }
    void Offset(int offset) { offset_ = offset; }
    int Left() const { return end_ - offset_; }

    void write(bool value) { put(uint8_t(value)); }
    void write(uint8_t value) { put(value); }
    void write(char16_t value) { put(uint8_t(value)); } // its low byte
    void write(int16_t value) { put(uint16_t(value)); }
    void write(uint16_t value) { put(value); }
    void write(int32_t value) { put(uint32_t(value)); }
    void write(uint32_t value) { put(value); }
    void write(int64_t value) { put(uint64_t(value)); }
    void write(uint64_t value) { put(value); }
    void write(float value) { put(std::bit_cast<uint32_t>(value)); }
    void write(double value) { put(std::bit_cast<uint64_t>(value)); }
    void write(std::string_view value) { // one of more than 65535 bytes isn't written at all
        if (value.size() > 0xFFFF) return;
        put(uint16_t(value.size()));
        writeRaw(base::bytesOf(value));
    }
    void write(const std::string& value) { write(std::string_view(value)); }
    void write(const char* value) { write(std::string_view(value)); }
    void write(const std::optional<std::string>& value) { write(std::string_view(present(value))); }
    void write(char) = delete; // would be taken for an int
    void write(int8_t) = delete;
    void writeRaw(base::ByteView bytes) {
        uint8_t* at = room(bytes.size());
        at ? copy(at, bytes.data(), bytes.size()) : putStart(bytes);
    }

    bool read_bool() { return take<uint8_t>(); }
    uint8_t read_byte() { return take<uint8_t>(); }
    char16_t read_char() { return take<uint8_t>(); }
    int16_t read_short() { return int16_t(take<uint16_t>()); }
    uint16_t read_ushort() { return take<uint16_t>(); }
    int32_t read_int() { return int32_t(take<uint32_t>()); }
    uint32_t read_uint() { return take<uint32_t>(); }
    int64_t read_long() { return int64_t(take<uint64_t>()); }
    uint64_t read_ulong() { return take<uint64_t>(); }
    float read_float() { return std::bit_cast<float>(take<uint32_t>()); }
    double read_double() { return std::bit_cast<double>(take<uint64_t>()); }
    std::string read_string() {
        std::string text;
        read(text);
        return text;
    }
    base::ByteView readRaw(size_t size) { // lies in the array
        const uint8_t* at = room(size);
        if (!at) [[unlikely]]
            outOfRange();
        return {at, size};
    }

    void read(bool& value) { value = read_bool(); }
    void read(uint8_t& value) { value = read_byte(); }
    void read(char16_t& value) { value = read_char(); }
    void read(int16_t& value) { value = read_short(); }
    void read(uint16_t& value) { value = read_ushort(); }
    void read(int32_t& value) { value = read_int(); }
    void read(uint32_t& value) { value = read_uint(); }
    void read(int64_t& value) { value = read_long(); }
    void read(uint64_t& value) { value = read_ulong(); }
    void read(float& value) { value = read_float(); }
    void read(double& value) { value = read_double(); }
    void read(std::string& value) {
        const std::string_view text = base::textOf(readRaw(read_ushort()));
        if (!isAscii(text)) return mend(value, text);
        if (value.size() != text.size()) return void(value = text);
        copy(value.data(), text.data(), text.size());
    }

    // For a group of fields that always takes as many bytes, with one look at the end. Null: it doesn't fit.
    uint8_t* claim(size_t width) { return room(width); }
    template <class T>
    static void store(uint8_t*& at, T value) {
        const auto bits = turned(bitsOf(value));
        std::memcpy(at, &bits, sizeof bits);
        at += sizeof bits;
    }
    template <class T>
    static T load(const uint8_t*& at) {
        decltype(bitsOf(T())) bits;
        std::memcpy(&bits, at, sizeof bits);
        at += sizeof bits;
        if constexpr (std::is_same_v<T, bool>)
            return turned(bits);
        else
            return std::bit_cast<T>(turned(bits));
    }

    static int calcStringBufferSize(std::string_view text) { return static_cast<int>(text.size()) + 2; }
    static int calcStringBufferSize(const std::optional<std::string>& text) {
        return calcStringBufferSize(std::string_view(present(text)));
    }
    static int calcStringBufferSize(const std::string& text) { return calcStringBufferSize(std::string_view(text)); }
    static int calcStringBufferSize(const char* text) { return calcStringBufferSize(std::string_view(text)); }

private:
    static const std::string& present(const std::optional<std::string>& text); // base::NullReference
    [[noreturn]] static void outOfRange();
    static void mend(std::string& value, std::string_view text); // what is no UTF-8 becomes U+FFFD
    // Most texts are ids of a few bytes: a call would cost more than what it does.
    template <class T>
    static T some(const void* from) {
        T value;
        std::memcpy(&value, from, sizeof value);
        return value;
    }
    template <class T>
    static void copyEnds(uint8_t* to, const uint8_t* from, size_t size) { // which overlap
        const T first = some<T>(from), last = some<T>(from + size - sizeof(T));
        std::memcpy(to, &first, sizeof first);
        std::memcpy(to + size - sizeof(T), &last, sizeof last);
    }
    static void copy(void* target, const void* source, size_t size) {
        uint8_t* to = static_cast<uint8_t*>(target);
        const uint8_t* from = static_cast<const uint8_t*>(source);
        if (size > 16) return void(std::memcpy(to, from, size));
        if (size >= 8) return copyEnds<uint64_t>(to, from, size);
        if (size >= 4) return copyEnds<uint32_t>(to, from, size);
        for (size_t i = 0; i < size; ++i) to[i] = from[i];
    }
    static bool isAscii(std::string_view text) {
        const char *at = text.data(), *end = at + text.size();
        uint64_t all = 0;
        if (text.size() >= 8) {
            for (; at + 8 < end; at += 8) all |= some<uint64_t>(at);
            all |= some<uint64_t>(end - 8);
        } else if (text.size() >= 4) {
            all = some<uint32_t>(at) | some<uint32_t>(end - 4);
        } else {
            for (; at < end; ++at) all |= uint8_t(*at);
        }
        return !(all & 0x8080808080808080);
    }

    template <class T>
    static auto bitsOf(T value) {
        if constexpr (sizeof(T) == 1)
            return uint8_t(value);
        else if constexpr (sizeof(T) == 2)
            return uint16_t(value);
        else if constexpr (sizeof(T) == 4)
            return std::bit_cast<uint32_t>(value);
        else
            return std::bit_cast<uint64_t>(value);
    }
    template <class T>
    static T turned(T value) { // highest byte first
        if constexpr (std::endian::native == std::endian::big || sizeof(T) == 1)
            return value;
        else if constexpr (sizeof(T) == 2)
            return __builtin_bswap16(value);
        else if constexpr (sizeof(T) == 4)
            return __builtin_bswap32(value);
        else
            return __builtin_bswap64(value);
    }
    uint8_t* room(size_t width) { // moves on; null where fewer bytes are left
        if (offset_ < 0 || offset_ > end_ || width > size_t(end_ - offset_) || !data_) [[unlikely]]
            return noRoom(width);
        uint8_t* at = data_ + offset_;
        offset_ += int(width);
        return at;
    }
    uint8_t* noRoom(size_t width);
    template <class T>
    void put(T value) {
        value = turned(value);
        if (uint8_t* at = room(sizeof(T))) [[likely]]
            std::memcpy(at, &value, sizeof(T));
        else
            putStart({reinterpret_cast<const uint8_t*>(&value), sizeof(T)});
    }
    [[noreturn]] void putStart(base::ByteView bytes); // writes what fits
    template <class T>
    T take() {
        const uint8_t* at = room(sizeof(T));
        if (!at) [[unlikely]]
            outOfRange();
        T value;
        std::memcpy(&value, at, sizeof(T));
        return turned(value);
    }

    ByteArray buffer_;
    uint8_t* data_ = nullptr;
    int offset_ = 0, end_ = 0;
};

// A record that travels as one array.
class Serializable {
public:
    virtual ~Serializable() = default;
    virtual ByteArray pack() = 0;
    virtual void unpack(const ByteArray& buffer, int startOffset) = 0;
};

}
