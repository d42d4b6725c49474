#pragma once
#include "avatar/AnimationSelector.h"

namespace Sandbox::MirelViewer {

// Which clips a figure plays in the viewer: by the parts and weapons that were chosen, whether the game would ever let
// her have them together.
class AnimationRuleEditorManager {
public:
    using States = std::vector<std::string>;
    using Clips = Common::Avatar::AnimationRule::Clips;
    using Ids = Common::Avatar::AnimationRule::Ids;

    Clips getBattleMode(const States& states, const Ids& ids);
    Clips getOptimaizeMode(const States& states, const Ids& ids); // in the hangar
    Clips getHomeMode(const States& states, const std::string& body, const std::string& personality);
    Clips getCustomHomeMode(const States& states, const Ids& ids, const std::string& personality);

private:
    struct Number { // in the clip's name; a second one above 0 follows it
        std::string first;
        int second = 0;
    };
    void readBody(const std::string& id);
    void readWeapons(const Ids& ids);
    void readSpAttack(const Ids& ids); // not in the hangar
    void readGear(const Ids& ids);
    std::optional<Number> numberOf(const std::string& state) const;
    Clips processCore(const States& states, const std::vector<const char*>& tags) const;

    std::string chrNumber_, boneId_, armNumber_, legNumber_, chrSettingNum_;
    int shortWepAnimType_ = 1, longWepAnimType_ = 1, spAtkAnimType_ = 1, interlockMeleeId_ = -1;
    int spAtkAnimType2_ = 0, spComboId_ = 0, spComboId2_ = 0; // these stay from the last battle's request
};

// The viewer's own choice of states; `ModelSettingManager` says whose motions she has at home.
class AnimationSelectorViewer : public Common::Avatar::AnimationSelector {
public:
    static States addCustomHomeLoopViewer(const States& states);

protected:
    Clips getBattleAnimClipPairs(const Request& request) override;
    Clips getOptimaizeAnimClipPairs(const Request& request) override;
    Clips getHomeAnimClipPairs(const Request& request) override;
    Clips getCustomHomeAnimClipPairs(const Request& request) override;
};

}
