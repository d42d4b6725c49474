/*
 * Reads JSON into a ValueTree and writes values back as JSON. readJson hands its text to the tree,
 * where the parser decodes it in place and reports each find to Builder. Builder keeps finished
 * values on a stack of words; when an array or object closes, its words move into the tree and one
 * value that refers to them takes their place, until just the outermost is left. Writing is a
 * plain recursion over the value's kinds. keyGivenTwice is a separate pass that builds no values.
 */
#include "base/Json.h"
#include "base/ValueTree.h"
#include <charconv>
#include <cmath>
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <set>

namespace base {
namespace {

using Kind = Value::Kind;

// Takes what the parser finds. Texts were decoded where they stood, so they stay there.
class Builder : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Builder> {
public:
    explicit Builder(ValueTree& tree) : tree_(tree) {}

    bool Null() { return push({uintptr_t(Kind::Null), 0}); }
    bool Bool(bool value) { return push({uintptr_t(Kind::Bool), value}); }
    // The parser's own conversion takes 0e99 for a large number.
    bool RawNumber(const char* text, unsigned size, bool) {
        const char* end = text + size;
        if (std::string_view(text, size).find_first_of(".eE") == std::string_view::npos) {
            int64_t whole;
            // A whole number beyond int64 falls through and becomes a double, as
            // 9223372036854775808 does.
            if (std::from_chars(text, end, whole).ec == std::errc()) return push({uintptr_t(Kind::Int64), whole});
        }
        double real = 0; // what is too small stays so
        // Too large and too small are both out of range here, and strtod tells them apart: 1e400
        // becomes infinity and is refused below, 1e-400 becomes 0 or nearly so and passes.
        if (std::from_chars(text, end, real).ec == std::errc::result_out_of_range)
            real = std::strtod(std::string(text, size).c_str(), nullptr);
        // Giving false stops the parser, and readJson then throws.
        return std::isfinite(real) && push({uintptr_t(Kind::Double), std::bit_cast<int64_t>(real)});
    }
    bool String(const char* text, unsigned size, bool) { return push(tree_.reach(Kind::Text, offset(text), size)); }
    bool Key(const char* text, unsigned size, bool) {
        // Offset and size share one word, and the value's two words follow it, so an entry lies on
        // the stack in the layout that the tree's maps take.
        words_.push_back(std::bit_cast<int64_t>(std::array<uint32_t, 2>{offset(text), size}));
        return true;
    }
    // A refusal leaves depth_ above the limit, which is how tooDeep knows of it afterwards.
    bool StartObject() { return ++depth_ <= deepest; }
    bool StartArray() { return ++depth_ <= deepest; }
    bool EndArray(unsigned count) {
        // The elements are the topmost count values of words_; take copies them and drops them
        // before the list itself is pushed.
        uint32_t first = tree_.reserveList(count);
        take(first, count * ValueTree::valueSteps);
        return push(tree_.reach(Kind::List, first, count));
    }
    bool EndObject(unsigned count) {
        uint32_t first = tree_.reserveMap(count);
        size_t from = words_.size() - size_t{count} * ValueTree::entrySteps;
        tree_.copy(first, words_.data() + from, count * ValueTree::entrySteps);
        // Fewer keys than entries means that a name came twice. The entries are still on words_,
        // so they are thinned out there and copied again over the first attempt.
        if (tree_.closeMap(first, count) != count) {
            count = keepLast(from, count);
            tree_.copy(first, words_.data() + from, count * ValueTree::entrySteps);
            tree_.closeMap(first, count);
        }
        // Not earlier, since keepLast needs these words.
        words_.resize(from);
        --depth_;
        return push(tree_.reach(Kind::Map, first, count));
    }

    // To be called after a successful parse, when words_ holds the outermost value and nothing
    // else.
    uint32_t root() {
        uint32_t node = tree_.reserve(ValueTree::valueSteps);
        tree_.copy(node, words_.data(), ValueTree::valueSteps);
        return node;
    }
    bool tooDeep() const { return depth_ > deepest; }

private:
    static constexpr int deepest = 512;

    uint32_t offset(const char* text) const { return static_cast<uint32_t>(text - tree_.received()); }
    bool push(ValueTree::Plain value) {
        words_.push_back(static_cast<int64_t>(value.tag));
        words_.push_back(value.payload);
        return true;
    }
    void take(uint32_t node, uint32_t steps) {
        tree_.copy(node, words_.data() + words_.size() - steps, steps);
        words_.resize(words_.size() - steps);
        --depth_;
    }
    // Moves entries together in place: a name keeps its first position and gets its last value.
    // {"a":1,"b":2,"a":3} becomes a:3, b:2, and the result is 2.
    uint32_t keepLast(size_t from, uint32_t count) {
        std::unordered_map<std::string_view, size_t> seen;
        size_t to = from;
        for (size_t entry = from; entry < from + size_t{count} * ValueTree::entrySteps;
             entry += ValueTree::entrySteps) {
            auto [text, size] = std::bit_cast<std::array<uint32_t, 2>>(words_[entry]);
            auto [old, isNew] = seen.try_emplace(std::string_view(tree_.received() + text, size), to);
            // The target never lies behind the entry being read, so no unread entry is
            // overwritten.
            std::copy_n(words_.begin() + static_cast<std::ptrdiff_t>(entry), ValueTree::entrySteps,
                        words_.begin() + static_cast<std::ptrdiff_t>(old->second));
            if (isNew) to += ValueTree::entrySteps;
        }
        return static_cast<uint32_t>((to - from) / ValueTree::entrySteps);
    }

