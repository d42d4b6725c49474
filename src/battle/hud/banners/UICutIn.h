/*
 * Declares the banner for a special attack, which joins the common queue through playCutIn.
 */
#pragma once
#include "battle/hud/banners/UICutInCtrl.h"

namespace UI {
class UIRawImageEx;
}

namespace BattleUI::CutIn {

// A special attack begins.
class UICutIn : public UICutInBase {
public:
    static void playCutIn();

    bool play(const InfoBase& info) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    // Carries no data; its type alone tells the banner that the request is its own.
    struct Info : InfoBase {};
    void setPictures();

    engine::Ref<UI::UIRawImageEx> img_, logoImg_; // the skill's icon and logo
    engine::Ref<engine::Animator> iconAnim_;
    // How long the icon's animation waits after the start.
    float iconAnimActiveTime_ = 0.2f, time_ = 0;
};

}
