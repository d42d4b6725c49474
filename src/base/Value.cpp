/*
 * Builds, reads, compares and prints immutable boxed values, and turns the node memory that a
 * reader filled into one. A value with content points to a counted Block holding texts, nodes or
 * an object. The makers hand a fresh Block to a Value first and fill it afterwards, so that an
 * exception on the way frees it. ValueTree collects nodes whose values are borrowed from one
 * Block; closeMap checks the keys of a map, and end gives the Block to the root value. Maps made
 * either way go through the same key check and, where large, get the same hash index, which find
 * relies on.
 */
#include "base/Value.h"
#include "base/LargePages.h"
#include "base/ValueTree.h"
#include <cstdio>
#include <cstdlib>
#include <limits>
#include <ostream>

namespace base {

static_assert(sizeof(Value) == 16);

namespace {

// Indexed by the number of a Kind in wrongKind, so the order has to be that of the enum.
constexpr const char* kindNames[] = {"null",  "bool",   "int8",   "int16",  "int32",     "int64",
                                     "uint8", "uint16", "uint32", "uint64", "float",     "double",
                                     "text",  "bytes",  "list",   "map",    "extension", "object"};

// Sizes and offsets are kept in 32 bits. The greatest size let through is 4294967294, so a
// position plus one, as the map index stores it, still fits too.
uint32_t checkedSize(size_t size) {
    if (size > std::numeric_limits<uint32_t>::max() - 1) throw std::length_error("a value is too large");
    return static_cast<uint32_t>(size);
}

// malloc may answer null for 0 bytes, which would look like a failure. With at least one byte
// asked for, null means that memory ran out, and empty lists and maps have nodes as well.
void* allocate(size_t bytes) {
    void* memory = std::malloc(bytes ? bytes : 1);
    if (!memory) throw std::bad_alloc();
    return memory;
}

// The index of a large map lies directly behind its last entry. The product is taken in 64 bits
// because a count times the entry size can exceed 32.
uint32_t* indexOf(const void* firstEntry, uint32_t count) {
    return reinterpret_cast<uint32_t*>(static_cast<char*>(const_cast<void*>(firstEntry)) +
                                       uint64_t{count} * ValueTree::entrySteps * 8);
}

}

// The makers raise `lists` or `maps` with each element they build, so a Block left half filled by
// an exception destroys just what exists. The nodes come from malloc or realloc, hence free and
// explicit destructor calls.
Value::Block::~Block() {
    if (!nodes) return;
    for (uint32_t i = 0; i < lists; ++i) reinterpret_cast<Value*>(nodes)[i].~Value();
    for (uint32_t i = 0; i < maps; ++i) reinterpret_cast<Stored*>(nodes)[i].~Stored();
    std::free(nodes);
}

// A tag without an owner is a bare kind, below 32, so the comparison also tells whether there is
// anything to count. Relaxed order is enough: whoever copies already holds the Block through
// another value.
void Value::share() const {
    if (tag_ > borrowed) owner()->users.fetch_add(1, std::memory_order_relaxed);
}

// The caller has made sure that there is an owner and that this value isn't borrowed. Acquire and
// release order let the last user see what the others did before the Block is deleted.
void Value::release() {
    if (owner()->users.fetch_sub(1, std::memory_order_acq_rel) == 1) delete owner();
}

// --- making

Value::Value(std::string_view text) : Value() {
    uint32_t size = checkedSize(text.size());
    // A Block begins with one user, which the Value made next stands for without counting again.
    auto block = new Block;
    *this = Value(block, Kind::Text, 0, size);
    block->text = text;
    // Taken from the string in its final place: a short one may hold its letters inside the Block
    // itself.
    block->texts = block->text.data();
}

Value Value::bytes(ByteView bytes) {
    Value value(textOf(bytes));
    // Texts and bytes are stored alike, so changing the kind bits is enough; the owner's address
    // in the upper bits stays.
    value.tag_ = (value.tag_ & ~kindBits) | uintptr_t(Kind::Bytes);
    return value;
}

Value::Value(const Bytes& content) : Value(bytes(content)) {}

// The type goes as one byte in front of the data, while the size counts the data alone: 3 bytes of
// data make 4 stored ones and a size of 3. asExtension depends on this layout.
Value Value::extension(uint8_t type, ByteView data) {
    std::string whole(1, static_cast<char>(type));
    Value value(whole.append(textOf(data)));
    value.tag_ = (value.tag_ & ~kindBits) | uintptr_t(Kind::Extension);
    value.reach_.size = checkedSize(data.size());
    return value;
}

Value::Value(std::vector<Value> list) : Value() {
    uint32_t size = checkedSize(list.size());
    auto block = new Block;
    *this = Value(block, Kind::List, 0, size);
    // From here on the Block frees this memory. A borrowed value moved into it becomes a counted
    // one, so the list keeps alive whatever its elements point to.
    block->nodes = static_cast<char*>(allocate(list.size() * sizeof(Value)));
    for (Value& value : list) new (block->nodes + block->lists++ * sizeof(Value)) Value(std::move(value));
}

Value Value::list(std::initializer_list<Value> values) { return Value(std::vector<Value>(values)); }

// Joins the key texts into one string and lays the entries out in one piece, with room for the
// index behind them. The keys "name", "level" and "skills" get the offsets 0, 4 and 9 in a text of
// 15 bytes. Order is kept.
Value Value::makeMap(const Entry* entries, size_t count) {
    uint32_t size = checkedSize(count);
    auto block = new Block;
    Value map(block, Kind::Map, 0, size);
    size_t text = 0;
    for (size_t i = 0; i < count; ++i) text += entries[i].key.size_;
    // Offsets into the joined text have 32 bits, so the sum has to fit as well as each key. A hash
    // key adds 0 to it.
    checkedSize(text);
    block->text.reserve(text);
    block->nodes = static_cast<char*>(allocate(count * sizeof(Stored) + indexSlots(size) * sizeof(uint32_t)));
    for (size_t i = 0; i < count; ++i) {
        const Key& key = entries[i].key;
        auto at = static_cast<uint32_t>(block->text.size());
        Value value = entries[i].value; // never borrowed from here on
        if (key.isText()) block->text.append(key.text_, key.size_);
        // A hash key puts its number where a text key has its offset, and isHash in place of the
        // length; find and indexMap tell the two apart by that.
        new (block->nodes + i * sizeof(Stored))
            Stored{key.isText() ? at : key.hash_.value, key.isText() ? key.size_ : Stored::isHash, std::move(value)};
        // Raised after the entry is complete, so that the Block's destructor doesn't touch an
        // unbuilt one.
        ++block->maps;
    }
    block->texts = block->text.data();
    // indexMap answers `size` where no key comes twice. Otherwise the exception destroys `map` and
    // the Block with it.
    uint32_t twice = indexMap(block->texts, block->nodes, size);
    if (twice < size) throw DuplicateKey("a map has the key \"" + entries[twice].key.string() + "\" twice");
    return map;
}

Value Value::map(std::initializer_list<Entry> entries) { return makeMap(entries.begin(), entries.size()); }
Value Value::map(const std::vector<Entry>& entries) { return makeMap(entries.data(), entries.size()); }

Value::Value(const Map& map) : Value() {
    std::vector<Entry> entries;
    entries.reserve(map.size());
    // These keys point into the strings of `map`, which outlives the call to makeMap, where the
    // texts are copied.
    for (const auto& [key, value] : map) entries.push_back({key, value});
    *this = makeMap(entries.data(), entries.size());
}

// Replaces the value at the key's old place, or appends a new entry at the end. It copies the
// whole list of entries, so many changes in a row are cheaper through a Map. Throws WrongKind on
// anything but a map, null included.
Value Value::with(const Key& key, Value value) const {
    std::vector<Entry> entries;
    entries.reserve(size() + 1);
    bool there = false;
    for (auto [old, its] : asMap()) {
        bool same = old == key;
        there |= same;
        entries.push_back({old, same ? value : its});
    }
    if (!there) entries.push_back({key, std::move(value)});
    return map(entries);
}

// A key that isn't there is no error: the result is then a new map with the same entries.
Value Value::without(const Key& key) const {
    std::vector<Entry> entries;
    entries.reserve(size());
    for (auto [old, its] : asMap()) {
        if (!(old == key)) entries.push_back({old, its});
    }
    return map(entries);
}

Value Value::makeObject(std::shared_ptr<void> object, const std::type_info& type) {
    auto block = new Block;
    block->object = std::move(object);
    // A pointer is enough, since type_info objects live until the program ends.
    block->type = &type;
    return Value(block, Kind::Object, 0, 0);
}

// Compares the exact type it was put in as. A base class of it doesn't match, because a void
// pointer can't be converted to one correctly.
std::shared_ptr<void> Value::objectOf(const std::type_info& type) const {
    return isObject() && *owner()->type == type ? owner()->object : nullptr;
}

// --- reading

void Value::wrongKind(Kind wanted) const {
    throw WrongKind(std::string("a value is ") + kindNames[int(kind())] + ", not " + kindNames[int(wanted)]);
}

int Value::asInt() const {
    int64_t value = asInt64();
    // A UInt64 is held as the same 64 bits in a signed number, so 18446744073709551615 reads as -1
    // here and would pass the range test. The second condition catches it.
    if (value != static_cast<int>(value) || (kind() == Kind::UInt64 && value < 0)) wrongKind(Kind::Int32);
    return static_cast<int>(value);
}

int64_t Value::asInt64() const {
    if (!isInteger()) wrongKind(Kind::Int64);
    return integer_;
}

uint64_t Value::asUInt64() const {
    if (!isInteger()) wrongKind(Kind::UInt64);
    return static_cast<uint64_t>(integer_);
}

double Value::asDouble() const {
    if (kind() == Kind::Float || kind() == Kind::Double) return double_;
    if (!isInteger()) wrongKind(Kind::Double);
    // Without the cast, a UInt64 from 2^63 on would come out negative. Integers beyond 2^53 may be
    // rounded.
    return kind() == Kind::UInt64 ? static_cast<double>(static_cast<uint64_t>(integer_))
                                  : static_cast<double>(integer_);
}

// Doesn't check the kind: the callers do so first, since `reach_` means nothing for a number.
std::string_view Value::bytesHere() const { return {owner()->texts + reach_.offset, reach_.size}; }

std::span<const Value> Value::asList() const& {
    need(Kind::List);
    // Offsets into nodes count steps of 8 bytes, which lets 32 bits reach 32 GiB.
    return {reinterpret_cast<const Value*>(owner()->nodes + uint64_t{reach_.offset} * 8), reach_.size};
}

const Value& Value::element(int64_t at) const {
    std::span<const Value> all = asList();
    // The negative case is tested first, as the cast would turn -1 into a huge number.
    if (at < 0 || static_cast<uint64_t>(at) >= all.size()) throw std::out_of_range("no such place in a list");
    return all[static_cast<size_t>(at)];
}

Value::Entries Value::asMap() const& {
    need(Kind::Map);
    Entries entries;
    entries.texts_ = owner()->texts;
    entries.first_ = reinterpret_cast<const Stored*>(owner()->nodes + uint64_t{reach_.offset} * 8);
    entries.size_ = reach_.size;
    return entries;
}

Value::Entries Value::asMap() && {
    // Read before the move, which leaves *this null. The pointers lead into the Block and not into
    // this value, so they hold as long as temporary_ keeps the Block.
    Entries entries = static_cast<const Value&>(*this).asMap();
    entries.temporary_ = std::move(*this);
    return entries;
}

Value::ExtensionPair Value::asExtension() const {
    need(Kind::Extension);
    const char* type = owner()->texts + reach_.offset;
    return {static_cast<uint8_t>(*type), bytesOf({type + 1, reach_.size})};
}

// Goes through the hash index of a large map and through the entries of a small one in order. The
// pointer it gives leads into the Block and is valid while that lives.
const Value* Value::find(const Key& key) const {
    need(Kind::Map);
    const char* texts = owner()->texts;
    auto entries = reinterpret_cast<const Stored*>(owner()->nodes + uint64_t{reach_.offset} * 8);
    // Brings the key into the form of a stored entry, so that comparing sizes first also keeps
    // hashes and texts apart.
    uint32_t text = key.isText() ? 0 : key.hash_.value, size = key.isText() ? key.size_ : Stored::isHash;
    auto same = [&](const Stored& entry) {
        if (entry.size != size) return false;
        return key.isText() ? sameText(texts + entry.text, key.text_, size) : entry.text == text;
    };
    if (uint32_t slots = indexSlots(reach_.size)) {
        const uint32_t* index = indexOf(entries, reach_.size);
        uint64_t hash = key.isText() ? keyHash(key.text_, size) : keyHash(reinterpret_cast<const char*>(&text), 4);
        // Linear probing: with 64 slots, a hash of 130 starts at slot 2 and goes on to 3, 4 and so
        // on, wrapping round. A slot holds the entry's position plus one and 0 ends the search, so
        // the number of slots has to be a power of two and some must stay empty.
        for (uint64_t slot = hash & (slots - 1); index[slot]; slot = (slot + 1) & (slots - 1)) {
            if (same(entries[index[slot] - 1])) return &entries[index[slot] - 1].value;
        }
        return nullptr;
    }
    for (uint32_t i = 0; i < reach_.size; ++i) {
        if (same(entries[i])) return &entries[i].value;
    }
    return nullptr;
}

// Made for keys asked for in the order of the map. After a hit at entry 0, `next` is 1 and entries
// 1 to 4 are tried before the full search. A miss leaves `next` as it was.
const Value* Value::find(const Key& key, uint32_t& next) const {
    need(Kind::Map);
    const char* texts = owner()->texts;
    auto entries = reinterpret_cast<const Stored*>(owner()->nodes + uint64_t{reach_.offset} * 8);
    if (key.isText()) {
        for (uint32_t i = next, end = std::min(reach_.size, next + 4); i < end;
             ++i) { // keys that nobody reads lie between
            if (entries[i].size != key.size_ || !sameText(texts + entries[i].text, key.text_, key.size_)) continue;
            next = i + 1;
            return &entries[i].value;
        }
    }
    const Value* found = find(key);
    if (found) {
        // Recovers the entry's position from the address of its value. The division drops the
        // distance of the value from the start of its entry.
        auto bytes = reinterpret_cast<const char*>(found) - reinterpret_cast<const char*>(entries);
        next = static_cast<uint32_t>(static_cast<size_t>(bytes) / sizeof(Stored)) + 1;
    }
    return found;
}

void Value::findAll(std::span<const Key> keys, const Value** found) const {
    uint32_t next = 0;
    for (const Key& key : keys) *found++ = find(key, next);
}

const Value& Value::at(const Key& key) const& {
    if (const Value* value = find(key)) return *value;
    throw KeyNotFound("a map has no key \"" + key.string() + "\"");
}

std::string_view Value::Key::text() const {
    if (!isText()) throw WrongKind("a key is a hash, not a text");
    return {text_, size_};
}

Hash Value::Key::hash() const {
    if (isText()) throw WrongKind("a key is a text, not a hash");
    return hash_;
}

std::string Value::Key::string() const { return isText() ? std::string(text_, size_) : std::to_string(hash_.value); }

Value::Entries::Iterator Value::Entries::begin() const {
    Iterator iterator;
    iterator.texts_ = texts_;
    iterator.at_ = first_;
    return iterator;
}

Value::Entries::Iterator Value::Entries::end() const {
    Iterator iterator = begin();
    if (size_) iterator.at_ += size_;
    return iterator;
}

Value::Entries::Pair Value::Entries::Iterator::operator*() const { return {at_->key(texts_), at_->value}; }

Value::Entries::Iterator& Value::Entries::Iterator::operator++() {
    ++at_;
    return *this;
}

// --- comparing, telling

bool Value::equal(const Value& a, const Value& b, bool widths) {
    // Integers and floating-point numbers stay apart even when widths don't count: 5 and 5.0 are
    // not alike.
    if (!widths && a.isNumber() && b.isNumber()) {
        if (a.isInteger() != b.isInteger()) return false;
        return a.isInteger() ? a.integer_ == b.integer_ : a.double_ == b.double_;
    }
    if (a.kind() != b.kind()) return false;
    switch (a.kind()) {
    case Kind::Null: return true;
    case Kind::Float:
    case Kind::Double: return a.double_ == b.double_;
    case Kind::Text:
    case Kind::Bytes: return a.bytesHere() == b.bytesHere();
    case Kind::Extension:
        return a.asExtension().type == b.asExtension().type &&
               textOf(a.asExtension().data) == textOf(b.asExtension().data);
    // Objects are equal when they are the same one; their contents aren't compared.
    case Kind::Object: return a.owner()->object == b.owner()->object;
    case Kind::List: {
        std::span<const Value> ours = a.asList(), theirs = b.asList();
        return std::equal(ours.begin(), ours.end(), theirs.begin(), theirs.end(),
                          [&](const Value& x, const Value& y) { return equal(x, y, widths); });
    }
    case Kind::Map:
        // With equal sizes and no key twice in either map, finding each of our keys in the other
        // is proof enough.
        if (a.size() != b.size()) return false;
        for (auto [key, value] : a.asMap()) {
            const Value* other = b.find(key);
            if (!other || !equal(value, *other, widths)) return false;
        }
        return true;
    default: return a.integer_ == b.integer_;
    }
}

void Value::describe(std::string& out, size_t most) const {
    // Together with the same test in the loops this ends the work on large trees early. The text
    // may still run past `most`; the public describe cuts it.
    if (out.size() > most) return;
    bool first = true;
    auto comma = [&] {
        if (!first) out += ", ";
        first = false;
    };
    switch (kind()) {
    case Kind::Null: out += "null"; break;
    case Kind::Bool: out += integer_ ? "true" : "false"; break;
    case Kind::UInt64: out += std::to_string(asUInt64()); break;
    case Kind::Float:
    case Kind::Double: {
        char digits[40];
        // 9 and 17 significant digits are what a float and a double need to be read back exactly.
        // The f marks the narrow one: 0.1f gives 0.100000001f.
        std::snprintf(digits, sizeof digits, kind() == Kind::Float ? "%.9gf" : "%.17g", double_);
        out += digits;
        break;
    }
    case Kind::Text: out.append("\"").append(bytesHere().substr(0, most)).append("\""); break;
    case Kind::Bytes: out += "<" + std::to_string(size()) + " bytes>"; break;
    case Kind::Extension: out += "<extension " + std::to_string(asExtension().type) + ">"; break;
    case Kind::Object: out += std::string("<") + owner()->type->name() + ">"; break;
    case Kind::List:
        out += "[";
        for (const Value& value : asList()) {
            if (out.size() > most) break;
            comma();
            value.describe(out, most);
        }
        out += "]";
        break;
    case Kind::Map:
        out += "{";
        for (auto [key, value] : asMap()) {
            if (out.size() > most) break;
            comma();
            out += key.string() + ": ";
            value.describe(out, most);
        }
        out += "}";
        break;
    default: out += std::to_string(integer_);
    }
}

std::string Value::describe(size_t most) const {
    std::string out;
    describe(out, most);
    if (out.size() > most) out.replace(most, std::string::npos, "…");
    return out;
}

bool contains(const Value& list, const Value& one) {
    return std::ranges::any_of(list.asList(), [&](const Value& known) { return Value::alike(known, one); });
}

void PrintTo(const Value& value, std::ostream* out) { *out << value.describe(); }

// --- trees at once

uint32_t Value::indexMap(const char* texts, char* map, uint32_t count) {
    // Takes entries that are already written, from makeMap or from a tree. For a large map the
    // room for the index has to be there behind them.
    auto entries = reinterpret_cast<const Stored*>(map);
    auto same = [&](uint32_t a, uint32_t b) {
        const Stored &x = entries[a], &y = entries[b];
        if (x.size != y.size) return false;
        return x.size == Stored::isHash ? x.text == y.text : sameText(texts + x.text, texts + y.text, x.size);
    };
    auto hash = [&](uint32_t i) {
        // Has to hash exactly as find does, a hash key by its 4 bytes and a text by its letters,
        // or find would look in the wrong slots.
        return entries[i].size == Stored::isHash ? keyHash(reinterpret_cast<const char*>(&entries[i].text), 4)
                                                 : keyHash(texts + entries[i].text, entries[i].size);
    };
    if (uint32_t slots = indexSlots(count)) {
        uint32_t* index = indexOf(map, count);
        // The memory is uninitialized, and 0 is what marks a free slot.
        std::memset(index, 0, slots * sizeof(uint32_t));
        for (uint32_t i = 0; i < count; ++i) {
            uint64_t slot = hash(i) & (slots - 1);
            for (; index[slot]; slot = (slot + 1) & (slots - 1)) {
                // Stops at the first repeated key, with the index unfinished; the map mustn't be
                // used then.
                if (same(index[slot] - 1, i)) return i;
            }
            index[slot] = i + 1;
        }
        return count;
    }
    // Length, first and last letter tell most keys of a small map apart, without a look at all of their texts.
    uint64_t seen = 0;
    for (uint32_t i = 0; i < count; ++i) {
        const Stored& entry = entries[i];
        uint32_t mark = entry.size == Stored::isHash ? entry.text : 0;
        if (entry.size != Stored::isHash && entry.size > 0) {
            // "name" gives 4 * 5 + 110 * 3 + 101 = 451 and so bit 3, "level" gives 457 and bit 9.
            mark = entry.size * 5 + static_cast<uint8_t>(texts[entry.text]) * 3 +
                   static_cast<uint8_t>(texts[entry.text + entry.size - 1]);
        }
        uint64_t bit = uint64_t{1} << (mark & 63);
        // Equal keys have equal marks, so a clear bit proves the key new. A set one may be chance,
        // and only then are the earlier entries compared.
        if (seen & bit) {
            for (uint32_t before = 0; before < i; ++before) {
                if (same(before, i)) return i;
            }
        }
        seen |= bit;
    }
    return count;
}

ValueTree::ValueTree(std::string received) : ValueTree(received.size()) {
    block_->text = std::move(received);
    // Taken after the move, since a short string's letters change their address with it.
    received_ = block_->text.data();
}

ValueTree::ValueTree(Bytes received) : ValueTree(received.size()) {
    block_->bytes = std::move(received);
    received_ = reinterpret_cast<char*>(block_->bytes.data());
}

ValueTree::ValueTree(size_t size) : size_(size) {
    checkedSize(size);
    // Room for a first guess, in steps of 8 bytes: 1000 bytes received give 314 steps, or 2512
    // bytes. More comes through grow.
    grow(size / 4 + 64);
    block_ = new Value::Block;
    // Nodes made with this tag are borrowed: they don't count as users, or the Block would keep
    // itself alive.
    tag_ = reinterpret_cast<uintptr_t>(block_) | Value::borrowed;
}

// Frees a tree that was given up before its end, such as after an exception. After end both
// pointers are null and nothing happens.
ValueTree::~ValueTree() {
    std::free(nodes_);
    delete block_;
}

// Makes room for at least `steps` more, and by half at once so that many small requests don't copy
// each time. The nodes may move, so keep offsets to them across a call, not pointers.
void ValueTree::grow(uint64_t steps) {
    uint64_t room = std::max(used_ + steps, room_ + room_ / 2);
    if (room > std::numeric_limits<uint32_t>::max()) throw std::length_error("a value is too large");
    void* more = std::realloc(nodes_, room * 8);
    // The old memory is still in `nodes_` here, and the destructor frees it.
    if (!more) throw std::bad_alloc();
    nodes_ = static_cast<char*>(more);
    room_ = room;
    useLargePages(nodes_, room * 8);
}

uint32_t ValueTree::addText(std::string_view text) {
    Bytes& bytes = block_->bytes;
    uint32_t offset = checkedSize(bytes.size());
    // Checked before the insertion, so a text that is too large leaves the bytes unchanged.
    checkedSize(bytes.size() + text.size());
    bytes.insert(bytes.end(), text.begin(), text.end());
    // The insertion may have moved the bytes. Offsets given out earlier count from their start and
    // stay right.
    received_ = reinterpret_cast<char*>(bytes.data());
    return offset;
}

// Answers `count` if no key comes twice, else the position of the repeated one, which the caller
// has to deal with.
uint32_t ValueTree::closeMap(uint32_t map, uint32_t count) {
    // Most maps have the keys of the one before, which had none twice.
    auto keysOf = [this](uint32_t map) { return reinterpret_cast<Value::Stored*>(nodes_ + uint64_t{map} * 8); };
    uint32_t same = 0;
    // The shortcut is for maps without an index, as a large one needs indexMap to write it. A hash
    // key or the first difference ends the comparison and leads to the full check.
    if (count == lastCount_ && indexSlots(count) == 0) {
        const Value::Stored *ours = keysOf(map), *last = keysOf(lastMap_);
        while (same < count && ours[same].size == last[same].size && ours[same].size != hashKey &&
               sameText(received() + ours[same].text, received() + last[same].text, ours[same].size))
            ++same;
    }
    uint32_t twice = same == count ? count : Value::indexMap(received(), nodes_ + uint64_t{map} * 8, count);
    if (twice == count) {
        // Remembered only when free of repeated keys, since the next map may be passed on the
        // strength of this one.
        lastMap_ = map;
        lastCount_ = count;
    }
    return twice;
}

// Ends the building: the tree has no Block afterwards and can't be used for more. `root` is an
// offset in steps of 8 bytes.
Value ValueTree::end(uint32_t root) {
    block_->texts = received_;
    // Gives memory back where more than a quarter is unused: of 1000 steps, 700 used ones are cut
    // to size and 800 are left. If realloc fails, the larger piece simply stays.
    if (used_ < room_ - room_ / 4) {
        if (void* less = std::realloc(nodes_, std::max<uint64_t>(used_, 1) * 8)) nodes_ = static_cast<char*>(less);
    }
    block_->nodes = std::exchange(nodes_, nullptr);
    Value value = *reinterpret_cast<const Value*>(block_->nodes + uint64_t{root} * 8); // a copy: it shares the block
    // Drops the tree's own use. A root with content has raised the count to 2 and now holds the
    // Block alone; a root that is a plain number has not, so the Block goes at once.
    if (block_->users.fetch_sub(1, std::memory_order_acq_rel) == 1) delete block_;
    block_ = nullptr;
    return value;
}

}
