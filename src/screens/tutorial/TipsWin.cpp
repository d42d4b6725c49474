/*
 * Shows pages of pictures in a fullscreen window that can be closed once the last one has come
 * into view. Table rows give the picture names, open passes them to the new body's setup, and from
 * then on eachUpdate derives buttons and keys from the scroll position. The handlers put checks
 * and a delay before that, and finish a row's flag when its window closes. The date window has no
 * such flag and goes by the server's time.
 */
#include "screens/tutorial/TipsWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "tables/home/Date_TipsTableAccessor.h"
#include "tables/home/Tutorial_TipsTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/text/UITextEx.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Common {

using FullscreenWindow::RootFrame;

// --- the pictures

namespace TipsWin {

COMPONENT(Elem)
COMPONENT(Loading)
COMPONENT(ScrollHolder)
COMPONENT(Body)

// The mark is shown on pages out of sight, too, whose pictures were given back: nobody waits for those.
void Loading::started() {
    const auto* picture = getInParent<TexClusterForImage::ImageWithTexCluster>();
    if (!picture || picture->CurrentState() == TexClusterForImage::HandlerState::Loading)
        effect_ = showLoading(LoadingEffect::Type::Loading);
}

void ScrollHolder::fields(engine::Fields& f) {
    HolderBase<ElemInfo>::fields(f);
    f("elemPrefab_", elemPrefab_);
    f("isVertical_", isVertical_);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texManager, Told onTapped) {
    setupCore(texManager, elemPrefab_, nullptr, std::move(onTapped));
}

// --- the window

void Body::fields(engine::Fields& f) {
    f("title_", title_, 0);
    f("toNextButton_", toNextButton_);
    f("toPrevButton_", toPrevButton_);
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
    f("buttonListener_", buttonListener_);
}

RootFrame* Body::open(const std::string& prefabName, const std::string& titleId, TexMngr* texMngr,
                      const Names& texNames, OnClose onClose) {
    return showCore(
        prefabName, Configs::getMessageStr(titleId), {},
        [=](Body* body, const engine::Unit&) { body->setup(texMngr, texNames); }, std::move(onClose), false);
}

// The list runs from its end to its start: there lies the last picture.
void Body::setup(TexMngr* texMngr, const Names& texNames) {
    buttonListener_->setForceDisabled(false);
    closeBtn_->object()->setActive(false);
    // Next moves towards the start of the list, hence the snap to its previous element.
    toNextButton_->onClick.add([this] { holder_->snapPrev(false); });
    toPrevButton_->onClick.add([this] { holder_->snapNext(false); });
    holder_->setup(texMngr, nullptr);
    holder_->setVisibleImage(true);
    if (title_) title_->setText("");
    // A, B, C become C, B, A in the list: position 1 shows A, position 0 shows C.
    for (const std::string& name : texNames) holder_->pushFront(std::make_shared<ElemInfo>(name));
    holder_->resetViewPos(1);
    closeBtn_->onClick.add([this] { Parent()->close(); });
}

void Body::eachUpdate() {
    BodyBaseT::eachUpdate();
    if (!Parent() || !Parent()->Body()) return;
    const bool isAlone = holder_->ElemNum() <= 1;
    const float position = holder_->ViewPos();
    // At 1 only next is there, at 0.5 both, at 0 only previous. The margin of 0.01 lets a position
    // just short of an end count as the end.
    toNextButton_->object()->setActive(!isAlone && position >= 0.01f);
    toPrevButton_->object()->setActive(!isAlone && position <= 0.99f);
    // Once set it stays, so paging back doesn't take the close button away. A single picture may
    // be closed at once.
    closeEnable_ |= isAlone || position <= 0.01f;
    closeBtn_->object()->setActive(closeEnable_);
    buttonListener_->setForceDisabled(closeEnable_);
    // Where closing is allowed, the body's own listener was just turned off, so the confirm key is
    // read from the window's.
    const auto* keys = closeEnable_ ? Parent()->get<InputSystem::SystemButtonListener>() : buttonListener_.get();
    // Confirm turns the page while there is a next one, and closes on the last. Next is missing
    // only where closeEnable_ was set above, so the button pressed here is an active one.
    if (!keys->IsConfirmKeyTapped()) return;
    (toNextButton_->object()->isActive() ? toNextButton_ : closeBtn_)->forcePress();
}

// --- of screens that explain themselves

static auto tips() { return Singleton<Tutorial_TipsTableAccessor>::Instance(); }
Body::Names picturesOf(base::Hash id) {
    return tips()->containsKeyHash(id) ? tips()->getTexName(id).toArray() : Body::Names();
}

void HandlerBase::fields(engine::Fields& f) { f("tutorialTipsId_", tutorialTipsId_); }
void HandlerBase::started() { opening_ = open(base::hashName(tutorialTipsId_)); }

engine::Subscription HandlerBase::tryOpen(base::Hash id, std::function<void()> onComplete, Show show) {
    auto& lessons = UserStatus::Instance()->tutorialData;
    // picturesOf comes before the flag: it is empty for an unknown id, so the flag is read only
    // from a row that exists. In these cases onComplete runs before the caller has the
    // subscription in hand.
    if (Lessons::isLearning() || picturesOf(id).empty() || lessons.isFinishedFlag(tips()->getTutorialFlagId(id))) {
        if (onComplete) onComplete();
        return {};
    }
    // Marked on closing: a subscription that ends during the delay leaves the row unseen.
    const auto onClose = [id, onComplete](Body*) {
        const base::Hash flag = tips()->getTutorialFlagId(id);
        if (flag.value) UserStatus::Instance()->tutorialData.finishFlag(flag);
        if (onComplete) onComplete();
    };
    // On the value the mark ends before show opens the window; finally covers a subscription that
    // ends within the second. So end() may run twice on one mark.
    const auto mark = showLoading(LoadingEffect::Type::Clear);
    return engine::timer(1)
        .doOnValue([mark](int64_t) { mark->end(); })
        .finally([mark] { mark->end(); })
        .subscribe([=](int64_t) { show(Game::TexManager(), id, onClose); });
}

}

