#include "battle/hud/BGMInfoDisp.h"
#include "core/time/AppTime.h"
#include "engine/Object.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::BGMInfoDisp)

namespace BattleUI {

void BGMInfoDisp::fields(engine::Fields& f) {
    f("bgmName_", bgmName_);
    f("titleName_", titleName_);
    f("ground_", ground_);
    f("maxDisp_", maxDisp_);
}

void BGMInfoDisp::setTexts(const std::string& music, const std::string& album) {
    if (bgmName_) bgmName_->setText(music);
    if (titleName_) titleName_->setText(album);
}

void BGMInfoDisp::requestDisp(float delay) {
    const auto isEmpty = [](const auto& text) { return !text || text->text().empty(); };
    if (isEmpty(bgmName_) && isEmpty(titleName_)) return;
    timer_ = 0;
    delay_ = delay;
    object()->setActive(true);
    show(delay <= 0);
}

void BGMInfoDisp::show(bool isShown) {
    for (const auto& text : {bgmName_, titleName_})
        if (text) text->setEnabled(isShown);
    if (ground_) ground_->setActive(isShown);
}

void BGMInfoDisp::cancelForce() {
    timer_ = delay_ = 0;
    object()->setActive(false);
}

void BGMInfoDisp::eachUpdate() {
    const float dt = Common::AppTime::DeltaTime();
    delay_ = std::max(0.f, delay_ - dt);
    if (delay_ > 0) return;
    show(true);
    timer_ += dt;
    if (timer_ >= maxDisp_) cancelForce();
}

}
