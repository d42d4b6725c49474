/*
 * Holds the rules of the volleyball match without drawing anything. A Unit keeps its values in
 * Params and its skills by position. The Ball remembers the last touch, and each new touch
 * replaces it whole, working from the power that the former one left. Whether a skill or a
 * reflection works is drawn by chance from the skill and the stability of the ball. GameStatus
 * counts the points and tells when a set is over; the caller has to reset them for the next one.
 */
#include "screens/minigames/volleyball/Rules.h"
#include <cmath>
#include <cstdlib>

namespace Scenario::MiniGame::Volleyball {

using SkillPtr = std::shared_ptr<const Skill>;

void Params::setParam(base::Hash key, const Value& value) {
    if (const auto* i = std::get_if<int>(&value)) ints_[key] = *i;
    if (const auto* f = std::get_if<float>(&value)) floats_[key] = *f;
    if (const auto* s = std::get_if<std::string>(&value)) texts_[key] = *s;
}
Params::Value Params::getParam(base::Hash key) const {
    // Texts come before ints and ints before floats, so a key should keep to one type: an int set
    // earlier hides a float set later. An unknown key reads as the int 0.
    if (const auto s = texts_.find(key); s != texts_.end()) return s->second;
    if (const auto i = ints_.find(key); i != ints_.end()) return i->second;
    if (const auto f = floats_.find(key); f != floats_.end()) return f->second;
    return 0;
}

// --- players

const Skills& Unit::CurrentSkills() const {
    static const Skills none;
    const size_t at = size_t(Pos());
    return at < playerPos_.size() ? playerPos_[at] : none;
}
void Unit::resetParam(bool isFull) {
    setParam(base::hashName("stamina"), integer("def_stamina"));
    if (isFull) setPosition(Position(integer("def_position")));
}
// Stops at 0: 30 less 50 leaves 0, and from there on isSkillSuccess halves the chance.
void Unit::outgoStamina(int amount) { setParam(base::hashName("stamina"), std::max(0, Stamina() - amount)); }
void Unit::setupSkills(const std::vector<Skills>& ofPositions) {
    // Surplus lists are ignored, and positions without a list keep the skills they had.
    for (size_t i = 0; i < playerPos_.size() && i < ofPositions.size(); ++i) playerPos_[i] = ofPositions[i];
}

// --- the ball

void Ball::touched(const SkillPtr& skill, const Unit& unit, bool isSuccess, int power, float stability, float reflect) {
    *this = {unit.Name(), skill, power, stability, reflect, unit.Team(), isSuccess, false};
}
void Ball::serve(const SkillPtr& skill, const Unit& unit, bool isSuccess) {
    touched(skill, unit, isSuccess, skill->Power());
    // Has to follow touched, which writes the whole ball anew and would wipe it.
    IsServe = true;
}
void Ball::reseve(const SkillPtr& skill, const Unit& unit, bool isSuccess) { touched(skill, unit, isSuccess, 0); }
void Ball::support(const SkillPtr& skill, const Unit& unit, bool isSuccess) {
    touched(skill, unit, isSuccess, skill->Power(), skill->Stability(), skill->Refrection());
}
void Ball::attack(const SkillPtr& skill, const Unit& unit, bool isSuccess) {
    // The old AttackPower is read before touched replaces the ball. A support of 20 and an attack
    // of 50 make 70; a block of 30 then leaves 40, and a reflection halves that to 20.
    touched(skill, unit, isSuccess, AttackPower + skill->Power(), 0, skill->Refrection());
}
void Ball::block(const SkillPtr& skill, const Unit& unit, bool isSuccess) {
    touched(skill, unit, isSuccess, std::max(0, AttackPower - skill->Power()));
}
void Ball::refrect(const SkillPtr& skill, const Unit& unit, bool isSuccess) {
    touched(skill, unit, isSuccess, std::max(0, AttackPower / 2));
}

// A share of 0 or less fails without drawing a number, so it does not move the generator on; a
// share of 1 or more succeeds.
static bool isLucky(float share, PMath::Xorshift& chance) { return share > 0 && chance.range(0.f, 1.f) <= share; }
bool isSkillSuccess(const Unit& unit, const Skill& skill, const Ball& ball, PMath::Xorshift& chance) {
    // A rate of 0.6 with a stability of 0.2 gives 0.8, or 0.4 for a player without stamina.
    return isLucky((skill.Rate() + ball.StabilityPower) * (unit.Stamina() <= 0 ? 0.5f : 1), chance);
}
bool isReflectSuccess(const Skill& block, const Ball& ball, PMath::Xorshift& chance) {
    return isLucky(block.Refrection() + ball.StabilityPower, chance);
}

// --- the score

void GameStatus::setup(int sets, int maxPoint, bool useDeuce) {
    UseDeuce = useDeuce;
    SetNum = sets;
    // The sets needed for a majority: 2 of 3, 3 of 5.
    GameSetNum = (sets + 1) / 2;
    MaxPoint = maxPoint;
    reset(true, true);
}
void GameStatus::reset(bool points, bool sets) {
    // Deuce goes whichever counts are cleared, so the next set starts under the plain rule.
    IsDeuce = false;
    for (Score* score : {&ScoreSelf, &ScoreOpponent}) {
        if (points) score->point = 0;
        if (sets) score->set = 0;
    }
}
void GameStatus::addPoint(bool isSelf) {
    ++(isSelf ? ScoreSelf : ScoreOpponent).point;
    checkDeuce();
}
void GameStatus::checkDeuce() {
    // Once set it stays until reset, although the scores move on from the tie.
    if (UseDeuce && ScoreSelf.point == MaxPoint - 1 && ScoreOpponent.point == MaxPoint - 1) IsDeuce = true;
}
bool GameStatus::isSetOver() const {
    const int own = ScoreSelf.point, theirs = ScoreOpponent.point;
    // With a MaxPoint of 15, 15:14 ends a set without deuce. After 14:14 with deuce it goes on,
    // and 16:14 ends it.
    return IsDeuce ? std::abs(own - theirs) >= 2 : std::max(own, theirs) >= MaxPoint;
}

}