    ValueTree& tree_;
    std::vector<int64_t> words_; // values, and keys before those of open objects
    int depth_ = 0;
};

void writeText(std::string& out, std::string_view text) {
    static constexpr char digits[] = "0123456789abcdef";
    out += '"';
    for (char c : text) {
        switch (c) {
        case '"': out += "\\\""; break;
        case '\\': out += "\\\\"; break;
        case '\b': out += "\\b"; break;
        case '\f': out += "\\f"; break;
        case '\n': out += "\\n"; break;
        case '\r': out += "\\r"; break;
        case '\t': out += "\\t"; break;
        default:
            // The cast matters where char is signed: bytes of UTF-8 from 0x80 up would be
            // negative, but have to pass unchanged.
            if (static_cast<unsigned char>(c) >= 0x20) {
                out += c;
            } else {
                out += "\\u00";
                out += digits[c >> 4];
                out += digits[c & 15];
            }
        }
    }
    out += '"';
}

// Keeps the type of the value, since to_chars writes the shortest digits that give it back: a
// float of 0.1 is "0.1", where a double made from it would show many more. NaN and infinity, which
// JSON lacks, become null.
template <class T>
void writeReal(std::string& out, T value) {
    if (!std::isfinite(value)) {
        out += "null";
        return;
    }
    char digits[40];
    std::string_view text(digits, static_cast<size_t>(std::to_chars(digits, std::end(digits), value).ptr - digits));
    out += text;
    if (text.find_first_of(".e") == std::string_view::npos) out += ".0"; // else it would be read as an integer
}

void write(std::string& out, const Value& value) {
    bool first = true;
    auto comma = [&] {
        if (!first) out += ',';
        first = false;
    };
    switch (value.kind()) {
    case Kind::Null: out += "null"; break;
    case Kind::Bool: out += value.asBool() ? "true" : "false"; break;
    // Needs its own case, as the upper half doesn't fit int64. readJson gives such a number back
    // as a double.
    case Kind::UInt64: out += std::to_string(value.asUInt64()); break;
    case Kind::Float: writeReal(out, value.asFloat()); break;
    case Kind::Double: writeReal(out, value.asDouble()); break;
    case Kind::Text: writeText(out, value.asText()); break;
    case Kind::List:
        out += '[';
        for (const Value& element : value.asList()) {
            comma();
            write(out, element);
        }
        out += ']';
        break;
    case Kind::Map:
        out += '{';
        for (auto [key, its] : value.asMap()) {
            comma();
            writeText(out, key.string());
            out += ':';
            write(out, its);
        }
        out += '}';
        break;
    case Kind::Bytes:
    case Kind::Extension:
    case Kind::Object: throw WrongKind("a value of this kind has no form in JSON");
    // The remaining kinds are written as signed integers.
    default: out += std::to_string(value.asInt64());
    }
}

}

Value readJson(std::string text) {
    while (!text.empty() && text.back() == '\0') text.pop_back();
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
    // From here on the tree owns the text; the offsets that Builder stores count from its buffer.
    ValueTree tree(std::move(text));
    rapidjson::InsituStringStream stream(tree.received());
    Builder builder(tree);
    rapidjson::Reader reader;
    // Iterative parsing keeps nested input off the call stack, and numbers as strings make the
    // parser call RawNumber.
    constexpr unsigned flags =
        rapidjson::kParseInsituFlag | rapidjson::kParseIterativeFlag | rapidjson::kParseNumbersAsStringsFlag;
    rapidjson::ParseResult result = reader.Parse<flags>(stream, builder);
    // Asked before the result, because a refusal by Builder is also a parse error and would get a
    // vaguer message.
    if (builder.tooDeep()) throw FormatError("JSON: nested too deep");
    if (!result) {
        throw FormatError("JSON: " + std::string(rapidjson::GetParseError_En(result.Code())) + " At byte " +
                          std::to_string(result.Offset()));
    }
    // The stream takes a NUL for the end, so a text like "1", NUL, "2" parses well but stops short
    // of its size.
    if (stream.Tell() != tree.receivedSize()) throw FormatError("JSON: a NUL stands inside the text");
    return tree.end(builder.root());
}

std::optional<std::pair<std::string, size_t>> keyGivenTwice(const std::string& text) {
    struct Keys : rapidjson::BaseReaderHandler<rapidjson::UTF8<>, Keys> {
        rapidjson::StringStream& stream;
        // One set of names for each object that is open, so {"a":{"a":1}} has no name twice.
        std::vector<std::set<std::string, std::less<>>> open;
        std::optional<std::pair<std::string, size_t>> found;

        explicit Keys(rapidjson::StringStream& stream) : stream(stream) {}
        bool StartObject() { return open.emplace_back(), true; }
        bool EndObject(unsigned) { return open.pop_back(), true; }
        bool Key(const char* key, unsigned size, bool) {
            if (open.back().emplace(key, size).second) return true;
            found = {std::string(key, size), stream.Tell()};
            // Ends the parse at the first find.
            return false;
        }
    };
    rapidjson::StringStream stream(text.c_str());
    Keys keys(stream);
    // The result is dropped: text with a syntax error gives nothing, unless a name came twice
    // before it.
    rapidjson::Reader().Parse<rapidjson::kParseIterativeFlag>(stream, keys);
    return keys.found;
}

std::string writeJson(const Value& value) {
    std::string out;
    write(out, value);
    return out;
}

}
