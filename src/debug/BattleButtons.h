#pragma once
#include "engine/Component.h"

namespace Debug {

// What developers and walks do to a battle: lets the auto-pilot play, beats all enemies, begins anew, leaves. F1 shows
// the buttons; walks find them without.
class BattleButtons : public engine::Component {
public:
    void started() override;
    void eachUpdate() override;

private:
    void add(const char* text, std::function<void()> act);
};

}
