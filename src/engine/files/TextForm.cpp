/*
 * Reads and writes trees of objects and components as indented text. TextForm::read() goes line by
 * line and keeps the chain of nodes that the next line can belong to, while Reader takes apart
 * names and values and counts lines for the errors. Node::toValue() turns the result into the same
 * kind of map that Writer takes, and Writer puts in quotes what would otherwise read as something
 * else. Both sides share the theme: "$name" is replaced by its value when reading, and a list
 * equal to a theme's value is written as its name.
 */
#include "engine/files/TextForm.h"
#include <algorithm>
#include <charconv>
#include <cstring>

namespace engine {

using base::Value;

namespace {

constexpr int Step = 4;     // blanks of one level
constexpr int Deepest = 32; // levels, as many as the game can read again

// strchr() finds the closing '\0' of its string too, so the '\0' that peek() gives at the end
// isn't part of a word either.
bool isWord(char c) { return !strchr(" \t\r\n,=()[]{}\"#", c); }

// Reads values, counting lines.
class Reader {
public:
    // The text isn't copied and the theme is held by reference: both must outlive the reader.
    Reader(std::string_view text, const TextForm::Theme& theme) : text_(text), theme_(theme) {}

    // Right only because next() alone moves `at_`; whatever steps over a character has to go
    // through it.
    int line = 1;

    [[noreturn]] void fail(const std::string& what) const { throw TextForm::Error(line, what); }
    bool atEnd() const { return at_ == text_.size(); }
    char peek() const { return atEnd() ? '\0' : text_[at_]; }
    bool take(char c) {
        if (peek() != c) return false;
        next();
        return true;
    }
    // Must not be called at the end of the text, since the index isn't checked.
    void next() {
        if (text_[at_++] == '\n') line++;
    }

    int indentation() {
        int blanks = 0;
        while (take(' ')) blanks++;
        return blanks;
    }
    void skipBlanks() {
        while (peek() == ' ') next();
    }
    // Over line ends and comments too, as between brackets.
    void skipAll() {
        for (;; next()) {
            // A "#" starts a comment only behind a blank or a line end, and only if it can't be a
            // colour: "# red" is skipped, but "#facade" has six hex digits and is read as a value.
            if (peek() == '#' && at_ > 0 && strchr(" \n", text_[at_ - 1]) && !isColour()) skipLine();
            if (atEnd() || !strchr(" \r\n", peek())) return;
        }
    }
    void skipLine() {
        while (!atEnd() && peek() != '\n') next();
    }
    // Stops in front of the line end without taking it. Blanks are skipped even when the answer is
    // no, so the caller stands at the next word.
    bool atLineEnd() {
        skipBlanks();
        if (peek() == '#') skipLine();
        if (peek() == '\r') next();
        return atEnd() || peek() == '\n';
    }

    std::string word(const char* expected) {
        size_t begin = at_;
        while (!atEnd() && isWord(peek())) next();
        if (at_ == begin) fail(std::string("expected ") + expected);
        return std::string(text_.substr(begin, at_ - begin));
    }

    Value value() {
        switch (peek()) {
        case '"': return quoted();
        case '#': return colour();
        case '(': return nested([this] { return list(')'); });
        case '[': return nested([this] { return list(']'); });
        case '{': return nested([this] { return record(); });
        case '\0':
        case '\n': fail("expected a value");
        default: break;
        }
        std::string w = word("a value");
        // From here on a bare word is tried as a theme's name, a truth value, null and a number,
        // and what is left is text. A text such as "true" therefore needs quotes.
        if (w[0] == '$') {
            const Value* known = theme_.find(w.substr(1));
            if (!known) fail("the theme has no \"" + w.substr(1) + "\"");
            return *known;
        }
        if (w == "true" || w == "false") return w == "true";
        if (w == "null") return {};
        return number(w);
    }

private:
    template <class F>
    Value nested(F read) {
        // Values in brackets call each other, so this limits how deep the calls go: 32 may be open
        // at once, and the next one fails.
        if (++brackets_ > Deepest) fail("more than 32 brackets are open");
        Value value = read();
        brackets_--;
        return value;
    }

