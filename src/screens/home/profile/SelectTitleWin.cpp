#include "screens/home/profile/SelectTitleWin.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/catalog/ElemInfo.h"
#include "screens/catalog/SortFilterWin.h"
#include "screens/catalog/detail/TitleDetailWin.h"
#include "sound/Player.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::CfgMenu::SelectTitleWin {

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
namespace Sort = Common::SortFilterWin;

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

using Sub::UI::PlaceableScrollHolder::HoldingModeType;

ElemInfo::ElemInfo(Hash id)
    : id(id),
      catalogElemInfo(std::make_shared<Common::CatalogHolder::ElemInfo>(id)),
      spriteName_(Singleton<Title_BaseTableAccessor>::Instance()->getImage(id)) {}

void ElemInfo::showDetail(std::function<void(Hash)> onDecide) const {
    Common::DetailWin::Title::Body::create(FramePageController::WindowRoot(), id, std::move(onDecide));
}

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("newMark_", newMark_);
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& info) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, info);
    if (newMark_) newMark_->setActive(Info()->isNew);
}

void ScrollHolder::setup(Common::PageLayout::BaseHolders::TexManager* texMngr,
                         std::function<void(const Info&)> onTapped, std::function<void(const Info&)> onHeld) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .holdingMode = HoldingModeType::Select,
               .onShortTapped = std::move(onTapped)});
    onHeld_ = std::move(onHeld);
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                             Common::PageLayout::BaseHolders::InnerElemData* elem) {
    if (!elem || !param.isCompHoldFirst) return ScrollHolderSingle::onHolding(param, elem);
    const Info info = infoOf(elem);
    haltControl();
    onHeld_(info);
}

}

void Body::fields(engine::Fields& f) {
    f("submitBtn_", submitBtn_);
    f("cancelBtn_", cancelBtn_);
    f("holder_", holder_);
    f("sort_", sort_);
    f("sortAscDsc_", sortAscDsc_);
}

void Body::create(TexMngr* texMngr, OnTitle onSubmit, OnTitle changeTitle) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "Config_TopMenu_SelTtlWin",
                               {.size = engine::Vector2(678.5f, 1093.7f),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, onSubmit, changeTitle); });
}

void Body::setup(TexMngr* texManager, const OnTitle& onSubmit, OnTitle changeTitle) {
    titleId_ = UserStatus::Instance()->userData.Title();
    changeTitle_ = std::move(changeTitle);
    setSortLabel();
    sort_->onClick.add([this, texManager] { openSort(texManager); });
    holder_->setup(
        texManager,
        [this](const Info& info) {
            ::Sound::Player::playSE("button_positive");
            selectInfo(info);
        },
        [this](const Info& info) { showDetail(info); });
    const Sort::SaveData saved = getSortSaveData();
    if (saved.filterSetting) saved.filterSetting->resetSelection(); // what was hidden the last time is seen again
    saved.save();
    setHolder(false);
    submitBtn_->onClick.add([this, onSubmit] {
        if (titleId_ != UserStatus::Instance()->userData.Title()) onSubmit(titleId_);
        close(nullptr, false);
    });
    cancelBtn_->onClick.add([this] { close(nullptr, false); });
    confirmBy(submitBtn_);
}

void Body::destroyed() {
    lastSelectedElemInfo_ = nullptr;
    changeTitle_ = nullptr;
}

// --- the list

Sort::SaveData Body::getSortSaveData() const {
    return {SORT_SAVE_NAME, sortList_.createFilterSetting("SORT_TITLELIST"),
            sortList_.createSortSetting("SORT_TITLELIST")};
}

void Body::setHolder(bool useFilter) {
    const Sort::SaveData saved = getSortSaveData();
    const Hash marked = lastSelectedElemInfo_ ? lastSelectedElemInfo_->id : titleId_;
    std::vector<std::shared_ptr<Common::CatalogHolder::ElemInfo>> order;
    std::map<const void*, Info> entries;
    for (const UserData::Title& title : UserStatus::Instance()->titleList) {
        const auto info = std::make_shared<Holder::ElemInfo>(title.id);
        info->isSelected = title.id == marked || title.id == titleId_;
        if (info->isSelected) lastSelectedElemInfo_ = info;
        if (useFilter && saved.filterSetting && !saved.filterSetting->filterCore(*info->catalogElemInfo)) continue;
        order.push_back(info->catalogElemInfo);
        entries.emplace(info->catalogElemInfo.get(), info);
    }
    sortList_.sort(order, *saved.sortSetting);
    for (const auto& each : order) holder_->pushBack(entries.at(each.get()));
}

void Body::setSortLabel() {
    const Sort::SaveData saved = getSortSaveData();
    sort_->setLabel(Configs::getMessageStr(sortList_.getOrderLabel(saved.sortSetting->currentOrder)));
    sortAscDsc_->setText(saved.sortSetting->directionLabel());
}

void Body::openSort(TexMngr* texManager) {
    const auto sorted = engine::whileAlive(*this, [this] {
        holder_->removeAll();
        holder_->resetViewPos(0);
        setHolder(true);
        setSortLabel();
    });
    Sort::Body::create(FramePageController::WindowRoot(), texManager, getSortSaveData(), sorted);
}

void Body::selectInfo(const Info& info) {
    if (lastSelectedElemInfo_) lastSelectedElemInfo_->isSelected = false;
    lastSelectedElemInfo_ = info;
    info->isSelected = true;
    titleId_ = info->id;
}

void Body::showDetail(const Info& info) {
    info->showDetail(engine::whileAlive(*this, [this, info](Hash title) {
        selectInfo(info);
        if (changeTitle_) changeTitle_(title);
    }));
}

}
