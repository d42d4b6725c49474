/*
 * Shows the gear pieces, marks those that can hold a memory card, and leads the player from a
 * chosen piece to the card that goes into it. A tap runs through onTapped() to choose(), which
 * sets last_ and draws everything about the choice from it. The button runs fit(), which settles
 * the slot, and chooseCard(), which opens the card list for that slot. After a card is submitted
 * the list is refilled and the same piece is chosen again.
 */
#include "screens/laboratory/Memoca.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "screens/laboratory/MemocaWindows.h"
#include "sound/Player.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/Arma.h"

namespace Pages::Frame::Laboratory::SubPages::Memoca {

COMPONENT(Main)

using base::Hash;

void Main::fields(engine::Fields& f) {
    WorkPage::fields(f);
    f("submitBtn_", submitBtn_);
    f("chosen_", chosen_);
    f("memocaIcon_", memocaIcon_, 2);
    f("memocaName_", memocaName_, 2);
}

void Main::setup(TexManager* texManager, engine::Graphic* blur) {
    for (const auto& icon : memocaIcon_) icon->setup(texManager);
    chosen_->setup(texManager, [this] { refill(); });
    submitBtn_->onClick.add([this] { fit(); });
    setupWork(texManager, blur, "P_LAB_MSG_SELECT_MEMOCA");
    choose(nullptr);
}

// A piece without slots is marked invalid here but can still be tapped; onTapped() then explains
// why it cannot be used.
void Main::prepare(ElemInfo& elem) {
    elem.isValid = elem.Piece()->MemocaSlotNum() > 0;
    elem.isSelected = last_ && last_->isSame(elem);
}

void Main::onTapped(const ElemPtr& elem) {
    ::Sound::Player::playSE("button_positive");
    choose(elem);
    if (!elem->isValid) Common::Toast::tell("P_LAB_MSG_NO_MEMOCASLOT_TOAST");
}

// Null means no choice: the button is off and the names are blank. last_ is set first because
// prepare() judges the selection by it.
void Main::choose(const ElemPtr& elem) {
    last_ = elem;
    block().refreshMarks();
    chosen_->show(elem);
    submitBtn_->setInteractable(elem && elem->isValid);
    const auto piece = elem ? elem->Piece() : nullptr;
    for (size_t i = 0; i < memocaIcon_.size(); i++) {
        // For a piece with one slot, i = 0 is there and shows its card or the text for an empty
        // slot, while i = 1 gets the text for a missing slot.
        const bool isThere = piece && int(i) < piece->MemocaSlotNum();
        const Hash card = isThere ? piece->getMemoca(int(i)) : Hash();
        if (card == Hash())
            memocaIcon_[i]->release();
        else
            memocaIcon_[i]->load(card);
        const std::string key = card != Hash() ? Singleton<MemocaTableAccessor>::Instance()->getName(card)
                                : isThere      ? "P_LAB_MSG_NOT_INSTALL_MEMOCA"
                                               : "P_LAB_MSG_NO_MEMOCASLOT";
        memocaName_[i]->setText(piece ? Configs::getMessageStr(key) : "");
    }
}

// Into the first place that is empty. Where both of two are full, the player says which card goes.
void Main::fit() {
    if (!last_) return;
    const auto piece = last_->Piece();
    int slot = 0;
    while (slot < piece->MemocaSlotNum() && piece->getMemoca(slot) != Hash()) slot++;
    // With two slots and only the first one filled, the loop stops at 1 and the new card goes
    // there without a question.
    if (slot < piece->MemocaSlotNum()) return chooseCard(slot, nullptr);
    // A full piece with a single slot leaves no choice, so slot 0 is filled anew.
    if (piece->MemocaSlotNum() != 2) return chooseCard(0, nullptr);
    MemocaWin::Body::create(texManager_, {piece->getMemoca(0), piece->getMemoca(1)},
                            [self = engine::Ref<Main>(this)](int chosen, MemocaWin::Body* window) {
                                // The closing is handed on, not run, so the question stays open
                                // under the card list and goes only once a card is submitted.
                                const auto closing = [window = engine::Ref<MemocaWin::Body>(window)] {
                                    if (window) window->close(nullptr, false);
                                };
                                if (self) self->chooseCard(chosen, closing);
                            });
}

// Needs last_ to be set, since its data is read at once. An empty onDone means that there is no
// window to close.
void Main::chooseCard(int slot, std::function<void()> onDone) {
    using Window = Common::SelectCatWin::Body;
    Window::show(texManager_, {.lType = Window::ListType::Memoca,
                               .onSubmit =
                                   [self = engine::Ref<Main>(this), onDone](Hash) {
                                       // Runs before the test of self, so the other window closes
                                       // even where this page is gone.
                                       if (onDone) onDone();
                                       if (!self) return;
                                       self->refill(); // its tile shows the card, too
                                       self->choose(self->last_);
                                   },
                               .data = last_->data,
                               .idx = slot});
}

}
