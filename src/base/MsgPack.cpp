/*
 * Turns a tree of Values into MessagePack bytes and back. Writer walks the tree depth first and
 * appends to one buffer, a format byte or a length always ahead of its data. Reader gives the
 * input bytes to a ValueTree and fills that tree's nodes by recursion; texts and bytes are
 * recorded there as an offset and a length. Its pointers run through the tree's own buffer, so
 * from() has to set them anew after a text was added to the tree. Each announced length goes
 * through fits() before room is reserved or input is stepped over.
 */
#include "base/MsgPack.h"
#include "base/ValueTree.h"

using base::Bytes;
using base::Value;
using base::ValueTree;
using Kind = Value::Kind;

namespace MsgPack {
namespace {

// Borrows the buffer and only appends to it. When write() throws inside a list or a map, the bytes
// appended before that stay in the buffer.
class Writer {
public:
    explicit Writer(Bytes& out) : out_(out) {}

    void write(const Value& value) {
        switch (value.kind()) {
        case Kind::Null: return byte(0xC0);
        case Kind::Bool: return byte(value.asBool() ? 0xC3 : 0xC2);
        case Kind::Int8:
        case Kind::Int16:
        case Kind::Int32:
        case Kind::Int64: return signedInteger(value.asInt64());
        case Kind::UInt8:
        case Kind::UInt16:
        case Kind::UInt32:
        case Kind::UInt64: return unsignedInteger(value.asUInt64());
        case Kind::Float: return bigEndian(0xCA, std::bit_cast<uint32_t>(value.asFloat()));
        case Kind::Double: return bigEndian(0xCB, std::bit_cast<uint64_t>(value.asDouble()));
        case Kind::Text: return raw(value.asText());
        case Kind::Bytes: return raw(value.asBytes());
        case Kind::List:
            length(value.size(), 0x90, 15, 0xDC);
            for (const Value& element : value.asList()) write(element);
            return;
        case Kind::Map:
            length(value.size(), 0x80, 15, 0xDE);
            for (auto [key, its] : value.asMap()) {
                // A key that isn't text has only its hash, which goes out as an unsigned integer;
                // Unpack takes integer keys as hashes again.
                if (key.isText())
                    raw(key.text());
                else
                    unsignedInteger(key.hash().value);
                write(its);
            }
            return;
        case Kind::Extension:
        case Kind::Object: break;
        }
        throw base::WrongKind("a value of this kind has no form in MessagePack");
    }

private:
    void byte(int value) { out_.push_back(static_cast<uint8_t>(value)); }
    // Appends the format and the value in one go, highest byte first. For the 16-bit value 0x0102
    // the shifts are 8 and 0, which gives 01 02 whatever the byte order of the machine.
    template <class T>
    void bigEndian(int format, T value) {
        uint8_t bytes[1 + sizeof(T)] = {static_cast<uint8_t>(format)};
        for (size_t i = 0; i < sizeof(T); ++i) bytes[1 + i] = static_cast<uint8_t>(value >> 8 * (sizeof(T) - 1 - i));
        out_.insert(out_.end(), bytes, bytes + sizeof bytes);
    }
    // Takes the first signed form that survives the narrowing. -32 to 127 are their own format
    // byte, so -1 is FF. -33 becomes D0 DF, and 200 becomes D1 00 C8, because in one signed byte
    // it would turn into -56.
    void signedInteger(int64_t value) {
        if (value >= -32 && value <= 127)
            byte(static_cast<int>(value));
        else if (value == static_cast<int8_t>(value))
            bigEndian(0xD0, static_cast<uint8_t>(value));
        else if (value == static_cast<int16_t>(value))
            bigEndian(0xD1, static_cast<uint16_t>(value));
        else if (value == static_cast<int32_t>(value))
            bigEndian(0xD2, static_cast<uint32_t>(value));
        else
            bigEndian(0xD3, static_cast<uint64_t>(value));
    }
    void unsignedInteger(uint64_t value) {
        if (value <= 127)
            byte(static_cast<int>(value));
        else if (value <= 0xFF)
            bigEndian(0xCC, static_cast<uint8_t>(value));
        else if (value <= 0xFFFF)
            bigEndian(0xCD, static_cast<uint16_t>(value));
        else if (value <= 0xFFFFFFFF)
            bigEndian(0xCE, static_cast<uint32_t>(value));
        else
            bigEndian(0xCF, value);
    }
    // `wide` is the format with a 16-bit length, and the one after it has 32 bits. A list of 15
    // begins with 9F, one of 16 with DC 00 10, one of 70000 with DD 00 01 11 70.
    void length(size_t size, int fix, size_t most, int wide) {
        if (size <= most)
            byte(fix + static_cast<int>(size));
        else if (size <= 0xFFFF)
            bigEndian(wide, static_cast<uint16_t>(size));
        else
            bigEndian(wide + 1, static_cast<uint32_t>(size));
    }
    void raw(std::string_view text) { raw(base::bytesOf(text)); }
    // Knows no 8-bit length, so 32 bytes already begin with DA 00 20. Nothing is added at the end
    // of a text: Unpack would cut off its last byte, so what is packed here is for
    // UnpackHashtable.
    void raw(base::ByteView bytes) {
        length(bytes.size(), 0xA0, 31, 0xDA);
        out_.insert(out_.end(), bytes.begin(), bytes.end());
    }

