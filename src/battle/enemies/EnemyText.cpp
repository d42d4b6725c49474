/*
 * Checks the values people write for enemy actions and decision logics and turns them into the
 * form that is stored. store() finds a field by its written name, lets the check of its Known
 * entry look at it and puts the value into a map. judge() walks a list of conditions and has
 * decision() build each one, which takes the number and kinds of its values from
 * LogicJudgeParamTable and passes them through flag, whole, number, word or member. Wrong input
 * ends in fail(), which throws with the line, so a caller never gets half a result. No state is
 * kept between calls.
 */
#include "battle/enemies/EnemyText.h"
#include "base/Convert.h"
#include "base/Nearest.h"
#include "battle/enemies/LogicJudgeParamTable.h"
#include "battle/enemies/UnitActionUtility.h"
#include "core/EnumHelper.h"

namespace EnemyText {

void fail(int line, const std::string& what) { throw engine::TextForm::Error(line, what); }

std::string listed(const std::vector<std::string>& names, const char* last) {
    std::string all;
    // The test for the first name comes before the test for the last, so a single name gets no
    // separator. Two names with " or " give "a or b".
    for (size_t i = 0; i < names.size(); ++i) all += (i == 0 ? "" : i + 1 == names.size() ? last : ", ") + names[i];
    return all;
}

std::vector<std::string> namesOf(std::span<const base::EnumName> members) {
    std::vector<std::string> names;
    for (const base::EnumName& member : members) names.push_back(member.name);
    return names;
}

std::string nearest(std::string_view misspelt, std::span<const base::EnumName> members) {
    std::vector<std::string_view> names;
    for (const base::EnumName& member : members) names.emplace_back(member.name);
    return base::nearestNames(misspelt, names);
}

// Being noreturn lets member() end with this call and no return value behind it.
[[noreturn]] static void refuse(const std::string& who, const std::string& wanted, const Field& field) {
    fail(field.line, who + " wants " + wanted + ", not " + field.value.describe());
}

std::string flag(const std::string& who, const Field& field) {
    if (!field.value.isBool()) refuse(who, "true or false", field);
    // People write true or false, but the stored text begins with a capital.
    return field.value.asBool() ? "True" : "False";
}

std::string whole(const std::string& who, const Field& field) {
    if (!field.value.isInteger()) refuse(who, "a whole number", field);
    return base::toText(field.value.asInt64());
}

std::string number(const std::string& who, const Field& field) {
    if (!field.value.isNumber()) refuse(who, "a number", field);
    return base::toText(field.value.asFloat());
}

std::string word(const std::string& who, const Field& field) {
    if (!field.value.isText()) refuse(who, "a text", field);
    return std::string(field.value.asText());
}

std::string member(const std::string& who, const Field& field, std::span<const base::EnumName> members) {
    if (field.value.isText()) {
        std::string text(field.value.asText());
        try {
            // Called only for its check, as it throws on a name it can't resolve; the number is
            // dropped and the text kept. The empty catch lets an unknown name and a value that is
            // no text end in the same refusal, which lists the valid names.
            UnitActionUtility::enumStringToInt(members, text);
            return text;
        } catch (const std::invalid_argument&) {
        }
    }
    refuse(who, listed(namesOf(members), " or "), field);
}

std::string Known::written() const {
    std::string text = name;
    // One trailing underscore goes: "class_" is written as "class".
    if (text.ends_with('_')) text.pop_back();
    return text;
}

bool store(std::span<const Known> known, const std::string& name, const Field& field, Value::Map& to) {
    for (const Known& each : known)
        if (each.written() == name) {
            // The check runs before the map is touched, so a refused field leaves no entry. Its
            // text is not used: the map gets the value as written, under the name with its
            // underscore.
            each.check(name, field);
            to.set(each.name, field.value);
            return true;
        }
    return false;
}

// --- conditions

static Value decision(const Value& written, bool isOr, int line) {
    const Field field{written, line};
    // The order of the tests matters: written[0] may be read only once it is known that this is a
    // list and not empty.
    if (!written.isList() || written.empty() || !written[0].isText()) refuse("a judge", "[CONDITION, VALUE, …]", field);
    const std::string type(written[0].asText());
    LogicJudgeType found;
    if (!EnumHelper<LogicJudgeType>::tryParse(type, found))
        fail(line, "there is no condition \"" + type + "\"" + nearest(type, base::enumNames<LogicJudgeType>()));

    const auto& infos = LogicJudgeParamTable::get(found);
    // The first item is the name, so [WaitTime, 3, 0] brings two values. An exact match here keeps
    // written[i + 1] in range in the loop below.
    if (written.size() - 1 != infos.size())
        fail(line, "write " + LogicJudgeParamTable::written(found) + ", with " + std::to_string(infos.size()) +
                       (infos.size() == 1 ? " value, not " : " values, not ") + std::to_string(written.size() - 1));
    std::vector<Value> params;
    for (size_t i = 0; i < infos.size(); ++i) {
        const Field value{written[i + 1], line};
        // Every kind ends up as text, numbers and flags too, in the order of the table.
        switch (infos[i].kind) {
        case LogicJudgeParamTable::Kind::Int: params.push_back(whole(type, value)); break;
        case LogicJudgeParamTable::Kind::Float: params.push_back(number(type, value)); break;
        case LogicJudgeParamTable::Kind::Bool: params.push_back(flag(type, value)); break;
        case LogicJudgeParamTable::Kind::Text: params.push_back(word(type, value)); break;
        case LogicJudgeParamTable::Kind::Enumeration: params.push_back(member(type, value, infos[i].members)); break;
        }
    }
    return Value::map({{"type", type}, {"priority", isOr ? "Or" : "And"}, {"stringParams", params}});
}

Value judge(const Field& field) {
    if (!field.value.isList()) refuse("a judge", "[[CONDITION, VALUE, …], …]", field);
    std::vector<Value> decisions;
    // The word read since the last condition. An "or" marks the condition behind it, not the one
    // before: [[WaitTime, 3, 0], or, [Random, 30]] gives WaitTime "And" and Random "Or". The word
    // "and" is taken too and means the same as nothing.
    std::string joint;
    for (const Value& each : field.value.asList()) {
        if (each.isText()) {
            joint = each.asText();
            if (decisions.empty() || (joint != "or" && joint != "and"))
                fail(field.line, "between conditions stands \"or\" or nothing, not " + each.describe());
            continue;
        }
        decisions.push_back(decision(each, joint == "or", field.line));
        joint.clear();
    }
    // The loop clears the word after each condition, so one that is left over had nothing behind
    // it.
    if (!joint.empty()) fail(field.line, "behind \"" + joint + "\" a condition is missing");
    return Value::map({{"decisions", decisions}});
}

}
