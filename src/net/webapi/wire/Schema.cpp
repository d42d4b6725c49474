/*
 * Turns the lists of answers and calls into a tree of records and compares values with that tree.
 * The macros first make two constant arrays of lines; Lists::read then walks these with a current
 * record, as a parser would, and indexes answers by name and calls by path. A check looks its
 * record up there and descends through record and value together, collecting faults instead of
 * stopping at the first. The shared tree is built at first use and only read afterwards; its names
 * are views into the literals of the lines.
 */
#include "net/webapi/wire/Schema.h"
#include "base/Value.h"
#include <map>
#include <memory>

using base::Value;

namespace WebApi::Schema {

#include "net/webapi/wire/SchemaWords.h"
// Each word expands to one braced line with its comma, so the included list becomes the
// initializer. The words have to be defined before both includes and removed after them.
static constexpr Line answerLines[] = {
#include "net/webapi/records/All.def"
};
static constexpr Line callLines[] = {
#include "net/webapi/calls/All.def"
};
#include "net/webapi/wire/NoWords.h"

std::span<const Line> answers() { return answerLines; }
std::span<const Line> calls() { return callLines; }

namespace {

struct Record;

// What a record expects under one key. The record it points to is owned by the tree, so a field
// must not outlive that.
struct Field {
    std::string_view type;          // without Records<…>
    const Record* record = nullptr; // what a type that is no word of its own names
    bool many = false;
    bool optional = false;
};

// A node of the tree. Nested records sit behind unique_ptr, so pointers to them from fields,
// children and the two maps stay valid while the vector grows.
struct Record {
    std::vector<std::pair<std::string_view, Field>> fields;
    std::vector<std::pair<std::string_view, std::unique_ptr<Record>>> nested;
    Record* outer = nullptr;
    bool any = false; // holds whatever it is sent

    // Searches as C++ scopes do: the nested records of this one first, then those of each
    // enclosing record up to the root. An inner name hides an outer one, and among siblings of one
    // name the first is found. Null means that no scope knows the name, as with plain words like
    // Integer.
    const Record* find(std::string_view name) const {
        for (const Record* scope = this; scope; scope = scope->outer) {
            for (auto& [known, record] : scope->nested) {
                if (known == name) return record.get();
            }
        }
        return nullptr;
    }
    Record& add(std::string_view name) {
        nested.emplace_back(name, std::make_unique<Record>());
        // The child keeps the address of its parent, so a tree must stay where it was built:
        // moving a Lists would leave its top records pointing to the old root.
        nested.back().second->outer = this;
        return *nested.back().second;
    }
};

// Resolves the type at once, so a record has to be listed before the field that names it.
void addField(Record& record, const Line& line) {
    Field field;
    field.type = line.type;
    field.optional = line.word == Word::Optional;
    if (field.type.starts_with("Records<")) {
        field.many = true;
        // "Records<" takes 8 characters and ">" one more: "Records<Unit>" has 13, so 13 - 9 = 4
        // characters from position 8 leave "Unit".
        field.type = field.type.substr(8, field.type.size() - 9);
    }
    field.record = record.find(field.type);
    record.fields.emplace_back(line.name, field);
}

// What surrounds the result of every answer.
constexpr Line envelope[] = {
    {Word::Field, "result_code", "Integer"},  {Word::Field, "server_time", "Integer"},
    {Word::Optional, "session_id", "Text"},   {Word::Optional, "req_id", "Integer"},
    {Word::Optional, "expire_at", "Integer"}, {Word::Optional, "debug", "Text"},
};

struct Lists {
    Record root;
    std::map<std::string_view, const Record*> answers; // by name
    std::map<std::string_view, const Record*> calls;   // by path

    // All lists go into one root in the given order, so a later list can name the top records of
    // an earlier one, as calls can those of the answers.
    explicit Lists(std::initializer_list<std::span<const Line>> all) {
        for (std::span<const Line> lines : all) read(lines);
    }