using TipsWin::picturesOf;

namespace TutorialTipsWin {

COMPONENT(Handler)

RootFrame* Body::show(TipsWin::Body::TexMngr* texMngr, base::Hash tId, TipsWin::Body::OnClose onClose) {
    return TipsWin::Body::open("TutorialTipsWindow", "SYSTEM_MSG_TUTO_TIPSWIN_TTL", texMngr, picturesOf(tId),
                               std::move(onClose));
}
engine::Subscription Handler::tryOpen(base::Hash tutoTipsId, std::function<void()> onComplete) {
    return HandlerBase::tryOpen(tutoTipsId, std::move(onComplete), &Body::show);
}

}

namespace SquareTipsWin {

COMPONENT(Handler)

RootFrame* Body::show(TipsWin::Body::TexMngr* texMngr, base::Hash tId, TipsWin::Body::OnClose onClose) {
    return TipsWin::Body::open("SquareTipsWindow", "SYSTEM_MSG_TUTO_TIPSWIN_TTL", texMngr, picturesOf(tId),
                               std::move(onClose));
}
engine::Subscription Handler::tryOpen(base::Hash tutoTipsId, std::function<void()> onComplete) {
    // Pictures and flags are those of the tutorial window, so a row whose flag was finished there
    // does not open here.
    return HandlerBase::tryOpen(tutoTipsId, std::move(onComplete), &Body::show);
}

}

RootFrame* DateTipsWin::Body::tryOpen(TipsWin::Body::TexMngr* texMngr, TipsWin::Body::OnClose onClose) {
    const auto table = Singleton<Date_TipsTableAccessor>::Instance();
    const base::DateTime now = Timer::ServerClock::CurrentJP();
    // Rows that overlap share one window, in the order of the keys: A, B of one and B, C of the
    // next give A, B, B, C.
    TipsWin::Body::Names pictures;
    for (base::Hash id : table->HashKeys())
        if (Timer::Statics::isIn(now, table->getFromDate(id), table->getToDate(id)))
            for (const std::string& name : table->getTexName(id)) pictures.push_back(name);
    if (!pictures.empty())
        return TipsWin::Body::open("DateTipsWindow", "SYSTEM_MSG_DATE_TIPSWIN_TTL", texMngr, pictures,
                                   std::move(onClose));
    if (onClose) onClose(nullptr);
    return nullptr;
}

}
