// Whom bullets hit, and what that does.
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletCollider.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/bullets/HitResponseObject.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyLinkType.h"
#include "battle/enemies/Radar.h"
#include "battle/units/UnitAttackParams.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"

using engine::Vector3;

// --- touched

void BulletBase::triggerBegins(engine::Collider& other) {
    onHitCollider(other, calcHitPosition(getPrevPosition(), other));
}
// Comes again for as long as they touch; onHit() lets only the first one through.
void BulletBase::triggerStays(engine::Collider&) { onHit(); }
void BulletBase::contactBegins(const engine::Contact& contact) {
    hitPosition_ = contact.position;
    onHit();
}

Vector3 BulletBase::calcHitPosition(Vector3 own, engine::Collider& other) {
    const Vector3 middle = other.transform()->position();
    engine::RayHit hit;
    // When the cast finds nothing, halfway to the other's middle must do: from (0, 0, 0) to (0, 0,
    // 4) that is (0, 0, 2).
    return other.cast(own, middle - own, hit) ? hit.point : (own + middle) * 0.5f;
}

void BulletBase::onHitCollider(engine::Collider& other, Vector3 hitPosition) {
    // Nothing ends here: the hit is only noted in the two fields, and a later touch overwrites the
    // position.
    if (!addHitInfoToCollisionManagerIfNeeded(other, hitPosition)) return;
    onHitTrigger_ = true;
    onHitTriggerPos_ = hitPosition;
}

// Whether the bullet itself takes it for a hit: it flies on through radars.
bool BulletBase::addHitInfoToCollisionManagerIfNeeded(engine::Collider& other, Vector3 hitPosition) {
    // Without a bulletCollider_, each touch counts as a hit and nothing is reported to the
    // CollisionManager. The same goes for other bullets, and for things that have no attribute or
    // can't respond to hits.
    const engine::RigidBody* body = bulletCollider_ ? other.attachedBody() : nullptr;
    const auto* attribute = body ? body->get<CollisionAttribute>() : nullptr;
    if (!attribute || attribute->isBullet()) return true;
    auto* target = body->get<HitResponseObject>();
    if (!target) return true;
    // A unit that can't be hit from this side still counts as a hit for the bullet, but it is
    // never reported, so it isn't checked for damage.
    if (const auto* unit = dynamic_cast<UnitBase*>(target); unit && !unit->checkCollidedAngle(getHitDirectionBase()))
        return true;
    if (auto* collisions = CollisionManager::Instance())
        collisions->addHitCheckTargetIfNeeded(this, target, AdditionalInfo(target, hitPosition));
    // Tested only after the report, so that a radar still learns of the bullet.
    return !dynamic_cast<Radar*>(target);
}

void BulletBase::onHit() {
    if (isHit_ || flight_.typeId == Type::Fixed) return;
    // Set before toFinish(), because the release at the end picks its event by it. A bullet that
    // doesn't end on a hit stops and stays at the point of the hit, if it has a rigid body.
    isHit_ = true;
    if (isHitDelete()) return toFinish();
    if (!rigidBody_) return;
    rigidBody_->velocity = {};
    place(hitPosition_);
}

void BulletBase::onHitCallbackFromCollisionManager() {
    if (!params_->eventBulletId.empty() && isEventBulletNonDelete(params_->eventType)) execEventBullet();
}

// --- whom it may hit now

static EnemyLinkType getLinkType(HitResponseObject& target) {
    // Whatever is missing on the way, be it the unit, the enemy or its parameters, gives None, so
    // the target is treated as standing alone.
    const auto* unit = dynamic_cast<UnitBase*>(&target);
    const EnemyBase* enemy = unit ? unit->EnemyBase() : nullptr;
    const EnemyParams* params = enemy ? enemy->enemyParams() : nullptr; // null once it has fallen
    return params ? params->link : EnemyLinkType::None;
}

// Null means that the target may not be hit now. The target must also be an engine::Target, or the
// reference cast throws, except when a whole group shares one log entry under its group id.
const BulletBase::HitLog* BulletBase::checkHitLog(HitResponseObject& target, float playTime) {
    const EnemyLinkType link = getLinkType(target);
    const bool isOne = link == EnemyLinkType::LinkSingleDamage; // with all its parts
    HitLog* log =
        countHit(isOne ? target.getHitGroupId() : dynamic_cast<engine::Target&>(target).instanceId(), playTime);
    // A part takes its place in the group with its first hit and keeps that damage ratio for later
    // ones.
    if (log && link == EnemyLinkType::LinkDecreaseDamage && log->count == 1)
        attachToGroupHit(*log, target.getHitGroupId());
    return log;
}

BulletBase::HitLog* BulletBase::countHit(int targetKey, float playTime) {
    HitLog* log = hitLog_.find(targetKey);
    if (!log) return &hitLog_.set(targetKey, {.count = 1, .time = playTime});
    if (isHitDelete() && flight_.typeId != Type::Fixed) return log; // it ends anyway
    // A hitCountMax of 0 sets no limit. A refused touch leaves the time alone, so the delay runs
    // from the last counted hit: with a delay of 0.5 after a hit at 1.0, a touch at 1.3 is refused
    // and one at 1.5 counts.
    const bool isUsedUp = params_->hitCountMax > 0 && log->count >= params_->hitCountMax;
    if (isUsedUp || playTime < log->time + params_->hitDelay) return nullptr;
    log->time = playTime;
    log->count++;
    return log;
}

