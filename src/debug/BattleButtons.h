#pragma once
#include "engine/Component.h"

namespace Debug {

// What developers and walks do to a battle: lets the auto-pilot play, beats all enemies, begins anew, leaves. F1 shows
// the buttons; walks find them without.
class BattleButtons : public engine::Component {
public:
    void started() override;
    void eachUpdate() override;

    // Where nobody has asked for them, pictures of the battle are without them.
    static void hiddenMeanwhile(const std::function<void()>& takePicture);

private:
    void show(bool isShown);
    void add(const char* text, std::function<void()> act);
    bool isShown_ = false;
};

}
