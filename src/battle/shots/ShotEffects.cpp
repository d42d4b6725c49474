// Effects and sounds of a shot: played once, or held for a while.
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/EffectManager.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "sound/Player.h"
#include "tables/battle/BulleteffectsetTableAccessor.h"

using engine::Quaternion;
using engine::Transform;
using engine::Vector3;

// Both lists are emptied before anything is stopped, so a second call finds nothing left and stops
// nothing twice.
void ShotCtrl::Hold::end() {
    for (const auto& effect : std::exchange(effects, {}))
        if (effect) effect->stop();
    for (const int sound : std::exchange(sounds, {})) Sound::Player::stopSE(sound);
}

namespace {
// Without a parent, the position and rotation are those of the world.
struct Place {
    Transform* parent = nullptr;
    Vector3 position;
    Quaternion rotation;
};
}

// Turns with the bullet only while it is held.
static Place placeOf(const ShotDefine::ShotParams& params, const ShotEvent& evt, const Transform* bullet,
                     Transform* node) {
    Place place{
        .parent = bullet ? nullptr : node, .position = params.offsetPosition, .rotation = params.offsetRotation};
    if (bullet) {
        place.position += bullet->position();
        if (evt.chargeTime > 0) place.rotation = params.offsetRotation * bullet->rotation();
    } else if (node) {
        // Only nodeOffset turns with the node; offsetPosition is added just as the request gave
        // it. With neither bullet nor node, the request's two offsets are all that remains.
        place.position += node->rotation() * evt.nodeOffset;
    }
    return place;
}

// Unlike placeOf, this turns offsetPosition as well: with no extra rotation, an offset of (0, 0,
// 2) from a bullet turned 90 degrees about y lies along x here, while placeOf would still add it
// along z.
static Place placeOfV2(const ShotDefine::ShotParams& params, const ShotEvent& evt, const Transform* bullet,
                       Transform* node) {
    if (bullet) {
        const Quaternion rotation = params.offsetRotation * bullet->rotation();
        return {nullptr, rotation * params.offsetPosition + bullet->position(), rotation};
    }
    if (!node) return {nullptr, {}, params.offsetRotation};
    const Vector3 offset = params.offsetPosition + evt.nodeOffset;
    // Attached, the effect keeps an offset relative to its node. Otherwise its place is worked out
    // once in the world, and the node may move on without it.
    if (evt.attach) return {node, offset, params.offsetRotation};
    const Quaternion rotation = params.offsetRotation * node->rotation();
    return {nullptr, node->position() + rotation * offset, rotation};
}

// Sounds are played once for the event, effects once for each entry of `nodes`. The hold gets only
// what has to be stopped later: looping sounds, and effects with a chargeTime.
std::shared_ptr<ShotCtrl::Hold> ShotCtrl::playEffects(const ShotDefine::Trigger& trigger) {
    const ShotEvent& evt = *trigger.evt;
    UnitBase* unit = trigger.parent;
    std::string effectId = evt.effectId;
    std::vector<base::Hash> seIds = evt.seIds;
    if (evt.eventType == ShotEventType::EffectSet) {
        const auto table = Singleton<BulleteffectsetTableAccessor>::Instance();
        const int attribute = ShotDefine::getLongCommandIdAttribute(unit, evt.commandId, ExShotPart::None, false);
        const base::Hash row = getAttributeEffectHash(evt.effectId, attribute);
        effectId = table->getEffectId(row);
        // The row's own sounds replace those of the event; if it has none, the event's stay.
        if (const auto muzzle = table->getMuzzleSeIds(row).toArray(); !muzzle.empty()) seIds = muzzle;
    }

    auto hold = std::make_shared<Hold>();
    for (const base::Hash id : seIds) {
        const int handle = Sound::Player::playSE(id);
        if (Sound::Player::IsLoopSE(handle)) hold->sounds.push_back(handle);
    }
    EffectManager* effects = EffectManager::Instance();
    for (const std::string& name : evt.nodes) {
        if (!effects) break;
        const Transform* bullet = trigger.bullet ? trigger.bullet->transform() : nullptr;
        Transform* node = bullet ? nullptr : getNode(unit, unit->transform(), name, true);
        const Place place =
            (evt.eventType == ShotEventType::EffectV2 ? placeOfV2 : placeOf)(shotParams_, evt, bullet, node);
        const Vector3 scale = Vector3::one() * shotParams_.effectScale;
        if (evt.chargeTime <= 0) {
            effects->playOneShot(effectId, place.parent, place.position, place.rotation, scale);
        } else if (auto* effect = effects->create(effectId, place.parent, place.position, place.rotation, scale)) {
            effect->play();
            hold->effects.push_back(effect);
        }
    }
    return hold;
}

engine::Routine ShotCtrl::execEffectEvent(ShotDefine::Trigger trigger) {
    const ShotEvent& evt = *trigger.evt;
    co_await Common::AppTime::waitSec(evt.timing);
    const std::shared_ptr<Hold> hold = playEffects(trigger);
    // The first hold listed under an id keeps its entry. A looping sound without a chargeTime is
    // not stopped in this routine but stays listed.
    if (!(hold->effects.empty() && hold->sounds.empty()) && !holds_.contains(evt.id)) holds_[evt.id] = hold;
    if (evt.chargeTime > 0) {
        // Also where it is broken off: a bullet that goes back to its pool takes its shot with it.
        const struct Ending {
            ~Ending() {
                hold->end();
                // Another run of the same event may own the entry, so a hold takes only itself off
                // the list.
                if (const auto* listed = shot->holds_.find(id); listed && *listed == hold) shot->holds_.erase(id);
            }
            ShotCtrl* shot;
            std::shared_ptr<Hold> hold;
            std::string id;
        } ending{this, hold, evt.id};
        co_await Common::AppTime::waitSec(evt.chargeTime);
    }
    // The ending has left its block by now, so what was held is stopped before the event counts as
    // done.
    completeEvent(trigger.parent, evt, trigger.bullet);
}
