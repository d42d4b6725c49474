/*
 * Shows the window in which a party is picked to skip a hex for tickets. create() opens it and
 * setup() wires the buttons and the paged list. Each change of page comes back through onChosen_
 * to choose(), which stores the party in PartyEditManager and refreshes the arrows and the name.
 * The window keeps no index of its own, so the edit window and this one work on the same value.
 * Tickets are compared with what the player has, but not spent here: that is left to onSubmit.
 */
#include "screens/frontier/SkipPartyWin.h"
#include "base/Format.h"
#include "engine/widgets/Canvas.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/frontier/Shared.h"
#include "screens/party/PartyEditFullWindow.h"
#include "screens/party/PartyEditManager.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(SkipParty)
COMPONENT(SkipParties)
COMPONENT(SkipPartyWin)

using PartyTop::PartyEditManager;
using Sub::UI::SimpleWindow::SimpleWindow;
using Mode = UserData::PlayerParty::Mode;

// A reference, so that assigning to it changes the manager's own index.
static int& chosen() { return PartyEditManager::Instance()->showingNormalPartyIdx; }

// --- a party

void SkipParty::fields(engine::Fields& f) {
    ElementCore::fields(f);
    f("group_", group_);
    f("faces_", faces_);
}

void SkipParty::firstInitialize(TexClusterForImage::ManagerRoot* texManager) {
    ElementBase::firstInitialize(texManager);
    for (const auto& face : faces_) face->setup(texManager);
}

// Goes through all faces each time, hiding those whose slot is empty, so that nothing of a party
// shown before stays on a reused page.
void SkipParty::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) {
    ElementBase::reset(parent, info);
    for (size_t slot = 0; slot < faces_.size(); slot++) {
        const auto unit = PartyEditManager::Instance()->getPartySlot(Mode::Normal, Info()->index, int(slot));
        const bool isThere = unit && unit->Character();
        faces_[slot]->object()->setActive(isThere);
        if (isThere) faces_[slot]->load(*unit->Character());
    }
}

void SkipParty::setPotisionVisRate(float rate) {
    ElementBase::setPotisionVisRate(rate);
    group_->setAlpha(rate);
}

// --- all of them

void SkipParties::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("party_", party_);
}

// Has to come before show(), which calls onChosen_ without asking whether it is set.
void SkipParties::setup(TexClusterForImage::ManagerRoot* texManager, std::function<void(int party)> onChosen) {
    setupCore(texManager, party_);
    onChosen_ = std::move(onChosen);
}

// Builds the pages anew, so it also serves after the parties were edited. The party counts from 0
// and has to be below the number of parties.
void SkipParties::show(int party) {
    const int count = PartyEditManager::PartySetting().getPartyCount(Mode::Normal);
    removeAll();
    // Pushed from last to first: of five parties, the first page holds index 4 and the last one
    // index 0.
    for (int i = count - 1; i >= 0; i--) pushBack(std::make_shared<SkipPartyInfo>(i));
    // The position runs against the index as well: of five parties, party 0 sits at 1, party 1 at
    // 0.75 and party 4 at 0. A single party would divide by zero, hence the fixed 1.
    resetViewPos(count > 1 ? 1 - float(party) / float(count - 1) : 1);
    // Told directly, so that the name and arrows are right even if the focus didn't move.
    onChosen_(party);
}

void SkipParties::onFocusChanged(Sub::UI::FastScrollHolder::InnerElemData& from,
                                 Sub::UI::FastScrollHolder::InnerElemData& to) {
    HolderBase::onFocusChanged(from, to);
    // The index comes from the page's info, not from its place in the list, which runs the other
    // way.
    onChosen_(infoOf(&to)->index);
}

// --- the window

void SkipPartyWin::fields(engine::Fields& f) {
    f("desc_", desc_);
    f("name_", name_);
    f("resource_", resource_);
    f("parties_", parties_);
    f("previousButton_", previousButton_);
    f("nextButton_", nextButton_);
    f("editButton_", editButton_);
    f("goButton_", goButton_);
    f("closeButton_", closeButton_);
}

void SkipPartyWin::create(TexClusterForImage::ManagerRoot* texManager, int64_t tickets,
                          std::function<void()> onSubmit) {
    // The callback copies its arguments, so it doesn't depend on create() still running when the
    // window gets set up.
    SimpleWindow::create<SkipPartyWin>(FramePageController::WindowRoot(), "FrontierSkipPartyWindow",
                                       {.size = engine::Vector2(640, 610),
                                        .backButtonCallback = SimpleWindow::closing(),
                                        .showCloseButton = false,
                                        .showBodyFrame = false},
                                       [=](SkipPartyWin* window) { window->setup(texManager, tickets, onSubmit); });
}

void SkipPartyWin::setup(TexClusterForImage::ManagerRoot* texManager, int64_t tickets,
                         const std::function<void()>& onSubmit) {
    constexpr base::Hash id = base::hashName("ticket_012_01");
    desc_->setText(base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_SKIPREQUESTWIN_DESC"),
                                CatalogTableAccessor::nameOf(id), tickets));
    resource_->reset(UserStatus::Instance()->getResourceCount(id), tickets, id);
    parties_->setup(texManager, [this](int party) { choose(party); });
    previousButton_->onClick.add([this] { parties_->snapNext(false); }); // pages run against the parties
    nextButton_->onClick.add([this] { parties_->snapPrev(false); });
    // chosen() is read at the click and again when the edit window reports back, since the player
    // may have moved to another party there. Showing the list anew also brings in changed members.
    editButton_->onClick.add([=, this] {
        Common::FullscreenWindow::PartyEditFullWindow::show(
            texManager, Mode::Normal, chosen(), true, engine::whileAlive(*this, [this] { parties_->show(chosen()); }));
    });
    goButton_->setTappedSE(""); // going has a sound of its own
    // With too few tickets the button is disabled, and a tap on it leads to the toast below
    // instead of onSubmit.
    goButton_->setInteractable(resource_->isEnough());
    // onSubmit is handed to close(); the close button hands over nothing, so leaving that way
    // submits nothing.
    goButton_->onClick.add([=, this] { close(onSubmit, false); });
    goButton_->OnClickDisabled.add(
        [] { toast(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_SKIPREQUESTWIN_NOT_ENOUGH")); });
    closeButton_->onClick.add([this] { close(nullptr, false); });
    // Comes last: it calls choose() at once, which needs the list set up and then sets the arrows
    // and the name for the first time.
    parties_->show(chosen());
}

// Of three parties, index 0 hides the previous arrow and index 2 the next one, as 2 + 1 isn't
// below 3. A single party hides both. The name shows the index plus one.
void SkipPartyWin::choose(int party) {
    chosen() = party;
    previousButton_->object()->setActive(party > 0);
    nextButton_->object()->setActive(party + 1 < PartyEditManager::PartySetting().getPartyCount(Mode::Normal));
    name_->setText(base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_SKIPREQUESTWIN_PARTY"), party + 1));
}

}
