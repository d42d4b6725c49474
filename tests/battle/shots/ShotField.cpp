/*
 * Writes a test's shot events into the playerShotEvent table first, then adds the player and sets
 * up its shots from those rows, and logs how each command ends.
 */
#include "tests/battle/shots/ShotField.h"
#include "battle/control/PlayerActionCtrl.h"

void ShotField::give(const Rows& events) {
    std::string rows;
    for (const auto& [key, columns] : events) {
        const std::string id = "pshot_test_" + key;
        // The part of the key before the underscore becomes the command, so "130_1" gets
        // commandType 130.
        rows += (rows.empty() ? "{" : ", ") + ("\"" + id + "\": {\"id\": \"" + id + "\", \"commandType\": ") +
                key.substr(0, key.find('_')) + (columns.empty() ? "" : ", ") + columns + "}";
    }
    setTable("playerShotEvent", rows + "}");
    unit = addPlayer(0);
    frames(0.1f);
    unit->ActionCtrl()->setupShotEvents("pshot_test");
    shots = unit->ActionCtrl()->getShotCtrl()->shared_from_this();
}

void ShotField::exec(int command, uint16_t flag) {
    shots->execEvents(unit, command, flag, [this](bool abort) { log += abort ? '!' : '.'; });
}
