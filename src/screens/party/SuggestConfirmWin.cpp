#include "screens/party/SuggestConfirmWin.h"
#include "app/Configs.h"
#include "engine/animation/Animator.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::PartyTop::SuggestConfirmWin {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("seriesChangeWarn_", seriesChangeWarn_);
    f("warn_", warn_);
    f("otherOff_", otherOff_);
    f("yesButton_", yesButton_);
    f("noButton_", noButton_);
    f("backKey_", backKey_);
}

void Body::setup(std::function<void()> onSubmit, std::function<void()> onCancel) {
    yesButton_->onClick.add([onSubmit = std::move(onSubmit)] {
        if (onSubmit) onSubmit();
    });
    noButton_->onClick.add([onCancel = std::move(onCancel)] {
        if (onCancel) onCancel();
    });
}

void Body::eachUpdate() {
    if (backKey_ && backKey_->IsEscapeKeyTapped(false)) noButton_->forcePress();
}

void Body::show(bool isView, bool isOtherEquipping, SeriesChange seriesChange) {
    if (!isView) return yesButton_->forcePress();
    anim_->setFlag("Visible", true);
    warn_->object()->setActive(isOtherEquipping);
    otherOff_->object()->setActive(isOtherEquipping);
    static constexpr const char* messages[] = {nullptr, "P_PARTYTOP_MSG_SUGGEST_SERIES_NORMAL_TO_SPECIAL",
                                               "P_PARTYTOP_MSG_SUGGEST_SERIES_SPECIAL_TO_NORMAL",
                                               "P_PARTYTOP_MSG_SUGGEST_SERIES_MIX"};
    if (seriesChange == SeriesChange::None)
        seriesChangeWarn_->object()->setActive(false);
    else
        seriesChangeWarn_->setText(Configs::getMessageStr(messages[int(seriesChange)]));
}

engine::Stream<engine::Unit> Body::hide() {
    return engine::Stream<engine::Unit>::defer([self = engine::Ref<Body>(this)] {
        self->anim_->setFlag("Visible", false);
        return self->UpdateAsObservable().where([self](engine::Unit) {
            const engine::StateInfo state = self->anim_->current(0);
            return state.name != engine::NameId("FadeOut") || state.time >= 1;
        });
    });
}

}
