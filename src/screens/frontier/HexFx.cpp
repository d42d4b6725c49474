/*
 * Plays short effects on hexes and their sounds. Root::show() picks a template by the hex and the
 * event, places a copy and queues its sounds; Root::update() then ages the copies and plays the
 * queue. A Body destroys itself when its time is over, and Root drops the reference. Wave runs
 * apart from these, driven by its own component calls.
 */
#include "screens/frontier/HexFx.h"
#include "engine/Time.h"
#include "engine/drawing/Renderer.h"
#include "sound/Player.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap::Fx::HexFx {

COMPONENT(Body)
COMPONENT(Root)
COMPONENT(Wave)

void Body::fields(engine::Fields& f) {
    f("lifetime_", lifetime_);
    f("seList_", seList_);
}

// After true the object is destroyed, so the caller must let go of it at once, as Root::update()
// does.
bool Body::update(float dt) {
    timeCnt_ += dt;
    if (timeCnt_ <= lifetime_) return false;
    engine::destroy(object());
    return true;
}

void Root::Templates::fields(engine::Fields& f) {
    f("openNormal", openNormal);
    f("openBoss", openBoss);
    f("openRare", openRare);
    f("openGoal", openGoal);
    f("openRemote", openRemote);
    f("clearNormal", clearNormal);
    f("clearBoss", clearBoss);
    f("clearRare", clearRare);
    f("clearGoal", clearGoal);
    f("clearBuffL", clearBuffL);
    f("clearBuffM", clearBuffM);
    f("clearBuffS", clearBuffS);
    f("relGuard", relGuard);
    f("relTimed", relTimed);
}

// A goal goes before the hex's type, both on opening and on clearing. Clear leaves the switch and
// is settled below it.
const engine::Ref<Body>& Root::Templates::of(const HexData& hex, FxType type) const {
    using Type = HexData::Type;
    const bool isGoal = hex.term == HexData::Term::End;
    switch (type) {
    case FxType::Open:
        if (isGoal) return openGoal;
        return hex.type == Type::Boss ? openBoss : hex.type == Type::Rare ? openRare : openNormal;
    case FxType::Clear: break;
    case FxType::OpenRemote: return openRemote;
    case FxType::RelGuard: return relGuard;
    case FxType::RelTimed: return relTimed;
    }
    if (isGoal) return clearGoal;
    switch (hex.type) {
    case Type::PowUpEne:
    case Type::PowUpAct:
    case Type::PowUpRwd:
    case Type::PowDwnEne:
    case Type::PowDwnAct:
    case Type::PowDwnRwd: { // by how far its buffs reach; those without a range act everywhere
        const int reach = hex.clearBuffs->reach();
        // Just 1 and 2 have their own size; any other reach gets the large effect.
        return reach == 1 ? clearBuffS : reach == 2 ? clearBuffM : clearBuffL;
    }
    case Type::Rare: return clearRare;
    case Type::Boss: return clearBoss;
    default: return clearNormal;
    }
}

// Drops queued sounds as well, so nothing of the old map is heard on the next update.
void Root::reset() {
    playSeList_.clear();
    for (const auto& body : std::exchange(bodies_, {}))
        if (body) engine::destroy(body->object());
}

void Root::show(const HexData& hex, FxType type, engine::Vector3 place) {
    Body* body = engine::instantiate(bodyTemplates_.of(hex, type), transform());
    body->object()->setLayerOfBranch(object()->layer());
    body->transform()->setLocalPosition(place);
    // Sounds wait in a set until update(): three hexes that open together with the same sound play
    // it once.
    playSeList_.insert(body->SeList().begin(), body->SeList().end());
    bodies_.emplace_back(body);
}

void Root::update(float dt) {
    // A body that is gone already is removed without being updated.
    std::erase_if(bodies_, [dt](const engine::Ref<Body>& body) { return !body || body->update(dt); });
    for (const std::string& name : std::exchange(playSeList_, {})) ::Sound::Player::playSE(name);
}

// --- waves

void Wave::fields(engine::Fields& f) {
    f("delay_", delay_);
    f("length_", length_);
    f("from_", from_);
    f("to_", to_);
    f("colour_", colour_);
}

// Draws at once, so that a wave switched on again doesn't appear with the look of its last run.
void Wave::enabled() {
    time_ = 0;
    show();
}

void Wave::eachUpdate() {
    time_ += engine::Time::delta();
    show();
}

void Wave::show() {
    // rest falls from 1 to 0 after the delay, and squaring it makes the growth fast at first.
    // Halfway rest is 0.5 and rate 0.75, so a scale from 1 to 4 has reached 3.25 while half the
    // alpha is left.
    const float rest = 1 - engine::clamp01((time_ - delay_) / length_), rate = 1 - rest * rest;
    transform()->setLocalScale(engine::lerp(from_, to_, rate));
    engine::PropertyBlock look;
    // During the delay rest is still 1, which would show the wave in full; hence the 0.
    look.setColour("_Color", colour_.withAlpha(time_ < delay_ ? 0 : colour_.a * rest));
    object()->getInChildren<engine::Renderer>(true)->apply(look);
}

}
