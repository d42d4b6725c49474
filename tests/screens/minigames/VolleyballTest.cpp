/*
 * Checks the volleyball game in three layers: the rules for chance, ball and points called
 * directly, a match played through the script functions, and many sets with the values of a real
 * script. The script functions gather values in temporary parameters and skills, which a setup
 * call then turns into a skill or a unit. After setupGame and progressReset, progressNext goes one
 * step further at a time and returns the number of the step, up to 11 at the end. Calls holds the
 * world and the functions that both kinds of match share.
 */
#include "screens/minigames/volleyball/Volleyball.h"
#include "base/File.h"
#include "engine/World.h"
#include "script/FunctionBinder.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <regex>

using namespace Scenario::MiniGame::Volleyball;
using base::hashName;

static std::shared_ptr<Skill> makeSkill(float rate, int power, float stability = 0, float refrection = 0) {
    auto skill = std::make_shared<Skill>();
    // Values keep their type: rate has to go in as a float and power as an int, or they aren't
    // found as what they are.
    skill->setParam(hashName("rate"), rate);
    skill->setParam(hashName("power"), power);
    skill->setParam(hashName("stability"), stability);
    skill->setParam(hashName("refrection"), refrection);
    return skill;
}
static Unit makeUnit(int stamina = 8) {
    Unit unit;
    unit.setParam(hashName("name"), std::string("Ako"));
    unit.setParam(hashName("stamina"), stamina);
    return unit;
}
static int hits(const Unit& unit, const Skill& skill, const Ball& ball) {
    int count = 0;
    // The same seed for each call makes the counts repeatable, and lets two of them differ by
    // their chances alone.
    PMath::Xorshift chance(1);
    for (int i = 0; i < 2000; ++i) count += isSkillSuccess(unit, skill, ball, chance);
    return count;
}

TEST(Volleyball, ChanceGrowsWithTheTossAndHalvesWithoutStrength) {
    Ball calm, steady;
    steady.StabilityPower = 0.3f;
    EXPECT_EQ(hits(makeUnit(), *makeSkill(1, 0), calm), 2000);
    EXPECT_EQ(hits(makeUnit(), *makeSkill(0, 0), calm), 0);
    // The steadiness of the ball is added to the rate: 0.5 + 0.3 = 0.8 of 2000.
    EXPECT_NEAR(hits(makeUnit(), *makeSkill(0.5f, 0), steady), 1600, 100);
    // Without stamina the whole sum is halved, to 0.4, and not just the skill's own rate.
    EXPECT_NEAR(hits(makeUnit(0), *makeSkill(0.5f, 0), steady), 800, 120);

    Skill whole; // a chance that isn't told as a number with a point counts as none
    whole.setParam(hashName("rate"), 1);
    EXPECT_EQ(hits(makeUnit(), whole, calm), 0);
}

TEST(Volleyball, EachTouchChangesTheBallsPower) {
    const Unit unit = makeUnit();
    Ball ball;
    ball.serve(makeSkill(1, 9), unit, true);
    EXPECT_TRUE(ball.IsServe);
    EXPECT_EQ(ball.AttackPower, 9);
    ball.reseve(makeSkill(1, 7), unit, true);
    // A received ball has no power left, although 9 - 7 would leave 2.
    EXPECT_EQ(ball.AttackPower, 0);
    ball.support(makeSkill(1, 2, 0.15f), unit, true);
    EXPECT_FLOAT_EQ(ball.StabilityPower, 0.15f);
    ball.attack(makeSkill(1, 12, 0, 0.4f), unit, true);
    // The toss has brought 2, and the attack adds its 12. It also uses up the steadiness the toss
    // gave.
    EXPECT_EQ(ball.AttackPower, 14);
    EXPECT_EQ(ball.StabilityPower, 0);
    EXPECT_FLOAT_EQ(ball.ReflectPower, 0.4f);
    ball.block(makeSkill(1, 7), unit, true);
    // A block takes its own power off and lets the rest through: 14 - 7.
    EXPECT_EQ(ball.AttackPower, 7);
    ball.refrect(makeSkill(1, 0), unit, false);
    EXPECT_EQ(ball.AttackPower, 3);
    // The last argument tells whether the touch succeeded, and a failed one ends the ball's life.
    EXPECT_FALSE(ball.IsAlive);
    EXPECT_EQ(ball.UnitName, "Ako");
}

