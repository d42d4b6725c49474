#pragma once
#include "engine/Stream.h"
#include "net/webapi/wire/Record.h"
#include "ui/pages/OpenParams.h"

namespace Scenario {
struct OptionParam;
}
namespace WebApi::Decoder {
class CommonRewardType;
class CommonTreasureType;
namespace Api::Singlequest {
class EndScenario;
}
}

namespace Pages::Frame::QuestTop {

class SubPageRoot;

// Where the player picks what to play: story, events, rooms, festa and frontier, down to the briefing.
class BootupPage : public PageBase {
public:
    using BootupPageOpenParam = QuestTop::BootupPageOpenParam;
    using EndScenario = WebApi::Decoder::Api::Singlequest::EndScenario;

    // A section that is a story. The screen is covered while the server hears of its beginning and its end, and
    // uncovered again whatever goes wrong. It gives what the server said at the end.
    struct ScenarioPlay {
        std::string scriptName;
        bool isClear = false; // the player has seen it before
        base::Hash tipsId = {};
        std::function<engine::Stream<bool>()> beginAPIStream = {}; // gives whether it has a trailer; none: it hasn't
        std::function<engine::Stream<EndScenario>()> endAPIStream = {};
        std::function<std::shared_ptr<Scenario::OptionParam>()> getOptionParam = {}; // asked after the beginning
    };
    engine::Stream<EndScenario> playScenarioStream(ScenarioPlay play);

    // One window after the other, for all that there is. It gives one value when the last one is closed.
    struct Rewards {
        WebApi::Records<WebApi::Decoder::CommonRewardType> rewards = {};
        bool showGPWin = false;                       // gacha points
        std::optional<std::string> rewardWinTtl = {}; // none: as after a stage
        bool showReview = false;                      // may ask for a review of the game at the end
        bool hasMissions = false;                     // those of the last battle's stage brought something
        WebApi::Records<WebApi::Decoder::CommonTreasureType> treasuresRwd = {};
        WebApi::Records<WebApi::Decoder::CommonRewardType> otherRwd = {};
    };
    engine::Stream<engine::Unit> showRewards(const Rewards& what);

    void setup() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SubPageRoot> subPageRoot_;
};

}
