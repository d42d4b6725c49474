/*
 * Holds the players, skills, ball and score of a volleyball match. Units and skills read their
 * stats by hashed name through Params, so a name that was not set gives zero or an empty text, not
 * an error. For a touch, the chance functions weigh the unit, the skill and the incoming ball, and
 * then one of Ball's update methods records the outcome that the next touch has to deal with.
 * GameStatus counts points and sets apart from the ball.
 */
#pragma once
#include "base/Hash.h"
#include "math/Xorshift.h"
#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

// Who plays, with what, and what a ball goes through on its way over the net.
namespace Scenario::MiniGame::Volleyball {

enum class Team { Self, Opponent };
inline Team otherOf(Team team) { return team == Team::Self ? Team::Opponent : Team::Self; }
// The order counts: the script's number is cast to it, and the game uses it as an index, so
// Recever is 0, Attaker 1 and Setter 2. Max is their number, not a place to stand.
enum class Position { Recever, Attaker, Setter, Max };

// What a script tells of a player or a skill. A whole number isn't found where one with a point is asked for.
class Params {
public:
    using Value = std::variant<int, float, std::string>;

    void setParam(base::Hash key, const Value& value);
    int integer(const char* key) const { return find(ints_, key); }
    float number(const char* key) const { return find(floats_, key); }
    std::string text(const char* key) const { return find(texts_, key); }
    Value getParam(base::Hash key) const; // whichever there is, else 0

private:
    // Looks in the one map it is given: number("rate") searches floats_, so a value held in ints_
    // under the same key is missed and T() comes back, here 0.
    template <class T>
    static T find(const std::map<base::Hash, T>& values, const char* key) {
        const auto found = values.find(base::hashName(key));
        return found == values.end() ? T() : found->second;
    }
    std::map<base::Hash, std::string> texts_;
    std::map<base::Hash, int> ints_;
    std::map<base::Hash, float> floats_;
};

class Skill : public Params {
public:
    // Cast straight from the script's "type": 0 is Attack, 1 Defence, 2 Support. A skill told
    // without a type reads 0 and so counts as Attack.
    enum class SkillType { Attack, Defence, Support };

    std::string Name() const { return text("name"); }
    std::string Detail() const { return text("detail"); }
    SkillType Type() const { return SkillType(integer("type")); }
    int Power() const { return integer("power"); }
    float Rate() const { return number("rate"); } // 0 to 1
    int Cost() const { return integer("cost"); }
    float Stability() const { return number("stability"); }
    float Refrection() const { return number("refrection"); }
};
using Skills = std::vector<std::shared_ptr<const Skill>>;

class Unit : public Params {
public:
    int index = 0;

    std::string Name() const { return text("name"); }
    // A unit told without a team reads 0 and plays for Self.
    Volleyball::Team Team() const { return Volleyball::Team(integer("team")); }
    Position Pos() const { return Position(integer("position")); }
    int Stamina() const { return integer("stamina"); }
    const Skills& CurrentSkills() const; // of her present position

    void resetParam(bool isFull);
    void setPosition(Position position) { setParam(base::hashName("position"), int(position)); }
    void outgoStamina(int amount);
    void setupSkills(const std::vector<Skills>& ofPositions);

private:
    // One slot for each value below Max, so a new position has to stand before Max in the enum.
    std::array<Skills, size_t(Position::Max)> playerPos_;
};

struct Ball {
    std::string UnitName = "invalid"; // who has touched it last
    std::shared_ptr<const Volleyball::Skill> Skill;
    int AttackPower = 0;
    float StabilityPower = 0; // what it adds to the next one's chance
    float ReflectPower = 0;
    Volleyball::Team Team = Volleyball::Team::Self;
    bool IsAlive = false, IsServe = true;

    using Update = void (Ball::*)(const std::shared_ptr<const Volleyball::Skill>&, const Unit&, bool isSuccess);
    // The six updates share one signature, so that Update can point to whichever fits the touch
    // and the caller need not know which it runs.
    void serve(const std::shared_ptr<const Volleyball::Skill>& skill, const Unit& unit, bool isSuccess);
    void reseve(const std::shared_ptr<const Volleyball::Skill>& skill, const Unit& unit, bool isSuccess);
    void support(const std::shared_ptr<const Volleyball::Skill>& skill, const Unit& unit, bool isSuccess);
    void attack(const std::shared_ptr<const Volleyball::Skill>& skill, const Unit& unit, bool isSuccess);
    void block(const std::shared_ptr<const Volleyball::Skill>& skill, const Unit& unit, bool isSuccess);
    void refrect(const std::shared_ptr<const Volleyball::Skill>& skill, const Unit& unit, bool isSuccess);

private:
    void touched(const std::shared_ptr<const Volleyball::Skill>& skill, const Unit& unit, bool isSuccess, int power,
                 float stability = 0, float reflect = 0);
};

// By chance. A tired player has half of it.
bool isSkillSuccess(const Unit& unit, const Skill& skill, const Ball& ball, PMath::Xorshift& chance);
// The game asks this after the block itself has succeeded, and with the ball as it came in.
bool isReflectSuccess(const Skill& block, const Ball& ball, PMath::Xorshift& chance);

class GameStatus {
public:
    struct Score {
        int point = 0, set = 0;
    };
    int SetNum = 0, GameSetNum = 0; // best of so many; so many win
    int MaxPoint = 0;
    Score ScoreSelf, ScoreOpponent;
    Team ServeRight = Team::Self;
    bool UseDeuce = false, IsDeuce = false;

    void setup(int sets, int maxPoint, bool useDeuce);
    void reset(bool points, bool sets);
    void addPoint(bool isSelf);
    void addSet(bool isSelf) { ++(isSelf ? ScoreSelf : ScoreOpponent).set; }
    void checkDeuce();
    bool isSetOver() const;
    // With sets at 2 to 1 and GameSetNum 2 the game is over. While GameSetNum is still 0 this is
    // true at once, so setup has to come first.
    bool isGameOver() const { return std::max(ScoreSelf.set, ScoreOpponent.set) >= GameSetNum; }
};

}
