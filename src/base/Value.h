#pragma once
#include "base/Bytes.h"
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include <array>
#include <atomic>
#include <bit>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <iosfwd>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

// The boxed value that JSON, MessagePack, tables, scripts and Web API records share.
//
//     Value hero = Value::map({{"name", "Ako"}, {"level", 5}, {"skills", Value::list({1, 2, 3})}});
//     hero["level"].asInt();                       // 5
//     if (const Value* rank = hero.find("rank")) … // null where there is none
//     for (auto [key, value] : hero.asMap()) …
//     hero = hero.with("level", 6);                // a new map; the other entries are shared
//
// A value never changes once it is built, so threads may read one tree together. Copies share what they name. A tree
// that was read from bytes lies in one piece of memory, with its texts in the bytes as they came, and lives until the
// last value taken out of it is gone: copy a text out (`std::string(v.asText())`) where little is kept of much.
namespace base {

struct ValueError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
struct KeyNotFound : ValueError {
    using ValueError::ValueError;
};
struct WrongKind : ValueError {
    using ValueError::ValueError;
};
struct NullArgument : ValueError {
    using ValueError::ValueError;
};
struct DuplicateKey : ValueError {
    using ValueError::ValueError;
};
// What a reader of outside bytes throws.
struct FormatError : ValueError {
    using ValueError::ValueError;
};

class Value {
public:
    // clang-format off
    enum class Kind : uint8_t {
        Null, Bool, Int8, Int16, Int32, Int64, UInt8, UInt16, UInt32, UInt64, Float, Double,
        Text, Bytes, List, Map, Extension, Object
    };
    // clang-format on

    // A key names its text without owning it.
    class Key {
    public:
        Key(const char* text) : Key(text ? std::string_view(text) : throw NullArgument("a key is null")) {}
        Key(const std::string& text) : Key(std::string_view(text)) {}
        Key(std::string_view text) : text_(text.data() ? text.data() : ""), size_(static_cast<uint32_t>(text.size())) {}
        Key(Hash hash) : hash_(hash) {}

        bool isText() const { return text_; }
        std::string_view text() const; // WrongKind for a hash
        Hash hash() const;             // WrongKind for a text
        operator std::string_view() const { return text(); }
        std::string string() const; // the text, or the hash's decimal digits
        friend bool operator==(const Key& a, const Key& b) {
            if (!a.text_ || !b.text_) return !a.text_ && !b.text_ && a.hash_ == b.hash_;
            return std::string_view(a.text_, a.size_) == std::string_view(b.text_, b.size_);
        }

    private:
        friend class Value;
        const char* text_ = nullptr;
        uint32_t size_ = 0;
        Hash hash_;
    };
    struct Entry;
    class Entries;
    using Map = OrderedMap<std::string, Value>; // for a map that is put together step by step
    struct ExtensionPair {
        uint32_t type;
        ByteView data;
    };

    // Making one.
    Value() : tag_(0), integer_(0) {}
    Value(std::nullptr_t) : Value() {}
    template <std::same_as<bool> T>
    Value(T value) : tag_(uintptr_t(Kind::Bool)), integer_(value) {}
    template <std::integral T>
        requires(!std::same_as<T, bool> && !std::same_as<T, char> && !std::same_as<T, wchar_t> &&
                 !std::same_as<T, char8_t> && !std::same_as<T, char16_t> && !std::same_as<T, char32_t>)
    Value(T value) : tag_(uintptr_t(kindOf<T>())), integer_(static_cast<int64_t>(value)) {}
    Value(float value) : tag_(uintptr_t(Kind::Float)), double_(value) {}
    Value(double value) : tag_(uintptr_t(Kind::Double)), double_(value) {}
    Value(const char* text) : Value(text ? std::string_view(text) : throw NullArgument("a text is null")) {}
    Value(const std::string& text) : Value(std::string_view(text)) {}
    Value(std::string_view text);
    Value(const std::optional<std::string>& text) : Value(text ? Value(*text) : Value()) {} // missing = null
    Value(const Bytes& bytes);
    Value(std::vector<Value> list);
    Value(const Map& map);

    static Value bytes(ByteView bytes);
    static Value list(std::initializer_list<Value> values);
    static Value map(std::initializer_list<Entry> entries = {}); // DuplicateKey
    static Value map(const std::vector<Entry>& entries);
    static Value extension(uint8_t type, ByteView data);
    // Anything else that is to travel as a value: a decoder, a scene object's reference, …
    template <class T>
    static Value object(std::shared_ptr<T> object) {
        return object ? makeObject(std::const_pointer_cast<std::remove_const_t<T>>(std::move(object)),
                                   typeid(std::remove_const_t<T>))
                      : Value();
    }