    static Value number(const std::string& w) {
        // from_chars() doesn't accept a leading plus, so it is stepped over.
        const char *begin = w.data() + (w[0] == '+'), *end = w.data() + w.size();
        int64_t whole;
        // Whole numbers come first, so that "2" stays an integer while "2.5" goes on to the next
        // try. One too large for 64 bits ends up there as well and becomes a double.
        if (auto r = std::from_chars(begin, end, whole); r.ec == std::errc() && r.ptr == end) return whole;
        double real;
        // from_chars() would also take "inf" and "nan", which are meant as text here. "12px" stays
        // text because the number doesn't reach its end.
        bool isNumeral = w.find_first_not_of("+-0123456789.eE") == w.npos;
        if (auto r = std::from_chars(begin, end, real); isNumeral && r.ec == std::errc() && r.ptr == end) return real;
        return w;
    }

    Value quoted() {
        std::string result;
        // The first next() steps over the opening quote, and take() over the closing one. A text
        // can't run over a line end: that is written as \n.
        for (next(); !take('"'); next()) {
            if (atEnd() || peek() == '\n') fail("the text has no closing quote");
            if (peek() != '\\') {
                result += peek();
                continue;
            }
            next();
            switch (peek()) {
            case 'n': result += '\n'; break;
            case '"':
            case '\\': result += peek(); break;
            default: fail("only \\n, \\\" and \\\\ are known in a text");
            }
        }
        return result;
    }

    bool isColour() const {
        // Six or eight hex digits, and no further character of a word behind them: "#12345" and
        // "#ff8000x" are no colours.
        size_t digits = text_.substr(at_ + 1).find_first_not_of("0123456789abcdefABCDEF");
        digits = std::min(digits, text_.size() - at_ - 1);
        const size_t end = at_ + 1 + digits;
        return (digits == 6 || digits == 8) && (end >= text_.size() || !isWord(text_[end]));
    }

    Value colour() {
        if (!isColour()) fail("expected a colour, #rrggbb or #rrggbbaa");
        next();
        std::string digits = word("a colour");
        // Without an alpha the colour is opaque: "#ff8000" becomes (1, 0.502, 0, 1).
        if (digits.size() == 6) digits += "ff";
        std::vector<Value> parts;
        for (size_t i = 0; i < 8; i += 2) parts.emplace_back(float(std::stoi(digits.substr(i, 2), nullptr, 16)) / 255);
        return parts;
    }

    Value list(char closing) {
        // Kept so that a bracket left open is reported where it began and not at the end of the
        // text.
        int opened = line;
        next();
        std::vector<Value> values;
        for (skipAll(); !take(closing); skipAll()) {
            if (atEnd()) throw TextForm::Error(opened, std::string("no \"") + closing + "\" closes this");
            values.push_back(value());
            skipAll();
            // The comma is taken before the loop looks for the closing bracket, so one behind the
            // last value is allowed: "(1, 2,)" has two values.
            if (peek() != closing && !take(',')) fail(std::string("expected \",\" or \"") + closing + "\"");
        }
        return values;
    }

    Value record() {
        int opened = line;
        next();
        Value::Map members;
        for (skipAll(); !take('}'); skipAll()) {
            if (atEnd()) throw TextForm::Error(opened, "no \"}\" closes this");
            std::string name = word("a name");
            skipAll();
            if (!take('=')) fail("expected \"=\" behind \"" + name + "\"");
            skipAll();
            // add() refuses a name that is there already, so a repeated member is an error and
            // doesn't replace the first.
            if (!members.add(name, value())) fail("\"" + name + "\" is given twice");
            skipAll();
            if (peek() != '}' && !take(',')) fail("expected \",\" or \"}\"");
        }
        return members;
    }

