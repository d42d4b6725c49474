/*
 * Opens three small windows with the details of an owned item, a material or a reward, all with
 * the size and frame settings from options(). Each create() makes a SimpleWindow, and its setup
 * callback lets DetailBase::show() fill in the icon, name, description and close button. The
 * callback then adds what is special to its kind: the amount owned, the place, or the amount of
 * the reward. An id unknown to the catalogue opens no item window, while the other two windows
 * leave name and description empty.
 */
#include "screens/shop/ItemWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Item_MaterialTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::ItemWin {

COMPONENT(ItemDetailWindow)
COMPONENT(MaterialDetailWindow)
COMPONENT(RewardItemDetailWindow)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Sub::UI::SimpleWindow::SimpleWindow;
using Sub::UI::SimpleWindow::WindowOptions;

// The window's own close button is switched off because DetailBase::show() wires one in the body.
// What the back button does is left to the caller, since the item window needs more than plain
// closing.
static WindowOptions options(SimpleWindow::Callback onBack) {
    return {.size = engine::Vector2{694, 578},
            .backButtonCallback = std::move(onBack),
            .showCloseButton = false,
            .showBodyFrame = false};
}

void DetailBase::fields(engine::Fields& f) {
    f("closeButton_", closeButton_);
    f("icon_", icon_);
    f("name_", name_);
    f("detail_", detail_);
}

// Meant to be called once per window, as each call adds another handler to the close button.
void DetailBase::show(TexClusterForImage::ManagerRoot* texMngr, Hash catId, std::function<void()> onClose) {
    const auto* line = CatalogTableAccessor::lineOf(catId);
    icon_->setup(texMngr);
    icon_->load(catId);
    // The line holds message keys and not finished texts, so both name and description go through
    // Configs.
    name_->setText(line ? Configs::getMessageStr(line->getName()) : "");
    detail_->setText(line ? Configs::getMessageStr(line->getDesc()) : "");
    // onClose runs first, while the body still exists, because the callers pass the body on to
    // their own callback. close() then gets no callback, so that it doesn't run a second time.
    closeButton_->onClick.add([this, onClose] {
        if (onClose) onClose();
        close(nullptr, false);
    });
}

// --- an item

void ItemDetailWindow::fields(engine::Fields& f) {
    // This override replaces the one of the base, so the shared fields are reached only through
    // this call.
    DetailBase::fields(f);
    f("title_", title_);
    f("amount_", amount_);
}

// An empty result means that no amount is to be shown, which differs from owning 0. A category not
// named here is looked up in itemList, so a new one whose things are kept elsewhere needs its own
// case.
static std::optional<int64_t> ownedAmount(const CatalogTableAccessor::Line& line) {
    const auto status = UserStatus::Instance();
    switch (line.category) {
    case Category::Costume:
    case Category::Accessory:
    case Category::Memoca:
    case Category::Title:
    case Category::FestaRsc: return {};
    case Category::Consume:
        // Each entry of the list counts as one piece: three entries with this id give 3, and none
        // gives 0, which is still shown.
        return std::ranges::count_if(status->consumeList, [&](const auto& each) { return each.id == line.id; });
    case Category::Resource:
    case Category::ExResource:
    case Category::ExpTicket:
    case Category::FestaPt:
        // A negative count is treated as no amount and hides the line; 0 is shown.
        if (const int64_t count = status->getResourceCount(line.id); count >= 0) return count;
        return {};
    default: return status->itemList.getAmount(line.id);
    }
}

void ItemDetailWindow::create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, Hash catId,
                              OnClose onClose) {
    const auto* line = CatalogTableAccessor::lineOf(catId);
    // Nothing is opened for an unknown id, and onClose is not called either.
    if (!line) return;
    // For the back button, onClose is passed through close() and gets the body from the window it
    // is handed. The cast holds because this closure is only given to a window created with an
    // ItemDetailWindow as its body.
    auto back = [onClose](SimpleWindow* window) {
        window->close(false, [onClose](SimpleWindow* closed) {
            if (onClose) onClose(static_cast<ItemDetailWindow*>(closed->Body()));
        });
    };
    // The table line is copied into the closure, which therefore doesn't keep the pointer from the
    // lookup.
    SimpleWindow::create<ItemDetailWindow>(
        parent, "ItemDetailWindow", options(back), [=, line = *line](ItemDetailWindow* body) {
            body->title_->setText(Configs::getMessageStr(line.category == Category::Memoca
                                                             ? "ITEM_WINDOW_MSG_DETAIL_TITLE_CUSTOM"
                                                             : "ITEM_WINDOW_MSG_DETAIL_TITLE"));
            body->show(texMngr, line.id, [=] {
                if (onClose) onClose(body);
            });
            const std::optional<int64_t> amount = ownedAmount(line);
            // The object is switched both ways, so the line disappears for a costume, for example,
            // and no text is set for it.
            body->amount_->object()->setActive(amount.has_value());
            if (amount) body->amount_->setText(base::format(Configs::getMessageStr("ITEM_WINDOW_MSG_AMOUNT"), *amount));
        });
}

// --- a material

void MaterialDetailWindow::fields(engine::Fields& f) {
    DetailBase::fields(f);
    f("placeList_", placeList_);
}

void MaterialDetailWindow::create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, Hash catId,
                                  OnClose onClose) {
    // onClose isn't given to closing(), so here it runs by the close button and not by the back
    // button.
    SimpleWindow::create<MaterialDetailWindow>(
        parent, "MaterialDetailWindow", options(SimpleWindow::closing()), [=](MaterialDetailWindow* body) {
            body->show(texMngr, catId, [=] {
                if (onClose) onClose(body);
            });
            // The table names the place by a message key, which is why it is looked up again in
            // Configs.
            body->placeList_->setText(
                Configs::getMessageStr(Singleton<Item_MaterialTableAccessor>::Instance()->getPlace(catId)));
        });
}

// --- a reward

void RewardItemDetailWindow::fields(engine::Fields& f) {
    DetailBase::fields(f);
    f("title_", title_);
    f("amount_", amount_);
}

SimpleWindow* RewardItemDetailWindow::create(engine::RectTransform* parent, Hash catId, const std::string& titleKey,
                                             int amount, OnClose onClose) {
    // The window is returned, so that the caller can go on working with it. The amount is the
    // caller's and isn't compared with what the player owns.
    return SimpleWindow::create<RewardItemDetailWindow>(
        parent, "RewardDetailWindow", options(SimpleWindow::closing()), [=](RewardItemDetailWindow* body) {
            body->title_->setText(Configs::getMessageStr(titleKey));
            body->show(Game::TexManager(), catId, [=] {
                if (onClose) onClose(body);
            });
            body->amount_->setText(base::format(Configs::getMessageStr("DETAILWIN_MSG_REWARD_AMOUNT"), amount));
        });
}

}
