/*
 * Checks the data of a decision logic without a field or units. Sections refer to each other by
 * index, so the tests watch what adding, removing and swapping do to these links. Others look at
 * the clean-up after loading and at how the text parameters of a condition turn into numbers.
 */
#include "battle/enemies/LogicPerson.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>

namespace {

// Returns a bare pointer to a new logic; the callers put it into an engine::Ref at once, which
// then holds it.
LogicPerson* logicOf(int sections) {
    auto* logic = new LogicPerson();
    logic->Sections().resize(size_t(sections));
    return logic;
}

TEST(LogicPerson, KeepsIdsWhenSectionsComeAndGo) {
    engine::Ref<LogicPerson> logic = logicOf(5);
    logic->getSection(0).TrueLink().id = 3;
    logic->getSection(1).TrueLink().id = 4;
    logic->getSection(1).FalseLink().id = 3;
    logic->getSection(2).TrueLink().id = logic->getSection(2).FalseLink().id = 3;
    // Removal only disables the place, so the sections behind it keep their indices. The link of
    // section 1 to 4 stays right that way, while its link to 3 falls back to 0.
    logic->RemoveSection(3);
    EXPECT_EQ(logic->SectionCount(), 5);
    EXPECT_TRUE(logic->getSection(3).IsDisable());
    EXPECT_EQ(logic->getSection(0).TrueLink().id, 0);
    EXPECT_EQ(logic->getSection(1).FalseLink().id, 0);
    EXPECT_EQ(logic->getSection(2).FalseLink().id, 3);
    // The disabled place 3 is filled first. With none free, the next section goes to the end as 5,
    // and as a copy of section 1 it brings the link to 4 along.
    EXPECT_EQ(logic->AddSection(nullptr), 3);
    EXPECT_EQ(logic->AddSection(&logic->getSection(1)), 5);
    EXPECT_EQ(logic->getSection(5).TrueLink().id, 4);

    logic->getSection(1).Label("one");
    logic->getSection(2).TrueLink().id = 5;
    // The label moves from 1 to 2 with its section, but place 1 still links to 4.
    logic->SwapSection(1, 2);
    EXPECT_EQ(logic->findSectionIndex("one"), 2);
    EXPECT_EQ(logic->getSection(1).TrueLink().id, 4) << "the links stay with the places";
}

TEST(LogicPerson, NamesItsActions) {
    engine::Ref<LogicPerson> logic = logicOf(1);
    logic->getSection(0).AddPattern(0);
    // Empty names and the entry 行動選択 are left out, while a repeated name stays repeated.
    logic->getSection(0).getPattern(0).parameters = {{"A"}, {""}, {"行動選択"}, {"A"}};
    EXPECT_EQ(logic->GetAllActions(), (std::vector<std::string>{"A", "A"}));
}

TEST(LogicPerson, ReportsLinksThatLeadNowhereAndGoesToTheEntry) {
    engine::Ref<LogicPerson> logic = logicOf(2);
    // There are only sections 0 and 1, so 7 leads nowhere until loaded() sets it to 0, the entry.
    logic->getSection(1).FalseLink().id = 7;
    logic->loaded();
    EXPECT_EQ(logic->getSection(1).FalseLink().id, 0);
    expectError("has no section 7");
}

TEST(LogicSection, ClearsWhatItsBranchTypeDoesNotUse) {
    LogicSection multi;
    multi.BranchType(LogicSectionBranchType::Multi);
    multi.BranchJudge().decisions.emplace_back();
    multi.FalseLink().id = 2;
    // A Multi section goes on by its jumps, so its judge and false link are dropped.
    multi.sanytize();
    EXPECT_FALSE(multi.BranchJudge().IsValid());
    EXPECT_EQ(multi.FalseLink().id, 0);
    EXPECT_EQ(LogicSection::convertIsOnlyAproach(LogicSectionJudgeContinueType::Undef, true),
              LogicSectionJudgeContinueType::OneFrame);
}

TEST(LogicJudgeDecision, ReadsEachParameterAsWhatItCanBe) {
    LogicJudgeDecision wait("WaitTime", "Or", {"2.5", "1"}), life("LifeRate", "And", {"30", "Under", "Persent"}),
        stray("SpecialEnd", "And", {"4", "5"});
    // The getters are read only after cache() has run on each decision.
    for (LogicJudgeDecision* each : {&wait, &life, &stray}) each->cache();
    EXPECT_EQ(wait.Type(), LogicJudgeType::WaitTime);
    EXPECT_EQ(wait.Priority(), LogicJudgePriority::Or);
    EXPECT_EQ(wait.GetTypeParamFloat(0), 2.5f);
    EXPECT_EQ(wait.GetTypeParamInt(0), 0) << "no whole number";
    EXPECT_EQ(wait.GetTypeParamInt(1), 1);
    EXPECT_EQ(wait.GetTypeParamString(3), "");
    EXPECT_EQ(life.GetTypeParamInt(0), 30);
    // Words count as their place among the allowed ones: Under is 1, and so is Persent below.
    EXPECT_EQ(life.GetTypeParamInt(1), 1);
    EXPECT_EQ(life.GetTypeParamFloat(2), 1.0f);
    // SpecialEnd takes no parameters, so the 4 is not read as a number.
    EXPECT_EQ(stray.GetTypeParamFloat(0), 0);
}

}
