#include "core/yaml/YamlSchema.h"
#include "base/Json.h"
#include <gmock/gmock.h>

using namespace YamlSchema;
using testing::HasSubstr;

static SchemaPtr schema(const char* json) { return SchemaBase::deserialize(base::readJson(json)); }
static std::string errorOf(const std::function<void()>& f) {
    try {
        f();
    } catch (const ParseError& e) {
        return std::string(e.what()).substr(std::string("[YAMLスキーマパースエラー]\n").size());
    } catch (const base::ValueError&) {
        return "wrong kind";
    }
    return "";
}
static std::string reason(const SchemaBase& schema, const Node& node) {
    auto fault = schema.validate(node);
    if (!fault) return "";
    while (fault->InnerError) fault = std::move(fault->InnerError);
    return fault->Message.substr(0, fault->Message.find(" | "));
}

TEST(YamlSchema, RefusesFaultySchemas) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"type": "integer", "minimum": 5, "maximum": 3})", "範囲の定義が不正です : min=5, max=3"},
        {R"({})", "未対応の型が指定されました : "},
        {R"({"type": "string", "minimum": 1})", "数値型以外でminimumキーが指定されました"},
        {R"({"type": "string", "size": 1})", "未対応のキーです:size"},
        {R"([1])", "OneOf定義は未対応です"},
        {R"(1)", "wrong kind"},
        {R"({"type": "array", "minItems": 2, "maxItems": 1})", "範囲の定義が不正です : minItems=2, maxItems=1"},
        {R"({"type": "object", "additionalProperties": false, "minProperties": 3,
             "properties": {"a": "integer", "b": {"type": "string", "optional": true}}})",
         "範囲の定義が不正です : minItems=3, properties.Count=1～2"},
        {R"({"type": "object", "minProperties": 0, "properties": {"a": "integer"}})",
         "範囲の定義が不正です : minItems=0"},
    };
    for (auto& [json, message] : cases) EXPECT_EQ(errorOf([&] { schema(json); }), message) << json;
}

TEST(YamlSchema, WritesWhatItRead) {
    const std::pair<const char*, const char*> cases[] = {
        {R"("integer")", R"({"type":"integer"})"},
        {R"({"type":"integer","minimum":5,"optional":1})",
         R"({"type":"integer","optional":true,"minimum":5,"default":5})"},
        {R"({"type":"string","description":"a\nb","optional":2})", R"({"type":"string","description":"a。b"})"},
        {R"({"type":"array","items":"integer"})", R"({"type":"array","items":{"type":"any","optional":true}})"},
        {R"({"type":"object"})",
         R"({"type":"object","patternProperties":{"^":{"type":"any","optional":true}},"additionalProperties":true})"},
    };
    for (auto& [json, written] : cases) EXPECT_EQ(base::writeJson(schema(json)->serialize()), written);
}

TEST(YamlSchema, ChecksAndCastsNodes) {
    auto level = schema(R"({"type": "integer", "minimum": 0, "maximum": 10})");
    auto open =
        schema(R"({"type": "object", "maxProperties": 1, "properties": {"a": {"type": "any", "optional": true}}})");
    auto closed = schema(R"({"type": "object", "properties": {"a": "integer"}, "additionalProperties": false})");
    auto pattern = schema(R"({"type": "object", "patternProperties": {"^x": "integer"}})");
    auto pair = schema(R"({"type": "array", "items": {"type": "integer"}, "minItems": 2})");
    struct Case {
        SchemaPtr schema;
        Node node;
        const char* reason;
        const char* castError;
    } cases[] = {
        {level, 11, "Target value is out of range", "最大値を超えています : max=10, value=11"},
        {level, int64_t(11), "Target value is out of range", ""},
        {level, 5.0, "Invalid type", "キャストに失敗 : 5 → Int64"},
        {schema(R"("number")"), 1.5f, "", ""},
        {schema(R"("boolean")"), 2, "", ""},
        {schema(R"("string")"), Node(), "", ""},
        {schema(R"("string")"), 1, "Invalid type", "wrong kind"},
        {schema(R"("null")"), 1, "Invalid type", "キャストに失敗 : 1 → null"},
        {closed, Node(), "", ""},
        {closed, Node::list({}), "", "wrong kind"},
        {closed, Node::map({{"a", 1}, {"k", 1}}), "Invalid additional property : k",
         "スキーマに準じていません : ( 不正な追加プロパティ : k )"},
        {closed, Node::map(), "Property is not found : a", "wrong kind"},
        {open, Node::map({{"a", 1}, {"b", 1}}), "", "最大要素数を超えています : maxProperties=1, value.Count=2"},
        {pattern, Node::map({{"y", 1}}), "Property is not found : ^x", ""},
        {pair, Node::list({1}), "Properties count is out of range",
         "最小要素数を超えています : minProperties=2, value.Count=1"},
        {pair, Node::list({1, "b", "c"}), "Invalid type", "キャストに失敗 : b → Int64"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(reason(*c.schema, c.node), c.reason) << c.node.describe();
        EXPECT_EQ(errorOf([&] { c.schema->castAsObj(c.node); }), c.castError) << c.node.describe();
    }
    EXPECT_EQ(level->validate("abc")->Message, "Invalid type | { type : abc} → { type : IntegerSchema, desc :  }");
}

TEST(YamlSchema, GivesDefaultsForAbsentMembers) {
    auto type = schema(R"({"type": "object", "properties": {"hp": {"type": "integer", "optional": true, "default": 7},
                           "tags": {"type": "array", "optional": true}}})");
    auto value =
        std::static_pointer_cast<ObjectValue>(type->parseAsBase(Node::map({{"tags", Node::list({1})}, {"z", 2}})));
    EXPECT_EQ((*value)["hp"]->ValueAsObject(), Node(int64_t(7)));
    auto tags = std::static_pointer_cast<ArrayValue>((*value)["tags"]);
    EXPECT_EQ((*tags)[0]->ValueAsObject(), Node(1));
    EXPECT_TRUE((*tags)[5]->ValueAsObject().isNull());
    EXPECT_EQ(value->Value->at("z")->ValueAsObject(), Node(2));
    EXPECT_THROW((*value)["z"], base::KeyNotFound);
}
