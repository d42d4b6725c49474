#pragma once
#include "base/NullReference.h"
#include "base/Value.h"

// Records are typed views of what the server sends, and of what it is sent. The lists in net/webapi/records/ and
// net/webapi/calls/ say which there are.
//
//     if (auto unit = answer.Result().Unit()) use(unit.Level(), unit.SpSkillId());
//
// Making one reads nothing and never fails. Each getter reads its key anew, and only it fails: with base::KeyNotFound
// where a required key is missing, base::WrongKind for a value of another kind, base::NullArgument for a null list. A
// record keeps the whole answer alive: copy out what you keep for long.

namespace WebApi {

struct Map : base::Value {
    Map(base::Value value) : Value(std::move(value)) {}
};
struct Any : base::Value {
    Any(base::Value value) : Value(std::move(value)) {}
};
template <class X>
class Records;

}

namespace JsonSchemaBakedClassGenerator {

// The base of every record. One that the answer doesn't hold tests false, and reading from it throws
// base::NullReference. One over null is there, but has no keys.
class BakedBase {
public:
    // What a key holds.
    using Integer = int64_t;
    using Number = double;
    using Boolean = bool;
    using Text = std::optional<std::string>; // a required text can be null too
    using Integers = std::vector<int64_t>;
    using Booleans = std::vector<bool>;
    using Texts = std::vector<std::optional<std::string>>;
    using Map = ::WebApi::Map;
    using Any = ::WebApi::Any;
    template <class X>
    using Records = ::WebApi::Records<X>;
    template <class T>
    using MapOf = base::OrderedMap<std::string, T>;

    BakedBase() = default;
    explicit BakedBase(base::Value json) : json_(std::move(json)), exists_(true) {}
    explicit operator bool() const { return exists_; }

    const base::Value& CoreJson() const; // the value itself

    // Conversions of any value. An integer is true when it is 1; what is no map reads as an empty one.
    static Integer castInteger(const base::Value& value);
    static Number castNumber(const base::Value& value);
    static Boolean castBoolean(const base::Value& value);
    static Text castString(const base::Value& value);
    static Map castMapAny(const base::Value& value);
    static MapOf<Integer> castMapInteger(const base::Value& value);
    static MapOf<Number> castMapNumber(const base::Value& value);
    static MapOf<Boolean> castMapBoolean(const base::Value& value);
    static MapOf<Text> castMapString(const base::Value& value);
    static base::Value castArrayAny(const base::Value& value); // null stays null
    static Integers castArrayInteger(const base::Value& value);
    static std::vector<Number> castArrayNumber(const base::Value& value);
    static Booleans castArrayBoolean(const base::Value& value);
    static Texts castArrayString(const base::Value& value);

    // The whole value.
    const base::Value& AsAny() const { return CoreJson(); }
    Integer AsInteger() const { return castInteger(CoreJson()); }
    Number AsNumber() const { return castNumber(CoreJson()); }
    Boolean AsBoolean() const { return castBoolean(CoreJson()); }
    Text AsString() const { return castString(CoreJson()); }
    Map AsMapAny() const { return castMapAny(CoreJson()); }
    MapOf<Integer> AsMapInteger() const { return castMapInteger(CoreJson()); }
    MapOf<Number> AsMapNumber() const { return castMapNumber(CoreJson()); }
    MapOf<Boolean> AsMapBoolean() const { return castMapBoolean(CoreJson()); }
    MapOf<Text> AsMapString() const { return castMapString(CoreJson()); }
    base::Value AsArrayAny() const { return castArrayAny(CoreJson()); }
    Integers AsArrayInteger() const { return castArrayInteger(CoreJson()); }
    std::vector<Number> AsArrayNumber() const { return castArrayNumber(CoreJson()); }
    Booleans AsArrayBoolean() const { return castArrayBoolean(CoreJson()); }
    Texts AsArrayString() const { return castArrayString(CoreJson()); }

    // What a key holds.
    const base::Value& asMapAny(std::string_view key) const;
    Integer asMapInteger(std::string_view key) const { return castInteger(asMapAny(key)); }
    Number asMapNumber(std::string_view key) const { return castNumber(asMapAny(key)); }
    Boolean asMapBoolean(std::string_view key) const { return castBoolean(asMapAny(key)); }
    Text asMapString(std::string_view key) const { return castString(asMapAny(key)); }
    Integer getPropertyAsInteger(std::string_view key) const { return asMapInteger(key); }
    Number getPropertyAsNumber(std::string_view key) const { return asMapNumber(key); }
    Boolean getPropertyAsBoolean(std::string_view key) const { return asMapBoolean(key); }
    Text getPropertyAsString(std::string_view key) const { return asMapString(key); }
    Map asMapMapAny(std::string_view key) const { return castMapAny(asMapAny(key)); }
    MapOf<Integer> asMapMapInteger(std::string_view key) const { return castMapInteger(asMapAny(key)); }
    MapOf<Number> asMapMapNumber(std::string_view key) const { return castMapNumber(asMapAny(key)); }
    MapOf<Boolean> asMapMapBoolean(std::string_view key) const { return castMapBoolean(asMapAny(key)); }
    MapOf<Text> asMapMapString(std::string_view key) const { return castMapString(asMapAny(key)); }
    base::Value asMapArrayAny(std::string_view key) const { return castArrayAny(asMapAny(key)); }
    Integers asMapArrayInteger(std::string_view key) const { return castArrayInteger(asMapAny(key)); }
    std::vector<Number> asMapArrayNumber(std::string_view key) const { return castArrayNumber(asMapAny(key)); }
    Booleans asMapArrayBoolean(std::string_view key) const { return castArrayBoolean(asMapAny(key)); }
    Texts asMapArrayString(std::string_view key) const { return castArrayString(asMapAny(key)); }

