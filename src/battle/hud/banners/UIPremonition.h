#pragma once
#include "battle/hud/banners/UICutInCtrl.h"

namespace BattleUI::CutIn {

// A boss is near.
class UIPremonition : public UICutInBase {
public:
    static inline bool isPlaying_g = false; // also while it waits; enemies with a demo wait for its end
    static void playPremonition();

    void setup() override { isPlaying_g = false; }
    bool play(const InfoBase& info) override;

protected:
    void end() override;

private:
    struct Info : InfoBase {};
};

}