    Bytes& out_;
};

class Reader {
public:
    Reader(Bytes bytes, bool keepsKeys) : tree_(std::move(bytes)), keepsKeys_(keepsKeys) { from(0); }

    // The root's steps are reserved before anything is read, since value() fills a node that
    // exists already. `end` counts from the start of the input.
    Value read(size_t* end) {
        uint32_t root = tree_.reserve(ValueTree::valueSteps);
        value(root, 0);
        if (end) *end = offset(at_);
        return tree_.end(root);
    }

private:
    static constexpr int deepest = 64;

    [[noreturn]] static void fail(const char* what) { throw base::FormatError(what); }

    void from(size_t offset) {
        begin_ = reinterpret_cast<const uint8_t*>(tree_.received());
        at_ = begin_ + offset;
        end_ = begin_ + tree_.receivedSize();
    }
    uint32_t offset(const uint8_t* at) const { return static_cast<uint32_t>(at - begin_); }
    uint8_t byte() {
        if (at_ == end_) fail("MessagePack: the input ends where a value is due");
        return *at_++;
    }
    // Checks the rest of the input before it copies. memcpy is used because a number may stand at
    // any address; the swap turns the wire's order into that of a little-endian machine: 01 00
    // becomes 256.
    template <class T>
    T number() {
        if (static_cast<size_t>(end_ - at_) < sizeof(T)) fail("MessagePack: the input ends inside a number");
        T value;
        std::memcpy(&value, at_, sizeof value);
        at_ += sizeof value;
        if constexpr (sizeof(T) == 2)
            return __builtin_bswap16(value);
        else if constexpr (sizeof(T) == 4)
            return __builtin_bswap32(value);
        else if constexpr (sizeof(T) == 8)
            return __builtin_bswap64(value);
        else
            return value;
    }
    // What is still to come holds at least a byte for each value that lists and maps around have announced.
    void fits(uint64_t bytes) const {
        // In 93 A2 61 62 01 a list announces three values. At the text, 2 bytes of its own and 2
        // values still owed make 4, but only 3 bytes are left, so it fails there. The sum can't
        // overflow, as owed_ only grows by what has passed this check.
        if (bytes + owed_ > static_cast<uint64_t>(end_ - at_)) fail("MessagePack: a length is beyond the input");
    }

