/*
 * Turns a MessagePack document into the flat arrays of a PrmTbl in one pass, and holds the getters
 * too rare or too long for the header. prmTblSetup moves the bytes into the table and runs a
 * Reader, which descends from the root, checks each length against the end and writes one cell per
 * value. Texts, raw data and wide integers stay in the bytes, and their cells are offsets, so the
 * bytes must not change afterwards. Broken, thrown at the first bad byte, becomes a null handle.
 */
#include "platform/PrmTbl.h"
#include <atomic>
#include <cmath>
#include <cstring>
#include <limits>
#include <span>

namespace Hvc::AppPlugin {

namespace {

// Bounds the recursion of value(). The root map has depth 0, so the innermost container allowed
// has depth 63.
constexpr int DepthMax = 64;
struct Broken {};

// Lays a MessagePack document out as cells.
class Reader {
public:
    // The bytes must already be in the table and stay put: the three pointers run through its
    // buffer.
    explicit Reader(PrmTbl& table)
        : table_(table), start_(table.bytes.data()), at_(start_), end_(start_ + table.bytes.size()) {
        // A first guess to save regrowth, not a limit.
        table.cells.reserve(table.bytes.size() / 8);
    }

    void read() {
        table_.root = value(0);
        if (!PrmTbl::is(table_.root, PrmTbl::Map) || at_ != end_) throw Broken();
    }

private:
    // Reads one value by its lead byte and returns its cell. Small values are packed into the lead
    // itself: 0x05 is the integer 5, 0x82 a map of two entries, 0xA3 a text of three bytes.
    // `start` keeps the lead's position, because text and wide cells point at the lead, from which
    // their length or sign is read again later.
    uint64_t value(int depth) {
        const uint8_t* start = at_;
        auto lead = number<uint8_t>();
        if (lead < 0x80) return PrmTbl::make(PrmTbl::Integer, lead);
        if (lead < 0x90) return map(lead & 0xF, depth);
        if (lead < 0xA0) return array(lead & 0xF, depth);
        if (lead < 0xC0) return skip(PrmTbl::Text, start, lead & 0x1F);
        // The lead is the number itself: 0xFF is -1.
        if (lead >= 0xE0) return integer(static_cast<int8_t>(lead));
        switch (lead) {
        case 0xC0: return PrmTbl::make(PrmTbl::Nil, 0);
        case 0xC2: return PrmTbl::make(PrmTbl::Boolean, 0);
        case 0xC3: return PrmTbl::make(PrmTbl::Boolean, 1);
        case 0xC4: return skip(PrmTbl::Raw, start, number<uint8_t>());
        case 0xC5: return skip(PrmTbl::Raw, start, number<uint16_t>());
        case 0xC6: return skip(PrmTbl::Raw, start, number<uint32_t>());
        case 0xCA: return real(std::bit_cast<float>(number<uint32_t>()));
        case 0xCB: return real(std::bit_cast<double>(number<uint64_t>()));
        case 0xCC: return integer(number<uint8_t>());
        case 0xCD: return integer(number<uint16_t>());
        case 0xCE: return integer(number<uint32_t>());
        case 0xD0: return integer(number<int8_t>());
        case 0xD1: return integer(number<int16_t>());
        case 0xD2: return integer(number<int32_t>());
        case 0xCF: {
            auto n = number<uint64_t>();
            // Bit 47 is the sign of an Integer cell, so only numbers below 2^47 fit. 2^47 itself
            // would be read back as -2^47 and goes to Wide.
            return n >> 47 ? PrmTbl::make(PrmTbl::Wide, start - start_) : PrmTbl::make(PrmTbl::Integer, n);
        }
        case 0xD3: {
            auto n = number<int64_t>();
            // The shift there and back repeats the sign extension of prmTblNumber: -1 survives it
            // and stays an Integer, 2^47 does not.
            return n << 16 >> 16 == n ? integer(n) : PrmTbl::make(PrmTbl::Wide, start - start_);
        }
        case 0xD9: return skip(PrmTbl::Text, start, number<uint8_t>());
        case 0xDA: return skip(PrmTbl::Text, start, number<uint16_t>());
        case 0xDB: return skip(PrmTbl::Text, start, number<uint32_t>());
        case 0xDC: return array(number<uint16_t>(), depth);
        case 0xDD: return array(number<uint32_t>(), depth);
        case 0xDE: return map(number<uint16_t>(), depth);
        case 0xDF: return map(number<uint32_t>(), depth);
        default: throw Broken(); // 0xC1, and the kinds that applications define
        }
    }

