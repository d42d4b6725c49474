#pragma once
#include "battle/BattleStartSetting.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "screens/quest/QuestType.h"

namespace UI {
class UITextEx;
}
namespace WebApi::Decoder {
class CommonQuestSectionType;
}

namespace Pages::Frame::QuestTop {

// What else there is to achieve in a stage, and what of it the player has.
class StgMsnView : public ComponentEx {
public:
    struct OneLine {
        engine::Ref<engine::Object> chkMarkOn, chkMarkOff;
        engine::Ref<::UI::UITextEx> label; // may be missing
        void fields(engine::Fields& f);
    };
    using Missions = std::optional<std::vector<BattleStartSetting::Mission>>;

    void reset(const WebApi::Decoder::CommonQuestSectionType& section, Difficulty difficulty);
    void reset(const Missions& missions);

    void fields(engine::Fields& f) override;

private:
    void show(const OneLine& line, const BattleStartSetting::Mission* mission);

    std::vector<OneLine> lines_;
    engine::Colour lineColReached_ = engine::Colour::white(), lineColUnreached_ = engine::Colour::white();
    engine::Ref<engine::Object> empty_; // shown for a stage without any; may be missing
};

}