    Value(const Value& other) : tag_(other.tag_ & ~borrowed), integer_(other.integer_) { share(); }
    Value(Value&& other) noexcept : tag_(other.tag_), integer_(other.integer_) {
        if (tag_ & borrowed) {
            tag_ &= ~borrowed;
            share();
        } else {
            other.tag_ = 0;
        }
    }
    Value& operator=(Value other) noexcept {
        std::swap(tag_, other.tag_);
        std::swap(integer_, other.integer_);
        return *this;
    }
    ~Value() {
        if (tag_ > borrowed && !(tag_ & borrowed)) release();
    }

    // Reading one. Each throws WrongKind where it doesn't fit.
    Kind kind() const { return Kind(tag_ & kindBits); }
    bool isNull() const { return tag_ == 0; }
    bool isBool() const { return kind() == Kind::Bool; }
    bool isInteger() const { return kind() >= Kind::Int8 && kind() <= Kind::UInt64; }
    bool isSigned() const { return kind() >= Kind::Int8 && kind() <= Kind::Int64; }
    bool isNumber() const { return kind() >= Kind::Int8 && kind() <= Kind::Double; }
    bool isText() const { return kind() == Kind::Text; }
    bool isBytes() const { return kind() == Kind::Bytes; }
    bool isList() const { return kind() == Kind::List; }
    bool isMap() const { return kind() == Kind::Map; }
    bool isObject() const { return kind() == Kind::Object; }
    explicit operator bool() const = delete; // "is there" or "is true"? Ask for one of them

    bool asBool() const {
        need(Kind::Bool);
        return integer_;
    }
    int asInt() const;         // any integer that fits
    int64_t asInt64() const;   // any integer; of an unsigned one the same 64 bits
    uint64_t asUInt64() const; // likewise
    double asDouble() const;   // any number
    float asFloat() const { return static_cast<float>(asDouble()); }
    // Those of a temporary come as copies that live on.
    std::string_view asText() const& [[clang::lifetimebound]] {
        need(Kind::Text);
        return bytesHere();
    }
    std::string asText() && { return std::string(static_cast<const Value&>(*this).asText()); }
    ByteView asBytes() const& [[clang::lifetimebound]] {
        need(Kind::Bytes);
        return bytesOf(bytesHere());
    }
    std::span<const Value> asList() const& [[clang::lifetimebound]];
    std::vector<Value> asList() && {
        std::span<const Value> list = static_cast<const Value&>(*this).asList();
        return {list.begin(), list.end()};
    }
    Entries asMap() const& [[clang::lifetimebound]];
    Entries asMap() &&;
    ExtensionPair asExtension() const [[clang::lifetimebound]];
    // The very width: a 32-bit 5 is no 64-bit one.
    template <class T>
    bool is() const {
        return kind() == kindOf<T>();
    }
    template <class T>
    T as() const {
        need(kindOf<T>());
        if constexpr (std::floating_point<T>)
            return static_cast<T>(double_);
        else
            return static_cast<T>(integer_);
    }
    // The object, if it was put in as just this class, else null.
    template <class T>
    std::shared_ptr<T> objectIf() const {
        return std::static_pointer_cast<T>(objectOf(typeid(std::remove_const_t<T>)));
    }
    template <class T>
    std::shared_ptr<T> asObject() const {
        if (auto object = objectIf<T>()) return object;
        throw WrongKind("no such object");
    }

    // Lists, maps, texts and bytes; 0 for all others.
    size_t size() const { return kind() >= Kind::Text && kind() <= Kind::Map ? reach_.size : 0; }
    bool empty() const { return size() == 0; }

    // Maps. Where a value is asked of a temporary, the answer is a copy that lives on.
    bool contains(const Key& key) const { return find(key); }
    const Value* find(const Key& key) const [[clang::lifetimebound]]; // null where there is none
    // The same for who asks for many keys in turn: looks first behind the key found last. `next` begins with 0.
    const Value* find(const Key& key, uint32_t& next) const [[clang::lifetimebound]];
    template <size_t N>
    std::array<const Value*, N> find(const Key (&keys)[N]) const [[clang::lifetimebound]] {
        std::array<const Value*, N> found;
        findAll(keys, found.data());
        return found;
    }
    const Value& at(const Key& key) const& [[clang::lifetimebound]]; // KeyNotFound
    Value at(const Key& key) && { return static_cast<const Value&>(*this).at(key); }
    const Value& operator[](const Key& key) const& [[clang::lifetimebound]] { return at(key); }
    Value operator[](const Key& key) && { return static_cast<const Value&>(*this).at(key); }
    Value with(const Key& key, Value value) const;
    Value without(const Key& key) const;

