#pragma once
#include "base/OrderedMap.h"
#include "battle/hud/buttons/InputParam.h"
#include <span>

namespace BattleUI::KeyBind {

// Which keys press the battle's buttons. Kept in an option, as JSON.
class Manager {
public:
    Manager();
    void load(); // a broken text gives the usual ones
    void save() const;
    void reset();

    InputParam getAssignedParam(int button, InputDevice pad = {}, engine::Key key = {}); // those: where it has none
    InputParam* find(int button);                                                        // null: it has none
    void assignParam(int button, const InputParam& param);
    std::vector<int> checkAssignedPeripheralCode(GameInput::PeripheralCode code) const; // the buttons that use it
    std::vector<int> checkAssignedKeyCode(engine::Key code) const;

    static std::span<const engine::Key> AssignableKeys();
    static std::string getDispKeyName(engine::Key key);
    static std::string getDispPeripheralName(GameInput::PeripheralCode code);

private:
    void addNewButtons();

    base::OrderedMap<int, InputParam> map_;
    bool isLoaded_ = false;
};

}
