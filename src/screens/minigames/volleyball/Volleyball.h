#pragma once
#include "screens/minigames/MiniGame.h"
#include "screens/minigames/volleyball/Overray.h"

class ScrArg;
namespace engine {
class Routine;
template <class T>
class RoutineOf;
}

// Three against three, a choice for each touch of the ball. It shows scores and choices only; the script that leads it
// step by step tells the rest.
namespace Scenario::MiniGame::Volleyball {

class Body : public Base {
public:
    static constexpr const char* BINDER_PREFIX = "volleyball_";
    enum class Progress {
        Invalid,
        Init,
        StandbyServe,
        Serve,
        Receve,
        Toss,
        Attak,
        Block,
        ScorePoint,
        ScoreSet,
        Result,
        Finish
    };

    void setup(ScenarioPlayer* player) override;
    void seed(uint32_t value) { chance_.Seed(value); } // the same match again, if the same is chosen
    void delete_() override;
    std::string BindName() const override { return "MiniGame_Volleyball"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void fields(engine::Fields& f) override;

protected:
    virtual size_t pick(const Unit& unit, const Skills& offered, const Ball& ball); // for whom no button asks

private:
    using UnitPtr = std::shared_ptr<Unit>;
    using SkillPtr = std::shared_ptr<const Skill>;
    struct Action; // what differs between serve, receive, toss, attack and block

    engine::Routine progressNext();
    engine::Routine playAction(const Action* action);
    engine::RoutineOf<SkillPtr> choose(const Action* action);
    void initGame();
    void standbyServe();
    void scorePoint();
    void scoreSet();
    UnitPtr unitAt(Team team, Position position) const; // null: there is none
    void fail(const std::string& what);
    void refresh();

    void setTmpSkill(int position, base::Hash skill);
    void setupSkillParam(base::Hash id);
    void setupUnitParam(int index);
    const ScrArg* getBallStatus(const Ball& ball, const std::string& key) const;

    engine::Ref<engine::Object> overrayTemplate_;
    engine::Ref<Overray> overray_;
    PMath::Xorshift chance_;
    GameStatus status_;
    Progress progress_ = Progress::Invalid;
    std::map<base::Hash, SkillPtr> skillList_;
    Units unitList_;
    UnitPtr currentActionUnit_, nextActionUnit_, preActionUnit_;
    Ball currentBall_, preBall_;
    std::map<base::Hash, Params::Value> tmpParams_; // for the next unit or skill
    std::vector<Skills> tmpSkills_;                 // for the next unit, by position
};

}