    void read(std::span<const Line> lines) {
        // The record that the next lines belong to. Record, Answer and Call lines move it down,
        // the End words move it back up.
        Record* now = &root;
        for (const Line& line : lines) {
            switch (line.word) {
            case Word::Record: now = &now->add(line.name); break;
            // Needs a Record line before it, since the root has no outer record to return to.
            case Word::End: now = now->outer; break;
            case Word::Field:
            case Word::Optional: addField(*now, line); break;
            case Word::Answer:
            case Word::MapAnswer: {
                Record& answer = root.add(line.name);
                // If a name is listed twice, the later answer replaces the earlier one in this
                // index.
                answers[line.name] = &answer;
                for (const Line& field : envelope) addField(answer, field);
                if (line.word == Word::MapAnswer) {
                    addField(answer, {Word::Field, "result", "Map"});
                } else {
                    // The lines up to EndAnswer describe the result, not the answer around it, so
                    // they are gathered here.
                    now = &answer.add("ResultType");
                    // Comes after the record is added, because addField looks the name up
                    // immediately. The search starts in the answer and so finds its own
                    // ResultType.
                    addField(answer, {Word::Field, "result", "ResultType"});
                }
                break;
            }
            case Word::Call:
            case Word::FreeCall: {
                Record& call = root.add(line.name);
                calls[line.name] = &call;
                call.any = line.word == Word::FreeCall;
                // A free call has no closing line. Making it current would draw the entries after
                // it into it.
                if (!call.any) now = &call;
                break;
            }
            case Word::EndAnswer:
            // Goes straight to the root: one step up from ResultType would only reach the answer.
            case Word::EndCall: now = &root; break;
            }
        }
    }
};

const Lists& lists() {
    // A static local is initialized once, even if several threads come here first at the same
    // time.
    static const Lists all{answerLines, callLines};
    return all;
}

// Words for the fault texts. Signed and unsigned integers are told apart because plain() accepts
// integers by isSigned().
const char* kindName(const Value& value) {
    using Kind = Value::Kind;
    switch (value.kind()) {
    case Kind::Null: return "null";
    case Kind::Bool: return "boolean";
    case Kind::Int8:
    case Kind::Int16:
    case Kind::Int32:
    case Kind::Int64: return "integer";
    case Kind::UInt8:
    case Kind::UInt16:
    case Kind::UInt32:
    case Kind::UInt64: return "unsigned integer";
    case Kind::Float:
    case Kind::Double: return "number";
    case Kind::Text: return "text";
    case Kind::List: return "list";
    case Kind::Map: return "map";
    default: return "bytes";
    }
}

// One walk over a value. It writes to the caller's list of faults, which must outlive it, and
// passes along the place reached so far, empty at the top.
class Check {
public:
    Check(std::vector<std::string>& faults, bool request) : faults_(faults), request_(request) {}

    void record(const Record& record, const Value& value, const std::string& at) {
        if (record.any) return;
        // A single field with an empty key stands for the record itself: the value is checked
        // directly against that field's type and no map is expected around it.
        if (record.fields.size() == 1 && record.fields[0].first.empty()) {
            field(record.fields[0].second, value, at);
            return;
        }
        if (!value.isMap()) return wrong(value, "map", at);
        std::string before = at.empty() ? at : at + ".";
        for (auto& [key, type] : record.fields) {
            // A key that is there with null is not missing; field() decides by the type whether
            // null will do.
            if (const Value* member = value.find(key))
                field(type, *member, before + std::string(key));
            else if (!type.optional)
                fault(before + std::string(key), "missing");
        }
        // The second pass goes the other way and looks for keys of the value that the record
        // doesn't have.
        for (auto [key, member] : value.asMap()) {
            bool known = false;
            for (auto& [name, type] : record.fields) known |= key == Value::Key(name);
            // A request may carry these two keys at its top without its list naming them. Further
            // down they are unknown unless listed.
            if (!known && !(request_ && at.empty() && (key == "d" || key == "req_id")))
                fault(before + key.string(), "unknown");
        }
    }

private:
    void field(const Field& field, const Value& value, const std::string& at) {
        // Has to be asked before field.record, which is set for a list of records too.
        if (field.many) {
            each(value, at, [&](const Value& element, const std::string& place) {
                // Unlike a required single record, an element of a list may not be null.
                if (element.isNull()) return fault(place, "null");
                record(*field.record, element, place);
            });
        } else if (field.record) {
            // A required record may be null: there is none. An optional one would be there, without its keys.
            if (!value.isNull())
                record(*field.record, value, at);
            else if (field.optional)
                fault(at, "null");
        } else if (field.type == "Integers" || field.type == "Booleans" || field.type == "Texts") {
            // "Texts" without its last letter is "Text", so the elements follow the rules of the
            // single word; a null among Texts therefore passes.
            std::string_view one = field.type.substr(0, field.type.size() - 1);
            each(value, at, [&](const Value& element, const std::string& place) { plain(one, element, place); });
        } else {
            plain(field.type, value, at);
        }
    }

    // Visits the elements with their places, counted from 0: the second of "result.units" is
    // "result.units[1]". Anything but a list gives one fault and no visits.
    template <class F>
    void each(const Value& value, const std::string& at, F visit) {
        if (!value.isList()) return wrong(value, "list", at);
        size_t i = 0;
        for (const Value& element : value.asList()) visit(element, at + "[" + std::to_string(i++) + "]");
    }

