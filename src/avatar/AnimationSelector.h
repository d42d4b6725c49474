#pragma once
#include "avatar/AnimationRule.h"
#include "avatar/AvatarSetting.h"

namespace Common::Avatar {

// Which states an avatar needs where she is shown, and the clips for them. A viewer may choose otherwise.
class AnimationSelector {
public:
    using States = std::vector<std::string>;
    using Clips = AnimationRule::Clips;
    struct Request {
        AvatarSetting::AnimationMode mode;
        States states; // what the caller asks for
        AnimationRule::Ids ids;
        const AnimationRule::Param* param = nullptr;
    };

    virtual ~AnimationSelector() = default;
    Clips getAnimClipPairs(const Request& request);

    static States getStateIds(const std::string& key); // a row of "avatar_state_set_list"
    // Those that begin something need what goes on after them: `loops` tells by the first letters.
    static States withLoops(const States& states, const std::map<std::string, std::string>& loops);

protected:
    virtual Clips getBattleAnimClipPairs(const Request& request);
    virtual Clips getOptimaizeAnimClipPairs(const Request& request);
    virtual Clips getHomeAnimClipPairs(const Request& request);
    virtual Clips getCustomHomeAnimClipPairs(const Request& request);
};

}
