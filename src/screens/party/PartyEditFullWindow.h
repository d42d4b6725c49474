/*
 * Declares the window around the party editor; callers use the static show(), which creates the
 * body and has setup() fill it.
 */
#pragma once
#include "ui/windows/FullscreenWindow.h"
#include "user/Party.h"

namespace TexClusterForImage {
class ManagerRoot;
}
namespace Pages::Frame::PartyTop {
class PartyEditModule;
}

namespace Common::FullscreenWindow {

// The player's parties in a window: for briefings and rooms.
class PartyEditFullWindow : public BodyBaseT<PartyEditFullWindow, engine::Unit> {
public:
    using TexManager = TexClusterForImage::ManagerRoot;
    using Mode = UserData::PlayerParty::Mode;

    static RootFrame* show(TexManager* texClusterManager, Mode partyMode, int partyIdx, bool isChangablePartyIdx,
                           std::function<void()> onClose);
    // Meant to run once for each body, as another call would add a second module and a second
    // handler to the close button.
    void setup(TexManager* texClusterManager, Mode partyMode, int partyIdx, bool isChangablePartyIdx);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Pages::Frame::PartyTop::PartyEditModule> partyEditModulePrefab_;
    engine::Ref<engine::RectTransform> pos_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}