    // Nearly all names are hashes of 32 bits.
    uint64_t name(int depth) {
        // A shortcut with the same result as value(). It needs five bytes, the lead and four of
        // the number; with fewer left, value() decides whether the key is whole.
        if (end_ - at_ < 5 || *at_ != 0xCE) return value(depth);
        ++at_;
        return integer(number<uint32_t>());
    }

    template <class T>
    T number() {
        if (end_ - at_ < static_cast<ptrdiff_t>(sizeof(T))) throw Broken();
        std::make_unsigned_t<T> n;
        // Copied, since the number may lie at any address. The file has the high byte first: 01 02
        // loads as 0x0201 on a little-endian machine, and the swap gives 0x0102.
        std::memcpy(&n, at_, sizeof n);
        at_ += sizeof n;
        if constexpr (sizeof n == 2) n = __builtin_bswap16(n);
        if constexpr (sizeof n == 4) n = __builtin_bswap32(n);
        if constexpr (sizeof n == 8) n = __builtin_bswap64(n);
        return static_cast<T>(n);
    }

    static uint64_t integer(int64_t n) { return PrmTbl::make(PrmTbl::Integer, static_cast<uint64_t>(n)); }

    static uint64_t real(double d) {
        // A negative NaN could have the same upper bits as a tag, so each NaN becomes the positive
        // quiet one. Negative infinity, 0xFFF0 on top, lies below the tags and may stay.
        return std::bit_cast<uint64_t>(std::isnan(d) ? std::numeric_limits<double>::quiet_NaN() : d);
    }

    uint64_t skip(PrmTbl::Tag tag, const uint8_t* start, uint32_t size) {
        // The only check that a text lies within the file; text() and longText() rely on it.
        if (end_ - at_ < static_cast<ptrdiff_t>(size)) throw Broken();
        at_ += size;
        return PrmTbl::make(tag, start - start_);
    }

    // Makes room for `count` values of at least `size` bytes in the file.
    size_t room(uint64_t count, int size, int depth) {
        // Refuses a false count before memory is taken for it. A map of 10 entries needs 20 bytes
        // at least: with 19 left, 19 / 2 = 9 is less than 10.
        if (depth >= DepthMax || static_cast<uint64_t>(end_ - at_) / size < count) throw Broken();
        size_t place = table_.cells.size();
        // The extra cell in front holds an array's count or a map's index into `columns`.
        table_.cells.resize(place + 1 + count);
        return place;
    }

    uint64_t array(uint32_t count, int depth) {
        size_t place = room(count, 1, depth);
        table_.cells[place] = count;
        for (uint32_t i = 1; i <= count; ++i) {
            uint64_t element = value(depth + 1);
            // Stored by index after the element is read, since an array or map inside it can grow
            // `cells` and move it.
            table_.cells[place + i] = element;
        }
        return PrmTbl::make(PrmTbl::Array, place);
    }

