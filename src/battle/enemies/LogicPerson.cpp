#include "battle/enemies/LogicPerson.h"
#include "base/Convert.h"
#include "battle/enemies/LogicJudgeParamTable.h"
#include "battle/enemies/LogicSectionMultiJumpCond.h"
#include "battle/enemies/UnitActionUtility.h"
#include "core/Diagnostics.h"
#include "core/EnumHelper.h"

DATA_ASSET(LogicPerson)
DATA_ASSET(LogicSectionMultiJumpCond)

using Diagnostics::Error;

// --- conditions

LogicJudgeDecision::LogicJudgeDecision(std::string type, std::string priority, std::vector<std::string> stringParams)
    : type(std::move(type)), priority(std::move(priority)), stringParams(std::move(stringParams)) {}

void LogicJudgeDecision::cache() {
    if (LogicJudgeType found; EnumHelper<LogicJudgeType>::tryParse(type, found))
        type_ = found;
    else
        Error::stop("there is no condition \"" + type + "\"");
    if (LogicJudgePriority found; EnumHelper<LogicJudgePriority>::tryParse(priority, found))
        priority_ = found;
    else
        Error::stop("a condition is joined by And or Or, not by \"" + priority + "\"");

    const auto& infos = LogicJudgeParamTable::get(type_);
    for (size_t i = 0; i < std::min(infos.size(), stringParams.size()); ++i) {
        const std::string& text = stringParams[i];
        if (infos[i].kind != LogicJudgeParamTable::Kind::Enumeration) {
            boolCaches_[i] = UnitActionUtility::parseStringToBool(text, false);
            intCaches_[i] = UnitActionUtility::parseStringToInt(text, 0);
            floatCaches_[i] = UnitActionUtility::parseStringToFloat(text, 0);
            continue;
        }
        try {
            intCaches_[i] = UnitActionUtility::enumStringToInt(infos[i].members, text);
        } catch (const std::invalid_argument&) {
            Error::stop(type + " can't be asked about \"" + text + "\"");
        }
        floatCaches_[i] = float(intCaches_[i]);
    }
}

const std::string& LogicJudgeDecision::GetTypeParamString(int index) const {
    static const std::string none;
    return size_t(index) < stringParams.size() ? stringParams[size_t(index)] : none;
}

void LogicJudgeDecision::fields(engine::Fields& f) {
    f("type", type);
    f("priority", priority);
    f("stringParams", stringParams);
}

namespace {

// Nothing happens for places that there aren't.
template <class T>
void swapIn(std::vector<T>& list, int a, int b) {
    const auto fits = [&](int index) { return index >= 0 && index < int(list.size()); };
    if (fits(a) && fits(b) && a != b) std::swap(list[size_t(a)], list[size_t(b)]);
}

template <class T>
void removeFrom(std::vector<T>& list, int index) {
    (void)list.at(size_t(index)); // throws where there is none
    list.erase(list.begin() + index);
}

void cache(LogicJudge& judge) {
    for (LogicJudgeDecision& decision : judge.decisions) decision.cache();
}

}

void LogicJudge::SwapDecision(int index, int other) { swapIn(decisions, index, other); }
void LogicJudge::RemoveDecision(int index) { removeFrom(decisions, index); }
void LogicJudge::fields(engine::Fields& f) { f("decisions", decisions); }

void LogicAction::fields(engine::Fields& f) { f("action", action); }

void LogicActionPattern::fields(engine::Fields& f) {
    f("judge", judge);
    f("persistence", persistence);
    f("parameters", parameters);
}

void LogicJudgeLink::fields(engine::Fields& f) { f("id", id); }

// --- sections

void LogicSection::MultiJumpCond(LogicSectionMultiJumpCond* cond) { multiJumpCond_ = cond; }

LogicSectionJudgeContinueType LogicSection::convertIsOnlyAproach(LogicSectionJudgeContinueType type,
                                                                 bool isOnlyApproach) {
    if (type != LogicSectionJudgeContinueType::Undef) return type;
    return isOnlyApproach ? LogicSectionJudgeContinueType::OneFrame : LogicSectionJudgeContinueType::Every;
}

void LogicSection::copyFrom(const LogicSection& source) {
    const std::vector<LogicActionPattern> patterns = source.patterns; // it may be this very section
    *this = source;
    copyPatternFrom(patterns);
}

void LogicSection::copyPatternFrom(const std::vector<LogicActionPattern>& source) {
    patterns = source;
    for (LogicActionPattern& pattern : patterns) pattern.persistence = false;
}

void LogicSection::AddPattern(int index) { patterns.emplace(patterns.begin() + index); }
void LogicSection::RemovePattern(int index) { removeFrom(patterns, index); }
void LogicSection::SwapAction(int index, int other) { swapIn(patterns, index, other); }

