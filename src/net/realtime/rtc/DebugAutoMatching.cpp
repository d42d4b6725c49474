/*
 * Draws a small panel from which a developer joins a room, and runs the join as a routine over
 * many frames. `setup` stores the two outcomes, the buttons start `join`, and `eachUpdate` drives
 * the matching utility, without which no queued request would begin. A join ends either in the
 * success callback, which gets the utility, or in `back`, which drops the utility and calls the
 * failure callback.
 */
#include "net/realtime/rtc/DebugAutoMatching.h"
#include "app/RegularGarbageCollector.h"
#include "core/DefaultGUI.h"
#include "engine/Time.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "net/realtime/rtc/PvPMatchingUtility.h"
#include "net/realtime/rtc/WebMatchingProcessor.h"

namespace Common::Network {

COMPONENT(DebugAutoMatching)

using engine::Gui;

constexpr double SecondsForADot = 0.5;

DebugAutoMatching::DebugAutoMatching() = default;
DebugAutoMatching::~DebugAutoMatching() = default;

void DebugAutoMatching::created() {
    matchingUtility_ = std::make_unique<PvPMatchingUtility>(nullptr);
    guiStyle_.fontSize = 20;
    groupName_ = engine::Preferences::getText(DEBUG_GROUP_KEY_NAME, engine::device().name);
    // Until this has called back, `onGUI` draws nothing, so no button can start a join.
    RegularGarbageCollector::unloadResources(engine::whileAlive(*this, [this] { isInitialized_ = true; }));
}

void DebugAutoMatching::destroyed() {
    if (isRunnning_) clear();
}

void DebugAutoMatching::setup(std::function<void(PvPMatchingUtility&)> success, std::function<void()> failed) {
    successEvent_ = std::move(success);
    failedEvent_ = std::move(failed);
}

void DebugAutoMatching::eachUpdate() {
    if (matchingUtility_) matchingUtility_->update();
}

void DebugAutoMatching::startMaching() { beginJoin(""); }

void DebugAutoMatching::beginJoin(const std::string& groupName) {
    // `join` sets the flag itself, so a second call during a join does nothing.
    if (!isRunnning_) taskHandle_ = start(join(groupName));
}

void DebugAutoMatching::clear() {
    // Without the utility a later join ends at once in `back`.
    matchingUtility_ = nullptr;
    taskHandle_.stop();
    isRunnning_ = false;
}

void DebugAutoMatching::back() {
    clear();
    if (failedEvent_) failedEvent_();
}

engine::Routine DebugAutoMatching::join(std::string groupName) {
    if (!matchingUtility_) co_return back();
    isRunnning_ = true;
    // Empty means no answer yet, false a failed join. It is shared because the answer may come
    // after this routine was stopped, when a local variable would be gone.
    const auto result = std::make_shared<std::optional<bool>>();
    matchingUtility_->join(groupName, [result](bool isIn) { *result = isIn; });
    // Looks for the answer each frame but adds a dot only every half second, the first at once: an
    // answer after 1.2 seconds leaves three dots. `continue` still waits for the next frame, as
    // the wait is the loop's step.
    for (double next = 0; !*result; co_await engine::nextFrame()) {
        if (engine::Time::unscaledTime() < next) continue;
        next = engine::Time::unscaledTime() + SecondsForADot;
        status_ += ".";
    }
    if (!**result) co_return back();
    status_ += "[sync]";
    const auto deck = matchingUtility_->setDeck(0).run();
    co_await deck;
    // A deck request that ends without a result counts as a success.
    const bool isGood = deck.result() ? *deck.result() : true;
    status_ += isGood ? "Success" : "Failed";
    // The outcome stays on the panel for a second before anybody is called.
    co_await engine::seconds(1);
    if (!isGood) co_return back();
    isRunnning_ = false;
    if (successEvent_) successEvent_(*matchingUtility_);
}

void DebugAutoMatching::onGUI() {
    if (!isInitialized_) return;
    Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
    Gui::label({16, 16, 128, 64}, status_, &guiStyle_);
    // During a join only the status is drawn, so the name can't change and no button can be
    // pressed.
    if (isRunnning_) return;
    const engine::GuiOptions tall{Gui::minHeight(40)};
    Gui::beginArea({32, 48, 256, 512});
    const std::string name = Gui::textField(groupName_, tall);
    // The field hands back its text at each drawing, so the preferences are written only when it
    // has changed.
    if (name != groupName_) {
        groupName_ = name;
        engine::Preferences::setText(DEBUG_GROUP_KEY_NAME, name);
        engine::Preferences::save();
    }
    if (Gui::button("デバッグ マッチング", tall)) {
        status_ = "Status Group : " + groupName_ + " : Matching";
        beginJoin(groupName_);
    }
    if (Gui::button("マッチング", tall)) {
        status_ = "Status : Matching";
        beginJoin("");
    }
    // The press is only noted here: `back` calls foreign code, which shouldn't run while the area
    // is still open.
    const bool isBack = Gui::button("戻る", tall);
    Gui::endArea();
    if (isBack) back();
}

}
