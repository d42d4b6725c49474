#pragma once
#include "base/Value.h"
#include <cstring>
#include <new>

// How values lie in memory, for Value.cpp and for the readers that build whole trees at once. Nobody else needs it.
namespace base {

struct Value::Stored {
    static constexpr uint32_t isHash = ~0u;
    uint32_t text; // offset in the owner's texts, or the hash itself
    uint32_t size; // or isHash
    Value value;

    Key key(const char* texts) const {
        if (size == isHash) return Hash{text};
        return std::string_view(texts + text, size);
    }
};

struct alignas(64) Value::Block {
    std::atomic<uint32_t> users{1};
    uint32_t lists = 0, maps = 0; // so many values in `nodes` have owners of their own
    const char* texts = nullptr;
    char* nodes = nullptr;
    std::string text; // what `texts` points to, or
    Bytes bytes;
    std::shared_ptr<void> object;
    const std::type_info* type = nullptr;

    ~Block();
};

// Maps of more entries carry an index behind them: places in the map plus one, 0 = free.
constexpr uint32_t unindexed = 32;
constexpr uint32_t indexSlots(uint32_t entries) { return entries > unindexed ? std::bit_ceil(entries * 2) : 0; }

// Like std::memcmp() == 0, but without a call for texts as short as keys are.
inline bool sameText(const char* a, const char* b, size_t size) {
    auto differ = [&](size_t at, auto word) {
        auto other = word;
        std::memcpy(&word, a + at, sizeof word);
        std::memcpy(&other, b + at, sizeof other);
        return word ^ other;
    };
    if (size > 16) return std::memcmp(a, b, size) == 0;
    if (size >= 8) return (differ(0, uint64_t{}) | differ(size - 8, uint64_t{})) == 0;
    if (size >= 4) return (differ(0, uint32_t{}) | differ(size - 4, uint32_t{})) == 0;
    return size == 0 || (a[0] == b[0] && a[size / 2] == b[size / 2] && a[size - 1] == b[size - 1]);
}

inline uint64_t keyHash(const char* text, size_t size) {
    constexpr uint64_t odd = 0x9E3779B97F4A7C15u;
    auto load = [](const char* at, auto word) {
        std::memcpy(&word, at, sizeof word);
        return static_cast<uint64_t>(word);
    };
    uint64_t h = size * odd;
    while (size > 16) {
        h = (h ^ load(text, uint64_t{})) * odd;
        h ^= h >> 29;
        text += 8;
        size -= 8;
    }
    if (size >= 8) {
        h = (h ^ load(text, uint64_t{})) * odd ^ load(text + size - 8, uint64_t{}) * 0xC2B2AE3D27D4EB4Fu;
    } else if (size >= 4) {
        h ^= load(text, uint32_t{}) << 32 | load(text + size - 4, uint32_t{});
    } else if (size > 0) {
        h ^= static_cast<uint64_t>(static_cast<uint8_t>(text[0])) << 16 |
             static_cast<uint64_t>(static_cast<uint8_t>(text[size / 2])) << 8 | static_cast<uint8_t>(text[size - 1]);
    }
    h = (h ^ h >> 32) * odd;
    return h ^ h >> 32;
}

// One piece of memory for a whole tree. Nodes are counted in steps of 8 bytes and may move while the tree grows, so a
// reader keeps their numbers, never their addresses.
class ValueTree {
public:
    using Kind = Value::Kind;
    struct Plain { // a value's memory
        uintptr_t tag;
        int64_t payload;
    };
    static constexpr uint32_t valueSteps = sizeof(Value) / 8, entrySteps = sizeof(Value::Stored) / 8;
    static constexpr uint32_t hashKey = Value::Stored::isHash; // the size of a key that is a hash

    explicit ValueTree(std::string received);
    explicit ValueTree(Bytes received);
    ~ValueTree();
    ValueTree(const ValueTree&) = delete;
    ValueTree& operator=(const ValueTree&) = delete;

    char* received() { return received_; }
    size_t receivedSize() const { return size_; }

    uint32_t reserve(uint64_t steps) {
        uint64_t first = used_;
        if (used_ + steps > room_) grow(steps);
        used_ += steps;
        return static_cast<uint32_t>(first);
    }
    uint32_t reserveList(uint32_t count) { return reserve(uint64_t{count} * valueSteps); }
    uint32_t reserveMap(uint32_t count) { return reserve(uint64_t{count} * entrySteps + indexSlots(count) / 2); }

    void scalar(uint32_t node, Kind kind, int64_t value) { *place(node) = Plain{uintptr_t(kind), value}; }
    void real(uint32_t node, double value) { scalar(node, Kind::Double, std::bit_cast<int64_t>(value)); }
    // Text, bytes, list, map, extension.
    Plain reach(Kind kind, uint32_t offset, uint32_t size) const {
        struct Reach {
            uint32_t offset, size;
        };
        return {tag_ | uintptr_t(kind), std::bit_cast<int64_t>(Reach{offset, size})};
    }
    void reach(uint32_t node, Kind kind, uint32_t offset, uint32_t size) { *place(node) = reach(kind, offset, size); }
    // Answers the node of the entry's value.
    uint32_t key(uint32_t entry, uint32_t text, uint32_t size) {
        uint32_t words[2] = {text, size};
        std::memcpy(nodes_ + uint64_t{entry} * 8, words, sizeof words);
        return entry + 1;
    }
    void copy(uint32_t node, const void* from, uint32_t steps) {
        if (steps) std::memcpy(nodes_ + uint64_t{node} * 8, from, uint64_t{steps} * 8);
    }

    // A text that doesn't stand in the received Bytes; answers its offset. They may move.
    uint32_t addText(std::string_view text);

    // Once all keys of a map are there: its index. Answers the first entry whose key an earlier one has, else `count`.
    uint32_t closeMap(uint32_t map, uint32_t count);

    Value end(uint32_t root);

private:
    explicit ValueTree(size_t size);
    Plain* place(uint32_t node) { return reinterpret_cast<Plain*>(nodes_ + uint64_t{node} * 8); }
    void grow(uint64_t steps);

    char *nodes_ = nullptr, *received_ = nullptr;
    uint64_t used_ = 0, room_ = 0;
    uintptr_t tag_ = 0;
    Value::Block* block_ = nullptr;
    size_t size_; // of what was received
    uint32_t lastMap_ = 0, lastCount_ = 0;
};

}
