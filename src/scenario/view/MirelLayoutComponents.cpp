/*
 * Fills the lookup maps of a scene's layout and keeps them in step with its nodes. created()
 * registers the main window, the additional ones and the faders by name hash and creates the stage
 * from its prefab; started() later sets the faders to full screen. Windows that come afterwards,
 * as clones or from outside, pass through the same addMW(), and remMsgWnd() takes them out of both
 * the map and the nodes.
 */
#include "scenario/view/MirelLayoutComponents.h"
#include "core/Diagnostics.h"
#include "scenario/stage/TheaterStage.h"
#include "scenario/view/CommandSelector.h"
#include "scenario/view/MessageWindow.h"
#include "scenario/view/ScenarioLog.h"
#include "scenario/view/Toggle.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/UniversalFader.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

namespace Scenario {

COMPONENT(MirelLayoutComponents)

void MirelLayoutComponents::fields(engine::Fields& f) {
    NodeManager::fields(f);
    f("collider_", collider_);
    f("messageWindow_", messageWindow_);
    f("messageWindowBase_", messageWindowBase_);
    f("addMWList_", addMWList_, 0);
    f("skipButton_", skipButton_);
    f("logToggle_", logToggle_);
    f("logBaseObj_", logBaseObj_);
    f("logPrefab_", logPrefab_);
    f("logObject_", logObject_);
    f("selectorTitle_", selectorTitle_);
    f("commandSelector_", commandSelector_);
    f("sFadeList_", sFadeList_);
    f("stagePrefab_", stagePrefab_);
    f("sysBtnLsnr_", sysBtnLsnr_);
    f("ignoreSafeAreaRoot_", ignoreSafeAreaRoot_);
    f("inSafeAreaRoot_", inSafeAreaRoot_);
    f("windowRoot_", windowRoot_);
}

void MirelLayoutComponents::created() {
    setupCore();
    addMW(messageWindow_);
    for (const auto& window : addMWList_) addMW(window);
    for (const auto& fader : sFadeList_)
        if (fader && !sFadeMap_.add(base::hashName(fader->name()), fader))
            Diagnostics::Error::stop("Two faders are called \"" + fader->name() + "\".");
    if (stagePrefab_) stage_ = engine::instantiate(stagePrefab_);
}

void MirelLayoutComponents::started() {
    NodeManager::started();
    for (const auto& fader : sFadeList_)
        if (fader && fader->Ctrl()) fader->Ctrl()->setFullScreen();
}

// --- message windows

void MirelLayoutComponents::addMW(const engine::Ref<Scenario::MessageWindow>& window) {
    if (!window) return;
    // On a name clash the earlier window keeps its entry and the new one doesn't become a node.
    if (!messageWindowMap_.add(base::hashName(window->name()), window))
        return Diagnostics::Error::stop("Two message windows are called \"" + window->name() + "\".");
    addNode(window->object());
}

void MirelLayoutComponents::copyMW(const Scenario::MessageWindow& origin, int count) {
    for (int i = 0; i < count; i++) {
        Scenario::MessageWindow* copy = engine::instantiate(&origin, messageWindowBase_->transform());
        // Renamed before addMW(), which takes the map's key from the name: copies of "Main" are
        // entered as "Main0", "Main1" and so on.
        copy->object()->setName(origin.name() + std::to_string(i));
        addMW(copy);
    }
}

void MirelLayoutComponents::cloneMegWnd(const std::string& target, int count) {
    if (!messageWindow_ || !messageWindowBase_) return;
    if (target.empty() || target == messageWindow_->name()) return copyMW(*messageWindow_, count);
    for (const auto& window : addMWList_)
        if (window && window->name() == target) copyMW(*window, count);
}

void MirelLayoutComponents::addMsgWnd(engine::Object* window) {
    // An object without a MessageWindow gives null, which addMW() ignores.
    if (window) addMW(window->get<Scenario::MessageWindow>());
}

void MirelLayoutComponents::remMsgWnd(engine::Object* window) {
    if (!window) return;
    // The key is made from the present name, so the window must still have the name it was added
    // under.
    messageWindowMap_.erase(base::hashName(window->name()));
    remNode(window);
}

}
