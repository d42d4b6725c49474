#pragma once
#include "battle/enemies/LogicTypes.h"
#include "engine/files/DataAsset.h"
#include <array>

class LogicSectionMultiJumpCond;

// One question of a decision logic, with its parameters.
class LogicJudgeDecision {
public:
    LogicJudgeDecision() = default;
    LogicJudgeDecision(std::string type, std::string priority, std::vector<std::string> stringParams);

    LogicJudgeType Type() const { return type_; }
    LogicJudgePriority Priority() const { return priority_; }

    void cache(); // reads all texts. Before that a condition is WaitTime, without parameters
    // 0, false or "" where there is none, or where it is none of that type.
    bool GetTypeParamBool(int index) const { return uint32_t(index) < Most && boolCaches_[size_t(index)]; }
    int GetTypeParamInt(int index) const { return uint32_t(index) < Most ? intCaches_[size_t(index)] : 0; }
    float GetTypeParamFloat(int index) const { return uint32_t(index) < Most ? floatCaches_[size_t(index)] : 0; }
    const std::string& GetTypeParamString(int index) const;

    void fields(engine::Fields& f);

private:
    static constexpr size_t Most = 4; // parameters of any type

    std::string type = "WaitTime", priority = "And";
    std::vector<std::string> stringParams;

    LogicJudgeType type_ = LogicJudgeType::WaitTime;
    LogicJudgePriority priority_ = LogicJudgePriority::And;
    std::array<bool, Most> boolCaches_{};
    std::array<int, Most> intCaches_{};
    std::array<float, Most> floatCaches_{};
};

// Questions that are answered together. None at all is a yes.
class LogicJudge {
public:
    std::vector<LogicJudgeDecision> decisions;

    int Count() const { return int(decisions.size()); }
    bool IsValid() const { return !decisions.empty(); }
    const LogicJudgeDecision& operator[](int index) const { return decisions.at(size_t(index)); }
    void SwapDecision(int index, int other);
    void RemoveDecision(int index);
    void fields(engine::Fields& f);
};

struct LogicAction {
    std::string action; // the name of a UnitActionData

    const std::string& Action() const { return action; }
    void fields(engine::Fields& f);
};

// Actions that are played one after the other, when the judge says yes.
class LogicActionPattern {
public:
    LogicJudge judge;
    bool persistence = false; // nothing breaks it off
    std::vector<LogicAction> parameters;

    const LogicJudge& Judge() const { return judge; }
    bool Persistence() const { return persistence; }
    int ActionCount() const { return int(parameters.size()); }
    const LogicAction* getAction(int index) const { // null past the end
        return index < ActionCount() ? &parameters.at(size_t(index)) : nullptr;
    }
    bool IsValid() const { return !parameters.empty(); }
    void fields(engine::Fields& f);
};

struct LogicJudgeLink {
    int id = 0; // of a section; 0: the entry

    bool IsExist() const { return id > 0; }
    void fields(engine::Fields& f);
};

// A step of a decision logic: if its judge says yes, one of its patterns is played, then the true link is followed.
class LogicSection {
public:
    LogicSection() = default;
    explicit LogicSection(bool disable) : disable(disable) {}

    LogicSectionBranchType BranchType() const { return branchType_; }
    void BranchType(LogicSectionBranchType value) { branchType_ = value; }
    LogicSectionMultiJumpCond* MultiJumpCond() const { return multiJumpCond_; }
    void MultiJumpCond(LogicSectionMultiJumpCond* cond);
    const std::string& Label() const { return label_; }
    void Label(std::string label) { label_ = std::move(label); }
    bool IsDisable() const { return disable; }
    bool Independent() const { return independent; } // while it runs, those before it aren't asked
    LogicSectionJudgeContinueType JudgeContinueType() const {
        return convertIsOnlyAproach(judgeContinueType_, isOnlyApproach_);
    }
    static LogicSectionJudgeContinueType convertIsOnlyAproach(LogicSectionJudgeContinueType type, bool isOnlyApproach);
    bool IsOnlyApproach() const { return judgeContinueType_ == LogicSectionJudgeContinueType::OneFrame; }
    const LogicJudge& BranchJudge() const { return branchJudge; }
    LogicJudge& BranchJudge() { return branchJudge; }
    const LogicJudgeLink& TrueLink() const { return trueLink; }
    LogicJudgeLink& TrueLink() { return trueLink; }
    const LogicJudgeLink& FalseLink() const { return falseLink; }
    LogicJudgeLink& FalseLink() { return falseLink; }
    const std::vector<LogicActionPattern>& Patterns() const { return patterns; }
    int PatternCount() const { return int(patterns.size()); }
    const LogicActionPattern& getPattern(int index) const { return patterns.at(size_t(index)); }
    LogicActionPattern& getPattern(int index) { return patterns.at(size_t(index)); }
    bool HasJudgeBox() const { return branchType_ == LogicSectionBranchType::Multi; }

    // For editing.
    void copyFrom(const LogicSection& source);
    void copyPatternFrom(const std::vector<LogicActionPattern>& source); // none of the copies persists
    void AddPattern(int index);
    void RemovePattern(int index);
    void SwapAction(int index, int other);
    void Unlink(int sectionId);
    void sanytize(); // clears what its branch type doesn't use
    bool IsExistPattern() const { return !patterns.empty(); }
    bool IsExistPatternJudge() const;
    bool IsExistPaternAction() const;
    bool existLastJudge() const { return patterns.size() >= 2 && patterns.back().judge.IsValid(); }
    bool existLastAction() const { return patterns.size() >= 2 && patterns.back().IsValid(); }

    void fields(engine::Fields& f);

private:
    LogicSectionBranchType branchType_ = LogicSectionBranchType::Normal;
    engine::Ref<LogicSectionMultiJumpCond> multiJumpCond_;
    std::string label_;
    bool disable = false, independent = false;
    bool isOnlyApproach_ = false; // as older logics say it
    LogicSectionJudgeContinueType judgeContinueType_ = LogicSectionJudgeContinueType::Undef;
    LogicJudge branchJudge;
    std::vector<LogicActionPattern> patterns;
    LogicJudgeLink trueLink, falseLink;
};

// A decision logic: sections with conditions, and the actions that each of them chooses from. The first section is the
// entry. All units that use it share it, and it doesn't change once it is loaded.
class LogicPerson : public engine::DataAsset {
public:
    LogicPerson() : sections(1) {}

    LogicPersonType Type() const; // throws for a text that names none
    const std::string& Comment() const { return comment_; }
    const std::string& folder() const { return folder_; }

    const std::vector<LogicSection>& Sections() const { return sections; }
    std::vector<LogicSection>& Sections() { return sections; }
    int SectionCount() const { return int(sections.size()); }
    const LogicSection& getSection(int id) const { return sections.at(size_t(id)); }
    LogicSection& getSection(int id) { return sections.at(size_t(id)); }
    int findSectionId(const LogicSection* section) const; // -1: none of this logic
    int findSectionIndex(const std::string& label) const; // likewise
    const LogicSection* findSection(const std::string& label) const;
    std::vector<std::string> GetAllActions() const; // by name, with repeats

    // For editing. Ids stay: what is removed leaves a place for the next one.
    int AddSection(const LogicSection* source);
    void RemoveSection(int id);
    void SwapSection(int id, int other); // the links stay where they are

    void fields(engine::Fields& f) override;
    void loaded() override;

private:
    std::string type = "Mirel", comment_, folder_;
    std::vector<LogicSection> sections;
};
