/*
 * Makes a sample parameter map for each call out of the schema lines. A single pointer walks all
 * the lines: sampleCalls hands it to sampleOf by reference, which calls itself for nested records
 * and leaves the pointer on the closing line, so that the caller's own step goes on behind it.
 */
#include "tests/net/webapi/Samples.h"
#include "net/webapi/wire/Schema.h"

using base::Value;
using WebApi::Schema::Line;
using WebApi::Schema::Word;

using Records = std::map<std::string, Value>;

// "Records<Slot>" has 13 characters, so 13 - 9 = 4 are taken from the eighth on, which gives
// "Slot". "Integers" loses its last letter and becomes a list with one Integer. A type that is
// known in none of these ways throws from at().
static Value valueOf(std::string type, const Records& nested) {
    static const Records plain{{"Integer", 1}, {"Number", 1.5},       {"Boolean", true},
                               {"Text", "a"},  {"Map", Value::map()}, {"Any", "any"}};
    if (type.starts_with("Records<")) return Value::list({nested.at(type.substr(8, type.size() - 9))});
    if (auto record = nested.find(type); record != nested.end()) return record->second;
    if (auto value = plain.find(type); value != plain.end()) return value->second;
    type.pop_back(); // Integers, Booleans, Texts
    return Value::list({plain.at(type)});
}

// Leaves `line` on the record's end.
static Value sampleOf(const Line*& line) {
    Value::Map keys;
    Records nested;
    for (++line; line->word != Word::End && line->word != Word::EndCall; ++line) {
        if (line->word == Word::Record) {
            // The name is taken first because sampleOf moves the line on. A record has to be
            // listed before the fields that use it, or `nested` doesn't know it yet.
            const char* name = line->name;
            nested[name] = sampleOf(line);
        } else {
            keys.set(line->name, valueOf(line->type, nested));
        }
    }
    return keys;
}

std::map<std::string, Value> sampleCalls() {
    std::map<std::string, Value> calls;
    auto lines = WebApi::Schema::calls();
    for (const Line* line = lines.data(); line != lines.data() + lines.size(); ++line) {
        const char* path = line->name;
        calls[path] = line->word == Word::Call ? sampleOf(line) : Value::map();
    }
    return calls;
}
