#pragma once
#include "base/EnumNames.h"
#include "engine/files/TextForm.h"

// What actions and decision logics have in common where people write them; docs/enemies.md tells the form. Everything
// here throws what is wrong with its line.
namespace EnemyText {

using base::Value;
using Field = engine::TextForm::Field;
using Node = engine::TextForm::Node;

[[noreturn]] void fail(int line, const std::string& what);
std::string listed(const std::vector<std::string>& names, const char* last = ", "); // "a, b or c" with " or "
std::vector<std::string> namesOf(std::span<const base::EnumName> members);
std::string nearest(std::string_view misspelt, std::span<const base::EnumName> members); // for the end of a message

// Values as texts, as parameters are stored. `who` wants them.
std::string flag(const std::string& who, const Field& field);
std::string whole(const std::string& who, const Field& field);
std::string number(const std::string& who, const Field& field);
std::string word(const std::string& who, const Field& field);
std::string member(const std::string& who, const Field& field, std::span<const base::EnumName> members);

// A field of its class, written without the underscore that may stand behind its name.
struct Known {
    const char* name;
    std::string (*check)(const std::string& who, const Field& field);
    std::string written() const;
};
// False where the field is none of them.
bool store(std::span<const Known> known, const std::string& name, const Field& field, Value::Map& to);

Value judge(const Field& field); // [[WaitTime, 3, 0], or, [Random, 30]]

}
