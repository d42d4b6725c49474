#pragma once
#include "engine/Ref.h"
#include "engine/Routine.h"
#include "engine/Subscription.h"

namespace Common::UniversalFader {

class UniversalFader;

// The fades between pages, by name: each covers the screen with its picture, then opens a tip above it.
class TransitionFade {
public:
    enum class Trans {
        None,
        Home,
        StoryQuest,
        UpdateQuest,
        CharaList,
        ArmamentList,
        Party,
        Hanger,
        Gacha,
        Analize,
        Config,
        Laboratory,
        Festa
    };
    static TransitionFade& Instance();
    void setup(UniversalFader* fader);
    UniversalFader* Fader() const { return fader_; }
    void fadeOut(Trans trans, std::function<void()> callback);
    void fadeOut(uint32_t fadeId, uint32_t tipsId, std::function<void()> callback);
    void fadeIn(std::function<void()> callback = nullptr);
    static void openUnivFade(); // uncovers the screen where it is covered: for pages that are ready
    static void cacheClear();

private:
    engine::Ref<UniversalFader> fader_;
    engine::Serial disp_;
};

// The layer above, with something to read while the game loads.
class Tips {
public:
    static Tips& Instance();
    void setup(UniversalFader* fader);
    UniversalFader* Fader() const { return fader_; }
    static uint32_t getUniTipsid(uint32_t tipsId); // one of a group, by chance
    engine::Run open(uint32_t tipsId, std::function<void()> callback = nullptr, float calm = 0); // drawn after so long
    engine::Run close(std::function<void()> uncovered, float seconds, std::function<void()> unloaded, bool callGC);
    bool IsUniversalFadeCtrlSetupFinish() const { return !isBusy_; }
    static void cacheClear();

private:
    engine::Ref<UniversalFader> fader_;
    engine::Serial disp_;
    bool isBusy_ = false;
};

}
