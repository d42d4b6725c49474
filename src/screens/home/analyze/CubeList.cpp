/*
 * Draws the marks on the rows of the cube list and opens the two dialogs that go with it, one on a
 * single cube and one before the sale. A row isn't told when its cube is laid down or taken back:
 * update() compares the cube's state with what was last drawn, and show() redraws and notes the
 * new state. The sale's dialog sells nothing itself and only hands its callback on.
 */
#include "screens/home/analyze/CubeList.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Image.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::AnalyzeWin {

COMPONENT(CubeInfoWindow)

using base::Hash;
using Category = CatalogTableAccessor::Category;
using Diagnostics::Error;
using Sub::UI::SimpleWindow::SimpleWindow;

// --- the list

namespace ScrollHolder {

COMPONENT(ScrollHolder)
COMPONENT(ElemAttachment)

static engine::RectTransform* outermost() {
    // The climb ends below the first parent without a rect. A null window root comes back as null.
    engine::RectTransform* root = FramePageController::WindowRoot();
    while (root && root->parent() && root->parent()->object()->rect()) root = root->parent()->object()->rect();
    return root;
}

void ScrollHolder::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                             Common::PageLayout::BaseHolders::InnerElemData* elem) {
    // Only the event flagged isCompHoldFirst opens the details; the others, and a hold without an
    // element, go to the base class.
    if (!elem || !param.isCompHoldFirst) return ScrollHolder_Old::onHolding(param, elem);
    const Info info = infoOf(elem);
    haltControl();
    // AnalyzeWindow puts only cubes into this list, so another category means that it was filled
    // wrongly.
    if (info->category != Category::Cube) return Error::stop("cube以外は存在しないはず");
    CubeInfoWindow::create(outermost(), info->id, "ITEM_WINDOW_MSG_DETAIL_TITLE", Category::Cube, nullptr);
}

void ElemAttachment::fields(engine::Fields& f) {
    f("normalDealerFrame_", normalDealerFrame_);
    f("normalDealerNum_", normalDealerNum_);
    f("normalSelector_", normalSelector_);
    f("detailDealerFrame_", detailDealerFrame_);
    f("detailDealerNum_", detailDealerNum_);
    f("detailSelector_", detailSelector_);
    f("dealerSprite_", dealerSprite_);
}

// -1 stands both for a cube without a dealer and for an entry that isn't an ElemInfo; show()
// treats them alike.
static int numOf(const ElemAttachment::Info& info) {
    const auto cube = std::dynamic_pointer_cast<ElemInfo>(info);
    return cube ? cube->Num() : -1;
}

// show() reads info_ without a null test, so the base class has to take the new entry first.
void ElemAttachment::reset(Common::CatalogHolder::Elem* parent, const Info& info) {
    Common::CatalogHolder::ElemAttachment::reset(parent, info);
    show(mode_);
}

void ElemAttachment::update(float, ShowMode mode) {
    // Laying a marked cube at dealer 2 turns Num() from -1 to 2 while num_ is still -1, so the row
    // is redrawn. Equal values end it without touching the display.
    if (info_ && (mode != mode_ || info_->isSelected != lastSelected_ || numOf(info_) != num_)) show(mode);
}

void ElemAttachment::refreshShowMode(ShowMode mode) {
    if (info_) show(mode);
}

// At most one of the four marks is on: the frame with the dealer's number for a selected cube at a
// dealer, the selector for a selected one without. A cube that isn't selected gets neither, even
// if it has a number.
void ElemAttachment::show(ShowMode mode) {
    mode_ = mode;
    lastSelected_ = info_->isSelected;
    num_ = numOf(info_);
    const bool isDetail = mode == ShowMode::Detail, isPlaced = lastSelected_ && num_ >= 0;
    normalDealerFrame_->setActive(!isDetail && isPlaced);
    normalSelector_->setActive(!isDetail && lastSelected_ && !isPlaced);
    detailDealerFrame_->setActive(isDetail && isPlaced);
    detailSelector_->setActive(isDetail && lastSelected_ && !isPlaced);
    // A number without a sprite leaves the picture as it was instead of reading past the end.
    if (isPlaced && size_t(num_) < dealerSprite_.size())
        (isDetail ? detailDealerNum_ : normalDealerNum_)->setSprite(dealerSprite_[size_t(num_)]);
    if (lastSelected_) object()->rect()->setAnchoredPosition({0, isDetail && isPlaced ? -6.5f : 0});
    if (!isDetail) return;
    // The frame is moved after the selector, so it ends up last among the siblings.
    detailSelector_->transform()->setLast();
    detailDealerFrame_->transform()->setLast();
}

}

