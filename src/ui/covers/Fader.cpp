/*
 * Draws a colour or picture over the whole screen with an alpha that runs from its current value
 * to a target. play sets the two ends, blocks input and starts the fade routine; the routine
 * advances percentFadeInOrOut_, eachLateUpdate turns that into currentAlpha_, and the registered
 * draw call reads it. block and release form a pair, and release runs when a fade to about 0 ends
 * or the object is destroyed.
 */
#include "ui/covers/Fader.h"
#include "app/Configs.h"
#include "core/ImmediateGUIProxy.h"
#include "engine/Time.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Gui.h"
#include "ui/input/SystemButtonListener.h"
#include <cmath>

namespace Fx {

COMPONENT(Fader)

engine::Run Fader::play(float targetAlpha, float seconds, bool isRealTime, std::function<void()> callback) {
    // Must come before block, as stop may release what the earlier fade held.
    stop();
    block();
    draw_ = UI::ImmediateGUIProxy::regist(
        [this] {
            // Halfway to alpha 0 this is 0.5; on the way to alpha 1 it stays 1.
            const float dark = engine::lerp(1, targetAlpha_, percentFadeInOrOut_); // a coloured one darkens as it goes
            const engine::Rect screen{0, 0, float(engine::Screen::width()), float(engine::Screen::height())};
            if (currentAlpha_ <= 0) return;
            if (!image_)
                return engine::Gui::fill(screen, {color_.r * dark, color_.g * dark, color_.b * dark, currentAlpha_});
            const engine::Colour before = engine::Gui::colour();
            engine::Gui::setColour({dark, dark, dark, currentAlpha_});
            engine::Gui::texture(screen, image_);
            engine::Gui::setColour(before);
        },
        GUI_DEPTH);
    seconds = std::abs(seconds);
    lastAlpha_ = currentAlpha_;
    targetAlpha_ = targetAlpha;
    if (seconds <= THRESHOLD || std::abs(targetAlpha - currentAlpha_) < THRESHOLD) {
        // Too short or already there: no routine starts, and the callback runs before play
        // returns.
        currentAlpha_ = lastAlpha_ = targetAlpha;
        percentFadeInOrOut_ = 1;
        if (targetAlpha <= THRESHOLD) release();
        if (callback) callback();
        return {};
    }
    percentFadeInOrOut_ = 0;
    return currentFadingRoutine_ = start(fade(seconds, isRealTime, std::move(callback)));
}

engine::Stream<engine::Unit> Fader::playAsObservable(float targetAlpha, float seconds, bool isRealTime) {
    engine::Ref<Fader> self = this;
    return engine::Stream<engine::Unit>::create([=](engine::Observer<engine::Unit> observer) {
        self->play(targetAlpha, seconds, isRealTime, [observer] { observer.yield({}); });
        return engine::Subscription();
    });
}

// Paced by frames, a fade first stands for its time and then takes it again: it counts nominal frames, so that a slow
// scene behind it doesn't make it jump.
engine::Routine Fader::fade(float seconds, bool isRealTime, std::function<void()> callback) {
    const double begin = engine::Time::unscaledTime();
    const float step = 1 / std::clamp(Configs::TargetFrameRate(), 1.0f, 60.0f);
    for (float frames = 0; percentFadeInOrOut_ < 1;) {
        if (isRealTime) {
            co_await engine::nextFrame();
            percentFadeInOrOut_ = std::min(float(engine::Time::unscaledTime() - begin) / seconds, 1.0f);
        } else {
            co_await engine::endOfFrame();
            frames += step;
            // With 0.5 s at 60 frames a second, the share is 0 after 30 frames, 0.5 after 45 and 1
            // after 60.
            percentFadeInOrOut_ = std::min((frames - seconds) / seconds, 1.0f);
        }
    }
    // eachLateUpdate stops at a share of 1, so the last value is set here.
    currentAlpha_ = targetAlpha_;
    currentFadingRoutine_ = {}; // it isn't stopped: others wait for its end
    if (targetAlpha_ <= THRESHOLD) release();
    // After release, so that a callback which starts the next fade keeps its block.
    if (callback) callback();
}

void Fader::stop(std::function<void()> callback) {
    if (!currentFadingRoutine_.isRunning()) return;
    std::exchange(currentFadingRoutine_, {}).stop();
    // The alpha stays where it was, and the next play starts from there.
    percentFadeInOrOut_ = 1;
    if (targetAlpha_ <= THRESHOLD) release();
    if (callback) callback();
}

engine::Routine Fader::fading() {
    while (IsRunning()) co_await engine::nextFrame();
}

void Fader::eachLateUpdate() {
    if (!IsRunning()) return;
    currentAlpha_ = engine::lerp(lastAlpha_, targetAlpha_, percentFadeInOrOut_);
}

void Fader::setColor(float r, float g, float b) {
    color_ = {r, g, b, 1};
    image_ = nullptr;
}

void Fader::block() {
    using InputSystem::SystemButtonListener;
    if (!blockerSysBtnLstnr_)
        blockerSysBtnLstnr_ = SystemButtonListener::create(nullptr, SystemButtonListener::Priority::Frontmost, 0.1f);
    // Kept if still held, so fades in a row share one block.
    if (disabledEventSystem_) return;
    if (auto* system = engine::EventSystem::current()) disabledEventSystem_ = system->block();
}

void Fader::release() {
    if (blockerSysBtnLstnr_) engine::destroy(blockerSysBtnLstnr_->object());
    blockerSysBtnLstnr_ = nullptr;
    disabledEventSystem_.release();
    draw_.dispose();
}

}
