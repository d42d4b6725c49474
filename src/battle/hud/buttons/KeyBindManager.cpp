/*
 * Holds the binding of each battle button by its number and keeps the set as JSON in the
 * BattleKeyBind option. load() parses the text, then addNewButtons() fills in buttons the text
 * doesn't have; reset() supplies the usual set, also when parsing fails. Lookups go through
 * find(), which loads on first use, so callers needn't care about the order. Changes stay in
 * memory until save() is called. The static functions give the keys a player may choose and the
 * names shown for keys and pads.
 */
#include "battle/hud/buttons/KeyBindManager.h"
#include "app/OptionParameters.h"
#include "base/Convert.h"
#include "base/Json.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/files/Preferences.h"

namespace BattleUI::KeyBind {

using base::Value;
using engine::Key;
using Pad = GameInput::PeripheralCode;

Manager::Manager() {
    // Stored keys are left for load(). On a first start the usual ones are stored right away;
    // reset() sets isLoaded_, without which save() would do nothing.
    if (!Singleton<Config::OptionParameters>::Instance()->BattleKeyBind.value().empty()) return;
    reset();
    save();
}

void Manager::reset() {
    // The numbers are values of BattleInput::ButtonType and are also the names in the stored JSON,
    // so reordering that enum would give stored keys to other buttons. For example, 13 is Assist.
    // Pause and Continue, 14 and 15, aren't listed and have no key unless one is stored.
    static const struct {
        int button;
        Pad pad;
        Key key;
    } usual[] = {
        {1, Pad::None, Key::None},
        {2, Pad::RStick_Left, Key::W},
        {3, Pad::RStick_Right, Key::E},
        {4, Pad::JoystickButton4, Key::S},
        {5, Pad::JoystickButton5, Key::D},
        {6, Pad::JoystickButton3, Key::Space},
        {7, Pad::JoystickButton1, Key::Z},
        {8, Pad::DPad_Up, Key::F},
        {9, Pad::DPad_Down, Key::V},
        {10, Pad::DPad_Left, Key::R},
        {11, Pad::JoystickButton0, Key::C},
        {12, Pad::JoystickButton2, Key::X},
        {13, Pad::R_Trigger, Key::LeftShift},
        {16, Pad::None, Key::None},
    };
    map_.clear();
    // While InputParam::isZAVTest_g is set, the constructor drops the pad given here and just the
    // key remains.
    for (const auto& each : usual) map_[each.button] = InputParam(InputDevice::pad(each.pad), each.key);
    isLoaded_ = true;
}

static InputParam parseJson2Param(const Value& value) {
    const std::string axis(value["axis"].asText());
    const auto direction = float(value["axisValue"].asDouble());
    // An axis name means a direction of an axis, with axisValue telling which one; without a name
    // the button code counts. parseParam2Dict writes the same four values, and Axis() is empty for
    // buttons, so a binding comes back as the kind it was.
    const InputDevice pad =
        axis.empty() ? InputDevice::pad(Key(value["joy"].asInt())) : InputDevice::axis(axis, direction);
    return {pad, Key(value["key"].asInt())};
}

static Value parseParam2Dict(const InputParam& param) {
    return Value::map({{"joy", int(param.pad.code)},
                       {"key", int(param.keyboard.code)},
                       {"axis", param.pad.Axis()},
                       {"axisValue", double(param.pad.AxisValue())}});
}

// A button that is newer than the stored keys has its usual ones, as far as no other button has them.
void Manager::addNewButtons() {
    // reset() writes into map_, so the stored bindings are set aside, the usual ones are taken out
    // of map_, and the stored ones are put back.
    const auto stored = std::exchange(map_, {});
    reset();
    const auto usual = std::exchange(map_, stored);
    for (auto [button, param] : usual) {
        if (map_.contains(button)) continue;
        // If Assist is new but LeftShift already belongs to another button, Assist gets an entry
        // without a key. An empty pad or key may match other empty ones here, which just empties
        // it again.
        if (!checkAssignedPeripheralCode(param.pad.peripheral).empty()) param.pad = {};
        if (!checkAssignedKeyCode(param.keyboard.code).empty()) param.keyboard = {};
        map_[button] = param;
    }
}

void Manager::load() {
    map_.clear();
    // A name that isn't a number makes std::stoi throw, which ends up below like a broken text.
    // reset() clears what was read so far, so no half-read set remains, and the option keeps its
    // text until the next save().
    try {
        const Value stored = base::readJson(Singleton<Config::OptionParameters>::Instance()->BattleKeyBind.value());
        for (auto [name, value] : stored.asMap()) map_[std::stoi(name.string())] = parseJson2Param(value);
        addNewButtons();
    } catch (const std::exception& e) {
        reset();
        Diagnostics::Error::warn(std::string("セーブデータの読み込みに失敗\n") + e.what());
    }
}

void Manager::save() const {
    // Before the first load map_ is empty, and writing it would wipe the stored keys.
    if (!isLoaded_) return;
    Value::Map all;
    for (const auto& [button, param] : map_) all[std::to_string(button)] = parseParam2Dict(param);
    Singleton<Config::OptionParameters>::Instance()->BattleKeyBind = base::writeJson(Value(all));
    engine::Preferences::save();
}

InputParam* Manager::find(int button) {
    if (!isLoaded_) load();
    // contains() comes first because [] would add an entry. The pointer leads into map_, so don't
    // keep it across load() or reset(), which clear the map.
    return map_.contains(button) ? &map_[button] : nullptr;
}

// Returns a copy: later changes in the Manager don't reach it, and updating its pressed state
// doesn't touch the Manager.
InputParam Manager::getAssignedParam(int button, InputDevice pad, Key key) {
    const InputParam* param = find(button);
    return param ? *param : InputParam(pad, key);
}

void Manager::assignParam(int button, const InputParam& param) {
    // Replaces existing entries and adds none.
    if (InputParam* present = find(button)) *present = param;
}

// Button 0 is None and is left out. Asking for None finds the buttons that have nothing bound; the
// same goes for checkAssignedKeyCode.
std::vector<int> Manager::checkAssignedPeripheralCode(Pad code) const {
    std::vector<int> buttons;
    for (const auto& [button, param] : map_)
        if (button && param.pad.peripheral == code) buttons.push_back(button);
    return buttons;
}
std::vector<int> Manager::checkAssignedKeyCode(Key code) const {
    std::vector<int> buttons;
    for (const auto& [button, param] : map_)
        if (button && param.keyboard.code == code) buttons.push_back(button);
    return buttons;
}

// --- names

std::span<const Key> Manager::AssignableKeys() {
    // Built at the first call and kept, so the returned span stays valid. The loops need the
    // digits and letters to be consecutive in Key. The order decides which key counts when several
    // go down at once.
    static const std::vector<Key> keys = [] {
        std::vector<Key> all;
        for (int key = int(Key::Alpha0); key <= int(Key::Alpha9); ++key) all.push_back(Key(key));
        for (int key = int(Key::A); key <= int(Key::Z); ++key) all.push_back(Key(key));
        all.insert(all.end(), {Key::Space,      Key::Return,       Key::LeftShift, Key::LeftControl, Key::LeftAlt,
                               Key::RightShift, Key::RightControl, Key::RightAlt,  Key::Minus,       Key::Quote,
                               Key::Backslash,  Key::Backspace,    Key::BackQuote, Key::LeftBracket, Key::Equals,
                               Key::Semicolon,  Key::RightBracket, Key::Comma,     Key::Period,      Key::Slash,
                               Key::Underscore});
        return all;
    }();
    return keys;
}

// As a Japanese keyboard has them.
std::string Manager::getDispKeyName(Key key) {
    static const std::pair<Key, const char*> signs[] = {
        {Key::Minus, "-"},       {Key::Quote, "^"},     {Key::Backslash, "￥"}, {Key::BackQuote, "@"},
        {Key::LeftBracket, "["}, {Key::Semicolon, ":"}, {Key::Equals, ";"},     {Key::RightBracket, "]"},
        {Key::Comma, ","},       {Key::Period, "."},    {Key::Slash, "/"},      {Key::Underscore, "_"}};
    // The signs go first, since what is printed differs from the key's name: Key::Equals gives ";"
    // and Key::Semicolon gives ":". Digits are counted from Alpha0, so Alpha7 gives "7".
    for (const auto& [sign, text] : signs)
        if (sign == key) return text;
    if (key >= Key::Alpha0 && key <= Key::Alpha9) return std::to_string(int(key) - int(Key::Alpha0));
    if (key >= Key::JoystickButton0 && key <= Key::JoystickButton19)
        return "Button" + std::to_string(int(key) - int(Key::JoystickButton0));
    return engine::keyName(key);
}

std::string Manager::getDispPeripheralName(Pad code) {
    static constexpr const char* directions[] = {"LT",          "RT",          "DPad_Up",   "DPad_Down",
                                                 "DPad_Left",   "DPad_Right",  "RStick_Up", "RStick_Down",
                                                 "RStick_Left", "RStick_Right"};
    if (code == Pad::None) return "None";
    if (code < Pad::None || code >= Pad::Max) return "";
    // The names are indexed by the distance from L_Trigger, so their order and number must match
    // the codes from there up to Max: L_Trigger itself gives "LT", and the code two after it
    // "DPad_Up". Codes before it are numbered buttons.
    if (code >= Pad::L_Trigger) return directions[int(code) - int(Pad::L_Trigger)];
    return "Button" + std::to_string(int(code) - int(Pad::JoystickButton0));
}

}