    // The order of the range checks matters: the one for 0x90 relies on smaller formats being
    // gone, the one for 0xA0 on maps being gone too. So 85 is a map of five pairs and 92 a list of
    // two. What reaches the switch lies between C0 and DF.
    void value(uint32_t node, int depth) {
        uint8_t format = byte();
        if (format < 0x80) return integer(node, format);
        if (format >= 0xE0) return integer(node, static_cast<int8_t>(format));
        if (format >= 0xA0 && format < 0xC0) return text(node, format & 31);
        if (format < 0x90) return map(node, format & 15, depth);
        if (format < 0xA0) return list(node, format & 15, depth);
        switch (format) {
        case 0xC0: return tree_.scalar(node, Kind::Null, 0);
        case 0xC2: return tree_.scalar(node, Kind::Bool, 0);
        case 0xC3: return tree_.scalar(node, Kind::Bool, 1);
        case 0xC4: return bytes(node, number<uint8_t>());
        case 0xC5: return bytes(node, number<uint16_t>());
        case 0xC6: return bytes(node, number<uint32_t>());
        case 0xC7: return extension(node, number<uint8_t>());
        case 0xC8: return extension(node, number<uint16_t>());
        case 0xC9: return extension(node, number<uint32_t>());
        case 0xCA: return tree_.real(node, std::bit_cast<float>(number<uint32_t>()));
        case 0xCB: return tree_.real(node, std::bit_cast<double>(number<uint64_t>()));
        case 0xCC: return integer(node, number<uint8_t>());
        case 0xCD: return integer(node, number<uint16_t>());
        case 0xCE: return integer(node, number<uint32_t>());
        // The 64 bits stay as they are, so numbers from 2^63 on come out negative.
        case 0xCF: return integer(node, static_cast<int64_t>(number<uint64_t>()));
        // Narrowed to a signed type before it is widened, or D0 FF would be read as 255 instead of
        // -1.
        case 0xD0: return integer(node, static_cast<int8_t>(number<uint8_t>()));
        case 0xD1: return integer(node, static_cast<int16_t>(number<uint16_t>()));
        case 0xD2: return integer(node, static_cast<int32_t>(number<uint32_t>()));
        case 0xD3: return integer(node, static_cast<int64_t>(number<uint64_t>()));
        case 0xD4:
        case 0xD5:
        case 0xD6:
        case 0xD7:
        // The format itself tells the size: D4 to D8 stand for 1, 2, 4, 8 and 16 bytes, so D6
        // gives 1 << 2 = 4.
        case 0xD8: return extension(node, 1u << (format - 0xD4));
        case 0xD9: return text(node, number<uint8_t>());
        case 0xDA: return text(node, number<uint16_t>());
        case 0xDB: return text(node, number<uint32_t>());
        case 0xDC: return list(node, number<uint16_t>(), depth);
        case 0xDD: return list(node, number<uint32_t>(), depth);
        case 0xDE: return map(node, number<uint16_t>(), depth);
        case 0xDF: return map(node, number<uint32_t>(), depth);
        default: fail("MessagePack: no such format");
        }
    }

    void integer(uint32_t node, int64_t value) { tree_.scalar(node, Kind::Int64, value); }

    void text(uint32_t node, uint32_t size) {
        fits(size);
        // fits() has to come first, as this looks into the data.
        bool packed = size >= 3 && at_[0] == 0x78 && at_[1] == 0x9C; // a zlib stream, written where bytes had no format
        uint32_t kept = size;
        // The last byte is dropped without a look at its value: A3 61 62 00 gives "ab". A packed
        // stream keeps all its bytes. Either way at_ moves on by the full size.
        if (keepsKeys_ && !packed) {
            if (size == 0) fail("MessagePack: a text without its last byte");
            --kept;
        }
        tree_.reach(node, packed ? Kind::Bytes : Kind::Text, offset(at_), kept);
        at_ += size;
    }
    void bytes(uint32_t node, uint32_t size) {
        fits(size);
        tree_.reach(node, Kind::Bytes, offset(at_), size);
        at_ += size;
    }
    void extension(uint32_t node, uint32_t size) {
        // Added in 64 bits, because the largest 32-bit size plus one would wrap to 0 and pass the
        // check.
        fits(uint64_t{size} + 1);
        tree_.reach(node, Kind::Extension, offset(at_), size); // the type's byte stands before the data
        at_ += uint64_t{size} + 1;
    }

    void list(uint32_t node, uint32_t count, int depth) {
        // The root has depth 0, so 64 lists or maps may lie in each other and the next one fails.
        // This bounds the recursion.
        if (depth == deepest) fail("MessagePack: nested too deep");
        fits(count);
        owed_ += count;
        // Reserved only after fits(), so a few bytes of input can't ask for billions of elements.
        // The elements lie side by side, valueSteps apart.
        uint32_t first = tree_.reserveList(count);
        tree_.reach(node, Kind::List, first, count);
        for (uint32_t i = 0; i < count; ++i) {
            // Taken off before the value is read, because from here on its own bytes are checked
            // instead.
            --owed_;
            value(first + i * ValueTree::valueSteps, depth + 1);
        }
    }
    void map(uint32_t node, uint32_t count, int depth) {
        if (depth == deepest) fail("MessagePack: nested too deep");
        // A pair owes two bytes at least, one for its key and one for its value. In 32 bits, a
        // count of 0x80000000 would double to 0.
        fits(uint64_t{count} * 2);
        owed_ += uint64_t{count} * 2;
        uint32_t first = tree_.reserveMap(count);
        tree_.reach(node, Kind::Map, first, count);
        for (uint32_t i = 0; i < count; ++i) {
            --owed_;
            uint32_t its = key(first + i * ValueTree::entrySteps);
            --owed_;
            value(its, depth + 1);
        }
        // Can only be told once all keys are in. Without keepsKeys_ the number 5 and the text "5"
        // become the same key text.
        if (tree_.closeMap(first, count) != count) throw base::DuplicateKey("MessagePack: a map has a key twice");
    }

