/*
 * Opens a window that lists the keys a player has on a map. KeyWin::create sets up the window and
 * gives the amounts to KeyList, which makes a KeyLine for each colour owned; KeyRow then writes a
 * line's name and amount into its labels.
 */
#include "screens/frontier/KeyWin.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "screens/frontier/Shared.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(KeyRow)
COMPONENT(KeyList)
COMPONENT(KeyWin)

using Common::PageLayout::BaseHolders::HoldingModeType, Common::PageLayout::BaseHolders::SlidableDirectionType;
using Sub::UI::SimpleWindow::SimpleWindow;

KeyLine::KeyLine(base::Hash map, int key, int64_t amount) : amount(amount) {
    const auto maps = Singleton<Frontier_MapTableAccessor>::Instance();
    // The table gives the key of a message, which is turned into the text to display here.
    name = Configs::getMessageStr(maps->getKeyName(map, key));
    picture = maps->getKeyIcon(map, key);
}

void KeyRow::fields(engine::Fields& f) {
    // The base class has fields of its own, which would be lost without this call.
    Elem::fields(f);
    f("text_", text_);
    f("amount_", amount_);
}

void KeyRow::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    // The base takes the entry first; the texts below are read through Info() after that.
    Elem::reset(parent, entry);
    text_->setText(Info()->name);
    amount_->setText(base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_HEXKEY_AMOUNT"), Info()->amount));
}

void KeyList::show(base::Hash map, const std::vector<int64_t>& keys) {
    setupCore({.texMngr = Game::TexManager(),
               .elementPrefab = row_,
               .holdingMode = HoldingModeType::NoChange,
               .slidableDirection = SlidableDirectionType::BothUpDown});
    // The index is the key's number, so it must be kept when colours are skipped: amounts 0, 3, 1
    // give two lines, for keys 1 and 2.
    for (size_t key = 0; key < keys.size(); key++)
        if (keys[key] > 0) pushBack(std::make_shared<KeyLine>(map, int(key), keys[key]));
    resetViewPos(0);
}

void KeyWin::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
}

void KeyWin::create(base::Hash map, std::vector<int64_t> keys) {
    SimpleWindow::create<KeyWin>(FramePageController::WindowRoot(), "HexKeyWindow",
                                 {.size = engine::Vector2(640, 540),
                                  .backButtonCallback = SimpleWindow::closing(),
                                  .showCloseButton = false,
                                  .showBodyFrame = false},
                                 [map, keys = std::move(keys)](KeyWin* window) {
                                     window->holder_->show(map, keys);
                                     // The window's built-in close button is turned off above, so
                                     // this one takes its place.
                                     window->closeBtn_->onClick.add([window] { window->close(nullptr, false); });
                                 });
}

}