    // Lists; std::out_of_range.
    template <std::integral I>
    const Value& operator[](I at) const& [[clang::lifetimebound]] {
        return element(static_cast<int64_t>(at));
    }
    template <std::integral I>
    Value operator[](I at) && {
        return element(static_cast<int64_t>(at));
    }

    // Equal in kind and content, widths included; the order of map entries doesn't matter.
    friend bool operator==(const Value& a, const Value& b) { return equal(a, b, true); }
    // The same, but 5 is 5 and 1.5 is 1.5 in any width: what a reader gives for what a writer was given.
    static bool alike(const Value& a, const Value& b) { return equal(a, b, false); }
    friend bool contains(const Value& list, const Value& one); // one that is alike

    // For logs of development builds and for tests; long ones are cut.
    std::string describe(size_t most = 500) const;
    friend void PrintTo(const Value& value, std::ostream* out);

private:
    friend class ValueTree; // builds what readers give
    struct Block;
    struct Stored; // a map's entry as it lies in memory

    // The lowest bits of the owner's address hold the kind. A value inside its owner's memory is borrowed: it doesn't
    // count as a user of the owner, but every copy of it does.
    static constexpr uintptr_t kindBits = 31;
    static constexpr uintptr_t borrowed = 32;
    static constexpr uintptr_t ownerBits = ~uintptr_t{63};

    template <class T>
    static constexpr Kind kindOf() {
        if constexpr (std::same_as<T, bool>)
            return Kind::Bool;
        else if constexpr (std::same_as<T, float>)
            return Kind::Float;
        else if constexpr (std::same_as<T, double>)
            return Kind::Double;
        else {
            static_assert(std::integral<T>);
            int first = int(std::is_signed_v<T> ? Kind::Int8 : Kind::UInt8);
            return Kind(first + std::countr_zero(sizeof(T)));
        }
    }

    Value(Block* owner, Kind kind, uint32_t offset, uint32_t size)
        : tag_(reinterpret_cast<uintptr_t>(owner) | uintptr_t(kind)), reach_{offset, size} {}
    static Value makeObject(std::shared_ptr<void> object, const std::type_info& type);
    static Value makeMap(const Entry* entries, size_t count);
    // Writes the index behind a large map; answers the first entry whose key an earlier one has, else `count`.
    static uint32_t indexMap(const char* texts, char* map, uint32_t count);
    std::shared_ptr<void> objectOf(const std::type_info& type) const;

    Block* owner() const { return reinterpret_cast<Block*>(tag_ & ownerBits); }
    void share() const;
    void release();
    void need(Kind wanted) const {
        if (kind() != wanted) wrongKind(wanted);
    }
    [[noreturn]] void wrongKind(Kind wanted) const;
    std::string_view bytesHere() const;
    void findAll(std::span<const Key> keys, const Value** found) const;
    const Value& element(int64_t at) const;
    static bool equal(const Value& a, const Value& b, bool widths);
    void describe(std::string& out, size_t most) const;

    uintptr_t tag_;
    union {
        int64_t integer_;
        double double_;
        struct {
            uint32_t offset; // in the owner's texts, or in its nodes in steps of 8 bytes
            uint32_t size;
        } reach_;
    };
};

struct Value::Entry {
    Key key;
    Value value;
};

// A map's entries in order, each as a pair of key and value.
class Value::Entries {
public:
    struct Pair {
        Key key;
        const Value& value;
    };
    class Iterator {
    public:
        using value_type = Pair;
        using difference_type = std::ptrdiff_t;
        Pair operator*() const;
        Iterator& operator++();
        Iterator operator++(int) {
            Iterator old = *this;
            ++*this;
            return old;
        }
        bool operator==(const Iterator&) const = default;

    private:
        friend class Entries;
        const char* texts_ = nullptr;
        const Stored* at_ = nullptr;
    };
    Iterator begin() const;
    Iterator end() const;
    size_t size() const { return size_; }
    bool empty() const { return size_ == 0; }

private:
    friend class Value;
    const char* texts_ = nullptr;
    const Stored* first_ = nullptr;
    size_t size_ = 0;
    Value temporary_; // the map, where nobody else holds it
};

}
