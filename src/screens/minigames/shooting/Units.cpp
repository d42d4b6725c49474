/*
 * Runs the player's ship and the enemies as nodes of a pool, each with a controller that is made
 * anew at every spawn. The player's controller goes through states: an optional wait, a flight in
 * along a curve, then steering and firing. An enemy's controller leaves its movement and its end
 * to a logic object chosen by name, and plays its weapons as timed lists of shots. Both send their
 * bullets to the GameManager's bullet pool. A controller's setup must run before its first update.
 */
#include "screens/minigames/shooting/Units.h"
#include "core/Debug.h"
#include "engine/machine/Input.h"
#include "screens/minigames/shooting/EnemyLogic.h"
#include "screens/minigames/shooting/GameManager.h"
#include "screens/minigames/shooting/Shooting.h"
#include <cmath>

DATA_ASSET(Shooting::Unit::ModelInfoEnemy)
DATA_ASSET(Shooting::Unit::ModelInfoPlayer)
COMPONENT(Shooting::Unit::Manager)

namespace Shooting::Unit {

using engine::clamp01, engine::Vector2;
using ParticleBase::Frames, ParticleBase::SpriteData;
using Signal = StateMachineBase::FSMBase::Signal;
using Game = ::Shooting::Shooting;

// --- models

void ModelInfoBase::fields(engine::Fields& f) {
    ParticleBase::ModelInfo::fields(f);
    f("hpMax", hpMax);
    f("deathFx_", deathFx_);
}
void ModelInfoEnemy::ShotInfo::fields(engine::Fields& f) {
    f("bullet_", bullet_);
    f("dirDeg_", dirDeg_);
}
void ModelInfoEnemy::ShotEvent::fields(engine::Fields& f) {
    f("t_", t_);
    f("shotInfos_", shotInfos_);
    f("seName_", seName_);
}
void ModelInfoEnemy::Weapon::fields(engine::Fields& f) {
    f("name_", name_);
    f("shotEvents_", shotEvents_);
}
void ModelInfoEnemy::fields(engine::Fields& f) {
    ModelInfoBase::fields(f);
    f("score", score);
    f("logicName", logicName);
    f("posXAnim", posXAnim);
    f("posYAnim", posYAnim);
    f("animTLen", animTLen);
    f("animScale", animScale);
    f("invertXAnim", invertXAnim);
    f("invertYAnim", invertYAnim);
    f("sprite_", sprite_);
    f("atkPower_", atkPower_);
    f("itemDropInfo_", itemDropInfo_);
    f("weapons_", weapons_);
}
void ModelInfoPlayer::PowerParamOne::fields(engine::Fields& f) {
    f("rad", rad);
    f("invert", invert);
}
void ModelInfoPlayer::PowerLevelData::fields(engine::Fields& f) { f("powerParam", powerParam); }
void ModelInfoPlayer::fields(engine::Fields& f) {
    ModelInfoBase::fields(f);
    f("speed", speed);
    f("moveSnapDistance", moveSnapDistance);
    f("invincibleTime", invincibleTime);
    f("shotDelay", shotDelay);
    f("bulletInfo", bulletInfo);
    f("shotSEName", shotSEName);
    f("soriteSEName", soriteSEName);
    f("powerLevel_", powerLevel_);
    f("rollSpeed", rollSpeed);
    f("antiRollWidth", antiRollWidth);
    f("animFrameTime", animFrameTime);
    f("posClampRadius", posClampRadius);
    f("posYAnim", posYAnim);
    f("animTLen", animTLen);
    f("sprIdle_", sprIdle_);
    f("sprLeft_", sprLeft_);
    f("sprRight_", sprRight_);
    f("sprLeftHalf_", sprLeftHalf_);
    f("sprRightHalf_", sprRightHalf_);
}
void ModelInfoPlayer::prepare() {
    // The order is full left to full right, because getSpritesByRoll turns the roll straight into
    // a row number; an empty row is still added, to keep the others in place.
    for (const auto* row : {&sprLeft_, &sprLeftHalf_, &sprIdle_, &sprRightHalf_, &sprRight_})
        spritesRoll.push_back(framesOf(*row));
}

// --- the pool

void ElemNode::attachMeFree() {
    tell(DeadReason::Other);
    ParticleBase::ElemNode::attachMeFree();
}

ControllerBase* Manager::spawn(ModelInfoBase& model, Vector2 pos, float delaySec) {
    auto* unit = static_cast<ElemNode*>(spawnCore(model));
    if (!unit) return nullptr;
    unit->info = &model;
    unit->hp = model.hpMax;
    unit->pos = pos;
    // Nodes are reused, so the count tells one spawn of this node from the next.
    ++unit->life;
    if (dynamic_cast<ModelInfoPlayer*>(&model)) {
        auto player = std::make_unique<ControllerPlayer>();
        player->delaySec = delaySec;
        unit->controller = std::move(player);
    } else {
        unit->controller = std::make_unique<ControllerEnemy>();
    }
    // Comes last, since setup reads the position and the model, and for a player also delaySec.
    unit->controller->setup(*unit);
    return unit->controller.get();
}

// --- the player

Vector2 ControllerPlayer::Pos() const { return target_->pos; }

void ControllerPlayer::setup(ElemNode& target) {
    ControllerBase::setup(target);
    info_ = static_cast<ModelInfoPlayer*>(target.info);
    beginPos_ = target.pos;
    using State = StateMachineBase::FSMBase;
    state_.transition(delaySec > 0 ? State::state<&ControllerPlayer::stateWait>(this)
                                   : State::state<&ControllerPlayer::stateSortieCtrl>(this));
}

// An untouchable ship blinks.
bool ControllerPlayer::update(float dt) {
    // Adds the previous frame's dt, so t_ is the time up to this frame and leaves the current dt
    // out.
    t_ += dt_;
    dt_ = dt;
    // Shown first, then hidden by stateWait or by the blink, so the order matters. At t_ 0.32 the
    // remainder of 0.02 hides it, at 0.37 the remainder of 0.07 shows it.
    target_->visible = true;
    state_.update();
    if (invincibleTime_ > 0 && std::fmod(t_, 0.1f) < 0.05f) target_->visible = false;
    return true;
}

int ControllerPlayer::stateWait(int signal) {
    if (signal == Signal::ENTER) t_ = 0;
    if (signal != Signal::EXECUTE) return 0;
    target_->visible = false;
    if (delaySec < t_) state_.transition(StateMachineBase::FSMBase::state<&ControllerPlayer::stateSortieCtrl>(this));
    return 0;
}

int ControllerPlayer::stateSortieCtrl(int signal) {
    if (signal == Signal::ENTER) {
        t_ = delaySec = 0;
        isNoHit = true;
        GameManager::Instance()->Score().powupLevel = 0;
        GameManager::Instance()->BulletManager()->removeAll();
        Game::playSE(info_->soriteSEName);
    }
    if (signal != Signal::EXECUTE) return 0;
    // t_ is not reset on the way out, so the sprite animation runs on into the next state without
    // a jump.
    if (t_ > info_->animTLen) {
        state_.transition(StateMachineBase::FSMBase::state<&ControllerPlayer::stateMoveCtrl>(this));
        return 0;
    }
    target_->pos = beginPos_ + Vector2(0, info_->posYAnim.evaluate(t_));
    target_->renderImage = getSprite(getSpritesByRoll(info_->spritesRoll, 0), info_->animFrameTime, t_);
    return 0;
}

int ControllerPlayer::stateMoveCtrl(int signal) {
    if (signal == Signal::ENTER) invincibleTime_ = info_->invincibleTime;
    if (signal != Signal::EXECUTE) return 0;
    if (Debug::isDebugBuild() && engine::Input::keyDown(engine::Key::T))
        state_.transition(StateMachineBase::FSMBase::state<&ControllerPlayer::stateSortieCtrl>(this));
    moveCtrl();
    // Set before the time is reduced, so the frame in which it runs out is still covered: with
    // 0.01 left and a dt of 0.016 isNoHit stays true, and turns false a frame later.
    isNoHit = invincibleTime_ > 0;
    if (isNoHit) invincibleTime_ -= dt_;
    return 0;
}

// Follows the finger from wherever that began.
Vector2 ControllerPlayer::steer() {
    const auto& finger = Game::Instance()->FingerInput();
    // Lifting the finger ends the drag, so the next touch takes new start points and the ship does
    // not jump to it.
    isDragging_ = isDragging_ && finger.IsLastDragged;
    if (!finger.IsLastDragged) return target_->pos;
    const Display::Manager& display = *Game::Instance()->DisplayManager();
    if (!isDragging_) {
        dragStartOwnPos_ = target_->pos;
        dragStartTouchPos_ = finger.LastDraggedParam.dstPos;
        isDragging_ = true;
    }
    const Vector2 wanted =
        dragStartOwnPos_ + display.screenToWorldPos(finger.LastDraggedParam.dstPos - dragStartTouchPos_);
    const Vector2 way = wanted - target_->pos;
    const bool isNear = way.lengthSquared() < info_->moveSnapDistance * info_->moveSnapDistance;
    // Near the goal it goes there at once; otherwise it covers a share of what remains, so it
    // slows as it gets closer: speed 10 and dt 0.02 give a fifth of the way.
    const Vector2 at = target_->pos + (isNear ? way : way * (info_->speed * dt_));
    const engine::Rect field = display.WorldRect();
    const float edge = info_->posClampRadius;
    target_->pos = {std::clamp(at.x, field.min().x + edge, field.max().x - edge),
                    std::clamp(at.y, field.min().y + edge, field.max().y - edge)};
    return wanted;
}

void ControllerPlayer::fire() {
    chargeT_ -= dt_;
    if (chargeT_ >= 0 || info_->powerLevel_.empty() || !info_->bulletInfo) return;
    chargeT_ = info_->shotDelay;
    Game::playSE(info_->shotSEName);
    const int level = std::min(GameManager::Instance()->Score().powupLevel, PowerUpNum() - 1);
    for (const auto& [rad, invert] : info_->powerLevel_[size_t(level)].powerParam) {
        // An angle of 0 points up and positive ones turn to the left: pi/2 gives (-1, 0). invert
        // mirrors the shot downwards.
        const Vector2 way{-std::sin(rad), invert ? -std::cos(rad) : std::cos(rad)};
        GameManager::Instance()->BulletManager()->spawn(*info_->bulletInfo, target_->pos,
                                                        way * info_->bulletInfo->Speed(), this);
    }
}

void ControllerPlayer::moveCtrl() {
    const Vector2 wanted = steer();
    fire();
    const engine::Rect field = Game::Instance()->DisplayManager()->WorldRect();
    // Uses the way that is left after the move; with no finger down steer returns the ship's own
    // position, so the way is zero and the ship levels out.
    roll_ = calcNextRoll(roll_, dt_, info_->rollSpeed, wanted - target_->pos);
    roll_ = clampRoll(roll_, target_->pos, field.centre(), field.width * info_->antiRollWidth);
    target_->renderImage = getSprite(getSpritesByRoll(info_->spritesRoll, roll_), info_->animFrameTime, t_);
}

float ControllerPlayer::calcNextRoll(float roll, float dt, float rollSpeed, Vector2 v) {
    const float step = dt * rollSpeed;
    if (v.x == 0) return roll > 0 ? std::max(0.f, roll - step) : std::min(0.f, roll + step);
    return std::clamp(v.x < 0 ? roll - step : roll + step, -1.f, 1.f);
}
// It leans only outside of the middle, and only to the nearer edge.
float ControllerPlayer::clampRoll(float roll, Vector2 pos, Vector2 centre, float width) {
    if (pos.x < centre.x - width / 2) return std::min(roll, 0.f);
    if (pos.x > centre.x + width / 2) return std::max(roll, 0.f);
    return 0;
}
const Frames& ControllerPlayer::getSpritesByRoll(const std::vector<Frames>& rows, float roll) {
    const float count = float(rows.size());
    // With five rows, -1 gives row 0, 0 gives 2.5 and so row 2, and 1 gives 5, which is capped at
    // 4. rows must not be empty.
    return rows[size_t(std::min((roll + 1) * 0.5f * count, count - 1))];
}
const SpriteData* ControllerPlayer::getSprite(const Frames& frames, float frameTime, float elapsed) {
    if (frames.empty()) return nullptr;
    const float count = float(frames.size()), period = count * frameTime;
    // With 4 frames of 0.1 s, 0.65 s leaves 0.25 s of the 0.4 s period, which gives 2.5 and so
    // frame 2. A period of 0 stays on frame 0.
    const float at = period > 0 ? count * std::fmod(elapsed, period) / period : 0;
    return &frames[size_t(std::min(at, count - 1))];
}

// --- an enemy

ControllerEnemy::ControllerEnemy() = default;
ControllerEnemy::~ControllerEnemy() = default;

const ModelInfoEnemy& ControllerEnemy::Info() const { return static_cast<const ModelInfoEnemy&>(*target_->info); }

void ControllerEnemy::setup(ElemNode& target) {
    ControllerBase::setup(target);
    beginPos_ = target.pos;
    target.renderImage = &Info().sprite();
    // try_emplace keeps the first weapon when two share a name.
    for (const auto& weapon : Info().Weapons()) weapons_.try_emplace(weapon.name_, *this, weapon);
    logic_ = EnemyLogicBase::create(Info().logicName);
    logic_->setup(*this);
}

bool ControllerEnemy::update(float dt) {
    logic_->xinvert = xinvert;
    logic_->yinvert = yinvert;
    if (!logic_->update(dt)) return false;
    // Reached only while the logic goes on, so an enemy that ends fires nothing in that frame, and
    // shots leave from where the logic put it.
    for (auto& [name, weapon] : weapons_) weapon.update(dt);
    return true;
}
void ControllerEnemy::setPosition(Vector2 pos) {
    target_->pos = pos;
    remoteMove_ = true;
}
WeaponCtrl* ControllerEnemy::findWeapon(const std::string& name) {
    const auto found = weapons_.find(name);
    return found == weapons_.end() ? nullptr : &found->second;
}

// Only starts the list; update sends the shots. A call while it is running begins again at the
// first event with the new angle.
void WeaponCtrl::fire(float angle) {
    angle_ = angle;
    isBegan_ = true;
    t_ = 0;
    evIdx_ = 0;
}
void WeaponCtrl::update(float dt) {
    if (!isBegan_) return;
    t_ += dt;
    // A long frame catches up on every event it passed: with events at 0, 0.2 and 0.4, t_ going
    // from 0 to 0.25 fires the first two. The events must be in order of time, as a late one holds
    // back those behind it.
    for (; evIdx_ < weapon_.shotEvents_.size() && t_ > weapon_.shotEvents_[evIdx_].t_; ++evIdx_) {
        const auto& event = weapon_.shotEvents_[evIdx_];
        for (const auto& [bullet, degrees] : event.shotInfos_) {
            if (!bullet) continue;
            // Degrees to radians, clockwise from straight up: 90 gives (1, 0), to the right, the
            // opposite turn to the player's rad.
            const float angle = (angle_ + degrees) * 0.017453292f;
            GameManager::Instance()->BulletManager()->spawn(
                *bullet, owner_.Target().pos, Vector2(std::sin(angle), std::cos(angle)) * bullet->Speed(), &owner_);
        }
        if (!event.seName_.empty()) Game::playSE(event.seName_);
    }
}

}