// Each further part of a group takes less.
void BulletBase::attachToGroupHit(HitLog& log, int hitGroupId) {
    // The index is taken before the count goes up, so the first part gets 0 and the next one 1.
    log.ingroupIndex = groupHitLog_[hitGroupId]++;
    log.linkDamageRatio = getLinkDamageRatio(log.ingroupIndex);
}

float BulletBase::getLinkDamageRatio(int order) {
    const BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (!defines || defines->LinkDamageList().empty()) return 1;
    const std::vector<float>& list = defines->LinkDamageList();
    // Parts beyond the list take its last ratio: with {1, 0.5, 0.25}, the fourth part has order 3
    // and still gets 0.25.
    return list[size_t(std::clamp(order, 0, int(list.size()) - 1))];
}

std::vector<float> BulletBase::createLinkDamageList(float ratio1, float ratio2, float ratioMin) {
    // For 0.8, 0.5 and 0.3 this gives {1, 0.8, 0.4, 0.3}: 0.8 halves to 0.4, and the next value,
    // 0.2, is raised to the minimum, which ends the loop.
    std::vector<float> list{1, ratio1};
    while (ratio1 > ratioMin) {
        const float next = std::max(ratio1 * ratio2, ratioMin);
        // A ratio2 of 1 or more would never get down to the minimum, and the list would grow
        // without end.
        if (!(next < ratio1)) break;
        list.push_back(ratio1 = next);
    }
    return list;
}

// --- what a hit does

// From 1 at `start` to 1 − `most` at `end`, both shares of the way.
static float decay(float share, float start, float end, float most) {
    // From 0.5 to 1 with a most of 0.4, a share of 0.75 is halfway and gives 0.8. Callers must
    // keep start and end apart, or this divides by zero.
    return 1 - most * engine::clamp01((share - start) / (end - start));
}

float BulletBase::travelledShare() const {
    // A bullet without a range counts as not having moved.
    return flight_.rangeMax > 0 ? engine::clamp01(moveDistance_ / flight_.rangeMax) : 0;
}

float BulletBase::calcDecayBulletDamageRatio() const {
    const float share = travelledShare(), start = flight_.decayStartRatio, most = flight_.decayMaxRatio;
    // The loss is complete only at full range, since the end is fixed at 1; a start of 1 or more
    // switches it off.
    return start >= 1 || most <= 0 || share < start ? 1 : decay(share, start, 1, most);
}

float BulletBase::calcDecayBadstatusRatio() const {
    const float share = travelledShare(), start = flight_.decayBSTStartRatio, most = flight_.decayBSTMaxRatio;
    if (start >= 1 || most == 0 || share < start) return 1;
    const float end = flight_.decayBSTEndRatio;
    // Testing the end first also covers an end at or before the start, which decay() couldn't
    // divide by.
    return share >= end ? 1 - most : std::max(decay(share, start, end, most), 0.f);
}

// The first call takes the whole ratio and clears the flag, so a bullet that damages three targets
// gives points for one.
float BulletBase::getSkillPointRatio(UnitBase*) { return std::exchange(isFirstDamage_, false) ? skillPointRatio_ : 0; }

BulletBase::ShakeParams BulletBase::ShakeParams::setParams(const std::vector<float>& params) {
    // Fewer than four numbers give the defaults; further ones are ignored.
    if (params.size() < 4) return {};
    return {params[0], params[1], {params[2], params[3]}};
}

// --- the attack

void BulletBase::setupAttackParams(bool isShot, const AttackSource& from) {
    // The ratio is copied here, so damageRatio_ must be set before this call. With a weapon,
    // from.scale isn't used.
    const BulletAttackParams::Shot shot{isShot, params_->attribute1st, damageRatio_};
    if (from.weapon)
        bulletAttackParams.setupBulletAttackParams(shot, from.unit, *from.weapon, from.buffs);
    else
        bulletAttackParams.setupBulletAttackParams(shot, from.unit, from.buffs, from.scale);
}

void BulletBase::setupEnemyAttackParams(const EnemyAttackParams& enemy, const SkillBuffParams* buffs) {
    // Kept for execEventBullet(), which passes it on to a child.
    attribute2ndAttack_ = enemy.attrAtk;
    bulletAttackParams.setupBulletAttackParams({!isContactAttack(), params_->attribute1st, damageRatio_}, enemy,
                                               params_->attribute2nd, buffs);
}

void BulletBase::setupChildAttackParams(const BulletAttackParams& parent, float parentAttribute2ndAttack) {
    constexpr uint8_t nothing = 255;
    // Has to come first, or it would overwrite the child's own first attribute and ratio set
    // below.
    bulletAttackParams.copyParam(&parent);
    bulletAttackParams.attr1st = params_->attribute1st;
    bulletAttackParams.ratio = damageRatio_;
    const uint8_t second = params_->attribute2nd;
    // The parent's second attributes stay unless the child brings one that they lack and the
    // parent has strength for it. With a strength of 50, a child with attribute 3 and a parent
    // with only 2, the child ends up with 3 at 50 and no 2.
    if (parentAttribute2ndAttack <= 0 || second == nothing || parent.attr2nd.find(second)) return;
    bulletAttackParams.attr2nd.clear();
    bulletAttackParams.attr2nd[second] = parentAttribute2ndAttack;
}