    // A new plain word needs a line of its own here, since a type that none of these lines
    // compares gives no fault. Integers also pass as Number and as Boolean.
    void plain(std::string_view type, const Value& value, const std::string& at) {
        bool integer = value.isSigned();
        bool number = integer || value.kind() == Value::Kind::Float || value.kind() == Value::Kind::Double;
        if (type == "Integer" && !integer) wrong(value, "integer", at);
        if (type == "Number" && !number) wrong(value, "number", at);
        if (type == "Boolean" && !value.isBool() && !integer) wrong(value, "boolean", at);
        // Null passes for Text and Map, though the key itself must still be there unless it is
        // optional.
        if (type == "Text" && !value.isText() && !value.isNull()) wrong(value, "text", at);
        if (type == "Map") {
            if (!value.isMap() && !value.isNull()) wrong(value, "map", at);
            // Compares the whole place, so only the map directly in the result is looked into;
            // others of that name stay free.
            if (at == "result.parties" && value.isMap()) parties(value, at);
        }
    }

    // A free map to its getter, but the player's parties are read from it.
    void parties(const Value& value, const std::string& at) {
        // Taken from the shared tree even when the check runs over a caller's own list, so the
        // shared lists must have this record.
        static const Record& party = *lists().root.find("CommonPartyType");
        for (auto [key, list] : value.asMap()) {
            // Each key holds a list: the first party under "main" is at "result.parties.main[0]".
            each(list, at + "." + key.string(), [&](const Value& element, const std::string& place) {
                if (element.isNull()) return fault(place, "null");
                record(party, element, place);
            });
        }
    }

    void wrong(const Value& value, const char* wanted, const std::string& at) {
        // The top has no place, so a list sent there reads "all: list instead of map". Null is
        // told as such, whatever was wanted.
        fault(at.empty() ? "all" : at,
              value.isNull() ? "null" : std::string(kindName(value)) + " instead of " + wanted);
    }
    void fault(const std::string& at, const std::string& what) { faults_.push_back(at + ": " + what); }

    std::vector<std::string>& faults_;
    bool request_;
};

// Drops underscores and raises the letter after each, ASCII only and so whatever the locale. A
// digit uses up the raise: "a_1b" becomes "A1b".
std::string upperCamel(std::string_view text) {
    std::string out;
    bool up = true;
    for (char c : text) {
        if (c == '_') {
            up = true;
            continue;
        }
        out += up && c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
        up = false;
    }
    return out;
}

}

std::string getterOf(std::string_view key) { return upperCamel(key); }

std::string answerOf(std::string_view path) {
    size_t version = path.find("/v2/"), slash = path.rfind('/');
    // The last slash must come after the version part. In "api/v2/login" that part starts at 3 and
    // the last slash is at 6, less than 7, so there is no domain to name.
    if (version == path.npos || slash < version + 4) return "";
    // In "api/v2/user/get_property" the version is at 3 and the last slash at 11: 11 - 3 - 4 = 4
    // characters from position 7 give "user".
    return upperCamel(path.substr(0, version)) + "::" + upperCamel(path.substr(version + 4, slash - version - 4)) +
           "::" + upperCamel(path.substr(slash + 1));
}

// Goes through the flat lines and not the tree, so Field keys of records nested in the call are
// included, in list order. An unlisted path gives an empty list.
std::vector<std::string> argumentsOf(std::string_view path) {
    std::vector<std::string> keys;
    bool isInside = false;
    for (const Line& line : callLines) {
        if (line.word == Word::Call) isInside = path == line.name;
        if (line.word == Word::Field && isInside) keys.emplace_back(line.name);
    }
    return keys;
}

bool isCall(std::string_view path) { return lists().calls.contains(path); }

std::vector<std::string> check(std::span<const Line> list, std::string_view record, const Value& value) {
    // A tree of this list alone, so its fields can name only records within it, and the wanted
    // record must be at its top. The faults own their text and outlive the tree.
    const Lists lists{list};
    std::vector<std::string> faults;
    Check(faults, false).record(*lists.root.find(record), value, "");
    return faults;
}

std::vector<std::string> check(std::string_view path, const Value& answer) {
    // A path of another form gives an empty name, which no answer has, and so ends in the same
    // fault as an unlisted one.
    auto found = lists().answers.find(answerOf(path));
    if (found == lists().answers.end()) return {"no list has this answer"};
    std::vector<std::string> faults;
    Check(faults, false).record(*found->second, answer, "");
    return faults;
}

std::vector<std::string> checkRequest(std::string_view path, const Value& request) {
    auto found = lists().calls.find(path);
    if (found == lists().calls.end()) return {"no list has this call"};
    std::vector<std::string> faults;
    // A request without a map counts as an empty one, so each required key is reported missing
    // instead of one fault for the whole.
    Check(faults, true).record(*found->second, request.isNull() ? Value::map() : request, "");
    return faults;
}

}
