#include "screens/home/profile/ActressTitleWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "engine/animation/Animator.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/detail/TitleDetailWin.h"
#include "tables/characters/ActressTableAccessor.h"
#include "tables/characters/Actress_Point_RewardTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::ActressTitleWin {

COMPONENT(Elem)
COMPONENT(ScrollHolder)
COMPONENT(TitleHolder)
COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
using namespace Common::PageLayout::BaseHolders;

// --- a title

void ElemInfo::showDetail() const {
    if (isAchieve) return Common::DetailWin::Title::Body::create(FramePageController::WindowRoot(), tId, nullptr);
    Common::Toast::tell("TTL_MSG_TOAST_TITLE_NOT_GET");
}

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("modeLbl_", modeLbl_);
    f("conditionValue_", conditionValue_);
    f("titleIcon_", titleIcon_);
    f("achieveBgYet_", achieveBgYet_);
    f("achieveBgDone_", achieveBgDone_);
    f("icon_", icon_);
}

void Elem::firstInitialize(SlidableDirectionType slidableDirection, TexManager* texMngr) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    icon_->setup(texMngr);
    titleIcon_->setup(texMngr);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& entry) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    const ElemInfo& info = *Info();
    modeLbl_->setText(
        Configs::getMessageStr(info.mode == ViewMode::Fan ? "P_HOME_MSG_TW_LBL_FAN" : "P_HOME_MSG_TW_LBL_TRUST"));
    conditionValue_->setValue(info.conditionValue);
    achieveBgYet_->setActive(!info.isAchieve);
    achieveBgDone_->setActive(info.isAchieve);
    const std::string image = Singleton<Title_BaseTableAccessor>::Instance()->getImage(info.tId);
    info.isAchieve ? titleIcon_->load(image, image) : titleIcon_->forceRelease();
    icon_->load(info.tId);
    if (!icon_->Body) return;
    icon_->Body->isSelected = info.isAchieve;
    icon_->Body->isValid = !info.isAchieve;
}

// --- the lists

void ScrollHolder::setup(TexManager* texMngr, std::function<void(const Info&)> onTapped) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .holdingMode = HoldingModeType::Select,
               .onShortTapped = std::move(onTapped)});
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param, InnerElemData* elem) {
    if (!elem || !param.isCompHoldFirst) return ScrollHolderSingle::onHolding(param, elem);
    const Info info = infoOf(elem);
    haltControl();
    info->showDetail();
}

void TitleHolder::fields(engine::Fields& f) {
    InPageBlockBase::fields(f);
    f("scrollHolder_", scrollHolder_);
    f("value_", value_);
    f("valueSlideAnim_", valueSlideAnim_, "Panel");
}

void TitleHolder::setup(TexManager* texMngr, int points, std::function<void(const Info&)> onTapped) {
    scrollHolder_->setup(texMngr, std::move(onTapped));
    value_->setValue(points);
}

void TitleHolder::show(bool isImmediate, bool fadeDirSign) {
    showCore(isImmediate, fadeDirSign, 0);
    transform()->setLast();
    valueSlideAnim_->transform()->setLast();
    valueSlideAnim_->setFlag("Visible", true);
}

void TitleHolder::hide(bool isImmediate, bool fadeDirSign) {
    InPageBlockBase::hide(isImmediate, fadeDirSign);
    valueSlideAnim_->setFlag("Visible", false);
}

// --- the window

void Body::fields(engine::Fields& f) {
    f("actressName_", actressName_);
    f("actressIcon_", actressIcon_);
    f("tabBtn_", tabBtn_);
    f("holder_", holder_, 2);
    f("close_", close_);
}

void Body::create(TexMngr* texMngr, Hash actId, OnClose onClose) {
    const auto leave = [onClose](SimpleWindow* window) {
        Game::gcCollect();
        window->close();
        if (onClose) onClose(dynamic_cast<Body*>(window->Body()));
    };
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "ActressTitleWindow",
                               {.size = engine::Vector2(700, 952),
                                .backButtonCallback = leave,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, actId, onClose); });
}

static bool ownsTitle(Hash title) {
    return std::ranges::any_of(UserStatus::Instance()->titleList,
                               [title](const UserData::Title& owned) { return owned.id == title; });
}

void Body::setup(TexMngr* texMngr, Hash actId, const OnClose& onClose) {
    const auto table = Singleton<ActressTableAccessor>::Instance();
    actressName_->setText(Configs::getMessageStr(table->getName(actId)));
    actressIcon_->setup(texMngr);
    actressIcon_->load(table->getMiniIcon(actId), table->getMiniIcon(actId));
    const auto* owned = UserStatus::Instance()->actressList.find(actId);
    const int64_t points[] = {owned ? (*owned)->LP() : 0, owned ? (*owned)->AP() : 0};
    for (size_t i = 0; i < std::min<size_t>(holder_.size(), 2); ++i)
        holder_[i]->setup(texMngr, int(points[i]), [](const TitleHolder::Info& info) { info->showDetail(); });

    const auto& rewards = *Singleton<Actress_Point_RewardTableAccessor>::Instance();
    for (const Hash row : rewards.HashKeys()) {
        const int type = rewards.getPointType(row);
        const auto titles = rewards.getCatalogIds(row);
        if (Hash(rewards.getActressId(row)) != actId || type > 1 || titles.Count() == 0) continue;
        if (CatalogTableAccessor::categoryOf(Hash(titles[0])) != CatalogTableAccessor::Category::Title)
            continue; // gems
        const auto info = std::make_shared<ElemInfo>();
        info->tId = Hash(titles[0]);
        info->mode = type == 1 ? ViewMode::Trust : ViewMode::Fan;
        info->conditionValue = int(rewards.getTargetValue(row));
        info->isAchieve = points[size_t(info->mode)] >= info->conditionValue && ownsTitle(info->tId);
        if (size_t(info->mode) < holder_.size()) holder_[size_t(info->mode)]->push(info);
    }
    tabChanged(-1, 0);
    tabBtn_->onChanged = [this](int before, int after) { tabChanged(before, after); };
    close_->onClick.add([this, onClose] {
        Game::gcCollect();
        close();
        if (onClose) onClose(this);
    });
}

void Body::tabChanged(int before, int after) {
    mode_ = ViewMode(after);
    for (int i = 0; i < int(holder_.size()); ++i)
        i == after ? holder_[size_t(i)]->show(before < 0, before < after)
                   : holder_[size_t(i)]->hide(before < 0, before < after);
}

}