    std::string_view text_;
    const TextForm::Theme& theme_;
    size_t at_ = 0;
    int brackets_ = 0;
};

void readField(Reader& in, TextForm::Node& owner, const std::string& name) {
    // Taken before the value is read, because one in brackets can go over several lines and the
    // field belongs to the line where it starts.
    int line = in.line;
    in.skipBlanks();
    Value value = in.value();
    if (!owner.fields.add(name, {std::move(value), line}))
        throw TextForm::Error(line, "\"" + name + "\" is given twice");
}

}

// --- writing

namespace {

class Writer {
public:
    explicit Writer(const TextForm::Theme& theme) : theme_(theme) {}

    void node(const Value& node, const char* sign, int depth) {
        // Static, so that the map that the loop below walks through outlives the expression that
        // picks it.
        static const Value none = Value::map();
        const std::string blanks(size_t(depth * Step), ' ');
        const Value* fields = node.find("fields");
        // A component's name goes out as it is, since read() takes a quoted name only for an
        // object.
        const std::string name = *sign ? std::string(node["name"].asText()) : nameOf(node["name"].asText());
        // Both layouts are built side by side: `line` has the fields behind the name, `below` has
        // each on a line of its own, one level deeper. The second is used when the first, with its
        // blanks, is longer than 120 characters.
        std::string line = blanks + sign + name, below;
        for (auto [field, value] : (fields ? *fields : none).asMap()) {
            const std::string said = valueOf(value);
            line += "  " + field.string() + "=" + said;
            below += "\n" + blanks + "    " + field.string() + " = " + said;
        }
        if (line.size() > Longest) line = blanks + sign + name + below;
        text += line + "\n";
        for (auto [list, mark] : {std::pair{"components", "@"}, {"children", ""}})
            if (const Value* nodes = node.find(list))
                for (const Value& each : nodes->asList()) this->node(each, mark, depth + 1);
    }

    std::string text;

private:
    static constexpr size_t Longest = 120;

    std::string valueOf(const Value& value) const {
        if (value.isText()) return textOf(value.asText());
        if (value.isNumber() && !value.isInteger()) {
            // to_chars() gives the fewest digits that read back as the same number. For a double
            // that is at most 24 characters, so the buffer is large enough.
            char digits[32];
            return {digits, std::to_chars(digits, digits + sizeof digits, value.asFloat()).ptr};
        }
        if (value.isMap()) {
            std::string members;
            for (auto [name, member] : value.asMap())
                members += (members.empty() ? "" : ", ") + name.string() + " = " + valueOf(member);
            return "{" + members + "}";
        }
        if (!value.isList()) return value.isNull() ? "null" : value.describe();
        // Only lists are looked up in the theme; a plain number that happens to equal one of its
        // values stays a number. This comes before the brackets are chosen, so a known colour goes
        // out as its name.
        for (const auto& [name, known] : theme_)
            if (known.isList() && Value::alike(known, value)) return "$" + name;
        const auto list = value.asList();
        // Round brackets are for numbers alone, and an empty list is "[]". The reader makes the
        // same list of either kind.
        const bool isVector =
            !list.empty() && std::all_of(list.begin(), list.end(), [](auto& v) { return v.isNumber(); });
        std::string members;
        for (const Value& member : list) members += (members.empty() ? "" : ", ") + valueOf(member);
        return isVector ? "(" + members + ")" : "[" + members + "]";
    }

    // Both in quotes where they would read as something else.
    static std::string nameOf(std::string_view name) {
        // An "@" in front would make the object a component when it is read again.
        const bool isPlain = !name.empty() && std::all_of(name.begin(), name.end(), isWord) && name[0] != '@';
        return isPlain ? std::string(name) : quotedOf(name);
    }
    static std::string textOf(std::string_view text) {
        const std::string plain(text);
        // The order matters: an empty text has no first character, and readValue() would look up a
        // word with "$" in a theme. Reading it back shows whether it stays text: "12" gets quotes,
        // "12px" doesn't.
        if (!text.empty() && std::all_of(text.begin(), text.end(), isWord) && text[0] != '$' &&
            TextForm::readValue(plain).isText())
            return plain;
        return quotedOf(text);
    }
    // The counterpart of Reader::quoted(): the three characters escaped here are the three that it
    // knows.
    static std::string quotedOf(std::string_view text) {
        std::string quoted = "\"";
        for (char c : text) {
            if (c == '"' || c == '\\') quoted += '\\';
            quoted += c == '\n' ? std::string("\\n") : std::string(1, c);
        }
        return quoted + "\"";
    }

