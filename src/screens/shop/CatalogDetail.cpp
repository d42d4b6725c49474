/*
 * Looks an id up in the catalog table and opens the detail window for its category. show() first
 * offers the item to showArmament(), which takes weapons and equipment, and then sends the rest to
 * the item, material or character window. The caller's callback is passed on to the window that
 * opens, so it runs from there and not from this code.
 */
#include "screens/shop/CatalogDetail.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/shop/ItemWin.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/pages/FramePageController.h"
#include "user/Chara.h"

namespace Common::CatalogDetail {

using Category = CatalogTableAccessor::Category;

// Climbs from the window root for as long as the parent is a RectTransform too, and so ends at the
// outermost one. Null if there is no window root.
engine::RectTransform* topOfWindows() {
    engine::Transform* top = Pages::FramePageController::WindowRoot();
    while (top && top->parent() && top->parent()->object()->rect()) top = top->parent();
    return top ? top->object()->rect() : nullptr;
}

bool showArmament(engine::RectTransform* parent, base::Hash id, std::function<void()> onClose) {
    const auto* line = CatalogTableAccessor::lineOf(id);
    // An unknown id gives false, just like a category that isn't handled here, and onClose isn't
    // called in either case.
    if (!line) return false;
    switch (line->category) {
    case Category::WeaponS:
    case Category::WeaponL:
    case Category::EquipA:
    case Category::EquipL: DetailWin::Armament::Body::create(parent, id, {}, std::move(onClose)); return true;
    default: return false;
    }
}

// As she comes: with one place for an accessory, and nothing in it.
static std::shared_ptr<UserData::Chara> newChara(const Item& item) {
    return std::make_shared<UserData::Chara>(item.id, item.level, 0, 0, 0, base::Hash(), std::vector{base::Hash()},
                                             nullptr, nullptr, nullptr, nullptr, base::Hash());
}

void show(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, const Item& item,
          std::function<void()> onClose) {
    const auto* line = CatalogTableAccessor::lineOf(item.id);
    // onClose is copied here, not moved, because the code below still needs it when showArmament()
    // returns false.
    if (!line || showArmament(parent, item.id, onClose)) return;
    // The parameter is generic so that one lambda fits the close callbacks of both the item and
    // the material window.
    auto told = [onClose](auto*) {
        if (onClose) onClose();
    };
    switch (line->category) {
    case Category::Resource:
    case Category::ExResource:
    case Category::UpgItem:
    case Category::Costume:
    case Category::Accessory:
    case Category::Memoca:
    case Category::Present:
    case Category::ExpPresent:
    case Category::RecycleOpt:
    case Category::Cube:
    case Category::Title:
    case Category::Consume:
    case Category::Event:
    case Category::ExpTicket:
    case Category::Ticket: ItemWin::ItemDetailWindow::create(parent, texMngr, item.id, told); return;
    case Category::Material: ItemWin::MaterialDetailWindow::create(parent, texMngr, item.id, told); return;
    case Category::Character:
        DetailWin::Chara::Body::create(texMngr, parent, newChara(item), true, std::move(onClose));
        return;
    default: Diagnostics::Error::stop("invalid category:" + std::to_string(int(line->category)));
    }
}

}
