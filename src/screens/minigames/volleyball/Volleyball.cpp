/*
 * Plays the match as a state machine that the script moves on by one step for each call of
 * progressNext. A step either does bookkeeping or is a touch of the ball, which waits for a skill,
 * rolls for success, changes the ball and names the next player and step. Before that the script
 * fills tmpParams_ and tmpSkills_ and turns them into skills first and units second, as a unit
 * takes skills that are already known. Between steps it reads units, balls and scores through the
 * bound getters.
 */
#include "screens/minigames/volleyball/Volleyball.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "engine/Random.h"
#include "engine/RectTransform.h"
#include "engine/Routine.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/Util.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "script/FunctionBinder.h"
#include "tables/MessageTableAccessor.h"
#include <limits>

COMPONENT(Scenario::MiniGame::Volleyball::Body)

namespace Scenario::MiniGame::Volleyball {

using base::Hash;
using Diagnostics::Error;
using engine::Routine, engine::RoutineOf;
using Type = Skill::SkillType;

void Body::fields(engine::Fields& f) { f("overrayTemplate_", overrayTemplate_); }

void Body::setup(ScenarioPlayer* player) {
    Base::setup(player);
    // Draws a new seed at each setup, so a match that shall be repeated needs its own call of seed
    // after this one.
    seed(uint32_t(engine::Random::range(1, std::numeric_limits<int>::max())));
    auto* layout = player->Layouter();
    engine::Object* made =
        overrayTemplate_ && layout ? engine::instantiate(overrayTemplate_.get(), layout->transform()) : nullptr;
    if (made && layout->InSafeAreaRoot()) // or the backlog couldn't cover it
        made->transform()->setSiblingIndex(layout->InSafeAreaRoot()->siblingIndex());
    overray_ = made ? made->get<Overray>() : nullptr;
    // With no overlay, choose lets pick decide for both teams.
    overray_ ? overray_->setup() : Error::stop("volleyball: there is no overlay");
}
void Body::delete_() {
    // The member is emptied before the object is destroyed, so a choose that still waits for a
    // button finds null and ends.
    if (overray_) engine::destroy(std::exchange(overray_, nullptr)->object());
    Base::delete_();
}

// The index -1 stands for nobody acting, as before the first serve.
void Body::refresh() {
    if (overray_) overray_->refreshUI(status_, unitList_, currentActionUnit_ ? currentActionUnit_->index : -1);
}
void Body::fail(const std::string& what) {
    // Result leads to Finish on the next step, so the match ends instead of hanging. Callers set
    // progress_ before they call this, or they would undo it.
    Error::stop("volleyball: " + what);
    progress_ = Progress::Result;
}

Body::UnitPtr Body::unitAt(Team team, Position position) const {
    // A slot of unitList_ stays null until the script has set up that unit, hence the check. If
    // two share a position, the first in the list is taken.
    const auto found = std::ranges::find_if(
        unitList_, [&](const UnitPtr& unit) { return unit && unit->Team() == team && unit->Pos() == position; });
    return found == unitList_.end() ? nullptr : *found;
}

// --- from serve to serve

void Body::initGame() {
    // range includes both ends, so this is an even toss between 0 and 1.
    status_.ServeRight = chance_.range(0, 1) == 0 ? Team::Self : Team::Opponent;
    status_.reset(true, false);
    progress_ = Progress::StandbyServe;
}

void Body::standbyServe() {
    // Done for both teams before each serve, not just for the one that serves.
    for (const UnitPtr& unit : unitList_)
        if (unit) unit->resetParam(false);
    currentBall_ = preBall_ = {};
    // With no next unit, playAction keeps the current one, which is the server chosen below.
    nextActionUnit_ = preActionUnit_ = nullptr;
    // May be null if the team has nobody there; playAction then ends the match through fail.
    currentActionUnit_ = unitAt(status_.ServeRight, Position::Recever);
    progress_ = Progress::Serve;
}

void Body::scorePoint() {
    // Indexed by the present position: Recever goes to Setter, Attaker to Recever, Setter to
    // Attaker. Both teams turn at every point, and after three points all are back where they
    // began.
    static constexpr Position next[] = {Position::Setter, Position::Recever, Position::Attaker};
    for (const UnitPtr& unit : unitList_)
        if (unit && size_t(unit->Pos()) < std::size(next)) unit->setPosition(next[size_t(unit->Pos())]);
    // The serve changes sides after each point, whoever has won it.
    status_.ServeRight = otherOf(status_.ServeRight);
    status_.addPoint(currentBall_.Team == Team::Opponent); // who touched it last has failed
    progress_ = status_.isSetOver() ? Progress::ScoreSet : Progress::StandbyServe;
}

void Body::scoreSet() {
    status_.addSet(status_.ScoreSelf.point > status_.ScoreOpponent.point);
    progress_ = status_.isGameOver() ? Progress::Result : Progress::StandbyServe;
    // At the end of the game the last set's points are left standing, so that the overlay and the
    // script can still read them. Otherwise the next set begins at nothing.
    if (!status_.isGameOver()) status_.reset(true, false);
}

// --- a touch of the ball

struct Body::Action {
    const char *key, *title; // the title: where no table has another
    // Skills of other types are not shown or picked for this touch.
    std::vector<Type> offered;
    Ball::Update update;
    // Holds for a success; a failed touch leads to ScorePoint instead.
    Progress next;
    bool isOver; // the ball goes over the net
    // Where the next player stands, in the other team if the ball goes over the net and in the
    // same team if not.
    Position to;
};

Routine Body::progressNext() {
    using enum Progress;
    // Static, because playAction and choose keep a pointer to the action while they wait over
    // several frames.
    static const Action serve{"SERVE", "*サーブ", {Type::Attack}, &Ball::serve, Receve, true, Position::Recever};
    static const Action receive{"RECEIVE", "*レシーブしよう", {Type::Defence}, &Ball::reseve, Toss,
                                false,     Position::Setter};
    // The one action with two types on offer. With an Attack skill playAction sends the ball over
    // the net from here, and Attaker is then the opponent who blocks.
    static const Action toss{"TOSS", "*バフを掛けよう！", {Type::Attack, Type::Support}, &Ball::support, Attak,
                             false,  Position::Attaker};
    static const Action attack{"ATTACK", "*攻撃！", {Type::Attack}, &Ball::attack, Block, true, Position::Attaker};
    static const Action block{"BLOCK", "*ブロック！", {Type::Defence}, &Ball::block, Receve, false, Position::Recever};

    refresh();
    // Taken before the step runs, since playAction moves currentActionUnit_ on. standbyServe
    // clears it again, so a serve starts without a previous unit.
    preActionUnit_ = currentActionUnit_;
    // The steps below change progress_, and the script is to be told which step was played, not
    // which comes next.
    const Progress now = progress_;
    switch (now) {
    case Init: initGame(); break;
    case StandbyServe: standbyServe(); break;
    case Serve: co_await playAction(&serve); break;
    case Receve: co_await playAction(&receive); break;
    case Toss: co_await playAction(&toss); break;
    case Attak: co_await playAction(&attack); break;
    case Block: co_await playAction(&block); break;
    case ScorePoint: scorePoint(); break;
    case ScoreSet: scoreSet(); break;
    case Result: progress_ = Finish; break;
    // Nothing moves on from these two: Invalid waits for progressReset, and Finish is told again
    // at each further call.
    case Invalid:
    case Finish: break;
    }
    refresh();
    co_yield base::Value(int(now));
}

size_t Body::pick(const Unit&, const Skills& offered, const Ball&) {
    // offered must not be empty, or the upper end would be -1; choose sees to that before it
    // calls.
    return size_t(chance_.range(0, int(offered.size()) - 1));
}

// Null: there is none to choose.
RoutineOf<Body::SkillPtr> Body::choose(const Action* action) {
    // Keeps the order of CurrentSkills, and the buttons are added in the same order, so
    // SelectedIdx is an index into this list.
    Skills offered;
    for (const SkillPtr& skill : currentActionUnit_->CurrentSkills())
        if (std::ranges::find(action->offered, skill->Type()) != action->offered.end()) offered.push_back(skill);
    if (offered.empty()) co_return nullptr;
    // The opponent is played by pick, and so is Self when there is no overlay to ask with.
    if (currentActionUnit_->Team() == Team::Opponent || !overray_)
        co_return offered[pick(*currentActionUnit_, offered, currentBall_)];
    for (const SkillPtr& skill : offered)
        overray_->addSelectBtn(skill->Name(), base::format("COST:{0}\n{1}", skill->Cost(), skill->Detail()));
    // The wait below lasts while SelectedIdx is negative, so it must be negative when the buttons
    // appear.
    overray_->showSelectBtn(
        MessageTableAccessor::getMessageOr(std::string("SINGLE_EVENT_MSG_VOLLEY_") + action->key, action->title));
    while (overray_ && overray_->SelectedIdx < 0) co_await engine::nextFrame();
    if (!overray_) co_return nullptr; // the game is gone
    overray_->hideSelectBtn();
    // Read after the buttons are hidden, so hideSelectBtn must leave SelectedIdx as it is.
    co_return offered[size_t(overray_->SelectedIdx)];
}

Routine Body::playAction(const Action* action) {
    // Left by the touch before. It is null right after standbyServe, and the server then stays
    // current.
    if (nextActionUnit_) currentActionUnit_ = nextActionUnit_;
    if (!currentActionUnit_) {
        fail("nobody stands where the ball goes");
        co_return;
    }
    const SkillPtr skill = co_await choose(action);
    Unit& unit = *currentActionUnit_;
    // Rolled before the cost is taken and before the ball changes: the player is judged by the
    // stamina she had, and against the ball as it came to her.
    const bool isSuccess = skill && isSkillSuccess(unit, *skill, currentBall_, chance_);
    preBall_ = currentBall_;
    nextActionUnit_ = nullptr;
    // Failure is the default: no next unit, and a point to be scored. A success overwrites both
    // further down.
    progress_ = Progress::ScorePoint;
    if (!skill) {
        Error::stop("volleyball: " + unit.Name() + " has no skill there");
        // scorePoint goes by the team on the ball, so a player without a skill must be entered
        // here for the other side to get the point.
        currentBall_.Team = unit.Team();
        currentBall_.IsAlive = false;
        co_return;
    }
    // Paid whether the touch succeeds or not.
    unit.outgoStamina(skill->Cost());
    const bool isReceive = action->update == &Ball::reseve;
    // A receive also costs what the skill could not absorb: attack 30 against power 20 takes 10
    // more, against power 35 nothing. It has to come before the update, which may change
    // AttackPower.
    if (isReceive) unit.outgoStamina(std::max(0, currentBall_.AttackPower - skill->Power()));

    // A toss may be an attack already, and a block may throw the ball back.
    const bool isTossOver = action->update == &Ball::support && skill->Type() == Type::Attack;
    // The second roll is made just for a block that has succeeded, so a failed one draws no
    // further number from chance_.
    const bool isReflected =
        action->update == &Ball::block && isSuccess && isReflectSuccess(*skill, currentBall_, chance_);
    // An attacking toss is recorded as an attack and a reflected block as a reflection; every
    // other touch uses its action's own update.
    const Ball::Update update = isTossOver ? &Ball::attack : isReflected ? &Ball::refrect : action->update;
    (currentBall_.*update)(skill, unit, isSuccess);
    if (isSuccess) {
        // An attacking toss skips Attak, as the opponent has to block at once. A reflected block
        // keeps its next step, Receve, but it is now the other team's Recever who plays.
        progress_ = isTossOver ? Progress::Block : action->next;
        const bool isOver = action->isOver || isTossOver || isReflected;
        nextActionUnit_ = unitAt(isOver ? otherOf(unit.Team()) : unit.Team(), action->to);
        // Comes after progress_ is set, so that the Result from fail is what remains.
        if (!nextActionUnit_) fail("nobody stands where the ball goes");
    }
}

// --- what the script tells

void Body::setTmpSkill(int position, Hash id) {
    const auto known = skillList_.find(id);
    if (known == skillList_.end() || position < 0) return Error::stop("volleyball: there is no such skill or position");
    if (position >= int(tmpSkills_.size())) tmpSkills_.emplace_back();
    // A position past the end adds one list and lands in it: with two lists there, both 2 and 7 go
    // to index 2. Positions are therefore best filled in order from 0.
    tmpSkills_[std::min(size_t(position), tmpSkills_.size() - 1)].push_back(known->second);
}
void Body::setupSkillParam(Hash id) {
    // A new object each time, so lists in tmpSkills_ that hold the former skill of this id keep it
    // unchanged.
    const auto skill = std::make_shared<Skill>();
    // tmpParams_ is not emptied here. Unless the script calls removeAllTmpParam, what is left goes
    // into the next skill or unit as well.
    for (const auto& [key, value] : tmpParams_) skill->setParam(key, value);
    skillList_[id] = skill;
}
void Body::setupUnitParam(int index) {
    if (index < 0 || index >= int(unitList_.size())) return Error::stop("volleyball: there is no such unit");
    const auto unit = std::make_shared<Unit>();
    for (const auto& [key, value] : tmpParams_) unit->setParam(key, value);
    if (tmpSkills_.size() < size_t(Position::Max)) Error::stop("volleyball: a position has no skills");
    unit->setupSkills(tmpSkills_);
    unit->index = index;
    // Replaces whoever had this index; a unit that is acting just now lives on through its own
    // pointer.
    unitList_[size_t(index)] = unit;
}

// --- what the script asks

static const ScrArg* told(const Params::Value& value) {
    // The type held in the variant picks the overload of ret, so the script gets back the type
    // that was stored.
    return std::visit([](const auto& it) { return ScrArg::ret(it); }, value);
}

const ScrArg* Body::getBallStatus(const Ball& ball, const std::string& key) const {
    // Without a skill on the ball the three skill keys match nothing below and end in the last
    // line.
    if (ball.Skill && key == "skillName") return ScrArg::ret(ball.Skill->Name());
    if (ball.Skill && key == "skillType") return ScrArg::ret(int(ball.Skill->Type()));
    if (ball.Skill && key == "skillPower") return ScrArg::ret(ball.Skill->Power());
    if (key == "unitName") return ScrArg::ret(ball.UnitName);
    if (key == "attackPower") return ScrArg::ret(ball.AttackPower);
    if (key == "stabilityPower") return ScrArg::ret(ball.StabilityPower);
    if (key == "reflectPower") return ScrArg::ret(ball.ReflectPower);
    if (key == "team") return ScrArg::ret(int(ball.Team));
    if (key == "isAlive") return ScrArg::ret(ball.IsAlive);
    // Also the answer for an unknown key, which gives false.
    return ScrArg::ret(key == "isServe" && ball.IsServe);
}

void Body::bind(FunctionUtil::FunctionBinder& binder) {
    Base::bind(binder);
    const auto name = [](const char* function) { return BINDER_PREFIX + std::string(function); };
    binder.bindSA(name("setupGame"), [this](const ScrArg& sets, const ScrArg& maxPoint, const ScrArg& deuce) {
        status_.setup(sets.I32(), maxPoint.I32(), deuce.Bool());
    });
    // Has to be called before the first progressNext, which does nothing while progress_ is
    // Invalid. The points are not cleared here but by initGame in the next step.
    binder.bindSA(name("progressReset"), [this] {
        progress_ = Progress::Init;
        currentActionUnit_ = nextActionUnit_ = preActionUnit_ = nullptr;
        refresh();
    });
    binder.bindSAE(name("progressNext"), [this] { return progressNext(); });

    const auto scoreOf = [this](const ScrArg& isSelf) {
        return isSelf.Bool() ? status_.ScoreSelf : status_.ScoreOpponent;
    };
    binder.bindSA(name("getScorePoint"),
                  [scoreOf](const ScrArg& isSelf) { return ScrArg::ret(scoreOf(isSelf).point); });
    binder.bindSA(name("getScoreSet"), [scoreOf](const ScrArg& isSelf) { return ScrArg::ret(scoreOf(isSelf).set); });
    binder.bindSA(name("getServeRightIsSelf"), [this] { return ScrArg::ret(status_.ServeRight == Team::Self); });
    binder.bindSA(name("IsDeuce"), [this] { return ScrArg::ret(status_.IsDeuce); });

    // A unit that isn't there answers 0, the same as an unknown key, so the script can ask between
    // rallies too.
    const auto statusOf = [](const UnitPtr& unit, const ScrArg& key) {
        return unit ? told(unit->getParam(Util::convArgtoHash(key))) : ScrArg::ret(0);
    };
    binder.bindSA(name("getCurrentUnitStatus"),
                  [=, this](const ScrArg& key) { return statusOf(currentActionUnit_, key); });
    binder.bindSA(name("getNextUnitStatus"), [=, this](const ScrArg& key) { return statusOf(nextActionUnit_, key); });
    binder.bindSA(name("getPreUnitStatus"), [=, this](const ScrArg& key) { return statusOf(preActionUnit_, key); });
    binder.bindSA(name("getUnitStatus"), [=, this](const ScrArg& index, const ScrArg& key) {
        // Compared in 64 bits before the cast, so neither a negative nor a very large index
        // reaches the list.
        const bool isOne = index.I64() >= 0 && index.I64() < int64_t(unitList_.size());
        return statusOf(isOne ? unitList_[size_t(index.I64())] : nullptr, key);
    });
    binder.bindSA(name("getCurrentBallStatus"),
                  [this](const ScrArg& key) { return getBallStatus(currentBall_, key.Str().value_or("")); });
    binder.bindSA(name("getPreBallStatus"),
                  [this](const ScrArg& key) { return getBallStatus(preBall_, key.Str().value_or("")); });

    binder.bindSA(name("removeAllTmpParam"), [this] { tmpParams_.clear(); });
    binder.bindSA(name("removeAllTmpSkill"), [this] { tmpSkills_.clear(); });
    binder.bindSA(name("setTmpParam"), [this](const ScrArg& key, const ScrArg& value) {
        Params::Value& staged = tmpParams_[Util::convArgtoHash(key)];
        // The type is kept as the script gave it, because Params looks up whole numbers and those
        // with a point apart. An argument of another type is stored as 0.
        staged = value.ArgType() == ScrArg::TypeFloat ? Params::Value(value.F())
                 : value.ArgType() == ScrArg::TypeStr ? Params::Value(value.Str().value_or(""))
                 : value.ArgType() == ScrArg::TypeInt ? Params::Value(value.I32())
                                                      : Params::Value(0);
    });
    binder.bindSA(name("setTmpSkill"), [this](const ScrArg& position, const ScrArg& skill) {
        setTmpSkill(position.I32(), Util::convArgtoHash(skill));
    });
    binder.bindSA(name("setupUnitParam"), [this](const ScrArg& index) { setupUnitParam(index.I32()); });
    binder.bindSA(name("setupSkillParam"), [this](const ScrArg& id) { setupSkillParam(Util::convArgtoHash(id)); });
    // Bound to do nothing, so that a script may call them without an effect.
    for (const char* nothing : {"printUnitParamKey", "printSkillParamKey"}) binder.bindSA(name(nothing), [] {});
}

}