    uint64_t map(uint32_t count, int depth) {
        size_t place = room(count, 2, depth);
        // Most rows have the columns of the row before. Only where a key differs are the keys collected.
        uint32_t before = last_;
        bool isSame = before < table_.columns.size() && table_.columns[before].count == count;
        size_t firstKey = keys_.size(); // keys of maps inside come and go behind these
        for (uint32_t i = 0; i < count; ++i) {
            uint64_t key = name(depth + 1);
            if (isSame) {
                // Taken anew for each key: a map inside the last value may have grown `keys` and
                // moved it.
                auto known = table_.keys.begin() + table_.columns[before].firstKey;
                if (key != known[i]) {
                    isSame = false;
                    // Catches up on the keys that matched so far. After a row a, b, c, the row a,
                    // b, d copies a and b here, and d is added below. Text keys differ at this
                    // point by their offsets alone; columns() then compares their contents.
                    keys_.insert(keys_.end(), known, known + i);
                }
            }
            if (!isSame) keys_.push_back(key);
            uint64_t element = value(depth + 1);
            table_.cells[place + 1 + i] = element;
        }
        table_.cells[place] = last_ = isSame ? before : columns(std::span(keys_).subspan(firstKey));
        keys_.resize(firstKey);
        return PrmTbl::make(PrmTbl::Map, place);
    }

    uint32_t columns(std::span<const uint64_t> keys) {
        // Each step depends on the one before, so the order of the keys counts. Equal sums only
        // make a candidate; same() decides.
        uint64_t sum = keys.size();
        for (uint64_t key : keys) sum = (sum ^ hash(key).value) * 0x9E3779B97F4A7C15;
        auto [first, end] = known_.equal_range(sum);
        for (; first != end; ++first) {
            if (same(keys, first->second)) return first->second;
        }
        auto made = static_cast<uint32_t>(table_.columns.size());
        known_.emplace(sum, made);

        // A power of two, so that a mask can wrap the search, and always larger than the key
        // count, so that find() meets an empty slot and ends. Four keys give 4 + 2 + 1 = 7 and so
        // 8 slots; an empty map gets one.
        uint32_t size = std::bit_ceil(static_cast<uint32_t>(keys.size() + keys.size() / 2 + 1));
        auto firstSlot = static_cast<uint32_t>(table_.slots.size());
        table_.slots.resize(firstSlot + size);
        table_.columns.push_back(
            {static_cast<uint32_t>(keys.size()), static_cast<uint32_t>(table_.keys.size()), firstSlot, size - 1});
        table_.keys.insert(table_.keys.end(), keys.begin(), keys.end());
        for (uint32_t i = 0; i < keys.size(); ++i) {
            // Other keys, such as negative numbers, cannot be looked up, but the map iterator
            // still gives them.
            if (!isName(keys[i])) continue;
            base::Hash key = hash(keys[i]);
            uint32_t at = key.value & (size - 1);
            // Must walk just as find() does, or a key would not be met again. A text key and an
            // integer equal to its hash count as the same name.
            while (table_.slots[firstSlot + at].place && table_.slots[firstSlot + at].hash != key.value) {
                at = (at + 1) & (size - 1);
            }
            PrmTbl::Slot& slot = table_.slots[firstSlot + at];
            if (slot.place == 0) slot = {key.value, i + 1}; // of equal keys the first counts
        }
        return made;
    }

    bool same(std::span<const uint64_t> keys, uint32_t columns) {
        const PrmTbl::Columns& known = table_.columns[columns];
        if (known.count != keys.size()) return false;
        for (uint32_t i = 0; i < known.count; ++i) {
            uint64_t a = keys[i], b = table_.keys[known.firstKey + i];
            // Equal cells are equal keys. Of those that differ, only texts can still match, as
            // their cells are offsets. Two wide integers of equal value do not match here, which
            // costs just a second Columns entry.
            if (a == b) continue;
            if (!PrmTbl::is(a, PrmTbl::Text) || !PrmTbl::is(b, PrmTbl::Text) || table_.text(a) != table_.text(b)) {
                return false;
            }
        }
        return true;
    }

    // Names are stored as their hashes; maps inside a cell keep theirs as texts.
    static bool isName(uint64_t key) {
        // Negative integers fail this test, as their 48 bits begin with ones: -1 is
        // 0xFFFFFFFFFFFF.
        return PrmTbl::is(key, PrmTbl::Text) || (PrmTbl::is(key, PrmTbl::Integer) && PrmTbl::place(key) <= 0xFFFFFFFF);
    }
    base::Hash hash(uint64_t key) {
        if (PrmTbl::is(key, PrmTbl::Text)) return base::hashName(table_.text(key));
        return {static_cast<uint32_t>(key)};
    }