// --- one cube

void CubeInfoWindow::fields(engine::Fields& f) {
    f("closeButton_", closeButton_);
    f("title_", title_);
    f("icon_", icon_);
    f("name_", name_);
    f("detail_", detail_);
}

// The lambda holds copies, so the arguments needn't outlive this call.
void CubeInfoWindow::create(engine::RectTransform* parent, Hash id, const std::string& titleId, Category category,
                            OnClose onClose) {
    SimpleWindow::create<CubeInfoWindow>(parent, "CubeInfoWindow",
                                         {.size = engine::Vector2(694, 578),
                                          .backButtonCallback = SimpleWindow::closing(),
                                          .showCloseButton = false,
                                          .showBodyFrame = false},
                                         [=](CubeInfoWindow* body) { body->setup(id, titleId, category, onClose); });
}

void CubeInfoWindow::setup(Hash id, const std::string& titleId, Category category, const OnClose& onClose) {
    title_->setText(Configs::getMessageStr(titleId));
    icon_->setup(Game::TexManager());
    icon_->load(id);
    // An id without a catalog line keeps the texts of the layout.
    if (const auto* line = CatalogTableAccessor::lineOf(id)) {
        name_->setText(Configs::getMessageStr(line->getName()));
        detail_->setText(Configs::getMessageStr(line->getDesc()));
    }
    // The category serves only for this check; what is shown depends on titleId and id.
    if (category != Category::Cube) Error::stop("cube以外が開かれようとしている");
    // onClose runs before close(), so it gets the body while the window is still open.
    closeButton_->onClick.add([this, onClose] {
        if (onClose) onClose(this);
        close(nullptr, false);
    });
}

// --- the sale

namespace CautionSellWindow {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("desc_", desc_);
    f("yesBtn_", yesBtn_);
    f("noBtn_", noBtn_);
    f("resultLbl_", resultLbl_);
    f("realySellToggle_", realySellToggle_);
    f("realySellCheckMark_", realySellCheckMark_);
}

void Body::create(engine::RectTransform* parent, std::function<void()> onSubmit) {
    SimpleWindow::create<Body>(parent, "CautionSellWindow",
                               {.size = engine::Vector2(678, 554),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [onSubmit](Body* body) { body->setup(onSubmit); });
}

// Goes by the whole item list, unlike knownAmount(), which holds back a battle's rewards. Amounts
// are added up: 3 of one kind and 4 of another give 7. Ids without a catalog line are left out.
int64_t Body::ownedCubes() {
    int64_t total = 0;
    for (const auto& item : UserStatus::Instance()->itemList) {
        const auto* line = CatalogTableAccessor::lineOf(item.id);
        if (line && line->category == Category::Cube) total += item.amount;
    }
    return total;
}

void Body::setup(const std::function<void()>& onSubmit) {
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    desc_->setText(base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_BULK_DIALOG_MESSAGE"),
                                defines->analyzeSellWaitMinute));
    // Price times count: at a price of 10, 7 cubes would give 70.
    resultLbl_->setText(base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_BULK_DIALOG_RESULT"),
                                     defines->analyzeSellPrice * ownedCubes()));
    // The yes button's own state is the only memory of the toggle, and the check mark copies it.
    // setup() sets neither, so the layout has to start with the button off and the mark hidden for
    // the first tap to mean consent.
    realySellToggle_->onClick.add([this] {
        yesBtn_->setInteractable(!yesBtn_->isInteractable());
        realySellCheckMark_->setActive(yesBtn_->isInteractable());
    });
    // The callback is handed to close(), so the sale hangs on the closing of this dialog; the no
    // button passes null instead.
    yesBtn_->onClick.add([this, onSubmit] { close(onSubmit, false); });
    noBtn_->onClick.add([this] { close(nullptr, false); });
}

}

}
