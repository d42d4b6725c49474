/*
 * Reads numbers, texts and the header of a compiled script out of raw bytes, and names commands
 * and types for display. The number readers and toUTF8 go through ByteToValue::read, which checks
 * bounds and throws. The header functions look for the magic number first and answer false or -1
 * without it, but data that breaks off behind it still ends in the exception.
 */
#include "script/runtime/ByteCode.h"
#include <algorithm>
#include <bit>
#include <cstring>

namespace Fennic {

template <typename T>
T ByteToValue::read(base::ByteView bytes, size_t at, Endian endian) {
    // Tested in two parts because bytes.size() - at would wrap round to a huge number if `at` lay
    // beyond the end.
    if (at > bytes.size() || bytes.size() - at < sizeof(T)) throw std::out_of_range("the data ends too early");
    uint8_t raw[sizeof(T)];
    std::copy_n(bytes.begin() + static_cast<std::ptrdiff_t>(at), sizeof(T), raw);
    if (endian == EndianBig) std::reverse(std::begin(raw), std::end(raw));
    T value;
    std::memcpy(&value, raw, sizeof(T));
    return value;
}
// The header only declares the template, so each type its inline readers use needs an
// instantiation here, or linking fails.
template int16_t ByteToValue::read(base::ByteView, size_t, Endian);
template uint16_t ByteToValue::read(base::ByteView, size_t, Endian);
template int32_t ByteToValue::read(base::ByteView, size_t, Endian);
template uint32_t ByteToValue::read(base::ByteView, size_t, Endian);
template int64_t ByteToValue::read(base::ByteView, size_t, Endian);
template uint64_t ByteToValue::read(base::ByteView, size_t, Endian);
template float ByteToValue::read(base::ByteView, size_t, Endian);
template double ByteToValue::read(base::ByteView, size_t, Endian);

std::string ByteToValue::toUTF8(base::ByteView bytes, size_t at) {
    size_t length = toUShort(bytes, at, EndianLittle);
    // toUShort has proved that at + 2 fits, so this can't wrap: of 10 bytes with `at` 3, a length
    // up to 5 passes.
    if (bytes.size() - at - 2 < length) throw std::out_of_range("the data ends too early");
    return std::string(base::textOf(bytes.subspan(at + 2, length)));
}

const char* getCommandName(Command command) {
    static constexpr const char* names[] = {"unknown", "push",  "pop",     "push_arg", "assign", "return", "add",
                                            "sub",     "mult",  "div",     "cat",      "eq",     "neq",    "ll",
                                            "le",      "gl",    "ge",      "if",       "call",   "ret",    "exit",
                                            "jump",    "label", "message", "unless",   "jumpto"};
    return command < Command::Max ? names[static_cast<int>(command)] : names[0];
}

const char* typeName(uint8_t type) {
    static constexpr const char* names[] = {"TypeNull", "TypeInt", "TypeFloat", "TypeStrPtr", "TypeObj"};
    return type <= TypeObj ? names[type] : "unknown";
}

bool ScriptDataHeaderBase::isCorrect(base::ByteView byteData, size_t offset) {
    return offset + 4 <= byteData.size() &&
           ByteToValue::toInt32(byteData, offset, ByteToValue::EndianLittle) == MAGIC_NUMBER;
}

int32_t ScriptDataHeaderBase::getSize(base::ByteView byteData, size_t offset) {
    return isCorrect(byteData, offset) ? ByteToValue::toInt32(byteData, offset + 4, ByteToValue::EndianLittle) : -1;
}

int32_t ScriptDataHeaderBase::getVersion(base::ByteView byteData, size_t offset) {
    return isCorrect(byteData, offset) ? ByteToValue::toInt32(byteData, offset + 8, ByteToValue::EndianLittle) : -1;
}

bool ScriptDataHeaderBase::toHeader(base::ByteView byteData, size_t offset) {
    if (!isCorrect(byteData, offset)) return false;
    magic = MAGIC_NUMBER;
    size = getSize(byteData, offset);
    version = getVersion(byteData, offset);
    return true;
}

bool ScriptDataHeader::toHeader(base::ByteView byteData, size_t offset) {
    if (!ScriptDataHeaderBase::toHeader(byteData, offset)) return false;
    size_t at = offset + ScriptDataHeaderBase::Size;
    // Nine pairs of 8 bytes behind the 12 of the base make the 84 of Size. The order in eachTable
    // decides which pair goes to which table.
    eachTable([&](Table& table) {
        table.offset = ByteToValue::toInt32(byteData, at, ByteToValue::EndianLittle);
        table.num = ByteToValue::toInt32(byteData, at + 4, ByteToValue::EndianLittle);
        at += 8;
    });
    return true;
}

}
