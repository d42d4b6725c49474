#pragma once
#include "battle/areas/AreaFinishCondition.h"
#include "engine/Component.h"

namespace UI::NumericText {
class Root;
}

namespace BattleUI {

class BarAnimBase;

// How far the area's condition is fulfilled.
class UIProgressView : public engine::Component {
public:
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using Info = AreaFinishCondition::ProgressInformation;
    void setType(AreaFinishCondition::RuleType type, int destroyNum);
    void setValue(const Info& info);

    engine::Ref<engine::Object> breakRoot_, progressRoot_;
    engine::Ref<UI::NumericText::Root> restNum_, totalNum_;
    engine::Ref<BarAnimBase> bar_;
    bool hasBegun_ = false; // from then on it also shows the last blow, after which nobody fights
};

}
