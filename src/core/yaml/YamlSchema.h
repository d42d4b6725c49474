#pragma once
#include "base/Regex.h"
#include "base/Value.h"

// Schemas of document trees as YAML and JSON readers give them. A schema is read from a document of its own, with
// keywords such as "type", "properties" and "minimum". It checks a tree (`validate`), makes typed values of it
// (`parse`) or plain nodes (`cast`), and writes itself back. The width of a number matters: a 64-bit integer is cast as
// it stands, narrower ones are tested against the bounds.
namespace YamlSchema {

using Node = base::Value;

class ValueBase;
class NumberValue;
class IntegerValue;
class BooleanValue;
class StringValue;
class NullValue;
class ObjectValue;
class ArrayValue;
class AnyValue;

// A fault of a schema, or of a document that is parsed or cast. Nodes of the wrong kind and missing keys throw the
// errors of base::Value instead.
struct ParseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A map with text keys as it is; null for anything that is no map.
Node castToActiveDictionary(const Node& obj);

class SchemaBase {
public:
    // One for each level, the outermost first. The innermost tells the reason.
    struct ValidateErrorInfo {
        std::string Message;
        std::unique_ptr<ValidateErrorInfo> InnerError;
    };
    using Fault = std::unique_ptr<ValidateErrorInfo>; // null when all is well
    using Text = std::optional<std::string>;

    SchemaBase(Text description, bool isOptional, Node defaultRawValue)
        : Description(std::move(description)),
          IsOptional(isOptional),
          DefaultRawValueAsObject(std::move(defaultRawValue)) {}
    virtual ~SchemaBase() = default;

    virtual Fault validate(const Node& target) const = 0; // tells the first fault
    virtual std::shared_ptr<ValueBase> parseAsBase(const Node& target) const = 0;
    virtual Node castAsObj(const Node& target) const = 0;
    virtual const char* Name() const = 0;      // "integer"
    virtual const char* ClassName() const = 0; // "IntegerSchema"

    static std::shared_ptr<SchemaBase> deserialize(const Node& yaml);
    Node serialize() const;
    std::shared_ptr<ValueBase> DefaultRawValueasBase() const;

    Text Description;
    bool IsOptional;
    Node DefaultRawValueAsObject;

protected:
    struct Keywords;
    static std::shared_ptr<SchemaBase> deserializeCore(const Keywords& keywords);
    [[noreturn]] static void schemaParseError(const std::string& mes);
    [[noreturn]] static void yamlParseError(const std::string& mes);
    [[noreturn]] void castError(const Node& target, const char* to) const;
    Fault simpleVldRet(const Node& target, const char* message, Fault innerError = nullptr) const;
    Fault simpleVldRet(const Node& target, const std::string& message) const {
        return simpleVldRet(target, message.c_str());
    }
    virtual void serializeCore(Node::Map&) const {}
};
using SchemaPtr = std::shared_ptr<SchemaBase>;

template <class TValue, class TRaw>
class SchemaSimple : public SchemaBase {
public:
    SchemaSimple(Text description, bool isOptional, TRaw defaultRawValue)
        : SchemaBase(std::move(description), isOptional, Node(defaultRawValue)),
          DefaultRawValue(std::move(defaultRawValue)) {}

    virtual std::shared_ptr<TValue> parse(const Node& target) const = 0;
    virtual TRaw cast(const Node& target) const = 0;
    std::shared_ptr<ValueBase> parseAsBase(const Node& target) const override { return parse(target); }
    Node castAsObj(const Node& target) const override { return Node(cast(target)); }
    std::shared_ptr<TValue> DefaultValue() const { return std::static_pointer_cast<TValue>(DefaultRawValueasBase()); }

    TRaw DefaultRawValue;
};

// Bounds are inclusive. A default outside them becomes the nearer bound.
template <class TValue, class TRaw>
class SchemaNumericalStruct : public SchemaSimple<TValue, TRaw> {
public:
    using Bound = std::optional<TRaw>;
    SchemaNumericalStruct(SchemaBase::Text description, bool isOptional, TRaw defaultRawValue, Bound minimum,
                          Bound maximum);

    bool checkRange(TRaw src) const;
    TRaw checkCastRange(TRaw src) const;

