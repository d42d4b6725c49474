/*
 * Runs the callback of a battle button when a key or pad bound to it is pressed, and binds the
 * same callback to the button on the display. BattleButtonSetupUtility hooks the button's events
 * and registers the callback with the current BattleInput. eachUpdate then samples the bindings,
 * which are copies from KeyBind::Manager, and hands a new press to executeButton. Both tables are
 * indexed by ButtonType. Presses on the display call the callback directly and don't pass
 * executeButton's checks.
 */
#include "battle/hud/buttons/BattleInput.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/LiveCameraManager.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/KeyBindManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/widgets/EventSystem.h"
#include "ui/controls/UIButtonEx.h"
#include <algorithm>

COMPONENT(BattleUI::BattleInput)

namespace BattleUI {

using Common::AppTime;
using UI::UIButtonEx;
using Type = BattleInput::ButtonType;

void BattleInput::fields(engine::Fields& f) { f("enableWASD_", enableWASD_); }

void BattleInput::created() {
    instance_g = this;
    setupKeyBind();
}
void BattleInput::destroyed() {
    // If a newer instance has registered itself meanwhile, it stays.
    if (instance_g == this) instance_g = nullptr;
}

void BattleInput::setupKeyBind() {
    auto manager = Singleton<KeyBind::Manager>::Instance();
    manager->load();
    for (int i = int(Type::Lock); i < int(Type::Max); ++i) battleKeys_[size_t(i)] = manager->getAssignedParam(i);
    // An empty InputParam has no key and no pad, so it never reports a press; Lock and Snap can't
    // be triggered by keys, whatever is stored for them.
    battleKeys_[size_t(Type::Lock)] = InputParam();
    battleKeys_[size_t(Type::Continue)] = battleKeys_[size_t(Type::Pause)]; // the same key ends a pause
    battleKeys_[size_t(Type::Snap)] = InputParam();
}

void BattleInput::setupButton(UIButtonEx* button, std::function<void()> callback, Type type) {
    // A later registration for the same type replaces the earlier one.
    if (button && callback) buttonParam_.at(size_t(type)) = {button, std::move(callback)};
}

void BattleInput::executeButton(Type type) {
    if (type <= Type::None || type >= Type::Max) return;
    const BattleButton& entry = buttonParam_[size_t(type)];
    // A key does nothing while its button is hidden, just as the player couldn't tap it then.
    if (!entry.button || !entry.func || !entry.button->object()->isActive()) return;
    const bool isPause = AppTime::Instance()->IsPause();
    if (type == Type::Continue && (!isPause || !Battle::Instance() || !Battle::Instance()->IsEnableUI())) return;
    if (type == Type::Pause && isPause) return;
    const auto func = entry.func; // it may register others
    func();
}

void BattleInput::executeLate(Type type) {
    // The update makes sw_ true for a held key, so the next one finds lastSw_ true and
    // getKeyDown() stays false.
    if (auto& key = battleKeys_[size_t(type)]) key->update(); // if it is still held it isn't pressed anew
    executeButton(type);
}

bool BattleInput::isAt(Type type, engine::Vector2 screen) const {
    const auto& button = buttonParam_[size_t(type)].button;
    std::vector<engine::Hit> hits;
    // This asks for whatever lies under the point, not just the topmost hit, so a cover doesn't
    // hide the button. Without an event system the list stays empty and the answer is false.
    if (const auto* events = engine::EventSystem::current()) events->hitAll(screen, hits);
    return button && std::ranges::any_of(hits, [&](const engine::Hit& hit) {
               return hit.object->transform()->isBelow(button->transform());
           });
}

// --- keys and pads

const InputParam* BattleInput::bound(Type type) const {
    // getKey, getKeyDown, getKeyUp and isHeld come through here, so switching isEnableInput_g off
    // makes them false at once.
    if (!isEnableInput_g || type <= Type::None || type >= Type::Max) return nullptr;
    const auto& param = battleKeys_[size_t(type)];
    return param ? &*param : nullptr;
}
bool BattleInput::isHeld(Type type) const {
    // Asks the devices themselves. getKey() gives the state of the last update, which eachUpdate
    // skips for most buttons during a pause.
    return bound(type) && (bound(type)->pad.getKey() || bound(type)->keyboard.getKey());
}
bool BattleInput::getKey(Type type) const { return bound(type) && bound(type)->getKey(); }
bool BattleInput::getKeyDown(Type type) const { return bound(type) && bound(type)->getKeyDown(); }
bool BattleInput::getKeyUp(Type type) const { return bound(type) && bound(type)->getKeyUp(); }

float BattleInput::getAxisHorizontal() const {
    return engine::Input::axis(enableWASD_ ? GameInput::AXIS_HORIZONTAL_02 : GameInput::AXIS_HORIZONTAL_01);
}
float BattleInput::getAxisVertical() const {
    return engine::Input::axis(enableWASD_ ? GameInput::AXIS_VERTICAL_02 : GameInput::AXIS_VERTICAL_01);
}

void BattleInput::updateKey(Type type) {
    auto& param = battleKeys_[size_t(type)];
    if (!param) return;
    param->update();
    if (param->getKeyDown()) executeButton(type);
}

// In a pause just Continue is sampled. While the live camera runs or the display is hidden, Tap is
// still sampled so that others can query it, but its callback isn't run. The loop may start at
// None because that slot stays empty and updateKey skips it.
void BattleInput::eachUpdate() {
    if (!isEnableInput_g) return;
    if (AppTime::Instance()->IsPause()) return updateKey(Type::Continue);
    const auto* cameras = BattleCameraSwitcher::Instance();
    const auto* live = cameras ? cameras->getLiveCameraManager() : nullptr;
    const auto* display = BattleUICtrl::Instance();
    if (!(live && live->IsRunning()) && display && display->IsVisible()) {
        if (!Battle::Instance() || !Battle::Instance()->IsInAction()) return;
        for (int i = 0; i < int(Type::Max); ++i) updateKey(Type(i));
    } else if (auto& tap = battleKeys_[size_t(Type::Tap)]) {
        tap->update();
    }
}

void BattleButtonSetupUtility::setupButton(UIButtonEx* button, std::function<void()> callback, Type type) {
    if (!button || !callback) return;
    auto options = Singleton<Config::OptionParameters>::Instance();
    options->IsBattleButtonMultiTapSupport.stream().bindTo(*button).subscribe(
        [button](bool isOn) { button->isEnableMultiTap = isOn; });
    // Both handlers below share this flag, so exactly one of them reacts to a press and a changed
    // option counts at once, without hooking the button again. Until the option's stream delivers
    // a value, the click is the one that counts.
    const auto isPressBegin = std::make_shared<bool>(false);
    options->IsBattleButtonPressedBeginSupport.stream().bindTo(*button).subscribe(
        [isPressBegin](bool isOn) { *isPressBegin = isOn; });
    button->onClick.add([isPressBegin, callback] {
        if (!*isPressBegin) callback();
    });
    button->OnPressedBegin.add([isPressBegin, callback] {
        if (*isPressBegin) callback();
    });
    // This must stay last, since it moves the callback that the handlers above copy. Without a
    // BattleInput the button works on the display but not by keys.
    if (auto* input = BattleInput::Instance()) input->setupButton(button, std::move(callback), type);
}

}
