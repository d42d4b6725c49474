/*
 * Turns script arguments into hashes and prepares texts for display; convVarTag passes each value
 * it inserts through convMessage, so variables get the same replacements.
 */
#include "scenario/Util.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "script/ScrArg.h"

namespace Scenario {

base::Hash Util::convArgtoHash(const ScrArg& arg) {
    if (arg.ArgType() == ScrArg::TypeStr) return base::hashName(arg.Str().value_or(""));
    return {arg.UI32()};
}

std::string Util::convMessage(const std::optional<std::string>& text) {
    std::string out = text.value_or("");
    static constexpr std::pair<std::string_view, std::string_view> replacements[] = {
        {"〜", "～"}, {"  ", ""}, {"\\n", "\n"}, {"\\t", "\t"}};
    // Each pair works on the result of the one before; double spaces vanish before \n and \t
    // become real characters.
    for (auto& [from, to] : replacements) out = base::replaced(std::move(out), from, to);
    return out;
}

std::string Util::convVarTag(const std::string& text, const base::OrderedMap<std::string, std::string>& variables) {
    if (variables.empty()) return text;
    // The short match ends at the nearest closing tag, so two variables in one line stay apart.
    static const base::Regex tag("<var>.+?</var>"), name("<var>\\s*(?<body>.+)\\s*</var>");
    return tag.replace(text, [&](const base::Regex::Match& match) {
        auto inner = name.search(match[0]);
        const std::string* value = inner ? variables.find((*inner)["body"]) : nullptr;
        return value ? convMessage(*value) : "";
    });
}

std::string Util::convColorTag(const std::string& text) {
    static const base::Regex tag("<color=#[a-fA-F_0-9]{6,8}>|</color>");
    return tag.replace(text, "");
}

}
