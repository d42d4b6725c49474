#include "screens/hangar/BulkPresentWin.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/TimerStatics.h"
#include "tables/Chara_BaseTableAccessor.h"
#include "tables/Chara_PreferenceTableAccessor.h"
#include "tables/PresentTableAccessor.h"
#include "ui/NumericText.h"
#include "ui/UIButtonEx.h"
#include "ui/UITextEx.h"
#include "ui/pages/CountUpButton.h"
#include "ui/pages/FramePageController.h"

namespace Pages::Frame::Hanger::BulkPresentWin {

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::Accel::fields(engine::Fields& f) {
    f("time", time);
    f("value", value);
}

void Body::fields(engine::Fields& f) {
    f("desc_", desc_);
    f("dBtn_", dBtn_);
    f("uBtn_", uBtn_);
    f("presentNum_", presentNum_);
    f("effectNum_", effectNum_);
    f("haveNum_", haveNum_);
    f("cancelBtn_", cancelBtn_);
    f("submitBtn_", submitBtn_);
    f("acceleration_", acceleration_);
}

void Body::create(Hash uid, int64_t max, Hash cbaseId, Callback callback) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "BulkPresentWindow",
                               {.size = engine::Vector2(678, 650),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(uid, max, cbaseId, callback); });
}

int Body::effectOf(Hash uid, Hash cbaseId) {
    const PresentTableAccessor presents;
    const Chara_PreferenceTableAccessor tastes;
    const uint16_t category = presents.getCategory(uid);
    const Hash taste = StrId::cnv(Singleton<Chara_BaseTableAccessor>::Instance()->getPreferenceId(cbaseId));
    const auto has = [category](const auto& list) {
        for (int i = 0; i < list.Count(); ++i)
            if (list[i] == category) return true;
        return false;
    };
    if (has(tastes.getLikeCategory(taste))) return presents.getLikeEffect(uid);
    return has(tastes.getDislikeCategory(taste)) ? presents.getDislikeEffect(uid) : presents.getEffect(uid);
}

void Body::setup(Hash uid, int64_t max, Hash cbaseId, const Callback& callback) {
    effect_ = effectOf(uid, cbaseId);
    maxStep_ = int(std::min<int64_t>(max, std::numeric_limits<int>::max() / 2));
    dBtn_->onProcess = [this] { stepDown(); };
    uBtn_->onProcess = [this] { stepUp(); };
    dBtn_->updateIntera = [this] { return step_ >= 2 && step_ <= maxStep_; };
    uBtn_->updateIntera = [this] { return step_ < maxStep_; };
    haveNum_->setValue(maxStep_);
    cancelBtn_->onClick.add([this] { close(); });
    submitBtn_->onClick.add([this, callback] { submit(step_, callback); });
}

void Body::submit(int x, const Callback& callback) {
    if (x == 0) return;
    if (callback) callback(x);
    close();
}

void Body::eachUpdate() {
    if (!Parent()) return;
    presentNum_->setValue(step_);
    effectNum_->setValue(double(step_) * effect_);
    if (!dBtn_->IsPressedLast() && !uBtn_->IsPressedLast()) {
        accel_ = 1;
        accelTime_ = 0;
        return;
    }
    accelTime_ += Timer::Statics::fixedDeltaT(2, false);
    for (const Accel& each : acceleration_)
        if (accelTime_ > each.time) accel_ = each.value;
}

}
