/*
 * Moves one seed through its states: spawn, stay, go and end. set stores the flight and starts the
 * first state; after that update has to be called once a frame, as it adds the frame's time to the
 * clock that the states share and reset on entering. It returns false once the end state has
 * answered.
 */
#include "battle/areas/ItemPrizeSPSeed.h"
#include "battle/areas/SPSkillSpawnManager.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

COMPONENT(ItemPrizeSPSeed)

using Common::AppTime, engine::Vector3;
using FSM = StateMachineBase::FSMBase;

static constexpr int ended = 1; // the answer of the last state

void ItemPrizeSPSeed::fields(engine::Fields& f) {
    f("spawnCurve_", spawnCurve_);
    f("accelCurve_", accelCurve_);
}

void ItemPrizeSPSeed::set(Flight flight) {
    flight_ = std::move(flight);
    const float x = SPSkillSpawnManager::range(0, 90), y = SPSkillSpawnManager::range(0, 90);
    transform()->setLocalAngles({x, y, 0});
    state_.transition(FSM::state<&ItemPrizeSPSeed::stateSpawn>(this));
}

bool ItemPrizeSPSeed::update() {
    time_ += AppTime::DeltaTime();
    return state_.update() != ended;
}

// Can be called again while the seed is ending, without entering the end state a second time.
void ItemPrizeSPSeed::destroy() {
    if (!state_.equals(FSM::state<&ItemPrizeSPSeed::stateEnd>(this)))
        state_.transition(FSM::state<&ItemPrizeSPSeed::stateEnd>(this));
}

int ItemPrizeSPSeed::stateSpawn(int signal) {
    if (signal == FSM::Signal::ENTER) {
        time_ = 0;
        const auto part = [] { return SPSkillSpawnManager::range(-1, 1); };
        // Drawn one after the other, since the order in which the arguments of a call are
        // evaluated is not fixed.
        const float x = part(), y = part(), z = part();
        spreadPos_ = Vector3(x, y, z).normalized() * flight_.spreadRange;
    }
    if (signal != FSM::Signal::EXECUTE) return 0;
    // With a spawnTime of 0.2 the share is 0.5 after 0.1 seconds; the curve turns it into the part
    // of spreadPos_ that has been covered.
    const float share = time_ / flight_.spawnTime;
    transform()->setPosition(flight_.from + spawnCurve_.evaluate(share) * spreadPos_);
    if (share >= 1) state_.transition(FSM::state<&ItemPrizeSPSeed::stateStay>(this));
    return 0;
}

int ItemPrizeSPSeed::stateStay(int signal) {
    if (signal == FSM::Signal::ENTER) time_ = 0;
    if (signal == FSM::Signal::EXECUTE && time_ > flight_.stayTime)
        state_.transition(FSM::state<&ItemPrizeSPSeed::stateGo>(this));
    return 0;
}

int ItemPrizeSPSeed::stateGo(int signal) {
    if (signal == FSM::Signal::ENTER) time_ = 0;
    if (signal != FSM::Signal::EXECUTE) return 0;
    const auto* units = UnitManager::Instance();
    const UnitBase* player = units ? units->getCurrentPlayer() : nullptr;
    // Without a player there is nothing to fly to, so the seed ends at once, and onGet is still
    // called.
    if (!player) return destroy(), 0;
    const Vector3 centre = player->getCenter();
    // Tests where the last frame left the seed, before this frame's step is made.
    if (distance(transform()->position(), centre) < 1) destroy();
    // The curve scales the speed: where it gives 0.5, a speed of 10 makes 5 units a second.
    // moveTowards stops at the centre, so a long frame can't overshoot.
    const float most = accelCurve_.evaluate(time_ / flight_.accelTime) * flight_.speed * AppTime::DeltaTime();
    transform()->setPosition(moveTowards(transform()->position(), centre, most));
    return 0;
}

int ItemPrizeSPSeed::stateEnd(int signal) {
    if (signal == FSM::Signal::ENTER) {
        // Taken out before it is called, so it runs once for each flight even if it leads back
        // here.
        if (auto onGet = std::exchange(flight_.onGet, nullptr)) onGet();
        object()->setActive(false);
    }
    return ended;
}
