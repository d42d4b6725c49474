#include "screens/missions/login/EventLoginRewardWin.h"
#include "app/Configs.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/shop/CatalogDetail.h"
#include "screens/shop/ItemWin.h"
#include "sound/Player.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/UITextEx.h"

namespace Common::LoginBonusWin {

COMPONENT(RewardWin)

using Pages::FramePageController;
using Sub::UI::SimpleWindow::SimpleWindow;

void RewardWin::fields(engine::Fields& f) {
    f("pointerInsideChecker_", pointerInsideChecker_);
    f("iconRoot_", iconRoot_);
    f("name_", name_);
    f("amount_", amount_);
    f("closeBtn_", closeBtn_);
    f("iconBtn_", iconBtn_);
}

void RewardWin::create(TexClusterForImage::ManagerRoot* texMngr, const Rewards& rewards,
                       std::function<void()> onClose) {
    SimpleWindow::create<RewardWin>(FramePageController::WindowRoot(), "EventLoginRewardWin",
                                    {.size = engine::Vector2{678, 694.4f},
                                     .backButtonCallback = SimpleWindow::closing(onClose),
                                     .showCloseButton = false,
                                     .showBodyFrame = false},
                                    [=](RewardWin* body) { body->setup(texMngr, rewards, onClose); });
}

void RewardWin::setup(TexClusterForImage::ManagerRoot* texMngr, const Rewards& rewards, std::function<void()> onClose) {
    if (rewards.empty()) return;
    reward_ = rewards[0];
    const base::Hash id = StrId::cnv(reward_.CatalogId());
    icon_ = CatalogIcon::Root::create(texMngr, iconRoot_);
    if (icon_) icon_->load(id);
    name_->setText(CatalogTableAccessor::nameOf(id));
    amount_->setTargetValue(reward_.Amount(), true);
    closeBtn_->onClick.add([this, onClose] { close(onClose, false); });
    confirmBy(closeBtn_);
}

void RewardWin::eachUpdate() {
    if (!reward_) return;
    if (icon_) icon_->update(Timer::Statics::fixedDeltaT(2, false));
    fInput_.update(pointerInsideChecker_->IsPointerInside());
    if (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) {
        Sound::Player::playSE("button_positive");
        openDetail();
    } else if (fInput_.IsLastDragged && fInput_.LastDraggedParam.isCompHoldFirst) {
        openDetail();
    }
}

void RewardWin::openDetail() {
    fInput_.reset();
    const base::Hash id = StrId::cnv(reward_.CatalogId());
    engine::RectTransform* parent = FramePageController::WindowRoot();
    if (!CatalogDetail::showArmament(parent, id))
        ItemWin::RewardItemDetailWindow::create(parent, id, "ITEM_WINDOW_MSG_DETAIL_TITLE", int(reward_.Amount()),
                                                nullptr);
    iconBtn_->object()->setActive(false); // it is no longer pressed
    iconBtn_->object()->setActive(true);
}

}