    // Fills in the key of an entry and returns the node for its value, which map() reads next.
    uint32_t key(uint32_t entry) {
        uint8_t format = byte();
        if (format >= 0xA0 && format < 0xC0) return textKey(entry, format & 31);
        // Signed keys are brought to 32 bits without a sign: FF, which is -1, becomes 4294967295.
        // Keys from 0 to 127 stay what they are.
        if (format < 0x80 || format >= 0xE0)
            return numberKey(entry, static_cast<uint32_t>(static_cast<int8_t>(format)));
        switch (format) {
        case 0xD9: return textKey(entry, number<uint8_t>());
        case 0xDA: return textKey(entry, number<uint16_t>());
        case 0xDB: return textKey(entry, number<uint32_t>());
        case 0xCC: return numberKey(entry, number<uint8_t>());
        case 0xCD: return numberKey(entry, number<uint16_t>());
        case 0xCE: return numberKey(entry, number<uint32_t>());
        case 0xCF: return numberKey(entry, number<uint64_t>());
        case 0xD0: return numberKey(entry, static_cast<uint32_t>(static_cast<int8_t>(number<uint8_t>())));
        case 0xD1: return numberKey(entry, static_cast<uint32_t>(static_cast<int16_t>(number<uint16_t>())));
        case 0xD2: return numberKey(entry, number<uint32_t>());
        case 0xD3: return numberKey(entry, static_cast<uint32_t>(number<uint64_t>()));
        case 0xC0: throw base::NullArgument("MessagePack: a key is nil");
        default: fail("MessagePack: a key is neither text nor integer");
        }
    }
    uint32_t textKey(uint32_t entry, uint32_t size) {
        fits(size);
        // Without a byte of its own, the look at at_[-1] below would hit the format or the length.
        if (size == 0) fail("MessagePack: a key has no bytes");
        const uint8_t* text = at_;
        at_ += size;
        // One zero at the end is left out, in both modes: A3 61 62 00 and A2 61 62 both give the
        // key "ab".
        return tree_.key(entry, offset(text), size - (at_[-1] == 0));
    }
    uint32_t numberKey(uint32_t entry, uint64_t number) {
        if (keepsKeys_) {
            if (number > 0xFFFFFFFF) fail("MessagePack: a key is no 32-bit hash");
            return tree_.key(entry, static_cast<uint32_t>(number), ValueTree::hashKey);
        }
        // The digits aren't in the input, so they are added to the tree. The position is kept as
        // an offset meanwhile and the pointers are made again from it, so they hold even if the
        // buffer has moved.
        std::string digits = std::to_string(number);
        size_t here = offset(at_);
        uint32_t text = tree_.addText(digits);
        from(here);
        return tree_.key(entry, text, static_cast<uint32_t>(digits.size()));
    }

    ValueTree tree_;
    // Point into the buffer of tree_; begin_ <= at_ <= end_.
    const uint8_t *begin_, *at_, *end_;
    // Values and keys that open lists and maps have announced and that haven't been begun.
    uint64_t owed_ = 0;
    // Decides two things: integer keys stay hashes, and each text value loses its last byte.
    bool keepsKeys_;
};

}

void JsonTablePacker::Pack(Bytes& out, const Value& value) { Writer(out).write(value); }

Bytes JsonTablePacker::Pack(const Value& value) { return Pack(value, {}); }

Bytes JsonTablePacker::Pack(const Value& value, base::ByteView header) {
    Bytes out(header.begin(), header.end());
    Pack(out, value);
    return out;
}

Value JsonTablePacker::UnpackHashtable(Bytes bytes) { return Reader(std::move(bytes), false).read(nullptr); }

Value JsonTablePacker::UnpackHashtable(Bytes bytes, size_t& end) { return Reader(std::move(bytes), false).read(&end); }

Value JsonTablePacker::Unpack(Bytes bytes) { return Reader(std::move(bytes), true).read(nullptr); }

}
