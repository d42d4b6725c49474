/*
 * Keeps a stock of radars and lends them to units. A prewarm request sets the number wanted, and
 * the update then builds one a frame until free and active radars together reach it. getOrAlloc
 * looks up a radar by unit and distance and takes one from the stock if there is none. The late
 * update moves active radars along with their units, empties their bullets, and returns those
 * whose unit has gone.
 */
#include "battle/enemies/RadarManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/units/UnitBase.h"
#include "engine/Transform.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"

COMPONENT(RadarManager)

using engine::Ref;
using Units = engine::Stream<engine::Unit>;

void RadarManager::created() {
    if (!instance_g) instance_g = this;
}

void RadarManager::destroyed() {
    // A second manager does not replace the first in created, so its end must not clear the
    // instance either.
    if (instance_g == this) instance_g = nullptr;
    activeItemDict_.clear();
    freeItemStack_.clear();
    baseItem_ = nullptr;
}

Units RadarManager::prewarmAsObservable(int count) {
    if (needCapacity_ >= count) {
        if (needCapacity_ == 0) isReady_ = true; // nobody wants any: there is nothing to wait for
        return Units::value({});
    }
    if (isReady_) throw std::runtime_error("二重呼び出し禁止");
    needCapacity_ = count;
    return UpdateAsObservable().where([this](engine::Unit) { return isReady_; }).first();
}

// By itself, one a frame: who waits for it may give up.
void RadarManager::eachUpdate() {
    if (isReady_ || needCapacity_ == 0) return;
    // This has to be forceAlloc. alloc would take a radar off the free stack and free would put it
    // back, and the capacity would not grow.
    if (Capacity() < needCapacity_) free(forceAlloc());
    isReady_ = Capacity() >= needCapacity_;
}

// --- radars

Radar* RadarManager::createBaseItem() {
    engine::Object* object = engine::Object::create("Radar", transform());
    object->setActive(false);
    auto* radar = object->add<Radar>();
    object->add<CollisionAttribute>();
    object->add<engine::SphereCollider>()->isTrigger = true;
    object->add<engine::RigidBody>()->isKinematic = true;
    return radar;
}

Radar* RadarManager::forceAlloc() {
    if (!baseItem_) baseItem_ = createBaseItem();
    Radar* radar = engine::instantiate(baseItem_, transform());
    radar->object()->setActive(true);
    return radar;
}

Radar* RadarManager::alloc() {
    while (!freeItemStack_.empty()) {
        const Ref<Radar> radar = freeItemStack_.back();
        freeItemStack_.pop_back();
        if (!radar) continue;
        radar->object()->setActive(true);
        return radar;
    }
    return forceAlloc();
}

void RadarManager::free(Radar* radar) {
    if (!radar) return;
    // A radar keeps its old key while it lies in the stack. The entry is therefore erased only if
    // it holds this very radar, or another one registered under the same key would be lost.
    if (const auto active = activeItemDict_.find(radar->key);
        active != activeItemDict_.end() && active->second == radar)
        activeItemDict_.erase(active);
    radar->clear();
    radar->object()->setActive(false);
    freeItemStack_.push_back(radar);
}

Radar* RadarManager::getOrAlloc(UnitBase* unitBase, float distance) {
    // The distance is part of the key and is compared exactly: 10 and 10.5 give the same unit two
    // radars.
    const RadarKey key = RadarKey::create(unitBase, distance);
    if (const auto known = activeItemDict_.find(key); known != activeItemDict_.end() && known->second)
        return known->second;
    Radar* radar = alloc();
    const auto side =
        unitBase->isPlayerUnit() ? CollisionAttribute::Attribute::Player : CollisionAttribute::Attribute::Enemy;
    radar->get<CollisionAttribute>()->SetAttribute(side);
    radar->get<engine::SphereCollider>()->setRadius(distance);
    radar->object()->setLayer(CollisionAttribute::convertLayerId(side));
    radar->key = key;
    radar->unitBase = unitBase;
    activeItemDict_[key] = radar;
    return radar;
}

void RadarManager::eachLateUpdate() {
    for (auto it = activeItemDict_.begin(); it != activeItemDict_.end();) {
        // Steps on before the radar is used, because free may erase this entry from the map and
        // only iterators to the erased entry become invalid.
        const Ref<Radar> radar = (it++)->second;
        if (!radar) continue;
        if (!radar->unitBase) { // its unit has gone
            free(radar);
            continue;
        }
        radar->transform()->setPosition(radar->unitBase->transform()->position());
        radar->clearBullets();
    }
}
