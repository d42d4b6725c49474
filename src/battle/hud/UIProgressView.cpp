#include "battle/hud/UIProgressView.h"
#include "battle/Battle.h"
#include "battle/areas/AreaManager.h"
#include "battle/hud/BarAnim.h"
#include "engine/Object.h"
#include "ui/text/NumericText.h"

COMPONENT(BattleUI::UIProgressView)

namespace BattleUI {

using Rule = AreaFinishCondition::RuleType;

void UIProgressView::fields(engine::Fields& f) {
    f("breakRoot_", breakRoot_);
    f("restNum_", restNum_);
    f("totalNum_", totalNum_);
    f("progressRoot_", progressRoot_);
    f("bar_", bar_);
}

void UIProgressView::created() {
    if (breakRoot_) breakRoot_->setActive(false);
    if (progressRoot_) progressRoot_->setActive(false);
}

void UIProgressView::eachUpdate() {
    const Battle* battle = Battle::Instance();
    if (!battle || !battle->AreaMan()) return;
    hasBegun_ |= battle->IsinBattle();
    if (!hasBegun_) return;
    const Info info = battle->AreaMan()->FinishCondition().ProgressInfo();
    setType(info.RuleType(), info.DestroyTargetNum());
    setValue(info);
}

void UIProgressView::setType(Rule type, int destroyNum) {
    if (breakRoot_) breakRoot_->setActive(type == Rule::TargetDestroy && std::abs(destroyNum) > 1);
    if (progressRoot_) progressRoot_->setActive(type == Rule::AllDestroy);
}

void UIProgressView::setValue(const Info& info) {
    const auto show = [](const auto& number, int value) {
        if (number && number->Value() != double(value)) number->setValue(value, true);
    };
    if (breakRoot_ && breakRoot_->isActive()) {
        const int all = std::abs(info.DestroyTargetNum());
        show(restNum_, std::clamp(all - info.DestroyTargetCount(), 0, all));
        show(totalNum_, all);
    }
    if (!progressRoot_ || !progressRoot_->isActive() || !bar_) return;
    const float step = 0.3f * (info.NormalizeRatio() - bar_->Ratio());
    bar_->setRatio(step > 0.005f ? bar_->Ratio() + step : info.NormalizeRatio());
}

}
