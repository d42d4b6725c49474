#include "screens/festa/BuildingWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/shop/ItemWin.h"
#include "sound/Player.h"
#include "tables/festa/Festa_FacilityTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "ui/windows/WebViewManager.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies::Street {

COMPONENT(BuildingNeed)
COMPONENT(BuildingWin)

using base::Hash;
using Buildings = Singleton<Festa_FacilityTableAccessor>;

void BuildingNeed::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("button_", button_);
    f("needNum_", needNum_);
    f("amount_", amount_);
    f("normal_", normal_);
    f("short_", short_);
}

void BuildingNeed::setup(Hash id, int64_t need, int64_t have) {
    rscId_ = id;
    if (!icon_->IsInitialized()) {
        icon_->setup(Game::TexManager());
        button_->onClick.add([this] {
            Common::ItemWin::ItemDetailWindow::create(FramePageController::WindowRoot(), Game::TexManager(), rscId_,
                                                      nullptr);
        });
    }
    icon_->load(id);
    needNum_->setValue(double(need));
    amount_->setValue(double(have));
    amount_->setColour(have >= need ? normal_ : short_);
}

void BuildingWin::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("name_", name_);
    f("desc_", desc_);
    f("startAt_", startAt_);
    f("lvTransform_", lvTransform_);
    f("needTransform_", needTransform_);
    f("nowLv_", nowLv_);
    f("nextLv_", nextLv_);
    f("need_", need_);
    f("detailBtn_", detailBtn_);
    f("submitBtn_", submitBtn_);
    f("closeBtn_", closeBtn_);
    f("back_", back_);
}

void BuildingWin::setup(Ways ways) {
    ways_ = std::move(ways);
    back_->setForceDisabled(true);
    closeBtn_->onClick.add(ways_.close);
    submitBtn_->onClick.add(ways_.submit);
    submitBtn_->OnClickDisabled.add([this] {
        const char* reason = status_ == NOT_START        ? "P_QUESTTOP_MSG_FESTOP_NG_REASON_NOW_BUILDING"
                             : status_ == SHORT_PRODUCT  ? "P_QUESTTOP_MSG_FESTOP_NG_REASON_SHORT_PRODUCT"
                             : status_ == SHORT_MATERIAL ? "P_QUESTTOP_MSG_FESTOP_NG_REASON_SHORT_MATERIAL"
                                                         : nullptr;
        if (!reason)
            return Diagnostics::Error::warn("invalid facility status : " + std::to_string(status_.value_or(-1)));
        Common::Toast::tell(reason);
    });
    detailBtn_->onClick.add([this] {
        WebView::Manager::create("/web/festa/top?festa_id=" + fesId_ + "&facility_number=" + std::to_string(slot_ + 1),
                                 Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_BUILDING_REWARD"), nullptr);
    });
}

void BuildingWin::show(const std::string& fesId, int slot, const Facility& facility) {
    if (std::exchange(visible_, true)) anim_->setTrigger("ReVisible");
    anim_->setFlag("Visible", true);
    back_->setForceDisabled(false);
    fesId_ = fesId;
    slot_ = slot;
    status_ = facility.InvestStatus();

    const Hash id = StrId::cnv(facility.FacilityId());
    const auto table = Buildings::Instance();
    const bool isMax = status_ == ALREADY_MAX, isSite = status_ == NOT_START;
    name_->setText(Configs::getMessageStr(table->getName(id)));
    desc_->setText(Configs::getMessageStr(table->getDesc(id)));
    nowLv_->setValue(table->getLevel(id));
    nextLv_->setValue(table->getLevel(id) + 1);
    const bool hasNext = table->getNeedResourceIds(id).Count() > 0;
    lvTransform_->object()->setActive(!isMax && (hasNext || !isSite));
    needTransform_->object()->setActive(!isMax && !isSite);
    rectTransform()->setHeight(isMax ? baseH_ - lvTransform_->size().y - needTransform_->size().y : baseH_);
    startAt_->object()->setActive(isSite);
    const base::DateTime at = Timer::Statics::uts2JPTime(facility.ReleaseTime());
    startAt_->setText(base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_BUILDING_START_AT"), at.month(),
                                   at.day(), at.hour(), at.minute()));
    showNeeds(id);
    submitBtn_->setInteractable(status_ == INVESTABLE);
}

void BuildingWin::showNeeds(Hash id) {
    const auto ids = Buildings::Instance()->getNeedResourceIds(id).toArray();
    const auto amounts = Buildings::Instance()->getNeedResourceAmounts(id).toArray();
    for (size_t i = 0; i < need_.size(); ++i) {
        const bool isThere = i < ids.size() && i < amounts.size();
        need_[i]->object()->setActive(isThere);
        if (isThere) need_[i]->setup(ids[i], amounts[i], UserStatus::Instance()->festaResources.getAmount(ids[i]));
    }
}

void BuildingWin::hide() {
    if (!std::exchange(visible_, false)) return;
    anim_->setFlag("Visible", false);
    back_->setForceDisabled(true);
}

void BuildingWin::eachUpdate() {
    if (!visible_ || !back_->IsEscapeKeyTapped(false)) return;
    Sound::Player::playSE("button_negative");
    ways_.close();
}

}
