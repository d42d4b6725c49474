/*
 * Opens a window in which the player picks how many presents of one kind to give, and shows the
 * total effect of that number while it changes. create hands its arguments to setup, which works
 * out the effect of one piece and gives the counter its limit. eachUpdate then multiplies count
 * and effect. Nothing is given here: the count goes to the caller's callback.
 */
#include "screens/hangar/BulkPresentWin.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_PreferenceTableAccessor.h"
#include "tables/items/PresentTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::Hanger::BulkPresentWin {

COMPONENT(Body)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("desc_", desc_);
    count_.fields(f);
    f("presentNum_", presentNum_);
    f("effectNum_", effectNum_);
    f("haveNum_", haveNum_);
    f("cancelBtn_", cancelBtn_);
    f("submitBtn_", submitBtn_);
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
    const auto& presents = *Singleton<PresentTableAccessor>::Instance();
    const auto& tastes = *Singleton<Chara_PreferenceTableAccessor>::Instance();
    const uint16_t category = presents.getCategory(uid);
    const Hash taste = StrId::cnv(Singleton<Chara_BaseTableAccessor>::Instance()->getPreferenceId(cbaseId));
    const auto has = [category](const auto& list) {
        for (int i = 0; i < list.Count(); ++i)
            if (list[i] == category) return true;
        return false;
    };
    // Likes are looked up first, so a category in both lists counts as liked; one in neither gets
    // the plain effect.
    if (has(tastes.getLikeCategory(taste))) return presents.getLikeEffect(uid);
    return has(tastes.getDislikeCategory(taste)) ? presents.getDislikeEffect(uid) : presents.getEffect(uid);
}

void Body::setup(Hash uid, int64_t max, Hash cbaseId, const Callback& callback) {
    effect_ = effectOf(uid, cbaseId);
    count_.setup(max);
    // Takes the counter's own limit instead of max, so the label agrees with what can be picked.
    haveNum_->setValue(count_.most());
    cancelBtn_->onClick.add([this] { close(); });
    // The count is read at the click. The callback is captured by copy, because this handler
    // outlives the reference passed to setup.
    submitBtn_->onClick.add([this, callback] {
        if (callback) callback(count_.value());
        close();
    });
}

void Body::eachUpdate() {
    if (!Parent()) return;
    presentNum_->setValue(count_.value());
    // Multiplied as double, so a large count can't overflow an int; 3 pieces with an effect of 200
    // show 600.
    effectNum_->setValue(double(count_.value()) * effect_);
    // The counter moves on after the labels are set, so a change made here shows on the next call.
    count_.update();
}

}
