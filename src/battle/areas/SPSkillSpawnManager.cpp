/*
 * Keeps a pool of seeds and sends them out in bursts. setup fills free_ over several frames;
 * create takes seeds from its back and ties them into a group with a callback. eachUpdate moves
 * the groups' seeds, puts those that have arrived back into the pool and drops groups that have
 * run empty. A seed is therefore either in free_ or in one group.
 */
#include "battle/areas/SPSkillSpawnManager.h"
#include "battle/Battle.h"
#include "battle/areas/ItemPrizeSPSeed.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Random.h"
#include "sound/Player.h"

COMPONENT(SPSkillSpawnManager)

void SPSkillSpawnManager::fields(engine::Fields& f) {
    f("seedTemplate_", seedTemplate_);
    f("count_", count_);
    f("spawnTime_", spawnTime_);
    f("stayTime_", stayTime_);
    f("speed_", speed_);
    f("spreadRange_", spreadRange_);
    f("accelTime_", accelTime_);
    f("getSe_", getSe_);
}

float SPSkillSpawnManager::range(float s, float e) { return engine::Random::range(s, e); }

void SPSkillSpawnManager::setup(Callback callback) {
    // The pool is made once; later calls only get their callback, at once.
    if (std::exchange(isMade_, true)) return callback();
    start(make(std::move(callback)));
}

engine::Routine SPSkillSpawnManager::make(Callback callback) {
    // Spreads the cost of making them: the default 64 seeds take 8 frames.
    constexpr int eachFrame = 8;
    for (int i = 0; seedTemplate_ && i < count_; i++) {
        engine::Object* seed = engine::instantiate(seedTemplate_, transform());
        seed->setActive(false);
        if (auto* flight = seed->get<ItemPrizeSPSeed>()) free_.emplace_back(flight);
        if (i % eachFrame == eachFrame - 1) co_await engine::nextFrame();
    }
    callback();
}

void SPSkillSpawnManager::create(engine::Vector3 pos, int count, Callback hitCallback) {
    // Near the player they keep together.
    float spread = spreadRange_;
    const auto* units = UnitManager::Instance();
    if (const UnitBase* player = units ? units->getCurrentPlayer() : nullptr) {
        constexpr float near = 5, way = 40, least = 2;
        // At a distance of 25, t is 20 / 40 = 0.5, so a spreadRange_ of 5 gives 2 + 3 * 0.5 = 3.5.
        // Up to 5 away it is 2, from 45 on the full range.
        const float t = engine::clamp01(std::min(way, distance(pos, player->getCenter()) - near) / way);
        spread = least + (spreadRange_ - least) * t;
    }
    Group group;
    group.callback = std::move(hitCallback);
    // When the pool runs dry the burst is just smaller; no seeds are made here.
    for (int i = 0; i < count && !free_.empty(); i++) {
        ItemPrizeSPSeed* seed = free_.back();
        free_.pop_back();
        if (!seed) continue;
        seed->object()->setActive(true);
        ItemPrizeSPSeed::Flight flight{.from = pos, .speed = speed_};
        // Each seed draws its own times and spread, so that a burst doesn't move as one block.
        flight.spawnTime = spawnTime_ * range(0.8f, 1);
        flight.stayTime = stayTime_ * range(0.8f, 1);
        flight.spreadRange = spread * range(0.3f, 1);
        flight.accelTime = accelTime_ * range(0.8f, 1);
        seed->set(std::move(flight));
        group.list.emplace_back(seed);
    }
    activeList_.push_back(std::move(group));
}

void SPSkillSpawnManager::arrive(Group& group) {
    const auto* battle = Battle::Instance();
    if (group.isPlaySE && battle && battle->IsinBattle() && !battle->IsDemo()) Sound::Player::playSE(getSe_);
    // Emptied before the call, so it can't be called twice.
    if (auto callback = std::exchange(group.callback, nullptr)) callback();
}

void SPSkillSpawnManager::eachUpdate() {
    for (auto group = activeList_.begin(); group != activeList_.end();) {
        for (engine::Ref<ItemPrizeSPSeed>& seed : group->list) {
            if (!seed || seed->update()) continue;
            // Back in the pool before arrive, so a callback that calls create can use it already.
            // The empty slot is removed after the loop, as erasing here would upset the iteration;
            // the std::list lets create add a group meanwhile.
            free_.push_back(std::exchange(seed, nullptr));
            if (std::exchange(group->isFirst, false)) arrive(*group);
        }
        std::erase_if(group->list, [](const auto& seed) { return !seed; });
        group = group->list.empty() ? activeList_.erase(group) : std::next(group);
    }
}

void SPSkillSpawnManager::allDestroy() {
    for (Group& group : activeList_) {
        // The seeds stay in their groups: eachUpdate collects them and still calls the callback,
        // only the sound is left out.
        group.isPlaySE = false;
        for (const engine::Ref<ItemPrizeSPSeed>& seed : group.list)
            if (seed) seed->destroy();
    }
}