    const TextForm::Theme& theme_;
};

}

std::string TextForm::write(const Value& node, const Theme& theme) {
    Writer writer(theme);
    writer.node(node, "", 0);
    return std::move(writer.text);
}

TextForm::Node TextForm::read(std::string_view text, const Theme& theme) {
    Reader in(text, theme);
    // Only a holder: the one node at the left ends up in its children or its components and is
    // moved out at the end.
    Node top;
    // The first entry is `top`, and behind it comes the latest node of each level. A line with 8
    // blanks has depth 3 and needs three entries here.
    std::vector<Node*> open{&top}; // by depth: whom the next line can belong to

    for (; !in.atEnd(); in.next()) {
        int blanks = in.indentation();
        // Empty lines and comments are passed over before the depth is checked, so their blanks
        // don't matter.
        if (in.atLineEnd()) {
            if (in.atEnd()) break;
            continue;
        }
        if (in.peek() == '\t') in.fail("use four blanks, not a tab");
        size_t depth = size_t(blanks / Step) + 1;
        // Fields aren't put into `open`, so a line deeper than a field above it is refused here as
        // well.
        if (blanks % Step || depth > open.size())
            in.fail("this line belongs to nothing: it must be four blanks deeper than the line that it belongs to");
        if (depth > Deepest) in.fail("more than 32 levels lie in each other");
        // Drops the nodes of this level and below before a new one is added. Adding can move the
        // siblings in their vector, and pointers to them would then be dangling.
        open.resize(depth);
        Node& owner = *open.back();

        bool isComponent = in.take('@');
        int line = in.line;
        const bool isQuoted = !isComponent && in.peek() == '"';
        std::string name = isQuoted ? std::string(in.value().asText()) : in.word("a name");
        in.skipBlanks();
        // The "=" behind the name makes the line a field of its owner; otherwise it starts a node.
        // Blanks may stand before the "=" here, but not for fields on the node's own line.
        if (!isComponent && in.take('=')) {
            if (depth == 1) in.fail("a field needs an object or a component above it");
            readField(in, owner, name);
            if (!in.atLineEnd()) in.fail("expected the end of the line");
        } else {
            if (isComponent && depth == 1 && !top.components.empty()) in.fail("there is already something at the left");
            std::vector<Node>& list = isComponent ? owner.components : owner.children;
            Node& node = list.emplace_back();
            node.name = name;
            node.line = line;
            while (!in.atLineEnd()) {
                std::string field = in.word("a field");
                if (!in.take('=')) in.fail("expected \"=\" behind \"" + field + "\"");
                readField(in, node, field);
            }
            open.push_back(&node);
        }
        // The loop's next() steps over the line end, which mustn't happen at the end of the text.
        if (in.atEnd()) break;
    }
    // Also catches a text without any node, and an object beside a component.
    if (top.components.size() + top.children.size() != 1)
        throw Error(1, "expected one object or component at the left");
    return top.children.empty() ? std::move(top.components.front()) : std::move(top.children.front());
}

// Reads one value from the very start and doesn't look at what follows it.
Value TextForm::readValue(std::string_view text, const Theme& theme) { return Reader(text, theme).value(); }

// Line numbers are lost here, and empty parts get no key, so whoever reads the map must expect
// "fields", "components" or "children" to be absent.
Value TextForm::Node::toValue() const {
    Value::Map map{{"name", name}};
    Value::Map values;
    for (const auto& [field, content] : fields) values.set(field, content.value);
    if (!values.empty()) map.set("fields", values);
    for (auto [key, list] : {std::pair{"components", &components}, {"children", &children}}) {
        std::vector<Value> nodes;
        for (const Node& node : *list) nodes.push_back(node.toValue());
        if (!nodes.empty()) map.set(key, std::move(nodes));
    }
    return map;
}

}