TEST(Volleyball, SetsEndAtTheLimitOrTwoAhead) {
    GameStatus plain;
    plain.setup(4, 3, false);
    EXPECT_EQ(plain.GameSetNum, 2);
    // Brings it to 2:2 with a limit of 3, so the next point ends the set at 3:2. With deuce,
    // below, the same point isn't enough and 4:2 is needed.
    for (bool isSelf : {true, false, true, false}) plain.addPoint(isSelf);
    EXPECT_FALSE(plain.isSetOver());
    plain.addPoint(true);
    EXPECT_TRUE(plain.isSetOver());

    GameStatus deuce;
    deuce.setup(1, 3, true);
    for (bool isSelf : {true, false, true, false}) deuce.addPoint(isSelf);
    EXPECT_TRUE(deuce.IsDeuce);
    deuce.addPoint(true);
    EXPECT_FALSE(deuce.isSetOver()) << "one ahead";
    deuce.addPoint(true);
    EXPECT_TRUE(deuce.isSetOver());
    deuce.addSet(true);
    EXPECT_TRUE(deuce.isGameOver());
}

// --- a match, as a script plays it

namespace {
struct Calls : testing::Test {
    // Calls a function as a script would, whichever of three forms it has, and gives its result as
    // a number. A waiting one is run to its end at once, and a typed one counts as 0.
    int call(const std::string& name, const std::vector<ScrArg>& args = {}) {
        using Form = FunctionUtil::FunctionBinder::Form;
        const auto* function = functions.find("volleyball_" + name, int(args.size()));
        if (function->form() == Form::Waiting) {
            engine::Routine step = function->enumCall(args.data());
            step.drain();
            return step.value<base::Value>()->asInt();
        }
        if (function->form() == Form::Typed) return function->objCall(args.data()), 0;
        return function->call(args.data())->I32();
    }

    engine::World world;
    FunctionUtil::FunctionBinder functions;
};

struct Match : Calls {
    Match() { engine::Object::create("game")->add<Body>()->bind(functions); }

    void makeSkill(const char* id, Skill::SkillType type, double rate) {
        // The temporary parameters outlast a setup call, so what the skill before had set would
        // otherwise get into this one.
        call("removeAllTmpParam");
        call("setTmpParam", {ScrArg("type"), ScrArg(int(type))});
        // The rate is a double on purpose, since a whole number would count as no chance.
        call("setTmpParam", {ScrArg("rate"), ScrArg(rate)});
        call("setupSkillParam", {ScrArg(id)});
    }
    void makeUnit(int index, int position) {
        call("removeAllTmpParam");
        call("removeAllTmpSkill");
        // Units 0 to 2 make up team 0, and 3 to 5 team 1.
        call("setTmpParam", {ScrArg("team"), ScrArg(index / 3)});
        call("setTmpParam", {ScrArg("position"), ScrArg(position)});
        call("setTmpParam", {ScrArg("def_stamina"), ScrArg(8)});
        // Each unit gets all the skills, filed under three numbers, because its position changes
        // during a match.
        const std::pair<int, const char*> skills[] = {
            {0, "serve"}, {0, "receive"}, {1, "attack"}, {1, "block"}, {2, "toss"}};
        for (const auto& [at, id] : skills) call("setTmpSkill", {ScrArg(at), ScrArg(id)});
        call("setupUnitParam", {ScrArg(index)});
    }
    // All succeed but for one kind of touch.
    void begin(const std::string& failing) {
        using enum Skill::SkillType;
        const std::pair<const char*, Skill::SkillType> skills[] = {
            {"serve", Attack}, {"receive", Defence}, {"toss", Support}, {"attack", Attack}, {"block", Defence}};
        for (const auto& [id, type] : skills) makeSkill(id, type, failing == id ? 0 : 1);
        for (int i = 0; i < 6; ++i) makeUnit(i, i % 3);
        call("setupGame", {ScrArg(1), ScrArg(2), ScrArg(0)});
        call("progressReset");
    }
};
}

