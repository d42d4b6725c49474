/*
 * Shows one of two particle effects at a dragging finger, or both at a pinch. Nothing happens
 * until the template has loaded and been copied twice; from then on each update reads the gesture,
 * turns it into world positions and either follows them or changes state. `transition` decides
 * which effect stays with which finger, so that a second finger coming or going doesn't make the
 * sparks swap places. It reads `inputPos_`, which therefore has to be written before the call.
 */
#include "ui/input/InputEffect.h"
#include "assets/SceneResources.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Input.h"
#include "gfx/effects/ParticlePool.h"
#include "gfx/effects/ParticleSystemEx.h"

COMPONENT(Sub::Fx::InputEffect)

namespace Sub::Fx {

using engine::Vector3;
using ::Fx::ParticleSystemEx;

static engine::Ref<InputEffect> instance_g;

InputEffect* InputEffect::Instance() { return instance_g; }

void InputEffect::fields(engine::Fields& f) {
    f("showCamera_", showCamera_);
    f("prtclTemplateName_", prtclTemplateName_);
}

void InputEffect::created() { instance_g = this; }

void InputEffect::started() {
    const auto load = SceneResources::loadAsync<engine::Object>(prtclTemplateName_);
    if (!load) return;
    load->bindTo(object()).subscribe([this](const engine::Ref<engine::Object>& source) {
        if (!source || !source->get<ParticleSystemEx>()) return;
        for (auto& effect : particle_) {
            effect = engine::instantiate(source->get<ParticleSystemEx>(), transform());
            effect->object()->setActive(false);
        }
        // The state leaves Setup here and nowhere else, so `eachUpdate` returns early until both
        // copies exist.
        state_ = State::Idle;
    });
}

void InputEffect::setEnable(bool flag) {
    // Works on the instance created last, as `created` overwrites the pointer.
    if (!instance_g) return;
    if (instance_g->showCamera_) instance_g->showCamera_->setEnabled(flag);
    instance_g->setEnabled(flag);
    instance_g->hide();
}

void InputEffect::hide() {
    for (const auto& effect : particle_)
        if (effect) effect->object()->setActive(false);
}

void InputEffect::eachUpdate() {
    if (state_ == State::Setup || !showCamera_ || !particle_[0] || !particle_[1]) return;
    fInput_.update(true);
    if (fInput_.IsLastPinched && engine::Input::axis("Mouse ScrollWheel") == 0) { // the wheel pinches without fingers
        const Vector3 left = ::Fx::screenToWorld(*showCamera_, fInput_.LastPinchedParam.dstPosLeft);
        const Vector3 right = ::Fx::screenToWorld(*showCamera_, fInput_.LastPinchedParam.dstPosRight);
        if (state_ == State::Pinchied) {
            // The order of the two fingers may change between frames, so they are paired anew by
            // the distance from effect 0. With effect 0 at x = 0 and fingers at 5 and 1, it takes
            // the one at 1 and effect 1 the other.
            const bool isFirstLeft = distance(0, left) < distance(0, right);
            follow(0, isFirstLeft ? left : right);
            follow(1, isFirstLeft ? right : left);
        } else {
            inputPos_[0] = left;
            inputPos_[1] = right;
            transition(State::Pinchied);
        }
    } else if (fInput_.IsLastDragged) {
        const Vector3 finger = ::Fx::screenToWorld(*showCamera_, fInput_.LastDraggedParam.dstPos);
        if (state_ == State::Dragged) {
            follow(curPrtclIndex_, finger);
        } else {
            inputPos_[0] = finger;
            transition(State::Dragged);
        }
    } else {
        transition(State::Idle);
    }
    // A stopped effect stays active until its last particles are gone, and is hidden then.
    for (const auto& effect : particle_)
        if (!effect->isAlive()) effect->object()->setActive(false);
}

void InputEffect::transition(State nextState) {
    const State before = std::exchange(state_, nextState);
    if (nextState == State::Idle && before == State::Pinchied) {
        for (const auto& effect : particle_) effect->stop();
        curPrtclIndex_ = 0;
    } else if (nextState == State::Idle) {
        particle_[curPrtclIndex_]->stop();
        curPrtclIndex_ = 1 - curPrtclIndex_;
    } else if (nextState == State::Dragged && before == State::Pinchied) { // the nearer one stays with the finger
        curPrtclIndex_ = distance(0, inputPos_[0]) < distance(1, inputPos_[0]) ? 0 : 1;
        follow(curPrtclIndex_, inputPos_[0]);
        particle_[1 - curPrtclIndex_]->stop();
    } else if (nextState == State::Dragged) {
        restart(curPrtclIndex_, inputPos_[0]);
    } else if (nextState == State::Pinchied && before == State::Dragged) {
        // The effect of the drag goes on with the nearer finger. If it stands at 10 and the
        // fingers are at 12 and 40, it moves to 12 and the other effect starts at 40.
        const int near = distance(curPrtclIndex_, inputPos_[0]) < distance(curPrtclIndex_, inputPos_[1]) ? 0 : 1;
        follow(curPrtclIndex_, inputPos_[near]);
        restart(1 - curPrtclIndex_, inputPos_[1 - near]);
    } else if (nextState == State::Pinchied) {
        for (int i = 0; i < 2; i++) restart(i, inputPos_[i]);
    }
}

float InputEffect::distance(int effect, Vector3 to) const {
    return (particle_[effect]->transform()->position() - to).length();
}

void InputEffect::follow(int effect, Vector3 to) {
    // A distance of exactly 150 already counts as a jump.
    if (distance(effect, to) >= FarthestStep) return restart(effect, to);
    particle_[effect]->transform()->setPosition(to);
}

void InputEffect::restart(int effect, Vector3 at) {
    // The effect is moved while inactive, so it starts at the new place and isn't seen travelling
    // there.
    particle_[effect]->object()->setActive(false);
    particle_[effect]->transform()->setPosition(at);
    particle_[effect]->object()->setActive(true);
    particle_[effect]->play();
}

}
