/*
 * Runs the boss of a shooting game from its arrival to its removal. The manager steps its bodies
 * every frame, and a body passes the step to a state machine that goes from idle to death to the
 * end, where the manager destroys it. While idle, a body takes hits, hurts a player who touches it
 * and fires the barrages that its animation has begun. Hits, touches and shots are worked out in
 * the game manager's local space. A body needs setup() before its first update, since that makes
 * the state machine.
 */
#include "screens/minigames/shooting/Boss.h"
#include "core/Diagnostics.h"
#include "engine/Random.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "screens/minigames/shooting/GameManager.h"
#include "screens/minigames/shooting/Shooting.h"
#include <cmath>

COMPONENT(Shooting::Boss::MaterialList)
COMPONENT(Shooting::Boss::Body)
COMPONENT(Shooting::Boss::Manager)

namespace Shooting::Boss {

using engine::Random, engine::Vector2;

static GameManager& game() { return *GameManager::Instance(); }
// Brings a part into the space in which bullets and player are compared with it, and drops the
// depth.
static Vector2 onField(const engine::Transform& part) {
    const engine::Vector3 at = game().transform()->pointToLocal(part.position());
    return {at.x, at.y};
}
// True in the frame in which a beat is passed. At 5 beats a second, a time of 0.41 and a step of
// 0.02 compare 2.05 with 1.95, so 2 with 1: a beat. At 0.45 it is 2.25 and 2.15: none. Several
// beats within one long frame count as one.
static bool isBeat(float now, float dt, float beats) {
    return std::trunc(beats * now) != std::trunc(beats * (now - dt));
}

void MaterialList::fields(engine::Fields& f) {
    f("list_", list_);
    f("alphaRate", alphaRate);
}
void MaterialList::update() {
    // Asked for in every update, so a change of size reaches the materials.
    const Display::Size size = ::Shooting::Shooting::Instance()->DisplayManager()->TvResoExpanded();
    for (engine::Material* material : list_)
        if (material) material->setVector("_Param", {float(size.x), float(size.y), alphaRate, 0});
}

// --- the body

Body::Body() = default;

void Body::Collider::fields(engine::Fields& f) {
    f("parent", parent);
    f("r", r);
    f("atkPower", atkPower);
    f("damageRate", damageRate);
}
void Body::Turret::ShotInfo::fields(engine::Fields& f) {
    f("info", info);
    f("dirDeg", dirDeg);
}
void Body::Turret::fields(engine::Fields& f) {
    f("parent", parent);
    f("posOffset", posOffset);
    f("shotInfo", shotInfo);
    f("barrageSpd", barrageSpd);
}
void Body::fields(engine::Fields& f) {
    f("score", score);
    f("mainAnim_", mainAnim_);
    f("hpMax_", hpMax_);
    f("collider_", collider_);
    f("deathFx_", deathFx_);
    f("turret_", turret_);
    f("matList_", matList_);
    f("damageCol_", damageCol_);
    f("itemDropInfo_", itemDropInfo_);
    f.operation<&Body::shotBullet>("_AnimEv_shotBullet", this);
    f.operation<&Body::beginShotBulletLP>("_AnimEv_beginShotBulletLP", this);
    f.operation<&Body::endShotBulletLP>("_AnimEv_endShotBulletLP", this);
}

void Body::setup() {
    hp_ = hpMax_;
    // A part may have no renderer; the code that tints it tests for that.
    for (Collider& part : collider_) part.Renderer = part.parent->get<engine::SpriteRenderer>();
    // Made last, because it starts in the idle state, which takes the number of parts from
    // collider_.
    stateMachine_ = std::make_unique<StateMachine>(*this);
}
bool Body::update(float dt) {
    stateMachine_->tick(dt);
    if (matList_) matList_->update();
    return !stateMachine_->IsEnd();
}

const Body::Turret* Body::turret(int index) const {
    if (index >= 0 && index < int(turret_.size())) return &turret_[size_t(index)];
    // The number comes from an animation, so a wrong one is reported and the shot is left out.
    Diagnostics::Error::stop("the boss has no gun " + std::to_string(index));
    return nullptr;
}
void Body::shotBullet(int turretIdx) {
    if (const Turret* gun = turret(turretIdx)) shot(*gun);
}
void Body::beginShotBulletLP(int turretIdx) {
    const Turret* gun = turret(turretIdx);
    // A motion may call before setup() has made the state machine.
    if (gun && stateMachine_) stateMachine_->beginBarrage(*gun);
}
void Body::endShotBulletLP(int turretIdx) {
    const Turret* gun = turret(turretIdx);
    if (gun && stateMachine_) stateMachine_->endBarrage(*gun);
}

void Body::shot(const Turret& gun) {
    // The offset is added on the field as it is; it doesn't turn with the part.
    const Vector2 from = onField(*gun.parent) + gun.posOffset;
    for (const auto& [bullet, degrees] : gun.shotInfo) {
        // Degrees to radians. The sine goes to x because the angle starts from straight up: 0
        // gives (0, 1), 90 gives (1, 0) and 180 gives (0, -1).
        const float angle = degrees * 0.017453292f;
        if (bullet)
            game().BulletManager()->spawn(*bullet, from, Vector2(std::sin(angle), std::cos(angle)) * bullet->Speed(),
                                          nullptr);
    }
}

void Body::takeHits(const Collider& part, float& tinted) {
    const Vector2 centre = onField(*part.parent);
    for (Bullet::ElemNode* bullet = game().BulletManager()->ActiveNodes(); bullet;) {
        // Read before the bullet is freed, since its place in the list can't be relied on after
        // that.
        Bullet::ElemNode* next = bullet->next();
        const float reach = part.r + bullet->info->colRadius;
        // Squares are compared, which saves the root. Radii of 1 and 0.5 hit up to a squared
        // distance of 2.25, that one included.
        if (bullet->isPlayers && reach * reach >= (centre - bullet->pos).lengthSquared()) {
            const float damage = bullet->info->Power() * part.damageRate;
            hp_ -= damage;
            // Ten points for each point of damage, cut to a whole number: 2.5 gives 25, 0.25 gives
            // 2.
            game().Score().addScore(uint32_t(damage * 10));
            game().spray(*bullet);
            bullet->attachMeFree();
            // Seconds of tint. A further hit starts them again and doesn't add to them.
            tinted = 0.05f;
        }
        bullet = next;
    }
}

void Body::StateMachine::beginBarrage(const Turret& turret) {
    auto& all = stateIdle_.barraging_;
    // Barrages begin only while idle, and a gun is listed once. Guns are known by their address,
    // so turret_ must not be resized while one is listed.
    if (CurrentState() != &stateIdle_ || std::ranges::find(all, &turret) != all.end()) return;
    all.push_back(&turret);
    // A gun without a rate fires here once. It stays listed, so it won't fire again until its
    // barrage is ended and begun anew.
    if (turret.barrageSpd <= 0) target_.shot(turret);
}

void Body::StateMachine::StateIdle::onEnter(const SignalEnter&) {
    barraging_.clear();
    t_ = 0;
    // One timer for each part, under the same index; below zero means no tint.
    colDmgT_.assign(Tgt().collider_.size(), -1);
}
void Body::StateMachine::StateIdle::onExit(const SignalExit&) {
    // Otherwise a part hit in the last frame would keep its tint while the boss dies.
    for (const Collider& part : Tgt().collider_)
        if (part.Renderer) part.Renderer->setColour({1, 1, 1, 1});
}
void Body::StateMachine::StateIdle::onTick(const SignalTick& tick) {
    Body& body = Tgt();
    const float dt = tick.DeltaT;
    // Moved on before the guns are asked, because isBeat() looks back from the new time by one
    // step.
    t_ += dt;
    // Goes through a copy, so a change to the list during a shot can't upset the loop.
    for (const Turret* gun : std::vector(barraging_))
        if (gun->barrageSpd > 0 && isBeat(t_, dt, gun->barrageSpd)) body.shot(*gun);
    for (size_t i = 0; i < body.collider_.size(); ++i) {
        const Collider& part = body.collider_[i];
        body.takeHits(part, colDmgT_[i]);
        if (const auto* player = game().Player(); player && !player->isNoHit) {
            const float reach = part.r + player->Info().colRadius;
            // Touching hurts by time: a power of 10 takes 0.2 in a frame of 0.02 seconds.
            if ((onField(*part.parent) - player->Pos()).lengthSquared() < reach * reach)
                player->Target().damage(part.atkPower * dt);
        }
        if (part.Renderer) part.Renderer->setColour(colDmgT_[i] > 0 ? body.damageCol_ : engine::Colour{1, 1, 1, 1});
        // Lowered after the colour is set, so a hit shows for at least one frame even if that
        // frame is longer than the tint.
        colDmgT_[i] -= dt;
    }
    // Left to the end, so that the parts are all dealt with before the state changes.
    if (body.hp_ <= 0) Root().transition(Root().stateDeath_);
}

// It bursts for four seconds, and leaves what it has.
void Body::StateMachine::StateDeath::onEnter(const SignalEnter&) {
    if (Tgt().mainAnim_) Tgt().mainAnim_->setFlag("IsLiving", false);
    // Counted when dying starts, on top of the points for single hits.
    game().Score().addScore(Tgt().score);
    timeCnt_ = 0;
}
void Body::StateMachine::StateDeath::onTick(const SignalTick& tick) {
    Body& body = Tgt();
    timeCnt_ += tick.DeltaT;
    if (timeCnt_ > 4) {
        // Items fall where the first part is, so a boss needs at least one. The transition that
        // follows keeps this from happening twice.
        body.itemDropInfo_.spawn(*game().ItemManager(), onField(*body.collider_.front().parent));
        Root().transition(Root().stateEnd_);
    } else if (isBeat(timeCnt_, tick.DeltaT, 5) && body.deathFx_) {
        // Five times a second a part is picked at random, and the burst lands within a square of
        // twice its radius around its centre.
        const Collider& part = body.collider_[size_t(Random::range(0, int(body.collider_.size())))];
        const Vector2 off{Random::range(-part.r, part.r), Random::range(-part.r, part.r)};
        game().FxManager()->spawn(*body.deathFx_, onField(*part.parent) + off);
    }
}

// --- all of them

void Manager::fields(engine::Fields& f) { f("debugDummyBoss_", debugDummyBoss_); }

Body* Manager::spawn() {
    Body* body = debugDummyBoss_ ? engine::instantiate(debugDummyBoss_, transform()) : nullptr;
    if (!body) return nullptr;
    // Comes before the body joins the list, because update() uses the state machine without
    // testing for it.
    body->setup();
    elem_.emplace_back(body);
    return body;
}
void Manager::update(float dt) {
    transform()->setLocalScale(Display::Manager::poolScale());
    std::erase_if(elem_, [dt](const engine::Ref<Body>& body) {
        // A body that was destroyed elsewhere is just dropped from the list.
        if (!body) return true;
        if (body->update(dt)) return false;
        // The body has reached its end state, so its object goes together with its entry; a
        // pointer kept from spawn() is no longer valid then.
        engine::destroyNow(body->object());
        return true;
    });
}
void Manager::removeAll() {
    // The list is emptied first, so nothing that runs during the destruction finds a body in it.
    for (const auto& body : std::exchange(elem_, {}))
        if (body) engine::destroyNow(body->object());
}

}