TEST_F(Match, WhoFailsLosesThePointAndTheServeChanges) {
    // Each rally lists the steps from the serve, 2, to the point, 8. The later the failing touch
    // comes, the longer it gets. The serving side loses by a bad serve or block, the other one by
    // a bad receive, toss or attack.
    const struct {
        const char *failing, *rally;
        bool firstServerWins;
    } cases[] = {{"serve", "2 3 8 ", false},
                 {"receive", "2 3 4 8 ", true},
                 {"toss", "2 3 4 5 8 ", true},
                 {"attack", "2 3 4 5 6 8 ", true},
                 {"block", "2 3 4 5 6 7 8 ", false}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.failing);
        begin(each.failing);
        EXPECT_EQ(call("progressNext"), 1);
        const int first = call("getServeRightIsSelf");
        std::string course;
        // The limit on the length ends the loop if a match never gets to step 11.
        for (int step = 0; step != 11 && course.size() < 200;)
            course += std::to_string(step = call("progressNext")) + " ";
        const std::string rally = each.rally; // one point each, and the third decides
        // The serve changes after each rally, whoever wins it. So the same fault gives the points
        // to both sides in turn, 1:1 after two, and the third goes as the first did.
        EXPECT_EQ(course, rally + rally + rally + "9 10 11 ");
        EXPECT_EQ(call("getScoreSet", {ScrArg(first)}), each.firstServerWins);
        EXPECT_EQ(call("getScoreSet", {ScrArg(!first)}), !each.firstServerWins);
        // Three rallies are three changes, which leaves the serve with the other side.
        EXPECT_NE(call("getServeRightIsSelf"), first);
    }
}

TEST_F(Match, WhoStandsNowhereStaysThere) {
    begin("serve");
    // Sets these units up again after begin(), so that just one on each team has a place.
    for (int index : {1, 2, 4, 5}) makeUnit(index, -1);
    for (int step = 0; step != 8;) step = call("progressNext");
    EXPECT_EQ(call("getUnitStatus", {ScrArg(1), ScrArg("position")}), -1);
    // Unit 0 has moved on from 0 as the rally ended, while the places of -1 weren't drawn into the
    // change.
    EXPECT_EQ(call("getUnitStatus", {ScrArg(0), ScrArg("position")}), 2);
}

// --- the match of the day off, with the numbers of its script

namespace {
struct Player : Body {
    bool thinks = false;