void LogicSection::Unlink(int sectionId) {
    if (trueLink.id == sectionId)
        trueLink.id = 0;
    else if (falseLink.id == sectionId)
        falseLink.id = 0;
}

void LogicSection::sanytize() {
    if (branchType_ != LogicSectionBranchType::Multi) multiJumpCond_ = nullptr;
    if (branchType_ != LogicSectionBranchType::Normal) branchJudge.decisions.clear();
    if (!branchJudge.IsValid()) falseLink.id = 0;
}

bool LogicSection::IsExistPatternJudge() const {
    return std::any_of(patterns.begin(), patterns.end(), [](auto& pattern) { return pattern.judge.IsValid(); });
}
bool LogicSection::IsExistPaternAction() const {
    return std::any_of(patterns.begin(), patterns.end(), [](auto& pattern) { return pattern.IsValid(); });
}

void LogicSection::fields(engine::Fields& f) {
    f("branchType_", branchType_);
    f("multiJumpCond_", multiJumpCond_);
    f("label_", label_);
    f("disable", disable);
    f("independent", independent);
    f("isOnlyApproach_", isOnlyApproach_);
    f("judgeContinueType_", judgeContinueType_);
    f("branchJudge", branchJudge);
    f("patterns", patterns, engine::FieldNote::formerly("actions"));
    f("trueLink", trueLink);
    f("falseLink", falseLink);
}

// --- the whole logic

LogicPersonType LogicPerson::Type() const { return EnumHelper<LogicPersonType>::parse(type); }

int LogicPerson::findSectionId(const LogicSection* section) const {
    for (size_t i = 0; i < sections.size(); ++i)
        if (&sections[i] == section) return int(i);
    return -1;
}

int LogicPerson::findSectionIndex(const std::string& label) const { return findSectionId(findSection(label)); }

const LogicSection* LogicPerson::findSection(const std::string& label) const {
    for (const LogicSection& section : sections)
        if (section.Label() == label) return &section;
    return nullptr;
}

std::vector<std::string> LogicPerson::GetAllActions() const {
    std::vector<std::string> all;
    for (const LogicSection& section : sections)
        for (const LogicActionPattern& pattern : section.Patterns())
            for (const LogicAction& action : pattern.parameters) // 選択: the editor's "choose one"
                if (!action.action.empty() && action.action.find("選択") == std::string::npos)
                    all.push_back(action.action);
    return all;
}

int LogicPerson::AddSection(const LogicSection* source) {
    LogicSection section;
    if (source) section.copyFrom(*source);
    auto place = std::find_if(sections.begin(), sections.end(), [](auto& each) { return each.IsDisable(); });
    if (place == sections.end()) place = sections.emplace(place);
    *place = std::move(section);
    return int(place - sections.begin());
}

void LogicPerson::RemoveSection(int id) {
    for (LogicSection& section : sections) section.Unlink(id);
    sections.at(size_t(id)) = LogicSection(true);
}

void LogicPerson::SwapSection(int id, int other) {
    LogicSection &a = getSection(id), &b = getSection(other);
    std::swap(a, b);
    std::swap(a.TrueLink(), b.TrueLink());
    std::swap(a.FalseLink(), b.FalseLink());
}

void LogicPerson::fields(engine::Fields& f) {
    f("type", type);
    f("comment_", comment_);
    f("folder_", folder_);
    f("sections", sections);
}

void LogicPerson::loaded() {
    if (sections.empty()) {
        Error::stop(name() + " has no sections");
        sections.emplace_back();
    }
    for (LogicSection& section : sections) {
        for (LogicJudgeLink* link : {&section.TrueLink(), &section.FalseLink()})
            if (link->id < 0 || link->id >= SectionCount()) {
                Error::stop(name() + " has no section " + std::to_string(link->id));
                link->id = 0;
            }
        cache(section.BranchJudge());
        for (int i = 0; i < section.PatternCount(); ++i) cache(section.getPattern(i).judge);
    }
}

// --- jumps

void LogicSectionMultiJumpCond::JudgeItem::fields(engine::Fields& f) {
    f("id", id);
    f("judge", judge);
}

void LogicSectionMultiJumpCond::JumpItem::fields(engine::Fields& f) {
    f("currentLabel", currentLabel);
    f("nextLabel", nextLabel);
    f("judgeId", judgeId);
    f("judgeStartTime", judgeStartTime);
    f("weight", weight);
    f("round", round);
}

void LogicSectionMultiJumpCond::fields(engine::Fields& f) {
    f("jumpList", jumpList);
    f("judgeList", judgeList);
}

void LogicSectionMultiJumpCond::loaded() {
    for (JudgeItem& item : judgeList) cache(item.judge);
}
