/*
 * Runs two small windows of the exchange shop: one asks how many times to take an offer, the other
 * whose items to show. Each create opens a SimpleWindow and passes its arguments on to setup,
 * which fills the fields and connects the buttons. The result goes back through callbacks, and
 * neither window exchanges or filters anything itself. The count is polled in eachUpdate, whereas
 * a filter choice is reported at the tap.
 */
#include "screens/shop/exchange/ExchangeWins.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Common::ItemShop::CatalogList {

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

// --- how many times

namespace BulkWin {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("itemIcon_", itemIcon_);
    f("itemName_", itemName_);
    count_.fields(f);
    f("exchangeNum_", exchangeNum_);
    f("resourceIcon_", resourceIcon_);
    f("needValue", needValue_);
    f("haveNum_", haveNum_);
    f("limitedMsgRoot_", limitedMsgRoot_);
    f("limitedMsg_", limitedMsg_);
    f("cancelBtn_", cancelBtn_);
    f("submitBtn_", submitBtn_);
}

void Body::create(engine::RectTransform* parent, TexClusterForImage::ManagerRoot* texMngr, int64_t most,
                  const Offer& offer, OnSubmit onSubmit) {
    SimpleWindow::create<Body>(parent, "BulkWindow",
                               {.size = engine::Vector2{678, 650},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, most, offer, onSubmit); });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, int64_t most, const Offer& offer, OnSubmit onSubmit) {
    count_.setup(most);
    // Cost of taking the offer once; eachUpdate multiplies it by the count.
    effect_ = offer.costAmount;
    const Hash item = StrId::cnv(offer.catalogId), cost = StrId::cnv(offer.materialId);
    itemIcon_->setup(texMngr);
    itemIcon_->load(item);
    itemName_->setText(CatalogTableAccessor::nameOf(item) + Configs::getMessageStr("ITEM_SHOP_MSG_AMOUNT_LBL") +
                       std::to_string(offer.amount));
    resourceIcon_->reset(cost);
    haveNum_->setValue(double(UserStatus::Instance()->getResourceCount(cost)));
    limitedMsg_->setText(base::format(Configs::getMessageStr("ITEM_SHOP_MSG_LIMITED_MSG"), offer.remainCount));
    // The notice needs both a real limit, with remainCount not negative, and a limit type other
    // than 1.
    limitedMsgRoot_->setActive(offer.remainCount >= 0 && offer.limitType != 1);
    cancelBtn_->onClick.add([this] { close(); });
    submitBtn_->onClick.add([this, onSubmit] {
        // The count is read at the tap, before close, so it is the value chosen last. Cancelling
        // closes without calling onSubmit.
        if (onSubmit) onSubmit(count_.value());
        close();
    });
}

void Body::eachUpdate() {
    // Nothing is updated while the window has no Parent.
    if (!Parent()) return;
    exchangeNum_->setValue(count_.value());
    // A cost of 30 taken 4 times shows 120. The product is formed as a double, so a large cost and
    // count can't overflow an integer.
    needValue_->setValue(double(effect_) * count_.value());
    // Runs after the numbers are written, so a change made in this step appears with the next
    // update.
    count_.update();
}

}

// --- whose things

namespace FilterWin {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("charaHolder_", charaHolder_);
    f("closeBtn_", closeBtn_);
    f("resetBtn_", resetBtn_);
}

void Body::create(TexClusterForImage::ManagerRoot* texMngr, engine::RectTransform* parent, const Choice& choice) {
    // A null parent falls back to the common window root; Root::openFilter passes null when there
    // is no fullscreen frame.
    SimpleWindow::create<Body>(parent ? parent : Pages::FramePageController::WindowRoot(), "ShopFilterWindow",
                               {.size = engine::Vector2{661, 310},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, choice); });
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, const Choice& choice) {
    // One tap is the whole choice: it submits the id at once and closes the window, with no
    // separate confirmation. Tapping the current entry flips its mark but still submits the same
    // id, so only the reset button removes a filter.
    charaHolder_->setup(texMngr, [this, choice](const std::shared_ptr<CatalogHolder::ElemInfo>& info) {
        info->isSelected = !info->isSelected;
        ::Sound::Player::playSE("button_positive");
        if (choice.onSubmit) choice.onSubmit(info->id);
        close(nullptr, false);
    });
    for (Hash id : choice.candidates) {
        auto info = std::make_shared<CatalogHolder::ElemInfo>(id);
        // Marks the filter in force; with an empty current id no real candidate is marked.
        info->isSelected = id == choice.current;
        charaHolder_->push(info);
    }
    // Leaves the filter as it was, since neither callback is called.
    closeBtn_->onClick.add([this] {
        Game::gcCollect();
        close();
    });
    resetBtn_->onClick.add([this, choice] {
        // The list is rebuilt without a filter before this window closes.
        if (choice.onReset) choice.onReset();
        Game::gcCollect();
        close();
    });
}

}

}