    // The first choice saves strength, the second one tells more.
    size_t pick(const Unit& unit, const Skills& offered, const Ball& ball) override {
        if (!thinks || unit.Team() == Team::Opponent || offered.size() < 2) return Body::pick(unit, offered, ball);
        const Skill& strong = *offered[1];
        if (unit.Pos() == Position::Setter) return 0;
        // The answer, true or false, serves as index 1 or 0: the strong defence is taken just for
        // a ball that has at least its power.
        if (strong.Type() == Skill::SkillType::Defence) return ball.AttackPower >= strong.Power();
        // The strong skill is taken as long as stamina covers its cost, and the cheap one after
        // that.
        return unit.Stamina() >= strong.Cost();
    }
};

struct BeachMatch : Calls {
    // The base class has already made the world by now, so the object can be created in it.
    BeachMatch() : player(engine::Object::create("beach")->add<Player>()) {
        player->bind(functions);
        // A full path in __FILE__ leads three folders up from this one to the project. With a
        // relative one the tests have to be run from the project's folder.
        const auto house = std::filesystem::path(__FILE__).is_absolute()
                               ? std::filesystem::path(__FILE__).parent_path() / "../../.."
                               : std::filesystem::path(".");
        // A script that can't be read becomes an empty text, and the ASSERT in readUnit() then
        // reports it.
        script = base::readFile(house / "content/bundles/scriptAssets/dayoff/dayoff_volley.txt").value_or("");
        // Skills come first: this also fills the temporary skills that the units are set up with.
        readSkills();
        for (int i = 0; i < 6; ++i) readUnit(i);
    }
    void readSkills() {
        // Takes lines that begin with the call, so an indented one is left out. The groups are id,
        // type, power, rate, cost, stability and refrection, and the numbers in the tables below
        // point to them.
        static const std::regex line(
            R"x(\nskill\("(\w+)", \{.*?\}, \{.*?\}, (\d), (\d+), ([\d.]+), (\d+), ([\d.]+), ([\d.]+)\))x");
        for (std::sregex_iterator skill(script.begin(), script.end(), line), end; skill != end; ++skill) {
            const std::smatch& row = *skill;
            call("removeAllTmpParam");
            const std::pair<const char*, int> whole[] = {{"type", 2}, {"power", 3}, {"cost", 5}};
            for (const auto& [key, at] : whole) call("setTmpParam", {ScrArg(key), ScrArg(std::stoi(row[size_t(at)]))});
            // Read with stod even where the script has a whole number, so that they arrive as
            // numbers with a point.
            const std::pair<const char*, int> shares[] = {{"rate", 4}, {"stability", 6}, {"refrection", 7}};
            for (const auto& [key, at] : shares) call("setTmpParam", {ScrArg(key), ScrArg(std::stod(row[size_t(at)]))});
            call("setupSkillParam", {ScrArg(row.str(1).c_str())});
        }
        static const std::regex place(R"x(volleyball_setTmpSkill\((\d), "(\w+)"\))x");
        for (std::sregex_iterator skill(script.begin(), script.end(), place), end; skill != end; ++skill)
            call("setTmpSkill", {ScrArg(std::stoi((*skill)[1])), ScrArg(skill->str(2).c_str())});
    }
    void readUnit(int index) {
        static const std::regex strength(R"x("def_stamina", (\d+))x");
        std::smatch found;
        // The first def_stamina in the script is used for all six units, as both their present and
        // their full strength.
        ASSERT_TRUE(std::regex_search(script, found, strength));
        const std::pair<const char*, int> values[] = {{"team", index / 3},
                                                      {"position", index % 3},
                                                      {"def_position", index % 3},
                                                      {"stamina", std::stoi(found[1])},
                                                      {"def_stamina", std::stoi(found[1])}};
        // Clears just the parameters. The temporary skills have to stay, since they were gathered
        // once for all the units.
        call("removeAllTmpParam");
        for (const auto& [key, value] : values) call("setTmpParam", {ScrArg(key), ScrArg(value)});
        call("setupUnitParam", {ScrArg(index)});
    }
    int wonOf(int sets, bool thinks) {
        int won = 0;
        player->thinks = thinks;
        for (int set = 0; set < sets; ++set) {
            // Set n has the same seed in each call of wonOf(), so both ways of playing meet the
            // same start, and the counts come out the same in each run.
            player->seed(uint32_t(set + 1));
            call("setupGame", {ScrArg(1), ScrArg(3), ScrArg(0)});
            call("progressReset");
            for (int step = 0; step != 11;) step = call("progressNext");
            // A match is one set here, so this adds 1 for a win and 0 for a loss.
            won += call("getScoreSet", {ScrArg(1)});
        }
        return won;
    }

    Player* player;
    std::string script;
};
}

TEST_F(BeachMatch, IsWonByWhoHusbandsHerStrength) {
    EXPECT_GE(wonOf(1000, true), 750);
    // With both sides choosing alike neither is ahead. Chance alone moves the count by about 16
    // either way, so 60 leaves ample room.
    EXPECT_NEAR(wonOf(1000, false), 500, 60);
}