    Bound Minimum;
    Bound Maximum;

protected:
    void serializeCore(Node::Map& ret) const override;
};

// What each kind of schema adds.
#define YAML_SCHEMA(TYPE, VALUE, RAW, NAME_)                                                                           \
public:                                                                                                                \
    static constexpr const char* NAME = NAME_;                                                                         \
    const char* Name() const override { return NAME; }                                                                 \
    const char* ClassName() const override { return #TYPE; }                                                           \
    Fault validate(const Node& target) const override;                                                                 \
    std::shared_ptr<VALUE> parse(const Node& target) const override;                                                   \
    RAW cast(const Node& target) const override;

class NumberSchema : public SchemaNumericalStruct<NumberValue, double> {
    YAML_SCHEMA(NumberSchema, NumberValue, double, "number")
    using SchemaNumericalStruct::SchemaNumericalStruct;
};

class IntegerSchema : public SchemaNumericalStruct<IntegerValue, int64_t> {
    YAML_SCHEMA(IntegerSchema, IntegerValue, int64_t, "integer")
    using SchemaNumericalStruct::SchemaNumericalStruct;
};

class BooleanSchema : public SchemaSimple<BooleanValue, bool> {
    YAML_SCHEMA(BooleanSchema, BooleanValue, bool, "boolean")
    using SchemaSimple::SchemaSimple;

protected:
    void serializeCore(Node::Map& ret) const override;
};

class StringSchema : public SchemaSimple<StringValue, std::optional<std::string>> {
    YAML_SCHEMA(StringSchema, StringValue, std::optional<std::string>, "string")
    using SchemaSimple::SchemaSimple;

protected:
    void serializeCore(Node::Map& ret) const override;
};

class NullSchema : public SchemaSimple<NullValue, Node> {
    YAML_SCHEMA(NullSchema, NullValue, Node, "null")
    NullSchema(Text description, bool isOptional) : SchemaSimple(std::move(description), isOptional, Node()) {}
};

class AnySchema : public SchemaSimple<AnyValue, Node> {
    YAML_SCHEMA(AnySchema, AnyValue, Node, "any")
    explicit AnySchema(Text description = {}, bool isOptional = true, Node defaultRawValue = {})
        : SchemaSimple(std::move(description), isOptional, std::move(defaultRawValue)) {}

protected:
    void serializeCore(Node::Map& ret) const override;
};

class ObjectSchema : public SchemaSimple<ObjectValue, Node> {
    YAML_SCHEMA(ObjectSchema, ObjectValue, Node, "object")
    struct Pattern {
        std::string text;
        base::Regex regex;
        SchemaPtr schema;
    };
    using Properties_ = base::OrderedMap<std::string, SchemaPtr>;
    using Count = std::optional<int64_t>;

    ObjectSchema(std::optional<Properties_> properties, std::optional<std::vector<Pattern>> patternProperties,
                 Text description, bool isOptional, bool allowAdditionalProperties, Count minProperties,
                 Count maxProperties, Text commonClassName);

    const Properties_& Properties() const { return map_; }
    const std::vector<Pattern>& PatternProperties() const { return patternMap_; }
    const SchemaBase& operator[](std::string_view key) const; // exactly one pattern may match what isn't named

    bool AllowAdditionalProperties;
    int64_t MinProperties;
    Count MaxProperties;
    Text CommonClassName; // nothing reads it

protected:
    void serializeCore(Node::Map& ret) const override;

private:
    const Pattern* firstPattern(std::string_view key) const;
    template <class Add, class AddFree>
    void parseOrCastCore(const Node& target, const Add& add, const AddFree& addFree) const;

    Properties_ map_;
    std::vector<Pattern> patternMap_;
};

class ArraySchema : public SchemaSimple<ArrayValue, Node> {
    YAML_SCHEMA(ArraySchema, ArrayValue, Node, "array")
    using Count = std::optional<int64_t>;
    ArraySchema(SchemaPtr item, Text description, bool isOptional, Count minItems, Count maxItems);

    SchemaPtr Item;
    int64_t MinItems;
    Count MaxItems;

protected:
    void serializeCore(Node::Map& ret) const override;

private:
    void checkCount(size_t count) const;
};

#undef YAML_SCHEMA

// What parsing gives. A value names the schema that made it and doesn't keep it.
class ValueBase {
public:
    virtual ~ValueBase() = default;
    virtual const SchemaBase& NodeTypeAsBase() const = 0;
    virtual Node ValueAsObject() const = 0;
    static std::shared_ptr<ValueBase> createFromRawValue(const Node& value, const SchemaBase* type);
};

template <class TSchema, class TRaw>
class ValueSimple : public ValueBase {
public:
    ValueSimple(const TSchema& type, TRaw value) : NodeType(type), Value(std::move(value)) {}
    const SchemaBase& NodeTypeAsBase() const override { return NodeType; }
    Node ValueAsObject() const override {
        if constexpr (std::is_constructible_v<Node, const TRaw&>)
            return Node(Value);
        else
            return Value ? Node::object(std::make_shared<TRaw>(Value)) : Node();
    }

    const TSchema& NodeType;
    const TRaw Value;
};

class NumberValue : public ValueSimple<NumberSchema, double> {
    using ValueSimple::ValueSimple;
};
class IntegerValue : public ValueSimple<IntegerSchema, int64_t> {
    using ValueSimple::ValueSimple;
};
class BooleanValue : public ValueSimple<BooleanSchema, bool> {
    using ValueSimple::ValueSimple;
};
class StringValue : public ValueSimple<StringSchema, std::optional<std::string>> {
    using ValueSimple::ValueSimple;
};
class AnyValue : public ValueSimple<AnySchema, Node> {
    using ValueSimple::ValueSimple;
};
class NullValue : public ValueSimple<NullSchema, Node> {
public:
    explicit NullValue(const NullSchema& type) : ValueSimple(type, Node()) {}
};

// A default has neither members nor elements; looking anything up in it is an error.
class ObjectValue
    : public ValueSimple<ObjectSchema, std::optional<base::OrderedMap<std::string, std::shared_ptr<ValueBase>>>> {
public:
    using ValueSimple::ValueSimple;
    std::shared_ptr<ValueBase> operator[](std::string_view key) const; // an absent optional member: its default
};
class ArrayValue : public ValueSimple<ArraySchema, std::optional<std::vector<std::shared_ptr<ValueBase>>>> {
public:
    using ValueSimple::ValueSimple;
    std::shared_ptr<ValueBase> operator[](int index) const;
};

}
