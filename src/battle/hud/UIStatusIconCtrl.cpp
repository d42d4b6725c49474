#include "battle/hud/UIStatusIconCtrl.h"
#include "battle/hud/AtlasSettings.h"
#include "battle/hud/Sprites.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "math/CRC32.h"
#include "tables/battle/Battle_Ui_IconTableAccessor.h"

COMPONENT(BattleUI::UIStatusIconCtrl)

namespace BattleUI {

static constexpr float secondsPerPage = 2;

UIStatusIconCtrl::Status::Status(base::Hash key) : hash(key) {
    const auto table = Singleton<Battle_Ui_IconTableAccessor>::Instance();
    id = table->getIcon(key);
    isPositive = table->getIsPositive(key);
    priority = table->getPriority(key);
    iconHash = PMath::CRC32::compute(id);
}

UIStatusIconCtrl::Handle::Handle(UIStatusIconCtrl* ctrl, std::shared_ptr<Status> status)
    : ctrl_(ctrl), status_(std::move(status)) {
    if (!status_) return;
    ++status_->count;
    ctrl_->reposition(true);
}

void UIStatusIconCtrl::Handle::stop() {
    const auto status = std::exchange(status_, nullptr);
    if (status && --status->count <= 0 && ctrl_) ctrl_->reposition(true);
}

void UIStatusIconCtrl::fields(engine::Fields& f) {
    f("atlasSetting_", atlasSetting_);
    f("root_", root_);
    f("isShowPositive_", isShowPositive_);
    f("isShowNegative_", isShowNegative_);
}

void UIStatusIconCtrl::started() {
    initialize();
    reposition(true);
}

void UIStatusIconCtrl::initialize() {
    if (std::exchange(isInitialize_, true)) return;
    if (!atlasSetting_) Diagnostics::Error::warn("**** AtlasSettingが設定されていません!!! ****");
    if (!root_) return Diagnostics::Error::warn("**** SpritesDrawerが設定されていません！ ****");
    for (int i = 0; i < root_->Count(); ++i) root_->setSprite(nullptr, i);
}

std::shared_ptr<UIStatusIconCtrl::Handle> UIStatusIconCtrl::add(base::Hash key) {
    if (key == base::Hash()) return nullptr;
    initialize();
    std::shared_ptr<Status> status;
    for (const auto& shown : statusList_)
        if (shown->hash == key) status = shown;
    if (!status) {
        status = std::make_shared<Status>(key);
        if (status->isPositive ? !isShowPositive_ : !isShowNegative_) return nullptr;
        addStatus(status);
    }
    if (!atlasSetting_ || !atlasSetting_->get(status->iconHash)) {
        removeInActiveStatus();
        Diagnostics::Error::warn("指定アイコンは、専用アイコンではありません。：" + status->id);
        status = nullptr;
    }
    return std::make_shared<Handle>(this, status);
}

void UIStatusIconCtrl::addStatus(std::shared_ptr<Status> status) {
    const auto place = std::find_if(statusList_.begin(), statusList_.end(),
                                    [&](const auto& other) { return other->priority < status->priority; });
    statusList_.insert(place, std::move(status));
}

void UIStatusIconCtrl::removeInActiveStatus() {
    std::erase_if(statusList_, [](const auto& status) { return status->count <= 0; });
}

void UIStatusIconCtrl::clear() {
    statusList_.clear();
    reposition(true);
    time_ = 0;
}

int UIStatusIconCtrl::pages() const { return (Count() + root_->Max() - 1) / std::max(1, root_->Max()); }

void UIStatusIconCtrl::reposition(bool isReset) {
    if (!root_) return;
    if (isReset) {
        lineIndex_ = 0;
        removeInActiveStatus();
    } else if (lineIndex_ >= pages()) {
        lineIndex_ = 0;
    }
    for (int i = 0; i < root_->Max(); ++i) {
        const int at = lineIndex_ * root_->Max() + i;
        root_->setSprite(
            at < Count() && atlasSetting_ ? atlasSetting_->get(statusList_[size_t(at)]->iconHash) : nullptr, i);
    }
}

void UIStatusIconCtrl::eachUpdate() {
    if (!root_ || Count() <= root_->Max()) return;
    time_ += Common::AppTime::DeltaTime();
    if (time_ < secondsPerPage) return;
    time_ = 0;
    ++lineIndex_;
    reposition(false);
}

}