    PrmTbl& table_;
    const uint8_t *start_, *at_, *end_;
    std::vector<uint64_t> keys_;
    // From the sum in columns() to an index in `columns`; several may share a sum.
    std::unordered_multimap<uint64_t, uint32_t> known_;
    uint32_t last_ = 0;
};

}

// `p` points at the lead byte, followed by a length of one, two or four bytes, so the content
// starts at 2, 3 or 5. Nothing is checked against the end, as the Reader has done that.
std::string_view PrmTbl::longText(const uint8_t* p) {
    auto text = [p](int start, uint32_t size) {
        return std::string_view(reinterpret_cast<const char*>(p) + start, size);
    };
    switch (p[0]) {
    case 0xC4:
    case 0xD9: return text(2, p[1]);
    case 0xC5:
    case 0xDA: return text(3, p[1] << 8 | p[2]);
    default: return text(5, static_cast<uint32_t>(p[1]) << 24 | p[2] << 16 | p[3] << 8 | p[4]);
    }
}

// Takes only a Wide cell. The eight bytes after the lead are put together high byte first, and the
// lead tells whether the caller must read them as unsigned.
int64_t PrmTbl::wide(uint64_t cell, bool& isUnsigned) const {
    const uint8_t* p = bytes.data() + place(cell);
    uint64_t n = 0;
    for (int i = 1; i <= 8; ++i) n = n << 8 | p[i];
    isUnsigned = p[0] == 0xCF;
    return static_cast<int64_t>(n);
}

PrmTblHandle prmTblSetup(base::Bytes bytes) {
    // Atomic, because files may be set up on several threads. A rejected file uses up a number
    // too.
    static std::atomic<uint32_t> last = 0;
    auto table = std::make_unique<PrmTbl>();
    table->serial = ++last;
    table->bytes = std::move(bytes);
    try {
        Reader(*table).read();
    } catch (const Broken&) {
        return nullptr;
    }
    // The handle takes over the object and counts as its first user.
    return table.release();
}

double prmTblWideNumber(PrmTblValue value) {
    // prmTblNumber() also ends here for texts, nil, arrays and other kinds without a number, which
    // gives their 0.
    if (!PrmTbl::is(value.cell, PrmTbl::Wide)) return 0;
    bool isUnsigned;
    int64_t n = value.table->wide(value.cell, isUnsigned);
    // An unsigned number of 2^63 or more would come out negative without the inner cast. Beyond
    // 2^53 a double may round.
    return isUnsigned ? static_cast<double>(static_cast<uint64_t>(n)) : static_cast<double>(n);
}

PrmTblType prmTblType(PrmTblValue value) {
    // Needed first: a missing value has cell 0, which would otherwise count as the double 0.0.
    if (!value) return NIL;
    switch (value.cell >> 48) {
    case PrmTbl::Nil: return NIL;
    case PrmTbl::Boolean: return BOOLEAN;
    case PrmTbl::Integer:
    case PrmTbl::Wide: return prmTblNumber(value) < 0 ? NEGATIVE_INTEGER : POSITIVE_INTEGER;
    case PrmTbl::Text: return STRING;
    case PrmTbl::Raw: return RAW;
    case PrmTbl::Array: return ARRAY;
    case PrmTbl::Map: return MAP;
    // Whatever lies below the tags is a plain double.
    default: return DOUBLE;
    }
}

std::string_view prmTblKeys(const PrmTblHandle& handle) {
    PrmTblValue size = prmTblTable(handle, base::LiteralHash("keysBufferSize"));
    std::string_view list = prmTblStr(prmTblTable(handle, base::LiteralHash("keys")));
    // The list counts only if its length is the one the file states. With both entries missing, 0
    // equals 0 and the result is empty as well.
    return prmTblNumber(size) == static_cast<double>(list.size()) ? list : std::string_view();
}

}
