/*
 * Builds a tree of schema objects from a schema document, holds data trees against it, and writes
 * it back as a map. Reading takes two steps for each level: the keywords are gathered first, then
 * matched with the type and handed to the constructor of that kind, with nested levels read by
 * recursion. `validate` returns a chain of faults, while `cast` and `parse` throw. Their tests
 * differ in places, so success in one doesn't promise success in the other. Parsed values refer to
 * their schema without owning it, so the schema tree has to outlive them.
 */
#include "core/yaml/YamlSchema.h"
#include "base/Convert.h"

namespace YamlSchema {

using base::toText;

// The comparison leans on the order of Node::Kind: from Float on, a node is read as a double and
// converted, and what sorts before is read as an integer at once. A bound or count may thus be
// written as 3.0.
static int64_t toInt64(const Node& node) {
    return node.kind() >= Node::Kind::Float ? base::toInteger<int64_t>(node.asDouble()) : node.asInt64();
}
// Text is parsed too, so a quoted "1.5" works as a bound or default of a number.
static double toDouble(const Node& node) {
    return node.isText() ? base::parse<double>(node.asText()) : node.asDouble();
}

// Serves messages. Null gives an empty text here, which is why `simpleVldRet` puts in the word
// "null" itself for the target.
static std::string textOf(const Node& node) {
    if (node.isNull()) return "";
    if (node.isText()) return std::string(node.asText());
    if (node.isInteger()) return toText(node.asInt64());
    return node.describe();
}

// Both ends belong to the range, and a missing `max` sets no upper limit. With min 1 and max 3,
// counts 0 and 4 are outside, 1 and 3 are not.
static bool isOutside(size_t count, int64_t min, const std::optional<int64_t>& max) {
    return int64_t(count) < min || (max && int64_t(count) > *max);
}

// Callers that must refuse other kinds go through `mapOrFail`; here they become null, which
// `deserializeCore` takes as a keyword that wasn't given.
Node castToActiveDictionary(const Node& obj) {
    if (!obj.isMap()) return Node();
    for (auto [key, value] : obj.asMap()) key.text(); // any other key is an error
    return obj;
}

// --- reading a schema

struct SchemaBase::Keywords {
    // Holds one level's keywords until all are read, because they may come in any order and can't
    // be judged before the type is known. An empty optional or a null node means the keyword is
    // absent.
    Text type, description, commonClass;
    bool isOptional = false;
    Node defaultValue, items, properties, patternProperties, minimum, maximum;
    std::optional<bool> additionalProperties;
    std::optional<int64_t> minProperties, maxProperties, minItems, maxItems;
};

// Keeps null apart from empty text. A node of another kind makes asText() throw.
static std::optional<std::string> textOrNone(const Node& node) {
    if (node.isNull()) return std::nullopt;
    return std::string(node.asText());
}

// asMap() is called for its error alone: without it a node of the wrong kind would quietly turn
// into null in the next call.
static Node mapOrFail(const Node& node) {
    node.asMap();
    return castToActiveDictionary(node);
}

// Collects the keywords of one level and leaves their meaning to `deserializeCore`, which comes
// back here for items, properties and patterns. An unknown keyword is an error, so a misspelt one
// doesn't pass unnoticed.
SchemaPtr SchemaBase::deserialize(const Node& yaml) {
    Keywords k;
    // A bare text is short for a map with just "type": `name: string` equals `name: { type: string
    // }`.
    if (yaml.isText()) {
        k.type = textOrNone(yaml);
        return deserializeCore(k);
    }
    if (yaml.isList()) schemaParseError("OneOf定義は未対応です");
    const Node document = mapOrFail(yaml);
    for (auto [key, node] : document.asMap()) {
        std::string_view name = key.text();
        if (name == "type")
            k.type = textOrNone(node);
        else if (name == "description") {
            // The optional has to hold a string before characters can be appended. Line breaks
            // turn into "。", so "a\nb" is kept as "a。b", and `serialize` writes it in that form.
            k.description.emplace();
            for (char c : node.asText()) c == '\n' ? k.description->append("。") : k.description->append(1, c);
        } else if (name == "optional") {
            // Takes a boolean or the integer 1. Any other node, a text such as "true" included,
            // leaves the member required without an error.
            k.isOptional = node.isBool() ? node.asBool() : node.isSigned() && node.asInt64() == 1;
        } else if (name == "default")
            k.defaultValue = node;
        else if (name == "items")
            k.items = castToActiveDictionary(node);
        else if (name == "properties")
            k.properties = mapOrFail(node);
        else if (name == "patternProperties")
            k.patternProperties = mapOrFail(node);
        else if (name == "additionalProperties")
            k.additionalProperties = node.asBool();
        else if (name == "minimum")
            k.minimum = node;
        else if (name == "maximum")
            k.maximum = node;
        else if (name == "minProperties")
            k.minProperties = toInt64(node);
        else if (name == "maxProperties")
            k.maxProperties = toInt64(node);
        else if (name == "minItems")
            k.minItems = toInt64(node);
        else if (name == "maxItems")
            k.maxItems = toInt64(node);
        else if (name == "class")
            k.commonClass = textOrNone(node);
        else
            schemaParseError("未対応のキーです:" + std::string(name));
    }
    return deserializeCore(k);
}

// Refuses keywords that don't belong to the type before building anything. A missing type becomes
// an empty name, which matches no kind and ends in the unsupported type error, unless a misplaced
// keyword is reported first.
SchemaPtr SchemaBase::deserializeCore(const Keywords& k) {
    const std::string type = k.type.value_or("");
    const bool isObject = type == ObjectSchema::NAME, isArray = type == ArraySchema::NAME;
    const bool isNumber = type == NumberSchema::NAME || type == IntegerSchema::NAME;
    // The entries are tested from top to bottom and the first wrong one throws, so their order
    // decides which message is seen when several keywords are misplaced.
    const struct {
        bool isWrong;
        const char* message;
    } checks[] = {
        {!k.items.isNull() && !isArray, "array型以外でitemsキーが指定されました"},
        {!k.properties.isNull() && !isObject, "object型以外でpropertiesキーが指定されました"},
        {!k.patternProperties.isNull() && !isObject, "object型以外でpatternPropertiesキーが指定されました"},
        {k.additionalProperties && !isObject, "object型以外でadditionalPropertiesキーが指定されました"},
        {!k.minimum.isNull() && !isNumber, "数値型以外でminimumキーが指定されました"},
        {!k.maximum.isNull() && !isNumber, "数値型以外でmaximumキーが指定されました"},
        {k.minProperties && !isObject, "object型以外でminPropertiesキーが指定されました"},
        {k.maxProperties && !isObject, "object型以外でmaxPropertiesキーが指定されました"},
        {k.minItems && !isArray, "array型以外でminItemsキーが指定されました"},
        {k.maxItems && !isArray, "array型以外でmaxItemsキーが指定されました"},
    };
    for (auto& check : checks)
        if (check.isWrong) schemaParseError(check.message);

    // A null node gives no value, so an absent bound stays absent, while the callers replace an
    // absent default with zero.
    auto number = [](const Node& node, auto convert) {
        return node.isNull() ? std::nullopt : std::optional(convert(node));
    };
    // The default of 0 may lie outside the bounds at this point; the constructor moves it inside.
    if (type == NumberSchema::NAME)
        return std::make_shared<NumberSchema>(k.description, k.isOptional,
                                              number(k.defaultValue, toDouble).value_or(0.0),
                                              number(k.minimum, toDouble), number(k.maximum, toDouble));
    if (type == IntegerSchema::NAME)
        return std::make_shared<IntegerSchema>(k.description, k.isOptional, number(k.defaultValue, toInt64).value_or(0),
                                               number(k.minimum, toInt64), number(k.maximum, toInt64));
    if (type == BooleanSchema::NAME)
        return std::make_shared<BooleanSchema>(k.description, k.isOptional,
                                               !k.defaultValue.isNull() && k.defaultValue.asBool());
    if (type == StringSchema::NAME)
        return std::make_shared<StringSchema>(k.description, k.isOptional, textOrNone(k.defaultValue));
    if (type == NullSchema::NAME) return std::make_shared<NullSchema>(k.description, k.isOptional);
    if (type == AnySchema::NAME) return std::make_shared<AnySchema>(k.description, k.isOptional, k.defaultValue);
    // A null item schema is allowed here: the constructor puts an AnySchema in its place.
    if (isArray)
        return std::make_shared<ArraySchema>(k.items.isNull() ? nullptr : deserialize(k.items), k.description,
                                             k.isOptional, k.minItems, k.maxItems);
    if (!isObject) schemaParseError("未対応の型が指定されました : " + type);

    // Absent and empty are kept apart, because the constructor opens an object to any member when
    // neither properties nor patterns were given. An empty `properties: {}` doesn't have that
    // effect.
    std::optional<ObjectSchema::Properties_> properties;
    if (!k.properties.isNull()) {
        properties.emplace();
        for (auto [key, node] : k.properties.asMap()) properties->set(key.text(), deserialize(node));
    }
    std::optional<std::vector<ObjectSchema::Pattern>> patterns;
    if (!k.patternProperties.isNull()) {
        patterns.emplace();
        // The list follows the order in which the map yields its keys, and that order matters:
        // `firstPattern` takes the first match. The text is stored beside the regex for messages
        // and for writing the schema back.
        for (auto [key, node] : k.patternProperties.asMap())
            patterns->push_back({key.string(), base::Regex(key.text()), deserialize(node)});
    }
    // Without the keyword, additional properties are allowed.
    return std::make_shared<ObjectSchema>(std::move(properties), std::move(patterns), k.description, k.isOptional,
                                          k.additionalProperties.value_or(true), k.minProperties, k.maxProperties,
                                          k.commonClass);
}

void SchemaBase::schemaParseError(const std::string& mes) { throw ParseError("[YAMLスキーマパースエラー]\n" + mes); }
// Faults of a document end as the same ParseError with the same prefix as faults of a schema, so a
// caller can't tell them apart by type.
void SchemaBase::yamlParseError(const std::string& mes) { schemaParseError(mes); }
void SchemaBase::castError(const Node& target, const char* to) const {
    yamlParseError("キャストに失敗 : " + textOf(target) + " → " + to);
}

// Makes one level of the fault chain. `message` is null where a nested fault is passed on, so
// outer levels tell the place and the innermost tells the reason. For the text abc against an
// integer schema without description the result is "Invalid type | { type : abc} → { type :
// IntegerSchema, desc :  }".
SchemaBase::Fault SchemaBase::simpleVldRet(const Node& target, const char* message, Fault innerError) const {
    std::string text = "{ type : " + (target.isNull() ? "null" : textOf(target));
    if (target.isMap()) {
        text += ", data : {";
        // Shows the members one level deep; nested nodes are left to textOf().
        for (auto [key, node] : target.asMap()) text += key.string() + " : " + textOf(node) + ", ";
        text += "}";
    }
    text += "} → { type : " + std::string(ClassName()) + ", desc : " + Description.value_or("") + " }";
    if (message) text = message + (" | " + text);
    return std::make_unique<ValidateErrorInfo>(ValidateErrorInfo{std::move(text), std::move(innerError)});
}

// Builds a new value on each call. It refers to this schema, so it must not be used after the
// schema is gone.
std::shared_ptr<ValueBase> SchemaBase::DefaultRawValueasBase() const {
    return ValueBase::createFromRawValue(DefaultRawValueAsObject, this);
}

// The type is written in any case, other keywords mostly where they differ from what `deserialize`
// would assume. The parts that depend on the kind come from `serializeCore`.
Node SchemaBase::serialize() const {
    Node::Map ret;
    ret.set("type", Name());
    if (Description && !Description->empty()) ret.set("description", *Description);
    if (IsOptional) ret.set("optional", true);
    serializeCore(ret);
    return ret;
}

// --- numbers

template <class TValue, class TRaw>
SchemaNumericalStruct<TValue, TRaw>::SchemaNumericalStruct(SchemaBase::Text description, bool isOptional,
                                                           TRaw defaultRawValue, Bound minimum, Bound maximum)
    : SchemaSimple<TValue, TRaw>(std::move(description), isOptional, defaultRawValue),
      Minimum(minimum),
      Maximum(maximum) {
    // Bounds are compared first, because moving the default inside makes sense just for a range
    // that isn't empty. Equal bounds are fine and allow a single value.
    if (minimum && maximum && *maximum < *minimum)
        this->schemaParseError("範囲の定義が不正です : min=" + toText(*minimum) + ", max=" + toText(*maximum));
    TRaw& value = this->DefaultRawValue;
    // With minimum 5 and no default given, 0 becomes 5. With maximum -1 it becomes -1.
    if (minimum && value < *minimum) value = *minimum;
    if (maximum && !(value <= *maximum)) value = *maximum; // what is no number counts as above
    // The base class was built with the default as it came in, so its node has to be replaced, or
    // `DefaultRawValueasBase` would return the value from before the move.
    this->DefaultRawValueAsObject = Node(value);
}

// The upper test is written as !(src <= max) so that NaN fails it. NaN passes the lower test, so
// without a maximum it is accepted.
template <class TValue, class TRaw>
bool SchemaNumericalStruct<TValue, TRaw>::checkRange(TRaw src) const {
    return !(Minimum && src < *Minimum) && !(Maximum && !(src <= *Maximum));
}

// Applies the same rule as `checkRange`, but throws and hands the value back, so `cast` can return
// the result directly.
template <class TValue, class TRaw>
TRaw SchemaNumericalStruct<TValue, TRaw>::checkCastRange(TRaw src) const {
    if (Minimum && src < *Minimum)
        this->yamlParseError("最小値を超えています : min=" + toText(*Minimum) + ", value=" + toText(src));
    if (Maximum && !(src <= *Maximum))
        this->yamlParseError("最大値を超えています : max=" + toText(*Maximum) + ", value=" + toText(src));
    return src;
}

template <class TValue, class TRaw>
void SchemaNumericalStruct<TValue, TRaw>::serializeCore(Node::Map& ret) const {
    if (Minimum) ret.set("minimum", *Minimum);
    if (Maximum) ret.set("maximum", *Maximum);
    // Zero can be left out because reading assumes it. Where the bounds exclude zero, the
    // constructor has already moved the default to a bound, so it is written.
    if (this->DefaultRawValue != 0) ret.set("default", this->DefaultRawValue);
}

// Tests the bounds whatever the width of the number, unlike `cast`.
SchemaBase::Fault NumberSchema::validate(const Node& target) const {
    if (!target.isSigned() && !target.is<float>() && !target.is<double>()) return simpleVldRet(target, "Invalid type");
    if (!checkRange(target.asDouble())) return simpleVldRet(target, "Target value, is out of range");
    return nullptr;
}
// A double is returned without a look at the bounds; floats and signed integers are tested. With
// maximum 10, the double 12.5 comes back as it is and the integer 12 throws. Use `validate` where
// the bounds must hold for doubles as well.
double NumberSchema::cast(const Node& target) const {
    if (target.is<double>()) return target.asDouble();
    if (!target.isSigned() && !target.is<float>()) castError(target, "double");
    return checkCastRange(target.asDouble());
}
std::shared_ptr<NumberValue> NumberSchema::parse(const Node& target) const {
    return std::make_shared<NumberValue>(*this, cast(target));
}

SchemaBase::Fault IntegerSchema::validate(const Node& target) const {
    if (!target.isSigned()) return simpleVldRet(target, "Invalid type");
    if (!checkRange(target.asInt64())) return simpleVldRet(target, "Target value is out of range");
    return nullptr;
}
// The kind is checked first, since the width matters just among signed integers. With maximum 10,
// a 64-bit 12 is returned and a 32-bit 12 throws, while `validate` reports both.
int64_t IntegerSchema::cast(const Node& target) const {
    if (!target.isSigned()) castError(target, "Int64");
    return target.is<int64_t>() ? target.asInt64() : checkCastRange(target.asInt64());
}
std::shared_ptr<IntegerValue> IntegerSchema::parse(const Node& target) const {
    return std::make_shared<IntegerValue>(*this, cast(target));
}

// --- other simple kinds

SchemaBase::Fault BooleanSchema::validate(const Node& target) const {
    // Any signed integer passes, not just 0 and 1.
    return target.isBool() || target.isSigned() ? nullptr : simpleVldRet(target, "Invalid type");
}
bool BooleanSchema::cast(const Node& target) const {
    if (target.isBool()) return target.asBool();
    if (!target.isSigned()) castError(target, "bool");
    // 1 is true and every other integer is false, so 2 and -1 give false. The "optional" keyword
    // follows the same rule.
    return target.asInt64() == 1;
}
std::shared_ptr<BooleanValue> BooleanSchema::parse(const Node& target) const {
    return std::make_shared<BooleanValue>(*this, cast(target));
}
void BooleanSchema::serializeCore(Node::Map& ret) const {
    if (DefaultRawValue) ret.set("default", true);
}

SchemaBase::Fault StringSchema::validate(const Node& target) const {
    return target.isNull() || target.isText() ? nullptr : simpleVldRet(target, "Invalid type");
}
// Null is a legal string and stays apart from an empty one. Other kinds end in an error of
// base::Value, not in a ParseError.
std::optional<std::string> StringSchema::cast(const Node& target) const { return textOrNone(target); }
std::shared_ptr<StringValue> StringSchema::parse(const Node& target) const {
    return std::make_shared<StringValue>(*this, cast(target));
}
void StringSchema::serializeCore(Node::Map& ret) const {
    // An empty default is left out like a missing one, so it reads back as no default.
    if (DefaultRawValue && !DefaultRawValue->empty()) ret.set("default", *DefaultRawValue);
}

SchemaBase::Fault NullSchema::validate(const Node& target) const {
    return target.isNull() ? nullptr : simpleVldRet(target, "Invalid type");
}
Node NullSchema::cast(const Node& target) const {
    if (!target.isNull()) castError(target, "null");
    return target;
}
// The node isn't looked at: where `cast` throws on anything but null, this gives a NullValue.
std::shared_ptr<NullValue> NullSchema::parse(const Node&) const { return std::make_shared<NullValue>(*this); }

SchemaBase::Fault AnySchema::validate(const Node&) const { return nullptr; }
Node AnySchema::cast(const Node& target) const { return target; }
std::shared_ptr<AnyValue> AnySchema::parse(const Node& target) const {
    return std::make_shared<AnyValue>(*this, target);
}
void AnySchema::serializeCore(Node::Map& ret) const {
    if (!DefaultRawValue.isNull()) ret.set("default", DefaultRawValue);
}

// --- arrays

ArraySchema::ArraySchema(SchemaPtr item, Text description, bool isOptional, Count minItems, Count maxItems)
    : SchemaSimple(std::move(description), isOptional, Node()),
      Item(item ? std::move(item) : std::make_shared<AnySchema>()),
      MinItems(minItems.value_or(0)),
      MaxItems(maxItems) {
    // The start of the message is shared by both tests. A negative maximum needs no test of its
    // own: -1 either lies below the minimum, or the minimum is negative too and fails in the
    // second test.
    const std::string min = "範囲の定義が不正です : minItems=" + toText(MinItems);
    if (maxItems && *maxItems < MinItems) schemaParseError(min + ", maxItems=" + toText(*maxItems));
    if (MinItems < 0) schemaParseError(min);
}

// Elements are checked before the count, so a bad element is reported even if the list is also too
// long. The first one ends the search and becomes the inner fault.
SchemaBase::Fault ArraySchema::validate(const Node& target) const {
    if (!target.isList()) return simpleVldRet(target, "Invalid type");
    for (const Node& element : target.asList())
        if (Fault fault = Item->validate(element)) return simpleVldRet(target, nullptr, std::move(fault));
    if (isOutside(target.size(), MinItems, MaxItems)) return simpleVldRet(target, "Properties count is out of range");
    return nullptr;
}

void ArraySchema::checkCount(size_t count) const {
    const std::string value = ", value.Count=" + std::to_string(count);
    if (int64_t(count) < MinItems)
        yamlParseError("最小要素数を超えています : minProperties=" + toText(MinItems) + value);
    if (MaxItems && int64_t(count) > *MaxItems)
        yamlParseError("最大要素数を超えています : maxProperties=" + toText(*MaxItems) + value);
}

// Each element goes through the item schema before the count is tested, so an element's error
// comes first. A null target isn't taken as an empty list; asList() throws on it, whereas objects
// let null through.
Node ArraySchema::cast(const Node& target) const {
    std::vector<Node> list;
    for (const Node& element : target.asList()) list.push_back(Item->castAsObj(element));
    checkCount(list.size());
    return list;
}
std::shared_ptr<ArrayValue> ArraySchema::parse(const Node& target) const {
    std::vector<std::shared_ptr<ValueBase>> list;
    for (const Node& element : target.asList()) list.push_back(Item->parseAsBase(element));
    checkCount(list.size());
    return std::make_shared<ArrayValue>(*this, std::move(list));
}
void ArraySchema::serializeCore(Node::Map& ret) const {
    // The item schema is written in any case, also the AnySchema that stands in for missing items.
    ret.set("items", Item->serialize());
    if (MinItems > 0) ret.set("minItems", MinItems);
    if (MaxItems) ret.set("maxItems", *MaxItems);
}

// --- objects

ObjectSchema::ObjectSchema(std::optional<Properties_> properties, std::optional<std::vector<Pattern>> patternProperties,
                           Text description, bool isOptional, bool allowAdditionalProperties, Count minProperties,
                           Count maxProperties, Text commonClassName)
    : SchemaSimple(std::move(description), isOptional, Node()),
      AllowAdditionalProperties(allowAdditionalProperties),
      MaxProperties(maxProperties),
      CommonClassName(std::move(commonClassName)) {
    // An object with neither keyword gets one pattern that finds the start of any name, with a
    // schema that accepts anything. Members then match this pattern before
    // `AllowAdditionalProperties` is asked, so forbidding additional ones has no effect on such an
    // object.
    if (!properties && !patternProperties)
        patternMap_.push_back({"^", base::Regex("^"), std::make_shared<AnySchema>()});
    if (properties) map_ = std::move(*properties);
    if (patternProperties) patternMap_ = std::move(*patternProperties);

    // Of three properties with one optional, `required` is 2 and `all` is 3. The minimum is then 2
    // unless given, and a given minimum of 1 is refused below, since two members must be there
    // anyway.
    const int64_t all = int64_t(map_.size());
    const int64_t required = std::count_if(map_.begin(), map_.end(), [](auto& p) { return !p.second->IsOptional; });
    MinProperties = minProperties.value_or(required);
    const std::string wrong = "範囲の定義が不正です : ";
    const std::string min = toText(MinProperties), max = toText(MaxProperties.value_or(0));
    if (MaxProperties && *MaxProperties < MinProperties)
        schemaParseError(wrong + "minProperties=" + min + ", maxProperties=" + max);
    if (MinProperties < required) schemaParseError(wrong + "minItems=" + min);
    // Past this point the named properties are the only possible members, so their number limits
    // both counts. Open objects and those with patterns can hold more and keep their maximum as
    // given, or none.
    if (AllowAdditionalProperties || !patternMap_.empty()) return;

    const std::string counts = ", properties.Count=" + toText(required) + "～" + toText(all);
    if (MinProperties > all) schemaParseError(wrong + "minItems=" + min + counts);
    if (MaxProperties && *MaxProperties > all) schemaParseError(wrong + "maxItems=" + max + counts);
    // With three named properties and no maximum given, the limit becomes 3.
    if (!MaxProperties) MaxProperties = all;
}

// The pointer leads into `patternMap_`; callers use it to compute an index or to go on searching
// behind it. Null means that no pattern matches.
const ObjectSchema::Pattern* ObjectSchema::firstPattern(std::string_view key) const {
    for (auto& pattern : patternMap_)
        if (pattern.regex.matches(key)) return &pattern;
    return nullptr;
}

// A named property wins over patterns. Unlike `validate` and `parse`, which settle for the first
// match, this refuses a name that several patterns match. A name allowed merely as an additional
// property has no schema and throws KeyNotFound.
const SchemaBase& ObjectSchema::operator[](std::string_view key) const {
    if (auto* schema = map_.find(key)) return **schema;
    const Pattern* found = firstPattern(key);
    if (!found) throw base::KeyNotFound("no property is named like this");
    // The search goes on just behind the first hit, which works because a vector keeps its
    // elements side by side.
    for (const Pattern* other = found + 1; other < patternMap_.data() + patternMap_.size(); other++)
        if (other->regex.matches(key)) throw base::DuplicateKey("several patterns match this name");
    return *found->schema;
}

// Goes over the members first, for patterns and names that aren't allowed, then over required
// patterns, then over named properties, and counts last. The first fault ends it. Null passes even
// where properties are required.
SchemaBase::Fault ObjectSchema::validate(const Node& target) const {
    if (target.isNull() || (target.isList() && target.empty()))
        return nullptr; // an empty map is written like that, too
    if (!target.isMap()) return simpleVldRet(target, "Invalid type");
    // One counter for each pattern, at the same index as in `patternMap_`.
    std::vector<int> found(patternMap_.size());
    for (auto [key, node] : target.asMap()) {
        if (!key.isText()) return simpleVldRet(target, "Invalid type");
        // Named properties wait for the loop over `map_`, which also notices missing ones.
        if (map_.contains(key.text())) continue;
        if (const Pattern* pattern = firstPattern(key.text())) {
            if (Fault fault = pattern->schema->validate(node)) return simpleVldRet(target, nullptr, std::move(fault));
            found[pattern - patternMap_.data()]++;
        } else if (!AllowAdditionalProperties) {
            return simpleVldRet(target, "Invalid additional property : " + key.string());
        }
    }
    // A pattern whose schema isn't optional needs at least one member. A member counts for the
    // first pattern it matches, so a later overlapping one may still be unmet. `parse` and `cast`
    // don't make this test.
    for (size_t i = 0; i < patternMap_.size(); i++)
        if (!patternMap_[i].schema->IsOptional && found[i] == 0)
            return simpleVldRet(target, "Property is not found : " + patternMap_[i].text);
    for (auto& [key, schema] : map_) {
        if (const Node* node = target.find(key)) {
            if (Fault fault = schema->validate(*node)) return simpleVldRet(target, nullptr, std::move(fault));
        } else if (!schema->IsOptional) {
            return simpleVldRet(target, "Property is not found : " + key);
        }
    }
    // Nobody counts the members of an open object from above here, only in `parse` and `cast`.
    if (isOutside(target.size(), MinProperties, AllowAdditionalProperties ? std::nullopt : MaxProperties))
        return simpleVldRet(target, "Properties count is out of range");
    return nullptr;
}

// The walk shared by `cast` and `parse`, which differ in what they do with a member. `add`
// receives members that have a schema, `addFree` additional ones. Named properties come first in
// schema order, then the rest as the document lists them.
template <class Add, class AddFree>
void ObjectSchema::parseOrCastCore(const Node& target, const Add& add, const AddFree& addFree) const {
    size_t count = 0;
    // Called for its error, so that a node of the wrong kind fails before any lookup, even if the
    // schema names no properties. An empty list fails here, though `validate` accepts it.
    target.asMap();
    for (auto& [key, schema] : map_) {
        // An absent optional member is neither added nor counted. An absent required one makes
        // at() throw below.
        if (schema->IsOptional && !target.contains(key)) continue;
        add(key, *schema, target.at(key));
        count++;
    }
    for (auto [key, node] : target.asMap()) {
        if (map_.contains(key.text())) continue;
        if (const Pattern* pattern = firstPattern(key.text()))
            add(key.string(), *pattern->schema, node);
        else if (AllowAdditionalProperties)
            addFree(key.string(), node);
        else
            yamlParseError("スキーマに準じていません : ( 不正な追加プロパティ : " + key.string() + " )");
        count++;
    }
    // The count is complete only after both loops. The maximum holds for open objects as well.
    const std::string value = ", value.Count=" + std::to_string(count);
    if (int64_t(count) < MinProperties)
        yamlParseError("最小要素数を超えています : minProperties=" + toText(MinProperties) + value);
    if (MaxProperties && int64_t(count) > *MaxProperties)
        yamlParseError("最大要素数を超えています : maxProperties=" + toText(*MaxProperties) + value);
}

Node ObjectSchema::cast(const Node& target) const {
    if (target.isNull()) return target;
    Node::Map map;
    parseOrCastCore(
        target,
        [&](const std::string& key, const SchemaBase& schema, const Node& node) {
            map.set(key, schema.castAsObj(node));
        },
        [&](const std::string& key, const Node& node) { map.set(key, node); });
    return map;
}
std::shared_ptr<ObjectValue> ObjectSchema::parse(const Node& target) const {
    // Null gives no value object at all, so members and elements of parsed values can be null
    // pointers.
    if (target.isNull()) return nullptr;
    // Values keep a reference to their schema, so the one for additional members must outlive this
    // call; a static does.
    static const AnySchema anything;
    base::OrderedMap<std::string, std::shared_ptr<ValueBase>> map;
    parseOrCastCore(
        target,
        [&](const std::string& key, const SchemaBase& schema, const Node& node) {
            map.set(key, schema.parseAsBase(node));
        },
        [&](const std::string& key, const Node& node) { map.set(key, anything.parse(node)); });
    return std::make_shared<ObjectValue>(*this, std::move(map));
}

void ObjectSchema::serializeCore(Node::Map& ret) const {
    if (!map_.empty()) {
        Node::Map properties;
        for (auto& [key, schema] : map_) properties.set(key, schema->serialize());
        ret.set("properties", properties);
    }
    if (!patternMap_.empty()) {
        Node::Map patterns;
        for (auto& pattern : patternMap_) patterns.set(pattern.text, pattern.schema->serialize());
        ret.set("patternProperties", patterns);
    }
    if (!AllowAdditionalProperties) return;
    ret.set("additionalProperties", true);
    auto required = std::count_if(map_.begin(), map_.end(), [](auto& p) { return !p.second->IsOptional; });
    // The constructor derives the minimum from the required properties, so just a higher one is
    // worth writing: with two required, 2 is left out and 3 is written.
    if (MinProperties > required) ret.set("minProperties", MinProperties);
    if (MaxProperties) ret.set("maxProperties", *MaxProperties);
}

// --- values

std::shared_ptr<ValueBase> ValueBase::createFromRawValue(const Node& value, const SchemaBase* type) {
    // The kind of schema picks the value class, and the raw value must fit it; the numeric
    // constructors see to that by storing their default in their own raw type. A null `type` fails
    // every cast and ends in the exception at the bottom.
    if (auto* schema = dynamic_cast<const NumberSchema*>(type))
        return std::make_shared<NumberValue>(*schema, value.as<double>());
    if (auto* schema = dynamic_cast<const IntegerSchema*>(type))
        return std::make_shared<IntegerValue>(*schema, value.as<int64_t>());
    if (auto* schema = dynamic_cast<const BooleanSchema*>(type))
        return std::make_shared<BooleanValue>(*schema, value.asBool());
    if (auto* schema = dynamic_cast<const StringSchema*>(type))
        return std::make_shared<StringValue>(*schema, textOrNone(value));
    if (auto* schema = dynamic_cast<const NullSchema*>(type)) return std::make_shared<NullValue>(*schema);
    // The raw value is ignored for objects and arrays: their default holds no container, which is
    // different from an empty one.
    if (auto* schema = dynamic_cast<const ObjectSchema*>(type))
        return std::make_shared<ObjectValue>(*schema, std::nullopt);
    if (auto* schema = dynamic_cast<const ArraySchema*>(type))
        return std::make_shared<ArrayValue>(*schema, std::nullopt);
    if (auto* schema = dynamic_cast<const AnySchema*>(type))
        return std::make_shared<AnyValue>(*schema, value.as<double>());
    throw std::invalid_argument("type");
}

std::shared_ptr<ValueBase> ObjectValue::operator[](std::string_view key) const {
    // The schema is looked up first, so a name without property or pattern throws even if the
    // object holds it as an additional member.
    const SchemaBase& schema = NodeType[key];
    // value() throws on a default object, which has no map. A member that was parsed from null is
    // found and returned as a null pointer.
    if (auto* found = Value.value().find(key)) return *found;
    if (!schema.IsOptional) throw base::KeyNotFound("the member isn't there");
    return schema.DefaultRawValueasBase();
}

std::shared_ptr<ValueBase> ArrayValue::operator[](int index) const {
    const auto& list = Value.value();
    // at() throws for an index past the end. A negative one becomes a huge size_t and throws too.
    if (!NodeType.IsOptional) return list.at(size_t(index));
    if (index >= 0 && size_t(index) < list.size() && list[index]) return list[index];
    return NodeType.DefaultRawValueasBase();
}

}
