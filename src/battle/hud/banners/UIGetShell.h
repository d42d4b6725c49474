/*
 * Declares the banner for a dropped cube, queued by the static play.
 */
#pragma once
#include "battle/hud/banners/UICutInCtrl.h"

namespace BattleUI::CutIn {

// A cube was dropped.
class UIGetShell : public UICutInBase {
public:
    static void play();

    bool play(const InfoBase& info) override;
    void eachUpdate() override;

private:
    struct Info : InfoBase {};
    // Whether the last update saw a pause.
    bool prePause_ = false;
};

}
