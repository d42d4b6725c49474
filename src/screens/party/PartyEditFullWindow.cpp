/*
 * Opens the party editor in a fullscreen window and ties one editing session to its life. show()
 * passes a function that sets up the body and another that ends the session, and setup() puts a
 * PartyEditModule into the window and begins the session.
 */
#include "screens/party/PartyEditFullWindow.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "screens/party/DragMove.h"
#include "screens/party/PartyEdit.h"
#include "screens/party/PartyEditManager.h"
#include "ui/controls/UIButtonEx.h"

namespace Common::FullscreenWindow {

COMPONENT(PartyEditFullWindow)

using namespace Pages::Frame::PartyTop;

void PartyEditFullWindow::fields(engine::Fields& f) {
    f("partyEditModulePrefab_", partyEditModulePrefab_);
    f("pos_", pos_);
    f("closeBtn_", closeBtn_);
}

RootFrame* PartyEditFullWindow::show(TexManager* texClusterManager, Mode partyMode, int partyIdx,
                                     bool isChangablePartyIdx, std::function<void()> onClose) {
    return showCore(
        "PartyEditFullWindow", Configs::getMessageStr("P_QUESTTOP_MSG_BRIEF_PARTY_EDIT_BTN_LBL"), std::nullopt,
        [=](PartyEditFullWindow* body, engine::Unit) {
            body->setup(texClusterManager, partyMode, partyIdx, isChangablePartyIdx);
        },
        [onClose = std::move(onClose)](PartyEditFullWindow* body) {
            // Without a body there is no session to end, but onClose below is still called.
            if (body) {
                // Or the server would never hear of a member who is still held.
                for (DragMoveObject* member : body->object()->getAllInChildren<DragMoveObject>()) member->letGo();
                // Must follow letGo(): close() sends the last change and then drops the record it
                // is compared with, so a member put down later would go unnoticed.
                PartyEditManager::Instance()->close();
                Game::gcCollect();
            }
            if (onClose) onClose();
        },
        false);
}

void PartyEditFullWindow::setup(TexManager* texClusterManager, Mode partyMode, int partyIdx, bool isChangablePartyIdx) {
    closeBtn_->onClick.add([this] { Parent()->close(); });
    auto* module = engine::instantiate(partyEditModulePrefab_.get(), pos_.get());
    module->setup(texClusterManager, {partyMode, partyIdx, isChangablePartyIdx, true});
    module->setTabActive(false);
    // Records who is in each party. Without that record PartyEditManager finds no change and sends
    // nothing.
    PartyEditManager::Instance()->open();
}

}
