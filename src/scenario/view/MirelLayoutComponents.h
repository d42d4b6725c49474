/*
 * Gives access to the parts of a scene's display and keeps message windows and faders findable by
 * the hash of their object's name. The references named in fields() belong to the layout's data,
 * while the two maps and stage_ are filled by created() and are empty or null before it. After
 * that, the window map changes through cloneMegWnd(), addMsgWnd() and remMsgWnd().
 */
#pragma once
#include "base/OrderedMap.h"
#include "scenario/stage/NodeManager.h"

namespace Common::UniversalFader {
class UniversalFader;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace PageCommon {
class TheaterStage;
}
namespace Script {
class CommandSelector;
}
namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UITextEx;
}

namespace Scenario {

class MessageWindow;
class ScenarioLog;
class Toggle;

// All that a scene shows over its stage: windows, choices, backlog, faders. Its pieces are nodes like those of the
// stage.
class MirelLayoutComponents : public PageCommon::NodeManager {
public:
    template <class T>
    using Map = base::OrderedMap<base::Hash, engine::Ref<T>>; // by the object's name
    using Fader = Common::UniversalFader::UniversalFader;

    ::UI::UIGraphicPointerInsideChecker* Collider() const { return collider_; } // where taps lead on
    // The type is written with its namespace because inside this class the plain name means the
    // getter.
    Scenario::MessageWindow* MessageWindow() const { return messageWindow_; }   // the main one
    engine::Object* MessageWindowBase() const { return messageWindowBase_; }    // above all others
    ::UI::UIButtonEx* SkipButton() const { return skipButton_; }
    Toggle* LogToggle() const { return logToggle_; }
    engine::Object* LogBaseObj() const { return logBaseObj_; }
    engine::Object* LogPrefab() const { return logPrefab_; }
    ScenarioLog* LogObject() const { return logObject_; }
    ::UI::UITextEx* SelectorTitle() const { return selectorTitle_; }
    Script::CommandSelector* CommandSelector() const { return commandSelector_; }
    InputSystem::SystemButtonListener* SysBtnLsnr() const { return sysBtnLsnr_; }
    engine::RectTransform* IgnoreSafeAreaRoot() const { return ignoreSafeAreaRoot_; }
    engine::RectTransform* InSafeAreaRoot() const { return inSafeAreaRoot_; }
    engine::RectTransform* WindowRoot() const { return windowRoot_; }
    // Read-only for callers: a window entered here directly would be missing among the nodes.
    const Map<Scenario::MessageWindow>& MessageWindows() const { return messageWindowMap_; }
    const Map<Fader>& FadeMap() const { return sFadeMap_; }
    // The instance made from stagePrefab_; null where no prefab is set.
    PageCommon::TheaterStage* Stage() const { return stage_; }

    // Copies are placed under messageWindowBase_ and numbered from 0. Without a main window or a
    // base, or with an unknown name, nothing happens.
    void cloneMegWnd(const std::string& target, int count); // copies of a window; empty: of the main one
    void addMsgWnd(engine::Object* window);
    void remMsgWnd(engine::Object* window);

    void created() override;
    void started() override;
    void fields(engine::Fields& f) override;

private:
    // The one way into messageWindowMap_, so that a window in the map is a node too.
    void addMW(const engine::Ref<Scenario::MessageWindow>& window);
    void copyMW(const Scenario::MessageWindow& origin, int count);

    engine::Ref<::UI::UIGraphicPointerInsideChecker> collider_;
    engine::Ref<Scenario::MessageWindow> messageWindow_;
    engine::Ref<engine::Object> messageWindowBase_, logBaseObj_, logPrefab_;
    // Windows the layout has beside the main one. cloneMegWnd() searches these, not the ones added
    // later.
    std::vector<engine::Ref<Scenario::MessageWindow>> addMWList_;
    engine::Ref<::UI::UIButtonEx> skipButton_;
    engine::Ref<Toggle> logToggle_;
    engine::Ref<ScenarioLog> logObject_;
    engine::Ref<::UI::UITextEx> selectorTitle_;
    engine::Ref<Script::CommandSelector> commandSelector_;
    // sFadeMap_ indexes the same faders, without the null entries.
    std::vector<engine::Ref<Fader>> sFadeList_;
    engine::Ref<PageCommon::TheaterStage> stagePrefab_, stage_;
    engine::Ref<InputSystem::SystemButtonListener> sysBtnLsnr_;
    engine::Ref<engine::RectTransform> ignoreSafeAreaRoot_, inSafeAreaRoot_, windowRoot_;
    Map<Scenario::MessageWindow> messageWindowMap_;
    Map<Fader> sFadeMap_;
};

}
