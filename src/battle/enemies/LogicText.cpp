// Decision logics as people write them: sections, and below each its patterns.
#include "battle/enemies/EnemyText.h"
#include "battle/enemies/LogicTypes.h"
#include "engine/files/DataLines.h"

using namespace EnemyText;

namespace {

// Uses the check of whole first and then looks at the text it returns: "3" and "0" pass, while a
// leading minus as in "-2" fails with the line of the field.
std::string weight(const std::string& who, const Field& field) {
    if (std::string text = whole(who, field); !text.starts_with('-')) return text;
    fail(field.line, "a weight is 0 or more");
}

std::string personType(const std::string& who, const Field& field) {
    return member(who, field, base::enumNames<LogicPersonType>());
}
// Has the same shape as word and flag, so that a table of Known can name it. A word that is not
// among the names of the enum is refused while reading.
std::string continueType(const std::string& who, const Field& field) {
    return member(who, field, base::enumNames<LogicSectionJudgeContinueType>());
}

// Turns one line "Pattern" into a map. The names are not all kept: "actions" is stored as
// "parameters", and each word in it is wrapped in a map of its own, so [A, B] becomes [{action:
// A}, {action: B}].
Value readPattern(const Node& line) {
    if (line.name != "Pattern") fail(line.line, "below a section stand lines \"Pattern\", not \"" + line.name + "\"");
    constexpr Known fields[] = {{"persistence", flag}};
    Value::Map pattern;
    for (const auto& [name, field] : line.fields) {
        // Whatever the table knows is dealt with here. The rest goes through the branches below,
        // and a name that none of them takes ends in an error instead of being dropped.
        if (store(fields, name, field, pattern)) continue;
        if (name == "judge") {
            pattern.set(name, judge(field));
        } else if (name == "actions") {
            if (!field.value.isList()) fail(field.line, "actions wants [ACTION, …], not " + field.value.describe());
            std::vector<Value> actions;
            // An element of the list has no line of its own. It is paired with the line of the
            // whole field, so that an error in one action can still be located.
            for (const Value& action : field.value.asList())
                actions.push_back(Value::map({{"action", word(name, {action, field.line})}}));
            pattern.set("parameters", std::move(actions));
        } else {
            fail(field.line, "a pattern has no \"" + name + "\"; it takes judge, actions, persistence");
        }
    }
    return pattern;
}

constexpr Known SectionFields[] = {{"label_", word},
                                   {"disable", flag},
                                   {"independent", flag},
                                   {"isOnlyApproach_", flag},
                                   {"judgeContinueType_", continueType}};

// Gets all sections of the logic and not just its own line, because links are written as names but
// stored as positions, and may point forward to sections that have not been read yet.
Value readSection(const Node& line, const std::vector<Node>& sections, const std::string& folder) {
    Value::Map section;
    for (const auto& [name, field] : line.fields) {
        if (store(SectionFields, name, field, section)) continue;
        if (name == "branchJudge") {
            section.set(name, judge(field));
        } else if (name == "multiJumpCond") {
            // Naming the jump conditions is what makes a section Multi. The branch type cannot be
            // written by itself: as a field it would be refused below.
            section.set("branchType_", "Multi");
            // Folder and word are joined as they are. No separator is put between them, so the
            // folder has to bring its own.
            section.set("multiJumpCond_", folder + word(name, field));
        } else if (name == "trueLink" || name == "falseLink") {
            const std::string to = word(name, field);
            auto found = std::find_if(sections.begin(), sections.end(), [&](auto& each) { return each.name == to; });
            if (found == sections.end()) fail(field.line, "there is no section \"" + to + "\"");
            // The position counts from 0 and matches the finished list because the sections are
            // stored in the order of their lines. With sections A, B, C, a trueLink to C gives id
            // 2. Moving or sorting sections after this would send links astray.
            section.set(name, Value::map({{"id", int(found - sections.begin())}}));
        } else {
            fail(field.line, "a section has no \"" + name +
                                 "\"; it takes branchJudge, trueLink, falseLink, multiJumpCond, label, independent, "
                                 "judgeContinueType, disable, isOnlyApproach");
        }
    }
    std::vector<Value> patterns;
    for (const Node& pattern : line.children) patterns.push_back(readPattern(pattern));
    section.set("patterns", std::move(patterns));
    return section;
}

const engine::DataLines person{"LogicPerson", [](const Node& node, const std::string& folder) {
                                   constexpr Known fields[] = {
                                       {"type", personType}, {"comment_", word}, {"folder_", word}};
                                   Value::Map logic;
                                   for (const auto& [name, field] : node.fields)
                                       if (!store(fields, name, field, logic))
                                           fail(field.line, "a logic has no \"" + name + "\"");
                                   if (node.children.empty()) fail(node.line, "a logic needs sections");
                                   std::vector<Value> sections;
                                   for (const Node& line : node.children) {
                                       // Compares addresses within one vector, so only earlier
                                       // sections are looked at and the error names the later of
                                       // the two. Links need this: their search stops at the first
                                       // match, and a second section of the same name could not be
                                       // reached.
                                       for (const Node& other : node.children)
                                           if (&other < &line && other.name == line.name)
                                               fail(line.line, "there are two sections \"" + line.name + "\"");
                                       sections.push_back(readSection(line, node.children, folder));
                                   }
                                   logic.set("sections", std::move(sections));
                                   return Value(logic);
                               }};

// Judges and jumps may stand mixed in the text. They are sorted into two lists, each of which
// keeps the order of its lines.
const engine::DataLines jumps{
    "LogicSectionMultiJumpCond", [](const Node& node, const std::string&) {
        constexpr Known jumpFields[] = {{"currentLabel", word},     {"nextLabel", word}, {"judgeId", whole},
                                        {"judgeStartTime", number}, {"weight", weight},  {"round", whole}};
        std::vector<Value> jumpList, judgeList;
        for (const Node& line : node.children) {
            if (line.name == "Judge") {
                Value::Map item;
                for (const auto& [name, field] : line.fields) {
                    // The comma runs whole only for its check and throws its text away. What is
                    // stored is the value as it was read.
                    if (name == "id")
                        item.set(name, (whole(name, field), field.value));
                    else if (name == "judge")
                        item.set(name, judge(field));
                    else
                        fail(field.line, "a judge has no \"" + name + "\"; it takes id, judge");
                }
                judgeList.push_back(std::move(item));
            } else if (line.name == "Jump") {
                // These defaults differ from those in JumpItem, where both are 0. A jump that
                // gives only nextLabel thus gets weight 1 and start time -1, and fields written on
                // the line replace them.
                Value::Map item{{"judgeStartTime", -1}, {"weight", 1}}; // a start time of 0 breaks off whatever runs
                for (const auto& [name, field] : line.fields)
                    if (!store(jumpFields, name, field, item))
                        fail(field.line,
                             "a jump has no \"" + name +
                                 "\"; it takes currentLabel, nextLabel, judgeId, judgeStartTime, weight, round");
                jumpList.push_back(std::move(item));
            } else {
                fail(line.line, "jump conditions have lines \"Judge\" and \"Jump\", not \"" + line.name + "\"");
            }
        }
        // Both keys are set even if a list is empty.
        return Value::map({{"jumpList", jumpList}, {"judgeList", judgeList}});
    }};

}
