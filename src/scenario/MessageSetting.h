#pragma once
#include "base/OrderedMap.h"
#include "scenario/view/WindowSetting.h"
#include <limits>
#include <memory>
#include <vector>

namespace Scenario {

// All that scripts say about their next line: where and how it is shown, who speaks, and what happens meanwhile.
class MessageSetting {
public:
    static constexpr float DEFAULT_AUTO_NEXT_SEC = -1;
    static constexpr float DefaultStart = -std::numeric_limits<float>::infinity(); // a motion begins where it likes

    struct Voice {
        bool Enabled = false;
        base::Hash ActressId;
        std::string VoiceId;
    };
    struct LipSync {
        static constexpr float DEF_SPEED = 0.2f;
        bool Enabled = false;
        base::Hash Handle;
        float Speed = DEF_SPEED;
        void reset() { Enabled = false, Handle = {}; } // the speed stays
    };

    // What happens at a moment of the line.
    struct StrmBase {
        float StartSec = 0;
    };
    struct Animation : StrmBase {
        base::Hash Handle, State;
        float TransDuration = -1; // below 0: at once
        float NormalizedTime = DefaultStart;
    };
    struct Emotion : StrmBase {
        base::Hash Handle, Emote;
    };
    struct IconNoize : StrmBase {
        bool Enabled = false;
    };
    struct AvatarCheek : StrmBase {
        base::Hash Handle;
        float Rate = 0;
    };
    struct AvatarFace : StrmBase {
        base::Hash Handle;
        std::string FaceId; // empty: the present one ends
        float TransDuration = 0, StartNormalizeT = 0;
    };

    struct Additional { // another line in another window
        std::string Msg;
        std::shared_ptr<MessageSetting> Setting;
    };

    bool isRecordLog = true, showNextIcon = true;
    float autoNextSec = DEFAULT_AUTO_NEXT_SEC; // from 0 on pages turn by themselves
    bool isClick2Next = true;
    base::Hash msgAssignId; // the window; 0: the layout's own
    WindowSetting msgSetting;
    bool isFullVoice = false; // lips follow the voice
    Voice voice;
    LipSync lipSync;
    std::vector<Animation> animationList;
    std::vector<Emotion> emotionList;
    std::vector<IconNoize> iconNoize;
    std::vector<AvatarCheek> avatarCheek;
    std::vector<AvatarFace> avatarFace;
    base::OrderedMap<std::string, std::string> variable; // for <var> in texts
    base::OrderedMap<base::Hash, Additional> addMsgList; // by window

    void reset() { *this = {}; }
    // For an additional line, which keeps what was set until then, but no faces and no noise.
    std::shared_ptr<MessageSetting> copyForAdditional() const;
    // After a line. What isn't of one line alone stays.
    void endLine();
};

}
