#include "screens/missions/MissionRow.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "engine/RectTransform.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Common::MissionWin {

void MissionRow::fields(engine::Fields& f) {
    f("descLbl_", descLbl_);
    f("achieveBgDone_", achieveBgDone_);
    f("progressLbl_", progressLbl_);
    f("progressBase_", progressBase_);
    f("progressBar_", progressBar_);
    f("icon_", icon_);
    f("new_", new_);
    f("clear_", clear_);
    f("amount_", amount_);
    f("remain_", remain_);
}

void MissionRow::show(const std::string& desc, int64_t amount, MissionRewardStatus status) {
    descLbl_->setText(desc);
    amount_->setText(std::to_string(amount));
    if (status < MissionRewardStatus::NotAchieve || status > MissionRewardStatus::Recieved) return;
    icon_->setActive(true);
    achieveBgDone_->setActive(status == MissionRewardStatus::Achive);
    progressBase_->object()->setActive(status != MissionRewardStatus::Recieved);
    clear_->setActive(status != MissionRewardStatus::NotAchieve);
}

void MissionRow::showProgress(float share, int64_t done, int64_t goal) {
    progressBar_->setFillAmount(share);
    progressLbl_->setText(base::format(Configs::getMessageStr("MSN_MSG_PROGRESS"), done, goal));
}

bool isOverResource(base::Hash catId, int64_t amount) {
    const CatalogTableAccessor::Line* line = CatalogTableAccessor::lineOf(catId);
    if (!line || line->category != CatalogTableAccessor::Category::Resource) return false;
    const UserData::Resource& wallet = UserStatus::Instance()->resource;
    return (catId == base::hashName("gold") && wallet.Gold() + amount > wallet.GoldMax()) ||
           (catId == base::hashName("energy") && wallet.Energy() + amount > wallet.EnergyMax());
}

engine::RectTransform* firstFrame() {
    const auto& frames = FullscreenWindow::RootFrame::AllRoots();
    return frames.empty() ? Pages::FramePageController::WindowRoot() : frames.front()->rectTransform();
}

void tellInFrame(const std::string& text, std::function<void()> onOk, bool mayGoBack) {
    Sub::UI::SimpleWindow::SimpleDialog::tell({text, "", firstFrame(), mayGoBack}, std::move(onOk));
}

}