    // An element of a record that is a list; std::out_of_range.
    const base::Value& asArrayAny(int index) const;
    Integer asArrayInteger(int index) const { return castInteger(asArrayAny(index)); }
    Number asArrayNumber(int index) const { return castNumber(asArrayAny(index)); }
    Boolean asArrayBoolean(int index) const { return castBoolean(asArrayAny(index)); }
    Text asArrayString(int index) const { return castString(asArrayAny(index)); }

protected:
    // For the getters of the lists. The key "" names the value itself.
    const base::Value& required(std::string_view key) const;
    const base::Value* optional(std::string_view key) const;

private:
    base::Value json_;
    mutable uint32_t next_ = 0; // where the next key is likely to be: most are asked for in the order of the lists
    bool exists_ = false;
};

template <class T>
class BakedBaseOuter : public BakedBase {
public:
    using BakedBase::BakedBase;
    static void resetSchema(std::string_view) {}
};

}

namespace YamlSchemaBakedClassGenerator {

// The base of every answer: what all of them carry around their result.
template <class T>
class BakedBaseOuter : public JsonSchemaBakedClassGenerator::BakedBase {
public:
    using BakedBase::BakedBase;
    static void resetSchema(std::string_view) {}

    Integer ResultCode() const { return asMapInteger("result_code"); }
    Integer ServerTime() const { return asMapInteger("server_time"); }
    Text SessionId() const { return optional("session_id") ? asMapString("session_id") : Text(); }
    std::optional<Integer> ReqId() const { return integer("req_id"); }
    std::optional<Integer> ExpireAt() const { return integer("expire_at"); }
    Text Debug() const { return optional("debug") ? asMapString("debug") : Text(); }

private:
    std::optional<Integer> integer(std::string_view key) const {
        return optional(key) ? std::optional(asMapInteger(key)) : std::nullopt;
    }
};

}

namespace WebApi {

// A list of records, made one by one as they are asked for. A null element gives no record. A list that isn't there
// tests false; using it throws base::NullReference.
template <class X>
class Records {
public:
    class Iterator {
    public:
        using value_type = X;
        using difference_type = std::ptrdiff_t;
        X operator*() const { return at_->isNull() ? X() : X(*at_); }
        Iterator& operator++() {
            ++at_;
            return *this;
        }
        Iterator operator++(int) { return Iterator(at_++); }
        bool operator==(const Iterator&) const = default;

        Iterator() = default;
        explicit Iterator(const base::Value* at) : at_(at) {}

    private:
        const base::Value* at_ = nullptr;
    };

    Records() = default;
    explicit Records(const base::Value& list) : list_(JsonSchemaBakedClassGenerator::BakedBase::castArrayAny(list)) {
        if (list_.isNull()) throw base::NullArgument("a list is null");
    }
    explicit operator bool() const { return !list_.isNull(); }

    size_t size() const { return all().size(); }
    bool empty() const { return all().empty(); }
    X operator[](size_t at) const { // std::out_of_range
        const base::Value &value = all(), &element = value[at];
        return element.isNull() ? X() : X(element);
    }
    Iterator begin() const { return Iterator(all().asList().data()); }
    Iterator end() const { return Iterator(all().asList().data() + all().size()); }

private:
    const base::Value& all() const {
        if (list_.isNull()) throw base::NullReference("a list of records isn't there");
        return list_;
    }

    base::Value list_;
};

// How a getter reads each type: read() what is required, find() what may be missing.
template <class T>
struct As { // a record
    using Optional = T;
    static T read(const base::Value& value) { return value.isNull() ? T() : T(value); }
    static T find(const base::Value* value) { return value ? T(*value) : T(); }
};
template <class T, T (*cast)(const base::Value&)>
struct AsPlain {
    using Optional = std::optional<T>;
    static T read(const base::Value& value) { return cast(value); }
    static Optional find(const base::Value* value) { return value ? Optional(cast(*value)) : Optional(); }
};
using Base = JsonSchemaBakedClassGenerator::BakedBase;
template <>
struct As<Base::Integer> : AsPlain<Base::Integer, Base::castInteger> {};
template <>
struct As<Base::Number> : AsPlain<Base::Number, Base::castNumber> {};
template <>
struct As<Base::Boolean> : AsPlain<Base::Boolean, Base::castBoolean> {};
template <>
struct As<Base::Integers> : AsPlain<Base::Integers, Base::castArrayInteger> {};
template <>
struct As<Base::Booleans> : AsPlain<Base::Booleans, Base::castArrayBoolean> {};
template <>
struct As<Base::Texts> : AsPlain<Base::Texts, Base::castArrayString> {};
template <>
struct As<Base::Text> {
    using Optional = Base::Text;
    static Base::Text read(const base::Value& value) { return Base::castString(value); }
    static Base::Text find(const base::Value* value) { return value ? Base::castString(*value) : Base::Text(); }
};
template <>
struct As<Map> : AsPlain<Map, Base::castMapAny> {};
template <>
struct As<Any> {
    using Optional = std::optional<Any>;
    static Any read(const base::Value& value) { return value; }
};
template <class X>
struct As<Records<X>> {
    using Optional = Records<X>;
    static Records<X> read(const base::Value& value) { return Records<X>(value); }
    static Records<X> find(const base::Value* value) { return value ? Records<X>(*value) : Records<X>(); }
};

}
