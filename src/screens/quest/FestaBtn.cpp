/*
 * Shows a button with the festa's banner that leads to the festa page. Handle decides whether
 * there is a button at all and makes the Body from its prefab; Body then loads the picture, wires
 * the click and passes the unread count to its alert mark.
 */
#include "screens/quest/FestaBtn.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "net/webapi/records/CommonEvent.h"
#include "tables/festa/FestaTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/HandlerBody.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/pages/FramePageController.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::FestaBtn {

COMPONENT(Body)
COMPONENT(Handle)

void Body::fields(engine::Fields& f) {
    f("btn_", btn_);
    f("image_", image_);
    f("alertMark_", alertMark_);
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, int unreadCnt) {
    // The id is copied into the click handler, so the button leads to the festa whose banner it
    // shows.
    const base::Hash id = UserStatus::Instance()->festa.Id();
    const std::string banner = Singleton<FestaTableAccessor>::Instance()->getHomeBanner(id);
    image_->setup(texMngr);
    image_->load(banner, banner);
    btn_->onClick.add([id] { FramePageController::transFestaPage(id); });
    alertMark_->setup(Common::MiniAlertMark::Body::Mode::AlertMark);
    if (alertMark_->Body) alertMark_->Body->amount = unreadCnt;
}

void Body::eachUpdate() { alertMark_->update(Timer::Statics::fixedDeltaT(2, false)); }

void Handle::fields(engine::Fields& f) { f("bodyPrefab_", bodyPrefab_); }

void Handle::setup(TexClusterForImage::ManagerRoot* texMngr, int unreadCnt) {
    const auto status = UserStatus::Instance();
    // An existing body is kept, along with the count it was given. A call that came too early,
    // before the unlock or the opening, leaves body_ empty, so a later call can still make it.
    if (body_ || !status->tutorialData.isFinishedFlag("multi_unlock") || !status->festa.IsOpening()) return;
    body_ = Common::makeBody(*this, bodyPrefab_);
    if (body_) body_->setup(texMngr, unreadCnt);
}

}
