#pragma once
#include "base/Bytes.h"
#include "base/Hash.h"
#include <bit>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The reader of table files. Setting a file up checks it whole and gives every value 8 bytes, so that a getter neither
// tests nor parses anything: a cell is one look into the columns of its row and one at the value.
namespace Hvc::AppPlugin {

enum PrmTblType { NIL, BOOLEAN, POSITIVE_INTEGER, NEGATIVE_INTEGER, DOUBLE, RAW, ARRAY, MAP, STRING };

// What several share who are all on one thread, so that counting them costs no lock. A file that is read on another
// thread comes over whole.
struct PrmTblShared {
    virtual ~PrmTblShared() = default;
    mutable int users = 0;
};
template <class T>
class PrmTblRef {
public:
    PrmTblRef(const T* object = nullptr) : object_(object) {
        if (object_) ++object_->users;
    }
    PrmTblRef(const PrmTblRef& other) : PrmTblRef(other.object_) {}
    PrmTblRef(PrmTblRef&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    PrmTblRef& operator=(PrmTblRef other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }
    ~PrmTblRef() {
        if (object_ && --object_->users == 0) delete object_;
    }
    const T* get() const { return object_; }
    const T* operator->() const { return object_; }
    explicit operator bool() const { return object_; }

private:
    const T* object_;
};

class PrmTbl;
using PrmTblHandle = PrmTblRef<PrmTbl>;

// A value in a table file, or none: the getters take both, and answer 0, false and "" for none and for a wrong kind.
struct PrmTblValue {
    const PrmTbl* table = nullptr; // who keeps a value keeps the handle too
    uint64_t cell = 0;
    explicit operator bool() const { return table; }
};

struct PrmTblKeyValue {
    PrmTblValue key, value;
};

class PrmTbl : public PrmTblShared {
public:
    // A cell is a double or, in the place of the negative NaNs, one of these in the upper 16 bits.
    enum Tag : uint64_t {
        Nil = 0xFFF8,
        Boolean, // 0 or 1
        Integer, // 48 bits
        Wide,    // offset of an integer of 64 bits in `bytes`
        Text,    // offset in `bytes`
        Raw,     // offset in `bytes`
        Array,   // place in `cells`: the count, then the elements
        Map      // place in `cells`: the columns' place in `columns`, then the values
    };
    static constexpr uint64_t make(Tag tag, uint64_t rest) { return tag << 48 | (rest & 0xFFFFFFFFFFFF); }
    static bool is(uint64_t cell, Tag tag) { return cell >> 48 == tag; }
    static size_t place(uint64_t cell) { return cell & 0xFFFFFFFFFFFF; }

    // The keys of a map. Maps with the same keys in the same order share them.
    struct Columns {
        uint32_t count;
        uint32_t firstKey;  // in `keys`
        uint32_t firstSlot; // in `slots`
        uint32_t mask;
    };
    struct Slot {
        uint32_t hash;
        uint32_t place; // 0: empty. Else the value's distance from the start of its map
    };

    const Columns& columnsOf(uint64_t map) const { return columns[cells[place(map)]]; }
    uint32_t find(const Columns& map, base::Hash key) const {
        for (uint32_t at = key.value & map.mask;; at = (at + 1) & map.mask) {
            const Slot& slot = slots[map.firstSlot + at];
            if (slot.place == 0 || slot.hash == key.value) return slot.place;
        }
    }
    std::string_view text(uint64_t cell) const {
        const uint8_t* start = bytes.data() + place(cell);
        if (*start < 0xC0) return {reinterpret_cast<const char*>(start) + 1, *start & 0x1Fu}; // most are short
        return longText(start);
    }
    int64_t wide(uint64_t cell, bool& isUnsigned) const;

    base::Bytes bytes;
    std::vector<uint64_t> cells, keys;
    std::vector<Columns> columns;
    std::vector<Slot> slots;
    uint64_t root = 0;
    uint32_t serial = 0; // no other file of this process has it

private:
    static std::string_view longText(const uint8_t* start);
};

// Null for bytes that are no table file: cut off, with something behind the end, or nested deeper than 64.
PrmTblHandle prmTblSetup(base::Bytes bytes);

inline PrmTblValue prmTblMap(PrmTblValue map, base::Hash key) {
    if (!map || !PrmTbl::is(map.cell, PrmTbl::Map)) return {};
    uint32_t place = map.table->find(map.table->columnsOf(map.cell), key);
    return place ? PrmTblValue{map.table, map.table->cells[PrmTbl::place(map.cell) + place]} : PrmTblValue{};
}
inline bool prmTblIsMapKeyExist(PrmTblValue map, base::Hash key) { return static_cast<bool>(prmTblMap(map, key)); }
inline int prmTblMapSize(PrmTblValue map) {
    return map && PrmTbl::is(map.cell, PrmTbl::Map) ? static_cast<int>(map.table->columnsOf(map.cell).count) : 0;
}

// The entries of a map in their order. 0 is the iterator behind the last one.
inline int prmTblBeginMapIterator(PrmTblValue map) { return prmTblMapSize(map) > 0; }
inline int prmTblIncMapIterator(PrmTblValue map, int it) { return it < prmTblMapSize(map) ? it + 1 : 0; }
inline PrmTblKeyValue prmTblGetMapIteratorKeyValue(PrmTblValue map, int it) {
    const PrmTbl& table = *map.table;
    return {{&table, table.keys[table.columnsOf(map.cell).firstKey + it - 1]},
            {&table, table.cells[PrmTbl::place(map.cell) + it]}};
}

inline PrmTblValue prmTblTable(const PrmTblHandle& handle, base::Hash name) {
    return handle ? prmTblMap({handle.get(), handle->root}, name) : PrmTblValue{};
}

inline int prmTblArraySize(PrmTblValue value) {
    return value && PrmTbl::is(value.cell, PrmTbl::Array)
               ? static_cast<int>(value.table->cells[PrmTbl::place(value.cell)])
               : 0;
}
inline PrmTblValue prmTblArray(PrmTblValue value, int index) {
    if (index < 0 || index >= prmTblArraySize(value)) return {};
    return {value.table, value.table->cells[PrmTbl::place(value.cell) + 1 + index]};
}

inline bool prmTblBoolean(PrmTblValue value) { return value.cell == PrmTbl::make(PrmTbl::Boolean, 1); }
double prmTblWideNumber(PrmTblValue value);
inline double prmTblNumber(PrmTblValue value) {
    if (value.cell >> 48 < PrmTbl::Nil) return std::bit_cast<double>(value.cell);
    if (PrmTbl::is(value.cell, PrmTbl::Integer))
        return static_cast<double>(static_cast<int64_t>(value.cell << 16) >> 16);
    return prmTblWideNumber(value);
}
inline std::string_view prmTblStr(PrmTblValue value) {
    bool isText = PrmTbl::is(value.cell, PrmTbl::Text) || PrmTbl::is(value.cell, PrmTbl::Raw);
    return value && isText ? value.table->text(value.cell) : std::string_view();
}
inline bool prmTblIsStr(PrmTblValue value) { return PrmTbl::is(value.cell, PrmTbl::Text); }
PrmTblType prmTblType(PrmTblValue value);

// The row keys as they are stored: a compressed list. Empty if the file has none.
std::string_view prmTblKeys(const PrmTblHandle& handle);
inline int prmTblKeysBufferSize(const PrmTblHandle& handle) { return static_cast<int>(prmTblKeys(handle).size()); }

}
