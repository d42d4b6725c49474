#pragma once
#include "base/Bytes.h"
#include <memory>
#include <optional>

namespace RTC::Protocol {

using ByteArray = std::shared_ptr<base::Bytes>;

// Writes and reads what players send each other: every number with its highest byte first. It works on an array of a
// size that its maker has worked out, and never lets that grow. Copies share the array, but not the position.
//
// Beyond the end std::out_of_range is thrown, without an array base::NullReference.
class Packer {
public:
    Packer() = default;
    explicit Packer(int size) : buffer_(std::make_shared<base::Bytes>(size)) {}
    explicit Packer(ByteArray buf, int offset = 0) : buffer_(std::move(buf)), offset_(offset) {}
    static Packer over(const Packer& other) { return Packer(other.buffer_); } // from the start

    void reset(ByteArray buf, int offset) { *this = Packer(std::move(buf), offset); }
    void resize(int size); // back to the start; an array of that size is kept as it is

    const ByteArray& Buffer() const { return buffer_; }
    void Buffer(ByteArray buffer) { buffer_ = std::move(buffer); }
    int Offset() const { return offset_; }
    void Offset(int offset) { offset_ = offset; }
    int Left() const { return buffer_ ? static_cast<int>(buffer_->size()) - offset_ : 0; }

    void write(bool value) { put(value, 1); }
    void write(uint8_t value) { put(value, 1); }
    void write(char16_t value) { put(value, 1); } // its low byte
    void write(int16_t value) { put(static_cast<uint16_t>(value), 2); }
    void write(uint16_t value) { put(value, 2); }
    void write(int32_t value) { put(static_cast<uint32_t>(value), 4); }
    void write(uint32_t value) { put(value, 4); }
    void write(int64_t value) { put(static_cast<uint64_t>(value), 8); }
    void write(uint64_t value) { put(value, 8); }
    void write(float value);
    void write(double value);
    void write(std::string_view value); // one of more than 65535 bytes isn't written at all
    void write(const std::string& value) { write(std::string_view(value)); }
    void write(const char* value) { write(std::string_view(value)); }
    void write(const std::optional<std::string>& value) { write(std::string_view(present(value))); }
    void write(char) = delete; // would be taken for an int
    void write(int8_t) = delete;

    bool read_bool() { return take(1); }
    uint8_t read_byte() { return static_cast<uint8_t>(take(1)); }
    char16_t read_char() { return static_cast<char16_t>(take(1)); }
    int16_t read_short() { return static_cast<int16_t>(take(2)); }
    uint16_t read_ushort() { return static_cast<uint16_t>(take(2)); }
    int32_t read_int() { return static_cast<int32_t>(take(4)); }
    uint32_t read_uint() { return static_cast<uint32_t>(take(4)); }
    int64_t read_long() { return static_cast<int64_t>(take(8)); }
    uint64_t read_ulong() { return take(8); }
    float read_float();
    double read_double();
    std::string read_string();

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
    void read(std::string& value) { value = read_string(); }

    static int calcStringBufferSize(std::string_view text) { return static_cast<int>(text.size()) + 2; }
    static int calcStringBufferSize(const std::optional<std::string>& text) {
        return calcStringBufferSize(std::string_view(present(text)));
    }
    static int calcStringBufferSize(const std::string& text) { return calcStringBufferSize(std::string_view(text)); }
    static int calcStringBufferSize(const char* text) { return calcStringBufferSize(std::string_view(text)); }

private:
    static const std::string& present(const std::optional<std::string>& text); // base::NullReference
    uint8_t* room(int width); // moves on; null where fewer bytes are left
    void put(uint64_t value, int width);
    uint64_t take(int width);
    [[noreturn]] static void outOfRange();

    ByteArray buffer_;
    int offset_ = 0;
};

// A record that travels as one array.
class Serializable {
public:
    virtual ~Serializable() = default;
    virtual ByteArray pack() = 0;
    virtual void unpack(const ByteArray& buffer, int startOffset) = 0;
};

}
