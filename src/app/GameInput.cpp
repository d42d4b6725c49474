#include "app/GameInput.h"

using engine::Key;

static constexpr int firstAxis = int(GameInput::PeripheralCode::L_Trigger);

static const auto peripheralList_ = [] {
    std::array<GameInput::PeripheralData, int(GameInput::PeripheralCode::Max)> list;
    for (int i = 1; i < firstAxis; i++) list[i].code = Key(int(Key::JoystickButton0) + i - 1);
    const std::pair<std::string_view, float> directions[] = {
        {GameInput::AXIS_3RD, 1},  {GameInput::AXIS_3RD, -1}, // triggers
        {GameInput::AXIS_7TH, 1},  {GameInput::AXIS_7TH, -1}, {GameInput::AXIS_6TH, -1}, {GameInput::AXIS_6TH, 1},
        {GameInput::AXIS_5TH, -1}, {GameInput::AXIS_5TH, 1},  {GameInput::AXIS_4TH, -1}, {GameInput::AXIS_4TH, 1},
    };
    int i = firstAxis;
    for (auto [axis, value] : directions) list[i++] = {Key::None, axis, value};
    return list;
}();

const GameInput::PeripheralData& GameInput::getPeriferal(PeripheralCode code) {
    return peripheralList_[code > PeripheralCode::None && code < PeripheralCode::Max ? int(code) : 0];
}

Key GameInput::getKeyCode(PeripheralCode code) { return getPeriferal(code).code; }

GameInput::PeripheralCode GameInput::calcPeripheralCode(Key key) {
    for (int i = 1; i < firstAxis; i++)
        if (peripheralList_[i].code == key) return PeripheralCode(i);
    return PeripheralCode::None;
}

GameInput::PeripheralCode GameInput::calcPeripheralCode(std::string_view axis, float value) {
    for (int i = firstAxis; i < int(PeripheralCode::Max); i++)
        if (peripheralList_[i].axis == axis && peripheralList_[i].value == value) return PeripheralCode(i);
    return PeripheralCode::None;
}

bool GameInput::calcState(PeripheralCode code) {
    const PeripheralData& data = getPeriferal(code);
    if (data.code != Key::None) return engine::Input::key(data.code);
    if (data.axis.empty()) return false;
    const float reading = engine::Input::axis(data.axis) * AXIS_ADD_RATE; // nine tenths of the way are enough
    return data.value >= 0 ? data.value <= reading : data.value >= reading;
}

int GameInput::getPadCount() {
    auto& names = engine::Input::padNames();
    return int(std::count_if(names.begin(), names.end(), [](auto& name) { return !name.empty(); }));
}

std::string GameInput::getPadName() {
    for (auto& name : engine::Input::padNames())
        if (!name.empty()) return name;
    return "";
}

void GameInput::updateMain() {
    for (int i = 0; i < int(PeripheralCode::Max); i++) {
        PadStatus& status = padStatusList_[i];
        status.last = status.sw;
        status.sw = calcState(PeripheralCode(i));
    }
}

GameInput::PadStatus GameInput::status(PeripheralCode code) const {
    return code > PeripheralCode::None && code < PeripheralCode::Max ? padStatusList_[int(code)] : PadStatus();
}
