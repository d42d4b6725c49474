// Bodies for what is still to come in this room.
#include "scenario/ScenarioPlayerBattle.h"

COMPONENT(Scenario::ScenarioPlayerBattle)

void Scenario::ScenarioPlayerBattle::request(Request request) {
    if (request.onFinish) request.onFinish();
}
void Scenario::ScenarioPlayerBattle::stop(bool) {}
