/*
 * Reads enemy actions, decision logics and jump lists from their text form and checks the values
 * that result. The name behind the @ selects the reader, which turns the indented lines below it
 * into orders, sections or jumps. Good texts are checked field by field, defaults included. Faulty
 * ones must end in a TextForm::Error whose line and wording help the writer of the text.
 */
#include "base/Value.h"
#include "battle/enemies/LogicJudgeParamTable.h"
#include "battle/enemies/UnitActionOrderParamTable.h"
#include "engine/files/DataLines.h"
#include <gtest/gtest.h>

using engine::TextForm;

namespace {

// Works in two steps: the text becomes a tree of nodes, then the reader found under the root's
// name makes a value of it. The folder given along ends up in front of references to other assets,
// so jmp becomes enemies/jmp.
base::Value read(const std::string& text) {
    const TextForm::Node node = TextForm::read(text);
    return engine::DataLines::find(node.name)(node, "enemies/");
}

// Gives the line and message of the fault as "2: ...", or an empty text if reading succeeds. Only
// TextForm::Error is caught; another exception fails the test.
std::string faultIn(const std::string& text) {
    try {
        read(text);
        return "";
    } catch (const TextForm::Error& error) {
        return std::to_string(error.line) + ": " + error.what();
    }
}

TEST(EnemyText, TurnsLinesIntoOrders) {
    // The first order sets invoke and leaves its parameters out, the second does the reverse, so
    // each shows the defaults of what it lacks.
    const base::Value action = read("@UnitActionData  finishTime=7  motionKeep=true\n"
                                    "    EnableCollider  invoke=[LifeUnder, 50, 1]  actionTime=-1\n"
                                    "    ScaleChange  Scale=(1, 2.5, 1)  checkRepeat=true\n");
    EXPECT_EQ(action["finishTime"].asFloat(), 7);
    EXPECT_TRUE(action["motionKeep_"].asBool());
    const base::Value collider = action["orders"][0], scale = action["orders"][1];
    EXPECT_EQ(collider["type"].asText(), "EnableCollider");
    EXPECT_TRUE(collider["enabled"].asBool());
    EXPECT_EQ(collider["invoke"].asText(), "LifeUnder");
    // The first entry of the invoke list names the trigger, the others become its parameters.
    EXPECT_EQ(collider["invokeParams_"].describe(), "[50, 1]");
    EXPECT_EQ(collider["orderParams_"][0]["value"].asText(), "col_01") << "texts too get their default";
    EXPECT_TRUE(scale["checkRepeat_"].asBool());
    // The trigger of an order that names none.
    EXPECT_EQ(scale["invoke"].asText(), "Time");
    // A vector in brackets is stored as one text, with commas and without blanks.
    EXPECT_EQ(scale["orderParams_"][1]["value"].asText(), "1,2.5,1");
}

TEST(EnemyText, KnowsWhatEachTriggerAndConditionTakes) {
    // Max serves as the number of triggers. A new trigger without an entry in the table makes this
    // fail, and likewise the next line for conditions.
    EXPECT_EQ(UnitActionOrderParamTable::invokeInfos_g().size(), size_t(UnitActionInvokeType::Max));
    EXPECT_EQ(LogicJudgeParamTable::infos_g().size(), base::enumNames<LogicJudgeType>().size());
}

TEST(EnemyText, TurnsLinesIntoSections) {
    // Fight links to Help before that section is declared, so names can only be resolved once all
    // sections are known.
    const base::Value logic =
        read("@LogicPerson  type=Enemy\n"
             "    Fight  falseLink=Help  branchJudge=[[IsLockOn, true], or, [LifeRate, 30, Under, Value]]\n"
             "        Pattern  actions=[a, b]  persistence=true\n"
             "    Help  label=help  multiJumpCond=jmp\n");
    const base::Value fight = logic["sections"][0], help = logic["sections"][1];
    // The name has become the index of the section, 1 for the second one.
    EXPECT_EQ(fight["falseLink"]["id"].asInt(), 1);
    // The bare "or" between two conditions isn't a decision itself; it becomes the priority of the
    // one behind it.
    EXPECT_EQ(fight["branchJudge"]["decisions"][1]["priority"].asText(), "Or");
    // Parameters of conditions are kept as texts, the number 30 too.
    EXPECT_EQ(fight["branchJudge"]["decisions"][1]["stringParams"].describe(), R"(["30", "Under", "Value"])");
    EXPECT_EQ(fight["patterns"][0]["parameters"][1]["action"].asText(), "b");
    // Nothing in the text states the type; giving a multiJumpCond makes it Multi.
    EXPECT_EQ(help["branchType_"].asText(), "Multi");
    EXPECT_EQ(help["multiJumpCond_"].asText(), "enemies/jmp");

    const base::Value jumps = read("@LogicSectionMultiJumpCond\n    Jump  nextLabel=help  weight=3\n");
    EXPECT_EQ(jumps["jumpList"][0]["judgeStartTime"].asInt(), -1) << "0 would break off whatever runs";
}

TEST(EnemyText, TellsWhatIsWrongAndWhere) {
    const std::string action = "@UnitActionData  finishTime=1\n    ", logic = "@LogicPerson\n    A  ";
    struct {
        std::string text, said;
    } cases[] = {
        {"@UnitActionData\n    Shoot", "1: finishTime is missing"},
        {"@UnitActionData  finishtime=1", "1: an action has no \"finishtime\""},
        {action + "Shot  invokeTime=1", "2: there is no order \"Shot\"; did you mean \"Shoot\"?"},
        {action + "Shoot  Sped=3", "2: Shoot has no \"Sped\"; it takes CommandIndex, ShotIndex, "},
        {action + "Charge  Speed=3", "2: Charge has no \"Speed\"; it takes no parameters"},
        {action + "Shoot  invoketime=3", "2: Shoot has no \"invoketime\""},
        {action + "TurnTarget  InterpolateType=Linear",
         "2: InterpolateType wants Speed, Coeff, Liner, Lerp, Round, Loop or Smooth, not \"Linear\""},
        {action + "TurnTarget  Speed=fast", "2: Speed wants a number, not \"fast\""},
        {action + "TurnTarget  Angles=(1, 2)", "2: Angles wants (x, y, z), not [1, 2]"},
        {action + "Shoot  invoke=[LifeUnder, 50]", "2: write [LifeUnder, life, percent], with 2 numbers, not 1"},
        {action + "Shoot  invoke=Leave", "2: write [Leave, metres], with 1 number, not 0"},
        {action + "Shoot  invoke=Never", "2: nothing starts an order at \"Never\""},
        {action + "Shoot  invoke=[LifeUndr, 50, 1]",
         "2: nothing starts an order at [\"LifeUndr\", 50, 1]; did you mean \"LifeUnder\"?"},
        {"@LogicPerson", "1: a logic needs sections"},
        {logic + "branchJudge=[[WaitTime, 3]]", "2: write [WaitTime, number, number], with 2 values, not 1"},
        {logic + "branchJudge=[[LifeRate, 3, Over, Value]]", "2: LifeRate wants Above or Under, not \"Over\""},
        {logic + "branchJudge=[[OffenseDist, 3]]",
         "2: there is no condition \"OffenseDist\"; did you mean \"OffenceDist\"?"},
        {logic + "branchJudge=[[StopLimit], or]", "2: behind \"or\" a condition is missing"},
        {logic + "falseLink=Hlep", "2: there is no section \"Hlep\""},
        {logic + "\n    A", "3: there are two sections \"A\""},
        {logic + "\n        Patern  actions=[x]", "3: below a section stand lines \"Pattern\""},
        {"@LogicSectionMultiJumpCond\n    Jump  wait=1", "2: a jump has no \"wait\""},
        {"@LogicSectionMultiJumpCond\n    Jump  weight=-1", "2: a weight is 0 or more"},
    };
    // Only the beginning is compared, which lets a case stop before a long list of parameters. A
    // text that is wrongly accepted gives an empty message and fails as well.
    for (auto& c : cases) EXPECT_TRUE(faultIn(c.text).starts_with(c.said)) << c.said << "\n" << faultIn(c.text);
}

}
