/*
 * Holds two windows for memory cards: one that describes a card and puts it into a slot, and one
 * that asks which of a piece's cards is to be replaced. The first changes the user's data itself,
 * sends the change to the server and then tells its caller. The second changes nothing and only
 * reports the index pressed.
 */
#include "screens/laboratory/MemocaWindows.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Armament.h"
#include "net/webapi/records/Armament.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

static std::string nameOf(Hash card) {
    return Configs::getMessageStr(Singleton<MemocaTableAccessor>::Instance()->getName(card));
}

namespace Pages::Frame::ArmamentTop::SubPages::ArmamentList::MemocaWindow {

COMPONENT(DetailWin)

void DetailWin::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
    f("cautionLbl_", cautionLbl_);
    f("cancelBtn_", cancelBtn_);
    f("submitBtn_", submitBtn_);
}

void DetailWin::create(TexManager* texMngr, Hash mcId, ArmaPtr armaData, int slotIndex, std::function<void()> onSubmit,
                       engine::RectTransform* parent) {
    SimpleWindow::create<DetailWin>(
        parent ? parent : FramePageController::WindowRoot(), "ArmaList_MemocaDetailWin",
        {.size = engine::Vector2{740, 570},
         .backButtonCallback = SimpleWindow::closing(),
         .showCloseButton = false,
         .showBodyFrame = false},
        [=](DetailWin* body) { body->setup(texMngr, mcId, armaData, slotIndex, onSubmit); });
}

void DetailWin::setup(TexManager* texMngr, Hash mcId, const ArmaPtr& armaData, int slotIndex,
                      const std::function<void()>& onSubmit) {
    icon_->setup(texMngr);
    icon_->load(mcId);
    nameLbl_->setText(nameOf(mcId));
    descLbl_->setText(Configs::getMessageStr(Singleton<MemocaTableAccessor>::Instance()->getDesc(mcId)));
    // The caution depends on whether the slot is free now: an empty slot gets the first text, a
    // filled one the second. Both are given the name of the new card.
    const bool isEmpty = armaData->getMemoca(slotIndex) == Hash();
    cautionLbl_->setText(base::format(
        Configs::getMessageStr(isEmpty ? "P_ARMATOP_MSG_ARMALIST_MCW_SCD1" : "P_ARMATOP_MSG_ARMALIST_MCW_SCD2"),
        nameOf(mcId)));
    cancelBtn_->onClick.add([this] { close(nullptr, false); });
    submitBtn_->onClick.add([=, this] {
        submitBtn_->setInteractable(false); // one card for one press
        // The piece and the card stock are changed at once, without waiting for the server. Since
        // this comes before onSubmit, a caller that redraws there already sees the new card and
        // one card less.
        armaData->setMemoca(slotIndex, mcId);
        UserStatus::Instance()->memocaList.addAmount(mcId, -1);
        // Weapons and other equipment are numbered under different keys in the request, so the
        // real type of the piece decides which key carries its unique id.
        const bool isWeapon = dynamic_cast<const UserData::Wep*>(armaData.get());
        // The request names the card by its key from the table, not by its hash; a hash without a
        // key is sent as an empty text.
        const std::string key = Singleton<MemocaTableAccessor>::Instance()->getKeyFromHash(mcId).value_or("");
        WebApi::Caller::api_armament_set_memoca_slot(
            {{"slot_index", slotIndex},
             {"memoca_id", key},
             {isWeapon ? "weapon_number" : "equipment_number", armaData->UniqueId()}})
            .subscribe();
        close(nullptr, false);
        // May be empty, for a caller that needs no word of the change.
        if (onSubmit) onSubmit();
    });
}

}

namespace Pages::Frame::Laboratory::SubPages::Memoca::MemocaWin {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("memocaBtn_", memocaBtn_, 2);
    f("memocaIcon_", memocaIcon_, 2);
    f("memocaName_", memocaName_, 2);
    f("closeButton_", closeButton_);
}

void Body::create(TexClusterForImage::ManagerRoot* texManager, std::vector<Hash> ids, OnSubmit onSubmit) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "MemocaWindow",
                               {.size = engine::Vector2{661, 548},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) {
                                   // Stops at the shorter of the two lists. With two icons and one
                                   // id, only the first place is filled and gets a press handler.
                                   for (size_t i = 0; i < body->memocaIcon_.size() && i < ids.size(); i++) {
                                       body->memocaIcon_[i]->setup(texManager);
                                       body->memocaIcon_[i]->load(ids[i]);
                                       body->memocaName_[i]->setText(nameOf(ids[i]));
                                       // The index into ids is what the caller gets back, so ids
                                       // must be in slot order. The body goes along because
                                       // closing is left to the caller.
                                       body->memocaBtn_[i]->onClick.add([=] { onSubmit(int(i), body); });
                                   }
                                   body->closeButton_->onClick.add([body] { body->close(nullptr, false); });
                               });
}

}
