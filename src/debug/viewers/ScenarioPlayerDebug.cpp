/*
 * A scenario player for trying things out: it puts its view under the script viewer if there is
 * one, sets its own message speed once the base has opened, and can make choices by itself. For
 * that, showSelectCommand() starts decide() beside the base's routine when isForceStream_ is set.
 */
#include "debug/viewers/ScenarioPlayerDebug.h"
#include "app/RegularGarbageCollector.h"
#include "debug/viewers/ScriptViewer.h"
#include "scenario/view/CommandSelector.h"
#include "script/FunctionBinder.h"

namespace Scenario {

COMPONENT(ScenarioPlayerDebug)

engine::Transform* ScenarioPlayerDebug::RootTransform() const {
    const auto viewer = MirelScriptViewer::Instance();
    return viewer ? viewer->transform() : ScenarioPlayer::RootTransform();
}

engine::Routine ScenarioPlayerDebug::open() {
    co_await ScenarioPlayer::open();
    messageSetting_->msgSetting.messageSpeed = messageSpeed_;
}

void ScenarioPlayerDebug::unloadResources() { RegularGarbageCollector::unloadResources().subscribe(); }

void ScenarioPlayerDebug::bind(FunctionUtil::FunctionBinder& binder) {
    ScenarioPlayer::bind(binder);
    binder.bind("overroadTest", [] {}); // three of one name
    binder.bindSA("overroadTest", [](const ScrArg&) {});
    binder.bindSA("overroadTest", [](const ScrArg&, const ScrArg&) {});
}

engine::Routine ScenarioPlayerDebug::showSelectCommand() {
    if (isForceStream_) start(decide());
    return ScenarioPlayer::showSelectCommand();
}

engine::Routine ScenarioPlayerDebug::decide() {
    // The selector is looked at one frame later. If it is missing or the choice has been made by
    // then, nothing happens.
    co_await engine::nextFrame();
    if (!commandSelector_ || commandSelector_->IsSelected()) co_return;
    // An index past the end falls back to the first choice: 3 among two choices gives 0.
    commandSelector_->onDecide(forceSelectIdx_ < commandSelector_->SelectCount() ? forceSelectIdx_ : 0);
}

}
