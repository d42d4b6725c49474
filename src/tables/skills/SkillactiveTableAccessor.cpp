/*
 * Turns the parameter description of an active skill into a list: the column gives a message key,
 * the message holds JSON, and each element of it becomes a name and a pattern.
 */
#include "tables/skills/SkillactiveTableAccessor.h"
#include "app/Configs.h"
#include "base/Json.h"

std::optional<std::vector<SkillactiveTableAccessor::ParamDescElem>>
SkillactiveTableAccessor::getParamDesc(base::Hash key) const {
    // Layout:: is needed because the methods of this class hide the column of the same name.
    std::string messageKey = Layout::getParamDesc(key);
    if (messageKey.empty()) return std::nullopt;
    // Keeps a null apart from an empty text.
    auto text = [](const base::Value& value) {
        return value.isNull() ? std::nullopt : std::optional<std::string>(value.asText());
    };
    std::vector<ParamDescElem> elements;
    base::Value list = base::readJson(Configs::getMessageStr(messageKey));
    // [["A", "B"], ["C", null]] gives two elements, the second without a `desc`.
    for (const base::Value& element : list.asList()) elements.push_back({text(element[0]), text(element[1])});
    return elements;
}
