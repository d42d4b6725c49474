#pragma once
#include "base/Bytes.h"
#include "base/Hash.h"
#include <stdexcept>

// The form of a compiled script: a header, eight tables and the instructions, all little-endian. Texts are UTF-8 with
// their length in front.
namespace Fennic {

// Numbers out of a byte array. Throws std::out_of_range instead of reading beyond it.
struct ByteToValue {
    enum Endian { EndianLittle, EndianBig };

    static int16_t toShort(base::ByteView bytes, size_t at, Endian e) { return read<int16_t>(bytes, at, e); }
    static uint16_t toUShort(base::ByteView bytes, size_t at, Endian e) { return read<uint16_t>(bytes, at, e); }
    static int32_t toInt32(base::ByteView bytes, size_t at, Endian e) { return read<int32_t>(bytes, at, e); }
    static uint32_t toUInt32(base::ByteView bytes, size_t at, Endian e) { return read<uint32_t>(bytes, at, e); }
    static int64_t toLong(base::ByteView bytes, size_t at, Endian e) { return read<int64_t>(bytes, at, e); }
    static uint64_t toULong(base::ByteView bytes, size_t at, Endian e) { return read<uint64_t>(bytes, at, e); }
    static float toFloat(base::ByteView bytes, size_t at, Endian e) { return read<float>(bytes, at, e); }
    static double toDouble(base::ByteView bytes, size_t at, Endian e) { return read<double>(bytes, at, e); }
    static std::string toUTF8(base::ByteView bytes, size_t at); // behind its length in two bytes

private:
    template <typename T>
    static T read(base::ByteView bytes, size_t at, Endian endian);
};

// Names of labels and scopes: the same sum as everywhere else.
struct CRC32 {
    static uint32_t compute(std::string_view text, uint32_t start) { return base::hashName(text, start).value; }
};

enum class Command : uint8_t {
    Null,
    Push,
    Pop,
    PushArg,
    Assign,
    Return,
    Add,
    Sub,
    Mult,
    Div,
    Cat,
    Eq,
    Neq,
    LL,
    LE,
    GL,
    GE,
    If,
    Call,
    Ret,
    Exit,
    Jump,
    Label,
    Message,
    Unless,
    JumpTo,
    Max
};
const char* getCommandName(Command command); // "unknown" for what is none

enum Type : uint8_t { TypeNull, TypeInt, TypeFloat, TypeStrPtr, TypeObj };
const char* typeName(uint8_t type);

// What an operand or a cell stands for.
enum Reference : uint8_t {
    REF_IMMEDIATE, // itself
    REF_REFER,     // a cell of the present call
    REF_ABS,       // a global variable, by the script's own numbering
    REF_CONST      // a constant of the game, likewise
};

struct ByteCode {
    static constexpr int Size = 11; // in a file
    Command command;
    Type type = TypeInt;
    uint8_t bRef = REF_IMMEDIATE;
    int64_t val = 0;
};

struct FunctionDefine {
    static constexpr int32_t outScriptFunctionBcc_g = -1;
    bool bInScript; // its body is in this script
    std::string name;
    int32_t bcc; // its first instruction
    uint8_t argc;
};

struct LineTableData {
    int16_t byteCodeIdx; // the first instruction of a line
    int16_t scriptLine;
};

struct ScriptDataHeaderBase {
    static constexpr int32_t MAGIC_NUMBER = 0x020A5F7E;
    static constexpr int Size = 12;
    int32_t magic = MAGIC_NUMBER, size = 0, version = 100;

    static bool isCorrect(base::ByteView byteData, size_t offset);
    static int32_t getSize(base::ByteView byteData, size_t offset);    // -1 where there is no script
    static int32_t getVersion(base::ByteView byteData, size_t offset); // likewise
    bool toHeader(base::ByteView byteData, size_t offset);
};

struct ScriptDataHeader : ScriptDataHeaderBase {
    static constexpr int Size = 84;
    struct Table {
        int32_t offset = 0, num = 0;
    };
    // `num` of the instructions and of the script's name counts bytes.
    Table constString, byteCode, function, import, globalValue, constValue, scriptName, scriptLine, jumpToBcc;

    template <typename F>
    void eachTable(F f) { // in the order of the header
        for (Table* table : {&constString, &byteCode, &function, &import, &globalValue, &constValue, &scriptName,
                             &scriptLine, &jumpToBcc})
            f(*table);
    }
    bool toHeader(base::ByteView byteData, size_t offset);
};

// A pointer to a text, as operands and cells hold it: its place, the linked script and the table that it is in.
struct StringPtr {
    enum TableType { Const, Reference, Message };
    static constexpr int64_t createStringPtr(int64_t tableType, int64_t ownerIdx, int32_t idx) {
        uint64_t high = idx < 0 ? 0xFFFFFFFF : static_cast<uint32_t>(ownerIdx | tableType << 16);
        return static_cast<int64_t>(high << 32 | static_cast<uint32_t>(idx));
    }
    static constexpr int32_t getStringIdx(int64_t p) { return static_cast<int32_t>(p); }
    static constexpr int getConstStringOwnerIdx(int64_t p) { return static_cast<int>(p >> 32 & 0xFF); }
    static constexpr int getTableType(int64_t p) { return static_cast<int>(p >> 48 & 0xFFFF); }
};

}
